/*
 * Declares an edit box for a brush with a swatch beside the text. PartEditBox is put on top of
 * SwatchEditBoxBase, which asks CurrentSwatch for the brush to show. Value holds a reference, so a
 * brush changed in place counts as changed only when OnPopupOpened reports it.
 */
#pragma once

#include "veltramond/editboxes/boxes/swatch_edit_box_base.h"
#include "veltramond/editboxes/values/color_helper.h"

namespace veltramond::editboxes {

/// An edit box for a brush. Colours can be typed, gradients are made in the popup.
class BrushEditBox : public PartEditBox<Ref<platform::Brush>, SwatchEditBoxBase> {
    CLASS(BrushEditBox, SwatchEditBoxBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(Ref<platform::Brush>, Value)
    /// Whether the popup may edit a gradient in place: see BrushPicker.
    PROPERTY(bool, CanReuseBrush)
    PROPERTY(bool, IsAlphaEnabled)
    PROPERTY(bool, IsGradientAllowed)

    const platform::DependencyProperty& ValueKey() const override { return ValueProperty(); }

protected:
    std::u16string ConvertToString(const Ref<platform::Brush>& value) const override;
    std::optional<Ref<platform::Brush>> TryConvertFromString(std::u16string_view text, bool canCoerce) const override;
    bool IsValidValue(const Ref<platform::Brush>& value) const override;
    std::optional<IncrementalChangeRequest<Ref<platform::Brush>>> CreateIncrementalChangeRequest(
        IncrementalChangeRequestKind) override {
        // Brushes have no order to step through, so no request is ever made.
        return std::nullopt;
    }
    PartList GenerateParts() const override { return BrushHelper::GenerateParts(); }
    bool HasPopupButtonWhenReadOnly() const override { return true; }
    void ResetValue() override;
    void OnPopupOpened() override;
    // Taken from the intermediate value, so the swatch can show a brush before Value has it.
    Ref<platform::Brush> CurrentSwatch() const override { return IntermediateValue().As<Ref<platform::Brush>>(); }

private:
    // Only the way the brush is written depends on alpha; Value keeps its brush.
    void OnIsAlphaEnabledChanged() { UpdateIntermediateValueAndTextFromValue(); }
    void OnIsGradientAllowedChanged();

    // Kept as members because the handlers capture this box; both are replaced when the popup
    // opens and a picker is found.
    Subscription valuePicked;
    Subscription noneChosen;
};

}  // namespace veltramond::editboxes
