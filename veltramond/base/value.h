/*
 * Lets one variable carry a value of nearly any type. A Value is 16 bytes of storage and a pointer
 * to a table of functions for the stored type; no table means null. The constructors reach
 * Construct, most through Store, which fills the storage and sets the table; copying, comparing,
 * hashing and destroying then go through it. The table's address also serves as the type tag by
 * which TryGet, and with it Is and As, recognise a plain value. Objects of every class are stored
 * as a reference to Object, so their class is found by dynamic cast.
 */
#pragma once

#include "veltramond/base/errors.h"
#include "veltramond/base/type.h"

#include <cmath>
#include <concepts>
#include <cstddef>
#include <new>
#include <utility>

namespace veltramond::base {

template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};

/// Any value or shared object, or null. Two are equal when both are null, the same object, or of one type with equal
/// values; NaN equals NaN.
class Value {
public:
    Value() = default;
    Value(std::nullptr_t) {}
    // The text must end with a zero unit, and the pointer must not be null.
    Value(const char16_t* text) : Value(std::u16string(text)) {}
    Value(std::u16string_view text) : Value(std::u16string(text)) {}
    // Leaves copies and moves of Value, and whatever converts to a text view, to the other
    // constructors. A raw pointer to anything but UTF-16 text or a Type does not compile.
    template <class T>
    requires(!std::same_as<std::remove_cvref_t<T>, Value> && !std::is_pointer_v<std::remove_cvref_t<T>> &&
             !std::convertible_to<T, std::u16string_view>) Value(T&& value) {
        Store(std::forward<T>(value));
    }
    Value(std::u16string text) { Construct<std::u16string>(std::move(text)); }
    Value(const base::Type* type) {
        // A null pointer gives a null value, not a stored null pointer.
        if (type) Construct<const base::Type*>(type);
    }

    Value(const Value& other) : operations(other.operations) {
        if (operations) operations->copy(other.storage, storage);
    }
    Value(Value&& other) noexcept : operations(std::exchange(other.operations, nullptr)) { TakeStorage(other); }
    // Copies first and then moves the copy in, so a copy that throws leaves the old value, and
    // assigning a value to itself does no harm.
    Value& operator=(const Value& other) { return *this = Value(other); }
    Value& operator=(Value&& other) noexcept {
        // Without this test, moving a value into itself would clear it.
        if (this != &other) {
            Clear();
            operations = std::exchange(other.operations, nullptr);
            TakeStorage(other);
        }
        return *this;
    }
    ~Value() { Clear(); }

    bool IsNull() const { return !operations; }
    /// The run-time type; null for null.
    const base::Type* Type() const { return operations ? &operations->type(storage) : nullptr; }

    /// Whether As<T> succeeds. Null passes for references and optional values only.
    template <class T>
    bool Is() const {
        if constexpr (RefTarget<T>::IsRef) {
            // For a plain value Object() is empty, so the answer is false rather than a cast of
            // something else.
            return IsNull() || (Object() && dynamic_cast<typename RefTarget<T>::Type*>(Object().get()));
        } else if constexpr (IsOptional<T>::value) {
            return IsNull() || Is<typename T::value_type>();
        } else if constexpr (std::same_as<T, Value>) {
            return true;
        } else {
            return TryGet<T>() != nullptr;
        }
    }

    /// The value as exactly this type; a foreign one is an invalid cast. Null gives a null reference or no value.
    template <class T>
    T As() const {
        if constexpr (RefTarget<T>::IsRef) {
            auto target = std::dynamic_pointer_cast<typename RefTarget<T>::Type>(Object());
            // An empty target is right only for null; otherwise the object is of another class, or
            // a plain value is stored.
            if (!target && !IsNull()) ThrowInvalidCast(TypeOf<T>());
            return target;
        } else if constexpr (IsOptional<T>::value) {
            return IsNull() ? T() : T(As<typename T::value_type>());
        } else if constexpr (std::same_as<T, Value>) {
            return *this;
        } else {
            // Nothing is converted: a stored int32_t 5 is an invalid cast for int64_t, while
            // ToInteger reads it.
            const T* value = TryGet<T>();
            if (!value) ThrowInvalidCast(TypeOf<T>());
            return *value;
        }
    }

