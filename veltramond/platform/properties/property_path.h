#pragma once

#include "veltramond/base/description.h"
#include "veltramond/platform/properties/property_metadata.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::platform {

/// The way from an object to one of its values: "Owner.Name", "Items[2]",
/// "(UIElement.RenderTransform).(ScaleTransform.ScaleX)". Read once, and cheap to copy. An empty path is the object itself.
class PropertyPath {
public:
    struct Step {
        std::u16string ownerName;  // for "(Owner.Name)", else empty
        std::u16string name;       // empty for an index
        int index = -1;
        const DependencyProperty* property = nullptr;  // when the path was made from one
    };

    PropertyPath() = default;
    /// A path that cannot be read is a FormatException.
    PropertyPath(std::u16string_view path);
    PropertyPath(const char16_t* path) : PropertyPath(std::u16string_view(path)) {}
    PropertyPath(const DependencyProperty& property);

    const std::u16string& Path() const;
    const std::vector<Step>& Steps() const;

    /// What it leads to, or its first steps do; null where the way ends early. A name that an object on the way does not
    /// have is logged.
    Value Read(const Value& start, size_t stepCount = std::u16string::npos) const;
    /// Says once for each class and name that there is no such property.
    void LogWrongStep(const Type& type, const std::u16string& name) const;

private:
    struct Content;
    Ref<const Content> content;
};

/// One property of one object, whether it is a dependency property, a described one (base/description.h), or an item of a
/// list. Holds the object weakly.
class PropertyReference {
public:
    PropertyReference() = default;
    PropertyReference(const Ref<Object>& object, const PropertyPath::Step& step);

    /// False when the object has no such property, or is gone.
    explicit operator bool() const;
    Ref<Object> Target() const { return object.lock(); }
    /// Null when it is no dependency property.
    const DependencyProperty* Property() const { return property; }
    const Type& ValueType() const;

    /// DependencyProperty::UnsetValue() when nothing is there to read.
    Value Read() const;
    bool CanWrite() const;
    /// Whether the property can hold the value as it is.
    bool Accepts(const Value& value) const;
    /// Keeps what the property itself is bound to.
    void Write(const Value& value) const;
    [[nodiscard]] Subscription Subscribe(std::function<void()> changed) const;

private:
    WeakRef<Object> object;
    const DependencyProperty* property = nullptr;
    const base::PropertyDescription* description = nullptr;
    int index = -1;
};

}  // namespace veltramond::platform
