#pragma once

#include "veltramond/charts/labels/label_placer.h"
#include "veltramond/platform/elements/grid.h"

namespace veltramond::charts {

class LabelLayer;

/// Whether labels make way for each other.
enum class LabelCollisionMode { None = 0, Stacked = 1 };

/// Lies over a plot and shows its labels. Those that follow the pointer come and go with it.
class DataPointLabeler : public platform::Grid {
    CLASS(DataPointLabeler, platform::Grid)
public:
    /// What lies behind the labels.
    void SetGround(const Ref<platform::Brush>& ground);

    // One plot
    void ClearLabels();
    void AddLabel(PointLabel label) { infos.push_back(std::move(label)); }
    /// All are there. Answers how far they would reach out of the part of the plot that shows the values, if nothing held
    /// them back.
    platform::Thickness FinalizeLabels(Size plotSize, const Rect& partOfValues, LabelCollisionMode collisionMode);

    // The pointer, in own coordinates
    void NotifyMouseMoved(Point position);
    void NotifyMouseExited() { ShowAtPointer({}); }

protected:
    void OnConstructed() override;

private:
    Rect RoomForLabels() const;
    void ShowAtPointer(std::vector<const PointLabel*> labels);

    std::vector<PointLabel> infos;
    Size plotSize;
    LabelCollisionMode collisionMode = LabelCollisionMode::Stacked;
    Ref<LabelLayer> visible;
    Ref<LabelLayer> atPointer;
    std::vector<const PointLabel*> pointedAt;
};

}  // namespace veltramond::charts

ENUMERATION(veltramond::charts::LabelCollisionMode, u"LabelCollisionMode", {u"None", 0}, {u"Stacked", 1})
