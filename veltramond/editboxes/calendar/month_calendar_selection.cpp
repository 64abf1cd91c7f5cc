// Which days of a calendar are selected, and how.

#include "veltramond/base/calendar.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/calendar/month_calendar.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>
#include <limits>

namespace veltramond::editboxes {

using base::DateTime;
using Mode = MonthCalendarSelectionMode;

// Bounds count by whole days: with a Minimum of 10 March 15:00, 10 March 08:00 is still inside.
// The caller's own function is asked last, only for days that pass the other checks.
bool MonthCalendar::IsDateEnabled(const DateTime& date) const {
    bool isInside = Minimum().Date() <= date.Date() && date.Date() <= Maximum().Date();
    if (!isInside || Contains(DisabledDaysOfWeek(), date.DayOfWeek())) return false;
    auto isDisabled = IsDateDisabledFunc();
    return !isDisabled || !(*isDisabled)(date);
}

// A negative maximum means no limit; 0 lets no day be added.
int MonthCalendar::SelectionLimit() const {
    return MaxSelectionCount() < 0 ? std::numeric_limits<int>::max() : MaxSelectionCount();
}

// --- One date and all dates

void MonthCalendar::OnSelectedDateChanged(std::optional<DateTime> oldDate, std::optional<DateTime> newDate) {
    // SelectedDate and selectedDates mirror each other. The flag stops the change made on one side
    // from coming back from the other.
    if (isSynchronizing) return;
    {
        base::Temporarily synchronizing(isSynchronizing, true);
        if (newDate) {
            anchor = newDate;
            selectedDates->SetToSingleDateRange(ui::DateRange(*newDate, *newDate));
        } else {
            selectedDates->Clear();
        }
        // The view moves only for another day. A new time on the same day, or no date, redraws it
        // where it is.
        if (newDate && (!oldDate || oldDate->Date() != newDate->Date())) {
            auto direction = DirectionTo(ActiveDate(), *newDate);
            MoveActiveDate(*newDate);
            ShowView(direction, false);
        } else {
            UpdateViewInPlace();
        }
    }
    // Raised after the flag is reset, so that a handler may change the selection again and have
    // both sides follow.
    selectionChanged.Raise(*this, nullptr);
}

void MonthCalendar::OnSelectedDatesChanged() {
    if (isSynchronizing) return;
    {
        base::Temporarily synchronizing(isSynchronizing, true);
        // SelectedDate is the start of the first range, or null for an empty selection.
        ChangeValue(SelectedDateProperty(),
                    selectedDates->Count() > 0 ? std::optional((*selectedDates)[0].StartDate()) : std::nullopt);
        UpdateViewInPlace();
    }
    selectionChanged.Raise(*this, nullptr);
}

void MonthCalendar::OnSelectionModeChanged() {
    auto date = SelectedDate();
    // Single mode keeps only the selected date of a longer selection.
    if (SelectionMode() == Mode::Single && selectedDates->DayCount() > 1 && date) {
        selectedDates->SetToSingleDateRange(ui::DateRange(*date, *date));
    }
    UpdateCommands();
}

// --- The user's choice

DateTime MonthCalendar::WithRetainedTime(const DateTime& date) const {
    // With 3 May 14:30 selected, 9 May becomes 9 May 14:30, or 9 May 0:00 of the same kind if the
    // time cannot be retained. Without a selection it is plain midnight.
    auto selected = SelectedDate();
    if (!selected) return date.Date();
    auto day = DateTimeHelper::WithKind(date.Date(), selected->Kind());
    return CanRetainTime() ? day.Add(selected->TimeOfDay()) : day;
}

void MonthCalendar::SelectDate(DateTime date, bool raisesCommitted) {
    // These are read before the selection changes, since that can move the active date, and with
    // it the view and the focus.
    bool isShown = !DirectionTo(ActiveDate(), date);
    bool isCommitted = raisesCommitted && SelectionMode() == Mode::Single && IsDateEnabled(date) && isShown;
    bool hadItemFocus = FocusedItem() != nullptr;
    auto modifiers = ui::Keyboard::ModifierKeys();
    bool isControl = platform::Has(modifiers, platform::VirtualKeyModifiers::Control);
    bool isShift = platform::Has(modifiers, platform::VirtualKeyModifiers::Shift);
    // The retained time can fall outside the bounds on the first or last day, so the result is
    // pulled back to them.
    date = DateTimeHelper::Range(WithRetainedTime(date), Minimum(), Maximum());

    auto mode = SelectionMode();
    ui::DateRange day(date, date);
    // Toggles one day. Removing is possible even at the limit or for a disabled day; adding is
    // not. The anchor moves in each case, so a later Shift range starts here.
    if (mode == Mode::Multiple || (isControl && mode == Mode::Extended)) {
        bool isSelected = selectedDates->BinarySearch(date) >= 0;
        if (isSelected) {
            selectedDates->Remove(day);
        } else if (selectedDates->DayCount() < SelectionLimit() && IsDateEnabled(date)) {
            selectedDates->Add(day);
        }
        anchor = date;
    } else if (isShift && mode != Mode::Single && anchor) {
        // The anchor stays for the next range.
        auto range = ui::DateRange(*anchor, date);
        SelectDays({range.begin(), range.end()});
    } else if (IsDateEnabled(date)) {
        // OnSelectedDateChanged does the rest: it replaces the selected dates and moves the view.
        ChangeValue(SelectedDateProperty(), date);
        anchor = date;
    }
    // Focus goes back to a cell only if a cell had it. A range or a toggle in Multiple mode does
    // not move the active date, so the chosen date itself is focused there.
    if (hadItemFocus) FocusDate(isShift || mode == Mode::Multiple ? date : ActiveDate());
    if (isCommitted) RaiseSelectionCommittedEvent();
}

// Joins neighbouring days into ranges and skips disabled ones, which do not count towards the
// limit. Days must come in ascending order to be joined. With a limit of 3, the days 3, 4, 5, 7
// and 8, of which 5 is disabled, give the ranges 3 to 4 and 7.
void MonthCalendar::SelectDays(const std::vector<DateTime>& days) {
    std::vector<ui::DateRange> ranges;
    int rest = SelectionLimit();
    for (const auto& day : days) {
        if (rest == 0) break;
        if (!IsDateEnabled(day)) continue;
        --rest;
        bool isNext = !ranges.empty() && ranges.back().EndDate().AddDays(1) == day.Date();
        if (isNext) {
            ranges.back() = ui::DateRange(ranges.back().StartDate(), day);
        } else {
            ranges.emplace_back(day, day);
        }
    }
    // If no day is left, the present selection stays.
    if (ranges.size() == 1) selectedDates->SetToSingleDateRange(ranges[0]);
    if (ranges.size() > 1) selectedDates->SetToMultipleDateRanges(std::move(ranges));
}

void MonthCalendar::SelectDaysOfMonth(const std::function<bool(const DateTime&)>& isWanted) {
    if (ActiveViewMode() != MonthCalendarViewMode::Month) return;
    std::vector<DateTime> days;
    for (const auto& day : ui::DateRange::FromMonth(ActiveDate())) {
        if (isWanted(day)) days.push_back(day);
    }
    SelectDays(days);
}

void MonthCalendar::SelectToday() {
    SetActiveViewModeWithinBounds(MonthCalendarViewMode::Month);
    auto today = WithRetainedTime(base::LocalNow());
    if (IsDateEnabled(today)) ChangeValue(SelectedDateProperty(), today);
    // Needed where the selection did not move the view: today is disabled, or was selected already
    // while another period is shown.
    if (DirectionTo(ActiveDate(), today)) ChangeValue(ActiveDateProperty(), today);
}

}  // namespace veltramond::editboxes
