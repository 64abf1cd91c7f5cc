/*
 * Keeps the settings of a series, reports changes, and gives subclasses what they draw with.
 * Changes of its own properties and of its items end in the same Refreshed event. SetChart stores
 * the chart and the index, on which the styles, the legend label and the series count depend; each
 * of these also has an answer without a chart. For a label, a subclass calls AddLabel, which gets
 * the text from GetLabelText, finds the origin and hands both to the plotter.
 */
#include "veltramond/charts/series/xy_series_base.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/charts/axes/xy_axis_base.h"
#include "veltramond/charts/palettes/series_style_selector.h"
#include "veltramond/charts/series_plot.h"
#include "veltramond/charts/string_resources.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/charts/xy_chart_plotter.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/ui/data/framework_property_metadata.h"
#include "veltramond/ui/data/validation_helper.h"

namespace veltramond::charts {

using plotting::AggregationKind;

DEFINE_PROPERTY(XYSeriesBase, ItemsSource, nullptr, platform::Affects::Nothing, &XYSeriesBase::FollowItems)
DEFINE_PROPERTY(XYSeriesBase, XPath, std::nullopt)
DEFINE_PROPERTY(XYSeriesBase, YPath, std::nullopt)
DEFINE_PROPERTY(XYSeriesBase, XAxis, nullptr)
DEFINE_PROPERTY(XYSeriesBase, YAxis, nullptr)
DEFINE_PROPERTY(XYSeriesBase, StackKind, XYSeriesStackKind::None)
DEFINE_PROPERTY(XYSeriesBase, IsAggregationEnabled, true)
DEFINE_PROPERTY(XYSeriesBase, AggregationFactor, 0.2, platform::Affects::Nothing,
                ui::PropertyRules{.validate = &ui::ValidationHelper::ValidateDoubleIsPercentage})
DEFINE_PROPERTY(XYSeriesBase, PrimaryAggregationKind, AggregationKind::Average)
DEFINE_PROPERTY(XYSeriesBase, SecondaryAggregationKind, AggregationKind::First)
DEFINE_PROPERTY(XYSeriesBase, LabelVisibility, ui::LabelVisibility::Hidden)
DEFINE_PROPERTY(XYSeriesBase, LabelFormat, {})
DEFINE_PROPERTY(XYSeriesBase, LabelFunc, nullptr)
DEFINE_PROPERTY(XYSeriesBase, LabelAngle, 0.0)
DEFINE_PROPERTY(XYSeriesBase, LabelStyle, nullptr)
DEFINE_PROPERTY(XYSeriesBase, MarkerStyle, nullptr)
DEFINE_PROPERTY(XYSeriesBase, LegendMarkerStyle, nullptr)
DEFINE_PROPERTY(XYSeriesBase, Description, std::nullopt)
DEFINE_PROPERTY(XYSeriesBase, LegendStringFormat, u"{0}")
DEFINE_READ_ONLY_PROPERTY(XYSeriesBase, Index, -1)

// --- Changes

void XYSeriesBase::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    const auto& property = change.property;
    // A new place in the chart is no change of the series itself, so Index raises nothing. Of the
    // inherited properties only Visibility does.
    if (property == IndexProperty()) return;
    // Also those of subclasses.
    if (property == VisibilityProperty() || StaticType().IsAssignableFrom(property.OwnerType())) refreshed.Raise(*this, {});
}

void XYSeriesBase::FollowItems() {
    // The callback holds a bare pointer to the series. The follower is a member of that series, so
    // it doesn't outlive it.
    items.Follow(ItemsSource(), [this] { refreshed.Raise(*this, {}); });
}

void XYSeriesBase::SetChart(XYChart* newChart, int index) {
    // The chart goes first, so that whoever reacts to the new index already finds the new chart.
    chart = newChart;
    SetValue(IndexProperty(), index);
}

int XYSeriesBase::SeriesCount() const {
    return chart ? chart->Series().Count() : 0;
}

// --- Looks

