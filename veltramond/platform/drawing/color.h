#pragma once

#include "veltramond/base/type.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace veltramond::platform {

/// A colour without premultiplied alpha. The default one is fully transparent black.
struct Color {
    uint8_t a = 0;
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;

    /// 0xRRGGBB, opaque.
    static constexpr Color FromRgb(uint32_t rgb) { return FromArgb(0xFF000000 | rgb); }
    /// 0xAARRGGBB
    static constexpr Color FromArgb(uint32_t argb) {
        return {static_cast<uint8_t>(argb >> 24), static_cast<uint8_t>(argb >> 16), static_cast<uint8_t>(argb >> 8),
                static_cast<uint8_t>(argb)};
    }
    constexpr uint32_t ToArgb() const { return uint32_t{a} << 24 | uint32_t{r} << 16 | uint32_t{g} << 8 | b; }

    constexpr Color WithAlpha(uint8_t alpha) const { return {alpha, r, g, b}; }
    /// "#AARRGGBB"
    std::u16string ToString() const;
    bool operator==(const Color&) const = default;
};

struct NamedColor {
    std::u16string_view name;
    Color color;
};

/// The colours that have a name: those of web pages, and Transparent.
class Colors {
public:
    static constexpr Color Transparent = Color::FromArgb(0x00FFFFFF);
    static constexpr Color Black = Color::FromRgb(0x000000);
    static constexpr Color Gray = Color::FromRgb(0x808080);
    static constexpr Color White = Color::FromRgb(0xFFFFFF);

    /// All 141, in alphabetical order.
    static std::span<const NamedColor> All();
    /// Ignores case.
    static std::optional<Color> Find(std::u16string_view name);
};

}  // namespace veltramond::platform

VALUE_TYPE(veltramond::platform::Color, u"Color")

template <>
struct std::hash<veltramond::platform::Color> {
    size_t operator()(veltramond::platform::Color color) const { return color.a ^ color.r ^ color.g ^ color.b; }
};
