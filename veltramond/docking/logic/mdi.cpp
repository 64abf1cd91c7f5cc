/*
 * Rearranges the documents of a layout: into a grid, into one set of tabs, or from one MDI host to
 * another. The front document and its focus are noted first, then the documents are taken out and
 * placed anew, and the noted one is brought forward again. With no new host to go to, they are
 * closed instead. Taking out and closing can run handlers that change the layout, so the old host
 * is searched once more afterwards. Tiling and cascading share the removal and pass in only their
 * way of placing.
 */
#include "veltramond/docking/dock_site.h"
#include "veltramond/docking/layout/split_container.h"
#include "veltramond/docking/layout/tabbed_mdi_container.h"
#include "veltramond/docking/logic/focus_helper.h"
#include "veltramond/docking/logic/handler_failures.h"
#include "veltramond/docking/logic/layout_change_processor.h"

#include <algorithm>
#include <cmath>

namespace veltramond::docking {

namespace {

/// The documents that stand still while others are moved around them.
struct Front {
    // Has to be built before the documents are taken out, since it reads the host as it stands.
    // window must stay declared before isFocused, whose initializer uses it.
    Front(const DockSite& dockSite, const IMdiHost& mdiHost)
        : window(mdiHost.PrimaryWindow()),
          isFocused(window && (dockSite.ActiveWindow() == window || FocusHelper::IsFocusWithin(*window))) {}

