/*
 * Notes when the view has first been loaded, and gives the keyboard focus to its first focusable
 * element.
 */
#include "app/ui/controls/view_user_control.h"

#include "veltramond/platform/input/focus_manager.h"

namespace veltramond::app {

void ViewUserControl::OnConstructed() {
    Control::OnConstructed();
    loaded = Loaded().Subscribe([this](auto&, auto) { isInitialized = true; });
}

bool ViewUserControl::FocusFirst() {
    auto first = platform::FocusManager::FindFirstFocusableElement(*this);
    // False if there is no such element or it does not take the focus.
    return first && first->Focus(platform::FocusState::Keyboard);
}

}  // namespace veltramond::app
