/*
 * Turns dates as people type them into fields, and fields into a DateTime. DateParser::Parse lets
 * a DateScanner go through the text once: month names, times and halves of the day are understood
 * on the spot, while bare numbers wait until the end, when the order of day, month and year tells
 * what they mean. If that makes no valid date, fixed patterns are tried: the given one, those of
 * the culture, then those of machines. MakeDate fills gaps from LocalNow and checks the ranges;
 * Parse uses it as its test, and ParseDate for the result.
 */
#include "veltramond/base/date_parser.h"

#include "veltramond/base/calendar.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/date_pattern_reader.h"
#include "veltramond/base/date_text.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <chrono>
#include <vector>

namespace veltramond::base {
namespace {

bool IsSame(std::u16string_view left, std::u16string_view right) {
    return EqualsText(left, right, StringComparison::OrdinalIgnoreCase);
}

std::u16string_view WithoutPoint(std::u16string_view name) {
    // For an empty name, or one of points only, the search gives npos, and adding one wraps to 0:
    // the result is empty.
    return name.substr(0, name.find_last_not_of(u'.') + 1);
}

/// A pattern's text that stands as it is: "de" of "d 'de' MMMM".
std::vector<std::u16string> WordsOf(std::u16string_view pattern) {
    std::vector<std::u16string> words(1);
    bool isQuoted = false;
    for (char16_t unit : pattern) {
        if (unit == u'\'') isQuoted = !isQuoted;
        // Outside quotes, letters up to "z" belong to the pattern's own language; a letter beyond
        // them stands for itself.
        if (IsLetter(unit) && (isQuoted || unit > u'z')) {
            words.back() += unit;
        } else if (!words.back().empty()) {
            words.emplace_back();
        }
    }
    std::erase(words, u"");
    return words;
}

}  // namespace

// --- Single fields

std::optional<int> DateParser::ParseNumber(std::u16string_view text) {
    // Eight digits at most, so that the number fits an int.
    if (text.empty() || text.size() > 8) return std::nullopt;
    int number = 0;
    for (char16_t unit : text) {
        if (!IsDigit(unit)) return std::nullopt;
        // The digits of a script stand side by side, and nine follow the zero.
        int digit = 0;
        while (unit > u'9' && digit < 9 && IsDigit(static_cast<char16_t>(unit - digit - 1))) ++digit;
        // The Arabic five, U+0665, has five digits of its script below it, so the count gives 5.
        number = number * 10 + (unit <= u'9' ? unit - u'0' : digit);
    }
    return number;
}

std::optional<int> DateParser::ParseYear(std::u16string_view digits) {
    auto year = ParseNumber(digits);
    if (!year || digits.size() > 2) return year;
    // "49" is 2049 and "50" is 1950. Three digits or more are taken as they stand.
    return *year < 50 ? 2000 + *year : 1900 + *year;
}

TimeSpan DateParser::ParseFraction(std::u16string_view digits) {
    int64_t ticks = 0;
    for (size_t i = 0; i < 7; ++i) {
        // Missing places count as zeros and those after the seventh are dropped: "25" gives
        // 2500000 ticks, a quarter of a second.
        ticks = ticks * 10 + (i < digits.size() ? ParseNumber(digits.substr(i, 1)).value_or(0) : 0);
    }
    return TimeSpan(ticks);
}

std::optional<int> DateParser::ParseMonth(std::u16string_view text) const {
    const auto& names = culture.Dates();
    auto word = WithoutPoint(text);
    // Without this, a text of points only would match any empty name in the tables.
    if (word.empty()) return std::nullopt;
    for (const auto* months : {&names.monthNames, &names.monthNamesInDates, &names.abbreviatedMonthNames}) {
        for (int i = 0; i < 12; ++i) {
            // "mar." and "mar" are one month.
            if (IsSame(WithoutPoint((*months)[i]), word)) return i + 1;
        }
    }
    return std::nullopt;
}

std::optional<bool> DateParser::ParseIsAfternoon(std::u16string_view text) const {
    const auto& names = culture.Dates();
    // An empty text would otherwise match a culture whose designator is empty.
    if (text.empty()) return std::nullopt;
    for (std::u16string_view name :
         {std::u16string_view(names.pmDesignator), std::u16string_view(u"PM"), std::u16string_view(u"P")}) {
        if (IsSame(name, text)) return true;
    }
    for (std::u16string_view name :
         {std::u16string_view(names.amDesignator), std::u16string_view(u"AM"), std::u16string_view(u"A")}) {
        if (IsSame(name, text)) return false;
    }
    return std::nullopt;
}

// "MM/dd/yyyy" gives "Mdy". A pattern that lacks one of the three parts, such as "MMMM d", gives
// way to the culture's short date, and that to "yMd".
std::u16string DateParser::OrderOf(std::u16string_view pattern) const {
    for (auto each : {pattern, std::u16string_view(culture.Dates().shortDatePattern)}) {
        std::u16string order;
        bool isQuoted = false;
        for (size_t i = 0; i < each.size(); ++i) {
            char16_t letter = each[i];
            if (letter == u'\'') isQuoted = !isQuoted;
            bool isName = each.substr(i).starts_with(u"ddd");
            // Three or more d are the name of a day and not its number. The index moves to the
            // last of them, and the loop steps past it.
            if (isName) i = std::min(each.find_first_not_of(u'd', i), each.size()) - 1;
            bool isPart = !isName && !isQuoted && (letter == u'd' || letter == u'M' || letter == u'y');
            if (isPart && order.find(letter) == order.npos) order += letter;
        }
        if (order.size() == 3) return order;
    }
    return u"yMd";
}

// --- Whole texts

/// Goes through a text once.
class DateScanner {
public:
    DateScanner(const DateParser& parser, std::u16string_view text)
        : names(parser.culture.Dates()), words(WordsOf(names.longDatePattern)), text(text) {}

