/*
 * Writes numbers as text by a format and a culture. Finite values become DecimalDigits, so that
 * rounding and grouping work alike for floating-point numbers, decimals and integers; only D and X
 * for integers go straight from the bits. StandardFormat::Read picks the way: a letter with up to
 * two digits leads to Write, any other text to WritePicture. Digits must be rounded before they
 * are written, because WriteFixed simply stops at the wanted decimals. The sign is decided after
 * rounding, so that a number that became zero has none.
 */
#include "veltramond/base/number_text.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/decimal.h"
#include "veltramond/base/errors.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

namespace veltramond::base {
namespace {

// With 15 digits 0.1 + 0.2 is written as 0.3; with 17 it would be 0.30000000000000004.
constexpr int DoubleDigits = 15;
constexpr int FloatDigits = 7;

/// A number as its decimal digits: 0.05 is "5" with the point one place in front of it, at -1.
struct DecimalDigits {
    // May stay true when rounding leaves zero, so Signed looks at both.
    bool isNegative = false;
    std::string digits;  // no zeros at either end; nothing for zero
    int point = 0;

    bool IsZero() const { return digits.empty(); }
    /// Halves go away from zero.
    void RoundTo(int decimals) {
        // The count of digits that stay. For 9.96 and one decimal, "996" with its point at 1 keeps
        // 2, and the 6 rounds up. When kept is negative, the first digit lies too far back to
        // round up, and the number becomes zero.
        int kept = point + decimals;
        if (kept >= static_cast<int>(digits.size())) return;
        bool isUp = kept >= 0 && digits[kept] >= '5';
        digits.resize(std::max(kept, 0));
        // Nines that carry turn into zeros, which are not stored. If no digit is left, the carry
        // opens a new place: 9.96 ends as "1" with its point at 2, which is 10.
        if (isUp) {
            while (!digits.empty() && digits.back() == '9') digits.pop_back();
            if (digits.empty()) {
                digits = "1";
                ++point;
            } else {
                ++digits.back();
            }
        }
        TrimZeros();
    }
    void TrimZeros() {
        // For nothing but zeros find_last_not_of gives npos, and npos + 1 is 0.
        digits.resize(digits.find_last_not_of('0') + 1);
        if (IsZero()) point = 0;
    }
    /// By its place from the point: 0 for ones, -1 for tenths.
    char16_t DigitAt(int place) const {
        // 123.45 has its point at 3: place 0 is index 2, the 3, and place -1 is index 3, the 4.
        // Places outside the digits read as zeros.
        int index = point - 1 - place;
        return index >= 0 && index < static_cast<int>(digits.size()) ? digits[index] : u'0';
    }
};

/// With this many digits, or for 0 with as many as tell the number from all others.
template <class Number>
DecimalDigits ToDecimalDigits(Number number, int digitCount) {
    // Needs a finite number, since infinity and NaN are written without an exponent. 123.45
    // becomes "1.2345e+02", which gives the digits "12345" and 2 + 1 = 3 as their point. The
    // precision of to_chars counts decimals only, so it is one less than digitCount.
    char text[40];
    auto format = std::chars_format::scientific;
    auto end = digitCount == 0 ? std::to_chars(text, std::end(text), std::abs(number), format).ptr
                               : std::to_chars(text, std::end(text), std::abs(number), format, digitCount - 1).ptr;
    DecimalDigits decimal{.isNegative = number < 0};
    char* exponent = std::find(text, end, 'e');
    for (char* digit = text; digit != exponent; ++digit) {
        if (*digit != '.') decimal.digits += *digit;
    }
    // from_chars takes a minus but no plus, so a plus is skipped.
    std::from_chars(exponent + (exponent[1] == '+' ? 2 : 1), end, decimal.point);
    ++decimal.point;
    decimal.TrimZeros();
    return decimal;
}

DecimalDigits ToDecimalDigits(const Decimal& number) {
    DecimalDigits decimal{.isNegative = number.IsNegative(), .digits = number.Digits()};
    // 0.05 has the digits "5" and two decimal places, so its point is at 1 - 2 = -1.
    decimal.point = static_cast<int>(decimal.digits.size()) - number.DecimalPlaces();
    decimal.TrimZeros();
    return decimal;
}

/// Whether a separator stands behind the digit with this many whole digits after it.
bool IsGroupEnd(int digitsAfter, const std::vector<int>& sizes) {
    // Takes the sizes off one by one, and the last one repeats. With {3, 2} a separator stands
    // before the last 3, 5 and 7 digits, but not before 6. A size of 0 ends the grouping for all
    // digits further left.
    size_t group = 0;
    while (group < sizes.size() && sizes[group] > 0 && digitsAfter > 0) {
        digitsAfter -= sizes[group];
        if (digitsAfter == 0) return true;
        if (group + 1 < sizes.size()) ++group;
    }
    return false;
}

std::u16string Signed(const DecimalDigits& decimal, std::u16string text, const NumberFormat& signs) {
    return decimal.isNegative && !decimal.IsZero() ? signs.negativeSign + text : text;
}

/// Without its sign.
std::u16string WriteFixed(const DecimalDigits& decimal, int decimals, bool hasGroups, const NumberFormat& signs) {
    std::u16string text;
    // Starts at the ones at the latest, so 0.5 gets its 0 in front.
    for (int place = std::max(decimal.point, 1) - 1; place >= 0; --place) {
        text += decimal.DigitAt(place);
        if (hasGroups && IsGroupEnd(place, signs.groupSizes)) text += signs.groupSeparator;
    }
    if (decimals > 0) text += signs.decimalSeparator;
    for (int place = -1; place >= -decimals; --place) text += decimal.DigitAt(place);
    return text;
}

std::u16string WriteExponent(const DecimalDigits& decimal, int decimals, int exponentDigits, char16_t letter,
                             const NumberFormat& signs) {
    int exponent = decimal.IsZero() ? 0 : decimal.point - 1;
    DecimalDigits mantissa = decimal;
    // The point moves behind the first digit: 12300 is "123" at 5 and becomes 1.23 with the
    // exponent 4.
    mantissa.point = 1;
    auto digits = ToText(std::abs(exponent));
    if (static_cast<int>(digits.size()) < exponentDigits) digits.insert(0, exponentDigits - digits.size(), u'0');
    return WriteFixed(mantissa, decimals, false, signs) + letter + (exponent < 0 ? signs.negativeSign : signs.positiveSign) +
           digits;
}

/// As many digits as there are, with an exponent where zeros would fill the text.
std::u16string WriteShortest(const DecimalDigits& decimal, int longest, char16_t letter, const NumberFormat& signs) {
    int digitCount = static_cast<int>(decimal.digits.size());
    // 0.0001 has its point at -3 and is written in full; 0.00001, at -4, becomes 1E-05. With
    // longest at 15, 1E+14 still gets its zeros and 1E+15 does not.
    if (decimal.IsZero() || (decimal.point > -4 && decimal.point <= longest)) {
        return WriteFixed(decimal, std::max(digitCount - decimal.point, 0), false, signs);
    }
    return WriteExponent(decimal, digitCount - 1, 2, letter, signs);
}

/// Puts the digits into "n %" or "$n".
std::u16string FillPattern(std::u16string_view pattern, std::u16string_view digits, const NumberFormat& signs) {
    std::u16string text;
    for (char16_t unit : pattern) {
        if (unit == u'n') {
            text += digits;
        } else if (unit == u'%') {
            text += signs.percentSymbol;
        } else if (unit == u'$') {
            text += signs.currencySymbol;
        } else {
            text += unit;
        }
    }
    return text;
}

[[noreturn]] void ThrowUnknown(std::u16string_view format) {
    throw FormatException(u"\"" + std::u16string(format) + u"\" is no format for this number.");
}

/// "N2": a letter and perhaps a count of digits.
struct StandardFormat {
    char16_t letter;
    int precision;  // -1 when the format names none

