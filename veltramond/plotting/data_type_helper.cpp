/*
 * Turns boxed values into doubles on an axis and back again. AxisTypeOf reduces a value's type to
 * one of three axis types, and the conversions then use that type to choose between the date path
 * and the number path. Whatever cannot be read or is infinite ends up as Missing, so one test for
 * NaN covers all failures.
 */
#include "veltramond/plotting/data_type_helper.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/date_parser.h"
#include "veltramond/base/decimal.h"
#include "veltramond/platform/properties/value_conversion.h"

#include <algorithm>
#include <cmath>

namespace veltramond::plotting {
namespace {

using base::DateTime;
using base::Decimal;

// The zero of date axes. Counting from here keeps the numbers of dates near it small, where
// doubles are finest.
int64_t FirstTick() {
    static const int64_t ticks = DateTime(2000, 1, 1).Ticks();
    return ticks;
}

double NumberOf(const Value& value) {
    if (const auto* number = value.TryGet<double>()) return *number;
    if (const auto* number = value.TryGet<int32_t>()) return *number;
    if (const auto* number = value.TryGet<float>()) return *number;
    if (const auto* text = value.TryGet<std::u16string>()) {
        return base::ParseDouble(*text, base::NumberStyles::Float, base::Culture::Invariant()).value_or(Missing);
    }
    // Other types get their chance as decimals; what does not convert is Missing.
    auto number = Decimal::FromValue(value);
    return number ? number->ToDouble() : Missing;
}

// Takes only dates and text. A plain number such as 5 is Missing on a date axis.
double NumberOfDate(const Value& value) {
    std::optional<DateTime> date;
    if (const auto* given = value.TryGet<DateTime>()) date = *given;
    if (const auto* text = value.TryGet<std::u16string>()) date = base::ParseDate(*text, base::Culture::Invariant());
    return date ? static_cast<double>(date->Ticks() - FirstTick()) : Missing;
}

}  // namespace

const Type* DataTypeHelper::AxisTypeOf(const Type& type) {
    static const Type* const numbers[] = {&base::TypeOf<double>(),   &base::TypeOf<int32_t>(),  &base::TypeOf<int64_t>(),
                                          &base::TypeOf<float>(),    &base::TypeOf<int16_t>(),  &base::TypeOf<uint32_t>(),
                                          &base::TypeOf<uint64_t>(), &base::TypeOf<uint16_t>(), &base::TypeOf<int8_t>(),
                                          &base::TypeOf<uint8_t>()};
    // Types are compared by address. The first entry must stay double, since it is the answer for
    // the whole list.
    if (std::ranges::find(numbers, &type) != std::end(numbers)) return numbers[0];
    return type == base::TypeOf<Decimal>() || type == base::TypeOf<DateTime>() ? &type : nullptr;
}

double DataTypeHelper::ToNumber(const Type& axisType, const Value& value) {
    double number = axisType == base::TypeOf<DateTime>() ? NumberOfDate(value) : NumberOf(value);
    return std::isfinite(number) ? number : Missing;
}

double DataTypeHelper::ConvertBaselineTo(const Type& axisType, const Value& baseline) {
    double number = ToNumber(axisType, baseline);
    if (!std::isnan(number)) return number;
    // Zero would be the start of the year 2000, with earlier dates below it. The first moment is a
    // large negative number instead.
    return axisType == base::TypeOf<DateTime>() ? NumberOfDate(DateTime::MinValue) : 0;
}

Value DataTypeHelper::FromNumber(const Type& axisType, double number) {
    // This goes first, because a NaN must not reach the cast to an integer below.
    if (std::isnan(number)) return nullptr;
    if (axisType == base::TypeOf<Decimal>()) return Decimal::FromDouble(number);
    if (axisType != base::TypeOf<DateTime>()) return number;
    constexpr double Ever = 4e18;
    // The number is clamped before the cast, which is undefined for doubles outside the range of
    // int64_t. The limit also leaves room for adding FirstTick. The next line then narrows the
    // ticks to what a DateTime can hold.
    auto ticks = static_cast<int64_t>(std::clamp(std::nearbyint(number), -Ever, Ever)) + FirstTick();
    return DateTime::FromTicks(std::clamp(ticks, DateTime::MinValue.Ticks(), DateTime::MaxValue.Ticks()));
}

std::vector<double> DataTypeHelper::ParseNumbers(std::u16string_view text) {
    std::vector<double> numbers;
    while (true) {
        // Without another semicolon the part reaches to the end of the text, which also ends the
        // loop. "1;x;3" gives 1 and 3.
        size_t end = std::min(text.find(u';'), text.size());
        double number = ToNumber(base::TypeOf<double>(), text.substr(0, end));
        if (!std::isnan(number)) numbers.push_back(number);
        if (end == text.size()) return numbers;
        text.remove_prefix(end + 1);
    }
}

}  // namespace veltramond::plotting
