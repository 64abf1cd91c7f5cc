#pragma once

#include "veltramond/editboxes/calendar/month_calendar_item.h"
#include "veltramond/editboxes/values/date_time_helper.h"
#include "veltramond/ui/data/data_filter.h"
#include "veltramond/ui/data/date_range_collection.h"
#include "veltramond/ui/data/text_extensions.h"
#include "veltramond/ui/transitions/transitioning_content_presenter.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::platform {
class ItemsControl;
class ItemsPanelTemplate;
}  // namespace veltramond::platform

namespace veltramond::ui {
class DelegateCommand;
}

namespace veltramond::editboxes {

enum class MonthCalendarSelectionMode {
    Single = 0,
    /// Each click adds or takes a day.
    Multiple = 1,
    /// Like Single, but Control adds a day and Shift a range.
    Extended = 2,
    /// Like Single, but Shift selects a range.
    Range = 3,
};
/// What the calendar goes back to when the focus leaves.
enum class MonthCalendarViewResetMode { None = 0, Today = 1, Active = 2, FirstSelected = 3 };
/// One bit for each day.
enum class DaysOfWeek {
    None = 0,
    Sunday = 1,
    Monday = 2,
    Tuesday = 4,
    Wednesday = 8,
    Thursday = 16,
    Friday = 32,
    Saturday = 64,
    Weekdays = 62,
    Weekend = 65,
    All = 127,
};
constexpr bool Contains(DaysOfWeek days, base::DayOfWeek day) {
    return (static_cast<int>(days) >> static_cast<int>(day) & 1) != 0;
}
/// Which week of a year is its first one.
enum class CalendarWeekRule { FirstDay = 0, FirstFullWeek = 1, FirstFourDayWeek = 2 };

/// Shows a month, and lets people choose days. Zoomed out it shows the months of a year, the years of a decade, the decades
/// of a century.
///
/// Template part: "PART_Presenter". The template's buttons bind to the commands, and to Title and TodayButtonText.
class MonthCalendar : public platform::Control {
    CLASS(MonthCalendar, platform::Control)
public:
    // What is shown
    PROPERTY(base::DateTime, ActiveDate)
    PROPERTY(MonthCalendarViewMode, ActiveViewMode)
    PROPERTY(MonthCalendarViewMode, MaxViewMode)
    PROPERTY(MonthCalendarViewResetMode, ViewResetMode)
    READ_ONLY_PROPERTY(std::u16string, Title)
    READ_ONLY_PROPERTY(bool, IsKeyboardFocusWithin)
    void Refresh(bool requiresNewView) { ShowView(std::nullopt, requiresNewView); }

    // What is selected
    PROPERTY(std::optional<base::DateTime>, SelectedDate)
    ui::DateRangeCollection& SelectedDates() { return *selectedDates; }
    PROPERTY(MonthCalendarSelectionMode, SelectionMode)
    /// Negative for any number.
    PROPERTY(int, MaxSelectionCount)
    /// A newly chosen day keeps the time of the one before.
    PROPERTY(bool, CanRetainTime)
    void SelectToday();

    // What may be selected
    PROPERTY(base::DateTime, Minimum)
    PROPERTY(base::DateTime, Maximum)
    PROPERTY(editboxes::DaysOfWeek, DisabledDaysOfWeek)
    PROPERTY(Ref<ui::Predicate>, IsDateDisabledFunc)
    PROPERTY(bool, IsDayOfWeekSelectionEnabled)
    PROPERTY(bool, IsWeekNumberSelectionEnabled)
    bool IsDateEnabled(const base::DateTime& date) const;
    /// The user may go from month to month, and selects nothing.
    PROPERTY(bool, IsReadOnly)

    // How it is written. Without a value, the culture decides.
    PROPERTY(std::optional<base::DayOfWeek>, FirstDayOfWeek)
    PROPERTY(std::optional<editboxes::CalendarWeekRule>, CalendarWeekRule)
    PROPERTY(ui::DayOfWeekFormatPattern, DayOfWeekFormatPattern)
    PROPERTY(bool, IsTodayHighlighted)
    PROPERTY(bool, IsWeekNumberColumnVisible)

