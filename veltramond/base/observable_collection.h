#pragma once

#include "veltramond/base/errors.h"
#include "veltramond/base/notify.h"
#include "veltramond/base/value.h"

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

namespace veltramond::base {

enum class CollectionChange { Add, Remove, Replace, Move, Reset };

/// One change of a list, of any number of neighbouring items.
struct CollectionChangedEventArgs {
    CollectionChange action = CollectionChange::Reset;
    std::vector<Value> newItems;
    int newStartingIndex = -1;
    std::vector<Value> oldItems;
    int oldStartingIndex = -1;

    /// Where an item stands now that stood at this index before; -1 when it is gone. Nobody knows that after a reset.
    int IndexAfter(int index) const;
};

/// A list that tells what changed, seen without the type of its items: what items controls and bindings follow.
class INotifyCollectionChanged {
public:
    class Event : public base::Event<Object&, const CollectionChangedEventArgs&> {
    public:
        void Raise(Object& sender, const CollectionChangedEventArgs& change) {
            ++changeCount;
            base::Event<Object&, const CollectionChangedEventArgs&>::Raise(sender, change);
        }

        /// For whoever keeps a picture of the list. It hears of each change before the ordinary listeners, so that these may
        /// change the list again. Should it still miss one, it is told of a reset in its place. Ends before the list does.
        using Follower = std::function<void(const CollectionChangedEventArgs&)>;
        [[nodiscard]] Subscription Follow(Follower follower);

    private:
        std::atomic<int64_t> changeCount = 0;
    };

    virtual ~INotifyCollectionChanged() = default;
    virtual Event& CollectionChanged() = 0;
};

/// A list of boxed values, read by controls that show any list.
class IReadOnlyList {
public:
    virtual ~IReadOnlyList() = default;
    virtual int Count() const = 0;
    virtual Value ItemAt(int index) const = 0;
};

/// One that others may change without knowing what its items are.
class IList : public IReadOnlyList {
public:
    /// Fails for an item of another kind.
    virtual void InsertValue(int index, const Value& item) = 0;
    virtual void RemoveAt(int index) = 0;
    virtual void Move(int oldIndex, int newIndex) = 0;
};

/// A list that its listeners follow. Each operation gives one notice after the change: "Count" when it changed, "Item[]",
/// then the collection event. Handlers may change the list again. Subclasses override the five operations that all others
/// go through.
template <class T>
class ObservableCollection : public ObservableObject, public INotifyCollectionChanged, public IList {
    CLASS(ObservableCollection, ObservableObject)
public:
    using INotifyCollectionChanged::Event;

    ObservableCollection() = default;
    explicit ObservableCollection(std::vector<T> items) : items(std::move(items)) {}

    int Count() const override { return static_cast<int>(items.size()); }
    Value ItemAt(int index) const override { return Value((*this)[index]); }
    const T& operator[](int index) const {
        Check(index, Count() - 1);
        return items[index];
    }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    int IndexOf(const T& item) const {
        auto place = std::find(items.begin(), items.end(), item);
        return place == items.end() ? -1 : static_cast<int>(place - items.begin());
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }

    void Add(T item) { InsertItem(Count(), std::move(item)); }
    void Insert(int index, T item) {
        Check(index, Count());
        InsertItem(index, std::move(item));
    }
    void InsertValue(int index, const Value& item) override { Insert(index, item.As<T>()); }
    void Set(int index, T item) {
        Check(index, Count() - 1);
        SetItem(index, std::move(item));
    }
    bool Remove(const T& item) {
        int index = IndexOf(item);
        if (index >= 0) RemoveItem(index);
        return index >= 0;
    }
    void RemoveAt(int index) override {
        Check(index, Count() - 1);
        RemoveItem(index);
    }
    void Move(int oldIndex, int newIndex) override {
        Check(oldIndex, Count() - 1);
        Check(newIndex, Count() - 1);
        MoveItem(oldIndex, newIndex);
    }
    void Clear() { ClearItems(); }

