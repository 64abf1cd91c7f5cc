#pragma once

#include "veltramond/platform/controls/text_box.h"

namespace veltramond::platform {
class FlyoutBase;
}

namespace veltramond::app {

/// A text box with a button that helps to fill it.
class ExtendedTextBox : public platform::TextBox {
    CLASS(ExtendedTextBox, platform::TextBox)
public:
    PROPERTY(bool, IsPopupButtonVisible)
    PROPERTY(base::Ref<platform::FlyoutBase>, PopupButtonFlyout)
};

}  // namespace veltramond::app
