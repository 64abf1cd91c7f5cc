#pragma once

#include "platform/markup/name_scope.h"
#include "platform/markup/visual_state.h"

#include <vector>

namespace veltramond::platform {

class Control;

/// What a control keeps of its template: the named parts, the properties that follow its own, and the visual states. Belongs
/// to the control, and goes with the template.
class TemplateScope : public NameScope {
public:
    explicit TemplateScope(platform::Control& control) : control(control) {}
    TemplateScope(const TemplateScope&) = delete;

    platform::Control& Control() const { return control; }

    /// From now on the part's property has the value of the control's, until code sets it.
    void Follow(const DependencyProperty& source, Ref<DependencyObject> part, const DependencyProperty& target);
    /// The control tells of each change of its properties, before anybody else hears of it.
    void OnControlChanged(const PropertyChange& change);

    VisualStates& States() { return states; }

private:
    struct Link {
        const DependencyProperty* source;
        Ref<DependencyObject> part;
        const DependencyProperty* target;
    };

    platform::Control& control;
    std::vector<Link> links;
    VisualStates states{*this};
};

}  // namespace veltramond::platform
