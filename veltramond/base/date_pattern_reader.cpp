/*
 * Walks through a pattern from left to right and takes the matching piece of the text from the
 * front for each part of it. Numbers and names found on the way go into one set of fields, and the
 * first part that does not fit ends the reading with none. What is left of the text shrinks with
 * each step, so a reader serves for a single call. A text counts as read when nothing but blanks
 * remains after the last part.
 */
#include "veltramond/base/date_pattern_reader.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"

#include <algorithm>

namespace veltramond::base {
namespace {

class PatternReader {
public:
    PatternReader(std::u16string_view text, const DateTimeFormat& names) : rest(text), names(names) {}

    std::optional<DateFields> Read(std::u16string_view pattern) {
        for (size_t i = 0; i < pattern.size();) {
            char16_t unit = pattern[i];
            size_t end = i + 1;
            bool isRead = false;
            if (unit == u'\'' || unit == u'"') {
                // Without a closing mark the remaining pattern is the text; the end then lies past
                // the pattern and the loop stops.
                size_t last = std::min(pattern.find(unit, end), pattern.size());
                isRead = TakeText(pattern.substr(end, last - end));
                end = last + 1;
            } else if (unit == u'\\' && end < pattern.size()) {
                isRead = TakeText(pattern.substr(end++, 1));
            } else {
                // A run of one letter is one part: "yyyy" arrives as a "y" of length 4.
                end = std::min(pattern.find_first_not_of(unit, i), pattern.size());
                isRead = TakePart(unit, end - i);
            }
            if (!isRead) return std::nullopt;
            i = end;
        }
        SkipBlanks();
        return rest.empty() ? std::optional(fields) : std::nullopt;
    }

private:
    bool TakePart(char16_t letter, size_t length) {
        switch (letter) {
            case u'd':
                // The long names go first, since "Mon" would also match the start of "Monday" and
                // leave "day" behind. The weekday is taken from the text but not kept.
                return length < 3 ? TakeNumber(fields.day) : TakeName(names.dayNames) || TakeName(names.abbreviatedDayNames);
            case u'M':
                if (length < 3) return TakeNumber(fields.month);
                for (const auto* months : {&names.monthNamesInDates, &names.monthNames, &names.abbreviatedMonthNames})
                    if (auto month = TakeName(*months)) return fields.month = *month + 1, true;
                return false;
            case u'y':
                // Takes up to four digits whatever the length of the part, so "yy" reads "2021" as
                // well as "21".
                fields.year = DateParser::ParseYear(TakeDigits(4));
                return fields.year.has_value();
            case u'H':
            case u'h':
                return TakeNumber(fields.hour);
            case u'm':
                return TakeNumber(fields.minute);
            case u's':
                return TakeNumber(fields.second);
            case u'f':
            case u'F':
                // Fewer digits than the pattern has, even none, are no failure here.
                fields.fraction = DateParser::ParseFraction(TakeDigits(length));
                return true;
            case u't': {
                const std::u16string halves[] = {names.amDesignator, names.pmDesignator};
                auto half = TakeName(halves);
                // The order of the two names above matters: place 1 is the afternoon.
                if (half) fields.isAfternoon = *half == 1;
                return half.has_value();
            }
            case u'K':
                // The "Z" may be missing; the kind then stays as it was.
                if (TakeText(u"Z")) fields.kind = DateTimeKind::Utc;
                return true;
            case u'g':
                return TakeText(names.eraName);
            case u'/':
                return TakeText(names.dateSeparator);
            case u':':
                return TakeText(names.timeSeparator);
            case u'%':
                return true;
            default:
                return TakeText(std::u16string(length, letter));
        }
    }

    void SkipBlanks() {
        while (!rest.empty() && IsWhiteSpace(rest.front())) rest.remove_prefix(1);
    }
    std::u16string_view TakeDigits(size_t most) {
        SkipBlanks();
        size_t count = 0;
        while (count < std::min(most, rest.size()) && IsDigit(rest[count])) ++count;
        auto digits = rest.substr(0, count);
        rest.remove_prefix(count);
        return digits;
    }
    bool TakeNumber(std::optional<int>& field) {
        // Two digits at most, so that parts without a separator come apart: "1430" read by "HHmm"
        // gives 14 and 30.
        field = DateParser::ParseNumber(TakeDigits(2));
        return field.has_value();
    }
    bool TakeText(std::u16string_view expected) {
        expected = Trim(expected);
        SkipBlanks();
        // Near the end of the text the piece is shorter than what is expected and so does not
        // match.
        if (!EqualsText(rest.substr(0, expected.size()), expected, StringComparison::OrdinalIgnoreCase)) return false;
        rest.remove_prefix(expected.size());
        return true;
    }
    /// The place of the longest name that stands here.
    template <class Names>
    std::optional<int> TakeName(const Names& candidates) {
        SkipBlanks();
        std::optional<int> found;
        size_t length = 0;
        for (size_t i = 0; i < std::size(candidates); ++i) {
            const std::u16string& name = candidates[i];
            bool isHere = EqualsText(rest.substr(0, name.size()), name, StringComparison::OrdinalIgnoreCase);
            // Among names that begin alike the longer wins: with "1" and "12" in the list, the
            // text "12" first matches "1", then "12" replaces it. An empty name is passed over,
            // because the length starts at 0.
            if (!isHere || name.size() <= length) continue;
            found = static_cast<int>(i);
            length = name.size();
        }
        // If no name was found, the length is 0 and the text stays where it is, so the caller can
        // try the next list.
        rest.remove_prefix(length);
        return found;
    }

    std::u16string_view rest;
    const DateTimeFormat& names;
    DateFields fields;
};

}  // namespace

std::optional<DateFields> ReadDateByPattern(std::u16string_view text, std::u16string_view pattern,
                                            const DateTimeFormat& names) {
    return PatternReader(text, names).Read(pattern);
}

}  // namespace veltramond::base
