/*
 * Frames the documents of a standard MDI host and lays them out on its canvas. The items control
 * makes a frame for each document and binds title, buttons, bounds and state to it, the last two
 * both ways. A frame reaches its host through a weak link, set on preparation and dropped on
 * clearing, and its methods cope with a host that is gone. State changes are passed on to the
 * host, while moves set the canvas position and make the panel measure again. The panel then puts
 * each frame at its own Left and Top.
 */
#include "veltramond/docking/frames/standard_mdi_window_control.h"

#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/standard_mdi_host.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/tabs/value_converters.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/windows/core_dispatcher.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>

namespace veltramond::docking {

using platform::BindingMode;
using platform::UIElement;

// --- Frame

Ref<DockingWindow> StandardMdiWindowControl::GetDockingWindow() const {
    return base::As<DockingWindow>(Content().Object());
}

DockSite* StandardMdiWindowControl::GetDockSite() const {
    auto window = GetDockingWindow();
    return window ? window->GetDockSite() : nullptr;
}

DockHost* StandardMdiWindowControl::GetDockHost() const {
    auto mdiHost = host.lock();
    return mdiHost ? mdiHost->GetDockHost() : nullptr;
}

IMdiHost* StandardMdiWindowControl::GetMdiHost() const {
    return host.lock().get();
}

// With a host this is the host's primary window, which can differ from the document in this frame;
// only without a host does the frame answer with its own.
Ref<DockingWindow> StandardMdiWindowControl::SelectedWindow() const {
    auto mdiHost = host.lock();
    return mdiHost ? mdiHost->PrimaryWindow() : GetDockingWindow();
}

// Ignores null, a document that is not in this frame, and one that is primary already, so that
// selecting it again does not reorder the windows.
void StandardMdiWindowControl::SelectWindow(const Ref<DockingWindow>& window) {
    auto mdiHost = host.lock();
    if (window && mdiHost && window == GetDockingWindow() && window != mdiHost->PrimaryWindow()) {
        mdiHost->BringToFront(window);
    }
}

std::vector<Ref<DockingWindow>> StandardMdiWindowControl::GetWindows() const {
    auto window = GetDockingWindow();
    return window ? std::vector{window} : std::vector<Ref<DockingWindow>>();
}

bool StandardMdiWindowControl::RemoveWindow(const DockingWindow& window) {
    auto mdiHost = host.lock();
    auto own = GetDockingWindow();
    return mdiHost && own.get() == &window && mdiHost->Windows().Remove(own);
}

Rect StandardMdiWindowControl::GetAdjustedBounds(const Rect& bounds, ResizeOperation operation) const {
    auto mdiHost = host.lock();
    auto* dockSite = GetDockSite();
    if (!mdiHost || !mdiHost->GetDockHost() || !dockSite) return bounds;
    auto frames = mdiHost->GetMdiWindows();
    std::vector<const IBoundsProvider*> windows;
    // These raw pointers borrow from frames, which has to stay in scope until KeepTogether
    // returns.
    for (const auto& frame : frames) windows.push_back(frame.get());
    return KeepTogether(*dockSite, windows, Rect({}, mdiHost->GetCanvasSize()), bounds, operation);
}

void StandardMdiWindowControl::UpdateIsActive() {
    SetIsActive(FocusHelper::IsInUse(*this));
}

void StandardMdiWindowControl::OnActivated() {
    auto* dockHost = GetDockHost();
    auto* dockSite = GetDockSite();
    if (dockSite && dockHost && !dockHost->IsInLayoutChange())
        dockSite->ChangeValue(DockSite::ActiveWindowProperty(), GetDockingWindow());
}

void StandardMdiWindowControl::OnClosed() {
    if (auto window = GetDockingWindow()) window->Close();
}

void StandardMdiWindowControl::OnContentChanged(const Value& oldContent, const Value& newContent) {
    WindowControl::OnContentChanged(oldContent, newContent);
    auto self = std::static_pointer_cast<StandardMdiWindowControl>(shared_from_this());
    auto former = base::As<DockingWindow>(oldContent.Object());
    // Lets go only of a document that still names this frame as its container; one that has
    // already moved to another container keeps that one.
    if (former && former->ParentActiveContainer() == self) {
        // As long as it is a document there, it belongs to the host.
        auto mdiHost = host.lock();
        bool staysThere = mdiHost && mdiHost->Windows().Contains(former);
        former->SetParentActiveContainer(staysThere ? mdiHost : nullptr);
    }
    if (auto window = base::As<DockingWindow>(newContent.Object())) window->SetParentActiveContainer(self);
}

void StandardMdiWindowControl::OnLocationChanged() {
    platform::Canvas::SetLeft(*this, Left());
    platform::Canvas::SetTop(*this, Top());
    if (auto* panel = dynamic_cast<platform::Panel*>(VisualParent())) panel->InvalidateMeasure();
    auto mdiHost = host.lock();
    // Remembers the distance from the lower edge: in a host 600 high, a minimized frame at 570
    // gives 30. Moves in other states leave the value alone.
    if (mdiHost && WindowState() == docking::WindowState::Minimized) minimizedOffset = mdiHost->ActualHeight() - Top();
}

/// One that is maximized is to fill the host at once; the others wait until they know their size.
void StandardMdiWindowControl::OnStateChanged() {
    auto mdiHost = host.lock();
    auto window = GetDockingWindow();
    if (!mdiHost || !window) return;
    if (WindowState() == docking::WindowState::Maximized) return mdiHost->NotifyWindowStateChanged(window);
    if (!Dispatcher()) return;
    // The host is captured weakly, so the queued call does nothing once it is gone, while the
    // window is held until the call has run. isNew is read now and not when the call runs, because
    // the frame may have loaded by then.
    Dispatcher()
        ->RunAsync(platform::CoreDispatcherPriority::Low,
                   [link = host, window, isNew = !IsLoaded()] {
                       if (auto later = link.lock()) later->NotifyWindowStateChanged(window, isNew);
                   })
        .Forget();
}

void StandardMdiWindowControl::OnTitleBarMenuOpening(DockingMenuEventArgs& arguments) {
    auto* dockSite = GetDockSite();
    if (!dockSite) return;
    // A second event goes out through the dock site, where handlers can exchange the menu or
    // cancel; cancelling leaves the title bar without a menu.
    DockingMenuEventArgs opening;
    opening.kind = DockingMenuKind::StandardMdiWindowControlContextMenu;
    opening.window = GetDockingWindow();
    opening.menu = dockSite->CreateStandardMdiWindowContextMenu(opening.window);
    dockSite->RaiseMenuOpeningEvent(opening);
    arguments.menu = opening.cancel ? nullptr : opening.menu;
}

// --- Items

bool StandardMdiItemsControl::IsItemItsOwnContainerOverride(const Value& item) const {
    return base::As<StandardMdiWindowControl>(item.Object()) != nullptr;
}

Ref<UIElement> StandardMdiItemsControl::GetContainerForItemOverride() const {
    return Make<StandardMdiWindowControl>();
}

void StandardMdiItemsControl::PrepareContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::PrepareContainerForItemOverride(container, item);
    auto* frame = dynamic_cast<StandardMdiWindowControl*>(&container);
    auto window = base::As<DockingWindow>(item.Object());
    if (!frame || !window) return;
    // Null when this control is not inside a host. The frame then still gets its bindings to the
    // document, but no starting size or z-index.
    auto host = RefOf(platform::VisualTreeHelper::GetAncestor<StandardMdiHost>(*this));
    frame->SetStandardMdiHost(host);
    auto bind = [&](const platform::DependencyProperty& target, const platform::DependencyProperty& source,
                    BindingMode mode = BindingMode::OneWay, Ref<platform::IValueConverter> converter = nullptr) {
        ui::FrameworkElementExtensions::BindToProperty(*frame, target, window, source, mode, std::move(converter));
    };
    using Frame = WindowControl;
    using Window = DockingWindow;
    bind(Frame::ContextContentProperty(), Window::DataContextProperty(), BindingMode::OneWay, Make<NonUIElementConverter>());
    bind(Frame::ContextContentTemplateProperty(), Window::StandardMdiTitleBarContextContentTemplateProperty());
    bind(Frame::HasCloseButtonProperty(), Window::CanCloseResolvedProperty());
    bind(Frame::HasMaximizeButtonProperty(), Window::CanStandardMdiMaximizeResolvedProperty());
    bind(Frame::HasMinimizeButtonProperty(), Window::CanStandardMdiMinimizeResolvedProperty());
    bind(Frame::IconProperty(), Window::ImageSourceProperty());
    // Two ways, as is WindowState below: changes made in the frame are written to the document as
    // well.
    bind(Frame::RestoredBoundsProperty(), Window::StandardMdiBoundsProperty(), BindingMode::TwoWay);
    bind(Frame::TitleProperty(), Window::TitleProperty());
    bind(Frame::WindowStateProperty(), Window::StandardMdiWindowStateProperty(), BindingMode::TwoWay);
    if (base::As<DocumentWindow>(window)) bind(Frame::IsReadOnlyProperty(), DocumentWindow::IsReadOnlyProperty());
    if (!host) return;
    ui::FrameworkElementExtensions::BindToProperty(*frame, Frame::IsMaximizedFrameVisibleProperty(), host,
                                                   StandardMdiHost::AreMaximizedWindowFramesVisibleProperty());
    auto bounds = window->StandardMdiBounds();
    // The stored size is not applied to a maximized frame, with empty bounds, or to a window that
    // sizes itself to its content, where a fixed width and height would override the measured
    // size.
    if (frame->WindowState() != WindowState::Maximized && !bounds.IsEmpty() &&
        !Has(window->SizeToContentModes(), SizeToContentModes::StandardMdi)) {
        frame->SetWidth(bounds.width);
        frame->SetHeight(bounds.height);
    }
    platform::Canvas::SetZIndex(*frame, host->GetNextZIndex(window.get()));
}

