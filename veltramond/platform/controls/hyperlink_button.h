#pragma once

#include "veltramond/platform/controls/button_base.h"

#include <string>

namespace veltramond::platform {

/// Text that is clicked like a link, and opens an address if it has one.
class HyperlinkButton : public ButtonBase {
    CLASS(HyperlinkButton, ButtonBase)
public:
    PROPERTY(std::u16string, NavigateUri)

protected:
    void OnClick() override;
};

}  // namespace veltramond::platform
