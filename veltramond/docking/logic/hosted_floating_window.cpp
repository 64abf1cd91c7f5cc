/*
 * Shows a dock host in a frame on a dock site's canvas, and carries location, size, state and
 * chrome between the two. OnConstructed builds the frame and subscribes to both sides, Show puts
 * it into the dock site, and OnDockHostClosed takes it out and cuts the ties. A drag runs from
 * OnDragMoveRequested through StartDrag and OnDragMoved to EndDrag, which hands the outcome to the
 * dock site. While it runs, the adapter is set, and other methods read that as the sign of a drag.
 * The transient variant shows a preview instead of the dock host, and decides itself what a drop
 * without a target does.
 */
#include "veltramond/docking/logic/hosted_floating_window.h"

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/frames/floating_window_control.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/logic/magnetism_helper.h"
#include "veltramond/docking/logic/window_drag_processor.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

HostedFloatingWindow::HostedFloatingWindow(const Ref<DockHost>& dockHost) : dockHost(dockHost) {
    if (!dockHost) throw base::ArgumentNullException(u"dockHost");
}

void HostedFloatingWindow::OnConstructed() {
    auto host = GetDockHost();
    auto frame = Make<FloatingWindowControl>(RefTo(this));
    // The member window is a weak reference, so this one keeps the frame alive until Show has
    // handed it to the dock site.
    unshownWindow = frame;
    window = frame;
    FollowDockHost(host);
    FollowWindow(frame, host);
    // The order matters: the minimum size adds the border thickness, which the chrome of the
    // transient variant sets to zero, and the clamping of the size reads that minimum.
    UpdateChrome();
    UpdateMinSize();
    auto size = host->FloatingWindowSize();
    // With limits of 200 and 800, a stored width of 1000 becomes 800 and one of 100 becomes 200.
    // Should the minimum exceed the maximum, the minimum wins.
    frame->SetWidth(std::max(frame->MinWidth(), std::min(frame->MaxWidth(), size.width)));
    frame->SetHeight(std::max(frame->MinHeight(), std::min(frame->MaxHeight(), size.height)));
    if (auto location = host->FloatingWindowLocation()) SetLocation(*location);
    UpdateWindowContent(*frame, host);
}

// --- The frame and the dock host keep in step

void HostedFloatingWindow::FollowDockHost(const Ref<DockHost>& host) {
    auto follow = [this](DockHost::PlainEvent& event, void (HostedFloatingWindow::*update)()) {
        subscriptions.push_back(event.Subscribe([this, update](auto&, auto) { (this->*update)(); }));
    };
    follow(host->CanCloseRequeryRequested(), &HostedFloatingWindow::UpdateChrome);
    follow(host->LayoutKindChanged(), &HostedFloatingWindow::UpdateChrome);
    follow(host->SizeRestrictionChanged(), &HostedFloatingWindow::UpdateMinSize);
    follow(host->Closed(), &HostedFloatingWindow::OnDockHostClosed);
    subscriptions.push_back(host->FloatingWindowStateChanged().Subscribe([this](DockHost& changed, auto) {
        if (auto frame = window.lock()) frame->SetWindowState(changed.FloatingWindowState());
    }));
    subscriptions.push_back(host->DragMoveRequested().Subscribe(
        [this](auto&, const DockHostDragMoveRequestedEventArgs& arguments) { OnDragMoveRequested(arguments); }));
}

void HostedFloatingWindow::FollowWindow(const Ref<FloatingWindowControl>& frame, const Ref<DockHost>& host) {
    subscriptions.push_back(frame->LocationChanged().Subscribe([this](auto&, auto) { OnWindowLocationChanged(); }));
    subscriptions.push_back(frame->StateChanged().Subscribe([this](auto&, auto) { OnWindowStateChanged(); }));
    // Only the size of a normal window is stored, so that maximizing does not overwrite the size
    // to return to.
    subscriptions.push_back(frame->SizeChanged().Subscribe([this](auto&, auto&) {
        auto shown = window.lock();
        auto changed = GetDockHost();
        if (shown && changed && shown->WindowState() == WindowState::Normal) {
            changed->SetFloatingWindowSize(shown->RenderSize());
        }
    }));
    auto bind = &ui::FrameworkElementExtensions::BindToProperty;
    bind(*frame, WindowControl::TitleProperty(), host, DockHost::TitleProperty(), platform::BindingMode::OneWay, nullptr,
         {});
    bind(*frame, WindowControl::IconProperty(), host, DockHost::IconProperty(), platform::BindingMode::OneWay, nullptr, {});
}

