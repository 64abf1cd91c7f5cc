/*
 * Walks a live dock site and builds the tree of plain nodes that LayoutXml turns into text.
 * CreateRootNodeFor runs a Capture, which lists the windows first and then follows the primary
 * dock host and the floating ones down through splits, containers, workspaces and MDI hosts. The
 * tree holds only window ids, so SaveReference admits a window by the same tests as the lists do:
 * CanSerialize and includesDocuments. Nodes built here pass through Tell, children before their
 * parent and the layout itself last. SaveToText and LoadFromText both leave their tree behind as
 * the serializer's root node.
 */
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/standard_mdi_host.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/docking/layout/workspace.h"
#include "veltramond/docking/serialization/dock_site_layout_serializer.h"
#include "veltramond/docking/serialization/layout_xml.h"

namespace veltramond::docking {

/// Turns what stands in a dock site into nodes.
class DockSiteLayoutSerializer::Capture {
public:
    // Whether documents take part is settled once, so a handler that changes the behaviour halfway
    // cannot leave references without entries in the window lists.
    Capture(DockSiteLayoutSerializer& serializer, DockSite& dockSite)
        : serializer(serializer),
          dockSite(dockSite),
          includesDocuments(serializer.serializationBehavior == DockSiteSerializationBehavior::All) {}

    Ref<XmlDockSiteLayout> Run() {
        auto layout = Make<XmlDockSiteLayout>();
        layout->serializationFormat = serializer.serializationBehavior;
        SaveWindows(dockSite.ToolWindows(), layout->toolWindows);
        if (includesDocuments) SaveWindows(dockSite.DocumentWindows(), layout->documentWindows);
        // Without a primary dock host both fields stay null, and RestorePrimaryHost skips what is
        // null.
        if (const auto& primary = dockSite.PrimaryDockHost()) {
            layout->content = SaveNode(primary->Child());
            layout->autoHideHost = SaveAutoHideHost(primary);
        }
        // The order carries meaning: RestoreFloatingHosts gives a later entry a later focus time.
        for (const auto& dockHost : dockSite.GetFloatingDockHostsByZOrder()) {
            layout->raftingHosts.push_back(SaveFloatingHost(dockHost));
        }
        return Tell(RefOf(&dockSite), layout);
    }

private:
    template <class Node>
    Ref<Node> Tell(const Ref<Object>& item, const Ref<Node>& node) {
        // Handlers get the very node that goes into the layout, so what they change in it is
        // saved.
        serializer.RaiseObjectSerialized({item, node});
        return node;
    }

    template <class Windows, class Node>
    void SaveWindows(const Windows& windows, std::vector<Ref<Node>>& nodes) {
        // Closed windows are listed as well; isOpen in their node tells them apart.
        for (const auto& window : windows) {
            if (!window->CanSerialize()) continue;
            auto node = Make<Node>();
            node->Serialize(*window);
            nodes.push_back(Tell(window, node));
        }
        if (!serializer.canSerializeUnusedLazyLoadData) return;
        for (const auto& data : dockSite.LazyLayoutData()) {
            // The cast sorts the waiting data: a waiting XmlToolWindow joins the tool windows, and
            // a waiting XmlDocumentWindow is written only when documents are. These nodes were not
            // made from a window, so nobody is told of them.
            if (auto node = base::As<Node>(data)) nodes.push_back(node);
        }
    }

    /// Null for what a layout does not remember.
    Ref<XmlObjectBase> SaveNode(const Ref<Object>& item) {
        if (auto split = base::As<SplitContainer>(item)) {
            auto node = Make<XmlSplitContainer>();
            node->orientation = split->Orientation();
            node->dockedSize = split->DockedSize();
            for (const auto& child : split->Children()) {
                // A child that yields null is left out, while the split itself is written even if
                // no child remains.
                if (auto childNode = SaveNode(child)) node->children.push_back(childNode);
            }
            return Tell(item, node);
        }
        if (auto tools = base::As<ToolWindowContainer>(item)) return SaveContainer<XmlToolWindowContainer>(*tools);
        if (auto documents = base::As<TabbedMdiContainer>(item)) return SaveContainer<XmlTabbedMdiContainer>(*documents);
        if (auto workspace = base::As<Workspace>(item)) {
            auto node = Make<XmlWorkspace>();
            // The content is walked even when only tool windows are saved. SaveReference then
            // drops the documents and keeps the tool windows that stand among them.
            if (auto mdiHost = workspace->MdiHost()) node->content = SaveNode(workspace->Content().Object());
            return Tell(item, node);
        }
        if (auto mdiHost = base::As<TabbedMdiHost>(item)) {
            auto node = Make<XmlTabbedMdiHost>();
            node->content = SaveNode(mdiHost->Child());
            return Tell(item, node);
        }
        if (auto mdiHost = base::As<StandardMdiHost>(item)) {
            auto node = Make<XmlStandardMdiHost>();
            node->areWindowsMaximized = mdiHost->AreWindowsMaximized();
            for (const auto& window : mdiHost->GetDocuments()) {
                if (auto reference = SaveReference(window)) node->children.push_back(reference);
            }
            return Tell(item, node);
        }
        return nullptr;
    }

