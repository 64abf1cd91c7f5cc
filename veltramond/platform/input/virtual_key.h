/*
 * Gives keys and the modifiers held with them fixed numbers. Modifiers are single bits, which the
 * operators combine and Has tests.
 */
#pragma once

#include "veltramond/base/type.h"

#include <cstdint>

namespace veltramond::platform {

// clang-format off
/// Names the key and not the character: Shift+2 is Number2. Symbol keys are those of an unshifted US layout.
enum class VirtualKey : int32_t {
    None = 0,
    Back = 8, Tab = 9, Enter = 13,
    Shift = 16, Control = 17, Menu = 18, Pause = 19, CapitalLock = 20,
    Escape = 27, Space = 32,
    PageUp = 33, PageDown = 34, End = 35, Home = 36, Left = 37, Up = 38, Right = 39, Down = 40,
    Print = 42, Snapshot = 44, Insert = 45, Delete = 46, Help = 47,
    // Only the first name has a number and the others count on from it, so Number9 is 57. A name
    // put in between would shift those behind it.
    Number0 = 48, Number1, Number2, Number3, Number4, Number5, Number6, Number7, Number8, Number9,
    // Runs from 65 to 90, the ASCII codes of the capital letters.
    A = 65, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    LeftWindows = 91, RightWindows = 92, Application = 93,
    NumberPad0 = 96, NumberPad1, NumberPad2, NumberPad3, NumberPad4, NumberPad5, NumberPad6, NumberPad7, NumberPad8, NumberPad9,
    Multiply = 106, Add = 107, Separator = 108, Subtract = 109, Decimal = 110, Divide = 111,
    // Counts on to F24 = 135.
    F1 = 112, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, F13, F14, F15, F16, F17, F18, F19, F20, F21, F22, F23, F24,
    NumberKeyLock = 144, Scroll = 145,
    LeftShift = 160, RightShift = 161, LeftControl = 162, RightControl = 163, LeftMenu = 164, RightMenu = 165,
    Semicolon = 186, Equal = 187, Comma = 188, Minus = 189, Period = 190, Slash = 191, Backquote = 192,
    LeftBracket = 219, Backslash = 220, RightBracket = 221, Quote = 222,
};
// clang-format on

enum class VirtualKeyModifiers : uint32_t { None = 0, Control = 1, Menu = 2, Shift = 4, Windows = 8 };

// A scoped enum has no bit operators of its own, hence the casts to its underlying type and back.
constexpr VirtualKeyModifiers operator|(VirtualKeyModifiers left, VirtualKeyModifiers right) {
    return static_cast<VirtualKeyModifiers>(static_cast<uint32_t>(left) | static_cast<uint32_t>(right));
}
constexpr VirtualKeyModifiers operator&(VirtualKeyModifiers left, VirtualKeyModifiers right) {
    return static_cast<VirtualKeyModifiers>(static_cast<uint32_t>(left) & static_cast<uint32_t>(right));
}
constexpr VirtualKeyModifiers& operator|=(VirtualKeyModifiers& left, VirtualKeyModifiers right) {
    return left = left | right;
}
// One common bit is enough: Control | Shift is 5, and asked for Control | Menu, which is 3, it
// leaves 1 and answers true. Asking for None is always false.
constexpr bool Has(VirtualKeyModifiers set, VirtualKeyModifiers any) {
    return (set & any) != VirtualKeyModifiers::None;
}

}  // namespace veltramond::platform

// Repeats the names and bits of the enum, so a change there has to be made here too.
FLAGS(veltramond::platform::VirtualKeyModifiers, u"VirtualKeyModifiers", {u"None", 0}, {u"Control", 1}, {u"Menu", 2},
      {u"Shift", 4}, {u"Windows", 8})
