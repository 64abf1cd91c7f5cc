#pragma once

#include "veltramond/base/number_text.h"
#include "veltramond/base/type.h"

#include <compare>
#include <concepts>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace veltramond::base {

/// A number with up to 28 decimal digits, all of which may stand behind the point: 0.1 + 0.2 is 0.3, as with money.
/// Results that need more digits are rounded, halves to even. One that is too large, and a division by zero, is an
/// ArgumentOutOfRangeException.
class Decimal {
public:
    constexpr Decimal() = default;
    template <std::integral Integer>
    constexpr Decimal(Integer number)
        : Decimal(number < 0, 0, number < 0 ? 0 - static_cast<uint64_t>(number) : static_cast<uint64_t>(number)) {}
    static const Decimal MinValue;
    static const Decimal MaxValue;

    /// From the 15 digits that a double has for sure. None for NaN and what is too large.
    static std::optional<Decimal> FromDouble(double number);
    /// The number that a value is, of whatever type; none for anything else, text too.
    static std::optional<Decimal> FromValue(const Value& value);
    /// Reads what std::to_chars writes, such as "-1.5e-07".
    static std::optional<Decimal> FromPlainText(std::string_view text);

    /// The nearest one.
    double ToDouble() const;
    bool IsNegative() const { return isNegative; }
    /// All digits without the point; none for zero.
    std::string Digits() const;
    /// How many of the digits stand behind the point. The last one is never a zero.
    int DecimalPlaces() const { return places; }

    Decimal Abs() const { return isNegative ? -*this : *this; }
    Decimal operator-() const;
    friend Decimal operator+(const Decimal& left, const Decimal& right);
    friend Decimal operator-(const Decimal& left, const Decimal& right) { return left + -right; }
    friend Decimal operator*(const Decimal& left, const Decimal& right);
    friend Decimal operator/(const Decimal& left, const Decimal& right);
    /// What a division into whole parts leaves, with the sign of the left number.
    friend Decimal operator%(const Decimal& left, const Decimal& right);
    friend bool operator==(const Decimal&, const Decimal&) = default;
    friend std::strong_ordering operator<=>(const Decimal& left, const Decimal& right);

    // With at most so many digits behind the point.
    friend Decimal RoundHalfToEven(const Decimal& number, int decimals);
    friend Decimal RoundHalfAwayFromZero(const Decimal& number, int decimals);

private:
    friend struct std::hash<Decimal>;
    struct Exact;

    constexpr Decimal(bool isNegative, uint32_t high, uint64_t low, int places = 0)
        : low(low), high(high), places(static_cast<uint8_t>(places)), isNegative(isNegative) {}

    // The digits as one whole number. Equal numbers have equal fields.
    uint64_t low = 0;
    uint32_t high = 0;
    uint8_t places = 0;
    bool isNegative = false;
};

inline constexpr Decimal Decimal::MaxValue{false, 0x204F'CE5E, 0x3E25'0261'0FFF'FFFF};
inline constexpr Decimal Decimal::MinValue{true, 0x204F'CE5E, 0x3E25'0261'0FFF'FFFF};

Decimal RoundHalfToEven(const Decimal& number, int decimals = 0);
Decimal RoundHalfAwayFromZero(const Decimal& number, int decimals = 0);

// As other numbers (base/number_text.h). Without a format all digits are written, and never an exponent.
std::u16string FormatNumber(const Decimal& number, std::u16string_view format, const Culture& culture);
std::optional<Decimal> ParseDecimal(std::u16string_view text, NumberStyles styles, const Culture& culture);

}  // namespace veltramond::base

VALUE_TYPE(veltramond::base::Decimal, u"Decimal")

template <>
struct std::hash<veltramond::base::Decimal> {
    size_t operator()(const veltramond::base::Decimal& number) const {
        return std::hash<uint64_t>()(number.low) * 31 + number.high * 29 + number.places * 2 + number.isNegative;
    }
};
