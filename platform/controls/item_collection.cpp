/*
 * Holds the items that a control shows and reports changes through the callback after they are
 * made. Code may change the items directly unless a source list is set. With a source, Follow
 * copies that list, and the two OnSourceChanged methods replay its reports on the copy. Both ways
 * end in the same small steps or in a Reset, so whoever listens need not know where a change came
 * from.
 */
#include "platform/controls/item_collection.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

const Value& ItemCollection::operator[](int index) const {
    // In an empty collection the last index is -1, so no index passes.
    CheckIndex(index, Count() - 1);
    return items[index];
}

int ItemCollection::IndexOf(const Value& item) const {
    auto place = std::ranges::find(items, item);
    return place == items.end() ? -1 : static_cast<int>(place - items.begin());
}

void ItemCollection::CheckIndex(int index, int last) const {
    if (index < 0 || index > last) throw base::ArgumentOutOfRangeException(u"index");
}

// --- Changes by code

void ItemCollection::CheckWritable() const {
    if (source) throw base::InvalidOperationException(u"The items cannot be changed here while ItemsSource is set.");
}

void ItemCollection::Insert(int index, Value item) {
    CheckWritable();
    // Count() itself is allowed here and appends: with 3 items, 0 to 3 pass.
    CheckIndex(index, Count());
    InsertItem(index, std::move(item));
}

void ItemCollection::Set(int index, Value item) {
    CheckWritable();
    CheckIndex(index, Count() - 1);
    SetItem(index, std::move(item));
}

void ItemCollection::RemoveAt(int index) {
    CheckWritable();
    CheckIndex(index, Count() - 1);
    RemoveItem(index);
}

bool ItemCollection::Remove(const Value& item) {
    // The search comes first, so an item that is not there gives false even while a source is set.
    // Only one that is found reaches the check in RemoveAt.
    int index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
}

void ItemCollection::Clear() {
    CheckWritable();
    // Emptied before the report, so listeners already see no items, while the former ones live
    // until it is over. An empty collection reports nothing.
    auto former = std::exchange(items, {});
    if (!former.empty()) changed(CollectionChange::Reset, 0);
}

void ItemCollection::InsertItem(int index, Value item) {
    items.insert(items.begin() + index, std::move(item));
    changed(CollectionChange::ItemInserted, index);
}

void ItemCollection::SetItem(int index, Value item) {
    // The former item is kept to the end of the method, so this reference to it outlasts the
    // report.
    Value former = std::exchange(items[index], std::move(item));
    changed(CollectionChange::ItemChanged, index);
}

void ItemCollection::RemoveItem(int index) {
    Value former = std::move(items[index]);
    items.erase(items.begin() + index);
    changed(CollectionChange::ItemRemoved, index);
}

// --- Following a list

void ItemCollection::Follow(const Value& list) {
    // Ended first, so that the former list can no longer change the items here.
    sourceChanged.End();
    // A null list leaves source empty: ReadAll then clears the items, and code may change them
    // again.
    source = As<base::IReadOnlyList>(list.Object());
    if (!source && !list.IsNull()) throw base::ArgumentException(u"ItemsSource", u"The object is no list.");
    if (auto* collection = As<base::INotifyCollectionChanged>(source.get())) {
        sourceChanged =
            collection->CollectionChanged().Subscribe([this](auto&, const auto& change) { OnSourceChanged(change); });
    } else if (auto* vector = As<IObservableVector>(source.get())) {
        sourceChanged = vector->VectorChanged().Subscribe([this](auto&, const auto& change) { OnSourceChanged(change); });
    }
    ReadAll();
}

void ItemCollection::ReadAll() {
    auto former = std::exchange(items, {});
    int count = source ? source->Count() : 0;
    items.reserve(count);
    for (int i = 0; i < count; ++i) items.push_back(source->ItemAt(i));
    // Reported even if there were no items before and are none now, unlike in Clear.
    changed(CollectionChange::Reset, 0);
}

void ItemCollection::OnSourceChanged(const base::CollectionChangedEventArgs& change) {
    using Action = base::CollectionChange;
    int oldCount = static_cast<int>(change.oldItems.size());
    int newCount = static_cast<int>(change.newItems.size());
    switch (change.action) {
        case Action::Replace:
            // Items can be replaced in place only one for one; with unequal counts the whole list
            // is read again.
            if (oldCount != newCount) return ReadAll();
            for (int i = 0; i < newCount; ++i) SetItem(change.newStartingIndex + i, change.newItems[i]);
            return;
        case Action::Add:
        case Action::Remove:
        case Action::Move:
            // From the back, since each removal moves up the items behind it: of two items from 3
            // on, 4 goes first, then 3. A move from 1 to 3 removes at 1 and then inserts at 3 in
            // the shortened list.
            for (int i = oldCount; i-- > 0;) RemoveItem(change.oldStartingIndex + i);
            for (int i = 0; i < newCount; ++i) InsertItem(change.newStartingIndex + i, change.newItems[i]);
            return;
        case Action::Reset:
            return ReadAll();
    }
}

void ItemCollection::OnSourceChanged(const VectorChangedEventArgs& change) {
    int index = static_cast<int>(change.index);
    switch (change.collectionChange) {
        case CollectionChange::Reset:
            return ReadAll();
        case CollectionChange::ItemInserted:
            return InsertItem(index, source->ItemAt(index));
        case CollectionChange::ItemRemoved:
            // The source tells of it after the change and no longer has the item, so the index
            // must do.
            return RemoveItem(index);
        case CollectionChange::ItemChanged:
            return SetItem(index, source->ItemAt(index));
    }
}

}  // namespace veltramond::platform
