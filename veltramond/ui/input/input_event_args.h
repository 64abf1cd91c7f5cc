#pragma once

#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/input/key_events.h"
#include "veltramond/platform/input/pointer_events.h"
#include "veltramond/ui/names.h"

#include <string>

namespace veltramond::ui {

enum class InputDeviceKind { Mouse = 0, Stylus = 1, Touch = 2 };
enum class InputPointerButtonKind { Primary = 0, Secondary = 1, Middle = 2, Extended1 = 3, Extended2 = 4, Other = 5 };

/// What an input adapter tells: the platform's event, and what controls need to decide on an action. Lives as long as the
/// handlers run. ToString is for logs: "Touch at (12, 30.5), ModifierKeys=(Shift), OriginalSource=Button".
template <class Wrapped>
class InputEventArgs {
public:
    explicit InputEventArgs(Wrapped& wrappedEventArgs) : wrappedEventArgs(&wrappedEventArgs) {}

    Wrapped& WrappedEventArgs() const { return *wrappedEventArgs; }
    /// The element where the event happened; null when it is gone.
    Ref<platform::UIElement> OriginalSource() const { return wrappedEventArgs->OriginalSource(); }
    bool Handled() const { return wrappedEventArgs->Handled(); }
    void SetHandled(bool value) const { wrappedEventArgs->SetHandled(value); }

private:
    Wrapped* wrappedEventArgs;
};

class InputPointerEventArgs : public InputEventArgs<platform::PointerRoutedEventArgs> {
public:
    using InputEventArgs::InputEventArgs;

    InputDeviceKind DeviceKind() const;
    /// Those that were held when the event happened.
    platform::VirtualKeyModifiers ModifierKeys() const { return WrappedEventArgs().KeyModifiers(); }
    /// Relative to the element, or to the window for null.
    Point GetPosition(const platform::UIElement* relativeTo) const { return WrappedEventArgs().GetPosition(relativeTo); }
    bool IsPositionOver(const platform::FrameworkElement* element) const;
    std::u16string ToString() const;

    /// Whether a pressed pointer has moved far enough to drag something.
    static bool IsDragMove(Point pressPosition, Point position, bool isTouch);
};

/// A button that went down or up. Fingers and pens press the primary one.
class InputPointerButtonEventArgs : public InputPointerEventArgs {
public:
    explicit InputPointerButtonEventArgs(platform::PointerRoutedEventArgs& wrappedEventArgs);

    InputPointerButtonKind ButtonKind() const { return buttonKind; }
    bool IsPrimaryButton() const { return buttonKind == InputPointerButtonKind::Primary; }

private:
    InputPointerButtonKind buttonKind;
};

class InputPointerWheelEventArgs : public InputPointerEventArgs {
public:
    /// One notch of the wheel.
    static constexpr int SingleUnitDelta = 120;
    /// What one notch scrolls.
    static constexpr int ScrollLines = 3;
    static constexpr int ScrollCharacters = 3;

    using InputPointerEventArgs::InputPointerEventArgs;

    /// Positive away from the user, or to the right.
    int Delta() const { return WrappedEventArgs().GetCurrentPoint(nullptr).properties.mouseWheelDelta; }
    bool IsHorizontal() const { return WrappedEventArgs().GetCurrentPoint(nullptr).properties.isHorizontalMouseWheel; }
    std::u16string ToString() const;
};

class InputKeyEventArgs : public InputEventArgs<platform::KeyRoutedEventArgs> {
public:
    using InputEventArgs::InputEventArgs;

    platform::VirtualKey Key() const { return WrappedEventArgs().Key(); }
    /// Those that are held now, at the moment of the question.
    platform::VirtualKeyModifiers ModifierKeys() const;
    std::u16string ToString() const;
};

class InputTappedEventArgs : public InputEventArgs<platform::TappedRoutedEventArgs> {
public:
    using InputEventArgs::InputEventArgs;

    InputDeviceKind DeviceKind() const;
    std::u16string ToString() const;
};

class InputDoubleTappedEventArgs : public InputTappedEventArgs {
public:
    using InputTappedEventArgs::InputTappedEventArgs;

    bool IsPositionOver(const platform::FrameworkElement* element) const;
};

}  // namespace veltramond::ui

ENUMERATION(veltramond::ui::InputDeviceKind, u"InputDeviceKind", {u"Mouse", 0}, {u"Stylus", 1}, {u"Touch", 2})
