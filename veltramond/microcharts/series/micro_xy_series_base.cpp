/*
 * Holds what the series have in common: the link to their chart, the source of their items and the
 * reading of these into data points. SetChart makes the link; from then on a change of the plotted
 * settings, the visibility or the items ends in a refresh of the chart. PrepareSeries reads the
 * items and resolves the points against the baseline and the stack. It must run before PlotSeries,
 * which works on these points.
 */
#include "veltramond/microcharts/series/micro_xy_series_base.h"

#include "veltramond/microcharts/xy/micro_xy_chart.h"
#include "veltramond/microcharts/xy/micro_xy_chart_plotter.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/data/framework_property_metadata.h"
#include "veltramond/ui/data/validation_helper.h"

#include <cmath>

namespace veltramond::microcharts {

using platform::Affects;

// Index stays at -1 until SetChart gives another. Description and the legend settings at the end
// of the list name no Refresh, so changing them asks for no new plot.
DEFINE_READ_ONLY_PROPERTY(MicroXYSeriesBase, Index, -1)
DEFINE_PROPERTY(MicroXYSeriesBase, ItemsSource, nullptr, Affects::Nothing, &MicroXYSeriesBase::OnItemsSourceChanged)
DEFINE_PROPERTY(MicroXYSeriesBase, XPath, std::nullopt, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, YPath, std::nullopt, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, StackKind, MicroXYSeriesStackKind::None, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, AggregationFactor, 0.2, Affects::Nothing,
                ui::PropertyRules{.validate = &ui::ValidationHelper::ValidateDoubleIsPercentage,
                                  .changed = &MicroXYSeriesBase::Refresh})
DEFINE_PROPERTY(MicroXYSeriesBase, IsAggregationEnabled, true, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, PrimaryAggregationKind, MicroAggregationKind::Average, Affects::Nothing,
                &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, SecondaryAggregationKind, MicroAggregationKind::First, Affects::Nothing,
                &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, MarkerStyle, nullptr, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, MarkerFirstStyle, nullptr, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, MarkerHighStyle, nullptr, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, MarkerLastStyle, nullptr, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, MarkerLowStyle, nullptr, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, MarkerNegativeStyle, nullptr, Affects::Nothing, &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, MarkerStyleKinds, MicroChartMarkerStyleKinds::None, Affects::Nothing,
                &MicroXYSeriesBase::Refresh)
DEFINE_PROPERTY(MicroXYSeriesBase, Description, {})
DEFINE_PROPERTY(MicroXYSeriesBase, LegendItemTemplate, nullptr)
DEFINE_PROPERTY(MicroXYSeriesBase, LegendMarkerStyle, nullptr)
DEFINE_PROPERTY(MicroXYSeriesBase, LegendStringFormat, u"{0}")

void MicroXYSeriesBase::SetChart(MicroXYChart* newChart, int newIndex) {
    // Set before the index, so that whatever reacts to the new index already finds the new chart.
    // Null is allowed and makes Refresh do nothing.
    chart = newChart;
    SetValue(IndexProperty(), newIndex);
}

int MicroXYSeriesBase::SeriesCount() const {
    return chart ? chart->Series().Count() : 0;
}

void MicroXYSeriesBase::Refresh() {
    if (chart) chart->Refresh();
}

void MicroXYSeriesBase::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    // Visibility belongs to the platform and has no callback to Refresh in the list above, so it
    // is watched here.
    if (change.property == VisibilityProperty()) Refresh();
}

void MicroXYSeriesBase::OnItemsSourceChanged() {
    // The callback covers changes within the source, the call after it the exchange of the source
    // itself.
    items.Follow(ItemsSource(), [this] { Refresh(); });
    Refresh();
}

void MicroXYSeriesBase::PrepareSeries(const MicroXYChartPlotter& plotter, plotting::XYStack* stack, bool isAggregated) {
    plotting::XYSeriesReading reading{
        .xPath = XPath(),
        .yPath = YPath(),
        .orientation = LogicalOrientation(),
        .primaryAggregationKind = PrimaryAggregationKind(),
        .secondaryAggregationKind = SecondaryAggregationKind(),
        .requiresSlottedLayout = RequiresSlottedLayout(),
        .countOfLeft = items.CountOfLeft(),
    };
    if (isAggregated && IsAggregationEnabled()) {
        bool isHorizontal = reading.orientation == platform::Orientation::Horizontal;
        double length = isHorizontal ? plotter.Room().width : plotter.Room().height;
        // The count follows the room along the categories: a width of 101 and a factor of 0.2 give
        // 20.2, rounded up to 21. Rounding up keeps a small room from giving zero.
        reading.optimalAggregationCount = static_cast<int>(std::ceil(length * AggregationFactor()));
    }
    // Replaces the points of the last plot, so references to them must not be kept across this
    // call.
    dataPoints.emplace(ItemsSource(), reading);
    // Asked for only by series in slots, such as bars, and only in a normal stack, not in one of
    // percentages.
    bool hasTwoSides = RequiresSlottedLayout() && StackKind() == MicroXYSeriesStackKind::Normal;
    // Needs the baseline of the chart, so the series must belong to one by now.
    dataPoints->Resolve(chart->AxisBaselineValue(),
                        {.stack = stack, .hasTwoSides = hasTwoSides, .isNormalized = RequiresNormalizedValues()});
}

}  // namespace veltramond::microcharts
