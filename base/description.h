#pragma once

#include "base/value.h"

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>

namespace veltramond::base {

/// A property of a plain object that bindings and editors reach by its name.
struct PropertyDescription {
    std::u16string name;
    const Type* type;
    std::function<Value(const Object&)> get;
    /// Empty when the property can only be read.
    std::function<void(Object&, const Value&)> set;
};

/// Tells markup, bindings and stored files about a class: one statement per class in its library's RegisterTypes.
///
///     Describe<Person>(u"app").Maker().Property(u"Name", &Person::Name, &Person::SetName);
template <class T>
class Describe;

/// The class that a library registered under a short name, or null.
const Type* FindType(std::u16string_view library, std::u16string_view name);
/// A new object of a class that was registered with a maker; anything else is an InvalidOperationException.
Ref<Object> MakeObject(const Type& type);
bool CanMakeObject(const Type& type);
/// Looks through the class chain; null when no such property is described.
const PropertyDescription* FindProperty(const Type& type, std::u16string_view name);
/// Reads a value of the type from text that a file holds. Enumerations need no parser; a type without one, and text that
/// it refuses, is a FormatException.
Value ParseValue(const Type& type, std::u16string_view text);

void RegisterType(std::u16string_view library, const Type& type);
void RegisterMaker(const Type& type, Ref<Object> (*make)());
void RegisterProperty(const Type& type, PropertyDescription property);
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
        RegisterProperty(TypeOf<T>(), Readable(name, getter));
        return *this;
    }

    template <class Class, class Result, class SetterClass, class Argument>
    Describe& Property(std::u16string_view name, Result (Class::*getter)() const, void (SetterClass::*setter)(Argument)) {
        auto property = Readable(name, getter);
        property.set = [setter](Object& object, const Value& value) {
            (dynamic_cast<T&>(object).*setter)(value.As<std::remove_cvref_t<Argument>>());
        };
        RegisterProperty(TypeOf<T>(), std::move(property));
        return *this;
    }

private:
    template <class Class, class Result>
    static PropertyDescription Readable(std::u16string_view name, Result (Class::*getter)() const) {
        return {std::u16string(name), &TypeOf<Result>(),
                [getter](const Object& object) { return Value((dynamic_cast<const T&>(object).*getter)()); }, nullptr};
    }
};

}  // namespace veltramond::base
