/*
 * Turns the visible series and the ranges of a chart into shapes on its surface, in passes that
 * build on each other. The series are prepared first and bring the axes, one for each type of
 * value; then ranges are added, the margin is found and the axes get their places. Only after that
 * can positions be asked for, so ranges, series and baseline are plotted last. Axes, stacks and
 * the list of plotted series are built anew by each preparation, and the hot track reads them
 * between plots.
 */
#include "veltramond/microcharts/xy/micro_xy_chart_plotter.h"

#include "veltramond/microcharts/primitives/plot_shapes.h"
#include "veltramond/microcharts/xy/micro_xy_chart.h"
#include "veltramond/platform/windows/native_window.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/platform/windows/window.h"
#include "veltramond/plotting/thickness_helper.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

using platform::Orientation;
using plotting::DataTypeHelper;

void MicroXYChartPlotter::Plot(Size newRoom) {
    room = newRoom;
    PrepareSeries(true);
    // Whether the stacks meet is known only from prepared points, so the first pass assumes it and
    // a second one replaces it if that was wrong.
    if (!DoStacksMeet()) PrepareSeries(false);
    for (const auto& range : chart.Ranges()) {
        // A horizontal range lies between values of Y, so the Y axes hear of it. This comes before
        // FindMargin and PlaceAxes, which read the axes.
        for (auto& axis : range->Orientation() == Orientation::Horizontal ? yAxes : xAxes) axis.AddRange(*range);
    }
    margin = FindMargin();
    PlaceAxes();
    for (const auto& range : chart.Ranges()) range->PlotRange(*this);
    for (const auto& series : plotted) series->PlotSeries(*this);
    if (chart.IsAxisBaselineVisible()) PlotBaseline();
}

Ref<MicroSeriesStyleSelector> MicroXYChartPlotter::SeriesStyleSelector() const {
    return chart.SeriesStyleSelector();
}

// --- Axes

void MicroXYChartPlotter::PrepareSeries(bool areStacksAggregated) {
    // A second pass must not add to the stacks and axes of the first.
    xAxes.clear();
    yAxes.clear();
    stacks.clear();
    plotted.clear();
    for (const auto& series : chart.Series()) {
        if (series->Visibility() != platform::Visibility::Visible) continue;
        auto kind = series->StackKind();
        auto orientation = series->LogicalOrientation();
        // Series share a stack only if both kind and orientation agree. A map leaves its entries
        // where they are, so the pointer holds while others are added.
        auto* stack = kind == MicroXYSeriesStackKind::None ? nullptr : &stacks[{kind, orientation}];
        // A series without a stack gets true in both passes.
        series->PrepareSeries(*this, stack, areStacksAggregated || !stack);
        if (series->DataPoints()->Count() == 0) continue;
        plotted.push_back(series);
        // Percentages belong to the axis of the values: Y for a horizontal series, X for a
        // vertical one.
        const auto* shares = kind == MicroXYSeriesStackKind::Percentage ? stack : nullptr;
        bool isHorizontal = orientation == Orientation::Horizontal;
        AddToAxis(xAxes, *series, series->DataPoints()->XType(), isHorizontal ? nullptr : shares);
        AddToAxis(yAxes, *series, series->DataPoints()->YType(), isHorizontal ? shares : nullptr);
    }
}

bool MicroXYChartPlotter::DoStacksMeet() const {
    auto stackOf = [](const auto& series) {
        std::optional stack(std::pair(series->StackKind(), series->LogicalOrientation()));
        return stack->first == MicroXYSeriesStackKind::None ? std::nullopt : stack;
    };
    return plotting::DoStacksMeet(
        plotted, stackOf, [](const auto& series) -> const auto& { return *series->DataPoints(); });
}

void MicroXYChartPlotter::AddToAxis(Axes& axes, const MicroXYSeriesBase& series, const Type* type,
                                    const plotting::XYStack* shares) {
    if (!type || !DataTypeHelper::AxisTypeOf(*type)) return;
    // Types are compared by address. Two series of the same type share an axis; one of another
    // type brings a further axis over the same area.
    auto axis = std::ranges::find(axes, type, [](const auto& known) { return &known.ValueType(); });
    if (axis == axes.end()) {
        bool isXAxis = &axes == &xAxes;
        axes.emplace_back(*type, isXAxis, isXAxis ? chart.XAxisMinimum() : chart.YAxisMinimum(),
                          isXAxis ? chart.XAxisMaximum() : chart.YAxisMaximum(), chart.AxisBaselineValue(),
                          chart.View() ? chart.View()->Window().Native().Scale() : 1);
        // Adding may move the whole vector, so the iterator found above can no longer be used.
        axis = std::prev(axes.end());
    }
    axis->AddSeries(series);
    if (shares) axis->AddPercentageStack(*shares);
}

