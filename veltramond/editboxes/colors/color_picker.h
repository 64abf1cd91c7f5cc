#pragma once

#include "veltramond/editboxes/pickers/picker_base.h"
#include "veltramond/editboxes/values/color_helper.h"

#include <optional>

namespace veltramond::platform {
class Selector;
}

namespace veltramond::editboxes {

/// A colour by hue, saturation and brightness, with its opacity. Its background is the colour; on demand, another colour to
/// compare with fills the left half.
class HsbColorPicker : public PickerBase {
    CLASS(HsbColorPicker, PickerBase)
public:
    /// In degrees; any turn will do.
    PROPERTY(double, Hue)
    // From 0 to 1
    PROPERTY(double, Saturation)
    PROPERTY(double, Brightness)
    /// From 0 to 255.
    PROPERTY(int, A)
    PROPERTY(Color, ComparisonValue)
    PROPERTY(bool, IsComparisonValueVisible)

protected:
    void OnConstructed() override;

private:
    void OnColorChanged();
    void UpdateBackground();
};

enum class ColorPickerTextInputMode { Rgb = 0, Hsb = 1 };

/// A colour by all its components. Hue and saturation stay where a grey or black has none.
///
/// Template part: "PART_TextInputModeSelector". Visual states: "Rgb", "Hsb".
class ColorPicker : public PickerBase {
    CLASS(ColorPicker, PickerBase)
public:
    using DependencyObject::SetValue;
    PROPERTY(std::optional<Color>, Value)
    // From 0 to 255
    PROPERTY(int, A)
    PROPERTY(int, R)
    PROPERTY(int, G)
    PROPERTY(int, B)
    PROPERTY(double, Hue)
    PROPERTY(double, Saturation)
    PROPERTY(double, Brightness)
    /// Switched off, it makes the colour opaque.
    PROPERTY(bool, IsAlphaEnabled)
    PROPERTY(bool, IsEditable)
    PROPERTY(bool, HasColorEditBox)
    PROPERTY(ColorPickerTextInputMode, TextInputMode)
    PROPERTY(Color, ComparisonValue)
    PROPERTY(bool, IsComparisonValueVisible)
    // All saturations and all brightnesses of the hue
    READ_ONLY_PROPERTY(Ref<platform::Brush>, SaturationSwatchBrush)
    READ_ONLY_PROPERTY(Ref<platform::Brush>, BrightnessSwatchBrush)
    /// All opacities of the colour.
    READ_ONLY_PROPERTY(Ref<platform::Brush>, AlphaSwatchBrush)

protected:
    void OnConstructed() override;
    void OnApplyTemplate() override;

private:
    void ValueHasChanged();
    void OnChannelChanged(const platform::PropertyChange& change);
    void OnHsbChanged();
    void OnIsAlphaEnabledChanged();
    void UpdateTextInputMode();
    void UpdateSwatches();

    Ref<platform::Selector> modeSelector;
    Subscription modeSelected;
    bool isUpdating = false;
    bool isHsbChanging = false;
};

}  // namespace veltramond::editboxes

ENUMERATION(veltramond::editboxes::ColorPickerTextInputMode, u"ColorPickerTextInputMode", {u"Rgb", 0}, {u"Hsb", 1})
