/*
 * Turns texts from markup into values, with one parser for each type that RegisterParsers hands to
 * the conversion code. Thicknesses, corners, points, sizes and rectangles share ParseList and then
 * go by the count of numbers. Fail is the common way to refuse a text, with the expected form and
 * the text itself in the message. Numbers are read the same way in every culture.
 */
#include "veltramond/platform/markup/value_parsers.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/decimal.h"
#include "veltramond/base/description.h"
#include "veltramond/base/guid.h"
#include "veltramond/base/time_span_text.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/animation/duration.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/platform/drawing/thickness.h"
#include "veltramond/platform/elements/grid_length.h"
#include "veltramond/platform/properties/value_conversion.h"

#include <charconv>
#include <limits>
#include <vector>

namespace veltramond::platform {
namespace {

[[noreturn]] void Fail(std::u16string_view text, std::u16string_view expected) {
    throw base::FormatException(std::u16string(expected) + u" was expected in place of \"" + std::u16string(text) + u"\".");
}

// The whole text must be the number. For "12px" the reading stops after 12, short of the end, and
// fails; so do an empty text, a leading blank or plus sign, and a number too large for its type,
// such as 40000 for int16_t.
template <class Number>
Number ParseNumber(std::u16string_view text, std::u16string_view expected) {
    std::string digits = base::ToUtf8(text);
    Number number{};
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error != std::errc() || end != digits.data() + digits.size()) Fail(text, expected);
    return number;
}

double ParseDouble(std::u16string_view text) {
    // NaN stands for "Auto" and is not equal even to itself, so it cannot be found with a plain
    // comparison. ParseList comes through here too, so "Auto" may stand in a list.
    if (text == u"Auto") return std::numeric_limits<double>::quiet_NaN();
    return ParseNumber<double>(text, u"A number");
}

Value ParseDecimal(std::u16string_view text) {
    if (auto number = base::ParseDecimal(text, base::NumberStyles::Float, base::Culture::Invariant())) return *number;
    Fail(text, u"A number");
}

/// Numbers between commas or blanks.
std::vector<double> ParseList(std::u16string_view text) {
    std::vector<double> numbers;
    // A run of separators counts as one: "1, 2,,3" gives three numbers. An empty text gives an
    // empty list, which the callers refuse by its count. Tabs and line breaks do not separate and
    // make the number around them fail.
    for (size_t place = 0; (place = text.find_first_not_of(u" ,", place)) != text.npos;) {
        // After the last number there is no separator, and the end of the text takes its place.
        size_t end = std::min(text.find_first_of(u" ,", place), text.size());
        numbers.push_back(ParseDouble(text.substr(place, end - place)));
        place = end;
    }
    return numbers;
}

Value ParseThickness(std::u16string_view text) {
    auto sides = ParseList(text);
    if (sides.size() == 1) return Thickness(sides[0]);
    // The two numbers repeat in turn: "4,8" means the same as "4,8,4,8".
    if (sides.size() == 2) return Thickness(sides[0], sides[1], sides[0], sides[1]);
    if (sides.size() == 4) return Thickness(sides[0], sides[1], sides[2], sides[3]);
    Fail(text, u"One, two or four numbers");
}

Value ParseCornerRadius(std::u16string_view text) {
    auto corners = ParseList(text);
    if (corners.size() == 1) return CornerRadius(corners[0]);
    if (corners.size() == 4) return CornerRadius(corners[0], corners[1], corners[2], corners[3]);
    Fail(text, u"One or four numbers");
}

Value ParsePoint(std::u16string_view text) {
    auto parts = ParseList(text);
    if (parts.size() != 2) Fail(text, u"Two numbers");
    return Point{parts[0], parts[1]};
}

Color ParseColor(std::u16string_view text) {
    if (!text.starts_with(u'#')) {
        if (auto named = Colors::Find(text)) return *named;
        Fail(text, u"A colour");
    }
    std::string digits = base::ToUtf8(text.substr(1));
    // Eight hexadecimal digits just fill 32 bits.
    uint32_t number = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, 16);
    if (error != std::errc() || end != digits.data() + digits.size()) Fail(text, u"A colour");
    // The count of digits decides, not the number, since "#000000" and "#00000000" are both 0.
    // "#FF8000" goes on as 0xFF8000, while "#80FF8000" has its alpha in the first two digits.
    if (digits.size() == 6) return Color::FromRgb(number);
    if (digits.size() == 8) return Color::FromArgb(number);
    Fail(text, u"A colour with 6 or 8 digits");
}

Value ParseGridLength(std::u16string_view text) {
    if (text == u"Auto") return GridLength::Auto();
    // A star alone needs its own case, because the text before it is empty and would fail as a
    // number. "2*" goes on to the next line and gives a star length of 2.
    if (text == u"*") return GridLength::Star();
    if (text.ends_with(u'*')) return GridLength::Star(ParseDouble(text.substr(0, text.size() - 1)));
    return GridLength(ParseDouble(text));
}

Size ParseSize(std::u16string_view text) {
    auto parts = ParseList(text);
    if (parts.size() != 2) Fail(text, u"Two numbers");
    return Size(parts[0], parts[1]);
}

