#pragma once

#include "veltramond/platform/elements/content_control.h"

#include <optional>

namespace veltramond::platform {
class Window;
}

namespace veltramond::app {

/// The window's title bar, drawn by the window itself. It moves the window by what lies between its buttons, and its content
/// stands in it. Template parts: "PART_MinimizeButton", "PART_MaximizeButton", "PART_CloseButton". States: "Active",
/// "Inactive"; "Normal", "Maximized".
class CustomTitleBar : public platform::ContentControl {
    CLASS(CustomTitleBar, platform::ContentControl)
protected:
    void OnApplyTemplate() override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerReleased(platform::PointerRoutedEventArgs& arguments) override;
    void OnDoubleTapped(platform::TappedRoutedEventArgs& arguments) override;

private:
    void ToggleMaximized();
    void UpdateStates();

    platform::Window* window = nullptr;
    bool isActive = true;
    /// Where the pointer went down, until it moves the window.
    std::optional<platform::Point> pressed;
    std::vector<base::Subscription> subscriptions;
};

}  // namespace veltramond::app
