#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/string_resources.h"

#include <algorithm>

namespace veltramond::docking {

using platform::FocusState;
using platform::FrameworkElement;
using State = DockingWindowState;

static Ref<DockHost> HostOf(const DockingWindow& window) {
    auto container = window.ParentActiveContainer();
    return container ? RefOf(container->GetDockHost()) : nullptr;
}

/// Of an auto-hidden window: the side that it is to come back to.
static std::optional<Side> AutoHideSideOf(const DockingWindow& window) {
    auto* toolWindow = dynamic_cast<const ToolWindow*>(&window);
    return toolWindow ? toolWindow->AutoHideSide() : std::nullopt;
}

/// What has left the layout meanwhile takes no windows: they would go with it.
static bool IsInLayout(const IDockTarget& target) {
    auto* dockHost = target.GetDockHost();
    return dockHost && dockHost->GetDockSite();
}

static bool Contains(const LayoutChangeProcessor::Windows& windows, const Ref<DockingWindow>& window) {
    return std::ranges::find(windows, window) != windows.end();
}

// --- At a side of something

bool LayoutChangeProcessor::Dock(const Ref<DockingWindow>& window, const Ref<IDockTarget>& wantedTarget, Side side) {
    // Beside itself means beside its neighbours. Where it is alone, it stays.
    auto target = wantedTarget;
    if (window && base::As<DockingWindow>(target) == window) target = window->ParentContainer();
    auto container = base::As<DockingWindowContainerBase>(target);
    if (container && container->Windows().Count() == 1 && container->Windows().Contains(window)) return false;
    // A dock site that nobody has seen yet has no dock host.
    if (target && !target->GetDockHost()) dockSite.ApplyTemplate();
    auto* targetDockHost = target ? target->GetDockHost() : nullptr;
    if (!window || !targetDockHost) return false;
    InvalidateDockingWindow(window);
    auto opened = AnnounceOpening({window});
    bool wasActive = dockSite.ActiveWindow() == window;
    // So that the focus does not fall anywhere while the window is on its way.
    if (wasActive) FocusHelper::TryFocusElement(targetDockHost);
    if (opened.empty()) RemoveFromLayout(window);
    DockOnSideCore(window, target, side);
    RemoveBreadcrumbs(window->UniqueId(), window->CurrentState(), targetDockHost);
    AnnounceOpened(opened);
    if (wasActive) BringToFront(window, true);
    EndTransaction();
    return true;
}

bool LayoutChangeProcessor::DockOnSideCore(const Ref<DockingWindow>& window, const Ref<IDockTarget>& target, Side side) {
    auto* dockHost = target ? target->GetDockHost() : nullptr;
    if (!window || !dockHost) return false;
    bool staysToolWindow = base::As<ToolWindow>(window) && !base::As<TabbedMdiContainer>(target);
    Ref<DockingWindowContainerBase> container;
    if (staysToolWindow) {
        container = dockSite.CreateToolWindowContainer(*dockHost);
    } else {
        container = dockSite.CreateTabbedMdiContainer(*dockHost);
    }
    container->Windows().Add(window);
    DockOnSideCore(container, target, side);
    return true;
}

void LayoutChangeProcessor::DockOnSideCore(const Ref<FrameworkElement>& source, const Ref<IDockTarget>& target, Side side) {
    auto dockHost = RefOf(target->GetDockHost());
    if (!dockHost) return;
    auto neighbour = std::dynamic_pointer_cast<IHierarchyContainer>(target);
    if (auto window = base::As<DockingWindow>(target)) neighbour = window->ParentContainer();
    auto placed = source;
    if (base::As<TabbedMdiContainer>(neighbour) && !base::As<TabbedMdiContainer>(source)) {
        // Beside documents there are only documents.
        auto* node = dynamic_cast<IHierarchyContainer*>(source.get());
        auto documents = dockSite.CreateTabbedMdiContainer(*dockHost);
        auto size = node->DockedSize();
        for (const auto& window : HierarchyHelper::FindAll<DockingWindow>(*node)) documents->Windows().Add(window);
        documents->SetDockedSize(size);
        node->SetDockHost(nullptr);
        placed = documents;
    }
    InvalidateDockHost(dockHost);
    dockHost->ShowFloatingWindow(true);
    if (!neighbour || !DockBeside(placed, neighbour, side)) DockAtEdge(placed, *dockHost, side);
}

/// Around what stood alone so far, with another one beside it. The holder is a dock host or a tabbed MDI host. The split is
/// full before the holder takes it: whoever loses the focus by that may change the layout.
template <class Holder>
static void SplitChild(DockSite& dockSite, DockHost& dockHost, Holder& holder, const Ref<FrameworkElement>& source,
                       Side side) {
    auto split = dockSite.CreateSplitContainer(dockHost, OrientationOf(side));
    if (auto former = holder.Child()) split->Children().Add(former);
    split->InsertChild(IsLeading(side) ? 0 : 1, source);
    {
        KeepDockHostOfChildren keep(holder);
        holder.SetChild(split);
    }
    split->ApplyTemplate();
}

/// False when the neighbour stands alone in its dock host.
bool LayoutChangeProcessor::DockBeside(const Ref<FrameworkElement>& source, const Ref<IHierarchyContainer>& neighbour,
                                       Side side) {
    auto* control = dynamic_cast<platform::Control*>(neighbour.get());
    int after = IsLeading(side) ? 0 : 1;
    if (auto place = control ? SplitContainer::GetParentSplitContainerData(*control) : std::nullopt) {
        auto& split = *place->container;
        int index = split.Children().IndexOf(place->child);
        if (split.Orientation() == OrientationOf(side)) {
            split.InsertChild(index + after, source);
            return true;
        }
        auto inner = dockSite.CreateSplitContainer(*neighbour->GetDockHost(), OrientationOf(side));
        split.SwapChild(index, inner);
        inner->Children().Add(place->child);
        inner->ApplyTemplate();
        inner->InsertChild(after, source);
        return true;
    }
    auto documents = base::As<TabbedMdiContainer>(neighbour);
    auto mdiHost = documents ? documents->MdiHost() : nullptr;
    if (!mdiHost || mdiHost->Child() != documents) return false;
    SplitChild(dockSite, *documents->GetDockHost(), *mdiHost, source, side);
    return true;
}

void LayoutChangeProcessor::DockAtEdge(const Ref<FrameworkElement>& source, DockHost& dockHost, Side side) {
    auto split = base::As<SplitContainer>(dockHost.Child());
    if (!split || split->Orientation() != OrientationOf(side)) return SplitChild(dockSite, dockHost, dockHost, source, side);
    split->InsertChild(IsLeading(side) ? 0 : split->Children().Count(), source);
}

// --- Into a state

void LayoutChangeProcessor::Dock(const Windows& windows, State targetState, const Ref<IDockTarget>& target) {
    if (windows.empty()) return;
    auto isInPlace = [&](const Ref<DockingWindow>& window) {
        if (!window->IsCurrentlyOpen() || window->CurrentState() != targetState) return false;
        if (base::As<DockingWindow>(target) == window) return true;
        if (target) return std::dynamic_pointer_cast<IActiveContainer>(target) == window->ParentActiveContainer();
        auto dockHost = HostOf(*window);
        return !dockHost || !dockHost->IsMerelyFloating();
    };
    Windows moving;
    std::ranges::copy_if(windows, std::back_inserter(moving), [&](const auto& window) { return !isInPlace(window); });
    if (moving.empty()) return;
    auto dragTarget = std::dynamic_pointer_cast<IDragDockTarget>(target);
    if (dragTarget && dragTarget->RequiresReverseOrderInsertion()) std::ranges::reverse(moving);

    auto front = FrontOf(moving);
    if (!front && moving.size() > 1) front = LatestOf(moving);
    Destination destination{.target = target, .state = targetState, .side = AutoHideSideOf(*moving.front())};
    bool wasMerelyFloating = moving.front()->IsCurrentlyOpen() && moving.front()->CurrentState() == targetState;
    if (!target && wasMerelyFloating) destination.target = dockSite.PrimaryDockHost();
    MoveTogether(moving, front, destination);
}

void LayoutChangeProcessor::MoveTogether(const Windows& windows, const Ref<DockingWindow>& front,
                                         const Destination& destination) {
    InvalidateDockingWindows(windows);
    auto opened = AnnounceOpening(windows);
    bool wasActive = OpenTogether(windows, front, destination);
    AnnounceOpened(opened);
    BringToFront(front, wasActive);
    EndTransaction();
}

Ref<DockingWindow> LayoutChangeProcessor::FrontOf(const Windows& windows) const {
    if (Contains(windows, dockSite.ActiveWindow())) return dockSite.ActiveWindow();
    auto selected = std::ranges::find_if(windows, [](const auto& window) { return window->IsSelected(); });
    return selected == windows.end() ? nullptr : *selected;
}

bool LayoutChangeProcessor::OpenTogether(const Windows& windows, const Ref<DockingWindow>& front, Destination destination) {
    bool wasActive = front && front->IsActive();
    if (wasActive) DeactivateCore(front, windows);
    try {
        for (const auto& window : windows) {
            OpenTo(window, destination);
            destination.target = window;
            destination.side.reset();
            destination.attachIndex = window->GetIndexInContainer() + 1;
        }
    } catch (...) {
        BringToFront(front, wasActive);
        throw;
    }
    return wasActive;
}

bool LayoutChangeProcessor::MoveToMdi(const Ref<DockingWindow>& window, const Ref<IDockTarget>& target) {
    if (!window) return false;
    if (window->IsCurrentlyOpen() && window->CurrentState() == State::Document) {
        auto targetDockHost = base::As<DockHost>(target);
        if (!target || targetDockHost == HostOf(*window) || base::As<DockingWindow>(target) == window) return false;
    }
    MoveTogether({window}, FrontOf({window}), {.target = target, .state = State::Document});
    return true;
}

bool LayoutChangeProcessor::MoveToIndexInContainer(const Ref<DockingWindow>& window, int index) {
    auto container = window ? window->ParentContainer() : nullptr;
    if (!container) return false;
    int former = container->Windows().IndexOf(window);
    index = std::clamp(index, 0, container->Windows().Count() - 1);
    if (former == index) return false;
    InvalidateDockingWindow(window);
    container->Windows().Move(former, index);
    if (window->IsSelected()) BringToFront(window, window->IsActive());
    EndTransaction();
    return true;
}

// --- Finding a place: beside the target, else where the window was, else where new ones go

void LayoutChangeProcessor::OpenTo(const Ref<DockingWindow>& window, const Destination& destination) {
    auto formerState = window->CurrentState();
    auto state = destination.state.value_or(formerState);
    auto preferred = base::As<DockHost>(destination.target);
    auto former = HostOf(*window);
    bool wasOpen = window->IsCurrentlyOpen();
    if (wasOpen) {
        if (!preferred && state != formerState) {
            bool lacksDocuments = state == State::Document && former && !former->MdiHostInternal();
            preferred = lacksDocuments ? dockSite.PrimaryDockHost() : former;
        }
        RemoveFromLayout(window);
    }
    try {
        PlaceWindow(window, destination, state, preferred);
    } catch (...) {
        // A window that finds no place stays where it was.
        if (wasOpen && !window->IsCurrentlyOpen() && !RestoreToState(window, former, formerState, std::nullopt) && former &&
            former->MdiHostInternal()) {
            former->MdiHostInternal()->RestoreToDefaultLocation(window);
        }
        throw;
    }
    auto dockHost = HostOf(*window);
    InvalidateDockHost(dockHost);
    // It stands there now: where it stood before does not matter any more.
    if (dockHost) RemoveBreadcrumbs(window->UniqueId(), window->CurrentState(), dockHost.get());
}

void LayoutChangeProcessor::PlaceWindow(const Ref<DockingWindow>& window, const Destination& destination, State state,
                                        const Ref<DockHost>& preferredDockHost) {
    if (destination.target && AttachToCore(window, destination.target, destination.attachIndex)) return;
    if (RestoreToState(window, preferredDockHost, state, destination.side)) return;
    RestoreToDefaultLocationInState(window, preferredDockHost, state, destination.side);
}

/// Null when the window cannot be a tab there.
static Ref<DockingWindowContainerBase> ContainerToAttachTo(const DockingWindow& window, const Ref<IDockTarget>& target) {
    auto container = base::As<DockingWindowContainerBase>(target);
    if (auto neighbour = base::As<DockingWindow>(target)) container = neighbour->ParentContainer();
    if (!container) return nullptr;
    bool fits = base::As<TabbedMdiContainer>(container) || dynamic_cast<const ToolWindow*>(&window);
    return fits ? container : nullptr;
}

bool LayoutChangeProcessor::AttachToCore(const Ref<DockingWindow>& window, const Ref<IDockTarget>& target, int attachIndex) {
    if (!IsInLayout(*target)) return false;
    if (auto mdiHost = std::dynamic_pointer_cast<IMdiHost>(target)) return mdiHost->RestoreToDefaultLocation(window);
    if (auto neighbour = base::As<DockingWindow>(target)) {
        // Documents with a frame each have no tabs: the window becomes one of them.
        auto around = neighbour->ParentActiveContainer();
        auto* frame = dynamic_cast<IMdiContainer*>(around.get());
        if (frame && frame->IsWrapper() && frame->GetMdiHost()) return frame->GetMdiHost()->RestoreToDefaultLocation(window);
    }
    auto container = ContainerToAttachTo(*window, target);
    if (!container) return false;
    if (container->SelectedWindow())
        window->ChangeValue(DockingWindow::ContainerDockedSizeProperty(), container->DockedSize());
    int count = container->Windows().Count();
    if (attachIndex == 0 && !dockSite.AreNewTabsInsertedBeforeExistingTabs()) attachIndex = count;
    container->Windows().Insert(std::clamp(attachIndex, 0, count), window);
    InvalidateDockHost(RefOf(container->GetDockHost()));
    return true;
}

bool LayoutChangeProcessor::RestoreToState(const Ref<DockingWindow>& window, const Ref<DockHost>& preferredDockHost,
                                           State state, std::optional<Side> side) {
    bool isPlaced = false;
    auto isOfWindow = [&](const DockingWindowBreadcrumb& breadcrumb) { return breadcrumb.UniqueId() == window->UniqueId(); };
    for (const auto& found : HierarchyHelper::SearchHierarchy<DockingWindowBreadcrumb>(dockSite, isOfWindow)) {
        auto container = base::As<DockingWindowContainerBase>(found.parentNode);
        if (!container || container->State() != state) continue;
        auto dockHost = RefOf(container->GetDockHost());
        if (preferredDockHost && dockHost != preferredDockHost) continue;
        InvalidateDockHost(dockHost);

        auto tools = base::As<ToolWindowContainer>(container);
        bool fits = tools ? base::As<ToolWindow>(window) != nullptr : dockHost != nullptr;
        bool isOnOtherSide = tools && state == State::AutoHide && side && tools->AutoHideSide() != side;
        if (!isPlaced && fits && !isOnOtherSide) {
            isPlaced = container->ReplaceBreadcrumbWithDockingWindow(*found.node, window);
            if (dockHost) dockHost->ShowFloatingWindow(true);
        } else if (isOnOtherSide || state != State::Docked || !dockHost || dockHost->IsFloatingDockHost()) {
            container->RemoveBreadcrumb(*found.node);
        }
    }
    return isPlaced;
}

Ref<DockHost> LayoutChangeProcessor::FindDefaultDockHost(const Ref<DockHost>& targetDockHost, State state) {
    if (targetDockHost) return targetDockHost;
    auto find = [&] {
        auto lastFocused = state == State::Document ? dockSite.LastFocusedOpenDockHost() : nullptr;
        return lastFocused ? lastFocused : dockSite.PrimaryDockHost();
    };
    auto dockHost = find();
    if (!dockHost && dockSite.ApplyTemplate()) dockHost = find();
    if (!dockHost) throw base::InvalidOperationException(SR::GetString(SRName::ExDockSiteNoTargetDockHost));
    return dockHost;
}

/// The outermost one at a side that holds windows.
static Ref<ToolWindowContainer> GetToolWindowContainerOnSide(const DockHost& dockHost, Side side) {
    auto split = base::As<SplitContainer>(dockHost.Child());
    if (split && split->ContainsWorkspace() && split->Orientation() != OrientationOf(side)) {
        auto isAroundWorkspace = [&](const auto& child) {
            auto inner = base::As<SplitContainer>(child);
            return inner && inner->Orientation() == OrientationOf(side) && inner->ContainsWorkspace();
        };
        auto inner = std::ranges::find_if(split->Children(), isAroundWorkspace);
        split = inner == split->Children().end() ? nullptr : base::As<SplitContainer>(*inner);
    }
    if (!split) return nullptr;
    std::vector<Ref<FrameworkElement>> inward(split->Children().begin(), split->Children().end());
    if (!IsLeading(side)) std::ranges::reverse(inward);
    Ref<ToolWindowContainer> hidden;
    for (const auto& child : inward) {
        // A split of which only one part is seen looks like that part.
        auto node = std::dynamic_pointer_cast<IHierarchyContainer>(child);
        if (!node || node->ContainsWorkspace()) break;
        if (auto container = base::As<ToolWindowContainer>(child)) {
            hidden = container;
            if (container->ContainsDockingWindows()) return container;
        } else if (node->ContainsDockingWindows()) {
            auto seen = HierarchyHelper::FindAll<DockingWindowContainerBase>(
                *node, [](const DockingWindowContainerBase& inner) { return inner.ContainsDockingWindows(); });
            return seen.size() == 1 ? base::As<ToolWindowContainer>(seen.front()) : nullptr;
        }
    }
    return hidden;
}

void LayoutChangeProcessor::RestoreToDefaultLocationInState(const Ref<DockingWindow>& window,
                                                            const Ref<DockHost>& targetDockHost, State state,
                                                            std::optional<Side> side) {
    auto dockHost = FindDefaultDockHost(targetDockHost, state);

    DockingWindowDefaultLocationEventArgs asked;
    asked.window = window;
    asked.state = state;
    asked.shouldFloat = !targetDockHost && window->IsFloating();
    auto group = window->WindowGroupName().value_or(u"");
    if (!group.empty()) {
        asked.target = LatestOf(HierarchyHelper::FindAll<DockingWindow>(dockSite, [&](const DockingWindow& other) {
            return &other != window.get() && other.IsCurrentlyOpen() && other.CurrentState() == state &&
                   other.WindowGroupName() == group;
        }));
    }
    window->RaiseDefaultLocationRequestedEvent(asked);
    dockSite.RaiseWindowDefaultLocationRequestedEvent(asked);

    auto toolWindow = base::As<ToolWindow>(window);
    if (asked.shouldFloat) {
        bool staysToolWindow = toolWindow && state != State::Document;
        if (staysToolWindow && FloatCore({window}, asked.floatingLocation, std::nullopt, true)) return;
        bool canFloatDocuments = std::dynamic_pointer_cast<TabbedMdiHost>(dockSite.PrimaryMdiHost()) != nullptr;
        if (canFloatDocuments && FloatCore({window}, asked.floatingLocation, std::nullopt, false)) return;
    }
    if (asked.target && asked.target->GetState(asked.side) == state) {
        if (asked.side ? DockOnSideCore(window, asked.target, *asked.side) : AttachToCore(window, asked.target, 0)) return;
    }

    if (state == State::Document) {
        auto mdiHost = dockHost->MdiHostInternal();
        if (!mdiHost) mdiHost = dockSite.PrimaryMdiHost();
        if (!mdiHost) throw base::InvalidOperationException(SR::GetString(SRName::ExDockSiteNoMdiHost));
        auto mdiDockHost = RefOf(mdiHost->GetDockHost());
        if (mdiDockHost) mdiDockHost->ShowFloatingWindow(true);
        if (mdiHost->RestoreToDefaultLocation(window)) InvalidateDockHost(mdiDockHost);
        return;
    }
    if (!toolWindow) return;
    auto place = side ? *side : asked.side.value_or(toolWindow->DefaultDockSide());
    dockHost->ShowFloatingWindow(true);
    if (state == State::AutoHide) {
        auto container = dockSite.CreateToolWindowContainer(*dockHost);
        container->SetState(State::AutoHide);
        container->Windows().Add(window);
        dockHost->AutoHideContainers(place).Add(container);
        InvalidateDockHost(dockHost);
        return;
    }
    auto neighbour = window->CanAttachResolved() ? GetToolWindowContainerOnSide(*dockHost, place) : nullptr;
    if (!neighbour || !AttachToCore(window, neighbour, 0)) DockOnSideCore(window, dockHost, place);
}

// --- Dropping what was dragged

bool LayoutChangeProcessor::Dock(const Ref<DockHost>& sourceDockHost, const Ref<IDockTarget>& target,
                                 std::optional<Side> side) {
    if (!sourceDockHost || !target || !IsInLayout(*target)) return false;
    auto source = sourceDockHost->VirtualChild();
    if (!source) source = std::dynamic_pointer_cast<IHierarchyNode>(sourceDockHost->Child());
    if (!source) return false;
    auto windows = HierarchyHelper::FindAll<DockingWindow>(*sourceDockHost);
    if (!side) {
        if (windows.empty()) return false;
        InvalidateDockingWindows(windows);
        sourceDockHost->SetVirtualChild(nullptr, nullptr);
        InvalidateDockHost(sourceDockHost);
        Dock(windows, target->GetState(std::nullopt), target);
        return true;
    }

    auto targetDockHost = RefOf(target->GetDockHost());
    if (!targetDockHost || targetDockHost == sourceDockHost) return false;
    InvalidateDockingWindows(windows);
    auto opened = AnnounceOpening(windows);
    auto active = Contains(windows, dockSite.ActiveWindow()) ? dockSite.ActiveWindow() : nullptr;
    if (active) FocusHelper::TryFocusElement(targetDockHost.get());

    // Places that come along take precedence over those that are there.
    for (const auto& found : HierarchyHelper::SearchHierarchy<DockingWindowBreadcrumb>(*sourceDockHost)) {
        auto* container = dynamic_cast<IBreadcrumbContainer*>(found.parentNode.get());
        bool staysInArea = sourceDockHost->IsPrimaryDockHost() == targetDockHost->IsPrimaryDockHost();
        if (container && !staysInArea) RemoveBreadcrumbs(found.node->UniqueId(), container->State(), targetDockHost.get());
    }
    InvalidateDockHost(sourceDockHost);
    if (auto move = sourceDockHost->VirtualChildMoveAction()) {
        sourceDockHost->SetVirtualChild(nullptr, nullptr);
        source = move(*this, targetDockHost.get(), true);
    } else if (auto container = base::As<ToolWindowContainer>(source)) {
        // The floating window remembers where they were.
        source = MoveContents(*container, *targetDockHost);
    } else {
        KeepDockHostOfChildren keep(*sourceDockHost);
        sourceDockHost->SetChild(nullptr);
    }
    if (auto window = base::As<DockingWindow>(source)) {
        DockOnSideCore(window, target, *side);
    } else {
        DockOnSideCore(std::dynamic_pointer_cast<FrameworkElement>(source), target, *side);
    }
    for (const auto& window : windows) RemoveBreadcrumbs(window->UniqueId(), window->CurrentState(), targetDockHost.get());
    AnnounceOpened(opened);
    if (active) BringToFront(active, true);
    EndTransaction();
    return true;
}

Ref<ToolWindowContainer> LayoutChangeProcessor::MoveContents(ToolWindowContainer& container, DockHost& targetDockHost) {
    auto moved = dockSite.CreateToolWindowContainer(targetDockHost);
    for (const auto& child : std::vector(container.Children().begin(), container.Children().end())) {
        if (auto window = std::dynamic_pointer_cast<DockingWindow>(child)) {
            InvalidateDockingWindow(window);
            RemoveFromLayout(window);
            moved->Windows().Add(window);
            window->UpdateIsFloating();
        } else if (auto breadcrumb = std::dynamic_pointer_cast<DockingWindowBreadcrumb>(child)) {
            container.RemoveBreadcrumb(*breadcrumb);
            moved->AddBreadcrumb(Make<DockingWindowBreadcrumb>(*breadcrumb));
        }
    }
    return moved;
}

}  // namespace veltramond::docking
