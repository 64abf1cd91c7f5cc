/*
 * Turns a range of text into the rectangles that cover it on the visible rows. GetGeometry turns
 * away ranges out of view and cuts the rest into one piece per row, by text position or, for a
 * block, by horizontal pixels. AddLine then takes the rows from top to bottom and builds the final
 * list, as it compares each row with the one before. Draw adds the offset, so the stored
 * rectangles stay in the lines' coordinates.
 */
#include "veltramond/editor/view/adornments/span_geometry.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/view/text_view.h"
#include "veltramond/ui/drawing/canvas_draw_context.h"

#include <algorithm>

namespace veltramond::editor {

/// The part of a range that a row shows. Where the range goes on behind a line break, that counts as one more character.
static text::TextPositionRange GetRowRange(const ITextViewLine& line, const text::TextPositionRange& range) {
    text::TextPosition rowEnd = line.EndPositionIncludingLineTerminator();
    bool isLastRowOfLine = line.HasHardLineBreak() || line.IsLastLine();
    // Only there the range may end in virtual space.
    bool endsHere = isLastRowOfLine && range.endPosition.line == rowEnd.line;
    // On a wrapped row the end is cut to the row's end. The inner maximum keeps a range that
    // starts behind this row from ending before it starts.
    return {std::max(line.StartPosition(), range.startPosition),
            endsHere ? range.endPosition : std::min(range.endPosition, std::max(range.startPosition, rowEnd))};
}

static text::TextPositionRange GetRowRange(const ITextViewLine& line, const text::Range& columns) {
    return {line.LocationToPosition(columns.min, LocationToPositionAlgorithm::BestFit, true),
            line.LocationToPosition(columns.max, LocationToPositionAlgorithm::BestFit, true)};
}

std::optional<SpanGeometry> SpanGeometry::GetGeometry(TextView& view, const text::TextPositionRange& positionRange,
                                                      bool isBlock, bool usesDivider) {
    const auto& lines = view.VisibleViewLines();
    text::TextPositionRange range = positionRange.NormalizedTextPositionRange();
    if (range.IsZeroLength() || lines.IsEmpty()) return std::nullopt;
    if (range.endPosition < lines[0]->StartPosition()) return std::nullopt;
    if (range.startPosition > lines[lines.Count() - 1]->MaxPosition()) return std::nullopt;

    text::Range columns = isBlock ? GetXCoordinateRange(view, positionRange) : text::Range();
    SpanGeometry geometry(usesDivider);
    for (const auto& line : lines) {
        if (range.endPosition < line->StartPosition()) break;
        // A row that ends exactly where the range starts shows nothing of it.
        if (range.startPosition >= line->MaxPosition()) continue;
        std::vector<Rect> row;
        for (const TextBounds& bounds :
             line->GetTextBounds(isBlock ? GetRowRange(*line, columns) : GetRowRange(*line, range))) {
            row.push_back(bounds.rect);
            // A box without width would vanish when filled, so it gets at least one unit.
            row.back().width = std::max(1.0, row.back().width);
        }
        geometry.AddLine(row);
    }
    return geometry;
}

void SpanGeometry::AddLine(const std::vector<Rect>& lineRectangles) {
    constexpr double DividerHeight = 1;
    for (const Rect& rect : lineRectangles) {
        if (!usesDivider) {
            rectangles.push_back(rect);
            continue;
        }
        // Every row gives up its top. Below a row of the same range, that is filled again.
        for (const Rect& above : lastLine) {
            // For example, a row from 0 to 100 above one from 50 to 150 at y 20 gives a filler
            // from 50 to 100, one unit high, and the lower row itself starts at 21. From 100 to
            // 150 the divider stays open. Rows that do not touch get no filler.
            double left = std::max(above.x, rect.x);
            double right = std::min(above.Right(), rect.Right());
            if (above.Bottom() == rect.y && left < right) rectangles.emplace_back(left, rect.y, right - left, DividerHeight);
        }
        rectangles.emplace_back(rect.x, rect.y + DividerHeight, rect.width, std::max(0.0, rect.height - DividerHeight));
    }
    lastLine = lineRectangles;
}

text::Range SpanGeometry::GetXCoordinateRange(TextView& view, const text::TextPositionRange& positionRange) {
    auto columnOf = [&](const text::TextPosition& position) {
        double x = view.GetViewLine(position)->GetCharacterBounds(position).LeadingEdge();
        return static_cast<int32_t>(base::RoundHalfAwayFromZero(x));
    };
    // With braces, std::minmax returns copies. Given two plain arguments, it would return
    // references to temporaries that are gone by the next line.
    auto [left, right] = std::minmax({columnOf(positionRange.startPosition), columnOf(positionRange.endPosition)});
    return {left, right};
}

std::optional<Rect> SpanGeometry::GetIntersectingLineBounds(TextView& view, const text::TextRange& textRange) {
    constexpr double AnyWidth = 1'000'000;
    if (textRange.IsZeroLength()) return std::nullopt;
    Rect band = Rect::Empty;
    for (const auto& line : view.VisibleViewLines()) {
        if (!line->TextRange().IntersectsWith(textRange)) continue;
        Rect text = line->TextBounds();
        // The union also takes in any gap between the touched rows, so the result is one piece.
        band = band.Union(Rect(0, text.y, AnyWidth, text.height));
    }
    return band.IsEmpty() || band.height == 0 ? std::nullopt : std::optional(band);
}

void SpanGeometry::Draw(ui::CanvasDrawContext& context, Point offset, const Ref<const platform::Brush>& brush) const {
    for (const Rect& rect : rectangles) context.FillRectangle(rect.Offset(offset), brush);
}

}  // namespace veltramond::editor
