/*
 * Edits an optional id as text made of parts, and fills in random ones. New ids come from the
 * command, from Space in a box that cannot be typed into, and from resetting a box that must not
 * be empty. Writing and splitting the text follow the resolved format, but reading it does not.
 */
#include "veltramond/editboxes/boxes/guid_edit_box.h"

#include "veltramond/editboxes/string_resources.h"
#include "veltramond/ui/input/delegate_command.h"

namespace veltramond::editboxes {

using base::Guid;
using platform::Affects;

DEFINE_PROPERTY(GuidEditBox, Value, std::nullopt, Affects::Nothing, &GuidEditBox::OnValuePropertyChanged)
DEFINE_PROPERTY(GuidEditBox, Format, std::u16string(GuidHelper::DefaultFormat), Affects::Nothing,
                &GuidEditBox::OnFormatChanged)
DEFINE_READ_ONLY_PROPERTY(GuidEditBox, ResolvedFormat, std::u16string(GuidHelper::DefaultFormat))
DEFINE_PROPERTY(GuidEditBox, NewGuidButtonToolTip, SR::GetString(SRName::UINewGuidButtonToolTip))

void GuidEditBox::OnConstructed() {
    PartEditBox::OnConstructed();
    newGuidCommand = Make<ui::DelegateCommand>(
        RefTo(this), [this](const base::Value&) { ChangeValue(ValueProperty(), Guid::NewGuid()); });
}

Ref<platform::ICommand> GuidEditBox::NewGuidCommand() const {
    return newGuidCommand;
}

void GuidEditBox::OnFormatChanged() {
    // Text and parts are both built from ResolvedFormat, so it is set before either is renewed.
    SetValue(ResolvedFormatProperty(), GuidHelper::GetResolvedFormat(Format()));
    InvalidateParts();
    UpdateIntermediateValueAndTextFromValue();
}

void GuidEditBox::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    PartEditBox::OnKeyDown(arguments);
    // The base class sees the key first. In an editable box Space is left alone, as it may be part
    // of the typing.
    if (arguments.Handled() || IsEditable() || IsReadOnly() || arguments.Key() != platform::VirtualKey::Space) return;
    arguments.SetHandled(true);
    ChangeValue(ValueProperty(), Guid::NewGuid());
}

std::u16string GuidEditBox::ConvertToString(const std::optional<Guid>& value) const {
    return value ? GuidHelper::ConvertToString(*value, ResolvedFormat()) : std::u16string();
}

std::optional<std::optional<Guid>> GuidEditBox::TryConvertFromString(std::u16string_view text, bool) const {
    if (text.empty()) return IsNullAllowed() ? std::optional(std::optional<Guid>()) : std::nullopt;
    // Parsing gets no format, so Format does not decide which spellings are read.
    auto value = Guid::Parse(text);
    return value ? std::optional(value) : std::nullopt;
}

void GuidEditBox::ResetValue() {
    // Typed leftovers go even if Value is already empty and the next line changes nothing.
    UpdateIntermediateValueAndTextFromValue();
    ChangeValue(ValueProperty(), IsNullAllowed() ? std::optional<Guid>() : Guid::NewGuid());
}

std::optional<IncrementalChangeRequest<std::optional<Guid>>> GuidEditBox::CreateIncrementalChangeRequest(
    IncrementalChangeRequestKind kind) {
    auto value = IntermediateValue().As<std::optional<Guid>>();
    if (!value) kind = IncrementalChangeRequestKind::None;
    // An empty box gets a new id with no step. The argument of value_or is evaluated in any case,
    // so a filled box makes an id too and drops it.
    return IncrementalChangeRequest<std::optional<Guid>>{.kind = kind, .value = value.value_or(Guid::NewGuid())};
}

}  // namespace veltramond::editboxes