void StandardMdiItemsControl::ClearContainerForItemOverride(UIElement& container, const Value& item) {
    ItemsControl::ClearContainerForItemOverride(container, item);
    auto* frame = dynamic_cast<StandardMdiWindowControl*>(&container);
    if (!frame) return;
    // The host goes first: if clearing WindowState leads to OnStateChanged, that finds no host and
    // returns, instead of having the host place a frame that is being given up.
    frame->SetStandardMdiHost(nullptr);
    using Frame = WindowControl;
    // Has to name each property bound in PrepareContainerForItemOverride, or the frame would stay
    // tied to its former document.
    for (const auto* property :
         {&Frame::ContextContentProperty(), &Frame::ContextContentTemplateProperty(), &Frame::HasCloseButtonProperty(),
          &Frame::HasMaximizeButtonProperty(), &Frame::HasMinimizeButtonProperty(), &Frame::IconProperty(),
          &Frame::IsMaximizedFrameVisibleProperty(), &Frame::IsReadOnlyProperty(), &Frame::RestoredBoundsProperty(),
          &Frame::TitleProperty(), &Frame::WindowStateProperty()}) {
        frame->ClearValue(*property);
    }
}

// --- Panel

static Rect PlaceOf(const WindowControl& frame) {
    // Relies on DesiredSize, so the frame must have been measured before.
    return {{frame.Left(), frame.Top()}, frame.DesiredSize()};
}