    static std::optional<StandardFormat> Read(std::u16string_view format) {
        if (format.empty()) return StandardFormat{u'G', -1};
        // A text that does not fit is a picture and no error. A single letter does fit, so an
        // unknown one throws later and is not written as itself.
        if (format.size() > 3 || !IsLetter(format[0])) return std::nullopt;
        StandardFormat standard{format[0], format.size() > 1 ? 0 : -1};
        for (char16_t digit : format.substr(1)) {
            if (digit < u'0' || digit > u'9') return std::nullopt;
            standard.precision = standard.precision * 10 + (digit - u'0');
        }
        return standard;
    }
};

std::u16string Write(DecimalDigits decimal, StandardFormat standard, int longest, std::u16string_view format,
                     const NumberFormat& signs) {
    auto precision = [&](int usual) { return standard.precision < 0 ? usual : standard.precision; };
    // Rounds the local decimal and hands the count on. The writing functions take decimal by
    // reference, so they see it rounded in whatever order their arguments are evaluated.
    auto round = [&](int decimals) {
        decimal.RoundTo(decimals);
        return decimals;
    };
    char16_t exponentLetter = standard.letter >= u'a' ? u'e' : u'E';
    std::u16string text;
    switch (base::ToUpper(standard.letter)) {
        case u'C':
            text = WriteFixed(decimal, round(precision(signs.currencyDecimalDigits)), true, signs);
            text = FillPattern(signs.currencyPattern, text, signs);
            break;
        case u'E':
            // Counts from the first digit, not from the point. 12345 with E2 has its point at 5,
            // so it is rounded to 2 + 1 - 5 = -2 decimals, keeps "123" and becomes 1.23E+004.
            round(precision(6) + 1 - decimal.point);
            text = WriteExponent(decimal, precision(6), 3, exponentLetter, signs);
            break;
        case u'F':
            text = WriteFixed(decimal, round(precision(2)), false, signs);
            break;
        case u'G':
            // G0 counts as no precision. 1234.5 with G3 keeps "123" with its point at 4, which is
            // more than 3, so it becomes 1.23E+03.
            if (standard.precision > 0) round(standard.precision - decimal.point);
            text = WriteShortest(decimal, standard.precision > 0 ? standard.precision : longest, exponentLetter, signs);
            break;
        case u'N':
            text = WriteFixed(decimal, round(precision(2)), true, signs);
            break;
        case u'P':
            // Two places are a factor of one hundred. Zero must keep its point at 0, or WriteFixed
            // would write two zeros in front.
            if (!decimal.IsZero()) decimal.point += 2;
            text = WriteFixed(decimal, round(precision(2)), true, signs);
            text = FillPattern(signs.percentPattern, text, signs);
            break;
        case u'R':
            text = WriteShortest(decimal, longest, exponentLetter, signs);
            break;
        default:
            ThrowUnknown(format);
    }
    // The sign goes in front of the filled pattern: with "$n", minus five is -$5.00.
    return Signed(decimal, std::move(text), signs);
}

/// One section of a picture such as "#,##0.00 kg".
class Picture {
public:
    // Only measures the picture; Write walks through it again. A comma between whole digits turns
    // on grouping, as in "#,##0". One with no whole digit behind it divides: "0,.0" writes 1234567
    // as 1234.6.
    explicit Picture(std::u16string_view text) : text(text) {
        int pendingCommas = 0;
        Walk([&](char16_t unit, bool isLiteral) {
            if (isLiteral) return;
            if (unit == u'0' || unit == u'#') {
                hasGroups |= pendingCommas > 0 && wholeDigits > 0 && !hasPoint;
                // Behind the point the commas stay pending, so that they still divide.
                if (!hasPoint) pendingCommas = 0;
                CountDigit(unit == u'0');
            } else if (unit == u'.') {
                hasPoint = true;
            } else if (unit == u',' && !hasPoint) {
                ++pendingCommas;
            } else if (unit == u'%') {
                shift += 2;
            } else if (unit == u'\u2030') {
                shift += 3;
            }
        });
        // Commas behind the last whole digit divide by a thousand.
        shift -= 3 * pendingCommas;
    }

