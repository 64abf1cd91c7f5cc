#pragma once

#include "veltramond/platform/properties/dependency_object.h"

#include <functional>
#include <type_traits>
#include <utility>

/// A class declares each of its properties in one line, and describes it in one row of the table in its .cpp file:
///
///     class Slider : public Control {
///         CLASS(Slider, Control)
///     public:
///         PROPERTY(double, Minimum)
///         PROPERTY(double, Value)
///
///     DEFINE_PROPERTY(Slider, Minimum, 0.0, Affects::Arrange)
///     DEFINE_PROPERTY(Slider, Value, 0.0, Affects::Arrange, &Slider::OnValueChanged)
///
/// That makes `MinimumProperty()`, `Minimum()` and `SetMinimum(value)`. A row holds the default, what a change affects, and
/// the member function that runs on it: without arguments, with (old, new), or with (const PropertyChange&). A class with a
/// property named Value also says `using DependencyObject::SetValue;`, or its setter hides the general one.
///
/// Where an interface asks for the two functions, the line ends with `override`: PROPERTY(bool, IsEnabled, override).
#define PROPERTY(ValueType, Name, ...)               \
    READ_ONLY_PROPERTY(ValueType, Name, __VA_ARGS__) \
    void Set##Name(ValueType value) __VA_ARGS__;

/// Where a base class or an interface asks for the getter only.
#define OVERRIDING_PROPERTY(ValueType, Name)      \
    READ_ONLY_PROPERTY(ValueType, Name, override) \
    void Set##Name(ValueType value);

/// Everybody may read it and bind to it; the class itself writes it with SetValue(NameProperty(), value).
#define READ_ONLY_PROPERTY(ValueType, Name, ...)                               \
    static const ::veltramond::platform::DependencyProperty& Name##Property(); \
    ValueType Name() const __VA_ARGS__;

/// A property for objects of any class: Canvas::SetLeft(element, 8). Its callback is a function that takes the object first.
#define ATTACHED_PROPERTY(ValueType, Name)                                              \
    static const ::veltramond::platform::DependencyProperty& Name##Property();          \
    static ValueType Get##Name(const ::veltramond::platform::DependencyObject& object); \
    static void Set##Name(::veltramond::platform::DependencyObject& object, ValueType value);

#define DEFINE_PROPERTY(Class, Name, ...)                                                                    \
    DEFINE_READABLE_PROPERTY(Ordinary, Class, Name, __VA_ARGS__)                                             \
    [[maybe_unused]] void Class::Set##Name(::veltramond::platform::ResultOf<decltype(&Class::Name)> value) { \
        DependencyObject::SetValue(Name##Property(), std::move(value));                                      \
    }

#define DEFINE_READ_ONLY_PROPERTY(Class, Name, ...) DEFINE_READABLE_PROPERTY(ReadOnly, Class, Name, __VA_ARGS__)

