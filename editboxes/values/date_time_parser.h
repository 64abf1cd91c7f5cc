#pragma once

#include "base/culture.h"
#include "base/date_parser.h"

#include <optional>
#include <string_view>

namespace veltramond::editboxes {

/// Reads dates and times that somebody typed; see DateTimeHelper::TryConvertFromString.
class DateTimeParser {
public:
    DateTimeParser(std::u16string_view resolvedFormat, const std::optional<base::DateTime>& known)
        : format(resolvedFormat), known(known) {}

    std::optional<base::DateTime> Parse(std::u16string_view text) const;

private:
    /// Just as the format writes it.
    std::optional<base::DateFields> ParseExactly(std::u16string_view text, std::u16string_view exactFormat) const;
    /// Without any signs.
    std::optional<base::DateFields> ParseDigits(std::u16string_view text) const;
    /// The format has no place for them.
    void KeepHidden(base::DateFields& fields) const;
    std::optional<base::DateTime> Make(const base::DateFields& fields) const;
    bool HasDate() const;

    base::DateParser parser{base::Culture::Current()};
    std::u16string_view format;
    const std::optional<base::DateTime>& known;
};

}  // namespace veltramond::editboxes
