/*
 * Turns text, steps and resets into valid numbers for a family of edit boxes, for single numbers
 * as well as for points, sizes or thicknesses. NumberEditBoxOf holds the logic and reads its
 * limits from the properties that each concrete box declares through the macros below, so it keeps
 * no state of its own. Text is parsed with ResolvedFormat and may then be coerced; a step starts
 * from IntermediateValue; a change of range or rules moves Value itself. Coerce is where bounds
 * and rules meet, and validity is defined by it.
 */
#pragma once

#include "veltramond/editboxes/boxes/part_edit_box_base.h"
#include "veltramond/editboxes/values/component_helper.h"

#include <cmath>

namespace veltramond::editboxes {

/// What the popup of a box for numbers shows.
enum class NumberEditBoxPickerKind { Default = 0, Calculator = 1 };

/// What boxes for numbers and for values of several numbers have in common. Each of them has the properties that
/// NUMBER_EDIT_BOX declares, of its own type:
///
///     Minimum, Maximum         bounds; a new one moves a value that lies outside
///     SmallChange, LargeChange the steps of arrows, and of pages or with Shift
///     DefaultValue             for a box that may not be empty
///     Format                   how numbers are written; ResolvedFormat is the one in force
template <class Box, class T>
class NumberEditBoxOf : public PartEditBox<std::optional<T>> {
protected:
    using Helper = ComponentHelper<T>;
    using Request = IncrementalChangeRequest<std::optional<T>>;
    static constexpr std::u16string_view DefaultFormat = NumericHelper<typename Helper::Number>::DefaultFormat;

    std::u16string ConvertToString(const std::optional<T>& value) const override {
        return value ? Helper::ConvertToString(*value, Self().ResolvedFormat()) : std::u16string();
    }

    std::optional<std::optional<T>> TryConvertFromString(std::u16string_view text, bool canCoerce) const override {
        if (text.empty()) return Self().IsNullAllowed() ? std::optional(std::optional<T>()) : std::nullopt;
        auto known = this->ShownValue().template As<std::optional<T>>();
        auto value = Helper::TryConvertFromString(text, Self().ResolvedFormat(), known);
        if (!value) return std::nullopt;
        // Without coercion the number comes back as typed, even outside the bounds, and
        // IsValidValue is left to refuse it. With Minimum 0 and Maximum 10, the text 12 gives 12
        // without coercion and 10 with it.
        return std::optional<T>(canCoerce ? Coerce(*value) : *value);
    }

    // A number is valid when coercion would leave it as it is, so a rule added to Rules() counts
    // for both. With RoundingDecimalPlace 2, 1.234 is refused because it would become 1.23. A
    // plain == would not do here, as NaN never equals itself.
    bool IsValidValue(const std::optional<T>& value) const override {
        return value ? Helper::AreEqual(Coerce(*value), *value) : Self().IsNullAllowed();
    }

    // Null passes through even where it is not allowed; IsValidValue is what refuses it.
    std::optional<T> CoerceValue(const std::optional<T>& value) const override {
        return value ? std::optional(Coerce(*value)) : value;
    }

    void ResetValue() override {
        // Drops a pending edit first. If Value already is the target, the change below may bring
        // no callback, and the typed text would stay in the box.
        this->UpdateIntermediateValueAndTextFromValue();
        // DefaultValue may lie outside the bounds, so it is coerced as well: 0 with Minimum 5
        // resets to 5.
        Self().ChangeValue(Box::ValueProperty(),
                           Self().IsNullAllowed() ? std::optional<T>() : std::optional<T>(Coerce(Self().DefaultValue())));
    }

    // Always answers with a request, so Step in PartEditBox never gives up for lack of one. It
    // starts from IntermediateValue, so a step builds on what is typed but not yet committed.
    std::optional<Request> CreateIncrementalChangeRequest(IncrementalChangeRequestKind kind) override {
        Request request{.kind = kind,
                        .value = this->IntermediateValue().template As<std::optional<T>>(),
                        .smallChange = Self().SmallChange(),
                        .largeChange = Self().LargeChange(),
                        .minimum = Self().Minimum(),
                        .maximum = Self().Maximum()};
        request.roundingDecimalPlace = Rules().roundingDecimalPlace;
        request.spinWrapping = Self().SpinWrapping();
        if (!request.value) {
            // An empty box has nothing to step from. The kind None makes Step return this value
            // without asking the part: with DefaultValue 0 and SmallChange 1, the first step gives
            // 0 and the next one 1.
            request.kind = IncrementalChangeRequestKind::None;
            request.value = Coerce(Self().DefaultValue());
        }
        return request;
    }

