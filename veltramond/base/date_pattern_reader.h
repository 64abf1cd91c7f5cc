#pragma once

#include "veltramond/base/date_parser.h"

#include <string_view>

namespace veltramond::base {

struct DateTimeFormat;

/// Reads a text that FormatDate has written, by the same pattern. Blanks may be fewer or more. None for any other text.
std::optional<DateFields> ReadDateByPattern(std::u16string_view text, std::u16string_view pattern,
                                            const DateTimeFormat& names);

}  // namespace veltramond::base
