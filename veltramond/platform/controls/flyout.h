#pragma once

#include "veltramond/platform/controls/flyout_base.h"
#include "veltramond/platform/elements/content_control.h"

namespace veltramond::platform {

/// The open flyout: a frame around its content.
class FlyoutPresenter : public ContentControl {
    CLASS(FlyoutPresenter, ContentControl)
};

/// Any content that opens beside an element.
class Flyout : public FlyoutBase {
    CLASS(Flyout, FlyoutBase)
public:
    PROPERTY(Ref<UIElement>, Content)
    PROPERTY(Ref<const Style>, FlyoutPresenterStyle)

protected:
    Ref<FrameworkElement> CreatePresenter() override;
};

}  // namespace veltramond::platform
