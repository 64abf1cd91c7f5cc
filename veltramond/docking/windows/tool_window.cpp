/*
 * Moves tool windows between docked, auto-hidden, floating and document places, and works out at
 * which side one stands. The operations hand the change to a LayoutChangeProcessor of the dock
 * site. Writing State on an open window leads to the same operations through OnStateChanged,
 * except while the layout itself writes it. The commands for hiding and docking may move the whole
 * container instead of the single window.
 */
#include "veltramond/docking/windows/tool_window.h"

#include "veltramond/base/string_table.h"
#include "veltramond/docking/automation/docking_automation_peers.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

namespace veltramond::docking {

using platform::Affects;

// Unset means std::nullopt, which leaves the decision to the next source. OnSettingChanged
// recalculates what depends on the setting, and finds it through the table in ResolvedSettings, so
// a new setting of this kind needs an entry there too.
DEFINE_PROPERTY(ToolWindow, CanAutoHide, std::nullopt, Affects::Nothing, &ToolWindow::OnSettingChanged)
DEFINE_PROPERTY(ToolWindow, CanBecomeDocument, std::nullopt, Affects::Nothing, &ToolWindow::OnSettingChanged)
DEFINE_PROPERTY(ToolWindow, HasOptionsButton, std::nullopt, Affects::Nothing, &ToolWindow::OnSettingChanged)
DEFINE_PROPERTY(ToolWindow, HasTitleBar, std::nullopt, Affects::Nothing, &ToolWindow::OnSettingChanged)
DEFINE_READ_ONLY_PROPERTY(ToolWindow, CanAutoHideResolved, true, Affects::Nothing, &ToolWindow::RefreshCommands)
DEFINE_READ_ONLY_PROPERTY(ToolWindow, HasOptionsButtonResolved, true, Affects::Nothing, &ToolWindow::RefreshCommands)
DEFINE_READ_ONLY_PROPERTY(ToolWindow, HasTitleBarResolved, true)
DEFINE_PROPERTY(ToolWindow, ContainerAutoHideSize, DefaultDockedSize)
DEFINE_PROPERTY(ToolWindow, DefaultDockSide, Side::Right)
DEFINE_PROPERTY(ToolWindow, IsAutoHidePopupOpen, false)
DEFINE_PROPERTY(ToolWindow, AutoHideTabContextContentTemplate, EmptyTemplate())
DEFINE_PROPERTY(ToolWindow, ToolWindowContainerTabContextContentTemplate, EmptyTemplate())
DEFINE_PROPERTY(ToolWindow, ToolWindowContainerTitleBarContextContentTemplate, EmptyTemplate())

ToolWindow::ToolWindow(bool isContainerForItem) : DockingWindow(isContainerForItem) {}

void ToolWindow::OnConstructed() {
    DockingWindow::OnConstructed();
    autoHideCommand = Make<ui::DelegateCommand>(
        RefTo(this), [this](auto&) { ExecuteAutoHide(); }, [this](auto&) { return CanExecuteAutoHide(); });
    dockCommand = Make<ui::DelegateCommand>(
        RefTo(this), [this](auto&) { ExecuteDock(); }, [this](auto&) { return CanExecuteDock(); });
    ui::FrameworkElementExtensions::BindToProperty(*this, TabToolTipProperty(), RefTo(this), TitleProperty());
}

Ref<ToolWindow> ToolWindow::Create(const Ref<docking::DockSite>& dockSite, std::optional<std::u16string> serializationId,
                                   std::optional<std::u16string> title, Ref<platform::ImageSource> imageSource,
                                   const Value& content) {
    auto window = Make<ToolWindow>();
    window->Introduce(dockSite, std::move(serializationId), std::move(title), std::move(imageSource), content);
    return window;
}

Ref<platform::AutomationPeer> ToolWindow::OnCreateAutomationPeer() {
    return Make<DockingWindowAutomationPeer>(*this, u"tool window");
}

std::u16string ToolWindow::ToString() const {
    // Gives text such as ToolWindow[Title=Output, State=Docked]; a missing title leaves its place
    // empty.
    return base::FormatText(u"{0}[Title={1}, State={2}]",
                            {GetType().Name(), Title().value_or(u""),
                             base::TypeOf<DockingWindowState>().FormatMember(static_cast<int>(State()))});
}

Ref<ToolWindowContainer> ToolWindow::ParentToolWindowContainer() const {
    // Null when the window has no container or one of another kind, as among documents. A result
    // does not prove that the window is open.
    return base::As<ToolWindowContainer>(ParentActiveContainer());
}

std::optional<Side> ToolWindow::AutoHideSide() const {
    auto container = ParentToolWindowContainer();
    return container ? container->AutoHideSide() : std::nullopt;
}

Size ToolWindow::ContainerAutoHideSizeResolved() const {
    return ContainerAutoHideSize();
}

// --- Operations

void ToolWindow::Dock() {
    LayoutChangeProcessor::Windows self{RefTo(this)};
    // No target is named, so finding the place is left to the processor.
    LayoutChangeProcessor(RequiredDockSite()).Dock(self, DockingWindowState::Docked, nullptr);
}

void ToolWindow::Dock(const Ref<IDockTarget>& target, Side side) {
    if (!target) throw base::ArgumentNullException(u"target");
    // The state is asked for this very side. Attach passes no side and does not refuse an
    // auto-hide target.
    if (target->GetState(side) == DockingWindowState::AutoHide) {
        throw base::ArgumentException(u"target", u"Cannot dock to the side of an auto-hide target.");
    }
    LayoutChangeProcessor(RequiredDockSite()).Dock(RefOf<DockingWindow>(this), target, side);
}

void ToolWindow::Attach(const Ref<IDockTarget>& target) {
    if (!target) throw base::ArgumentNullException(u"target");
    LayoutChangeProcessor::Windows self{RefTo(this)};
    // The window takes over the state of its target: attached to an auto-hidden one it is to be
    // auto-hidden, attached to a document it becomes a document.
    LayoutChangeProcessor(RequiredDockSite()).Dock(self, target->GetState(std::nullopt), target);
}

void ToolWindow::AutoHide(std::optional<Side> side) {
    LayoutChangeProcessor(RequiredDockSite()).AutoHide({RefTo(this)}, side);
}

void ToolWindow::Float(std::optional<Point> location, std::optional<Size> size) {
    LayoutChangeProcessor(RequiredDockSite()).Float(std::vector{RefTo(this)}, location, size);
}

void ToolWindow::OnStateChanged(DockingWindowState oldValue, DockingWindowState newValue) {
    // Nothing is to be moved when the writer has moved the window already, when the state is the
    // same, or when the window is closed and the state only says how it is to open. Without the
    // first test, a move that writes State would start another move.
    if (IgnoresStateChanges() || oldValue == newValue || !IsCurrentlyOpen()) return;
    switch (newValue) {
        case DockingWindowState::Docked:
            return Dock();
        case DockingWindowState::AutoHide:
            return AutoHide();
        case DockingWindowState::Document:
            return MoveToMdi();
    }
}

/// The side of the workspace. Without one, the half of the dock host where the outermost part stands that fills less than
/// half of its row or column.
std::optional<Side> ToolWindow::GetCurrentSide() const {
    auto container = ParentToolWindowContainer();
    auto* dockHost = container ? container->GetDockHost() : nullptr;
    // A closed window has no side, even if it still refers to a container.
    if (!IsCurrentlyOpen() || !dockHost) return std::nullopt;
    if (auto side = container->AutoHideSide()) return side;
    auto sideOf = [](const SplitContainer& split, bool isFirst) {
        bool isHorizontal = split.Orientation() == platform::Orientation::Horizontal;
        return isHorizontal ? (isFirst ? Side::Left : Side::Right) : (isFirst ? Side::Top : Side::Bottom);
    };

    std::vector<SplitContainer::Place> path;  // from the window outwards
    // Climbs from split to split until a sibling holds the workspace. The splits passed on the way
    // are kept for the estimate below, which is reached when no sibling does.
    for (auto place = SplitContainer::GetParentSplitContainerData(*container); place;
         place = SplitContainer::GetParentSplitContainerData(*place->container)) {
        auto& split = *place->container;
        int own = split.Children().IndexOf(place->child);
        for (int i = 0; i < split.Children().Count(); ++i) {
            auto* node = dynamic_cast<const IHierarchyContainer*>(split.Children()[i].get());
            // In a horizontal split with the window's branch at 0 and the workspace at 1, own < i
            // holds and the side is Left. With the two swapped it is Right.
            if (i != own && node && node->ContainsWorkspace()) return sideOf(split, own < i);
        }
        path.push_back(*place);
    }
    // No split surrounds the container, so there is nothing to tell a side from.
    if (path.empty()) return std::nullopt;
    auto isSmall = [](const SplitContainer::Place& place) {
        const auto& split = *place.container;
        // Measured along the direction of the split: of 1000, a child with 300 is small and one
        // with 500 is not. Before the first layout both sizes are 0, and nothing counts as small.
        return split.GetSizeExtent(place.child->RenderSize()) < split.GetSizeExtent(split.RenderSize()) / 2;
    };
    // The path runs outwards, so searching it backwards finds the outermost small part. If there
    // is none, the innermost split decides.
    auto chosen = std::ranges::find_if(path.rbegin(), path.rend(), isSmall);
    const auto& place = chosen == path.rend() ? path.front() : *chosen;
    const auto& split = *place.container;
    // The bounds are converted to the dock host's coordinates, because the split may cover just a
    // part of the host.
    double center = split.GetLocationExtent(ui::VisualTreeHelperExtended::TransformTo(*place.child, *dockHost)
                                                .TransformBounds(Rect({}, place.child->RenderSize()))
                                                .Center());
    // In a host 1200 wide, a part from 700 to 1000 has its center at 850, beyond 600, which gives
    // Right. A center exactly in the middle also counts as Right or Bottom.
    return sideOf(split, center < split.GetSizeExtent(dockHost->RenderSize()) / 2);
}

// --- Commands

bool ToolWindow::CanExecuteAutoHide() const {
    // A closed window without a dock host passes the second test, so it can be opened hidden.
    if (CurrentState() == DockingWindowState::Docked)
        return CanAutoHideResolved() && !(GetDockHost() && GetDockHost()->IsMerelyFloating());
    // An open window that is hidden already has nothing left to do; a closed one opens in that
    // state.
    return CurrentState() == DockingWindowState::AutoHide && CanAutoHideResolved() && !IsCurrentlyOpen();
}

bool ToolWindow::CanExecuteDock() const {
    bool isDocked = CurrentState() == DockingWindowState::Docked && IsCurrentlyOpen();
    // A window docked inside a merely floating host can still dock, as can a closed one.
    return CanDockResolved() && (!isDocked || (GetDockHost() && GetDockHost()->IsMerelyFloating()));
}

/// Where a whole container goes at once, its own command does it.
static bool ExecuteForContainer(const ToolWindow& window,
                                const Ref<ui::DelegateCommand>& (ToolWindowContainer::*command)() const) {
    // False means that nothing has been done, and the caller has to move the single window. That
    // happens without a tool window container, when the dock site does not hide per container, or
    // when the container's command is disabled.
    auto container = window.ParentToolWindowContainer();
    auto* dockSite = window.GetDockSite();
    if (!container || (dockSite && !dockSite->AutoHidePerContainer())) return false;
    const auto& ofContainer = (container.get()->*command)();
    if (!ofContainer->CanExecute()) return false;
    ofContainer->Execute();
    return true;
}

void ToolWindow::ExecuteAutoHide() {
    bool isHidden = CurrentState() == DockingWindowState::AutoHide;
    // A window whose state is AutoHide already goes alone; otherwise its container is tried first.
    if (isHidden || !ExecuteForContainer(*this, &ToolWindowContainer::AutoHideCommand)) AutoHide();
}

void ToolWindow::ExecuteDock() {
    bool isHidden = CurrentState() == DockingWindowState::AutoHide;
    // The reverse of ExecuteAutoHide: the container comes along when leaving AutoHide, while a
    // window in another state docks alone.
    if (!isHidden || !ExecuteForContainer(*this, &ToolWindowContainer::DockCommand)) Dock();
}

void ToolWindow::UpdateCommands() {
    DockingWindow::UpdateCommands();
    // These commands are made after the base class has finished OnConstructed, so an update during
    // that time finds them null.
    if (!autoHideCommand) return;
    autoHideCommand->RaiseCanExecuteChanged();
    dockCommand->RaiseCanExecuteChanged();
}

const std::vector<DockingWindow::ResolvedSetting>& ToolWindow::ResolvedSettings() const {
    using Site = docking::DockSite;
    using Host = TabbedMdiHost;
    // The order of the sources is their rank. For a tool window among documents with CanAttach
    // unset, a false from the MDI host wins over a true from the dock site. Elsewhere no such host
    // is at hand, and the dock site decides.
    static const std::vector<ResolvedSetting> settings{
        {CanAutoHideResolvedProperty(), {&CanAutoHideProperty(), &Site::CanToolWindowsAutoHideProperty()}},
        {HasOptionsButtonResolvedProperty(), {&HasOptionsButtonProperty(), &Site::ToolWindowsHaveOptionsButtonsProperty()}},
        {HasTitleBarResolvedProperty(), {&HasTitleBarProperty(), &Site::ToolWindowsHaveTitleBarsProperty()}},
        {CanAttachResolvedProperty(),
         {&CanAttachProperty(), &Host::CanDocumentsAttachProperty(), &Site::CanToolWindowsAttachProperty()}},
        {CanBecomeDocumentResolvedProperty(),
         {&CanBecomeDocumentProperty(), &Site::CanToolWindowsBecomeDocumentsProperty()}},
        {CanCloseResolvedProperty(), {&CanCloseProperty(), &Site::CanToolWindowsCloseProperty()}},
        {CanDockResolvedProperty(), {&CanDockProperty(), &Site::CanToolWindowsDockProperty()}},
        {CanDragTabResolvedProperty(),
         {&CanDragTabProperty(), &Host::CanDocumentTabsDragProperty(), &Site::CanToolWindowTabsDragProperty()}},
        {CanDragToLinkedDockSitesResolvedProperty(),
         {&CanDragToLinkedDockSitesProperty(), &Site::CanToolWindowsDragToLinkedDockSitesProperty()}},
        {CanFloatResolvedProperty(), {&CanFloatProperty(), &Site::CanToolWindowsFloatProperty()}},
    };
    return settings;
}

}  // namespace veltramond::docking
