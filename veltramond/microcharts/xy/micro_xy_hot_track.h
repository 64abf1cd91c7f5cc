#pragma once

#include "veltramond/microcharts/names.h"

#include <string>
#include <vector>

namespace veltramond::platform {
class Border;
class ToolTip;
}  // namespace veltramond::platform

namespace veltramond::microcharts {

class MicroXYChart;
class MicroXYChartPlotter;
class MicroXYSeriesBase;

/// One row of the tip at the pointer, for the LegendItemTemplate of its series.
class MicroLegendItem : public Object {
    CLASS(MicroLegendItem, Object)
public:
    MicroLegendItem(std::u16string text, Ref<const platform::Style> markerStyle)
        : text(std::move(text)), markerStyle(std::move(markerStyle)) {}

    std::u16string Text() const { return text; }
    Ref<const platform::Style> MarkerStyle() const { return markerStyle; }

private:
    std::u16string text;
    Ref<const platform::Style> markerStyle;
};

/// Follows the pointer over a chart: a line through the data nearest to it, and a tip with the values that all series have
/// there. Belongs to its chart.
class MicroXYHotTrack {
public:
    MicroXYHotTrack(MicroXYChart& chart, MicroXYChartPlotter& plotter) : chart(chart), plotter(plotter) {}
    ~MicroXYHotTrack() { Stop(); }

    bool IsOn() const { return line != nullptr; }
    /// The pointer is here now, on the ground of the plot.
    void Update(Point position);
    /// The data have changed below the pointer.
    void Follow();
    void Stop();

private:
    struct Nearest;

    Nearest FindNearest(Point position) const;
    void ShowLine(const Nearest& nearest);
    void ShowTip(const Nearest& nearest);

    MicroXYChart& chart;
    MicroXYChartPlotter& plotter;
    Point lastPosition;
    Ref<platform::Border> line;
    Ref<platform::ToolTip> tip;
};

}  // namespace veltramond::microcharts
