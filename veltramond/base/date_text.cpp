/*
 * Writes dates as text in two steps: a single letter is first turned into a full pattern, and a
 * writer then goes through the pattern run by run. Quoted and escaped pieces are copied, while
 * each run of a letter becomes a number, a name or a separator. All pieces are appended to one
 * text, and the fraction of a second may take back a point already written there. Names and
 * separators come from the culture, or from the invariant one for the letters that machines read.
 */
#include "veltramond/base/date_text.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"

#include <algorithm>
#include <ctime>

namespace veltramond::base {
namespace {

// Fills up with zeros but does not cut: 7 in width 2 gives "07", 2021 in width 2 stays "2021".
std::u16string Padded(int64_t number, size_t width) {
    auto text = ToText(number);
    if (text.size() < width) text.insert(0, width - text.size(), u'0');
    return text;
}

/// The distance of the date's clock from that of Greenwich.
std::chrono::minutes OffsetOf(const DateTime& date) {
    // Any other kind, Unspecified too, is taken as a time on the local clock.
    if (date.Kind() == DateTimeKind::Utc) return {};
    tm parts{};
    parts.tm_year = date.Year() - 1900;
    parts.tm_mon = date.Month() - 1;
    parts.tm_mday = date.Day();
    // The whole time of day goes in as minutes, 14:30 as 870; mktime spreads them over hours and
    // minutes.
    parts.tm_min = static_cast<int>(date.TimeOfDay() / std::chrono::minutes(1));
    // A negative value lets mktime find out whether daylight saving time holds on that day.
    parts.tm_isdst = -1;
    mktime(&parts);
    // Filled in by mktime, in seconds east of Greenwich.
    return std::chrono::minutes(parts.tm_gmtoff / 60);
}

// One letter gives the hours, two give them with two digits, three or more add the minutes. An
// offset of -210 minutes becomes "-3", "-03" or "-03:30".
std::u16string WriteOffset(const DateTime& date, size_t length) {
    auto offset = OffsetOf(date);
    // The sign is written on its own, so hours and minutes are computed from the bare distance.
    auto distance = std::chrono::abs(offset);
    std::u16string text = offset.count() < 0 ? u"-" : u"+";
    text += Padded(distance / std::chrono::hours(1), length == 1 ? 1 : 2);
    return length < 3 ? text : text + u":" + Padded(distance.count() % 60, 2);
}

/// Seven digits of the second, cut to a length. The capital letter leaves out zeros at the end.
std::u16string WriteFraction(const DateTime& date, size_t length, bool isTrimmed) {
    // A tick is a ten-millionth of a second. 520,000 ticks give "0520000", of which a length of 3
    // keeps "052"; the rest is cut off, not rounded.
    auto digits = Padded(date.TimeOfDay().count() % 10'000'000, 7).substr(0, length);
    // For zeros alone the search gives npos, and adding 1 wraps to 0, which leaves an empty text.
    if (isTrimmed) digits.resize(digits.find_last_not_of(u'0') + 1);
    return digits;
}

class PatternWriter {
public:
    // Date, pattern and names are not copied and must outlive the writer.
    PatternWriter(const DateTime& date, std::u16string_view pattern, const DateTimeFormat& names)
        : date(date), pattern(pattern), names(names) {}

    std::u16string Write() {
        for (size_t i = 0; i < pattern.size();) {
            char16_t unit = pattern[i];
            if (unit == u'\'' || unit == u'"') {
                size_t end = pattern.find(unit, i + 1);
                if (end == pattern.npos) throw FormatException(u"A quotation mark is missing in a format for dates.");
                // A quotation mark of the other sort inside is copied like any other character.
                text += pattern.substr(i + 1, end - i - 1);
                i = end + 1;
            } else if (unit == u'\\' && i + 1 < pattern.size()) {
                text += pattern[i + 1];
                i += 2;
            } else {
                size_t end = std::min(pattern.find_first_not_of(unit, i), pattern.size());
                WritePart(unit, end - i);
                i = end;
            }
        }
        // The text is moved out, so a writer writes once.
        return std::move(text);
    }

private:
    void WritePart(char16_t letter, size_t length) {
        auto timeOfDay = date.TimeOfDay();
        int hour = static_cast<int>(timeOfDay / std::chrono::hours(1));
        switch (letter) {
            case u'd':
                // The day of the week serves as an index, so the lists of names have to begin with
                // Sunday.
                text += length < 3    ? Padded(date.Day(), length)
                        : length == 3 ? names.abbreviatedDayNames[static_cast<int>(date.DayOfWeek())]
                                      : names.dayNames[static_cast<int>(date.DayOfWeek())];
                break;
            case u'M':
                text += length < 3    ? Padded(date.Month(), length)
                        : length == 3 ? names.abbreviatedMonthNames[date.Month() - 1]
                                      : MonthName();
                break;
            case u'y':
                // Up to two letters write the year within its century: 2005 is "5" for "y" and
                // "05" for "yy". Longer parts write the full year, filled up with zeros.
                text += Padded(length < 3 ? date.Year() % 100 : date.Year(), length);
                break;
            case u'g':
                text += names.eraName;
                break;
            case u'H':
                text += Padded(hour, std::min<size_t>(length, 2));
                break;
            case u'h':
                // Turns 0 to 23 into 12, 1 to 11, 12, 1 to 11: hour 0 gives 11 % 12 + 1 = 12, and
                // hour 13 gives 24 % 12 + 1 = 1.
                text += Padded((hour + 11) % 12 + 1, std::min<size_t>(length, 2));
                break;
            case u'm':
                text += Padded(timeOfDay / std::chrono::minutes(1) % 60, std::min<size_t>(length, 2));
                break;
            case u's':
                text += Padded(timeOfDay / std::chrono::seconds(1) % 60, std::min<size_t>(length, 2));
                break;
            case u'f':
            case u'F':
                WriteFractionPart(length, letter == u'F');
                break;
            case u't': {
                const auto& designator = hour < 12 ? names.amDesignator : names.pmDesignator;
                text += length == 1 ? designator.substr(0, 1) : designator;
                break;
            }
            case u'K':
                // A date of Unspecified kind gets neither "Z" nor an offset.
                if (date.Kind() == DateTimeKind::Utc) text += u'Z';
                if (date.Kind() == DateTimeKind::Local) text += WriteOffset(date, 3);
                break;
            case u'z':
                text += WriteOffset(date, length);
                break;
            case u'/':
                for (size_t i = 0; i < length; ++i) text += names.dateSeparator;
                break;
            case u':':
                for (size_t i = 0; i < length; ++i) text += names.timeSeparator;
                break;
            // Writes nothing. It makes a format longer than one character, so that "%d" is the day
            // and not the short date.
            case u'%':
                break;
            default:
                text.append(length, letter);
        }
    }

