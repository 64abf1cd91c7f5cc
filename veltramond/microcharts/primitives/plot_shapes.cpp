/*
 * Draws the outlines and bars of a plot from geometry in the plot's own coordinates. Show stores
 * what to draw and asks for a new rendering; the shapes measure as empty, so layout takes no size
 * from them.
 */
#include "veltramond/microcharts/primitives/plot_shapes.h"

#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/fixed_geometry.h"

namespace veltramond::microcharts {

void PlotPath::Show(Ref<platform::Geometry> newOutline, const Rect& newArea) {
    outline = std::move(newOutline);
    area = newArea;
    InvalidateRender();
}

platform::CanvasGeometry PlotPath::Outline(Size) const {
    return outline ? outline->Outline() : platform::CanvasGeometry();
}

void PlotPath::OnRender(platform::DrawingSession& session) {
    if (!outline || area.IsEmpty()) return;
    // The layer cuts the drawing to the area, and has to live until the path is drawn.
    auto layer = session.CreateLayer(1, area);
    Path::OnRender(session);
}

void PlotBars::Show(std::vector<Rect> newBars) {
    bars = std::move(newBars);
    InvalidateRender();
}

platform::CanvasGeometry PlotBars::Outline(Size) const {
    platform::CanvasPathBuilder builder;
    for (const Rect& bar : bars) builder.AddGeometry(platform::CanvasGeometry::Rectangle(bar));
    return builder.Build();
}

void PlotBars::OnRender(platform::DrawingSession& session) {
    auto fill = Fill();
    auto stroke = Stroke();
    platform::Thickness frame(VisibleThickness());
    platform::CornerRadius corners(RadiusX());
    // Bars are drawn one by one, with RadiusX for all corners.
    for (const Rect& bar : bars) session.DrawBorder(bar, frame, corners, stroke, fill);
}

Rect PlotBars::RenderBounds() const {
    // Starts from Empty, so that without bars the bounds stay empty and the origin is not drawn
    // in.
    Rect bounds = Rect::Empty;
    for (const Rect& bar : bars) bounds = bounds.Union(bar);
    return bounds;
}

double StrokeThicknessOf(const Ref<const platform::Style>& style) {
    const Value* thickness = style ? style->Find(platform::Shape::StrokeThicknessProperty()) : nullptr;
    // 1 when there is no style, or when it sets no thickness.
    return thickness ? thickness->As<double>() : 1;
}

Ref<platform::Geometry> MakeOutline(const Lines& lines) {
    platform::CanvasPathBuilder builder;
    for (const auto& [start, end] : lines) {
        builder.BeginFigure(start);
        builder.AddLine(end);
        // Left open, so that no line leads back to the start.
        builder.EndFigure(false);
    }
    return Make<plotting::FixedGeometry>(builder.Build());
}

}  // namespace veltramond::microcharts
