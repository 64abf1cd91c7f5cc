/*
 * Writes values as text and fills them into format strings. FormatComposite copies plain text up
 * to the next brace, then hands what follows to a Placeholder, which parses itself in its
 * constructor and leaves in rest the text where the loop goes on. Write gets the argument's text
 * from FormatValue, which picks a formatter by the type that the Value holds, and pads it.
 * ReadDouble takes the same text back to a number.
 */
#include "veltramond/base/composite_format.h"

#include "veltramond/base/date_text.h"
#include "veltramond/base/decimal.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/time_span_text.h"

#include <algorithm>

namespace veltramond::base {
namespace {

/// "{index,width:format}", read from behind the brace.
class Placeholder {
public:
    explicit Placeholder(std::u16string_view text) : rest(text) {
        index = ReadNumber();
        if (Take(u',')) {
            isLeft = Take(u'-');
            width = ReadNumber();
        }
        if (Take(u':')) {
            // The format ends at the first closing brace. Without one it swallows the rest of the
            // text, and the check for the brace below then fails.
            format = rest.substr(0, rest.find(u'}'));
            rest.remove_prefix(format.size());
        }
        isValid = isValid && Take(u'}');
    }

    // Needs a valid placeholder whose index lies within the arguments; FormatComposite checks both
    // first.
    std::u16string Write(std::span<const Value> arguments, const Culture& culture) const {
        auto text = FormatValue(arguments[index], format, culture);
        // With "{0,-8}" the text "abc" gets five blanks at place 3, with "{0,8}" at place 0. A
        // longer text is never cut.
        if (text.size() < width) text.insert(isLeft ? text.size() : 0, width - text.size(), u' ');
        return text;
    }

    bool isValid = true;
    size_t index = 0;
    std::u16string_view rest;  // behind the closing brace

private:
    // Blanks before the sign are dropped even when the answer is no, which is why "{0, 8}" works
    // although ReadNumber itself takes no blanks.
    bool Take(char16_t unit) {
        while (rest.starts_with(u' ')) rest.remove_prefix(1);
        if (!rest.starts_with(unit)) return false;
        rest.remove_prefix(1);
        return true;
    }
    size_t ReadNumber() {
        size_t digits = std::min(rest.find_first_not_of(u"0123456789"), rest.size());
        // One to six digits. A longer run may wrap around in the sum below, but by then the
        // placeholder is already invalid.
        isValid = isValid && digits > 0 && digits < 7;
        size_t number = 0;
        for (char16_t digit : rest.substr(0, digits)) number = number * 10 + (digit - u'0');
        rest.remove_prefix(digits);
        return number;
    }

    size_t width = 0;
    bool isLeft = false;
    std::u16string_view format;
};

}  // namespace

std::u16string FormatValue(const Value& value, std::u16string_view format, const Culture& culture) {
    if (value.IsNull()) return {};
    if (const auto* text = value.TryGet<std::u16string>()) return *text;
    if (const auto* unit = value.TryGet<char16_t>()) return std::u16string(1, *unit);
    if (const auto* truth = value.TryGet<bool>()) return *truth ? u"True" : u"False";
    if (const auto* date = value.TryGet<DateTime>()) return FormatDate(*date, format, culture);
    if (const auto* time = value.TryGet<TimeSpan>()) return FormatTimeSpan(*time, culture);
    if (const auto* number = value.TryGet<double>()) return FormatNumber(*number, format, culture);
    if (const auto* number = value.TryGet<float>()) return FormatNumber(*number, format, culture);
    if (const auto* number = value.TryGet<Decimal>()) return FormatNumber(*number, format, culture);
    if (const auto* number = value.TryGet<int32_t>()) return FormatNumber(*number, format, culture);
    if (const auto* number = value.TryGet<uint64_t>()) return FormatNumber(*number, format, culture);
    // Must stand before the general integers, or a member would be written as its number.
    if (value.Type()->IsEnumeration()) return value.Type()->FormatMember(*value.ToInteger());
    if (auto number = value.ToInteger()) return FormatNumber(*number, format, culture);
    return std::u16string(value.Type()->Name());
}

std::optional<double> ReadDouble(const Value& value, const Culture& culture) {
    if (const auto* number = value.TryGet<double>()) return *number;
    // Written and read with one culture, so that its own separators are understood again.
    return ParseDouble(FormatValue(value, u"", culture), NumberStyles::Float | NumberStyles::Groups, culture);
}

std::u16string FormatComposite(std::u16string_view format, std::span<const Value> arguments, const Culture& culture) {
    std::u16string text;
    for (auto rest = format; !rest.empty();) {
        size_t brace = std::min(rest.find_first_of(u"{}"), rest.size());
        text += rest.substr(0, brace);
        rest.remove_prefix(brace);
        if (rest.empty()) break;
        // Doubled braces are looked for before placeholders: "{{0}}" becomes "{0}" and takes no
        // argument.
        if (rest.size() > 1 && rest[1] == rest[0]) {
            text += rest[0];
            rest.remove_prefix(2);
            continue;
        }
        Placeholder placeholder(rest.substr(1));
        if (rest[0] == u'}' || !placeholder.isValid || placeholder.index >= arguments.size()) {
            throw FormatException(u"The format \"" + std::u16string(format) + u"\" does not fit its arguments.");
        }
        text += placeholder.Write(arguments, culture);
        rest = placeholder.rest;
    }
    return text;
}

std::u16string FormatComposite(std::u16string_view format, std::initializer_list<Value> arguments, const Culture& culture) {
    return FormatComposite(format, std::span(arguments.begin(), arguments.size()), culture);
}

}  // namespace veltramond::base
