#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/editboxes/names.h"
#include "veltramond/platform/controls/interactive.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/properties/command.h"

#include <optional>

namespace veltramond::editboxes {

/// A cell of a calendar: a day, a month, the name of a day, the number of a week. A press and release in the same cell,
/// Enter or Space run its command.
///
/// Visual states: "Normal", "PointerOver", "Pressed", "Disabled"; "Unselected", "Selected", "SelectedPointerOver";
/// "ContainsToday", "ExcludesToday"; "Focused", "Unfocused"; "Active", "Inactive".
class MonthCalendarItem : public platform::Interactive<platform::ContentControl> {
    CLASS(MonthCalendarItem, platform::ContentControl)
public:
    PROPERTY(Ref<platform::ICommand>, Command)
    PROPERTY(Value, CommandParameter)
    PROPERTY(bool, ContainsToday)
    /// A name or number at the edge.
    PROPERTY(bool, IsHeader)
    /// Belongs to the period before or after.
    PROPERTY(bool, IsInactive)
    PROPERTY(bool, IsSelected)
    READ_ONLY_PROPERTY(bool, IsPressed)
    /// That of its data; none for a header, and for a day that there is not.
    std::optional<base::DateTime> Date() const;

protected:
    void UpdateStates(bool useTransitions) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

private:
    void FollowStates() { UpdateStates(true); }
    bool Execute();

    bool isUnderPointer = false;
};

}  // namespace veltramond::editboxes
