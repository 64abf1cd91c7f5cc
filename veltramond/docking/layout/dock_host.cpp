/*
 * Keeps one tree of docked windows, with auto-hidden containers at its four sides, and ties it to
 * a dock site. Changes arrive through Child, the workspace, the auto-hide collections and
 * SetDockSite; each passes the host or its site on to the containers concerned. UpdateLayoutKind
 * sums up what the host consists of, and padding, commands and least size follow from that kind.
 * While isInLayoutChange is set, changes of child and workspace do not update the kind. The popup
 * has one path in and one out, with AutoHidePopupToolWindow set at the end of each.
 */
#include "veltramond/docking/layout/dock_host.h"

#include "veltramond/base/string_table.h"
#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/logic/floating_window.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/panels/auto_hide_popup_panel.h"
#include "veltramond/docking/panels/auto_hide_tab_strip.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/ui/elements/framework_element_extensions.h"

#include <algorithm>

namespace veltramond::docking {

using platform::Affects;
using platform::FrameworkElement;

DEFINE_PROPERTY(DockHost, Child, nullptr, Affects::Nothing, &DockHost::OnChildChanged)
DEFINE_PROPERTY(DockHost, SplitterSize, 5.0)
DEFINE_PROPERTY(DockHost, UniqueId, base::Guid())
DEFINE_READ_ONLY_PROPERTY(DockHost, Title, u"")
DEFINE_READ_ONLY_PROPERTY(DockHost, Icon, nullptr)
DEFINE_PROPERTY(DockHost, AutoHideTabItemTemplate, nullptr)
DEFINE_PROPERTY(DockHost, AutoHideTabItemTemplateSelector, nullptr)
DEFINE_READ_ONLY_PROPERTY(DockHost, AutoHidePopupToolWindow, nullptr, Affects::Nothing,
                          &DockHost::OnAutoHidePopupToolWindowChanged)
DEFINE_READ_ONLY_PROPERTY(DockHost, LayoutKind, DockHostLayoutKind::Default, Affects::Nothing,
                          &DockHost::OnLayoutKindChanged)

static constexpr Side allSides[] = {Side::Left, Side::Top, Side::Right, Side::Bottom};

void DockHost::OnConstructed() {
    Control::OnConstructed();
    SetUniqueId(base::Guid::NewGuid());
    autoHidePopupPanel = Make<docking::AutoHidePopupPanel>(*this);
    for (auto& containers : autoHideContainers) {
        containers = Make<ToolWindowContainerCollection>();
        // All that joining or leaving a side means for a container happens in this handler, so the
        // collections can be changed directly.
        subscriptions.push_back(containers->CollectionChanged().Subscribe(
            [this](auto&, const base::CollectionChangedEventArgs& change) { OnAutoHideContainersChanged(change); }));
    }
    subscriptions.push_back(SizeChanged().Subscribe([this](auto&, auto&) { autoHidePopupPanel->NotifyContainerResized(); }));
    // Closed without animation, since the host is no longer on screen, and without touching the
    // focus.
    subscriptions.push_back(Unloaded().Subscribe([this](auto&, auto) { CloseAutoHidePopup(true, false); }));
}

/// What others still hold of the tree does not refer to the host any more.
DockHost::~DockHost() {
    LetGo(Child());
    for (const auto& container : GetAllAutoHideToolWindowContainers()) container->SetDockHost(nullptr);
}

std::u16string DockHost::ToString() const {
    auto child = Child();
    return base::FormatText(u"{0}[IsPrimaryDockHost={1}; Child={2}]",
                            {GetType().Name(), IsPrimaryDockHost() ? u"True" : u"False",
                             child ? child->GetType().Name() : std::u16string_view()});
}

Ref<platform::AutomationPeer> DockHost::OnCreateAutomationPeer() {
    return Make<DockHostAutomationPeer>(*this);
}

// --- The tree

void DockHost::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // contentHost is still the one of the old template here. The popup panel has to leave it
    // before it can stand in the new one.
    if (contentHost) CloseAutoHidePopup(true, false);
    static constexpr std::u16string_view stripNames[] = {u"PART_AutoHideLeftTabStrip", u"PART_AutoHideTopTabStrip",
                                                         u"PART_AutoHideRightTabStrip", u"PART_AutoHideBottomTabStrip"};
    for (auto side : allSides) {
        // The number of the side is the index for names, strips and collections alike, so the
        // names above must stand in the order of the values of Side.
        int index = static_cast<int>(side);
        auto& strip = autoHideTabStrips[index];
        strip = GetTemplateChild<AutoHideTabStrip>(stripNames[index]);
        if (strip) strip->SetItemsSource(autoHideContainers[index]);
    }
    contentHost = GetTemplateChild<platform::Panel>(u"PART_ContentHost");
    // No old child is named: the child may still stand in the panel of the old template, and
    // ShowChild takes it out of there.
    ShowChild(nullptr, Child());
    UpdateLayoutKind();
}

