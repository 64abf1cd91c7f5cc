/*
 * Turns date formats into editable parts, finds those parts in text, steps them up and down, and
 * does the calendar arithmetic for month, year, decade and century views. A format first goes
 * through GetResolvedFormat, which makes a full pattern of a single letter; GenerateParts then
 * splits that pattern into date parts and literals. Text goes the other way through
 * DateTimeParser, which calls back into the parts' TryParseText. A spin request reaches
 * ApplyIncrementalChange, which picks unit and step and leaves wrapping and limits to Increment.
 * The helpers keep no state of their own, but text and formats depend on the current culture.
 */
#include "veltramond/editboxes/values/date_time_helper.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/date_text.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editboxes/values/date_time_parser.h"
#include "veltramond/editboxes/values/format_scanner.h"
#include "veltramond/ui/data/text_extensions.h"

#include <algorithm>

namespace veltramond::editboxes {

using base::DateTime;
using base::TimeSpan;

const DateTime DateTimeHelper::DefaultMinDateTime(1753, 1, 1);
const DateTime DateTimeHelper::DefaultMaxDateTime(9899, 12, 31);

// --- Formats

std::u16string DateTimeHelper::GetResolvedFormat(std::u16string_view format) {
    // Blank input stands for the default format. Anything longer than one character counts as a
    // finished pattern and is returned without its outer blanks, so "%d" is the bare day number
    // while "d" is looked up as an alias.
    auto trimmed = base::Trim(format);
    if (trimmed.empty()) trimmed = DefaultFormat;
    if (trimmed.size() > 1) return std::u16string(trimmed);
    if (std::u16string_view(u"dDfFgGmMoOrRstTuUyY").find(trimmed[0]) == std::u16string_view::npos) {
        throw base::FormatException(u"Invalid format alias character specified");
    }
    // The box keeps the time as it is, also where others would turn it into universal time.
    char16_t letter = trimmed[0] == u'U' ? u'F' : trimmed[0];
    return base::DatePatternOf(letter, base::Culture::Current());
}

bool DateTimeHelper::IsFormat(const Value& format) {
    try {
        // The resolved pattern is dropped; what counts is whether resolving throws. Exceptions
        // other than FormatException pass through to the caller.
        GetResolvedFormat(format.As<std::u16string>());
        return true;
    } catch (const base::FormatException&) {
        return false;
    }
}

PartList DateTimeHelper::GenerateParts(std::u16string_view resolvedFormat) {
    using enum DateTimeField;
    const auto& dates = base::Culture::Current().Dates();
    PartList parts;
    FormatScanner scanner(resolvedFormat);
    while (scanner.Next()) {
        if (!scanner.IsToken(u"dtghHmMsfFKy")) {
            std::u16string literal = scanner.Literal();
            // Unquoted "/" and ":" are placeholders for the culture's separators. Quoted ones stay
            // as they are written.
            if (!scanner.IsQuoted() && literal == u"/") literal = dates.dateSeparator;
            if (!scanner.IsQuoted() && literal == u":") literal = dates.timeSeparator;
            AppendLiteral(parts, literal);
            continue;
        }
        char16_t letter = scanner.Letter();
        // The most letters that one part may take; for letters not named here the run has no
        // limit.
        int longest = letter == u'M' ? 4 : letter == u'f' || letter == u'F' ? 7 : letter == u'K' ? 1 : INT_MAX;
        auto token = scanner.TakeToken(longest);
        // The letter y has no line of its own below and keeps this starting value.
        DateTimeField field = Year;
        // "ddd" and "dddd" are names of days, "d", "dd" and "%d" are day numbers. The test for the
        // percent sign keeps it from being counted as a third letter.
        if (letter == u'd') field = token.size() > 2 && token[0] != u'%' ? DayOfWeek : Day;
        if (letter == u't') field = Designator;
        if (letter == u'g') field = Era;
        if (letter == u'h' || letter == u'H') field = Hour;
        if (letter == u'm') field = Minute;
        if (letter == u'M') field = Month;
        if (letter == u's') field = Second;
        if (letter == u'f' || letter == u'F') field = Milliseconds;
        if (letter == u'K') field = TimeZone;
        auto part = std::make_unique<DateTimePart>(field);
        part->SetFormat(token);
        parts.push_back(std::move(part));
    }
    return parts;
}

std::u16string DateTimeHelper::ConvertToString(const DateTime& value, std::u16string_view resolvedFormat) {
    return base::FormatDate(value, resolvedFormat, base::Culture::Current());
}

std::optional<DateTime> DateTimeHelper::TryConvertFromString(std::u16string_view text, std::u16string_view resolvedFormat,
                                                             const std::optional<DateTime>& known) {
    return DateTimeParser(resolvedFormat, known).Parse(text);
}

// --- Parts

std::u16string DateTimePart::CoerceFormat(std::u16string_view value) const {
    // Cuts the format down to what the field can write, for example "ffffff" to "fff". A single
    // letter gets a percent sign, as GetResolvedFormat would otherwise take it for an alias: "d"
    // becomes "%d".
    std::u16string token(value);
    std::erase(token, u'%');
    auto atMost = [&](size_t count) { return token.substr(0, count); };
    switch (field) {
        case DateTimeField::Year:
            token = atMost(5);
            break;
        case DateTimeField::Month:
        case DateTimeField::DayOfWeek:
            token = atMost(4);
            break;
        case DateTimeField::Milliseconds:
            token = atMost(3);
            break;
        case DateTimeField::TimeZone:
            token = u"K";
            break;
        default:
            token = atMost(2);
    }
    return token.size() == 1 ? u"%" + token : token;
}

std::optional<int> DateTimePart::FindDigits(std::u16string_view text, int startOffset, int minimum, int maximum) {
    // The result is the offset behind the digits, not their number. With "12345", offset 0 and
    // limits 1 and 2 it is 2, and the remaining digits are left for the next part. A minimum of 0
    // also succeeds without digits and returns the start.
    int end = startOffset;
    while (end - startOffset < maximum && ui::StringExtensions::IsNumberAt(text, end)) ++end;
    return end - startOffset >= minimum ? std::optional(end) : std::nullopt;
}

namespace {

// Returns the end of the longest name that stands at the offset, so the order of the list does not
// matter.
template <class Names>
std::optional<int> FindName(std::u16string_view text, int startOffset, const Names& names) {
    std::optional<int> end;
    for (const std::u16string& name : names) {
        bool isHere =
            ui::StringExtensions::IsSubstringAt(text, name, startOffset, base::StringComparison::OrdinalIgnoreCase);
        // Of "April" and "Apr", the one that is there
        if (isHere) end = std::max(end.value_or(0), startOffset + static_cast<int>(name.size()));
    }
    return end;
}

/// "Z", "+2", "+02:30", or nothing at all.
std::optional<int> FindTimeZone(std::u16string_view text, int startOffset) {
    // At the end of the text the sign is a null character, which leads to the empty but successful
    // match below.
    char16_t sign = startOffset < static_cast<int>(text.size()) ? text[startOffset] : u'\0';
    if (sign == u'Z') return startOffset + 1;
    if (sign != u'+' && sign != u'-') return startOffset;
    // Up to four digits, so that "+0230" is read in one go. In "+02:30" the digits end at the
    // colon, and the minutes are read separately; a colon without a digit after it fails.
    auto hours = DateTimePart::FindDigits(text, startOffset + 1, 1, 4);
    if (!hours || *hours >= static_cast<int>(text.size()) || text[*hours] != u':') return hours;
    return DateTimePart::FindDigits(text, *hours + 1, 1, 2);
}

}  // namespace

std::optional<int> DateTimePart::TryParseText(const PartList&, std::u16string_view text, int startOffset,
                                              const base::Culture& culture) const {
    const auto& dates = culture.Dates();
    const auto& format = Format();
    // The number of letters without the percent sign, which decides how many digits or which names
    // are accepted. The result is the end offset of the match: the start offset means that the
    // part is there but empty, and no value means that it does not fit.
    int count = static_cast<int>(format.size()) - (format.starts_with(u'%') ? 1 : 0);
    int shortest = count == 1 ? 1 : count;
    switch (field) {
        case DateTimeField::Year:
            // "y" takes one or two digits, "yy" exactly two, "yyy" three or four, "yyyy" four.
            return FindDigits(text, startOffset, shortest, count == 1 ? 2 : count == 3 ? 4 : count);
        case DateTimeField::Month: {
            // A numeric month may also be typed as a name: if "M" or "MM" finds no digits, the
            // search goes on among the abbreviated names.
            auto digits = count <= 2 ? FindDigits(text, startOffset, shortest, 2) : std::nullopt;
            if (digits) return digits;
            if (count < 4) return FindName(text, startOffset, dates.abbreviatedMonthNames);
            // The plain month names get their turn when none of the names used within dates fits.
            auto name = FindName(text, startOffset, dates.monthNamesInDates);
            return name ? name : FindName(text, startOffset, dates.monthNames);
        }
        case DateTimeField::DayOfWeek:
            return FindName(text, startOffset, count == 4 ? dates.dayNames : dates.abbreviatedDayNames);
        case DateTimeField::Milliseconds:
            // "F" also accepts no digits at all, while "f" needs as many as it has letters. Both
            // take up to seven, more than the three letters that CoerceFormat leaves.
            return FindDigits(text, startOffset, format.find(u'F') != format.npos ? 0 : count, 7);
        case DateTimeField::Designator: {
            // Where the culture lacks one of the two designators, the part matches nothing and
            // still succeeds, so it cannot block the rest of the text.
            if (dates.amDesignator.empty() || dates.pmDesignator.empty()) return startOffset;
            // A single "t" compares just the first character of each designator.
            size_t length = count == 1 ? 1 : std::u16string::npos;
            return FindName(text, startOffset,
                            std::array{dates.amDesignator.substr(0, length), dates.pmDesignator.substr(0, length)});
        }
        case DateTimeField::Era:
            return FindName(text, startOffset, std::array{dates.eraName});
        case DateTimeField::TimeZone:
            return FindTimeZone(text, startOffset);
        default:
            return FindDigits(text, startOffset, shortest, 2);
    }
}

bool DateTimePart::ApplyIncrementalChange(IncrementalChangeRequest<std::optional<DateTime>>& request) const {
    // The result tells whether the value changed; the new value goes back in the request itself.
    if (!request.value || request.kind == IncrementalChangeRequestKind::None || !IsEditable()) return false;
    int small = 1;
    int large = 5;
    DateTimeField unit = field;
    if (field == DateTimeField::Year || field == DateTimeField::Month || field == DateTimeField::Hour) large = 3;
    if (field == DateTimeField::Day || field == DateTimeField::DayOfWeek) large = 7;
    if (field == DateTimeField::Milliseconds) large = 50;
    int step = IsMultiple(request.kind) ? large : small;
    if (!IsIncrease(request.kind)) step = -step;
    if (field == DateTimeField::Designator) {
        unit = DateTimeField::Hour;
        // Both directions switch to the other half of the same day: 15:00 goes back twelve hours
        // to 03:00, and 03:00 goes forward to 15:00.
        step = request.value->TimeOfDay() >= std::chrono::hours(12) ? -12 : 12;
    }
    // Kept for the comparison at the end, because a step at a limit can return the same moment.
    DateTime former = *request.value;
    request.value = DateTimeHelper::Increment(former, unit, step, request.minimum, request.maximum, request.spinWrapping);
    return *request.value != former;
}

// --- Steps

DateTime DateTimeHelper::Range(const DateTime& value, const DateTime& minimum, const DateTime& maximum) {
    // When a limit wins, it brings its own kind along, so the kind of the value is put back.
    return WithKind(std::max(minimum, std::min(value, maximum)), value.Kind());
}

namespace {

// The number that a field has now, and the ends between which it can move without touching the
// larger fields.
struct Field {
    int current;
    int lowest;
    int highest;
};

Field ReadField(const DateTime& value, DateTimeField field) {
    using namespace std::chrono;
    // Rounded down to whole milliseconds, so that the subseconds below count milliseconds.
    hh_mm_ss time(floor<milliseconds>(value.TimeOfDay()));
    switch (field) {
        case DateTimeField::Year:
            return {value.Year(), 1, 9999};
        case DateTimeField::Month:
            return {value.Month(), 1, 12};
        case DateTimeField::Hour:
            return {static_cast<int>(time.hours().count()), 0, 23};
        case DateTimeField::Minute:
            return {static_cast<int>(time.minutes().count()), 0, 59};
        case DateTimeField::Second:
            return {static_cast<int>(time.seconds().count()), 0, 59};
        case DateTimeField::Milliseconds:
            return {static_cast<int>(time.subseconds().count()), 0, 999};
        default:
            // Days and days of the week both move through the days of the month, whose end depends
            // on the date: 28 in February 2021, 29 in February 2024.
            return {value.Day(), 1, DateTimeHelper::GetDaysInMonth(value.Year(), value.Month())};
    }
}

// Adds to the whole date, so an amount beyond the end of a field carries on into the larger ones.
// Increment shortens the amount first where that is not wanted.
DateTime Move(const DateTime& value, DateTimeField field, int amount) {
    switch (field) {
        case DateTimeField::Year:
            return value.AddYears(amount);
        case DateTimeField::Month:
            return value.AddMonths(amount);
        case DateTimeField::Hour:
            return value.Add(std::chrono::hours(amount));
        case DateTimeField::Minute:
            return value.Add(std::chrono::minutes(amount));
        case DateTimeField::Second:
            return value.Add(std::chrono::seconds(amount));
        case DateTimeField::Milliseconds:
            return value.Add(std::chrono::milliseconds(amount));
        default:
            return value.AddDays(amount);
    }
}

}  // namespace

DateTime DateTimeHelper::Increment(const DateTime& value, DateTimeField field, int amount,
                                   const std::optional<DateTime>& minimum, const std::optional<DateTime>& maximum,
                                   SpinWrapping wrapping) {
    DateTime lowest = minimum.value_or(DateTime::MinValue);
    DateTime highest = maximum.value_or(DateTime::MaxValue);
    auto [current, first, last] = ReadField(value, field);
    bool isUp = amount >= 0;
    int end = isUp ? last : first;
    // Landing exactly on the end counts as not inside, which does no harm: the amount is then set
    // to the same distance again.
    bool staysInside = isUp ? current + amount < last : current + amount > first;
    // Take minute 58 and a step of 5. With Wrap the date moves on to minute 3 of the next hour. In
    // the other modes the amount shrinks to 1 and the minute stops at 59. From 59, SimpleWrap uses
    // the amount -59 and arrives at minute 0 of the same hour, while a mode that does not wrap
    // gets 0 and stays.
    if (current == end && wrapping == SpinWrapping::SimpleWrap) {
        amount = (isUp ? first : last) - current;
    } else if (!staysInside && wrapping != SpinWrapping::Wrap) {
        amount = end - current;
    }
    try {
        // The limits apply to the whole date after the move, so a wrapped field can still end up
        // at the minimum or maximum.
        return Range(Move(value, field, amount), lowest, highest);
    } catch (const base::ArgumentException&) {
        // A move that cannot be represented throws; the answer is then the limit in the direction
        // of the step.
        return isUp ? highest : lowest;
    }
}

// --- Calendar

int DateTimeHelper::GetDaysInMonth(int year, int month) {
    using namespace std::chrono;
    return static_cast<int>(unsigned((std::chrono::year(year) / month / last).day()));
}

int DateTimeHelper::GetDayOfWeekSlotIndex(const DateTime& date, base::DayOfWeek firstDayOfWeek) {
    // Adding 7 keeps the remainder from going negative: for day 0 in a week that begins with day
    // 1, (0 - 1 + 7) % 7 gives column 6.
    return (static_cast<int>(date.DayOfWeek()) - static_cast<int>(firstDayOfWeek) + 7) % 7;
}

int DateTimeHelper::GetWeekOfYear(const DateTime& date, int daysInFirstWeek, base::DayOfWeek firstDayOfWeek) {
    // Counted from zero, so the first of January is 0.
    int dayOfYear = static_cast<int>((date.Date() - DateTime(date.Year(), 1, 1)) / std::chrono::days(1));
    int slot = GetDayOfWeekSlotIndex(date, firstDayOfWeek);
    // How many days of the year lie before the date's week, and whether the days before them make a week
    auto weekFrom = [&](int day) {
        // Negative when the week began in the previous year; the double remainder below still
        // gives 0 to 6.
        int before = day - slot;
        int rest = ((before % 7) + 7) % 7;
        int week = (before - rest) / 7 + 1;
        // The rest is the broken week at the start of the year, which counts as week 1 if it has
        // enough days. For 4 January 2021, with weeks from Monday and four days needed, 3 days lie
        // before it; that is too few, so the result is 1.
        return rest >= daysInFirstWeek ? week + 1 : week;
    };
    int week = weekFrom(dayOfYear);
    // All months but February have 337 days together.
    int daysInYear = GetDaysInMonth(date.Year(), 2) + 337;
    // A week below 1 belongs to the previous year, so the day is counted on from that year's
    // start. 3 January 2021 is day 2 + 366 = 368; its week begins after 362 days, which makes week
    // 53. The year is held at 1 or above for dates in year 1.
    if (week < 1) return weekFrom(dayOfYear + GetDaysInMonth(std::max(1, date.Year() - 1), 2) + 337);
    // The last days may belong to the next year's first week.
    int daysInNextYear = 7 - (daysInYear - (dayOfYear - slot));
    // With the same rules, the week of 31 December 2024 starts after 364 of 366 days. Five of its
    // days fall in 2025, which is enough to make it week 1.
    return daysInNextYear > 0 && daysInNextYear >= daysInFirstWeek ? 1 : week;
}

DateTime DateTimeHelper::AddMonths(const DateTime& date, int64_t months) {
    // Months counted from a year 0, so year 1 begins at 12. Testing the sum before the move keeps
    // the 64-bit amount from being cut when it is narrowed to int.
    int64_t target = int64_t{date.Year()} * 12 + date.Month() - 1 + months;
    if (target < 12) return DateTime::MinValue;
    if (target >= 10000 * 12) return DateTime::MaxValue.Date();
    return date.AddMonths(static_cast<int>(months));
}

DateTime DateTimeHelper::AddDays(const DateTime& date, int64_t days) {
    constexpr int64_t TicksPerDay = TimeSpan(std::chrono::days(1)).count();
    // Whole days since the first day that can be represented. The test comes before the move here
    // too, so a huge amount ends at the first or last day.
    int64_t day = date.Ticks() / TicksPerDay + days;
    if (day < 0) return DateTime::MinValue;
    if (day > DateTime::MaxValue.Ticks() / TicksPerDay) return DateTime::MaxValue.Date();
    return date.AddDays(static_cast<int>(days));
}

/// How many months the period has, and the year in which it begins.
static std::pair<int, int> PeriodOf(MonthCalendarViewMode viewMode, int year) {
    switch (viewMode) {
        case MonthCalendarViewMode::Month:
            return {1, year};
        case MonthCalendarViewMode::Year:
            return {12, year};
        case MonthCalendarViewMode::Decade:
            // Integer division finds the first year: 2024 gives 2020 here and 2000 for the
            // century. Years 1 to 9 give 0, which the callers have to deal with.
            return {120, year / 10 * 10};
        default:
            return {1200, year / 100 * 100};
    }
}

DateTime DateTimeHelper::GetMinimumForViewMode(MonthCalendarViewMode viewMode, const DateTime& date) {
    int year = PeriodOf(viewMode, date.Year()).second;
    // A period that would begin in year 0 begins at the earliest date instead.
    return year < 1 ? DateTime::MinValue : DateTime(year, viewMode == MonthCalendarViewMode::Month ? date.Month() : 1, 1);
}

DateTime DateTimeHelper::GetMaximumForViewMode(MonthCalendarViewMode viewMode, const DateTime& date) {
    auto [months, year] = PeriodOf(viewMode, date.Year());
    int64_t start = int64_t{year} * 12 + (viewMode == MonthCalendarViewMode::Month ? date.Month() - 1 : 0);
    int64_t end = start + months;
    if (end >= 10000 * 12) return DateTime::MaxValue.Date();
    // The day before the next period begins. For February 2024 the start is 2024 * 12 + 1 = 24289
    // and the end 24290, which is 1 March; one day back is the 29th, with no need to know the
    // length of the month.
    return DateTime(static_cast<int>(end / 12), static_cast<int>(end % 12) + 1, 1).AddDays(-1);
}

std::u16string DateTimeHelper::GetDecadeString(const DateTime& date, bool hasLineBreak) {
    auto first = GetMinimumForViewMode(MonthCalendarViewMode::Decade, date);
    // Nine years on, not ten, as both ends belong to the decade: 2020 and 2029.
    auto last = AddMonths(first, 9 * 12);
    return ConvertToString(first, u"yyyy") + u"-" + (hasLineBreak ? u"\n" : u"") + ConvertToString(last, u"yyyy");
}

std::u16string DateTimeHelper::GetCenturyString(const DateTime& date) {
    auto first = GetMinimumForViewMode(MonthCalendarViewMode::Century, date);
    return ConvertToString(first, u"yyyy") + u"-" + ConvertToString(AddMonths(first, 99 * 12), u"yyyy");
}

Value DateToDecadeStringConverter::ToTarget(const Value& value, const Context& context) const {
    // Null passes through unchanged, while a value of another type is an error. The parameter may
    // be a boolean or the text "True", in any case and with blanks around it.
    if (value.IsNull()) return value;
    const auto* date = value.TryGet<DateTime>();
    if (!date) throw base::ArgumentException(u"value", u"value must be of type DateTime.");
    const auto* text = context.parameter.TryGet<std::u16string>();
    bool isTrue = text && base::EqualsText(base::Trim(*text), u"True", base::StringComparison::OrdinalIgnoreCase);
    return DateTimeHelper::GetDecadeString(*date, isTrue || context.parameter == Value(true));
}

}  // namespace veltramond::editboxes
