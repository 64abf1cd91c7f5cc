#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/platform/controls/items_control.h"
#include "veltramond/platform/elements/stack_panel.h"

#include <string>

namespace veltramond::charts {

// Where a legend stands: over the plot, or at the edge of the chart, where the plot makes room for it.
enum class LegendHorizontalPosition {
    CenterOutside = 0,
    CenterInside = 1,
    LeftInside = 2,
    LeftOutside = 3,
    RightInside = 4,
    RightOutside = 5,
};
enum class LegendVerticalPosition {
    CenterOutside = 0,
    CenterInside = 1,
    TopOutside = 2,
    TopInside = 3,
    BottomOutside = 4,
    BottomInside = 5,
};

/// One entry of a legend. Never changes.
class LegendKey : public Object {
    CLASS(LegendKey, Object)
public:
    LegendKey(std::u16string label, Ref<const platform::Style> legendMarkerStyle)
        : label(std::move(label)), legendMarkerStyle(std::move(legendMarkerStyle)) {}

    std::u16string Label() const { return label; }
    /// For a ChartMarker.
    Ref<const platform::Style> LegendMarkerStyle() const { return legendMarkerStyle; }

    bool operator==(const LegendKey& other) const {
        return label == other.label && legendMarkerStyle == other.legendMarkerStyle;
    }

private:
    std::u16string label;
    Ref<const platform::Style> legendMarkerStyle;
};

/// Says what is what in a chart. Its items are LegendKeys: a column of them beside the plot or over it, a row above or
/// below.
class Legend : public platform::ItemsControl {
    CLASS(Legend, platform::ItemsControl)
public:
    PROPERTY(platform::Orientation, Orientation)

    /// Keeps the items as long as they say the same.
    void SetKeys(const std::vector<Ref<LegendKey>>& keys);

    static bool IsOutside(LegendHorizontalPosition horizontal, LegendVerticalPosition vertical);
    static platform::Orientation OrientationAt(LegendVerticalPosition position);
    /// The place of a legend in its chart; inside ones stand over the plot. With its margin.
    static Rect BoundsIn(Size chart, const Rect& plot, Size legend, LegendHorizontalPosition horizontal,
                         LegendVerticalPosition vertical);
    /// What is left for the plot beside a legend of this size, and at this distance from it.
    static Rect RoomBeside(Size chart, Size legend, Size distance, LegendHorizontalPosition horizontal,
                           LegendVerticalPosition vertical);
    /// Whether that is enough. A small plot says more than its legend.
    static bool LeavesRoom(Size chart, const Rect& room);
    /// While its chart is laid out: whatever changed its size would begin that anew.
    void ShowIf(bool hasRoom);

protected:
    void OnApplyTemplate() override;
    Size MeasureOverride(Size available) override;

private:
    void ShowOrientation();
};

}  // namespace veltramond::charts

ENUMERATION(veltramond::charts::LegendHorizontalPosition, u"LegendHorizontalPosition", {u"CenterOutside", 0},
            {u"CenterInside", 1}, {u"LeftInside", 2}, {u"LeftOutside", 3}, {u"RightInside", 4}, {u"RightOutside", 5})
ENUMERATION(veltramond::charts::LegendVerticalPosition, u"LegendVerticalPosition", {u"CenterOutside", 0},
            {u"CenterInside", 1}, {u"TopOutside", 2}, {u"TopInside", 3}, {u"BottomOutside", 4}, {u"BottomInside", 5})
