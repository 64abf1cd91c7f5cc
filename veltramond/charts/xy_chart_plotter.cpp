/*
 * Turns the series and axes of a chart into plots, and these into shapes on layered canvases.
 * Prepare reads the points, finds axes for them, shares out the slots and resolves stacks and
 * extents. SetPlotSize then gives the axes their lengths, and Plot lets the series draw themselves
 * through AddBar, AddMarker and AddLabel. The order matters: Plot relies on the plots, axes and
 * ground left by Prepare and on the size set last. Bars and markers are reused from one plotting
 * to the next, and the labeler is known only while Plot runs.
 */
#include "veltramond/charts/xy_chart_plotter.h"

#include "veltramond/charts/axes/date_time_axis.h"
#include "veltramond/charts/axes/grouped_axis.h"
#include "veltramond/charts/axes/number_axes.h"
#include "veltramond/charts/ground.h"
#include "veltramond/charts/labels/data_point_labeler.h"
#include "veltramond/charts/layout/chart_canvas.h"
#include "veltramond/charts/layout/chart_marker.h"
#include "veltramond/charts/series/xy_series_base.h"
#include "veltramond/charts/string_resources.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/windows/native_window.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace veltramond::charts {

// --- What there is to show

void XYChartPlotter::MakeAxes() {
    // The plots refer to the axis plotters, so they go before them.
    plots.clear();
    xAxes.clear();
    yAxes.clear();
    shownSeries.assign(chart.Series().begin(), chart.Series().end());
    shownAxes.assign(chart.XAxes().begin(), chart.XAxes().end());
    shownAxes.insert(shownAxes.end(), chart.YAxes().begin(), chart.YAxes().end());
    // The chart's own axes get plotters first, even if no series uses them. FindAxis searches in
    // this order and appends what it makes, so they win over default axes.
    for (const auto& axis : chart.XAxes()) xAxes.push_back(axis->CreatePlotter(true));
    for (const auto& axis : chart.YAxes()) yAxes.push_back(axis->CreatePlotter(false));
}

void XYChartPlotter::Prepare(Size roomForPlot) {
    ground = FindGround(chart);
    ReadSeries(roomForPlot, true);
    // Aggregated series of one stack may end up with different categories and could not be summed.
    // Then everything is read again, axes included, with the stacked series in full detail.
    if (!DoStacksMeet()) ReadSeries(roomForPlot, false);
    // Slots are shared among all plots on an axis, so every series must have been read by now.
    MakeSlots();
    ResolveValues();
}

void XYChartPlotter::ReadSeries(Size roomForPlot, bool areStacksAggregated) {
    MakeAxes();
    for (const auto& series : shownSeries) {
        // A hidden series gets no plot, so it takes no part in stacks, slots or extents and causes
        // no default axis.
        if (series->Visibility() != platform::Visibility::Visible) continue;
        bool isAggregated = areStacksAggregated || series->StackKind() == XYSeriesStackKind::None;
        AddSeries(*series, roomForPlot, isAggregated && series->IsAggregationEnabled());
    }
}

bool XYChartPlotter::DoStacksMeet() const {
    auto stackOf = [](const SeriesPlot& plot) {
        // Only series with the same kind of stack on the same category axis have to meet; those
        // without a stack are left out.
        std::optional stack(std::pair(plot.Series().StackKind(), &plot.CategoryAxis()));
        return stack->first == XYSeriesStackKind::None ? std::nullopt : stack;
    };
    return plotting::DoStacksMeet(
        plots, stackOf, [](const SeriesPlot& plot) -> const auto& { return plot.DataPoints(); });
}

