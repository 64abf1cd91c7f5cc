#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/range.h"
#include "veltramond/text/model/text_position.h"
#include "veltramond/text/model/text_range.h"

#include <optional>
#include <vector>

namespace veltramond::ui {
class CanvasDrawContext;
}
namespace veltramond::platform {
class Brush;
}

namespace veltramond::editor {

class TextView;

/// The shape of a range of text on the screen, as far as it is in view.
class SpanGeometry {
public:
    /// With the divider, rows of different ranges stay a pixel apart. None for a range out of view.
    static std::optional<SpanGeometry> GetGeometry(TextView& view, const text::TextPositionRange& positionRange,
                                                   bool isBlock, bool usesDivider);
    /// The columns of a block, from the left, in whole pixels.
    static text::Range GetXCoordinateRange(TextView& view, const text::TextPositionRange& positionRange);
    /// The rows that a range touches, as one band of any width.
    static std::optional<Rect> GetIntersectingLineBounds(TextView& view, const text::TextRange& textRange);

    const std::vector<Rect>& Rectangles() const { return rectangles; }
    void Draw(ui::CanvasDrawContext& context, Point offset, const Ref<const platform::Brush>& brush) const;

private:
    explicit SpanGeometry(bool usesDivider) : usesDivider(usesDivider) {}
    void AddLine(const std::vector<Rect>& lineRectangles);

    bool usesDivider;
    std::vector<Rect> rectangles;
    std::vector<Rect> lastLine;
};

}  // namespace veltramond::editor
