/*
 * Parses numbers as people write them in a culture. NumberReader drops blanks, currency, groups
 * and parentheses as far as the styles allow and leaves a plain text such as "-01234.5", which
 * std::from_chars or Decimal::FromPlainText turns into a value. ParseDouble tries the symbols for
 * NaN and infinity only after the reader has failed, and hexadecimal integers bypass the reader. A
 * reader serves for one text, since reading uses up its view and sets its flags.
 */
#include "veltramond/base/culture.h"
#include "veltramond/base/decimal.h"
#include "veltramond/base/number_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace veltramond::base {
namespace {

/// Reads a text from its front.
class NumberReader {
public:
    // Holds a view and a reference, so the text and the format must outlive the reader.
    NumberReader(std::u16string_view text, NumberStyles styles, const NumberFormat& signs)
        : rest(text), styles(styles), signs(signs) {}

    /// What std::from_chars understands. None when the text is something else.
    std::optional<std::string> Read() {
        ReadFront();
        ReadDigits();
        if (Has(styles, NumberStyles::DecimalPoint) && Take(signs.decimalSeparator)) {
            number += '.';
            ReadDigits();
        }
        if (!hasDigits) return std::nullopt;
        if (Has(styles, NumberStyles::Exponent)) ReadExponent();
        ReadBack();
        // Whatever is left makes the text invalid, and so does an open parenthesis: "5 x" and "(5"
        // both fail.
        if (!rest.empty() || isParenthesized) return std::nullopt;
        // A point needs a digit in front of it.
        return (isNegative ? "-0" : "0") + number;
    }

private:
    bool Take(std::u16string_view symbol) {
        // An empty symbol would match without moving on, and the loops in ReadFront and ReadBack
        // would not end.
        if (symbol.empty() || !rest.starts_with(symbol)) return false;
        rest.remove_prefix(symbol.size());
        return true;
    }
    bool TakeSign() {
        // One sign for front and back together: "-5-" keeps its last sign in rest and fails.
        if (hasSign) return false;
        bool isMinus = Take(signs.negativeSign) || Take(u"-") || Take(u"\u2212");
        if (!isMinus && !Take(signs.positiveSign)) return false;
        isNegative = isMinus;
        return hasSign = true;
    }
    bool TakeWhiteSpace() {
        if (!Has(styles, NumberStyles::WhiteSpace) || rest.empty() || !IsWhiteSpace(rest.front())) return false;
        rest.remove_prefix(1);
        return true;
    }
    bool TakeCurrency() { return Has(styles, NumberStyles::Currency) && Take(signs.currencySymbol); }

    void ReadFront() {
        for (;;) {
            if (TakeWhiteSpace() || TakeCurrency()) continue;
            if (Has(styles, NumberStyles::LeadingSign) && TakeSign()) continue;
            if (!Has(styles, NumberStyles::Parentheses) || hasSign || !Take(u"(")) return;
            // The parenthesis is the minus and uses up the sign, so "(5)" is -5, while "-(5)" and
            // "(-5)" are refused.
            hasSign = isNegative = isParenthesized = true;
        }
    }

    void ReadDigits() {
        // True only in the second call, behind the point, where groups are not taken. In front of
        // it, a separator may follow any digit; the sizes of groups are not checked.
        bool hasPoint = number.ends_with('.');
        while (!rest.empty()) {
            if (rest.front() >= u'0' && rest.front() <= u'9') {
                number += static_cast<char>(rest.front());
                rest.remove_prefix(1);
                hasDigits = true;
            } else if (hasPoint || !hasDigits || !TakeGroupSeparator()) {
                return;
            }
        }
    }

    bool TakeGroupSeparator() {
        if (!Has(styles, NumberStyles::Groups)) return false;
        // The caller has made sure that rest is not empty, which the calls of front() below need.
        if (Take(signs.groupSeparator)) return true;
        // Where the culture has a blank, any blank will do; where it has an apostrophe, so will the one on the keyboard.
        bool isLikeIt = signs.groupSeparator == u" " ? IsWhiteSpace(rest.front())
                                                     : signs.groupSeparator == u"\u2019" && rest.front() == u'\'';
        if (isLikeIt) rest.remove_prefix(1);
        return isLikeIt;
    }

    void ReadExponent() {
        if (!rest.starts_with(u'e') && !rest.starts_with(u'E')) return;
        // Works on a copy, and rest moves only once a digit is found. In "5EUR" the E starts no
        // exponent and stays for ReadBack, which may take it with the currency symbol.
        auto digits = rest.substr(1);
        std::string exponent = "e";
        if (digits.starts_with(u'-') || digits.starts_with(u'+')) {
            if (digits.front() == u'-') exponent += '-';
            digits.remove_prefix(1);
        }
        if (digits.empty() || digits.front() < u'0' || digits.front() > u'9') return;
        for (; !digits.empty() && digits.front() >= u'0' && digits.front() <= u'9'; digits.remove_prefix(1)) {
            exponent += static_cast<char>(digits.front());
        }
        number += exponent;
        rest = digits;
    }