/// Another dock host may have taken it over, as that of another template does.
void DockHost::LetGo(const Ref<FrameworkElement>& node) {
    auto* container = dynamic_cast<IHierarchyContainer*>(node.get());
    if (container && container->GetDockHost() == this) container->SetDockHost(nullptr);
    Release(node);
}

void DockHost::OnChildChanged(const Ref<FrameworkElement>& oldChild, const Ref<FrameworkElement>& newChild) {
    if (!ignoresChildDockHostClearing) LetGo(oldChild);
    // One that a template has just made takes over when it stands in its dock site.
    if (dockSite) Hold(newChild);
    // Without a dock site the child is not held yet; SetDockSite makes up for that.
    if (auto* newNode = dynamic_cast<IHierarchyContainer*>(newChild.get())) newNode->SetDockHost(this);
    ShowChild(oldChild, newChild);
    if (!isInLayoutChange) UpdateLayoutKind();
}

/// Below the popup of auto-hidden windows.
void DockHost::ShowChild(const Ref<FrameworkElement>& oldChild, const Ref<FrameworkElement>& newChild) {
    // Before the template is applied there is no place for the child. OnApplyTemplate shows it
    // later.
    if (!contentHost) return;
    auto children = contentHost->Children();
    if (oldChild && children.Contains(*oldChild)) children.Remove(*oldChild);
    // Whoever has lost the focus by that may have put another one there.
    if (!newChild || newChild != Child() || children.Contains(*newChild)) return;
    // An element can have one visual parent only, so it leaves the former panel before it is
    // inserted here.
    if (auto* former = dynamic_cast<platform::Panel*>(newChild->VisualParent())) former->Children().Remove(*newChild);
    children.Insert(0, newChild);
}

void DockHost::SetWorkspace(const Ref<docking::Workspace>& value) {
    if (value == workspace) return;
    workspace = value;
    if (isInLayoutChange) return;
    UpdateLayoutKind();
    if (dockSite) dockSite->CheckForPrimaryMdiHostChange();
}

Ref<IMdiHost> DockHost::MdiHostInternal() const {
    return workspace ? workspace->MdiHost() : nullptr;
}

void DockHost::SetMdiHostInternal(const Ref<IMdiHost>& value) {
    if (workspace) workspace->SetMdiHost(value);
}

Ref<MdiHostBase> DockHost::MdiHost() const {
    return base::As<MdiHostBase>(MdiHostInternal());
}

std::vector<Ref<IHierarchyNode>> DockHost::ChildNodes() const {
    std::vector<Ref<IHierarchyNode>> nodes;
    for (const auto& container : GetAllAutoHideToolWindowContainers()) nodes.push_back(container);
    // A virtual child stands in for the real one, so searches through the hierarchy see that and
    // not Child.
    auto child = virtualChild ? virtualChild : std::dynamic_pointer_cast<IHierarchyNode>(Child());
    if (child) nodes.push_back(child);
    return nodes;
}

void DockHost::SetVirtualChild(Ref<IHierarchyNode> child, VirtualChildMove moveAction) {
    // LayoutKind does not follow by itself; the next UpdateLayoutKind takes the virtual child into
    // account.
    virtualChild = std::move(child);
    virtualChildMoveAction = std::move(moveAction);
}

bool DockHost::IsTransientChildInMdi() const {
    return base::As<DocumentWindow>(virtualChild) != nullptr;
}

Size DockHost::ArrangeOverride(Size finalSize) {
    auto size = Control::ArrangeOverride(finalSize);
    auto child = Child();
    // Done after the base call, when the child has its final render size. The docked size thus
    // follows what is on screen.
    if (auto* node = dynamic_cast<IHierarchyContainer*>(child.get())) node->SetDockedSize(child->RenderSize());
    return size;
}

