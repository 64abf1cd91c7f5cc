#pragma once

#include "veltramond/base/culture.h"
#include "veltramond/base/date_parser.h"

#include <optional>
#include <string>
#include <string_view>

namespace veltramond::editboxes {

/// Reads dates and times that somebody typed; see DateTimeHelper::TryConvertFromString. What the format shows decides what a
/// text means: "5:07" is an hour with its minutes, but in a box for minutes and seconds it is those.
class DateTimeParser {
public:
    DateTimeParser(std::u16string_view resolvedFormat, const std::optional<base::DateTime>& known);

    std::optional<base::DateTime> Parse(std::u16string_view text) const;

private:
    /// Without any signs.
    std::optional<base::DateFields> ParseDigits(std::u16string_view text) const;
    /// Day, month and year as the format has them. One that it hides stands where most people write it.
    std::u16string DateOrder() const;
    /// Whether there is anything that the format has a place for.
    bool IsShown(const base::DateFields& fields) const;
    /// Adds what the format has no place for, as far as the text does not say it all the same.
    void AddHidden(base::DateFields& fields) const;
    /// Whether the format has one of these letters.
    bool Shows(std::u16string_view letters) const { return shown.find_first_of(letters) != shown.npos; }

    base::DateParser parser{base::Culture::Current()};
    std::u16string format;
    const std::optional<base::DateTime>& known;
    std::u16string shown;  // the letters of the format
};

}  // namespace veltramond::editboxes
