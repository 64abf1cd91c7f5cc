#pragma once

#include "veltramond/docking/docking_types.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/ui/controls/oriented_element.h"

#include <optional>
#include <vector>

namespace veltramond::docking {

/// Lays out tabs in a line: the pinned ones, the ordinary ones, a button for new ones, and the previews at the far end. When
/// they don't fit, they shrink as far as their tab control allows; what still doesn't fit is scrolled.
///
/// Tabs slide to their places, and the one that is being dragged follows the pointer.
class AdvancedTabPanel : public platform::Panel, public ui::IOrientedElement {
    CLASS(AdvancedTabPanel, platform::Panel)
public:
    static const platform::DependencyProperty& OrientationProperty();
    platform::Orientation Orientation() const override;
    void SetOrientation(platform::Orientation value);
    /// Of the texts in the tabs.
    PROPERTY(platform::Orientation, ContentOrientation)
    /// From 0 to 1 while tabs slide.
    PROPERTY(double, SlideProgress)

    using Tabs = std::vector<Ref<AdvancedTabItem>>;
    /// Those that can be seen; while one is dragged, in the order that they would have after the drop.
    Tabs GetTabItemElements(std::optional<TabLayoutKind> layoutKind = std::nullopt) const;
    struct Range {
        double start = 0;
        double end = 0;
    };
    /// Where the tabs of a layout kind stand, and may be dragged.
    Range GetTabDragOffsetRange(TabLayoutKind layoutKind) const { return ranges[static_cast<size_t>(layoutKind)]; }
    double GetViewportExtent() const;
    /// What the tabs wanted, and what they have got.
    double TotalDesiredTabExtent() const { return totalDesiredTabExtent; }
    double TotalTabExtent() const { return totalTabExtent; }
    double GetScrollOffsetDeltaToMakeTabItemVisible(AdvancedTabItem& tabItem, double scrollOffset) const;

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    void FindOwner();
    double NewTabButtonExtent() const;
    void Shrink(const Tabs& tabs, double available, double ascent) const;
    struct Placed {
        Ref<AdvancedTabItem> tab;
        Rect target;
    };
    std::vector<Placed> PlaceTabs(const Tabs& tabs, double extent, double ascent);
    /// Where the tab is on its way to its place.
    Rect ShownRect(AdvancedTabItem& tab) const;
    void SlideTo(const std::vector<Placed>& places, bool isAnimated);

    AdvancedTabControl* owner = nullptr;  // it holds the panel
    Range ranges[3];                      // by layout kind
    double totalDesiredTabExtent = 0;
    double totalTabExtent = 0;
    Size lastArrangeSize;
    Subscription viewportResized;
};

}  // namespace veltramond::docking
