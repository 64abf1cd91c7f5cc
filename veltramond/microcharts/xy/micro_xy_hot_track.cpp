/*
 * Finds the data nearest to the pointer and shows them with a line on the panel and a tip beside
 * the chart. Update does it all: FindNearest picks a category by the axis of the first plotted
 * series, then ShowLine and ShowTip make their elements or move those already there. The line also
 * serves as the sign that tracking is on. Follow repeats the last position after a new plot, and
 * Stop removes both elements, so that the next Update starts afresh.
 */
#include "veltramond/microcharts/xy/micro_xy_hot_track.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/microcharts/xy/micro_xy_chart.h"
#include "veltramond/platform/controls/tool_tip.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/data/double_extensions.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

/// The place of some data that the pointer is nearest to.
struct MicroXYHotTrack::Nearest {
    std::vector<Ref<MicroXYSeriesBase>> series;  // all that are measured by the same axis
    bool isHorizontal = true;
    // Stays Missing when no point can be shown, which Update takes as the sign to stop.
    double category = plotting::Missing;
    // Along the axis of the categories, in the coordinates of the panel.
    double position = 0;
};

static double CategoryOf(const plotting::XYDataPoint& point, bool isHorizontal) {
    return isHorizontal ? point.xValueResolved : point.yValueResolved;
}

MicroXYHotTrack::Nearest MicroXYHotTrack::FindNearest(Point position) const {
    Nearest nearest;
    if (plotter.Series().empty()) return nearest;
    const auto& first = *plotter.Series().front();
    nearest.isHorizontal = first.LogicalOrientation() == platform::Orientation::Horizontal;
    auto typeOf = [&](const MicroXYSeriesBase& series) {
        return nearest.isHorizontal ? series.DataPoints()->XType() : series.DataPoints()->YType();
    };
    // The first plotted series sets orientation and type; series that differ in either are passed
    // over, since their categories cannot be measured by this axis.
    const Type* type = typeOf(first);
    const auto* axis = nearest.isHorizontal ? plotter.GetXAxis(type) : plotter.GetYAxis(type);
    if (!axis) return nearest;

    // Distances are compared as values of the axis, not as pixels.
    double pointed = axis->GetValue(nearest.isHorizontal ? position.x : position.y);
    double leastDistance = platform::Infinity;
    for (const auto& series : plotter.Series()) {
        if (series->LogicalOrientation() != first.LogicalOrientation() || typeOf(*series) != type) continue;
        // Added before its points are looked at, so a series may be listed that has nothing at the
        // category found. MakeRow returns null for it.
        nearest.series.push_back(series);
        for (const auto& point : *series->DataPoints()) {
            double category = CategoryOf(point, nearest.isHorizontal);
            double place = axis->GetPosition(category);
            // A point beyond the limits of the axis is not drawn, so it must not win even if it is
            // the nearest.
            bool isShown = !point.IsMissing() && place >= axis->Start() && place <= axis->End();
            double distance = std::abs(category - pointed);
            // The first of two equally near points stays. Pointed at 2.5 with categories 2 and 3,
            // 2 is taken at distance 0.5, and 3 is no nearer.
            if (!isShown || distance >= leastDistance) continue;
            leastDistance = distance;
            nearest.category = category;
            nearest.position = place;
        }
    }
    return nearest;
}

void MicroXYHotTrack::Update(Point position) {
    // Kept for Follow, which has no pointer event to ask.
    lastPosition = position;
    Nearest nearest = FindNearest(position);
    if (std::isnan(nearest.category)) return Stop();
    ShowLine(nearest);
    ShowTip(nearest);
}

void MicroXYHotTrack::Follow() {
    if (IsOn()) Update(lastPosition);
}

