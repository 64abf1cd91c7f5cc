#pragma once

#include "veltramond/platform/elements/ui_element.h"

#include <vector>

namespace veltramond::platform {

/// One kind of event that travels up the tree: what elements override for it, and where their listeners are.
template <class Arguments>
struct RoutedEventKind {
    void (UIElement::*override)(Arguments&);
    RoutedEvent<Arguments> ElementEvents::*listeners;
};

struct RoutedEvents {
    template <class Arguments>
    using Kind = RoutedEventKind<Arguments>;
    using Element = UIElement;
    using Events = ElementEvents;

    static constexpr Kind<RoutedEventArgs> GotFocus{&Element::OnGotFocus, &Events::gotFocus};
    static constexpr Kind<RoutedEventArgs> LostFocus{&Element::OnLostFocus, &Events::lostFocus};
    static constexpr Kind<KeyRoutedEventArgs> PreviewKeyDown{&Element::OnPreviewKeyDown, &Events::previewKeyDown};
    static constexpr Kind<KeyRoutedEventArgs> KeyDown{&Element::OnKeyDown, &Events::keyDown};
    static constexpr Kind<KeyRoutedEventArgs> KeyUp{&Element::OnKeyUp, &Events::keyUp};

    static constexpr Kind<PointerRoutedEventArgs> PointerEntered{&Element::OnPointerEntered, &Events::pointerEntered};
    static constexpr Kind<PointerRoutedEventArgs> PointerExited{&Element::OnPointerExited, &Events::pointerExited};
    static constexpr Kind<PointerRoutedEventArgs> PointerMoved{&Element::OnPointerMoved, &Events::pointerMoved};
    static constexpr Kind<PointerRoutedEventArgs> PointerPressed{&Element::OnPointerPressed, &Events::pointerPressed};
    static constexpr Kind<PointerRoutedEventArgs> PointerReleased{&Element::OnPointerReleased, &Events::pointerReleased};
    static constexpr Kind<PointerRoutedEventArgs> PointerWheelChanged{&Element::OnPointerWheelChanged,
                                                                      &Events::pointerWheelChanged};
    static constexpr Kind<PointerRoutedEventArgs> PointerCaptureLost{&Element::OnPointerCaptureLost,
                                                                     &Events::pointerCaptureLost};
    static constexpr Kind<TappedRoutedEventArgs> Tapped{&Element::OnTapped, &Events::tapped};
    static constexpr Kind<TappedRoutedEventArgs> DoubleTapped{&Element::OnDoubleTapped, &Events::doubleTapped};
    static constexpr Kind<TappedRoutedEventArgs> RightTapped{&Element::OnRightTapped, &Events::rightTapped};
    static constexpr Kind<HoldingRoutedEventArgs> Holding{&Element::OnHolding, &Events::holding};

    static constexpr Kind<DragStartingEventArgs> DragStarting{nullptr, &Events::dragStarting};
    static constexpr Kind<DropCompletedEventArgs> DropCompleted{nullptr, &Events::dropCompleted};
    static constexpr Kind<DragEventArgs> DragEnter{&Element::OnDragEnter, &Events::dragEnter};
    static constexpr Kind<DragEventArgs> DragOver{&Element::OnDragOver, &Events::dragOver};
    static constexpr Kind<DragEventArgs> DragLeave{&Element::OnDragLeave, &Events::dragLeave};
    static constexpr Kind<DragEventArgs> Drop{&Element::OnDrop, &Events::drop};

    static constexpr Kind<ManipulationRoutedEventArgs> ManipulationStarting{nullptr, &Events::manipulationStarting};
    static constexpr Kind<ManipulationDeltaRoutedEventArgs> ManipulationDelta{nullptr, &Events::manipulationDelta};
    static constexpr Kind<ManipulationInertiaStartingRoutedEventArgs> ManipulationInertiaStarting{
        nullptr, &Events::manipulationInertiaStarting};
    static constexpr Kind<ManipulationRoutedEventArgs> ManipulationCompleted{nullptr, &Events::manipulationCompleted};
};

/// The elements that an event visits, found before it starts, so that handlers may change the tree.
class EventRoute {
public:
    /// Keys and focus: up to the window's content, out of popups to the control that opened them.
    static EventRoute OfKeys(UIElement& source);
    /// Pointers: up to the root, which may be a popup's content.
    static EventRoute OfPointer(UIElement& source);
    /// For events that do not travel.
    static EventRoute Only(UIElement& element);
    explicit EventRoute(std::vector<Ref<UIElement>> elements = {}) : elements(std::move(elements)) {}

    const std::vector<Ref<UIElement>>& Elements() const { return elements; }

    /// On each element its own override, then its listeners, until somebody handles the event.
    template <class Arguments>
    void Raise(const RoutedEventKind<Arguments>& kind, Arguments& arguments) const {
        for (const auto& element : elements) {
            if (arguments.Handled()) return;
            if (kind.override) (element.get()->*kind.override)(arguments);
            if (element->events && !arguments.Handled()) {
                ((*element->events).*kind.listeners).Raise(*element, arguments);
            }
        }
    }

private:
    std::vector<Ref<UIElement>> elements;
};

}  // namespace veltramond::platform
