#pragma once

#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/names.h"

#include <optional>

namespace veltramond::ui {

/// The base of the converters for markup. They keep nothing but their settings, so that bindings share them. A value that a
/// converter cannot take is an ArgumentException.
class ValueConverter : public Object, public platform::IValueConverter {
    CLASS(ValueConverter, Object)
public:
    Value Convert(const Value& value, const Type& targetType, const Value& parameter, std::u16string_view language) final {
        return ToTarget(value, {targetType, parameter, language});
    }
    Value ConvertBack(const Value& value, const Type& targetType, const Value& parameter,
                      std::u16string_view language) final {
        return ToSource(value, {targetType, parameter, language});
    }

protected:
    struct Context {
        const Type& targetType;
        const Value& parameter;
        std::u16string_view language;
    };
    virtual Value ToTarget(const Value& value, const Context& context) const = 0;
    /// A NotSupportedException, unless a converter knows the way back.
    virtual Value ToSource(const Value& value, const Context& context) const;
};

// --- Truth values

class BooleanNotConverter final : public ValueConverter {
    CLASS(BooleanNotConverter, ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override { return ToTarget(value, context); }
};

/// For bindings between a truth value and one that may be missing.
class BooleanToNullableBooleanConverter final : public ValueConverter {
    CLASS(BooleanToNullableBooleanConverter, ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context&) const override { return value; }
    Value ToSource(const Value& value, const Context&) const override { return value; }
};

class BooleanToVisibilityConverter final : public ValueConverter {
    CLASS(BooleanToVisibilityConverter, ValueConverter)
public:
    bool IsInverted() const { return isInverted; }
    void SetIsInverted(bool value) { isInverted = value; }

protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;

private:
    bool isInverted = false;
};

/// One of two values, depending on whether the source equals ConditionValue, or without one whether it says anything: null,
/// false and the empty text don't.
class ConditionalConverter : public ValueConverter {
    CLASS(ConditionalConverter, ValueConverter)
public:
    const Value& ConditionValue() const { return conditionValue; }
    void SetConditionValue(Value value) { conditionValue = std::move(value); }
    const Value& TrueValue() const { return trueValue; }
    void SetTrueValue(Value value) { trueValue = std::move(value); }
    const Value& FalseValue() const { return falseValue; }
    void SetFalseValue(Value value) { falseValue = std::move(value); }

protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;

private:
    bool IsMet(const Value& value) const;

    Value conditionValue;
    Value trueValue;
    Value falseValue;
};

// --- Enumerations

class EnumToInt32Converter : public ValueConverter {
    CLASS(EnumToInt32Converter, ValueConverter)
public:
    const Type* EnumType() const { return enumType; }
    void SetEnumType(const Type* value) { enumType = value; }

protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;

private:
    const Type* enumType = nullptr;
};

/// Whether the flag in the parameter, a member or its name, is set. On the way back the flag stands alone.
class IsEnumFlagSetConverter : public ValueConverter {
    CLASS(IsEnumFlagSetConverter, ValueConverter)
public:
    static const Ref<IsEnumFlagSetConverter>& Instance();

protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;
};

// --- Numbers

class DurationToMillisecondConverter final : public ValueConverter {
    CLASS(DurationToMillisecondConverter, ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;
};

class GridLengthConverter : public ValueConverter {
    CLASS(GridLengthConverter, ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;
};

/// Moves a background more slowly than what scrolls in front of it.
class ParallaxConverter : public ValueConverter {
    CLASS(ParallaxConverter, ValueConverter)
public:
    double Factor() const { return factor; }
    void SetFactor(double value) { factor = value; }
    double Offset() const { return offset; }
    void SetOffset(double value) { offset = value; }

protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;

private:
    double factor = -0.1;
    double offset = 0;
};

/// 0.5 becomes 50, or "50%" with the parameter "%".
class PercentageConverter : public ValueConverter {
    CLASS(PercentageConverter, ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;
};

/// Puts the value into the format in the parameter, such as "{0:N0} lines".
class StringFormatConverter : public ValueConverter {
    CLASS(StringFormatConverter, ValueConverter)
public:
    /// Whether null stays null.
    bool IsNullAllowed() const { return isNullAllowed; }
    void SetIsNullAllowed(bool value) { isNullAllowed = value; }

protected:
    Value ToTarget(const Value& value, const Context& context) const override;

private:
    bool isNullAllowed = false;
};

/// For headings.
class UpperCaseConverter final : public ValueConverter {
    CLASS(UpperCaseConverter, ValueConverter)
protected:
    Value ToTarget(const Value& value, const Context& context) const override;
};

// --- Sides and corners: the parameter names those that count, such as "Left,Right"; without one all do.

class ThicknessConverter : public ValueConverter {
    CLASS(ThicknessConverter, ValueConverter)
public:
    bool AllowNegative() const { return allowNegative; }
    void SetAllowNegative(bool value) { allowNegative = value; }
    double Multiplier() const { return multiplier; }
    void SetMultiplier(double value) { multiplier = value; }

protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;

private:
    double Limited(double width) const { return allowNegative || width > 0 ? width : 0; }

    bool allowNegative = true;
    double multiplier = 1;
};

class CornerRadiusConverter : public ValueConverter {
    CLASS(CornerRadiusConverter, ValueConverter)
public:
    /// Mirrors the corners along this direction.
    std::optional<platform::Orientation> InversionOrientation() const { return inversionOrientation; }
    void SetInversionOrientation(std::optional<platform::Orientation> value) { inversionOrientation = value; }

protected:
    Value ToTarget(const Value& value, const Context& context) const override;
    Value ToSource(const Value& value, const Context& context) const override;

private:
    platform::CornerRadius Invert(const platform::CornerRadius& radius) const;

    std::optional<platform::Orientation> inversionOrientation;
};

/// Lets markup make all of them.
void DescribeValueConverters();

}  // namespace veltramond::ui
