/*
 * Lets a brush be typed as text or picked in a popup, and turns down gradients where they are not
 * allowed. Conversion goes through BrushHelper with the same alpha setting in both directions.
 * When the popup opens, OnPopupOpened listens to its BrushPicker, because a brush edited in place
 * stays the same object and Value itself does not change.
 */
#include "veltramond/editboxes/brushes/brush_edit_box.h"

#include "veltramond/editboxes/brushes/brush_picker.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::editboxes {

using platform::Affects;
using platform::Brush;

DEFINE_PROPERTY(BrushEditBox, Value, nullptr, Affects::Nothing, &BrushEditBox::OnValuePropertyChanged)
DEFINE_PROPERTY(BrushEditBox, CanReuseBrush, true)
DEFINE_PROPERTY(BrushEditBox, IsAlphaEnabled, true, Affects::Nothing, &BrushEditBox::OnIsAlphaEnabledChanged)
DEFINE_PROPERTY(BrushEditBox, IsGradientAllowed, true, Affects::Nothing, &BrushEditBox::OnIsGradientAllowedChanged)

bool BrushEditBox::IsValidValue(const Ref<Brush>& value) const {
    if (!value) return IsNullAllowed();
    // A gradient is the one kind of brush that can be refused here.
    return IsGradientAllowed() || !base::As<platform::GradientBrush>(value);
}

void BrushEditBox::OnIsGradientAllowedChanged() {
    // A gradient gives way to null or the default brush once gradients are forbidden. Null is left
    // alone.
    if (Value() && !IsValidValue(Value())) ResetValue();
}

std::u16string BrushEditBox::ConvertToString(const Ref<Brush>& value) const {
    return BrushHelper::ConvertToString(value, IsAlphaEnabled());
}

std::optional<Ref<Brush>> BrushEditBox::TryConvertFromString(std::u16string_view text, bool) const {
    // A null brush inside the optional is a good result, an empty optional a failure.
    if (text.empty()) return IsNullAllowed() ? std::optional(Ref<Brush>()) : std::nullopt;
    auto brush = BrushHelper::TryConvertFromString(text, IsAlphaEnabled());
    // The helper reports failure by null, which must not pass for a chosen null brush.
    return brush ? std::optional(brush) : std::nullopt;
}

void BrushEditBox::ResetValue() {
    UpdateIntermediateValueAndTextFromValue();
    ChangeValue(ValueProperty(), IsNullAllowed() ? nullptr : BrushHelper::DefaultBrush());
}

void BrushEditBox::OnPopupOpened() {
    auto picker = ui::VisualTreeHelperExtended::GetDescendant<BrushPicker>(*Popup()->Child());
    if (!picker) return;
    valuePicked = picker->ValueChanged().Subscribe([this](PickerBase& sender, auto) {
        // The very same brush: nobody else tells that it looks different now.
        base::Value value = Value();
        bool isEdited = static_cast<BrushPicker&>(sender).Value() == Value();
        // Old and new value are the same reference, so the usual handling of a change runs by
        // hand.
        if (isEdited) OnValuePropertyChanged({ValueProperty(), value, value});
    });
    // Choosing none may leave the picker's Value at null as before, so it is heard of by this
    // event and not by ValueChanged.
    noneChosen = picker->NoneChosen().Subscribe([this](auto&, auto) { ResetValueCommand()->Execute(nullptr); });
}

}  // namespace veltramond::editboxes
