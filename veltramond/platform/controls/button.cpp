/*
 * Lets the click event and the command go first, then opens the flyout if the button still stands
 * in a view.
 */
#include "veltramond/platform/controls/button.h"

#include "veltramond/platform/controls/flyout_base.h"

namespace veltramond::platform {

DEFINE_PROPERTY(Button, Flyout, nullptr)

void Button::OnClick() {
    // A click handler may drop the last reference to the button, which is still needed afterwards.
    auto keep = RefTo(this);
    ButtonBase::OnClick();
    if (auto flyout = Flyout(); flyout && View()) flyout->ShowAt(*this);
}

}  // namespace veltramond::platform
