/*
 * Keeps a filtered copy of a list and updates it from the list's change notices. One added or
 * removed item is handled in place; other changes, a new filter or the end of a batch rebuild the
 * copy. These paths share the index of the current item, and shift it or look the item up again as
 * places change. While updates are deferred, notices are ignored and no events go out, until the
 * outermost EndUpdate rebuilds everything.
 */
#include "veltramond/ui/data/collection_view.h"

#include <algorithm>

namespace veltramond::ui {

using base::CollectionChange;

CollectionView::CollectionView(Ref<base::IReadOnlyList> collection) : source(std::move(collection)) {
    if (!source) throw base::ArgumentNullException(u"collection");
}

void CollectionView::OnConstructed() {
    Object::OnConstructed();
    // A list without change notices is accepted too; its later changes show up after a Refresh.
    if (auto* collection = base::As<base::INotifyCollectionChanged>(source.get())) {
        sourceChanged = collection->CollectionChanged().Follow([this](const auto& change) { OnSourceChanged(change); });
    }
    Refresh();
}

void CollectionView::SetFilter(Predicate value) {
    filter = std::move(value);
    Refresh();
}

void CollectionView::Refresh() {
    // Taken before the copy is cleared, since the index may mean another item afterwards.
    Value current = CurrentItem();
    view.clear();
    for (int i = 0; i < source->Count(); ++i) {
        Value item = source->ItemAt(i);
        if (Passes(item)) view.push_back(std::move(item));
    }
    // Listeners hear of the new contents before the current item is settled.
    if (!IsDeferred()) OnCollectionChanged({});
    KeepCurrent(current);
}

const Value& CollectionView::operator[](int index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return view[index];
}

int CollectionView::IndexOf(const Value& item) const {
    auto place = std::ranges::find(view, item);
    return place == view.end() ? -1 : static_cast<int>(place - view.begin());
}

// --- The current item

Value CollectionView::CurrentItem() const {
    return IsCurrentBeforeFirst() || IsCurrentAfterLast() ? Value() : view[currentItemIndex];
}

bool CollectionView::MoveCurrentTo(const Value& item) {
    return item == CurrentItem() || MoveCurrentToPosition(IndexOf(item));
}

bool CollectionView::MoveCurrentToPosition(int position) {
    if (position == currentItemIndex) return true;
    if (position < 0 || position >= Count()) return false;
    CancelableEventArgs arguments;
    // While deferred nobody is asked, so no listener can refuse the move.
    if (!IsDeferred()) OnCurrentChanging(arguments);
    if (arguments.cancel) return false;
    SetCurrentPosition(position);
    return true;
}

void CollectionView::SetCurrentPosition(int position) {
    currentItemIndex = position;
    if (!IsDeferred()) OnCurrentChanged();
}

/// After a refresh. Nobody can object: the item stands where it stands, or is gone.
void CollectionView::KeepCurrent(const Value& item) {
    int position = item.IsNull() ? -1 : IndexOf(item);
    // The second test matters for duplicates: with a, b, a and the last one current, IndexOf finds
    // 0, but the index stays at 2 because an equal item stands there.
    if (position == currentItemIndex || item == CurrentItem()) return;
    CancelableEventArgs arguments;
    if (!IsDeferred()) OnCurrentChanging(arguments);
    SetCurrentPosition(position);
}

// --- Following the list

void CollectionView::OnSourceChanged(const base::CollectionChangedEventArgs& change) {
    if (IsDeferred()) return;
    if (change.action == CollectionChange::Add && change.newItems.size() == 1) {
        OnItemAdded(change.newStartingIndex, change.newItems[0]);
    } else if (change.action == CollectionChange::Remove && change.oldItems.size() == 1) {
        OnItemRemoved(change.oldStartingIndex, change.oldItems[0]);
    } else {
        Refresh();
    }
}

/// Where the list's items from an index on begin here, by the filter.
int CollectionView::FindPlace(int sourceIndex) const {
    // Counts back from the end: with 5 items here and 2 that pass from sourceIndex on, the place
    // is 3.
    int index = Count();
    for (int i = sourceIndex; i < source->Count(); ++i) index -= Passes(source->ItemAt(i));
    return index;
}

void CollectionView::OnItemAdded(int sourceIndex, const Value& item) {
    if (!Passes(item)) return;
    // The list already holds the new item, so the count starts behind it. Without a filter, both
    // indexes are the same.
    int index = filter ? FindPlace(sourceIndex + 1) : sourceIndex;
    // The list may be ahead of what it tells, and items may pass today that did not yesterday.
    if (index < 0 || index > Count()) return Refresh();
    view.insert(view.begin() + index, item);
    // An item at or before the current one pushes it along by one. With no current item, -1 stays
    // as it is.
    if (currentItemIndex >= index) ++currentItemIndex;
    OnCollectionChanged({.action = CollectionChange::Add, .newItems = {item}, .newStartingIndex = index});
}

void CollectionView::OnItemRemoved(int sourceIndex, const Value& item) {
    // The item has left the list, so sourceIndex now names its successor, and the removed one
    // stood one place before that.
    int index = filter ? FindPlace(sourceIndex) - 1 : sourceIndex;
    // It may stand here though the filter would refuse it by now.
    if (index < 0 || index >= Count() || view[index] != item) index = IndexOf(item);
    // An item that was filtered out is not here, so there is nothing to remove or tell.
    if (index < 0) return;
    view.erase(view.begin() + index);
    // The index follows the items down. If the current item itself goes, it names the one before,
    // or -1 if that was the first.
    if (currentItemIndex >= index) --currentItemIndex;
    OnCollectionChanged({.action = CollectionChange::Remove, .oldItems = {item}, .oldStartingIndex = index});
}

void CollectionView::EndUpdate() {
    // An end without a beginning does nothing. After two beginnings, the first end only lowers the
    // level to 1; the second reaches 0 before it refreshes, so the events of that refresh go out.
    if (IsDeferred() && --deferLevel == 0) Refresh();
}

}  // namespace veltramond::ui
