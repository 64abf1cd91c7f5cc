#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/plotting/items_follower.h"
#include "veltramond/plotting/series_kinds.h"
#include "veltramond/plotting/xy_data_points.h"

#include <optional>
#include <string>

namespace veltramond::platform {
class DataTemplate;
}

namespace veltramond::microcharts {

class MicroXYChart;
class MicroXYChartPlotter;

using MicroAggregationKind = plotting::AggregationKind;
using MicroXYSeriesStackKind = plotting::XYSeriesStackKind;
using MicroChartMarkerVisibility = plotting::ChartMarkerVisibility;

/// The special data points whose markers have a style of their own.
enum class MicroChartMarkerStyleKinds { None = 0, Negative = 1, High = 2, Low = 4, First = 8, Last = 16, All = 31 };

/// One row of data in a chart. It is a control so that markup, styles and bindings reach it, but shows nothing itself: the
/// chart draws it.
class MicroXYSeriesBase : public platform::Control {
    CLASS(MicroXYSeriesBase, platform::Control)
public:
    /// The place in the chart, or -1.
    READ_ONLY_PROPERTY(int, Index)
    /// Null while it belongs to none.
    MicroXYChart* Chart() const { return chart; }
    /// Of the chart.
    int SeriesCount() const;

    /// Any list, or text such as "1;2;3.5". Changes are followed if it tells of them.
    PROPERTY(Value, ItemsSource)
    /// The names of properties of the items, with points between them. Without one, the values are the items themselves, and
    /// the categories their places.
    PROPERTY(std::optional<std::u16string>, XPath)
    PROPERTY(std::optional<std::u16string>, YPath)
    /// Horizontal: the categories run along X, the values along Y.
    virtual platform::Orientation LogicalOrientation() const { return platform::Orientation::Horizontal; }
    PROPERTY(MicroXYSeriesStackKind, StackKind)

    /// Long lists are drawn with fewer points: about this many for each pixel.
    PROPERTY(double, AggregationFactor)
    PROPERTY(bool, IsAggregationEnabled)
    PROPERTY(MicroAggregationKind, PrimaryAggregationKind)    // of the values
    PROPERTY(MicroAggregationKind, SecondaryAggregationKind)  // of the categories

    PROPERTY(Ref<const platform::Style>, MarkerStyle)
    PROPERTY(Ref<const platform::Style>, MarkerFirstStyle)
    PROPERTY(Ref<const platform::Style>, MarkerHighStyle)
    PROPERTY(Ref<const platform::Style>, MarkerLastStyle)
    PROPERTY(Ref<const platform::Style>, MarkerLowStyle)
    PROPERTY(Ref<const platform::Style>, MarkerNegativeStyle)
    /// Which of the special styles count.
    PROPERTY(MicroChartMarkerStyleKinds, MarkerStyleKinds)

    // In the tip at the pointer. The format has the value, the category, X, Y, nothing, and the description.
    PROPERTY(std::u16string, Description)
    PROPERTY(Ref<platform::DataTemplate>, LegendItemTemplate)
    PROPERTY(Ref<const platform::Style>, LegendMarkerStyle)
    PROPERTY(std::u16string, LegendStringFormat)

    // For the chart
    void SetChart(MicroXYChart* newChart, int newIndex);
    /// Reads the items anew, into fewer points if the chart and the series allow it. Points that go into a stack are handed
    /// over from series to series.
    void PrepareSeries(const MicroXYChartPlotter& plotter, plotting::XYStack* stack, bool isAggregated);
    /// Null before the first plot.
    const plotting::XYDataPointCollectionView* DataPoints() const { return dataPoints ? &*dataPoints : nullptr; }
    /// The room that it needs around the data.
    virtual platform::Thickness GetMinimumMargin() const { return {}; }
    /// Every category gets a slot of its own, as bars need it.
    virtual bool RequiresSlottedLayout() const { return false; }
    /// Only the side of the baseline counts.
    virtual bool RequiresNormalizedValues() const { return false; }
    virtual void PlotSeries(MicroXYChartPlotter& plotter) const = 0;

protected:
    /// Plots the chart again.
    void Refresh();
    void OnPropertyChanged(const platform::PropertyChange& change) override;

    /// What markers of the default size need.
    static constexpr platform::Thickness MarkerMargin{2, 2, 3, 3};

private:
    void OnItemsSourceChanged();

    MicroXYChart* chart = nullptr;  // owns the series
    plotting::ItemsFollower items;
    std::optional<plotting::XYDataPointCollectionView> dataPoints;
};

}  // namespace veltramond::microcharts

FLAGS(veltramond::microcharts::MicroChartMarkerStyleKinds, u"MicroChartMarkerStyleKinds", {u"None", 0}, {u"Negative", 1},
      {u"High", 2}, {u"Low", 4}, {u"First", 8}, {u"Last", 16}, {u"All", 31})
