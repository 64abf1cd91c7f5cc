#pragma once

#include "veltramond/platform/controls/button_base.h"

namespace veltramond::platform {

class FlyoutBase;

/// The ordinary button. One with a flyout opens it after its click.
class Button : public ButtonBase {
    CLASS(Button, ButtonBase)
public:
    PROPERTY(Ref<FlyoutBase>, Flyout)

protected:
    void OnClick() override;
};

}  // namespace veltramond::platform
