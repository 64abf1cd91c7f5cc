/*
 * Tells from a label's angle and its side of the baseline which of its ends is next to the data
 * point.
 */
#include "veltramond/ui/data/label_info.h"

#include "veltramond/ui/data/double_extensions.h"

namespace veltramond::ui {
namespace {

double AngleOf(const LabelInfo& label) {
    return DoubleExtensions::GetNormalizedDegreeAngle(label.angle);
}

bool IsUpsideDown(const LabelInfo& label) {
    return AngleOf(label) > 90 && AngleOf(label) < 270;
}

}  // namespace

bool LabelInfoExtensions::IsLeftEdgeOfLabelClosestToDataPointAboveBaseline(const LabelInfo& label) {
    return label.isAboveBaseline && IsUpsideDown(label);
}

bool LabelInfoExtensions::IsRightEdgeOfLabelClosestToDataPointBelowBaseline(const LabelInfo& label) {
    return !label.isAboveBaseline && IsUpsideDown(label);
}

// The bounds belong to neither half: 180 along a horizontal axis, and 90 or 270 otherwise, give
// false whether the label moved up or not.
bool LabelInfoExtensions::IsRightEdgeOfLabelClosestToDataPoint(const LabelInfo& label, bool isMovedUp) {
    double angle = AngleOf(label);
    if (label.isHorizontal) return isMovedUp ? angle < 180 : angle > 180;
    return isMovedUp ? angle < 90 || angle > 270 : IsUpsideDown(label);
}

}  // namespace veltramond::ui
