#pragma once

#include "veltramond/platform/input/pointer_events.h"
#include "veltramond/platform/input/text_composition.h"
#include "veltramond/platform/input/virtual_key.h"

#include <string>
#include <variant>

namespace veltramond::platform {

// What a native window reports. The view works out what it means to which element.

struct PointerInput {
    enum class Kind { Moved, Pressed, Released, Wheel, Left, Canceled };

    Kind kind = Kind::Moved;
    platform::Pointer pointer;
    Point position;
    /// As they are after the event; for a wheel with its delta.
    PointerPointProperties properties;
};

struct KeyInput {
    bool isDown = true;
    /// With its side: LeftShift and not Shift.
    VirtualKey key = VirtualKey::None;
    bool isRepeat = false;
    /// What the key types, if anything.
    std::u16string text;
};

/// Text that an input method has committed, and what it goes on composing.
struct TextInput {
    std::u16string text;
    TextComposition composition = {};
};

struct ActivationInput {
    bool isActive = true;
};

/// Somebody wants the window to close.
struct CloseInput {};

using InputEvent = std::variant<PointerInput, KeyInput, TextInput, ActivationInput, CloseInput>;

}  // namespace veltramond::platform