// Without a frame, as after closing, the answer is the origin.
Point HostedFloatingWindow::Location() const {
    auto frame = window.lock();
    return frame ? Point(frame->Left(), frame->Top()) : Point();
}

void HostedFloatingWindow::SetLocation(Point value) {
    auto frame = window.lock();
    if (!frame) return;
    frame->SetLeft(value.x);
    frame->SetTop(value.y);
    // Called directly as well, so that the canvas position and the dock host are up to date on
    // return.
    OnWindowLocationChanged();
}

void HostedFloatingWindow::OnWindowLocationChanged() {
    auto frame = window.lock();
    auto host = GetDockHost();
    if (!frame) return;
    // The dock host keeps the location of the normal state, while the canvas position below
    // follows the frame in any state.
    if (host && frame->WindowState() == WindowState::Normal) host->SetFloatingWindowLocation(Location());
    platform::Canvas::SetLeft(*frame, frame->Left());
    platform::Canvas::SetTop(*frame, frame->Top());
}

void HostedFloatingWindow::OnWindowStateChanged() {
    auto frame = window.lock();
    auto host = GetDockHost();
    if (!frame || !host) return;
    host->SetFloatingWindowState(frame->WindowState());
    if (frame->WindowState() != WindowState::Maximized || !host->GetDockSite()) return;
    // Invalidated first, so that the frame gets the bounds of the dock site as it is now, which
    // matters when OnDockSiteResized calls this.
    host->GetDockSite()->InvalidateHostedFloatingWindowContainerBounds();
    frame->SetBounds(host->GetDockSite()->HostedFloatingWindowContainerBounds());
}

/// No window gets lost, however small the dock site becomes, or was when the window opened.
void HostedFloatingWindow::OnDockSiteResized() {
    auto frame = window.lock();
    auto host = GetDockHost();
    // During a drag the pointer decides the location, so a resize leaves the window alone.
    if (!frame || !host || !host->GetDockSite() || adapter) return;
    if (frame->WindowState() == WindowState::Maximized) {
        OnWindowStateChanged();
    } else if (host->GetDockSite()->IsFloatingWindowSnapToScreenEnabled()) {
        SnapToScreen();
    }
}

void HostedFloatingWindow::UpdateMinSize() {
    auto frame = window.lock();
    auto host = GetDockHost();
    if (!frame || !host) return;
    auto border = frame->BorderThickness();
    // The dock host's minimum leaves out the frame: 100 with borders of 1 on both sides makes 102.
    frame->SetMinWidth(host->MinSize().width + border.left + border.right);
    frame->SetMinHeight(host->MinSize().height + border.top + border.bottom);
}

void HostedFloatingWindow::UpdateChrome() {
    auto frame = window.lock();
    auto host = GetDockHost();
    if (frame && host) UpdateWindowChrome(*frame, *host);
}

void HostedFloatingWindow::UpdateWindowChrome(FloatingWindowControl& frame, const DockHost& host) {
    frame.SetHasTitleBar(host.RequiresTitleBar());
    frame.SetHasMinimizeButton(false);
    frame.SetHasMaximizeButton(false);
    frame.SetHasCloseButton(host.CanClose());
}

void HostedFloatingWindow::UpdateWindowContent(FloatingWindowControl& frame, const Ref<DockHost>& host) {
    frame.SetContent(host);
}

// --- Coming and going

void HostedFloatingWindow::Show(bool snapToScreen, bool, bool sizeToContent) {
    auto frame = window.lock();
    auto host = GetDockHost();
    if (!frame || !host || !host->GetDockSite()) return;
    // Holds the dock site to the end of the method, since the opening event below runs handlers.
    auto site = RefOf(host->GetDockSite());
    auto& dockSite = *site;
    if (!sizeToContent) {
        ApplySizeRestriction();
        // A handler may have sent the windows elsewhere: there is nothing left to show.
        if (window.expired() || host->IsFloatingInWindow()) return;
        if (snapToScreen && dockSite.IsFloatingWindowSnapToScreenEnabled()) SnapToScreen();
    }
    // From here on the frame keeps this object alive and the dock site keeps the frame, so
    // unshownWindow can let go once the frame is added.
    frame->SetKeptAlive(RefTo(this));
    dockSite.AddHostedFloatingWindow(frame);
    dockSiteResized = dockSite.SizeChanged().Subscribe([this](auto&, auto&) { OnDockSiteResized(); });
    unshownWindow = nullptr;
    if (!sizeToContent) return;
    // The desired size is read after a layout pass with the frame in its place. Rounding up, 200.3
    // to 201, keeps the last fraction of the content from being cut off.
    frame->UpdateLayout();
    auto desired = ui::FrameworkElementExtensions::GetDesiredSize(*frame);
    frame->SetWidth(std::ceil(desired.width));
    frame->SetHeight(std::ceil(desired.height));
}

