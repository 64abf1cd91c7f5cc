/*
 * Checks how Qt's key and wheel events become the platform's own input. Keys are tested from a
 * table that pairs Qt's key code with the key's place on the keyboard, since neither is enough
 * alone. The wheel test sends a series of events through one translator, which carries sideways
 * distance from call to call, so its checks depend on their order.
 */
#include "veltramond/platform/native/input_translation.h"

#include <QKeyEvent>
#include <QWheelEvent>
#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

TEST(InputTranslation, NamesKeysAndNotCharacters) {
    constexpr auto None = Qt::NoModifier;
    constexpr auto Shift = Qt::ShiftModifier;
    constexpr auto Keypad = Qt::KeypadModifier;
    // The place is the native scan code of the event, and 0 stands for none.
    struct Case {
        const char* what;
        int key;
        quint32 place;
        Qt::KeyboardModifiers modifiers;
        VirtualKey expected;
    };
    // A Latin letter goes by its key code: place 24 gives A if Qt says A. A letter of another
    // alphabet goes by its place, so 24 gives Q. Digits and signs go by place as well, as do the
    // two shift keys, which share one code. On the number pad the same place 79 gives 7 or Home,
    // depending on the code.
    const Case cases[] = {
        {"a letter", Qt::Key_Q, 24, None, VirtualKey::Q},
        {"a letter of another layout", Qt::Key_A, 24, None, VirtualKey::A},
        {"a letter of another alphabet", 0x0439, 24, None, VirtualKey::Q},
        {"Shift+2", Qt::Key_At, 11, Shift, VirtualKey::Number2},
        {"the digits of a French keyboard", Qt::Key_Eacute, 11, None, VirtualKey::Number2},
        {"Shift+minus", Qt::Key_Underscore, 20, Shift, VirtualKey::Minus},
        {"the plus of a German keyboard", Qt::Key_Plus, 35, None, VirtualKey::Equal},
        {"the number pad", Qt::Key_7, 79, Keypad, VirtualKey::NumberPad7},
        {"the number pad without its lock", Qt::Key_Home, 79, Keypad, VirtualKey::Home},
        {"the plus of the number pad", Qt::Key_Plus, 86, Keypad, VirtualKey::Add},
        {"the left shift", Qt::Key_Shift, 50, None, VirtualKey::LeftShift},
        {"the right shift", Qt::Key_Shift, 62, None, VirtualKey::RightShift},
        {"a control key without a place", Qt::Key_Control, 0, None, VirtualKey::LeftControl},
        {"AltGr", Qt::Key_AltGr, 108, None, VirtualKey::RightMenu},
        {"Shift+Tab", Qt::Key_Backtab, 23, Shift, VirtualKey::Tab},
        {"F12", Qt::Key_F12, 96, None, VirtualKey::F12},
        {"the menu key", Qt::Key_Menu, 135, None, VirtualKey::Application},
        {"a key that types only with a dead key", Qt::Key_Dead_Acute, 48, None, VirtualKey::Quote},
        {"something unknown", Qt::Key_unknown, 0, None, VirtualKey::None},
    };
    for (const auto& [what, key, place, modifiers, expected] : cases) {
        QKeyEvent event(QEvent::KeyPress, key, modifiers, place, 0, 0);
        EXPECT_EQ(ToVirtualKey(event), expected) << what;
    }
}

TEST(InputTranslation, TypesNothingWithTheSystemsKey) {
    EXPECT_EQ(ToKeyInput(QKeyEvent(QEvent::KeyPress, Qt::Key_A, Qt::ShiftModifier, u"A"_qs)).text, u"A");
    // The key still comes with a text from Qt, but with Meta held it is a command and must not
    // type.
    EXPECT_EQ(ToKeyInput(QKeyEvent(QEvent::KeyPress, Qt::Key_A, Qt::MetaModifier, u"a"_qs)).text, u"");
}

TEST(InputTranslation, GathersSidewaysDistancesIntoNotches) {
    // One translator serves all calls, because the remainder of earlier events is what is tested.
    WheelTranslator wheel;
    auto deltas = [&](int x, int y) {
        QWheelEvent event({}, {}, {}, {x, y}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        std::vector<std::pair<int, bool>> result;
        for (const auto& input : wheel.Translate(event)) {
            result.emplace_back(input.properties.mouseWheelDelta, input.properties.isHorizontalMouseWheel);
        }
        return result;
    };
    using Deltas = std::vector<std::pair<int, bool>>;
    EXPECT_EQ(deltas(0, 120), (Deltas{{120, false}}));
    EXPECT_EQ(deltas(0, -15), (Deltas{{-15, false}}));
    EXPECT_EQ(deltas(-70, 0), Deltas{});
    // An event without distance gives nothing and must not clear the 70 gathered so far.
    EXPECT_EQ(deltas(0, 0), Deltas{});
    // 70 and 70 make 140: one notch of 120 goes out with its sign turned, and 20 remain.
    EXPECT_EQ(deltas(-70, 0), (Deltas{{120, true}})) << "to the right";
    EXPECT_EQ(deltas(70, 0), Deltas{}) << "turning back starts anew";
    // 70 and 290 make 360, sent as three notches in one input. Had the 20 from the other direction
    // been kept, 340 would give only two.
    EXPECT_EQ(deltas(290, 0), (Deltas{{-360, true}}));
}

}  // namespace
}  // namespace veltramond::platform
