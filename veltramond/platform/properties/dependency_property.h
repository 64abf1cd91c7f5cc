#pragma once

#include "veltramond/platform/properties/property_metadata.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::platform {

enum class PropertyKind : uint8_t {
    Ordinary,
    ReadOnly,  // written by its class alone
    Attached,  // for objects of any class
};

/// Names one property of one class and says what it means there. Lives as long as the program; compared by address. All but
/// the attached ones are described as well (base::PropertiesOf), for editors of any object.
class DependencyProperty {
public:
    using AcceptsValue = bool (*)(const Value&);

    /// For the rows of a class's table (platform/properties/property.h). Anything made while the program runs comes from
    /// Register.
    DependencyProperty(std::u16string_view name, const Type& propertyType, const Type& ownerType, AcceptsValue accepts,
                       Ref<const PropertyMetadata> metadata, PropertyKind kind = PropertyKind::Ordinary);
    DependencyProperty(const DependencyProperty&) = delete;

    /// Without metadata, the default is null and nothing happens on a change.
    static const DependencyProperty& Register(
        std::u16string_view name, const Type& propertyType, const Type& ownerType,
        Ref<const PropertyMetadata> metadata = std::make_shared<const PropertyMetadata>(Value()));
    /// Lets another class find the property under its own name too.
    const DependencyProperty& AddOwner(const Type& type) const;
    /// The property of that name that the class or one of its bases owns, or null.
    static const DependencyProperty* Find(const Type& type, std::u16string_view name);
    /// As written in a path: the owner by its short name. For attached properties.
    static const DependencyProperty* Find(std::u16string_view ownerName, std::u16string_view name);
    /// All properties of a class and its bases that hold something drawn: a brush, a transform, a geometry.
    static const std::vector<const DependencyProperty*>& DrawnBy(const Type& type);
    /// All properties that descendants take over.
    static const std::vector<const DependencyProperty*>& Inherited();

    /// Stands for "nothing was set here".
    static const Value& UnsetValue();

    std::u16string_view Name() const { return name; }
    const Type& PropertyType() const { return propertyType; }
    const Type& OwnerType() const { return ownerType; }
    PropertyKind Kind() const { return kind; }
    const PropertyMetadata& Metadata() const { return *metadata; }
    const Value& DefaultValue() const { return metadata->DefaultValue(); }
    bool Affects(platform::Affects any) const { return Has(metadata->Affected(), any); }
    bool Accepts(const Value& value) const;

    friend bool operator==(const DependencyProperty& left, const DependencyProperty& right) { return &left == &right; }

private:
    void Describe(const Type& type) const;

    std::u16string name;
    const Type& propertyType;
    const Type& ownerType;
    AcceptsValue accepts;
    Ref<const PropertyMetadata> metadata;
    PropertyKind kind;
};

}  // namespace veltramond::platform
