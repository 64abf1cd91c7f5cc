/*
 * Ties properties of template parts to those of the control, and on a change updates the bindings
 * that read the changed property, then the visual states if it was the theme.
 */
#include "veltramond/platform/markup/template_scope.h"

#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/properties/binding.h"

namespace veltramond::platform {

void TemplateScope::Follow(const DependencyProperty& source, DependencyObject& part, const DependencyProperty& target,
                           const Ref<const Binding>& binding) {
    links.push_back({&source, part.SetBinding(target, binding, &control)});
}

void TemplateScope::OnControlChanged(const PropertyChange& change) {
    // The index and the copied reference stay good even if an update adds links and the vector
    // moves.
    for (size_t i = 0; i < links.size(); ++i) {
        if (links[i].source != &change.property) continue;
        auto follower = links[i].follower;
        follower->UpdateTarget();
    }
    if (change.property == FrameworkElement::ActualThemeProperty()) states.OnThemeChanged();
}

}  // namespace veltramond::platform
