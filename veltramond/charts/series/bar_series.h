#pragma once

#include "veltramond/charts/series/xy_series_base.h"

namespace veltramond::platform {
class DataTemplate;
}
namespace veltramond::plotting {
struct XYDataPoint;
}

namespace veltramond::charts {

/// A bar for each point, or for all points of one place. Those of several series stand side by side, or stacked on each
/// other. Whoever hears of a click on a bar finds its XYDataPoint in the bar's data context.
class BarSeries : public XYSeriesBase {
    CLASS(BarSeries, XYSeriesBase)
public:
    /// Horizontal: the bars stand side by side along X, and grow up.
    PROPERTY(platform::Orientation, Orientation)
    /// For a Border.
    PROPERTY(Ref<const platform::Style>, BarStyle)
    /// Shown inside each bar, with its XYDataPoint as data: {Binding YValue}, {Binding OriginalValue.Name}.
    PROPERTY(Ref<platform::DataTemplate>, BarTemplate)
    PROPERTY(plotting::ChartMarkerVisibility, MarkerVisibility)
    PROPERTY(ui::LabelPositioningMode, LabelPositioningMode)

    platform::Orientation LogicalOrientation() const override { return Orientation(); }
    bool RequiresSlottedLayout() const override { return true; }
    SeriesPart MainPart() const override { return SeriesPart::Bar; }
    void PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const override;

private:
    /// Across the slot, from its middle.
    struct Place {
        double start;
        double width;
        bool doMeet = false;  // each bar reaches the next slot, whatever its width
    };
    Place FindPlace(const XYChartPlotter& plotter, const SeriesPlot& plot) const;
    /// Along the axis of the values.
    struct Extent {
        double start;
        double end;
    };
    Extent FindExtent(const SeriesPlot& plot, const plotting::XYDataPoint& point, double end) const;
};

}  // namespace veltramond::charts
