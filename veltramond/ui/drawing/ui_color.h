#pragma once

#include "veltramond/ui/names.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::ui {

/// A colour that can be read as web pages write it, and changed by hue, saturation and lightness. Those are worked out from
/// the channels each time; changing them keeps the alpha.
class UIColor {
public:
    constexpr UIColor() = default;
    constexpr UIColor(Color color) : color(color) {}
    constexpr Color ToColor() const { return color; }

    uint8_t A() const { return color.a; }
    uint8_t R() const { return color.r; }
    uint8_t G() const { return color.g; }
    uint8_t B() const { return color.b; }
    void SetA(uint8_t value) { color.a = value; }
    void SetR(uint8_t value) { color.r = value; }
    void SetG(uint8_t value) { color.g = value; }
    void SetB(uint8_t value) { color.b = value; }

    // Hues are degrees from 0 to 360, all others lie between 0 and 1. Values outside count as the nearest inside.
    static UIColor FromHsb(double hue, double saturation, double brightness) {
        return FromAhsb(255, hue, saturation, brightness);
    }
    static UIColor FromAhsb(uint8_t alpha, double hue, double saturation, double brightness);
    double HsbHue() const;
    double HsbSaturation() const;
    double HsbBrightness() const;
    void SetHsbHue(double value);
    void SetHsbSaturation(double value);
    void SetHsbBrightness(double value);
    double HlsHue() const;
    double HlsLightness() const;
    double HlsSaturation() const;
    void SetHlsHue(double value);
    void SetHlsLightness(double value);
    void SetHlsSaturation(double value);

    /// How bright people see it, by the formula for accessible web pages.
    uint8_t W3CBrightness() const;
    bool ExceedsW3CBrightnessThreshold() const { return W3CBrightness() > 125; }
    bool IsLight() const { return W3CBrightness() > 178; }
    /// How much light it gives.
    uint8_t Luminance() const;
    bool IsGrayscale() const { return color.r == color.g && color.g == color.b; }

    /// Goes this part of the way to white or black. A part outside 0 to 1 is an ArgumentOutOfRangeException.
    void Lighten(double percentage);
    void Darken(double percentage);
    /// Goes this part of the way from the first colour to the second. Always opaque.
    static UIColor FromMix(UIColor color1, UIColor color2, double percentage);
    /// The tint as light or dark as the colour. Mid-grey gives the tint itself.
    static UIColor GetTintedColor(UIColor color, UIColor tintColor);

    /// "#AARRGGBB", or "#RRGGBB" when opaque.
    std::u16string ToWebColor() const { return ToWebColor(color.a < 255); }
    std::u16string ToWebColor(bool includeAlpha) const;
    std::u16string ToString() const { return ToWebColor(); }

    /// Reads "#RGB", "#RRGGBB", "#AARRGGBB", each also without "#", "rgb(255, 50%, 0)", "rgba(255, 0, 0, 0.5)" and names.
    static std::optional<UIColor> TryFromWebColor(std::u16string_view text);
    /// Malformed text behind a "#" is an ArgumentException; what else cannot be read is black.
    static UIColor FromWebColor(std::u16string_view text);

    bool operator==(const UIColor&) const = default;

private:
    struct HSBColor;
    struct HLSColor;
    void Set(const HSBColor& form);
    void Set(const HLSColor& form);

    Color color;
};

}  // namespace veltramond::ui

template <>
struct std::hash<veltramond::ui::UIColor> {
    size_t operator()(veltramond::ui::UIColor color) const { return std::hash<veltramond::ui::Color>()(color.ToColor()); }
};
