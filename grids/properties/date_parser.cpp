/*
 * Reads a date in one pass from left to right and puts it together at the end. Parse looks at the
 * next character and hands over to the reader for numbers, words or signs; each moves the shared
 * offset past what it took and returns false to give up the whole text. Plain numbers are only
 * collected, as their meaning depends on how many there are and whether a month name was found.
 * Make then assigns them in the order of the culture, fills gaps from today and checks the result.
 */
#include "grids/properties/date_parser.h"

#include "base/calendar.h"
#include "base/culture.h"
#include "base/text_comparison.h"
#include "base/unicode.h"

#include <algorithm>
#include <chrono>
#include <string>
#include <vector>

namespace veltramond::grids {
namespace {

class DateParser {
public:
    DateParser(std::u16string_view text, const base::DateTimeFormat& names) : text(text), names(names) {}

    std::optional<base::DateTime> Parse() {
        while (offset < text.size()) {
            char16_t unit = text[offset];
            bool isUnderstood = base::IsDigit(unit) ? ReadNumber() : base::IsLetter(unit) ? ReadWord() : SkipSign(unit);
            if (!isUnderstood) return std::nullopt;
        }
        return Make();
    }

private:
    // Moves on before it tests the sign; that does no harm, since a false result ends the parse.
    // Signs are skipped wherever they stand, so "5//3" reads like "5/3".
    bool SkipSign(char16_t unit) {
        ++offset;
        return std::u16string_view(u" /-.,\u00A0\u202F").find(unit) != std::u16string_view::npos ||
               names.dateSeparator.find(unit) != std::u16string::npos;
    }

    /// -1 for what is no number of a date.
    int TakeDigits() {
        size_t start = offset;
        int number = 0;
        for (; offset < text.size() && base::IsDigit(text[offset]); ++offset) {
            // A digit above u'9' belongs to another script, and the subtraction below would give
            // it a wrong value. A fifth digit fails too, which also keeps the number far from
            // overflow.
            if (text[offset] > u'9' || offset - start == 4) return -1;
            number = number * 10 + (text[offset] - u'0');
        }
        return offset > start ? number : -1;
    }

    // The sign after the number decides: with a colon it is an hour, otherwise a part of the date.
    // "14:30:05" fills hour, minute and second, while "14.30" gives two parts of a date. A fourth
    // part fails.
    bool ReadNumber() {
        size_t start = offset;
        int number = TakeDigits();
        if (number < 0) return false;
        auto isTimeSeparator = [&] { return offset < text.size() && text[offset] == u':'; };
        if (!isTimeSeparator()) {
            numbers.push_back({number, offset - start});
            return numbers.size() <= 3;
        }
        if (hour) return false;
        hour = number;
        for (int* part : {&minute, &second}) {
            if (!isTimeSeparator()) break;
            ++offset;
            *part = TakeDigits();
        }
        // TakeDigits gives -1 where no digit follows a colon, so "12:" fails here by its minute.
        // The last test refuses a third colon, as in "1:2:3:4".
        return *hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60 && !isTimeSeparator();
    }

    /// The longest name that stands here, as "mar." and "March" begin alike.
    template <class Names>
    int TakeName(const Names& candidates) {
        int found = -1;
        size_t length = 0;
        for (size_t i = 0; i < candidates.size(); ++i) {
            const std::u16string& name = candidates[i];
            // Only a longer name can replace the one found. As length starts at 0, this also
            // passes over empty names, which would otherwise match everywhere.
            if (name.size() <= length) continue;
            if (!base::EqualsText(text.substr(offset, name.size()), name, base::StringComparison::OrdinalIgnoreCase))
                continue;
            size_t end = offset + name.size();
            // The name must end where the word ends: "Mar" is not found in "Marble". A name that
            // ends in a sign, such as "mar.", may have a letter right after it.
            if (end < text.size() && base::IsLetter(text[end]) && base::IsLetter(name.back())) continue;
            found = static_cast<int>(i);
            length = name.size();
        }
        offset += length;
        return found;
    }

