/*
 * Calculates with decimal numbers of up to 28 digits, each a whole number with a count of places
 * behind the point. An operation first builds its result with more digits than a Decimal can hold,
 * as a long number with sign and places. One common rounding step then brings it back to 28
 * digits, drops needless zeros and reports what is too large. Conversions from text and floating
 * point numbers end in the same step, so all of them round alike.
 */
#include "veltramond/base/decimal.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/value.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <limits>

namespace veltramond::base {
namespace {

using Wide = unsigned __int128;

constexpr int DigitCount = 28;

// 10^0 to 10^29. The last one tells when 30 digits have been gathered, two more than a Decimal
// keeps.
constexpr auto Powers = [] {
    std::array<Wide, DigitCount + 2> powers{1};
    for (size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
}();
constexpr Wide Limit = Powers[DigitCount];

/// A whole number of up to 56 digits: all that an exact result can have.
struct LongNumber {
    Wide high = 0;  // counts 10^28
    // Stays below 10^28. The comparison relies on it, as it looks at the high part first.
    Wide low = 0;

    /// With this many zeros behind it.
    static LongNumber Shifted(Wide number, int zeros) {
        // Splits before multiplying, so nothing overflows: 123 with 27 zeros has the unit 10,
        // which gives high 12 and low 3 * 10^27. Zeros must lie between 0 and 28.
        Wide unit = Powers[DigitCount - zeros];
        return {number / unit, number % unit * Powers[zeros]};
    }
    friend LongNumber operator+(const LongNumber& left, const LongNumber& right) {
        Wide low = left.low + right.low;
        return {left.high + right.high + low / Limit, low % Limit};
    }
    friend LongNumber operator-(const LongNumber& left, const LongNumber& right) {
        // The parts are unsigned, so the left number must not be the smaller one.
        bool borrows = left.low < right.low;
        return {left.high - right.high - borrows, left.low + (borrows ? Limit : 0) - right.low};
    }
    auto operator<=>(const LongNumber&) const = default;
};

enum class Halves { ToEven, AwayFromZero };

// Writes the number with as many digits as the type can be relied on for and reads that text,
// which drops the noise of the binary form. Infinity and NaN give none.
template <class Number>
std::optional<Decimal> FromFloating(Number number, int sureDigits) {
    if (!std::isfinite(number)) return std::nullopt;
    char text[40];
    auto end = std::to_chars(text, std::end(text), number, std::chars_format::scientific, sureDigits - 1).ptr;
    return Decimal::FromPlainText({text, end});
}

}  // namespace

/// A number before it is rounded to what a Decimal holds.
struct Decimal::Exact {
    bool isNegative;
    LongNumber digits;
    // May be negative while calculating: the digits 5 with -3 places are 5000.
    int places;

    static Wide DigitsOf(const Decimal& number) { return Wide(number.high) << 64 | number.low; }
    /// With more places than the number has.
    static LongNumber DigitsOf(const Decimal& number, int places) {
        return LongNumber::Shifted(DigitsOf(number), places - number.places);
    }

    /// None when it is too large.
    std::optional<Decimal> TryRound(int mostPlaces = DigitCount, Halves halves = Halves::ToEven) const {
        auto [high, low] = digits;
        int places = this->places;
        // Negative places are made up for by zeros as long as the digits fit: 5 with -3 places
        // becomes 5000 with 0.
        for (; places < 0 && high == 0 && low != 0; ++places) {
            high = low * 10 / Limit;
            low = low * 10 % Limit;
        }
        int dropped = 0;
        bool isMore = false;  // than the dropped digit alone
        // Takes digits off the end until 28 are left and the places are few enough. Just the last
        // one taken is kept, with a note whether anything before it was not zero.
        for (; high > 0 || places > mostPlaces; --places) {
            isMore |= dropped != 0;
            dropped = static_cast<int>(low % 10);
            // The last digit of the high part moves to the front of the low one.
            low = low / 10 + high % 10 * Powers[DigitCount - 1];
            high /= 10;
        }
        // An exact half goes to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4. In 2.51 the 1
        // is dropped before the 5, so it is more than half and becomes 3.
        bool isHalfUp = halves == Halves::AwayFromZero || isMore || low % 2 != 0;
        if (dropped > 5 || (dropped == 5 && isHalfUp)) ++low;
        // Zero has no sign and no places, which the comparison and the negation count on.
        if (low == 0) return Decimal();
        // Gives each number a single form: 1.50 is kept as 1.5.
        for (; places > 0 && low % 10 == 0; --places) low /= 10;
        // Rounding up 28 nines gives 10^28. With places behind the point the zeros have just come
        // off; without them it is too large.
        if (places < 0 || low >= Limit) return std::nullopt;
        return Decimal(isNegative, static_cast<uint32_t>(low >> 64), static_cast<uint64_t>(low), places);
    }

