#include "veltramond/editor/marks/indicator_tags.h"

#include "veltramond/base/rounding.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/view/text_view_draw_context.h"
#include "veltramond/platform/drawing/canvas_geometry.h"
#include "veltramond/ui/drawing/canvas_control.h"

#include <algorithm>
#include <initializer_list>

namespace veltramond::editor {

using platform::CanvasGeometry;

static CanvasGeometry Polygon(std::initializer_list<Point> points) {
    platform::CanvasPathBuilder path;
    path.BeginFigure(*points.begin());
    for (const Point* point = points.begin() + 1; point != points.end(); ++point) path.AddLine(*point);
    path.EndFigure(true);
    return path.Build();
}

Rect IndicatorTagBase::GetGlyphBounds(const Rect& bounds) const {
    Size size = GlyphSize();
    return {bounds.x + base::RoundHalfAwayFromZero((bounds.width - size.width) / 2),
            bounds.y + base::RoundHalfAwayFromZero((bounds.height - size.height) / 2), size.width, size.height};
}

/// A ribbon with a notch; hollow while it is switched off.
void BookmarkIndicatorTag::DrawGlyph(TextViewDrawContext& context, const ITextViewLine&,
                                     const text::TagSnapshotRange<IIndicatorTag>&, const Rect& bounds) {
    constexpr Color Fill = Color::FromArgb(0xFF424242);
    constexpr Color Outline = Color::FromArgb(0xFFF6F6F6);
    constexpr Color Hollow = Color::FromArgb(0xFFC0C0C0);
    static const CanvasGeometry enabled = Polygon({{0.5, 0.5}, {10.5, 0.5}, {10.5, 14.5}, {5.5, 11.5}, {0.5, 14.5}});
    static const CanvasGeometry disabled = Polygon({{0.5, 0.5}, {6.5, 0.5}, {6.5, 12.5}, {3.5, 10.5}, {0.5, 12.5}});
    static const CanvasGeometry inside = Polygon({{0, 0}, {3, 0}, {3, 8}, {1.4, 6.5}, {0, 8}});

    Point glyph = GetGlyphBounds(bounds).Position();
    Point place = glyph + (isEnabled ? Point(3, 1) : Point(5, 2));
    const CanvasGeometry& ribbon = isEnabled ? enabled : disabled;
    context.FillGeometry(place, ribbon, Fill);
    context.DrawGeometry(place, ribbon, Outline, ui::LineKind::Solid, 1);
    if (!isEnabled) context.FillGeometry(glyph + Point(7, 4), inside, Hollow);
}

const Ref<text::IClassificationType>& BreakpointIndicatorTag::ClassificationType() const {
    return isEnabled ? DisplayItemClassificationTypes::BreakpointEnabled()
                     : DisplayItemClassificationTypes::BreakpointDisabled();
}

/// A disc in a white ring, or a ring alone. Its size is odd, so that it has a middle.
void BreakpointIndicatorTag::DrawGlyph(TextViewDrawContext& context, const ITextViewLine&,
                                       const text::TagSnapshotRange<IIndicatorTag>&, const Rect& bounds) {
    constexpr Color Red = Color::FromArgb(0xFFE51500);
    int diameter = static_cast<int>(std::max(9.0, std::min(bounds.width, bounds.height) - 2)) | 1;
    Rect glyph = GetGlyphBounds(bounds);
    double inset = base::RoundHalfAwayFromZero((glyph.width - diameter) / 2);
    Rect disc(glyph.x + inset, glyph.y + inset, diameter, diameter);
    context.FillEllipse(disc, platform::Colors::White);
    if (isEnabled) {
        context.FillEllipse({disc.x + 1, disc.y + 1, disc.width - 2, disc.height - 2}, Red);
    } else {
        ui::Pen pen{.brush = context.Canvas().GetSolidColorBrush(Red), .thickness = 1};
        context.DrawEllipse({disc.x + 1.5, disc.y + 1.5, disc.width - 3, disc.height - 3}, pen);
    }
}

const Ref<text::IClassificationType>& CurrentStatementIndicatorTag::ClassificationType() const {
    return DisplayItemClassificationTypes::CurrentStatement();
}

/// An arrow to the right, with a halo.
void CurrentStatementIndicatorTag::DrawGlyph(TextViewDrawContext& context, const ITextViewLine&,
                                             const text::TagSnapshotRange<IIndicatorTag>&, const Rect& bounds) {
    static const CanvasGeometry halo = Polygon(
        {{0.5, 2.5}, {4.5, 2.5}, {4.5, 0.5}, {6.75, 0.5}, {12, 5.5}, {6.75, 10.5}, {4.5, 10.5}, {4.5, 8.5}, {0.5, 8.5}});
    static const CanvasGeometry arrow = Polygon(
        {{0.5, 2.5}, {4.5, 2.5}, {4.5, 0.5}, {5.5, 0.5}, {9.5, 4.5}, {5.5, 8.5}, {4.5, 8.5}, {4.5, 6.5}, {0.5, 6.5}});
    Point glyph = GetGlyphBounds(bounds).Position();
    context.DrawGeometry(glyph + Point(3, 3), halo, Color::FromArgb(0x60FFFFFF), ui::LineKind::Solid, 1);
    context.FillGeometry(glyph + Point(4, 4), arrow, Color::FromArgb(0xFFFFD838));
    context.DrawGeometry(glyph + Point(4, 4), arrow, Color::FromArgb(0xFF524E41), ui::LineKind::Solid, 1);
}

}  // namespace veltramond::editor
