#pragma once

#include "veltramond/charts/series/xy_series_base.h"

namespace veltramond::charts {

/// A marker for each point, and nothing between them.
class ScatterSeries : public XYSeriesBase {
    CLASS(ScatterSeries, XYSeriesBase)
public:
    SeriesPart MainPart() const override { return SeriesPart::Marker; }
    void PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const override;
};

}  // namespace veltramond::charts
