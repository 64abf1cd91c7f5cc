/*
 * Works out where the texts of a pie's slices stand, in the coordinates of the panel. RoomBeside
 * and LongestBeside need nothing but the sizes and slices of the labels, so they can be asked
 * before the pie has a place. Place needs the radii in each label as well; it writes the bounds,
 * and hides what finds no room. TetherOf reads those bounds, so it comes after Place. Directions
 * are turns: 0 is the top, 0.25 the right, and so on clockwise.
 */
#include "veltramond/charts/pies/pie_labels.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace veltramond::charts {
namespace {

constexpr double TetherLength = 10;  // away from the slice, then to the side
constexpr double TetherMargin = 5;   // in front of the text
constexpr double ColumnDistance = 24;
constexpr double BetweenLabels = 2;

/// Whether all of a label lies on its slice.
bool Fits(const PieLabel& label, const PiePlace& pie) {
    // Tries nine points: the corners, the middles of the edges and the centre.
    const Rect& bounds = label.bounds;
    for (double x : {bounds.x, bounds.Center().x, bounds.Right()}) {
        for (double y : {bounds.y, bounds.Center().y, bounds.Bottom()}) {
            Point way = Point{x, y} - pie.center;
            double distance = std::hypot(way.x, way.y);
            double turn = std::atan2(way.x, -way.y) / (2 * std::numbers::pi);
            // atan2 gives turns from -0.5 to 0.5, while slices count from 0 to 1. A point straight
            // to the left has -0.25; for a slice from 0.6 to 0.9 it becomes 0.75 and lies within.
            // The tolerance keeps a point on the starting edge from going once around and past the
            // end.
            if (turn < label.slice->start - 1e-9) turn += 1;
            if (distance < label.innerRadius || distance > label.outerRadius || turn > label.slice->End()) return false;
        }
    }
    return true;
}

void PlaceInside(PieLabel& label, const PiePlace& pie) {
    // A wedge is broadest at its end.
    double distance = label.innerRadius > 0 ? (label.innerRadius + label.outerRadius) / 2 : label.outerRadius * 2 / 3;
    // A single slice without a hole has no direction of its own, so its text goes to the centre.
    bool isWhole = label.slice->percentage >= 1 && label.innerRadius == 0;
    Point middle = isWhole ? pie.center : pie.At(label.slice->Middle(), distance);
    label.bounds = Rect({middle.x - label.size.width / 2, middle.y - label.size.height / 2}, label.size);
    label.isHidden = label.isKeptInside && !Fits(label, pie);
}

void PlaceColumn(std::vector<PieLabel*> column, const PiePlace& pie, double height) {
    double needed = 0;
    for (const auto* label : column) needed += label->size.height + BetweenLabels;
    std::ranges::sort(column, {}, [](const PieLabel* label) { return label->slice->percentage; });
    // The last gap doesn't count. Three labels of 20 need 64; in a height of 50 the one with the
    // smallest share goes, and the other two need 42.
    while (!column.empty() && needed - BetweenLabels > height) {
        needed -= column.front()->size.height + BetweenLabels;
        column.front()->isHidden = true;
        column.erase(column.begin());
    }

    std::ranges::sort(column, {}, [&](const PieLabel* label) { return pie.At(label->slice->Middle(), pie.radius).y; });
    double top = 0;
    // From the top down, each label moves below the one before. Two of 20 that want to start at 30
    // and 40 get 30 and 52.
    for (auto* label : column) {
        double middle = pie.At(label->slice->Middle(), label->outerRadius + TetherLength).y;
        double x = label->IsOnRight() ? pie.center.x + pie.radius + ColumnDistance + TetherMargin
                                      : pie.center.x - pie.radius - ColumnDistance - TetherMargin - label->size.width;
        label->bounds = Rect({x, std::max(top, middle - label->size.height / 2)}, label->size);
        top = label->bounds.Bottom() + BetweenLabels;
    }
    // What was pushed out at the bottom pushes back.
    double bottom = height;
    // In a height of 70 the same two end at 50 and 28. Since the column was cut to fit the height,
    // this cannot push the first one above 0.
    for (auto label = column.rbegin(); label != column.rend(); ++label) {
        Rect& bounds = (*label)->bounds;
        bounds.y = std::min(bounds.y, bottom - bounds.height);
        bottom = bounds.y - BetweenLabels;
    }
}

/// From a point to the nearest of a line.
double DistanceTo(Point point, Point start, Point end) {
    Point way = end - start;
    Point toPoint = point - start;
    double length = way.x * way.x + way.y * way.y;
    // Clamped, so that beyond either end the distance is that to the end point. A line of no
    // length counts as its start.
    double part = length > 0 ? std::clamp((toPoint.x * way.x + toPoint.y * way.y) / length, 0.0, 1.0) : 0;
    return std::hypot(toPoint.x - part * way.x, toPoint.y - part * way.y);
}

}  // namespace

