/*
 * Divides the room of a chart among legend, axes and plot, and plots the series on the way. LayOut
 * does the work while measuring: the legend takes its part first, axes and plot then settle in a
 * few rounds, and the series are plotted before the axes are checked once more. Arranging hands
 * out the rectangles that LayOut left in the members, and lays out anew only for another size.
 * Axes and series both go by the chart's plotter, so it has to know the plot's size before either
 * is refreshed.
 */
#include "veltramond/charts/layout/chart_panel.h"

#include "veltramond/charts/clip_to_bounds.h"
#include "veltramond/charts/ground.h"
#include "veltramond/charts/layout/axis_visual.h"
#include "veltramond/charts/layout/chart_canvas.h"
#include "veltramond/charts/logical_children.h"
#include "veltramond/charts/measure_anew.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

#include <algorithm>
#include <cmath>

namespace veltramond::charts {

static constexpr double BetweenAxes = 5;

void ChartPanel::SetChart(XYChart* newChart) {
    chart = newChart;
    // Edges point to axes that the former chart's plotter owns, so they must not outlive the
    // change.
    edges.clear();
    // The plotter goes on with the same elements in another panel.
    for (const auto& layer : layers) {
        if (layer) layer->Show({});
    }
    Children().Clear();
    if (!chart) return;
    logicalGrid = Make<platform::Canvas>();
    background = Make<platform::Border>();
    grid = Make<GridVisual>(*chart);
    canvas = Make<platform::Grid>();
    for (auto& layer : layers) {
        layer = Make<ChartCanvas>();
        canvas->Children().Add(layer);
    }
    border = Make<platform::Border>();
    labeler = Make<DataPointLabeler>();
    legend = Make<Legend>();
    // From the back to the front; the axes lie below the labels.
    for (const Ref<platform::UIElement>& part :
         std::initializer_list<Ref<platform::UIElement>>{logicalGrid, background, grid, canvas, border, labeler, legend}) {
        Children().Add(part);
    }
}

// A chart has to be set before, since that is what makes the canvas these parts go into.
void ChartPanel::SetLogicalParts(const std::vector<Ref<platform::UIElement>>& parts) {
    SetLogicalChildren(*logicalGrid, parts);
}

// --- Layout

Size ChartPanel::MeasureOverride(Size available) {
    // The panel asks for all it is offered, and the chart fits itself into that.
    Size size = ui::SizeExtensions::GetNonInfiniteSize(available);
    if (chart) LayOut(size);
    return size;
}

Size ChartPanel::ArrangeOverride(Size finalSize) {
    if (!chart) return finalSize;
    // Places were worked out for the measured size. For another one everything is laid out again
    // before it is arranged.
    if (finalSize != laidOutSize) LayOut(finalSize);
    // The logical parts belong to the tree but get no room.
    logicalGrid->Arrange({});
    for (const Ref<platform::UIElement>& part :
         std::initializer_list<Ref<platform::UIElement>>{background, grid, canvas, border, labeler}) {
        part->Arrange(plot);
    }
    // Series end at the plot. The labels lie outside this canvas, so they may reach over the axes,
    // up to the edge of the panel.
    ClipToBounds(*canvas, plot.Size());
    ClipToBounds(*this, finalSize);
    for (const Edge& edge : edges) edge.visual->Arrange(edge.place);
    legend->Arrange(legendPlace);
    return finalSize;
}

void ChartPanel::OnRender(platform::DrawingSession& session) {
    Panel::OnRender(session);
    // Background and legend get their ground in LayOut, so a change that shows only while drawing
    // needs a new measure.
    if (chart && !IsOnGround(*chart, chart->Plotter().Ground())) InvalidateMeasure();
}

void ChartPanel::LayOut(Size size) {
    // First of all, since PlaceOfLegend and PlotBetweenEdges read it.
    laidOutSize = size;
    logicalGrid->Measure({});
    Rect room = MeasureLegend(size);
    XYChartPlotter& plotter = chart->Plotter();
    plotter.Prepare(room.Size());
    UpdateEdges();

    // The longest label decides how broad an axis is, and the room that is left how many there are: mostly one round does.
    constexpr int MostRounds = 3;
    // Begins as if the axes took nothing. In a room of 400 by 300 with axes of 40 and 30, the
    // first round gives 360 by 270. If the second gives the same, the axes were refreshed for just
    // this plot and the loop ends.
    plot = room;
    for (int round = 0; round < MostRounds; ++round) {
        plotter.SetPlotSize(plot.Size());
        RefreshEdges();
        Rect next = PlotBetweenEdges(room);
        if (next == plot) break;
        plot = next;
    }
    // The rounds may run out with a plot that the plotter has not been told of yet.
    plotter.SetPlotSize(plot.Size());
    Plot();
    RefreshEdges();
    // Room for labels moves the ticks, whose own labels may need more then.
    if (Rect next = PlotBetweenEdges(room).Intersect(plot); next != plot && !next.IsEmpty()) {
        plot = next;
        plotter.SetPlotSize(plot.Size());
        Plot();
        RefreshEdges();
    }
    // From here on the plot is final, and places that depend on it can be taken.
    PlaceEdges();
    grid->Refresh(plotter);
    legendPlace = PlaceOfLegend();

    background->SetBackground(plotter.Ground());
    ShowGround(*legend, Legend::BackgroundProperty(), legend->Style(), plotter.Ground());
    border->SetBorderBrush(chart->BorderBrush());
    border->SetBorderThickness(chart->BorderThickness());
    for (const Ref<platform::UIElement>& part :
         std::initializer_list<Ref<platform::UIElement>>{background, grid, canvas, border, labeler}) {
        part->Measure(plot.Size());
    }
}

Rect ChartPanel::MeasureLegend(Size size) {
    auto horizontal = chart->LegendHorizontalPosition();
    auto vertical = chart->LegendVerticalPosition();
    legend->SetVisibility(chart->IsLegendVisible() ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    if (chart->IsLegendVisible()) {
        auto style = chart->LegendStyle();
        // The style for outside is only a fallback: one set on the chart wins.
        if (!style && Legend::IsOutside(horizontal, vertical)) {
            auto outside = platform::ResourceDictionary::FindFor(*this, u"OutsideLegendStyle");
            if (outside) style = outside->As<Ref<const platform::Style>>();
        }
        legend->SetStyle(style);
        legend->SetOrientation(Legend::OrientationAt(vertical));
        legend->SetKeys(chart->LegendKeys());
    }
    MeasureAnew(*legend, size);
    constexpr Size Distance(16, 8);
    Rect room = Legend::RoomBeside(size, legend->DesiredSize(), Distance, horizontal, vertical);
    // A legend that would leave too little for the plot is not shown, and the chart gets the whole
    // size back.
    bool hasRoom = Legend::LeavesRoom(size, room);
    legend->ShowIf(hasRoom);
    return hasRoom ? room : Rect({}, size);
}

Rect ChartPanel::PlaceOfLegend() const {
    return Legend::BoundsIn(laidOutSize, plot, legend->DesiredSize(), chart->LegendHorizontalPosition(),
                            chart->LegendVerticalPosition());
}

/// Values keep clear of a legend that would cover them, at the side where that takes less.
platform::Thickness ChartPanel::RoomForLegend() const {
    auto horizontal = chart->LegendHorizontalPosition();
    auto vertical = chart->LegendVerticalPosition();
    if (!chart->IsLegendVisible() || Legend::IsOutside(horizontal, vertical)) return {};
    // From the panel's coordinates to those of the plot, which the plotter uses.
    Rect place = PlaceOfLegend().Offset({-plot.x, -plot.y});
    if (!chart->Plotter().HasValuesIn(place)) return {};
    constexpr double MostOfPlot = 0.5;
    // A legend in the middle cannot be avoided from the left or the right, so it counts as wide as
    // the plot and the other direction wins. In the middle both ways, both shares are 1 and no
    // room is kept.
    double width = horizontal == LegendHorizontalPosition::CenterInside ? plot.width : place.width;
    double height = vertical == LegendVerticalPosition::CenterInside ? plot.height : place.height;
    if (std::min(width / plot.width, height / plot.height) > MostOfPlot) return {};
    platform::Thickness room;
    // In a plot of 400 by 300, a legend of 100 by 60 at the top right takes 0.25 of the width but
    // 0.2 of the height, so the values move down by 60.
    if (height / plot.height <= width / plot.width) {
        (vertical == LegendVerticalPosition::TopInside ? room.top : room.bottom) = height;
    } else {
        (horizontal == LegendHorizontalPosition::LeftInside ? room.left : room.right) = width;
    }
    return room;
}

// Expects the plotter to have the plot's size without any room kept for labels. The first plotting
// tells how far labels reach out and where the values lie, which RoomForLegend asks for.
void ChartPanel::Plot() {
    XYChartPlotter& plotter = chart->Plotter();
    platform::Thickness excess = plotter.Plot(layers, *labeler);
    Rect former = plotter.PartOfValues();
    // Once more if the labels need more room than there is anyway, but never without any for the values.
    constexpr double MostOfPlot = 0.3;
    double width = plot.width * MostOfPlot;
    double height = plot.height * MostOfPlot;
    // Each side gives at most its share: labels that reach out by 200 at the left of a plot 400
    // wide get 120.
    platform::Thickness room(std::min(excess.left, width), std::min(excess.top, height), std::min(excess.right, width),
                             std::min(excess.bottom, height));
    plotter.SetPlotSize(plot.Size(), room + RoomForLegend());
    // If the values stay in the same part of the plot, the first plotting still holds.
    if (plotter.PartOfValues() != former) plotter.Plot(layers, *labeler);
    // The points may have moved under a pointer that stands still.
    ShowLabelsAtPointer();
}

// --- The pointer

void ChartPanel::MovePointer(std::optional<Point> position) {
    // Kept without a chart, too, so that the next plotting can use it.
    pointer = position;
    if (chart) ShowLabelsAtPointer();
}

void ChartPanel::ShowLabelsAtPointer() {
    if (pointer) {
        // The labeler reckons from the plot's corner: with the plot at 40, 10, a pointer at 100,
        // 50 is passed on as 60, 40.
        labeler->NotifyMouseMoved(*pointer - plot.Position());
    } else {
        labeler->NotifyMouseExited();
    }
}

// --- Axes

void ChartPanel::UpdateEdges() {
    std::vector<const XYAxisPlotterBase*> plotters;
    // The order of the axes is kept in the edges, and PlaceEdges goes by it.
    for (const auto* axes : {&chart->Plotter().XAxes(), &chart->Plotter().YAxes()}) {
        for (const auto& axis : *axes) plotters.push_back(axis.get());
    }
    // An axis keeps its visual as long as there is one for its direction.
    auto former = std::exchange(edges, {});
    for (const auto* plotter : plotters) {
        auto fits = [&](const Edge& edge) {
            return edge.visual && (dynamic_cast<XAxisVisual*>(edge.visual.get()) != nullptr) == plotter->IsXAxis();
        };
        auto place = std::ranges::find_if(former, fits);
        Ref<AxisVisual> visual;
        if (place != former.end()) {
            // Null marks the visual as taken, so that no second axis gets it and the loop at the
            // end does not remove it.
            visual = std::exchange(place->visual, nullptr);
        } else {
            visual = plotter->IsXAxis() ? Ref<AxisVisual>(Make<XAxisVisual>()) : Make<YAxisVisual>();
            // Right below the labels, and thus above the plot's border.
            Children().Insert(Children().IndexOf(*labeler), visual);
        }
        edges.push_back({visual, plotter});
    }
    for (const Edge& edge : former) {
        if (edge.visual) Children().Remove(*edge.visual);
    }
}

void ChartPanel::RefreshEdges() {
    for (Edge& edge : edges) edge.breadth = edge.visual->Refresh(*edge.plotter);
}

Rect ChartPanel::PlotBetweenEdges(const Rect& room) const {
    platform::Thickness taken;
    for (const Edge& edge : edges) {
        bool isFar = edge.plotter->Axis().Position() == AxisPosition::FarEdge;
        double& side = edge.plotter->IsXAxis() ? (isFar ? taken.top : taken.bottom) : (isFar ? taken.right : taken.left);
        // Axes of 40 and 30 at one edge take 40 + 5 + 30 = 75. The first one needs no gap.
        side += edge.breadth + (side > 0 ? BetweenAxes : 0);
    }
    // Labels at the ends of an axis stay inside the chart, too.
    for (const Edge& edge : edges) {
        bool isX = edge.plotter->IsXAxis();
        double& start = isX ? taken.left : taken.top;
        double& end = isX ? taken.right : taken.bottom;
        double behind = isX ? laidOutSize.width - room.Right() : laidOutSize.height - room.Bottom();
        // Overhang counts from the plot's start, so axes at that side may already make room for
        // it, as may a legend in front of the room. An overhang of 20 needs 20 if the room begins
        // at 0, but 5 if it begins at 15.
        start = std::max(start, std::ceil(edge.visual->OverhangAtStart() - (isX ? room.x : room.y)));
        end = std::max(end, std::ceil(edge.visual->OverhangAtEnd() - behind));
    }
    // In a room too small for its axes the plot becomes empty, but never negative.
    return {room.x + std::min(taken.left, room.width), room.y + std::min(taken.top, room.height),
            std::max(0.0, room.width - taken.Horizontal()), std::max(0.0, room.height - taken.Vertical())};
}

void ChartPanel::PlaceEdges() {
    // The last axis of an edge lies next to the plot.
    platform::Thickness outside(-BetweenAxes);
    // Starting at -5 puts the first axis met directly at the plot. For left axes of 40 and then
    // 30, the second begins 30 before the plot and the first 30 + 5 + 40 = 75 before it, just what
    // PlotBetweenEdges has set aside.
    for (auto edge = edges.rbegin(); edge != edges.rend(); ++edge) {
        double breadth = edge->breadth;
        bool isFar = edge->plotter->Axis().Position() == AxisPosition::FarEdge;
        if (edge->plotter->IsXAxis()) {
            double& distance = isFar ? outside.top : outside.bottom;
            distance += BetweenAxes;
            edge->place = {plot.x, isFar ? plot.y - distance - breadth : plot.Bottom() + distance, plot.width, breadth};
            distance += breadth;
        } else {
            double& distance = isFar ? outside.right : outside.left;
            distance += BetweenAxes;
            edge->place = {isFar ? plot.Right() + distance : plot.x - distance - breadth, plot.y, breadth, plot.height};
            distance += breadth;
        }
        edge->visual->Measure(edge->place.Size());
    }
}

}  // namespace veltramond::charts
