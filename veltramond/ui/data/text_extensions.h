#pragma once

#include "veltramond/base/date_time.h"
#include "veltramond/base/text_comparison.h"

#include <string>
#include <string_view>

namespace veltramond::base {
class Culture;
}

namespace veltramond::ui {

enum class DayOfWeekFormatPattern {
    SingleLetter = 0,
    Shortest = 1,
    ShortestUppercase = 2,
    Abbreviated = 3,
    AbbreviatedUppercase = 4,
    Full = 5,
};

class DayOfWeekExtensions {
public:
    static std::u16string ToString(base::DayOfWeek day, DayOfWeekFormatPattern pattern, const base::Culture& culture);
};

/// Questions about a place in a text. Any index may be asked for.
class StringExtensions {
public:
    /// Never for an empty part.
    static bool IsSubstringAt(std::u16string_view text, std::u16string_view part, int index,
                              base::StringComparison comparison);
    /// Digits and everything else that stands for a number.
    static bool IsNumberAt(std::u16string_view text, int index);
    /// Whether digits stand in other groups than people write: "2.05" is no 205 where they write "2,05".
    static bool HasStraySeparator(std::u16string_view text, const base::Culture& culture);
};

}  // namespace veltramond::ui

ENUMERATION(veltramond::ui::DayOfWeekFormatPattern, u"DayOfWeekFormatPattern", {u"SingleLetter", 0}, {u"Shortest", 1},
            {u"ShortestUppercase", 2}, {u"Abbreviated", 3}, {u"AbbreviatedUppercase", 4}, {u"Full", 5})
