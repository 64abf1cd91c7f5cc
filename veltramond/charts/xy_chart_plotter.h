#pragma once

#include "veltramond/charts/element_pool.h"
#include "veltramond/charts/series_plot.h"
#include "veltramond/platform/drawing/thickness.h"

#include <array>
#include <map>
#include <memory>
#include <vector>

namespace veltramond::platform {
class Border;
class Brush;
class FrameworkElement;
class UIElement;
}  // namespace veltramond::platform

namespace veltramond::charts {

class ChartCanvas;
class ChartMarker;
class DataPointLabeler;
struct PointLabel;
class XYChart;

/// What lies above what in a plot.
enum class PlotLayer { Ranges, Areas, Baseline, Lines, Markers };
using PlotLayers = std::array<Ref<ChartCanvas>, 5>;

/// Draws the series of a chart. Each layout of the chart prepares, finds a size, and plots.
class XYChartPlotter {
public:
    /// Belongs to the chart.
    explicit XYChartPlotter(XYChart& chart) : chart(chart) {}

    using AxisPlotters = std::vector<std::unique_ptr<XYAxisPlotterBase>>;
    // Those that the chart declares come first.
    const AxisPlotters& XAxes() const { return xAxes; }
    const AxisPlotters& YAxes() const { return yAxes; }

    /// Reads the items of all visible series, and learns from them what each axis has to show.
    void Prepare(Size roomForPlot);
    /// Lays out the axes. Labels may need more room at the edges than the chart leaves free.
    void SetPlotSize(Size size, const platform::Thickness& roomForLabels = {});
    Size PlotSize() const { return plotSize; }
    /// Device pixels for each device-independent one.
    double Scale() const;
    /// The part of the plot that shows the values, without what is kept free around them.
    Rect PartOfValues() const;
    bool HasValuesIn(const Rect& area) const;
    /// Answers how far labels reach out of that part.
    platform::Thickness Plot(const PlotLayers& canvases, DataPointLabeler& labeler);
    /// What all of it stands on.
    const Ref<platform::Brush>& Ground() const { return ground; }

    // While it plots, for the series
    /// The plot and what lies so near that it may reach into it. Drawing what lies far away may take minutes.
    Rect Surroundings() const;
    void Add(PlotLayer layer, Ref<platform::UIElement> element) {
        layers[static_cast<int>(layer)].push_back(std::move(element));
    }
    /// The border may have a child from the last plot.
    const Ref<platform::Border>& AddBar(PlotLayer layer, const Rect& place);
    void AddMarker(Point position, const Ref<const platform::Style>& style);
    /// Points outside the plot have none.
    void AddLabel(PointLabel label);
    /// What the series is recognised by.
    Color ColorOf(const XYSeriesBase& series) const;
    struct Place {
        int index;
        int count;
    };
    /// Among the series whose bars stand side by side in the same slots.
    Place PlaceAmongBars(const SeriesPlot& plot) const;

private:
    void MakeAxes();
    void ReadSeries(Size roomForPlot, bool areStacksAggregated);
    void AddSeries(const XYSeriesBase& series, Size roomForPlot, bool isAggregated);
    /// Whether series of one stack have points for the same items and categories, or all that they have.
    bool DoStacksMeet() const;
    XYAxisPlotterBase& FindAxis(const XYSeriesBase& series, bool isXAxis, const Type& valueType);
    /// One that nobody declared, the same in each plot.
    const XYAxisBase& DefaultAxis(const Type& valueType, bool isPercentage);
    void MakeSlots();
    void ResolveValues();
    platform::Thickness MarginOf(const XYAxisPlotterBase& axis) const;
    void SetLengths(const AxisPlotters& axes, const platform::Thickness& roomForLabels);
    void PlotRanges(const AxisPlotters& axes);
    void PlotBaseline();

    XYChart& chart;
    // What this plot shows. It stays if a function of the page takes it out of the chart meanwhile.
    std::vector<Ref<XYSeriesBase>> shownSeries;
    std::vector<Ref<XYAxisBase>> shownAxes;
    std::map<const Type*, Ref<XYAxisBase>> defaultAxes;
    AxisPlotters xAxes;
    AxisPlotters yAxes;
    std::vector<SeriesPlot> plots;
    Size plotSize;
    Ref<platform::Brush> ground;
    std::array<std::vector<Ref<platform::UIElement>>, std::tuple_size_v<PlotLayers>> layers;
    ElementPool<platform::Border> bars;
    ElementPool<ChartMarker> markers;
    DataPointLabeler* labeler = nullptr;  // while it plots
};

}  // namespace veltramond::charts
