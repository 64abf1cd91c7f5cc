#pragma once

#include "veltramond/base/observable_collection.h"
#include "veltramond/ui/data/event_args.h"
#include "veltramond/ui/names.h"

#include <functional>
#include <vector>

namespace veltramond::ui {

/// Those items of a list that pass a filter, in the list's order, with one of them as the current item. Follows the list as
/// long as it lives, and tells its own listeners what changed.
class CollectionView : public Object, public base::INotifyCollectionChanged, public base::IReadOnlyList {
    CLASS(CollectionView, Object)
public:
    using Predicate = std::function<bool(const Value&)>;

    explicit CollectionView(Ref<base::IReadOnlyList> collection);

    const Ref<base::IReadOnlyList>& SourceCollection() const { return source; }
    /// Null lets every item pass.
    const Predicate& Filter() const { return filter; }
    void SetFilter(Predicate value);
    /// Asks the filter about every item again. The current item stays, unless it no longer passes.
    void Refresh();

    int Count() const override { return static_cast<int>(view.size()); }
    bool IsEmpty() const { return view.empty(); }
    Value ItemAt(int index) const override { return (*this)[index]; }
    const Value& operator[](int index) const;
    /// -1 when it is not there.
    int IndexOf(const Value& item) const;
    bool Contains(const Value& item) const { return IndexOf(item) >= 0; }
    auto begin() const { return view.begin(); }
    auto end() const { return view.end(); }

    /// Null when there is none.
    Value CurrentItem() const;
    int CurrentPosition() const { return currentItemIndex; }
    bool IsCurrentBeforeFirst() const { return currentItemIndex < 0; }
    bool IsCurrentAfterLast() const { return currentItemIndex >= Count(); }
    // Answer whether the wanted item is the current one now: there may be none, and listeners of CurrentChanging may object.
    bool MoveCurrentTo(const Value& item);
    bool MoveCurrentToPosition(int position);
    bool MoveCurrentToFirst() { return MoveCurrentToPosition(0); }
    bool MoveCurrentToLast() { return MoveCurrentToPosition(Count() - 1); }
    bool MoveCurrentToNext() { return MoveCurrentToPosition(currentItemIndex + 1); }
    bool MoveCurrentToPrevious() { return MoveCurrentToPosition(currentItemIndex - 1); }

    // In between, the view neither follows its list nor tells anything. The outermost end refreshes it. See UpdateBatch.
    void BeginUpdate() { ++deferLevel; }
    void EndUpdate();
    bool IsDeferred() const { return deferLevel > 0; }

    base::INotifyCollectionChanged::Event& CollectionChanged() override { return collectionChanged; }
    base::Event<CollectionView&, CancelableEventArgs&>& CurrentChanging() { return currentChanging; }
    base::Event<CollectionView&, std::nullptr_t>& CurrentChanged() { return currentChanged; }

protected:
    void OnConstructed() override;
    virtual void OnCurrentChanging(CancelableEventArgs& arguments) { currentChanging.Raise(*this, arguments); }
    virtual void OnCurrentChanged() { currentChanged.Raise(*this, nullptr); }
    virtual void OnCollectionChanged(const base::CollectionChangedEventArgs& arguments) {
        collectionChanged.Raise(*this, arguments);
    }

private:
    void OnSourceChanged(const base::CollectionChangedEventArgs& change);
    void OnItemAdded(int sourceIndex, const Value& item);
    void OnItemRemoved(int sourceIndex, const Value& item);
    bool Passes(const Value& item) const { return !filter || filter(item); }
    int FindPlace(int sourceIndex) const;
    void KeepCurrent(const Value& item);
    void SetCurrentPosition(int position);

    Ref<base::IReadOnlyList> source;
    Predicate filter;
    std::vector<Value> view;
    int currentItemIndex = -1;
    int deferLevel = 0;
    Subscription sourceChanged;
    base::INotifyCollectionChanged::Event collectionChanged;
    base::Event<CollectionView&, CancelableEventArgs&> currentChanging;
    base::Event<CollectionView&, std::nullptr_t> currentChanged;
};

}  // namespace veltramond::ui