    Decimal Round(int mostPlaces = DigitCount, Halves halves = Halves::ToEven) const {
        auto number = TryRound(mostPlaces, halves);
        if (!number) throw ArgumentOutOfRangeException(u"number", u"The result has more than 28 digits.");
        return *number;
    }
};

std::optional<Decimal> Decimal::FromDouble(double number) {
    // With 15 digits the double sum of 0.1 and 0.2 comes out as 0.3.
    return FromFloating(number, 15);
}

std::optional<Decimal> Decimal::FromValue(const Value& value) {
    if (const auto* number = value.TryGet<Decimal>()) return *number;
    if (const auto* number = value.TryGet<double>()) return FromDouble(*number);
    // Not widened to a double, where 0.1f would show up as 0.100000001490116.
    if (const auto* number = value.TryGet<float>()) return FromFloating(*number, 7);
    if (const auto* number = value.TryGet<uint64_t>()) return *number;
    // Null is ruled out before the type is asked for. Truth values, characters and enumerations do
    // not count as numbers.
    if (value.IsNull() || value.Is<bool>() || value.Is<char16_t>() || value.Type()->IsEnumeration()) return std::nullopt;
    return value.ToInteger();
}

// Expects a plain number such as "-12.5e3"; the characters are not checked. That example gives the
// digits 125 and 1 - 3 = -2 places, which is -12500.
std::optional<Decimal> Decimal::FromPlainText(std::string_view text) {
    bool isNegative = text.starts_with('-');
    if (isNegative) text.remove_prefix(1);
    Wide digits = 0;
    int64_t places = 0;
    bool hasPoint = false, hasMore = false;
    size_t end = std::min(text.find('e'), text.size());
    for (char digit : text.substr(0, end)) {
        if (digit == '.') {
            // Leading zeros use up none of the 30 digits, since the value stays 0.
            hasPoint = true;
        } else if (digits < Powers[DigitCount + 1]) {
            digits = digits * 10 + (digit - '0');
            places += hasPoint;
        } else {
            hasMore |= digit != '0';
            // A digit left out in front of the point still makes the number ten times larger; one
            // behind it changes no place.
            places -= !hasPoint;
        }
    }
    // The last two of 30 digits only decide how the others are rounded.
    if (hasMore && digits % 10 == 0) ++digits;
    if (end < text.size()) {
        auto exponent = text.substr(end + 1);
        if (exponent.starts_with('+')) exponent.remove_prefix(1);
        int power = 0;
        auto error = std::from_chars(exponent.data(), exponent.data() + exponent.size(), power).ec;
        // An exponent beyond an int counts as the largest of its sign. The places have 64 bits and
        // can take it.
        if (error != std::errc()) power = std::numeric_limits<int>::max() * (exponent.starts_with('-') ? -1 : 1);
        places -= power;
    }
    // Farther out nothing is left, or nothing fits.
    constexpr int64_t Farthest = 3 * DigitCount;
    places = std::clamp(places, -Farthest, Farthest);
    return Exact{isNegative, {digits / Limit, digits % Limit}, static_cast<int>(places)}.TryRound();
}

double Decimal::ToDouble() const {
    // Goes through text so that the number is rounded once, by from_chars. The leading "0" is
    // needed because zero has no digits.
    std::string text = "0" + Digits() + "e-" + std::to_string(places);
    double number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return isNegative ? -number : number;
}

std::string Decimal::Digits() const {
    std::string text;
    for (Wide rest = Exact::DigitsOf(*this); rest > 0; rest /= 10)
        text += static_cast<char>('0' + static_cast<int>(rest % 10));
    std::reverse(text.begin(), text.end());
    return text;
}

Decimal Decimal::operator-() const {
    Decimal number = *this;
    // Zero stays without a sign.
    number.isNegative = !isNegative && *this != Decimal();
    return number;
}

Decimal operator+(const Decimal& left, const Decimal& right) {
    // Both get the same number of places first: 1.5 + 0.25 is 150 + 25 with two places.
    int places = std::max(left.places, right.places);
    auto leftDigits = Decimal::Exact::DigitsOf(left, places);
    auto rightDigits = Decimal::Exact::DigitsOf(right, places);
    if (left.isNegative == right.isNegative) {
        return Decimal::Exact{left.isNegative, leftDigits + rightDigits, places}.Round();
    }
    // With different signs the smaller is taken from the larger, whose sign the result gets.
    if (leftDigits < rightDigits) return Decimal::Exact{right.isNegative, rightDigits - leftDigits, places}.Round();
    return Decimal::Exact{left.isNegative, leftDigits - rightDigits, places}.Round();
}

Decimal operator*(const Decimal& left, const Decimal& right) {
    // By halves of 14 digits, as one learns it at school.
    constexpr Wide Half = Powers[DigitCount / 2];
    Wide leftDigits = Decimal::Exact::DigitsOf(left), rightDigits = Decimal::Exact::DigitsOf(right);
    // The full product can have 56 digits, too many for 128 bits. Each product of two halves stays
    // below 10^28, and the middle sum counts 10^14, so it is split between high and low.
    Wide middle = leftDigits / Half * (rightDigits % Half) + leftDigits % Half * (rightDigits / Half);
    LongNumber product = LongNumber{leftDigits / Half * (rightDigits / Half), leftDigits % Half * (rightDigits % Half)} +
                         LongNumber{middle / Half, middle % Half * Half};
    return Decimal::Exact{left.isNegative != right.isNegative, product, left.places + right.places}.Round();
}

Decimal operator/(const Decimal& left, const Decimal& right) {
    Wide divisor = Decimal::Exact::DigitsOf(right);
    if (divisor == 0) throw ArgumentOutOfRangeException(u"right", u"Nothing can be divided by zero.");
    Wide quotient = Decimal::Exact::DigitsOf(left) / divisor;
    Wide rest = Decimal::Exact::DigitsOf(left) % divisor;
    int places = left.places - right.places;
    // Long division, one digit a turn, until it comes out even or 30 digits are there: 1 / 8 goes
    // through 1, 12 and 125 and ends with three places.
    for (; rest > 0 && quotient < Powers[DigitCount + 1]; ++places) {
        quotient = quotient * 10 + rest * 10 / divisor;
        rest = rest * 10 % divisor;
    }
    // The last two of 30 digits only decide how the others are rounded.
    if (rest > 0 && quotient % 10 == 0) ++quotient;
    return Decimal::Exact{left.isNegative != right.isNegative, {quotient / Limit, quotient % Limit}, places}.Round();
}

Decimal operator%(const Decimal& left, const Decimal& right) {
    Wide divisor = Decimal::Exact::DigitsOf(right);
    if (divisor == 0) throw ArgumentOutOfRangeException(u"right", u"Nothing can be divided by zero.");
    int places = std::max(left.places, right.places);
    Wide rest = Decimal::Exact::DigitsOf(left);
    if (left.places < right.places) {
        rest %= divisor;
        // Adds the missing places one zero at a time and reduces at once, so the rest stays small.
        // For 7.5 % 0.35, 75 % 35 is 5, then 50 % 35 is 15, which is 0.15.
        for (int place = left.places; place < places; ++place) rest = rest * 10 % divisor;
    } else {
        auto [high, low] = Decimal::Exact::DigitsOf(right, places);
        // A divisor that reaches into the high part is larger than the left number, which is then
        // itself the rest.
        if (high == 0) rest %= low;
    }
    // The result takes the sign of the left number.
    return Decimal::Exact{left.isNegative, {0, rest}, places}.Round();
}

std::strong_ordering operator<=>(const Decimal& left, const Decimal& right) {
    if (left.isNegative != right.isNegative) return right.isNegative <=> left.isNegative;
    int places = std::max(left.places, right.places);
    auto order = Decimal::Exact::DigitsOf(left, places) <=> Decimal::Exact::DigitsOf(right, places);
    // Of two negative numbers the one with the larger digits is the smaller, so the order is
    // turned round.
    return left.isNegative ? 0 <=> order : order;
}

Decimal RoundHalfToEven(const Decimal& number, int decimals) {
    // 2.345 with two decimals gives 2.34, as 4 is even. A number with fewer places than asked for
    // is unchanged.
    return Decimal::Exact{number.isNegative, {0, Decimal::Exact::DigitsOf(number)}, number.places}.Round(decimals);
}

Decimal RoundHalfAwayFromZero(const Decimal& number, int decimals) {
    // Here 2.345 with two decimals gives 2.35, and -2.345 gives -2.35, since the sign plays no
    // part in the rounding.
    return Decimal::Exact{number.isNegative, {0, Decimal::Exact::DigitsOf(number)}, number.places}.Round(
        decimals, Halves::AwayFromZero);
}

}  // namespace veltramond::base
