#pragma once

#include "veltramond/docking/names.h"
#include "veltramond/platform/properties/dependency_object.h"

namespace veltramond::docking {

/// Windows and their containers inherit theme, font, data and the like from their dock site, whatever shows them at the
/// moment: what they show must not lose its data while the layout changes. They are told when another one takes over.
template <class Element>
void TellInheritedValues(Element& element, const platform::DependencyObject* former,
                         const platform::DependencyObject* next) {
    for (const auto* property : platform::DependencyProperty::Inherited()) {
        Value before = former ? former->GetValue(*property) : property->DefaultValue();
        Value after = next ? next->GetValue(*property) : property->DefaultValue();
        if (before != after) element.FollowDockSite({*property, before, after});
    }
}

}  // namespace veltramond::docking
