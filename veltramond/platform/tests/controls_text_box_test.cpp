/*
 * Drives two text boxes in a window without a screen, by keys, pointer, input method and
 * clipboard, and compares what they then hold, select, paint and tell. Input goes through the host
 * to whichever box has the focus, which is `box` at first. Tests that count frames run the host
 * until it is idle before they take the first count, so that earlier work is not counted. Clicks
 * that must not add up to a double click are kept apart by advancing the host's clock.
 */
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/text_box_view.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/control_template.h"
#include "veltramond/platform/native/clipboard.h"
#include "veltramond/platform/native/primary_selection.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/headless_host.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;
constexpr auto NoModifier = VirtualKeyModifiers::None;
constexpr auto WithControl = VirtualKeyModifiers::Control;
constexpr auto WithShift = VirtualKeyModifiers::Shift;

class TextBoxes : public testing::Test {
protected:
    TextBoxes() {
        RegisterTypes();
        panel->Children().Add(box);
        panel->Children().Add(other);
        host.SetContent(panel);
        // The focus comes last: by now the box is part of the host's content and can take it, and
        // tests may type at once.
        box->Focus(FocusState::Programmatic);
    }

    /// "one [two|] three": brackets around the selection, a bar for the caret where it is empty.
    std::u16string State() const {
        // The mark at the end goes in first, since one at the start would shift the end by one.
        // With "one two", start 4 and length 3, the bracket lands at 7 and then the other at 4:
        // "one [two]".
        auto text = box->Text();
        int end = box->SelectionStart() + box->SelectionLength();
        if (box->SelectionLength() == 0) return text.insert(end, u"|");
        return text.insert(end, u"]").insert(box->SelectionStart(), u"[");
    }
    void Start(std::u16string text, int start, int length = 0) {
        box->SetText(std::move(text));
        // The offsets count in the new text, so it has to be set before; against a shorter old
        // text they would be cut.
        box->Select(start, length);
    }
    void Press(std::initializer_list<VirtualKey> keys, VirtualKeyModifiers modifiers = VirtualKeyModifiers::None) {
        for (auto key : keys) host.PressKey(key, modifiers);
    }
    /// The middle of a character in the window.
    Point PointAt(double offset) { return HeadlessHost::CenterOf(*box) - Point{box->ActualWidth() / 2 - 9 - offset, 0}; }

    // The order matters: the scope needs the view of the host, and the controls are made while the
    // scope is in force. They are also gone before scope and host are.
    HeadlessHost host;
    ViewContext::Scope window{host.View()};
    Ref<StackPanel> panel = Make<StackPanel>();
    Ref<TextBox> box = Make<TextBox>();
    Ref<TextBox> other = Make<TextBox>();
};

TEST_F(TextBoxes, KeepTheCaretWhereThereIsNoRoom) {
    for (double width : {40.0, 17.0, 10.0}) {
        // A minimum width would win over the narrow widths tried here.
        box->SetMinWidth(0);
        box->SetWidth(width);
        host.Type(u"ab");
        host.RunUntilIdle();
        EXPECT_GE(host.View().CoreWindow().CaretArea().x, 0) << width;
    }
    // One "ab" from each of the three widths: being too narrow to show text does not keep a box
    // from taking it.
    EXPECT_EQ(box->Text(), u"ababab");
}

TEST_F(TextBoxes, KeepWhatIsComposedWhereItWasTyped) {
    // Each of these interrupts the input method in the middle of a syllable: a click in the same
    // box, a touch on the other, a change of focus, an inactive window and a closed one.
    const std::function<void()> ends[] = {
        [&] { host.Click(PointAt(0)); },
        [&] { host.Touch(2, PointerInput::Kind::Pressed, HeadlessHost::CenterOf(*other)); },
        [&] { other->Focus(FocusState::Programmatic); },
        [&] { host.SetActive(false); },
        [&] {
            host.Window().Close();
            host.RunUntilIdle();
        },
    };
    for (const auto& end : ends) {
        // Undoes what the round before has left: the window may be inactive and the focus in the
        // other box.
        host.SetActive(true);
        box->Focus(FocusState::Programmatic);
        Start(u"ab", 1);
        host.Compose(u"\uD55C");
        // While it is being composed, the syllable is not yet part of the text; the interruption
        // puts it in at offset 1, where the caret was.
        EXPECT_EQ(box->Text(), u"ab");
        end();
        EXPECT_EQ(box->Text(), u"a\uD55Cb");
        host.Type(u"\uD55C");  // some input methods commit it once more, to whoever has the focus by then
        // The texts are joined because the repeated syllable could land in either box. `other` is
        // not reset between rounds, so a stray one would show in later rounds too.
        EXPECT_EQ(box->Text() + other->Text(), u"a\uD55Cb");
    }
    box->Focus(FocusState::Programmatic);
    Start(u"", 0);
    // The counterpart: without an interruption, the same syllable committed twice is meant twice,
    // and neither may be dropped as a repetition.
    for (int i = 0; i < 2; ++i) {
        host.Compose(u"\uD55C");
        host.Type(u"\uD55C");
    }
    EXPECT_EQ(box->Text(), u"\uD55C\uD55C");
}