// --- What it consists of

int DockHost::GetVisibleToolWindowContainerCount(bool includeAutoHiddenContainers) const {
    auto child = Child();
    auto* node = dynamic_cast<const IHierarchyContainer*>(child.get());
    int count = node ? node->GetVisibleToolWindowContainerCount() : 0;
    if (!includeAutoHiddenContainers) return count;
    auto hidden = GetAllAutoHideToolWindowContainers();
    // Auto-hidden containers count only if they hold windows; one with nothing but places of
    // windows does not.
    return count + static_cast<int>(std::ranges::count_if(
                       hidden, [](const auto& container) { return container->ContainsDockingWindows(); }));
}

bool DockHost::UpdateLayoutKind() {
    using enum DockHostLayoutKind;
    // Examples without a workspace: one visible container and none hidden gives
    // SingleToolWindowContainer, while a single auto-hidden one gives ToolWindowInnerFill, as the
    // count is 1 but the visible count 0. With a workspace, any counted container turns
    // WorkspaceOnly into Normal.
    int count = GetVisibleToolWindowContainerCount(true);
    auto kind = Default;
    if (virtualChild) {
        kind = IsTransientChildInMdi() ? WorkspaceOnly : SingleToolWindowContainer;
    } else if (workspace) {
        kind = count == 0 ? WorkspaceOnly : Normal;
    } else if (count > 0) {
        bool isSingle = count == 1 && GetVisibleToolWindowContainerCount() == 1;
        kind = isSingle ? SingleToolWindowContainer : ToolWindowInnerFill;
    }
    // The answer tells whether the kind has changed. OnLayoutKindChanged does not run for the same
    // kind.
    if (kind == LayoutKind()) return false;
    SetValue(LayoutKindProperty(), kind);
    return true;
}

void DockHost::OnLayoutKindChanged() {
    // The host brings itself up to date first, so that handlers of the event find the new padding,
    // commands and least size.
    UpdatePadding();
    UpdateAllToolWindowCommands();
    UpdateSizeRestriction();
    layoutKindChanged.Raise(*this, nullptr);
}

bool DockHost::IsEmpty() const {
    if (LayoutKind() == DockHostLayoutKind::Default) return true;
    auto mdiHost = MdiHostInternal();
    // A workspace without an MDI host does not count as empty, as its content is not known here.
    return LayoutKind() == DockHostLayoutKind::WorkspaceOnly && mdiHost && !mdiHost->ContainsDockingWindows();
}

/// An empty one stays, hidden, as long as it holds places of windows.
bool DockHost::IsDestroyable() const {
    return IsEmpty() && HierarchyHelper::FindAll<IBreadcrumbContainer>(*this).empty();
}

void DockHost::UpdateSizeRestriction() {
    Size size;
    if (IsFloatingDockHost()) {
        auto child = Child();
        auto* node = dynamic_cast<const IHierarchyContainer*>(child.get());
        // The least size of the child matters just for tool windows. A child that needs 200 by 30
        // gives 200 by 50 after the lower limits below. A host that does not float has no limit
        // and keeps the zero size.
        if (node && HoldsToolWindowsOnly()) size = node->MinSize();
        size = {std::max(136.0, size.width), std::max(50.0, size.height)};
    }
    if (size == minSize) return;
    minSize = size;
    sizeRestrictionChanged.Raise(*this, nullptr);
}

void DockHost::UpdatePadding() {
    // Floating hosts that hold nothing but tool windows get no padding, so their containers reach
    // the edge. The binding follows later changes in the dock site.
    bool hasPadding = dockSite && (IsPrimaryDockHost() || LayoutKind() == DockHostLayoutKind::WorkspaceOnly ||
                                   LayoutKind() == DockHostLayoutKind::Normal);
    if (hasPadding) {
        ui::FrameworkElementExtensions::BindToProperty(*this, PaddingProperty(), RefOf(dockSite), PaddingProperty());
    } else {
        ClearValue(PaddingProperty());
    }
}

void DockHost::UpdateTitleAndIcon() {
    SetValue(TitleProperty(), dockSite ? dockSite->FloatingWindowTitle() : std::u16string());
    SetValue(IconProperty(), dockSite ? dockSite->FloatingWindowIcon() : nullptr);
}