    DecimalDigits Scale(DecimalDigits decimal) const {
        decimal.point += shift;
        decimal.RoundTo(decimals);
        return decimal;
    }

    std::u16string Write(const DecimalDigits& scaled, const NumberFormat& signs) const {
        std::u16string result;
        // Places beyond these two limits are left out or filled with zeros: "000" writes 5 as 005,
        // and "0.0#" leaves the second decimal of 1.5 empty.
        int length = std::max(scaled.IsZero() ? 0 : scaled.point, neededWholeDigits);
        int usedDecimals = std::max(static_cast<int>(scaled.digits.size()) - scaled.point, neededDecimals);
        int place = wholeDigits - 1;  // of the next digit: 0 for ones, -1 for tenths
        auto writeUpTo = [&](int last) {
            for (; place >= last; --place) {
                if (place >= length || place < -usedDecimals) continue;
                result += scaled.DigitAt(place);
                if (hasGroups && IsGroupEnd(place, signs.groupSizes)) result += signs.groupSeparator;
            }
        };
        bool isFirst = true;
        Walk([&](char16_t unit, bool isLiteral) {
            bool isDigit = unit == u'0' || unit == u'#';
            if (isLiteral) {
                result += unit;
            } else if (isDigit || unit == u'.') {
                // The first place takes all digits in front of it too.
                int next = isDigit ? place : 0;
                // A number may have more digits than the picture. For 15551234 in "000-0000" the
                // first 0 writes 15 and each later one a single digit, which gives 1555-1234. In
                // ".00" the point is the first place and writes the whole digits.
                if (std::exchange(isFirst, false)) place = std::max(place, length - 1);
                writeUpTo(next);
                // Behind the whole digits place is -1. Without decimals to show, the separator is
                // left out too: "0.##" writes 5 as 5.
                if (!isDigit && usedDecimals > 0 && place == -1) result += signs.decimalSeparator;
            } else if (unit == u'%') {
                result += signs.percentSymbol;
            } else if (unit == u'\u2030') {
                result += signs.perMilleSymbol;
            }
        });
        return result;
    }

private:
    /// Calls the function with each unit, and whether it stands for itself.
    template <class Function>
    void Walk(const Function& function) const {
        // Must read quotes as SplitSections does: a quote ends only at its own kind, a backslash
        // inside stands for itself, and an open quote runs to the end.
        char16_t quote = 0;
        for (size_t i = 0; i < text.size(); ++i) {
            char16_t unit = text[i];
            if (quote) {
                if (unit == quote) {
                    quote = 0;
                } else {
                    function(unit, true);
                }
            } else if (unit == u'\'' || unit == u'"') {
                quote = unit;
            } else if (unit == u'\\' && i + 1 < text.size()) {
                function(text[++i], true);
            } else {
                function(unit, std::u16string_view(u"0#.,%\u2030").find(unit) == std::u16string_view::npos);
            }
        }
    }

