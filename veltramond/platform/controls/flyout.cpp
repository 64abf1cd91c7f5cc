/*
 * Puts the content into a new presenter for each showing; without content it answers null, and the
 * base class then opens no popup.
 */
#include "veltramond/platform/controls/flyout.h"

#include "veltramond/platform/markup/style.h"

namespace veltramond::platform {

DEFINE_PROPERTY(Flyout, Content, nullptr)
DEFINE_PROPERTY(Flyout, FlyoutPresenterStyle, nullptr)

Ref<FrameworkElement> Flyout::CreatePresenter() {
    if (!Content()) return nullptr;
    auto presenter = Make<FlyoutPresenter>();
    if (FlyoutPresenterStyle()) presenter->SetStyle(FlyoutPresenterStyle());
    presenter->SetContent(Content());
    return presenter;
}

}  // namespace veltramond::platform
