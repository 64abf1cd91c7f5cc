#include "veltramond/grids/properties/value_text.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/date_parser.h"
#include "veltramond/base/date_text.h"
#include "veltramond/base/decimal.h"
#include "veltramond/base/guid.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/drawing/thickness.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/ui/data/text_extensions.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <array>
#include <map>

namespace veltramond::grids {

using base::Culture;
using base::Decimal;
using base::NumberStyles;
using base::TimeSpan;

namespace {

// --- Numbers

template <class Number>
std::u16string WriteNumber(const Value& value) {
    return base::FormatNumber(value.As<Number>(), u"", Culture::Current());
}

template <class Integer>
std::optional<Value> ReadInteger(std::u16string_view text) {
    using Limits = std::numeric_limits<Integer>;
    auto number = base::ParseDecimal(text, NumberStyles::Integer, Culture::Current());
    if (!number || *number < Decimal(Limits::min()) || *number > Decimal(Limits::max())) return std::nullopt;
    uint64_t bits = 0;
    for (char digit : number->Digits()) bits = bits * 10 + static_cast<uint64_t>(digit - '0');
    return Value(static_cast<Integer>(number->IsNegative() ? 0 - bits : bits));
}

bool HasStraySeparator(std::u16string_view text) {
    return ui::StringExtensions::HasStraySeparator(text, Culture::Current());
}

std::optional<double> ParseDouble(std::u16string_view text) {
    if (HasStraySeparator(text)) return std::nullopt;
    return base::ParseDouble(text, NumberStyles::Float | NumberStyles::Groups, Culture::Current());
}

template <class Number>
std::optional<Value> ReadFloating(std::u16string_view text) {
    auto number = ParseDouble(text);
    return number ? std::optional(Value(static_cast<Number>(*number))) : std::nullopt;
}

std::optional<Value> ReadDecimal(std::u16string_view text) {
    if (HasStraySeparator(text)) return std::nullopt;
    auto number = base::ParseDecimal(text, NumberStyles::Float | NumberStyles::Groups, Culture::Current());
    return number ? std::optional(Value(*number)) : std::nullopt;
}

// --- Several numbers at once

template <class T>
struct Parts;
template <>
struct Parts<Point> {
    static auto Of(const Point& value) { return std::array{value.x, value.y}; }
};
template <>
struct Parts<Size> {
    static auto Of(const Size& value) { return std::array{value.width, value.height}; }
};
template <>
struct Parts<Rect> {
    static auto Of(const Rect& value) { return std::array{value.x, value.y, value.width, value.height}; }
};
template <>
struct Parts<platform::Thickness> {
    static auto Of(const platform::Thickness& value) { return std::array{value.left, value.top, value.right, value.bottom}; }
};
template <>
struct Parts<platform::CornerRadius> {
    static auto Of(const platform::CornerRadius& value) {
        return std::array{value.topLeft, value.topRight, value.bottomRight, value.bottomLeft};
    }
};

char16_t PartSeparator() {
    return Culture::Current().Numbers().decimalSeparator == u"," ? u';' : u',';
}

template <class T>
std::u16string WriteParts(const Value& value) {
    std::u16string text;
    for (double part : Parts<T>::Of(value.As<T>())) {
        if (!text.empty()) text += {PartSeparator(), u' '};
        text += WriteNumber<double>(part);
    }
    return text;
}

template <class T>
std::optional<Value> ReadParts(std::u16string_view text) {
    auto parts = Parts<T>::Of(T());
    for (size_t i = 0; i < parts.size(); ++i) {
        size_t end = text.find(PartSeparator());
        auto number = ParseDouble(text.substr(0, end));
        if (!number || (end == text.npos) != (i + 1 == parts.size())) return std::nullopt;
        parts[i] = *number;
        text.remove_prefix(end == text.npos ? text.size() : end + 1);
    }
    try {
        return std::apply([](auto... numbers) { return Value(T(numbers...)); }, parts);
    } catch (const base::ArgumentException&) {
        return std::nullopt;  // nothing is so large or so small
    }
}

// --- Times

std::u16string WriteDate(const Value& value) {
    return base::FormatDate(value.As<base::DateTime>(), u"g", Culture::Current());
}

std::optional<Value> ReadDate(std::u16string_view text) {
    auto date = base::ParseDate(text, Culture::Current());
    return date ? std::optional(Value(*date)) : std::nullopt;
}

constexpr int FractionDigits = 7;

/// "1.02:03:04.5": days and a fraction only where there are any.
std::u16string WriteTimeSpan(const Value& value) {
    auto span = value.As<TimeSpan>();
    bool isNegative = span < TimeSpan(0);
    uint64_t rest = isNegative ? 0 - static_cast<uint64_t>(span.count()) : static_cast<uint64_t>(span.count());
    auto take = [&](TimeSpan unit) {
        auto ticks = static_cast<uint64_t>(unit.count());
        return std::exchange(rest, rest % ticks) / ticks;
    };
    auto digits = [](uint64_t number, int count) {
        return base::FormatNumber(number, u"D" + base::ToText(count), Culture::Invariant());
    };
    std::u16string text = isNegative ? u"-" : u"";
    if (auto days = take(std::chrono::days(1))) text += digits(days, 1) + u".";
    text += digits(take(std::chrono::hours(1)), 2);
    text += u":" + digits(take(std::chrono::minutes(1)), 2);
    text += u":" + digits(take(std::chrono::seconds(1)), 2);
    if (rest == 0) return text;
    text += u"." + digits(rest, FractionDigits);
    return text.substr(0, text.find_last_not_of(u'0') + 1);
}

std::optional<Value> ReadTimeSpan(std::u16string_view text) {
    text = base::Trim(text);
    bool isNegative = text.starts_with(u'-');
    if (isNegative) text.remove_prefix(1);
    TimeSpan span(0);
    auto add = [&](std::u16string_view digits, TimeSpan unit, int64_t highest) {
        auto number = base::ParseInteger(digits, NumberStyles::None, Culture::Invariant(), 0, highest);
        if (number) span += *number * unit;
        return number.has_value();
    };
    size_t hours = text.find(u':');
    size_t days = text.substr(0, hours).find(u'.');
    if (hours == text.npos) return std::nullopt;
    if (days != text.npos) {
        if (!add(text.substr(0, days), std::chrono::days(1), TimeSpan::max() / std::chrono::days(1) - 1))
            return std::nullopt;
        text.remove_prefix(days + 1);
        hours -= days + 1;
    }
    if (!add(text.substr(0, hours), std::chrono::hours(1), 23)) return std::nullopt;
    text.remove_prefix(hours + 1);
    size_t minutes = std::min(text.find(u':'), text.size());
    if (!add(text.substr(0, minutes), std::chrono::minutes(1), 59)) return std::nullopt;
    if (minutes < text.size()) {
        text.remove_prefix(minutes + 1);
        size_t seconds = std::min(text.find(u'.'), text.size());
        if (!add(text.substr(0, seconds), std::chrono::seconds(1), 59)) return std::nullopt;
        if (seconds < text.size()) {
            std::u16string fraction(text.substr(seconds + 1, FractionDigits));
            fraction.resize(FractionDigits, u'0');
            if (text.size() > seconds + 1 + FractionDigits || !add(fraction, TimeSpan(1), 9'999'999)) return std::nullopt;
        }
    }
    return Value(isNegative ? -span : span);
}

// --- Others

std::optional<Value> ReadTruth(std::u16string_view text) {
    auto is = [&](std::u16string_view word) {
        return base::EqualsText(base::Trim(text), word, base::StringComparison::OrdinalIgnoreCase);
    };
    return is(u"True") ? std::optional(Value(true)) : is(u"False") ? std::optional(Value(false)) : std::nullopt;
}

std::optional<Value> ReadGuid(std::u16string_view text) {
    auto guid = base::Guid::Parse(base::Trim(text));
    return guid ? std::optional(Value(*guid)) : std::nullopt;
}

std::u16string WriteColor(Color color) {
    std::u16string text = u"#";
    for (uint8_t channel : {color.a, color.r, color.g, color.b}) {
        text += base::FormatNumber(static_cast<int32_t>(channel), u"X2", Culture::Invariant());
    }
    return text;
}

std::optional<Color> ParseColor(std::u16string_view text) {
    auto color = ui::UIColor::TryFromWebColor(base::Trim(text));
    return color ? std::optional(color->ToColor()) : std::nullopt;
}

std::optional<Value> ReadColor(std::u16string_view text) {
    auto color = ParseColor(text);
    return color ? std::optional(Value(*color)) : std::nullopt;
}

std::optional<Value> ReadBrush(std::u16string_view text) {
    auto color = ParseColor(text);
    return color ? std::optional(Value(Make<platform::SolidColorBrush>(*color))) : std::nullopt;
}

}  // namespace

Value ValueText::WithHidden(const Value& read, std::u16string_view text, const Value& former) {
    const auto* date = read.TryGet<base::DateTime>();
    const auto* known = former.TryGet<base::DateTime>();
    if (!date || !known) return read;
    auto fields = base::DateParser(Culture::Current()).Parse(text);
    auto below = [](const base::DateTime& moment) { return moment.TimeOfDay() % std::chrono::minutes(1); };
    auto hidden = fields && fields->hour && !fields->second ? below(*known) - below(*date) : TimeSpan(0);
    return base::DateTime::FromTicks(date->Add(hidden).Ticks(), known->Kind());
}

const ValueText* ValueText::Find(const Type& type) {
    using base::TypeOf;
    static const ValueText brush{
        [](const Value& value) { return WriteColor(value.As<Ref<platform::SolidColorBrush>>()->Color()); }, ReadBrush};
    static const std::map<const Type*, ValueText> known{
        {&TypeOf<std::u16string>(),
         {[](const Value& value) { return value.As<std::u16string>(); },
          [](std::u16string_view text) { return std::optional(Value(text)); }}},
        {&TypeOf<bool>(),
         {[](const Value& value) { return std::u16string(value.As<bool>() ? u"True" : u"False"); }, ReadTruth}},
        {&TypeOf<char16_t>(),
         {[](const Value& value) { return std::u16string(1, value.As<char16_t>()); },
          [](std::u16string_view text) { return text.size() == 1 ? std::optional(Value(text[0])) : std::nullopt; }}},
        {&TypeOf<int8_t>(), {WriteNumber<int8_t>, ReadInteger<int8_t>}},
        {&TypeOf<uint8_t>(), {WriteNumber<uint8_t>, ReadInteger<uint8_t>}},
        {&TypeOf<uint16_t>(), {WriteNumber<uint16_t>, ReadInteger<uint16_t>}},
        {&TypeOf<int16_t>(), {WriteNumber<int16_t>, ReadInteger<int16_t>}},
        {&TypeOf<int32_t>(), {WriteNumber<int32_t>, ReadInteger<int32_t>}},
        {&TypeOf<uint32_t>(), {WriteNumber<uint32_t>, ReadInteger<uint32_t>}},
        {&TypeOf<int64_t>(), {WriteNumber<int64_t>, ReadInteger<int64_t>}},
        {&TypeOf<uint64_t>(), {WriteNumber<uint64_t>, ReadInteger<uint64_t>}},
        {&TypeOf<double>(), {WriteNumber<double>, ReadFloating<double>}},
        {&TypeOf<float>(), {WriteNumber<float>, ReadFloating<float>}},
        {&TypeOf<Decimal>(), {WriteNumber<Decimal>, ReadDecimal}},
        {&TypeOf<base::DateTime>(), {WriteDate, ReadDate}},
        {&TypeOf<TimeSpan>(), {WriteTimeSpan, ReadTimeSpan}},
        {&TypeOf<base::Guid>(), {[](const Value& value) { return value.As<base::Guid>().ToString(); }, ReadGuid}},
        {&TypeOf<Point>(), {WriteParts<Point>, ReadParts<Point>}},
        {&TypeOf<Size>(), {WriteParts<Size>, ReadParts<Size>}},
        {&TypeOf<Rect>(), {WriteParts<Rect>, ReadParts<Rect>}},
        {&TypeOf<platform::Thickness>(), {WriteParts<platform::Thickness>, ReadParts<platform::Thickness>}},
        {&TypeOf<platform::CornerRadius>(), {WriteParts<platform::CornerRadius>, ReadParts<platform::CornerRadius>}},
        {&TypeOf<Color>(), {[](const Value& value) { return WriteColor(value.As<Color>()); }, ReadColor}},
        {&TypeOf<platform::FontFamily>(),
         {[](const Value& value) { return value.As<platform::FontFamily>().source; },
          [](std::u16string_view text) { return std::optional(Value(platform::FontFamily{std::u16string(text)})); }}},
    };
    // Any brush can be typed as a colour.
    bool isBrush = platform::Brush::StaticType() == type || platform::SolidColorBrush::StaticType() == type;
    if (isBrush) return &brush;
    auto found = known.find(&type);
    return found == known.end() ? nullptr : &found->second;
}

}  // namespace veltramond::grids