// Unlimited space lets each frame choose its size. The result reaches to the farthest right and
// lower edges: frames at 50 with a width of 300 and at 200 with a width of 100 give 350. A
// maximized frame is measured, yet does not add to it.
Size StandardMdiPanel::MeasureOverride(Size) {
    Size covered;
    for (const auto& child : VisualChildren()) {
        child->Measure({platform::Infinity, platform::Infinity});
        auto* frame = dynamic_cast<const StandardMdiWindowControl*>(child.get());
        if (!frame || frame->WindowState() == WindowState::Maximized) continue;
        auto place = PlaceOf(*frame);
        covered = {std::max(covered.width, place.Right()), std::max(covered.height, place.Bottom())};
    }
    return covered;
}

Size StandardMdiPanel::ArrangeOverride(Size finalSize) {
    // Starts from the given size, so the result grows when a frame reaches beyond it and is never
    // smaller. Unlike in measure, maximized frames count here, too.
    Size covered = finalSize;
    for (const auto& child : VisualChildren()) {
        auto* frame = dynamic_cast<StandardMdiWindowControl*>(child.get());
        if (!frame) continue;
        auto place = PlaceOf(*frame);
        frame->Arrange(place);
        covered = {std::max(covered.width, place.Right()), std::max(covered.height, place.Bottom())};
    }
    return covered;
}

}  // namespace veltramond::docking
