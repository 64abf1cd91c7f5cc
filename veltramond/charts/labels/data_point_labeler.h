#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/platform/drawing/thickness.h"
#include "veltramond/platform/elements/grid.h"

#include <vector>

namespace veltramond::charts {

class LabelLayer;

/// Whether labels make way for each other.
enum class LabelCollisionMode { None = 0, Stacked = 1 };

/// Lies over a plot and shows its labels. Those that follow the pointer come and go with it.
class DataPointLabeler : public platform::Grid {
    CLASS(DataPointLabeler, platform::Grid)
public:
    // One plot
    void ClearLabels();
    void AddLabel(ui::LabelInfo label) { infos.push_back(std::move(label)); }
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
    void ShowAtPointer(std::vector<const ui::LabelInfo*> labels);

    std::vector<ui::LabelInfo> infos;
    Size plotSize;
    LabelCollisionMode collisionMode = LabelCollisionMode::Stacked;
    Ref<LabelLayer> visible;
    Ref<LabelLayer> atPointer;
    std::vector<const ui::LabelInfo*> pointedAt;
};

}  // namespace veltramond::charts

ENUMERATION(veltramond::charts::LabelCollisionMode, u"LabelCollisionMode", {u"None", 0}, {u"Stacked", 1})
