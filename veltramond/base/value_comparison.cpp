/*
 * Orders two values by trying one reading after another: equality, null, exact decimals, long
 * double, and at last the type they share. The first step that fits decides, so numbers of
 * different types still meet, while other mixed pairs end as unordered. Nothing is kept between
 * calls.
 */
#include "veltramond/base/value_comparison.h"

#include "veltramond/base/date_time.h"
#include "veltramond/base/decimal.h"

namespace veltramond::base {
namespace {

/// In a type that holds every integer and every double.
std::optional<long double> ToNumber(const Value& value) {
    if (const auto* number = value.TryGet<double>()) return *number;
    if (const auto* number = value.TryGet<float>()) return *number;
    if (const auto* number = value.TryGet<uint64_t>()) return *number;
    if (const auto* number = value.TryGet<Decimal>()) return number->ToDouble();
    // Decimal::FromValue serves only as a test: a value it does not take counts as no number, even
    // if ToInteger would give one.
    return Decimal::FromValue(value) ? value.ToInteger() : std::nullopt;
}

}  // namespace

std::partial_ordering CompareValues(const Value& left, const Value& right, StringComparison comparison) {
    if (left == right) return std::partial_ordering::equivalent;
    if (left.IsNull() || right.IsNull()) return !left.IsNull() <=> !right.IsNull();
    // Compared without a detour over floating point. A side with no Decimal form leaves the pair
    // to the step below.
    if (left.Is<Decimal>() || right.Is<Decimal>()) {
        auto leftNumber = Decimal::FromValue(left), rightNumber = Decimal::FromValue(right);
        if (leftNumber && rightNumber) return *leftNumber <=> *rightNumber;
    }
    if (auto leftNumber = ToNumber(left), rightNumber = ToNumber(right); leftNumber && rightNumber) {
        bool hasNaN = std::isnan(*leftNumber) || std::isnan(*rightNumber);
        // False sorts before true: NaN against 5 gives false <=> true, which is less, and two NaNs
        // are equivalent.
        return hasNaN ? !std::isnan(*leftNumber) <=> !std::isnan(*rightNumber) : *leftNumber <=> *rightNumber;
    }
    if (left.Type() != right.Type()) return std::partial_ordering::unordered;

    if (const auto* text = left.TryGet<std::u16string>()) {
        return CompareText(*text, *right.TryGet<std::u16string>(), comparison) <=> 0;
    }
    if (const auto* date = left.TryGet<DateTime>()) return *date <=> *right.TryGet<DateTime>();
    if (const auto* time = left.TryGet<TimeSpan>()) return *time <=> *right.TryGet<TimeSpan>();
    // Both sides have the same type from here on.
    auto leftMember = left.ToInteger(), rightMember = right.ToInteger();
    return leftMember && rightMember ? *leftMember <=> *rightMember : std::partial_ordering::unordered;
}

}  // namespace veltramond::base