    // For the template
    PROPERTY(bool, IsClearButtonVisible)
    PROPERTY(bool, IsTodayButtonVisible)
    PROPERTY(std::u16string, ClearButtonText)
    READ_ONLY_PROPERTY(std::u16string, TodayButtonText)
    PROPERTY(Ref<const platform::Style>, ClearButtonStyle)
    PROPERTY(Ref<const platform::Style>, NavigationButtonStyle)
    PROPERTY(Ref<const platform::Style>, TitleButtonStyle)
    PROPERTY(Ref<const platform::Style>, TodayButtonStyle)
    PROPERTY(Ref<platform::ItemsPanelTemplate>, DayItemsPanelTemplate)
    PROPERTY(Ref<platform::ItemsPanelTemplate>, DayNameItemsPanelTemplate)
    PROPERTY(Ref<platform::ItemsPanelTemplate>, WeekNumberItemsPanelTemplate)
    PROPERTY(Ref<platform::ItemsPanelTemplate>, MonthItemsPanelTemplate)
    PROPERTY(Ref<platform::ItemsPanelTemplate>, YearItemsPanelTemplate)
    PROPERTY(Ref<platform::ItemsPanelTemplate>, DecadeItemsPanelTemplate)
    // Without a template, an item shows its date as text.
    PROPERTY(Ref<platform::DataTemplate>, DayItemTemplate)
    PROPERTY(Ref<platform::DataTemplateSelector>, DayItemTemplateSelector)
    PROPERTY(Ref<const platform::Style>, DayNameItemContainerStyle)
    PROPERTY(Ref<const platform::Style>, WeekNumberItemContainerStyle)
    PROPERTY(Ref<platform::DataTemplate>, DayNameItemTemplate)
    PROPERTY(Ref<platform::DataTemplate>, WeekNumberItemTemplate)
    PROPERTY(Ref<platform::DataTemplate>, MonthItemTemplate)
    PROPERTY(Ref<platform::DataTemplate>, YearItemTemplate)
    PROPERTY(Ref<platform::DataTemplate>, DecadeItemTemplate)

    // Commands
    Ref<platform::ICommand> ClearSelectionCommand() const;
    Ref<platform::ICommand> GoToNextViewCommand() const;
    Ref<platform::ICommand> GoToPreviousViewCommand() const;
    Ref<platform::ICommand> SelectDateCommand() const;
    Ref<platform::ICommand> SelectDayOfWeekCommand() const;
    Ref<platform::ICommand> SelectTodayCommand() const;
    Ref<platform::ICommand> SelectWeekCommand() const;
    Ref<platform::ICommand> ZoomInCommand() const;
    Ref<platform::ICommand> ZoomOutCommand() const;

    Event<MonthCalendar&, std::nullptr_t>& SelectionChanged() { return selectionChanged; }
    /// The user has made a choice: whoever shows the calendar for it may close it.
    Event<MonthCalendar&, std::nullptr_t>& SelectionCommitted() { return selectionCommitted; }

protected:
    // For subclasses that decorate items. The base does what the calendar needs.
    virtual void UpdateDateItem(MonthCalendarItem& item, const std::optional<base::DateTime>& date);
    virtual void UpdateDayNameItem(MonthCalendarItem& item, base::DayOfWeek day);
    virtual void UpdateWeekNumberItem(MonthCalendarItem& item, int weekNumber);

    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;
    void OnConstructed() override;
    void OnApplyTemplate() override;
    void OnGotFocus(platform::RoutedEventArgs& arguments) override;
    void OnLostFocus(platform::RoutedEventArgs& arguments) override;
    void OnKeyDown(platform::KeyRoutedEventArgs& arguments) override;

private:
    // Views
    enum class Direction { Forward, Backward, ZoomIn, ZoomOut };
    void ShowView(std::optional<Direction> direction, bool requiresNewView);
    void BuildView();
    Ref<platform::ItemsControl> MakeItems(const Ref<platform::ItemsPanelTemplate>& panel,
                                          Ref<const platform::Style> itemStyle = nullptr) const;
    void UpdateView();
    void UpdateTexts();
    /// The date of a cell; none where time has not begun or has ended.
    std::optional<base::DateTime> DateOfCell(int index) const;
    std::u16string TextOf(const base::DateTime& date) const;
    base::DayOfWeek ResolvedFirstDayOfWeek() const;
    int DaysInFirstWeek() const;

