#pragma once

#include "veltramond/editboxes/parts/part.h"
#include "veltramond/editboxes/values/components.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::editboxes {

/// Values of one or several numbers in boxes: "1.5, 2". Each number has its own bounds and steps.
template <class T>
class ComponentHelper {
public:
    using Numbers = Components<T>;
    using Number = typename Numbers::Number;
    static constexpr bool IsComposite = Numbers::Count > 1;

    /// None for text that is no such value; it is not empty. Numbers that stand in the text as they are written for the
    /// known value are taken from there, with all that the format hides.
    static std::optional<T> TryConvertFromString(std::u16string_view text, std::u16string_view format,
                                                 const std::optional<T>& known = std::nullopt);
    static std::u16string ConvertToString(const T& value, std::u16string_view format);
    static PartList GenerateParts(std::u16string_view format);
    static T Range(const T& value, const T& minimum, const T& maximum, const NumberRules& rules);
    /// Number by number; NaN equals NaN.
    static bool AreEqual(const T& left, const T& right);
    /// One number goes a step; the others stay.
    static T Increment(const T& value, int component, Number delta,
                       const IncrementalChangeRequest<std::optional<T>>& request);
};

using PointHelper = ComponentHelper<Point>;
using SizeHelper = ComponentHelper<Size>;
using RectHelper = ComponentHelper<Rect>;
using ThicknessHelper = ComponentHelper<platform::Thickness>;
using CornerRadiusHelper = ComponentHelper<platform::CornerRadius>;

/// One number in the text of a box.
template <class T>
class ComponentPart : public FormattedPartBase, public ISpinnablePart<std::optional<T>> {
public:
    explicit ComponentPart(int component) : component(component) {}

    std::optional<int> TryParseText(const PartList& parts, std::u16string_view text, int startOffset,
                                    const base::Culture& culture) const override;
    bool ApplyIncrementalChange(IncrementalChangeRequest<std::optional<T>>& request) const override;

private:
    int component;
};

/// Lets a picker, which always has a value, begin at zero when its box is empty.
class EmptyAsZeroConverter : public Object, public platform::IValueConverter {
    CLASS(EmptyAsZeroConverter, Object)
public:
    Value Convert(const Value& value, const Type& targetType, const Value& parameter, std::u16string_view language) override;
    Value ConvertBack(const Value& value, const Type&, const Value&, std::u16string_view) override { return value; }
};

extern template class ComponentHelper<double>;
extern template class ComponentHelper<float>;
extern template class ComponentHelper<int16_t>;
extern template class ComponentHelper<int32_t>;
extern template class ComponentHelper<int64_t>;
extern template class ComponentHelper<Point>;
extern template class ComponentHelper<Size>;
extern template class ComponentHelper<Rect>;
extern template class ComponentHelper<platform::Thickness>;
extern template class ComponentHelper<platform::CornerRadius>;

}  // namespace veltramond::editboxes