TEST_F(TextBoxes, ShowWhatIsComposedInPlaceOfTheSelection) {
    auto* view = VisualTreeHelper::GetDescendant<TextBoxView>(*box).get();
    Start(u"abc", 1, 1);
    host.Compose(u"ni hao");
    EXPECT_EQ(view->Text(), u"ani haoc");
    // Both numbers are positions, not start and length. The six characters of "ni hao" begin at 1,
    // so the caret stands at 7.
    EXPECT_EQ(view->Selection(), (TextSelection{7, 7}));
    EXPECT_EQ(State(), u"a[b]c");
    // An empty composition is one given up: the selected "b", from 1 to 2, shows again, as the box
    // itself had kept it all along.
    host.Compose(u"");
    EXPECT_EQ(view->Text(), u"abc");
    EXPECT_EQ(view->Selection(), (TextSelection{1, 2}));

    // Input methods look at this.
    auto& typed = host.Window().CoreWindow().CharacterReceived();
    // Having a handler here is the sign that text is wanted, so a box that is read-only has to
    // unsubscribe and not just ignore what arrives.
    EXPECT_TRUE(typed.HasHandlers());
    box->SetIsReadOnly(true);
    EXPECT_FALSE(typed.HasHandlers());
    box->SetIsReadOnly(false);
    EXPECT_TRUE(typed.HasHandlers());
}

TEST_F(TextBoxes, ShowTheBeginningOfLongTextThatNobodyEdits) {
    panel->SetWidth(120);
    box->SetText(std::u16string(200, u'm'));
    // Tells how far the text is scrolled by clicking at the left edge: the character hit is among
    // the first ten only if the beginning shows. The click also moves the caret and the focus.
    auto textBegins = [&] {
        host.Advance(1s);  // no double click
        host.Click(PointAt(3));
        return box->SelectionStart() < 10;
    };
    box->Select(200, 0);
    EXPECT_FALSE(textBegins());
    // The click has moved the caret away from the end, so the text is scrolled there once more
    // before the focus leaves.
    box->Select(200, 0);
    other->Focus(FocusState::Keyboard);
    EXPECT_TRUE(textBegins());
}

TEST_F(TextBoxes, ShowTextThatIsAsLongAsTheOneBefore) {
    other->SetText(u"3");
    host.RunUntilIdle();
    int frames = host.FrameCount();
    // Where both digits are equally wide, nothing changes for the layout, so the new text itself
    // has to ask for the one frame.
    other->SetText(u"5");
    host.RunUntilIdle();
    EXPECT_EQ(host.FrameCount(), frames + 1);
    // The weight is set on the panel and reaches the box by inheritance; the box must then be
    // among the areas painted.
    panel->SetValue(Control::FontWeightProperty(), FontWeight::Bold);
    host.RunUntilIdle();
    EXPECT_TRUE(std::ranges::any_of(host.PaintedAreas(),
                                    [&](const Rect& area) { return area.Contains(HeadlessHost::CenterOf(*other)); }));
}

