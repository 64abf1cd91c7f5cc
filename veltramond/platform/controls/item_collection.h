#pragma once

#include "veltramond/base/gap_list.h"
#include "veltramond/platform/properties/owned_collection.h"

#include <functional>

namespace veltramond::platform {

/// The items of an items control: those that were put in here, or those of the list that it follows. The control hears of
/// each change when this copy has made it, so it never sees a list that is ahead of what it was told.
class ItemCollection : public Object, public IItemCollection {
    CLASS(ItemCollection, Object)
public:
    using Change = base::CollectionChangedEventArgs;
    using Listener = std::function<void(const Change&)>;
    explicit ItemCollection(Listener changed) : changed(std::move(changed)) {}

    int Count() const override { return items.Count(); }
    const Value& operator[](int index) const;
    Value ItemAt(int index) const override { return (*this)[index]; }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    /// -1 when it is not there.
    int IndexOf(const Value& item) const;
    bool Contains(const Value& item) const { return IndexOf(item) >= 0; }

    // An InvalidOperationException while the control follows a list.
    void Add(Value item) { Insert(Count(), std::move(item)); }
    void AddItem(const Value& item) override { Add(item); }
    void Insert(int index, Value item);
    void Set(int index, Value item);
    void RemoveAt(int index);
    void Move(int oldIndex, int newIndex);
    bool Remove(const Value& item);
    void Clear();

    /// From now on the items are those of a list, or again its own for null. An object that is no list is an
    /// ArgumentException.
    void Follow(const Value& list);

private:
    void CheckWritable() const;
    void CheckIndex(int index, int last) const;
    void ReadAll();
    void OnSourceChanged(const Change& change);
    /// Whether the change speaks of what stands here.
    bool Fits(const Change& change) const;
    void Apply(const Change& change);

    base::GapList<Value> items;
    Listener changed;
    Ref<base::IReadOnlyList> source;
    Subscription sourceChanged;
};

}  // namespace veltramond::platform
