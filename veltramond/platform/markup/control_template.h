#pragma once

#include "veltramond/platform/markup/template_scope.h"

#include <functional>

namespace veltramond::platform {

class UIElement;

/// Builds the looks of a control, for any number of controls. Comes from markup or is made in code.
class ControlTemplate : public Object {
    CLASS(ControlTemplate, Object)
public:
    using Function = std::function<Ref<UIElement>(TemplateScope&)>;
    explicit ControlTemplate(Function build) : build(std::move(build)) {}

    /// A new tree. Its named parts, bindings and visual states go into the scope, which belongs to the control.
    Ref<UIElement> Build(TemplateScope& scope) const { return build(scope); }

private:
    Function build;
};

}  // namespace veltramond::platform
