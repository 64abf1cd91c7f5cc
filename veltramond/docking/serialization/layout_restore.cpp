/*
 * Rebuilds a dock site from a tree of layout nodes. Run first matches nodes with windows, which
 * may fail without loss, then clears the present layout, gives the windows their saved settings
 * and ids, and builds the dock hosts around them. The tree refers to windows by id, so the
 * settings must be applied before Resolve looks for them. Later passes bring back open windows
 * that the tree did not place, settle the former documents and activate a window. The sets taken,
 * placed and placedWorkspaces see to it that no window is matched or placed twice and no workspace
 * stands twice.
 */
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/standard_mdi_host.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/handler_failures.h"
#include "veltramond/docking/logic/layout_change_processor.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/docking/string_resources.h"
#include "veltramond/platform/elements/panel.h"

#include <algorithm>
#include <set>

namespace veltramond::docking {

using platform::FrameworkElement;
using Behavior = DockingWindowDeserializationBehavior;

/// Arranges the windows of a dock site as a layout says. The file may come from anywhere: no two windows get one id, and
/// each stands in one place, the first that is named.
class DockSiteLayoutSerializer::Restore {
public:
    // Both sides must agree: a serializer set to All with a layout of ToolWindowsOnly leaves the
    // documents alone, and so does the reverse.
    Restore(DockSiteLayoutSerializer& serializer, DockSite& dockSite, const XmlDockSiteLayout& layout)
        : serializer(serializer),
          dockSite(dockSite),
          layout(layout),
          includesDocuments(serializer.serializationBehavior == DockSiteSerializationBehavior::All &&
                            layout.serializationFormat == DockSiteSerializationBehavior::All) {}

    void Run() {
        // All that can fail comes before the present layout is given up.
        dockSite.ApplyTemplate();
        // Up to the clearing, exceptions leave Run directly. Handlers of
        // DockingWindowDeserializing may therefore still stop the whole restore while the old
        // layout stands.
        CheckWorkspace();
        FindWindows(layout.toolWindows, serializer.toolBehavior);
        if (includesDocuments) FindWindows(layout.documentWindows, serializer.documentBehavior);
        for (const auto& [node, window] : found) {
            // Windows made by CreateInstance or brought by a handler are not in the dock site yet.
            // They must be, before ApplySettings and Resolve ask the site for windows by id.
            if (window && window->GetDockSite() != &dockSite) Register(window);
        }

        // Collected before the clearing, because afterwards neither the focus nor the old
        // arrangement can be asked. Without focus in the dock site the list stays empty and
        // Activate does nothing.
        auto recent = HasFocus() ? HierarchyHelper::FindAll<DockingWindow>(dockSite) : Windows();
        Windows openBefore;
        if (includesDocuments) openBefore = dockSite.AllOpenDocuments();
        HandlerFailures::Change change;
        {
            // The flag covers just this block and is taken back by the destructor, also when
            // something throws.
            Restoring restoring(dockSite);
            LayoutChangeProcessor(dockSite).ClearLayout(includesDocuments, false);
            // The old waiting data goes before ApplySettings adds the new; the other way round the
            // new would be lost.
            dockSite.ClearLazyLayoutData();
            ApplySettings();
            RestorePrimaryHost();
            RestoreFloatingHosts();
            RestoreOtherDocuments();
            RestoreLateToolWindows();
            // The order of these passes counts. Each takes up only windows that are still closed,
            // so the tree has first choice, then the open windows it missed, and the former
            // documents come after those.
            SettleDocuments(openBefore);
            ReopenOverlaid();
            for (const auto& window : dockSite.AllDockingWindows()) {
                // Every window is brought up to date here, including those that the layout never
                // mentions, so that IsOpen agrees with where the window really is.
                window->UpdateResolvedProperties();
                window->UpdateIsOpenFromIsCurrentlyOpen();
            }
        }
        LayoutChangeProcessor(dockSite).EndLayoutDeserialization();
        for (const auto& dockHost : dockSite.AllDockHosts()) {
            dockHost->UpdateLayoutKind();
            if (auto mdiHost = dockHost->MdiHostInternal()) mdiHost->UpdateIsEmpty();
        }
        dockSite.InvalidateOpenDocuments();
        dockSite.EnsurePrimaryDocument();
        Activate(std::move(recent));
        Tell(RefOf(&dockSite), layout);
        // This comes last, so that a failed handler is reported only when the layout is complete.
        HandlerFailures::ThrowLater();
    }

private:
    using Windows = LayoutChangeProcessor::Windows;