void XYChartPlotter::AddSeries(const XYSeriesBase& series, Size roomForPlot, bool isAggregated) {
    auto orientation = series.LogicalOrientation();
    bool isHorizontal = orientation == platform::Orientation::Horizontal;
    const auto& categoryPath = isHorizontal ? series.XPath() : series.YPath();
    plotting::XYSeriesReading reading{.xPath = series.XPath(),
                                      .yPath = series.YPath(),
                                      .orientation = orientation,
                                      .primaryAggregationKind = series.PrimaryAggregationKind(),
                                      .secondaryAggregationKind = series.SecondaryAggregationKind(),
                                      .requiresSlottedLayout = series.RequiresSlottedLayout(),
                                      .countOfLeft = series.CountOfLeftItems()};
    // What is summed up by its categories must not be averaged before.
    if (isAggregated && !(series.RequiresSlottedLayout() && categoryPath)) {
        // Points are reduced to what the room can show along the categories: a width of 333 with a
        // factor of 0.5 gives 166.5, rounded up to 167.
        double length = isHorizontal ? roomForPlot.width : roomForPlot.height;
        reading.optimalAggregationCount = static_cast<int>(std::ceil(length * series.AggregationFactor()));
    }
    SeriesPlot::Points points(series.ItemsSource(), reading);
    // With no type on either side there is nothing to choose an axis by, so the series is left
    // out.
    if (!points.XType() && !points.YType()) return;
    // Items without any values are counted. Texts may be categories, but no values.
    auto typeOf = [](const Type* type, bool isOfCategories) -> const Type& {
        bool isUsed = type && (isOfCategories || plotting::DataTypeHelper::AxisTypeOf(*type));
        return isUsed ? *type : base::TypeOf<double>();
    };
    XYAxisPlotterBase& xAxis = FindAxis(series, true, typeOf(points.XType(), isHorizontal));
    XYAxisPlotterBase& yAxis = FindAxis(series, false, typeOf(points.YType(), !isHorizontal));
    // Whether the axis is grouped is known only after FindAxis. Categories read by a path must
    // then all be kept, so the points are read a second time without a count.
    if ((isHorizontal ? xAxis : yAxis).IsGrouped() && categoryPath && reading.optimalAggregationCount) {
        reading.optimalAggregationCount.reset();
        points = SeriesPlot::Points(series.ItemsSource(), reading);
    }
    plots.emplace_back(series, std::move(points), xAxis, yAxis);
}

XYAxisPlotterBase& XYChartPlotter::FindAxis(const XYSeriesBase& series, bool isXAxis, const Type& valueType) {
    // A horizontal series has its categories on the x axis and its values on the y axis; for a
    // vertical one it is the other way round.
    bool isForValues = isXAxis != (series.LogicalOrientation() == platform::Orientation::Horizontal);
    bool isPercentage = isForValues && series.StackKind() == XYSeriesStackKind::Percentage;
    // Shares of a whole need numbers that can be summed, so dates as values, for instance, end in
    // an exception.
    if (isPercentage && valueType != base::TypeOf<double>() && valueType != base::TypeOf<base::Decimal>()) {
        throw base::InvalidOperationException(SR::GetString(SRName::ExStackedPercentageNotNumeric, {valueType.Name()}));
    }
    auto fits = [&](const XYAxisBase& axis) {
        return isPercentage ? dynamic_cast<const XYPercentageAxis*>(&axis) != nullptr : axis.CanShow(valueType);
    };
    AxisPlotters& axes = isXAxis ? xAxes : yAxes;
    auto given = isXAxis ? series.XAxis() : series.YAxis();
    // An axis chosen by the series is never swapped for another: if it cannot show the type, this
    // throws.
    if (given && !fits(*given)) {
        throw base::InvalidOperationException(
            SR::GetString(SRName::ExAxisTypeNotSupported, {given->GetType().Name(), valueType.Name()}));
    }
    for (const auto& plotter : axes) {
        // A given axis must be this very object, while otherwise the first one that fits is taken.
        // Series without an axis of their own thus share one where their types allow it.
        if (given ? &plotter->Axis() == given.get() : fits(plotter->Axis())) return *plotter;
    }
    const XYAxisBase& axis = given ? *given : DefaultAxis(valueType, isPercentage);
    // This also serves a given axis that is not among the chart's own; the next series naming it
    // finds this plotter. The list holds pointers, so references handed out earlier stay valid
    // when it grows.
    axes.push_back(axis.CreatePlotter(isXAxis));
    return *axes.back();
}

const XYAxisBase& XYChartPlotter::DefaultAxis(const Type& valueType, bool isPercentage) {
    // The null key stands for the percentage axis, the others for a value type. MakeAxes does not
    // clear this map, so the same default axis is used at each Prepare. With doubles in both
    // directions, one axis object serves two plotters.
    auto& axis = defaultAxes[isPercentage ? nullptr : &valueType];
    if (axis) return *axis;
    if (isPercentage) {
        axis = Make<XYPercentageAxis>();
    } else if (valueType == base::TypeOf<double>()) {
        axis = Make<XYDoubleAxis>();
    } else if (valueType == base::TypeOf<base::Decimal>()) {
        axis = Make<XYDecimalAxis>();
    } else if (valueType == base::TypeOf<base::DateTime>()) {
        axis = Make<XYDateTimeAxis>();
    } else {
        axis = Make<XYGroupedAxis>();
    }
    return *axis;
}