    template <class Node>
    Ref<Node> SaveContainer(DockingWindowContainerBase& container) {
        auto node = Make<Node>();
        node->dockedSize = container.DockedSize();
        for (const auto& child : container.Children()) {
            // A child is either a window or the place of one that is elsewhere. Their order is
            // kept, so a window that returns finds its old position between its neighbours.
            auto window = std::dynamic_pointer_cast<DockingWindow>(child);
            auto breadcrumb = std::dynamic_pointer_cast<DockingWindowBreadcrumb>(child);
            Ref<XmlObjectBase> childNode;
            if (window) childNode = SaveReference(window);
            if (breadcrumb) childNode = SaveBreadcrumb(breadcrumb, std::is_same_v<Node, XmlToolWindowContainer>);
            if (childNode) node->children.push_back(childNode);
        }
        // The selected window may itself have been left out of the children. RestoreContainer then
        // finds no match for the id and selects nothing.
        if (auto selected = container.SelectedWindow()) node->selectedWindowUniqueId = selected->UniqueId();
        return Tell(RefOf(&container), node);
    }

    Ref<XmlObjectBase> SaveReference(const Ref<DockingWindow>& window) {
        bool isTool = base::As<ToolWindow>(window) != nullptr;
        if (!window->CanSerialize() || (!isTool && !includesDocuments)) return nullptr;
        // The class of the reference records the kind of window, and Resolve later compares it
        // with the window that has the id.
        Ref<XmlDockingWindowRef> node = isTool ? Ref<XmlDockingWindowRef>(Make<XmlToolWindowRef>())
                                               : Ref<XmlDockingWindowRef>(Make<XmlDocumentWindowRef>());
        node->uniqueId = window->UniqueId();
        return Tell(window, node);
    }

    /// Places of windows that nobody knows any more are forgotten.
    Ref<XmlObjectBase> SaveBreadcrumb(const Ref<DockingWindowBreadcrumb>& breadcrumb, bool isAmongTools) {
        // Among tools only a registered tool window counts as known, elsewhere a window of either
        // kind. An unknown id is kept only if its waiting data is saved too. With that setting
        // off, a place for a waiting window is dropped, since the layout would hold nothing else
        // about it.
        const auto& id = breadcrumb->UniqueId();
        bool isKnown =
            isAmongTools ? dockSite.ToolWindows().IndexOf(id) >= 0 : dockSite.GetDockingWindowByUniqueId(id) != nullptr;
        bool isWaiting = serializer.canSerializeUnusedLazyLoadData && dockSite.HasLazyLayoutData(id, isAmongTools);
        if (!isKnown && !isWaiting) return nullptr;
        auto node = Make<XmlTrack>();
        node->uniqueId = id;
        node->creationDateTime = breadcrumb->CreationDateTime();
        node->containerDockedSize = breadcrumb->ContainerDockedSize();
        return Tell(breadcrumb, node);
    }

    Ref<XmlAutoHideHost> SaveAutoHideHost(const Ref<DockHost>& dockHost) {
        auto node = Make<XmlAutoHideHost>();
        for (auto side : {Side::Left, Side::Top, Side::Right, Side::Bottom}) {
            // Taken by reference, because the handlers are told of the collection itself further
            // down.
            auto& containers = dockHost->AutoHideContainers(side);
            // Sides without containers get no strip: with two containers at the left and none
            // elsewhere, the host has one strip with two children.
            if (containers.Count() == 0) continue;
            auto strip = Make<XmlAutoHideTabStrip>();
            strip->side = side;
            for (const auto& container : containers) {
                strip->children.push_back(SaveContainer<XmlToolWindowContainer>(*container));
            }
            node->children.push_back(Tell(RefOf(&containers), strip));
        }
        return Tell(dockHost, node);
    }

    Ref<XmlRaftingHost> SaveFloatingHost(const Ref<DockHost>& dockHost) {
        auto node = Make<XmlRaftingHost>();
        node->uniqueId = dockHost->UniqueId();
        node->location = dockHost->FloatingWindowLocation();
        node->size = dockHost->FloatingWindowSize();
        node->windowState = dockHost->FloatingWindowState();
        node->content = SaveNode(dockHost->Child());
        node->autoHideHost = SaveAutoHideHost(dockHost);
        return Tell(dockHost, node);
    }

    DockSiteLayoutSerializer& serializer;
    DockSite& dockSite;
    const bool includesDocuments;
};

Ref<XmlDockSiteLayout> DockSiteLayoutSerializer::CreateRootNodeFor(DockSite& dockSite) {
    // The template comes first, so that Capture does not read a site whose parts are still to be
    // made.
    dockSite.ApplyTemplate();
    return Capture(*this, dockSite).Run();
}

std::string DockSiteLayoutSerializer::SaveToText(DockSite& dockSite) {
    SetRootNode(CreateRootNodeFor(dockSite));
    return LayoutXml::Write(*RootNode(), CustomTypes());
}

void DockSiteLayoutSerializer::LoadFromText(std::string_view text, DockSite& dockSite) {
    // Reading is done before the root node is replaced. If it throws, neither the former root node
    // nor the dock site has changed.
    SetRootNode(LayoutXml::Read(text, CustomTypes()));
    ApplyTo(dockSite);
}

}  // namespace veltramond::docking
