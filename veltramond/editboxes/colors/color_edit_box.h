#pragma once

#include "veltramond/editboxes/boxes/swatch_edit_box_base.h"
#include "veltramond/editboxes/values/color_helper.h"

namespace veltramond::editboxes {

/// An edit box for a colour, as web pages write it: "#0F6CBD", with two more digits in front for the opacity.
class ColorEditBox : public PartEditBox<std::optional<Color>, SwatchEditBoxBase> {
    CLASS(ColorEditBox, SwatchEditBoxBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(std::optional<Color>, Value)
    PROPERTY(Color, DefaultValue)
    /// Switched off, it makes the colour opaque.
    PROPERTY(bool, IsAlphaEnabled)
    /// Whether the popup also shows the colour that it was opened with.
    PROPERTY(bool, IsInitialValueComparedOnPopup)

    const platform::DependencyProperty& ValueKey() const override { return ValueProperty(); }

protected:
    std::u16string ConvertToString(const std::optional<Color>& value) const override;
    std::optional<std::optional<Color>> TryConvertFromString(std::u16string_view text, bool canCoerce) const override;
    bool IsValidValue(const std::optional<Color>& value) const override { return value || IsNullAllowed(); }
    std::optional<IncrementalChangeRequest<std::optional<Color>>> CreateIncrementalChangeRequest(
        IncrementalChangeRequestKind kind) override;
    PartList GenerateParts() const override { return ColorHelper::GenerateParts(IsAlphaEnabled()); }
    bool HasPopupButtonWhenReadOnly() const override { return true; }
    void ResetValue() override;
    Ref<platform::Brush> CurrentSwatch() const override;
    void OnPopupOpened() override;

private:
    void OnIsAlphaEnabledChanged();
};

}  // namespace veltramond::editboxes
