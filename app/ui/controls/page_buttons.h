#pragma once

#include "veltramond/platform/controls/button.h"

namespace veltramond::app {

/// A part of the status bar that can be changed. While its command is impossible, it says nothing.
class StatusBarButton : public platform::Button {
    CLASS(StatusBarButton, platform::Button)
};

/// An icon in the title bar. Its content is the icon's outline, 16 by 16.
class TitleBarButton : public platform::Button {
    CLASS(TitleBarButton, platform::Button)
};

}  // namespace veltramond::app