    Ref<DockingWindow> window;
    bool isFocused;
};

// The latest comes first, and documents with equal times keep their order.
void SortByLastActivity(LayoutChangeProcessor::Windows& windows) {
    std::ranges::stable_sort(windows, std::greater(), [](const auto& window) { return window->LastActiveDateTime(); });
}

}  // namespace

void LayoutChangeProcessor::ArrangeTabbedMdiDocuments(
    const std::function<void(DockHost&, TabbedMdiHost&, const Windows&)>& arrange) {
    for (const auto& dockHost : dockSite.AllDockHosts()) {
        auto mdiHost = base::As<TabbedMdiHost>(dockHost->MdiHost());
        auto documents = mdiHost ? mdiHost->GetDocuments() : Windows();
        // A lone document has nothing to be arranged with, so such a host is left before anything
        // in it changes.
        if (documents.size() < 2) continue;
        Front front(dockSite, *mdiHost);
        InvalidateDockingWindows(documents);
        for (const auto& document : documents) {
            DeactivateCore(document, documents);
            RemoveFromLayout(document);
        }
        // Handlers may have sent some away, and opened others.
        std::erase_if(documents, [&](const auto& document) {
            // Each of these has just been removed, so one that is open was put back by a handler.
            // If that was in this host, the loop below collects it again, and it isn't listed
            // twice.
            return document->GetDockSite() != &dockSite || document->IsCurrentlyOpen();
        });
        for (const auto& late : mdiHost->GetDocuments()) {
            RemoveFromLayout(late);
            documents.push_back(late);
        }
        // Or brought another layout.
        auto present = dockHost->GetDockSite() ? dockHost->MdiHostInternal() : nullptr;
        // Only the host that was emptied goes to the callback. Another one in its place takes the
        // documents as they are, and if there is none, they are placed nowhere.
        if (present == mdiHost) {
            arrange(*dockHost, *mdiHost, documents);
        } else if (present) {
            present->AddRange(documents);
        }
        BringToFront(front.window, front.isFocused);
        EndTransaction();
    }
}

void LayoutChangeProcessor::TileTabbedMdiDocuments(platform::Orientation orientation, int maxSlotColumnCount) {
    ArrangeTabbedMdiDocuments([&](DockHost& dockHost, TabbedMdiHost& mdiHost, const Windows& documents) {
        int count = static_cast<int>(documents.size());
        // Seven documents with a limit of 3 give sqrt(7) = 2.6, so 2 columns, 4 rows and 2 * 4 - 7
        // = 1 short column: 3 documents in the first, 4 in the second. The lower bound of 1 keeps
        // the next division valid when no documents are left or the limit is 0.
        int columns = std::max(1, std::min(maxSlotColumnCount, static_cast<int>(std::sqrt(count))));
        int rows = (count + columns - 1) / columns;
        int shortColumns = columns * rows - count;
        bool isHorizontal = orientation == platform::Orientation::Horizontal;
        auto across = isHorizontal ? platform::Orientation::Vertical : platform::Orientation::Horizontal;

        auto outer = dockSite.CreateSplitContainer(dockHost, orientation);
        mdiHost.SetChild(outer);
        auto document = documents.begin();
        for (int column = 0; column < columns; ++column) {
            auto inner = dockSite.CreateSplitContainer(dockHost, across);
            outer->Children().Add(inner);
            // Short columns start at row 1 and so take one document fewer. The slots then add up
            // to count, which keeps the iterator inside the list.
            for (int row = column < shortColumns ? 1 : 0; row < rows; ++row) {
                auto container = dockSite.CreateTabbedMdiContainer(dockHost);
                inner->Children().Add(container);
                container->Windows().Add(*document++);
            }
        }
        outer->ApplyTemplate();
    });
}

void LayoutChangeProcessor::CascadeTabbedMdiDocuments() {
    // Takes its own copy of the list, because it sorts it.
    ArrangeTabbedMdiDocuments([&](DockHost& dockHost, TabbedMdiHost& mdiHost, Windows documents) {
        SortByLastActivity(documents);
        // A single tab container is kept and filled again; any other child, such as the split
        // containers of a tiling, is replaced.
        auto container = base::As<TabbedMdiContainer>(mdiHost.Child());
        if (!container) {
            container = dockSite.CreateTabbedMdiContainer(dockHost);
            mdiHost.SetChild(container);
        }
        for (const auto& document : documents) {
            container->Windows().Add(document);
            RemoveBreadcrumbs(document->UniqueId(), DockingWindowState::Document, &dockHost);
        }
    });
}

void LayoutChangeProcessor::ChangeMdiHost(const Ref<DockHost>& dockHost, const Ref<IMdiHost>& oldMdiHost,
                                          const Ref<IMdiHost>& newMdiHost) {
    // Without a dockHost the new host inherits the one of the old host. That has to be read here,
    // as the old host loses it at the end.
    if (newMdiHost) newMdiHost->SetDockHost(dockHost || !oldMdiHost ? dockHost.get() : oldMdiHost->GetDockHost());
    if (!oldMdiHost) return;
    auto documents = HierarchyHelper::FindAll<DockingWindow>(*oldMdiHost);
    SortByLastActivity(documents);
    InvalidateDockingWindows(documents);
    Front front(dockSite, *oldMdiHost);
    // Else the focus would be lost with the windows.
    if (auto* oldDockHost = oldMdiHost->GetDockHost(); oldDockHost && front.isFocused) {
        oldDockHost->Focus(platform::FocusState::Programmatic);
    }
    if (newMdiHost) {
        for (const auto& document : documents) oldMdiHost->Remove(document, false);
        newMdiHost->AddRange(documents);
        BringToFront(front.window, front.isFocused);
    } else {
        // Lives to the end of this block and so spans the whole Close call.
        HandlerFailures::Change untilAllAreGone;
        Close(documents, DockingWindowCloseReason::LayoutCleared, true, true);
    }
    // Handlers may have opened others there.
    for (const auto& late : HierarchyHelper::FindAll<DockingWindow>(*oldMdiHost)) {
        InvalidateDockingWindow(late);
        oldMdiHost->Remove(late, false);
        // Without a new host, the late ones are only removed.
        if (newMdiHost) newMdiHost->AddRange({late});
    }
    oldMdiHost->SetDockHost(nullptr);
    EndTransaction();
}

}  // namespace veltramond::docking