TEST_F(TextBoxes, EditWithKeysAsPeopleExpect) {
    using enum VirtualKey;
    // Start and length count UTF-16 units, and the result is written as State() writes it.
    struct Case {
        const char16_t* text;
        int start;
        int length;
        VirtualKey key;
        VirtualKeyModifiers modifiers;
        const char16_t* result;
    };
    // An arrow without Shift goes to the edge of a selection. By words, Right from 0 in "one,
    // two_3 x" stops at 3, before the comma; from 5 it passes the underscore and the space and
    // stops at 11. Back takes a surrogate pair or a letter with its accent as one. In Hebrew, Left
    // goes forward in the text, from 0 to 1.
    const Case cases[] = {
        {u"one two", 7, 0, Left, NoModifier, u"one tw|o"},
        {u"one two", 3, 4, Left, NoModifier, u"one| two"},
        {u"one two", 3, 4, Right, NoModifier, u"one two|"},
        {u"one two", 3, 0, Left, WithShift, u"on[e] two"},
        {u"one, two_3 x", 0, 0, Right, WithControl, u"one|, two_3 x"},
        {u"one, two_3 x", 5, 0, Right, WithControl, u"one, two_3 |x"},
        {u"one, two_3 x", 11, 0, Left, WithControl, u"one, |two_3 x"},
        {u"one two", 7, 0, Left, WithControl | WithShift, u"one [two]"},
        {u"one two", 3, 0, Home, NoModifier, u"|one two"},
        {u"one two", 3, 0, End, WithShift, u"one[ two]"},
        {u"one two", 3, 0, Back, NoModifier, u"on| two"},
        {u"one two", 7, 0, Back, WithControl, u"one |"},
        {u"one two", 0, 0, Delete, WithControl, u"|two"},
        {u"one two", 3, 1, Delete, NoModifier, u"one|two"},
        {u"one two", 0, 0, A, WithControl, u"[one two]"},
        {u"a\U0001F600b", 3, 0, Back, NoModifier, u"a|b"},
        {u"a\U0001F600b", 1, 0, Right, NoModifier, u"a\U0001F600|b"},
        {u"e\u0301x", 2, 0, Back, NoModifier, u"|x"},
        {u"\u05D0\u05D1\u05D2", 0, 0, Left, NoModifier, u"\u05D0|\u05D1\u05D2"},
    };
    for (const auto& [text, start, length, key, modifiers, result] : cases) {
        Start(text, start, length);
        host.PressKey(key, modifiers);
        EXPECT_EQ(State(), result) << "key " << static_cast<int>(key) << " with " << static_cast<int>(modifiers);
    }
    box->SetText(u"a\U0001F600b");
    // Offset 2 lies between the two halves of the emoji, so the selection grows to 1 up to 3.
    box->Select(2, 1);
    EXPECT_EQ(State(), u"a[\U0001F600]b") << "both halves or none";
}

TEST_F(TextBoxes, TakeWhatIsTypedAndUndoItInSteps) {
    // One letter comes as a key that carries text, the next as text alone; both must end up in the
    // same undo step.
    host.KeyDown(VirtualKey::A, u"a");
    host.KeyUp(VirtualKey::A);
    host.Type(u"b \U0001F600");
    EXPECT_EQ(State(), u"ab \U0001F600|");
    box->SelectAll();
    host.Type(u"\u00E9");  // from a dead key
    EXPECT_EQ(State(), u"\u00E9|");

    // Undoing a replacement brings back the text and its selection in one step.
    Press({VirtualKey::Z}, WithControl);
    EXPECT_EQ(State(), u"[ab \U0001F600]");
    Press({VirtualKey::Z}, WithControl);
    EXPECT_EQ(State(), u"ab |") << "a word at a time";
    Press({VirtualKey::Z}, WithControl);
    EXPECT_EQ(State(), u"|");
    // Three steps were undone and two are redone, so the replacement by the accented letter stays
    // undone.
    Press({VirtualKey::Y, VirtualKey::Y}, WithControl);
    EXPECT_EQ(box->Text(), u"ab \U0001F600");

    box->SetIsReadOnly(true);
    host.Type(u"x");
    Press({VirtualKey::Back, VirtualKey::Delete});
    EXPECT_EQ(box->Text(), u"ab \U0001F600");
}

TEST_F(TextBoxes, GoOnWhereTheyWereWhenTheWindowIsActiveAgain) {
    other->Focus(FocusState::Keyboard);
    HeadlessHost secondHost;
    auto second = Make<TextBox>();
    secondHost.SetContent(second);
    second->Focus(FocusState::Keyboard);
    // Back and forth between the two windows.
    for (int i = 0; i < 2; ++i) {
        // One window gives up being active before the other takes over. No box is clicked or
        // focused again, so the text must go to where the focus and caret were; had the return
        // selected everything, the second "half " would have replaced the first.
        secondHost.SetActive(false);
        host.SetActive(true);
        host.Type(u"half ");
        host.SetActive(false);
        secondHost.SetActive(true);
        secondHost.Type(u"more ");
    }
    EXPECT_EQ(other->Text(), u"half half ");
    EXPECT_EQ(second->Text(), u"more more ");
}

TEST_F(TextBoxes, UndoNothingThatNobodyMayEdit) {
    host.Type(u"typed");
    // The typing before has left a step to undo, so it is being read-only that stops it.
    box->SetIsReadOnly(true);
    Press({VirtualKey::Z}, WithControl);
    EXPECT_EQ(box->Text(), u"typed");
}