    void ReadBack() {
        for (;;) {
            if (TakeWhiteSpace() || TakeCurrency()) continue;
            if (Has(styles, NumberStyles::TrailingSign) && TakeSign()) continue;
            if (!isParenthesized || !Take(u")")) return;
            isParenthesized = false;
        }
    }

    std::u16string_view rest;
    NumberStyles styles;
    const NumberFormat& signs;
    std::string number;
    bool hasDigits = false;
    bool hasSign = false;
    bool isNegative = false;
    bool isParenthesized = false;  // still open
};

std::optional<double> ParseSymbol(std::u16string_view text, const NumberFormat& signs) {
    if (EqualsIgnoreCase(text, signs.nanSymbol)) return std::numeric_limits<double>::quiet_NaN();
    bool isNegative = text.starts_with(signs.negativeSign);
    if (isNegative) text.remove_prefix(signs.negativeSign.size());
    if (!EqualsIgnoreCase(text, signs.infinitySymbol)) return std::nullopt;
    double infinity = std::numeric_limits<double>::infinity();
    return isNegative ? -infinity : infinity;
}

/// Whether a number that is no double is too small for one, and not too large.
bool IsTiny(std::string_view number) {
    size_t exponent = number.find('e');
    // "1e-400" is told by the minus of its exponent. Without an exponent, only zeros may stand in
    // front of the point.
    return exponent != number.npos ? number[exponent + 1] == '-' : number.find_first_not_of("-0") == number.find('.');
}

std::optional<int64_t> ParseHexadecimal(std::u16string_view text, int64_t maximum) {
    std::string digits = ToUtf8(text);
    uint64_t bits = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), bits, 16);
    // The whole text has to be digits, so a sign or a prefix 0x is refused.
    if (digits.empty() || error != std::errc() || end != digits.data() + digits.size()) return std::nullopt;
    // With a maximum of 127 this is 255: "FF" becomes 255 - 255 - 1 = -1 and "80" becomes -128. It
    // counts on a maximum of the form 2^n - 1.
    uint64_t allBits = 2 * static_cast<uint64_t>(maximum) + 1;
    if (bits > allBits) return std::nullopt;
    // The upper half of the patterns are the negative numbers.
    return static_cast<int64_t>(bits > static_cast<uint64_t>(maximum) ? bits - allBits - 1 : bits);
}

}  // namespace

std::optional<double> ParseDouble(std::u16string_view text, NumberStyles styles, const Culture& culture) {
    auto number = NumberReader(text, styles, culture.Numbers()).Read();
    // NaN and infinity have no digits, so they arrive here as a failed read. The reader skips
    // blanks on its own copy of the view, hence the Trim.
    if (!number) return ParseSymbol(Has(styles, NumberStyles::WhiteSpace) ? Trim(text) : text, culture.Numbers());
    double value = 0;
    auto error = std::from_chars(number->data(), number->data() + number->size(), value).ec;
    // from_chars reports too large and too small alike; the small one becomes 0, the large one
    // gives no value.
    if (error == std::errc::result_out_of_range) return IsTiny(*number) ? std::optional(0.0) : std::nullopt;
    return value;
}

std::optional<Decimal> ParseDecimal(std::u16string_view text, NumberStyles styles, const Culture& culture) {
    auto number = NumberReader(text, styles, culture.Numbers()).Read();
    return number ? Decimal::FromPlainText(*number) : std::nullopt;
}

std::optional<int64_t> ParseInteger(std::u16string_view text, NumberStyles styles, const Culture& culture, int64_t minimum,
                                    int64_t maximum) {
    if (Has(styles, NumberStyles::Hexadecimal)) {
        return ParseHexadecimal(Has(styles, NumberStyles::WhiteSpace) ? Trim(text) : text, maximum);
    }
    auto number = NumberReader(text, styles, culture.Numbers()).Read();
    if (!number) return std::nullopt;
    int64_t value = 0;
    auto [end, error] = std::from_chars(number->data(), number->data() + number->size(), value);
    // from_chars stops at the first character that is no digit. "012.00" leaves ".00" and is
    // whole; "012.5" and "012e3" go on to the double below.
    bool isWhole = std::string_view(end, number->data() + number->size() - end).find_first_not_of(".0") == std::string::npos;
    if (!isWhole) {
        // An exponent, or decimals.
        double wide = 0;
        std::from_chars(number->data(), number->data() + number->size(), wide);
        // The bound must come before the cast, which is undefined for a double that int64_t cannot
        // hold.
        if (wide != std::trunc(wide) || std::abs(wide) >= 0x1p63) return std::nullopt;
        value = static_cast<int64_t>(wide);
        // The digits alone may have overflowed although the exponent brings the number back into
        // range, as in "100000000000000000000e-5"; that first error no longer counts.
        error = {};
    }
    if (error != std::errc() || value < minimum || value > maximum) return std::nullopt;
    return value;
}

}  // namespace veltramond::base
