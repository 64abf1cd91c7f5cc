/*
 * Follows a floating window while it is dragged, finds the dock host under the pointer and docks
 * the windows when they are dropped on a guide. Start subscribes to the keys, NotifyMove picks the
 * target and keeps one guide panel open for it, and Stop reads the result of that panel, closes it
 * and hands the layout change on. The panel holds the current drop result, so it has to be read
 * before the guides close. Listeners learn of changes through one event without data and ask
 * HasTarget, so the state is updated before the event is raised.
 */
#include "veltramond/docking/logic/window_drag_processor.h"

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/frames/floating_window_control.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"
#include "veltramond/ui/input/keyboard.h"

#include <algorithm>
#include <utility>

namespace veltramond::docking {

using platform::VirtualKey;
using platform::VisualTreeHelper;

WindowDragProcessor::WindowDragProcessor(docking::DockSite& dockSite, const Ref<IFloatingWindow>& draggedFloatingWindow)
    : dockSite(dockSite), floatingWindow(draggedFloatingWindow) {
    if (!floatingWindow) throw base::ArgumentNullException(u"draggedFloatingWindow");
    draggedDockHost = floatingWindow->GetDockHost();
    if (!draggedDockHost) {
        throw base::ArgumentException(u"The floating window doesn't contain a DockHost.", u"draggedFloatingWindow");
    }
    originalLocation = floatingWindow->Location();
    isControlKeyDown = ui::Keyboard::IsKeyDown(VirtualKey::Control);
    isShiftKeyDown = ui::Keyboard::IsKeyDown(VirtualKey::Shift);
    for (const auto& window : HierarchyHelper::FindAll<DockingWindow>(*draggedDockHost)) {
        // One window that refuses is enough to forbid the action for the whole group, since they
        // are docked together.
        canAttach = canAttach && window->CanAttachResolved();
        canBecomeDocument = canBecomeDocument && window->CanBecomeDocumentResolved();
        canDock = canDock && window->CanDockResolved();
        canDragToLinkedDockSites = canDragToLinkedDockSites && window->CanDragToLinkedDockSitesResolved();
        // Only tool windows are bound by this setting; a group without any keeps the default of
        // true.
        if (base::As<ToolWindow>(window)) {
            canDockToFloatingDockHostsWithWorkspaces = dockSite.CanToolWindowsDragToFloatingDockHostsWithWorkspaces();
        }
    }
    dockSize = FindDockSize();
}

DockSize WindowDragProcessor::FindDockSize() const {
    auto child = draggedDockHost->Child();
    if (auto* node = dynamic_cast<const IHierarchyContainer*>(child.get())) {
        // The upper limit wins if the two contradict each other: a length of 50 with a least of
        // 100 and a most of 80 gives 80. std::clamp would be undefined there.
        auto limit = [](double length, double least, double most) { return std::min(most, std::max(least, length)); };
        auto size = node->DockedSize();
        auto least = node->MinSize();
        auto most = node->MaxSize();
        return {{limit(size.width, least.width, most.width), limit(size.height, least.height, most.height)}, least};
    }
    auto size = draggedDockHost->FloatingWindowSize();
    // Without a sized child the window's own size is used, but only if both dimensions are set.
    return {size.width > 0 && size.height > 0 ? size : DefaultDockedSize};
}

void WindowDragProcessor::Start() {
    dockSite.BringHostedFloatingWindowToFront(floatingWindow->VisualWindowControl());
    dockSite.CloseAutoHidePopup(true);
    // Wherever the focus is: the keys belong to the drag.
    auto& root = VisualTreeHelper::GetRoot(dockSite);
    // The preview event reaches the root before the focused element sees the key. The handlers
    // hold a bare this, and Stop drops them.
    keys.push_back(root.PreviewKeyDown().Subscribe([this](auto&, auto& key) { OnKeyChanged(key, true); }));
    keys.push_back(root.KeyUp().Subscribe([this](auto&, auto& key) { OnKeyChanged(key, false); }));
}

// --- The dock host under the pointer

std::vector<WindowDragProcessor::Place> WindowDragProcessor::FindPlaces() const {
    std::vector<Place> places;
    for (const auto& dockHost : dockSite.AllLinkedDockHosts()) {
        auto* site = dockHost ? dockHost->GetDockSite() : nullptr;
        // A linked dock site may stand in another window.
        if (dockHost == draggedDockHost || !site || !site->View() || site->View() != dockSite.View()) continue;
        // A dock host that is neither primary nor inside a floating frame is left out.
        if (dockHost->IsPrimaryDockHost()) {
            places.push_back({dockHost, nullptr});
        } else if (auto* window = VisualTreeHelper::GetAncestor<FloatingWindowControl>(*dockHost)) {
            places.push_back({dockHost, RefOf(window)});
        }
    }
    // The topmost frame comes first, which the search for the hit window relies on. Primary dock
    // hosts have no frame and count as 0.
    std::ranges::stable_sort(places, std::greater(), [](const Place& place) {
        return place.window ? platform::Canvas::GetZIndex(*place.window) : 0;
    });
    return places;
}

Ref<DockHost> WindowDragProcessor::FindTargetDockHost(Point location) const {
    struct Candidate {
        Ref<DockHost> dockHost;
        double area;
    };
    std::vector<Candidate> candidates;
    // Gives the area of the element in coordinates of this dock site if the pointer is over it,
    // else nothing.
    auto check = [&](const platform::FrameworkElement& element) {
        auto bounds =
            ui::VisualTreeHelperExtended::TransformTo(element, dockSite).TransformBounds(Rect({}, element.RenderSize()));
        return bounds.Contains(location) ? std::optional(bounds.width * bounds.height) : std::nullopt;
    };
    auto places = FindPlaces();
    Ref<FloatingWindowControl> hitWindow;
    for (const auto& [dockHost, window] : places) {
        // The search ends at the topmost frame under the pointer, so whatever comes later in the
        // order is covered by it and doesn't become a candidate.
        if (window && check(*window)) {
            hitWindow = window;
            break;
        }
        // A primary dock host is tested by the bounds of its whole dock site, not by its own.
        auto area = window ? std::nullopt : check(*dockHost->GetDockSite());
        if (area) candidates.push_back({dockHost, *area});
    }
    for (const auto& [dockHost, window] : places) {
        // The frame was hit, but its dock host may not have been: over a border or title the
        // pointer can be outside the host, which then isn't a candidate.
        auto area = hitWindow && window == hitWindow ? check(*dockHost) : std::nullopt;
        if (area) candidates.push_back({dockHost, *area});
    }
    if (candidates.empty()) return nullptr;

    // Dock sites may stand in windows of other dock sites: the outer ones come first.
    std::ranges::stable_sort(candidates, std::greater(), &Candidate::area);
    int last = static_cast<int>(candidates.size()) - 1;
    auto isOwn = [&](const Candidate& candidate) { return candidate.dockHost->GetDockSite() == &dockSite; };
    // Searched from the back, so the innermost dock host of this dock site is preferred.
    auto own = std::find_if(candidates.rbegin(), candidates.rend(), isOwn);
    // With three candidates of which the first two are own, the reverse search stops at the
    // second: rend - own is 2 and the index 1. If none is own, the result is -1.
    int index = static_cast<int>(candidates.rend() - own) - 1;
    if (index < 0) {
        int depth = 0;
        for (auto* around = dockSite.VisualParent(); around; around = around->VisualParent()) {
            // Counts the dock hosts that this dock site itself stands in. Their number is used as
            // the index, to pass over the outer candidates, and is capped at the last one.
            depth += std::ranges::any_of(places, [&](const Place& place) { return place.dockHost.get() == around; });
        }
        index = std::min(last, depth);
    }
    // Shift goes one step inwards, or outwards from the innermost: of three candidates, 0 becomes
    // 1 and 2 becomes 1. A lone candidate stays chosen.
    if (isShiftKeyDown) index = index == last ? std::max(0, index - 1) : index + 1;
    return candidates[index].dockHost;
}

bool WindowDragProcessor::CanDragTo(const DockHost& target) const {
    if (!canDragToLinkedDockSites && target.GetDockSite() != &dockSite) return false;
    // A primary dock host is accepted even with a workspace; the setting restricts just the
    // floating ones.
    bool holdsWorkspace =
        target.LayoutKind() == DockHostLayoutKind::WorkspaceOnly || target.LayoutKind() == DockHostLayoutKind::Normal;
    return !holdsWorkspace || canDockToFloatingDockHostsWithWorkspaces || target.IsPrimaryDockHost();
}

void WindowDragProcessor::NotifyMove(Point location) {
    auto target = FindTargetDockHost(location);
    if (target && !CanDragTo(*target)) target = nullptr;
    // Also taken when both are null, where there is no panel to test.
    if (target == targetDockHost) return HitTestDockGuides(location);
    // The old panel closes while the old target is still set, and the new one is built from the
    // new target.
    CloseDockGuides();
    SetTargetDockHost(target);
    OpenDockGuides(location);
}

/// The window that is aimed at comes to just below the dragged one.
void WindowDragProcessor::SetTargetDockHost(const Ref<DockHost>& value) {
    targetDockHost = value;
    auto* window = value ? VisualTreeHelper::GetAncestor<FloatingWindowControl>(*value) : nullptr;
    auto dragged = floatingWindow->VisualWindowControl();
    if (window && window != dragged.get() && value->IsFloatingDockHost()) {
        // The dock site of the target does the reordering, which may be a linked one.
        value->GetDockSite()->MoveHostedFloatingWindowBehind(RefOf(window), dragged);
    }
}

// --- The guides

/// Whether the canvas of a dock site lies above a floating window, which may be that of another one.
static bool IsAbove(const DockSite& site, const platform::UIElement& window) {
    const platform::UIElement* inside = &window;
    // Climbs from the window to the first element that also contains the dock site, with inside
    // trailing one step behind as the branch that the window is in.
    for (auto* around = window.VisualParent(); around; inside = std::exchange(around, around->VisualParent())) {
        if (around == &site) return true;
        if (!VisualTreeHelper::IsAncestorOf(*around, site)) continue;
        const auto& siblings = around->VisualChildren();
        auto isFirst = [&](const auto& each) { return each.get() == inside || VisualTreeHelper::IsAncestorOf(*each, site); };
        // Of the two branches, the one found first among the children lies below. If that is the
        // window's, the dock site is above it.
        return std::ranges::find_if(siblings, isFirst)->get() == inside;
    }
    return false;
}

void WindowDragProcessor::OpenDockGuides(Point location) {
    if (!targetDockHost) return;
    dockGuidePanel = Make<DockGuidePanel>(
        DockGuidePanel::Drag{draggedDockHost, targetDockHost, dockSize, canDock, canAttach, canBecomeDocument});
    // With Control held the panel is still created, only transparent, so that releasing the key
    // can fade it in.
    dockGuidePanel->SetOpacity(isTargetDropEnabled ? 1 : 0);
    // The dragged window hides neither the guides nor the preview.
    auto site = RefOf(targetDockHost->GetDockSite());
    // If the target's dock site lies below the dragged window, the panel goes to the canvas of
    // this one instead.
    if (!IsAbove(*site, *floatingWindow->VisualWindowControl())) site = RefOf(&dockSite);
    dockGuidePanelDockSite = site;
    site->SetHostedDockGuidePanel(dockGuidePanel);
    // Tests at once, so a drop without a further move finds a result.
    HitTestDockGuides(location);
}

void WindowDragProcessor::CloseDockGuides() {
    // Has to be asked before the panel goes, as HasTarget is false without one.
    bool hadTarget = HasTarget();
    dockGuidePanel = nullptr;
    // The panel's dock site is held weakly and may be gone by now.
    if (auto site = dockGuidePanelDockSite.lock()) site->SetHostedDockGuidePanel(nullptr);
    dockGuidePanelDockSite.reset();
    if (hadTarget) targetResultChanged.Raise(*this, nullptr);
}

void WindowDragProcessor::HitTestDockGuides(Point location) {
    // Keeps the panel alive for the whole call, even if a listener closes the guides.
    auto panel = dockGuidePanel;
    if (!panel) return;
    auto former = panel->TargetResult();
    // The pointer comes in coordinates of this dock site, while the panel tests in those of its
    // target.
    panel->HitTest(ui::VisualTreeHelperExtended::TransformTo(dockSite, *panel->TargetDockHost()).Transform(location));
    if (panel->TargetResult() != former) targetResultChanged.Raise(*this, nullptr);
}

void WindowDragProcessor::UpdateDockGuideVisibility() {
    // A held key repeats its key-down event; without this check each repeat would start the
    // animation again.
    if (isTargetDropEnabled == !isControlKeyDown) return;
    isTargetDropEnabled = !isControlKeyDown;
    if (!dockGuidePanel) return;
    // The result itself stays, but HasTarget has just flipped with the flag, so listeners are
    // told.
    if (dockGuidePanel->TargetResult()) targetResultChanged.Raise(*this, nullptr);
    ui::FrameworkElementExtensions::AnimateDoubleProperty(dockGuidePanel, u"Opacity", isTargetDropEnabled ? 1 : 0,
                                                          {.duration = 0.1});
}

// --- Keys

void WindowDragProcessor::OnKeyChanged(platform::KeyRoutedEventArgs& arguments, bool isDown) {
    switch (arguments.Key()) {
        case VirtualKey::Shift:
            // Only noted here; the target changes with the next NotifyMove.
            isShiftKeyDown = isDown;
            break;
        case VirtualKey::Control:
            isControlKeyDown = isDown;
            UpdateDockGuideVisibility();
            break;
        case VirtualKey::Escape:
            // The release of Escape isn't marked as handled and goes on to others.
            if (!isDown) return;
            arguments.SetHandled(true);
            return Cancel();
        default:
            return;
    }
    arguments.SetHandled(true);
}

// --- The end

bool WindowDragProcessor::Stop(bool allowTargetDrop) {
    // Handlers that run below may let go of the last reference to this object.
    auto self = RefTo(this);
    // Forgets where the windows came from, so after this they can't be sent back there.
    draggedDockHost->SetDragToFloatOriginalState(std::nullopt);
    keys.clear();
    // Copied before the guides close, since the result belongs to the panel.
    auto result = dockGuidePanel ? dockGuidePanel->TargetResult() : std::nullopt;
    CloseDockGuides();
    if (!allowTargetDrop || !isTargetDropEnabled || !targetDockHost || !result || !result->target) return false;
    // Has to come before Dock, while the dragged dock host still holds the windows and their
    // sizes.
    AdjustDockSizeForTarget(*result);
    return LayoutChangeProcessor(dockSite).Dock(draggedDockHost, result->target, result->side);
}

/// The windows get the room that the preview has shown.
void WindowDragProcessor::AdjustDockSizeForTarget(const DockGuideTargetResult& result) {
    // A drop without a side has no preview strip to take a size from.
    if (!result.side) return;
    Rect bounds;
    auto dockHost = std::dynamic_pointer_cast<DockHost>(result.target);
    auto element = std::dynamic_pointer_cast<platform::FrameworkElement>(result.target);
    if (dockHost && dockHost->ContentHost()) {
        bounds = DockGuidePanel::GetBoundsForDropOnDockHostSide(*dockHost, *result.side, dockSize);
    } else if (result.target->GetDockHost() && element) {
        bounds = DockGuidePanel::GetBoundsForDropOnNestedContainerSide(*result.target->GetDockHost(), *element, *result.side,
                                                                       dockSize);
    } else {
        return;
    }
    // Only the dimension across the chosen edge is taken from the preview. A docked size of 400 by
    // 300 and a preview 250 wide on a horizontal side give 250 by 300.
    auto adjusted = [&](Size size) {
        bool isHorizontal = OrientationOf(*result.side) == platform::Orientation::Horizontal;
        return isHorizontal ? Size(bounds.width, size.height) : Size(size.width, bounds.height);
    };
    auto child = draggedDockHost->Child();
    if (auto* node = dynamic_cast<IHierarchyContainer*>(child.get())) {
        // Writes to the same place that FindDockSize reads from: the child if it has a docked
        // size, else the floating window.
        node->SetDockedSize(adjusted(node->DockedSize()));
    } else if (auto size = draggedDockHost->FloatingWindowSize(); size.width > 0 && size.height > 0) {
        draggedDockHost->SetFloatingWindowSize(adjusted(size));
    }
}

void WindowDragProcessor::Cancel() {
    auto self = RefTo(this);
    // Read before the drag is ended, because Stop wipes this state.
    auto formerState = draggedDockHost->DragToFloatOriginalState();
    auto dragged = draggedDockHost;
    bool wasTransient = dragged->IsTransient();
    floatingWindow->CancelDragMove();
    // The saved state and the location are left alone for a dock host that was transient before
    // the cancelling.
    if (wasTransient) return;
    if (formerState) {
        dragged->RestoreAllDockingWindowsToPriorLocations(formerState);
        // The windows have gone back to their former places, so the dock host made for the drag is
        // no longer needed.
        dragged->Close(true);
    } else {
        // Without a saved state the window was already floating, and it only has to move back.
        floatingWindow->SetLocation(originalLocation);
    }
}

}  // namespace veltramond::docking
