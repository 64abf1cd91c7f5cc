#pragma once

#include "veltramond/base/event.h"
#include "veltramond/base/value.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace veltramond::base {

/// A property of a plain object that bindings and editors reach by its name.
struct PropertyDescription {
    std::u16string name;
    const Type* type;
    std::function<Value(const Object&)> get;
    /// Empty when the property can only be read.
    std::function<void(Object&, const Value&)> set;

    // What editors and writers of files like to know, as far as the class says it.
    std::function<Value()> defaultValue = {};
    std::function<void(Object&)> reset = {};
    std::function<bool(const Object&)> shouldSerialize = {};
    /// Calls the function after each change, where the property has an event of its own.
    std::function<Subscription(Object&, std::function<void()>)> subscribe = {};
    /// Objects and values of any type: whoever understands one finds it by its type.
    std::vector<Value> attributes = {};
    /// The class that described the property.
    const Type* componentType = nullptr;
    /// Whether it may hold no value: the type does not tell.
    bool isOptional = false;
};

/// Tells markup, bindings and stored files about a class: one statement per class in its library's RegisterTypes.
///
///     Describe<Person>(u"app").Maker().Property(u"Name", &Person::Name, &Person::SetName).Default(u"");
template <class T>
class Describe;

/// The class that a library registered under a short name, or null.
const Type* FindType(std::u16string_view library, std::u16string_view name);
/// The library that registered a class first; none for a class that nobody may name.
std::optional<std::u16string> FindLibrary(const Type& type);
/// A new object of a class that was registered with a maker; anything else is an InvalidOperationException.
Ref<Object> MakeObject(const Type& type);
bool CanMakeObject(const Type& type);
/// Looks through the class chain; null when no such property is described.
const PropertyDescription* FindProperty(const Type& type, std::u16string_view name);
/// All that FindProperty finds: first the class's own properties, by name, then those of its bases.
std::vector<const PropertyDescription*> PropertiesOf(const Type& type);
/// Reads a value of the type from text that a file holds. Enumerations need no parser; a type without one, and text that
/// it refuses, is a FormatException.
Value ParseValue(const Type& type, std::u16string_view text);

/// The enumerations that a class has properties of go with it, unless another library has registered them.
void RegisterType(std::u16string_view library, const Type& type);
void RegisterMaker(const Type& type, Ref<Object> (*make)());
/// The registered description may be completed while the program starts.
PropertyDescription& RegisterProperty(const Type& type, PropertyDescription property);
void RegisterParser(const Type& type, Value (*parse)(std::u16string_view));

template <class T>
class Describe {
public:
    explicit Describe(std::u16string_view library) { RegisterType(library, TypeOf<T>()); }

    Describe& Maker() {
        RegisterMaker(TypeOf<T>(), []() -> Ref<Object> { return Make<T>(); });
        return *this;
    }

    template <class Class, class Result>
    Describe& Property(std::u16string_view name, Result (Class::*getter)() const) {
        property = &RegisterProperty(TypeOf<T>(), Readable(name, getter));
        return *this;
    }

    template <class Class, class Result, class SetterClass, class Argument>
    Describe& Property(std::u16string_view name, Result (Class::*getter)() const, void (SetterClass::*setter)(Argument)) {
        Property(name, getter);
        property->set = [setter](Object& object, const Value& value) {
            (dynamic_cast<T&>(object).*setter)(value.As<std::remove_cvref_t<Argument>>());
        };
        return *this;
    }

    // More about the property before.
    Describe& Default(Value value) {
        property->defaultValue = [value = std::move(value)] { return value; };
        return *this;
    }
    template <class Class>
    Describe& Reset(void (Class::*reset)()) {
        property->reset = [reset](Object& object) { (dynamic_cast<T&>(object).*reset)(); };
        return *this;
    }
    template <class Class>
    Describe& ShouldSerialize(bool (Class::*shouldSerialize)() const) {
        property->shouldSerialize = [shouldSerialize](const Object& object) {
            return (dynamic_cast<const T&>(object).*shouldSerialize)();
        };
        return *this;
    }
    template <class Class, class Sender, class Arguments>
    Describe& Changed(Event<Sender, Arguments>& (Class::*event)()) {
        property->subscribe = [event](Object& object, std::function<void()> changed) {
            return (dynamic_cast<T&>(object).*event)().Subscribe([changed](Sender, Arguments) { changed(); });
        };
        return *this;
    }
    Describe& Attribute(Value attribute) {
        property->attributes.push_back(std::move(attribute));
        return *this;
    }

private:
    /// Of an optional value, what it holds when it holds anything.
    template <class Result>
    static const Type& TypeOfValue() {
        if constexpr (IsOptional<Result>::value) {
            return TypeOf<typename Result::value_type>();
        } else {
            return TypeOf<Result>();
        }
    }

    template <class Class, class Result>
    static PropertyDescription Readable(std::u16string_view name, Result (Class::*getter)() const) {
        using Plain = std::remove_cvref_t<Result>;
        return {.name = std::u16string(name),
                .type = &TypeOfValue<Plain>(),
                .get = [getter](const Object& object) { return Value((dynamic_cast<const T&>(object).*getter)()); },
                .isOptional = IsOptional<Plain>::value};
    }

    PropertyDescription* property = nullptr;
};

/// Several classes at once. Files can make objects of those that need no arguments.
template <class... Classes>
void DescribeAll(std::u16string_view library) {
    auto describe = [&]<class T>(Describe<T> description) {
        if constexpr (std::is_default_constructible_v<T>) description.Maker();
    };
    (describe(Describe<Classes>(library)), ...);
}

}  // namespace veltramond::base
