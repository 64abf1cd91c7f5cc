#include "editboxes/values/date_time_parser.h"

#include "base/calendar.h"
#include "base/culture.h"
#include "base/errors.h"
#include "base/text_comparison.h"
#include "base/unicode.h"
#include "editboxes/values/date_time_helper.h"

#include <algorithm>

namespace veltramond::editboxes {

using base::DateTime;
using base::TimeSpan;

namespace {

bool IsSame(std::u16string_view left, std::u16string_view right) {
    return base::EqualsText(left, right, base::StringComparison::CurrentCultureIgnoreCase);
}

/// Digits of any script; far too many of them are none.
std::optional<int> ToNumber(std::u16string_view text) {
    int number = 0;
    if (text.empty() || text.size() > 8) return std::nullopt;
    for (char16_t unit : text) {
        if (!base::IsDigit(unit)) return std::nullopt;
        // The digits of a script stand side by side, and nine follow the zero.
        int digit = 0;
        while (digit < 9 && base::IsDigit(static_cast<char16_t>(unit - digit - 1))) ++digit;
        number = number * 10 + (unit <= u'9' ? unit - u'0' : digit);
    }
    return number;
}

/// From 1.
template <class Names>
std::optional<int> FindMonth(std::u16string_view text, const Names& names) {
    auto place = std::ranges::find_if(names, [&](const auto& name) { return !name.empty() && IsSame(name, text); });
    return place == names.end() ? std::nullopt : std::optional(static_cast<int>(place - names.begin()) + 1);
}

std::optional<int> FindMonth(std::u16string_view text) {
    const auto& dates = base::Culture::Current().Dates();
    auto trimmed = text;
    while (trimmed.ends_with(u'.')) trimmed.remove_suffix(1);
    for (auto name : {text, trimmed}) {
        for (const auto* names : {&dates.monthNames, &dates.monthNamesInDates, &dates.abbreviatedMonthNames}) {
            if (auto month = FindMonth(name, *names)) return month;
        }
    }
    // "mar." and "mar" are one month.
    for (int i = 0; i < 12; ++i) {
        std::u16string_view name = dates.abbreviatedMonthNames[i];
        while (name.ends_with(u'.')) name.remove_suffix(1);
        if (!name.empty() && IsSame(name, trimmed)) return i + 1;
    }
    return std::nullopt;
}

/// None when the text says neither.
std::optional<bool> IsAfternoon(std::u16string_view text) {
    const auto& dates = base::Culture::Current().Dates();
    for (const std::u16string& name : {dates.pmDesignator, std::u16string(u"PM"), std::u16string(u"P")}) {
        if (!name.empty() && IsSame(name, text)) return true;
    }
    for (const std::u16string& name : {dates.amDesignator, std::u16string(u"AM"), std::u16string(u"A")}) {
        if (!name.empty() && IsSame(name, text)) return false;
    }
    return std::nullopt;
}

/// Two digits are a year from 1950 to 2049.
int FullYear(int year, size_t digitCount) {
    return digitCount > 2 ? year : year < 50 ? 2000 + year : 1900 + year;
}

TimeSpan ReadFraction(std::u16string_view digits) {
    int64_t ticks = 0;
    for (size_t i = 0; i < 7; ++i) ticks = ticks * 10 + (i < digits.size() ? digits[i] - u'0' : 0);
    return TimeSpan(ticks);
}

}  // namespace

std::optional<DateTime> DateTimeParser::Parse(std::u16string_view text) const {
    text = base::Trim(text);
    auto fields = ParseExactly(text, format);
    if (!fields) fields = ParseDigits(text);
    for (char16_t alias : std::u16string_view(u"gGfFdDtToMY")) {
        if (fields) break;
        fields = ParseExactly(text, DateTimeHelper::GetResolvedFormat({&alias, 1}));
    }
    if (!fields) fields = ParseFreely(text);
    return fields ? Make(*fields) : std::nullopt;
}

std::optional<DateTimeParser::Fields> DateTimeParser::ParseExactly(std::u16string_view text,
                                                                   std::u16string_view exactFormat) const {
    const auto& culture = base::Culture::Current();
    auto parts = DateTimeHelper::GenerateParts(exactFormat);
    Fields fields;
    int offset = 0;
    for (const auto& part : parts) {
        auto end = part->TryParseText(parts, text, offset, culture);
        if (!end) {
            auto* literal = dynamic_cast<LiteralPart*>(part.get());
            if (literal && base::Trim(literal->Text()).empty()) continue;  // nobody misses a blank
            return std::nullopt;
        }
        auto found = text.substr(offset, *end - offset);
        offset = *end;
        auto* date = dynamic_cast<DateTimePart*>(part.get());
        if (!date) continue;
        auto number = ToNumber(found);
        switch (date->Field()) {
            case DateTimeField::Year:
                fields.year = FullYear(number.value_or(0), found.size());
                // The century of a year that is written as it was
                if (known && found.size() <= 2 && known->Year() % 100 == number) fields.year = known->Year();
                break;
            case DateTimeField::Month:
                fields.month = number ? number : FindMonth(found);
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
                fields.fraction = ReadFraction(found);
                break;
            case DateTimeField::Designator:
                if (!found.empty()) fields.isAfternoon = IsAfternoon(found);
                break;
            default:
                break;
        }
    }
    return offset == static_cast<int>(text.size()) && !text.empty() ? std::optional(fields) : std::nullopt;
}

bool DateTimeParser::HasDate() const {
    auto parts = DateTimeHelper::GenerateParts(format);
    return std::ranges::any_of(parts, [](const auto& part) {
        auto* date = dynamic_cast<DateTimePart*>(part.get());
        return date && date->Field() <= DateTimeField::Day;
    });
}

std::u16string DateTimeParser::DateOrder() const {
    for (std::u16string_view pattern : {format, std::u16string_view(base::Culture::Current().Dates().shortDatePattern)}) {
        std::u16string order;
        for (const auto& part : DateTimeHelper::GenerateParts(pattern)) {
            auto* date = dynamic_cast<DateTimePart*>(part.get());
            if (date && date->Field() == DateTimeField::Year) order += u'y';
            if (date && date->Field() == DateTimeField::Month) order += u'M';
            if (date && date->Field() == DateTimeField::Day) order += u'd';
        }
        if (order.size() == 3) return order;
    }
    return u"yMd";
}

std::optional<DateTimeParser::Fields> DateTimeParser::ParseDigits(std::u16string_view text) const {
    if (!std::ranges::all_of(text, [](char16_t unit) { return base::IsDigit(unit); })) return std::nullopt;
    Fields fields;
    size_t start = 0;
    auto take = [&](size_t count) {
        auto number = ToNumber(text.substr(start, count));
        start += count;
        return number;
    };
    if (HasDate()) {
        if (text.size() != 6 && text.size() != 8) return std::nullopt;
        size_t yearLength = text.size() - 4;
        for (char16_t field : DateOrder()) {
            if (field == u'y') fields.year = FullYear(*take(yearLength), yearLength);
            if (field == u'M') fields.month = take(2);
            if (field == u'd') fields.day = take(2);
        }
    } else {
        if (text.size() != 4 && text.size() != 6) return std::nullopt;
        fields.hour = take(2);
        fields.minute = take(2);
        if (text.size() == 6) fields.second = take(2);
    }
    return fields;
}

std::optional<DateTimeParser::Fields> DateTimeParser::ParseFreely(std::u16string_view text) const {
    struct Token {
        std::u16string_view text;
        char16_t next;  // the sign behind it
    };
    std::vector<Token> tokens;
    for (size_t i = 0; i < text.size();) {
        auto isPartOf = [&](size_t place) {
            return base::IsDigit(text[i]) ? base::IsDigit(text[place])
                                          : base::IsLetter(text[place]) || text[place] == u'.' || text[place] == u'\'';
        };
        if (!base::IsLetterOrDigit(text[i])) {
            if (std::u16string_view(u" /-.,:").find(text[i]) == std::u16string_view::npos) return std::nullopt;
            ++i;
            continue;
        }
        size_t end = i;
        while (end < text.size() && isPartOf(end)) ++end;
        tokens.push_back({text.substr(i, end - i), end < text.size() ? text[end] : u'\0'});
        i = end;
    }

    Fields fields;
    std::vector<std::u16string_view> numbers;
    for (size_t i = 0; i < tokens.size(); ++i) {
        auto number = ToNumber(tokens[i].text);
        auto isTime = [&](size_t place) { return place < tokens.size() && ToNumber(tokens[place].text).has_value(); };
        if (number && !fields.hour && tokens[i].next == u':' && isTime(i + 1)) {
            fields.hour = number;
            fields.minute = ToNumber(tokens[++i].text);
            if (tokens[i].next == u':' && isTime(i + 1)) fields.second = ToNumber(tokens[++i].text);
            if (fields.second && tokens[i].next == u'.' && isTime(i + 1)) fields.fraction = ReadFraction(tokens[++i].text);
        } else if (number) {
            numbers.push_back(tokens[i].text);
        } else if (auto afternoon = IsAfternoon(tokens[i].text)) {
            fields.isAfternoon = afternoon;
            // "5 pm"
            if (!fields.hour && !numbers.empty()) {
                fields.hour = ToNumber(numbers.back());
                numbers.pop_back();
            }
        } else if (auto month = FindMonth(tokens[i].text); month && !fields.month) {
            fields.month = month;
        } else {
            const auto& dates = base::Culture::Current().Dates();
            auto isDay = [&](const auto& names) { return FindMonth(tokens[i].text, names).has_value(); };
            if (!isDay(dates.dayNames) && !isDay(dates.abbreviatedDayNames)) return std::nullopt;
        }
    }

    auto order = DateOrder();
    if (fields.month) std::erase(order, u'M');
    auto isYear = [](std::u16string_view number) { return number.size() > 2; };
    if (numbers.size() > order.size()) return std::nullopt;
    if (numbers.size() + 1 == order.size() && std::ranges::none_of(numbers, isYear)) std::erase(order, u'y');
    if (numbers.size() + 1 == order.size()) std::erase(order, u'd');
    if (!numbers.empty() && numbers.size() != order.size()) return std::nullopt;
    // A year that shows itself stands where it is, whatever the order.
    auto year = std::ranges::find_if(numbers, isYear);
    if (year != numbers.end() && order.find(u'y') != order.npos) {
        std::erase(order, u'y');
        order.insert(order.begin() + (year - numbers.begin()), u'y');
        if (year == numbers.begin() && order.size() == 3) order = u"yMd";
    }
    for (size_t i = 0; i < numbers.size(); ++i) {
        int number = *ToNumber(numbers[i]);
        if (order[i] == u'y') fields.year = FullYear(number, numbers[i].size());
        if (order[i] == u'M') fields.month = number;
        if (order[i] == u'd') fields.day = number;
    }
    bool saysAnything = fields.hour || fields.month || fields.day || fields.year;
    return saysAnything ? std::optional(fields) : std::nullopt;
}

std::optional<DateTime> DateTimeParser::Make(const Fields& fields) const {
    DateTime today = base::LocalNow().Date();
    bool hasDate = fields.year || fields.month || fields.day;
    int hour = fields.hour.value_or(0);
    if (fields.isAfternoon && (hour < 1 || hour > 12) && !(hour > 12 && *fields.isAfternoon)) return std::nullopt;
    if (fields.isAfternoon && hour <= 12) hour = hour % 12 + (*fields.isAfternoon ? 12 : 0);
    int minute = fields.minute.value_or(0);
    int second = fields.second.value_or(0);
    if (hour > 23 || minute > 59 || second > 59) return std::nullopt;
    TimeSpan time = std::chrono::hours(hour) + std::chrono::minutes(minute) + std::chrono::seconds(second) + fields.fraction;
    // The seconds of a time that is written as it was
    if (known) {
        TimeSpan unit = !fields.hour     ? TimeSpan(std::chrono::days(1))
                        : !fields.second ? TimeSpan(std::chrono::minutes(1))
                                         : TimeSpan(std::chrono::seconds(1));
        bool isExact = fields.fraction != TimeSpan::zero();
        if (!isExact && known->TimeOfDay() / unit == time / unit) time = known->TimeOfDay();
    }
    int year = fields.year.value_or(today.Year());
    int month = fields.month.value_or(hasDate ? 1 : today.Month());
    int day = fields.day.value_or(hasDate ? 1 : today.Day());
    if (month < 1 || month > 12 || year < 1 || year > 9999) return std::nullopt;
    if (day < 1 || day > DateTimeHelper::GetDaysInMonth(year, month)) return std::nullopt;
    return DateTime(year, month, day, time);
}

}  // namespace veltramond::editboxes