void DockHost::UpdateAllToolWindowCommands() {
    for (const auto& container : HierarchyHelper::FindAll<ToolWindowContainer>(*this)) {
        container->UpdateCommandsAndTitleBarButtonVisibility();
        for (const auto& window : container->GetWindows()) window->UpdateCommands();
    }
}

// --- The dock site

bool DockHost::IsPrimaryDockHost() const {
    return dockSite && dockSite->PrimaryDockHost().get() == this;
}

bool DockHost::IsFloatingDockHost() const {
    // A host without a dock site is neither primary nor floating, so this is not the plain
    // opposite of IsPrimaryDockHost.
    return dockSite && dockSite->PrimaryDockHost().get() != this;
}

bool DockHost::IsOpen() const {
    return dockSite && (IsPrimaryDockHost() || IsFloatingInWindow());
}

bool DockHost::IsFloatingInWindow() const {
    return dockSite && dockSite->FindHostedFloatingWindow(*this);
}

void DockHost::SetDockSite(docking::DockSite* value) {
    if (value == dockSite) return;
    // Set before everything below, because the containers and the MDI host fetch the site from
    // this host when they are told to update.
    dockSite = value;
    StandIn(RefOf(dockSite));
    // Makes up for a child that was set while there was no site and so was not held.
    if (dockSite) Hold(Child());
    using Site = docking::DockSite;
    static const std::pair<const platform::DependencyProperty&, const platform::DependencyProperty&> settings[] = {
        {AutoHideTabItemTemplateProperty(), Site::AutoHideTabItemTemplateProperty()},
        {AutoHideTabItemTemplateSelectorProperty(), Site::AutoHideTabItemTemplateSelectorProperty()},
        {SplitterSizeProperty(), Site::SplitterSizeProperty()},
    };
    auto site = RefOf(dockSite);
    // Each setting follows the site as long as there is one. Without a site the value is cleared,
    // so that nothing of the former site stays.
    for (const auto& [own, ofSite] : settings) {
        if (site) {
            ui::FrameworkElementExtensions::BindToProperty(*this, own, site, ofSite);
        } else {
            ClearValue(own);
        }
    }
    for (const auto& container : HierarchyHelper::FindAll<DockingWindowContainerBase>(*this)) {
        container->UpdateDockSiteFromDockHost();
    }
    if (auto mdiHost = MdiHost()) mdiHost->UpdateDockSiteFromDockHost();
    UpdatePadding();
    UpdateTitleAndIcon();
}

// --- Auto-hidden windows

std::vector<Ref<ToolWindowContainer>> DockHost::GetAllAutoHideToolWindowContainers() const {
    std::vector<Ref<ToolWindowContainer>> all;
    for (const auto& containers : autoHideContainers) all.insert(all.end(), containers->begin(), containers->end());
    return all;
}

std::optional<Side> DockHost::GetSideForAutoHideToolWindowContainer(const ToolWindowContainer* container) const {
    for (auto side : allSides) {
        for (const auto& hidden : AutoHideContainers(side)) {
            // Null matches no container, so it gives no side. OpenAutoHidePopup relies on this.
            if (hidden.get() == container) return side;
        }
    }
    return std::nullopt;
}

bool DockHost::HasVisibleAutoHideToolWindows() const {
    return GetVisibleToolWindowContainerCount(true) > GetVisibleToolWindowContainerCount();
}

std::vector<Ref<AutoHideTabStrip>> DockHost::AllAutoHideTabStrips() const {
    std::vector<Ref<AutoHideTabStrip>> strips;
    std::ranges::copy_if(autoHideTabStrips, std::back_inserter(strips), [](const auto& strip) { return strip != nullptr; });
    return strips;
}

void DockHost::OnAutoHideContainersChanged(const base::CollectionChangedEventArgs& change) {
    // Old items go first: a container that stands in both lists ends up held, auto-hidden and tied
    // to this host.
    for (const auto& item : change.oldItems) {
        auto container = item.As<Ref<ToolWindowContainer>>();
        container->SetState(DockingWindowState::Docked);
        container->SetDockHost(nullptr);
        Release(container);
    }
    for (const auto& item : change.newItems) {
        auto container = item.As<Ref<ToolWindowContainer>>();
        Hold(container);
        container->SetState(DockingWindowState::AutoHide);
        container->SetDockHost(this);
    }
}

