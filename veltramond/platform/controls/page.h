#pragma once

#include "veltramond/platform/elements/content_control.h"

namespace veltramond::platform {

/// A control that is put together from others, in markup of its own.
class UserControl : public ContentControl {
    CLASS(UserControl, ContentControl)
};

/// Commands at the edge of a page, which are shown when they are asked for.
class AppBar : public ContentControl {
    CLASS(AppBar, ContentControl)
public:
    PROPERTY(bool, IsOpen)
};

/// What a window shows at one time.
class Page : public UserControl {
    CLASS(Page, UserControl)
public:
    PROPERTY(Ref<AppBar>, TopAppBar)
    PROPERTY(Ref<AppBar>, BottomAppBar)
};

}  // namespace veltramond::platform