    struct Restoring {
        explicit Restoring(DockSite& dockSite) : dockSite(dockSite) { dockSite.SetIsDeserializingLayout(true); }
        ~Restoring() { dockSite.SetIsDeserializingLayout(false); }
        DockSite& dockSite;
    };

    void Tell(const Ref<Object>& item, const XmlObjectBase& node) {
        // The event wants a node that is not const, while Restore only holds const ones; hence the
        // cast.
        HandlerFailures::Call([&] { serializer.RaiseObjectDeserialized({item, RefOf(const_cast<XmlObjectBase*>(&node))}); });
    }

    // --- Windows

    template <class Node>
    void FindWindows(const std::vector<Ref<Node>>& nodes, Behavior behavior) {
        constexpr bool isTool = std::is_same_v<Node, XmlToolWindow>;
        using Window = std::conditional_t<isTool, ToolWindow, DocumentWindow>;
        for (const auto& node : nodes) {
            // Handlers see the node with the window found for it, with a new one under AutoCreate,
            // or with null. What they leave in the arguments is what counts.
            DockingWindowDeserializingEventArgs arguments{node, FindWindow<Window>(*node)};
            if (!arguments.window && behavior == Behavior::AutoCreate) arguments.window = node->CreateInstance();
            serializer.dockingWindowDeserializing.Raise(serializer, arguments);
            // A window of the wrong kind becomes null here. The node then waits under LazyLoad and
            // is otherwise dropped.
            auto window = base::As<Window>(arguments.window);
            // A window that an earlier node has taken is not used again, and the later node is
            // dropped even under LazyLoad. The set may hold bare pointers, because the matching
            // entry in found keeps the window alive.
            bool isFree = window && taken.insert(window.get()).second;
            if (isFree) {
                found.push_back({node, window});
            } else if (!window && behavior == Behavior::LazyLoad) {
                found.push_back({node, nullptr});
            }
        }
    }

    /// Several windows may have one name: then their order counts.
    template <class Window>
    Ref<Window> FindWindow(const XmlDockingWindow& node) const {
        // An empty id or name matches nothing. With two nodes named Output and two such windows,
        // the first node gets the first window; that one is then in taken, and the second node
        // gets the other.
        auto find = [&](const std::u16string& wanted, auto nameOf) -> Ref<Window> {
            for (const auto& each : dockSite.AllDockingWindows()) {
                auto window = base::As<Window>(each);
                if (!wanted.empty() && window && nameOf(*window) == wanted && !taken.contains(window.get())) return window;
            }
            return nullptr;
        };
        // The id is tried over all windows before the name, so a window that merely has the right
        // name cannot win over one with the right id.
        auto window = find(node.serializationId, [](const Window& each) { return each.SerializationId().value_or(u""); });
        return window ? window : find(node.name, [](const Window& each) { return each.Name(); });
    }

    void Register(const Ref<DockingWindow>& window) {
        if (auto toolWindow = base::As<ToolWindow>(window)) dockSite.ToolWindows().Add(toolWindow);
        if (auto document = base::As<DocumentWindow>(window)) dockSite.DocumentWindows().Add(document);
    }

