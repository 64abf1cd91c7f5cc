/*
 * Keeps the components of a colour and the colour itself in agreement, and makes the brushes that
 * show them. HsbColorPicker only goes one way, from its components to its background. ColorPicker
 * goes both ways: a changed component writes Value, and ValueHasChanged writes the components
 * back. Two flags keep this from going round: isUpdating silences the component handlers during
 * the write back, and isHsbChanging leaves hue, saturation and brightness as the user set them.
 */
#include "veltramond/editboxes/colors/color_picker.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/editboxes/colors/color_surfaces.h"
#include "veltramond/platform/controls/selector.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/data/double_extensions.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>

namespace veltramond::editboxes {

using platform::Affects;
using ui::UIColor;

// --- Hue, saturation and brightness

DEFINE_PROPERTY(HsbColorPicker, Hue, 0.0, Affects::Nothing, &HsbColorPicker::OnColorChanged)
DEFINE_PROPERTY(HsbColorPicker, Saturation, 1.0, Affects::Nothing, &HsbColorPicker::OnColorChanged)
DEFINE_PROPERTY(HsbColorPicker, Brightness, 1.0, Affects::Nothing, &HsbColorPicker::OnColorChanged)
DEFINE_PROPERTY(HsbColorPicker, A, 255, Affects::Nothing, &HsbColorPicker::OnColorChanged)
DEFINE_PROPERTY(HsbColorPicker, ComparisonValue, ColorHelper::DefaultColor, Affects::Nothing,
                &HsbColorPicker::UpdateBackground)
DEFINE_PROPERTY(HsbColorPicker, IsComparisonValueVisible, false, Affects::Nothing, &HsbColorPicker::UpdateBackground)

void HsbColorPicker::OnConstructed() {
    PickerBase::OnConstructed();
    // Properties still at their defaults have reported no change, so the first background is made
    // here.
    UpdateBackground();
}

void HsbColorPicker::OnColorChanged() {
    UpdateBackground();
    RaiseValueChangedEvent();
}

void HsbColorPicker::UpdateBackground() {
    // A and Hue may hold values outside their range. Here an A of 300 counts as 255 and a hue of
    // 370 degrees as 10, while the properties keep what was set.
    auto alpha = static_cast<uint8_t>(std::clamp(A(), 0, 255));
    double hue = ui::DoubleExtensions::GetNormalizedDegreeAngle(Hue());
    Color color = UIColor::FromAhsb(alpha, hue, Saturation(), Brightness()).ToColor();
    if (!IsComparisonValueVisible()) {
        ChangeValue(BackgroundProperty(), Make<platform::SolidColorBrush>(color));
        return;
    }
    auto halves = Make<platform::LinearGradientBrush>();
    halves->SetEndPoint({1, 0});
    // Two stops at the same offset make a hard edge in the middle: the comparison colour to the
    // left, the present one to the right.
    halves->GradientStops().Add(Make<platform::GradientStop>(ComparisonValue(), 0.5));
    halves->GradientStops().Add(Make<platform::GradientStop>(color, 0.5));
    ChangeValue(BackgroundProperty(), halves);
}

// --- All components

DEFINE_PROPERTY(ColorPicker, Value, ColorHelper::DefaultColor, Affects::Nothing, &ColorPicker::ValueHasChanged)
DEFINE_PROPERTY(ColorPicker, A, 255, Affects::Nothing, &ColorPicker::OnChannelChanged)
DEFINE_PROPERTY(ColorPicker, R, 255, Affects::Nothing, &ColorPicker::OnChannelChanged)
DEFINE_PROPERTY(ColorPicker, G, 0, Affects::Nothing, &ColorPicker::OnChannelChanged)
DEFINE_PROPERTY(ColorPicker, B, 0, Affects::Nothing, &ColorPicker::OnChannelChanged)
DEFINE_PROPERTY(ColorPicker, Hue, 0.0, Affects::Nothing, &ColorPicker::OnHsbChanged)
DEFINE_PROPERTY(ColorPicker, Saturation, 1.0, Affects::Nothing, &ColorPicker::OnHsbChanged)
DEFINE_PROPERTY(ColorPicker, Brightness, 1.0, Affects::Nothing, &ColorPicker::OnHsbChanged)
DEFINE_PROPERTY(ColorPicker, IsAlphaEnabled, true, Affects::Nothing, &ColorPicker::OnIsAlphaEnabledChanged)
DEFINE_PROPERTY(ColorPicker, IsEditable, true)
DEFINE_PROPERTY(ColorPicker, HasColorEditBox, true)
DEFINE_PROPERTY(ColorPicker, TextInputMode, ColorPickerTextInputMode::Rgb, Affects::Nothing,
                &ColorPicker::UpdateTextInputMode)
DEFINE_PROPERTY(ColorPicker, ComparisonValue, ColorHelper::DefaultColor)
DEFINE_PROPERTY(ColorPicker, IsComparisonValueVisible, false)
DEFINE_READ_ONLY_PROPERTY(ColorPicker, SaturationSwatchBrush, nullptr)
DEFINE_READ_ONLY_PROPERTY(ColorPicker, BrightnessSwatchBrush, nullptr)
DEFINE_READ_ONLY_PROPERTY(ColorPicker, AlphaSwatchBrush, nullptr)

void ColorPicker::OnConstructed() {
    PickerBase::OnConstructed();
    UpdateSwatches();
}

void ColorPicker::ValueHasChanged() {
    {
        // The components are set one after the other. Without the flag, OnHsbChanged would run
        // after the new hue, mix it with the old saturation and brightness, and overwrite Value.
        base::Temporarily updating(isUpdating, true);
        // No value shows as 0 in the four channels, while hue, saturation and brightness stay.
        Color color = Value().value_or(platform::Colors::Black.WithAlpha(0));
        ChangeValue(AProperty(), int{color.a});
        ChangeValue(RProperty(), int{color.r});
        ChangeValue(GProperty(), int{color.g});
        ChangeValue(BProperty(), int{color.b});
        UIColor form(color);
        if (Value() && !isHsbChanging) {
            // A grey has no hue and black has no saturation either, so the old ones stay. From a
            // pure blue to the grey 128, 128, 128 the hue remains 240, saturation becomes 0 and
            // brightness about 0.5; black would leave the saturation at 1 as well.
            if (form.HsbSaturation() > 0) ChangeValue(HueProperty(), form.HsbHue());
            if (form.HsbBrightness() > 0) ChangeValue(SaturationProperty(), form.HsbSaturation());
            ChangeValue(BrightnessProperty(), form.HsbBrightness());
        }
    }
    UpdateSwatches();
    RaiseValueChangedEvent();
}

void ColorPicker::OnChannelChanged(const platform::PropertyChange& change) {
    int number = change.newValue.As<int>();
    // A number outside 0 to 255 is ignored: Value stays, and so does the number in the property.
    if (isUpdating || number < 0 || number > 255) return;
    // If there is no value yet, the other channels come from the default colour.
    Color color = Value().value_or(ColorHelper::DefaultColor);
    auto& channel = change.property == AProperty()   ? color.a
                    : change.property == RProperty() ? color.r
                    : change.property == GProperty() ? color.g
                                                     : color.b;
    channel = static_cast<uint8_t>(number);
    ChangeValue(ValueProperty(), color);
}

void ColorPicker::OnHsbChanged() {
    if (isUpdating) return;
    UpdateSwatches();  // a grey stays the same colour
    // Channels are whole bytes, so a colour seldom gives back the exact numbers. A brightness of
    // 0.501 lies between 127/255, about 0.498, and 128/255, about 0.502; written back, it would
    // jump under the user's hand.
    base::Temporarily hsbStays(isHsbChanging, true);
    // Taken from Value and not from A, which can hold a number that OnChannelChanged ignored.
    uint8_t alpha = Value().value_or(ColorHelper::DefaultColor).a;
    ChangeValue(ValueProperty(), UIColor::FromAhsb(alpha, Hue(), Saturation(), Brightness()).ToColor());
}

void ColorPicker::OnIsAlphaEnabledChanged() {
    if (!IsAlphaEnabled() && Value()) ChangeValue(ValueProperty(), Value()->WithAlpha(255));
}

void ColorPicker::UpdateSwatches() {
    auto colorOf = [&](double saturation, double brightness) {
        return UIColor::FromHsb(Hue(), saturation, brightness).ToColor();
    };
    // The saturation and brightness gradients depend on the hue alone, not on the present
    // saturation or brightness.
    SetValue(SaturationSwatchBrushProperty(), MakeGradient({colorOf(0, 0.75), colorOf(1, 0.75)}));
    SetValue(BrightnessSwatchBrushProperty(), MakeGradient({platform::Colors::Black, colorOf(1, 1)}));
    Color color = Value().value_or(platform::Colors::Transparent);
    // Both ends have the same red, green and blue, so only the opacity runs.
    SetValue(AlphaSwatchBrushProperty(), MakeGradient({color.WithAlpha(0), color.WithAlpha(255)}));
}

void ColorPicker::OnApplyTemplate() {
    PickerBase::OnApplyTemplate();
    // The old subscription goes first, because its handler reads modeSelector, which is about to
    // be replaced.
    modeSelected = {};
    modeSelector = GetTemplateChild<platform::Selector>(u"PART_TextInputModeSelector");
    // Comes before the subscription, so that a new selector takes over the present mode instead of
    // setting its own.
    UpdateTextInputMode();
    if (!modeSelector) return;
    modeSelected = modeSelector->SelectionChanged().Subscribe([this](auto&, auto&) {
        // An index of -1 means that nothing is selected; the mode then stays.
        if (modeSelector->SelectedIndex() < 0) return;
        ChangeValue(TextInputModeProperty(), static_cast<ColorPickerTextInputMode>(modeSelector->SelectedIndex()));
    });
}

void ColorPicker::UpdateTextInputMode() {
    // The index is the number of the mode, so the template must list Rgb first and Hsb second.
    if (modeSelector) modeSelector->SetSelectedIndex(static_cast<int>(TextInputMode()));
    bool isHsb = TextInputMode() == ColorPickerTextInputMode::Hsb;
    platform::VisualStateManager::GoToState(*this, isHsb ? u"Hsb" : u"Rgb", true);
}

}  // namespace veltramond::editboxes
