/*
 * Passes an element's routed events on as the adapter's own events, with the arguments wrapped.
 * Nothing arrives until SetAttachedEventKinds has subscribed to the wanted kinds, and each change
 * of the set replaces all subscriptions. The element is looked up anew for each request, as it may
 * have gone.
 */
#include "veltramond/ui/input/input_adapter.h"

#include "veltramond/base/errors.h"

namespace veltramond::ui {

using platform::UIElement;

InputAdapter::InputAdapter(const Ref<UIElement>& element) : targetElement(element) {
    if (!element) throw base::ArgumentNullException(u"element");
}

void InputAdapter::SetAttachedEventKinds(InputAdapterEventKinds value) {
    if (value == attachedEventKinds) return;
    // The old subscriptions go first, or a kind that is in both sets would be raised twice.
    subscriptions.clear();
    auto element = TargetElement();
    // With the element gone, None is recorded whatever was asked for, so IsAttached answers false.
    attachedEventKinds = element ? value : InputAdapterEventKinds::None;
    if (!element) return;

    auto attach = [&]<class Wrapped, class Arguments>(InputAdapterEventKinds kind, platform::RoutedEvent<Wrapped>& source,
                                                      Event<Arguments>& target) {
        // PointerPressed and KeyDown together are 16 + 512 = 528. That shares a bit with 16, so
        // presses are attached, but none with 64, so the wheel is not.
        if (!Has(value, kind)) return;
        // The handler refers to an event that is a member of this adapter, so the adapter must
        // stay in place and its subscriptions must not outlive it.
        subscriptions.push_back(source.Subscribe([&target](UIElement& sender, Wrapped& wrapped) {
            // The wrapper is built only when somebody listens.
            if (target.HasHandlers()) target.Raise(sender, Arguments(wrapped));
        }));
    };
    attach(InputAdapterEventKinds::DoubleTapped, element->DoubleTapped(), doubleTapped);
    attach(InputAdapterEventKinds::KeyDown, element->KeyDown(), keyDown);
    attach(InputAdapterEventKinds::KeyUp, element->KeyUp(), keyUp);
    attach(InputAdapterEventKinds::PointerCaptureLost, element->PointerCaptureLost(), pointerCaptureLost);
    attach(InputAdapterEventKinds::PointerEntered, element->PointerEntered(), pointerEntered);
    attach(InputAdapterEventKinds::PointerExited, element->PointerExited(), pointerExited);
    attach(InputAdapterEventKinds::PointerMoved, element->PointerMoved(), pointerMoved);
    attach(InputAdapterEventKinds::PointerPressed, element->PointerPressed(), pointerPressed);
    attach(InputAdapterEventKinds::PointerReleased, element->PointerReleased(), pointerReleased);
    attach(InputAdapterEventKinds::PointerWheelChanged, element->PointerWheelChanged(), pointerWheelChanged);
    attach(InputAdapterEventKinds::Tapped, element->Tapped(), tapped);
}

bool InputAdapter::CapturePointer(const InputPointerEventArgs& arguments) const {
    auto element = TargetElement();
    // False when the element is gone, as when the capture fails.
    return element && CapturePointer(arguments, *element);
}

bool InputAdapter::CapturePointer(const InputPointerEventArgs& arguments, UIElement& element) {
    return element.CapturePointer(arguments.WrappedEventArgs().Pointer());
}

void InputAdapter::ReleasePointerCaptures() const {
    if (auto element = TargetElement()) element->ReleasePointerCaptures();
}

}  // namespace veltramond::ui