    void ApplySettings() {
        std::set<base::Guid> ids;
        for (const auto& [node, window] : found) {
            if (!window) {
                // The dock site keeps the node until a window for it turns up; its place in the
                // tree becomes a breadcrumb.
                dockSite.AddLazyLayoutWindow(node);
                continue;
            }
            // Whoever else has the id gives it up.
            bool isFirst = node->uniqueId.IsEmpty() || ids.insert(node->uniqueId).second;
            auto holder = dockSite.GetDockingWindowByUniqueId(node->uniqueId);
            if (isFirst && holder && holder != window)
                holder->ChangeValue(DockingWindow::UniqueIdProperty(), base::Guid::NewGuid());
            node->Deserialize(*window);
            Tell(window, *node);
        }
    }

    // --- Dock hosts

    void CheckWorkspace() const {
        // RestoreContent has to take the workspace out of its parent and can do so only when that
        // is a panel. Asking now means that the exception comes while nothing has been changed.
        auto workspace = dockSite.PrimaryDockHost() ? dockSite.PrimaryDockHost()->Workspace() : nullptr;
        auto* parent = workspace ? workspace->VisualParent() : nullptr;
        if (!parent || dynamic_cast<platform::Panel*>(parent)) return;
        throw base::ArgumentException(u"dockSite",
                                      SR::GetString(SRName::ExWorkspaceCannotRemoveFromParent, {parent->GetType().Name()}));
    }

    void RestorePrimaryHost() {
        auto dockHost = dockSite.PrimaryDockHost();
        if (!dockHost) return;
        if (layout.autoHideHost) RestoreAutoHideHost(*layout.autoHideHost, *dockHost);
        // Without content the child of the host is left as the clearing left it, workspace
        // included.
        if (layout.content) RestoreContent(layout.content, *dockHost);
    }

    /// Those for which the tree has no place: tool windows where it has no documents, or whatever a file has twice.
    void RestoreOtherDocuments() {
        const auto& dockHost = dockSite.PrimaryDockHost();
        if (!dockHost || !dockHost->MdiHostInternal()) return;
        // When documents are not restored, RestoreWorkspace does not look inside its node. Tool
        // windows that stood among the documents are then placed by this loop.
        for (const auto& [node, window] : found) {
            if (window && node->isOpen && node->state == XmlDockingWindowState::Document && !window->IsCurrentlyOpen()) {
                Reopen(window, dockHost);
            }
        }
    }

    /// Those that were missing when the layout was saved: it has nothing but their places.
    void RestoreLateToolWindows() {
        for (const auto& [node, window] : found) {
            // The state used below is the one that Deserialize has just set, so an auto-hidden
            // window returns as such. If the tree holds no place for the window, it stays closed.
            if (!window || !node->isOpen || window->IsCurrentlyOpen() || !base::As<ToolWindow>(window)) continue;
            auto isOfWindow = [&](const DockingWindowBreadcrumb& place) { return place.UniqueId() == window->UniqueId(); };
            auto places = HierarchyHelper::FindAll<DockingWindowBreadcrumb>(dockSite, isOfWindow);
            if (!places.empty()) Reopen(window, nullptr, window->CurrentState());
        }
    }

    /// Handlers opened them where other parts of the layout have come to stand meanwhile.
    void ReopenOverlaid() {
        for (const auto& window : dockSite.AllDockingWindows()) {
            if (window->IsCurrentlyOpen()) continue;
            // Asked before the window is removed, so that the removal cannot change the answer.
            bool isWanted = window->IsOpen();
            if (auto container = window->ParentActiveContainer()) container->RemoveWindow(*window);
            if (isWanted) Reopen(window, dockSite.PrimaryDockHost(), window->CurrentState());
        }
    }

    /// A handler that does not want it keeps nobody else from their place.
    void Reopen(const Ref<DockingWindow>& window, const Ref<DockHost>& dockHost,
                DockingWindowState state = DockingWindowState::Document) {
        HandlerFailures::Call([&] { LayoutChangeProcessor(dockSite).Restore({window}, dockHost, state); });
    }

