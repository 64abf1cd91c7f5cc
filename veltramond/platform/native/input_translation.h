#pragma once

#include "veltramond/platform/input/input_event.h"

#include <vector>

class QInputMethodEvent;
class QKeyEvent;
class QMouseEvent;
class QTouchEvent;
class QWheelEvent;

namespace veltramond::platform {

/// With its side for modifier keys. Letters are those of the keyboard's layout; other keys are known by what they type
/// without Shift or, where that says nothing, by their place.
VirtualKey ToVirtualKey(const QKeyEvent& event);
KeyInput ToKeyInput(const QKeyEvent& event);
TextInput ToTextInput(const QInputMethodEvent& event);

PointerInput ToPointerInput(const QMouseEvent& event);
std::vector<PointerInput> ToPointerInputs(const QTouchEvent& event);

/// Turns wheel events into input. Sideways, devices report any small distance, while listeners count whole notches.
class WheelTranslator {
public:
    std::vector<PointerInput> Translate(const QWheelEvent& event);

private:
    int gatheredSideways = 0;
};

}  // namespace veltramond::platform