    void OnActiveDateChanged(base::DateTime oldDate, base::DateTime newDate);
    void OnActiveViewModeChanged(MonthCalendarViewMode oldMode, MonthCalendarViewMode newMode);
    void OnMaxViewModeChanged();
    void OnRangeChanged();
    void OnMonthSettingChanged();
    void OnSelectableChanged();
    void UpdateViewInPlace() { ShowView(std::nullopt, false); }
    void OnIsKeyboardFocusWithinChanged();

    /// None when both lie in the period that is shown.
    std::optional<Direction> DirectionTo(const base::DateTime& from, const base::DateTime& to) const;
    /// Keeps to periods that have selectable days.
    void SetActiveDateWithinBounds(const base::DateTime& date);
    /// The same without an animation; the caller shows the view.
    void MoveActiveDate(const base::DateTime& date);
    void SetActiveViewModeWithinBounds(MonthCalendarViewMode mode);
    void GoToView(int step);
    bool CanGoToView(int step) const;
    void ZoomIn(const Value& parameter);

    // Selection
    void OnSelectedDateChanged(std::optional<base::DateTime> oldDate, std::optional<base::DateTime> newDate);
    void OnSelectedDatesChanged();
    void OnSelectionModeChanged();
    void SelectDate(base::DateTime date, bool raisesCommitted);
    /// Replaces the selection by those of the days that may be selected, as many as are allowed.
    void SelectDays(const std::vector<base::DateTime>& days);
    void SelectDaysOfMonth(const std::function<bool(const base::DateTime&)>& isWanted);
    int SelectionLimit() const;
    base::DateTime WithRetainedTime(const base::DateTime& date) const;
    void RaiseSelectionCommittedEvent() { selectionCommitted.Raise(*this, nullptr); }

    // Keys
    void MakeCommands();
    void UpdateCommands();
    void MoveFocus(int columns, int rows, bool isSelecting);
    std::optional<base::DateTime> FindEnabledDate(base::DateTime date, bool isForward) const;
    /// Answers whether its item could take the focus.
    bool FocusDate(const base::DateTime& date);
    Ref<MonthCalendarItem> FindItem(const base::DateTime& date) const;
    Ref<MonthCalendarItem> FocusedItem() const;

    Ref<ui::TransitioningContentPresenter> presenter;
    Subscription transitionCompleted;
    Ref<platform::ItemsControl> dayNames;
    Ref<platform::ItemsControl> weekNumbers;  // null when they are hidden
    Ref<platform::ItemsControl> cells;
    bool isMovingActiveDate = false;
    bool restoresFocus = false;

    Ref<ui::DateRangeCollection> selectedDates = Make<ui::DateRangeCollection>();
    Subscription selectedDatesChanged;
    Subscription unloaded;
    std::optional<base::DateTime> anchor;  // of ranges
    bool isSynchronizing = false;

    struct Commands {
        Ref<ui::DelegateCommand> clearSelection, goToNextView, goToPreviousView, selectDate, selectDayOfWeek, selectToday,
            selectWeek, zoomIn, zoomOut;
    };
    Commands commands;

    Event<MonthCalendar&, std::nullptr_t> selectionChanged;
    Event<MonthCalendar&, std::nullptr_t> selectionCommitted;
};

}  // namespace veltramond::editboxes

ENUMERATION(veltramond::editboxes::MonthCalendarSelectionMode, u"MonthCalendarSelectionMode", {u"Single", 0},
            {u"Multiple", 1}, {u"Extended", 2}, {u"Range", 3})
ENUMERATION(veltramond::editboxes::MonthCalendarViewResetMode, u"MonthCalendarViewResetMode", {u"None", 0}, {u"Today", 1},
            {u"Active", 2}, {u"FirstSelected", 3})
FLAGS(veltramond::editboxes::DaysOfWeek, u"DaysOfWeek", {u"None", 0}, {u"Sunday", 1}, {u"Monday", 2}, {u"Tuesday", 4},
      {u"Wednesday", 8}, {u"Thursday", 16}, {u"Friday", 32}, {u"Saturday", 64}, {u"Weekdays", 62}, {u"Weekend", 65},
      {u"All", 127})
ENUMERATION(veltramond::editboxes::CalendarWeekRule, u"CalendarWeekRule", {u"FirstDay", 0}, {u"FirstFullWeek", 1},
            {u"FirstFourDayWeek", 2})