    void RestoreFloatingHosts() {
        // Each host gets a focus time one second after the one before. Three hosts get T, T+1s and
        // T+2s, and the last, the frontmost when saved, is again the most recent. Starting a day
        // back keeps these times behind those of later use.
        auto time = NextMoment().AddDays(-1);
        std::set<base::Guid> ids;
        for (const auto& node : layout.raftingHosts) {
            auto dockHost =
                dockSite.CreateOrFindFloatingDockHost(ids.insert(node->uniqueId).second ? node->uniqueId : base::Guid());
            dockHost->SetFloatingWindowLocation(node->location);
            dockHost->SetFloatingWindowSize(node->size);
            dockHost->SetFloatingWindowState(node->windowState);
            dockHost->SetLastFocusedDateTime(time);
            time = time.Add(std::chrono::seconds(1));
            if (node->autoHideHost) RestoreAutoHideHost(*node->autoHideHost, *dockHost);
            if (node->content) RestoreContent(node->content, *dockHost);
            dockHost->UpdateLayoutKind();
            if (!dockHost->IsEmpty()) {
                Tell(dockHost, *node);
                dockHost->ShowFloatingWindow(false);
            } else if (!HoldsPlaces(*dockHost)) {
                dockSite.DestroyDockHost(dockHost);
            }
        }
    }

    bool HoldsPlaces(const DockHost& dockHost) const {
        auto isKnown = [&](const DockingWindowBreadcrumb& breadcrumb) {
            return dockSite.GetDockingWindowByUniqueId(breadcrumb.UniqueId()) ||
                   dockSite.HasLazyLayoutData(breadcrumb.UniqueId(), false);
        };
        return !HierarchyHelper::FindAll<DockingWindowBreadcrumb>(dockHost, isKnown).empty();
    }

    void RestoreAutoHideHost(const XmlAutoHideHost& node, DockHost& dockHost) {
        for (const auto& strip : node.children) {
            for (const auto& child : strip->children) {
                auto container = RestoreContainer<ToolWindowContainer>(*child, dockHost, DockingWindowState::AutoHide);
                // Places count as children, so a container with nothing but breadcrumbs is still
                // added. One whose references all came to nothing is not.
                if (container->Children().Count() > 0) dockHost.AutoHideContainers(strip->side).Add(container);
            }
        }
        Tell(RefOf(&dockHost), node);
    }

    /// The workspace of the host, with the settings that the program gave it, goes to its new place.
    void RestoreContent(const Ref<XmlObjectBase>& node, DockHost& dockHost) {
        auto workspace = dockHost.Workspace();
        // The workspace must be free before the tree is built, because an element that still has
        // its old parent cannot be put under a new one.
        if (workspace) TakeOut(*workspace, dockHost);
        auto root = RestoreNode(node, dockHost);
        // In a floating host the workspace may go when documents are restored, for it is there
        // only on their behalf. In the primary host it stays in any case.
        bool mustStay = !includesDocuments || dockHost.IsPrimaryDockHost();
        if (workspace && !placedWorkspaces.contains(workspace.get()) && mustStay) {
            // A layout without a place for documents, and there are some, or will be.
            auto split = dockSite.CreateSplitContainer(dockHost, platform::Orientation::Horizontal);
            if (root) split->Children().Add(root);
            // The tools come first and the workspace behind them. With no other root the split
            // holds the workspace alone.
            split->Children().Add(workspace);
            root = split;
        }
        dockHost.SetChild(root);
        // A workspace that found no place in the new tree must not go on pointing to this host.
        if (workspace && root && !Stands(*workspace, *root)) workspace->SetDockHost(nullptr);
    }

    static bool Stands(const Workspace& workspace, const FrameworkElement& root) {
        auto* node = dynamic_cast<const IHierarchyContainer*>(&root);
        // A split reports whether the workspace is somewhere below it, so the check is not limited
        // to direct children.
        return &workspace == &root || (node && node->ContainsWorkspace());
    }

