/*
 * Scrolls on a timer while a dragged pointer rests or moves near an edge. A move stores the place
 * and starts the timer; each tick tries the inner viewer and, if that does not scroll, the outer
 * one. After a step the last pointer event is handed to the callback again, since other content
 * now lies below the same place. The scroll modes are read when a viewer is found, switched off
 * while a finger holds, and written back at the end.
 */
#include "veltramond/taskboard/task_board_drag_scroll_manager.h"

#include "veltramond/platform/elements/panel.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>

namespace veltramond::taskboard {

using platform::Orientation;
using platform::ScrollMode;
using platform::ScrollViewer;

// The width of the band at an edge, and what a tick scrolls at the very edge.
static constexpr double ScrollHoverAreaExtent = 40;
static constexpr double ScrollExtent = 25;

// Without a panel, or without a scroll viewer around it, the element stays null, and disabling and
// restoring do nothing.
TaskBoardDragScrollManager::Viewer::Viewer(const platform::Panel* panel) {
    auto* viewer = panel ? ui::VisualTreeHelperExtended::GetAncestor<ScrollViewer>(*panel) : nullptr;
    if (!viewer) return;
    element = std::static_pointer_cast<ScrollViewer>(platform::RefOf(*viewer));
    horizontalMode = element->HorizontalScrollMode();
    verticalMode = element->VerticalScrollMode();
}

void TaskBoardDragScrollManager::Viewer::Disable() const {
    if (!element) return;
    element->ChangeValue(ScrollViewer::HorizontalScrollModeProperty(), ScrollMode::Disabled);
    element->ChangeValue(ScrollViewer::VerticalScrollModeProperty(), ScrollMode::Disabled);
}

void TaskBoardDragScrollManager::Viewer::Restore() const {
    if (!element) return;
    element->ChangeValue(ScrollViewer::HorizontalScrollModeProperty(), horizontalMode);
    element->ChangeValue(ScrollViewer::VerticalScrollModeProperty(), verticalMode);
}

// The element must not be null here; the caller sees to that. Only the coordinate along the
// orientation counts, also for the test whether the place is inside.
bool TaskBoardDragScrollManager::Viewer::CheckForScroll(Orientation orientation, bool mustBeInside, Point place) const {
    bool isHorizontal = orientation == Orientation::Horizontal;
    double coordinate = isHorizontal ? place.x : place.y;
    double extent = isHorizontal ? element->ActualWidth() : element->ActualHeight();
    double offset = isHorizontal ? element->HorizontalOffset() : element->VerticalOffset();
    double end = isHorizontal ? element->ScrollableWidth() : element->ScrollableHeight();
    if (mustBeInside && (coordinate < 0 || coordinate >= extent)) return false;

    // The step grows evenly towards the edge: 0 at a distance of 40, 12.5 at 20 and 25 at the
    // edge. Beyond the edge the distance is negative and counts as 0, so the step stays at 25.
    auto stepAt = [](double distance) {
        return (ScrollHoverAreaExtent - std::max(0.0, distance)) / ScrollHoverAreaExtent * ScrollExtent;
    };
    double target = offset;
    if (coordinate < ScrollHoverAreaExtent) {
        target = std::max(0.0, offset - stepAt(coordinate));
    } else if (coordinate >= extent - ScrollHoverAreaExtent) {
        target = std::min(end, offset + stepAt(extent - coordinate));
    }
    // Already at the end of the range, or outside both bands. The answer false lets the outer
    // viewer have its turn.
    if (target == offset) return false;
    return element->ChangeView(isHorizontal ? std::optional(target) : std::nullopt,
                               isHorizontal ? std::nullopt : std::optional(target));
}

TaskBoardDragScrollManager::TaskBoardDragScrollManager(const platform::Panel& panel, Orientation primaryOrientation,
                                                       const platform::Panel* secondaryPanel,
                                                       Orientation secondaryOrientation, ScrollCallback scrollCallback)
    : primary(&panel),
      primaryOrientation(primaryOrientation),
      secondary(secondaryPanel),
      secondaryOrientation(secondaryOrientation),
      scrollCallback(std::move(scrollCallback)) {
    // Nothing ticks yet: the first move starts the timer.
    ticks = timer.Tick().Subscribe([this](auto&, auto) { CheckForScroll(); });
    AttachToScrollViewers();
}

void TaskBoardDragScrollManager::AttachToScrollViewers() {
    if (!primary.element) return;
    // A finger that rests takes the card, and does not pan what is below.
    holding = primary.element->Holding().Subscribe([this](auto&, platform::HoldingRoutedEventArgs& arguments) {
        if (arguments.HoldingState() != platform::HoldingState::Started) return;
        if (arguments.PointerDeviceType() != platform::PointerDeviceType::Touch) return;
        primary.Disable();
        secondary.Disable();
    });
}

void TaskBoardDragScrollManager::NotifyMove(const ui::InputPointerEventArgs& arguments) {
    if (!primary.element) return;
    // An empty location means that the timer does not run, so it is started once and not with
    // every move.
    if (!location) timer.Start();
    location = arguments.GetPosition(primary.element.get());
    lastEventArgs =
        std::static_pointer_cast<platform::PointerRoutedEventArgs>(arguments.WrappedEventArgs().shared_from_this());
}

void TaskBoardDragScrollManager::NotifyPanelChange(const platform::Panel& panel) {
    // Must come before the new viewer is read. If both panels lie in the same viewer, its modes
    // would otherwise be read while disabled, and later restored as such.
    Stop();
    primary = Viewer(&panel);
    lastEventArgs = nullptr;
    AttachToScrollViewers();
}

void TaskBoardDragScrollManager::Stop() {
    timer.Stop();
    // Also tells the next move to start the timer again, which a change of panel relies on.
    location.reset();
    holding = {};
    primary.Restore();
    secondary.Restore();
}

void TaskBoardDragScrollManager::CheckForScroll() {
    if (!location || !lastEventArgs) return;
    // With an outer viewer the inner one scrolls only while the pointer is inside it; alone, it
    // goes on scrolling beyond its edge.
    bool hasScrolled = primary.CheckForScroll(primaryOrientation, secondary.element != nullptr, *location);
    if (!hasScrolled && secondary.element) {
        // The location is kept relative to the inner viewer and has to be translated for the outer
        // one.
        Point outside = ui::VisualTreeHelperExtended::TransformTo(*primary.element, *secondary.element).Transform(*location);
        hasScrolled = secondary.CheckForScroll(secondaryOrientation, false, outside);
    }
    if (!hasScrolled) return;
    // The callback may lead to a change of panel, which clears the member. The copy keeps the
    // event alive until the callback returns.
    auto arguments = lastEventArgs;
    scrollCallback(ui::InputPointerEventArgs(*arguments));
}

}  // namespace veltramond::taskboard