    void CountDigit(bool isNeeded) {
        if (hasPoint) {
            ++decimals;
            // The last 0 counts with all places in front of it: "0.0#0" needs 3.
            if (isNeeded) neededDecimals = decimals;
        } else {
            ++wholeDigits;
            // Behind the first 0 a # counts as well: "0#" writes 5 as 05.
            if (isNeeded || neededWholeDigits > 0) ++neededWholeDigits;
        }
    }

    // A view into the caller's format, which must outlive the picture.
    std::u16string_view text;
    int wholeDigits = 0;
    int neededWholeDigits = 0;  // from the first "0" to the point
    int decimals = 0;
    int neededDecimals = 0;
    int shift = 0;
    bool hasPoint = false;
    bool hasGroups = false;
};

/// Cuts at semicolons, except those in quotes or behind "\".
std::vector<std::u16string_view> SplitSections(std::u16string_view format) {
    std::vector<std::u16string_view> sections;
    size_t begin = 0;
    char16_t quote = 0;
    for (size_t i = 0; i < format.size(); ++i) {
        char16_t unit = format[i];
        if (quote) {
            if (unit == quote) quote = 0;
        } else if (unit == u'\'' || unit == u'"') {
            quote = unit;
        } else if (unit == u'\\') {
            ++i;
        } else if (unit == u';') {
            sections.push_back(format.substr(begin, i - begin));
            begin = i + 1;
        }
    }
    // Runs for an empty text too, so there is at least one section and the first can be taken
    // unchecked.
    sections.push_back(format.substr(begin));
    return sections;
}

std::u16string WritePicture(const DecimalDigits& decimal, std::u16string_view format, const NumberFormat& signs) {
    auto sections = SplitSections(format);
    // An empty second section counts as none: with "0;;nil" negative numbers use the first one and
    // get a minus.
    bool hasOwnSection = decimal.isNegative && sections.size() > 1 && !sections[1].empty();
    Picture picture(sections[hasOwnSection ? 1 : 0]);
    DecimalDigits scaled = picture.Scale(decimal);
    // Zero is judged after scaling and rounding, so -0.001 in "0.00;(0.00);nil" is nil.
    if (scaled.IsZero()) return Picture(sections[sections.size() > 2 ? 2 : 0]).Write(scaled, signs);
    // A section of its own shows the sign in its own way: "0;(0)" writes -5 as (5).
    return hasOwnSection ? picture.Write(scaled, signs) : Signed(scaled, picture.Write(scaled, signs), signs);
}

template <class Number>
std::u16string Write(Number number, int sureDigits, std::u16string_view format, const NumberFormat& signs) {
    if (std::isnan(number)) return signs.nanSymbol;
    if (std::isinf(number)) return number < 0 ? signs.negativeSign + signs.infinitySymbol : signs.infinitySymbol;
    auto standard = StandardFormat::Read(format);
    if (!standard) return WritePicture(ToDecimalDigits(number, sureDigits), format, signs);
    bool isExact = base::ToUpper(standard->letter) == u'R';
    bool wantsMore = base::ToUpper(standard->letter) == u'G' && standard->precision > sureDigits;
    // R takes the shortest digits that read back as the same number, and G17 may go past the sure
    // ones. All others start from sureDigits, so 2.675, stored slightly below that, still becomes
    // 2.68 with F2.
    int digitCount = isExact ? 0 : wantsMore ? std::min(standard->precision, 17) : sureDigits;
    return Write(ToDecimalDigits(number, digitCount), *standard, sureDigits, format, signs);
}

std::u16string WriteHexadecimal(uint64_t bits, int byteCount, StandardFormat standard) {
    // A shift by 64 is undefined, so eight bytes skip the mask. A -1 of one byte comes as 64 ones
    // and is cut to FF.
    if (byteCount < 8) bits &= (uint64_t(1) << 8 * byteCount) - 1;
    char digits[16];
    auto text = FromUtf8({digits, std::to_chars(digits, std::end(digits), bits, 16).ptr});
    int missing = standard.precision - static_cast<int>(text.size());
    if (missing > 0) text.insert(0, missing, u'0');
    return standard.letter == u'X' ? base::ToUpper(text) : text;
}

}  // namespace

std::u16string ToText(int64_t number) {
    // The longest text, -9223372036854775808, has just 20 characters.
    char digits[20];
    return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}

std::u16string FormatNumber(double number, std::u16string_view format, const Culture& culture) {
    return Write(number, DoubleDigits, format, culture.Numbers());
}

std::u16string FormatNumber(float number, std::u16string_view format, const Culture& culture) {
    return Write(number, FloatDigits, format, culture.Numbers());
}

std::u16string FormatNumber(const Decimal& number, std::u16string_view format, const Culture& culture) {
    const NumberFormat& signs = culture.Numbers();
    auto digits = ToDecimalDigits(number);
    auto standard = StandardFormat::Read(format);
    if (!standard) return WritePicture(digits, format, signs);
    char16_t letter = base::ToUpper(standard->letter);
    if ((letter == u'G' && standard->precision <= 0) || letter == u'R') {
        // ToDecimalDigits has trimmed the zeros at the end; asking for all decimal places of the
        // number writes them again.
        return Signed(digits, WriteFixed(digits, number.DecimalPlaces(), false, signs), signs);
    }
    return Write(digits, *standard, 28, format, signs);
}

std::u16string FormatInteger(bool isNegative, uint64_t bits, int byteCount, std::u16string_view format,
                             const Culture& culture) {
    const NumberFormat& signs = culture.Numbers();
    // Expects the bits of a negative number extended to 64. Unsigned subtraction also works for
    // the smallest int64_t, whose magnitude of 2^63 no int64_t can hold.
    uint64_t magnitude = isNegative ? 0 - bits : bits;
    auto digits = ToDecimalDigits(isNegative ? -Decimal(magnitude) : Decimal(magnitude));
    auto standard = StandardFormat::Read(format);
    if (!standard) return WritePicture(digits, format, signs);
    char16_t letter = base::ToUpper(standard->letter);
    if (letter == u'X') return WriteHexadecimal(bits, byteCount, *standard);
    if (letter == u'R') ThrowUnknown(format);
    // A uint64_t has at most 20 digits, so a plain G never needs an exponent here.
    if (letter != u'D') return Write(digits, *standard, 20, format, signs);
    auto text = FromUtf8(std::to_string(magnitude));
    // The minus is not counted: D4 writes -5 as -0005.
    int missing = standard->precision - static_cast<int>(text.size());
    if (missing > 0) text.insert(0, missing, u'0');
    return isNegative ? signs.negativeSign + text : text;
}

}  // namespace veltramond::base
