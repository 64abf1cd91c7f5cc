#pragma once

#include "veltramond/base/date_time.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::base {

class Culture;

/// What somebody has written about a day and a time of day. The rest is left open.
struct DateFields {
    std::optional<int> year;
    std::optional<int> month;
    std::optional<int> day;
    std::optional<int> hour;
    std::optional<int> minute;
    std::optional<int> second;
    TimeSpan fraction{};
    std::optional<bool> isAfternoon;
    DateTimeKind kind = DateTimeKind::Unspecified;
};

/// Reads dates and times in whatever way people of a culture write them: "5/3/21", "5 mar 2021 2:30 pm", "March 2021",
/// "14:30", and everywhere what machines write. Whatever FormatDate has written in a usual form can be read.
class DateParser {
public:
    explicit DateParser(const Culture& culture) : culture(culture) {}

    /// Where only numbers tell, they stand in the order of the pattern, or else in that of the culture. None for what is
    /// no date.
    std::optional<DateFields> Parse(std::u16string_view text, std::u16string_view pattern = {}) const;

    /// The order of day, month and year: "dMy".
    std::u16string OrderOf(std::u16string_view pattern) const;

    // Single fields
    /// From 1, by its long or short name.
    std::optional<int> ParseMonth(std::u16string_view text) const;
    std::optional<bool> ParseIsAfternoon(std::u16string_view text) const;
    /// Digits of any script.
    static std::optional<int> ParseNumber(std::u16string_view text);
    /// Two digits are a year from 1950 to 2049.
    static std::optional<int> ParseYear(std::u16string_view digits);
    static TimeSpan ParseFraction(std::u16string_view digits);

private:
    friend class DateScanner;
    const Culture& culture;
};

/// A time without a day is today's, a day without a time its midnight; a month or year stands for its first day. None for a
/// day or time that there is not.
std::optional<DateTime> MakeDate(const DateFields& fields);

std::optional<DateTime> ParseDate(std::u16string_view text, const Culture& culture);

}  // namespace veltramond::base
