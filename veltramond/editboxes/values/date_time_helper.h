#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/editboxes/parts/incremental_change.h"
#include "veltramond/editboxes/parts/part.h"
#include "veltramond/ui/data/value_converters.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::editboxes {

/// What a calendar shows at a time.
enum class MonthCalendarViewMode { Month = 0, Year = 1, Decade = 2, Century = 3 };

enum class DateTimeField { Year, Month, Day, DayOfWeek, Hour, Minute, Second, Milliseconds, Designator, Era, TimeZone };

/// Dates and times in boxes and calendars, as people of the current culture write them.
class DateTimeHelper {
public:
    static constexpr std::u16string_view DefaultFormat = u"g";
    static const base::DateTime DefaultMinDateTime;
    static const base::DateTime DefaultMaxDateTime;

    // Text
    /// A usual form by its letter becomes the culture's pattern for it. An unknown letter is a FormatException.
    static std::u16string GetResolvedFormat(std::u16string_view format);
    static bool IsFormat(const Value& format);
    static PartList GenerateParts(std::u16string_view resolvedFormat);
    static std::u16string ConvertToString(const base::DateTime& value, std::u16string_view resolvedFormat);
    /// First as the format has it, then in whatever way people write dates: "5/3/21", "5 mar 2021 2:30 pm", "050321",
    /// "0930". What the text leaves out is today and midnight; where the format has no place for it, it is that of the known
    /// value.
    static std::optional<base::DateTime> TryConvertFromString(std::u16string_view text, std::u16string_view resolvedFormat,
                                                              const std::optional<base::DateTime>& known = std::nullopt);

    // Steps
    static base::DateTime Increment(const base::DateTime& value, DateTimeField field, int amount,
                                    const std::optional<base::DateTime>& minimum,
                                    const std::optional<base::DateTime>& maximum, SpinWrapping wrapping);
    /// The minimum wins over an earlier maximum. What the moment is counted from stays.
    static base::DateTime Range(const base::DateTime& value, const base::DateTime& minimum, const base::DateTime& maximum);
    static base::DateTime WithKind(const base::DateTime& value, base::DateTimeKind kind) {
        return base::DateTime::FromTicks(value.Ticks(), kind);
    }

    // Calendar
    static int GetDaysInMonth(int year, int month);
    static int GetWeekOfYear(const base::DateTime& date, int daysInFirstWeek, base::DayOfWeek firstDayOfWeek);
    /// In which column of a week the date stands.
    static int GetDayOfWeekSlotIndex(const base::DateTime& date, base::DayOfWeek firstDayOfWeek);
    /// Moves by months, or by single days; stops at the ends of time.
    static base::DateTime AddMonths(const base::DateTime& date, int64_t months);
    static base::DateTime AddDays(const base::DateTime& date, int64_t days);
    // The first and last day of the month, year, decade or century around a date.
    static base::DateTime GetMinimumForViewMode(MonthCalendarViewMode viewMode, const base::DateTime& date);
    static base::DateTime GetMaximumForViewMode(MonthCalendarViewMode viewMode, const base::DateTime& date);
    /// "2020-2029", on demand in two lines.
    static std::u16string GetDecadeString(const base::DateTime& date, bool hasLineBreak);
    static std::u16string GetCenturyString(const base::DateTime& date);
};

/// One part of a date: found in the text by what its format writes, stepped in its own unit.
class DateTimePart : public FormattedPartBase, public ISpinnablePart<std::optional<base::DateTime>> {
public:
    explicit DateTimePart(DateTimeField field) : field(field) {}

    DateTimeField Field() const { return field; }
    bool IsEditable() const override { return field != DateTimeField::Era && field != DateTimeField::TimeZone; }
    std::optional<int> TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                    const base::Culture& culture) const override;
    bool ApplyIncrementalChange(IncrementalChangeRequest<std::optional<base::DateTime>>& request) const override;

    /// Consecutive digits: none when there are fewer than the minimum.
    static std::optional<int> FindDigits(std::u16string_view text, int startOffset, int minimum, int maximum);

protected:
    std::u16string CoerceFormat(std::u16string_view value) const override;

private:
    DateTimeField field;
};

/// The decade of a date: "2020-2029", with True as its parameter in two lines.
class DateToDecadeStringConverter final : public ui::ValueConverter {
    CLASS(DateToDecadeStringConverter, ui::ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context& context) const override;
};

}  // namespace veltramond::editboxes

ENUMERATION(veltramond::editboxes::MonthCalendarViewMode, u"MonthCalendarViewMode", {u"Month", 0}, {u"Year", 1},
            {u"Decade", 2}, {u"Century", 3})
