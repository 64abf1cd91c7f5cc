#pragma once

#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/input/routed_event.h"
#include "veltramond/platform/input/virtual_key.h"

#include <cstdint>

namespace veltramond::platform {

class ViewContext;

enum class PointerDeviceType { Touch, Pen, Mouse };

/// One finger, pen or mouse.
struct Pointer {
    uint32_t pointerId = 1;
    PointerDeviceType pointerDeviceType = PointerDeviceType::Mouse;
    bool isInContact = false;

    bool operator==(const Pointer& other) const { return pointerId == other.pointerId; }
};

enum class PointerUpdateKind {
    Other,
    LeftButtonPressed,
    LeftButtonReleased,
    RightButtonPressed,
    RightButtonReleased,
    MiddleButtonPressed,
    MiddleButtonReleased,
    XButton1Pressed,
    XButton1Released,
    XButton2Pressed,
    XButton2Released,
};

/// The buttons that are down, what changed last, and the wheel.
struct PointerPointProperties {
    PointerUpdateKind pointerUpdateKind = PointerUpdateKind::Other;
    bool isLeftButtonPressed = false;
    bool isRightButtonPressed = false;
    bool isMiddleButtonPressed = false;
    bool isXButton1Pressed = false;
    bool isXButton2Pressed = false;
    bool isBarrelButtonPressed = false;
    /// 120 for a notch: positive away from the user, or to the right.
    int mouseWheelDelta = 0;
    bool isHorizontalMouseWheel = false;

    bool IsAnyButtonPressed() const {
        return isLeftButtonPressed || isRightButtonPressed || isMiddleButtonPressed || isXButton1Pressed ||
               isXButton2Pressed;
    }
};

struct PointerPoint {
    Point position;
    PointerPointProperties properties;
    uint32_t pointerId = 0;
    PointerDeviceType pointerDeviceType = PointerDeviceType::Mouse;
};

/// A place in the window as an element sees it: in the window for null, and for an element that stands in none any more.
Point PlaceIn(const UIElement* element, Point windowPosition);

/// What happened to a pointer. May be kept: it knows its place in the window, and works out the place in an element when it
/// is asked.
class PointerRoutedEventArgs : public RoutedEventArgs {
    CLASS(PointerRoutedEventArgs, RoutedEventArgs)
public:
    PointerRoutedEventArgs(const Ref<UIElement>& originalSource, platform::Pointer pointer, Point windowPosition,
                           PointerPointProperties properties, VirtualKeyModifiers keyModifiers);

    const platform::Pointer& Pointer() const { return pointer; }
    VirtualKeyModifiers KeyModifiers() const { return keyModifiers; }
    /// Relative to the element, or to the window for null or for an element that stands in none.
    PointerPoint GetCurrentPoint(const UIElement* relativeTo) const;
    Point GetPosition(const UIElement* relativeTo) const;

private:
    platform::Pointer pointer;
    Point windowPosition;
    PointerPointProperties properties;
    VirtualKeyModifiers keyModifiers;
};

/// Tapped, DoubleTapped and RightTapped.
class TappedRoutedEventArgs : public RoutedEventArgs {
    CLASS(TappedRoutedEventArgs, RoutedEventArgs)
public:
    TappedRoutedEventArgs(const Ref<UIElement>& originalSource, PointerDeviceType pointerDeviceType, Point windowPosition)
        : RoutedEventArgs(originalSource), pointerDeviceType(pointerDeviceType), windowPosition(windowPosition) {}

    platform::PointerDeviceType PointerDeviceType() const { return pointerDeviceType; }
    Point GetPosition(const UIElement* relativeTo) const;

private:
    platform::PointerDeviceType pointerDeviceType;
    Point windowPosition;
};

enum class HoldingState { Started, Completed, Canceled };

/// A finger that rests on an element.
class HoldingRoutedEventArgs : public TappedRoutedEventArgs {
    CLASS(HoldingRoutedEventArgs, TappedRoutedEventArgs)
public:
    HoldingRoutedEventArgs(const Ref<UIElement>& originalSource, platform::PointerDeviceType pointerDeviceType,
                           Point windowPosition, platform::HoldingState holdingState)
        : TappedRoutedEventArgs(originalSource, pointerDeviceType, windowPosition), holdingState(holdingState) {}

    platform::HoldingState HoldingState() const { return holdingState; }

private:
    platform::HoldingState holdingState;
};

}  // namespace veltramond::platform
