/*
 * Sorts the labels of a plot into two layers: one for those that stay, one for those near the
 * pointer. A plot begins with ClearLabels, then come the AddLabel calls, then FinalizeLabels, and
 * only then pointer movements. Both layers keep pointers into the one list of descriptions, so it
 * must not grow or shrink while they show them.
 */
#include "veltramond/charts/labels/data_point_labeler.h"

#include "veltramond/charts/labels/label_layer.h"

#include <cmath>
#include <utility>

namespace veltramond::charts {

using ui::LabelVisibility;

// It lies in the outermost pixels of the plot: at some scales it begins in the second.
static constexpr double AxisLine = 2;

void DataPointLabeler::OnConstructed() {
    Grid::OnConstructed();
    SetIsHitTestVisible(false);
    // The layer at the pointer is added last and so lies above the other.
    for (auto* layer : {&visible, &atPointer}) {
        *layer = Make<LabelLayer>();
        Children().Add(*layer);
    }
}

void DataPointLabeler::SetGround(const Ref<platform::Brush>& ground) {
    visible->SetGround(ground);
    atPointer->SetGround(ground);
}

// The pointers go before what they point to. Forgetting those at the pointer matters too: the list
// may reuse its memory, and new labels at the old addresses would pass for the old ones.
void DataPointLabeler::ClearLabels() {
    visible->SetLabels({});
    ShowAtPointer({});
    infos.clear();
}

platform::Thickness DataPointLabeler::FinalizeLabels(Size newPlotSize, const Rect& partOfValues,
                                                     charts::LabelCollisionMode newCollisionMode) {
    plotSize = newPlotSize;
    collisionMode = newCollisionMode;
    std::vector<const PointLabel*> labels;
    for (const auto& info : infos) {
        if (info.visibility == LabelVisibility::Visible) labels.push_back(&info);
    }
    visible->SetLabels(labels);
    // Asked before Show, which may push labels back into the area and so hide how far they reach.
    // An excess of 3.2 is rounded up to 4 and becomes 6 with the axis line; a side without excess
    // stays 0.
    platform::Thickness excess = LabelPlacer::ExcessOf(visible->Labels(), partOfValues);
    for (double* side : {&excess.left, &excess.top, &excess.right, &excess.bottom}) {
        if (*side > 0) *side += AxisLine;
    }
    visible->Show(RoomForLabels(), collisionMode == LabelCollisionMode::Stacked);
    return excess;
}

Rect DataPointLabeler::RoomForLabels() const {
    return Rect({}, plotSize).Inflate(-AxisLine, -AxisLine);
}

// --- The pointer

void DataPointLabeler::NotifyMouseMoved(Point position) {
    // Along each direction the labels of the nearest category are shown, however far it is.
    auto categoryOf = [](const PointLabel& info) {
        return info.isHorizontal ? info.dataPointPosition.x : info.dataPointPosition.y;
    };
    // One entry for each direction, with vertical ones at 0 and horizontal ones at 1. From
    // infinity, the first candidate is nearer in any case. With categories at 100 and 150 and the
    // pointer at 130, 150 wins.
    double nearest[2] = {platform::Infinity, platform::Infinity};
    for (const auto& info : infos) {
        double pointer = info.isHorizontal ? position.x : position.y;
        double& category = nearest[info.isHorizontal];
        bool isNearer = std::abs(categoryOf(info) - pointer) < std::abs(category - pointer);
        if (info.visibility == LabelVisibility::PointerAxis && isNearer) category = categoryOf(info);
    }
    constexpr double ShowLabelProximity = 20;
    std::vector<const PointLabel*> labels;
    for (const auto& info : infos) {
        Point way = info.labelOrigin - position;
        // Comparing exactly is fine here, since the nearest value was copied from one of these
        // very labels.
        bool isShown = info.visibility == LabelVisibility::PointerAxis && categoryOf(info) == nearest[info.isHorizontal];
        isShown |= info.visibility == LabelVisibility::PointerProximity && std::hypot(way.x, way.y) <= ShowLabelProximity;
        if (isShown) labels.push_back(&info);
    }
    ShowAtPointer(std::move(labels));
}

void DataPointLabeler::ShowAtPointer(std::vector<const PointLabel*> labels) {
    // Most movements change nothing, and then measuring and placing are spared.
    if (labels == pointedAt) return;
    pointedAt = std::move(labels);
    atPointer->SetLabels(pointedAt);
    // The lasting labels must have their final places by now, since these make way for them.
    atPointer->Show(RoomForLabels(), collisionMode == LabelCollisionMode::Stacked, visible->Labels());
}

}  // namespace veltramond::charts
