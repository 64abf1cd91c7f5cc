#pragma once

#include "veltramond/docking/windows/window_collections.h"

#include <functional>

namespace veltramond::docking {

/// The windows of a container or of an MDI host. Its owner is asked before a window comes, and told of each change before
/// anybody else.
class WindowList : public DockingWindowCollection {
    CLASS(WindowList, DockingWindowCollection)
public:
    using Asked = std::function<void(const Ref<DockingWindow>& window)>;
    using Changed = std::function<void(const base::CollectionChangedEventArgs& change)>;

    WindowList(Asked asked, Changed changed) : asked(std::move(asked)), changed(std::move(changed)) {}
    /// The owner ends, and somebody may still hold the list.
    void Leave();

    /// For the owner to call when it is asked, and has nothing against the window. One that is here already is refused; any
    /// other leaves its old place.
    void Admit(const Ref<DockingWindow>& window, docking::DockSite* dockSite) const;

protected:
    void InsertItem(int index, Ref<DockingWindow> window) override;
    void SetItem(int index, Ref<DockingWindow> window) override;
    void ClearItems() override;
    void OnCollectionChanged(const base::CollectionChangedEventArgs& change) override;

private:
    Asked asked;
    Changed changed;
};

}  // namespace veltramond::docking