void XYChartPlotter::MakeSlots() {
    for (const auto* axes : {&xAxes, &yAxes}) {
        for (const auto& axis : *axes) {
            std::vector<const SeriesPlot::Points*> series, bars;
            for (const auto& plot : plots) {
                bool isForCategories = &plot.CategoryAxis() == axis.get();
                // A grouped axis needs the points even where it shows values, as it has to make
                // groups of them too. Other axes get only the plots whose categories they show.
                if (!isForCategories && !(axis->IsGrouped() && &plot.ValueAxis() == axis.get())) continue;
                series.push_back(&plot.DataPoints());
                // Only series in a slotted layout, and only on their category axis, count as bars.
                if (isForCategories && plot.Series().RequiresSlottedLayout()) bars.push_back(&plot.DataPoints());
            }
            axis->MakeSlots(series, bars);
        }
    }
    // Summing waits until every axis has its slots.
    for (auto& plot : plots) plot.SumSlots();
}

void XYChartPlotter::ResolveValues() {
    // Series share a stack only if the kind and both axes are the same. Two stacked series on the
    // same axes use one, while a percentage series beside them gets its own.
    std::map<std::tuple<XYSeriesStackKind, XYAxisPlotterBase*, XYAxisPlotterBase*>, Ref<plotting::XYStack>> stacks;
    for (auto& plot : plots) {
        auto kind = plot.Series().StackKind();
        Ref<plotting::XYStack> stack;
        if (kind != XYSeriesStackKind::None) {
            auto& shared = stacks[{kind, &plot.CategoryAxis(), &plot.ValueAxis()}];
            if (!shared) shared = std::make_shared<plotting::XYStack>();
            stack = shared;
        }
        // The plots are in series order, so a later series is put on the stack after the earlier
        // ones. The extents are read only after this, when the values are resolved.
        plot.Resolve(stack);
        const auto& points = plot.DataPoints();
        plot.CategoryAxis().Include(plot.IsHorizontal() ? points.XExtent() : points.YExtent());
        // Percentages do not stretch their value axis by what they hold.
        if (kind != XYSeriesStackKind::Percentage) {
            plot.ValueAxis().Include(plot.IsHorizontal() ? points.YExtent() : points.XExtent());
        }
    }
    for (auto& plot : plots) {
        // Bars and areas are drawn from the baseline, so it has to be within the axis too. This
        // runs when all extents are in.
        auto part = plot.Series().MainPart();
        if (part == SeriesPart::Bar || part == SeriesPart::Area) plot.ValueAxis().IncludeBaseline();
    }
}

// --- Size

platform::Thickness XYChartPlotter::MarginOf(const XYAxisPlotterBase& axis) const {
    platform::Thickness part = chart.PaddingPercentage();
    // A plot of 400 by 200 with a padding of 0.05 gets 20 at the left and right and 10 at the top
    // and bottom.
    platform::Thickness margin(part.left * plotSize.width, part.top * plotSize.height, part.right * plotSize.width,
                               part.bottom * plotSize.height);
    bool areAllAreas = true;
    bool isOfCategories = false;
    for (const auto& plot : plots) {
        auto seriesPart = plot.Series().MainPart();
        if (&plot.CategoryAxis() == &axis) {
            isOfCategories = true;
            areAllAreas &= seriesPart == SeriesPart::Area;
        } else if (&plot.ValueAxis() == &axis && (seriesPart == SeriesPart::Bar || seriesPart == SeriesPart::Area)) {
            // They stand on the edge of the plot, where nothing lies behind the baseline.
            if (axis.IsBaselineAtStart()) (axis.IsXAxis() ? margin.left : margin.bottom) = 0;
            // On a y axis the start is at the bottom and the end at the top.
            if (axis.IsBaselineAtEnd()) (axis.IsXAxis() ? margin.right : margin.top) = 0;
        }
    }
    // Areas fill the plot from side to side, so an axis whose categories belong to areas alone has
    // no margin. One line or bar series on it brings the margin back.
    return isOfCategories && areAllAreas ? platform::Thickness() : margin;
}

