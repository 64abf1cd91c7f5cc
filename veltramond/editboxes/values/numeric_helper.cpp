/*
 * Reads, writes, limits and steps numbers by the rules of the current culture. To read a text,
 * TryConvertFromString strips what the sections of the format write around the number, parses the
 * rest and divides by the scale of the format. A negative reading is tried first and counts only
 * if writing it again gives the same text; otherwise the positive reading decides. Range and
 * Increment work on the numbers alone, with separate branches for floating and integer types.
 */
#include "veltramond/editboxes/values/numeric_helper.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/rounding.h"
#include "veltramond/base/text_comparison.h"
#include "veltramond/base/unicode.h"
#include "veltramond/ui/data/text_extensions.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace veltramond::editboxes {

using base::NumberStyles;

namespace {

// A double keeps 15 significant decimal digits reliably.
constexpr int MaxRoundingDepth = 15;

/// Escaped backslashes and semicolons as blanks: the places of all others stay.
std::u16string Mask(std::u16string_view format) {
    // Each pair becomes two blanks, so positions found here also hold in the format itself.
    // Backslashes go first: in two backslashes and a semicolon, the backslashes belong together
    // and the semicolon still separates sections.
    std::u16string masked(format);
    for (std::u16string_view escaped : {u"\\\\", u"\\;"}) {
        for (size_t place; (place = masked.find(escaped)) != masked.npos;) masked.replace(place, 2, u"  ");
    }
    return masked;
}

bool IsNumberCharacter(char16_t character) {
    return std::u16string_view(u"#%,.0\u2030").find(character) != std::u16string_view::npos;
}

/// Takes away what one section of a picture writes before and after the number.
std::u16string RemoveLiterals(std::u16string_view text, std::u16string_view section) {
    // Standard formats have no literals of their own. For a picture, the section "$"0.00 kg turns
    // the text "$5 kg" into "5 ", with the prefix "$" and the suffix "kg".
    if (section.empty() || NumberHelper::IsStandardFormat(section)) return std::u16string(text);
    std::u16string prefix;
    std::u16string suffix;
    bool hasBegun = false;
    size_t lastNumber = 0;
    for (size_t i = 0; i < section.size(); ++i) {
        char16_t character = section[i];
        auto& literals = hasBegun ? suffix : prefix;
        if (character == u'"' || character == u'\'') {
            // A quotation mark that is not closed runs to the end of the section.
            size_t end = std::min(section.find(character, i + 1), section.size());
            literals += section.substr(i + 1, end - i - 1);
            i = end;
        } else if (IsNumberCharacter(character) && (!hasBegun || lastNumber + 1 == i)) {
            // Only one unbroken run counts as the number. In "0%" the percent sign belongs to it
            // and is left for ParseScaled; in "0 %" the blank ends the run, and the sign becomes
            // part of the suffix.
            hasBegun = true;
            lastNumber = i;
        } else if (character == u'\\') {
            if (++i < section.size()) literals += section[i];
        } else {
            literals += character;
        }
    }
    // Blanks next to the number are dropped from the literals, so "5kg" matches a format that
    // writes "5 kg".
    auto isBlank = [](char16_t character) { return base::IsWhiteSpace(character); };
    while (!prefix.empty() && isBlank(prefix.back())) prefix.pop_back();
    suffix.erase(0, std::ranges::find_if_not(suffix, isBlank) - suffix.begin());
    constexpr auto Comparison = base::StringComparison::OrdinalIgnoreCase;
    if (!suffix.empty() && base::FindSuffix(text, suffix, Comparison)) text.remove_suffix(suffix.size());
    if (prefix.empty()) return std::u16string(text);
    // A minus stands before what belongs to the number.
    const auto& minus = base::Culture::Current().Numbers().negativeSign;
    // The empty sign comes first, for texts that begin with the prefix itself. "-$5" fails there,
    // matches with the minus and gives "-5".
    for (const auto& sign : {std::u16string(), minus, std::u16string(u"-")}) {
        if (text.starts_with(sign) && base::FindPrefix(text.substr(sign.size()), prefix, Comparison)) {
            return sign + std::u16string(text.substr(sign.size() + prefix.size()));
        }
    }
    return std::u16string(text);
}

/// How much larger than the number its text is: 100 for percents.
int ScaleOf(std::u16string_view format) {
    // Setting bit 0x20 makes the letter small, so "P" and "p" are alike.
    if (NumberHelper::IsStandardFormat(format)) return (format[0] | 0x20) == u'p' ? 100 : 1;
    int scale = 1;
    // Stops at the first semicolon: the scale of the first section holds for the whole format.
    for (size_t i = 0; i < format.size() && format[i] != u';'; ++i) {
        if (format[i] == u'%') scale = 100;
        if (format[i] == u'\u2030') scale = 1000;
        if (format[i] == u'\\') ++i;
        if (format[i] == u'"' || format[i] == u'\'') i = std::min(format.find(format[i], i + 1), format.size());
    }
    return scale;
}

template <class Number>
std::optional<Number> Parse(std::u16string_view text, NumberStyles styles) {
    const auto& culture = base::Culture::Current();
    if constexpr (NumericHelper<Number>::IsFloating) {
        // Both floating types are parsed as double; for float the result is then narrowed.
        auto number = base::ParseDouble(text, styles, culture);
        return number ? std::optional(static_cast<Number>(*number)) : std::nullopt;
    } else {
        return base::ParseInteger<Number>(text, styles, culture);
    }
}

/// A number as a format with a scale writes it. None for half an integer.
template <class Number>
std::optional<Number> ParseScaled(std::u16string text, int scale) {
    if (scale == 1) return Parse<Number>(text, NumberStyles::Any);
    const auto& signs = base::Culture::Current().Numbers();
    for (const std::u16string& symbol : {signs.percentSymbol, signs.perMilleSymbol}) {
        // An empty symbol would be found at 0 forever, so it is passed over.
        for (size_t place; !symbol.empty() && (place = text.find(symbol)) != text.npos;) text.erase(place, symbol.size());
    }
    if constexpr (NumericHelper<Number>::IsFloating) {
        auto number = Parse<Number>(text, NumberStyles::Any);
        return number ? std::optional(static_cast<Number>(*number / static_cast<double>(scale))) : std::nullopt;
    } else {
        // Parsed with 64 bits because the text may exceed the type while the number fits: for
        // int16_t, 40000 at a scale of 100 is 400. A remainder means no integer: "250%" is
        // refused, "300%" gives 3.
        auto number = Parse<int64_t>(text, NumberStyles::Any);
        if (!number || *number % scale != 0 || !std::in_range<Number>(*number / scale)) return std::nullopt;
        return static_cast<Number>(*number / scale);
    }
}

}  // namespace

