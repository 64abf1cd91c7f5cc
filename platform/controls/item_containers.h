#pragma once

#include "platform/elements/ui_element.h"

#include <utility>
#include <vector>

namespace veltramond::platform {

/// Which elements show which items of a list. There may be one for every item, or only for those in view.
class ItemContainers {
public:
    struct Entry {
        int index;
        /// What the container was prepared for: the list may have moved on.
        Value item;
        Ref<UIElement> container;
    };

    /// In the order of the items.
    const std::vector<Entry>& Entries() const { return entries; }
    /// Null when the item has no container.
    Ref<UIElement> Find(int index) const;
    /// -1 when it is none.
    int IndexOf(const UIElement& container) const;

    /// Where a container for the item goes among the others.
    int PlaceFor(int index) const { return static_cast<int>(Place(index) - entries.begin()); }
    void Add(Entry entry);
    /// The container shows another item from now on.
    void SetItem(int index, Value item);
    /// Takes the container out. One must be there.
    Entry Take(int index);
    std::vector<Entry> TakeAll() { return std::exchange(entries, {}); }

    // The numbers of the containers behind an item follow it.
    void OnInserted(int index) { Shift(index, 1); }
    void OnRemoved(int index) { Shift(index, -1); }

private:
    std::vector<Entry>::const_iterator Place(int index) const;
    void Shift(int index, int distance);

    std::vector<Entry> entries;
};

}  // namespace veltramond::platform
