/*
 * Turns an optional time span into text and back by the format in use, and keeps it between
 * Minimum and Maximum. OnFormatChanged resolves Format first, and the text, the parts and
 * PickerEditableParts are then all worked out from ResolvedFormat. Typed text is read by
 * TryConvertFromString and judged by IsValidValue, while steps start from the request that
 * CreateIncrementalChangeRequest fills. A change of either bound puts Value through Coerce again.
 */
#include "veltramond/editboxes/boxes/time_span_edit_box.h"

#include "veltramond/ui/data/framework_property_metadata.h"

namespace veltramond::editboxes {

using base::TimeSpan;
using platform::Affects;

DEFINE_PROPERTY(TimeSpanEditBox, Value, std::nullopt, Affects::Nothing, &TimeSpanEditBox::OnValuePropertyChanged)
DEFINE_PROPERTY(TimeSpanEditBox, Minimum, TimeSpan::min(), Affects::Nothing, &TimeSpanEditBox::OnRangeChanged)
DEFINE_PROPERTY(TimeSpanEditBox, Maximum, TimeSpan::max(), Affects::Nothing, &TimeSpanEditBox::OnRangeChanged)
DEFINE_PROPERTY(TimeSpanEditBox, SmallChange, TimeSpanHelper::DefaultSmallChange)
DEFINE_PROPERTY(TimeSpanEditBox, LargeChange, TimeSpanHelper::DefaultLargeChange)
DEFINE_PROPERTY(TimeSpanEditBox, DefaultValue, TimeSpan(0))
DEFINE_PROPERTY(TimeSpanEditBox, Format, std::u16string(TimeSpanHelper::DefaultFormat), Affects::Nothing,
                ui::PropertyRules{.validate = &TimeSpanHelper::IsFormat, .changed = &TimeSpanEditBox::OnFormatChanged})
DEFINE_READ_ONLY_PROPERTY(TimeSpanEditBox, ResolvedFormat, {})
DEFINE_READ_ONLY_PROPERTY(TimeSpanEditBox, PickerEditableParts, TimeSpanEditableParts::All)

void TimeSpanEditBox::OnConstructed() {
    PartEditBox::OnConstructed();
    // The default of Format raises no change, so ResolvedFormat would stay empty without this
    // call.
    OnFormatChanged();
}

void TimeSpanEditBox::OnFormatChanged() {
    // Has to come first: GenerateParts and ConvertToString read ResolvedFormat, not Format.
    SetValue(ResolvedFormatProperty(), TimeSpanHelper::GetResolvedFormat(Format()));
    int shown = 0;
    for (const auto& part : GenerateParts()) {
        // Parts that stand for no field are passed over. A field numbered 2 adds 1 << 2 = 4, so
        // the flags of TimeSpanEditableParts must follow the numbering of the fields.
        if (const auto* field = dynamic_cast<const TimeSpanPart*>(part.get()))
            shown |= 1 << static_cast<int>(field->Field());
    }
    SetValue(PickerEditablePartsProperty(), static_cast<TimeSpanEditableParts>(shown));
    InvalidateParts();
    UpdateIntermediateValueAndTextFromValue();
}

void TimeSpanEditBox::OnRangeChanged() {
    // An empty box stays empty, whatever the range.
    if (auto value = Value()) ChangeValue(ValueProperty(), Coerce(*value));
}

std::u16string TimeSpanEditBox::ConvertToString(const std::optional<TimeSpan>& value) const {
    return value ? TimeSpanHelper::ConvertToString(*value, ResolvedFormat()) : std::u16string();
}

std::optional<std::optional<TimeSpan>> TimeSpanEditBox::TryConvertFromString(std::u16string_view text,
                                                                             bool canCoerce) const {
    // The outer optional tells whether the text could be read, the inner one is the value: empty
    // text is a good null or a failure.
    if (text.empty()) return IsNullAllowed() ? std::optional(std::optional<TimeSpan>()) : std::nullopt;
    auto value = TimeSpanHelper::TryConvertFromString(text, ResolvedFormat(), ShownValue().As<std::optional<TimeSpan>>());
    if (!value) return std::nullopt;
    // Without coercion a span out of range is returned as it is, and IsValidValue can then turn it
    // down.
    return std::optional(canCoerce ? Coerce(*value) : *value);
}

bool TimeSpanEditBox::IsValidValue(const std::optional<TimeSpan>& value) const {
    return value ? Coerce(*value) == *value : IsNullAllowed();
}

void TimeSpanEditBox::ResetValue() {
    // Text that was typed but not taken is dropped even when Value already is what it would be
    // reset to.
    UpdateIntermediateValueAndTextFromValue();
    ChangeValue(ValueProperty(), IsNullAllowed() ? std::optional<TimeSpan>() : Coerce(DefaultValue()));
}

std::optional<IncrementalChangeRequest<std::optional<TimeSpan>>> TimeSpanEditBox::CreateIncrementalChangeRequest(
    IncrementalChangeRequestKind kind) {
    auto value = IntermediateValue().As<std::optional<TimeSpan>>();
    // With nothing to step from, the request holds the coerced DefaultValue and asks for no step.
    if (!value) kind = IncrementalChangeRequestKind::None;
    IncrementalChangeRequest<std::optional<TimeSpan>> request{.kind = kind,
                                                              .value = value.value_or(Coerce(DefaultValue())),
                                                              .smallChange = SmallChange(),
                                                              .largeChange = LargeChange(),
                                                              .minimum = Minimum(),
                                                              .maximum = Maximum()};
    request.spinWrapping = SpinWrapping();
    return request;
}

}  // namespace veltramond::editboxes
