#include "veltramond/ui/data/date_range_collection.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"

#include <algorithm>

namespace veltramond::ui {

using base::DateTime;
using std::chrono::days;

void DateRangeCollection::OnConstructed() {
    Object::OnConstructed();
    listChanged = list->CollectionChanged().Subscribe(
        [this](auto&, const base::CollectionChangedEventArgs& change) { collectionChanged.Raise(*this, change); });
}

int DateRangeCollection::BinarySearch(const DateTime& date) const {
    auto place = std::ranges::lower_bound(*list, date.Date(), {}, &DateRange::EndDate);
    int index = static_cast<int>(place - begin());
    return place != end() && place->Contains(date) ? index : ~index;
}

void DateRangeCollection::Add(const DateRange& range) {
    int first = BinarySearch(range.StartDate());
    int last = BinarySearch(range.EndDate());
    if (first >= 0 && first == last) return;
    DateTime start = range.StartDate();
    DateTime end = range.EndDate();

    if (first < 0) {
        first = ~first;
        if (first > 0 && end - (*this)[first - 1].EndDate() <= days(1)) --first;
    }
    if (last < 0) {
        last = ~last;
        bool joinsNext = last < Count() && (*this)[last].StartDate() - end <= days(1);
        if (!joinsNext) --last;
    }
    if (first <= last) {
        start = std::min(start, (*this)[first].StartDate());
        end = std::max(end, (*this)[last].EndDate());
    }
    UpdateBatch batch(*list);
    for (int i = last; i >= first; --i) list->RemoveAt(i);
    list->Insert(first, {start, end});
}

bool DateRangeCollection::Remove(const DateRange& range) {
    int first = BinarySearch(range.StartDate());
    int last = BinarySearch(range.EndDate());
    if (first < 0) first = ~first;
    if (last < 0) last = ~last - 1;
    if (first > last) return false;

    // What stands out on either side stays.
    DateTime start = (*this)[first].StartDate();
    DateTime end = (*this)[last].EndDate();
    bool staysBefore = start < range.StartDate();
    bool staysBehind = end > range.EndDate();
    UpdateBatch batch(*list);
    if (staysBefore && staysBehind && first == last) list->Insert(++last, {});
    if (staysBefore) list->Set(first++, {start, range.StartDate().AddDays(-1)});
    if (staysBehind) list->Set(last--, {range.EndDate().AddDays(1), end});
    for (int i = last; i >= first; --i) list->RemoveAt(i);
    return true;
}

void DateRangeCollection::SetToSingleDateRange(const DateRange& range) {
    if (Count() != 1 || (*this)[0] != range) SetToMultipleDateRanges({range});
}

void DateRangeCollection::SetToMultipleDateRanges(std::vector<DateRange> ranges) {
    std::ranges::stable_sort(ranges, {}, &DateRange::StartDate);
    UpdateBatch batch(*list);
    list->Clear();
    list->AddRange(ranges);
}

int DateRangeCollection::DayCount() const {
    int count = 0;
    for (const auto& range : *this) count += range.Count();
    return count;
}

bool DateRangeCollection::OverlapsWith(const DateRange& range) const {
    return std::ranges::any_of(*this, [&](const DateRange& each) { return each.OverlapsWith(range); });
}

std::u16string DateRangeCollection::ToString() const {
    return base::FormatComposite(u"DateRangeCollection[{0} days]", {DayCount()}, base::Culture::Current());
}

}  // namespace veltramond::ui
