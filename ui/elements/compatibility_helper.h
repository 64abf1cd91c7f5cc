#pragma once

#include "base/clock.h"
#include "base/task.h"
#include "platform/drawing/matrix.h"
#include "platform/input/virtual_key.h"
#include "ui/names.h"

#include <functional>
#include <optional>
#include <string>

namespace veltramond::platform {
class DependencyObject;
class FrameworkElement;
class KeyRoutedEventArgs;
class SolidColorBrush;
class UIElement;
}  // namespace veltramond::platform

namespace veltramond::ui {

/// Small questions and favours that controls ask of the platform.
class CompatibilityHelper {
public:
    using Time = base::Clock::Steady;

    /// The longest time between two presses of a double tap, in milliseconds.
    static constexpr int MouseDoubleClickTime = 500;
    /// After this many milliseconds, a pointer that rests counts as hovering.
    static constexpr int PointerHoverTime = 400;
    /// Stands for a width without end where a finite one is needed.
    static constexpr double MaxElementWidth = 1'000'000;

    // Work on the user-interface thread: for an object in a window, from any thread. It lives until its work is done.
    /// Always later, and never inside the call.
    static void BeginInvoke(const Ref<platform::DependencyObject>& object, std::function<void()> codeToInvoke);
    /// At once when the caller is on the object's own thread; otherwise later. Never waits.
    static void CheckAccessAndBeginInvoke(const Ref<platform::DependencyObject>& object, std::function<void()> codeToInvoke);

    // Keyboard
    /// Shift, Control and Menu, as far as they are held now.
    static platform::VirtualKeyModifiers ModifierKeys();
    static bool IsKeyDown(platform::VirtualKey key);
    /// Whether the event is about this key while Menu alone is held.
    static bool IsAltModifierKeyDown(const platform::KeyRoutedEventArgs& arguments, platform::VirtualKey key);

    // Pointers
    static bool IsDoubleTap(Point previousPosition, Time previousTime, Point position, Time time, bool isTouch);
    /// Whether a pressed pointer has moved far enough to drag something.
    static bool IsDragMove(Point pressPosition, Point position, bool isTouch);

    // Focus and tree
    /// Whether the focus is on the element or inside it. What stands in a popup is not inside.
    static bool IsKeyboardFocusWithin(const platform::UIElement& element);
    /// An element is its own ancestor.
    static bool IsAncestorOf(const platform::UIElement& source, const platform::UIElement& possibleDescendant);
    /// From the element's coordinates to another's: the identity when the two are not connected.
    static platform::Matrix3x2 TransformTo(const platform::UIElement& element, const platform::UIElement& other);
    /// In the window.
    static Rect GetElementScreenRect(const platform::UIElement& element);
    /// Scrolls the nearest scroll viewer so that an element outside its view comes to its left or upper edge. Answers
    /// whether anything moved.
    static bool BringIntoView(platform::FrameworkElement& element);

    /// The nearest rectangle of whole pixels that loses none of them at its right and bottom.
    static Rect GetIntegralRect(const Rect& rect);
    static Ref<platform::SolidColorBrush> CreateSolidColorBrush(std::optional<Color> color);

    // Clipboard
    /// None when the clipboard holds no text.
    static base::Task<std::optional<std::u16string>> GetClipboardTextAsync();
    /// An empty text leaves the clipboard as it is.
    static void CopyToClipboard(std::u16string text);
};

}  // namespace veltramond::ui
