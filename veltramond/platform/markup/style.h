#pragma once

#include "veltramond/platform/properties/dependency_property.h"

#include <array>
#include <vector>

namespace veltramond::platform {

enum class ElementTheme;

struct Setter {
    const DependencyProperty& property;
    Value value;
};

/// Values for the properties of a class, below what is set on an object itself. Never changes, and serves any number of
/// elements:
///
///     Make<Style>(TextBlock::StaticType(), std::vector<Setter>{{TextBlock::FontSizeProperty(), 12.0}})
class Style : public Object {
    CLASS(Style, Object)
public:
    /// A value that its property cannot hold is an ArgumentException.
    explicit Style(const Type& targetType, std::vector<Setter> setters = {}, Ref<const Style> basedOn = nullptr);

    const Type& TargetType() const { return targetType; }
    /// Those of this style alone, in their order. The last one for a property counts.
    const std::vector<Setter>& Setters() const { return setters; }
    const Ref<const Style>& BasedOn() const { return basedOn; }

    /// The value from here or from the styles that this one is based on; null when none says anything.
    const Value* Find(const DependencyProperty& property) const;
    /// All properties that Find knows.
    const std::vector<const DependencyProperty*>& Properties() const { return properties; }

    /// The same style with the colours of a theme in place of their names.
    Ref<const Style> In(ElementTheme theme) const;

private:
    const Type& targetType;
    std::vector<Setter> setters;
    Ref<const Style> basedOn;

    // Side by side, ordered by the property's address: elements look up each of their properties here.
    std::vector<const DependencyProperty*> properties;
    std::vector<const Value*> values;
    bool isThemed = false;
    mutable std::array<Ref<const Style>, 2> variants;
    mutable int64_t variantsVersion = 0;
};

/// Chooses a style for each item of a list.
class StyleSelector : public Object {
    CLASS(StyleSelector, Object)
public:
    /// Null for none.
    virtual Ref<const Style> SelectStyle(const Value& item, DependencyObject& container) = 0;
};

}  // namespace veltramond::platform
