#pragma once

#include "veltramond/platform/drawing/text_lines.h"

#include <memory>
#include <string>

namespace veltramond::platform {

struct TextDecoration {
    bool hasUnderline = false;
    bool hasStrikethrough = false;
};

/// What stands behind a CanvasTextLayout: the text, its looks, and the lines once they are made.
struct TextContent {
    TextContent(std::u16string text, const CanvasTextFormat& format, double requestedWidth);

    const TextLines& Lines() const;
    void CheckRange(int characterIndex, int characterCount) const;
    template <class Change>
    void ChangeFonts(int characterIndex, int characterCount, const Change& change);

    std::u16string text;
    CanvasTextFormat format;
    double requestedWidth;
    TextShape shape;
    RangeMap<Ref<Brush>> brushes{nullptr};
    RangeMap<TextDecoration> decorations{{}};
    mutable std::unique_ptr<const TextLines> lines;
};

}  // namespace veltramond::platform
