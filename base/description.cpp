/*
 * Keeps what libraries tell about their types in one process-wide registry, and answers lookups by
 * name from it. Registration fills two maps: one leads from library and short name to a type, the
 * other from a type to its maker, parser and properties. MakeObject, FindProperty and ParseValue
 * start from a type and use the second map. One mutex guards both.
 */
#include "base/description.h"

#include <map>
#include <mutex>
#include <unordered_map>

namespace veltramond::base {
namespace {

struct Description {
    std::u16string library;
    Ref<Object> (*make)() = nullptr;
    Value (*parse)(std::u16string_view) = nullptr;
    std::map<std::u16string, PropertyDescription, std::less<>> properties;
};

// Filled while the program starts, then read from any thread.
struct Registry {
    std::mutex lock;
    std::map<std::pair<std::u16string, std::u16string>, const Type*> types;
    std::unordered_map<const Type*, Description> descriptions;
};

Registry& All() {
    static Registry registry;
    return registry;
}

// Runs read while the lock is held. The mutex is not recursive, so read must not call With or
// another function that locks the registry.
template <class Read>
auto With(const Type& type, Read read) {
    auto& registry = All();
    std::lock_guard guard(registry.lock);
    // Adds an empty Description for an unknown type, so even a mere question can change the map
    // and needs the lock.
    return read(registry.descriptions[&type]);
}

}  // namespace

void RegisterType(std::u16string_view library, const Type& type) {
    auto& registry = All();
    std::lock_guard guard(registry.lock);
    registry.types[{std::u16string(library), std::u16string(type.Name())}] = &type;
    auto& description = registry.descriptions[&type];
    // The first library stays. A type registered under "a" and then "b" is found by FindType in
    // both, but FindLibrary answers "a".
    if (description.library.empty()) description.library = library;
}

void RegisterMaker(const Type& type, Ref<Object> (*make)()) {
    With(type, [&](Description& description) { description.make = make; });
}

PropertyDescription& RegisterProperty(const Type& type, PropertyDescription property) {
    property.componentType = &type;
    return *With(type, [&](Description& description) {
        return &description.properties.insert_or_assign(property.name, property).first->second;
    });
}

void RegisterParser(const Type& type, Value (*parse)(std::u16string_view)) {
    With(type, [&](Description& description) { description.parse = parse; });
}

const Type* FindType(std::u16string_view library, std::u16string_view name) {
    auto& registry = All();
    std::lock_guard guard(registry.lock);
    auto entry = registry.types.find({std::u16string(library), std::u16string(name)});
    return entry == registry.types.end() ? nullptr : entry->second;
}

std::optional<std::u16string> FindLibrary(const Type& type) {
    return With(type, [](Description& description) {
        // An entry may exist without RegisterType, made by With for a maker or a question; its
        // empty library tells.
        return description.library.empty() ? std::nullopt : std::optional(description.library);
    });
}

bool CanMakeObject(const Type& type) {
    return With(type, [](Description& description) { return description.make != nullptr; });
}

Ref<Object> MakeObject(const Type& type) {
    // Only the pointer is fetched under the lock. The maker runs after its release, so a
    // constructor may itself use the registry.
    auto* make = With(type, [](Description& description) { return description.make; });
    if (!make) throw InvalidOperationException(u"A " + std::u16string(type.Name()) + u" cannot be made by name.");
    return make();
}

const PropertyDescription* FindProperty(const Type& type, std::u16string_view name) {
    // Goes from the class itself to its bases, so a property of the derived class hides one of the
    // same name further up.
    for (const Type* owner = &type; owner; owner = owner->BaseType()) {
        const auto* property = With(*owner, [&](Description& description) -> const PropertyDescription* {
            auto entry = description.properties.find(name);
            // The address outlives the lock because neither map moves its elements when others are
            // added.
            return entry == description.properties.end() ? nullptr : &entry->second;
        });
        if (property) return property;
    }
    return nullptr;
}

Value ParseValue(const Type& type, std::u16string_view text) {
    // A registered parser takes precedence, even for an enumeration.
    if (auto* parse = With(type, [](Description& description) { return description.parse; })) return parse(text);
    if (type.IsEnumeration()) {
        if (auto number = type.ParseMember(text)) return type.MakeMember(*number);
    }
    throw FormatException(u"\"" + std::u16string(text) + u"\" is no " + std::u16string(type.Name()) + u".");
}

}  // namespace veltramond::base
