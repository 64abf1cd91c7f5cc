// The commands and keys of a calendar.

#include "veltramond/base/calendar.h"
#include "veltramond/editboxes/calendar/month_calendar.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/ui/controls/uniform_grid.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/delegate_command.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>

namespace veltramond::editboxes {

using base::DateTime;
using platform::VirtualKey;
using Mode = MonthCalendarViewMode;

// This and the getters below hand out what MakeCommands has stored in commands; before it has run
// they return null.
Ref<platform::ICommand> MonthCalendar::ClearSelectionCommand() const {
    return commands.clearSelection;
}
Ref<platform::ICommand> MonthCalendar::GoToNextViewCommand() const {
    return commands.goToNextView;
}
Ref<platform::ICommand> MonthCalendar::GoToPreviousViewCommand() const {
    return commands.goToPreviousView;
}
Ref<platform::ICommand> MonthCalendar::SelectDateCommand() const {
    return commands.selectDate;
}
Ref<platform::ICommand> MonthCalendar::SelectDayOfWeekCommand() const {
    return commands.selectDayOfWeek;
}
Ref<platform::ICommand> MonthCalendar::SelectTodayCommand() const {
    return commands.selectToday;
}
Ref<platform::ICommand> MonthCalendar::SelectWeekCommand() const {
    return commands.selectWeek;
}
Ref<platform::ICommand> MonthCalendar::ZoomInCommand() const {
    return commands.zoomIn;
}
Ref<platform::ICommand> MonthCalendar::ZoomOutCommand() const {
    return commands.zoomOut;
}

void MonthCalendar::MakeCommands() {
    // The lambdas capture a bare this, so each command is also given a reference to the calendar
    // they act on.
    auto make = [this](ui::DelegateCommand::Action execute, ui::DelegateCommand::Predicate canExecute = nullptr) {
        return Make<ui::DelegateCommand>(RefTo(this), std::move(execute), std::move(canExecute));
    };
    using SelectionModes = MonthCalendarSelectionMode;
    // Clearing counts as a choice, so the commit event follows even when nothing was selected.
    commands.clearSelection = make(
        [this](const Value&) {
            ChangeValue(SelectedDateProperty(), nullptr);
            RaiseSelectionCommittedEvent();
        },
        [this](const Value&) { return !IsReadOnly(); });
    commands.goToNextView = make([this](const Value&) { GoToView(1); }, [this](const Value&) { return CanGoToView(1); });
    commands.goToPreviousView =
        make([this](const Value&) { GoToView(-1); }, [this](const Value&) { return CanGoToView(-1); });
    // The check of the type in the predicate is what makes the conversion in the action valid.
    commands.selectDate = make([this](const Value& date) { SelectDate(date.As<DateTime>(), true); },
                               [this](const Value& date) { return !IsReadOnly() && date.Is<DateTime>(); });
    // The days of one weekday lie a week apart, so this needs a mode that can hold separate days;
    // Range is left out here, while selectWeek accepts it because a week is one run of days.
    commands.selectDayOfWeek = make(
        [this](const Value& value) {
            auto day = value.As<base::DayOfWeek>();
            SelectDaysOfMonth([day](const DateTime& date) { return date.DayOfWeek() == day; });
        },
        [this](const Value& value) {
            bool isPossible = SelectionMode() == SelectionModes::Multiple || SelectionMode() == SelectionModes::Extended;
            return isPossible && !IsReadOnly() && IsDayOfWeekSelectionEnabled() && value.Is<base::DayOfWeek>();
        });
    commands.selectToday = make(
        [this](const Value&) {
            SelectToday();
            RaiseSelectionCommittedEvent();
        },
        [this](const Value&) { return !IsReadOnly() && IsDateEnabled(base::LocalNow()); });
    commands.selectWeek = make(
        [this](const Value& value) {
            int week = value.As<int>();
            // The numbering of weeks depends on the first day of the week and on the length of the
            // first week, so both are read when the command runs, not when it is made.
            SelectDaysOfMonth([this, week](const DateTime& date) {
                return DateTimeHelper::GetWeekOfYear(date, DaysInFirstWeek(), ResolvedFirstDayOfWeek()) == week;
            });
        },
        [this](const Value& value) {
            return !IsReadOnly() && SelectionMode() != SelectionModes::Single && IsWeekNumberSelectionEnabled() &&
                   value.Is<int>();
        });
    // ZoomIn subtracts one from the mode, so Month, the closest view, has to be excluded here.
    commands.zoomIn =
        make([this](const Value& date) { ZoomIn(date); }, [this](const Value&) { return ActiveViewMode() != Mode::Month; });
    // Relies on the modes being numbered one apart from the closest view to the widest;
    // MaxViewMode is the upper end.
    commands.zoomOut = make(
        [this](const Value&) {
            ChangeValue(ActiveViewModeProperty(), static_cast<Mode>(static_cast<int>(ActiveViewMode()) + 1));
        },
        [this](const Value&) { return ActiveViewMode() < MaxViewMode(); });
}

// The predicates of these four read settings such as IsReadOnly and SelectionMode, so bound
// buttons must be told to ask again when one changes. MakeCommands must have run before.
void MonthCalendar::UpdateCommands() {
    for (const auto& command :
         {commands.clearSelection, commands.selectDayOfWeek, commands.selectToday, commands.selectWeek}) {
        command->RaiseCanExecuteChanged();
    }
}

// --- From period to period

bool MonthCalendar::CanGoToView(int step) const {
    auto mode = ActiveViewMode();
    // The time of day is dropped from the maximum: with 31 March 18:00 as Maximum, March compares
    // as 31 March 00:00 and April stays out of reach.
    return step > 0 ? Maximum().Date() > DateTimeHelper::GetMaximumForViewMode(mode, ActiveDate())
                    : Minimum() < DateTimeHelper::GetMinimumForViewMode(mode, ActiveDate());
}

/// How many months lie between the first days of two neighbouring periods.
static int MonthsIn(Mode mode) {
    // Whatever is not a month, year or decade counts as a century, 100 years of 12 months.
    return mode == Mode::Month ? 1 : mode == Mode::Year ? 12 : mode == Mode::Decade ? 120 : 1200;
}

// In decade view a step of -1 adds -120 months, so May 2024 becomes May 2014.
void MonthCalendar::GoToView(int step) {
    SetActiveDateWithinBounds(DateTimeHelper::AddMonths(ActiveDate(), step * MonthsIn(ActiveViewMode())));
}

// The chosen cell supplies only the part of the date that its view distinguishes; the rest comes
// from ActiveDate. Without a date, as from the keyboard, only the mode changes.
void MonthCalendar::ZoomIn(const Value& parameter) {
    auto mode = static_cast<Mode>(static_cast<int>(ActiveViewMode()) - 1);
    if (const auto* date = parameter.TryGet<DateTime>()) {
        auto active = ActiveDate();
        int year = mode == Mode::Month ? active.Year() : date->Year();
        int month = mode == Mode::Month ? date->Month() : active.Month();
        // The same place within the decade
        if (mode == Mode::Decade) year = std::max(1, date->Year() / 10 * 10 + active.Year() % 10);
        // From 31 January, choosing February 2024 gives the 29th, as the constructor needs a day
        // that exists.
        int day = std::min(active.Day(), DateTimeHelper::GetDaysInMonth(year, month));
        // The date moves first and without an animation, so that the change of mode then shows the
        // chosen period.
        MoveActiveDate(DateTime(year, month, day));
    }
    ChangeValue(ActiveViewModeProperty(), mode);
}

// --- Keys

void MonthCalendar::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    Control::OnKeyDown(arguments);
    if (arguments.Handled()) return;
    auto modifiers = ui::Keyboard::ModifierKeys();
    bool isControl = platform::Has(modifiers, platform::VirtualKeyModifiers::Control);
    bool isRange =
        SelectionMode() == MonthCalendarSelectionMode::Extended || SelectionMode() == MonthCalendarSelectionMode::Range;
    // Shift extends a selection only in the modes that know ranges; otherwise the arrow keys just
    // move the focus.
    bool isSelecting = !IsReadOnly() && isRange && platform::Has(modifiers, platform::VirtualKeyModifiers::Shift);
    switch (arguments.Key()) {
        case VirtualKey::Enter:
            // Enter returns without being marked as handled, whether or not it commits, so it
            // remains available to other handlers.
            if (SelectedDate() && modifiers == platform::VirtualKeyModifiers::None) RaiseSelectionCommittedEvent();
            return;
        case VirtualKey::PageUp:
            commands.goToPreviousView->Execute();
            break;
        case VirtualKey::PageDown:
            commands.goToNextView->Execute();
            break;
        case VirtualKey::Left:
            MoveFocus(-1, 0, isSelecting);
            break;
        case VirtualKey::Right:
            MoveFocus(1, 0, isSelecting);
            break;
        case VirtualKey::Up:
            MoveFocus(0, -1, isSelecting);
            break;
        case VirtualKey::Down:
            MoveFocus(0, 1, isSelecting);
            break;
        case VirtualKey::Add:
        case VirtualKey::Equal:
            // Without Control these keys are left unhandled.
            if (!isControl) return;
            commands.zoomIn->Execute();
            break;
        case VirtualKey::Subtract:
        case VirtualKey::Minus:
            if (!isControl) return;
            commands.zoomOut->Execute();
            break;
        default:
            return;
    }
    arguments.SetHandled(true);
}

