/*
 * Turns pointer and keyboard input on a calendar cell into one run of its command, and keeps its
 * visual states in step with its properties. A press captures the pointer and sets IsPressed,
 * moves keep track of whether the pointer is still over the cell, and the release runs the command
 * only if both hold. Enter and Space go straight to Execute. A change of a state property leads
 * through FollowStates to UpdateStates, which sets all five state groups anew.
 */
#include "veltramond/editboxes/calendar/month_calendar_item.h"

#include <utility>

namespace veltramond::editboxes {

using platform::Affects;

DEFINE_PROPERTY(MonthCalendarItem, Command, nullptr)
DEFINE_PROPERTY(MonthCalendarItem, CommandParameter, nullptr)
DEFINE_PROPERTY(MonthCalendarItem, ContainsToday, false, Affects::Nothing, &MonthCalendarItem::FollowStates)
DEFINE_PROPERTY(MonthCalendarItem, IsHeader, false, Affects::Nothing, &MonthCalendarItem::FollowStates)
DEFINE_PROPERTY(MonthCalendarItem, IsInactive, false, Affects::Nothing, &MonthCalendarItem::FollowStates)
DEFINE_PROPERTY(MonthCalendarItem, IsSelected, false, Affects::Nothing, &MonthCalendarItem::FollowStates)
DEFINE_READ_ONLY_PROPERTY(MonthCalendarItem, IsPressed, false, Affects::Nothing, &MonthCalendarItem::FollowStates)

std::optional<base::DateTime> MonthCalendarItem::Date() const {
    Value data = DataContext();
    const auto* date = data.TryGet<base::DateTime>();
    return date ? std::optional(*date) : std::nullopt;
}

// Headers and disabled cells show neither hover nor press. A press shows only while the pointer is
// over the cell, and then the selection group goes to "Unselected" so that "Pressed" stands alone.
// A selected cell under the pointer gets "Normal" with "SelectedPointerOver".
void MonthCalendarItem::UpdateStates(bool useTransitions) {
    auto go = [&](std::u16string_view state) { platform::VisualStateManager::GoToState(*this, state, useTransitions); };
    bool isOver = IsPointerOver() && !IsHeader() && IsEnabled();
    bool isPressed = isOver && IsPressed();
    if (!IsEnabled()) {
        go(u"Disabled");
    } else if (isPressed) {
        go(u"Pressed");
    } else {
        go(isOver && !IsSelected() ? u"PointerOver" : u"Normal");
    }
    go(!IsSelected() || isPressed ? u"Unselected" : isOver ? u"SelectedPointerOver" : u"Selected");
    go(ContainsToday() ? u"ContainsToday" : u"ExcludesToday");
    go(FocusState() == platform::FocusState::Unfocused ? u"Unfocused" : u"Focused");
    go(!IsInactive() && IsEnabled() ? u"Active" : u"Inactive");
}

bool MonthCalendarItem::Execute() {
    auto command = Command();
    if (!command || !command->CanExecute(CommandParameter())) return false;
    command->Execute(CommandParameter());
    return true;
}

void MonthCalendarItem::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerPressed(arguments);
    if (arguments.Handled() || !CapturePointer(arguments.Pointer())) return;
    // Set here because a release may follow without a move in between.
    isUnderPointer = true;
    SetValue(IsPressedProperty(), true);
    Focus(platform::FocusState::Pointer);
    arguments.SetHandled(true);
}

void MonthCalendarItem::OnPointerMoved(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerMoved(arguments);
    // With the pointer captured, moves from outside the cell arrive too, so the position is
    // checked against the cell's own area.
    isUnderPointer = Rect({}, RenderSize()).Contains(arguments.GetPosition(this));
}

void MonthCalendarItem::OnPointerReleased(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerReleased(arguments);
    // Read before the next two lines, which end the press.
    bool isClick = IsPressed() && isUnderPointer;
    SetValue(IsPressedProperty(), false);
    ReleasePointerCaptures();
    if (!isClick || arguments.Handled()) return;
    Execute();
    arguments.SetHandled(true);
}

void MonthCalendarItem::OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) {
    Interactive::OnPointerCaptureLost(arguments);
    // Capture lost before the release ends the press without running the command.
    SetValue(IsPressedProperty(), false);
}

void MonthCalendarItem::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    Interactive::OnKeyDown(arguments);
    bool isClick = arguments.Key() == platform::VirtualKey::Enter || arguments.Key() == platform::VirtualKey::Space;
    // A key stays unhandled if the command is missing or cannot run, unlike a click, which is
    // handled either way.
    if (!arguments.Handled() && isClick) arguments.SetHandled(Execute());
}

}  // namespace veltramond::editboxes
