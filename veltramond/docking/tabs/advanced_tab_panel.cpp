#include "veltramond/docking/tabs/advanced_tab_panel.h"

#include "veltramond/base/rounding.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/docking/tabs/container_tab_controls.h"
#include "veltramond/docking/tabs/tab_drag_processor.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

using platform::Affects;
using platform::Canvas;

DEFINE_READABLE_PROPERTY(Ordinary, AdvancedTabPanel, Orientation, platform::Orientation::Horizontal, Affects::Measure)
DEFINE_PROPERTY(AdvancedTabPanel, ContentOrientation, platform::Orientation::Horizontal, Affects::Measure)
DEFINE_PROPERTY(AdvancedTabPanel, SlideProgress, 1.0, Affects::Arrange)

/// Above all other tabs.
static constexpr int SelectedZIndex = 1000;

void AdvancedTabPanel::SetOrientation(platform::Orientation value) {
    SetValue(OrientationProperty(), value);
}

void AdvancedTabPanel::FindOwner() {
    if (owner) return;
    owner = platform::VisualTreeHelper::GetAncestor<AdvancedTabControl>(*this);
    if (owner) owner->SetTabPanel(RefOf(this));
    // It gets its size after the tabs.
    if (auto* viewport = dynamic_cast<platform::FrameworkElement*>(VisualParent())) {
        viewportResized = viewport->SizeChanged().Subscribe([this](auto&, auto&) { InvalidateArrange(); });
    }
}

AdvancedTabPanel::Tabs AdvancedTabPanel::GetTabItemElements(std::optional<TabLayoutKind> layoutKind) const {
    Tabs tabs;
    for (const auto& child : Children()) {
        auto tab = base::As<AdvancedTabItem>(child);
        if (!tab || tab->Visibility() != platform::Visibility::Visible) continue;
        if (!layoutKind || tab->LayoutKind() == *layoutKind) tabs.push_back(tab);
    }
    if (owner && owner->DragProcessor()) {
        std::ranges::stable_sort(tabs, {}, [](const auto& tab) { return tab->Place().dragSortOrder; });
    }
    return tabs;
}

// --- Lengths

double AdvancedTabPanel::NewTabButtonExtent() const {
    if (!owner || !owner->HasNewTabButton() || !owner->NewTabButton()) return 0;
    auto& button = *owner->NewTabButton();
    if (button.DesiredSize() == Size()) button.Measure({platform::Infinity, platform::Infinity});
    return GetSizeExtent(button.DesiredSize());
}

Size AdvancedTabPanel::MeasureOverride(Size available) {
    FindOwner();
    double ascent = GetSizeAscent(available);
    double least = owner ? owner->MinTabExtent() : 30;
    double most = std::max(least, owner ? owner->MaxTabExtent() : 260);
    // Tabs above each other with level texts share one width, which is limited in place of their heights.
    bool isCrossed = Orientation() != ContentOrientation();
    auto constraint =
        isCrossed ? CreateSize(platform::Infinity, std::max(least, std::min(most, ascent))) : CreateSize(most, ascent);
    auto tabs = GetTabItemElements();
    double spacing = owner ? owner->TabSpacing() : 0;
    double others = NewTabButtonExtent() + spacing * std::max(0.0, static_cast<double>(tabs.size()) - 1);
    double wantedAscent = 0;
    totalDesiredTabExtent = others;
    for (const auto& tab : tabs) {
        tab->Measure(constraint);
        double extent = base::RoundHalfToEven(GetSizeExtent(tab->DesiredSize()));
        double across = std::ceil(GetSizeAscent(tab->DesiredSize()));
        auto& limited = isCrossed ? across : extent;
        limited = std::clamp(limited, least, most);
        tab->Place().extent = extent;
        totalDesiredTabExtent += extent;
        wantedAscent = std::max(wantedAscent, across);
    }

    // What is scrolled away is no room.
    double viewport = GetSizeExtent(available) + (owner ? owner->ScrollOffset() : 0);
    totalTabExtent = totalDesiredTabExtent;
    auto behavior = owner ? owner->TabOverflowBehavior() : TabOverflowBehavior::Shrink;
    bool canShrink = behavior == TabOverflowBehavior::Shrink || behavior == TabOverflowBehavior::ShrinkWithMenu;
    if (canShrink && totalDesiredTabExtent > viewport) {
        Shrink(tabs, viewport - others, ascent);
        totalTabExtent = others;
        for (const auto& tab : tabs) totalTabExtent += tab->Place().extent;
    }
    return CreateSize(totalTabExtent, wantedAscent);
}

/// Takes from those that are longer than the average. The selected tab keeps its length, as long as that leaves half of the
/// room to the others; and no tab becomes too short to be read.
void AdvancedTabPanel::Shrink(const Tabs& tabs, double available, double ascent) const {
    double excess = -available;
    double room = available;
    Tabs shrinking;
    for (const auto& tab : tabs) {
        double extent = tab->Place().extent;
        excess += extent;
        if (tab->IsSelected() && extent <= available / 2) {
            room -= extent;
        } else {
            shrinking.push_back(tab);
        }
    }
    double average = std::max(0.0, room) / std::max(1.0, static_cast<double>(shrinking.size()));
    std::erase_if(shrinking, [&](const auto& tab) { return tab->Place().extent <= average; });
    double surplus = 0;
    for (const auto& tab : shrinking) surplus += tab->Place().extent - average;
    if (surplus < 1) return;

    double least = owner ? owner->MinTabExtent() : 30;
    double cut = 0;
    for (const auto& tab : shrinking) {
        double& extent = tab->Place().extent;
        double shorter = std::max(std::min(least, extent), std::floor(extent - (extent - average) / surplus * excess));
        cut += extent - shorter;
        extent = shorter;
    }
    // Rounding has left a pixel here and there.
    for (const auto& tab : shrinking) {
        if (cut - excess >= 1) {
            ++tab->Place().extent;
            --cut;
        }
        tab->Measure(CreateSize(tab->Place().extent, ascent));
    }
}

