/*
 * Shows a month, year, decade or century as a grid of cells and moves between them. A new period,
 * mode or layout leads from the property callbacks to ShowView, which builds a new grid with a
 * transition or fills the present items again. DateOfCell turns a cell into its date, and
 * UpdateDateItem derives the look and state of the item from it. The keyboard focus has to survive
 * the exchange of the grid, so building, the end of the transition and the loss of focus share
 * restoresFocus.
 */
#include "veltramond/editboxes/calendar/month_calendar.h"

#include "veltramond/base/calendar.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/boxes/edit_box_automation_peers.h"
#include "veltramond/editboxes/string_resources.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/delegate_command.h"

#include <algorithm>
#include <limits>

namespace veltramond::editboxes {

using base::DateTime;
using platform::Affects;
using Mode = MonthCalendarViewMode;

// Item templates, items panels and item container styles have no callback: BuildView reads them,
// so a new one shows with the next view that is built.
DEFINE_PROPERTY(MonthCalendar, ActiveDate, base::LocalNow().Date(), Affects::Nothing, &MonthCalendar::OnActiveDateChanged)
DEFINE_PROPERTY(MonthCalendar, ActiveViewMode, Mode::Month, Affects::Nothing, &MonthCalendar::OnActiveViewModeChanged)
DEFINE_PROPERTY(MonthCalendar, MaxViewMode, Mode::Century, Affects::Nothing, &MonthCalendar::OnMaxViewModeChanged)
DEFINE_PROPERTY(MonthCalendar, ViewResetMode, MonthCalendarViewResetMode::None)
DEFINE_READ_ONLY_PROPERTY(MonthCalendar, Title, {})
DEFINE_READ_ONLY_PROPERTY(MonthCalendar, IsKeyboardFocusWithin, false, Affects::Nothing,
                          &MonthCalendar::OnIsKeyboardFocusWithinChanged)
DEFINE_PROPERTY(MonthCalendar, SelectedDate, std::nullopt, Affects::Nothing, &MonthCalendar::OnSelectedDateChanged)
DEFINE_PROPERTY(MonthCalendar, SelectionMode, MonthCalendarSelectionMode::Single, Affects::Nothing,
                &MonthCalendar::OnSelectionModeChanged)
DEFINE_PROPERTY(MonthCalendar, MaxSelectionCount, -1)
DEFINE_PROPERTY(MonthCalendar, CanRetainTime, false)
DEFINE_PROPERTY(MonthCalendar, Minimum, DateTimeHelper::DefaultMinDateTime, Affects::Nothing, &MonthCalendar::OnRangeChanged)
DEFINE_PROPERTY(MonthCalendar, Maximum, DateTimeHelper::DefaultMaxDateTime, Affects::Nothing, &MonthCalendar::OnRangeChanged)
DEFINE_PROPERTY(MonthCalendar, DisabledDaysOfWeek, DaysOfWeek::None, Affects::Nothing, &MonthCalendar::OnSelectableChanged)
DEFINE_PROPERTY(MonthCalendar, IsDateDisabledFunc, nullptr, Affects::Nothing, &MonthCalendar::OnSelectableChanged)
DEFINE_PROPERTY(MonthCalendar, IsReadOnly, false, Affects::Nothing, &MonthCalendar::UpdateCommands)
DEFINE_PROPERTY(MonthCalendar, IsDayOfWeekSelectionEnabled, true, Affects::Nothing, &MonthCalendar::UpdateCommands)
DEFINE_PROPERTY(MonthCalendar, IsWeekNumberSelectionEnabled, true, Affects::Nothing, &MonthCalendar::UpdateCommands)
DEFINE_PROPERTY(MonthCalendar, FirstDayOfWeek, std::nullopt, Affects::Nothing, &MonthCalendar::OnMonthSettingChanged)
DEFINE_PROPERTY(MonthCalendar, CalendarWeekRule, std::nullopt, Affects::Nothing, &MonthCalendar::OnMonthSettingChanged)
DEFINE_PROPERTY(MonthCalendar, DayOfWeekFormatPattern, ui::DayOfWeekFormatPattern::AbbreviatedUppercase, Affects::Nothing,
                &MonthCalendar::OnMonthSettingChanged)
DEFINE_PROPERTY(MonthCalendar, IsTodayHighlighted, true, Affects::Nothing, &MonthCalendar::UpdateViewInPlace)
DEFINE_PROPERTY(MonthCalendar, IsWeekNumberColumnVisible, false, Affects::Nothing, &MonthCalendar::OnMonthSettingChanged)
DEFINE_PROPERTY(MonthCalendar, IsClearButtonVisible, false)
DEFINE_PROPERTY(MonthCalendar, IsTodayButtonVisible, true)
DEFINE_PROPERTY(MonthCalendar, ClearButtonText, SR::GetString(SRName::UICalendarClearButtonText))
DEFINE_READ_ONLY_PROPERTY(MonthCalendar, TodayButtonText, {})
DEFINE_PROPERTY(MonthCalendar, ClearButtonStyle, nullptr)
DEFINE_PROPERTY(MonthCalendar, NavigationButtonStyle, nullptr)
DEFINE_PROPERTY(MonthCalendar, TitleButtonStyle, nullptr)
DEFINE_PROPERTY(MonthCalendar, TodayButtonStyle, nullptr)
DEFINE_PROPERTY(MonthCalendar, DayItemsPanelTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, DayNameItemsPanelTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, WeekNumberItemsPanelTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, MonthItemsPanelTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, YearItemsPanelTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, DecadeItemsPanelTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, DayItemTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, DayItemTemplateSelector, nullptr)
DEFINE_PROPERTY(MonthCalendar, DayNameItemContainerStyle, nullptr)
DEFINE_PROPERTY(MonthCalendar, WeekNumberItemContainerStyle, nullptr)
DEFINE_PROPERTY(MonthCalendar, DayNameItemTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, WeekNumberItemTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, MonthItemTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, YearItemTemplate, nullptr)
DEFINE_PROPERTY(MonthCalendar, DecadeItemTemplate, nullptr)

void MonthCalendar::OnConstructed() {
    Control::OnConstructed();
    // ShowView and BuildView use the commands, so these come first.
    MakeCommands();
    selectedDatesChanged = selectedDates->CollectionChanged().Subscribe([this](auto&, auto&) { OnSelectedDatesChanged(); });
    unloaded = Unloaded().Subscribe([this](auto&, auto) { ChangeValue(ActiveViewModeProperty(), Mode::Month); });
    // A program may run for more than a day.
    MoveActiveDate(base::LocalNow().Date());
    // MoveActiveDate does not show a view, so the title is still to be written.
    UpdateTexts();
}

Ref<platform::AutomationPeer> MonthCalendar::OnCreateAutomationPeer() {
    return Make<NamedControlAutomationPeer>(*this, platform::AutomationControlType::Pane, u"month calendar");
}

void MonthCalendar::OnApplyTemplate() {
    Control::OnApplyTemplate();
    presenter = GetTemplateChild<ui::TransitioningContentPresenter>(u"PART_Presenter");
    // Lets go of the former presenter, even when the new template has none.
    transitionCompleted = {};
    if (presenter) {
        transitionCompleted = presenter->TransitionCompleted().Subscribe([this](auto&, auto&) {
            // The new item may not have been able to take the focus before the transition was
            // over. This tries again only while the focus is still owed.
            if (restoresFocus) restoresFocus = !FocusDate(ActiveDate());
        });
    }
    // The grid that cells belongs to sits in the former presenter, so filling it again would not
    // do.
    ShowView(std::nullopt, true);
}

// --- Views

void MonthCalendar::ShowView(std::optional<Direction> direction, bool requiresNewView) {
    UpdateTexts();
    if (!presenter) return;
    Ref<ui::TimedContentTransition> transition;
    if (direction == Direction::Forward || direction == Direction::Backward) {
        auto slide = Make<ui::SlideContentTransition>();
        slide->SetIsFromContentPushed(true);
        transition = slide;
    } else if (direction) {
        transition = Make<ui::FadedZoomContentTransition>();
    }
    if (transition) {
        // A step forward or into detail plays as In, the others as Out.
        bool isIn = direction == Direction::Forward || direction == Direction::ZoomIn;
        transition->SetMode(isIn ? ui::ContentTransitionMode::In : ui::ContentTransitionMode::Out);
    }
    presenter->SetTransition(transition);
    // Without a direction the cells keep their layout and only get new contents: from 3 to 20 May
    // nothing slides.
    if (direction || requiresNewView || !cells) {
        BuildView();
    } else {
        UpdateView();
    }
    commands.goToNextView->RaiseCanExecuteChanged();
    commands.goToPreviousView->RaiseCanExecuteChanged();
}

Ref<platform::ItemsControl> MonthCalendar::MakeItems(const Ref<platform::ItemsPanelTemplate>& panel,
                                                     Ref<const platform::Style> itemStyle) const {
    auto items = Make<platform::ItemsControl>();
    items->SetIsTabStop(false);
    if (panel) items->SetItemsPanel(panel);
    items->SetItemContainerStyle(std::move(itemStyle));
    return items;
}

void MonthCalendar::BuildView() {
    // A restoration still owed from the former view counts as well, so that quick steps from view
    // to view do not lose the focus.
    bool hadFocus = restoresFocus || FocusedItem();
    auto mode = ActiveViewMode();
    // Makes empty items; UpdateView gives them their dates and texts. Headers are left out of the
    // tab order.
    auto addItems = [](platform::ItemsControl& list, int count, const Ref<platform::ICommand>& command,
                       const Ref<platform::DataTemplate>& itemTemplate, bool isHeader) {
        for (int i = 0; i < count; ++i) {
            auto item = Make<MonthCalendarItem>();
            item->SetCommand(command);
            item->SetContentTemplate(itemTemplate);
            item->SetIsHeader(isHeader);
            if (isHeader) item->SetIsTabStop(false);
            list.Items().Add(item);
        }
    };
    auto grid = Make<platform::Grid>();
    grid->SetBackground(Background());
    // The new view never needs less room than the one that it pushes away.
    Size former = presenter->Margin().Inside(presenter->DesiredSize());
    grid->SetMinWidth(former.width);
    grid->SetMinHeight(former.height);
    // UpdateView takes null to mean that there are no such headers.
    dayNames = weekNumbers = nullptr;
    if (mode == Mode::Month) {
        // Row and column 0 fit the headers, row and column 1 take the remaining room for the
        // cells.
        for (auto length : {platform::GridLength::Auto(), platform::GridLength::Star()}) {
            grid->RowDefinitions().Add(Make<platform::RowDefinition>());
            grid->RowDefinitions()[grid->RowDefinitions().Count() - 1]->SetHeight(length);
            grid->ColumnDefinitions().Add(Make<platform::ColumnDefinition>());
            grid->ColumnDefinitions()[grid->ColumnDefinitions().Count() - 1]->SetWidth(length);
        }
        dayNames = MakeItems(DayNameItemsPanelTemplate(), DayNameItemContainerStyle());
        addItems(*dayNames, 7, commands.selectDayOfWeek, DayNameItemTemplate(), true);
        platform::Grid::SetColumn(*dayNames, 1);
        grid->Children().Add(dayNames);
        if (IsWeekNumberColumnVisible()) {
            weekNumbers = MakeItems(WeekNumberItemsPanelTemplate(), WeekNumberItemContainerStyle());
            addItems(*weekNumbers, 6, commands.selectWeek, WeekNumberItemTemplate(), true);
            platform::Grid::SetRow(*weekNumbers, 1);
            grid->Children().Add(weekNumbers);
        }
        cells = MakeItems(DayItemsPanelTemplate());
        // Six weeks of seven days hold every month: 31 days that begin in the last column need 6 +
        // 31 = 37 cells.
        addItems(*cells, 42, commands.selectDate, DayItemTemplate(), false);
        platform::Grid::SetRow(*cells, 1);
        platform::Grid::SetColumn(*cells, 1);
    } else {
        bool isYear = mode == Mode::Year;
        bool isDecade = mode == Mode::Decade;
        cells = MakeItems(isYear     ? MonthItemsPanelTemplate()
                          : isDecade ? YearItemsPanelTemplate()
                                     : DecadeItemsPanelTemplate());
        auto itemTemplate = isYear ? MonthItemTemplate() : isDecade ? YearItemTemplate() : DecadeItemTemplate();
        addItems(*cells, isYear ? 12 : 10, commands.zoomIn, itemTemplate, false);
    }
    grid->Children().Add(cells);
    UpdateView();
    // The content that had the focus goes: the calendar keeps it until the new one is there. Keys may come before that has
    // slid into its place.
    if (hadFocus) {
        // A control takes the focus only as a tab stop, so the calendar itself becomes one just
        // for this moment.
        ChangeValue(IsTabStopProperty(), true);
        Focus(platform::FocusState::Programmatic);
        ChangeValue(IsTabStopProperty(), false);
    }
    presenter->SetContent(grid);
    // If the new item cannot take it yet, the end of the transition tries again.
    if (hadFocus) restoresFocus = !FocusDate(ActiveDate());
}

void MonthCalendar::UpdateView() {
    auto itemAt = [](platform::ItemsControl& list, int index) -> MonthCalendarItem& {
        return static_cast<MonthCalendarItem&>(*list.Items()[index].Object());
    };
    auto first = ResolvedFirstDayOfWeek();
    for (int i = 0; dayNames && i < 7; ++i) {
        // Wraps around at the end of the week: with a first day of 1, the last column gets (1 + 6)
        // % 7 = 0.
        UpdateDayNameItem(itemAt(*dayNames, i), static_cast<base::DayOfWeek>((static_cast<int>(first) + i) % 7));
    }
    for (int row = 0; weekNumbers && row < 6; ++row) {
        // The first row tells the week of the first, not that of the days before.
        auto date = row == 0 ? DateTimeHelper::GetMinimumForViewMode(Mode::Month, ActiveDate()) : DateOfCell(row * 7);
        // A row that starts after the last possible date takes the week of that date.
        int week = DateTimeHelper::GetWeekOfYear(date.value_or(DateTime::MaxValue), DaysInFirstWeek(), first);
        UpdateWeekNumberItem(itemAt(*weekNumbers, row), week);
    }
    for (int i = 0; i < cells->Items().Count(); ++i) UpdateDateItem(itemAt(*cells, i), DateOfCell(i));
}

// Gives the first day of what the cell stands for, reckoned from ActiveDate; null where there is
// no such date.
std::optional<DateTime> MonthCalendar::DateOfCell(int index) const {
    auto mode = ActiveViewMode();
    auto start = DateTimeHelper::GetMinimumForViewMode(mode, ActiveDate());
    if (mode == Mode::Month) {
        // The first of the month sits in its own column, and the cells before it count back into
        // the month before: if its slot is 2, cell 0 is two days earlier and cell 2 is the first
        // itself.
        int day = index - DateTimeHelper::GetDayOfWeekSlotIndex(start, ResolvedFirstDayOfWeek());
        // Reckoned in ticks, since the range has to be checked before there is a DateTime: the
        // grid may run past either end of all dates.
        int64_t ticks = start.Ticks() + base::TimeSpan(std::chrono::days(day)).count();
        return ticks < 0 || ticks > DateTime::MaxValue.Ticks() ? std::nullopt : std::optional(DateTime::FromTicks(ticks));
    }
    if (mode == Mode::Year) return DateTime(start.Year(), index + 1, 1);
    // The first decade of all begins with a year that there was not.
    int size = mode == Mode::Decade ? 1 : 10;
    // Integer division finds the start: 2024 gives 2020 to 2029 in a decade, and 2000, 2010 and so
    // on to 2090 in a century.
    int year = ActiveDate().Year() / (size * 10) * (size * 10) + index * size;
    // In the first century the first cell starts with year 1. In the first decade the cell stands
    // for the year 0 alone, so it stays empty.
    if (year == 0 && mode == Mode::Century) year = 1;
    return year < 1 ? std::nullopt : std::optional(DateTime(year, 1, 1));
}

std::u16string MonthCalendar::TextOf(const DateTime& date) const {
    switch (ActiveViewMode()) {
        case Mode::Month:
            // A lone d would mean the short date in .NET-style patterns; with the percent sign it
            // is the number of the day.
            return DateTimeHelper::ConvertToString(date, u"%d");
        case Mode::Year:
            return base::Culture::Current().Dates().abbreviatedMonthNames[date.Month() - 1];
        case Mode::Decade:
            return DateTimeHelper::ConvertToString(date, u"yyyy");
        default:
            return DateTimeHelper::GetDecadeString(date, true);
    }
}

void MonthCalendar::UpdateDateItem(MonthCalendarItem& item, const std::optional<DateTime>& date) {
    item.SetDataContext(date);
    item.SetIsEnabled(date.has_value());
    if (!date) {
        item.SetContent(nullptr);
        return item.SetIsSelected(false);
    }
    auto mode = ActiveViewMode();
    // Cells are one level finer than the view: in a year they are months, so the cell of 1 May
    // runs to the last of May.
    auto cellMode = mode == Mode::Month ? mode : static_cast<Mode>(static_cast<int>(mode) - 1);
    auto last = mode == Mode::Month ? *date : DateTimeHelper::GetMaximumForViewMode(cellMode, *date);
    auto today = base::LocalNow().Date();
    item.SetCommandParameter(*date);
    bool hasTemplate = item.ContentTemplate() != nullptr;
    if (auto selector = DayItemTemplateSelector(); selector && mode == Mode::Month) {
        auto chosen = selector->SelectTemplate(*date, item);
        if (chosen) item.SetContentTemplate(chosen);
        hasTemplate = hasTemplate || chosen;
    }
    // A template gets the date itself to format; without one the text is ready made.
    item.SetContent(hasTemplate ? Value(*date) : Value(TextOf(*date)));
    item.SetContainsToday(IsTodayHighlighted() && *date <= today && today <= last);
    // A longer period is enabled as soon as it touches the allowed range: with a Minimum of 15
    // May, May is enabled and April is not. Single disabled days do not matter there.
    item.SetIsEnabled(mode == Mode::Month ? IsDateEnabled(*date) : Minimum().Date() <= last && *date <= Maximum().Date());
    item.SetIsInactive(DirectionTo(ActiveDate(), *date).has_value());
    // Where the focus comes in
    bool isActive = *date <= ActiveDate() && ActiveDate().Date() <= last;
    item.SetTabIndex(isActive && !item.IsInactive() ? 0 : std::numeric_limits<int>::max());
    // In the wider views one selected day marks its whole month, year or decade.
    item.SetIsSelected(selectedDates->OverlapsWith(ui::DateRange(*date, last)));
}

void MonthCalendar::UpdateDayNameItem(MonthCalendarItem& item, base::DayOfWeek day) {
    item.SetCommandParameter(day);
    item.SetDataContext(day);
    item.SetContent(ui::DayOfWeekExtensions::ToString(day, DayOfWeekFormatPattern(), base::Culture::Current()));
}

void MonthCalendar::UpdateWeekNumberItem(MonthCalendarItem& item, int weekNumber) {
    item.SetCommandParameter(weekNumber);
    item.SetContent(weekNumber);
}

void MonthCalendar::UpdateTexts() {
    auto date = ActiveDate();
    auto format = [&](std::u16string_view pattern) { return DateTimeHelper::ConvertToString(date, pattern); };
    const auto& pattern = base::Culture::Current().Dates().yearMonthPattern;
    std::u16string title;
    switch (ActiveViewMode()) {
        case Mode::Month:
            title = format(pattern.empty() ? u"MMMM yyyy" : pattern);
            break;
        case Mode::Year:
            title = format(u"yyyy");
            break;
        case Mode::Decade:
            title = DateTimeHelper::GetDecadeString(date, false);
            break;
        default:
            title = DateTimeHelper::GetCenturyString(date);
    }
    SetValue(TitleProperty(), title);
    // Read anew each time, so that the day is right after midnight as soon as the view changes.
    auto today = DateTimeHelper::ConvertToString(base::LocalNow(), DateTimeHelper::GetResolvedFormat(u"d"));
    SetValue(TodayButtonTextProperty(), SR::GetString(SRName::UICalendarTodayButtonText, {today}));
}

base::DayOfWeek MonthCalendar::ResolvedFirstDayOfWeek() const {
    return FirstDayOfWeek().value_or(base::WeeksOf(base::Culture::Current()).firstDay);
}

int MonthCalendar::DaysInFirstWeek() const {
    auto rule = CalendarWeekRule();
    if (!rule) return base::WeeksOf(base::Culture::Current()).daysInFirstWeek;
    using enum editboxes::CalendarWeekRule;
    // The number of days that the first week must have in the new year. If 1 January is a Friday
    // and weeks begin on Monday, three days are in it: enough for 1, but not for 4 or 7.
    return *rule == FirstDay ? 1 : *rule == FirstFullWeek ? 7 : 4;
}

// --- The period that is shown

void MonthCalendar::OnActiveDateChanged(DateTime oldDate, DateTime newDate) {
    // Whoever uses MoveActiveDate has to see to the view and the title. Another time on the same
    // day changes nothing that is shown.
    if (isMovingActiveDate || oldDate.Date() == newDate.Date()) return;
    ShowView(DirectionTo(oldDate, newDate), false);
}

// Compares the starts of the shown periods: from 31 May to 1 June is forward in the month view,
// but null in the year view, where both are in the same year.
std::optional<MonthCalendar::Direction> MonthCalendar::DirectionTo(const DateTime& from, const DateTime& to) const {
    auto start = [&](const DateTime& date) { return DateTimeHelper::GetMinimumForViewMode(ActiveViewMode(), date); };
    if (start(from) == start(to)) return std::nullopt;
    return from < to ? Direction::Forward : Direction::Backward;
}

void MonthCalendar::OnActiveViewModeChanged(Mode oldMode, Mode newMode) {
    // Finer modes have lower values. The grid is always a new one, since its cells stand for
    // something else.
    ShowView(newMode < oldMode ? Direction::ZoomIn : Direction::ZoomOut, true);
}

void MonthCalendar::OnMaxViewModeChanged() {
    if (MaxViewMode() < ActiveViewMode()) ChangeValue(ActiveViewModeProperty(), MaxViewMode());
}

void MonthCalendar::SetActiveViewModeWithinBounds(Mode mode) {
    ChangeValue(ActiveViewModeProperty(), std::min(mode, MaxViewMode()));
}

void MonthCalendar::SetActiveDateWithinBounds(const DateTime& date) {
    auto mode = ActiveViewMode();
    // The limits are widened to whole periods: with a Minimum of 15 May the month view lets 3 May
    // be active, and the year view even 1 January. So a step to the period that holds the limit
    // keeps its day.
    ChangeValue(ActiveDateProperty(),
                DateTimeHelper::Range(date.Date(), DateTimeHelper::GetMinimumForViewMode(mode, Minimum()),
                                      DateTimeHelper::GetMaximumForViewMode(mode, Maximum())));
}

void MonthCalendar::MoveActiveDate(const DateTime& date) {
    base::Temporarily moving(isMovingActiveDate, true);
    SetActiveDateWithinBounds(date);
}

void MonthCalendar::OnMonthSettingChanged() {
    // The other views show none of this, and going back to the month builds it anew.
    if (ActiveViewMode() == Mode::Month) ShowView(std::nullopt, true);
}

void MonthCalendar::OnSelectableChanged() {
    UpdateCommands();
    UpdateViewInPlace();
}

void MonthCalendar::OnRangeChanged() {
    UpdateCommands();
    auto selected = SelectedDate();
    auto allowed = selected ? std::optional(DateTimeHelper::Range(*selected, Minimum(), Maximum())) : std::nullopt;
    // A changed SelectedDate runs its own callback, so the view is updated here only when the
    // selection stays as it is or there is none.
    if (allowed != selected) {
        ChangeValue(SelectedDateProperty(), allowed);
    } else {
        UpdateViewInPlace();
    }
}

// --- Focus

void MonthCalendar::OnGotFocus(platform::RoutedEventArgs& arguments) {
    Control::OnGotFocus(arguments);
    SetValue(IsKeyboardFocusWithinProperty(), true);
}

void MonthCalendar::OnLostFocus(platform::RoutedEventArgs& arguments) {
    Control::OnLostFocus(arguments);
    // The focus has only moved inside, as it does when BuildView takes it over for a moment.
    if (ui::VisualTreeHelperExtended::IsFocusWithin(*this)) return;
    // Otherwise the end of a transition would pull the focus back from where it has gone.
    restoresFocus = false;
    SetValue(IsKeyboardFocusWithinProperty(), false);
}

void MonthCalendar::OnIsKeyboardFocusWithinChanged() {
    auto reset = ViewResetMode();
    if (IsKeyboardFocusWithin() || reset == MonthCalendarViewResetMode::None) return;
    auto target = base::LocalNow().Date();
    if (reset == MonthCalendarViewResetMode::Active) target = ActiveDate();
    if (reset == MonthCalendarViewResetMode::FirstSelected) target = SelectedDate().value_or(ActiveDate());
    // The mode comes first, so that the change of date is then compared in months and slides from
    // one to the other.
    ChangeValue(ActiveViewModeProperty(), Mode::Month);
    ChangeValue(ActiveDateProperty(), target);
}

}  // namespace veltramond::editboxes
