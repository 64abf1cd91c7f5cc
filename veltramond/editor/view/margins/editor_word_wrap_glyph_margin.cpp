/*
 * Draws a small arrow beside each visible line that wraps into the next row. Draw picks the lines
 * and passes on the strip at the height of their text, and DrawGlyph centres the arrow in it. The
 * shapes are built once and only moved into place.
 */
#include "veltramond/editor/view/margins/editor_word_wrap_glyph_margin.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view_draw_context.h"

#include <cmath>

namespace veltramond::editor {

using platform::CanvasGeometry;
using platform::CanvasPathBuilder;

EditorWordWrapGlyphMargin::EditorWordWrapGlyphMargin(EditorView& view)
    : EditorViewMargin(view, EditorViewMarginKeys::WordWrapGlyph, EditorViewMarginPlacement::ScrollableRight) {}

void EditorWordWrapGlyphMargin::UpdateVisibility() {
    bool isVisible = View().Corvanta().IsWordWrapGlyphMarginVisible();
    SetVisibility(isVisible ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

void EditorWordWrapGlyphMargin::Draw(TextViewDrawContext& context) {
    const Rect& bounds = context.Bounds();
    context.FillRectangle(bounds, context.GetBrush(DisplayBrush::WordWrapGlyphMarginBackground));
    const auto& brush = context.GetBrush(DisplayBrush::WordWrapGlyphMarginForeground);
    for (const auto& line : context.ViewLines()) {
        // The last line has no hard break either, yet nothing follows it, so it is ruled out
        // separately.
        bool goesOn = !line->HasHardLineBreak() && !line->IsLastLine();
        Rect text = line->TextBounds();
        if (goesOn) DrawGlyph(context, {bounds.x, bounds.y + text.y, bounds.width, text.height}, brush);
    }
}

/// An arrow that comes from the right, turns down and points to the left.
void EditorWordWrapGlyphMargin::DrawGlyph(TextViewDrawContext& context, const Rect& bounds,
                                          const Ref<const platform::Brush>& brush) {
    constexpr Size GlyphSize{9, 7};
    // Built at the first call and shared by all later ones, so it must not depend on bounds or
    // brush. The half coordinates let a pen of thickness 1 cover whole pixels: at y 0.5 it fills
    // the row from 0 to 1.
    static const CanvasGeometry shaft = [] {
        CanvasPathBuilder path;
        path.BeginFigure({0, 0.5});
        path.AddLine({7.5, 0.5});
        path.AddArc({8.5, 1.5}, 1, 1, 90, platform::SweepDirection::Clockwise);
        path.AddLine({8.5, 3.5});
        path.AddArc({7.5, 4.5}, 1, 1, 90, platform::SweepDirection::Clockwise);
        // The shaft ends inside the head, which reaches from 2 to 4.5 at this height, so no gap
        // shows between them.
        path.AddLine({3, 4.5});
        path.EndFigure(false);
        return path.Build();
    }();
    static const CanvasGeometry head = [] {
        CanvasPathBuilder path;
        path.BeginFigure({4.5, 4.5});
        path.AddLine({4.5, 2});
        path.AddLine({2, 4.5});
        path.AddLine({4.5, 7});
        path.EndFigure(true);
        return path.Build();
    }();

    // In a strip of 16 by 16 the offsets are trunc(3.5) = 3 and trunc(4.5) + 1 = 5. Whole offsets
    // keep the glyph's pixel alignment.
    Point place(bounds.x + std::trunc((bounds.width - GlyphSize.width) / 2),
                bounds.y + std::trunc((bounds.height - GlyphSize.height) / 2) + 1);
    context.DrawGeometry(place, shaft, ui::Pen{.brush = brush, .thickness = 1});
    if (brush) context.FillGeometry(place, head, brush);
}

}  // namespace veltramond::editor
