/*
 * Turns a colour's bytes into hue-based forms and back, mixes and tints colours, and reads and
 * writes web notation. A setter for one part of a form works out the whole form from the channels,
 * replaces that part and writes the channels back through Set, leaving the alpha alone. Both forms
 * share OnEdge for the way back. The colour is the sole state, so what its bytes cannot hold is
 * lost between calls: a grey reads with hue 0 and saturation 0.
 */
#include "veltramond/ui/drawing/ui_color.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/rounding.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace veltramond::ui {
namespace {

double Fraction(double value) {
    return std::clamp(value, 0.0, 1.0);
}

double Degrees(double value) {
    return std::clamp(value, 0.0, 360.0);
}

// Cuts the fraction off, so 0.5 becomes 127. The clamp must come before the cast, since casting a
// double that does not fit the byte is undefined.
uint8_t ToByte(double fraction) {
    return static_cast<uint8_t>(std::clamp(fraction * 255, 0.0, 255.0));
}

struct Channels {
    explicit Channels(Color color) : r(color.r / 255.0), g(color.g / 255.0), b(color.b / 255.0) {}
    double Max() const { return std::max({r, g, b}); }
    double Min() const { return std::min({r, g, b}); }

    double r;
    double g;
    double b;
};

/// All full hues lie on six edges of the colour cube: along each, one channel rises or falls between the other two.
Color OnEdge(uint8_t alpha, int edge, double high, double rising, double falling, double low) {
    auto color = [&](double r, double g, double b) { return Color{alpha, ToByte(r), ToByte(g), ToByte(b)}; };
    // A hue of 360 gives edge 6, which wraps round to edge 0, the same red as a hue of 0.
    switch (edge % 6) {
        case 0:
            return color(high, rising, low);
        case 1:
            return color(falling, high, low);
        case 2:
            return color(low, high, rising);
        case 3:
            return color(low, falling, high);
        case 4:
            return color(rising, low, high);
        default:
            return color(high, low, falling);
    }
}

}  // namespace

// --- Hue, saturation, brightness

struct UIColor::HSBColor {
    explicit HSBColor(const Channels& channels) : b(channels.Max()) {
        double delta = b - channels.Min();
        // Greys leave here with hue and saturation 0, which also keeps black from dividing by a
        // brightness of 0.
        if (delta <= 0) return;
        s = delta / b;
        // Max hands back one of the three channels unchanged, so comparing for equality finds the
        // largest. For r 1, g 0 and b 0.5 the edge is -0.5, which becomes 5.5 below and a hue of
        // 330.
        double edge = b == channels.r   ? (channels.g - channels.b) / delta
                      : b == channels.g ? (channels.b - channels.r) / delta + 2
                                        : (channels.r - channels.g) / delta + 4;
        h = Degrees((edge < 0 ? edge + 6 : edge) / 6 * 360);
    }
    HSBColor(double hue, double saturation, double brightness)
        : h(Degrees(hue)), s(Fraction(saturation)), b(Fraction(brightness)) {}

    double h = 0;
    double s = 0;
    double b;
};

// A hue of 90 with saturation and brightness 1 lies at 1.5, halfway along edge 1: red has fallen
// to 0.5, green is full and blue is 0, which gives the bytes 127, 255, 0.
void UIColor::Set(const HSBColor& form) {
    double place = form.h / 360 * 6;
    int edge = static_cast<int>(place);
    double passed = place - edge;
    color = OnEdge(color.a, edge, form.b, form.b * (1 - (1 - passed) * form.s), form.b * (1 - passed * form.s),
                   form.b * (1 - form.s));
}

UIColor UIColor::FromAhsb(uint8_t alpha, double hue, double saturation, double brightness) {
    UIColor result(Color{.a = alpha});
    result.Set(HSBColor(hue, saturation, brightness));
    return result;
}

double UIColor::HsbHue() const {
    return HSBColor(Channels(color)).h;
}

double UIColor::HsbSaturation() const {
    return HSBColor(Channels(color)).s;
}

double UIColor::HsbBrightness() const {
    return HSBColor(Channels(color)).b;
}

void UIColor::SetHsbHue(double value) {
    HSBColor form{Channels(color)};
    Set(HSBColor(value, form.s, form.b));
}

// The hue of a grey reads as 0, so raising its saturation turns it towards red.
void UIColor::SetHsbSaturation(double value) {
    HSBColor form{Channels(color)};
    Set(HSBColor(form.h, value, form.b));
}

void UIColor::SetHsbBrightness(double value) {
    HSBColor form{Channels(color)};
    Set(HSBColor(form.h, form.s, value));
}

// --- Hue, lightness, saturation

