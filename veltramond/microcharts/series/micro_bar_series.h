#pragma once

#include "veltramond/microcharts/series/micro_xy_series_base.h"
#include "veltramond/ui/data/unit.h"

namespace veltramond::microcharts {

/// The special bars that have a style of their own.
enum class MicroBarSeriesStyleKinds { None = 0, Negative = 1, High = 2, Low = 4, All = 7 };

/// A bar for each value, from the baseline to the value.
class MicroBarSeriesBase : public MicroXYSeriesBase {
    CLASS(MicroBarSeriesBase, MicroXYSeriesBase)
public:
    /// Horizontal: the bars stand side by side.
    PROPERTY(platform::Orientation, Orientation)
    /// Between them. Percentages are those of the room that a bar has.
    PROPERTY(ui::Unit, BarSpacing)
    PROPERTY(Ref<const platform::Style>, BarStyle)
    PROPERTY(Ref<const platform::Style>, BarHighStyle)
    PROPERTY(Ref<const platform::Style>, BarLowStyle)
    PROPERTY(Ref<const platform::Style>, BarNegativeStyle)
    PROPERTY(MicroBarSeriesStyleKinds, BarStyleKinds)
    PROPERTY(MicroChartMarkerVisibility, MarkerVisibility)

    platform::Orientation LogicalOrientation() const override { return Orientation(); }
    bool RequiresSlottedLayout() const override { return true; }
    platform::Thickness GetMinimumMargin() const override;
    void PlotSeries(MicroXYChartPlotter& plotter) const override;
};

class MicroBarSeries : public MicroBarSeriesBase {
    CLASS(MicroBarSeries, MicroBarSeriesBase)
};

/// Shows only on which side of the baseline each value lies.
class MicroWinLossSeries : public MicroBarSeriesBase {
    CLASS(MicroWinLossSeries, MicroBarSeriesBase)
public:
    bool RequiresNormalizedValues() const override { return true; }
};

}  // namespace veltramond::microcharts

FLAGS(veltramond::microcharts::MicroBarSeriesStyleKinds, u"MicroBarSeriesStyleKinds", {u"None", 0}, {u"Negative", 1},
      {u"High", 2}, {u"Low", 4}, {u"All", 7})
