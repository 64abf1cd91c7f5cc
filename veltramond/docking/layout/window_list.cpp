/*
 * Puts the owner of a window list in front of each insertion and replacement. The owner is asked
 * first and may throw or move the window; only then does the base class alter the list, and its
 * change notice reaches the owner before the base passes it on.
 */
#include "veltramond/docking/layout/window_list.h"

#include "veltramond/docking/dock_site.h"

#include <algorithm>

namespace veltramond::docking {

// Without the callbacks the list still works, but nobody is asked or told.
void WindowList::Leave() {
    asked = nullptr;
    changed = nullptr;
}

void WindowList::Admit(const Ref<DockingWindow>& window, docking::DockSite* dockSite) const {
    // Comes first, so that a refused duplicate keeps its dock site and its place.
    if (Contains(window)) throw base::ArgumentException(u"item", u"The window is here already.");
    if (auto site = RefOf(dockSite)) window->SetDockSite(site);
    if (auto former = window->ParentActiveContainer()) former->RemoveWindow(*window);
}

void WindowList::InsertItem(int index, Ref<DockingWindow> window) {
    if (!window) throw base::ArgumentNullException(u"item");
    if (asked) asked(window);
    // The window may have stood here before, in front of its new place.
    DockingWindowCollection::InsertItem(std::min(index, Count()), std::move(window));
}

void WindowList::SetItem(int index, Ref<DockingWindow> window) {
    if (!window) throw base::ArgumentNullException(u"item");
    if (asked) asked(window);
    // Clamped after asking, as the callback may shrink the list: index 2 of three windows becomes
    // 1 when one has left.
    DockingWindowCollection::SetItem(std::min(index, Count() - 1), std::move(window));
}

void WindowList::ClearItems() {
    throw base::NotSupportedException(u"Windows cannot be removed all at once.");
}

void WindowList::OnCollectionChanged(const base::CollectionChangedEventArgs& change) {
    // While notices are suspended the owner hears nothing, but the base class is still called.
    if (changed && !IsPropertyChangeSuspended()) changed(change);
    DockingWindowCollection::OnCollectionChanged(change);
}

}  // namespace veltramond::docking
