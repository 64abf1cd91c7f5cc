#pragma once

#include "veltramond/platform/drawing/font.h"
#include "veltramond/ui/names.h"

#include <string>

namespace veltramond::platform {
class Brush;
class TextBlock;
}  // namespace veltramond::platform

namespace veltramond::ui {

/// All that picks one font, apart from its size.
struct TypefaceEx {
    platform::FontFamily fontFamily;
    platform::FontStyle style = platform::FontStyle::Normal;
    platform::FontWeight weight = platform::FontWeight::Normal;
    platform::FontStretch stretch = platform::FontStretch::Normal;

    /// How far below the top of a line its letters stand, as a part of the line's height. Measured once for each family.
    double BaselinePercentage() const;
    bool operator==(const TypefaceEx&) const = default;
};

/// One line of text that is shown as an element, measured before it is shown anywhere.
class FormattedText {
public:
    FormattedText(std::u16string textToFormat, const TypefaceEx& typeface, double fontSize, Ref<platform::Brush> foreground);

    std::u16string Text() const;
    double Height() const;
    double WidthIncludingTrailingWhitespace() const;
    double Baseline() const { return typeface.BaselinePercentage() * Height(); }

private:
    TypefaceEx typeface;
    Ref<platform::TextBlock> textBlock;
};

}  // namespace veltramond::ui

template <>
struct std::hash<veltramond::ui::TypefaceEx> {
    size_t operator()(const veltramond::ui::TypefaceEx& typeface) const {
        return std::hash<std::u16string>()(typeface.fontFamily.source) ^ size_t(typeface.stretch) << 1 ^
               size_t(typeface.style) << 3 ^ size_t(typeface.weight) << 5;
    }
};
