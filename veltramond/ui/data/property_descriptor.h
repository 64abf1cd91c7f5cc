#pragma once

#include "veltramond/base/description.h"
#include "veltramond/ui/names.h"

#include <functional>
#include <string>
#include <vector>

namespace veltramond::ui {

/// One property as an editor sees it, apart from any object that has it.
class PropertyDescriptor : public Object {
    CLASS(PropertyDescriptor, Object)
public:
    virtual const std::u16string& Name() const = 0;
    /// The class that has the property.
    virtual const Type& ComponentType() const = 0;
    virtual const Type& PropertyType() const = 0;
    virtual bool IsReadOnly() const = 0;
    /// Whether it may hold no value, whatever its type says.
    virtual bool IsOptional() const { return false; }
    virtual const std::vector<Value>& Attributes() const = 0;
    /// The attribute of a type, or null.
    template <class T>
    Ref<T> FindAttribute() const {
        for (const Value& attribute : Attributes()) {
            if (auto found = base::As<T>(attribute.Object())) return found;
        }
        return nullptr;
    }

    /// Null when the object fails to answer.
    virtual Value GetValue(const Object& component) const = 0;
    /// What the object throws when it refuses the value reaches the caller.
    virtual void SetValue(Object& component, const Value& value) const = 0;

    /// Whether the value is worth storing.
    virtual bool ShouldSerializeValue(const Object& component) const = 0;
    virtual bool CanResetValue(const Object& component) const = 0;
    virtual void ResetValue(Object& component) const = 0;

    using ValueChangedHandler = std::function<void(Object& component)>;
    /// Lasts as long as the subscription. Inactive when the object tells of no changes.
    [[nodiscard]] virtual Subscription AddValueChanged(Object& component, ValueChangedHandler handler) const = 0;
};

/// A property that the class has described (base/description.h).
class PropertyInfoPropertyDescriptor : public PropertyDescriptor {
    CLASS(PropertyInfoPropertyDescriptor, PropertyDescriptor)
public:
    explicit PropertyInfoPropertyDescriptor(const base::PropertyDescription& propertyInfo) : propertyInfo(propertyInfo) {}

    const std::u16string& Name() const override { return propertyInfo.name; }
    const Type& ComponentType() const override { return *propertyInfo.componentType; }
    const Type& PropertyType() const override { return *propertyInfo.type; }
    bool IsReadOnly() const override { return !propertyInfo.set; }
    bool IsOptional() const override { return propertyInfo.isOptional; }
    const std::vector<Value>& Attributes() const override { return propertyInfo.attributes; }

    Value GetValue(const Object& component) const override;
    void SetValue(Object& component, const Value& value) const override;
    bool ShouldSerializeValue(const Object& component) const override;
    bool CanResetValue(const Object& component) const override;
    void ResetValue(Object& component) const override;
    Subscription AddValueChanged(Object& component, ValueChangedHandler handler) const override;

private:
    bool DiffersFromDefault(const Object& component) const;

    const base::PropertyDescription& propertyInfo;
};

}  // namespace veltramond::ui
