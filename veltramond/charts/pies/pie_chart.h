#pragma once

#include "veltramond/charts/legend.h"
#include "veltramond/charts/pies/pie_series.h"
#include "veltramond/platform/properties/owned_collection.h"

namespace veltramond::charts {

class PiePanel;

/// Shows what part of a whole each item is:
///
///     <charts:PieChart IsLegendVisible="True">
///         <charts:PieSeries ItemsSource="{Binding Folders}" SliceValuePath="Size" SliceTitlePath="Name"/>
///     </charts:PieChart>
///
/// Several series are rings, the first one innermost. The chart's border is that of each slice. Template part:
/// "PART_PiePanel", a PiePanel.
class PieChart : public platform::Control {
    CLASS(PieChart, platform::Control)
public:
    using SeriesCollection = platform::OwnedCollection<PieSeries>;
    SeriesCollection& Series() { return series; }

    PROPERTY(bool, IsLegendVisible)
    PROPERTY(charts::LegendHorizontalPosition, LegendHorizontalPosition)
    PROPERTY(charts::LegendVerticalPosition, LegendVerticalPosition)
    PROPERTY(platform::Thickness, LegendMargin)
    PROPERTY(Ref<const platform::Style>, LegendStyle)
    /// For the lines from slices to the labels beside them. Null for that of the text.
    PROPERTY(Ref<platform::Brush>, TetherBrush)

    /// The part of the radius that stays free in the middle.
    virtual double HoleRadius() const { return 0; }

protected:
    void OnApplyTemplate() override;
    Size MeasureOverride(Size available) override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void OnSeriesChanged();
    void Refresh();

    SeriesCollection series{[this] { OnSeriesChanged(); }};
    std::vector<Subscription> seriesRefreshed;
    Ref<PiePanel> panel;
};

/// A pie with a hole.
class DonutChart : public PieChart {
    CLASS(DonutChart, PieChart)
public:
    PROPERTY(double, HoleRadiusPercentage)

    double HoleRadius() const override;
};

}  // namespace veltramond::charts