TEST_F(TextBoxes, MoveTheirTextAsSoonAsItIsAlignedOtherwise) {
    other->SetText(u"text");
    host.RunUntilIdle();
    int frames = host.FrameCount();
    // The text stays the same and only its place changes, which still has to lead to a frame.
    other->SetTextAlignment(TextAlignment::Right);
    host.RunUntilIdle();
    EXPECT_GT(host.FrameCount(), frames);
}

TEST_F(TextBoxes, ShareTheClipboard) {
    Start(u"one two", 0, 3);
    Press({VirtualKey::X}, WithControl);
    EXPECT_EQ(State(), u"| two");
    Press({VirtualKey::End});
    // The second paste shows that pasting leaves the clipboard as it is, with the caret behind
    // what was inserted.
    Press({VirtualKey::V, VirtualKey::V}, WithControl);
    EXPECT_EQ(State(), u" twooneone|");

    auto package = Make<DataPackage>();
    package->SetText(u"first\r\nsecond\n");
    Clipboard::SetContent(package);
    Start(u"", 0);
    // The break "\r\n" becomes a single space, and the one at the end is dropped instead of
    // leaving a space behind.
    Press({VirtualKey::Insert}, WithShift);
    EXPECT_EQ(State(), u"first second|") << "one line only";
}

TEST_F(TextBoxes, PutDownWhatIsSelectedWithTheMiddleButton) {
    box->SetText(u"ab");
    host.RunUntilIdle();
    host.Click(PointAt(1));
    // The second click at the same place makes a double click, which selects "ab" and so offers it
    // to the middle button.
    host.Click(PointAt(1));
    // Far to the right of the text, so the press inserts at its end. It does so already when
    // pressed, before the release.
    host.MovePointer(PointAt(100));
    host.PressPointer(PointerUpdateKind::MiddleButtonPressed);
    EXPECT_EQ(State(), u"abab|");
    host.ReleasePointer(PointerUpdateKind::MiddleButtonReleased);
    // The offer is a function that yields the text. Its line breaks are treated as those of the
    // clipboard are: "1\n2\n" arrives as "1 2".
    PrimarySelection::Offer([] { return u"1\n2\n"; });
    host.PressPointer(PointerUpdateKind::MiddleButtonPressed);
    EXPECT_EQ(State(), u"abab1 2|");
}

TEST_F(TextBoxes, MarkEveryKeyThatTheyUseAsHandled) {
    std::vector<VirtualKey> passed;
    auto keyDown = panel->KeyDown().Subscribe([&](auto&, auto& key) {
        // The panel is the parent and hears of keys that the box has not marked as handled.
        // Modifiers are left out, as they are no commands by themselves.
        if (key.Key() != VirtualKey::Control && key.Key() != VirtualKey::Shift) passed.push_back(key.Key());
    });
    using enum VirtualKey;
    // The box is empty here, so most of these keys change nothing; they count as used all the
    // same.
    Press({Left, Right, Up, Down, Home, End, Back, Delete});
    Press({A, C, X, V, Z, Y, Left, Right, Home, End, Back, Delete}, WithControl);
    Press({Left, Right, Home, End, Delete}, WithShift);
    EXPECT_TRUE(passed.empty());
    Press({Enter, Escape, PageDown, F5});
    EXPECT_EQ(passed, (std::vector{Enter, Escape, PageDown, F5}));
}

TEST_F(TextBoxes, TellOfChangesInTheirOrder) {
    std::u16string log;
    // State() is taken inside the handler, which shows that text and caret are already the new
    // ones when this event comes.
    auto changing = box->TextChanging().Subscribe([&](auto&, auto) { log += u"changing(" + State() + u") "; });
    auto selection = box->SelectionChanged().Subscribe([&](auto&, auto) { log += u"selection "; });
    auto changed = box->TextChanged().Subscribe([&](auto&, auto) { log += u"changed "; });

    host.Type(u"a");
    EXPECT_EQ(log, u"changing(a|) selection changed ");
    log.clear();
    box->SetText(u"bcd");
    // The caret stays at 1, so there is no word of the selection.
    EXPECT_EQ(log, u"changing(b|cd) changed ");
    log.clear();
    box->SetText(u"");
    EXPECT_EQ(log, u"changing(|) selection changed ") << "the caret is kept as far as the text reaches";
    log.clear();
    box->SetText(u"");
    // Cut to the length of the empty text, this is the selection from 0 to 0 that is there
    // already.
    box->Select(0, 5);
    EXPECT_EQ(log, u"") << "nothing has changed";
}

