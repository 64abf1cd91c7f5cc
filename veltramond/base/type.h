#pragma once

#include "veltramond/base/object.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace veltramond::base {

class Value;

struct EnumerationMember {
    std::u16string_view name;
    int64_t value;
};

/// Describes a type at run time: its name, its place in the class chain, the members of an enumeration. There is one
/// object per type, so types are compared by address. What markup, bindings and stored files may name is added by
/// Describe (base/description.h).
class Type {
public:
    explicit Type(std::u16string_view name, const Type* baseType = nullptr) : name(name), baseType(baseType) {}
    Type(std::u16string_view name, std::span<const EnumerationMember> members, bool isFlags, Value (*box)(int64_t))
        : name(name), members(members), isFlags(isFlags), box(box) {}
    Type(const Type&) = delete;
    Type& operator=(const Type&) = delete;

    std::u16string_view Name() const { return name; }
    const Type* BaseType() const { return baseType; }
    /// Whether a value of the other type can stand where this one is asked for.
    bool IsAssignableFrom(const Type& other) const;

    bool IsEnumeration() const { return box != nullptr; }
    bool IsFlags() const { return isFlags; }
    std::span<const EnumerationMember> Members() const { return members; }
    /// The members' names for a number, joined by commas for flags; digits when no name fits.
    std::u16string FormatMember(int64_t number) const;
    /// The number for a member's name, or for a comma list of them when the members are flags.
    std::optional<int64_t> ParseMember(std::u16string_view text, bool ignoreCase = false) const;
    /// A boxed member of this enumeration.
    Value MakeMember(int64_t number) const;

    friend bool operator==(const Type& left, const Type& right) { return &left == &right; }

private:
    std::u16string_view name;
    const Type* baseType = nullptr;
    std::span<const EnumerationMember> members;
    bool isFlags = false;
    Value (*box)(int64_t) = nullptr;
};

/// The name of a type that is no class of ours: specialised by VALUE_TYPE.
template <class T>
struct ValueTypeName;
/// Name, members and kind of an enumeration: specialised by ENUMERATION and FLAGS.
template <class T>
struct EnumerationOf;

template <class T>
struct RefTarget {
    using Type = T;
    static constexpr bool IsRef = false;
};
template <class T>
struct RefTarget<std::shared_ptr<T>> {
    using Type = T;
    static constexpr bool IsRef = true;
};

template <class T>
concept HasClassDescription = requires {
    T::StaticType();
};

template <class T>
Value BoxMember(int64_t number);

template <class T>
Type MakeType() {
    if constexpr (std::is_enum_v<T>) {
        using Description = EnumerationOf<T>;
        return Type(Description::Name, Description::Members, Description::IsFlags, &BoxMember<T>);
    } else {
        return Type(ValueTypeName<T>::Name);
    }
}

/// The description of a type; of a reference, that of its target.
template <class T>
const Type& TypeOf() {
    using Target = std::remove_cv_t<typename RefTarget<std::remove_cvref_t<T>>::Type>;
    if constexpr (HasClassDescription<Target>) {
        return Target::StaticType();
    } else {
        // Compilers number several statics of one name differently. With a single one, programs and libraries that were
        // compiled by two of them share it.
        static const Type type = MakeType<Target>();
        return type;
    }
}

}  // namespace veltramond::base

/// Names a class in its own body, first line: CLASS(TextBox, Control).
#define CLASS(ClassName, BaseName)                                                           \
public:                                                                                      \
    static const ::veltramond::base::Type& StaticType() {                                    \
        static const ::veltramond::base::Type type(u"" #ClassName, &BaseName::StaticType()); \
        return type;                                                                         \
    }                                                                                        \
    const ::veltramond::base::Type& GetType() const override {                               \
        return StaticType();                                                                 \
    }                                                                                        \
                                                                                             \
private:

/// Names an interface in its own body, so that it can be a service key.
#define INTERFACE(InterfaceName)                                        \
public:                                                                 \
    static const ::veltramond::base::Type& StaticType() {               \
        static const ::veltramond::base::Type type(u"" #InterfaceName); \
        return type;                                                    \
    }                                                                   \
                                                                        \
private:

/// Outside all namespaces: VALUE_TYPE(veltramond::platform::Thickness, u"Thickness")
#define VALUE_TYPE(Qualified, NameText)                       \
    template <>                                               \
    struct veltramond::base::ValueTypeName<Qualified> {       \
        static constexpr std::u16string_view Name = NameText; \
    };

/// Outside all namespaces: ENUMERATION(veltramond::platform::Visibility, u"Visibility", {u"Visible", 0}, {u"Collapsed", 1})
#define ENUMERATION(Qualified, NameText, ...) DESCRIBED_ENUMERATION(Qualified, NameText, false, __VA_ARGS__)
#define FLAGS(Qualified, NameText, ...) DESCRIBED_ENUMERATION(Qualified, NameText, true, __VA_ARGS__)
#define DESCRIBED_ENUMERATION(Qualified, NameText, Flags, ...)                          \
    template <>                                                                         \
    struct veltramond::base::EnumerationOf<Qualified> {                                 \
        static constexpr std::u16string_view Name = NameText;                           \
        static constexpr bool IsFlags = Flags;                                          \
        static constexpr veltramond::base::EnumerationMember Members[] = {__VA_ARGS__}; \
    };

VALUE_TYPE(bool, u"Boolean")
VALUE_TYPE(char16_t, u"Char")
VALUE_TYPE(int32_t, u"Int32")
VALUE_TYPE(uint32_t, u"UInt32")
VALUE_TYPE(int64_t, u"Int64")
VALUE_TYPE(uint64_t, u"UInt64")
VALUE_TYPE(float, u"Single")
VALUE_TYPE(double, u"Double")
VALUE_TYPE(std::u16string, u"String")
VALUE_TYPE(veltramond::base::Value, u"Object")
VALUE_TYPE(const veltramond::base::Type*, u"Type")
