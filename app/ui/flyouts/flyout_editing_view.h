#pragma once

#include "veltramond/platform/controls/menu_flyout.h"

namespace veltramond::app {

class EditorPageViewModel;

/// What can be done with the selected text, each by its letter.
class FlyoutEditingView : public platform::MenuFlyout {
    CLASS(FlyoutEditingView, platform::MenuFlyout)
public:
    /// The page outlives the menu.
    explicit FlyoutEditingView(EditorPageViewModel& page) : page(page) {}

protected:
    void OnConstructed() override;
    base::Ref<platform::FrameworkElement> CreatePresenter() override;

private:
    EditorPageViewModel& page;
};

}  // namespace veltramond::app