void XYChartPlotter::SetLengths(const AxisPlotters& axes, const platform::Thickness& roomForLabels) {
    for (const auto& axis : axes) {
        platform::Thickness margin = MarginOf(*axis);
        if (axis->IsXAxis()) {
            // The padding and the room for labels overlap rather than add up: 20 and 32 make 32.
            // The margin at the left or top is passed first, as positions count from there.
            axis->SetLength(plotSize.width, std::max(margin.left, roomForLabels.left),
                            std::max(margin.right, roomForLabels.right));
        } else {
            axis->SetLength(plotSize.height, std::max(margin.top, roomForLabels.top),
                            std::max(margin.bottom, roomForLabels.bottom));
        }
    }
}

void XYChartPlotter::SetPlotSize(Size size, const platform::Thickness& roomForLabels) {
    // MarginOf multiplies by this size, so it must be set before the lengths.
    plotSize = size;
    SetLengths(xAxes, roomForLabels);
    SetLengths(yAxes, roomForLabels);
}

double XYChartPlotter::Scale() const {
    // Without a view there is no window to ask, and one unit counts as one pixel.
    return chart.View() ? chart.View()->Window().Native().Scale() : 1;
}

// --- Drawing

platform::Thickness XYChartPlotter::Plot(const PlotLayers& canvases, DataPointLabeler& givenLabeler) {
    labeler = &givenLabeler;
    labeler->ClearLabels();
    labeler->SetGround(ground);
    for (auto& layer : layers) layer.clear();
    bars.Restart();
    markers.Restart();
    // A plot without room draws nothing, but the steps after this still run, so that the canvases
    // lose what they showed before.
    if (plotSize.width > 0 && plotSize.height > 0) {
        PlotRanges(xAxes);
        PlotRanges(yAxes);
        for (const auto& plot : plots) plot.Series().PlotSeries(*this, plot);
        PlotBaseline();
    }
    for (size_t i = 0; i < layers.size(); ++i) canvases[i]->Show(layers[i]);
    bars.Trim();
    markers.Trim();
    // The labeler belongs to the caller, so no pointer to it is kept beyond this call.
    labeler = nullptr;
    return givenLabeler.FinalizeLabels(plotSize, PartOfValues(), chart.LabelCollisionMode());
}

bool XYChartPlotter::HasValuesIn(const Rect& area) const {
    return std::ranges::any_of(plots, [&](const SeriesPlot& plot) { return plot.ReachesInto(area); });
}

Rect XYChartPlotter::PartOfValues() const {
    Rect part({}, plotSize);
    // The first axis of each direction decides. With a near margin of 20 and a size of 360, the
    // values lie between 20 and 380; without axes it is the whole plot.
    if (!xAxes.empty()) part = Rect(xAxes.front()->NearMargin(), 0, xAxes.front()->Size(), plotSize.height);
    if (!yAxes.empty()) part = Rect(part.x, yAxes.front()->NearMargin(), part.width, yAxes.front()->Size());
    return part;
}

void XYChartPlotter::PlotRanges(const AxisPlotters& axes) {
    for (const auto& axis : axes) {
        for (const auto& range : axis->Axis().Ranges()) {
            double start = axis->GetPositionForValue(range->Minimum());
            double end = axis->GetPositionForValue(range->Maximum());
            // The sum is NaN if either end is, so one test covers both.
            if (range->Visibility() != platform::Visibility::Visible || std::isnan(start + end)) continue;
            // A range that reaches beyond the axis is cut at its ends.
            start = std::clamp(start, 0.0, axis->Length());
            end = std::clamp(end, 0.0, axis->Length());
            Rect place = axis->IsXAxis() ? Rect(Point{start, 0}, Point{end, plotSize.height})
                                         : Rect(Point{0, start}, Point{plotSize.width, end});
            auto band = Make<platform::Border>();
            // The margins alone give the band its place: a range from 100 to 150 on the x axis of
            // a 400 by 200 plot leaves 100 at the left, 250 at the right and none above or below.
            band->SetMargin({place.x, place.y, plotSize.width - place.Right(), plotSize.height - place.Bottom()});
            band->SetBackground(range->Background());
            band->SetBorderBrush(range->BorderBrush());
            band->SetBorderThickness(range->BorderThickness());
            Add(PlotLayer::Ranges, band);
        }
    }
}

