/*
 * Keeps one process-wide table of what can be reached by name: classes by library and short name,
 * and for each class its maker, parser and properties. Registrations fill it and lookups read it,
 * both under one mutex that is not recursive, so makers and parsers run only after it is let go.
 * Entries are never removed, so pointers to property descriptions stay valid. A class and its
 * properties may be registered in either order.
 */
#include "veltramond/base/description.h"

#include <map>
#include <mutex>
#include <set>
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

// Built on first use, so a static initialiser in another file can register whatever the order of
// initialisation.
Registry& All() {
    static Registry registry;
    return registry;
}

// Runs the function under the lock, so it must not call anything here that locks again. An unknown
// type gets an empty entry, which reads as no library, no maker and no properties.
template <class Read>
auto With(const Type& type, Read read) {
    auto& registry = All();
    std::lock_guard guard(registry.lock);
    return read(registry.descriptions[&type]);
}

// The caller holds the lock. The first library keeps an enumeration, and emplace leaves a name
// that is already taken.
void RegisterEnumeration(Registry& registry, const std::u16string& library, const Type& type) {
    auto& known = registry.descriptions[&type].library;
    if (!type.IsEnumeration() || !known.empty()) return;
    known = library;
    registry.types.emplace(std::pair(library, std::u16string(type.Name())), &type);
}

}  // namespace

void RegisterType(std::u16string_view library, const Type& type) {
    auto& registry = All();
    std::lock_guard guard(registry.lock);
    registry.types[{std::u16string(library), std::u16string(type.Name())}] = &type;
    auto& description = registry.descriptions[&type];
    // Registered by u"a" and then by u"b", a class is found under both, but FindLibrary still
    // gives u"a".
    if (!description.library.empty()) return;
    description.library = library;
    for (const auto& [name, property] : description.properties) {
        RegisterEnumeration(registry, description.library, *property.type);
    }
}

void RegisterMaker(const Type& type, Ref<Object> (*make)()) {
    With(type, [&](Description& description) { description.make = make; });
}

PropertyDescription& RegisterProperty(const Type& type, PropertyDescription property) {
    property.componentType = &type;
    auto& registry = All();
    std::lock_guard guard(registry.lock);
    auto& description = registry.descriptions[&type];
    if (!description.library.empty()) RegisterEnumeration(registry, description.library, *property.type);
    // Copied, since the key and the description both keep the name. Registering a name again
    // assigns into the same map node, so pointers handed out before see the new description.
    auto name = property.name;
    return description.properties.insert_or_assign(std::move(name), std::move(property)).first->second;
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
        return description.library.empty() ? std::nullopt : std::optional(description.library);
    });
}

bool CanMakeObject(const Type& type) {
    return With(type, [](Description& description) { return description.make != nullptr; });
}

Ref<Object> MakeObject(const Type& type) {
    // Only the pointer is fetched under the lock: a constructor that looks something up here would
    // otherwise block itself.
    auto* make = With(type, [](Description& description) { return description.make; });
    if (!make) throw InvalidOperationException(u"A " + std::u16string(type.Name()) + u" cannot be made by name.");
    return make();
}

const PropertyDescription* FindProperty(const Type& type, std::u16string_view name) {
    // Starts at the class itself, so its property hides one of the same name in a base.
    for (const Type* owner = &type; owner; owner = owner->BaseType()) {
        const auto* property = With(*owner, [&](Description& description) -> const PropertyDescription* {
            auto entry = description.properties.find(name);
            return entry == description.properties.end() ? nullptr : &entry->second;
        });
        if (property) return property;
    }
    return nullptr;
}

std::vector<const PropertyDescription*> PropertiesOf(const Type& type) {
    std::vector<const PropertyDescription*> all;
    std::set<std::u16string_view> names;
    for (const Type* owner = &type; owner; owner = owner->BaseType()) {
        With(*owner, [&](Description& description) {
            for (const auto& [name, property] : description.properties) {
                // The views in the set point at map keys, which stay in place after the lock is
                // let go.
                if (names.insert(name).second) all.push_back(&property);
            }
        });
    }
    return all;
}

Value ParseValue(const Type& type, std::u16string_view text) {
    // A registered parser goes first, even for an enumeration.
    if (auto* parse = With(type, [](Description& description) { return description.parse; })) return parse(text);
    if (type.IsEnumeration()) {
        if (auto number = type.ParseMember(text)) return type.MakeMember(*number);
    }
    throw FormatException(u"\"" + std::u16string(text) + u"\" is no " + std::u16string(type.Name()) + u".");
}

}  // namespace veltramond::base
