#pragma once

#include <memory>
#include <type_traits>
#include <utility>

namespace veltramond::base {

class Type;

/// What several hold. The last holder frees it.
template <class T>
using Ref = std::shared_ptr<T>;

/// A link that must not keep its target alive: everything that points upward or sideways.
template <class T>
using WeakRef = std::weak_ptr<T>;

/// The root of every class chain whose objects are shared, boxed or looked up. Interfaces derive from nothing;
/// As<T>() crosses from one to the other.
class Object : public std::enable_shared_from_this<Object> {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    static const Type& StaticType();
    /// The description of the object's own class; CLASS(Name, Base) in a class body overrides it.
    virtual const Type& GetType() const;

protected:
    Object() = default;

    /// Second step of construction, called once by Make: from here on the object may hand out references to itself,
    /// subscribe, bind and call what subclasses override. Overrides call their base first.
    virtual void OnConstructed() {}
    /// Called by Make when the steps of all classes are done, for what must see the finished object.
    virtual void OnMade() {}

    /// A reference to this very object. Not available in constructors and destructors.
    template <class Self>
    static Ref<Self> RefTo(Self* self) {
        return std::static_pointer_cast<Self>(
            std::const_pointer_cast<Object>(static_cast<const Object*>(self)->shared_from_this()));
    }
    template <class Self>
    static WeakRef<Self> WeakRefTo(Self* self) {
        return RefTo(self);
    }

    template <class T, class... Arguments>
    friend Ref<T> Make(Arguments&&... arguments);
};

/// Makes every shared object: constructs it, then calls OnConstructed.
template <class T, class... Arguments>
Ref<T> Make(Arguments&&... arguments) {
    auto object = std::make_shared<T>(std::forward<Arguments>(arguments)...);
    if constexpr (std::is_base_of_v<Object, T>) {
        auto& made = static_cast<Object&>(*object);
        made.OnConstructed();
        made.OnMade();
    }
    return object;
}

/// Lets go of an object at the end of the running turn (Scheduler), since it may be the one whose method is running. Where
/// there are no turns, it goes at once.
void ReleaseLater(Ref<const void> object);

/// The object as another class or interface that it implements, or null.
template <class To, class From>
Ref<To> As(const Ref<From>& object) {
    return std::dynamic_pointer_cast<To>(object);
}
template <class To, class From>
To* As(From* object) {
    return dynamic_cast<To*>(object);
}

/// Compares a weak link with an object without locking it.
template <class T, class U>
bool IsSame(const WeakRef<T>& link, const Ref<U>& object) {
    return !link.owner_before(object) && !object.owner_before(link);
}

}  // namespace veltramond::base