    std::optional<DateFields> Read(std::u16string order) {
        while (offset < text.size()) {
            char16_t unit = text[offset];
            // Whatever is understood moves the offset on by at least one unit, so the loop ends.
            bool isUnderstood = IsDigit(unit) ? ReadNumber() : IsLetter(unit) ? ReadWord() : SkipSign(unit);
            if (!isUnderstood) return std::nullopt;
        }
        // Must come before the numbers are placed, or the 5 of "5 pm" would count as part of the
        // date.
        TakeHour();
        // Signs or the name of a day alone are no date.
        bool saysAnything = fields.hour || fields.month || !numbers.empty();
        return saysAnything && PlaceNumbers(std::move(order)) ? std::optional(fields) : std::nullopt;
    }

private:
    bool SkipSign(char16_t unit) {
        ++offset;
        return std::u16string_view(u" /-.,\u00A0\u202F\u200E\u200F").find(unit) != std::u16string_view::npos ||
               names.dateSeparator.find(unit) != std::u16string::npos;
    }

    std::u16string_view TakeDigits() {
        size_t start = offset;
        while (offset < text.size() && IsDigit(text[offset])) ++offset;
        return text.substr(start, offset - start);
    }

    // Called with the offset just behind a number. A colon before a digit means a time in any
    // culture; the culture's own separator does so only once the date is complete.
    bool IsTimeAhead() const {
        if (offset + 1 >= text.size() || !IsDigit(text[offset + 1])) return false;
        if (text[offset] == u':') return true;
        // "5.3.2021 14.30"
        size_t count = numbers.size() + (fields.month ? 1 : 0);
        // In "5.3.2021 14.30" the count is 0 and 1 at the first two points, which therefore part
        // the date, and 3 at the last.
        return count == 3 && !fields.hour && names.timeSeparator == text.substr(offset, 1);
    }

    bool ReadNumber() {
        auto digits = TakeDigits();
        if (!IsTimeAhead()) {
            numbers.push_back(digits);
            return true;
        }
        // A text holds one time only.
        if (fields.hour) return false;
        char16_t separator = text[offset];
        fields.hour = DateParser::ParseNumber(digits);
        for (auto* part : {&fields.minute, &fields.second}) {
            if (offset >= text.size() || text[offset] != separator) break;
            ++offset;
            *part = DateParser::ParseNumber(TakeDigits());
            // A separator without digits behind it, as in "14:30:", is refused. Whether the
            // numbers are in range is left to MakeDate.
            if (!*part) return false;
        }
        bool hasFraction = fields.second && offset + 1 < text.size() && IsDigit(text[offset + 1]) &&
                           (text[offset] == u'.' || text[offset] == u',');
        if (hasFraction) {
            ++offset;
            fields.fraction = DateParser::ParseFraction(TakeDigits());
        }
        // A colon that is left over means more parts than hour, minute and second.
        return fields.hour && (offset >= text.size() || text[offset] != u':');
    }

