/*
 * Checks one button of a group and unchecks the rest, and moves focus and check together with the
 * arrow keys. The group is not stored: each check and each arrow key walks the visual tree for it,
 * so buttons may come, go or be renamed in between.
 */
#include "veltramond/platform/controls/radio_button.h"

#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/input/key_events.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(RadioButton, GroupName, {})

static void Collect(const UIElement& element, const std::u16string& groupName, std::vector<Ref<RadioButton>>& group) {
    for (const auto& child : element.VisualChildren()) {
        auto button = As<RadioButton>(child);
        if (button && button->GroupName() == groupName) group.push_back(button);
        // Without a name, only the buttons beside each other belong together.
        if (!groupName.empty()) Collect(*child, groupName, group);
    }
}

std::vector<Ref<RadioButton>> RadioButton::Group() const {
    std::vector<Ref<RadioButton>> group;
    // A nameless button looks only among its parent's children, a named one climbs to the root.
    // Without a parent the group is empty.
    const UIElement* around = VisualParent();
    while (around && !GroupName().empty() && around->VisualParent()) around = around->VisualParent();
    if (around) Collect(*around, GroupName(), group);
    return group;
}

void RadioButton::OnPropertyChanged(const PropertyChange& change) {
    ToggleButton::OnPropertyChanged(change);
    // Unchecking the others brings each of them here with false, which ends at this line.
    if (change.property != IsCheckedProperty() || IsChecked() != true) return;
    for (const auto& other : Group()) {
        if (other.get() != this) other->ChangeValue(IsCheckedProperty(), false);
    }
}

void RadioButton::OnKeyDown(KeyRoutedEventArgs& arguments) {
    ToggleButton::OnKeyDown(arguments);
    bool isForward = arguments.Key() == VirtualKey::Down || arguments.Key() == VirtualKey::Right;
    bool isBackward = arguments.Key() == VirtualKey::Up || arguments.Key() == VirtualKey::Left;
    // Both are false for any key that is not an arrow.
    if (arguments.Handled() || isForward == isBackward) return;
    auto group = Group();
    auto place = std::ranges::find_if(group, [this](const auto& button) { return button.get() == this; });
    if (place == group.end()) return;
    size_t index = static_cast<size_t>(place - group.begin());
    arguments.SetHandled(true);
    for (size_t step = 1; step < group.size(); ++step) {
        // Wraps around at both ends: in a group of three, backward from index 0 gives (0 + 3 - 1)
        // % 3 = 2. A button that refuses the focus is passed over.
        const auto& next = group[(index + (isForward ? step : group.size() - step)) % group.size()];
        if (next->Focus(platform::FocusState::Keyboard)) return next->ChangeValue(IsCheckedProperty(), true);
    }
}

Ref<AutomationPeer> RadioButton::OnCreateAutomationPeer() {
    return Make<ToggleButtonAutomationPeer>(*this, AutomationControlType::RadioButton);
}

}  // namespace veltramond::platform
