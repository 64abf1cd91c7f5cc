#pragma once

#include "veltramond/base/errors.h"
#include "veltramond/base/event.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/text/model/change_event_args.h"
#include "veltramond/text/model/string_resources.h"

#include <algorithm>
#include <cstdint>
#include <mutex>
#include <string_view>
#include <utility>
#include <vector>

namespace veltramond::text {

/// A list that announces each item before and after it joins or leaves. Subclasses hook into the four notices or the four
/// steps that all changes go through. A handler may change the list again as long as it is the only one: with several, the
/// others would hear of the changes in the wrong order, so that change is refused.
template <class T>
class SimpleObservableCollection {
public:
    using EventArgs = CollectionChangeEventArgs<T>;
    using Event = base::Event<SimpleObservableCollection&, const EventArgs&>;

    SimpleObservableCollection() = default;
    SimpleObservableCollection(const SimpleObservableCollection&) = delete;
    virtual ~SimpleObservableCollection() = default;

    int32_t Count() const { return static_cast<int32_t>(items.size()); }
    const T& operator[](int32_t index) const {
        CheckIndex(index, Count());
        return items[index];
    }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    int32_t IndexOf(const T& item) const {
        auto place = std::find(items.begin(), items.end(), item);
        return place == items.end() ? -1 : static_cast<int32_t>(place - items.begin());
    }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }

    void Add(T item) { InsertItem(Count(), std::move(item)); }
    void Insert(int32_t index, T item) {
        CheckIndex(index, Count() + 1);
        InsertItem(index, std::move(item));
    }
    void Set(int32_t index, T item) {
        CheckIndex(index, Count());
        SetItem(index, std::move(item));
    }
    bool Remove(const T& item) {
        int32_t index = IndexOf(item);
        if (index >= 0) RemoveItem(index);
        return index >= 0;
    }
    void RemoveAt(int32_t index) {
        CheckIndex(index, Count());
        RemoveItem(index);
    }
    void Clear() { ClearItems(); }

    virtual bool IsReadOnly() const { return false; }

    Event& ItemAdding() { return itemAdding; }
    Event& ItemAdded() { return itemAdded; }
    Event& ItemRemoving() { return itemRemoving; }
    Event& ItemRemoved() { return itemRemoved; }

protected:
    // The handler of a notice before a change may have made the list shorter: the index is checked again.
    virtual void InsertItem(int32_t index, T item) {
        CheckChange();
        OnItemAdding(index, item);
        CheckIndex(index, Count() + 1);
        items.insert(items.begin() + index, item);
        OnItemAdded(index, item);
    }
    virtual void SetItem(int32_t index, T item) {
        CheckChange();
        T former = items[index];
        if (former == item) return;
        OnItemRemoving(index, former);
        OnItemAdding(index, item);
        CheckIndex(index, Count());
        items[index] = item;
        OnItemRemoved(index, former);
        OnItemAdded(index, item);
    }
    virtual void RemoveItem(int32_t index) {
        CheckChange();
        T item = items[index];
        OnItemRemoving(index, item);
        CheckIndex(index, Count());
        items.erase(items.begin() + index);
        OnItemRemoved(index, item);
    }
    virtual void ClearItems() {
        CheckChange();
        auto former = items;
        for (auto index = static_cast<int32_t>(former.size()); index-- > 0;) OnItemRemoving(index, former[index]);
        items.clear();
        for (auto index = static_cast<int32_t>(former.size()); index-- > 0;) OnItemRemoved(index, former[index]);
    }

    virtual void OnItemAdding(int32_t index, const T& item) { Raise(itemAdding, index, item); }
    virtual void OnItemAdded(int32_t index, const T& item) { Raise(itemAdded, index, item); }
    virtual void OnItemRemoving(int32_t index, const T& item) { Raise(itemRemoving, index, item); }
    virtual void OnItemRemoved(int32_t index, const T& item) { Raise(itemRemoved, index, item); }

private:
    static void CheckIndex(int32_t index, int32_t limit) {
        if (index < 0 || index >= limit) throw base::ArgumentOutOfRangeException(u"index");
    }