    /// The stored value in place, or null when it is of another type.
    template <class T>
    const T* TryGet() const {
        // Each type has its own table, so comparing addresses compares types. A reference to a
        // derived class never matches, since objects are stored under Ref<Object>.
        if (operations != &OperationsOf<T>) return nullptr;
        return static_cast<const T*>(Address<T>(storage));
    }

    /// The shared object, or null when this is null or a plain value.
    const Ref<base::Object>& Object() const;

    /// Numbers and members of enumerations as an integer.
    std::optional<int64_t> ToInteger() const {
        return operations && operations->integer ? operations->integer(storage) : std::nullopt;
    }

    size_t Hash() const { return operations ? operations->hash(storage) : 0; }
    friend bool operator==(const Value& left, const Value& right) {
        // Equal tables mean equal stored types, which equals relies on when it reads both storages
        // as T. An int32_t 1 and an int64_t 1 therefore differ, and objects compare by address.
        return left.operations == right.operations &&
               (!left.operations || left.operations->equals(left.storage, right.storage));
    }

private:
    // What a Value needs to know about its content once the static type is gone. The functions get
    // the raw storage and must only be called while it holds their type.
    struct Operations {
        const base::Type& (*type)(const std::byte*);
        void (*copy)(const std::byte*, std::byte*);
        void (*destroy)(std::byte*);
        bool (*equals)(const std::byte*, const std::byte*);
        size_t (*hash)(const std::byte*);
        std::optional<int64_t> (*integer)(const std::byte*);
    };

    // Small plain values live in the value itself; of larger ones it holds a shared constant copy.
    template <class T>
    static constexpr bool IsInline = sizeof(T) <= 16 && alignof(T) <= 8 && std::is_trivially_copyable_v<T>;

    template <class T>
    static const void* Address(const std::byte* storage) {
        // A reference to Object is itself the value sought; for a larger type the shared pointer
        // in the storage is followed to its copy.
        if constexpr (IsInline<T> || std::same_as<T, Ref<base::Object>>) {
            return std::launder(reinterpret_cast<const T*>(storage));
        } else {
            return std::launder(reinterpret_cast<const std::shared_ptr<const T>*>(storage))->get();
        }
    }
    template <class T>
    static const T& Get(const std::byte* storage) {
        return *static_cast<const T*>(Address<T>(storage));
    }
    // A reference is not trivially copyable, yet it stays in the storage instead of going behind a
    // second shared pointer.
    template <class T>
    static constexpr bool IsShared = !IsInline<T> && !std::same_as<T, Ref<base::Object>>;
    template <class T>
    using Stored = std::conditional_t<IsShared<T>, std::shared_ptr<const T>, T>;

    template <class T>
    static bool AreEqual(const T& left, const T& right) {
        if constexpr (std::floating_point<T>) {
            return left == right || (std::isnan(left) && std::isnan(right));
        } else {
            return left == right;
        }
    }
    template <class T>
    static size_t HashOf(const T& value) {
        if constexpr (requires { std::hash<T>()(value); }) {
            return std::hash<T>()(value);
        } else {
            // Types without a standard hash all give 0. They still work as keys, told apart by
            // equality alone, but lookups among many of them are slow.
            return 0;
        }
    }
    template <class T>
    static std::optional<int64_t> IntegerOf(const T& value) {
        // bool and char16_t count as integers too: true gives 1 and u'A' gives 65.
        if constexpr (std::is_enum_v<T> || std::integral<T>) {
            return static_cast<int64_t>(value);
        } else {
            return std::nullopt;
        }
    }

