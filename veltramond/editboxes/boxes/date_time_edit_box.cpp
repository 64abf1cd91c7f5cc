/*
 * Edits an optional date and time as text made of parts. The format is resolved first, and both
 * the text and the parts are then derived from the resolved form. Typed text is parsed, passed to
 * CoerceParsedValue, where the date and time boxes choose which half to keep, and only then fitted
 * to the range.
 */
#include "veltramond/editboxes/boxes/date_time_edit_box.h"

#include "veltramond/base/calendar.h"
#include "veltramond/editboxes/pickers/date_time_picker.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/data/framework_property_metadata.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/delegate_command.h"

namespace veltramond::editboxes {

using base::DateTime;
using platform::Affects;

DEFINE_PROPERTY(DateTimeEditBox, Value, std::nullopt, Affects::Nothing, &DateTimeEditBox::OnValuePropertyChanged)
DEFINE_PROPERTY(DateTimeEditBox, Minimum, DateTimeHelper::DefaultMinDateTime, Affects::Nothing,
                &DateTimeEditBox::OnRangeChanged)
DEFINE_PROPERTY(DateTimeEditBox, Maximum, DateTimeHelper::DefaultMaxDateTime, Affects::Nothing,
                &DateTimeEditBox::OnRangeChanged)
DEFINE_PROPERTY(DateTimeEditBox, Format, std::u16string(DateTimeHelper::DefaultFormat), Affects::Nothing,
                ui::PropertyRules{.validate = &DateTimeHelper::IsFormat, .changed = &DateTimeEditBox::OnFormatChanged})
DEFINE_READ_ONLY_PROPERTY(DateTimeEditBox, ResolvedFormat, {})
DEFINE_PROPERTY(DateEditBox, CanRetainTime, false)

void DateTimeEditBox::OnConstructed() {
    PartEditBox::OnConstructed();
    // Both commands pass through Coerce, since the present moment can lie outside Minimum and
    // Maximum.
    auto now = [this](const base::Value&) { ChangeValue(ValueProperty(), Coerce(base::LocalNow())); };
    auto today = [this](const base::Value&) { ChangeValue(ValueProperty(), Coerce(base::LocalNow().Date())); };
    setValueToNowCommand = Make<ui::DelegateCommand>(RefTo(this), now);
    setValueToTodayCommand = Make<ui::DelegateCommand>(RefTo(this), today);
    // ResolvedFormat starts out empty and the callback runs only on a change, so the default
    // format is resolved here once.
    OnFormatChanged();
}

Ref<platform::ICommand> DateTimeEditBox::SetValueToNowCommand() const {
    return setValueToNowCommand;
}
Ref<platform::ICommand> DateTimeEditBox::SetValueToTodayCommand() const {
    return setValueToTodayCommand;
}

void DateTimeEditBox::OnFormatChanged() {
    // This has to come first: GenerateParts and ConvertToString both read ResolvedFormat, not
    // Format.
    SetValue(ResolvedFormatProperty(), DateTimeHelper::GetResolvedFormat(Format()));
    InvalidateParts();
    UpdateIntermediateValueAndTextFromValue();
}

void DateTimeEditBox::OnRangeChanged() {
    // An empty box stays empty when the range changes.
    if (auto value = Value()) ChangeValue(ValueProperty(), Coerce(*value));
}

std::u16string DateTimeEditBox::ConvertToString(const std::optional<DateTime>& value) const {
    return value ? DateTimeHelper::ConvertToString(*value, ResolvedFormat()) : std::u16string();
}

std::optional<std::optional<DateTime>> DateTimeEditBox::TryConvertFromString(std::u16string_view text,
                                                                             bool canCoerce) const {
    if (text.empty()) return IsNullAllowed() ? std::optional(std::optional<DateTime>()) : std::nullopt;
    auto known = ShownValue().As<std::optional<DateTime>>();
    auto value = DateTimeHelper::TryConvertFromString(text, ResolvedFormat(), known);
    // An empty outer optional means that the text could not be read.
    if (!value) return std::nullopt;
    // The range comes last because a retained time or day can move the value out of it. Without
    // canCoerce the value stays as typed, and IsValidValue can still tell that it is out of range.
    value = CoerceParsedValue(*value);
    return std::optional<DateTime>(canCoerce ? Coerce(*value) : *value);
}

bool DateTimeEditBox::IsValidValue(const std::optional<DateTime>& value) const {
    // A value is in range exactly when coercing leaves it as it is.
    return value ? Coerce(*value) == *value : IsNullAllowed();
}

std::optional<DateTime> DateTimeEditBox::CoerceValue(const std::optional<DateTime>& value) const {
    return value ? std::optional(Coerce(*value)) : value;
}

DateTime DateTimeEditBox::DefaultValue() const {
    return Coerce(base::LocalNow());
}

void DateTimeEditBox::ResetValue() {
    // The text is restored separately, as setting a Value that is already the same need not bring
    // a change that would do it.
    UpdateIntermediateValueAndTextFromValue();
    ChangeValue(ValueProperty(), IsNullAllowed() ? std::optional<DateTime>() : DefaultValue());
}

std::optional<IncrementalChangeRequest<std::optional<DateTime>>> DateTimeEditBox::CreateIncrementalChangeRequest(
    IncrementalChangeRequestKind kind) {
    auto value = IntermediateValue().As<std::optional<DateTime>>();
    // An empty box has nothing to step from, so the request carries DefaultValue() with no step.
    if (!value) kind = IncrementalChangeRequestKind::None;
    IncrementalChangeRequest<std::optional<DateTime>> request{.kind = kind, .value = value.value_or(DefaultValue())};
    request.minimum = Minimum();
    request.maximum = Maximum();
    request.spinWrapping = SpinWrapping();
    return request;
}

// --- Dates and times alone

DateTime DateEditBox::CoerceParsedValue(const DateTime& value) const {
    // With CanRetainTime, a former value of 3 May 15:00 and a typed 10 May give 10 May 15:00;
    // without it, or without a former value, 10 May 00:00.
    auto former = Value();
    return CanRetainTime() && former ? value.Date().Add(former->TimeOfDay()) : value.Date();
}

DateTime DateEditBox::DefaultValue() const {
    return Coerce(base::LocalNow().Date());
}

void DateEditBox::OnPopupOpened() {
    // The picker is looked up at each opening; content without a DatePicker is left to close by
    // other means.
    auto picker = ui::VisualTreeHelperExtended::GetDescendant<DatePicker>(*Popup()->Child());
    if (!picker) return;
    valueCommitted = picker->ValueCommitted().Subscribe([this](auto&, auto) { ChangeValue(IsPopupOpenProperty(), false); });
}

DateTime TimeEditBox::CoerceParsedValue(const DateTime& value) const {
    // A former value of 3 May 08:00 and a typed 14:30 give 3 May 14:30. With no former value, the
    // day that came from parsing stays.
    auto former = Value();
    return former ? former->Date().Add(value.TimeOfDay()) : value;
}

}  // namespace veltramond::editboxes