    /// The longest name that stands here, by its place; with and without its point.
    template <class Names>
    int TakeName(const Names& candidates) {
        int found = -1;
        size_t length = 0;
        for (size_t i = 0; i < std::size(candidates); ++i) {
            for (std::u16string_view name : {std::u16string_view(candidates[i]), WithoutPoint(candidates[i])}) {
                // Empty names never pass, as the length starts at 0. Of two equally long names the
                // earlier one stays.
                if (name.size() <= length || !IsSame(text.substr(offset, name.size()), name)) continue;
                size_t end = offset + name.size();
                // Keeps "May" from matching the start of "Mayor". A name that ends in a point
                // needs no such check.
                bool isWhole = end >= text.size() || !IsLetter(text[end]) || !IsLetter(name.back());
                // Scripts without blanks
                if (!isWhole && name.back() < 0x2E80) continue;
                found = static_cast<int>(i);
                length = name.size();
            }
        }
        // Without a match the length is 0 and the offset stays, so that the caller can try its
        // next table.
        offset += length;
        return found;
    }

    bool ReadWord() {
        // Months go before days: a short form that is both in some language is read as the month.
        for (const auto* months : {&names.monthNamesInDates, &names.monthNames, &names.abbreviatedMonthNames}) {
            int found = TakeName(*months);
            if (found < 0) continue;
            bool isFirst = !fields.month;
            fields.month = found + 1;
            // A second month name makes the text fail.
            return isFirst;
        }
        if (TakeName(words) >= 0) return true;
        const std::u16string halves[] = {names.amDesignator, names.pmDesignator, u"AM", u"PM", u"A", u"P"};
        // Morning and afternoon alternate in the list, so an odd place is the afternoon. As the
        // longest name wins, "AM" is not read as "A".
        if (int half = TakeName(halves); half >= 0) return ReadHalf(half % 2 == 1);
        // Names of days are passed over and not compared with the date.
        if (TakeName(names.dayNames) >= 0 || TakeName(names.abbreviatedDayNames) >= 0) return true;
        // Between a day and a time that machines have written
        return text[offset++] == u'T' && numbers.size() == 3;
    }

    bool ReadHalf(bool isAfternoon) {
        if (fields.isAfternoon) return false;
        fields.isAfternoon = isAfternoon;
        // Marks which number stands directly before the half of the day, for TakeHour.
        numbersBeforeHalf = numbers.size();
        return true;
    }

    /// "5 pm"
    void TakeHour() {
        if (fields.hour || !fields.isAfternoon || numbersBeforeHalf == 0) return;
        // In "5 pm 3/4" one number came before the half, so element 0 is the hour, and 3 and 4
        // remain for the date.
        auto place = numbers.begin() + static_cast<ptrdiff_t>(numbersBeforeHalf - 1);
        fields.hour = DateParser::ParseNumber(*place);
        numbers.erase(place);
    }

    /// Which number is the day, which the month, which the year.
    bool PlaceNumbers(std::u16string order) {
        // The name has settled the month, so the numbers can only be day and year.
        if (fields.month) std::erase(order, u'M');
        if (numbers.empty()) return true;
        auto isYear = [](std::u16string_view number) { return number.size() > 2; };
        bool isOneMissing = numbers.size() + 1 == order.size();
        // "3/2021" lacks the day, "3/4" the year. MakeDate fills in the first of the month or the
        // current year.
        if (isOneMissing) std::erase(order, std::ranges::any_of(numbers, isYear) ? u'd' : u'y');
        if (numbers.size() != order.size()) return false;
        // A year that shows itself stands where it is, whatever the order.
        auto year = std::ranges::find_if(numbers, isYear);
        if (year != numbers.end()) {
            std::erase(order, u'y');
            order.insert(order.begin() + (year - numbers.begin()), u'y');
            // After a leading year come month and day in any culture: "2021-03-05" is the fifth of
            // March even where the order is "dMy".
            if (year == numbers.begin() && order.size() == 3) order = u"yMd";
        }
        for (size_t i = 0; i < numbers.size(); ++i) {
            auto& field = order[i] == u'y' ? fields.year : order[i] == u'M' ? fields.month : fields.day;
            field = order[i] == u'y' ? DateParser::ParseYear(numbers[i]) : DateParser::ParseNumber(numbers[i]);
            if (!field) return false;
        }
        return true;
    }