    PartList GenerateParts() const override { return Helper::GenerateParts(Self().ResolvedFormat()); }

    Ref<platform::DataTemplate> PickerTemplate() const override {
        if constexpr (requires(const Box& box) { box.PickerKind(); }) {
            if (Self().PickerKind() == NumberEditBoxPickerKind::Calculator) return Self().CalculatorPopupContentTemplate();
        }
        return PartEditBox<std::optional<T>>::PickerTemplate();
    }

    /// I and N write what no digits can say, where that is allowed.
    bool ProcessTextInput(char16_t letter) override;

    // The properties' callbacks
    void OnFormatChanged() {
        // ResolvedFormat comes first, because both the new parts and the new text are made from
        // it. Writing the text from Value also drops an edit that was not committed.
        Self().SetValue(Box::ResolvedFormatProperty(), NumberHelper::GetResolvedFormat(Self().Format(), DefaultFormat));
        this->InvalidateParts();
        this->UpdateIntermediateValueAndTextFromValue();
    }
    /// Only what lies outside moves.
    void OnRangeChanged() {
        auto rules = Rules();
        // Otherwise a new bound would also round: with RoundingDecimalPlace 1 and Minimum raised
        // from 0 to 1, a value of 1.26 stays 1.26 instead of turning into 1.3.
        rules.roundingDecimalPlace.reset();
        if (auto value = Self().Value())
            Self().ChangeValue(Box::ValueProperty(), Helper::Range(*value, Self().Minimum(), Self().Maximum(), rules));
    }
    // Rounds too, unlike OnRangeChanged: when RoundingDecimalPlace becomes 1, 1.26 turns into 1.3.
    // Null is left alone.
    void OnRulesChanged() {
        if (auto value = Self().Value()) Self().ChangeValue(Box::ValueProperty(), Coerce(*value));
    }

private:
    // The cast is not checked: Box has to be the very class that derives from this base and names
    // itself as the first argument. Not for use while this base is being constructed or destroyed,
    // when there is no Box around it.
    Box& Self() { return static_cast<Box&>(*this); }
    const Box& Self() const { return static_cast<const Box&>(*this); }

    T Coerce(const T& value) const { return Helper::Range(value, Self().Minimum(), Self().Maximum(), Rules()); }

