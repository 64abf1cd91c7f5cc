/*
 * Edits a colour as text and in a popup with a picker. The base classes hold an intermediate value
 * beside Value; the swatch and the steps up and down start from the intermediate one, the popup's
 * comparison colour from Value. IsAlphaEnabled decides how text is written and read and which
 * parts it has, so a change of it rebuilds them all.
 */
#include "veltramond/editboxes/colors/color_edit_box.h"

#include "veltramond/editboxes/colors/color_picker.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::editboxes {

using platform::Affects;

DEFINE_PROPERTY(ColorEditBox, Value, std::nullopt, Affects::Nothing, &ColorEditBox::OnValuePropertyChanged)
DEFINE_PROPERTY(ColorEditBox, DefaultValue, ColorHelper::DefaultColor)
DEFINE_PROPERTY(ColorEditBox, IsAlphaEnabled, true, Affects::Nothing, &ColorEditBox::OnIsAlphaEnabledChanged)
DEFINE_PROPERTY(ColorEditBox, IsInitialValueComparedOnPopup, true)

void ColorEditBox::OnIsAlphaEnabledChanged() {
    // The colour becomes opaque first, so that the parts and the text are then made from the final
    // value.
    if (!IsAlphaEnabled() && Value()) ChangeValue(ValueProperty(), Value()->WithAlpha(255));
    InvalidateParts();
    UpdateIntermediateValueAndTextFromValue();
}

Ref<platform::Brush> ColorEditBox::CurrentSwatch() const {
    auto color = IntermediateValue().As<std::optional<Color>>();
    return color ? Make<platform::SolidColorBrush>(*color) : nullptr;
}

void ColorEditBox::OnPopupOpened() {
    auto picker = ui::VisualTreeHelperExtended::GetDescendant<ColorPicker>(*Popup()->Child());
    // Without a value the picker compares with a transparent colour.
    if (picker) picker->SetComparisonValue(Value().value_or(platform::Colors::Transparent));
}

std::u16string ColorEditBox::ConvertToString(const std::optional<Color>& value) const {
    return value ? ColorHelper::ConvertToString(*value, IsAlphaEnabled()) : std::u16string();
}

std::optional<std::optional<Color>> ColorEditBox::TryConvertFromString(std::u16string_view text, bool) const {
    if (text.empty()) return IsNullAllowed() ? std::optional(std::optional<Color>()) : std::nullopt;
    auto value = ColorHelper::TryConvertFromString(text, IsAlphaEnabled());
    return value ? std::optional(value) : std::nullopt;
}

void ColorEditBox::ResetValue() {
    // Drops typed text that never reached Value, even where the next line sets what Value already
    // holds.
    UpdateIntermediateValueAndTextFromValue();
    ChangeValue(ValueProperty(), IsNullAllowed() ? std::optional<Color>() : DefaultValue());
}

std::optional<IncrementalChangeRequest<std::optional<Color>>> ColorEditBox::CreateIncrementalChangeRequest(
    IncrementalChangeRequestKind kind) {
    auto value = IntermediateValue().As<std::optional<Color>>();
    // Without a colour there is nothing to step from; the kind None goes along with the default
    // colour, as the request needs some value.
    if (!value) kind = IncrementalChangeRequestKind::None;
    IncrementalChangeRequest<std::optional<Color>> request{.kind = kind, .value = value.value_or(DefaultValue())};
    request.spinWrapping = SpinWrapping();
    return request;
}

}  // namespace veltramond::editboxes