bool DockHost::OpenAutoHidePopup(const Ref<ToolWindow>& toolWindow) {
    // Closed at once, since the same panel is filled again below. After that the site closes what
    // it has open elsewhere.
    CloseAutoHidePopup(true, false);
    if (dockSite) dockSite->CloseAutoHidePopup(false);
    auto container = toolWindow ? toolWindow->ParentToolWindowContainer() : nullptr;
    auto side = GetSideForAutoHideToolWindowContainer(container.get());
    // Nothing opens before the template is there, without a tool window, or for a window that is
    // not auto-hidden in this host. Popups that were open are closed by then all the same.
    if (!contentHost || !side) return false;
    container->SelectWindow(toolWindow);
    autoHidePopupPanel->SetBackground(dockSite ? dockSite->Background() : Background());
    autoHidePopupPanel->SetToolWindowContainer(container);
    autoHidePopupPanel->SetSide(*side);
    // The panel gets its container and side before it is prepared, and the animation starts only
    // when it stands in the tree.
    autoHidePopupPanel->PrepareForOpenAnimation();
    if (!contentHost->Children().Contains(*autoHidePopupPanel)) contentHost->Children().Add(autoHidePopupPanel);
    autoHidePopupPanel->StartOpenAnimation();
    // Set last, because this raises the opened event, and handlers should find the popup in place.
    SetValue(AutoHidePopupToolWindowProperty(), toolWindow);
    return true;
}

void DockHost::CloseAutoHidePopup(bool closeImmediately, bool blurFocus) {
    auto window = AutoHidePopupToolWindow();
    if (!window) return;
    if (blurFocus && dockSite) LayoutChangeProcessor(*dockSite).Deactivate(window);
    // The window stays in AutoHidePopupToolWindow while the panel closes. Only a call with
    // closeImmediately takes the panel out and clears it.
    if (!closeImmediately) return autoHidePopupPanel->StartCloseAnimation();
    if (contentHost) contentHost->Children().Remove(*autoHidePopupPanel);
    autoHidePopupPanel->SetToolWindowContainer(nullptr);
    // After the panel has left the tree and let go of its container, since this raises the closed
    // event.
    SetValue(AutoHidePopupToolWindowProperty(), nullptr);
}

void DockHost::OnAutoHidePopupToolWindowChanged(const Ref<ToolWindow>& oldWindow, const Ref<ToolWindow>& newWindow) {
    // The old window is reported as closed before the new one as opened. Each window carries its
    // own flag, which is changed before the event.
    if (oldWindow) {
        oldWindow->ChangeValue(ToolWindow::IsAutoHidePopupOpenProperty(), false);
        if (dockSite) dockSite->RaiseWindowAutoHidePopupClosedEvent(oldWindow);
    }
    if (newWindow) {
        newWindow->ChangeValue(ToolWindow::IsAutoHidePopupOpenProperty(), true);
        if (dockSite) dockSite->RaiseWindowAutoHidePopupOpenedEvent(newWindow);
    }
}

// --- As a floating window

bool DockHost::CanClose() const {
    if (HoldsToolWindowsOnly() && dockSite && !dockSite->ToolWindowsHaveCloseButtons()) return false;
    // One window that refuses is enough to keep the whole host open. A host without windows can be
    // closed.
    return HierarchyHelper::FindAll<DockingWindow>(*this,
                                                   [](const DockingWindow& window) { return !window.CanCloseResolved(); })
        .empty();
}

bool DockHost::CanMinimize() const {
    return LayoutKind() != DockHostLayoutKind::SingleToolWindowContainer;
}

bool DockHost::RequiresTitleBar() const {
    // A single tool window container shows its own title bar, so the floating window needs one
    // just when the site has switched those off.
    return LayoutKind() != DockHostLayoutKind::SingleToolWindowContainer ||
           (dockSite && !dockSite->ToolWindowsHaveTitleBars());
}

void DockHost::SetFloatingWindowState(WindowState value) {
    if (value == floatingWindowState) return;
    floatingWindowState = value;
    floatingWindowStateChanged.Raise(*this, nullptr);
    UpdateAllToolWindowCommands();
}

