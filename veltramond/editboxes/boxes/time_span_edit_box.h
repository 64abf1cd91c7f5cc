/*
 * Declares an edit box whose value is an optional time span, where no value means an empty box.
 * The PartEditBox template handles the value and its text, and the overrides here supply what is
 * special to time spans: conversion, validity, steps and parts. Format is what callers set, but
 * the code works with ResolvedFormat, which OnFormatChanged derives from it. Minimum and Maximum
 * act through Coerce alone.
 */
#pragma once

#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/editboxes/pickers/time_span_picker.h"

namespace veltramond::editboxes {

/// An edit box for a time span: "1:30:00".
class TimeSpanEditBox : public PartEditBox<std::optional<base::TimeSpan>> {
    CLASS(TimeSpanEditBox, PartEditBoxBase)
public:
    using DependencyObject::SetValue;
    // The setter of this property is called SetValue as well and would hide the one that takes a
    // property; the using above keeps that within reach.
    PROPERTY(std::optional<base::TimeSpan>, Value)
    PROPERTY(base::TimeSpan, Minimum)
    PROPERTY(base::TimeSpan, Maximum)
    // Each part takes its own part of them.
    PROPERTY(base::TimeSpan, SmallChange)
    PROPERTY(base::TimeSpan, LargeChange)
    PROPERTY(base::TimeSpan, DefaultValue)
    /// A letter for a usual form, or a pattern; see TimeSpanHelper.
    PROPERTY(std::u16string, Format)
    READ_ONLY_PROPERTY(std::u16string, ResolvedFormat)
    /// What the format shows.
    READ_ONLY_PROPERTY(TimeSpanEditableParts, PickerEditableParts)

    const platform::DependencyProperty& ValueKey() const override { return ValueProperty(); }

protected:
    void OnConstructed() override;
    std::u16string ConvertToString(const std::optional<base::TimeSpan>& value) const override;
    std::optional<std::optional<base::TimeSpan>> TryConvertFromString(std::u16string_view text,
                                                                      bool canCoerce) const override;
    bool IsValidValue(const std::optional<base::TimeSpan>& value) const override;
    // Null is passed on untouched; whether it is allowed is for IsValidValue to say.
    std::optional<base::TimeSpan> CoerceValue(const std::optional<base::TimeSpan>& value) const override {
        return value ? std::optional(Coerce(*value)) : value;
    }
    std::optional<IncrementalChangeRequest<std::optional<base::TimeSpan>>> CreateIncrementalChangeRequest(
        IncrementalChangeRequestKind kind) override;
    // Depends on ResolvedFormat, so that has to be set before the parts are invalidated.
    PartList GenerateParts() const override { return TimeSpanHelper::GenerateParts(ResolvedFormat()); }
    bool HasPopupButtonWhenReadOnly() const override { return true; }
    void ResetValue() override;

private:
    void OnFormatChanged();
    void OnRangeChanged();
    // IsValidValue compares a value with this result: a span is valid when coercing leaves it
    // unchanged.
    base::TimeSpan Coerce(base::TimeSpan value) const { return TimeSpanHelper::Range(value, Minimum(), Maximum()); }
};

}  // namespace veltramond::editboxes