void MicroXYHotTrack::ShowLine(const Nearest& nearest) {
    constexpr double Width = 3;
    static const auto black = Make<platform::SolidColorBrush>(platform::Colors::Black);
    static const auto edge = Make<platform::SolidColorBrush>(platform::Colors::Gray);
    if (!line) {
        line = Make<platform::Border>();
        line->SetBackground(black);
        line->SetBorderBrush(edge);
        // Otherwise the line would lie under the pointer and catch its events.
        line->SetIsHitTestVisible(false);
        platform::Canvas::SetZIndex(*line, 1'000'000'000);
        plotter.Surface().Panel()->Children().Add(line);
    }
    Size room = plotter.Room();
    double length = nearest.isHorizontal ? room.width : room.height;
    // One pixel back, so that the black middle of the three covers the position and the gray
    // borders lie beside it. In a room of 120 the start is held between 0 and 117; the outer max
    // gives 0 in a room narrower than the line.
    double start = std::max(0.0, std::min(nearest.position - 1, length - Width));
    line->SetBorderThickness(nearest.isHorizontal ? platform::Thickness(1, 0, 1, 0) : platform::Thickness(0, 1, 0, 1));
    line->SetWidth(nearest.isHorizontal ? Width : room.width);
    line->SetHeight(nearest.isHorizontal ? room.height : Width);
    plotter.Surface().MoveTo(*line, nearest.isHorizontal ? Point(start, 0) : Point(0, start));
}

/// What a series has at a category, or null.
static Ref<platform::UIElement> MakeRow(const MicroXYSeriesBase& series, double category, bool isHorizontal,
                                        const Ref<MicroSeriesStyleSelector>& selector) {
    const auto& points = *series.DataPoints();
    // Categories of different series may differ by rounding, so they are not compared exactly.
    auto point = std::ranges::find_if(points, [&](const auto& each) {
        return !each.IsMissing() && ui::DoubleExtensions::IsEffectivelyEqual(CategoryOf(each, isHorizontal), category);
    });
    if (point == points.end()) return nullptr;
    Value x = points.XValue(*point);
    // In the format, 0 is the value and 1 the category in either orientation, 2 and 3 are X and Y,
    // and 5 is the description. For a horizontal series with X 3 and Y 7, "{1}: {0}" gives "3: 7".
    Value y = points.YValue(*point);
    auto text = base::FormatComposite(series.LegendStringFormat(),
                                      {isHorizontal ? y : x, isHorizontal ? x : y, x, y, nullptr, series.Description()},
                                      base::Culture::Current());
    auto markerStyle = series.LegendMarkerStyle();
    // The selector is offered the series' own style and has the last word.
    if (selector) markerStyle = selector->SelectLegendMarkerStyle(series, markerStyle);
    auto row = Make<platform::ContentPresenter>();
    row->SetContentTemplate(series.LegendItemTemplate());
    row->SetContent(Make<MicroLegendItem>(std::move(text), std::move(markerStyle)));
    return row;
}

void MicroXYHotTrack::ShowTip(const Nearest& nearest) {
    constexpr double Distance = 4;  // from the chart, on either side
    auto rows = Make<platform::StackPanel>();
    for (const auto& series : nearest.series) {
        auto row = MakeRow(*series, nearest.category, nearest.isHorizontal, plotter.SeriesStyleSelector());
        if (row) rows->Children().Add(row);
    }
    if (!tip) {
        tip = Make<platform::ToolTip>();
        tip->SetOwner(chart);
        tip->SetMargin(nearest.isHorizontal ? platform::Thickness(0, Distance, 0, Distance)
                                            : platform::Thickness(Distance, 0, Distance, 0));
        tip->SetPlacement(nearest.isHorizontal ? platform::PlacementMode::Top : platform::PlacementMode::Right);
    }
    tip->SetContent(rows);
    tip->SetIsOpen(true);
    // DesiredSize is read below and must be that of the new rows.
    tip->UpdateLayout();
    // Its middle lies at the line.
    Point line = plotter.Surface().Panel()->TransformToVisual(&chart).Transform({nearest.position, nearest.position});
    // The position was passed as both coordinates, as only the one along the categories is used.
    // With line.x at 40 and a tip 30 wide, the offset is 40 + 0.5 - 15 = 25.5.
    if (nearest.isHorizontal) {
        tip->SetHorizontalOffset(line.x + 0.5 - tip->DesiredSize().width / 2);
    } else {
        tip->SetVerticalOffset(line.y + 0.5 - tip->DesiredSize().height / 2);
    }
}

// May be called when nothing is shown, as every step checks for null. Clearing the line turns IsOn
// false.
void MicroXYHotTrack::Stop() {
    if (tip) tip->SetIsOpen(false);
    tip = nullptr;
    if (line && plotter.Surface().Panel()) plotter.Surface().Panel()->Children().Remove(*line);
    line = nullptr;
}

}  // namespace veltramond::microcharts
