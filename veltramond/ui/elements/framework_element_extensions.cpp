/*
 * Helpers that take an element from outside and measure, bind, animate or scroll it, or look up
 * its resources and style setters. They keep no state of their own: what they change lives in the
 * element, in a storyboard or in the dispatcher's queue. Natural size is found by lifting the
 * element's own width and height for the length of one measurement and then putting them back.
 * Scrolling is only queued, so its effect is not there yet when the call returns.
 */
#include "veltramond/ui/elements/framework_element_extensions.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/platform/animation/key_frames.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/windows/core_dispatcher.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <algorithm>
#include <cmath>

namespace veltramond::ui {

using platform::FrameworkElement;

bool FrameworkElementExtensions::Focus(platform::Control& control) {
    return control.Focus(platform::FocusState::Programmatic);
}

// --- Size

Size FrameworkElementExtensions::GetCurrentSize(const FrameworkElement& element) {
    // An unset width or height reads as NaN, which must not get into later sums. With a set width
    // of 120, an actual 80 gives 80 and an actual 0 gives 120; with NaN set and 0 actual the
    // answer is 0.
    auto choose = [](double actual, double set) { return actual > 0 ? actual : std::isnan(set) ? 0 : set; };
    return {choose(element.ActualWidth(), element.Width()), choose(element.ActualHeight(), element.Height())};
}

Size FrameworkElementExtensions::GetMeasuredSize(FrameworkElement& element, double width) {
    // The height is left unbounded, so that the answer tells how tall the content gets in this
    // width. Measure has to come first, since DesiredSize only repeats the result of the last
    // measurement.
    element.Measure({width, platform::Infinity});
    return element.DesiredSize();
}

Size FrameworkElementExtensions::GetDesiredSize(FrameworkElement& element) {
    Size size;
    // The size is read inside the action, while width and height are still cleared. After it they
    // are back and would count in a new measurement.
    ClearSizeWhile(element, [&] { size = GetMeasuredSize(element, platform::Infinity); });
    return size;
}

namespace {

/// Takes back what was set for a property, as long as it lives.
class ClearedValue {
public:
    // The local value is read before the body clears it; the other way round there would be
    // nothing left to put back.
    ClearedValue(FrameworkElement& element, const platform::DependencyProperty& property)
        : element(element), property(property), value(element.ReadLocalValue(property)) {
        element.ClearValue(property);
    }
    ~ClearedValue() {
        // A property that was bound gets its binding again, not the value that the binding last
        // had, so that it goes on following its source. UnsetValue means that nothing had been set
        // here, and then the property stays cleared.
        if (auto* binding = base::As<platform::BindingExpression>(value.Object().get())) {
            element.SetBinding(
                property, std::static_pointer_cast<const platform::Binding>(binding->ParentBinding().shared_from_this()));
        } else if (value != platform::DependencyProperty::UnsetValue()) {
            element.SetValue(property, value);
        }
    }

private:
    FrameworkElement& element;
    const platform::DependencyProperty& property;
    Value value;
};

}  // namespace

void FrameworkElementExtensions::ClearSizeWhile(FrameworkElement& element, const std::function<void()>& action) {
    // Both are cleared before the action runs and restored when the scope ends, the height first.
    // That also happens when the action throws.
    ClearedValue width(element, FrameworkElement::WidthProperty());
    ClearedValue height(element, FrameworkElement::HeightProperty());
    action();
}

// --- Binding and animation

void FrameworkElementExtensions::BindToProperty(FrameworkElement& element, const platform::DependencyProperty& property,
                                                Ref<Object> source, platform::PropertyPath path, platform::BindingMode mode,
                                                Ref<platform::IValueConverter> converter, Value converterParameter) {
    element.SetBinding(property, Make<platform::Binding>(platform::Binding::Settings{
                                     .path = std::move(path),
                                     .source = std::move(source),
                                     .mode = mode,
                                     .converter = std::move(converter),
                                     .converterParameter = std::move(converterParameter),
                                 }));
}

// Fractions such as 0.25 seconds survive; what is finer than a tick of TimeSpan is cut off.
static platform::TimeSpan ToTimeSpan(double seconds) {
    return std::chrono::duration_cast<platform::TimeSpan>(std::chrono::duration<double>(seconds));
}

void FrameworkElementExtensions::AnimateDoubleProperty(const Ref<FrameworkElement>& element,
                                                       std::u16string_view propertyPath, double targetValue,
                                                       const AnimationSettings& settings) {
    // Zero is allowed: the frames then all stand at time 0, and the value jumps instead of moving.
    if (settings.duration < 0) throw base::ArgumentOutOfRangeException(u"timeSpan");
    auto animation = Make<platform::KeyFrameAnimation>();
    // Returns the frame after adding it, so that the caller can still give it an easing.
    auto addFrame = [&](double seconds, double value) {
        auto frame = Make<platform::KeyFrame>();
        frame->SetKeyTime(ToTimeSpan(seconds));
        frame->SetValue(value);
        animation->KeyFrames().Add(frame);
        return frame;
    };
    // With a start of 0, a target of 40, an end of 100 and a duration of 0.2, the frames are 0 at
    // 0 s, 40 at 0.2 s and 100 at 0.2 s: the value glides to 40 and then jumps to 100. The last
    // two share their time, so the end value has to be added after the target.
    if (settings.startValue) addFrame(0, *settings.startValue);
    addFrame(settings.duration, targetValue)->SetEasingFunction(Make<platform::QuadraticEase>());
    if (settings.endValue) addFrame(settings.duration, *settings.endValue);

    auto storyboard = Make<platform::Storyboard>();
    storyboard->SetBeginTime(ToTimeSpan(settings.beginTime));
    // Begin looks up the target and the path, so both must be set before it.
    platform::Storyboard::SetTarget(*animation, element);
    platform::Storyboard::SetTargetProperty(*animation, std::u16string(propertyPath));
    storyboard->Children().Add(animation);
    storyboard->Begin();
}

// --- Scrolling

void FrameworkElementExtensions::BringIntoView(const Ref<FrameworkElement>& element) {
    // Captures a plain reference, which does not keep the element alive by itself.
    auto scroll = [&element = *element] {
        // Goes from the inner viewers to the outer ones, and each is asked to show the element
        // itself, not the viewer inside it. GetAncestor has to start above the place it is given,
        // or the loop would not end.
        for (const platform::UIElement* place = &element; place;) {
            auto* viewer = VisualTreeHelperExtended::GetAncestor<platform::ScrollViewer>(*place);
            if (viewer) viewer->BringIntoView(element);
            place = viewer;
        }
    };
    // At idle priority, layout that is already waiting comes first, so the viewers scroll by
    // current positions. Nobody waits for the outcome.
    element->Dispatcher()->RunAsync(platform::CoreDispatcherPriority::Idle, scroll, element).Forget();
}

// --- Resources and styles

Value UIElementExtensions::TryFindResource(const FrameworkElement& element, const Value& resourceKey) {
    // A key that is not found and a resource that is itself null both come out as null here.
    return platform::ResourceDictionary::FindFor(element, resourceKey).value_or(Value());
}

Value UIElementExtensions::FindResource(const FrameworkElement& element, const Value& resourceKey) {
    Value resource = TryFindResource(element, resourceKey);
    // For the same reason, a resource that is stored as null counts as missing and ends in the
    // exception.
    if (!resource.IsNull()) return resource;
    // The invariant culture keeps the message the same for every user: a key of 1.5 is not written
    // as 1,5.
    throw base::ArgumentException(u"resourceKey", base::FormatComposite(u"A resource with key '{0}' wasn't found.",
                                                                        {resourceKey}, base::Culture::Invariant()));
}

const platform::Setter* StyleExtensions::GetSetter(const platform::Style& style,
                                                   const platform::DependencyProperty& property) {
    // The nearest style comes first, so a setter in a derived style hides the one it overrides.
    // The result points into that style's own list and is good only as long as the list stays
    // unchanged.
    for (const auto* place = &style; place; place = place->BasedOn().get()) {
        auto setter = std::ranges::find_if(place->Setters(), [&](const auto& each) { return each.property == property; });
        if (setter != place->Setters().end()) return &*setter;
    }
    return nullptr;
}

}  // namespace veltramond::ui
