/*
 * Declares how frames and the MDI host present themselves to UI Automation. The frame's peer
 * serves the transform and window patterns: answers that do not vary are constants given inline,
 * while the rest is read from or written to the owning frame. The host's peer groups the peers of
 * its windows.
 */
#pragma once

#include "veltramond/docking/frames/window_control.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"

namespace veltramond::docking {

/// A frame inside the program's window is a window, too.
class WindowControlAutomationPeer : public platform::FrameworkElementAutomationPeer,
                                    public platform::ITransformProvider,
                                    public platform::IWindowProvider {
    CLASS(WindowControlAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    explicit WindowControlAutomationPeer(WindowControl& owner);

    bool CanMove() const override { return true; }
    bool CanResize() const override;
    // Goes with Rotate, which throws whenever it is called, so a client has to ask here first.
    bool CanRotate() const override { return false; }
    void Move(double x, double y) override;
    void Resize(double width, double height) override;
    [[noreturn]] void Rotate(double degrees) override;

    void Close() override;
    // A constant, so it does not tell when a frame is closing or busy.
    platform::WindowInteractionState InteractionState() const override {
        return platform::WindowInteractionState::ReadyForUserInteraction;
    }
    bool IsModal() const override { return false; }
    // Answers whether the frame is active; the z-order of the frames is not compared.
    bool IsTopmost() const override;
    bool Maximizable() const override;
    bool Minimizable() const override;
    platform::WindowVisualState VisualState() const override;
    void SetVisualState(platform::WindowVisualState state) override;
    // Ignores the time limit and returns at once, as nothing here waits for the frame.
    bool WaitForInputIdle(int) override { return true; }

    // Has to be called explicitly, because the window state is not among the properties watched in
    // OnConstructed.
    void RaiseWindowVisualStateChanged(WindowState oldValue, WindowState newValue);

protected:
    void OnConstructed() override;
    std::u16string GetNameCore() const override;
    std::u16string GetLocalizedControlTypeCore() const override { return u"windowcontrol"; }

private:
    WindowControl& Frame() const;
};

/// Its children are the peers of its windows.
class StandardMdiHostAutomationPeer : public platform::FrameworkElementAutomationPeer {
    CLASS(StandardMdiHostAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    explicit StandardMdiHostAutomationPeer(StandardMdiHost& owner);

protected:
    std::u16string GetLocalizedControlTypeCore() const override { return u"standard MDI host"; }
    Point GetClickablePointCore() const override;
    std::vector<Ref<platform::AutomationPeer>> GetChildrenCore() const override;
};

}  // namespace veltramond::docking