void MonthCalendar::MoveFocus(int columns, int rows, bool isSelecting) {
    auto item = FocusedItem();
    // When no cell has the focus, the first arrow key only brings it to the active date. If that
    // fails, the move is counted from there.
    if (!item && FocusDate(ActiveDate())) return;
    auto start = item ? *item->Date() : ActiveDate();
    auto mode = ActiveViewMode();
    auto panel = base::As<ui::UniformGrid>(cells->ItemsPanelRoot());
    // A panel that is not a UniformGrid, or that reports no columns, counts as one cell per row.
    int cellsPerRow = mode == Mode::Month ? 7 : panel ? std::max(1, panel->Columns()) : 1;
    int steps = columns + rows * cellsPerRow;
    // A cell is one period of the next closer mode. Down moves 7 days in month view; in a year
    // view with 4 columns it moves 4 steps of 1 month, in a decade view with 4 columns 4 steps of
    // 12 months.
    auto target = mode == Mode::Month
                      ? DateTimeHelper::AddDays(start, steps)
                      : DateTimeHelper::AddMonths(start, steps * MonthsIn(static_cast<Mode>(static_cast<int>(mode) - 1)));
    // Disabled days are skipped in the direction of the move: with weekends disabled, Right from
    // Friday lands on Monday, and Left from Monday on Friday.
    auto date = FindEnabledDate(target, steps > 0);
    FocusDate(date.value_or(ActiveDate()));
    // No commit is raised, because a host may close the calendar on it while the range is still
    // being extended.
    if (date && isSelecting) SelectDate(*date, false);
}

