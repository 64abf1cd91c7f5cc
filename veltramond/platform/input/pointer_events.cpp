/*
 * Works out pointer places for an element from the window position stored in the event, at the
 * moment somebody asks.
 */
#include "veltramond/platform/input/pointer_events.h"

#include "veltramond/platform/elements/ui_element.h"

namespace veltramond::platform {

Point PlaceIn(const UIElement* element, Point windowPosition) {
    if (!element || !element->View()) return windowPosition;
    // The transform leads from the element to the window, so its inverse leads back: in an element
    // that is only shifted by (100, 50), the window's (130, 60) is (30, 10).
    return element->TransformToVisual(nullptr).Inverse().Transform(windowPosition);
}

PointerRoutedEventArgs::PointerRoutedEventArgs(const Ref<UIElement>& originalSource, platform::Pointer pointer,
                                               Point windowPosition, PointerPointProperties properties,
                                               VirtualKeyModifiers keyModifiers)
    : RoutedEventArgs(originalSource),
      pointer(pointer),
      windowPosition(windowPosition),
      properties(properties),
      keyModifiers(keyModifiers) {}

PointerPoint PointerRoutedEventArgs::GetCurrentPoint(const UIElement* relativeTo) const {
    // Only the position depends on the element; buttons and wheel stay as the event had them.
    return {GetPosition(relativeTo), properties, pointer.pointerId, pointer.pointerDeviceType};
}

Point PointerRoutedEventArgs::GetPosition(const UIElement* relativeTo) const {
    return PlaceIn(relativeTo, windowPosition);
}

Point TappedRoutedEventArgs::GetPosition(const UIElement* relativeTo) const {
    return PlaceIn(relativeTo, windowPosition);
}

}  // namespace veltramond::platform