    /// It keeps its dock host, so that nobody takes its documents for gone.
    static void TakeOut(Workspace& workspace, DockHost& dockHost) {
        auto child = dockHost.Child();
        if (child.get() == &workspace) {
            // Without this guard, removing the child would also part the workspace from its dock
            // host, and its documents would look closed.
            KeepDockHostOfChildren keep(dockHost);
            dockHost.SetChild(nullptr);
            return;
        }
        // Otherwise the workspace is a direct child of some split. There is one at most, so the
        // search ends with the first hit, which also means that the collection is not walked any
        // further after the removal.
        for (const auto& split : HierarchyHelper::FindAll<SplitContainer>(dockHost)) {
            auto& children = split->Children();
            auto place = std::ranges::find(children, &workspace, [](const auto& each) { return each.get(); });
            if (place == children.end()) continue;
            KeepDockHostOfChildren keep(*split);
            children.RemoveAt(static_cast<int>(place - children.begin()));
            return;
        }
    }

    // --- The tree

    using RestoreChild = Ref<FrameworkElement> (Restore::*)(const Ref<XmlObjectBase>& node, DockHost& dockHost);

    // The function for the children is passed in, so that splits among documents and splits among
    // tools share this code while each level stays in its own kind of tree.
    Ref<FrameworkElement> RestoreSplit(const XmlSplitContainer& node, DockHost& dockHost, RestoreChild restoreChild) {
        auto container = dockSite.CreateSplitContainer(dockHost, node.orientation);
        for (const auto& child : node.children) {
            // Children that cannot stand here are skipped. The split is returned even if it
            // remains empty.
            if (auto element = (this->*restoreChild)(child, dockHost)) container->Children().Add(element);
        }
        container->SetDockedSize(node.dockedSize);
        Tell(container, node);
        return container;
    }

    /// Null for what cannot stand there.
    Ref<FrameworkElement> RestoreNode(const Ref<XmlObjectBase>& node, DockHost& dockHost) {
        if (auto split = base::As<XmlSplitContainer>(node)) return RestoreSplit(*split, dockHost, &Restore::RestoreNode);
        if (auto tools = base::As<XmlToolWindowContainer>(node)) {
            return RestoreContainer<ToolWindowContainer>(*tools, dockHost, DockingWindowState::Docked);
        }
        if (auto workspace = base::As<XmlWorkspace>(node)) return RestoreWorkspace(*workspace, dockHost);
        if (auto old = base::As<XmlRaftedDocumentWindowContainer>(node)) {
            // Old floating documents are rewritten as a tabbed container and then take the same
            // way as new ones: workspace, tabbed MDI host, container.
            auto documents = Make<XmlTabbedMdiContainer>();
            documents->children = old->children;
            documents->selectedWindowUniqueId = old->selectedWindowUniqueId;
            return RestoreWorkspace(*WorkspaceAround(documents), dockHost);
        }
        if (base::As<XmlTabbedMdiContainer>(node)) return RestoreWorkspace(*WorkspaceAround(node), dockHost);
        return nullptr;
    }

    /// Documents have a place of their own, also where the file leaves it out.
    static Ref<XmlWorkspace> WorkspaceAround(const Ref<XmlObjectBase>& documents) {
        auto mdiHost = Make<XmlTabbedMdiHost>();
        mdiHost->content = documents;
        auto workspace = Make<XmlWorkspace>();
        workspace->content = mdiHost;
        return workspace;
    }

    /// The same for the tree inside an MDI host, where every window is a document.
    Ref<FrameworkElement> RestoreDocuments(const Ref<XmlObjectBase>& node, DockHost& dockHost) {
        if (auto split = base::As<XmlSplitContainer>(node))
            return RestoreSplit(*split, dockHost, &Restore::RestoreDocuments);
        // Any kind of container is accepted, and whatever it was, it becomes a tabbed one.
        auto documents = base::As<XmlDockingWindowContainer>(node);
        return documents ? RestoreContainer<TabbedMdiContainer>(*documents, dockHost, DockingWindowState::Document)
                         : nullptr;
    }

