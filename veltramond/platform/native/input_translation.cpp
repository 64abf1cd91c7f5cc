/*
 * Turns Qt's key, input method, mouse, touch and wheel events into the platform's own input
 * values. A key passes through several tables in a fixed order, from the surest sign of its
 * meaning down to its mere place on the keyboard, and the first hit wins. Mouse and wheel events
 * share the reading of held buttons, while each finger is presented as a pointer of its own with
 * the left button down. The free functions keep no state; only WheelTranslator does, so one
 * instance has to see the successive events of a device.
 */
#include "veltramond/platform/native/input_translation.h"

#include "veltramond/platform/drawing/qt_values.h"

#include <QInputMethodEvent>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QTextFormat>
#include <QTouchEvent>
#include <QWheelEvent>
#include <algorithm>
#include <cstdlib>
#include <utility>

namespace veltramond::platform {

namespace {

// Qt measures wheel angles in eighths of a degree, so the 15 degrees of a common wheel's step make
// 120.
constexpr int Notch = 120;

struct KeyPair {
    int from;
    VirtualKey key;
};

// The first match wins. None means that the table does not know the key, which lets ToVirtualKey
// go on to the next table.
template <size_t Count>
VirtualKey Find(const KeyPair (&pairs)[Count], int from) {
    for (const KeyPair& pair : pairs) {
        if (pair.from == from) return pair.key;
    }
    return VirtualKey::None;
}

// By Qt's name.
constexpr KeyPair NamedKeys[] = {
    {Qt::Key_Backspace, VirtualKey::Back},
    {Qt::Key_Tab, VirtualKey::Tab},
    {Qt::Key_Backtab, VirtualKey::Tab},
    {Qt::Key_Return, VirtualKey::Enter},
    {Qt::Key_Enter, VirtualKey::Enter},
    {Qt::Key_Pause, VirtualKey::Pause},
    {Qt::Key_CapsLock, VirtualKey::CapitalLock},
    {Qt::Key_Escape, VirtualKey::Escape},
    {Qt::Key_Space, VirtualKey::Space},
    {Qt::Key_PageUp, VirtualKey::PageUp},
    {Qt::Key_PageDown, VirtualKey::PageDown},
    {Qt::Key_End, VirtualKey::End},
    {Qt::Key_Home, VirtualKey::Home},
    {Qt::Key_Left, VirtualKey::Left},
    {Qt::Key_Up, VirtualKey::Up},
    {Qt::Key_Right, VirtualKey::Right},
    {Qt::Key_Down, VirtualKey::Down},
    {Qt::Key_Print, VirtualKey::Snapshot},
    {Qt::Key_Insert, VirtualKey::Insert},
    {Qt::Key_Delete, VirtualKey::Delete},
    {Qt::Key_Help, VirtualKey::Help},
    {Qt::Key_Menu, VirtualKey::Application},
    {Qt::Key_NumLock, VirtualKey::NumberKeyLock},
    {Qt::Key_ScrollLock, VirtualKey::Scroll},
    {Qt::Key_Super_L, VirtualKey::LeftWindows},
    {Qt::Key_Super_R, VirtualKey::RightWindows},
    {Qt::Key_AltGr, VirtualKey::RightMenu},
};

// Searched only when Qt marks the key as one of the number pad; otherwise the same characters
// belong to SymbolKeys. Period and comma both give Decimal, since the layout decides which of them
// that key types.
constexpr KeyPair NumberPadKeys[] = {
    {Qt::Key_Asterisk, VirtualKey::Multiply}, {Qt::Key_Plus, VirtualKey::Add},      {Qt::Key_Minus, VirtualKey::Subtract},
    {Qt::Key_Period, VirtualKey::Decimal},    {Qt::Key_Comma, VirtualKey::Decimal}, {Qt::Key_Slash, VirtualKey::Divide},
};

// By what the key types without Shift.
constexpr KeyPair SymbolKeys[] = {
    {';', VirtualKey::Semicolon},  {'=', VirtualKey::Equal},        {'+', VirtualKey::Equal},
    {',', VirtualKey::Comma},      {'-', VirtualKey::Minus},        {'.', VirtualKey::Period},
    {'/', VirtualKey::Slash},      {'`', VirtualKey::Backquote},    {'[', VirtualKey::LeftBracket},
    {'\\', VirtualKey::Backslash}, {']', VirtualKey::RightBracket}, {'\'', VirtualKey::Quote},
};

// By their place on the keyboard: the numbers that X11 and Wayland give to keys.
constexpr KeyPair Places[] = {
    {50, VirtualKey::LeftShift},
    {62, VirtualKey::RightShift},
    {37, VirtualKey::LeftControl},
    {105, VirtualKey::RightControl},
    {64, VirtualKey::LeftMenu},
    {108, VirtualKey::RightMenu},
    {133, VirtualKey::LeftWindows},
    {134, VirtualKey::RightWindows},
    {10, VirtualKey::Number1},
    {11, VirtualKey::Number2},
    {12, VirtualKey::Number3},
    {13, VirtualKey::Number4},
    {14, VirtualKey::Number5},
    {15, VirtualKey::Number6},
    {16, VirtualKey::Number7},
    {17, VirtualKey::Number8},
    {18, VirtualKey::Number9},
    {19, VirtualKey::Number0},
    {20, VirtualKey::Minus},
    {21, VirtualKey::Equal},
    {24, VirtualKey::Q},
    {25, VirtualKey::W},
    {26, VirtualKey::E},
    {27, VirtualKey::R},
    {28, VirtualKey::T},
    {29, VirtualKey::Y},
    {30, VirtualKey::U},
    {31, VirtualKey::I},
    {32, VirtualKey::O},
    {33, VirtualKey::P},
    {34, VirtualKey::LeftBracket},
    {35, VirtualKey::RightBracket},
    {38, VirtualKey::A},
    {39, VirtualKey::S},
    {40, VirtualKey::D},
    {41, VirtualKey::F},
    {42, VirtualKey::G},
    {43, VirtualKey::H},
    {44, VirtualKey::J},
    {45, VirtualKey::K},
    {46, VirtualKey::L},
    {47, VirtualKey::Semicolon},
    {48, VirtualKey::Quote},
    {49, VirtualKey::Backquote},
    {51, VirtualKey::Backslash},
    {52, VirtualKey::Z},
    {53, VirtualKey::X},
    {54, VirtualKey::C},
    {55, VirtualKey::V},
    {56, VirtualKey::B},
    {57, VirtualKey::N},
    {58, VirtualKey::M},
    {59, VirtualKey::Comma},
    {60, VirtualKey::Period},
    {61, VirtualKey::Slash},
    {94, VirtualKey::Backslash},
};

// Works only within runs where both enumerations count upwards without gaps: Key_C lies 2 behind
// Key_A, so the answer lies 2 behind VirtualKey::A.
VirtualKey Next(VirtualKey first, int distance) {
    return static_cast<VirtualKey>(static_cast<int>(first) + distance);
}

// AltGr is not among them: NamedKeys gives it the right side without a look at its place.
bool IsModifier(int key) {
    return key == Qt::Key_Shift || key == Qt::Key_Control || key == Qt::Key_Alt || key == Qt::Key_Meta;
}

// For modifiers whose place does not tell the side. It expects a key that IsModifier accepts, so
// the default case stands for Key_Meta.
VirtualKey LeftSide(int modifier) {
    switch (modifier) {
        case Qt::Key_Shift:
            return VirtualKey::LeftShift;
        case Qt::Key_Control:
            return VirtualKey::LeftControl;
        case Qt::Key_Alt:
            return VirtualKey::LeftMenu;
        default:
            return VirtualKey::LeftWindows;
    }
}

// The buttons that are held once the event has happened. Which button changed is not known here;
// callers add that where it matters.
PointerPointProperties ToProperties(Qt::MouseButtons buttons) {
    return {
        .isLeftButtonPressed = buttons.testFlag(Qt::LeftButton),
        .isRightButtonPressed = buttons.testFlag(Qt::RightButton),
        .isMiddleButtonPressed = buttons.testFlag(Qt::MiddleButton),
        .isXButton1Pressed = buttons.testFlag(Qt::XButton1),
        .isXButton2Pressed = buttons.testFlag(Qt::XButton2),
    };
}

// Names the one button whose change caused the event, as opposed to the set of buttons still held.
PointerUpdateKind ToUpdateKind(Qt::MouseButton button, bool isPressed) {
    switch (button) {
        case Qt::LeftButton:
            return isPressed ? PointerUpdateKind::LeftButtonPressed : PointerUpdateKind::LeftButtonReleased;
        case Qt::RightButton:
            return isPressed ? PointerUpdateKind::RightButtonPressed : PointerUpdateKind::RightButtonReleased;
        case Qt::MiddleButton:
            return isPressed ? PointerUpdateKind::MiddleButtonPressed : PointerUpdateKind::MiddleButtonReleased;
        case Qt::XButton1:
            return isPressed ? PointerUpdateKind::XButton1Pressed : PointerUpdateKind::XButton1Released;
        case Qt::XButton2:
            return isPressed ? PointerUpdateKind::XButton2Pressed : PointerUpdateKind::XButton2Released;
        default:
            return PointerUpdateKind::Other;
    }
}

}  // namespace

VirtualKey ToVirtualKey(const QKeyEvent& event) {
    int key = event.key();
    // A scan code that the table does not have gives None, and the key is then judged by Qt's name
    // for it alone.
    VirtualKey place = Find(Places, static_cast<int>(event.nativeScanCode()));
    // Qt has one name for both sides, so the place decides: Shift at 62 is RightShift. The
    // comparison relies on the sided modifiers lying at or above LeftWindows in the enumeration. A
    // Control moved to the place of A falls below that and counts as LeftControl.
    if (IsModifier(key)) return place >= VirtualKey::LeftWindows ? place : LeftSide(key);
    // Has to come before the other tables, because Qt uses the same names for both groups: Key_5
    // is NumberPad5 here and Number5 further down. Keys of the pad that find nothing here, such as
    // Enter or the arrows, go on to NamedKeys.
    if (event.modifiers().testFlag(Qt::KeypadModifier)) {
        if (key >= Qt::Key_0 && key <= Qt::Key_9) return Next(VirtualKey::NumberPad0, key - Qt::Key_0);
        if (VirtualKey found = Find(NumberPadKeys, key); found != VirtualKey::None) return found;
    }
    if (VirtualKey found = Find(NamedKeys, key); found != VirtualKey::None) return found;
    if (key >= Qt::Key_F1 && key <= Qt::Key_F24) return Next(VirtualKey::F1, key - Qt::Key_F1);
    // The layout wins over the place: where the key at 24 types A, the answer is A, although
    // Places has Q there.
    if (key >= Qt::Key_A && key <= Qt::Key_Z) return Next(VirtualKey::A, key - Qt::Key_A);
    // The row of digits keeps its codes on keyboards where it types digits only with Shift.
    if (place >= VirtualKey::Number0 && place <= VirtualKey::Number9) return place;
    // For digits from a place outside the row, or from one that is unknown.
    if (key >= Qt::Key_0 && key <= Qt::Key_9) return Next(VirtualKey::Number0, key - Qt::Key_0);
    // With Shift, Qt reports the shifted character, which would mislead the table. On a German
    // keyboard, Shift and the comma key type a semicolon; place 59 still gives Comma, just as
    // without Shift. Only when the place is unknown is the shifted character better than nothing.
    if (!event.modifiers().testFlag(Qt::ShiftModifier) || place == VirtualKey::None) {
        if (VirtualKey found = Find(SymbolKeys, key); found != VirtualKey::None) return found;
    }
    // Reached by keys whose character no table lists: on a German keyboard, the key for ö at place
    // 47 becomes Semicolon. None when the place is unknown too.
    return place;
}

KeyInput ToKeyInput(const QKeyEvent& event) {
    // With the system's own key, a letter is a command.
    QString text = event.modifiers() & Qt::MetaModifier ? QString() : event.text();
    // Any type but KeyPress counts as a release, so callers should pass only presses and releases.
    return {event.type() == QEvent::KeyPress, ToVirtualKey(event), event.isAutoRepeat(), FromQt(text)};
}

// One event can both commit text and show a new composition. An empty preedit text gives an empty
// composition.
TextInput ToTextInput(const QInputMethodEvent& event) {
    using Attribute = QInputMethodEvent::Attribute;
    TextInput input{FromQt(event.commitString()), {.text = FromQt(event.preeditString())}};
    TextComposition& composition = input.composition;
    int length = static_cast<int>(composition.text.size());
    // The caret stays behind the text unless a Cursor attribute says otherwise.
    composition.caret = length;
    for (const Attribute& attribute : event.attributes()) {
        // The attributes come from the input method and may reach beyond the text. With 5
        // characters and a start of 7, the start becomes 5 and the active length below 0.
        int start = std::clamp(attribute.start, 0, length);
        if (attribute.type == QInputMethodEvent::Cursor) composition.caret = start;
        // All is underlined; the active clause has a colour behind it.
        bool isActive = attribute.type == QInputMethodEvent::TextFormat &&
                        attribute.value.value<QTextFormat>().hasProperty(QTextFormat::BackgroundBrush);
        if (!isActive) continue;
        // If several clauses have a background, the last one counts.
        composition.activeStart = start;
        composition.activeLength = std::clamp(attribute.length, 0, length - start);
    }
    return input;
}

// For a plain move, the kind and the update kind keep the defaults of PointerInput.
PointerInput ToPointerInput(const QMouseEvent& event) {
    PointerInput input;
    input.position = FromQt(event.position());
    input.properties = ToProperties(event.buttons());
    // Taken from the buttons still held: when the left one is released while the right one is
    // down, contact goes on.
    input.pointer.isInContact = event.buttons() != Qt::NoButton;
    if (event.type() == QEvent::MouseButtonRelease) {
        input.kind = PointerInput::Kind::Released;
        input.properties.pointerUpdateKind = ToUpdateKind(event.button(), false);
    } else if (event.type() != QEvent::MouseMove) {
        // Includes double clicks, which Qt sends in place of the second press. Without them, that
        // press would be missing before its release.
        input.kind = PointerInput::Kind::Pressed;
        input.properties.pointerUpdateKind = ToUpdateKind(event.button(), true);
    }
    return input;
}

// Gives one input for each finger that changed, in Qt's order. Fingers that rest are left out.
std::vector<PointerInput> ToPointerInputs(const QTouchEvent& event) {
    // The mouse is pointer 1.
    constexpr uint32_t FirstFinger = 2;

    std::vector<PointerInput> inputs;
    for (const QEventPoint& point : event.points()) {
        PointerInput input;
        input.position = FromQt(point.position());
        // Qt's id 0 becomes pointer 2, which keeps fingers apart from the mouse and from each
        // other.
        input.pointer = {FirstFinger + static_cast<uint32_t>(point.id()), PointerDeviceType::Touch, true};
        input.properties.isLeftButtonPressed = true;
        switch (point.state()) {
            case QEventPoint::Pressed:
                input.kind = PointerInput::Kind::Pressed;
                input.properties.pointerUpdateKind = PointerUpdateKind::LeftButtonPressed;
                break;
            case QEventPoint::Released:
                input.kind = PointerInput::Kind::Released;
                input.properties.pointerUpdateKind = PointerUpdateKind::LeftButtonReleased;
                input.properties.isLeftButtonPressed = false;
                input.pointer.isInContact = false;
                break;
            case QEventPoint::Updated:
                break;
            default:
                // Leaves the switch and goes on with the next finger, so nothing is added for this
                // one.
                continue;
        }
        // Comes after the switch to override its choice: a finger that Qt reports as released must
        // not look like a completed tap when the touch was cancelled.
        if (event.type() == QEvent::TouchCancel) input.kind = PointerInput::Kind::Canceled;
        inputs.push_back(std::move(input));
    }
    return inputs;
}

// Answers at most two inputs, the vertical one first, and none when neither direction has anything
// to report.
std::vector<PointerInput> WheelTranslator::Translate(const QWheelEvent& event) {
    std::vector<PointerInput> inputs;
    auto add = [&](int delta, bool isHorizontal) {
        if (delta == 0) return;
        PointerInput input;
        input.kind = PointerInput::Kind::Wheel;
        input.position = FromQt(event.position());
        input.properties = ToProperties(event.buttons());
        input.properties.mouseWheelDelta = delta;
        input.properties.isHorizontalMouseWheel = isHorizontal;
        inputs.push_back(std::move(input));
    };
    // Vertical distances pass through at once, even those smaller than a notch.
    add(event.angleDelta().y(), false);

    // Qt counts to the left.
    int sideways = -event.angleDelta().x();
    // After a turn, the old remainder is dropped, so that the way back counts from zero: with 100
    // gathered, a step of -30 leaves -30 and not 70.
    bool hasTurnedBack = (sideways > 0 && gatheredSideways < 0) || (sideways < 0 && gatheredSideways > 0);
    gatheredSideways = hasTurnedBack ? sideways : gatheredSideways + sideways;
    // Division rounds towards zero, so both directions behave alike: -250 gives -2 notches and
    // leaves -10. Two steps of 70 give nothing at first, then one notch of 120 with 20 left over.
    int notches = gatheredSideways / Notch;
    gatheredSideways -= notches * Notch;
    add(notches * Notch, true);
    return inputs;
}

}  // namespace veltramond::platform