Point PiePlace::At(double turn, double distance) const {
    double angle = turn * 2 * std::numbers::pi;
    // y grows downwards, hence the minus: turn 0 lies above the centre.
    return {center.x + distance * std::sin(angle), center.y - distance * std::cos(angle)};
}

platform::Thickness PieLabelPlacer::RoomBeside(const std::vector<PieLabel>& labels) {
    platform::Thickness room;
    for (const auto& label : labels) {
        if (label.isInside || label.isHidden) continue;
        double& side = label.IsOnRight() ? room.right : room.left;
        side = std::max(side, ColumnDistance + TetherMargin + label.size.width);
        // Top and bottom get the same, enough for a label whose middle is at the end of a vertical
        // tether.
        room.top = room.bottom = std::max(room.top, TetherLength + label.size.height / 2);
    }
    return room;
}

std::pair<double, double> PieLabelPlacer::LongestBeside(const std::vector<PieLabel>& labels, double room) {
    platform::Thickness needed = RoomBeside(labels);
    // Half for each side, and what one doesn't need for the other.
    double left = std::max(room / 2, room - needed.right);
    // With a room of 200, 150 needed on the left and 60 on the right, the left gets 140 and the
    // right 100. The results are widths of text, without the distance to the pie, and are negative
    // if the room is too small even for that.
    double right = std::max(room / 2, room - needed.left);
    return {left - ColumnDistance - TetherMargin, right - ColumnDistance - TetherMargin};
}

void PieLabelPlacer::Place(std::vector<PieLabel>& labels, const PiePlace& pie, double height) {
    // Pointers into the list, which must not grow or shrink until both columns are placed.
    std::vector<PieLabel*> left;
    std::vector<PieLabel*> right;
    for (auto& label : labels) {
        if (label.isHidden) continue;
        if (label.isInside) {
            PlaceInside(label, pie);
        } else {
            (label.IsOnRight() ? right : left).push_back(&label);
        }
    }
    PlaceColumn(std::move(left), pie, height);
    PlaceColumn(std::move(right), pie, height);
}

std::vector<Point> PieLabelPlacer::TetherOf(const PieLabel& label, const PiePlace& pie) {
    Point end(label.IsOnRight() ? label.bounds.x - TetherMargin : label.bounds.Right() + TetherMargin,
              label.bounds.Center().y);
    double turn = label.slice->Middle();
    std::vector<Point> way = {pie.At(turn, label.outerRadius), pie.At(turn, pie.radius + TetherLength)};
    // Straight to the text, or around the pie until nothing lies between.
    constexpr double Step = 0.01;
    // Clockwise leads down on the right side and up on the left, so the direction depends on both
    // the side and whether the text is lower.
    double step = (end.y > way.back().y) == label.IsOnRight() ? Step : -Step;
    // The line has to clear the pie by 1. At 50 points, almost half a turn, the search ends
    // whether or not it does.
    while (DistanceTo(pie.center, way.back(), end) < pie.radius + 1 && way.size() < 0.5 / Step) {
        way.push_back(pie.At(turn += step, pie.radius + TetherLength));
    }
    way.push_back(end);
    return way;
}

}  // namespace veltramond::charts