    template <class Container>
    Ref<Container> RestoreContainer(const XmlDockingWindowContainer& node, DockHost& dockHost, DockingWindowState state) {
        constexpr bool isForTools = std::is_same_v<Container, ToolWindowContainer>;
        Ref<Container> container;
        if constexpr (isForTools) {
            container = dockSite.CreateToolWindowContainer(dockHost);
            container->SetState(state);
        } else {
            container = dockSite.CreateTabbedMdiContainer(dockHost);
        }
        // Children are resolved before anything is added, so that the opening event can name all
        // windows of the container at once.
        auto children = Resolve(node.children, isForTools);
        Windows opened;
        for (const auto& child : children) {
            if (auto window = std::dynamic_pointer_cast<DockingWindow>(child)) opened.push_back(window);
        }
        AnnounceOpening(opened);
        container->SetIsDeserializingLayout(true);
        // Windows and places go in one by one in the order of the file, which keeps the tabs in
        // their saved order.
        for (const auto& child : children) {
            if (auto window = std::dynamic_pointer_cast<DockingWindow>(child)) {
                container->Windows().Add(window);
            } else {
                container->AddBreadcrumb(std::dynamic_pointer_cast<DockingWindowBreadcrumb>(child));
            }
        }
        container->SetIsDeserializingLayout(false);
        // Looked up among the opened windows only: an id that belongs to a missing window or to
        // one standing elsewhere selects nothing.
        auto selected = std::ranges::find(opened, node.selectedWindowUniqueId, &DockingWindow::UniqueId);
        if (selected != opened.end()) container->SelectWindow(*selected);
        AnnounceOpened(opened);
        Tell(container, node);
        return container;
    }

    Ref<FrameworkElement> RestoreWorkspace(const XmlWorkspace& node, DockHost& dockHost) {
        auto workspace = dockHost.Workspace();
        // The second workspace node for one host yields null, and the split around it leaves it
        // out.
        if (workspace && !placedWorkspaces.insert(workspace.get()).second) return nullptr;
        // With tool windows only, the workspace moves to its new place with its documents
        // untouched, and the content of the node is ignored.
        if (!includesDocuments) {
            if (workspace) Tell(workspace, node);
            return workspace;
        }
        if (!workspace) {
            workspace = Make<Workspace>();
            // This has to come before RestoreMdiHost, which reaches the workspace through the dock
            // host.
            workspace->SetDockHost(&dockHost);
            placedWorkspaces.insert(workspace.get());
        }
        auto mdiHost = RestoreMdiHost(node.content, dockHost);
        // Usually the MDI host is already set by now. This is for the one that MdiHostWithoutNode
        // has cloned.
        if (mdiHost && mdiHost != workspace->MdiHost()) workspace->SetMdiHost(mdiHost);
        Tell(workspace, node);
        return workspace;
    }

    /// Those that are there keep the settings that the program gave them; others take them over from the main one.
    template <class Host>
    Ref<Host> FindMdiHost(const DockHost& dockHost) const {
        if (auto present = base::As<Host>(dockHost.MdiHostInternal())) return present;
        auto primary = base::As<Host>(dockSite.PrimaryMdiHost());
        // If the main host is of the other kind, its settings do not fit and a plain new host is
        // made.
        return primary && !dockHost.IsPrimaryDockHost() ? base::As<Host>(primary->CloneForFloatingDockHost()) : Make<Host>();
    }

    /// The program's documents have a place, also where a file forgets it.
    Ref<IMdiHost> MdiHostWithoutNode(const DockHost& dockHost) const {
        auto present = dockHost.MdiHostInternal();
        auto primary = dockSite.PrimaryMdiHost();
        // The primary dock host never gets a clone: if it has no MDI host, null is returned and
        // the workspace stays as it is.
        bool needsOne = !present && primary && !dockHost.IsPrimaryDockHost();
        return needsOne ? primary->CloneForFloatingDockHost() : present;
    }