    // Tries months, then the halves of the day, then weekdays. A second month or half fails, while
    // a weekday is accepted and ignored, even if it does not fit the date.
    bool ReadWord() {
        for (const auto* months : {&names.monthNamesInDates, &names.monthNames, &names.abbreviatedMonthNames}) {
            int found = TakeName(*months);
            if (found < 0) continue;
            bool isFirst = !month;
            month = found + 1;
            return isFirst;
        }
        int half = TakeName(std::vector{names.amDesignator, names.pmDesignator});
        if (half >= 0) {
            bool isFirst = !isAfternoon;
            isAfternoon = half == 1;
            return isFirst;
        }
        if (TakeName(names.dayNames) >= 0 || TakeName(names.abbreviatedDayNames) >= 0) return true;
        // Between a day and a time that machines have written
        return text[offset++] == u'T' && numbers.size() == 3;
    }

    std::optional<base::DateTime> Make() const {
        // Catches empty text, a lone weekday and a lone half of the day.
        if (numbers.empty() && !month && !hour) return std::nullopt;
        auto today = base::LocalNow();
        int year = today.Year(), monthOfYear = month.value_or(today.Month()), day = today.Day();
        if (!numbers.empty() || month) {
            std::u16string order = u"yMd";
            // More than two digits in front can only be a year, so 2024-03-05 is read alike in all
            // cultures.
            bool beginsWithYear = !numbers.empty() && numbers[0].digitCount > 2;
            if (!beginsWithYear) order = DateOrder();
            // With the order dMy, "5 March" drops M and then y, so that 5 is the day; "5 March 24"
            // keeps d and y.
            if (month) std::erase(order, u'M');
            // Where one is missing, it is the year.
            if (numbers.size() < order.size()) std::erase(order, u'y');
            if (numbers.size() != order.size()) return std::nullopt;
            for (size_t i = 0; i < order.size(); ++i) {
                auto [number, digitCount] = numbers[i];
                // Up to two digits mean a year from 1950 to 2049: 49 gives 2049, and 50 gives
                // 1950.
                if (order[i] == u'y') year = digitCount > 2 ? number : number + (number < 50 ? 2000 : 1900);
                if (order[i] == u'M') monthOfYear = number;
                if (order[i] == u'd') day = number;
            }
        }
        using namespace std::chrono;
        // Refuses days that the calendar lacks, such as 30 February, before a DateTime is made of
        // them.
        bool isDay = year_month_day(std::chrono::year(year), std::chrono::month(monthOfYear), std::chrono::day(day)).ok();
        if (!isDay || year < 1) return std::nullopt;
        int hourOfDay = hour.value_or(0);
        if (isAfternoon) {
            if (!hour || hourOfDay < 1 || hourOfDay > 12) return std::nullopt;
            // 12 counts as 0 on this clock: 12 AM gives 0, 12 PM gives 12 and 3 PM gives 15.
            hourOfDay = hourOfDay % 12 + (*isAfternoon ? 12 : 0);
        }
        return base::DateTime(year, monthOfYear, day, hours(hourOfDay) + minutes(minute) + seconds(second));
    }

    // Keeps the first of each letter, so "dd.MM.yyyy" becomes "dMy".
    std::u16string DateOrder() const {
        std::u16string order;
        for (char16_t letter : names.shortDatePattern) {
            bool isPart = letter == u'd' || letter == u'M' || letter == u'y';
            if (isPart && order.find(letter) == order.npos) order += letter;
        }
        return order;
    }

    struct Number {
        int value;
        // Leading zeros count, so "0005" is a year of four digits and not 2005.
        size_t digitCount;
    };

    // Neither the text nor the names are copied. Both have to outlive the parser, which ParseDate
    // ensures by using it within one expression.
    std::u16string_view text;
    const base::DateTimeFormat& names;
    size_t offset = 0;
    std::vector<Number> numbers;
    std::optional<int> month, hour;
    int minute = 0, second = 0;
    std::optional<bool> isAfternoon;
};

}  // namespace

std::optional<base::DateTime> ParseDate(std::u16string_view text, const base::Culture& culture) {
    return DateParser(base::Trim(text), culture.Dates()).Parse();
}

}  // namespace veltramond::grids
