/*
 * Holds the listeners of one element, for events that travel along a route and for plain ones that
 * concern the element alone. RoutedEvents points at the routed members, and EventRoute::Raise
 * reaches them through those pointers after the element's own override has run. An element that
 * nobody has asked yet has no such object, so whoever raises an event must check for it first, as
 * Raise does.
 */
#pragma once

#include "veltramond/platform/input/key_events.h"
#include "veltramond/platform/input/manipulation_events.h"
#include "veltramond/platform/input/pointer_events.h"

namespace veltramond::platform {

// Declared only by name, which spares those who include this the drag and automation headers;
// raising a drag event needs the full types.
class AutomationPeer;
class DragEventArgs;
class DragStartingEventArgs;
class DropCompletedEventArgs;

struct SizeChangedEventArgs {
    Size previousSize;
    Size newSize;
};

/// All that one element tells others. Made when the first one asks, since most elements have no listener.
struct ElementEvents {
    Ref<AutomationPeer> automationPeer;

    RoutedEvent<RoutedEventArgs> gotFocus;
    RoutedEvent<RoutedEventArgs> lostFocus;
    RoutedEvent<KeyRoutedEventArgs> previewKeyDown;
    RoutedEvent<KeyRoutedEventArgs> keyDown;
    RoutedEvent<KeyRoutedEventArgs> keyUp;

    RoutedEvent<PointerRoutedEventArgs> pointerEntered;
    RoutedEvent<PointerRoutedEventArgs> pointerExited;
    RoutedEvent<PointerRoutedEventArgs> pointerMoved;
    RoutedEvent<PointerRoutedEventArgs> pointerPressed;
    RoutedEvent<PointerRoutedEventArgs> pointerReleased;
    RoutedEvent<PointerRoutedEventArgs> pointerWheelChanged;
    RoutedEvent<PointerRoutedEventArgs> pointerCaptureLost;
    RoutedEvent<TappedRoutedEventArgs> tapped;
    RoutedEvent<TappedRoutedEventArgs> doubleTapped;
    RoutedEvent<TappedRoutedEventArgs> rightTapped;
    RoutedEvent<HoldingRoutedEventArgs> holding;

    RoutedEvent<ManipulationRoutedEventArgs> manipulationStarting;
    RoutedEvent<ManipulationDeltaRoutedEventArgs> manipulationDelta;
    RoutedEvent<ManipulationInertiaStartingRoutedEventArgs> manipulationInertiaStarting;
    RoutedEvent<ManipulationRoutedEventArgs> manipulationCompleted;

    // The first two are raised on the source of the drag alone. Enter and leave go to single
    // elements as well, while over and drop travel through the targets from the innermost
    // outwards.
    RoutedEvent<DragStartingEventArgs> dragStarting;
    RoutedEvent<DropCompletedEventArgs> dropCompleted;
    RoutedEvent<DragEventArgs> dragEnter;
    RoutedEvent<DragEventArgs> dragOver;
    RoutedEvent<DragEventArgs> dragLeave;
    RoutedEvent<DragEventArgs> drop;

    // These have no entry in RoutedEvents: no route carries them and no Handled stops them.
    Event<UIElement&, std::nullptr_t> loading;
    Event<UIElement&, std::nullptr_t> loaded;
    Event<UIElement&, std::nullptr_t> unloaded;
    Event<UIElement&, const SizeChangedEventArgs&> sizeChanged;
    Event<UIElement&, const PropertyChange&> dataContextChanged;
    Event<UIElement&, const PropertyChange&> isEnabledChanged;
};

}  // namespace veltramond::platform