    Ref<IMdiHost> RestoreMdiHost(const Ref<XmlObjectBase>& node, DockHost& dockHost) {
        if (auto tabbed = base::As<XmlTabbedMdiHost>(node)) {
            auto mdiHost = FindMdiHost<TabbedMdiHost>(dockHost);
            dockHost.Workspace()->SetMdiHost(mdiHost);
            mdiHost->SetChild(RestoreDocuments(tabbed->content, dockHost));
            Tell(mdiHost, *tabbed);
            return mdiHost;
        }
        auto standard = base::As<XmlStandardMdiHost>(node);
        if (!standard) return MdiHostWithoutNode(dockHost);
        auto mdiHost = FindMdiHost<StandardMdiHost>(dockHost);
        dockHost.Workspace()->SetMdiHost(mdiHost);
        Windows opened;
        // Only windows are used here. Places for missing ones are passed over, as a standard MDI
        // host has no row of tabs to keep them in.
        for (const auto& child : Resolve(standard->children, false)) {
            if (auto window = std::dynamic_pointer_cast<DockingWindow>(child)) opened.push_back(window);
        }
        AnnounceOpening(opened);
        // They stand where they stood, and as they did.
        mdiHost->ChangeValue(StandardMdiHost::AreWindowsMaximizedProperty(), false);
        bool isCascading = mdiHost->IsAutoCascadeEnabled();
        // With cascading on, the host would give each added window a new position in place of the
        // saved bounds. It is switched on again only if it was on before.
        mdiHost->ChangeValue(StandardMdiHost::IsAutoCascadeEnabledProperty(), false);
        for (const auto& window : opened) {
            // Unless somebody who was told has opened it there.
            if (!mdiHost->Windows().Contains(window)) mdiHost->Windows().Add(window);
        }
        if (isCascading) mdiHost->ChangeValue(StandardMdiHost::IsAutoCascadeEnabledProperty(), true);
        AnnounceOpened(opened);
        // Maximizing waits until all windows are in, so that it applies to them together.
        mdiHost->ChangeValue(StandardMdiHost::AreWindowsMaximizedProperty(), standard->areWindowsMaximized);
        Tell(mdiHost, *standard);
        return mdiHost;
    }

    /// Windows, and places for those that are not there.
    std::vector<Ref<IHierarchyNode>> Resolve(const std::vector<Ref<XmlObjectBase>>& nodes, bool onlyTools) {
        std::vector<Ref<IHierarchyNode>> resolved;
        for (const auto& node : nodes) {
            // A track always becomes a breadcrumb, even if its window is known, because it marks a
            // place that the window has left. It is no window reference, so the checks below skip
            // it.
            if (auto track = base::As<XmlTrack>(node); track && !track->uniqueId.IsEmpty()) {
                resolved.push_back(MakeBreadcrumb(track->uniqueId, track->containerDockedSize));
                std::static_pointer_cast<DockingWindowBreadcrumb>(std::dynamic_pointer_cast<Object>(resolved.back()))
                    ->SetCreationDateTime(track->creationDateTime);
            }
            auto reference = base::As<XmlDockingWindowRef>(node);
            bool isTool = base::As<XmlToolWindowRef>(node) != nullptr;
            // Tool containers refuse references to documents, whereas document containers accept
            // both kinds.
            if (!reference || reference->uniqueId.IsEmpty() || (onlyTools && !isTool)) continue;
            auto window = dockSite.GetDockingWindowByUniqueId(reference->uniqueId);
            // A reference of the wrong kind is treated as if the window were missing, so a tool
            // window never lands where a document was named.
            if (window && isTool != (base::As<ToolWindow>(window) != nullptr)) window = nullptr;
            if (!window) {
                // The waiting node, if there is one, supplies the size for the place. For the
                // references A, A, B with A registered and B waiting, the result is window A and a
                // breadcrumb for B; the second A is dropped.
                auto data =
                    std::ranges::find(found, reference->uniqueId, [](const auto& each) { return each.node->uniqueId; });
                resolved.push_back(MakeBreadcrumb(
                    reference->uniqueId, data == found.end() ? DefaultDockedSize : data->node->containerDockedSize));
            } else if (!window->IsCurrentlyOpen() && placed.insert(window.get()).second) {
                resolved.push_back(window);
            } else {
                continue;
            }
            Tell(std::dynamic_pointer_cast<Object>(resolved.back()), *reference);
        }
        return resolved;
    }

