/*
 * Presents the edit boxes to assistive programs. The peers hold no copy of a box's state: they
 * read it from the box at each call and change it through the box's properties or methods. The
 * watched properties tie changes in the box to the matching automation properties. Names fall back
 * to the header, and most control types are worded from the class name.
 */
#include "veltramond/editboxes/boxes/edit_box_automation_peers.h"

#include "veltramond/base/culture.h"
#include "veltramond/editboxes/auto_complete/auto_complete_box.h"
#include "veltramond/editboxes/boxes/part_edit_box_base.h"

namespace veltramond::editboxes {

using platform::AutomationControlType;
using platform::AutomationProperty;

namespace {

/// "TimeSpanEditBox" is a "timespan edit box" for the suffix "edit box".
std::u16string WordsOf(std::u16string_view className, std::u16string_view suffix) {
    // The suffix loses its spaces to match the lower-case class name, and is then put back with
    // them: "Int32EditBox" becomes "int32editbox", then "int32 edit box". A name with another
    // ending is only made lower-case. The invariant culture keeps the result the same everywhere;
    // Turkish rules, for one, would turn "I" into a dotless letter.
    auto words = base::Culture::Invariant().ToLower(className);
    std::u16string joined(suffix);
    std::erase(joined, u' ');
    if (words.ends_with(joined)) words.replace(words.size() - joined.size(), joined.size(), u" " + std::u16string(suffix));
    return words;
}

/// What stands above a box says what it is for.
std::u16string NameOr(std::u16string name, const platform::DependencyObject& box,
                      const platform::DependencyProperty& header) {
    // This local copy has to outlive the pointer that is taken into it below. Only a header that
    // is plain text can stand in for a missing name; with any other header the name stays empty.
    const Value above = box.GetValue(header);
    const auto* text = name.empty() ? above.TryGet<std::u16string>() : nullptr;
    return text ? *text : name;
}

}  // namespace

// --- Edit boxes with parts

PartEditBoxBaseAutomationPeer::PartEditBoxBaseAutomationPeer(PartEditBoxBase& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Spinner) {}

void PartEditBoxBaseAutomationPeer::OnConstructed() {
    FrameworkElementAutomationPeer::OnConstructed();
    // Each box type registers its own Value property, so the key is asked of the box at hand.
    Watch(Box().ValueKey(), AutomationProperty::Value);
    Watch(PartEditBoxBase::IsReadOnlyProperty(), AutomationProperty::ValueIsReadOnly);
    Watch(PartEditBoxBase::IsPopupOpenProperty(), AutomationProperty::ExpandCollapseState);
}

PartEditBoxBase& PartEditBoxBaseAutomationPeer::Box() const {
    // The cast holds because the constructor accepts no other kind of owner.
    return static_cast<PartEditBoxBase&>(*Owner());
}

std::u16string PartEditBoxBaseAutomationPeer::GetNameCore() const {
    return NameOr(FrameworkElementAutomationPeer::GetNameCore(), Box(), PartEditBoxBase::HeaderProperty());
}

std::u16string PartEditBoxBaseAutomationPeer::GetLocalizedControlTypeCore() const {
    return WordsOf(GetClassName(), u"edit box");
}

std::u16string PartEditBoxBaseAutomationPeer::Value() const {
    return Box().ValueText();
}
bool PartEditBoxBaseAutomationPeer::IsReadOnly() const {
    return Box().IsReadOnly();
}
void PartEditBoxBaseAutomationPeer::SetValue(std::u16string value) {
    Box().SetValueText(value);
}

platform::ExpandCollapseState PartEditBoxBaseAutomationPeer::ExpandCollapseState() const {
    using enum platform::ExpandCollapseState;
    return Box().IsPopupOpen() ? Expanded : Collapsed;
}
void PartEditBoxBaseAutomationPeer::Expand() {
    Box().ChangeValue(PartEditBoxBase::IsPopupOpenProperty(), true);
}
void PartEditBoxBaseAutomationPeer::Collapse() {
    Box().ChangeValue(PartEditBoxBase::IsPopupOpenProperty(), false);
}
platform::ToggleState PartEditBoxBaseAutomationPeer::ToggleState() const {
    // Toggling and expanding are two views of the same IsPopupOpen, so the two states agree.
    return Box().IsPopupOpen() ? platform::ToggleState::On : platform::ToggleState::Off;
}
void PartEditBoxBaseAutomationPeer::Toggle() {
    // The new state is the opposite of the current one, whichever way the popup was last opened or
    // closed.
    Box().ChangeValue(PartEditBoxBase::IsPopupOpenProperty(), !Box().IsPopupOpen());
}

// --- The auto-complete box

AutoCompleteBoxAutomationPeer::AutoCompleteBoxAutomationPeer(AutoCompleteBox& owner)
    : FrameworkElementAutomationPeer(owner, AutomationControlType::Edit) {}

void AutoCompleteBoxAutomationPeer::OnConstructed() {
    FrameworkElementAutomationPeer::OnConstructed();
    // Text is watched here, not a typed value, because Value() returns the text itself.
    Watch(AutoCompleteBox::TextProperty(), AutomationProperty::Value);
    Watch(AutoCompleteBox::IsReadOnlyProperty(), AutomationProperty::ValueIsReadOnly);
    Watch(AutoCompleteBox::IsPopupOpenProperty(), AutomationProperty::ExpandCollapseState);
}

AutoCompleteBox& AutoCompleteBoxAutomationPeer::Box() const {
    return static_cast<AutoCompleteBox&>(*Owner());
}

std::u16string AutoCompleteBoxAutomationPeer::GetNameCore() const {
    return NameOr(FrameworkElementAutomationPeer::GetNameCore(), Box(), AutoCompleteBox::HeaderProperty());
}

std::u16string AutoCompleteBoxAutomationPeer::Value() const {
    return Box().Text();
}
bool AutoCompleteBoxAutomationPeer::IsReadOnly() const {
    return Box().IsReadOnly();
}
void AutoCompleteBoxAutomationPeer::SetValue(std::u16string value) {
    // The check comes before the change, so a refused call leaves the text untouched.
    if (IsReadOnly()) throw base::InvalidOperationException(u"The text can only be read.");
    Box().ChangeValue(AutoCompleteBox::TextProperty(), std::move(value));
}

platform::ExpandCollapseState AutoCompleteBoxAutomationPeer::ExpandCollapseState() const {
    using enum platform::ExpandCollapseState;
    return Box().IsPopupOpen() ? Expanded : Collapsed;
}
void AutoCompleteBoxAutomationPeer::Expand() {
    Box().ChangeValue(AutoCompleteBox::IsPopupOpenProperty(), true);
}
void AutoCompleteBoxAutomationPeer::Collapse() {
    Box().ChangeValue(AutoCompleteBox::IsPopupOpenProperty(), false);
}

// --- Others

std::u16string NamedControlAutomationPeer::GetLocalizedControlTypeCore() const {
    // Wording given to the constructor wins. Without it, "DatePicker" is announced as "date
    // picker".
    return localizedControlType.empty() ? WordsOf(GetClassName(), u"picker") : localizedControlType;
}

}  // namespace veltramond::editboxes
