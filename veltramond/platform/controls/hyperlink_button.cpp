/*
 * Lets the base class handle the click first, then launches the address unless it is empty.
 */
#include "veltramond/platform/controls/hyperlink_button.h"

#include "veltramond/platform/native/launcher.h"

namespace veltramond::platform {

DEFINE_PROPERTY(HyperlinkButton, NavigateUri, {})

void HyperlinkButton::OnClick() {
    ButtonBase::OnClick();
    if (!NavigateUri().empty()) Launcher::LaunchUri(NavigateUri());
}

}  // namespace veltramond::platform
