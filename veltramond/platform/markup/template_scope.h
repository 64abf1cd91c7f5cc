#pragma once

#include "veltramond/platform/markup/name_scope.h"
#include "veltramond/platform/markup/visual_state.h"

#include <memory>
#include <vector>

namespace veltramond::platform {

class Binding;
class BindingExpression;
class Control;

/// What a control keeps of its template: the named parts, the properties that follow its own, and the visual states. Belongs
/// to the control, and goes with the template; what runs in it keeps it until then.
class TemplateScope : public NameScope, public std::enable_shared_from_this<TemplateScope> {
public:
    explicit TemplateScope(platform::Control& control) : control(control) {}
    TemplateScope(const TemplateScope&) = delete;

    platform::Control& Control() const { return control; }

    /// From now on the part's property has the value of the control's, until code sets it. The binding reads the source once
    /// and starts at its owner.
    void Follow(const DependencyProperty& source, DependencyObject& part, const DependencyProperty& target,
                const Ref<const Binding>& binding);
    /// The control tells of each change of its properties, before anybody else hears of it.
    void OnControlChanged(const PropertyChange& change);

    VisualStates& States() { return states; }

private:
    struct Link {
        const DependencyProperty* source;
        Ref<BindingExpression> follower;
    };

    platform::Control& control;
    std::vector<Link> links;
    VisualStates states{*this};
};

}  // namespace veltramond::platform
