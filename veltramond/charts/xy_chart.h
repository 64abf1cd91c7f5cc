#pragma once

#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/charts/labels/data_point_labeler.h"
#include "veltramond/charts/layout/grid_visual.h"
#include "veltramond/charts/legend.h"
#include "veltramond/charts/series/xy_series_base.h"

#include <memory>

namespace veltramond::charts {

class ChartPanel;
class SeriesStyleSelector;
class XYChartPlotter;

/// Shows series of lines, areas, bars and markers over axes:
///
///     <charts:XYChart IsLegendVisible="True" GridLineMajorVisibility="Y">
///         <charts:LineSeries ItemsSource="{Binding Builds}" XPath="Week" YPath="Seconds" Description="Clean build"/>
///     </charts:XYChart>
///
/// Without axes of its own it makes those that the values need. Template part: "PART_ChartPanel", a ChartPanel.
class XYChart : public platform::Control {
    CLASS(XYChart, platform::Control)
public:
    XYChart();
    ~XYChart() override;

    using SeriesCollection = platform::OwnedCollection<XYSeriesBase>;
    using AxisCollection = platform::OwnedCollection<XYAxisBase>;
    SeriesCollection& Series() { return series; }
    const SeriesCollection& Series() const { return series; }
    AxisCollection& XAxes() { return xAxes; }
    const AxisCollection& XAxes() const { return xAxes; }
    AxisCollection& YAxes() { return yAxes; }
    const AxisCollection& YAxes() const { return yAxes; }

    // Grid
    PROPERTY(charts::GridLineVisibility, GridLineMajorVisibility)
    PROPERTY(charts::GridLineVisibility, GridLineMinorVisibility)
    PROPERTY(charts::GridStripeVisibility, GridStripeVisibility)
    PROPERTY(Ref<platform::Brush>, GridLineMajorBrush)
    PROPERTY(Ref<platform::Brush>, GridLineMinorBrush)
    PROPERTY(Ref<platform::Brush>, GridStripeBrush)
    PROPERTY(Ref<platform::Brush>, GridStripeAlternatingBrush)

    // Plot
    /// A line where the values begin. For a Line.
    PROPERTY(bool, IsAxisBaselineVisible)
    PROPERTY(Ref<const platform::Style>, AxisBaselineStyle)
    /// What is kept free around the values, as parts of the plot's size. Bars and areas stand on the edge all the same.
    PROPERTY(platform::Thickness, PaddingPercentage)
    PROPERTY(charts::LabelCollisionMode, LabelCollisionMode)
    /// Gives colours to the series.
    PROPERTY(Ref<charts::SeriesStyleSelector>, SeriesStyleSelector)

    // Legend
    PROPERTY(bool, IsLegendVisible)
    PROPERTY(charts::LegendHorizontalPosition, LegendHorizontalPosition)
    PROPERTY(charts::LegendVerticalPosition, LegendVerticalPosition)
    PROPERTY(Ref<const platform::Style>, LegendStyle)
    /// One for each visible series.
    std::vector<Ref<LegendKey>> LegendKeys() const;

    XYChartPlotter& Plotter() const { return *plotter; }
    /// Plots again with the next layout.
    void Refresh();

protected:
    void OnApplyTemplate() override;
    Size MeasureOverride(Size available) override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerExited(platform::PointerRoutedEventArgs& arguments) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    void OnSeriesChanged();
    void OnAxesChanged();
    void OnSelectorChanged();
    void ShowParts();

    SeriesCollection series{[this] { OnSeriesChanged(); }};
    AxisCollection xAxes{[this] { OnAxesChanged(); }};
    AxisCollection yAxes{[this] { OnAxesChanged(); }};
    std::vector<Ref<XYSeriesBase>> attachedSeries;
    std::vector<Subscription> seriesRefreshed;
    std::vector<Subscription> axesRefreshed;
    Subscription selectorChanged;
    std::unique_ptr<XYChartPlotter> plotter;
    Ref<ChartPanel> panel;
};

}  // namespace veltramond::charts
