/*
 * Declares the automation peers through which assistive programs read and operate the edit boxes.
 * Each peer combines the general element peer with the provider interfaces that its control
 * supports. A peer for a box keeps only its owner and reaches it through a typed Box(), while the
 * peer for other controls carries just its wording.
 */
#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/automation/automation_providers.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"

namespace veltramond::editboxes {

// The peers take and return these types by reference only, so declaring them is enough and this
// header need not include theirs.
class AutoCompleteBox;
class PartEditBoxBase;

/// An edit box with parts: its text is the committed value, and its popup opens and closes.
class PartEditBoxBaseAutomationPeer : public platform::FrameworkElementAutomationPeer,
                                      public platform::IExpandCollapseProvider,
                                      public platform::IToggleProvider,
                                      public platform::IValueProvider {
    CLASS(PartEditBoxBaseAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    // Taking this exact type is what lets Box() cast the owner back without a check.
    explicit PartEditBoxBaseAutomationPeer(PartEditBoxBase& owner);

    std::u16string Value() const override;
    bool IsReadOnly() const override;
    /// Text that makes no valid value changes nothing.
    void SetValue(std::u16string value) override;
    platform::ExpandCollapseState ExpandCollapseState() const override;
    void Expand() override;
    void Collapse() override;
    // On while the popup is open, so it says nothing about the value.
    platform::ToggleState ToggleState() const override;
    void Toggle() override;

protected:
    void OnConstructed() override;
    std::u16string GetNameCore() const override;
    std::u16string GetLocalizedControlTypeCore() const override;

private:
    PartEditBoxBase& Box() const;
};

// The peer of the auto-complete box. Its popup can be expanded and collapsed but not toggled, and
// its value is the text as it stands.
class AutoCompleteBoxAutomationPeer : public platform::FrameworkElementAutomationPeer,
                                      public platform::IExpandCollapseProvider,
                                      public platform::IValueProvider {
    CLASS(AutoCompleteBoxAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    explicit AutoCompleteBoxAutomationPeer(AutoCompleteBox& owner);

    std::u16string Value() const override;
    bool IsReadOnly() const override;
    // Throws InvalidOperationException if the box is read-only.
    void SetValue(std::u16string value) override;
    platform::ExpandCollapseState ExpandCollapseState() const override;
    void Expand() override;
    void Collapse() override;

protected:
    void OnConstructed() override;
    std::u16string GetNameCore() const override;
    // Spelled out, because the class name does not end in "editbox" and would come out as the
    // single word "autocompletebox".
    std::u16string GetLocalizedControlTypeCore() const override { return u"auto-complete box"; }

private:
    AutoCompleteBox& Box() const;
};

/// A control that assistive programs see by a name of its own; its parts speak for themselves. Without a name, the words of
/// its class.
class NamedControlAutomationPeer : public platform::FrameworkElementAutomationPeer {
    CLASS(NamedControlAutomationPeer, platform::FrameworkElementAutomationPeer)
public:
    NamedControlAutomationPeer(platform::FrameworkElement& owner, platform::AutomationControlType controlType,
                               std::u16string localizedControlType = {})
        : FrameworkElementAutomationPeer(owner, controlType), localizedControlType(std::move(localizedControlType)) {}

protected:
    std::u16string GetLocalizedControlTypeCore() const override;

private:
    // Empty means that the words are taken from the class name.
    std::u16string localizedControlType;
};

}  // namespace veltramond::editboxes