struct UIColor::HLSColor {
    explicit HLSColor(const Channels& channels) {
        double max = channels.Max();
        double min = channels.Min();
        double delta = max - min;
        l = (max + min) * 0.5;
        if (delta <= 0) return;
        // Neither divisor can be 0 here: that would take all channels at 0 or all at 1, and those
        // have no delta.
        s = delta / (l <= 0.5 ? max + min : 2 - max - min);
        // These are distances from the largest channel, 0 for the largest and 1 for the smallest,
        // and not the channels themselves. Pure red gets edge 5 + 1 = 6 and so a hue of 360, where
        // the other form gives 0; OnEdge treats both alike.
        double r = (max - channels.r) / delta;
        double g = (max - channels.g) / delta;
        double b = (max - channels.b) / delta;
        double edge = max == channels.r   ? (min == channels.g ? 5 + b : 1 - g)
                      : max == channels.g ? (min == channels.b ? 1 + r : 3 - b)
                                          : (min == channels.r ? 3 + g : 5 - r);
        h = edge / 6 * 360;
    }
    HLSColor(double hue, double lightness, double saturation)
        : h(Degrees(hue)), l(Fraction(lightness)), s(Fraction(saturation)) {}

    double h = 0;
    double l;
    double s = 0;
};

void UIColor::Set(const HLSColor& form) {
    // High and low lie evenly about the lightness: with saturation 1, a lightness of 0.75 gives 1
    // and 0.5, and 0.25 gives 0.5 and 0.
    double high = form.l <= 0.5 ? form.l * (1 + form.s) : form.l + form.s - form.l * form.s;
    double low = 2 * form.l - high;
    double place = form.h / 360 * 6;
    int edge = static_cast<int>(place);
    double passed = (high - low) * (place - edge);
    color = OnEdge(color.a, edge, high, low + passed, high - passed, low);
}

double UIColor::HlsHue() const {
    return HLSColor(Channels(color)).h;
}

double UIColor::HlsLightness() const {
    return HLSColor(Channels(color)).l;
}

double UIColor::HlsSaturation() const {
    return HLSColor(Channels(color)).s;
}

void UIColor::SetHlsHue(double value) {
    HLSColor form{Channels(color)};
    Set(HLSColor(value, form.l, form.s));
}

void UIColor::SetHlsLightness(double value) {
    HLSColor form{Channels(color)};
    Set(HLSColor(form.h, value, form.s));
}

void UIColor::SetHlsSaturation(double value) {
    HLSColor form{Channels(color)};
    Set(HLSColor(form.h, form.l, value));
}

// --- Measures and mixtures

uint8_t UIColor::W3CBrightness() const {
    return static_cast<uint8_t>(base::RoundHalfToEven(color.g * 0.587 + color.r * 0.299 + color.b * 0.114));
}

uint8_t UIColor::Luminance() const {
    return static_cast<uint8_t>(color.g * 0.7152 + color.r * 0.2126 + color.b * 0.0722);
}

static void CheckPercentage(double percentage) {
    // Written as a negation so that NaN, which fails both comparisons, is refused too.
    if (!(percentage >= 0 && percentage <= 1)) throw base::ArgumentOutOfRangeException(u"percentage");
}

void UIColor::Lighten(double percentage) {
    CheckPercentage(percentage);
    double lightness = HlsLightness();
    // Covers a part of the distance that is left to white: 0.4 lightened by 0.5 aims at 0.7, where
    // Darken aims at 0.2.
    SetHlsLightness(lightness + (1 - lightness) * percentage);
}

void UIColor::Darken(double percentage) {
    CheckPercentage(percentage);
    SetHlsLightness(HlsLightness() * (1 - percentage));
}

UIColor UIColor::FromMix(UIColor color1, UIColor color2, double percentage) {
    auto mix = [&](uint8_t from, uint8_t to) {
        // The difference is taken as int and may be negative: from 100 to 200 at 0.25 gives 100 +
        // 25 = 125.
        return static_cast<uint8_t>(base::ToInt32(from - (from - to) * percentage));
    };
    return Color{255, mix(color1.R(), color2.R()), mix(color1.G(), color2.G()), mix(color1.B(), color2.B())};
}

UIColor UIColor::GetTintedColor(UIColor color, UIColor tintColor) {
    if (color.A() == 0 || tintColor.A() == 0) return color;
    int luminance = color.Luminance();
    int target = luminance < 128 ? 0 : 255;
    // The further the luminance lies from 128, the closer the tint moves to black or white. At 64
    // the factor is 0.5 and a tint channel of 200 becomes 100; at 0 it becomes 0.
    double factor = std::abs(luminance - 128) / 128.0;
    auto shift = [&](uint8_t tint) { return static_cast<uint8_t>(tint + static_cast<int>((target - tint) * factor)); };
    return Color{color.A(), shift(tintColor.R()), shift(tintColor.G()), shift(tintColor.B())};
}

