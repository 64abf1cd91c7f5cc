/*
 * Lists of docking windows that can be searched by unique id or by name, with one alias for each
 * kind of window. Both searches share one linear scan, so the first match in list order wins, and
 * Find turns the index it gets into a window or null.
 */
#pragma once

#include "veltramond/docking/windows/document_window.h"
#include "veltramond/docking/windows/tool_window.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"

#include <string_view>

namespace veltramond::docking {

/// Windows of one kind, found by their unique ids and names.
template <class Window>
class DockingWindowCollectionBase : public ui::DeferrableObservableCollection<Ref<Window>> {
    CLASS(DockingWindowCollectionBase, ui::DeferrableObservableCollection<Ref<Window>>)
public:
    using ui::DeferrableObservableCollection<Ref<Window>>::IndexOf;
    int IndexOf(const base::Guid& uniqueId) const {
        return FindIndex([&](const Window& window) { return window.UniqueId() == uniqueId; });
    }
    int IndexOf(std::u16string_view name) const {
        return FindIndex([&](const Window& window) { return window.Name() == name; });
    }
    /// Null when there is none.
    template <class Key>
    Ref<Window> Find(const Key& key) const {
        // The type of the key picks the IndexOf overload, so a Guid searches the ids and a string
        // the names.
        int index = IndexOf(key);
        return index < 0 ? nullptr : (*this)[index];
    }

private:
    template <class Predicate>
    int FindIndex(const Predicate& predicate) const {
        // Each entry is dereferenced for the predicate, so the list must hold no null window.
        for (int i = 0; i < this->Count(); ++i) {
            if (predicate(*(*this)[i])) return i;
        }
        // Find relies on a negative index for "not found".
        return -1;
    }
};

using DockingWindowCollection = DockingWindowCollectionBase<DockingWindow>;
using ToolWindowCollection = DockingWindowCollectionBase<ToolWindow>;
using DocumentWindowCollection = DockingWindowCollectionBase<DocumentWindow>;
using ToolWindowContainerCollection = ui::DeferrableObservableCollection<Ref<ToolWindowContainer>>;

}  // namespace veltramond::docking
