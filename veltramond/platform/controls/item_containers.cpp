/*
 * Keeps the entries sorted by item index, so a search by index can halve its way while one by
 * element walks the entries. Add does not shift the indices of the others; Follow renumbers them
 * when the list changes.
 */
#include "veltramond/platform/controls/item_containers.h"

#include <algorithm>

namespace veltramond::platform {

Ref<UIElement> ItemContainers::Find(int index) const {
    auto place = std::ranges::lower_bound(entries, index, {}, &Entry::index);
    return place != entries.end() && place->index == index ? place->container : nullptr;
}

const ItemContainers::Entry* ItemContainers::Find(const UIElement& container) const {
    // From the end, where a list that is being filled has its newest ones.
    for (auto entry = entries.rbegin(); entry != entries.rend(); ++entry) {
        if (entry->container.get() == &container) return &*entry;
    }
    return nullptr;
}

int ItemContainers::Add(Entry entry) {
    auto place = std::ranges::lower_bound(entries, entry.index, {}, &Entry::index);
    // With entries for items 2 and 7, one for item 5 goes to place 1, which is also the answer.
    place = entries.insert(place, std::move(entry));
    return static_cast<int>(place - entries.begin());
}

void ItemContainers::SetItem(const UIElement& container, Value item) {
    if (const auto* entry = Find(container)) const_cast<Entry*>(entry)->item = std::move(item);
}

std::optional<ItemContainers::Entry> ItemContainers::Take(const UIElement& container) {
    const auto* entry = Find(container);
    if (!entry) return std::nullopt;
    auto place = entries.begin() + (entry - entries.data());
    auto taken = std::move(*place);
    entries.erase(place);
    return taken;
}

std::vector<ItemContainers::Entry> ItemContainers::Follow(const base::CollectionChangedEventArgs& change) {
    std::vector<Entry> staying, gone;
    for (auto& entry : TakeAll()) {
        // A negative index means that the item is gone.
        entry.index = change.IndexAfter(entry.index);
        (entry.index < 0 ? gone : staying).push_back(std::move(entry));
    }
    // A move can leave the new indices out of order, and the searches by index need them
    // ascending.
    std::ranges::sort(staying, {}, &Entry::index);
    entries = std::move(staying);
    return gone;
}

}  // namespace veltramond::platform
