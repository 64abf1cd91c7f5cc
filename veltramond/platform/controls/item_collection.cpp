/*
 * Keeps a copy of the items and tells one listener of each change once the copy has it. Most edits
 * by code become change records that go through Apply. Changes of a followed list take the same
 * way when they fit the copy; otherwise the whole list is read again.
 */
#include "veltramond/platform/controls/item_collection.h"

#include <algorithm>
#include <utility>

namespace veltramond::platform {

using Action = base::CollectionChange;

const Value& ItemCollection::operator[](int index) const {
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
    // Count() itself is allowed as an index here, which appends.
    CheckIndex(index, Count());
    Apply({.action = Action::Add, .newItems = {std::move(item)}, .newStartingIndex = index});
}

void ItemCollection::Set(int index, Value item) {
    CheckWritable();
    CheckIndex(index, Count() - 1);
    Apply({.action = Action::Replace,
           .newItems = {std::move(item)},
           .newStartingIndex = index,
           .oldItems = {items[index]},
           .oldStartingIndex = index});
}

void ItemCollection::RemoveAt(int index) {
    CheckWritable();
    CheckIndex(index, Count() - 1);
    Apply({.action = Action::Remove, .oldItems = {items[index]}, .oldStartingIndex = index});
}

void ItemCollection::Move(int oldIndex, int newIndex) {
    CheckWritable();
    CheckIndex(oldIndex, Count() - 1);
    CheckIndex(newIndex, Count() - 1);
    Value item = items[oldIndex];
    Apply({.action = Action::Move,
           .newItems = {item},
           .newStartingIndex = newIndex,
           .oldItems = {item},
           .oldStartingIndex = oldIndex});
}

bool ItemCollection::Remove(const Value& item) {
    int index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
}

void ItemCollection::Clear() {
    CheckWritable();
    // Without a source ReadAll finds nothing, which empties the copy and tells the listener. A
    // collection that is empty already stays silent.
    if (Count() > 0) ReadAll();
}

// --- Following a list

void ItemCollection::Follow(const Value& list) {
    // Ends before the source changes, so the former list can no longer report into a copy of the
    // new one.
    sourceChanged.End();
    source = As<base::IReadOnlyList>(list.Object());
    if (!source && !list.IsNull()) throw base::ArgumentException(u"ItemsSource", u"The object is no list.");
    // A list that does not announce its changes is read once, below, and the copy then stays as it
    // is.
    if (auto* collection = As<base::INotifyCollectionChanged>(source.get())) {
        sourceChanged = collection->CollectionChanged().Follow([this](const Change& change) { OnSourceChanged(change); });
    }
    ReadAll();
}

void ItemCollection::ReadAll() {
    int count = source ? source->Count() : 0;
    std::vector<Value> all;
    all.reserve(count);
    for (int i = 0; i < count; ++i) all.push_back(source->ItemAt(i));
    // The former items live until the listener has returned, so it never runs while they are being
    // destroyed.
    auto former = std::exchange(items, base::GapList<Value>(std::move(all)));
    changed({});
}

void ItemCollection::OnSourceChanged(const Change& change) {
    if (Fits(change)) {
        Apply(change);
    } else {
        ReadAll();
    }
}

bool ItemCollection::Fits(const Change& change) const {
    if (change.action == Action::Reset) return false;
    int oldCount = static_cast<int>(change.oldItems.size());
    // With 5 items, taking out 2 at index 3 fits, since 3 + 2 is 5; at index 4 it does not.
    bool hasOldOnes = oldCount == 0 || (change.oldStartingIndex >= 0 && change.oldStartingIndex + oldCount <= Count());
    // New items are placed after the old ones have gone: if 2 of 5 go, the new ones may start at 3
    // at most.
    bool hasPlace =
        change.newItems.empty() || (change.newStartingIndex >= 0 && change.newStartingIndex <= Count() - oldCount);
    return hasOldOnes && hasPlace;
}

void ItemCollection::Apply(const Change& change) {
    if (change.oldStartingIndex == change.newStartingIndex && change.oldItems.size() == change.newItems.size()) {
        // Each stays in its slot: whoever holds a reference to it reads the new one.
        int place = change.newStartingIndex;
        for (const auto& item : change.newItems) items[place++] = item;
    } else {
        // The old items go first, so the new index counts without them: moving A in A B C to 2
        // leaves B C, then gives B C A.
        if (!change.oldItems.empty()) items.Remove(change.oldStartingIndex, static_cast<int>(change.oldItems.size()));
        if (!change.newItems.empty()) items.Insert(change.newStartingIndex, change.newItems);
    }
    changed(change);
}

}  // namespace veltramond::platform
