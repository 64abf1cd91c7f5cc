#pragma once

#include "veltramond/editboxes/pickers/picker_base.h"
#include "veltramond/editboxes/values/date_time_helper.h"

#include <optional>

namespace veltramond::platform {
class Selector;
}

namespace veltramond::editboxes {

class MonthCalendar;

/// What the pickers of dates and times have in common. A new range moves a value that lies outside.
class DateTimePickerBase : public PickerBase {
    CLASS(DateTimePickerBase, PickerBase)
public:
    using DependencyObject::SetValue;
    /// Today, until somebody says otherwise.
    PROPERTY(std::optional<base::DateTime>, Value)
    PROPERTY(base::DateTime, Minimum)
    PROPERTY(base::DateTime, Maximum)
    PROPERTY(bool, IsNullAllowed)
    /// The user may look through it, and changes nothing.
    PROPERTY(bool, IsReadOnly)

protected:
    DateTimePickerBase() = default;
    void OnConstructed() override;
    virtual void OnValueChanged() { RaiseValueChangedEvent(); }
    virtual void OnRangeChanged();

private:
    void ValueHasChanged() { OnValueChanged(); }
    void RangeHasChanged() { OnRangeChanged(); }
};

/// A calendar for one day. Template part: "PART_MonthCalendar".
class DatePicker : public DateTimePickerBase {
    CLASS(DatePicker, DateTimePickerBase)
public:
    PROPERTY(bool, CanRetainTime)
    /// The user has made a choice.
    Event<DatePicker&, std::nullptr_t>& ValueCommitted() { return valueCommitted; }

protected:
    void OnApplyTemplate() override;

private:
    Subscription selectionCommitted;
    Event<DatePicker&, std::nullptr_t> valueCommitted;
};

/// Two dials for a time of day: the hours go around twice. The template binds them to the angles.
class TimePicker : public DateTimePickerBase {
    CLASS(TimePicker, DateTimePickerBase)
public:
    PROPERTY(int, Hour)
    PROPERTY(int, Minute)
    READ_ONLY_PROPERTY(bool, IsPM)
    PROPERTY(double, HourDegreeValue)
    PROPERTY(double, MinuteDegreeValue)
    READ_ONLY_PROPERTY(double, HourDegreeMinimum)
    READ_ONLY_PROPERTY(double, HourDegreeMaximum)
    READ_ONLY_PROPERTY(double, MinuteDegreeMinimum)
    READ_ONLY_PROPERTY(double, MinuteDegreeMaximum)

    /// That of the box around: the time is written with the same clock, of 12 or of 24 hours.
    PROPERTY(std::u16string, Format)
    READ_ONLY_PROPERTY(std::u16string, TimeText)
    /// Which half of the day it is; empty on a clock of 24 hours.
    READ_ONLY_PROPERTY(std::u16string, DesignatorText)

protected:
    void OnConstructed() override;
    void OnValueChanged() override;
    void OnRangeChanged() override;

private:
    void OnTimeChanged();
    void OnAngleChanged();
    void UpdateTexts();
    /// All properties follow from the value.
    void UpdateTime();
    void UpdateAngleRanges();

    bool isUpdating = false;
};

/// A day and a time of day, one after the other. Template part: "PART_PartSelector", with an item for each of them. Visual
/// states: "DateVisible", "TimeVisible".
class DateTimePicker : public DateTimePickerBase {
    CLASS(DateTimePicker, DateTimePickerBase)
public:
    /// Of the text that is edited.
    PROPERTY(std::u16string, Format)

protected:
    void OnApplyTemplate() override;

private:
    void UpdateStates(bool useTransitions);

    Ref<platform::Selector> partSelector;
    Subscription selectionChanged;
};

}  // namespace veltramond::editboxes
