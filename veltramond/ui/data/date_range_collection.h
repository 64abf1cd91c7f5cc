#pragma once

#include "veltramond/ui/data/date_range.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"
#include "veltramond/ui/names.h"

#include <string>
#include <vector>

namespace veltramond::ui {

/// A set of days, kept as few ranges in ascending order that never overlap. Each operation tells of one change at most.
class DateRangeCollection : public Object, public base::INotifyCollectionChanged, public base::IReadOnlyList {
    CLASS(DateRangeCollection, Object)
public:
    /// Joins ranges that the new one overlaps, the one that starts on the day after it, and for a single day the one that
    /// ends on the day before.
    void Add(const DateRange& range);
    /// Takes out those days. Answers whether there were any.
    bool Remove(const DateRange& range);
    void Clear() { list->Clear(); }
    void SetToSingleDateRange(const DateRange& range);
    /// Takes them as they are: they must not overlap.
    void SetToMultipleDateRanges(std::vector<DateRange> ranges);

    int Count() const override { return list->Count(); }
    int DayCount() const;
    const DateRange& operator[](int index) const { return (*list)[index]; }
    Value ItemAt(int index) const override { return Value((*this)[index]); }
    auto begin() const { return list->begin(); }
    auto end() const { return list->end(); }
    /// Whether one of the ranges is just this one.
    bool Contains(const DateRange& range) const { return list->Contains(range); }
    bool OverlapsWith(const DateRange& range) const;
    /// The index of the range that has the day, or the complement of the index where such a range would stand.
    int BinarySearch(const base::DateTime& date) const;

    std::u16string ToString() const;
    Event& CollectionChanged() override { return collectionChanged; }

protected:
    void OnConstructed() override;

private:
    using List = DeferrableObservableCollection<DateRange>;

    Ref<List> list = Make<List>();
    Subscription listChanged;
    Event collectionChanged;
};

}  // namespace veltramond::ui
