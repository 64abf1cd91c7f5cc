/*
 * Draws what the text area shows on its canvas: backgrounds and borders of styled text, the
 * selection, and the text with its visible blanks. Each Draw walks the visible lines or the
 * selected ranges, asks them for boxes in line coordinates, and moves these by the text origin.
 * The selection also looks at the background runs of the lines, because a selected match is drawn
 * differently from other selected text.
 */
#include "veltramond/editor/view/adornments/text_area_layer.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/highlighting/highlighting_style.h"
#include "veltramond/editor/view/adornments/span_geometry.h"
#include "veltramond/editor/view/adornments/text_composition_adornment.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

#include <algorithm>
#include <utility>

namespace veltramond::editor {

/// Where the lines' coordinates start on the canvas.
static Point GetTextOrigin(const TextViewDrawContext& context) {
    // Only the horizontal scroll amount is taken off here: with the area at 40 and 15 scrolled,
    // lines start at 25. Their vertical coordinates count from the top of the area as they are.
    return {context.TextAreaBounds().x - context.View().ScrollState().horizontalAmount, context.TextAreaBounds().y};
}

// Backgrounds

void TextAreaBackgroundLayer::Draw(TextViewDrawContext& context) {
    Point origin = GetTextOrigin(context);
    for (const auto& line : context.ViewLines()) {
        for (const auto& run : line->GetBackgroundBorderRuns()) {
            Rect pending = Rect::Empty;
            for (const TextBounds& bounds : line->GetTextBounds(run.textRange)) {
                if (bounds.rect.width <= 0) continue;
                // Rounding comes before the comparison below, which needs exact equality. Boxes
                // from 10 to 30 and from 30 to 50 then become one from 10 to 50, with no border
                // between them.
                Rect rect = ui::RectExtensions::RoundToPixels(bounds.rect.Offset(origin));
                if (!rect.IntersectsWith(context.ClipBounds())) continue;
                bool continuesPending = !pending.IsEmpty() && pending.Right() == rect.x && pending.y == rect.y;
                if (continuesPending) {
                    pending.width += rect.width;
                } else {
                    // Draws the finished box and keeps the new one. The first time the finished
                    // box is empty, which DrawBackground ignores; the last one is drawn after the
                    // loop.
                    DrawBackground(context, std::exchange(pending, rect), *run.style);
                }
            }
            DrawBackground(context, pending, *run.style);
        }
    }
}

void TextAreaBackgroundLayer::DrawBackground(TextViewDrawContext& context, Rect rect, const HighlightingStyle& style) const {
    if (rect.IsEmpty()) return;
    constexpr double CornerRadius = 1.75;
    constexpr double Overhang = 2;
    bool isRounded = style.BorderCornerKind() == HighlightingStyle::CornerKind::Rounded;
    if (style.BackgroundSpansVirtualSpace()) {
        // The right edge goes two units past the bounds, so that a border's right side stays out
        // of sight. A box at 100 with the bounds ending at 800 becomes at least 702 wide.
        rect.width = std::max(rect.width, context.Bounds().Right() + Overhang - rect.x);
    }
    if (auto background = style.Background()) {
        if (isRounded) {
            context.PlatformRenderer().FillRoundedRectangle(rect, CornerRadius, CornerRadius, *background);
        } else {
            context.FillRectangle(rect, *background);
        }
    }
    if (!style.HasBorder()) return;
    // Without a border colour of its own the style's foreground is used, so one of the two must be
    // set here.
    Color border = style.BorderColor() ? *style.BorderColor() : *style.Foreground();
    if (isRounded) {
        context.DrawRoundedRectangle(rect, CornerRadius, border, style.BorderKind(), 1);
    } else {
        context.DrawRectangle(rect, border, style.BorderKind(), 1);
    }
}

// Selection

/// Whether it is one of the matches that are marked.
static bool IsMatch(EditorView& view, const text::TextPositionRange& range) {
    if (!view.HighlightedResultSearchOptions() || range.IsZeroLength()) return false;
    auto selected = view.CurrentSnapshot()->PositionRangeToTextRange(range).NormalizedTextRange();
    // One row must hold the whole selection, so a match that wraps does not count. Any background
    // run around the selection will do, whichever style gave it.
    return std::ranges::any_of(view.VisibleViewLines(), [&](const auto& line) {
        return line->TextRange().Contains(selected) &&
               std::ranges::any_of(line->GetBackgroundBorderRuns(),
                                   [&](const auto& run) { return run.textRange.Contains(selected); });
    });
}

void TextAreaSelectionLayer::Draw(TextViewDrawContext& context) {
    auto* view = base::As<EditorView>(&context.View());
    if (!view || view->VisibleViewLines().IsEmpty()) return;
    bool isActive = view->ContainsFocus();
    // Without focus, a selection is shown only in a multi-line editor.
    if (!isActive && !view->Corvanta().IsMultiLine()) return;

    auto& brush =
        context.GetBrush(isActive ? DisplayBrush::SelectedTextBackground : DisplayBrush::InactiveSelectedTextBackground);
    const auto& ranges = view->Selection().Ranges();
    // A single range needs no divider; several could touch and would look like one.
    bool areSeveral = ranges.Count() > 1;
    text::TextPosition top = view->VisibleViewLines()[0]->StartPosition();
    text::TextPosition bottom = view->VisibleViewLines()[view->VisibleViewLines().Count() - 1]->MaxPosition();
    for (const auto& range : ranges) {
        if (range.LastPosition() < top) continue;
        // Stopping here relies on the ranges being sorted from top to bottom.
        if (range.FirstPosition() > bottom) break;
        if (view->CompositionTagger().Replaces(range)) continue;
        auto shape = SpanGeometry::GetGeometry(*view, range, ranges.IsBlock(), areSeveral);
        if (!shape) continue;
        Point origin = GetTextOrigin(context);
        if (!IsMatch(*view, range)) {
            shape->Draw(context, origin, brush);
            continue;
        }
        // Both colours together would make the match that people look for the palest of all.
        if (isActive) {
            shape->Draw(context, origin, context.GetBrush(DisplayBrush::PlainTextBackground));
            shape->Draw(context, origin, brush);
        }
        // Without focus this outline is all that is drawn for a match, with no fill.
        for (const Rect& rect : shape->Rectangles()) {
            context.DrawRectangle(rect.Offset(origin), {.brush = view->Corvanta().Foreground(), .thickness = 1});
        }
    }
}

// Text

void TextAreaForegroundLayer::Draw(TextViewDrawContext& context) {
    if (context.View().IsWhitespaceVisible()) DrawVisibleWhitespace(context);
    Point origin = GetTextOrigin(context);
    const Rect clip = context.ClipBounds();
    for (const auto& line : context.ViewLines()) {
        // Marks can be stacked higher than any row. None may reach into another one, which is not drawn anew with this one.
        Rect bounds = line->Bounds().Offset(origin);
        // Rows partly in view keep only that part: with a clip from 0 to 100, a row at 90 that is
        // 20 high is drawn down to 100. Rows outside are skipped.
        Rect row = clip.Intersect({clip.x, bounds.y, clip.width, bounds.height});
        if (row.IsEmpty()) continue;
        auto rowClip = context.PushClip(row);
        line->DrawText(context, line->TextBounds().Position() + origin);
    }
}

/// A dot in the middle.
static void DrawSpace(TextViewDrawContext& context, const Rect& cell) {
    constexpr double DotSize = 2;
    constexpr double RoundDotScale = 1.25;
    using base::RoundHalfAwayFromZero;
    // Whole coordinates keep the dot sharp. In a cell at 10 that is 9 wide, the left edge would be
    // 13.5 and becomes 14.
    Rect dot(RoundHalfAwayFromZero(cell.x + (cell.width - DotSize) / 2),
             RoundHalfAwayFromZero(cell.y + (cell.height - DotSize) / 2), DotSize, DotSize);
    const auto& brush = context.GetBrush(DisplayBrush::VisibleWhitespaceForeground);
    // At lower scales a circle of two units has too few pixels to look round, so a square stands
    // in.
    context.Scale() >= RoundDotScale ? context.FillEllipse(dot, brush) : context.FillRectangle(dot, brush);
}

/// A small arrow at the start.
static void DrawTab(TextViewDrawContext& context, const Rect& cell) {
    constexpr double ShaftThickness = 1;
    constexpr double HeadThickness = 0.65;
    constexpr double HeadShift = (ShaftThickness - HeadThickness) / 2;
    constexpr double HeadSize = 3;
    ui::Pen shaft = context.GetPen(DisplayBrush::VisibleWhitespaceForeground, ShaftThickness);
    ui::Pen head = context.GetPen(DisplayBrush::VisibleWhitespaceForeground, HeadThickness);
    shaft.strokeStyle.lineCap = head.strokeStyle.lineCap = platform::PenLineCap::Square;

    double middle = base::RoundHalfAwayFromZero(cell.y + cell.height / 2);
    context.DrawLine({cell.x + 1, middle}, {cell.x + 5, middle}, shaft);
    // The shift is (1 - 0.65) / 2 = 0.175, which makes up for the thinner pen of the head. The tip
    // lies at 6.175 from the cell's left, and both strokes run back 3 units. The arrow keeps this
    // size however wide the tab is.
    Point tip(cell.x + 6 + HeadShift, middle + HeadShift);
    context.DrawLine(tip, tip + Point{-HeadSize, -HeadSize}, head);
    context.DrawLine(tip, tip + Point{-HeadSize, HeadSize}, head);
}

void TextAreaForegroundLayer::DrawVisibleWhitespace(TextViewDrawContext& context) const {
    if (context.Bounds().width == 0) return;
    Point origin = GetTextOrigin(context);
    double left = context.View().ScrollState().horizontalAmount;
    for (const auto& line : context.ViewLines()) {
        const text::TextSnapshot& snapshot = *line->Snapshot();
        int first = line->LocationToCharacterIndex(left, LocationToPositionAlgorithm::Block);
        int last = line->LocationToCharacterIndex(left + context.Bounds().width, LocationToPositionAlgorithm::Block);
        // Only characters between the two edges of the view are visited, the one at the right edge
        // included. The count ends the loop on rows that are shorter than the view.
        for (int index = first; index <= last && index < line->CharacterCount(); ++index) {
            int32_t offset = line->CharacterIndexToOffset(index);
            char16_t character = snapshot[offset];
            if (character != u' ' && character != u'\t') continue;
            Rect cell = line->GetCharacterBounds(offset).rect.Offset(origin);
            character == u' ' ? DrawSpace(context, cell) : DrawTab(context, cell);
        }
    }
}

}  // namespace veltramond::editor
