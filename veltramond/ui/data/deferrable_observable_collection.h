#pragma once

#include "veltramond/base/log.h"
#include "veltramond/base/observable_collection.h"

#include <exception>
#include <functional>
#include <limits>
#include <optional>
#include <utility>

namespace veltramond::ui {

/// An observable list that can hold its notices back while many changes run, and that can keep itself sorted.
///
/// A batch with one change ends in the notice of that change, one with several in a single reset. Sorting gives new items
/// their place; what stands in the list is never sorted again.
template <class T>
class DeferrableObservableCollection : public base::ObservableCollection<T> {
    CLASS(DeferrableObservableCollection, base::ObservableCollection<T>)
public:
    /// Negative when the first item belongs before the second, 0 when their order does not matter.
    using Comparer = std::function<int(const T&, const T&)>;

    DeferrableObservableCollection() = default;
    /// A stable sort keeps equal items in the order in which they came, but looks at all items for each new one.
    explicit DeferrableObservableCollection(Comparer sortComparer, bool useStableSort = false)
        : sortComparer(std::move(sortComparer)), useStableSort(useStableSort) {}

    template <class Items>
    void AddRange(const Items& items) {
        for (const auto& item : items) this->Add(item);
    }

    /// Batches nest; the outermost end raises what was held back. See UpdateBatch.
    void BeginUpdate() {
        if (usageCounter < std::numeric_limits<int>::max() - 1) ++usageCounter;
    }
    void EndUpdate();
    /// Whether a notice is being held back.
    bool IsDirty() const { return isDirty; }
    bool IsPropertyChangeSuspended() const { return usageCounter > 0; }

protected:
    void InsertItem(int index, T item) override {
        int place = AdjustIndex(item, index);
        base::ObservableCollection<T>::InsertItem(place, std::move(item));
    }
    /// In a sorted list, the new item then moves to its place.
    void SetItem(int index, T item) override;
    void OnPropertyChanged(std::u16string_view name) override;
    void OnCollectionChanged(const base::CollectionChangedEventArgs& arguments) override;

    /// Where an item belongs that was to be inserted at this index.
    int AdjustIndex(const T& item, int index) const;

private:
    int FindPlaceAmongEquals(const T& item, int index) const;
    int FindAnyPlace(const T& item) const;

    Comparer sortComparer;
    bool useStableSort = false;
    int usageCounter = 0;
    bool isDirty = false;
    int heldBackChanges = 0;
    std::optional<base::CollectionChangedEventArgs> onlyChange;
};

/// Holds a collection's notices back as long as it lives.
template <class Collection>
class [[nodiscard]] UpdateBatch {
public:
    explicit UpdateBatch(Collection& collection) : collection(collection) { collection.BeginUpdate(); }
    UpdateBatch(const UpdateBatch&) = delete;
    /// Lets through what listeners throw, unless another exception is on its way already.
    ~UpdateBatch() noexcept(false) {
        try {
            collection.EndUpdate();
        } catch (...) {
            if (std::uncaught_exceptions() == exceptions) throw;
            base::Log(u"End of a batch", std::current_exception());
        }
    }

private:
    Collection& collection;
    int exceptions = std::uncaught_exceptions();
};

template <class T>
void DeferrableObservableCollection<T>::EndUpdate() {
    if (usageCounter == 0 || --usageCounter > 0 || !std::exchange(isDirty, false)) return;
    heldBackChanges = 0;
    auto change = std::exchange(onlyChange, std::nullopt).value_or(base::CollectionChangedEventArgs());
    OnPropertyChanged(u"Item[]");
    OnPropertyChanged(u"Count");
    OnCollectionChanged(change);
}

template <class T>
void DeferrableObservableCollection<T>::OnPropertyChanged(std::u16string_view name) {
    if (IsPropertyChangeSuspended()) {
        isDirty = true;
    } else {
        base::ObservableCollection<T>::OnPropertyChanged(name);
    }
}

template <class T>
void DeferrableObservableCollection<T>::OnCollectionChanged(const base::CollectionChangedEventArgs& arguments) {
    if (!IsPropertyChangeSuspended()) return base::ObservableCollection<T>::OnCollectionChanged(arguments);
    isDirty = true;
    if (++heldBackChanges == 1) {
        onlyChange = arguments;
    } else {
        onlyChange.reset();
    }
}

template <class T>
void DeferrableObservableCollection<T>::SetItem(int index, T item) {
    base::ObservableCollection<T>::SetItem(index, item);
    if (!sortComparer) return;
    // It stays where its neighbours allow it.
    bool fitsBefore = index == 0 || sortComparer((*this)[index - 1], item) <= 0;
    bool fitsAfter = index == this->Count() - 1 || sortComparer(item, (*this)[index + 1]) <= 0;
    if (fitsBefore && fitsAfter) return;
    int place = 0;
    for (int i = 0; i < this->Count(); ++i) place += i != index && sortComparer((*this)[i], item) <= 0;
    this->MoveItem(index, place);
}

template <class T>
int DeferrableObservableCollection<T>::AdjustIndex(const T& item, int index) const {
    if (!sortComparer || this->Count() == 0) return index;
    return useStableSort ? FindPlaceAmongEquals(item, index) : FindAnyPlace(item);
}

/// Behind those equal items that stand before the wanted index.
template <class T>
int DeferrableObservableCollection<T>::FindPlaceAmongEquals(const T& item, int index) const {
    for (int i = 0; i < this->Count(); ++i) {
        int order = sortComparer(item, (*this)[i]);
        if (order < 0 || (order == 0 && i >= index)) return i;
    }
    return this->Count();
}

template <class T>
int DeferrableObservableCollection<T>::FindAnyPlace(const T& item) const {
    int low = 0;
    int high = this->Count();
    while (low < high) {
        int middle = low + (high - low) / 2;
        int order = sortComparer(item, (*this)[middle]);
        if (order == 0) return middle;
        if (order < 0) {
            high = middle;
        } else {
            low = middle + 1;
        }
    }
    return low;
}

}  // namespace veltramond::ui
