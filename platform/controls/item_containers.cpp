/*
 * Keeps the containers in one vector sorted by item index, so that finding one by its index is a
 * binary search and an item without a container is simply a gap in the numbers.
 */
#include "platform/controls/item_containers.h"

#include <algorithm>

namespace veltramond::platform {

std::vector<ItemContainers::Entry>::const_iterator ItemContainers::Place(int index) const {
    return std::ranges::lower_bound(entries, index, {}, &Entry::index);
}

Ref<UIElement> ItemContainers::Find(int index) const {
    auto place = Place(index);
    return place != entries.end() && place->index == index ? place->container : nullptr;
}

int ItemContainers::IndexOf(const UIElement& container) const {
    for (const auto& entry : entries) {
        if (entry.container.get() == &container) return entry.index;
    }
    return -1;
}

void ItemContainers::Add(Entry entry) {
    // std::move only makes a reference here, so entry.index can still be read whichever argument
    // is evaluated first.
    entries.insert(Place(entry.index), std::move(entry));
}

void ItemContainers::SetItem(int index, Value item) {
    // The item must have a container, or PlaceFor would name the one behind it or the end.
    entries[PlaceFor(index)].item = std::move(item);
}

ItemContainers::Entry ItemContainers::Take(int index) {
    auto place = entries.begin() + PlaceFor(index);
    Entry taken = std::move(*place);
    entries.erase(place);
    return taken;
}

void ItemContainers::Shift(int index, int distance) {
    // One distance for all keeps the order. For a removal the entry at index must be gone already:
    // after one at 3, the numbers 2, 4, 5 become 2, 3, 4.
    for (auto place = entries.begin() + PlaceFor(index); place != entries.end(); ++place) {
        place->index += distance;
    }
}

}  // namespace veltramond::platform
