#pragma once

#include "veltramond/charts/xy_chart_plotter.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/panel.h"

#include <optional>
#include <vector>

namespace veltramond::charts {

class AxisVisual;
class GridVisual;
class Legend;

/// Lays out a chart: the plot with everything that lies over each other in it, the axes along its edges, the legend. It
/// plots while it is measured, since labels and legend say how much room is left.
class ChartPanel : public platform::Panel {
    CLASS(ChartPanel, platform::Panel)
public:
    /// The chart whose template this stands in; null when it has another one now.
    void SetChart(XYChart* newChart);
    /// Series and axes. They show nothing themselves.
    void SetLogicalParts(const std::vector<Ref<platform::UIElement>>& parts);
    /// Labels stay with the pointer, also when the chart plots anew under it. Null when it has left.
    void MovePointer(std::optional<Point> position);

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
    void OnRender(platform::DrawingSession& session) override;

private:
    /// One axis as it is shown.
    struct Edge {
        Ref<AxisVisual> visual;
        const XYAxisPlotterBase* plotter;
        double breadth = 0;
        Rect place = {};
    };

    void LayOut(Size size);
    Rect MeasureLegend(Size size);
    Rect PlaceOfLegend() const;
    platform::Thickness RoomForLegend() const;
    void UpdateEdges();
    void RefreshEdges();
    /// What the axes leave of the room.
    Rect PlotBetweenEdges(const Rect& room) const;
    void PlaceEdges();
    void Plot();
    void ShowLabelsAtPointer();

    XYChart* chart = nullptr;
    std::optional<Point> pointer;
    Size laidOutSize;
    Rect plot;
    Rect legendPlace;
    std::vector<Edge> edges;

    Ref<platform::Panel> logicalGrid;
    Ref<platform::Border> background;
    Ref<GridVisual> grid;
    Ref<platform::Panel> canvas;
    PlotLayers layers;
    Ref<platform::Border> border;
    Ref<DataPointLabeler> labeler;
    Ref<Legend> legend;
};

}  // namespace veltramond::charts
