#pragma once

#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/names.h"

#include <string>

namespace veltramond::ui {

enum class LabelPositioningMode { FromBaseline = 0, FromAverage = 1 };
/// The last two show a label while the pointer is near its point, or beside it on an axis.
enum class LabelVisibility { Hidden = 0, Visible = 1, PointerProximity = 2, PointerAxis = 3 };

/// What a series of a chart says about the label of one data point.
struct LabelInfo {
    std::u16string text;
    Ref<const platform::Style> style;
    /// That of the series: the label and the line to its point have it too.
    Color color = platform::Colors::Black;
    LabelPositioningMode positioningMode = LabelPositioningMode::FromBaseline;
    LabelVisibility visibility = LabelVisibility::Visible;
    double angle = 0;  // in degrees
    int seriesIndex = 0;
    Point dataPointPosition;
    /// Where the line to the label begins.
    Point labelOrigin;
    bool isAboveBaseline = false;
    /// Whether the series runs along a horizontal axis.
    bool isHorizontal = false;
};

/// Which end of a turned label is next to its data point.
class LabelInfoExtensions {
public:
    static bool IsLeftEdgeOfLabelClosestToDataPointAboveBaseline(const LabelInfo& label);
    static bool IsRightEdgeOfLabelClosestToDataPointBelowBaseline(const LabelInfo& label);
    static bool IsRightEdgeOfLabelClosestToDataPoint(const LabelInfo& label, bool isMovedUp);
};

}  // namespace veltramond::ui

ENUMERATION(veltramond::ui::LabelPositioningMode, u"LabelPositioningMode", {u"FromBaseline", 0}, {u"FromAverage", 1})
ENUMERATION(veltramond::ui::LabelVisibility, u"LabelVisibility", {u"Hidden", 0}, {u"Visible", 1}, {u"PointerProximity", 2},
            {u"PointerAxis", 3})
