#include "editboxes/values/date_time_parser.h"

#include "base/unicode.h"
#include "editboxes/values/date_time_helper.h"

#include <algorithm>

namespace veltramond::editboxes {

using base::DateFields;
using base::DateParser;
using base::DateTime;
using base::TimeSpan;

std::optional<DateTime> DateTimeParser::Parse(std::u16string_view text) const {
    text = base::Trim(text);
    auto fields = ParseExactly(text, format);
    if (fields) KeepHidden(*fields);
    if (!fields) fields = ParseDigits(text);
    for (char16_t alias : std::u16string_view(u"gGfFdDtToMY")) {
        if (fields) break;
        fields = ParseExactly(text, DateTimeHelper::GetResolvedFormat({&alias, 1}));
    }
    if (!fields) fields = parser.Parse(text, format);
    return fields ? Make(*fields) : std::nullopt;
}

std::optional<DateFields> DateTimeParser::ParseExactly(std::u16string_view text, std::u16string_view exactFormat) const {
    auto parts = DateTimeHelper::GenerateParts(exactFormat);
    DateFields fields;
    int offset = 0;
    for (const auto& part : parts) {
        auto end = part->TryParseText(parts, text, offset, base::Culture::Current());
        if (!end) {
            auto* literal = dynamic_cast<LiteralPart*>(part.get());
            if (literal && base::Trim(literal->Text()).empty()) continue;  // nobody misses a blank
            return std::nullopt;
        }
        auto found = text.substr(offset, *end - offset);
        offset = *end;
        auto* date = dynamic_cast<DateTimePart*>(part.get());
        if (!date) continue;
        auto number = DateParser::ParseNumber(found);
        switch (date->Field()) {
            case DateTimeField::Year:
                fields.year = DateParser::ParseYear(found);
                // The century of a year that is written as it was
                if (known && found.size() <= 2 && known->Year() % 100 == number) fields.year = known->Year();
                break;
            case DateTimeField::Month:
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
                if (!found.empty()) fields.isAfternoon = parser.ParseIsAfternoon(found);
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

std::optional<DateFields> DateTimeParser::ParseDigits(std::u16string_view text) const {
    if (!std::ranges::all_of(text, [](char16_t unit) { return base::IsDigit(unit); })) return std::nullopt;
    DateFields fields;
    size_t start = 0;
    auto take = [&](size_t count) {
        start += count;
        return text.substr(start - count, count);
    };
    if (HasDate()) {
        if (text.size() != 6 && text.size() != 8) return std::nullopt;
        size_t yearLength = text.size() - 4;
        for (char16_t field : parser.OrderOf(format)) {
            if (field == u'y') fields.year = DateParser::ParseYear(take(yearLength));
            if (field == u'M') fields.month = DateParser::ParseNumber(take(2));
            if (field == u'd') fields.day = DateParser::ParseNumber(take(2));
        }
    } else {
        if (text.size() != 4 && text.size() != 6) return std::nullopt;
        fields.hour = DateParser::ParseNumber(take(2));
        fields.minute = DateParser::ParseNumber(take(2));
        if (text.size() == 6) fields.second = DateParser::ParseNumber(take(2));
    }
    return fields;
}

void DateTimeParser::KeepHidden(DateFields& fields) const {
    if (!known) return;
    if (!fields.year) fields.year = known->Year();
    if (!fields.month) fields.month = known->Month();
    bool isMonth = *fields.year > 0 && *fields.year < 10000 && *fields.month > 0 && *fields.month <= 12;
    if (!fields.day && isMonth) {
        fields.day = std::min(known->Day(), DateTimeHelper::GetDaysInMonth(*fields.year, *fields.month));
    }
}

std::optional<DateTime> DateTimeParser::Make(const DateFields& fields) const {
    auto value = base::MakeDate(fields);
    if (!value || !known) return value;
    // The seconds of a time that is written as it was
    TimeSpan unit = !fields.hour     ? TimeSpan(std::chrono::days(1))
                    : !fields.second ? TimeSpan(std::chrono::minutes(1))
                                     : TimeSpan(std::chrono::seconds(1));
    bool isKnown = fields.fraction == TimeSpan::zero() && known->TimeOfDay() / unit == value->TimeOfDay() / unit;
    return isKnown ? value->Date().Add(known->TimeOfDay()) : *value;
}

}  // namespace veltramond::editboxes
