#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/platform/elements/shapes.h"

#include <utility>
#include <vector>

namespace veltramond::microcharts {

/// An outline in the coordinates of its plot, cut to the part of it that may show it.
class PlotPath : public platform::Path {
    CLASS(PlotPath, platform::Path)
public:
    /// Null for none.
    void Show(Ref<platform::Geometry> newOutline, const Rect& newArea);

protected:
    Size MeasureOverride(Size) override { return {}; }
    platform::CanvasGeometry Outline(Size size) const override;
    void OnRender(platform::DrawingSession& session) override;
    bool HitsOwnContent(Point point) const override { return area.Contains(point) && Path::HitsOwnContent(point); }
    Rect RenderBounds() const override { return Path::RenderBounds().Intersect(area); }

private:
    Ref<platform::Geometry> outline;
    Rect area;
};

/// Any number of rectangles with one look, in the coordinates of their plot.
class PlotBars : public platform::Rectangle {
    CLASS(PlotBars, platform::Rectangle)
public:
    void Show(std::vector<Rect> newBars);
    const std::vector<Rect>& Bars() const { return bars; }

protected:
    Size MeasureOverride(Size) override { return {}; }
    platform::CanvasGeometry Outline(Size size) const override;
    void OnRender(platform::DrawingSession& session) override;
    Rect RenderBounds() const override;

private:
    std::vector<Rect> bars;
};

/// As a style sets it, for those who need it before there is a shape.
double StrokeThicknessOf(const Ref<const platform::Style>& style);

/// Straight lines that are not connected, each from its start to its end.
using Lines = std::vector<std::pair<Point, Point>>;
Ref<platform::Geometry> MakeOutline(const Lines& lines);

}  // namespace veltramond::microcharts