    static Ref<DockingWindowBreadcrumb> MakeBreadcrumb(const base::Guid& uniqueId, Size size) {
        auto breadcrumb = Make<DockingWindowBreadcrumb>();
        breadcrumb->SetUniqueId(uniqueId);
        breadcrumb->SetContainerDockedSize(size);
        return breadcrumb;
    }

    void AnnounceOpening(const Windows& windows) {
        // Handlers are not bothered with containers that hold only places.
        if (windows.empty()) return;
        DockingWindowsEventArgs arguments(windows);
        HandlerFailures::Call([&] { dockSite.RaiseWindowsOpeningEvent(arguments); });
    }

    void AnnounceOpened(const Windows& windows) {
        if (windows.empty()) return;
        DockingWindowsEventArgs arguments(windows);
        dockSite.RaiseWindowsOpenedEvent(arguments);
    }

    // --- What is left to do

    void SettleDocuments(const Windows& openBefore) {
        bool areDestroyed = dockSite.AreDocumentWindowsDestroyedOnClose();
        for (const auto& window : openBefore) {
            // Tool windows that were open among the documents are passed over; their own nodes
            // decide about them.
            if (window->IsCurrentlyOpen() || !base::As<DocumentWindow>(window)) continue;
            if (serializer.canKeepExistingDocumentWindowsOpen) {
                Reopen(window, dockSite.PrimaryDockHost());
            } else if (areDestroyed) {
                HandlerFailures::Call([&] { LayoutChangeProcessor(dockSite).Destroy(window); });
            }
        }
    }

    bool HasFocus() const {
        auto active = dockSite.ActiveWindow();
        if (!active) return false;
        // Focus on a dock host of this site counts as well, although it lies in no window.
        auto focusedHost = base::As<DockHost>(FocusHelper::GetFocusedElement());
        return FocusHelper::IsFocusWithin(*active) || (focusedHost && focusedHost->GetDockSite() == &dockSite);
    }

    void Activate(Windows recent) {
        auto time = [](const Ref<DockingWindow>& window) { return window->LastActiveDateTime(); };
        // The times are read now, after Deserialize, so the order is that of the saved layout.
        // With 10:05, 10:03 and 10:00, where the first is not selected, the window of 10:03 is
        // activated.
        std::ranges::stable_sort(recent, std::greater(), time);
        auto next = std::ranges::find_if(
            recent, [](const auto& window) { return window->IsCurrentlyOpen() && window->IsSelected(); });
        if (next == recent.end()) return;
        // Activating stamps the window with the present time, so the saved one is noted before and
        // put back after.
        auto recorded = time(*next);
        (*next)->Activate();
        // The layout is as it was saved.
        (*next)->ChangeValue(DockingWindow::LastActiveDateTimeProperty(), recorded);
    }

    // The node is always set, and its id is what Resolve searches by.
    struct FoundWindow {
        Ref<XmlDockingWindow> node;
        Ref<DockingWindow> window;  // null when the node waits for it
    };

    DockSiteLayoutSerializer& serializer;
    DockSite& dockSite;
    const XmlDockSiteLayout& layout;
    const bool includesDocuments;
    std::vector<FoundWindow> found;
    std::set<const DockingWindow*> taken;
    std::set<const DockingWindow*> placed;
    std::set<const Workspace*> placedWorkspaces;
};

void DockSiteLayoutSerializer::ApplyTo(DockSite& dockSite) {
    // The local reference keeps the tree alive while Restore holds a plain reference to it, even
    // if a handler sets another root node. Without a root node nothing happens.
    auto layout = RootNode();
    if (layout) Restore(*this, dockSite, *layout).Run();
}

}  // namespace veltramond::docking
