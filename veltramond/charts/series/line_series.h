#pragma once

#include "veltramond/charts/series/xy_series_base.h"

namespace veltramond::charts {

/// What lines and areas share: the way from point to point.
class LineSeriesBase : public XYSeriesBase {
    CLASS(LineSeriesBase, XYSeriesBase)
public:
    PROPERTY(plotting::XYSeriesLineKind, LineKind)
    PROPERTY(Ref<const platform::Style>, LineStyle)
    /// Points without neighbours have one anyway, or nobody would see them.
    PROPERTY(plotting::ChartMarkerVisibility, MarkerVisibility)
    PROPERTY(ui::LabelPositioningMode, LabelPositioningMode)

protected:
    /// Without a style for the area, there is only the line.
    void PlotSeriesInternal(XYChartPlotter& plotter, const SeriesPlot& plot, plotting::LineSeriesVisibility lineVisibility,
                            const Ref<const platform::Style>* areaStyle) const;

private:
    Ref<const platform::Style> GetLineStyle() const;
};

class LineSeries : public LineSeriesBase {
    CLASS(LineSeries, LineSeriesBase)
public:
    SeriesPart MainPart() const override { return SeriesPart::Line; }
    void PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const override;
};

/// Fills what lies between its values and the baseline, or the series that it is stacked on.
class AreaSeries : public LineSeriesBase {
    CLASS(AreaSeries, LineSeriesBase)
public:
    PROPERTY(Ref<const platform::Style>, AreaStyle)
    /// The line along the values.
    PROPERTY(plotting::LineSeriesVisibility, LineVisibility)

    SeriesPart MainPart() const override { return SeriesPart::Area; }
    void PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const override;
};

}  // namespace veltramond::charts