    template <class T>
    static const base::Type& TypeIn(const std::byte* storage) {
        if constexpr (std::same_as<T, Ref<base::Object>>) {
            // Asks the object itself, so a stored TextBox reports its own class and not Object.
            // The reference is never empty, because Store turns an empty one into null.
            return Get<T>(storage)->GetType();
        } else {
            return TypeOf<T>();
        }
    }

    // One table per type. Its copy function duplicates what is stored, so for a larger value it
    // makes another owner of the same constant copy, not a new one.
    template <class T>
    static inline const Operations OperationsOf = {
        .type = &TypeIn<T>,
        .copy = [](const std::byte* from,
                   std::byte* to) { new (to) Stored<T>(*std::launder(reinterpret_cast<const Stored<T>*>(from))); },
        .destroy = [](std::byte* storage) { std::destroy_at(std::launder(reinterpret_cast<Stored<T>*>(storage))); },
        .equals = [](const std::byte* left, const std::byte* right) { return AreEqual(Get<T>(left), Get<T>(right)); },
        .hash = [](const std::byte* storage) { return HashOf(Get<T>(storage)); },
        .integer = [](const std::byte* storage) { return IntegerOf(Get<T>(storage)); },
    };

    // Expects a null Value, since it overwrites the storage without destroying anything.
    template <class T>
    void Construct(T value) {
        if constexpr (IsShared<T>) {
            new (storage) Stored<T>(std::make_shared<const T>(std::move(value)));
        } else {
            new (storage) T(std::move(value));
        }
        // Set last, so that the value counts as null until its storage is filled.
        operations = &OperationsOf<T>;
    }

    template <class Given>
    void Store(Given&& value) {
        using T = std::remove_cvref_t<Given>;
        if constexpr (RefTarget<T>::IsRef) {
            using Target = std::remove_const_t<typename RefTarget<T>::Type>;
            if (!value) return;
            if constexpr (std::is_base_of_v<base::Object, Target>) {
                // Constness is dropped here, so a reference to a const object can be read back as
                // one to a mutable object.
                Construct<Ref<base::Object>>(std::const_pointer_cast<Target>(std::forward<Given>(value)));
            } else {
                // An interface need not derive from Object, so the cast goes through the actual
                // object to find its Object part.
                auto object = std::dynamic_pointer_cast<base::Object>(std::const_pointer_cast<Target>(value));
                if (!object) ThrowInvalidCast(base::Object::StaticType());
                Construct<Ref<base::Object>>(std::move(object));
            }
        } else if constexpr (IsOptional<T>::value) {
            // The content is stored under its own type: an optional holding 5 equals a plain 5,
            // and an empty one leaves null.
            if (value) Store(*std::forward<Given>(value));
        } else {
            Construct<T>(std::forward<Given>(value));
        }
    }

    void Clear() {
        // The table is taken away before the content is destroyed, so a destructor that looks at
        // this value again finds null.
        if (auto* ending = std::exchange(operations, nullptr)) ending->destroy(storage);
    }
    // What is stored is plain or a shared pointer: both may be moved as bytes.
    void TakeStorage(Value& other) {
        // The caller has already taken the table from other, so only this value will destroy what
        // the bytes own.
        if (operations) std::copy_n(other.storage, sizeof storage, storage);
    }

    [[noreturn]] void ThrowInvalidCast(const base::Type& wanted) const;

    const Operations* operations = nullptr;
    // Size and alignment match the limits in IsInline, and must also hold a shared pointer; change
    // them together.
    alignas(8) std::byte storage[16];
};

// Stands here because it needs the complete Value. MakeType hands its address to Type as the box
// function. The number is not checked against the members, so combined flags pass.
template <class T>
Value BoxMember(int64_t number) {
    return Value(static_cast<T>(number));
}

}  // namespace veltramond::base

// Lets Value be a key in the standard unordered containers.
template <>
struct std::hash<veltramond::base::Value> {
    size_t operator()(const veltramond::base::Value& value) const { return value.Hash(); }
};
