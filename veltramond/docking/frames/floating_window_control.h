#pragma once

#include "veltramond/docking/frames/window_control.h"
#include "veltramond/docking/logic/floating_window.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

namespace veltramond::platform {
class Storyboard;
}

namespace veltramond::docking {

/// The frame of a floating dock host, on the canvas of the dock site. Fades when it has not been active for a while.
class FloatingWindowControl : public WindowControl {
    CLASS(FloatingWindowControl, WindowControl)
public:
    /// Refers to the floating window weakly; while the frame is shown, it keeps it alive.
    explicit FloatingWindowControl(const Ref<IFloatingWindow>& floatingWindow);

    DockSite* GetDockSite() const;
    /// Null when it has closed.
    Ref<DockHost> FloatingDockHost() const;
    /// What the frame is shown for lives as long as the frame does.
    void SetKeptAlive(Ref<IFloatingWindow> value) { keptAlive = std::move(value); }
    /// The settings have changed: waits anew.
    void ResetFade();

    bool Activate() override;
    Rect GetAdjustedBounds(const Rect& bounds, ResizeOperation operation) const override;

protected:
    void OnConstructed() override;
    bool ShouldDragMoveWithExternalLogic(const ui::InputPointerEventArgs& arguments) override;
    void OnActivated() override { StopFade(); }
    void OnClosing(ui::CancelableEventArgs& arguments) override;
    void OnDeactivated() override { FadeIfAlone(); }

private:
    void StartFade();
    void Fade();
    void StopFade();
    /// Unless somebody uses the window.
    void FadeIfAlone();

    WeakRef<IFloatingWindow> floatingWindow;
    Ref<IFloatingWindow> keptAlive;
    std::unique_ptr<ui::InputAdapter> hoverAdapter;
    std::vector<Subscription> hoverSubscriptions;
    platform::DispatcherTimer fadeTimer;
    Subscription fadeTick;
    Ref<platform::Storyboard> fader;
    bool isPointerOver = false;
    bool isClosing = false;
};

/// What stands for windows that are being dragged and still have their old place.
class FloatPreview : public platform::Control {
    CLASS(FloatPreview, platform::Control)
};

}  // namespace veltramond::docking
