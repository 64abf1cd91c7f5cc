/*
 * Translates platform pointer, key and tap events into what controls decide on: a device kind, a
 * button kind, whether a position lies over an element, and a text for logs. The two switches map
 * platform enumerations, and give a fixed fallback for values they don't list. Each ToString
 * chains the parts of one temporary EventText, and EndWith must come last, since it returns the
 * finished string. The button kind is read once, in the constructor; the other answers are looked
 * up at each call.
 */
#include "veltramond/ui/input/input_event_args.h"

#include "veltramond/base/unicode.h"
#include "veltramond/ui/input/keyboard.h"

#include <cmath>
#include <sstream>

namespace veltramond::ui {

namespace {

// Whatever is neither Touch nor Pen counts as Mouse, so callers get no "unknown" to handle.
InputDeviceKind DeviceKindOf(platform::PointerDeviceType type) {
    switch (type) {
        case platform::PointerDeviceType::Touch:
            return InputDeviceKind::Touch;
        case platform::PointerDeviceType::Pen:
            return InputDeviceKind::Stylus;
        default:
            return InputDeviceKind::Mouse;
    }
}

// Press and release of a button give the same kind, so this can't tell which of them happened.
// Updates that concern none of these buttons, such as a plain move, give Other.
InputPointerButtonKind ButtonKindOf(platform::PointerUpdateKind kind) {
    using enum platform::PointerUpdateKind;
    switch (kind) {
        case LeftButtonPressed:
        case LeftButtonReleased:
            return InputPointerButtonKind::Primary;
        case RightButtonPressed:
        case RightButtonReleased:
            return InputPointerButtonKind::Secondary;
        case MiddleButtonPressed:
        case MiddleButtonReleased:
            return InputPointerButtonKind::Middle;
        case XButton1Pressed:
        case XButton1Released:
            return InputPointerButtonKind::Extended1;
        case XButton2Pressed:
        case XButton2Released:
            return InputPointerButtonKind::Extended2;
        default:
            return InputPointerButtonKind::Other;
    }
}

template <class Enumeration>
std::string NameOf(Enumeration member) {
    return base::ToUtf8(base::TypeOf<Enumeration>().FormatMember(static_cast<int64_t>(member)));
}

/// The parts of a text form that several events have.
class EventText {
public:
    template <class Arguments>
    EventText& Place(const Arguments& arguments, InputDeviceKind device) {
        // The temporary reference lives until the end of this statement, so the raw pointer is
        // good for the call. For a pointer event whose source is gone, the position is relative to
        // the window.
        Point position = arguments.GetPosition(arguments.OriginalSource().get());
        text << NameOf(device) << " at (" << position.x << ", " << position.y << "), ";
        return *this;
    }
    EventText& Key(platform::VirtualKey key) {
        text << "Key=" << static_cast<int>(key) << ", ";
        return *this;
    }
    EventText& Modifiers(platform::VirtualKeyModifiers modifiers) {
        if (modifiers != platform::VirtualKeyModifiers::None) text << "ModifierKeys=(" << NameOf(modifiers) << "), ";
        return *this;
    }
    std::u16string EndWith(const Ref<platform::UIElement>& source) {
        // A null source leaves nothing after the equals sign. The parts gather as UTF-8 and are
        // converted once, here.
        text << "OriginalSource=" << (source ? base::ToUtf8(source->GetType().Name()) : "");
        return base::FromUtf8(text.str());
    }

private:
    std::ostringstream text;
};

template <class Arguments>
bool IsOver(const Arguments& arguments, const platform::FrameworkElement* element) {
    // The position is in the element's own coordinates, so the rectangle starts at zero wherever
    // the element stands. A null element is never hit.
    return element && Rect({}, element->RenderSize()).Contains(arguments.GetPosition(element));
}

}  // namespace

InputDeviceKind InputPointerEventArgs::DeviceKind() const {
    return DeviceKindOf(WrappedEventArgs().Pointer().pointerDeviceType);
}

bool InputPointerEventArgs::IsPositionOver(const platform::FrameworkElement* element) const {
    return IsOver(WrappedEventArgs(), element);
}

std::u16string InputPointerEventArgs::ToString() const {
    return EventText().Place(WrappedEventArgs(), DeviceKind()).Modifiers(ModifierKeys()).EndWith(OriginalSource());
}

bool InputPointerEventArgs::IsDragMove(Point pressPosition, Point position, bool isTouch) {
    double distance = isTouch ? 24 : 6;
    // Each axis counts alone, not the diagonal: a mouse that moved by (5, 5) isn't dragging yet,
    // by (6, 0) it is.
    return std::abs(position.x - pressPosition.x) >= distance || std::abs(position.y - pressPosition.y) >= distance;
}

std::u16string InputPointerWheelEventArgs::ToString() const {
    // ToString isn't virtual: called through a reference to InputPointerEventArgs, it leaves out
    // the delta.
    return InputPointerEventArgs::ToString() + u", Delta=" + base::FromUtf8(std::to_string(Delta()));
}

InputPointerButtonEventArgs::InputPointerButtonEventArgs(platform::PointerRoutedEventArgs& wrappedEventArgs)
    : InputPointerEventArgs(wrappedEventArgs),
      buttonKind(ButtonKindOf(wrappedEventArgs.GetCurrentPoint(nullptr).properties.pointerUpdateKind)) {}

platform::VirtualKeyModifiers InputKeyEventArgs::ModifierKeys() const {
    return Keyboard::ModifierKeys();
}

std::u16string InputKeyEventArgs::ToString() const {
    return EventText().Key(Key()).Modifiers(ModifierKeys()).EndWith(OriginalSource());
}

InputDeviceKind InputTappedEventArgs::DeviceKind() const {
    return DeviceKindOf(WrappedEventArgs().PointerDeviceType());
}

std::u16string InputTappedEventArgs::ToString() const {
    return EventText().Place(WrappedEventArgs(), DeviceKind()).EndWith(OriginalSource());
}

bool InputDoubleTappedEventArgs::IsPositionOver(const platform::FrameworkElement* element) const {
    return IsOver(WrappedEventArgs(), element);
}

}  // namespace veltramond::ui
