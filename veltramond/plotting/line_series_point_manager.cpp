/*
 * Gathers screen points in runs, then builds one figure for each run: open for the line, closed
 * for the area. Points are added first; the outlines can then be made repeatedly, as both methods
 * work on copies. Steps are spelled out while points are added, so they are connected later by
 * plain straight lines. Within a run, points and bottoms stay equal in number.
 */
#include "veltramond/plotting/line_series_point_manager.h"

#include "veltramond/plotting/canonical_spline.h"
#include "veltramond/plotting/fixed_geometry.h"

#include <algorithm>
#include <cmath>

namespace veltramond::plotting {
namespace {

/// Goes on from the first point to all others.
void Connect(platform::CanvasPathBuilder& builder, std::span<const Point> points, XYSeriesLineKind lineKind) {
    // The figure must already have begun at the first point, and there must be one: subspan(1)
    // needs a span that is not empty.
    if (lineKind == XYSeriesLineKind::Spline) {
        for (const auto& segment : CanonicalSpline::CreateSegments(points)) {
            builder.AddCubicBezier(segment.controlPoint1, segment.controlPoint2, segment.end);
        }
    } else {
        for (Point point : points.subspan(1)) builder.AddLine(point);
    }
}

/// The painter makes upright lines sharp, and the whole outline as thick as whole pixels. In steps that is right; a slanted
/// line would be thicker than others because two of its values are equal.
void LeanUprightParts(std::span<Point> points) {
    constexpr double Lean = 0.005;
    for (size_t i = 1; i < points.size(); ++i) {
        // The comparison is with the neighbour as already moved, so shifts do not add up: x values
        // of 10, 10, 10 become 10, 10.005, 10.
        if (std::abs(points[i].x - points[i - 1].x) < Lean / 2) points[i].x += Lean;
        if (std::abs(points[i].y - points[i - 1].y) < Lean / 2) points[i].y += Lean;
    }
}

}  // namespace

void LineSeriesPointManager::AddPoint(Point point, double bottom) {
    // A run is made only when a point arrives, so gaps at the start or in a row leave no empty
    // runs behind.
    if (!isRunOpen) runs.emplace_back();
    isRunOpen = true;
    auto& [points, bottoms] = runs.back();
    // A step first goes across at the old height: (0, 5) and (10, 8) become (0, 5), (10, 5), (10,
    // 8). The bottoms get a matching corner.
    if (lineKind == XYSeriesLineKind::Step && !points.empty()) {
        points.push_back({point.x, points.back().y});
        bottoms.push_back({point.x, bottoms.back().y});
    }
    points.push_back(point);
    bottoms.push_back({point.x, bottom});
}

void LineSeriesPointManager::AddGap() {
    isRunOpen = false;
}

Ref<platform::Geometry> LineSeriesPointManager::CreateLine(double offset, double dotSize) const {
    platform::CanvasPathBuilder builder;
    bool isEmpty = true;
    for (const auto& run : runs) {
        auto points = run.points;
        for (Point& point : points) point.y += offset;
        // The offset is applied to x as well. A lone point (10, 20) with offset 0.5 and size 4
        // becomes a line from (8.5, 20.5) to (12.5, 20.5).
        if (points.size() == 1 && dotSize > 0) {
            // The stroke makes it as high as it is wide.
            Point middle = points.front() + Point{offset, 0};
            points = {middle - Point{dotSize / 2, 0}, middle + Point{dotSize / 2, 0}};
        }
        if (points.size() < 2) continue;
        if (lineKind == XYSeriesLineKind::Normal) LeanUprightParts(points);
        builder.BeginFigure(points.front());
        Connect(builder, points, lineKind);
        builder.EndFigure(false);
        isEmpty = false;
    }
    return isEmpty ? nullptr : Make<FixedGeometry>(builder.Build());
}

Ref<platform::Geometry> LineSeriesPointManager::CreateArea(double dotSize) const {
    platform::CanvasPathBuilder builder;
    bool isEmpty = true;
    for (const auto& run : runs) {
        auto [points, bottoms] = run;
        if (points.size() == 1 && dotSize > 0) {
            // On whole pixels, inside the area that it would be.
            Point corner = points.front() - Point{(dotSize - 1) / 2, 0};
            double height = bottoms.front().y < corner.y ? -dotSize : dotSize;
            points = {corner, corner + Point{dotSize, 0}};
            bottoms = {corner + Point{0, height}, corner + Point{dotSize, height}};
        }
        if (points.size() < 2) continue;
        builder.BeginFigure(points.front());
        Connect(builder, points, lineKind);
        // The figure runs forward along the points, crosses to the last bottom and comes back in
        // reverse. Closing it adds the edge at the start.
        std::vector<Point> wayBack(bottoms.rbegin(), bottoms.rend());
        // A level bottom needs only its two ends, however many points the run has.
        bool isFlat = std::ranges::all_of(wayBack, [&](Point point) { return point.y == wayBack.front().y; });
        if (isFlat) wayBack = {wayBack.front(), wayBack.back()};
        builder.AddLine(wayBack.front());
        Connect(builder, wayBack, lineKind);
        builder.EndFigure(true);
        isEmpty = false;
    }
    return isEmpty ? nullptr : Make<FixedGeometry>(builder.Build());
}

}  // namespace veltramond::plotting