Ref<const platform::Style> XYSeriesBase::GetMarkerStyle() const {
    // The selector has the last word: it gets the series' own style and may return another.
    // Without a chart or a selector the property counts as it is, even if null.
    auto selector = chart ? chart->SeriesStyleSelector() : nullptr;
    return selector ? selector->SelectMarkerStyle(*this, MarkerStyle()) : MarkerStyle();
}

Ref<const platform::Style> XYSeriesBase::GetLegendMarkerStyle() const {
    auto selector = chart ? chart->SeriesStyleSelector() : nullptr;
    return selector ? selector->SelectLegendMarkerStyle(*this, LegendMarkerStyle()) : LegendMarkerStyle();
}

std::u16string XYSeriesBase::GetLegendLabel() const {
    const auto& culture = base::Culture::Current();
    // Index counts from 0 and the legend from 1, so the series at index 2 becomes "Series 3". An
    // empty description still counts as one; only a missing one gives way to the number.
    std::u16string number = base::FormatValue(Index() + 1, u"", culture);
    auto label = Description().value_or(SR::GetString(SRName::UIChartLegendSeriesLabel, {number}));
    return base::FormatComposite(LegendStringFormat(), {label}, culture);
}

// --- Labels

std::optional<std::u16string> XYSeriesBase::GetLabelText(const SeriesPlot& plot, int index) const {
    const auto& points = plot.DataPoints();
    // In a horizontal plot the values run along Y: a bar of 5 over "a" has the value 5 and the
    // category "a". A format reaches them as {0} and {1}, and X and Y, whatever the orientation,
    // as {2} and {3}.
    Value x = points.XValue(points[index]);
    Value y = points.YValue(points[index]);
    const Value& value = plot.IsHorizontal() ? y : x;
    const Value& category = plot.IsHorizontal() ? x : y;
    // The function goes before the format, and may return nothing to leave this point without a
    // label.
    if (auto function = LabelFunc()) return (*function)(value, category, x, y, points.OriginalValue(points[index]));
    auto format = LabelFormat();
    const auto& culture = base::Culture::Current();
    return format.empty() ? base::FormatValue(value, u"", culture)
                          : base::FormatComposite(format, {value, category, x, y}, culture);
}

void XYSeriesBase::AddLabel(XYChartPlotter& plotter, const SeriesPlot& plot, int index, ui::LabelPositioningMode positioning,
                            Point shift) const {
    // Leaves before the text is made, so a label function isn't called for hidden labels.
    if (LabelVisibility() == ui::LabelVisibility::Hidden) return;
    auto text = GetLabelText(plot, index);
    if (!text) return;
    const auto& point = plot.DataPoints()[index];
    Point position = plot.PositionOf(point);
    double baseline = plot.ValueAxis().GetBaselinePosition();
    double segment = plotting::Missing;
    Point origin = position + shift;
    bool isFilled = MainPart() == SeriesPart::Bar || MainPart() == SeriesPart::Area;
    if (isFilled && StackKind() != XYSeriesStackKind::None) {
        // A stacked part carries its label in its middle. The reference makes the change land in
        // origin: with a start at 200 and an end at 120, the way is 80, the segment 80 and the new
        // origin 160. Other labels keep their origin and a missing segment.
        double& end = plot.IsHorizontal() ? origin.y : origin.x;
        double way = plot.StartOf(point) - end;
        segment = std::abs(way);
        end += way / 2;
    }
    // Y grows downwards, so the smaller y is the higher one. In a horizontal plot a point right on
    // the baseline counts as above it.
    plotter.AddLabel({{.text = std::move(*text),
                       .style = LabelStyle(),
                       .color = plotter.ColorOf(*this),
                       .positioningMode = positioning,
                       .visibility = LabelVisibility(),
                       .angle = LabelAngle(),
                       .seriesIndex = Index(),
                       .dataPointPosition = position,
                       .labelOrigin = origin,
                       // Labels of horizontal bars that grow to the right stand on the right.
                       .isAboveBaseline = plot.IsHorizontal() ? position.y <= baseline : position.x < baseline,
                       .isHorizontal = plot.IsHorizontal()},
                      segment});
}

}  // namespace veltramond::charts