// --- Texts and formats

std::u16string NumberHelper::PartSeparator() {
    // Where a comma separates decimals, it cannot also separate numbers.
    return base::Culture::Current().Numbers().decimalSeparator.starts_with(u',') ? u"; " : u", ";
}

std::u16string NumberHelper::GetResolvedFormat(std::u16string_view format, std::u16string_view defaultFormat) {
    auto trimmed = base::Trim(format);
    return std::u16string(trimmed.empty() ? defaultFormat : trimmed);
}

bool NumberHelper::IsStandardFormat(std::u16string_view format) {
    // Only the first character is checked, so "N2" is standard and "0.00" is not.
    return !format.empty() && std::u16string_view(u"cCdDeEfFgGnNpPrRxX").find(format[0]) != std::u16string_view::npos;
}

NumberHelper::Candidates NumberHelper::CoerceTextForParsingCustomFormat(std::u16string_view text,
                                                                        std::u16string_view format) {
    if (format.empty() || (IsStandardFormat(format) && format.find(u';') == format.npos)) return {std::u16string(text), {}};
    // Sections are for positive numbers, negative numbers and zero. In 0;(0);"none" the semicolons
    // are at 1 and 5, which gives "0" and "(0)". The text "(5)" then yields "(5)" as the positive
    // candidate and "5" as the negative one.
    auto masked = Mask(format);
    size_t first = std::min(masked.find(u';'), masked.size());
    size_t second = std::min(masked.find(u';', std::min(first + 1, masked.size())), masked.size());
    auto section = [&](size_t start, size_t end) {
        return start < end ? format.substr(start, end - start) : std::u16string_view();
    };
    bool hasZero = second + 1 < format.size();
    // The section for zero may hold no digit at all, so the text is compared with what zero looks
    // like: "none" becomes "0".
    if (hasZero && base::EqualsText(text, base::FormatNumber(0.0, format, base::Culture::Current()),
                                    base::StringComparison::OrdinalIgnoreCase)) {
        return {u"0", {}};
    }
    auto negative = section(first + 1, second);
    return {RemoveLiterals(text, section(0, first)), negative.empty() ? std::u16string() : RemoveLiterals(text, negative)};
}

// Finds the fewest places at which rounding leaves the value alone: 0.25 changes at 0 and 1 places
// but not at 2. NaN differs even from itself and runs to the limit.
int NumberHelper::GetDecimalCount(double value) {
    int count = 0;
    while (count < MaxRoundingDepth && Round(value, count) != value) ++count;
    return count;
}

double NumberHelper::Round(double value, std::optional<int> decimalPlace) {
    if (!decimalPlace || *decimalPlace < 0) return value;
    // With two places the factor is 100, and values from 1e14 upwards come back unchanged. The
    // negated comparison below also lets NaN and infinity through untouched.
    double factor = std::pow(10, std::min(*decimalPlace, MaxRoundingDepth));
    // So large a number has no such places.
    if (!(std::abs(value) < 1e16 / factor)) return value;
    return base::RoundHalfAwayFromZero(value * factor) / factor;
}

// --- Numbers

