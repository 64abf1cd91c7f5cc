#pragma once

#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/drawing/font_face.h"
#include "veltramond/platform/drawing/range_map.h"
#include "veltramond/platform/drawing/shaped_text.h"

#include <map>
#include <memory>
#include <string_view>
#include <vector>

namespace veltramond::platform {

/// A part of a paragraph that is measured as one.
struct TextPiece {
    enum class Kind : uint8_t {
        /// Characters of a fixed-pitch font, each as wide as the next.
        Grid,
        Shaped,
        /// One tab, whose width depends on its place.
        Tab,
        Object,
    };

    Kind kind;
    /// Odd for text that runs to the left; a higher level is text within text of the other direction.
    uint8_t level;
    int start;
    int end;
    const FontFace* font;
    std::shared_ptr<const ShapedText> shaped;
    CanvasInlineObject object;

    bool IsRightToLeft() const { return level & 1; }
    /// From the leading edge of the piece to that of the character. Not for tabs.
    double Offset(int index) const;
    int GroupStart(int index) const;
    /// Behind the last character of the group.
    int GroupEnd(int index) const;
};

/// What a text looks like as far as that changes its size.
struct TextShape {
    RangeMap<const FontFace*> fonts;
    std::map<int, CanvasInlineObject> objects;
};

/// Divides a paragraph wherever font, direction or way of measuring change.
std::vector<TextPiece> DivideParagraph(std::u16string_view text, int start, int end, const TextShape& shape,
                                       bool isRightToLeft);

}  // namespace veltramond::platform
