#include "veltramond/ui/data/date_range.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"

namespace veltramond::ui {

using base::DateTime;

/// The last day before a month.
static DateTime DayBefore(int year, int month) {
    return year > 9999 ? DateTime::MaxValue : DateTime(year, month, 1).AddDays(-1);
}

DateRange DateRange::FromMonth(const DateTime& date) {
    int year = date.Year();
    int month = date.Month();
    return {DateTime(year, month, 1), month == 12 ? DayBefore(year + 1, 1) : DayBefore(year, month + 1)};
}

DateRange DateRange::FromYear(const DateTime& date) {
    return {DateTime(date.Year(), 1, 1), DayBefore(date.Year() + 1, 1)};
}

DateRange DateRange::FromDecade(const DateTime& date) {
    int decade = date.Year() / 10 * 10;
    return {DateTime(std::max(decade, 1), 1, 1), DayBefore(decade + 10, 1)};
}

std::u16string DateRange::ToString() const {
    auto format = startDate == endDate ? u"{0:d}" : u"{0:d}-{1:d}";
    return base::FormatComposite(format, {startDate, endDate}, base::Culture::Current());
}

}  // namespace veltramond::ui