template <class Number>
std::optional<Number> NumericHelper<Number>::TryConvertFromString(std::u16string_view text, std::u16string_view format) {
    // Hexadecimal texts have no sections or scale and go straight to the parser.
    if (!IsFloating && !format.empty() && (format[0] | 0x20) == u'x') {
        return Parse<Number>(text, NumberStyles::WhiteSpace | NumberStyles::Hexadecimal);
    }
    // Digits that are shown in groups stand in others while somebody edits them.
    const auto& group = base::Culture::Current().Numbers().groupSeparator;
    // Formats a sample to learn whether groups appear. 10,000 has more than three digits before
    // the first group and still fits int16_t, the smallest type used here.
    bool showsGroups = ConvertToString(10'000, format).find(group) != std::u16string::npos;
    if (!showsGroups && ui::StringExtensions::HasStraySeparator(text, base::Culture::Current())) return std::nullopt;
    auto candidates = NumberHelper::CoerceTextForParsingCustomFormat(text, format);
    int scale = ScaleOf(format);
    auto magnitude = candidates.negative.empty() ? std::nullopt : ParseScaled<Number>(candidates.negative, scale);
    if (magnitude) {
        // Only numbers above zero are negated, so the lowest integer cannot overflow.
        auto negative = static_cast<Number>(*magnitude > 0 ? -*magnitude : *magnitude);
        // With 0;(0), the text "5" also gets through the negative section, but -5 is written
        // "(5)", so that reading is dropped and 5 is returned below.
        if (ConvertToString(negative, format) == text) return negative;
    }
    return ParseScaled<Number>(candidates.positive, scale);
}

template <class Number>
std::u16string NumericHelper<Number>::ConvertToString(Number value, std::u16string_view format) {
    return base::FormatNumber(value, format, base::Culture::Current());
}

template <class Number>
Number NumericHelper<Number>::Range(Number value, Number minimum, Number maximum, const NumberRules& rules) {
    // NaN and infinity that the rules allow skip both the limits and the rounding.
    if constexpr (IsFloating) {
        if (std::isnan(value) && rules.isNaNAllowed) return value;
        if (std::isinf(value) && (value > 0 ? rules.isPositiveInfinityAllowed : rules.isNegativeInfinityAllowed))
            return value;
    }
    // The order of this comparison sends a NaN that is not allowed to the maximum. The minimum is
    // applied second and wins if the limits cross.
    Number result = value < maximum ? value : maximum;
    if (result < minimum) result = minimum;
    if constexpr (IsFloating) result = static_cast<Number>(NumberHelper::Round(result, rules.roundingDecimalPlace));
    return result;
}

template <class Number>
Number NumericHelper<Number>::Increment(Number value, Number delta, Number minimum, Number maximum, SpinWrapping wrapping,
                                        std::optional<int> roundingDecimalPlace) {
    bool wraps = wrapping != SpinWrapping::NoWrap;
    if constexpr (IsFloating) {
        // NaN has no neighbours, so stepping starts from zero, moved into the limits.
        if (std::isnan(value)) return Range(0, minimum, maximum, {roundingDecimalPlace});
        if (std::isinf(value)) return value > 0 ? maximum : minimum;
        // A step that would pass a limit first stops there; only the next one wraps. With a
        // maximum of 10 and a delta of 2, 9 goes to 10, and 10 goes to the minimum if wrapping is
        // on.
        if (delta >= 0 ? value > maximum - delta : value < minimum - delta) {
            if (delta >= 0) return value < maximum || !wraps ? maximum : minimum;
            return value > minimum || !wraps ? minimum : maximum;
        }
        // Rounds to the places of the delta before adding, which clears remainders of earlier
        // steps: as doubles, 1.27 with 0.1 becomes 1.3 and then 1.4.
        auto snapped = NumberHelper::Round(value, NumberHelper::GetDecimalCount(delta));
        return Range(static_cast<Number>(snapped + delta), minimum, maximum, {roundingDecimalPlace});
    } else {
        int64_t sum;
        // The sum is formed in 64 bits, so only int64_t can overflow. The sign of the delta then
        // tells which limit was passed.
        bool isOverflow = __builtin_add_overflow(int64_t{value}, int64_t{delta}, &sum);
        if (delta >= 0 && (isOverflow || sum > maximum)) return wraps && value >= maximum ? minimum : maximum;
        if (delta < 0 && (isOverflow || sum < minimum)) return wraps && value <= minimum ? maximum : minimum;
        // A value that starts outside also ends within the limits: 20 with a delta of -1 and
        // limits of 0 and 10 gives 10.
        return static_cast<Number>(std::max<int64_t>(minimum, std::min<int64_t>(maximum, sum)));
    }
}

// The bodies of the template are in this source, so other sources can link only to the types
// listed here. Another number type needs its own line.
template class NumericHelper<double>;
template class NumericHelper<float>;
template class NumericHelper<int16_t>;
template class NumericHelper<int32_t>;
template class NumericHelper<int64_t>;

}  // namespace veltramond::editboxes
