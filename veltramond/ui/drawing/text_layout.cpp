/*
 * Wraps a platform text layout whose text comes from the provider with its spacers. Setters check
 * their range and pass the change on; those that can move text also drop the list of lines, which
 * Lines builds again when next asked. References to lines therefore hold only until such a change.
 */
#include "veltramond/ui/drawing/text_layout.h"

#include "veltramond/base/errors.h"

#include <algorithm>

namespace veltramond::ui {

/// Fonts whose own lines are closer than that get some space between them.
static double LineSpacingOf(const platform::Font& font) {
    constexpr double LineHeight = 1.3;  // in font sizes
    // At a font size of 10 the goal is 13: a font 11.5 high gets 1.5 more, and one 14 high gets
    // nothing.
    return std::max(0.0, std::round(LineHeight * font.size) - platform::MeasureFont(font).height);
}

// Members are initialised in the order of their declaration, and the platform layout reads the
// text provider, tab size and space width, so those must be declared before it. The provider is
// reached through this, as the parameter of the same name has been moved from. A width below 1
// becomes 1.
TextLayout::TextLayout(Ref<CanvasDrawCache> cache, Ref<const ITextProvider> textProvider, double maxWidth,
                       const platform::Font& font, Color foreground, std::vector<TextSpacer> spacers)
    : cache(std::move(cache)),
      textProvider(std::move(textProvider), std::move(spacers)),
      foreground(foreground),
      spaceWidth(platform::MeasureFont(font).spaceWidth),
      lineSpacing(LineSpacingOf(font)),
      canvasLayout(this->textProvider.GetSubstring(0, this->textProvider.Length()),
                   {.font = font, .incrementalTabStop = tabSize * spaceWidth}, std::max(1.0, maxWidth)) {
    for (const TextSpacer& spacer : Spacers()) {
        canvasLayout.SetInlineObject(spacer.characterIndex, {spacer.size, spacer.baseline});
    }
}

TextLayout::~TextLayout() = default;

// With 10 characters, index 8 allows a count of 1 or 2. Empty text has no valid index, so each
// call throws. Subtracting instead of adding index and count avoids an overflow.
void TextLayout::CheckRange(int characterIndex, int characterCount) const {
    int length = static_cast<int>(canvasLayout.Text().size());
    if (characterIndex < 0 || characterIndex >= length) throw base::ArgumentOutOfRangeException(u"characterIndex");
    if (characterCount < 1 || characterCount > length - characterIndex) {
        throw base::ArgumentOutOfRangeException(u"characterCount");
    }
}

void TextLayout::SetForeground(int characterIndex, int characterCount, Color color) {
    SetForeground(characterIndex, characterCount, cache->GetSolidColorBrush(color));
}

// Colours and the lines through or below text do not move it, so the list of lines is kept here
// and in the next two setters.
void TextLayout::SetForeground(int characterIndex, int characterCount, Ref<platform::Brush> brush) {
    CheckRange(characterIndex, characterCount);
    canvasLayout.SetBrush(characterIndex, characterCount, std::move(brush));
}

void TextLayout::SetStrikethrough(int characterIndex, int characterCount, bool hasStrikethrough) {
    CheckRange(characterIndex, characterCount);
    canvasLayout.SetStrikethrough(characterIndex, characterCount, hasStrikethrough);
}

void TextLayout::SetUnderline(int characterIndex, int characterCount, bool hasUnderline) {
    CheckRange(characterIndex, characterCount);
    canvasLayout.SetUnderline(characterIndex, characterCount, hasUnderline);
}

void TextLayout::SetFontFamily(int characterIndex, int characterCount, const platform::FontFamily& family) {
    CheckRange(characterIndex, characterCount);
    // Another font can break the text elsewhere. Clearing comes after the check, so a refused
    // range leaves the lines as they were.
    lines.clear();
    canvasLayout.SetFontFamily(characterIndex, characterCount, family);
}

void TextLayout::SetFontSize(int characterIndex, int characterCount, double size) {
    CheckRange(characterIndex, characterCount);
    lines.clear();
    canvasLayout.SetFontSize(characterIndex, characterCount, size);
}

void TextLayout::SetFontStyle(int characterIndex, int characterCount, platform::FontStyle style) {
    CheckRange(characterIndex, characterCount);
    lines.clear();
    canvasLayout.SetFontStyle(characterIndex, characterCount, style);
}

void TextLayout::SetFontWeight(int characterIndex, int characterCount, platform::FontWeight weight) {
    CheckRange(characterIndex, characterCount);
    lines.clear();
    canvasLayout.SetFontWeight(characterIndex, characterCount, weight);
}

void TextLayout::SetTextWrapping(TextLayoutWrapping value) {
    if (value == textWrapping) return;
    textWrapping = value;
    lines.clear();
    canvasLayout.SetWordWrapping(value == TextLayoutWrapping::Wrap ? platform::CanvasWordWrapping::Wrap
                                                                   : platform::CanvasWordWrapping::NoWrap);
}

void TextLayout::SetTabSize(int value) {
    // Clamped before the comparison: 20 becomes 16, and does nothing if the size is 16 already.
    value = std::clamp(value, 1, 16);
    if (value == tabSize) return;
    tabSize = value;
    lines.clear();
    canvasLayout.SetIncrementalTabStop(tabSize * spaceWidth);
}

const std::vector<TextLayoutLine>& TextLayout::Lines() const {
    // An empty list means that it has not been built since the last change.
    if (lines.empty()) {
        const auto& metrics = canvasLayout.LineMetrics();
        // An empty last line after a hard line break is left out. The check of the size guards the
        // index and keeps the single line of an empty text.
        bool endsInLineBreak =
            metrics.size() > 1 && metrics[metrics.size() - 2].hasHardLineBreak && metrics.back().characterCount == 0;
        int count = static_cast<int>(metrics.size()) - (endsInLineBreak ? 1 : 0);
        lines.reserve(static_cast<size_t>(count));
        // Each line refers back to this layout, which must therefore outlive it.
        for (int i = 0; i < count; ++i) lines.emplace_back(*this, i);
    }
    return lines;
}

}  // namespace veltramond::ui
