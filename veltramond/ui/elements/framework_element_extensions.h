#pragma once

#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/ui/names.h"

#include <functional>
#include <optional>
#include <string_view>

namespace veltramond::platform {
class Control;
class FrameworkElement;
}  // namespace veltramond::platform

namespace veltramond::ui {

class FrameworkElementExtensions {
public:
    /// Answers whether the control, or something in it, took the focus.
    static bool Focus(platform::Control& control);

    /// The size on the screen; before there is one, the size that was set, or 0.
    static Size GetCurrentSize(const platform::FrameworkElement& element);
    /// What the element wants in this width.
    static Size GetMeasuredSize(platform::FrameworkElement& element, double width);
    /// What the element wants if nobody sets any size.
    static Size GetDesiredSize(platform::FrameworkElement& element);
    /// Runs the action while the element has no width and height of its own.
    static void ClearSizeWhile(platform::FrameworkElement& element, const std::function<void()>& action);

    static void BindToProperty(platform::FrameworkElement& element, const platform::DependencyProperty& property,
                               Ref<Object> source, platform::PropertyPath path,
                               platform::BindingMode mode = platform::BindingMode::OneWay,
                               Ref<platform::IValueConverter> converter = nullptr, Value converterParameter = nullptr);

    struct AnimationSettings {
        double duration = 0;  // in seconds
        double beginTime = 0;
        std::optional<double> startValue;  // else the value in force
        std::optional<double> endValue;    // takes the target value's place when it is reached
    };
    /// Moves a number to a value, quickly at first. A negative duration is an ArgumentOutOfRangeException.
    static void AnimateDoubleProperty(const Ref<platform::FrameworkElement>& element, std::u16string_view propertyPath,
                                      double targetValue, const AnimationSettings& settings);

    /// Scrolls all viewers around the element as far as needed to show it, when nothing else is left to do.
    static void BringIntoView(const Ref<platform::FrameworkElement>& element);
};

class UIElementExtensions {
public:
    /// Null when neither the element, nor anything around it, nor the application knows the key.
    static Value TryFindResource(const platform::FrameworkElement& element, const Value& resourceKey);
    /// A missing one is an ArgumentException.
    static Value FindResource(const platform::FrameworkElement& element, const Value& resourceKey);
};

class StyleExtensions {
public:
    /// The style's first setter for the property, or that of the styles that it is based on; null when there is none.
    static const platform::Setter* GetSetter(const platform::Style& style, const platform::DependencyProperty& property);
};

}  // namespace veltramond::ui
