#pragma once

#include "base/date_time.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::editboxes {

/// Reads dates and times that somebody typed; see DateTimeHelper::TryConvertFromString.
class DateTimeParser {
public:
    DateTimeParser(std::u16string_view resolvedFormat, const std::optional<base::DateTime>& known)
        : format(resolvedFormat), known(known) {}

    std::optional<base::DateTime> Parse(std::u16string_view text) const;

private:
    /// What a text says; the rest is left open.
    struct Fields {
        std::optional<int> year;
        std::optional<int> month;
        std::optional<int> day;
        std::optional<int> hour;
        std::optional<int> minute;
        std::optional<int> second;
        base::TimeSpan fraction{};
        std::optional<bool> isAfternoon;
    };

    /// Just as the format writes it.
    std::optional<Fields> ParseExactly(std::u16string_view text, std::u16string_view exactFormat) const;
    /// With any signs between the numbers, in the order of the format.
    std::optional<Fields> ParseFreely(std::u16string_view text) const;
    /// Without any signs.
    std::optional<Fields> ParseDigits(std::u16string_view text) const;
    std::optional<base::DateTime> Make(const Fields& fields) const;
    /// The order of day, month and year in the format, else in the culture: "dMy".
    std::u16string DateOrder() const;
    bool HasDate() const;

    std::u16string_view format;
    const std::optional<base::DateTime>& known;
};

}  // namespace veltramond::editboxes
