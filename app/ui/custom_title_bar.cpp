/*
 * Turns pointer input and button clicks on a self-drawn title bar into calls on the native window.
 * Applying a template looks up the current window and subscribes to the buttons and to the
 * window's own events, which drive the visual states. A press only notes a point, and a later move
 * past a threshold becomes a window move, so a double tap can still toggle the maximized state.
 */
#include "app/ui/custom_title_bar.h"

#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/input/pointer_events.h"
#include "veltramond/platform/markup/visual_state.h"
#include "veltramond/platform/windows/window.h"

#include <cmath>

namespace veltramond::app {

using platform::VisualStateManager;

void CustomTitleBar::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    // Drops what an earlier template subscribed, so that no click or window event is answered
    // twice.
    subscriptions.clear();
    window = platform::Window::Current();
    if (!window) return;
    auto listen = [this](std::u16string_view name, auto action) {
        if (auto button = GetTemplateChild<platform::Button>(name)) {
            subscriptions.push_back(button->Click().Subscribe([action](auto&, auto) { action(); }));
        }
    };
    listen(u"PART_MinimizeButton", [this] { window->Native().Minimize(); });
    listen(u"PART_MaximizeButton", [this] { ToggleMaximized(); });
    listen(u"PART_CloseButton", [this] { window->Close(); });
    subscriptions.push_back(window->StateChanged().Subscribe([this](auto&, auto) { UpdateStates(); }));
    subscriptions.push_back(window->Activated().Subscribe([this](auto&, bool value) {
        isActive = value;
        UpdateStates();
    }));
    UpdateStates();
}

void CustomTitleBar::UpdateStates() {
    VisualStateManager::GoToState(*this, isActive ? u"Active" : u"Inactive", false);
    VisualStateManager::GoToState(*this, window->Native().IsMaximized() ? u"Maximized" : u"Normal", false);
}

void CustomTitleBar::ToggleMaximized() {
    window->Native().SetIsMaximized(!window->Native().IsMaximized());
}

void CustomTitleBar::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerPressed(arguments);
    auto point = arguments.GetCurrentPoint(this);
    // A press that is already handled notes no point, so no move can follow from it.
    if (!arguments.Handled() && point.properties.isLeftButtonPressed) pressed = point.position;
}

void CustomTitleBar::OnPointerMoved(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerMoved(arguments);
    if (!pressed || !window) return;
    auto point = arguments.GetCurrentPoint(this);
    // The release may never have arrived here; without this test a mere hover would later start a
    // move.
    if (!point.properties.isLeftButtonPressed) return pressed.reset();
    // A trembling hand makes no move, and a double click stays one.
    constexpr double Threshold = 3;
    auto way = point.position - *pressed;
    // A way of (2, 2) is about 2.8 long and stays a click; (3, 1) is about 3.2 and moves the
    // window.
    if (std::hypot(way.x, way.y) <= Threshold) return;
    // One press starts one move at most.
    pressed.reset();
    window->Native().StartMove();
}

void CustomTitleBar::OnPointerReleased(platform::PointerRoutedEventArgs& arguments) {
    ContentControl::OnPointerReleased(arguments);
    pressed.reset();
}

void CustomTitleBar::OnDoubleTapped(platform::TappedRoutedEventArgs& arguments) {
    ContentControl::OnDoubleTapped(arguments);
    if (arguments.Handled() || !window) return;
    arguments.SetHandled(true);
    ToggleMaximized();
}

}  // namespace veltramond::app
