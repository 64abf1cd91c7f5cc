/*
 * Paints stripes and lines behind the series at the ticks of the first X axis and the first Y
 * axis. Refresh copies the tick positions and asks for a new drawing, so OnRender needs no plotter
 * later; visibilities and brushes it reads from the chart as they are then. Stripes come first,
 * then minor lines, then major ones, each over what was drawn before.
 */
#include "veltramond/charts/layout/grid_visual.h"

#include "veltramond/charts/xy_chart.h"
#include "veltramond/charts/xy_chart_plotter.h"
#include "veltramond/platform/drawing/drawing_session.h"

#include <algorithm>
#include <cmath>

namespace veltramond::charts {
namespace {

// The directions are single bits, so one value can hold both.
template <class Visibility>
bool Has(Visibility set, bool isXAxis) {
    return (static_cast<int>(set) & static_cast<int>(isXAxis ? Visibility::X : Visibility::Y)) != 0;
}

}  // namespace

GridVisual::Ticks GridVisual::TicksOf(const std::vector<std::unique_ptr<XYAxisPlotterBase>>& axes) {
    Ticks ticks;
    if (axes.empty()) return ticks;
    for (const auto& tick : axes.front()->TickMajorPositions()) ticks.major.push_back(tick.position);
    for (const auto& tick : axes.front()->TickMinorPositions()) ticks.minor.push_back(tick.position);
    // DrawStripes goes from one tick to the next and needs them rising. For lines the order does
    // not matter, so minor ticks stay as they are.
    std::ranges::sort(ticks.major);
    return ticks;
}

void GridVisual::Refresh(const XYChartPlotter& plotter) {
    xTicks = TicksOf(plotter.XAxes());
    yTicks = TicksOf(plotter.YAxes());
    InvalidateRender();
}

void GridVisual::OnRender(platform::DrawingSession& session) {
    for (bool isXAxis : {true, false}) {
        const Ticks& ticks = isXAxis ? xTicks : yTicks;
        if (Has(chart.GridStripeVisibility(), isXAxis)) DrawStripes(session, ticks, isXAxis);
    }
    // Minor lines never lie over major ones.
    for (bool isXAxis : {true, false}) {
        const auto& ticks = (isXAxis ? xTicks : yTicks).minor;
        if (Has(chart.GridLineMinorVisibility(), isXAxis)) DrawLines(session, ticks, isXAxis, chart.GridLineMinorBrush());
    }
    for (bool isXAxis : {true, false}) {
        const auto& ticks = (isXAxis ? xTicks : yTicks).major;
        if (Has(chart.GridLineMajorVisibility(), isXAxis)) DrawLines(session, ticks, isXAxis, chart.GridLineMajorBrush());
    }
}

void GridVisual::DrawStripes(platform::DrawingSession& session, const Ticks& ticks, bool isXAxis) const {
    if (ticks.major.empty()) return;
    double length = isXAxis ? ActualWidth() : ActualHeight();
    // The stripe in front of the first tick is an alternating one.
    bool isAlternating = true;
    double start = 0;
    auto draw = [&](double end) {
        // Keeps stripes inside, and none runs backwards. With a length of 100 and ticks at 20 and
        // 60 they are 0 to 20 alternating, 20 to 60 plain, 60 to 100 alternating. A tick at 0
        // makes an empty first one, so the visible ones begin plain.
        end = std::clamp(end, start, length);
        Rect stripe = isXAxis ? Rect(start, 0, end - start, ActualHeight()) : Rect(0, start, ActualWidth(), end - start);
        session.FillRectangle(stripe, isAlternating ? chart.GridStripeAlternatingBrush() : chart.GridStripeBrush());
        isAlternating = !isAlternating;
        start = end;
    };
    for (double tick : ticks.major) draw(tick);
    // What lies behind the last tick.
    draw(length);
}

void GridVisual::DrawLines(platform::DrawingSession& session, const std::vector<double>& ticks, bool isXAxis,
                           const Ref<platform::Brush>& brush) const {
    double length = isXAxis ? ActualWidth() : ActualHeight();
    for (double tick : ticks) {
        // Beside its tick, which stays inside.
        double middle = std::min(std::floor(tick), length - 1) + 0.5;
        if (isXAxis) {
            session.DrawLine({middle, 0}, {middle, ActualHeight()}, brush);
        } else {
            session.DrawLine({0, middle}, {ActualWidth(), middle}, brush);
        }
    }
}

}  // namespace veltramond::charts
