#include "veltramond/charts/labels/label_placer.h"

#include "veltramond/platform/drawing/matrix.h"
#include "veltramond/ui/data/double_extensions.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace veltramond::charts {
namespace {

constexpr double LabelMargin = 10;  // from the point
constexpr double BetweenLabels = 2;

/// Whether the text lies along the axis of the categories, so that its middle is next to the point.
bool IsFlat(const ui::LabelInfo& info) {
    double angle = ui::DoubleExtensions::GetNormalizedDegreeAngle(info.angle);
    return info.isHorizontal ? angle == 0 || angle == 180 : ui::DoubleExtensions::IsAngleInDegreesVerticallyFlat(angle);
}

Rect BoundsOf(const PlacedLabel& label) {
    Rect upright(label.anchor - label.anchorInLabel, label.size);
    if (label.info->angle == 0) return upright;
    return platform::Matrix3x2::Rotation(label.info->angle, label.anchor).TransformBounds(upright);
}

void PlaceBesidePoint(PlacedLabel& label) {
    const auto& info = *label.info;
    bool isFlat = IsFlat(info);
    bool isRightEdge = ui::LabelInfoExtensions::IsRightEdgeOfLabelClosestToDataPoint(info, label.isMovedUp);
    label.anchorInLabel = {isFlat ? label.size.width / 2 : isRightEdge ? label.size.width : 0, label.size.height / 2};
    double distance = LabelMargin + (isFlat ? label.size.height / 2 : 0);
    if (label.isMovedUp) distance = -distance;
    label.anchor = info.labelOrigin + (info.isHorizontal ? Point{0, distance} : Point{distance, 0});
    label.bounds = BoundsOf(label);
}

/// Labels at one category make way for each other: those above their average go up, the others down.
void ChooseSides(std::span<PlacedLabel> labels) {
    struct Group {
        double sum = 0;
        double first = 0;
        int count = 0;
        bool areEqual = true;
        int next = 0;
    };
    std::map<std::pair<bool, double>, Group> groups;
    auto groupOf = [&](const ui::LabelInfo& info) -> Group& {
        return groups[{info.isHorizontal, info.isHorizontal ? info.labelOrigin.x : info.labelOrigin.y}];
    };
    auto heightOf = [](const ui::LabelInfo& info) { return info.isHorizontal ? info.labelOrigin.y : info.labelOrigin.x; };
    for (const auto& label : labels) {
        Group& group = groupOf(*label.info);
        double height = heightOf(*label.info);
        if (group.count == 0) group.first = height;
        group.areEqual &= height == group.first;
        group.sum += height;
        group.count++;
    }
    for (auto& label : labels) {
        const auto& info = *label.info;
        if (info.positioningMode == ui::LabelPositioningMode::FromBaseline) {
            label.isMovedUp = info.isAboveBaseline;
            continue;
        }
        Group& group = groupOf(info);
        label.isMovedUp = group.areEqual ? group.next++ % 2 == 0 : group.sum / group.count >= heightOf(info);
    }
}

/// At the sides there is always room for one.
void KeepBetweenSides(PlacedLabel& label, const Rect& area) {
    double shift = std::max(area.x - label.bounds.x, 0.0) + std::min(area.Right() - label.bounds.Right(), 0.0);
    label.anchor.x += shift;
    label.bounds.x += shift;
}

/// Moves a label away from its point, past all that it would cover. Answers whether it stays inside.
bool Stack(PlacedLabel& label, const std::vector<const PlacedLabel*>& others, const Rect& area) {
    PlacedLabel moved = label;
    // Each move passes one label for good.
    for (size_t moves = 0; moves <= others.size(); ++moves) {
        auto covers = [&](const PlacedLabel* other) {
            Rect bounds = other->bounds.Inflate(2 * BetweenLabels, 2 * BetweenLabels);
            return bounds.x < moved.bounds.Right() && moved.bounds.x < bounds.Right() && bounds.y < moved.bounds.Bottom() &&
                   moved.bounds.y < bounds.Bottom();
        };
        auto covered = std::ranges::find_if(others, covers);
        if (covered == others.end()) {
            if (moved.bounds.y < area.y || moved.bounds.Bottom() > area.Bottom()) return false;
            label = moved;
            return true;
        }
        const Rect& bounds = (*covered)->bounds;
        double shift = label.isMovedUp ? bounds.y - 2 * BetweenLabels - moved.bounds.Bottom()
                                       : bounds.Bottom() + 2 * BetweenLabels - moved.bounds.y;
        moved.anchor.y += shift;
        moved.bounds.y += shift;
    }
    return false;
}

}  // namespace

void LabelPlacer::Place(std::span<PlacedLabel> labels) {
    ChooseSides(labels);
    for (auto& label : labels) PlaceBesidePoint(label);
}

platform::Thickness LabelPlacer::ExcessOf(std::span<const PlacedLabel> labels, const Rect& area) {
    platform::Thickness excess;
    for (const auto& label : labels) {
        excess.left = std::max(excess.left, std::ceil(area.x - label.bounds.x));
        excess.top = std::max(excess.top, std::ceil(area.y - label.bounds.y));
        excess.right = std::max(excess.right, std::ceil(label.bounds.Right() - area.Right()));
        excess.bottom = std::max(excess.bottom, std::ceil(label.bounds.Bottom() - area.Bottom()));
    }
    return excess;
}

void LabelPlacer::FixCollisions(std::span<PlacedLabel> labels, std::span<const PlacedLabel> others, const Rect& area) {
    std::vector<PlacedLabel*> order;
    double widest = 0;
    for (auto& label : labels) {
        widest = std::max(widest, label.bounds.width);
        KeepBetweenSides(label, area);
        order.push_back(&label);
    }
    std::ranges::stable_sort(order, {},
                             [](const PlacedLabel* label) { return std::pair(label->bounds.x, label->info->seriesIndex); });

    // Only those that began shortly before can be in the way, also on the other side of the point.
    double reach = 2 * (widest + LabelMargin + BetweenLabels);
    std::vector<const PlacedLabel*> near;
    for (const auto& other : others) {
        if (!other.isHidden) near.push_back(&other);
    }
    for (auto* label : order) {
        std::erase_if(near, [&](const PlacedLabel* other) { return other->bounds.Right() + reach < label->bounds.x; });
        bool hasRoom = Stack(*label, near, area);
        if (!hasRoom) {
            label->isMovedUp = !label->isMovedUp;
            PlaceBesidePoint(*label);
            KeepBetweenSides(*label, area);
            hasRoom = Stack(*label, near, area);
        }
        label->isHidden = !hasRoom;
        if (hasRoom) near.push_back(label);
    }
}

}  // namespace veltramond::charts
