#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/microcharts/primitives/plot_surface.h"
#include "veltramond/microcharts/xy/micro_xy_axis.h"
#include "veltramond/platform/drawing/thickness.h"
#include "veltramond/plotting/series_kinds.h"

#include <map>
#include <vector>

namespace veltramond::microcharts {

class MicroSeriesStyleSelector;
class MicroXYChart;

/// Draws a chart: finds out what its series and ranges have to show, gives the axes their places, and lets each of them add
/// its shapes. Between the plots it answers where things lie. Belongs to its chart.
class MicroXYChartPlotter {
public:
    enum Layer { RangeLayer = 0, AreaLayer = 1, AxisBaselineLayer = 2, LineLayer = 3, MarkerLayer = 4, HotTrackLayer = 100 };

    MicroXYChartPlotter(MicroXYChart& chart, PlotSurface& surface) : chart(chart), surface(surface) {}

    void Plot(Size newRoom);
    PlotSurface& Surface() { return surface; }
    /// All that may be drawn on.
    Size Room() const { return room; }
    /// What the data fill: what markers and strokes need is left free around it.
    Rect DataArea() const { return area; }
    /// Null for none.
    Ref<MicroSeriesStyleSelector> SeriesStyleSelector() const;
    /// Those that are visible and have data.
    const std::vector<Ref<MicroXYSeriesBase>>& Series() const { return plotted; }

    /// That of a series' values. Null when no axis shows them.
    const MicroXYAxis* GetXAxis(const Type* type) const { return Find(xAxes, type); }
    const MicroXYAxis* GetYAxis(const Type* type) const { return Find(yAxes, type); }
    /// Of a value on the first axis that can hold it; the edge for null, or when there is none.
    double GetXPosition(const Value& value, double edge) const { return FindPosition(xAxes, value, edge); }
    double GetYPosition(const Value& value, double edge) const { return FindPosition(yAxes, value, edge); }

    /// Cut to a part of the room. Nothing without an outline or a style.
    void AddPath(const Ref<platform::Geometry>& outline, const Ref<const platform::Style>& style, Layer layer,
                 const Rect& visible);
    /// Unless the limits of the axes leave it out.
    void AddMarker(Point place, const Ref<const platform::Style>& style);

private:
    using Axes = std::vector<MicroXYAxis>;  // in the order of the series that brought them

    void PrepareSeries(bool areStacksAggregated);
    /// Whether series of one stack have points for the same items and categories, or all that they have.
    bool DoStacksMeet() const;
    void AddToAxis(Axes& axes, const MicroXYSeriesBase& series, const Type* type, const plotting::XYStack* shares);
    platform::Thickness FindMargin() const;
    void PlaceAxes();
    void PlotBaseline();

    static const MicroXYAxis* Find(const Axes& axes, const Type* type);
    static double FindPosition(const Axes& axes, const Value& value, double edge);

    MicroXYChart& chart;
    PlotSurface& surface;
    Size room;
    Rect area;
    platform::Thickness margin;
    Axes xAxes;
    Axes yAxes;
    std::map<std::pair<plotting::XYSeriesStackKind, platform::Orientation>, plotting::XYStack> stacks;
    std::vector<Ref<MicroXYSeriesBase>> plotted;
};

}  // namespace veltramond::microcharts
