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
bool IsFlat(const PointLabel& info) {
    double angle = ui::DoubleExtensions::GetNormalizedDegreeAngle(info.angle);
    return info.isHorizontal ? angle == 0 || angle == 180 : ui::DoubleExtensions::IsAngleInDegreesVerticallyFlat(angle);
}

Rect BoundsOf(const PlacedLabel& label) {
    Rect upright(label.anchor - label.anchorInLabel, label.size);
    if (label.info->angle == 0) return upright;
    return platform::Matrix3x2::Rotation(label.info->angle, label.anchor).TransformBounds(upright);
}

void PlaceAtPoint(PlacedLabel& label) {
    const auto& info = *label.info;
    if (info.IsInside()) {
        label.anchorInLabel = {label.size.width / 2, label.size.height / 2};
        label.anchor = info.labelOrigin;
        label.bounds = BoundsOf(label);
        return;
    }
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
    auto groupOf = [&](const PointLabel& info) -> Group& {
        return groups[{info.isHorizontal, info.isHorizontal ? info.labelOrigin.x : info.labelOrigin.y}];
    };
    auto heightOf = [](const PointLabel& info) { return info.isHorizontal ? info.labelOrigin.y : info.labelOrigin.x; };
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

/// Moves a label away from its point, past all that it would cover. Answers whether it stays inside. The others stand in the
/// order of their heights, so that mostly one round does.
bool Stack(PlacedLabel& label, const std::vector<const PlacedLabel*>& others, const Rect& area) {
    constexpr double Distance = 2 * BetweenLabels;
    const PointLabel& info = *label.info;
    if (info.IsInside() && info.segment < (info.isHorizontal ? label.bounds.height : label.bounds.width)) return false;
    double left = label.bounds.x - Distance;
    double right = label.bounds.Right() + Distance;
    double top = label.bounds.y;
    double height = label.bounds.height;
    for (bool isMoving = true; isMoving;) {
        isMoving = false;
        for (size_t i = 0; i < others.size(); ++i) {
            const Rect& other = others[label.isMovedUp ? others.size() - 1 - i : i]->bounds;
            bool isCovered = other.x < right && left < other.x + other.width && other.y - Distance < top + height &&
                             top < other.y + other.height + Distance;
            if (!isCovered) continue;
            if (info.IsInside()) return false;
            top = label.isMovedUp ? other.y - Distance - height : other.y + other.height + Distance;
            isMoving = true;
            if (top < area.y || top + height > area.Bottom()) return false;
        }
    }
    if (top < area.y || top + height > area.Bottom()) return false;
    label.anchor.y += top - label.bounds.y;
    label.bounds.y = top;
    return true;
}

}  // namespace

void LabelPlacer::Place(std::span<PlacedLabel> labels) {
    ChooseSides(labels);
    for (auto& label : labels) PlaceAtPoint(label);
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
    auto keep = [&](const PlacedLabel* label) {
        auto heightOf = [](const PlacedLabel* each) { return each->bounds.y; };
        near.insert(std::ranges::upper_bound(near, label->bounds.y, {}, heightOf), label);
    };
    for (const auto& other : others) {
        if (!other.isHidden) keep(&other);
    }
    for (auto* label : order) {
        std::erase_if(near, [&](const PlacedLabel* other) { return other->bounds.Right() + reach < label->bounds.x; });
        bool hasRoom = Stack(*label, near, area);
        if (!hasRoom) {
            label->isMovedUp = !label->isMovedUp;
            PlaceAtPoint(*label);
            KeepBetweenSides(*label, area);
            hasRoom = Stack(*label, near, area);
        }
        label->isHidden = !hasRoom;
        if (hasRoom) keep(label);
    }
}

}  // namespace veltramond::charts