    NumberRules Rules() const {
        NumberRules rules;
        // A property that Box lacks leaves the default of NumberRules in place, and so does one
        // with a misspelt name, without any error. The test must stand in a method body, since Box
        // is still incomplete when this base class is instantiated.
        if constexpr (requires(const Box& box) { box.RoundingDecimalPlace(); }) {
            rules.roundingDecimalPlace = Self().RoundingDecimalPlace();
        }
        if constexpr (requires(const Box& box) { box.IsNaNAllowed(); }) rules.isNaNAllowed = Self().IsNaNAllowed();
        if constexpr (requires(const Box& box) { box.IsNegativeInfinityAllowed(); }) {
            rules.isNegativeInfinityAllowed = Self().IsNegativeInfinityAllowed();
        }
        if constexpr (requires(const Box& box) { box.IsPositiveInfinityAllowed(); }) {
            rules.isPositiveInfinityAllowed = Self().IsPositiveInfinityAllowed();
        }
        return rules;
    }
};

/// The properties of a box; see NumberEditBoxOf.
#define NUMBER_EDIT_BOX(T)                                          \
public:                                                             \
    using DependencyObject::SetValue;                               \
    PROPERTY(std::optional<T>, Value)                               \
    PROPERTY(T, DefaultValue)                                       \
    PROPERTY(T, Minimum)                                            \
    PROPERTY(T, Maximum)                                            \
    PROPERTY(T, SmallChange)                                        \
    PROPERTY(T, LargeChange)                                        \
    PROPERTY(std::u16string, Format)                                \
    READ_ONLY_PROPERTY(std::u16string, ResolvedFormat)              \
    const platform::DependencyProperty& ValueKey() const override { \
        return ValueProperty();                                     \
    }                                                               \
                                                                    \
private:                                                            \
    template <class Box, class Type>                                \
    friend class NumberEditBoxOf;

/// What numbers with decimals have besides.
#define ROUNDED_EDIT_BOX(T) \
    NUMBER_EDIT_BOX(T)      \
public:                     \
    /** At most so many. */ \
    PROPERTY(std::optional<int>, RoundingDecimalPlace)

/// What single numbers have besides.
#define PICKER_CHOICE                                                     \
    PROPERTY(NumberEditBoxPickerKind, PickerKind)                         \
    PROPERTY(Ref<platform::DataTemplate>, CalculatorPopupContentTemplate) \
    PROPERTY(Ref<const platform::Style>, CalculatorPopupPickerStyle)

class DoubleEditBox : public NumberEditBoxOf<DoubleEditBox, double> {
    CLASS(DoubleEditBox, PartEditBoxBase)
    ROUNDED_EDIT_BOX(double)
    PROPERTY(bool, IsNaNAllowed)
    PROPERTY(bool, IsNegativeInfinityAllowed)
    PROPERTY(bool, IsPositiveInfinityAllowed)
    PICKER_CHOICE
};

class SingleEditBox : public NumberEditBoxOf<SingleEditBox, float> {
    CLASS(SingleEditBox, PartEditBoxBase)
    ROUNDED_EDIT_BOX(float)
    PROPERTY(bool, IsNaNAllowed)
    PROPERTY(bool, IsNegativeInfinityAllowed)
    PROPERTY(bool, IsPositiveInfinityAllowed)
    PICKER_CHOICE
};

class Int16EditBox : public NumberEditBoxOf<Int16EditBox, int16_t> {
    CLASS(Int16EditBox, PartEditBoxBase)
    NUMBER_EDIT_BOX(int16_t)
public:
    // NUMBER_EDIT_BOX ends in a private section, so access is opened again before more properties
    // follow.
    PICKER_CHOICE
};

class Int32EditBox : public NumberEditBoxOf<Int32EditBox, int32_t> {
    CLASS(Int32EditBox, PartEditBoxBase)
    NUMBER_EDIT_BOX(int32_t)
public:
    PICKER_CHOICE
};

class Int64EditBox : public NumberEditBoxOf<Int64EditBox, int64_t> {
    CLASS(Int64EditBox, PartEditBoxBase)
    NUMBER_EDIT_BOX(int64_t)
public:
    PICKER_CHOICE
};

class PointEditBox : public NumberEditBoxOf<PointEditBox, Point> {
    CLASS(PointEditBox, PartEditBoxBase)
    ROUNDED_EDIT_BOX(Point)
    PROPERTY(bool, IsNaNAllowed)
    PROPERTY(bool, IsNegativeInfinityAllowed)
    PROPERTY(bool, IsPositiveInfinityAllowed)
};

class SizeEditBox : public NumberEditBoxOf<SizeEditBox, Size> {
    CLASS(SizeEditBox, PartEditBoxBase)
    ROUNDED_EDIT_BOX(Size)
    PROPERTY(bool, IsNaNAllowed)
    PROPERTY(bool, IsPositiveInfinityAllowed)
};

class RectEditBox : public NumberEditBoxOf<RectEditBox, Rect> {
    CLASS(RectEditBox, PartEditBoxBase)
    ROUNDED_EDIT_BOX(Rect)
    PROPERTY(bool, IsNaNAllowed)
    PROPERTY(bool, IsNegativeInfinityAllowed)
    PROPERTY(bool, IsPositiveInfinityAllowed)
};

/// "4" fills all sides, "4, 8" the sides and then top and bottom.
class ThicknessEditBox : public NumberEditBoxOf<ThicknessEditBox, platform::Thickness> {
    CLASS(ThicknessEditBox, PartEditBoxBase)
    ROUNDED_EDIT_BOX(platform::Thickness)
    PROPERTY(bool, IsNaNAllowed)
    PROPERTY(bool, IsNegativeInfinityAllowed)
    PROPERTY(bool, IsPositiveInfinityAllowed)
};

// Of the three special values only positive infinity can be switched here; for the others Rules()
// keeps the defaults.
class CornerRadiusEditBox : public NumberEditBoxOf<CornerRadiusEditBox, platform::CornerRadius> {
    CLASS(CornerRadiusEditBox, PartEditBoxBase)
    ROUNDED_EDIT_BOX(platform::CornerRadius)
    PROPERTY(bool, IsPositiveInfinityAllowed)
};

}  // namespace veltramond::editboxes

// The numbers repeat those of the enum by hand and have to change with it.
ENUMERATION(veltramond::editboxes::NumberEditBoxPickerKind, u"NumberEditBoxPickerKind", {u"Default", 0}, {u"Calculator", 1})