// --- Text

std::u16string UIColor::ToWebColor(bool includeAlpha) const {
    auto text = color.ToString();
    if (!includeAlpha) text.erase(1, 2);
    return text;
}

namespace {

std::optional<Color> ParseHexadecimal(std::u16string_view text) {
    // Stands outside the branch because text goes on pointing into it: "f80" becomes "ff8800".
    std::u16string doubled;
    if (text.size() == 3) {
        for (char16_t digit : text) doubled.append(2, digit);
        text = doubled;
    }
    if (text.size() != 6 && text.size() != 8) return std::nullopt;
    // The 255 ends up as an opaque alpha once three channels have pushed it up by 24 bits; with
    // eight digits the first pair takes that place.
    uint32_t argb = text.size() == 6 ? 255 : 0;
    for (size_t i = 0; i < text.size(); i += 2) {
        auto channel =
            base::ParseInteger(text.substr(i, 2), base::NumberStyles::Hexadecimal | base::NumberStyles::WhiteSpace,
                               base::Culture::Invariant(), 0, 255);
        if (!channel) return std::nullopt;
        argb = argb << 8 | static_cast<uint32_t>(*channel);
    }
    return Color::FromArgb(argb);
}

/// What stands between the parentheses of "name(1, 2, 3)".
std::vector<std::u16string_view> ReadArguments(std::u16string_view text, std::u16string_view name) {
    // A match gives at least one argument, even for "rgb()", so an empty list means another name
    // or no closing parenthesis.
    std::vector<std::u16string_view> arguments;
    size_t end = text.find(u')');
    if (!text.starts_with(name) || end == text.npos) return arguments;
    for (auto rest = text.substr(name.size(), end - name.size());;) {
        size_t comma = std::min(rest.find(u','), rest.size());
        arguments.push_back(base::Trim(rest.substr(0, comma)));
        if (comma == rest.size()) return arguments;
        rest.remove_prefix(comma + 1);
    }
}

/// A number that stands for the whole channel when it is as large as this.
std::optional<uint8_t> ParsePart(std::u16string_view text, base::NumberStyles styles, double whole) {
    auto number = base::ParseDouble(text, styles, base::Culture::Invariant());
    // Infinity and NaN are refused, while finite numbers beyond the whole are clamped by ToByte:
    // 300 of 255 gives 255.
    return number && std::isfinite(*number) ? std::optional(ToByte(*number / whole)) : std::nullopt;
}

/// "255" or "50%".
std::optional<uint8_t> ParseChannel(std::u16string_view text) {
    if (!text.ends_with(u'%')) return ParsePart(text, base::NumberStyles::None, 255);
    return ParsePart(text.substr(0, text.size() - 1), base::NumberStyles::None, 100);
}

std::optional<Color> ParseFunction(std::u16string_view text) {
    auto arguments = ReadArguments(text, u"rgb(");
    bool hasAlpha = arguments.empty();
    if (hasAlpha) arguments = ReadArguments(text, u"rgba(");
    if (arguments.size() != (hasAlpha ? 4 : 3)) return std::nullopt;
    auto alpha = hasAlpha ? ParsePart(arguments[3], base::NumberStyles::DecimalPoint, 1) : 255;
    auto r = ParseChannel(arguments[0]);
    auto g = ParseChannel(arguments[1]);
    auto b = ParseChannel(arguments[2]);
    if (!alpha || !r || !g || !b) return std::nullopt;
    return Color{*alpha, *r, *g, *b};
}

}  // namespace

std::optional<UIColor> UIColor::TryFromWebColor(std::u16string_view text) {
    std::optional<Color> color;
    if (text.starts_with(u'#')) {
        color = ParseHexadecimal(text.substr(1));
    } else {
        // Digits win over names, so letters such as "add" are read as AADDDD.
        color = ParseHexadecimal(text);
        if (!color) color = ParseFunction(text);
        if (!color) color = platform::Colors::Find(text);
    }
    return color ? std::optional(UIColor(*color)) : std::nullopt;
}

UIColor UIColor::FromWebColor(std::u16string_view text) {
    auto color = TryFromWebColor(text);
    if (!color && text.starts_with(u'#')) {
        throw base::ArgumentException(u"color", u"The color was not in a valid #aarrggbb, #rrggbb, or #rgb format.");
    }
    return color.value_or(platform::Colors::Black);
}

}  // namespace veltramond::ui
