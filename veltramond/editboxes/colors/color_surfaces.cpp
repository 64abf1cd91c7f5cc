/*
 * Draws the surfaces behind the colour pickers from their size and a few properties. Their
 * properties are registered with Affects::Render, so a change draws them again. MakeGradient
 * supplies the evenly spaced brushes, here for the square and elsewhere for swatches.
 */
#include "veltramond/editboxes/colors/color_surfaces.h"

#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/ui/drawing/geometry_extensions.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>

namespace veltramond::editboxes {

using platform::Affects;
using ui::UIColor;

DEFINE_PROPERTY(HueRing, Length, 40.0, Affects::Render)
DEFINE_PROPERTY(SaturationBrightnessSquare, Hue, 0.0, Affects::Render)
DEFINE_PROPERTY(Checkerboard, Fill, nullptr, Affects::Render)
DEFINE_PROPERTY(Checkerboard, CellSize, 10.0, Affects::Render)

Ref<platform::LinearGradientBrush> MakeGradient(std::initializer_list<Color> colors, bool isVertical) {
    auto brush = Make<platform::LinearGradientBrush>();
    brush->SetEndPoint(isVertical ? Point{0, 1} : Point{1, 0});
    double offset = 0;
    for (Color color : colors) {
        brush->GradientStops().Add(Make<platform::GradientStop>(color, offset));
        // Three colours stand at 0, 0.5 and 1.
        offset += 1.0 / static_cast<double>(colors.size() - 1);
    }
    return brush;
}

void HueRing::OnRender(platform::DrawingSession& session) {
    double radius = std::min(RenderSize().width, RenderSize().height) / 2;
    // At least 2 wide, but never wider than the radius. The stroke runs along its middle line:
    // with a radius of 100 and a length of 40 that is at 80, and the ring covers 60 to 100.
    double length = std::min(std::max(2.0, Length()), radius);
    if (radius <= 0) return;
    constexpr int Step = 2;
    for (int angle = 0; angle < 360; angle += Step) {
        auto pointAt = [&](double degrees) {
            return ui::PointExtensions::GetRadiusPointAtRotation({radius, radius}, degrees, radius - length / 2);
        };
        platform::CanvasPathBuilder arc;
        arc.BeginFigure(pointAt(angle));
        // Under the next one, so that no gap shines through
        arc.AddArc(pointAt(angle + Step + 1), radius - length / 2, radius - length / 2, 0,
                   platform::SweepDirection::Clockwise);
        arc.EndFigure(false);
        session.DrawGeometry(arc.Build(), {}, UIColor::FromHsb(angle, 1, 1).ToColor(), length);
    }
}

void SaturationBrightnessSquare::OnRender(platform::DrawingSession& session) {
    Rect area({}, RenderSize());
    session.FillRectangle(area, MakeGradient({platform::Colors::White, UIColor::FromHsb(Hue(), 1, 1).ToColor()}));
    // The order matters: black over the hue's gradient darkens it downwards. For red, the centre
    // is first 255, 128, 128 and then about 128, 64, 64, which is saturation 0.5 at brightness
    // 0.5.
    session.FillRectangle(area, MakeGradient({platform::Colors::Black.WithAlpha(0), platform::Colors::Black}, true));
}

void Checkerboard::OnRender(platform::DrawingSession& session) {
    Rect area({}, RenderSize());
    // A cell size of 0 would keep the loops from ending.
    double size = std::max(1.0, CellSize());
    for (int row = 0; row * size < area.height; row++) {
        // Odd rows start one cell further right. Only every second cell is filled; the others stay
        // clear. Cells at the edge are cut to the area.
        for (int column = row % 2; column * size < area.width; column += 2) {
            session.FillRectangle(Rect(column * size, row * size, size, size).Intersect(area), Fill());
        }
    }
}

}  // namespace veltramond::editboxes
