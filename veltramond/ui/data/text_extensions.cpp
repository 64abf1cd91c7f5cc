/*
 * Answers small questions about texts: what a day is called in a culture, whether a part or a
 * number stands at an index, and whether the group separators of a number are where the culture
 * puts them. The functions keep no state, and indexes count UTF-16 units.
 */
#include "veltramond/ui/data/text_extensions.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/unicode.h"

namespace veltramond::ui {

std::u16string DayOfWeekExtensions::ToString(base::DayOfWeek day, DayOfWeekFormatPattern pattern,
                                             const base::Culture& culture) {
    auto index = static_cast<size_t>(day);
    const auto& shortest = culture.Dates().shortestDayNames[index];
    const auto& abbreviated = culture.Dates().abbreviatedDayNames[index];
    switch (pattern) {
        case DayOfWeekFormatPattern::SingleLetter:
            return shortest.substr(0, 1);
        case DayOfWeekFormatPattern::Shortest:
            return shortest;
        case DayOfWeekFormatPattern::ShortestUppercase:
            return culture.ToUpper(shortest);
        case DayOfWeekFormatPattern::Abbreviated:
            return abbreviated;
        case DayOfWeekFormatPattern::AbbreviatedUppercase:
            return culture.ToUpper(abbreviated);
        // Full comes here, and so does a pattern outside the enumeration.
        default:
            return culture.Dates().dayNames[index];
    }
}

bool StringExtensions::IsSubstringAt(std::u16string_view text, std::u16string_view part, int index,
                                     base::StringComparison comparison) {
    // The sign is tested before the sum, because a negative index would wrap round when it is
    // added to an unsigned size.
    if (part.empty() || index < 0 || text.size() < index + part.size()) return false;
    return base::EqualsText(text.substr(index, part.size()), part, comparison);
}

bool StringExtensions::IsNumberAt(std::u16string_view text, int index) {
    if (index < 0 || index >= static_cast<int>(text.size())) return false;
    auto category = base::CategoryOf(text[index]);
    return category == base::UnicodeCategory::DecimalDigitNumber || category == base::UnicodeCategory::LetterNumber ||
           category == base::UnicodeCategory::OtherNumber;
}

// Counts the digits between separators. The first group size is that of the group next to the
// decimals, the last one that of the groups further left. With sizes 3 and 2, "12,34,567" has 2, 2
// and 3 digits and is in order. With size 3 and a point as separator, "2.05" ends with 2 digits
// and is stray.
bool StringExtensions::HasStraySeparator(std::u16string_view text, const base::Culture& culture) {
    const auto& signs = culture.Numbers();
    if (signs.groupSeparator.empty()) return false;
    char16_t group = signs.groupSeparator[0];
    // Any white space stands for any other, since people type a plain space where a culture has a
    // no-break space. In the same way a straight apostrophe stands for the curly one.
    auto isGroup = [&](char16_t unit) {
        return unit == group || (base::IsWhiteSpace(unit) && base::IsWhiteSpace(group)) ||
               (unit == u'\'' && group == u'\u2019');
    };
    bool hasSeparator = false;
    int digits = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (base::IsDigit(text[i])) {
            ++digits;
        } else if (isGroup(text[i]) && i + 1 < text.size() && base::IsDigit(text[i + 1])) {
            if (hasSeparator && digits != signs.groupSizes.back()) return true;
            // No number begins with "0,123" or "12345,678".
            if (!hasSeparator && (digits == 0 || digits > signs.groupSizes.front() || text[i - digits] == u'0')) return true;
            hasSeparator = true;
            digits = 0;
        } else if (digits > 0) {
            break;  // the decimals
        }
    }
    // The group next to the decimals is checked only here, as no separator follows it. A text
    // without separators is never stray.
    return hasSeparator && digits != signs.groupSizes.front();
}

}  // namespace veltramond::ui
