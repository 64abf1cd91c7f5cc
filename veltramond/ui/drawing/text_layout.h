#pragma once

#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/ui/drawing/canvas_draw_cache.h"
#include "veltramond/ui/drawing/text_layout_line.h"
#include "veltramond/ui/drawing/text_provider.h"

#include <cmath>
#include <vector>

namespace veltramond::ui {

enum class TextLayoutWrapping { NoWrap = 0, Wrap = 1 };

/// Text in its fonts and colours, broken into lines that can be measured, hit and drawn. Made by a canvas. The lines stand
/// further apart than the font asks, so that a page of code reads well.
///
/// It breaks its lines when they are first asked for, and again after whatever may change them; colours, underlines and
/// strikethroughs do not. That takes time for all of the text: of a line without end, lay out pieces, each with a provider
/// that shows a part of it.
class TextLayout {
public:
    TextLayout(Ref<CanvasDrawCache> cache, Ref<const ITextProvider> textProvider, double maxWidth,
               const platform::Font& font, Color foreground, std::vector<TextSpacer> spacers);
    TextLayout(const TextLayout&) = delete;
    ~TextLayout();

    /// The text as it is laid out, with the characters of spacers. All positions here are positions in it.
    const SpacerTextProvider& TextProvider() const { return textProvider; }
    const std::vector<TextSpacer>& Spacers() const { return textProvider.Spacers(); }

    // Looks of a range; what is set later wins. An empty range, and one that leaves the text, is an
    // ArgumentOutOfRangeException.
    void SetForeground(int characterIndex, int characterCount, Color color);
    void SetForeground(int characterIndex, int characterCount, Ref<platform::Brush> brush);
    void SetFontFamily(int characterIndex, int characterCount, const platform::FontFamily& family);
    void SetFontSize(int characterIndex, int characterCount, double size);
    void SetFontStyle(int characterIndex, int characterCount, platform::FontStyle style);
    void SetFontWeight(int characterIndex, int characterCount, platform::FontWeight weight);
    void SetStrikethrough(int characterIndex, int characterCount, bool hasStrikethrough);
    void SetUnderline(int characterIndex, int characterCount, bool hasUnderline);

    // Looks of the whole
    TextLayoutWrapping TextWrapping() const { return textWrapping; }
    void SetTextWrapping(TextLayoutWrapping value);
    /// In blanks, from 1 to 16.
    int TabSize() const { return tabSize; }
    void SetTabSize(int value);
    /// The width of a blank in the font of the whole.
    double SpaceWidth() const { return spaceWidth; }

    /// A text that ends in a line break has no empty line behind it.
    const std::vector<TextLayoutLine>& Lines() const;

private:
    friend class CanvasDrawContext;
    friend class TextLayoutLine;

    void CheckRange(int characterIndex, int characterCount) const;
    /// What lines get above and below their text, in whole pixels.
    double SpaceAbove() const { return std::ceil(lineSpacing / 2); }
    double SpaceBelow() const { return std::floor(lineSpacing / 2); }

    Ref<CanvasDrawCache> cache;
    SpacerTextProvider textProvider;
    Color foreground;
    double spaceWidth;
    double lineSpacing;
    int tabSize = 4;
    TextLayoutWrapping textWrapping = TextLayoutWrapping::NoWrap;
    platform::CanvasTextLayout canvasLayout;
    mutable std::vector<TextLayoutLine> lines;  // empty until they are asked for
};

}  // namespace veltramond::ui
