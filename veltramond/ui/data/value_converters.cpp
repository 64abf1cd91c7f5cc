/*
 * Converts values between the source of a binding and its target. ToTarget works in one direction
 * and ToSource in the other; a converter that keeps the base class's ToSource throws there.
 * Converters hold only their settings, and take the parameter, the language and the target type
 * from the context of each call. Small functions shared between them read flags, numbers and
 * cultures. For a value it cannot use, one converter throws, another answers a fallback and a
 * third passes the value on, and bindings see the difference.
 */
#include "veltramond/ui/data/value_converters.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/base/description.h"
#include "veltramond/base/number_text.h"
#include "veltramond/base/rounding.h"
#include "veltramond/platform/animation/duration.h"
#include "veltramond/platform/elements/grid_length.h"
#include "veltramond/ui/controls/sides.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

#include <cmath>

namespace veltramond::ui {

using base::ArgumentException;
using platform::CornerRadius;
using platform::Duration;
using platform::Thickness;
using platform::Visibility;

Value ValueConverter::ToSource(const Value&, const Context&) const {
    throw base::NotSupportedException(std::u16string(GetType().Name()) + u" converts in one direction only.");
}

// --- Truth values

Value BooleanNotConverter::ToTarget(const Value& value, const Context&) const {
    const auto* truth = value.TryGet<bool>();
    if (!truth) throw ArgumentException(u"value", u"Value is not a Boolean.");
    return !*truth;
}

// Only a value equal to true counts as true; anything else counts as false and is no error, unlike
// in BooleanNotConverter. Inverted, true gives Collapsed.
Value BooleanToVisibilityConverter::ToTarget(const Value& value, const Context&) const {
    bool isTrue = value == Value(true);
    return isTrue != isInverted ? Visibility::Visible : Visibility::Collapsed;
}

// Compares with the one state that stands for true, Collapsed when inverted and Visible otherwise.
// Whatever else arrives is false.
Value BooleanToVisibilityConverter::ToSource(const Value& value, const Context&) const {
    return value == Value(isInverted ? Visibility::Collapsed : Visibility::Visible);
}

// An unset value never meets the condition, whatever the condition is, so this test comes first.
// With a condition value only equality counts. Without one, null, false and the empty text fail,
// and other values pass: the text "no" does.
bool ConditionalConverter::IsMet(const Value& value) const {
    if (value == platform::DependencyProperty::UnsetValue()) return false;
    if (!conditionValue.IsNull()) return value == conditionValue;
    return !value.IsNull() && value != Value(false) && value != Value(u"");
}

Value ConditionalConverter::ToTarget(const Value& value, const Context&) const {
    return IsMet(value) ? trueValue : falseValue;
}

// Answers whether the true value came back, not the value that was converted, which cannot be told
// from it.
Value ConditionalConverter::ToSource(const Value& value, const Context&) const {
    return value == trueValue;
}

// --- Enumerations

Value EnumToInt32Converter::ToTarget(const Value& value, const Context&) const {
    auto number = value.ToInteger();
    if (!number) throw ArgumentException(u"value", u"Value is not a member of an enumeration.");
    return static_cast<int32_t>(*number);
}

Value EnumToInt32Converter::ToSource(const Value& value, const Context&) const {
    auto number = value.ToInteger();
    // Without an enumeration to make a member of, or without a number, the value goes back as it
    // came.
    return enumType && number ? enumType->MakeMember(*number) : value;
}

/// The parameter as a member: itself, or what it names.
static Value ReadFlag(const Value& parameter, const Type& enumeration) {
    // A parameter that is already a member is taken as it is, without a check that it belongs to
    // this enumeration. Only a name is looked up there, and one that is not found ends in the
    // exception below.
    if (parameter.Type() && parameter.Type()->IsEnumeration()) return parameter;
    const auto* name = parameter.TryGet<std::u16string>();
    auto number = name ? enumeration.ParseMember(*name, true) : std::nullopt;
    if (number) return enumeration.MakeMember(*number);
    throw ArgumentException(u"parameter", u"A enum flag value must be passed in the converter's parameter.");
}

// Made at the first call and shared from then on. The converter takes all that it needs from the
// arguments, so one is enough.
const Ref<IsEnumFlagSetConverter>& IsEnumFlagSetConverter::Instance() {
    static const auto instance = Make<IsEnumFlagSetConverter>();
    return instance;
}

Value IsEnumFlagSetConverter::ToTarget(const Value& value, const Context& context) const {
    if (!value.Type() || !value.Type()->IsEnumeration()) {
        throw ArgumentException(u"value", u"The value passed to this converter must be an Enum.");
    }
    // One common bit is enough: a value of 1 tested with a flag of 3 gives 1 and so true. A flag
    // of 0 is never set. A name in the parameter is looked up in the type of the value.
    return (*value.ToInteger() & *ReadFlag(context.parameter, *value.Type()).ToInteger()) != 0;
}

// Here the name is looked up in the target type, because the value is only a Boolean. The other
// flags of the source are not known at this point: true answers the flag alone and false the
// member for 0, so neither keeps what else was set.
Value IsEnumFlagSetConverter::ToSource(const Value& value, const Context& context) const {
    const auto* isSet = value.TryGet<bool>();
    if (!isSet) throw ArgumentException(u"value", u"The value passed to this converter must be a Boolean.");
    Value flag = ReadFlag(context.parameter, context.targetType);
    return *isSet ? flag : flag.Type()->MakeMember(0);
}

// --- Numbers

Value DurationToMillisecondConverter::ToTarget(const Value& value, const Context&) const {
    const auto* duration = value.TryGet<Duration>();
    if (!duration) throw ArgumentException(u"value", u"Value is not a Duration.");
    // A Duration may be automatic or endless, and then has no time to count.
    if (!duration->HasTimeSpan()) throw ArgumentException(u"value", u"Value is not a Duration with a TimeSpan.");
    // Counts in fractions, so that parts of a millisecond are kept: one and a half seconds are
    // 1500.0.
    return std::chrono::duration<double, std::milli>(duration->TimeSpan()).count();
}

Value DurationToMillisecondConverter::ToSource(const Value& value, const Context&) const {
    // What cannot be read as a number counts as 0 and is no error.
    std::chrono::duration<double, std::milli> time(base::ReadDouble(value, base::Culture::Current()).value_or(0));
    // Compared as floating-point numbers before the conversion, since a time that is too long
    // would overflow the ticks of a TimeSpan. NaN fails the comparison too and ends in the
    // exception.
    bool fits = std::abs(time.count()) < std::chrono::duration<double, std::milli>(platform::TimeSpan::max()).count();
    if (!fits) throw base::ArgumentOutOfRangeException(u"value");
    return Duration(time);
}

Value GridLengthConverter::ToTarget(const Value& value, const Context&) const {
    return platform::GridLength(value.As<double>());
}

Value GridLengthConverter::ToSource(const Value& value, const Context&) const {
    // Passes on the number alone; what kind of length it was is lost on the way back.
    return value.As<platform::GridLength>().Value();
}

// With a factor of 2 and an offset of 10, 5 becomes 20, and ToSource makes (20 - 10) / 2 = 5 of it
// again. What is not a double gives 0 in both directions, without the offset.
Value ParallaxConverter::ToTarget(const Value& value, const Context&) const {
    const auto* number = value.TryGet<double>();
    return number ? *number * factor + offset : 0.0;
}

Value ParallaxConverter::ToSource(const Value& value, const Context&) const {
    const auto* number = value.TryGet<double>();
    // A factor of 0 has no inverse. Dividing by 1 instead keeps the result finite, and only the
    // offset is taken off.
    return number ? (*number - offset) / (factor == 0 ? 1 : factor) : 0.0;
}

// Takes these three types only. A text is not parsed, even when it spells a number.
static std::optional<double> ToNumber(const Value& value) {
    if (const auto* number = value.TryGet<double>()) return *number;
    if (const auto* number = value.TryGet<float>()) return *number;
    if (const auto* number = value.TryGet<int32_t>()) return *number;
    return std::nullopt;
}

// 0.256 becomes 26. Halves go to the even neighbor, so 0.125 gives 12 and not 13. The parameter
// "%" asks for a text with the sign, and without it the result stays a number. What is no number
// passes unchanged.
Value PercentageConverter::ToTarget(const Value& value, const Context& context) const {
    auto number = ToNumber(value);
    if (!number) return value;
    double percentage = base::RoundHalfToEven(*number * 100);
    if (context.parameter != Value(u"%")) return percentage;
    return base::FormatNumber(percentage, u"", base::Culture::Current()) + u"%";
}

// Rounding is not undone: 0.256 was shown as 26 and comes back as 0.26. A text such as "26%" is no
// number to ToNumber and is returned as it is.
Value PercentageConverter::ToSource(const Value& value, const Context&) const {
    auto number = ToNumber(value);
    return number ? Value(*number / 100) : value;
}

// A blank language means the culture of the user interface. One that cannot be found is reported
// under the name of the argument that the caller knows.
static const base::Culture& CultureOf(std::u16string_view language) {
    if (base::Trim(language).empty()) return base::Culture::CurrentUI();
    try {
        return base::Culture::Get(language);
    } catch (const ArgumentException&) {
        throw ArgumentException(u"language", u"The ConverterLanguage provided is invalid.");
    }
}

Value StringFormatConverter::ToTarget(const Value& value, const Context& context) const {
    const auto* format = context.parameter.TryGet<std::u16string>();
    if (!format) {
        throw ArgumentException(u"parameter", u"A format string must be passed in the converter's parameter.");
    }
    // Stands after the check of the format, so a missing format is an error for null as well.
    // Where null is not allowed to pass, it is formatted like any other value.
    if (isNullAllowed && value.IsNull()) return value;
    return base::FormatComposite(*format, {value}, CultureOf(context.language));
}

Value UpperCaseConverter::ToTarget(const Value& value, const Context& context) const {
    if (value.IsNull()) return value;
    const auto* text = value.TryGet<std::u16string>();
    if (!text) throw ArgumentException(u"value", u"Only texts have capitals.");
    return CultureOf(context.language).ToUpper(*text);
}

// --- Sides and corners

/// The sides or corners that a parameter names; all of them when it names none.
template <class Flags>
static Flags ReadFlags(const Value& parameter) {
    // Unlike ReadFlag, this does not throw: a parameter that is missing, or a name that cannot be
    // parsed, selects everything.
    if (const auto* flags = parameter.TryGet<Flags>()) return *flags;
    const auto* names = parameter.TryGet<std::u16string>();
    auto number = names ? base::TypeOf<Flags>().ParseMember(*names, true) : std::nullopt;
    return number ? static_cast<Flags>(*number) : Flags::All;
}

// On the way back the target type is that of the source property. Both callers check it before
// they look at the value, so a wrong binding shows even while there is nothing to convert.
static void CheckTargetIsDouble(const Type& type) {
    if (!(type == base::TypeOf<double>())) throw base::NotSupportedException(u"Only a number can be made of it.");
}

Value ThicknessConverter::ToTarget(const Value& value, const Context& context) const {
    Thickness all;
    if (const auto* thickness = value.TryGet<Thickness>()) {
        all = *thickness;
    } else if (const auto* whole = value.TryGet<int32_t>()) {
        all = Thickness(*whole);
    } else if (const auto* number = value.TryGet<double>()) {
        all = Thickness(*number);
    }
    auto sides = ReadFlags<Sides>(context.parameter);
    // A side that is not selected gets 0 and not its former width. With a multiplier of 2 and only
    // Left selected, the number 5 gives 10 on the left and 0 elsewhere. The width is multiplied
    // before it goes through Limited.
    auto choose = [&](Sides side, double width) { return Has(sides, side) ? Limited(width * multiplier) : 0; };
    return Thickness(choose(Sides::Left, all.left), choose(Sides::Top, all.top), choose(Sides::Right, all.right),
                     choose(Sides::Bottom, all.bottom));
}

Value ThicknessConverter::ToSource(const Value& value, const Context& context) const {
    CheckTargetIsDouble(context.targetType);
    const auto* thickness = value.TryGet<Thickness>();
    if (!thickness) return 0;
    auto sides = ReadFlags<Sides>(context.parameter);
    // One number can stand for one side only, so the first selected one wins, in the order left,
    // top, right, bottom. For widths of 1, 2, 3 and 4 with Top and Right selected it is 2, which
    // is then divided by the multiplier.
    double width = Has(sides, Sides::Left)     ? thickness->left
                   : Has(sides, Sides::Top)    ? thickness->top
                   : Has(sides, Sides::Right)  ? thickness->right
                   : Has(sides, Sides::Bottom) ? thickness->bottom
                                               : 0;
    return Limited(width / multiplier);
}

// Mirrors the corners. Clockwise from the top left, 1, 2, 3, 4 become 4, 3, 2, 1 when vertical and
// 2, 1, 4, 3 when horizontal. Doing it twice restores the radius, which is why ToSource can use
// the same function.
CornerRadius CornerRadiusConverter::Invert(const CornerRadius& radius) const {
    if (!inversionOrientation) return radius;
    if (*inversionOrientation == platform::Orientation::Vertical) {
        return {radius.bottomLeft, radius.bottomRight, radius.topRight, radius.topLeft};
    }
    return {radius.topRight, radius.topLeft, radius.bottomLeft, radius.bottomRight};
}

Value CornerRadiusConverter::ToTarget(const Value& value, const Context& context) const {
    CornerRadius all;
    if (const auto* radius = value.TryGet<CornerRadius>()) {
        all = *radius;
    } else if (const auto* number = value.TryGet<double>()) {
        all = CornerRadius(*number);
    }
    // The corners are selected first and mirrored afterwards, so the parameter names those of the
    // source: TopLeft with a vertical inversion ends up at the bottom left.
    return Invert(CornerRadiusExtensions::SetCorners({}, ReadFlags<Corners>(context.parameter), all));
}

Value CornerRadiusConverter::ToSource(const Value& value, const Context& context) const {
    CheckTargetIsDouble(context.targetType);
    const auto* radius = value.TryGet<CornerRadius>();
    if (!radius) return 0;
    auto corners = ReadFlags<Corners>(context.parameter);
    // Mirrored back before a corner is picked, so that the parameter means the same corner as in
    // ToTarget. The first selected one answers, from the top left to the bottom right.
    CornerRadius source = Invert(*radius);
    if (Has(corners, Corners::TopLeft)) return source.topLeft;
    if (Has(corners, Corners::TopRight)) return source.topRight;
    if (Has(corners, Corners::BottomLeft)) return source.bottomLeft;
    if (Has(corners, Corners::BottomRight)) return source.bottomRight;
    return 0;
}

// --- Descriptions

template <class Converter>
static base::Describe<Converter> DescribeConverter() {
    // The common start of each description. Callers chain the settings of their converter to what
    // it returns.
    return base::Describe<Converter>(u"ui").Maker();
}

// Describes the base class first and then the converters, each with the settings that have a name.
// A new converter needs its own line here, and a new setting a Property call with its getter and
// setter.
void DescribeValueConverters() {
    base::DescribeAll<ValueConverter>(u"ui");
    DescribeConverter<BooleanNotConverter>();
    DescribeConverter<BooleanToNullableBooleanConverter>();
    DescribeConverter<BooleanToVisibilityConverter>().Property(u"IsInverted", &BooleanToVisibilityConverter::IsInverted,
                                                               &BooleanToVisibilityConverter::SetIsInverted);
    DescribeConverter<ConditionalConverter>()
        .Property(u"ConditionValue", &ConditionalConverter::ConditionValue, &ConditionalConverter::SetConditionValue)
        .Property(u"TrueValue", &ConditionalConverter::TrueValue, &ConditionalConverter::SetTrueValue)
        .Property(u"FalseValue", &ConditionalConverter::FalseValue, &ConditionalConverter::SetFalseValue);
    DescribeConverter<CornerRadiusConverter>().Property(u"InversionOrientation",
                                                        &CornerRadiusConverter::InversionOrientation,
                                                        &CornerRadiusConverter::SetInversionOrientation);
    DescribeConverter<DurationToMillisecondConverter>();
    DescribeConverter<EnumToInt32Converter>().Property(u"EnumType", &EnumToInt32Converter::EnumType,
                                                       &EnumToInt32Converter::SetEnumType);
    DescribeConverter<GridLengthConverter>();
    DescribeConverter<IsEnumFlagSetConverter>();
    DescribeConverter<ParallaxConverter>()
        .Property(u"Factor", &ParallaxConverter::Factor, &ParallaxConverter::SetFactor)
        .Property(u"Offset", &ParallaxConverter::Offset, &ParallaxConverter::SetOffset);
    DescribeConverter<PercentageConverter>();
    DescribeConverter<StringFormatConverter>().Property(u"IsNullAllowed", &StringFormatConverter::IsNullAllowed,
                                                        &StringFormatConverter::SetIsNullAllowed);
    DescribeConverter<ThicknessConverter>()
        .Property(u"AllowNegative", &ThicknessConverter::AllowNegative, &ThicknessConverter::SetAllowNegative)
        .Property(u"Multiplier", &ThicknessConverter::Multiplier, &ThicknessConverter::SetMultiplier);
    DescribeConverter<UpperCaseConverter>();
}

}  // namespace veltramond::ui