    void CheckChange() const {
        if (IsReadOnly()) throw base::NotSupportedException(SR::GetString(SRName::ExReadOnlyCollection));
        if (notices == 0) return;
        int listenerCount = std::max(
            {itemAdding.HandlerCount(), itemAdded.HandlerCount(), itemRemoving.HandlerCount(), itemRemoved.HandlerCount()});
        if (listenerCount > 1) throw base::InvalidOperationException(u"Reentrancy not allowed.");
    }

    void Raise(const Event& event, int32_t index, const T& item) {
        base::Temporarily notice(notices, notices + 1);
        event.Raise(*this, {index, item});
    }

    std::vector<T> items;
    /// How many notices are being given right now, one inside the other.
    int notices = 0;
    Event itemAdding;
    Event itemAdded;
    Event itemRemoving;
    Event itemRemoved;
};

/// The same with lookup by key. Keys need not differ: the first match is found. T is a reference to an IKeyedObject.
template <class T>
class KeyedObservableCollection : public SimpleObservableCollection<T> {
public:
    using SimpleObservableCollection<T>::IndexOf;
    using SimpleObservableCollection<T>::Contains;
    using SimpleObservableCollection<T>::Remove;

    virtual int32_t IndexOf(std::u16string_view key) const {
        auto place = std::find_if(this->begin(), this->end(), [key](const T& item) { return item->Key() == key; });
        return place == this->end() ? -1 : static_cast<int32_t>(place - this->begin());
    }
    bool Contains(std::u16string_view key) const { return IndexOf(key) >= 0; }
    /// The item with the key, or null.
    virtual T Find(std::u16string_view key) const {
        int32_t index = IndexOf(key);
        return index >= 0 ? (*this)[index] : T();
    }
    virtual bool Remove(std::u16string_view key) {
        int32_t index = IndexOf(key);
        if (index >= 0) this->RemoveItem(index);
        return index >= 0;
    }
};

/// A collection that several threads fill: each change runs under the collection's lock, its notices included. Whoever reads
/// more than one thing takes the lock too: `std::lock_guard guard(collection.SyncRoot());`
template <class Collection, class T>
class SynchronizedCollection : public Collection {
public:
    std::recursive_mutex& SyncRoot() const { return lock; }

protected:
    void InsertItem(int32_t index, T item) override {
        std::lock_guard guard(lock);
        Collection::InsertItem(index, std::move(item));
    }
    void SetItem(int32_t index, T item) override {
        std::lock_guard guard(lock);
        Collection::SetItem(index, std::move(item));
    }
    void RemoveItem(int32_t index) override {
        std::lock_guard guard(lock);
        Collection::RemoveItem(index);
    }
    void ClearItems() override {
        std::lock_guard guard(lock);
        Collection::ClearItems();
    }

private:
    mutable std::recursive_mutex lock;
};

template <class T>
class SimpleSynchronizedCollection : public SynchronizedCollection<SimpleObservableCollection<T>, T> {};

template <class T>
class KeyedSynchronizedCollection : public SynchronizedCollection<KeyedObservableCollection<T>, T> {
    using Base = KeyedObservableCollection<T>;

public:
    using Base::IndexOf;
    using Base::Remove;

    int32_t IndexOf(std::u16string_view key) const override {
        std::lock_guard guard(this->SyncRoot());
        return Base::IndexOf(key);
    }
    T Find(std::u16string_view key) const override {
        std::lock_guard guard(this->SyncRoot());
        return Base::Find(key);
    }
    bool Remove(std::u16string_view key) override {
        std::lock_guard guard(this->SyncRoot());
        return Base::Remove(key);
    }
};

}  // namespace veltramond::text