Value ParseRect(std::u16string_view text) {
    auto parts = ParseList(text);
    if (parts.size() != 4) Fail(text, u"Four numbers");
    return Rect(parts[0], parts[1], parts[2], parts[3]);
}

Value ParseCharacter(std::u16string_view text) {
    // The size counts UTF-16 units, so a character that needs a surrogate pair is refused: it
    // would not fit into one char16_t.
    if (text.size() != 1) Fail(text, u"One character");
    return text.front();
}

Value ParseGuid(std::u16string_view text) {
    if (auto guid = base::Guid::Parse(text)) return *guid;
    Fail(text, u"A GUID");
}

TimeSpan ParseTimeSpan(std::u16string_view text) {
    if (auto time = base::ParseTimeSpan(text)) return *time;
    Fail(text, u"A time such as 0:0:0.2");
}

/// "2026-12-23", "2026-12-23T06:58:30"; a "Z" at the end for universal time.
Value ParseDateTime(std::u16string_view text) {
    constexpr std::u16string_view Expected = u"A date such as 2026-12-23T06:58:30";
    bool isUniversal = text.ends_with(u'Z');
    // The flag counts as 0 or 1 here and cuts off just the "Z".
    auto rest = text.substr(0, text.size() - isUniversal);
    bool hasTime = rest.size() > 10;
    // The length is tested first, so that places 4 and 7 exist when they are read. A date alone
    // has exactly 10 characters; anything longer needs a "T" at place 10.
    if (rest.size() < 10 || rest[4] != u'-' || rest[7] != u'-' || (hasTime && rest[10] != u'T')) Fail(text, Expected);
    // Fields have fixed places: "2026-12-23T06:58:30" gives 2026 from place 0, 12 from 5 and 23
    // from 8, and the time starts at 11.
    auto number = [&](size_t start, size_t length) { return ParseNumber<int32_t>(rest.substr(start, length), Expected); };
    TimeSpan time = hasTime ? ParseTimeSpan(rest.substr(11)) : TimeSpan(0);
    // A time span may be negative or longer than a day, but a time of day may not; 24 hours
    // exactly is refused too.
    if (time < TimeSpan(0) || time >= std::chrono::days(1)) Fail(text, Expected);
    return base::DateTime(number(0, 4), number(5, 2), number(8, 2), time,
                          isUniversal ? base::DateTimeKind::Utc : base::DateTimeKind::Unspecified);
}

Value ParseDuration(std::u16string_view text) {
    if (text == u"Automatic") return Duration::Automatic();
    if (text == u"Forever") return Duration::Forever();
    return Duration(ParseTimeSpan(text));
}

Value ParseTruth(std::u16string_view text) {
    // Case matters: "true" is refused.
    if (text == u"True") return true;
    if (text == u"False") return false;
    Fail(text, u"True or False");
}

// Takes a plain function pointer, so a lambda given here must capture nothing.
template <class T>
void Register(Value (*parse)(std::u16string_view)) {
    base::RegisterParser(base::TypeOf<T>(), parse);
}

}  // namespace

// Parsers that return a type of their own are wrapped in lambdas that make a Value of the result;
// those that return a Value go in directly.
void RegisterParsers() {
    Register<std::u16string>([](std::u16string_view text) { return Value(text); });
    Register<bool>(ParseTruth);
    Register<double>([](std::u16string_view text) { return Value(ParseDouble(text)); });
    Register<int16_t>([](std::u16string_view text) { return Value(ParseNumber<int16_t>(text, u"A whole number")); });
    Register<int32_t>([](std::u16string_view text) { return Value(ParseNumber<int32_t>(text, u"A whole number")); });
    Register<int64_t>([](std::u16string_view text) { return Value(ParseNumber<int64_t>(text, u"A whole number")); });
    // Read as a double and then narrowed, so "Auto" gives NaN here as well.
    Register<float>([](std::u16string_view text) { return Value(static_cast<float>(ParseDouble(text))); });
    Register<base::Decimal>(ParseDecimal);
    Register<char16_t>(ParseCharacter);
    Register<base::Guid>(ParseGuid);
    Register<base::DateTime>(ParseDateTime);
    Register<Thickness>(ParseThickness);
    Register<CornerRadius>(ParseCornerRadius);
    Register<Point>(ParsePoint);
    Register<Size>([](std::u16string_view text) { return Value(ParseSize(text)); });
    Register<Rect>(ParseRect);
    Register<GridLength>(ParseGridLength);
    Register<TimeSpan>([](std::u16string_view text) { return Value(ParseTimeSpan(text)); });
    Register<Duration>(ParseDuration);
    Register<FontFamily>([](std::u16string_view text) { return Value(FontFamily{std::u16string(text)}); });
    Register<Color>([](std::u16string_view text) { return Value(ParseColor(text)); });
    // Each text makes a new brush, so equal texts do not share one. What ParseColor accepts is
    // accepted here, names included.
    Register<Brush>([](std::u16string_view text) { return Value(Make<SolidColorBrush>(ParseColor(text))); });
    Register<ImageSource>([](std::u16string_view text) { return Value(BitmapImage::FromAddress(text)); });
    Register<Geometry>([](std::u16string_view text) { return Value(Geometry::Parse(text)); });
}

}  // namespace veltramond::platform
