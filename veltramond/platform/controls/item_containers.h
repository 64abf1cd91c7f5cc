#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/elements/ui_element.h"

#include <optional>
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
    /// Null when it is no container.
    const Entry* Find(const UIElement& container) const;

    /// Answers its place among the others.
    int Add(Entry entry);
    /// The container shows another item from now on.
    void SetItem(const UIElement& container, Value item);
    std::optional<Entry> Take(const UIElement& container);
    std::vector<Entry> TakeAll() { return std::exchange(entries, {}); }
    /// Lets the others follow their items, and takes out those whose items are gone.
    std::vector<Entry> Follow(const base::CollectionChangedEventArgs& change);

private:
    std::vector<Entry> entries;
};

}  // namespace veltramond::platform
