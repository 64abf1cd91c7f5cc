/*
 * Keeps a picker's Value, its range and what the template shows in step. In the time picker a new
 * Value flows through UpdateTime to the hour, minute, angles and texts; a turned dial flows back
 * through OnAngleChanged and OnTimeChanged, which fits the time into the range. Meanwhile
 * isUpdating marks the picker's own writes, so that the handlers for time and angles return at
 * once. The date picker passes on the calendar's commit, and the combined picker switches visual
 * states by the selected part.
 */
#include "veltramond/editboxes/pickers/date_time_picker.h"

#include "veltramond/base/calendar.h"
#include "veltramond/base/rounding.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/calendar/month_calendar.h"
#include "veltramond/platform/controls/selector.h"
#include "veltramond/platform/markup/visual_state.h"

#include <algorithm>

namespace veltramond::editboxes {

using base::DateTime;
using platform::Affects;

DEFINE_PROPERTY(DateTimePickerBase, Value, std::nullopt, Affects::Nothing, &DateTimePickerBase::ValueHasChanged)
DEFINE_PROPERTY(DateTimePickerBase, Minimum, DateTimeHelper::DefaultMinDateTime, Affects::Nothing,
                &DateTimePickerBase::RangeHasChanged)
DEFINE_PROPERTY(DateTimePickerBase, Maximum, DateTimeHelper::DefaultMaxDateTime, Affects::Nothing,
                &DateTimePickerBase::RangeHasChanged)
DEFINE_PROPERTY(DateTimePickerBase, IsNullAllowed, false)
DEFINE_PROPERTY(DateTimePickerBase, IsReadOnly, false)
DEFINE_PROPERTY(DatePicker, CanRetainTime, false)

void DateTimePickerBase::OnConstructed() {
    PickerBase::OnConstructed();
    // The property itself defaults to empty; the current day at midnight can only be set per
    // instance.
    ChangeValue(ValueProperty(), base::LocalNow().Date());
}

void DateTimePickerBase::OnRangeChanged() {
    // An empty value has nothing to move and stays empty.
    if (auto value = Value()) ChangeValue(ValueProperty(), DateTimeHelper::Range(*value, Minimum(), Maximum()));
}

void DatePicker::OnApplyTemplate() {
    DateTimePickerBase::OnApplyTemplate();
    auto calendar = GetTemplateChild<MonthCalendar>(u"PART_MonthCalendar");
    // Cleared before the early return, so that a template without a calendar leaves no former
    // subscription behind.
    selectionCommitted = {};
    if (!calendar) return;
    selectionCommitted =
        calendar->SelectionCommitted().Subscribe([this](auto&, auto) { valueCommitted.Raise(*this, nullptr); });
}

// --- Time

DEFINE_PROPERTY(TimePicker, Hour, 0, Affects::Nothing, &TimePicker::OnTimeChanged)
DEFINE_PROPERTY(TimePicker, Minute, 0, Affects::Nothing, &TimePicker::OnTimeChanged)
DEFINE_READ_ONLY_PROPERTY(TimePicker, IsPM, false)
DEFINE_PROPERTY(TimePicker, HourDegreeValue, 0.0, Affects::Nothing, &TimePicker::OnAngleChanged)
DEFINE_PROPERTY(TimePicker, MinuteDegreeValue, 0.0, Affects::Nothing, &TimePicker::OnAngleChanged)
DEFINE_READ_ONLY_PROPERTY(TimePicker, HourDegreeMinimum, 0.0)
DEFINE_READ_ONLY_PROPERTY(TimePicker, HourDegreeMaximum, 720.0)
DEFINE_READ_ONLY_PROPERTY(TimePicker, MinuteDegreeMinimum, 0.0)
DEFINE_READ_ONLY_PROPERTY(TimePicker, MinuteDegreeMaximum, 360.0)
DEFINE_PROPERTY(TimePicker, Format, u"t", Affects::Nothing, &TimePicker::UpdateTexts)
DEFINE_READ_ONLY_PROPERTY(TimePicker, TimeText, {})
DEFINE_READ_ONLY_PROPERTY(TimePicker, DesignatorText, {})

static constexpr double HourUnits = 30;
// Degrees for one minute, 60 of them making 360; an hour takes 30, so 24 hours make the 720 of two
// rounds.
static constexpr double MinuteUnits = 6;

void TimePicker::OnConstructed() {
    DateTimePickerBase::OnConstructed();
    UpdateTime();
}

void TimePicker::OnValueChanged() {
    // The dials get their new ends before their new angles, and the base raises the event last,
    // when the other properties already agree with the value.
    UpdateAngleRanges();
    UpdateTime();
    DateTimePickerBase::OnValueChanged();
}

void TimePicker::OnRangeChanged() {
    DateTimePickerBase::OnRangeChanged();
    UpdateAngleRanges();
}

void TimePicker::UpdateTime() {
    if (isUpdating) return;
    base::Temporarily updating(isUpdating, true);
    // An empty value stays one, and the dials stand at midnight.
    auto time = Value().value_or(DateTime()).TimeOfDay();
    // 13:45 gives 825 minutes, hence hour 13 and minute 45, with angles of 390 and 270 degrees.
    // Seconds are not shown.
    int minutes = static_cast<int>(time / std::chrono::minutes(1));
    ChangeValue(HourProperty(), minutes / 60);
    ChangeValue(MinuteProperty(), minutes % 60);
    SetValue(IsPMProperty(), Hour() >= 12);
    ChangeValue(HourDegreeValueProperty(), Hour() * HourUnits);
    ChangeValue(MinuteDegreeValueProperty(), Minute() * MinuteUnits);
    UpdateTexts();
}

void TimePicker::UpdateTexts() {
    auto parts = DateTimeHelper::GenerateParts(DateTimeHelper::GetResolvedFormat(Format()));
    // A designator field in the resolved format is what tells a clock of 12 hours from one of 24.
    bool hasHalfDays = std::ranges::any_of(parts, [](const auto& part) {
        auto* field = dynamic_cast<const DateTimePart*>(part.get());
        return field && field->Field() == DateTimeField::Designator;
    });
    // Only the time of day is written, so the date is arbitrary.
    DateTime time(1, 1, 1, std::chrono::hours(Hour()) + std::chrono::minutes(Minute()));
    SetValue(TimeTextProperty(), DateTimeHelper::ConvertToString(time, hasHalfDays ? u"h:mm" : u"HH:mm"));
    SetValue(DesignatorTextProperty(), hasHalfDays ? DateTimeHelper::ConvertToString(time, u"tt") : std::u16string());
}

void TimePicker::OnTimeChanged() {
    if (isUpdating) return;
    // An empty value takes today as its day once a time is chosen.
    auto former = Value().value_or(base::LocalNow().Date());
    // Seconds and fractions survive: 10:15:42 with the hour set to 11 becomes 11:15:42. The clamp
    // also catches a dial at 720 degrees, which would be hour 24 and becomes 23.
    auto time = std::chrono::hours(std::clamp(Hour(), 0, 23)) + std::chrono::minutes(std::clamp(Minute(), 0, 59)) +
                former.TimeOfDay() % std::chrono::minutes(1);
    auto next = DateTimeHelper::Range(former.Date().Add(time), Minimum(), Maximum());
    // With a maximum of 18:00 and a value already there, hour 20 is moved back to 18:00. The value
    // then doesn't change and notifies nobody, so UpdateTime has to restore the hour and the dials
    // itself.
    if (Value() != next) {
        ChangeValue(ValueProperty(), next);
    } else {
        UpdateTime();  // the number was none of the clock's
    }
}

void TimePicker::OnAngleChanged() {
    if (isUpdating) return;
    {
        // Hour and minute are both written before the value is worked out, so it changes once and
        // not from a half-finished pair. The block must end before OnTimeChanged, which would
        // otherwise return at once. 100 degrees round to hour 3, and UpdateTime then sets the dial
        // to 90.
        base::Temporarily updating(isUpdating, true);
        ChangeValue(HourProperty(), static_cast<int>(base::RoundHalfAwayFromZero(HourDegreeValue() / HourUnits)));
        ChangeValue(MinuteProperty(), static_cast<int>(base::RoundHalfAwayFromZero(MinuteDegreeValue() / MinuteUnits)));
    }
    OnTimeChanged();
}

void TimePicker::UpdateAngleRanges() {
    auto value = Value().value_or(base::LocalNow().Date());
    auto hourOf = [](const DateTime& date) { return static_cast<int>(date.TimeOfDay() / std::chrono::hours(1)); };
    auto minuteOf = [](const DateTime& date) { return static_cast<int>(date.TimeOfDay() / std::chrono::minutes(1) % 60); };
    double ends[] = {0, 720, 0, 360};
    // A limit narrows the dials only when the value's day reaches it. With a minimum of 9:30 that
    // day, the hours start at 270 degrees; the minutes start at 180 while the hour is 9, and at 0
    // again from 10:00 on.
    if (Minimum().Date() >= value.Date()) {
        ends[0] = hourOf(Minimum()) * HourUnits;
        if (hourOf(Minimum()) >= hourOf(value)) ends[2] = minuteOf(Minimum()) * MinuteUnits;
    }
    // The upper ends mirror this: a maximum of 18:20 ends the hours at 540 degrees, and the
    // minutes at 120 once the hour is 18.
    if (Maximum().Date() <= value.Date()) {
        ends[1] = hourOf(Maximum()) * HourUnits;
        if (hourOf(Maximum()) <= hourOf(value)) ends[3] = minuteOf(Maximum()) * MinuteUnits;
    }
    // The dials move their values into the new range, which says nothing about ours.
    base::Temporarily updating(isUpdating, true);
    SetValue(MinuteDegreeMinimumProperty(), ends[2]);
    SetValue(MinuteDegreeMaximumProperty(), ends[3]);
    SetValue(HourDegreeMinimumProperty(), ends[0]);
    SetValue(HourDegreeMaximumProperty(), ends[1]);
}

// --- Both

DEFINE_PROPERTY(DateTimePicker, Format, u"g")

void DateTimePicker::OnApplyTemplate() {
    DateTimePickerBase::OnApplyTemplate();
    partSelector = GetTemplateChild<platform::Selector>(u"PART_PartSelector");
    selectionChanged = {};
    if (partSelector) {
        // Selected before subscribing, so that the first state is set by the call below, without
        // transitions.
        if (partSelector->SelectedIndex() < 0) partSelector->SetSelectedIndex(0);
        selectionChanged = partSelector->SelectionChanged().Subscribe([this](auto&, auto&) { UpdateStates(true); });
    }
    UpdateStates(false);
}

void DateTimePicker::UpdateStates(bool useTransitions) {
    // The second item is the time; another selection, or no selector, shows the date.
    bool isTime = partSelector && partSelector->SelectedIndex() == 1;
    platform::VisualStateManager::GoToState(*this, isTime ? u"TimeVisible" : u"DateVisible", useTransitions);
}

}  // namespace veltramond::editboxes