void DockHost::ShowFloatingWindow(bool showActivated) {
    // This test also ensures that there is a dock site for the next line.
    if (!IsFloatingDockHost() || IsFloatingInWindow()) return;
    dockSite->CreateFloatingWindow(RefTo(this), nullptr, {}, false)->Show(true, showActivated, false);
}

bool DockHost::Close(bool forceDestroy) {
    auto hasWindows = [&] { return !HierarchyHelper::FindAll<DockingWindow>(*this).empty(); };
    // Closing windows can lead back here, as through CloseFloatingWindowIfEmpty. The inner call
    // does nothing but tell whether the windows are gone.
    if (isClosing) return !hasWindows();
    struct Closing {
        bool& flag;
        ~Closing() { flag = false; }
    } closing{isClosing};
    isClosing = true;
    auto self = RefTo(this);
    auto windows = HierarchyHelper::FindAll<DockingWindow>(*this);
    // Without a dock site there is nobody to close the windows, and the host counts as closed.
    bool isClosed = !dockSite || LayoutChangeProcessor(*dockSite).Close(
                                     windows, DockingWindowCloseReason::FloatingDockHostClosed, forceDestroy, true);
    // Windows may have gone another way although not all were closed by this call, so what is left
    // decides.
    isClosed = isClosed || !hasWindows();
    if (forceDestroy || isClosed) closed.Raise(*this, nullptr);
    // An ordinary close leaves a host alone that still holds windows or places of windows. With
    // forceDestroy it goes in any case.
    if (dockSite && (forceDestroy || IsDestroyable())) dockSite->DestroyDockHost(self);
    return isClosed;
}

void DockHost::CloseFloatingWindowIfEmpty() {
    if (IsFloatingDockHost() && IsEmpty()) Close(false);
}

void DockHost::DragMove(Point dragDelta, const ui::InputPointerEventArgs* sourceEventArgs) {
    if (dragMoveRequested.HasHandlers()) {
        dragMoveRequested.Raise(*this, {dragDelta, sourceEventArgs});
    } else {
        // With nobody to carry out the move, the state kept for going back has no use.
        dragToFloatOriginalState.reset();
    }
}

void DockHost::RestoreAllDockingWindowsToPriorLocations(std::optional<DockingWindowState> state) {
    auto windows = HierarchyHelper::FindAll<DockingWindow>(*this);
    if (!dockSite || windows.empty()) return;
    auto preferred = DraggedFromDockHost();
    // It may be gone meanwhile.
    bool isThere = preferred && preferred->GetDockSite() == dockSite;
    // The windows go back to the host they were dragged from if it is still in the same dock site,
    // otherwise to the primary one.
    LayoutChangeProcessor(*dockSite).Restore(windows, isThere ? preferred : dockSite->PrimaryDockHost(), state);
}

bool DockHost::SupportsOuterSideDock(const docking::DockHost* draggedDockHost) const {
    // Documents find no place beside the whole host, so one of them among the dragged windows
    // rules this out.
    return draggedDockHost && draggedDockHost->HoldsToolWindowsOnly();
}

// --- Input

void DockHost::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerPressed(arguments);
    // Keeps elements further up from acting on the same press.
    arguments.SetHandled(true);
}

void DockHost::OnKeyDown(platform::KeyRoutedEventArgs& arguments) {
    // The dock site sees the key before the base class does.
    if (dockSite) dockSite->ProcessDockHostKeyDown(*this, arguments);
    Control::OnKeyDown(arguments);
}

void DockHost::OnGotFocus(platform::RoutedEventArgs& arguments) {
    Control::OnGotFocus(arguments);
    // Moments from NextMoment differ even within one tick of the clock, so hosts can be ordered by
    // their last focus without ties.
    lastFocusedDateTime = NextMoment();
    OnFocusMoved();
}

void DockHost::OnLostFocus(platform::RoutedEventArgs& arguments) {
    Control::OnLostFocus(arguments);
    OnFocusMoved();
}

void DockHost::OnFocusMoved() {
    // Focus by pointer or code leaves the host unmarked. Both gaining and losing focus come here,
    // so the active container is worked out anew each time.
    bool isMarked = FocusState() == platform::FocusState::Keyboard;
    platform::VisualStateManager::GoToState(*this, isMarked ? u"Focused" : u"Unfocused", false);
    if (dockSite) dockSite->UpdateActiveContainer();
}

}  // namespace veltramond::docking
