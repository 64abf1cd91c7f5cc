/*
 * Hosts documents in tabs below a single child, which is either one tab container or a node with
 * several of them beneath it. Documents and containers are found by walking that hierarchy, so
 * there is no second list to keep in step. UpdatePrimaryWindow settles which document is primary;
 * it runs after loading, when the child changes and when a container reports a change. New
 * documents go into the default container, which is made on demand. A clone for a floating dock
 * host binds its settings to those of the host it was cloned from.
 */
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>
#include <limits>

namespace veltramond::docking {

using platform::Affects;

// Properties with OnDocumentSettingChanged are pushed on to each document when they change. The
// tab settings need no such handler, because the containers bind to them.
DEFINE_PROPERTY(TabbedMdiHost, CanDocumentsAttach, true, Affects::Nothing, &TabbedMdiHost::OnDocumentSettingChanged)
DEFINE_PROPERTY(TabbedMdiHost, CanDocumentsCloseOnMiddleClick, true)
DEFINE_PROPERTY(TabbedMdiHost, CanDocumentsDock, true, Affects::Nothing, &TabbedMdiHost::OnDocumentSettingChanged)
DEFINE_PROPERTY(TabbedMdiHost, CanDocumentTabsDrag, true, Affects::Nothing, &TabbedMdiHost::OnDocumentSettingChanged)
DEFINE_PROPERTY(TabbedMdiHost, Child, nullptr, Affects::Measure, &TabbedMdiHost::OnChildChanged)
DEFINE_PROPERTY(TabbedMdiHost, ContainersHaveNewTabButtons, false)
DEFINE_PROPERTY(TabbedMdiHost, EmptyContent, nullptr)
DEFINE_PROPERTY(TabbedMdiHost, EmptyContentTemplate, nullptr)
DEFINE_PROPERTY(TabbedMdiHost, HasTabCloseButtons, true)
DEFINE_PROPERTY(TabbedMdiHost, HasTabImages, false)
DEFINE_PROPERTY(TabbedMdiHost, HasTabPinButtons, false)
DEFINE_PROPERTY(TabbedMdiHost, HasTabPromoteButtons, true)
DEFINE_PROPERTY(TabbedMdiHost, TabControlStyle, nullptr)
DEFINE_PROPERTY(TabbedMdiHost, TabOverflowBehavior, docking::TabOverflowBehavior::Menu)
DEFINE_PROPERTY(TabbedMdiHost, TabStripPlacement, Side::Top)

/// Those that the hosts of floating windows take over from the first one.
static const std::vector<const platform::DependencyProperty*>& SharedSettings() {
    using Host = TabbedMdiHost;
    // Every property defined above except Child, since each host has its own content. A new
    // setting has to be added here too, or clones will not follow it.
    static const std::vector<const platform::DependencyProperty*> settings{
        &Host::CanDocumentsAttachProperty(),
        &Host::CanDocumentsCloseOnMiddleClickProperty(),
        &Host::CanDocumentsDockProperty(),
        &Host::CanDocumentTabsDragProperty(),
        &Host::ContainersHaveNewTabButtonsProperty(),
        &Host::EmptyContentProperty(),
        &Host::EmptyContentTemplateProperty(),
        &Host::HasTabCloseButtonsProperty(),
        &Host::HasTabImagesProperty(),
        &Host::HasTabPinButtonsProperty(),
        &Host::HasTabPromoteButtonsProperty(),
        &Host::TabControlStyleProperty(),
        &Host::TabOverflowBehaviorProperty(),
        &Host::TabStripPlacementProperty(),
    };
    return settings;
}

void TabbedMdiHost::OnConstructed() {
    MdiHostBase::OnConstructed();
    // The handler captures this, so its subscription is kept with the host.
    loaded = Loaded().Subscribe([this](auto&, auto) {
        UpdateIsEmpty();
        UpdatePrimaryWindow();
    });
}

Ref<IMdiHost> TabbedMdiHost::CloneForFloatingDockHost() const {
    auto clone = Make<TabbedMdiHost>();
    auto self = RefTo(const_cast<TabbedMdiHost*>(this));
    for (const auto* setting : SharedSettings()) {
        // Bound and not copied, so a later change on this host reaches the floating ones as well.
        ui::FrameworkElementExtensions::BindToProperty(*clone, *setting, self, *setting);
    }
    return clone;
}

void TabbedMdiHost::DetachFromPrimaryDockHost() {
    // Goes through the same list as CloneForFloatingDockHost, so that exactly what was bound there
    // is cleared here.
    for (const auto* setting : SharedSettings()) ClearValue(*setting);
}

void TabbedMdiHost::OnChildChanged(const Ref<platform::FrameworkElement>& oldChild,
                                   const Ref<platform::FrameworkElement>& newChild) {
    // While the flag is set, the old child keeps its dock host and is not released here. The new
    // child is taken in either way.
    if (!ignoresChildDockHostClearing) {
        if (auto* oldNode = dynamic_cast<IHierarchyContainer*>(oldChild.get())) oldNode->SetDockHost(nullptr);
        Release(oldChild);
    }
    Hold(newChild);
    if (auto* newNode = dynamic_cast<IHierarchyContainer*>(newChild.get())) newNode->SetDockHost(GetDockHost());
    // Has to come after SetDockHost: the check of the primary window compares its container's
    // MdiHost() with this host, and a container finds its MDI host through its dock host.
    UpdatePrimaryWindow();
}

void TabbedMdiHost::OnDockHostChanged(docking::DockHost*, docking::DockHost* newValue) {
    // The local reference keeps the child alive during the call, even if Child changes meanwhile.
    auto child = Child();
    if (auto* node = dynamic_cast<IHierarchyContainer*>(child.get())) node->SetDockHost(newValue);
}

void TabbedMdiHost::OnDocumentSettingChanged(const platform::PropertyChange& change) {
    for (const auto& document : GetDocuments()) document->UpdateWhatFollowsFrom(change.property);
}

// --- Documents

std::vector<Ref<DockingWindow>> TabbedMdiHost::GetDocuments() const {
    // Walks the tree at each call, which is why callers with several lookups keep the result in a
    // local.
    return HierarchyHelper::FindAll<DockingWindow>(*this);
}

Ref<TabbedMdiContainer> TabbedMdiHost::PrimaryMdiContainer() const {
    auto primary = PrimaryWindow();
    auto container = primary ? base::As<TabbedMdiContainer>(primary->ParentActiveContainer()) : nullptr;
    // The primary window may sit in a container under another host; such a container does not
    // count, and the first one found below this host is taken instead.
    if (container && container->MdiHost().get() == this) return container;
    auto containers = HierarchyHelper::FindAll<TabbedMdiContainer>(*this);
    return containers.empty() ? nullptr : containers.front();
}

Ref<TabbedMdiContainer> TabbedMdiHost::GetDefaultContainer() {
    auto container = PrimaryMdiContainer();
    if (!container && GetDockSite()) {
        container = GetDockSite()->CreateTabbedMdiContainer(*GetDockHost());
        // Goes through OnChildChanged, which gives the new container its dock host and updates the
        // primary window.
        SetChild(container);
    }
    return container;
}

Ref<IDockTarget> TabbedMdiHost::GetDefaultDockTarget() {
    // Merely asking for the target can therefore create a container.
    return GetDefaultContainer();
}

void TabbedMdiHost::UpdatePrimaryWindow(const TabbedMdiContainer* sourceContainer) {
    auto primary = PrimaryWindow();
    auto container = primary ? base::As<TabbedMdiContainer>(primary->ParentActiveContainer()) : nullptr;
    auto selected = sourceContainer ? sourceContainer->SelectedWindow() : nullptr;
    bool isPrimaryShown =
        container && container->MdiHost().get() == this && primary->IsCurrentlyOpen() && primary->IsSelected();
    // A primary window that is still shown gives way only to one that was active later. If it was
    // last active at 10:05, a selected window from 10:03 changes nothing and one from 10:07 takes
    // over. Equal times keep the primary window, which also covers the case that both are the same
    // window.
    if (isPrimaryShown && (!selected || selected->LastActiveDateTime() <= primary->LastActiveDateTime())) return;

    if (!sourceContainer) {
        auto containers = HierarchyHelper::FindAll<TabbedMdiContainer>(*this);
        if (!containers.empty()) selected = containers.front()->SelectedWindow();
    }
    // Reached with nothing selected when the reporting container has just lost its last window,
    // for example. The first document of the whole host then steps in.
    if (!selected) {
        auto documents = GetDocuments();
        if (!documents.empty()) selected = documents.front();
    }
    // Null when no document is left, so the old primary window is not held on to.
    SetPrimaryWindow(selected);
}

/// Where new tabs go that nobody has a place for.
static int NewTabIndex(const DockingWindow& window, const TabbedMdiContainer& container) {
    // With three tabs the answer is 0 for the front or 3 for the end. Without a dock site it is
    // the front.
    auto* dockSite = window.GetDockSite();
    return !dockSite || dockSite->AreNewTabsInsertedBeforeExistingTabs() ? 0 : container.Windows().Count();
}

bool TabbedMdiHost::RestoreToDefaultLocation(const Ref<DockingWindow>& window) {
    auto documents = GetDocuments();
    // False means that nothing was done: a window that is already here keeps its place.
    if (std::ranges::find(documents, window) != documents.end()) return false;
    auto container = GetDefaultContainer();
    if (!container) return false;
    // Only a container that already has windows passes its size on. An empty one leaves the
    // window's own value as it is.
    if (container->Windows().Count() > 0)
        window->ChangeValue(DockingWindow::ContainerDockedSizeProperty(), container->DockedSize());
    container->Windows().Insert(NewTabIndex(*window, *container), window);
    return true;
}

void TabbedMdiHost::AddRange(const std::vector<Ref<DockingWindow>>& windows) {
    auto container = GetDefaultContainer();
    if (!container) return;
    // Collected once before the loop, so it covers only the windows that were here before the
    // call. New ones are added at the end, whatever NewTabIndex would say.
    auto documents = GetDocuments();
    for (const auto& window : windows) {
        if (std::ranges::find(documents, window) == documents.end()) container->Windows().Add(window);
    }
}

void TabbedMdiHost::Remove(const Ref<DockingWindow>& window, bool leaveBreadcrumb) {
    auto documents = GetDocuments();
    auto container = window->ParentContainer();
    // A window that sits under another host is left alone, even though it has a container.
    if (!container || std::ranges::find(documents, window) == documents.end()) return;
    // The breadcrumb takes the window's place in the container.
    if (leaveBreadcrumb) {
        container->ReplaceDockingWindowWithBreadcrumb(window);
    } else {
        container->RemoveWindow(*window);
    }
}

int TabbedMdiHost::GetIndexInContainer(const DockingWindow& window) const {
    auto container = base::As<TabbedMdiContainer>(window.ParentContainer());
    return container ? container->Windows().IndexOf(window.UniqueId()) : -1;
}

bool TabbedMdiHost::BringToFront(const Ref<DockingWindow>& window) {
    auto container = base::As<TabbedMdiContainer>(window->ParentContainer());
    if (!container || !container->Windows().Contains(window)) return false;
    if (container->SelectedWindow() == window) {
        // Nothing is left to select, but the window may be out of view. False here means that the
        // selection did not change, not that something failed.
        container->BringSelectedWindowIntoView();
        return false;
    }
    container->SelectWindow(window);
    return true;
}

// --- Arranging them

void TabbedMdiHost::Cascade() {
    if (auto* dockSite = GetDockSite()) LayoutChangeProcessor(*dockSite).CascadeTabbedMdiDocuments();
}

void TabbedMdiHost::TileHorizontally(int maxColumnCount) {
    auto* dockSite = GetDockSite();
    if (!dockSite) return;
    LayoutChangeProcessor(*dockSite).TileTabbedMdiDocuments(platform::Orientation::Horizontal, maxColumnCount);
}

void TabbedMdiHost::TileVertically(int maxRowCount) {
    auto* dockSite = GetDockSite();
    if (!dockSite) return;
    LayoutChangeProcessor(*dockSite).TileTabbedMdiDocuments(platform::Orientation::Vertical, maxRowCount);
}

void TabbedMdiHost::TileHorizontally() {
    // The largest int serves as no limit.
    TileHorizontally(std::numeric_limits<int>::max());
}

void TabbedMdiHost::TileVertically() {
    TileVertically(std::numeric_limits<int>::max());
}

// --- As a node

static IHierarchyContainer* NodeOf(const TabbedMdiHost& host) {
    // Null both without a child and with one that is no hierarchy container, so callers need just
    // one test.
    return dynamic_cast<IHierarchyContainer*>(host.Child().get());
}

std::vector<Ref<IHierarchyNode>> TabbedMdiHost::ChildNodes() const {
    // Cast as a shared pointer, so that the node shares ownership with Child.
    auto node = std::dynamic_pointer_cast<IHierarchyNode>(Child());
    if (!node) return {};
    return {node};
}

bool TabbedMdiHost::ContainsDockingWindows() const {
    auto* node = NodeOf(*this);
    return node && node->ContainsDockingWindows();
}

void TabbedMdiHost::SetDockedSize(Size value) {
    // Only a single tab container takes the size; with any other child the value is dropped.
    if (auto container = base::As<TabbedMdiContainer>(Child())) container->SetDockedSize(value);
}

Size TabbedMdiHost::MinSize() const {
    auto* node = NodeOf(*this);
    return node ? node->MinSize() : Size();
}

Size TabbedMdiHost::MaxSize() const {
    auto* node = NodeOf(*this);
    // Without a node the host sets no upper limit on the layout.
    return node ? node->MaxSize() : Size(platform::Infinity, platform::Infinity);
}

}  // namespace veltramond::docking
