/*
 * Checks that the records of a dock site and its tree of nodes tell the same story, without
 * changing either. It compares the windows with their containers, then looks at the shape of the
 * tree in each dock host, and last at the active window and the primary document. In the middle of
 * a change these rules may be broken for a while, so it returns early then.
 */
#include "veltramond/base/invariant.h"
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/window_container_base.h"
#include "veltramond/docking/logic/handler_failures.h"
#include "veltramond/docking/logic/layout_change_processor.h"

#include <algorithm>

namespace veltramond::docking {

void LayoutChangeProcessor::CheckHierarchy() const {
    // Handlers start changes inside of others, and so does whoever restores a layout: the outermost one leaves order.
    if (!HandlerFailures::IsOutermostChange() || dockSite.IsDeserializingLayout()) return;

    // What is dragged as a preview stands there, and in its old place.
    auto dockHosts = dockSite.AllDockHosts();
    if (std::ranges::any_of(dockHosts, [](const auto& dockHost) { return dockHost->VirtualChild() != nullptr; })) return;

    auto placed = HierarchyHelper::FindAll<DockingWindow>(dockSite);
    for (const auto& window : dockSite.AllDockingWindows()) {
        // An open window stands in the tree exactly once, a closed one not at all; 2 would mean
        // that a move has left the old place filled.
        INVARIANT(std::ranges::count(placed, window) == (window->IsCurrentlyOpen() ? 1 : 0));
        auto container = window->ParentContainer();
        INVARIANT(!container || container->State() == window->CurrentState());
        INVARIANT(!container || container->Windows().Contains(window));
    }
    for (const auto& dockHost : dockHosts) {
        INVARIANT(!dockHost->IsInLayoutChange());
        for (const auto& split : HierarchyHelper::SearchHierarchy<SplitContainer>(*dockHost)) {
            auto around = std::dynamic_pointer_cast<SplitContainer>(split.parentNode);
            // A split with a single child divides nothing, so that child has to take its place.
            INVARIANT(split.node->Children().Count() >= 2);
            // A horizontal split directly inside a horizontal one is ruled out; its children
            // belong in the outer one.
            INVARIANT(!around || around->Orientation() != split.node->Orientation());
        }
        for (const auto& container : HierarchyHelper::FindAll<DockingWindowContainerBase>(*dockHost)) {
            INVARIANT(container->GetDockHost() == dockHost.get());
            // Breadcrumbs count here, so a container may outlast its last window, but then it has
            // no selected window.
            INVARIANT(container->Children().Count() > 0);
            INVARIANT(container->ContainsDockingWindows() == (container->SelectedWindow() != nullptr));
        }
    }
    auto active = dockSite.ActiveWindow();
    auto document = dockSite.PrimaryDocument();
    INVARIANT(!active || active->IsCurrentlyOpen());
    // The primary document may be missing only when no document is open.
    INVARIANT(document ? document->IsCurrentlyOpen() && document->CurrentState() == DockingWindowState::Document
                       : dockSite.AllOpenDocuments().empty());
}

}  // namespace veltramond::docking
