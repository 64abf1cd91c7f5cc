/*
 * Builds a new presenter for an opening menu, lends it the flyout's items and handles the keys
 * inside it. Arrows, Tab, Home and End go through MoveFocus; other keys are compared with the
 * items' access keys.
 */
#include "veltramond/platform/controls/menu_flyout.h"

#include "veltramond/platform/automation/control_automation_peers.h"
#include "veltramond/platform/input/focus_manager.h"
#include "veltramond/platform/markup/style.h"

namespace veltramond::platform {

DEFINE_PROPERTY(MenuFlyout, MenuFlyoutPresenterStyle, nullptr)

Ref<FrameworkElement> MenuFlyout::CreatePresenter() {
    // The items move from one opening to the next.
    if (auto former = lastPresenter.lock()) former->Items().Clear();
    if (items.Count() == 0) return nullptr;
    auto presenter = Make<MenuFlyoutPresenter>();
    // Held weakly: it is needed only to take the items back, not to keep a closed menu alive.
    lastPresenter = presenter;
    if (auto style = MenuFlyoutPresenterStyle()) presenter->SetStyle(style);
    for (const auto& item : items) presenter->Items().Add(item);
    return presenter;
}

void MenuFlyoutPresenter::OnKeyDown(KeyRoutedEventArgs& arguments) {
    ItemsControl::OnKeyDown(arguments);
    if (arguments.Handled()) return;
    // Set in advance for all the early returns below; the last line takes it back if nothing
    // matched.
    arguments.SetHandled(true);
    auto focused = FocusManager::GetFocusedElement();
    int current = focused ? IndexFromContainer(*focused) : -1;
    switch (arguments.Key()) {
        case VirtualKey::Down:
        case VirtualKey::Tab:
            return MoveFocus(current, 1);
        case VirtualKey::Up:
            // With nothing focused, starting from -1 would skip the last item; starting from 0
            // wraps around to it.
            return MoveFocus(current < 0 ? 0 : current, -1);
        case VirtualKey::Home:
            return MoveFocus(-1, 1);
        case VirtualKey::End:
            return MoveFocus(0, -1);
        default:
            break;
    }
    for (const auto& entry : Items()) {
        auto item = As<MenuFlyoutItem>(entry.Object());
        if (item && item->IsEnabled() && item->HasAccessKey(arguments.Key())) return item->Invoke();
    }
    arguments.SetHandled(false);
}

void MenuFlyoutPresenter::MoveFocus(int from, int direction) {
    int count = Items().Count();
    for (int step = 1; step <= count; ++step) {
        // The remainder can be negative, hence the second one: from 0 upwards in 4 items, -1
        // becomes 3. The last step tries the starting item itself. Separators fail the cast and
        // are passed over.
        int index = ((from + direction * step) % count + count) % count;
        auto item = As<MenuFlyoutItem>(Items()[index].Object());
        if (item && item->Focus(FocusState::Keyboard)) return;
    }
}

Ref<AutomationPeer> MenuFlyoutPresenter::OnCreateAutomationPeer() {
    return Make<ItemsControlAutomationPeer>(*this, AutomationControlType::Menu);
}

}  // namespace veltramond::platform