std::optional<DateTime> MonthCalendar::FindEnabledDate(DateTime date, bool isForward) const {
    // Nobody looks further by arrow keys, and the program's own answer may take its time.
    constexpr int FarthestDay = 366;
    // Day 0 tests the given date itself, so an enabled target is returned unchanged.
    for (int day = 0; day <= FarthestDay; ++day) {
        if (IsDateEnabled(date)) return date;
        date = DateTimeHelper::AddDays(date, isForward ? 1 : -1);
    }
    return std::nullopt;
}

bool MonthCalendar::FocusDate(const DateTime& date) {
    // A date in another period goes through the animated change of view; within the shown period
    // only the active date moves.
    if (DirectionTo(ActiveDate(), date)) {
        SetActiveDateWithinBounds(date);
    } else {
        MoveActiveDate(date);
    }
    // Looked up only after the move, since the date may not have been on view before.
    auto item = FindItem(date);
    return item && item->Focus(platform::FocusState::Keyboard);
}

Ref<MonthCalendarItem> MonthCalendar::FindItem(const DateTime& date) const {
    Ref<MonthCalendarItem> found;
    for (int i = 0; cells && i < cells->Items().Count(); ++i) {
        auto item = std::static_pointer_cast<MonthCalendarItem>(cells->Items()[i].Object());
        // Cells must be in ascending order. In year view 17 March finds the cell of 1 March. A
        // date before the first cell finds nothing, one after the last finds the last; cells
        // without a date are passed over.
        if (item->Date() && *item->Date() <= date) found = item;  // the last that begins before it
    }
    return found;
}

Ref<MonthCalendarItem> MonthCalendar::FocusedItem() const {
    auto item = base::As<MonthCalendarItem>(platform::FocusManager::GetFocusedElement());
    // The focus is global and may be in another calendar, hence the last check. The date is
    // checked because MoveFocus dereferences it.
    return item && item->Date() && ui::VisualTreeHelperExtended::IsFocusWithin(*this) ? item : nullptr;
}

}  // namespace veltramond::editboxes