platform::Thickness MicroXYChartPlotter::FindMargin() const {
    platform::Thickness widest;
    for (const auto& series : plotted) {
        widest = plotting::ThicknessHelper::Max(widest, series->GetMinimumMargin());
    }
    if (!chart.IsAxisBaselineVisible()) return widest;
    // A line along the edge takes a pixel of its own.
    bool isAtBottom = std::ranges::any_of(yAxes, [](const auto& axis) { return axis.Baseline() == axis.Minimum(); });
    // Only these two edges need the extra pixel. The baseline is drawn half a pixel beyond its
    // position, which at the bottom or right falls outside the data and at the top or left inside
    // them.
    bool isAtRight = std::ranges::any_of(xAxes, [](const auto& axis) { return axis.Baseline() == axis.Maximum(); });
    if (isAtBottom) widest.bottom = std::max(1.0, widest.bottom);
    if (isAtRight) widest.right = std::max(1.0, widest.right);
    return widest;
}

void MicroXYChartPlotter::PlaceAxes() {
    // The data come first where there is no room for more.
    if (margin.Horizontal() >= room.width) margin.left = margin.right = 0;
    if (margin.Vertical() >= room.height) margin.top = margin.bottom = 0;
    Size data = margin.Inside(room);
    // Each axis gets the size that the one before it has left. As the area starts at the left and
    // top margins, what is taken off stays free at the right and bottom.
    for (const auto& axis : xAxes) data.width = axis.GetOptimalSize(data.width);
    for (const auto& axis : yAxes) data.height = axis.GetOptimalSize(data.height);
    area = {margin.left, margin.top, data.width, data.height};
    for (auto& axis : xAxes) axis.SetPlace(area.x, area.width);
    for (auto& axis : yAxes) axis.SetPlace(area.y, area.height);
}

// A null type matches no axis. The pointer leads into the vector and is good only until the series
// are prepared again.
const MicroXYAxis* MicroXYChartPlotter::Find(const Axes& axes, const Type* type) {
    auto axis = std::ranges::find(axes, type, [](const auto& known) { return &known.ValueType(); });
    return axis == axes.end() ? nullptr : &*axis;
}

double MicroXYChartPlotter::FindPosition(const Axes& axes, const Value& value, double edge) {
    for (const auto& axis : axes) {
        // NaN says that this axis cannot hold the value, so the next one is tried.
        double number = DataTypeHelper::ToNumber(axis.ValueType(), value);
        if (!std::isnan(number)) return axis.GetPosition(number);
    }
    return edge;
}

// --- Shapes

void MicroXYChartPlotter::AddPath(const Ref<platform::Geometry>& outline, const Ref<const platform::Style>& style,
                                  Layer layer, const Rect& visible) {
    if (outline && style) surface.Add<PlotPath>(style, layer).Show(outline, visible.Intersect(Rect({}, room)));
}

void MicroXYChartPlotter::AddMarker(Point place, const Ref<const platform::Style>& style) {
    // The edges count as inside, so a marker on a limit is drawn and may reach into the margin. A
    // place with NaN fails the comparisons and is left out.
    bool isInside = place.x >= area.Left() && place.x <= area.Right() && place.y >= area.Top() && place.y <= area.Bottom();
    if (isInside) surface.AddMarker(place, style, MarkerLayer);
}

void MicroXYChartPlotter::PlotBaseline() {
    if (plotted.empty()) return;
    // There is one baseline at most: the first plotted series decides its direction and its axis.
    const auto& first = *plotted.front();
    bool isHorizontal = first.LogicalOrientation() == Orientation::Horizontal;
    const auto* axis = isHorizontal ? GetYAxis(first.DataPoints()->YType()) : GetXAxis(first.DataPoints()->XType());
    if (!axis) return;
    double place = axis->GetPosition(axis->Baseline());
    if (place < axis->Start() || place > axis->End()) return;

    place += 0.5;  // the middle of its pixels
    // The line crosses the margins too. At position 15 it is centred on 15.5 and fills the pixel
    // from 15 to 16, which may lie in the margin; so it is cut to the room below and not to the
    // data area.
    auto line = isHorizontal ? MakeOutline({{{0, place}, {area.Right() + margin.right, place}}})
                             : MakeOutline({{{place, 0}, {place, area.Bottom() + margin.bottom}}});
    AddPath(line, chart.AxisBaselineStyle(), AxisBaselineLayer, Rect({}, room));
}

}  // namespace veltramond::microcharts
