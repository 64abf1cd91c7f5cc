#include "app/ui/flyouts/flyout_commands_view.h"

#include "app/ui/controls/command_auto_complete_box.h"
#include "app/ui/editor_page_view_model.h"
#include "app/ui/flyouts/vertical_flyout.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/input/pointer_events.h"
#include "veltramond/platform/windows/popup.h"

namespace veltramond::app {

void FlyoutCommandsView::Show(platform::FrameworkElement& anchor, EditorPageViewModel& page, AutoCompleteMode mode) {
    VerticalFlyout::EnsureLastFlyoutClosed();
    auto view = base::Make<FlyoutCommandsView>(mode);
    using platform::VirtualKey;
    constexpr auto Control = platform::VirtualKeyModifiers::Control;
    constexpr auto Shift = platform::VirtualKeyModifiers::Shift;
    view->keyBindings.emplace(*view, std::vector<KeyBindingWatcher::KeyBinding>{
                                         {page.OpenGoToFileFlyoutCommand, VirtualKey::P, Control},
                                         {page.OpenCommandsFlyoutCommand, VirtualKey::P, Control | Shift},
                                         {page.OpenGoToLineFlyoutCommand, VirtualKey::G, Control},
                                         {page.ActivateSearchSideBarWithFindCommand, VirtualKey::F, Control},
                                         {page.ActivateSearchSideBarWithReplaceCommand, VirtualKey::H, Control},
                                     });
    auto flyout = base::Make<VerticalFlyout>(RefTo(&page));
    flyout->SetContent(view);
    flyout->SetCanClearDataContextOnClose(true);
    flyout->ShowAt(anchor);
    if (auto first = platform::FocusManager::FindFirstFocusableElement(*view)) {
        first->Focus(platform::FocusState::Programmatic);
    }
}

void FlyoutCommandsView::OnApplyTemplate() {
    ViewUserControl::OnApplyTemplate();
    closed = {};
    box = GetTemplateChild<CommandAutoCompleteBox>(u"PART_AutoCompleteBox");
    if (!box) return;
    closed = box->Closed().Subscribe([this](auto&, auto) {
        if (auto* popup = platform::Popup::Around(*this)) popup->SetIsOpen(false);
    });
    box->SetMode(mode);
}

void FlyoutCommandsView::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    ViewUserControl::OnPointerPressed(arguments);
    // Nothing below the flyout is meant.
    arguments.SetHandled(true);
}

}  // namespace veltramond::app
