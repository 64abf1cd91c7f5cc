#include "veltramond/charts/labels/label_placer.h"

#include "veltramond/platform/drawing/matrix.h"
#include "veltramond/ui/data/double_extensions.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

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

/// Labels of one category stand in one column, or row. Bars have their middle up to a pixel beside the points of lines.
std::pair<bool, double> ColumnOf(const PointLabel& info) {
    return {info.isHorizontal, std::floor(info.isHorizontal ? info.labelOrigin.x : info.labelOrigin.y)};
}

/// Where the point of a label lies among those of its category: the upper ones have less, or the left ones.
double HeightOf(const PointLabel& info) {
    return info.isHorizontal ? info.labelOrigin.y : info.labelOrigin.x;
}

/// Labels at one category make way for each other: those above their average go up, the others down.
void ChooseSides(std::span<PlacedLabel> labels) {
    struct Group {
        double sum = 0;
        double first = 0;
        int count = 0;
        bool areEqual = true;
        int next = 0;
        double lowestUp = -platform::Infinity;
    };
    std::map<std::pair<bool, double>, Group> groups;
    auto groupOf = [&](const PointLabel& info) -> Group& { return groups[ColumnOf(info)]; };
    for (const auto& label : labels) {
        Group& group = groupOf(*label.info);
        double height = HeightOf(*label.info);
        if (group.count == 0) group.first = height;
        group.areEqual &= height == group.first;
        group.sum += height;
        group.count++;
    }
    for (auto& label : labels) {
        const auto& info = *label.info;
        Group& group = groupOf(info);
        if (info.positioningMode == ui::LabelPositioningMode::FromBaseline) {
            label.isMovedUp = info.isAboveBaseline;
        } else {
            label.isMovedUp = group.areEqual ? group.next++ % 2 == 0 : group.sum / group.count >= HeightOf(info);
        }
        if (label.isMovedUp) group.lowestUp = std::max(group.lowestUp, HeightOf(info));
    }
    // Above a bar with its label, the labels of lines go up as well.
    for (auto& label : labels) label.isMovedUp |= HeightOf(*label.info) < groupOf(*label.info).lowestUp;
}

/// At the sides there is always room for one.
void KeepBetweenSides(PlacedLabel& label, const Rect& area) {
    double shift = std::max(area.x - label.bounds.x, 0.0) + std::min(area.Right() - label.bounds.Right(), 0.0);
    label.anchor.x += shift;
    label.bounds.x += shift;
}

/// The others stand in the order of their heights.
void Keep(const PlacedLabel& label, std::vector<const PlacedLabel*>& others) {
    auto heightOf = [](const PlacedLabel* each) { return each->bounds.y; };
    others.insert(std::ranges::upper_bound(others, label.bounds.y, {}, heightOf), &label);
}

/// Moves a label away from its point, past all that it would cover, and past the one of its category that stands further
/// inside. Answers whether it stays in the area. The others stand in the order of their heights, so that mostly one round
/// does.
bool Stack(PlacedLabel& label, const PlacedLabel* inner, const std::vector<const PlacedLabel*>& others, const Rect& area) {
    constexpr double Distance = 2 * BetweenLabels;
    const PointLabel& info = *label.info;
    if (info.IsInside() && info.segment < (info.isHorizontal ? label.bounds.height : label.bounds.width)) return false;
    double left = label.bounds.x - Distance;
    double right = label.bounds.Right() + Distance;
    double height = label.bounds.height;
    auto movePast = [&](const Rect& other) {
        return label.isMovedUp ? other.y - Distance - height : other.y + other.height + Distance;
    };
    double top = label.bounds.y;
    if (inner) top = label.isMovedUp ? std::min(top, movePast(inner->bounds)) : std::max(top, movePast(inner->bounds));
    auto isInside = [&] { return top >= area.y && top + height <= area.Bottom(); };
    for (bool isMoving = true; isMoving && isInside();) {
        isMoving = false;
        for (size_t i = 0; i < others.size(); ++i) {
            const Rect& other = others[label.isMovedUp ? others.size() - 1 - i : i]->bounds;
            bool isCovered = other.x < right && left < other.x + other.width && other.y - Distance < top + height &&
                             top < other.y + other.height + Distance;
            if (!isCovered) continue;
            if (info.IsInside()) return false;
            top = movePast(other);
            isMoving = true;
            if (!isInside()) return false;
        }
    }
    if (!isInside()) return false;
    label.anchor.y += top - label.bounds.y;
    label.bounds.y = top;
    return true;
}

