#pragma once

#include "veltramond/charts/function.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/plotting/items_follower.h"
#include "veltramond/plotting/series_kinds.h"

#include <optional>
#include <string>
#include <vector>

namespace veltramond::charts {

class SeriesPlot;
class XYAxisBase;
class XYChart;
class XYChartPlotter;

/// What a series is mainly drawn with. Its key in the legend looks like that.
enum class SeriesPart { Marker, Line, Area, Bar };

/// One set of data in a chart: where its items come from, how they are read, which axes they stand on. Subclasses draw them.
class XYSeriesBase : public platform::Control {
    CLASS(XYSeriesBase, platform::Control)
public:
    /// Any list, followed if it tells of its changes, or text such as "1;2;3.5".
    PROPERTY(Value, ItemsSource)
    // The properties of an item that hold its values. Without one, X counts the items, and Y is the item itself.
    PROPERTY(std::optional<std::u16string>, XPath)
    PROPERTY(std::optional<std::u16string>, YPath)
    /// One of the chart's. Without one, the first counts that can show the values, or else one that nobody declared.
    PROPERTY(Ref<XYAxisBase>, XAxis)
    PROPERTY(Ref<XYAxisBase>, YAxis)
    PROPERTY(plotting::XYSeriesStackKind, StackKind)

    // Long lists: runs of items become one point each
    PROPERTY(bool, IsAggregationEnabled)
    /// Points for each pixel, at most 1.
    PROPERTY(double, AggregationFactor)
    PROPERTY(plotting::AggregationKind, PrimaryAggregationKind)    // of the values
    PROPERTY(plotting::AggregationKind, SecondaryAggregationKind)  // of the categories

    // Labels at the points. A format and a function get the value, its category, X, Y and, the function only, the item.
    using LabelFunction = Function<std::optional<std::u16string>(const Value& value, const Value& category, const Value& x,
                                                                 const Value& y, const Value& item)>;
    PROPERTY(ui::LabelVisibility, LabelVisibility)
    PROPERTY(std::u16string, LabelFormat)
    PROPERTY(Ref<const LabelFunction>, LabelFunc)
    PROPERTY(double, LabelAngle)
    PROPERTY(Ref<const platform::Style>, LabelStyle)

    // Looks
    PROPERTY(Ref<const platform::Style>, MarkerStyle)
    PROPERTY(Ref<const platform::Style>, LegendMarkerStyle)
    /// The name in the legend. One without a name has a number.
    PROPERTY(std::optional<std::u16string>, Description)
    PROPERTY(std::u16string, LegendStringFormat)

    /// The place among the chart's series; -1 outside any chart.
    READ_ONLY_PROPERTY(int, Index)
    /// Null outside any chart.
    XYChart* Chart() const { return chart; }
    int SeriesCount() const;

    /// After each change of the series or its items.
    Event<XYSeriesBase&, const base::EventArgs&>& Refreshed() { return refreshed; }

    // What a plot asks
    int64_t CountOfLeftItems() const { return items.CountOfLeft(); }
    /// Horizontal: the categories run along X, the values along Y.
    virtual platform::Orientation LogicalOrientation() const { return platform::Orientation::Horizontal; }
    /// Bars stand side by side, each in its place.
    virtual bool RequiresSlottedLayout() const { return false; }
    virtual SeriesPart MainPart() const = 0;
    /// Only a series with points is asked.
    virtual void PlotSeries(XYChartPlotter& plotter, const SeriesPlot& plot) const = 0;

    std::u16string GetLegendLabel() const;
    /// As the chart's style selector has it.
    Ref<const platform::Style> GetLegendMarkerStyle() const;

protected:
    void OnPropertyChanged(const platform::PropertyChange& change) override;

    Ref<const platform::Style> GetMarkerStyle() const;
    /// For the point, if the series has labels. Bars stand beside the places of their points.
    void AddLabel(XYChartPlotter& plotter, const SeriesPlot& plot, int index, ui::LabelPositioningMode positioning,
                  Point shift = {}) const;

private:
    friend class XYChart;
    void SetChart(XYChart* newChart, int index);
    void FollowItems();
    std::optional<std::u16string> GetLabelText(const SeriesPlot& plot, int index) const;

    XYChart* chart = nullptr;
    plotting::ItemsFollower items;
    Event<XYSeriesBase&, const base::EventArgs&> refreshed;
};

}  // namespace veltramond::charts
