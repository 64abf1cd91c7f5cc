/*
 * Turns a value into one that a property of another type can take. ConvertTo tries its cases in
 * order: null or already fitting, into text, out of text, into Decimal, and last from number to
 * number by way of a double. The helpers answer nullopt where they have no rule, and ConvertTo
 * then hands the value back as it was, so the result need not be of the type asked for. ZeroOf
 * uses the same list of number types to find a zero.
 */
#include "veltramond/platform/properties/value_conversion.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/date_text.h"
#include "veltramond/base/decimal.h"
#include "veltramond/base/description.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/rounding.h"
#include "veltramond/base/time_span_text.h"

#include <limits>
#include <optional>

namespace veltramond::platform {
namespace {

std::optional<double> ToDouble(const Value& value) {
    if (const auto* number = value.TryGet<double>()) return *number;
    if (const auto* number = value.TryGet<float>()) return *number;
    if (const auto* number = value.TryGet<base::Decimal>()) return number->ToDouble();
    // TryGet gives a pointer, so false is caught here as well as true. Both kinds are turned away
    // before ToInteger could count them as numbers.
    if (value.TryGet<bool>() || value.Type()->IsEnumeration()) return std::nullopt;
    if (auto number = value.ToInteger()) return static_cast<double>(*number);
    return std::nullopt;
}

template <class Integer>
Value NearestInteger(double number) {
    using Limits = std::numeric_limits<Integer>;
    // NaN would fail both comparisons below, and casting it to an integer is undefined.
    if (std::isnan(number)) return Integer(0);
    // A tie goes to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
    double nearest = base::RoundHalfToEven(number);
    if (nearest <= static_cast<double>(Limits::min())) return Limits::min();
    // The limits are tested before the cast: 70000 for an int16_t ends as 32767. For int64_t the
    // maximum rounds up to 2^63 as a double, which no longer fits, so the test has to be >= and
    // not >.
    if (nearest >= static_cast<double>(Limits::max())) return Limits::max();
    return static_cast<Integer>(nearest);
}

std::optional<Value> ToNumber(const Type& type, double number) {
    if (type == base::TypeOf<double>()) return number;
    if (type == base::TypeOf<float>()) return static_cast<float>(number);
    if (type == base::TypeOf<int16_t>()) return NearestInteger<int16_t>(number);
    if (type == base::TypeOf<int32_t>()) return NearestInteger<int32_t>(number);
    if (type == base::TypeOf<uint32_t>()) return NearestInteger<uint32_t>(number);
    if (type == base::TypeOf<int64_t>()) return NearestInteger<int64_t>(number);
    return std::nullopt;
}

std::optional<std::u16string> ToText(const Value& value) {
    if (const auto* truth = value.TryGet<bool>()) return *truth ? u"True" : u"False";
    if (value.Type()->IsEnumeration()) return value.Type()->FormatMember(*value.ToInteger());
    if (auto number = value.ToInteger()) return base::ToText(*number);
    // As markup writes them: what formats a number for a person says how.
    const auto& invariant = base::Culture::Invariant();
    if (const auto* number = value.TryGet<float>()) return base::FormatNumber(*number, u"R", invariant);
    if (const auto* number = value.TryGet<double>()) return base::FormatNumber(*number, u"R", invariant);
    if (const auto* number = value.TryGet<base::Decimal>()) return base::FormatNumber(*number, u"R", invariant);
    if (const auto* time = value.TryGet<base::TimeSpan>()) return base::FormatTimeSpan(*time, invariant);
    if (const auto* date = value.TryGet<base::DateTime>()) {
        auto text = base::FormatDate(*date, u"yyyy'-'MM'-'dd'T'HH':'mm':'ss.FFFFFFF", invariant);
        return date->Kind() == base::DateTimeKind::Utc ? text + u"Z" : text;
    }
    return std::nullopt;
}

}  // namespace

Value ConvertTo(const Type& type, const Value& value) {
    if (value.IsNull() || type.IsAssignableFrom(*value.Type())) return value;
    if (type == base::TypeOf<std::u16string>()) {
        if (auto text = ToText(value)) return *text;
    } else if (const auto* text = value.TryGet<std::u16string>()) {
        return base::ParseValue(type, *text);
    } else if (type == base::TypeOf<base::Decimal>()) {
        // Decimal has its own way in, so its digits do not pass through the double used below.
        if (auto number = base::Decimal::FromValue(value)) return *number;
    } else if (auto number = ToDouble(value)) {
        if (auto converted = ToNumber(type, *number)) return *converted;
    }
    return value;
}

Value ZeroOf(const Type& type) {
    if (type == base::TypeOf<bool>()) return false;
    if (type == base::TypeOf<std::u16string>()) return u"";
    if (type.IsEnumeration()) return type.MakeMember(0);
    if (type == base::TypeOf<base::Decimal>()) return base::Decimal();
    // Null for a type that ToNumber does not list.
    return ToNumber(type, 0).value_or(Value());
}

}  // namespace veltramond::platform
