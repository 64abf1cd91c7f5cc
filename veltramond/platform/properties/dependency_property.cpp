#include "veltramond/platform/properties/dependency_property.h"

#include "veltramond/base/description.h"
#include "veltramond/platform/properties/drawn_resource.h"

#include <deque>
#include <unordered_map>

namespace veltramond::platform {
namespace {

// Under each class the properties that it owns, in the order of their registration. Filled while the program starts and, for
// the few that come later, on the user-interface thread.
struct Registry {
    struct Entry {
        std::u16string_view name;
        const DependencyProperty* property;
    };
    std::unordered_map<const Type*, std::vector<Entry>> byOwner;
    std::unordered_map<const Type*, std::vector<const DependencyProperty*>> drawn;
    std::vector<const DependencyProperty*> inherited;
    std::deque<DependencyProperty> madeAtRunTime;
};

Registry& All() {
    static Registry registry;
    return registry;
}

struct Unset {
    bool operator==(const Unset&) const = default;
};

}  // namespace
}  // namespace veltramond::platform

template <>
struct veltramond::base::ValueTypeName<veltramond::platform::Unset> {
    static constexpr std::u16string_view Name = u"UnsetValue";
};

namespace veltramond::platform {

DependencyProperty::DependencyProperty(std::u16string_view name, const Type& propertyType, const Type& ownerType,
                                       AcceptsValue accepts, Ref<const PropertyMetadata> metadata, PropertyKind kind)
    : name(name),
      propertyType(propertyType),
      ownerType(ownerType),
      accepts(accepts),
      metadata(std::move(metadata)),
      kind(kind) {
    AddOwner(ownerType);
    if (Affects(platform::Affects::Descendants)) All().inherited.push_back(this);
}

const DependencyProperty& DependencyProperty::Register(std::u16string_view name, const Type& propertyType,
                                                       const Type& ownerType, Ref<const PropertyMetadata> metadata) {
    return All().madeAtRunTime.emplace_back(name, propertyType, ownerType, nullptr, std::move(metadata));
}

const DependencyProperty& DependencyProperty::AddOwner(const Type& type) const {
    All().byOwner[&type].push_back({name, this});
    All().drawn.clear();
    if (kind != PropertyKind::Attached && DependencyObject::StaticType().IsAssignableFrom(type)) Describe(type);
    return *this;
}

static DependencyObject& Cast(Object& object) {
    return dynamic_cast<DependencyObject&>(object);
}
static const DependencyObject& Cast(const Object& object) {
    return dynamic_cast<const DependencyObject&>(object);
}

void DependencyProperty::Describe(const Type& type) const {
    base::PropertyDescription description;
    description.name = name;
    description.type = &propertyType;
    description.isOptional = Accepts(nullptr);
    description.defaultValue = [this] { return DefaultValue(); };
    description.get = [this](const Object& object) { return Cast(object).GetValue(*this); };
    description.shouldSerialize = [this](const Object& object) {
        return Cast(object).ReadLocalValue(*this) != UnsetValue();
    };
    description.subscribe = [this](Object& object, std::function<void()> changed) {
        return Cast(object).RegisterPropertyChangedCallback(*this, [changed](auto&, auto&) { changed(); });
    };
    if (kind == PropertyKind::Ordinary) {
        description.set = [this](Object& object, const Value& value) { Cast(object).SetValue(*this, value); };
        description.reset = [this](Object& object) { Cast(object).ClearValue(*this); };
    }
    base::RegisterProperty(type, std::move(description));
}

const DependencyProperty* DependencyProperty::Find(const Type& type, std::u16string_view name) {
    for (const Type* owner = &type; owner; owner = owner->BaseType()) {
        auto entries = All().byOwner.find(owner);
        if (entries == All().byOwner.end()) continue;
        for (const auto& entry : entries->second) {
            if (entry.name == name) return entry.property;
        }
    }
    return nullptr;
}

const DependencyProperty* DependencyProperty::Find(std::u16string_view ownerName, std::u16string_view name) {
    for (const auto& [owner, entries] : All().byOwner) {
        if (owner->Name() != ownerName) continue;
        if (const auto* property = Find(*owner, name)) return property;
    }
    return nullptr;
}

const std::vector<const DependencyProperty*>& DependencyProperty::DrawnBy(const Type& type) {
    auto [place, isNew] = All().drawn.try_emplace(&type);
    if (!isNew) return place->second;
    for (const Type* owner = &type; owner; owner = owner->BaseType()) {
        for (const auto& entry : All().byOwner[owner]) {
            if (DrawnResource::StaticType().IsAssignableFrom(entry.property->PropertyType())) {
                place->second.push_back(entry.property);
            }
        }
    }
    return place->second;
}

const std::vector<const DependencyProperty*>& DependencyProperty::Inherited() {
    return All().inherited;
}

const Value& DependencyProperty::UnsetValue() {
    static const Value unset{Unset()};
    return unset;
}

bool DependencyProperty::Accepts(const Value& value) const {
    if (accepts) return accepts(value);
    return value.IsNull() || propertyType.IsAssignableFrom(*value.Type());
}

}  // namespace veltramond::platform
