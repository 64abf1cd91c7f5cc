#pragma once

#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/editboxes/values/date_time_helper.h"

namespace veltramond::editboxes {

/// An edit box for a day and a time of day.
class DateTimeEditBox : public PartEditBox<std::optional<base::DateTime>> {
    CLASS(DateTimeEditBox, PartEditBoxBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(std::optional<base::DateTime>, Value)
    PROPERTY(base::DateTime, Minimum)
    PROPERTY(base::DateTime, Maximum)
    /// A letter for a usual form, or a pattern.
    PROPERTY(std::u16string, Format)
    READ_ONLY_PROPERTY(std::u16string, ResolvedFormat)
    Ref<platform::ICommand> SetValueToNowCommand() const;
    Ref<platform::ICommand> SetValueToTodayCommand() const;

    const platform::DependencyProperty& ValueKey() const override { return ValueProperty(); }

protected:
    /// What a subclass makes of a value that was typed.
    virtual base::DateTime CoerceParsedValue(const base::DateTime& value) const { return value; }
    /// What an empty box begins with.
    virtual base::DateTime DefaultValue() const;
    base::DateTime Coerce(const base::DateTime& value) const { return DateTimeHelper::Range(value, Minimum(), Maximum()); }

    void OnConstructed() override;
    std::u16string ConvertToString(const std::optional<base::DateTime>& value) const override;
    std::optional<std::optional<base::DateTime>> TryConvertFromString(std::u16string_view text,
                                                                      bool canCoerce) const override;
    bool IsValidValue(const std::optional<base::DateTime>& value) const override;
    std::optional<base::DateTime> CoerceValue(const std::optional<base::DateTime>& value) const override;
    std::optional<IncrementalChangeRequest<std::optional<base::DateTime>>> CreateIncrementalChangeRequest(
        IncrementalChangeRequestKind kind) override;
    PartList GenerateParts() const override { return DateTimeHelper::GenerateParts(ResolvedFormat()); }
    bool HasPopupButtonWhenReadOnly() const override { return true; }
    bool HasReadOnlyPicker() const override { return true; }
    void ResetValue() override;

private:
    void OnFormatChanged();
    void OnRangeChanged();

    Ref<platform::ICommand> setValueToNowCommand;
    Ref<platform::ICommand> setValueToTodayCommand;
};

/// A day. Its time of day is midnight, or on demand that of the day before.
class DateEditBox : public DateTimeEditBox {
    CLASS(DateEditBox, DateTimeEditBox)
public:
    PROPERTY(bool, CanRetainTime)

protected:
    base::DateTime CoerceParsedValue(const base::DateTime& value) const override;
    base::DateTime DefaultValue() const override;
    void OnPopupOpened() override;

private:
    Subscription valueCommitted;
};

/// A time of day. Its day stays.
class TimeEditBox : public DateTimeEditBox {
    CLASS(TimeEditBox, DateTimeEditBox)
protected:
    base::DateTime CoerceParsedValue(const base::DateTime& value) const override;
    bool HasPopupButtonWhenReadOnly() const override { return false; }
};

}  // namespace veltramond::editboxes