// --- Places

std::vector<AdvancedTabPanel::Placed> AdvancedTabPanel::PlaceTabs(const Tabs& tabs, double extent, double ascent) {
    auto* drag = owner ? owner->DragProcessor().get() : nullptr;
    auto dragged = drag ? drag->DraggedTabItem() : nullptr;
    double spacing = owner ? owner->TabSpacing() : 0;
    int zIndex = static_cast<int>(tabs.size());
    std::vector<Placed> places;
    auto place = [&](const Ref<AdvancedTabItem>& tab, double offset) {
        Canvas::SetZIndex(*tab, --zIndex + (tab->IsSelected() ? SelectedZIndex : 0));
        auto corner = CreateSize(std::max(0.0, tab == dragged ? drag->DraggedTabOffset() : offset), 0);
        places.push_back({tab, Rect({corner.width, corner.height}, CreateSize(tab->Place().extent, ascent))});
    };
    auto group = [&](TabLayoutKind kind) {
        Tabs those;
        std::ranges::copy_if(tabs, std::back_inserter(those), [&](const auto& tab) { return tab->LayoutKind() == kind; });
        for (int order = 0; const auto& tab : those) {
            if (!dragged) tab->Place().dragSortOrder = order++;
        }
        return those;
    };

    double offset = 0;
    for (auto kind : {TabLayoutKind::Pinned, TabLayoutKind::Normal}) {
        auto& range = ranges[static_cast<size_t>(kind)];
        range.start = offset;
        for (const auto& tab : group(kind)) {
            place(tab, offset);
            offset += tab->Place().extent + spacing;
        }
        range.end = offset;
    }
    if (owner) owner->OnTabsArranged(offset);

    auto previews = group(TabLayoutKind::Preview);
    auto& range = ranges[static_cast<size_t>(TabLayoutKind::Preview)];
    range = {extent, extent};
    for (const auto& tab : previews) range.start -= tab->Place().extent + spacing;
    offset = range.start + spacing;
    for (const auto& tab : previews) {
        place(tab, offset);
        offset += tab->Place().extent + spacing;
    }
    return places;
}

Rect AdvancedTabPanel::ShownRect(AdvancedTabItem& tab) const {
    const auto& [from, to] = std::pair(tab.Place().from, tab.Place().target);
    double progress = SlideProgress();
    auto between = [progress](double first, double second) { return std::lerp(first, second, progress); };
    return {between(from.x, to.x), between(from.y, to.y), between(from.width, to.width), between(from.height, to.height)};
}

void AdvancedTabPanel::SlideTo(const std::vector<Placed>& places, bool isAnimated) {
    auto hasMoved = [](const Placed& place) { return place.target != place.tab->Place().target; };
    if (!std::ranges::any_of(places, hasMoved)) return;
    auto dragged = owner && owner->DragProcessor() ? owner->DragProcessor()->DraggedTabItem() : nullptr;
    bool slides = false;
    for (const auto& [tab, target] : places) {
        auto& place = tab->Place();
        bool jumps = !isAnimated || tab == dragged || place.target == Rect();
        place.from = jumps ? target : ShownRect(*tab);
        place.target = target;
        slides |= place.from != target;
    }
    if (!slides) return;
    SetSlideProgress(0);
    ui::FrameworkElementExtensions::AnimateDoubleProperty(
        RefOf(this), u"SlideProgress", 1, {.duration = AdvancedTabControl::AnimationSeconds, .startValue = 0});
}

Size AdvancedTabPanel::ArrangeOverride(Size finalSize) {
    bool isAnimated = IsLoaded() && finalSize == lastArrangeSize && owner && owner->IsLayoutAnimationEnabled();
    lastArrangeSize = finalSize;
    auto places =
        PlaceTabs(GetTabItemElements(), std::floor(GetSizeExtent(finalSize)), std::floor(GetSizeAscent(finalSize)));
    SlideTo(places, isAnimated);
    for (const auto& place : places) place.tab->Arrange(ShownRect(*place.tab));
    return finalSize;
}

double AdvancedTabPanel::GetViewportExtent() const {
    auto* viewport = VisualParent();
    return GetSizeExtent(viewport ? viewport->RenderSize() : RenderSize());
}

double AdvancedTabPanel::GetScrollOffsetDeltaToMakeTabItemVisible(AdvancedTabItem& tabItem, double scrollOffset) const {
    double viewport = GetViewportExtent();
    const auto& place = tabItem.Place();
    if (viewport <= 0 || tabItem.VisualParent() != this) return 0;
    double start = GetLocationExtent(place.target.Position()) + scrollOffset;
    if (start < 0) return -start;
    return std::min(0.0, viewport - start - place.extent);
}

}  // namespace veltramond::docking
