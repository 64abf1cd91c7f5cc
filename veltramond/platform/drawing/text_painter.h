#pragma once

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/matrix.h"
#include "veltramond/platform/drawing/pixel_surface.h"
#include "veltramond/platform/drawing/text_content.h"

#include <optional>

class QGlyphRun;
class QPainter;

namespace veltramond::platform {

/// Puts lines of text on a painter. Letters stand on whole device pixels wherever the transform only moves and scales.
class TextPainter {
public:
    /// The painter's own coordinates are device pixels; toDevice leads there, and nothing outside `visible` needs painting.
    /// The surface, if there is one, holds the very pixels that the painter paints.
    TextPainter(QPainter& painter, std::optional<PixelSurface> surface, const Matrix3x2& toDevice, const Rect& visible,
                const Paint& defaultPaint)
        : painter(painter), surface(std::move(surface)), toDevice(toDevice), visible(visible), defaultPaint(defaultPaint) {}

    /// The position is that of the line's top left corner. A gradient runs over the whole line.
    void DrawLine(const TextContent& content, int line, Point position);

private:
    /// Characters of one fragment that share their looks.
    struct Part {
        const TextFragment& fragment;
        int start;
        int end;
        Paint paint;
        TextDecoration decoration;
    };

    void DrawFragment(const TextContent& content, const TextFragment& fragment);
    void DrawPart(const TextContent& content, const Part& part);
    void DrawGridGlyphs(std::u16string_view text, const Part& part);
    void DrawShapedGlyphs(const Part& part);
    void DrawGlyphs(const QGlyphRun& run, const Paint& paint);
    void DrawDecoration(const Part& part, double offset);

    QPainter& painter;
    std::optional<PixelSurface> surface;
    Matrix3x2 toDevice;
    Rect visible;
    Paint defaultPaint;

    // Of the line that is being drawn: where its baseline starts, and how many painter units one text unit takes.
    Point origin;
    double scale = 1;
    double visibleLeft = 0;
    double visibleRight = 0;
    Rect lineBounds;
    std::vector<uint32_t> glyphs;
};

}  // namespace veltramond::platform
