/*
 * Turns typed text into a date and time by trying one reading after the other: the format as it is
 * written, bare digits, the standard formats, and last the parser of the culture. The first that
 * yields fields wins. Fields that the format does not show are then taken from the known value, if
 * there is one, and MakeDate turns the result into a date.
 */
#include "editboxes/values/date_time_parser.h"

#include "base/unicode.h"
#include "editboxes/values/date_time_helper.h"
#include "editboxes/values/format_scanner.h"

#include <algorithm>
#include <climits>

namespace veltramond::editboxes {

using base::DateFields;
using base::DateParser;
using base::DateTime;
using base::TimeSpan;

// Collects the letters of the fields that the format shows, for ParseDigits and AddHidden. From
// "dddd, dd.MM.yyyy" it keeps "ddMMyyyy", since three or more d are the name of a weekday and not
// the day.
DateTimeParser::DateTimeParser(std::u16string_view resolvedFormat, const std::optional<DateTime>& known)
    : format(resolvedFormat), known(known) {
    FormatScanner scanner(format);
    while (scanner.Next()) {
        if (!scanner.IsToken(u"yMdhHmsfFt")) continue;
        char16_t letter = scanner.Letter();
        auto token = scanner.TakeToken(INT_MAX);
        bool isDayOfWeek = letter == u'd' && token.size() > 2;
        // A percent sign marks a format of a single letter: "%d" has two characters but counts as
        // one d.
        if (!isDayOfWeek) shown.append(token.starts_with(u'%') ? 1 : token.size(), letter);
    }
}

std::optional<DateTime> DateTimeParser::Parse(std::u16string_view text) const {
    text = base::Trim(text);
    auto fields = ParseExactly(text, format);
    if (!fields) fields = ParseDigits(text);
    for (char16_t alias : std::u16string_view(u"gGfFdDtToMY")) {
        if (fields) break;
        fields = ParseExactly(text, DateTimeHelper::GetResolvedFormat({&alias, 1}));
    }
    if (!fields) fields = parser.Parse(text, format);
    if (fields && known) AddHidden(*fields);
    return fields ? base::MakeDate(*fields) : std::nullopt;
}

// Each part answers where its piece of the text ends, and the next part starts there. Text that is
// left over at the end fails the reading.
std::optional<DateFields> DateTimeParser::ParseExactly(std::u16string_view text, std::u16string_view exactFormat) const {
    auto parts = DateTimeHelper::GenerateParts(exactFormat);
    DateFields fields;
    int offset = 0;
    for (const auto& part : parts) {
        auto end = part->TryParseText(parts, text, offset, base::Culture::Current());
        if (!end) {
            auto* literal = dynamic_cast<LiteralPart*>(part.get());
            // Only a literal of blanks may be missing. Any other separator that is not there ends
            // this reading.
            if (!literal || !base::Trim(literal->Text()).empty()) return std::nullopt;
            // Nobody misses a blank, and there are several kinds.
            if (offset < static_cast<int>(text.size()) && base::IsWhiteSpace(text[offset])) ++offset;
            continue;
        }
        auto found = text.substr(offset, *end - offset);
        offset = *end;
        auto* date = dynamic_cast<DateTimePart*>(part.get());
        if (!date) continue;
        auto number = DateParser::ParseNumber(found);
        switch (date->Field()) {
            case DateTimeField::Year:
                // If two digits match the end of the known year, that year stays: with 1887 known,
                // "87" is 1887, whatever century ParseYear would choose.
                fields.year = DateParser::ParseYear(found);
                // The century of a year that is written as it was
                if (known && found.size() <= 2 && known->Year() % 100 == number) fields.year = known->Year();
                break;
            case DateTimeField::Month:
                // A month that is not a number is looked up by its name.
                fields.month = number ? number : parser.ParseMonth(found);
                break;
            case DateTimeField::Day:
                fields.day = number;
                break;
            case DateTimeField::Hour:
                fields.hour = number;
                break;
            case DateTimeField::Minute:
                fields.minute = number;
                break;
            case DateTimeField::Second:
                fields.second = number;
                break;
            case DateTimeField::Milliseconds:
                fields.fraction = DateParser::ParseFraction(found);
                break;
            case DateTimeField::Designator:
                // An empty designator says nothing about the half of the day, so the field stays
                // unset.
                if (!found.empty()) fields.isAfternoon = parser.ParseIsAfternoon(found);
                break;
            default:
                break;
        }
    }
    return offset == static_cast<int>(text.size()) && !text.empty() ? std::optional(fields) : std::nullopt;
}

std::optional<DateFields> DateTimeParser::ParseDigits(std::u16string_view text) const {
    if (!std::ranges::all_of(text, [](char16_t unit) { return base::IsDigit(unit); })) return std::nullopt;
    DateFields fields;
    size_t start = 0;
    auto take = [&](size_t count) {
        start += count;
        return text.substr(start - count, count);
    };
    if (Shows(u"yMd")) {
        // Six digits have a year of two, eight a year of four. With dd.MM.yyyy, "24121987" is
        // taken apart as 24, 12 and 1987.
        if (text.size() != 6 && text.size() != 8) return std::nullopt;
        size_t yearLength = text.size() - 4;
        for (char16_t field : parser.OrderOf(format)) {
            if (field == u'y') fields.year = DateParser::ParseYear(take(yearLength));
            if (field == u'M') fields.month = DateParser::ParseNumber(take(2));
            if (field == u'd') fields.day = DateParser::ParseNumber(take(2));
        }
    } else {
        bool hasHour = Shows(u"hH");
        // With an hour, "0930" is 9:30 and "093015" adds 15 seconds. Without one, only four digits
        // will do, for minutes and seconds.
        if (text.size() % 2 != 0 || text.size() > (hasHour ? 6 : 4) || text.size() < 4) return std::nullopt;
        if (hasHour) fields.hour = DateParser::ParseNumber(take(2));
        fields.minute = DateParser::ParseNumber(take(2));
        if (start < text.size()) fields.second = DateParser::ParseNumber(take(2));
    }
    return fields;
}

void DateTimeParser::AddHidden(DateFields& fields) const {
    if (!fields.year && !Shows(u"y")) fields.year = known->Year();
    if (!fields.month && !Shows(u"M")) fields.month = known->Month();
    if (!fields.day && !Shows(u"d")) {
        bool isMonth = fields.year && *fields.year > 0 && *fields.year < 10000 && fields.month && *fields.month > 0 &&
                       *fields.month <= 12;
        // The known day may not exist in the month that was typed: with 31 January known,
        // "02/2023" gives 28 February. A month or year out of range must not reach GetDaysInMonth,
        // so the day is then 1.
        fields.day = isMonth ? std::min(known->Day(), DateTimeHelper::GetDaysInMonth(*fields.year, *fields.month)) : 1;
    }

    // A day without its time means midnight where there is a place for the time.
    if (!fields.hour && Shows(u"hH")) return;
    std::chrono::hh_mm_ss time(std::chrono::floor<std::chrono::seconds>(known->TimeOfDay()));
    int hour = static_cast<int>(time.hours().count());
    if (!fields.hour) {
        fields.hour = hour;
    } else if (!fields.isAfternoon && !Shows(u"Ht") && *fields.hour >= 1 && *fields.hour <= 12) {
        // Without a designator the known time decides the half of the day: with 15:20 known,
        // "04:30" is in the afternoon.
        fields.isAfternoon = hour >= 12;
    }
    if (!fields.minute && !Shows(u"m")) fields.minute = static_cast<int>(time.minutes().count());
    if (!fields.second && !Shows(u"s")) fields.second = static_cast<int>(time.seconds().count());
    TimeSpan shortest = std::chrono::seconds(1);
    for (auto digits = std::ranges::count_if(shown, [](char16_t letter) { return (letter | 0x20) == u'f'; }); digits > 0;
         --digits) {
        shortest /= 10;
    }
    // Adds what the format is too coarse to show. With "ff" the shortest step is 10 ms, so a known
    // .1234 and a typed .12 give .1234 again. A typed fraction finer than that step is left alone.
    if (fields.fraction % shortest == TimeSpan(0)) fields.fraction += known->TimeOfDay() % shortest;
}

}  // namespace veltramond::editboxes
