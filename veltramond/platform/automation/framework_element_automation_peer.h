#pragma once

#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::platform {

/// Answers with what an element knows of itself. The element owns its peer; one that outlives it answers nothing but
/// InvalidOperationExceptions.
class FrameworkElementAutomationPeer : public AutomationPeer {
    CLASS(FrameworkElementAutomationPeer, AutomationPeer)
public:
    /// An element without any habits of its own needs no class of its own.
    explicit FrameworkElementAutomationPeer(FrameworkElement& owner,
                                            AutomationControlType controlType = AutomationControlType::Custom);

    Ref<FrameworkElement> Owner() const;

    /// The peers of some elements, in their order. Elements without one, and open popups, are seen through.
    static std::vector<Ref<AutomationPeer>> PeersOf(const std::vector<Ref<UIElement>>& elements);

protected:
    void OnConstructed() override;
    /// From now on each change of the owner's property is told as one of what it means to a listener.
    void Watch(const DependencyProperty& property, AutomationProperty meaning);

    std::u16string GetNameCore() const override;
    std::u16string GetClassNameCore() const override;
    AutomationControlType GetAutomationControlTypeCore() const override { return controlType; }
    std::u16string GetAutomationIdCore() const override;
    std::u16string GetHelpTextCore() const override;
    std::u16string GetItemStatusCore() const override;
    std::vector<Ref<AutomationPeer>> GetChildrenCore() const override;
    /// The nearest one around, also out of a popup.
    Ref<AutomationPeer> GetParentCore() const override;
    Rect GetBoundingRectangleCore() const override;
    bool IsEnabledCore() const override;
    bool IsOffscreenCore() const override;
    bool IsKeyboardFocusableCore() const override;
    bool HasKeyboardFocusCore() const override;
    void SetFocusCore() override;

private:
    WeakRef<FrameworkElement> owner;
    AutomationControlType controlType;
    std::vector<Subscription> watched;
};

}  // namespace veltramond::platform