void XYChartPlotter::PlotBaseline() {
    if (!chart.IsAxisBaselineVisible() || plots.empty()) return;
    // Where plots have several value axes, the first plot's axis decides.
    const auto& axis = plots.front().ValueAxis();
    double position = axis.GetPositionForValue(axis.Baseline());
    // Written as a negation so that NaN is turned away too. The position then moves to the middle
    // of a whole unit, which keeps a thin line sharp: 37.8 becomes 37.5, and 200 on an axis of 200
    // becomes 199.5.
    if (!(position >= 0 && position <= axis.Length())) return;
    // One at the edge still lies inside.
    position = std::min(std::floor(position), axis.Length() - 1) + 0.5;
    bool isUpright = axis.IsXAxis();
    auto line = Make<platform::Line>();
    line->SetStyle(chart.AxisBaselineStyle());
    line->SetX1(isUpright ? position : 0);
    line->SetY1(isUpright ? 0 : position);
    line->SetX2(isUpright ? position : plotSize.width);
    line->SetY2(isUpright ? plotSize.height : position);
    Add(PlotLayer::Baseline, line);
}

Rect XYChartPlotter::Surroundings() const {
    constexpr double Beyond = 100;
    return Rect({}, plotSize).Inflate(Beyond, Beyond);
}

// A bar from -5000 to 150 in a plot 200 high is cut to -100 to 150. One far outside still takes an
// element, with no size, so that the caller has a bar to style.
const Ref<platform::Border>& XYChartPlotter::AddBar(PlotLayer layer, const Rect& given) {
    // Only the part near the plot. Its frame stays outside.
    Rect place = given.Intersect(Surroundings());
    if (place.IsEmpty()) place = {};
    // The element may have served another bar before, so its size and place are all set anew.
    const auto& bar = bars.Next();
    bar->SetHorizontalAlignment(platform::HorizontalAlignment::Left);
    bar->SetVerticalAlignment(platform::VerticalAlignment::Top);
    bar->SetWidth(place.width);
    bar->SetHeight(place.height);
    ChartCanvas::SetX(*bar, place.x);
    ChartCanvas::SetY(*bar, place.y);
    Add(layer, bar);
    return bar;
}

void XYChartPlotter::AddMarker(Point position, const Ref<const platform::Style>& style) {
    // A marker a little outside may still reach into the plot; beyond 100 it is dropped.
    if (!Surroundings().Contains(position)) return;
    const auto& marker = markers.Next();
    marker->SetStyle(style);
    ShowGround(*marker, ChartMarker::BorderBrushProperty(), style, ground);
    ChartCanvas::SetX(*marker, position.x);
    ChartCanvas::SetY(*marker, position.y);
    Add(PlotLayer::Markers, marker);
}

void XYChartPlotter::AddLabel(PointLabel label) {
    // Labels are stricter than markers: their origin must lie in the plot itself. The labeler is
    // set only during Plot, so this must be called from there.
    if (Rect({}, plotSize).Contains(label.labelOrigin)) labeler->AddLabel(std::move(label));
}

Color XYChartPlotter::ColorOf(const XYSeriesBase& series) const {
    auto style = series.GetLegendMarkerStyle();
    const Value* fill = style ? style->In(chart.ActualTheme())->Find(ChartMarker::BackgroundProperty()) : nullptr;
    auto brush = fill ? base::As<platform::SolidColorBrush>(fill->Object()) : nullptr;
    // Black stands in if there is no style, no background in it, or a brush that is not of one
    // solid colour.
    return brush ? brush->Color() : platform::Colors::Black;
}

XYChartPlotter::Place XYChartPlotter::PlaceAmongBars(const SeriesPlot& plot) const {
    Place place{0, 0};
    // Stacked bars stand on one another, so each has the whole slot.
    if (plot.Series().StackKind() != XYSeriesStackKind::None) return {0, 1};
    for (const auto& other : plots) {
        // The index is the count of bars found before this plot. For bars A, line B and bars C on
        // one category axis, A gets 0, C gets 1, and the count is 2 for both.
        if (&other == &plot) place.index = place.count;
        bool isBeside = other.Series().MainPart() == SeriesPart::Bar && &other.CategoryAxis() == &plot.CategoryAxis() &&
                        other.Series().StackKind() == XYSeriesStackKind::None;
        place.count += isBeside;
    }
    return place;
}

}  // namespace veltramond::charts
