/*
 * Follows one press on a tab until the pointer is released or its capture is lost. Once the
 * pointer has gone far enough, each move shifts the tab and renumbers dragSortOrder within its
 * group, and the panel is arranged anew. The items keep their old order until Stop commits the new
 * one. When the pointer leaves the panel, the drag may be taken over, which cancels it here.
 */
#include "veltramond/docking/tabs/tab_drag_processor.h"

#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/docking/tabs/advanced_tab_panel.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

// Has to be exceeded along one axis: a travel of 10 isn't a drag yet, 11 is.
static constexpr double StartDistance = 10;
static constexpr double LeaveDistance = 10;

TabDragProcessor::TabDragProcessor(AdvancedTabControl& tabControl, const Ref<AdvancedTabPanel>& tabPanel,
                                   const Ref<AdvancedTabItem>& tab, const ui::InputPointerButtonEventArgs& press)
    : tabControl(tabControl),
      tabPanel(tabPanel),
      tab(tab),
      adapter(RefOf(&tabControl)),
      start(press.GetPosition(nullptr)),
      startInTab(press.GetPosition(tab.get())) {
    adapter.CapturePointer(press);
    subscriptions.push_back(adapter.PointerMoved().Subscribe([this](auto&, const auto& move) { OnPointerMoved(move); }));
    subscriptions.push_back(adapter.PointerReleased().Subscribe([this](auto&, auto&) { Stop(false); }));
    subscriptions.push_back(adapter.PointerCaptureLost().Subscribe([this](auto&, auto&) { Stop(false); }));
    using enum ui::InputAdapterEventKinds;
    adapter.SetAttachedEventKinds(PointerCaptureLost | PointerMoved | PointerReleased);
}

void TabDragProcessor::OnPointerMoved(const ui::InputPointerEventArgs& arguments) {
    Point travel = arguments.GetPosition(nullptr) - start;
    if (!isDragging) {
        bool isFar = std::abs(travel.x) > StartDistance || std::abs(travel.y) > StartDistance;
        if (!isFar || !tabControl.CanTabsDrag() || !tabControl.CanReorderTabs()) return;
        isDragging = true;
        tabControl.AnimateNewTabButtonOpacity(0);
    }
    Point position = arguments.GetPosition(tabPanel.get());
    if (!hasLeft && IsLeaving(position)) {
        // Set before the event, which is thus raised once per drag; if nobody takes over,
        // reordering goes on.
        hasLeft = true;
        if (auto takeOver = tabControl.RaiseTabDragLeavingEvent(arguments, tab, travel)) {
            Stop(true);
            return takeOver();
        }
    }
    Reorder(position);
}

bool TabDragProcessor::IsLeaving(Point position) const {
    // A lone tab has nothing to change places with, so it leaves as soon as it is dragged.
    return tabControl.Items().Count() == 1 ||
           !Rect({}, tabPanel->RenderSize()).Inflate(LeaveDistance, LeaveDistance).Contains(position);
}

/// Two tabs change places when the dragged one covers most of the other.
void TabDragProcessor::Reorder(Point position) {
    const auto& panel = *tabPanel;
    double extent = tab->Place().extent;
    auto range = panel.GetTabDragOffsetRange(tab->LayoutKind());
    double offset = panel.GetLocationExtent(position) - panel.GetLocationExtent(startInTab);
    // Keeps the whole tab within the range: between 0 and 300, a tab of 80 that is wanted at 250
    // stands at 220. If it is longer than the range, the start wins.
    draggedTabOffset = std::max(range.start, std::min(range.end - extent, offset));

    auto group = panel.GetTabItemElements(tab->LayoutKind());
    int order = tab->Place().dragSortOrder;
    int newOrder = order;
    for (const auto& other : group) {
        if (other == tab) continue;
        const auto& place = other->Place();
        double begin = panel.GetLocationExtent(place.target.Position());
        bool liesAfter = order < place.dragSortOrder;
        double edge = draggedTabOffset + (liesAfter ? extent : 0);
        if (edge < begin || edge > begin + place.extent) continue;
        // Say the other tab begins at 100 and is 100 long. Lying after the dragged one, with order
        // 3, it yields its place once the edge reaches 160; before that newOrder is 2. Lying
        // ahead, with order 1, it yields while the edge is below 140.
        bool isBeforeMiddle = edge < begin + place.extent * (liesAfter ? 0.6 : 0.4);
        newOrder = place.dragSortOrder - (liesAfter && isBeforeMiddle) + (!liesAfter && !isBeforeMiddle);
        if (newOrder != order) break;
    }
    // Moves those in between by one, so that no order occurs twice: when the tab goes from 0 to 2,
    // the tabs at 1 and 2 become 0 and 1, and 3 stays.
    for (const auto& other : group) {
        int& each = other->Place().dragSortOrder;
        if (other == tab) {
            each = newOrder;
        } else if (order < each && each <= newOrder) {
            --each;
        } else if (newOrder <= each && each < order) {
            ++each;
        }
    }
    tabPanel->InvalidateArrange();
}

void TabDragProcessor::Stop(bool isCancelled) {
    // Somebody may be raising an event of ours.
    auto self = tabControl.DragProcessor();
    // Stop can be called again, as by a lost capture after a release; a processor that the control
    // no longer holds does nothing.
    if (self.get() != this) return;
    base::ReleaseLater(self);
    bool wasDragging = isDragging;
    // Has to come before the drag is ended, because Commit reads the order that the tabs have
    // during it.
    if (wasDragging && !isCancelled) Commit();
    // Turned off before the capture is released, since losing it calls Stop as well.
    adapter.SetAttachedEventKinds(ui::InputAdapterEventKinds::None);
    adapter.ReleasePointerCaptures();
    tabControl.EndTabDrag();
    if (!wasDragging) return;
    tab->NotifyDropped();
    tabPanel->InvalidateArrange();
    tabControl.AnimateNewTabButtonOpacity(1);
    if (isCancelled) return;
    // The tabs need their final places before the control can scroll to this one.
    tabPanel->UpdateLayout();
    tabControl.EnsureTabItemVisible(*tab);
    tabControl.RaiseTabDragReorderedEvent(tab);
}

/// Gives the items the order that the tabs have. Among the items, those of other kinds may stand anywhere.
void TabDragProcessor::Commit() {
    auto group = tabPanel->GetTabItemElements(tab->LayoutKind());
    auto place = std::ranges::find(group, tab);
    int oldIndex = tabControl.IndexFromContainer(*tab);
    if (place == group.end() || group.size() < 2 || oldIndex < 0) return;
    // A neighbour in the group gives the place among all items. When A of A, B, C, D is dropped
    // behind C, this is 2 + 1 = 3, and then 2, since taking A out moves the others down.
    int newIndex = place == group.begin() ? tabControl.IndexFromContainer(**std::next(place))
                                          : tabControl.IndexFromContainer(**std::prev(place)) + 1;
    if (oldIndex < newIndex) --newIndex;
    if (newIndex != oldIndex) tabControl.MoveTab(oldIndex, newIndex);
}

}  // namespace veltramond::docking
