#pragma once

#include "veltramond/base/type.h"

#include <cstdint>
#include <string>
#include <vector>

namespace veltramond::platform {

/// A family by the name it was asked for. One that is not installed is replaced only when text is laid out, so the name
/// survives being stored and read again.
struct FontFamily {
    std::u16string source = u"Consolas";

    /// The family that the desktop uses for its own texts.
    static const FontFamily Interface;
    /// The installed ones for code: all letters are equally wide.
    static std::vector<FontFamily> FixedWidthFamilies();
    bool operator==(const FontFamily&) const = default;
};

inline const FontFamily FontFamily::Interface{u"Global User Interface"};

/// Any number from 1 to 999 is a weight; these have names.
enum class FontWeight : uint16_t {
    Thin = 100,
    ExtraLight = 200,
    Light = 300,
    SemiLight = 350,
    Normal = 400,
    Medium = 500,
    SemiBold = 600,
    Bold = 700,
    ExtraBold = 800,
    Black = 900,
    ExtraBlack = 950,
};

enum class FontStyle : uint8_t { Normal, Oblique, Italic };

enum class FontStretch : uint8_t {
    Undefined,
    UltraCondensed,
    ExtraCondensed,
    Condensed,
    SemiCondensed,
    Normal,
    SemiExpanded,
    Expanded,
    ExtraExpanded,
    UltraExpanded,
};

/// All that picks one font.
struct Font {
    FontFamily family;
    double size = 13;
    FontWeight weight = FontWeight::Normal;
    FontStyle style = FontStyle::Normal;
    FontStretch stretch = FontStretch::Normal;

    bool operator==(const Font&) const = default;
};

}  // namespace veltramond::platform

VALUE_TYPE(veltramond::platform::FontFamily, u"FontFamily")
ENUMERATION(veltramond::platform::FontWeight, u"FontWeight", {u"Thin", 100}, {u"ExtraLight", 200}, {u"Light", 300},
            {u"SemiLight", 350}, {u"Normal", 400}, {u"Medium", 500}, {u"SemiBold", 600}, {u"Bold", 700}, {u"ExtraBold", 800},
            {u"Black", 900}, {u"ExtraBlack", 950})
ENUMERATION(veltramond::platform::FontStyle, u"FontStyle", {u"Normal", 0}, {u"Oblique", 1}, {u"Italic", 2})
ENUMERATION(veltramond::platform::FontStretch, u"FontStretch", {u"Undefined", 0}, {u"UltraCondensed", 1},
            {u"ExtraCondensed", 2}, {u"Condensed", 3}, {u"SemiCondensed", 4}, {u"Normal", 5}, {u"SemiExpanded", 6},
            {u"Expanded", 7}, {u"ExtraExpanded", 8}, {u"UltraExpanded", 9})
