/*
 * Fixed fallback colours, a selection opacity and a font for drawing an editor, held as
 * compile-time constants in a type without instance state. Colours are written as 0xAARRGGBB, so
 * the two digits after 0x give the opacity: FF is opaque, 80 about half. An optional entry holding
 * std::nullopt says that there is no default colour at all, which is not the same as a transparent
 * one.
 */
#pragma once

#include "veltramond/platform/drawing/color.h"

#include <optional>
#include <string_view>

namespace veltramond::editor {

/// What the editor looks like where no style says anything.
struct DisplayItemDefaults {
    using Color = platform::Color;

    // The border of a disabled breakpoint and the fill of an enabled one share this value as two
    // separate literals, so changing one leaves the other as it is.
    static constexpr Color BreakpointDisabledBorderColor = Color::FromArgb(0xFFAB616B);
    static constexpr Color BreakpointEnabledBackgroundColor = Color::FromArgb(0xFFAB616B);
    static constexpr Color BreakpointEnabledForegroundColor = Color::FromArgb(0xFFFFFFFF);
    static constexpr Color CodeSnippetFieldBackgroundColor = Color::FromArgb(0xFFFFE188);
    static constexpr Color CollapsibleRegionBackgroundColor = Color::FromArgb(0x80EDEFF5);
    static constexpr Color CollapsibleRegionForegroundColor = Color::FromArgb(0x80D7DDE8);
    // Code that reads an optional entry has to test it first, since dereferencing an empty
    // optional is undefined behaviour.
    static constexpr std::optional<Color> CurrentLineBackgroundColor = std::nullopt;
    // Alpha 0x30 is 48 of 255, about 19%, so what is drawn beneath stays visible.
    static constexpr Color CurrentLineBorderColor = Color::FromArgb(0x30A0A0A0);
    static constexpr Color CurrentStatementBackgroundColor = Color::FromArgb(0xFFFFEE62);
    static constexpr Color CurrentStatementForegroundColor = Color::FromArgb(0xFF000000);
    static constexpr Color DelimiterMatchingBackgroundColor = Color::FromArgb(0x30A0A0A0);
    // Alpha 0xC8 is 200 of 255, about 78%.
    static constexpr Color FindMatchHighlightBackgroundColor = Color::FromArgb(0xC8F4A721);
    static constexpr Color FindScopeHighlightBackgroundColor = Color::FromArgb(0xFFE7EBF7);
    static constexpr Color IndentationGuidesBackgroundColor = Color::FromArgb(0x40C0C0C0);
    static constexpr Color PlainTextBackgroundColor = Color::FromArgb(0xFFFFFFFF);
    static constexpr Color PlainTextForegroundColor = Color::FromArgb(0xFF000000);
    static constexpr Color SelectedTextBackgroundColor = Color::FromArgb(0xFF99CCFF);
    // Kept apart from the colour above, whose own alpha is FF. Blended at 0.4 over white, its red
    // of 0x99 (153) comes to 0.4 * 153 + 0.6 * 255, about 214.
    static constexpr double SelectedTextBackgroundOpacity = 0.4;
    static constexpr Color InactiveSelectedTextBackgroundColor = Color::FromArgb(0xFFCCDDEE);
    static constexpr Color VisibleWhitespaceForegroundColor = Color::FromArgb(0xFF2B91AF);

    // Margins
    static constexpr Color IndicatorMarginBackgroundColor = Color::FromArgb(0xFFF0F0F0);
    static constexpr std::optional<Color> LineNumberMarginBackgroundColor = std::nullopt;
    static constexpr Color LineNumberMarginForegroundColor = Color::FromArgb(0xFF2B91AF);
    static constexpr std::optional<Color> OutliningMarginBackgroundColor = std::nullopt;
    static constexpr Color OutliningMarginSquareBackgroundColor = Color::FromArgb(0xFFE2E2E2);
    static constexpr Color OutliningMarginSquareForegroundColor = Color::FromArgb(0xFF555555);
    static constexpr Color OutliningMarginVerticalRuleForegroundColor = Color::FromArgb(0xFFA5A5A5);
    static constexpr Color RulerMarginBackgroundColor = Color::FromArgb(0xFFE3E3E3);
    static constexpr Color RulerMarginForegroundColor = Color::FromArgb(0xFF808080);
    static constexpr std::optional<Color> SelectionMarginBackgroundColor = std::nullopt;
    static constexpr std::optional<Color> WordWrapGlyphMarginBackgroundColor = std::nullopt;
    static constexpr Color WordWrapGlyphMarginForegroundColor = Color::FromArgb(0xFF2B91AF);

    // Marks of changed lines
    static constexpr Color RevertedChangedMarkColor = Color::FromArgb(0xFFF7C93C);
    static constexpr Color SavedChangedMarkColor = Color::FromArgb(0xFF6CE26C);
    static constexpr Color UnsavedChangedMarkColor = Color::FromArgb(0xFFFFEE62);

    // Printed pages
    static constexpr Color PrinterViewBorderColor = Color::FromArgb(0xFF808080);
    static constexpr Color PrinterViewForegroundColor = Color::FromArgb(0xFF404040);

    // Views a string literal, which lives as long as the program, so the view may be kept without
    // a copy.
    static constexpr std::u16string_view FontFamilyName = u"Consolas";
    static constexpr double FontSize = 15;
};

}  // namespace veltramond::editor