    // Declared before words, which the constructor builds from it. It refers to the culture's own
    // table, and text to the caller's, so a scanner must not outlive either.
    const DateTimeFormat& names;
    std::vector<std::u16string> words;
    std::u16string_view text;
    size_t offset = 0;
    std::vector<std::u16string_view> numbers;
    size_t numbersBeforeHalf = 0;
    DateFields fields;
};

std::optional<DateFields> DateParser::Parse(std::u16string_view text, std::u16string_view pattern) const {
    text = Trim(text);
    auto scanned = DateScanner(*this, text).Read(OrderOf(pattern));
    if (scanned && MakeDate(*scanned)) return scanned;
    // What is written in no way that people type
    auto read = [&](std::u16string_view written, const Culture& writer) {
        auto fields = ReadDateByPattern(text, written, writer.Dates());
        // Fields that make no date count as not read, and the next pattern gets its turn.
        return fields && MakeDate(*fields) ? fields : std::nullopt;
    };
    if (auto fields = pattern.empty() ? std::nullopt : read(pattern, culture)) return fields;
    for (char16_t letter : std::u16string_view(u"GgFfDdTt"))
        if (auto fields = read(DatePatternOf(letter, culture), culture)) return fields;
    const Culture& machines = Culture::Invariant();
    for (char16_t letter : std::u16string_view(u"ORus")) {
        auto fields = read(DatePatternOf(letter, machines) + (letter == u's' ? u"K" : u""), machines);
        if (!fields) continue;
        // Both forms are written in UTC by definition.
        if (letter == u'R' || letter == u'u') fields->kind = DateTimeKind::Utc;
        return fields;
    }
    // May hold fields that make no date, such as a day 31 in April; a caller has to ask MakeDate.
    return scanned;
}

std::optional<DateTime> MakeDate(const DateFields& fields) {
    int hour = fields.hour.value_or(0);
    if (fields.isAfternoon) {
        // "14:30 pm" says the same twice.
        bool isTwelveHours = hour >= 1 && hour <= 12;
        // A half of the day needs an hour. "14 am" and "0 pm" contradict themselves, while "14 pm"
        // stays 14.
        if (!fields.hour || (!isTwelveHours && (hour == 0 || !*fields.isAfternoon))) return std::nullopt;
        // 12 am becomes 0, 12 pm stays 12, and 5 pm becomes 17.
        if (isTwelveHours) hour = hour % 12 + (*fields.isAfternoon ? 12 : 0);
    }
    int minute = fields.minute.value_or(0);
    int second = fields.second.value_or(0);
    if (hour > 23 || minute > 59 || second > 59) return std::nullopt;

    // A time alone means today. Once any part of a date is given, a missing month or day is 1 and
    // a missing year the current one: "March 2021" is its first day.
    bool hasDate = fields.year || fields.month || fields.day;
    DateTime today = LocalNow();
    using namespace std::chrono;
    int year = fields.year.value_or(today.Year());
    auto month = static_cast<unsigned>(fields.month.value_or(hasDate ? 1 : today.Month()));
    auto day = static_cast<unsigned>(fields.day.value_or(hasDate ? 1 : today.Day()));
    // The limits come before the chrono types, which hold month and day in a small integer and
    // could turn a large number into a valid one. What they let through, such as 30 February or a
    // day 0, fails in ok().
    bool isDay = year >= 1 && year <= 9999 && month <= 12 && day <= 31 &&
                 year_month_day(std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)).ok();
    if (!isDay) return std::nullopt;
    return DateTime(year, static_cast<int>(month), static_cast<int>(day),
                    hours(hour) + minutes(minute) + seconds(second) + fields.fraction, fields.kind);
}

std::optional<DateTime> ParseDate(std::u16string_view text, const Culture& culture) {
    auto fields = DateParser(culture).Parse(text);
    return fields ? MakeDate(*fields) : std::nullopt;
}

}  // namespace veltramond::base
