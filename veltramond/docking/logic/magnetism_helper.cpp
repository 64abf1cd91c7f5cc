/*
 * Computes where a window goes when it is moved or resized near others, and brings windows back
 * into a working area. Moving and resizing offer candidate lines to a Pull, which keeps the
 * nearest; only windows that lie beside the source across the axis in question take part.
 * SnapToBounds works apart from that, on one axis at a time. Nothing is stored between calls, and
 * window sizes never change here.
 */
#include "veltramond/docking/logic/magnetism_helper.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {
namespace {

/// The nearest place wins, and the first among equals.
class Pull {
public:
    // The snap distance is the first distance to beat, and the place is where the window stays if
    // nothing beats it. A snap distance of 0 therefore turns snapping off.
    Pull(double snapDistance, double place) : distance(snapDistance), place(place) {}

    /// When this edge is near that line, the window goes to the place.
    void Try(double edge, double line, double newPlace) {
        double newDistance = std::abs(edge - line);
        if (!(newDistance < distance)) return;
        distance = newDistance;
        place = newPlace;
    }
    double Place() const { return place; }

private:
    double distance;
    double place;
};

/// Whether two lengths lie beside each other, or nearly.
bool Overlap(double start, double end, double otherStart, double otherEnd, double snap) {
    // With a snap of 10, a window from 100 to 200 still counts as beside one that ends at 92,
    // since 92 + 10 - 1 is 101.
    return otherEnd + snap - 1 > start && end > otherStart - snap;
}

bool OverlapVertically(const Rect& bounds, const Rect& other, double snap) {
    return Overlap(bounds.Top(), bounds.Bottom(), other.Top(), other.Bottom(), snap);
}

bool OverlapHorizontally(const Rect& bounds, const Rect& other, double snap) {
    return Overlap(bounds.Left(), bounds.Right(), other.Left(), other.Right(), snap);
}

/// Enough of the length stays within the area.
double SnapToLength(double start, double length, double areaStart, double areaLength, double least) {
    double areaEnd = areaStart + areaLength;
    // Take an area from 0 to 1000, a length of 300 and a least of 20. A start of 1200 is wholly
    // outside and becomes 700, fully visible; 990 shows too little and becomes 980. On the other
    // side, -500 becomes 0 and -290 becomes -280.
    if (start >= areaEnd) {
        start = areaEnd - length;
    } else if (start + length > areaEnd && start + least > areaEnd) {
        start = areaEnd - least;
    }
    if (start >= areaStart) return start;
    double end = start + length;
    if (end <= areaStart) return areaStart;
    return end - least < areaStart ? areaStart + least - length : start;
}

}  // namespace

Rect MagnetismHelper::GetMagneticMoveLocation(const Settings& settings, const std::vector<const IBoundsProvider*>& windows,
                                              const IBoundsProvider& sourceWindow, const Rect& sourceBounds) {
    double gap = std::max(0.0, settings.gapDistance);
    double snap = std::max(0.0, settings.snapDistance);
    const auto& source = sourceBounds;
    Pull x(snap, source.x);
    Pull y(snap, source.y);
    for (const auto* window : windows) {
        if (!window || window == &sourceWindow) continue;
        auto other = window->Bounds();
        auto pull = [gap](Pull& axis, double start, double length, double otherStart, double otherEnd) {
            double end = start + length;
            axis.Try(start, otherStart, otherStart);
            axis.Try(start, otherEnd + gap, otherEnd + gap);
            // The place is always a start, so an end that snaps has the length taken off. With a
            // gap of 5 and a width of 100, an end at 390 near a window starting at 400 snaps to
            // 395, which gives 295.
            axis.Try(end, otherStart - gap, otherStart - length - gap);
            axis.Try(end, otherEnd, otherEnd - length);
        };
        // Both axes are judged by the unsnapped source bounds, so a snap on one does not affect
        // the other.
        if (OverlapVertically(source, other, snap)) pull(x, source.x, source.width, other.Left(), other.Right());
        if (OverlapHorizontally(source, other, snap)) pull(y, source.y, source.height, other.Top(), other.Bottom());
    }
    return {{x.Place(), y.Place()}, source.Size()};
}

double MagnetismHelper::GetMagneticResizeLocation(const Settings& settings,
                                                  const std::vector<const IBoundsProvider*>& windows,
                                                  const IBoundsProvider& sourceWindow, const Rect& sourceBounds,
                                                  double location, Side side) {
    double gap = std::max(0.0, settings.gapDistance);
    double snap = std::max(0.0, settings.snapDistance);
    Pull pull(snap, location);
    for (const auto* window : windows) {
        if (!window || window == &sourceWindow) continue;
        auto other = window->Bounds();
        bool isHorizontal = side == Side::Left || side == Side::Right;
        bool isBeside =
            isHorizontal ? OverlapVertically(sourceBounds, other, snap) : OverlapHorizontally(sourceBounds, other, snap);
        if (!isBeside) continue;
        double start = isHorizontal ? other.Left() : other.Top();
        double end = isHorizontal ? other.Right() : other.Bottom();
        // A leading edge lines up with the other's start or stays a gap behind its end; a trailing
        // edge stays a gap before the start or lines up with the end. With a gap of 5 and a snap
        // of 10, a leading edge at 207 beside a window from 0 to 200 goes to 205.
        double first = IsLeading(side) ? start : start - gap;
        double second = IsLeading(side) ? end + gap : end;
        pull.Try(location, first, first);
        pull.Try(location, second, second);
    }
    return pull.Place();
}

Rect MagnetismHelper::SnapToBounds(const Rect& bounds, const Rect& workingArea, double thresholdLength) {
    // An area without extent gives nothing to snap to, so the bounds come back as they are.
    if (workingArea.width <= 0 || workingArea.height <= 0) return bounds;
    double least = std::max(20.0, thresholdLength);
    return {SnapToLength(bounds.x, bounds.width, workingArea.x, workingArea.width, least),
            SnapToLength(bounds.y, bounds.height, workingArea.y, workingArea.height, least), bounds.width, bounds.height};
}

}  // namespace veltramond::docking
