/*
 * Manages the floating part of a dock site: the dock hosts that float, the frames that show them
 * inside the site, and the drag of such a window. The frames stand in hostedFloatingWindows from
 * back to front, and the methods that add or reorder them call ShowHostedFloatingWindows to turn
 * that order into z-indices on adornmentHost. That canvas may be absent; the lists are then still
 * kept and only the placing is skipped. At most one drag is current, held in windowDragProcessor
 * from StartWindowDrag to StopWindowDrag.
 */
#include "veltramond/base/rounding.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/frames/floating_window_control.h"
#include "veltramond/docking/guides/dock_guide_panel.h"
#include "veltramond/docking/logic/hosted_floating_window.h"
#include "veltramond/docking/logic/window_drag_processor.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>

namespace veltramond::docking {

using platform::Canvas;

// Frames are numbered from 1 upwards, so the guide panel stays above them as long as there are
// fewer than 10000.
static constexpr int ZIndexHostedDockGuidePanel = 10000;

// --- Floating dock hosts

Ref<docking::DockHost> DockSite::CreateFloatingDockHost() {
    auto dockHost = Make<docking::DockHost>();
    floatingDockHosts.Add(dockHost);
    dockHost->SetDockSite(this);
    return dockHost;
}

Ref<docking::DockHost> DockSite::CreateOrFindFloatingDockHost(const base::Guid& uniqueId) {
    auto isWanted = [&](const auto& dockHost) { return dockHost->UniqueId() == uniqueId; };
    auto found = std::ranges::find_if(floatingDockHosts, isWanted);
    // A default id means that no particular host is wanted: it leads to a new one, even if a
    // listed host has the same default id.
    if (uniqueId != base::Guid() && found != floatingDockHosts.end()) return *found;
    auto dockHost = CreateFloatingDockHost();
    if (uniqueId != base::Guid()) dockHost->SetUniqueId(uniqueId);
    return dockHost;
}

std::vector<Ref<docking::DockHost>> DockSite::GetFloatingDockHostsByZOrder() const {
    std::vector<Ref<docking::DockHost>> dockHosts(floatingDockHosts.begin(), floatingDockHosts.end());
    // Ascending by time, so the host that had the focus last comes last. The sort is stable, and
    // hosts with equal times keep their order in the list.
    std::ranges::stable_sort(dockHosts, {}, [](const auto& dockHost) { return dockHost->LastFocusedDateTime(); });
    return dockHosts;
}

/// Over what it is torn from, under the pointer that tears it, or in the middle.
Ref<IFloatingWindow> DockSite::CreateFloatingWindow(const Ref<docking::DockHost>& dockHost,
                                                    platform::Control* targetOverlayControl, Point overlayDelta,
                                                    bool isTransient) {
    if (!dockHost) throw base::ArgumentNullException(u"dockHost");
    auto size = dockHost->FloatingWindowSize();
    if (targetOverlayControl) {
        // The window takes over the bounds of the control, in coordinates of the canvas and
        // shifted by overlayDelta. Without a canvas the position is overlayDelta alone, with the
        // control's own size. Both are stored in the dock host first, because the window is made
        // from it.
        size = targetOverlayControl->RenderSize();
        Rect place({}, size);
        if (adornmentHost) place = targetOverlayControl->TransformToVisual(adornmentHost.get()).TransformBounds(place);
        dockHost->SetFloatingWindowLocation(place.Position() + overlayDelta);
        dockHost->SetFloatingWindowSize(place.Size());
    } else if (dockHost->DragToFloatOriginalState() && adornmentHost) {
        constexpr double distanceToEdge = 10;
        // Here overlayDelta is the pointer itself, in coordinates of this dock site. The window is
        // centred on it sideways, with its top edge 10 above: a pointer at (300, 200) on the
        // canvas and a width of 400 give (100, 190).
        auto pointer = ui::VisualTreeHelperExtended::TransformTo(*this, *adornmentHost).Transform(overlayDelta);
        dockHost->SetFloatingWindowLocation(
            Point(pointer.x - base::RoundHalfToEven(size.width / 2), pointer.y - distanceToEdge));
    }
    auto window = isTransient ? Make<HostedTransientFloatingWindow>(dockHost) : Make<HostedFloatingWindow>(dockHost);
    // Centring has to wait until the window exists, since it needs the size of the frame, and it
    // applies only if no location is known by now.
    if (!dockHost->FloatingWindowLocation() && adornmentHost) {
        // A room of 800 and a length of 300 give 250. A frame larger than the canvas would give a
        // negative offset and is held at 0, so that its top left corner stays on the canvas.
        auto center = [](double room, double length) { return std::max(0.0, base::RoundHalfToEven((room - length) / 2)); };
        auto frame = window->VisualWindowControl();
        window->SetLocation(Point(center(adornmentHost->ActualWidth(), frame->Width()),
                                  center(adornmentHost->ActualHeight(), frame->Height())));
    }
    return window;
}

// --- Their frames, from back to front

Ref<FloatingWindowControl> DockSite::FindHostedFloatingWindow(const docking::DockHost& dockHost) const {
    auto shows = [&](const auto& window) { return window->FloatingDockHost().get() == &dockHost; };
    auto found = std::ranges::find_if(hostedFloatingWindows, shows);
    return found == hostedFloatingWindows.end() ? nullptr : *found;
}

/// On the canvas of the template, if there is one.
void DockSite::ShowHostedFloatingWindows() {
    if (!adornmentHost) return;
    auto children = adornmentHost->Children();
    int next = 1;
    // The loop runs over a copy, so a list that changes while a child is added does not break it.
    // Three windows get 1, 2 and 3; one that is on the canvas already only gets its new number.
    for (const auto& window : std::vector(hostedFloatingWindows)) {
        Canvas::SetZIndex(*window, next++);
        if (!children.Contains(*window)) children.Add(window);
    }
}

void DockSite::AddHostedFloatingWindow(const Ref<FloatingWindowControl>& window) {
    if (!window) throw base::ArgumentNullException(u"window");
    // Adding a window again changes nothing, not even its place in the order.
    if (std::ranges::count(hostedFloatingWindows, window) > 0) return;
    hostedFloatingWindows.push_back(window);
    ShowHostedFloatingWindows();
}

void DockSite::RemoveHostedFloatingWindow(const Ref<FloatingWindowControl>& window) {
    if (!window) throw base::ArgumentNullException(u"window");
    // The others keep their numbers: when 1, 2, 3 loses the 2, then 1 and 3 still stand in the
    // right order.
    std::erase(hostedFloatingWindows, window);
    if (adornmentHost) adornmentHost->Children().Remove(*window);
}

void DockSite::BringHostedFloatingWindowToFront(const Ref<FloatingWindowControl>& window) {
    auto place = std::ranges::find(hostedFloatingWindows, window);
    // Rotating moves this window to the end and keeps the order of the others: A, B, C with A
    // brought forward becomes B, C, A. An unknown window leaves the order as it is.
    if (place != hostedFloatingWindows.end()) std::rotate(place, place + 1, hostedFloatingWindows.end());
    ShowHostedFloatingWindows();
}

void DockSite::MoveHostedFloatingWindowBehind(const Ref<FloatingWindowControl>& window,
                                              const Ref<FloatingWindowControl>& targetWindow) {
    auto isThere = [&](const auto& each) { return std::ranges::count(hostedFloatingWindows, each) > 0; };
    // Both have to be listed. Otherwise an unknown window would get into the list, or a missing
    // target would put the window at the very front.
    if (window == targetWindow || !isThere(window) || !isThere(targetWindow)) return;
    std::erase(hostedFloatingWindows, window);
    // The target is looked up after the removal, which may have shifted it: in A, B, C, moving A
    // behind C gives B, A, C.
    hostedFloatingWindows.insert(std::ranges::find(hostedFloatingWindows, targetWindow), window);
    ShowHostedFloatingWindows();
}

Rect DockSite::HostedFloatingWindowContainerBounds() const {
    // Worked out on first use and then kept, so a new size or container has no effect until the
    // field is emptied.
    if (!hostedFloatingWindowContainerBounds) {
        auto container = HostedFloatingWindowContainer();
        // A container that does not enclose this dock site is ignored in favour of the site's own
        // area. The result is in coordinates of the dock site, so a container that begins further
        // left or higher has a negative position.
        if (container && ui::VisualTreeHelperExtended::IsAncestorOf(*container, *this)) {
            hostedFloatingWindowContainerBounds =
                container->TransformToVisual(this).TransformBounds(Rect({}, container->RenderSize()));
        } else {
            hostedFloatingWindowContainerBounds = Rect({}, RenderSize());
        }
    }
    return *hostedFloatingWindowContainerBounds;
}

void DockSite::ResetHostedFloatingWindowFades() {
    for (const auto& window : hostedFloatingWindows) window->ResetFade();
}

// --- Dragging

Ref<WindowDragProcessor> DockSite::StartWindowDrag(const Ref<IFloatingWindow>& floatingWindow) {
    // Ends a drag that is still under way, without a drop, before its processor is replaced.
    StopWindowDrag(nullptr, false, nullptr);
    auto processor = Make<WindowDragProcessor>(*this, floatingWindow);
    // Set before Start, so code that Start calls can find the drag. The local reference keeps the
    // processor alive even if the drag ends before this method returns.
    windowDragProcessor = processor;
    processor->Start();
    DockingWindowsEventArgs arguments(*floatingWindow->GetDockHost());
    RaiseWindowsDraggingEvent(arguments);
    return processor;
}

// Returns whether the window was docked. A null window ends whatever drag is current.
// noTargetAction runs if nothing was docked or if another window is being dragged, but not if
// there is no drag at all.
bool DockSite::StopWindowDrag(const Ref<IFloatingWindow>& floatingWindow, bool allowTargetDrop,
                              const std::function<void()>& noTargetAction) {
    if (floatingWindow && windowDragProcessor && windowDragProcessor->DraggedFloatingWindow() != floatingWindow) {
        // Another finger has taken another window meanwhile.
        if (noTargetAction) noTargetAction();
        return false;
    }
    // The field is emptied before Stop, so a nested call finds no drag and does not stop the same
    // processor twice.
    auto processor = std::exchange(windowDragProcessor, nullptr);
    if (!processor) return false;
    // Nothing is left in the dock host after a drop.
    auto dockHost = floatingWindow ? floatingWindow->GetDockHost() : nullptr;
    auto arguments = dockHost ? DockingWindowsEventArgs(*dockHost) : DockingWindowsEventArgs();
    bool isDocked = processor->Stop(allowTargetDrop);
    if (!isDocked && noTargetAction) noTargetAction();
    // Raised last, so handlers see the result of the drop or of noTargetAction.
    if (dockHost) RaiseWindowsDraggedEvent(arguments);
    return isDocked;
}

void DockSite::NotifyWindowDragMove(Point location) {
    // The copy holds the processor until the move is dealt with, even if the field is emptied
    // meanwhile.
    if (auto processor = windowDragProcessor) processor->NotifyMove(location);
}

/// Over the whole of its target.
void DockSite::SetHostedDockGuidePanel(const Ref<DockGuidePanel>& value) {
    // Setting the same panel again does not place it anew, even if its target has moved or changed
    // its size.
    if (value == hostedDockGuidePanel) return;
    if (hostedDockGuidePanel && adornmentHost) adornmentHost->Children().Remove(*hostedDockGuidePanel);
    hostedDockGuidePanel = value;
    // Without a canvas the panel is remembered but not shown. With one, the panel must have a
    // target dock host, whose position and size it takes over below.
    if (!value || !adornmentHost) return;
    const auto& target = *value->TargetDockHost();
    auto place = ui::VisualTreeHelperExtended::TransformTo(target, *adornmentHost).Transform({});
    Canvas::SetZIndex(*value, ZIndexHostedDockGuidePanel);
    Canvas::SetLeft(*value, place.x);
    Canvas::SetTop(*value, place.y);
    value->SetWidth(target.ActualWidth());
    value->SetHeight(target.ActualHeight());
    adornmentHost->Children().Add(value);
}

}  // namespace veltramond::docking
