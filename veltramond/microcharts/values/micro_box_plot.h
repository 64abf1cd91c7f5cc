#pragma once

#include "veltramond/microcharts/primitives/plotted_control.h"
#include "veltramond/microcharts/values/box_plot_statistics.h"
#include "veltramond/microcharts/values/plot_scale.h"
#include "veltramond/ui/data/unit.h"

namespace veltramond::microcharts {

/// Sums up many numbers in a box with whiskers. Template part: "PART_Canvas".
class MicroBoxPlot : public PlottedControl {
    CLASS(MicroBoxPlot, PlottedControl)
public:
    /// Any list of numbers, or text such as "1;2;3.5". Changes are followed if it tells of them.
    PROPERTY(Value, Values)
    PROPERTY(platform::Orientation, Orientation)
    /// NaN for what there is to show.
    PROPERTY(double, Minimum)
    PROPERTY(double, Maximum)

    PROPERTY(Ref<const platform::Style>, BoxStyle)
    /// How many times the length of the box the whiskers reach; 0 for none.
    PROPERTY(double, IqrMultiplier)
    PROPERTY(Ref<const platform::Style>, WhiskerStyle)
    /// How long their ends are, across the scale.
    PROPERTY(ui::Unit, WhiskerAscent)
    PROPERTY(bool, IsMedianVisible)
    PROPERTY(Ref<const platform::Style>, MedianStyle)
    PROPERTY(bool, IsMeanVisible)
    PROPERTY(Ref<const platform::Style>, MeanStyle)
    /// What lies beyond the whiskers.
    PROPERTY(bool, AreOutliersVisible)
    PROPERTY(Ref<const platform::Style>, OutlierStyle)

    /// Of the tip: the lowest value shown, lower whisker, lower quartile, median, upper quartile, upper whisker, highest
    /// value shown, mean, and the number of values.
    PROPERTY(std::u16string, LegendStringFormat)

protected:
    void Plot(Size room) override;
    void UpdateToolTip() override;

private:
    enum Layer { OutlierLayer, WhiskerLayer, BoxLayer, MedianLayer, MeanLayer };

    void OnValuesChanged();
    void ReadValues();
    /// The ends of what there is to show.
    double LowestShown() const;
    double HighestShown() const;
    PlotScale MakeScale(Size room) const;
    void PlotWhiskers(const PlotScale& scale);
    /// A line across the scale.
    void PlotMark(const PlotScale& scale, double value, const Ref<const platform::Style>& style, Layer layer);
    void PlotOutliers(const PlotScale& scale);

    Subscription valuesChanged;
    BoxPlotStatistics statistics;
};

}  // namespace veltramond::microcharts