// Lets handlers of the opening event change the size. Show has checked that frame, dock host and
// dock site exist.
void HostedFloatingWindow::ApplySizeRestriction() {
    auto frame = window.lock();
    auto host = GetDockHost();
    if (frame->WindowState() != WindowState::Normal) return;
    FloatingWindowOpeningEventArgs arguments{host, host->FloatingWindowSize()};
    auto former = arguments.size;
    RefOf(host->GetDockSite())->RaiseFloatingWindowOpeningEvent(arguments);
    // Compared with the stored size, not with the frame's: if 100 was stored and the minimum made
    // the frame 200 wide, it stays at 200 unless a handler changes the 100.
    if (arguments.size.width != former.width) frame->SetWidth(arguments.size.width);
    if (arguments.size.height != former.height) frame->SetHeight(arguments.size.height);
}

// The limits are the dock site's own area, starting at (0, 0). A result with y at -12 is put at 0,
// while x is taken as it comes. Callers make sure that frame, dock host and dock site exist.
void HostedFloatingWindow::SnapToScreen() {
    auto& dockSite = *GetDockHost()->GetDockSite();
    auto bounds = MagnetismHelper::SnapToBounds(window.lock()->Bounds(), Rect({}, dockSite.RenderSize()),
                                                dockSite.FloatingWindowSnapToScreenThreshold());
    // The title bar stays within reach.
    SetLocation({bounds.x, std::max(0.0, bounds.y)});
}

void HostedFloatingWindow::OnDockHostClosed() {
    auto frame = window.lock();
    auto host = GetDockHost();
    if (!frame) return;
    // The frame keeps this object alive, and removing it from the dock site may drop the last
    // other reference. This method runs from one of the object's own subscriptions, so the release
    // has to wait.
    base::ReleaseLater(frame);
    // The drag ends while frame and dock host are still at hand, and without a drop on a target.
    EndDrag(false);
    frame->SetContent(nullptr);
    if (host && host->GetDockSite()) host->GetDockSite()->RemoveHostedFloatingWindow(frame);
    subscriptions.clear();
    dockSiteResized.End();
    dockHost.reset();
    window.reset();
}

// --- Dragging

void HostedFloatingWindow::OnDragMoveRequested(const DockHostDragMoveRequestedEventArgs& arguments) {
    auto frame = window.lock();
    if (!frame) return;
    // The move comes before Show, so that a new window opens where the drag has taken it. Show is
    // told not to snap, which would pull it away from the pointer.
    SetLocation(Location() + arguments.dragDelta);
    if (!GetDockHost()->IsFloatingInWindow()) Show(false, true, false);
    if (arguments.sourceEventArgs) StartDrag(*arguments.sourceEventArgs);
}

void HostedFloatingWindow::StartDrag(const ui::InputPointerEventArgs& arguments) {
    // One drag at a time: an earlier one ends without a drop on a target.
    EndDrag(false);
    auto host = GetDockHost();
    if (!host || !host->GetDockSite()) return;
    auto dockSite = RefOf(host->GetDockSite());
    dockSite->InvalidateHostedFloatingWindowContainerBounds();
    // The dock site captures the pointer, not the frame, so moves keep arriving wherever the
    // pointer goes.
    if (!ui::InputAdapter::CapturePointer(arguments, *dockSite)) {
        // The button is up already.
        host->SetDragToFloatOriginalState(std::nullopt);
        return OnDropWithNoTarget(false);
    }
    adapter = std::make_shared<ui::InputAdapter>(dockSite);
    dragSubscriptions.push_back(adapter->PointerMoved().Subscribe([this](auto&, const auto& moved) { OnDragMoved(moved); }));
    dragSubscriptions.push_back(adapter->PointerReleased().Subscribe([this](auto&, auto&) { EndDrag(true); }));
    dragSubscriptions.push_back(
        adapter->PointerCaptureLost().Subscribe([this](platform::UIElement& element, const auto& lost) {
            // The loss of an earlier capture is told late.
            if (std::ranges::count(element.PointerCaptures(), lost.WrappedEventArgs().Pointer()) == 0) EndDrag(true);
        }));
    // A window that closes meanwhile tells of no release.
    dragSubscriptions.push_back(dockSite->Unloaded().Subscribe([this](auto&, auto) { EndDrag(false); }));
    using enum ui::InputAdapterEventKinds;
    adapter->SetAttachedEventKinds(PointerCaptureLost | PointerMoved | PointerReleased);
    // Keeps the grabbed spot under the pointer: a window at (300, 200) grabbed at (340, 210) gives
    // (-40, -10), and a pointer at (400, 250) then puts it at (360, 240).
    windowPointerOffset = Location() - arguments.GetPosition(dockSite.get());
    auto processor = dockSite->StartWindowDrag(RefTo(this));
    dragProcessor = processor;
    dragSubscriptions.push_back(
        processor->TargetResultChanged().Subscribe([this](auto&, auto) { OnTargetResultChanged(); }));
}