    Event& CollectionChanged() override { return collectionChanged; }

protected:
    virtual void InsertItem(int index, T item) {
        items.insert(items.begin() + index, item);
        Notify(true, {.action = CollectionChange::Add, .newItems = {Value(item)}, .newStartingIndex = index});
    }
    virtual void SetItem(int index, T item) {
        T former = std::exchange(items[index], item);
        Release(former);
        Notify(false, {.action = CollectionChange::Replace,
                       .newItems = {Value(item)},
                       .newStartingIndex = index,
                       .oldItems = {Value(former)},
                       .oldStartingIndex = index});
    }
    virtual void RemoveItem(int index) {
        T former = std::move(items[index]);
        items.erase(items.begin() + index);
        Release(former);
        Notify(true, {.action = CollectionChange::Remove, .oldItems = {Value(former)}, .oldStartingIndex = index});
    }
    virtual void MoveItem(int oldIndex, int newIndex) {
        T item = std::move(items[oldIndex]);
        items.erase(items.begin() + oldIndex);
        items.insert(items.begin() + newIndex, item);
        Notify(false, {.action = CollectionChange::Move,
                       .newItems = {Value(item)},
                       .newStartingIndex = newIndex,
                       .oldItems = {Value(item)},
                       .oldStartingIndex = oldIndex});
    }
    virtual void ClearItems() {
        auto former = std::exchange(items, {});
        for (const T& item : former) Release(item);
        Notify(!former.empty(), {});
    }

    virtual void OnCollectionChanged(const CollectionChangedEventArgs& arguments) {
        collectionChanged.Raise(*this, arguments);
    }

    /// The items themselves, for subclasses that change many at once and then tell of a reset.
    std::vector<T>& Items() { return items; }
    void Notify(bool isCountChanged, const CollectionChangedEventArgs& arguments) {
        if (isCountChanged) OnPropertyChanged(u"Count");
        OnPropertyChanged(u"Item[]");
        OnCollectionChanged(arguments);
    }

private:
    /// An item may take itself out of the list, and must live to the end of that.
    static void Release(const T& item) {
        if constexpr (RefTarget<T>::IsRef) {
            ReleaseLater(item);
        } else if constexpr (std::same_as<T, Value>) {
            ReleaseLater(item.Object());
        }
    }
    static void Check(int index, int last) {
        if (index < 0 || index > last) throw ArgumentOutOfRangeException(u"index");
    }

    std::vector<T> items;
    Event collectionChanged;
};

/// The same list for those who may only read it: tells everything at once.
template <class T>
class ReadOnlyObservableCollection : public ObservableObject, public INotifyCollectionChanged, public IReadOnlyList {
    CLASS(ReadOnlyObservableCollection, ObservableObject)
public:
    using INotifyCollectionChanged::Event;

    explicit ReadOnlyObservableCollection(Ref<ObservableCollection<T>> list) : list(std::move(list)) {}

    int Count() const override { return list->Count(); }
    Value ItemAt(int index) const override { return list->ItemAt(index); }
    const T& operator[](int index) const { return (*list)[index]; }
    auto begin() const { return std::as_const(*list).begin(); }
    auto end() const { return std::as_const(*list).end(); }
    int IndexOf(const T& item) const { return list->IndexOf(item); }
    bool Contains(const T& item) const { return list->Contains(item); }

    Event& CollectionChanged() override { return collectionChanged; }

protected:
    void OnConstructed() override {
        ObservableObject::OnConstructed();
        properties = list->PropertyChanged().Subscribe(
            [this](Object&, const PropertyChangedEventArgs& change) { OnPropertyChanged(change.propertyName); });
        changes = list->CollectionChanged().Subscribe(
            [this](Object&, const CollectionChangedEventArgs& change) { collectionChanged.Raise(*this, change); });
    }

private:
    Ref<ObservableCollection<T>> list;
    Event collectionChanged;
    Subscription properties;
    Subscription changes;
};

}  // namespace veltramond::base
