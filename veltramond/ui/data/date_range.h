#pragma once

#include "veltramond/base/date_time.h"

#include <algorithm>
#include <string>

namespace veltramond::ui {

/// Whole days from a first to a last one, both included.
class DateRange {
public:
    DateRange() = default;
    /// In either order.
    DateRange(const base::DateTime& startDate, const base::DateTime& endDate)
        : startDate(std::min(startDate, endDate).Date()), endDate(std::max(startDate, endDate).Date()) {}

    // The month, year or ten years around a date. The last ones of all end where dates end.
    static DateRange FromMonth(const base::DateTime& date);
    static DateRange FromYear(const base::DateTime& date);
    static DateRange FromDecade(const base::DateTime& date);

    const base::DateTime& StartDate() const { return startDate; }
    const base::DateTime& EndDate() const { return endDate; }
    /// In days.
    int Count() const { return static_cast<int>((endDate - startDate) / std::chrono::days(1)) + 1; }

    bool Contains(const base::DateTime& date) const { return startDate <= date.Date() && date.Date() <= endDate; }
    bool OverlapsWith(const DateRange& other) const { return other.startDate <= endDate && other.endDate >= startDate; }

    /// Orders by the first day; ranges that differ in their end only have no order.
    int CompareTo(const DateRange& other) const { return *this == other ? 0 : startDate < other.startDate ? -1 : 1; }
    /// As the user writes dates.
    std::u16string ToString() const;
    bool operator==(const DateRange&) const = default;

    /// Goes over the days.
    class Iterator {
    public:
        using difference_type = int;
        using value_type = base::DateTime;
        Iterator() = default;
        Iterator(const base::DateTime& start, int day) : start(start), day(day) {}
        base::DateTime operator*() const { return start.AddDays(day); }
        Iterator& operator++() {
            ++day;
            return *this;
        }
        Iterator operator++(int) { return {start, day++}; }
        bool operator==(const Iterator& other) const { return day == other.day; }

    private:
        base::DateTime start;
        int day = 0;
    };
    Iterator begin() const { return {startDate, 0}; }
    Iterator end() const { return {startDate, Count()}; }

private:
    base::DateTime startDate;
    base::DateTime endDate;
};

}  // namespace veltramond::ui

VALUE_TYPE(veltramond::ui::DateRange, u"DateRange")

template <>
struct std::hash<veltramond::ui::DateRange> {
    size_t operator()(const veltramond::ui::DateRange& range) const {
        std::hash<veltramond::base::DateTime> hash;
        return hash(range.StartDate()) ^ hash(range.EndDate());
    }
};