TEST_F(TextBoxes, KeepWhatAHandlerWritesWhileTheTextChanges) {
    std::u16string log;
    auto changing = box->TextChanging().Subscribe([&](auto&, auto) {
        log += u"changing ";
        // Writing inside the handler raises the event again; without this condition it would go on
        // answering itself.
        if (box->Text() == u"a") {
            box->SetText(u"alpha");
            box->Select(1, 4);
            log += u"written ";
        }
    });
    auto selection = box->SelectionChanged().Subscribe([&](auto&, auto) { log += u"selection "; });
    auto changed = box->TextChanged().Subscribe([&](auto&, auto) { log += u"changed "; });
    host.Type(u"a");
    EXPECT_EQ(State(), u"a[lpha]");
    // The second "changing" belongs to the handler's own SetText. Selection and text are then
    // reported once for both changes, and the caret of the typed letter does not override what the
    // handler selected.
    EXPECT_EQ(log, u"changing changing written selection changed ");

    log.clear();
    auto moving = box->TextChanging().Subscribe([&](auto&, auto) {
        box->Select(0, 0);
        box->Select(1, 4);
    });
    // With five characters the selection from 1 to 5 fits again, so it ends where it began. The
    // first handler only logs this time, since the text is not "a".
    box->SetText(u"a1234");
    EXPECT_EQ(log, u"changing selection changed ") << "it was moved, and came back";
}

TEST_F(TextBoxes, WriteABoundTextBackWhenTheFocusLeavesOrAtEachEdit) {
    struct Case {
        UpdateSourceTrigger trigger;
        const char16_t* whileTyping;
    };
    // By default the source keeps "old" until the focus leaves; with PropertyChanged it has "old!"
    // at once.
    for (const auto& [trigger, whileTyping] :
         {Case{UpdateSourceTrigger::Default, u"old"}, {UpdateSourceTrigger::PropertyChanged, u"old!"}}) {
        auto source = Make<TextBox>();
        source->SetText(u"old");
        box->SetBinding(
            TextBox::TextProperty(),
            Make<Binding>(Binding::Settings{
                .path = u"Text", .source = source, .mode = BindingMode::TwoWay, .updateSourceTrigger = trigger}));
        EXPECT_EQ(box->Text(), u"old");
        box->Focus(FocusState::Programmatic);
        box->Select(3, 0);
        host.Type(u"!");
        EXPECT_EQ(source->Text(), whileTyping);
        other->Focus(FocusState::Programmatic);
        EXPECT_EQ(source->Text(), u"old!");
    }
}

TEST_F(TextBoxes, SelectWithThePointer) {
    box->SetText(u"alpha beta gamma");
    host.RunUntilIdle();
    double width = box->ActualWidth();
    // Points up to 100 are used below and have to lie inside the box.
    ASSERT_GT(width, 200);

    host.Click(PointAt(1));
    EXPECT_EQ(box->SelectionStart(), 0);
    // Long enough that the next click starts a new count: the second then selects the word without
    // its space, and the third everything.
    host.Advance(1000ms);
    host.Click(PointAt(10));
    host.Click(PointAt(10));
    EXPECT_EQ(State(), u"[alpha] beta gamma");
    host.Click(PointAt(10));
    EXPECT_EQ(State(), u"[alpha beta gamma]");

    host.Advance(1000ms);
    host.MovePointer(PointAt(1));
    host.PressPointer();
    host.MovePointer({799, 300});
    EXPECT_EQ(State(), u"[alpha beta gamma]") << "also when the pointer has left";
    host.ReleasePointer();
    // After the release the pointer no longer selects: all 16 characters stay selected.
    host.MovePointer(PointAt(1));
    EXPECT_EQ(box->SelectionLength(), 16);

    // The text becomes shorter while somebody selects.
    host.Advance(1000ms);
    host.MovePointer(PointAt(100));
    host.PressPointer();
    // The press began further right than the new text reaches, so its anchor has to come back to
    // 5, the new end.
    box->SetText(u"alpha");
    host.MovePointer(PointAt(1));
    host.ReleasePointer();
    EXPECT_EQ(State(), u"[alpha]");
}

TEST_F(TextBoxes, BlinkWithoutLayoutAndPaintTheCaretOnly) {
    box->SetText(u"text");
    host.RunUntilIdle();
    int layouts = 0;
    auto updated = UIElement::LayoutUpdated().Subscribe([&](auto&, auto) { ++layouts; });
    int frames = host.FrameCount();
    host.Advance(1000ms);
    EXPECT_EQ(layouts, 0);
    // Within a second the caret changes twice, with one frame for each change.
    EXPECT_EQ(host.FrameCount(), frames + 2);
    ASSERT_EQ(host.PaintedAreas().size(), 1u);
    EXPECT_LE(host.PaintedAreas().front().width, 4);
}

}  // namespace
}  // namespace veltramond::platform
