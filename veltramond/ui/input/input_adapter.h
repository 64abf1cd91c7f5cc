#pragma once

#include "veltramond/ui/input/input_event_args.h"

#include <vector>

namespace veltramond::ui {

enum class InputAdapterEventKinds : int {
    None = 0,
    PointerCaptureLost = 1,
    PointerEntered = 2,
    PointerExited = 4,
    PointerMoved = 8,
    PointerPressed = 16,
    PointerReleased = 32,
    PointerWheelChanged = 64,
    Tapped = 128,
    DoubleTapped = 256,
    KeyDown = 512,
    KeyUp = 1024,
    All = 2047,
};
constexpr InputAdapterEventKinds operator|(InputAdapterEventKinds left, InputAdapterEventKinds right) {
    return static_cast<InputAdapterEventKinds>(static_cast<int>(left) | static_cast<int>(right));
}
constexpr bool Has(InputAdapterEventKinds set, InputAdapterEventKinds any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

/// One element's keys and pointers, as controls want them. It listens only to what it is asked for, and not to what an inner
/// element has handled already:
///
///     input = std::make_unique<InputAdapter>(RefTo(this));
///     pressed = input->PointerPressed().Subscribe([this](auto&, const auto& arguments) { OnPressed(arguments); });
///     input->SetAttachedEventKinds(InputAdapterEventKinds::PointerPressed);
///
/// Belongs to the control that handles the input; the element is held weakly.
class InputAdapter {
public:
    explicit InputAdapter(const Ref<platform::UIElement>& element);
    InputAdapter(const InputAdapter&) = delete;

    /// Null when it is gone.
    Ref<platform::UIElement> TargetElement() const { return targetElement.lock(); }
    bool IsAttached() const { return attachedEventKinds != InputAdapterEventKinds::None; }
    InputAdapterEventKinds AttachedEventKinds() const { return attachedEventKinds; }
    void SetAttachedEventKinds(InputAdapterEventKinds value);

    /// From now on the target element hears all of the pointer, until its buttons are up. Answers whether that worked.
    bool CapturePointer(const InputPointerEventArgs& arguments) const;
    static bool CapturePointer(const InputPointerEventArgs& arguments, platform::UIElement& element);
    void ReleasePointerCaptures() const;

    template <class Arguments>
    using Event = base::Event<platform::UIElement&, const Arguments&>;

    Event<InputPointerEventArgs>& PointerCaptureLost() { return pointerCaptureLost; }
    Event<InputPointerEventArgs>& PointerEntered() { return pointerEntered; }
    Event<InputPointerEventArgs>& PointerExited() { return pointerExited; }
    Event<InputPointerEventArgs>& PointerMoved() { return pointerMoved; }
    Event<InputPointerButtonEventArgs>& PointerPressed() { return pointerPressed; }
    Event<InputPointerButtonEventArgs>& PointerReleased() { return pointerReleased; }
    Event<InputPointerWheelEventArgs>& PointerWheelChanged() { return pointerWheelChanged; }
    Event<InputTappedEventArgs>& Tapped() { return tapped; }
    Event<InputDoubleTappedEventArgs>& DoubleTapped() { return doubleTapped; }
    Event<InputKeyEventArgs>& KeyDown() { return keyDown; }
    Event<InputKeyEventArgs>& KeyUp() { return keyUp; }

private:
    WeakRef<platform::UIElement> targetElement;
    InputAdapterEventKinds attachedEventKinds = InputAdapterEventKinds::None;
    std::vector<Subscription> subscriptions;

    Event<InputPointerEventArgs> pointerCaptureLost;
    Event<InputPointerEventArgs> pointerEntered;
    Event<InputPointerEventArgs> pointerExited;
    Event<InputPointerEventArgs> pointerMoved;
    Event<InputPointerButtonEventArgs> pointerPressed;
    Event<InputPointerButtonEventArgs> pointerReleased;
    Event<InputPointerWheelEventArgs> pointerWheelChanged;
    Event<InputTappedEventArgs> tapped;
    Event<InputDoubleTappedEventArgs> doubleTapped;
    Event<InputKeyEventArgs> keyDown;
    Event<InputKeyEventArgs> keyUp;
};

}  // namespace veltramond::ui
