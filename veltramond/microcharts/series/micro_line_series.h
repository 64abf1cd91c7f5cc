#pragma once

#include "veltramond/microcharts/series/micro_xy_series_base.h"

namespace veltramond::microcharts {

using MicroXYSeriesLineKind = plotting::XYSeriesLineKind;
using MicroLineSeriesVisibility = plotting::LineSeriesVisibility;

/// Whether lines and areas have a style of their own below the baseline.
enum class MicroLineSeriesStyleKinds { None = 0, Negative = 1, All = 0x800001 };
enum class MicroAreaSeriesStyleKinds { None = 0, Negative = 1, All = 0x800001 };

/// What runs from point to point. A missing value is a gap.
class MicroLineSeriesBase : public MicroXYSeriesBase {
    CLASS(MicroLineSeriesBase, MicroXYSeriesBase)
public:
    PROPERTY(MicroXYSeriesLineKind, LineKind)
    PROPERTY(Ref<const platform::Style>, LineStyle)
    PROPERTY(Ref<const platform::Style>, LineNegativeStyle)
    PROPERTY(MicroLineSeriesStyleKinds, LineStyleKinds)
    PROPERTY(MicroChartMarkerVisibility, MarkerVisibility)

    platform::Thickness GetMinimumMargin() const override;

protected:
    /// Null where nothing is drawn. Without styles for below, the others hold on both sides of the baseline.
    struct Styles {
        Ref<const platform::Style> line;
        Ref<const platform::Style> lineBelow;
        Ref<const platform::Style> area;
        Ref<const platform::Style> areaBelow;
    };
    /// Sets those of the line.
    void SelectLineStyles(const MicroXYChartPlotter& plotter, Styles& styles) const;
    void PlotOutlines(MicroXYChartPlotter& plotter, const Styles& styles, MicroLineSeriesVisibility lineVisibility) const;
    virtual bool HasLine() const { return true; }
};

/// Joins its points by a line.
class MicroLineSeries : public MicroLineSeriesBase {
    CLASS(MicroLineSeries, MicroLineSeriesBase)
public:
    void PlotSeries(MicroXYChartPlotter& plotter) const override;
};

/// Fills the room between its points and the baseline, or the series that it stands on.
class MicroAreaSeries : public MicroLineSeriesBase {
    CLASS(MicroAreaSeries, MicroLineSeriesBase)
public:
    PROPERTY(Ref<const platform::Style>, AreaStyle)
    PROPERTY(Ref<const platform::Style>, AreaNegativeStyle)
    PROPERTY(MicroAreaSeriesStyleKinds, AreaStyleKinds)
    /// The parts of its upper edge that have a line.
    PROPERTY(MicroLineSeriesVisibility, LineVisibility)

    void PlotSeries(MicroXYChartPlotter& plotter) const override;

protected:
    bool HasLine() const override { return LineVisibility() != MicroLineSeriesVisibility::None; }
};

}  // namespace veltramond::microcharts

FLAGS(veltramond::microcharts::MicroLineSeriesStyleKinds, u"MicroLineSeriesStyleKinds", {u"None", 0}, {u"Negative", 1},
      {u"All", 0x800001})
FLAGS(veltramond::microcharts::MicroAreaSeriesStyleKinds, u"MicroAreaSeriesStyleKinds", {u"None", 0}, {u"Negative", 1},
      {u"All", 0x800001})