/// The labels of one category, the upper points first.
using Column = std::span<PlacedLabel*>;

/// Whether the upper label must belong to the upper point.
bool AreInOneColumn(const PointLabel& info, const PointLabel& other) {
    return info.isHorizontal && !info.IsInside() && !other.IsInside() && ColumnOf(info) == ColumnOf(other);
}

/// Each goes to its side, those next to the middle first. Answers how many have room.
int StackFromMiddle(Column column, std::vector<const PlacedLabel*> others, const Rect& area) {
    int count = 0;
    const PlacedLabel* inner = nullptr;
    auto place = [&](PlacedLabel& label) {
        label.isHidden = !Stack(label, inner, others, area);
        if (label.isHidden) return;
        Keep(label, others);
        inner = &label;
        ++count;
    };
    for (auto label = column.rbegin(); label != column.rend(); ++label) {
        if ((*label)->isMovedUp) place(**label);
    }
    inner = nullptr;
    for (auto* label : column) {
        if (!label->isMovedUp) place(*label);
    }
    return count;
}

/// From the top, each goes above its point where that is free, or else below it and all before. So from the bottom.
int StackFromEnd(bool isTop, Column column, std::vector<const PlacedLabel*> others, const Rect& area) {
    int count = 0;
    const PlacedLabel* former = nullptr;
    auto putTo = [&](PlacedLabel& label, bool isUp) {
        label.isMovedUp = isUp;
        PlaceAtPoint(label);
        KeepBetweenSides(label, area);
    };
    for (size_t i = 0; i < column.size(); ++i) {
        PlacedLabel& label = *column[isTop ? i : column.size() - 1 - i];
        putTo(label, isTop);
        double wanted = label.bounds.y;
        bool isBehindFormer = !former || (isTop ? former->bounds.y < wanted : wanted < former->bounds.y);
        label.isHidden = !isBehindFormer || !Stack(label, nullptr, others, area) || label.bounds.y != wanted;
        if (label.isHidden) {
            putTo(label, !isTop);
            label.isHidden = !Stack(label, former, others, area);
        }
        if (label.isHidden) continue;
        Keep(label, others);
        former = &label;
        ++count;
    }
    return count;
}

/// In the way that shows most of them.
void StackWithRoom(Column column, const std::vector<const PlacedLabel*>& others, const Rect& area) {
    int size = static_cast<int>(column.size());
    int most = StackFromMiddle(column, others, area);
    for (bool isTop : {true, false}) {
        if (most == size) return;
        std::vector<PlacedLabel> former;
        for (const auto* label : column) former.push_back(*label);
        int count = StackFromEnd(isTop, column, others, area);
        if (count > most) {
            most = count;
        } else {
            for (size_t i = 0; i < former.size(); ++i) *column[i] = former[i];
        }
    }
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
    std::ranges::stable_sort(order, {}, [](const PlacedLabel* label) {
        const PointLabel& info = *label->info;
        return std::tuple(std::floor(info.labelOrigin.x), info.isHorizontal, info.IsInside(), info.labelOrigin.y,
                          info.seriesIndex);
    });

    // Only those that began shortly before can be in the way, also on the other side of the point.
    double reach = 2 * (widest + LabelMargin + BetweenLabels);
    std::vector<const PlacedLabel*> near;
    for (const auto& other : others) {
        if (!other.isHidden) Keep(other, near);
    }
    for (auto first = order.begin(); first != order.end();) {
        auto last = std::find_if(first + 1, order.end(),
                                 [&](const PlacedLabel* label) { return !AreInOneColumn(*(*first)->info, *label->info); });
        Column column(first, last);
        std::erase_if(near, [&](const PlacedLabel* other) { return other->bounds.Right() + reach < (*first)->bounds.x; });
        StackWithRoom(column, near, area);
        for (const auto* label : column) {
            if (!label->isHidden) Keep(*label, near);
        }
        first = last;
    }
}

}  // namespace veltramond::charts
