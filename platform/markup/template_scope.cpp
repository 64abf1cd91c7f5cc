/*
 * Links properties of template parts to properties of their control: each link copies the current
 * value once, converted to the target's type, and later changes pass through the same links.
 */
#include "platform/markup/template_scope.h"

#include "platform/elements/control.h"
#include "platform/properties/value_conversion.h"

namespace veltramond::platform {

void TemplateScope::Follow(const DependencyProperty& source, Ref<DependencyObject> part, const DependencyProperty& target) {
    part->SetValue(target, ConvertTo(target.PropertyType(), control.GetValue(source)));
    links.push_back({&source, std::move(part), &target});
}

void TemplateScope::OnControlChanged(const PropertyChange& change) {
    for (size_t i = 0; i < links.size(); ++i) {
        // The link is copied and reached by index, so the loop holds even if setting a value leads
        // to another Follow that moves the vector's storage.
        Link link = links[i];
        if (link.source != &change.property) continue;
        const Type& type = link.target->PropertyType();
        // A part that code has given another value keeps it.
        if (link.part->ReadLocalValue(*link.target) != ConvertTo(type, change.oldValue)) continue;
        link.part->SetValue(*link.target, ConvertTo(type, change.newValue));
    }
    // This comes after the links, so the parts have had their update when the states hear of the
    // theme.
    if (change.property == FrameworkElement::ActualThemeProperty()) states.OnThemeChanged();
}

}  // namespace veltramond::platform