// For a class that writes the setter itself.
#define DEFINE_READABLE_PROPERTY(Kind, Class, Name, ...)                                        \
    DESCRIBE_PROPERTY(Kind, Class, Name, Class, &Class::Name, __VA_ARGS__)                      \
    auto Class::Name() const->::veltramond::platform::ResultOf<decltype(&Class::Name)> {        \
        return Get<::veltramond::platform::ResultOf<decltype(&Class::Name)>>(Name##Property()); \
    }

#define DEFINE_ATTACHED_PROPERTY(Class, Name, ...)                                                                     \
    DESCRIBE_PROPERTY(Attached, Class, Name, ::veltramond::platform::DependencyObject, &Class::Get##Name, __VA_ARGS__) \
    auto Class::Get##Name(const ::veltramond::platform::DependencyObject& object)                                      \
        ->::veltramond::platform::ResultOf<decltype(&Class::Get##Name)> {                                              \
        return object.Get<::veltramond::platform::ResultOf<decltype(&Class::Get##Name)>>(Name##Property());            \
    }                                                                                                                  \
    void Class::Set##Name(::veltramond::platform::DependencyObject& object,                                            \
                          ::veltramond::platform::ResultOf<decltype(&Class::Get##Name)> value) {                       \
        object.SetValue(Name##Property(), std::move(value));                                                           \
    }

/// The very property of another class, so that its value is taken over from there: text blocks share the font of controls.
#define DEFINE_SHARED_PROPERTY(Class, Name, Owner)                                              \
    const ::veltramond::platform::DependencyProperty& Class::Name##Property() {                 \
        return Owner::Name##Property();                                                         \
    }                                                                                           \
    auto Class::Name() const->::veltramond::platform::ResultOf<decltype(&Class::Name)> {        \
        return Get<::veltramond::platform::ResultOf<decltype(&Class::Name)>>(Name##Property()); \
    }                                                                                           \
    void Class::Set##Name(::veltramond::platform::ResultOf<decltype(&Class::Name)> value) {     \
        DependencyObject::SetValue(Name##Property(), std::move(value));                         \
    }                                                                                           \
    [[maybe_unused]] static const auto& registered##Class##Name = Class::Name##Property().AddOwner(Class::StaticType());

// The reference at the end registers the property when the program starts, so that markup and bindings find it by name.
#define DESCRIBE_PROPERTY(Kind, Class, Name, Target, Getter, Default, ...)             \
    const ::veltramond::platform::DependencyProperty& Class::Name##Property() {        \
        using Result = ::veltramond::platform::ResultOf<decltype(Getter)>;             \
        static const ::veltramond::platform::DependencyProperty property(              \
            u"" #Name, ::veltramond::platform::TypeOfProperty<Result>(), StaticType(), \
            [](const ::veltramond::base::Value& value) { return value.Is<Result>(); }, \
            ::veltramond::platform::DescribeValue<Target, Result>([] {                 \
                Result value = Default;                                                \
                return ::veltramond::base::Value(value);                               \
            } __VA_OPT__(, ) __VA_ARGS__),                                             \
            ::veltramond::platform::PropertyKind::Kind);                               \
        return property;                                                               \
    }                                                                                  \
    [[maybe_unused]] static const auto& registered##Class##Name = Class::Name##Property();

namespace veltramond::platform {

template <class Getter>
struct GetterResult;
template <class Class, class Result>
struct GetterResult<Result (Class::*)() const> {
    using Type = Result;
};
template <class Result>
struct GetterResult<Result (*)(const DependencyObject&)> {
    using Type = Result;
};
template <class Getter>
using ResultOf = typename GetterResult<Getter>::Type;

/// What the property holds when it holds anything.
template <class T>
const Type& TypeOfProperty() {
    if constexpr (base::IsOptional<T>::value) {
        return base::TypeOf<typename T::value_type>();
    } else {
        return base::TypeOf<T>();
    }
}

/// The object as the class whose callback is about to run; another one is an InvalidCastException.
template <class Target>
Target& CastTarget(DependencyObject& object) {
    if constexpr (std::is_same_v<Target, DependencyObject>) {
        return object;
    } else {
        if (auto* target = dynamic_cast<Target*>(&object)) return *target;
        throw base::InvalidCastException(u"The property does not belong to a " + std::u16string(object.GetType().Name()) +
                                         u".");
    }
}

/// The member function of a row as the property calls it.
template <class Target, class Result, class Callback>
PropertyChangedCallback MakeChangedCallback(Callback callback) {
    PropertyChangedCallback changed;
    if constexpr (std::is_invocable_v<Callback, Target&>) {
        changed = [callback](DependencyObject& object, const PropertyChange&) {
            std::invoke(callback, CastTarget<Target>(object));
        };
    } else if constexpr (std::is_invocable_v<Callback, Target&, const PropertyChange&>) {
        changed = [callback](DependencyObject& object, const PropertyChange& change) {
            std::invoke(callback, CastTarget<Target>(object), change);
        };
    } else if constexpr (!std::is_null_pointer_v<Callback>) {
        changed = [callback](DependencyObject& object, const PropertyChange& change) {
            std::invoke(callback, CastTarget<Target>(object), change.oldValue.As<Result>(), change.newValue.As<Result>());
        };
    }
    return changed;
}

/// One row of a class's table. Layers above may put an object in the callback's place that makes metadata of their own.
template <class Target, class Result, class Callback = std::nullptr_t>
Ref<const PropertyMetadata> DescribeValue(Value (*makeDefault)(), Affects affects = Affects::Nothing,
                                          Callback callback = nullptr) {
    if constexpr (requires { callback.template MakeMetadata<Target, Result>(makeDefault, affects); }) {
        return callback.template MakeMetadata<Target, Result>(makeDefault, affects);
    } else {
        return std::make_shared<const PropertyMetadata>(makeDefault, MakeChangedCallback<Target, Result>(callback), affects);
    }
}

}  // namespace veltramond::platform