void HostedFloatingWindow::OnDragMoved(const ui::InputPointerEventArgs& arguments) {
    // Keeps this object alive to the end, as the calls below may run handlers that close the
    // window.
    auto self = RefTo(this);
    auto frame = window.lock();
    auto host = GetDockHost();
    auto dockSite = host ? RefOf(host->GetDockSite()) : nullptr;
    if (!frame || !dockSite) return;
    auto pointer = arguments.GetPosition(dockSite.get());
    Rect bounds(pointer + windowPointerOffset, frame->Bounds().Size());
    // The frame may adjust the bounds, and just their position is used: a drag does not resize.
    SetLocation(frame->GetAdjustedBounds(bounds, ResizeOperation::None).Position());
    dockSite->NotifyWindowDragMove(pointer);
}

void HostedFloatingWindow::EndDrag(bool allowTargetDrop) {
    // Taking the adapter out first makes a drag end once: a capture loss after the release finds
    // nothing here and returns.
    auto ending = std::exchange(adapter, nullptr);
    if (!ending) return;
    auto self = RefTo(this);
    // One of its events may be running, and so may ours.
    base::ReleaseLater(ending);
    base::ReleaseLater(self);
    // The handlers go before the captures are released, so that the loss this causes does not come
    // back to them.
    dragSubscriptions.clear();
    dragProcessor.reset();
    ending->SetAttachedEventKinds(ui::InputAdapterEventKinds::None);
    ending->ReleasePointerCaptures();
    // Taken from the adapter, since the dock host may have left its dock site or be gone by now.
    auto dockSite = base::As<DockSite>(ending->TargetElement());
    // The callback refers to locals of this call, so it must not be used after EndDrag returns.
    if (dockSite) dockSite->StopWindowDrag(self, allowTargetDrop, [&] { OnDropWithNoTarget(allowTargetDrop); });
}

// --- The preview

void HostedTransientFloatingWindow::UpdateWindowContent(FloatingWindowControl& frame, const Ref<DockHost>&) {
    auto preview = Make<FloatPreview>();
    preview->SetOpacity(0.4);
    frame.SetContent(preview);
}

void HostedTransientFloatingWindow::UpdateWindowChrome(FloatingWindowControl& frame, const DockHost&) {
    frame.SetBackground(nullptr);
    frame.SetBorderThickness({});
    frame.SetHasTitleBar(false);
    frame.SetHasShadow(false);
}

/// The guides have a preview of their own.
void HostedTransientFloatingWindow::OnTargetResultChanged() {
    auto frame = VisualWindowControl();
    auto processor = dragProcessor.lock();
    // Hidden by opacity and not removed, so that the frame keeps its place and reappears as soon
    // as the target is lost.
    if (frame && processor) frame->SetOpacity(processor->HasTarget() ? 0 : 1);
}

void HostedTransientFloatingWindow::OnDropWithNoTarget(bool allowTargetDrop) {
    auto host = GetDockHost();
    if (!host) return;
    auto* dockSite = host->GetDockSite();
    // A real drop turns the preview into a floating window, and success ends here. A cancelled
    // drag, or a failed attempt, goes on to close the transient dock host.
    if (allowTargetDrop && dockSite && LayoutChangeProcessor(*dockSite).FloatTransientDockHost(host)) return;
    // Taken off before closing, so that Close no longer finds the child in this dock host.
    host->SetVirtualChild(nullptr, nullptr);
    host->Close(true);
}

}  // namespace veltramond::docking
