#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/logic/floating_window.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/handler_failures.h"
#include "veltramond/docking/logic/layout_change_processor.h"

#include <algorithm>

namespace veltramond::docking {

using State = DockingWindowState;

static Ref<DockingWindow> SelectedOf(const LayoutChangeProcessor::Windows& windows) {
    auto selected = std::ranges::find_if(windows, [](const auto& window) { return window->IsSelected(); });
    return selected == windows.end() ? windows.front() : *selected;
}

// --- By command

void LayoutChangeProcessor::Float(const std::vector<Ref<ToolWindow>>& toolWindows, std::optional<Point> location,
                                  std::optional<Size> size) {
    if (toolWindows.empty()) return;
    Windows windows(toolWindows.begin(), toolWindows.end());
    auto primary = SelectedOf(windows);
    InvalidateDockingWindows(windows);
    auto opened = AnnounceOpening(windows);
    FloatCore(windows, location, size, true);
    AnnounceOpened(opened);
    BringToFront(primary, true);
    EndTransaction();
}

void LayoutChangeProcessor::Float(const Ref<DocumentWindow>& window, std::optional<Point> location,
                                  std::optional<Size> size) {
    if (!window || !std::dynamic_pointer_cast<TabbedMdiHost>(dockSite.PrimaryMdiHost())) return;
    InvalidateDockingWindow(window);
    auto opened = AnnounceOpening({window});
    FloatCore({window}, location, size, false);
    AnnounceOpened(opened);
    BringToFront(window, true);
    EndTransaction();
}

/// As large as what the window stands in now.
static Size FloatingSizeOf(const DockingWindow& window) {
    auto container = window.ParentContainer();
    if (!container || container->ActualWidth() == 0 || container->ActualHeight() == 0) {
        return window.ContainerDockedSizeResolved();
    }
    auto max = window.ContainerMaxSizeResolved();
    return {std::max(container->ActualWidth(), std::min(100.0, max.width)),
            std::max(container->ActualHeight(), std::min(100.0, max.height))};
}

bool LayoutChangeProcessor::FloatCore(const Windows& windows, std::optional<Point> location, std::optional<Size> size,
                                      bool useToolWindowContainer) {
    if (windows.empty()) return false;
    auto primary = SelectedOf(windows);
    auto state = useToolWindowContainer ? State::Docked : State::Document;
    if (!location && !size && RestoreToFloatingLocation(windows, primary, state)) return true;
    if (!useToolWindowContainer && !std::dynamic_pointer_cast<TabbedMdiHost>(dockSite.PrimaryMdiHost())) return false;

    auto windowSize = size.value_or(FloatingSizeOf(*primary));
    // The frame around tool windows is 1 wide.
    if (!size && useToolWindowContainer) windowSize = {windowSize.width + 2, windowSize.height + 2};
    auto dockHost = dockSite.CreateFloatingDockHost();
    dockHost->SetFloatingWindowSize(windowSize);
    if (location) dockHost->SetFloatingWindowLocation(location);
    InvalidateDockHost(dockHost);
    auto floatingWindow = dockSite.CreateFloatingWindow(dockHost, nullptr, {}, false);

    auto container = CreateFloatingContainer(*dockHost, useToolWindowContainer);
    for (const auto& window : windows) MoveToContainer(window, *container);
    floatingWindow->Show(true, true, !size && Has(primary->SizeToContentModes(), SizeToContentModes::Floating));
    return true;
}

bool LayoutChangeProcessor::RestoreToFloatingLocation(const Windows& windows, const Ref<DockingWindow>& primary,
                                                      State state) {
    auto isOfWindow = [&](const DockingWindowBreadcrumb& breadcrumb) {
        return breadcrumb.UniqueId() == primary->UniqueId();
    };
    for (const auto& found : HierarchyHelper::SearchHierarchy<DockingWindowBreadcrumb>(dockSite, isOfWindow)) {
        auto* container = dynamic_cast<IBreadcrumbContainer*>(found.parentNode.get());
        auto dockHost = container && container->State() == state ? RefOf(container->GetDockHost()) : nullptr;
        if (!dockHost || !dockHost->IsFloatingDockHost()) continue;
        if (primary->IsCurrentlyOpen()) RemoveFromLayout(primary);
        if (!RestoreToState(primary, dockHost, state, std::nullopt)) return false;
        RemoveBreadcrumbs(primary->UniqueId(), std::nullopt, dockHost.get());
        for (const auto& window : windows) {
            if (window == primary) continue;
            OpenTo(window, {.target = primary});
            RemoveBreadcrumbs(window->UniqueId(), std::nullopt, dockHost.get());
        }
        return true;
    }
    return false;
}

Ref<DockingWindowContainerBase> LayoutChangeProcessor::CreateFloatingContainer(DockHost& dockHost, bool forToolWindows) {
    if (forToolWindows) {
        auto container = dockSite.CreateToolWindowContainer(dockHost);
        dockHost.SetChild(container);
        return container;
    }
    // Documents stay documents, in a place like the one that they come from.
    auto primary = dockSite.PrimaryMdiHost();
    auto mdiHost = primary ? std::dynamic_pointer_cast<TabbedMdiHost>(primary->CloneForFloatingDockHost()) : nullptr;
    if (!mdiHost) return nullptr;
    auto workspace = Make<Workspace>();
    workspace->SetContent(mdiHost);
    dockHost.SetChild(workspace);
    auto container = dockSite.CreateTabbedMdiContainer(dockHost);
    mdiHost->SetChild(container);
    return container;
}

void LayoutChangeProcessor::MoveToContainer(const Ref<DockingWindow>& window, DockingWindowContainerBase& container) {
    if (window->IsCurrentlyOpen()) RemoveFromLayout(window);
    container.Windows().Add(window);
    RemoveBreadcrumbs(window->UniqueId(), window->CurrentState(), container.GetDockHost());
    window->UpdateIsFloating();
}

// --- By a drag

void LayoutChangeProcessor::FloatAndDrag(const Ref<IHierarchyNode>& node, const DragStart& start, MoveAction move) {
    auto dockHost = dockSite.CreateFloatingDockHost();
    dockHost->SetDraggedFromDockHost(RefOf(start.draggedFrom));
    dockHost->SetDragToFloatOriginalState(start.state == State::AutoHide ? State::Docked : start.state);
    InvalidateDockHost(dockHost);
    auto floatingWindow =
        dockSite.CreateFloatingWindow(dockHost, start.overlayControl, start.overlayDelta, start.isTransient);
    if (start.isTransient) {
        // Whatever is dropped has the size of the preview.
        dockHost->SetVirtualChild(node, [move = std::move(move), preview = WeakRef<DockHost>(dockHost)](
                                            auto& processor, DockHost* target, bool onlyRemove) {
            auto size = preview.lock() ? preview.lock()->FloatingWindowSize() : DefaultDockedSize;
            auto moved = move(processor, target, onlyRemove);
            if (!onlyRemove) return moved;
            if (auto window = base::As<DockingWindow>(moved))
                window->ChangeValue(DockingWindow::ContainerDockedSizeProperty(), size);
            if (auto container = base::As<DockingWindowContainerBase>(moved)) container->SetDockedSize(size);
            return moved;
        });
    } else {
        move(*this, dockHost.get(), false);
    }
    {
        // The drag shows the window, whatever handlers say.
        HandlerFailures::Change change;
        EndTransaction();
        dockHost->DragMove({}, &start.sourceEventArgs);
    }
    HandlerFailures::ThrowLater();
}

void LayoutChangeProcessor::FloatAndDrag(const Ref<ToolWindowContainer>& container, Point overlayDelta,
                                         const ui::InputPointerEventArgs& sourceEventArgs) {
    if (!container || !container->ContainsDockingWindows()) return;
    auto windows = container->GetWindows();
    bool canFloat = std::ranges::all_of(windows, [](const auto& window) { return window->CanFloatResolved(); });
    bool isTransient = dockSite.UseDragFloatPreviews() || !canFloat;
    auto selected = container->SelectedWindow();
    InvalidateDockingWindows(windows);
    if (!isTransient) DeactivateCore(selected, windows);
    DragStart start{container->GetDockHost(), container->State(), container.get(), overlayDelta,
                    sourceEventArgs,          isTransient};
    FloatAndDrag(container, start, [=](LayoutChangeProcessor& processor, DockHost* target, bool onlyRemove) {
        auto moved = processor.MoveContents(*container, *target);
        if (!onlyRemove) {
            target->SetChild(moved);
            for (const auto& window : moved->GetWindows()) {
                processor.RemoveBreadcrumbs(window->UniqueId(), window->CurrentState(), target);
            }
        }
        processor.BringToFront(selected, !isTransient);
        return moved;
    });
}

void LayoutChangeProcessor::FloatAndDrag(const Ref<DockingWindow>& window, Point overlayDelta,
                                         const ui::InputPointerEventArgs& sourceEventArgs) {
    if (!window) return;
    bool isToolWindow = base::As<ToolWindow>(window) != nullptr;
    bool canFloat =
        window->CanFloatResolved() && (isToolWindow || std::dynamic_pointer_cast<TabbedMdiHost>(dockSite.PrimaryMdiHost()));
    bool isTransient = !window->IsCurrentlyOpen() || dockSite.UseDragFloatPreviews() || !canFloat;
    auto container = window->ParentContainer();
    if (!container) overlayDelta = sourceEventArgs.GetPosition(&dockSite);
    if (!isTransient) {
        InvalidateDockingWindow(window);
        DeactivateCore(window);
    }
    DragStart start{container ? container->GetDockHost() : nullptr,
                    window->CurrentState(),
                    container.get(),
                    overlayDelta,
                    sourceEventArgs,
                    isTransient};
    FloatAndDrag(window, start, [=](LayoutChangeProcessor& processor, DockHost* target, bool onlyRemove) {
        processor.InvalidateDockingWindow(window);
        if (onlyRemove) {
            if (window->IsCurrentlyOpen()) processor.RemoveFromLayout(window);
            return window;
        }
        auto opened = processor.AnnounceOpening({window});
        if (auto floating = processor.CreateFloatingContainer(*target, isToolWindow)) {
            processor.MoveToContainer(window, *floating);
            processor.AnnounceOpened(opened);
            if (!isTransient) FocusHelper::FocusWithin(*window);
        }
        return window;
    });
}

bool LayoutChangeProcessor::FloatTransientDockHost(const Ref<DockHost>& sourceDockHost) {
    if (!sourceDockHost) return false;
    auto windows = HierarchyHelper::FindAll<DockingWindow>(*sourceDockHost);
    if (auto window = base::As<DockingWindow>(sourceDockHost->VirtualChild())) windows = {window};
    bool canFloatDocuments = std::dynamic_pointer_cast<TabbedMdiHost>(dockSite.PrimaryMdiHost()) != nullptr;
    auto canFloat = [&](const Ref<DockingWindow>& window) {
        return window->GetDockSite() == &dockSite && window->CanFloatResolved() &&
               (canFloatDocuments || base::As<ToolWindow>(window));
    };
    if (windows.empty() || !std::ranges::all_of(windows, canFloat)) return false;

    InvalidateDockHost(sourceDockHost);
    auto dockHost = dockSite.CreateFloatingDockHost();
    dockHost->SetFloatingWindowLocation(sourceDockHost->FloatingWindowLocation());
    dockHost->SetFloatingWindowSize(sourceDockHost->FloatingWindowSize());
    InvalidateDockHost(dockHost);
    auto floatingWindow = dockSite.CreateFloatingWindow(dockHost, nullptr, {}, false);
    auto move = sourceDockHost->VirtualChildMoveAction();
    sourceDockHost->SetVirtualChild(nullptr, nullptr);
    if (move) move(*this, dockHost.get(), false);
    floatingWindow->Show(false, true, false);
    FocusHelper::FocusWithin(*dockHost);
    EndTransaction();
    return true;
}

}  // namespace veltramond::docking