    void WriteFractionPart(size_t length, bool isTrimmed) {
        if (length > 7) throw FormatException(u"A second has seven decimals at most.");
        auto digits = WriteFraction(date, length, isTrimmed);
        // Where nothing is left, the point in front goes too.
        if (digits.empty() && text.ends_with(u'.')) text.pop_back();
        text += digits;
    }

    /// Many languages bend it next to a day.
    const std::u16string& MonthName() const {
        bool hasDay = false;
        bool isQuoted = false;
        // Looks through the whole pattern, not just the part before the month, since the day may
        // stand on either side: "d MMMM" and "MMMM d" both count.
        for (size_t i = 0; i < pattern.size();) {
            size_t end = std::min(pattern.find_first_not_of(pattern[i], i), pattern.size());
            // An even run of marks opens and closes again, so it leaves the state unchanged.
            if (pattern[i] == u'\'') isQuoted ^= (end - i) % 2 == 1;
            // Three or more letters are the name of a weekday, which does not count as a day here.
            hasDay |= !isQuoted && pattern[i] == u'd' && end - i < 3;
            i = end;
        }
        return (hasDay ? names.monthNamesInDates : names.monthNames)[date.Month() - 1];
    }

    const DateTime& date;
    std::u16string_view pattern;
    const DateTimeFormat& names;
    std::u16string text;
};

}  // namespace

std::u16string DatePatternOf(char16_t letter, const Culture& culture) {
    const auto& names = culture.Dates();
    switch (letter) {
        case u'd':
            return names.shortDatePattern;
        case u'D':
            return names.longDatePattern;
        case u't':
            return names.shortTimePattern;
        case u'T':
            return names.longTimePattern;
        case u'f':
            return names.longDatePattern + u" " + names.shortTimePattern;
        case u'F':
            return names.longDatePattern + u" " + names.longTimePattern;
        case u'g':
            return names.shortDatePattern + u" " + names.shortTimePattern;
        case u'G':
            return names.shortDatePattern + u" " + names.longTimePattern;
        case u'm':
        case u'M':
            return names.monthDayPattern;
        case u'y':
        case u'Y':
            return names.yearMonthPattern;
        case u'o':
        case u'O':
            // The separators are quoted, since bare "/" and ":" would be replaced by those of the
            // culture.
            return u"yyyy'-'MM'-'dd'T'HH':'mm':'ss'.'fffffffK";
        case u'r':
        case u'R':
            // "GMT" here, like the "Z" of the "u" form, is quoted text: the time is written as it
            // stands, without conversion.
            return u"ddd, dd MMM yyyy HH':'mm':'ss 'GMT'";
        case u's':
            return u"yyyy'-'MM'-'dd'T'HH':'mm':'ss";
        case u'u':
            return u"yyyy'-'MM'-'dd HH':'mm':'ss'Z'";
        default:
            throw FormatException(u"\"" + std::u16string(1, letter) + u"\" is no format for dates.");
    }
}

std::u16string FormatDate(const DateTime& date, std::u16string_view format, const Culture& culture) {
    // The length decides: "M" alone is the form for month and day, while "MM" is the month as two
    // digits.
    if (format.size() > 1) return PatternWriter(date, format, culture.Dates()).Write();
    char16_t letter = format.empty() ? u'G' : format[0];
    // What machines read is the same everywhere.
    bool isForMachines = std::u16string_view(u"oOrRsu").find(letter) != std::u16string_view::npos;
    const DateTimeFormat& names = (isForMachines ? Culture::Invariant() : culture).Dates();
    // Kept in a variable because the writer holds just a view of it. For the machine letters the
    // pattern is the same whatever culture is passed.
    auto pattern = DatePatternOf(letter, culture);
    return PatternWriter(date, pattern, names).Write();
}

}  // namespace veltramond::base
