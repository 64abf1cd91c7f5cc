#pragma once

#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/ui/names.h"

#include <optional>
#include <vector>

namespace veltramond::ui {

class CanvasDrawContext;
class TextLayout;

/// The box of one character, or of some that stand side by side. Relative to the line's top left corner.
struct TextBounds {
    Rect rect;
    bool isRightToLeft = false;

    bool operator==(const TextBounds&) const = default;
};

/// One line of a text layout. Belongs to it, and ends when the layout breaks its text into lines anew.
///
/// Behind the end of the line there are no characters, but there may be virtual space: positions that are each as wide as a
/// blank.
class TextLayoutLine {
public:
    TextLayoutLine(const TextLayout& layout, int lineIndex);

    int StartCharacterIndex() const { return metrics->characterIndex; }
    /// With the blanks and the line break at its end.
    int CharacterCount() const { return metrics->characterCount; }
    bool HasHardLineBreak() const { return metrics->hasHardLineBreak; }
    /// Behind the last character that is no line break.
    int EndCharacterIndex() const;

    double Baseline() const;
    /// A whole number.
    double Height() const;
    /// With the blanks at its end.
    double Width() const { return metrics->widthIncludingTrailingWhitespace; }

    /// The character at a place relative to the line's top left corner. Up to a blank's width behind the text, that is the
    /// end of the line.
    std::optional<int> HitTest(Point point) const;
    /// Behind the end of the line, the box is as wide as a blank.
    TextBounds GetCharacterBounds(int characterIndex, bool allowVirtualSpace) const;
    /// What to paint for a selected range, from left to right as it reads. A selected line break shows as one blank.
    std::vector<TextBounds> GetTextBounds(int characterIndex, int characterCount, bool allowVirtualSpace) const;

private:
    friend class CanvasDrawContext;

    const TextLayout* layout;
    const platform::CanvasLineMetrics* metrics;
    int lineIndex;
};

}  // namespace veltramond::ui
