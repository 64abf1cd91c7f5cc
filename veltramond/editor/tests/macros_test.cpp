/*
 * Records typing, key presses and commands into a macro and checks that running it brings about
 * the same edits again. Toggling starts a recording and later ends it, which makes it the last
 * macro if it holds something; RunMacro plays that one. Where an action searches or pastes,
 * playback must have its result before the next action runs. The last test stands apart: it
 * watches the undo and redo stacks through lists that raise collection events.
 */
#include "veltramond/base/errors.h"
#include "veltramond/editor/editing/delimiter_auto_completer.h"
#include "veltramond/editor/editing/macro_recording.h"
#include "veltramond/editor/editing/observable_undoable_text_change_stack.h"
#include "veltramond/editor/tests/actions_fixture.h"
#include "veltramond/editor/tests/search_fixture.h"
#include "veltramond/editor/tests/steps_fixture.h"

namespace veltramond::editor {
namespace {

using Commands = EditorCommands;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;

struct MacroFixture : TypingFixture {
    using TypingFixture::TypingFixture;

    MacroRecording& Recording() { return corvanta->MacroRecording(); }
    // Passes on what the view reports, which is false for a command that cannot run, such as
    // RunMacro before there is a macro.
    bool Run(const Ref<EditActionBase>& command) { return View().ExecuteEditAction(*command); }
};

TEST(Macros, DoAgainWhatWasTyped) {
    MacroFixture editor(u"|\n");
    int changes = 0;
    auto counting = editor.corvanta->MacroRecordingStateChanged().Subscribe([&](auto&, auto&) { ++changes; });
    EXPECT_FALSE(editor.Run(Commands::RunMacro()));
    editor.Run(Commands::ToggleMacroRecording());
    // A macro cannot be run while one is being recorded.
    EXPECT_FALSE(editor.Run(Commands::RunMacro()));
    editor.host.Type(u"a");
    editor.host.Type(u"b");
    editor.Run(Commands::PauseResumeMacroRecording());
    editor.host.Type(u"c");
    editor.Run(Commands::PauseResumeMacroRecording());
    editor.host.Type(u"d");
    editor.Run(Commands::ToggleMacroRecording());
    // Start, pause, resume and stop. The c typed during the pause is left out, so the macro holds
    // a, b and d.
    EXPECT_EQ(changes, 4);
    auto macro = editor.Recording().LastMacroAction();
    ASSERT_TRUE(macro);
    EXPECT_EQ(macro->Count(), 3);

    // Neither one without anything in it nor a cancelled one takes its place.
    editor.Run(Commands::ToggleMacroRecording());
    editor.Run(Commands::ToggleMacroRecording());
    // The two toggles before this start and stop an empty recording. This one starts another,
    // which is cancelled with x in it; a second cancel then finds nothing to end.
    editor.Run(Commands::ToggleMacroRecording());
    editor.host.Type(u"x");
    editor.Run(Commands::CancelMacroRecording());
    EXPECT_FALSE(editor.Run(Commands::CancelMacroRecording()));
    EXPECT_EQ(editor.Recording().LastMacroAction(), macro);

    editor.SetText(u"|\n");
    EXPECT_TRUE(editor.Run(Commands::RunMacro()));
    EXPECT_EQ(editor.Text(), u"abd|\n");
}

TEST(Macros, CopyBeforeTheyPaste) {
    MacroFixture editor(u"[one|] two");
    // Puts "one" on the clipboard, so a playback that pasted before its cut was done would show
    // it.
    editor.Run(Commands::CopyToClipboard());
    editor.SetText(u"|abc def ghi");
    editor.Run(Commands::ToggleMacroRecording());
    editor.host.PressKey(VirtualKey::Right, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift);
    editor.host.PressKey(VirtualKey::X, VirtualKeyModifiers::Control);
    editor.host.PressKey(VirtualKey::End);
    editor.host.PressKey(VirtualKey::V, VirtualKeyModifiers::Control);
    editor.host.PressKey(VirtualKey::Home);
    editor.Run(Commands::ToggleMacroRecording());
    EXPECT_EQ(editor.Text(), u"|def ghiabc ");
    // Now "def " is cut from the front and pasted behind "ghiabc ".
    editor.Run(Commands::RunMacro());
    EXPECT_EQ(editor.Text(), u"|ghiabc def ");
}

TEST(Macros, HoldWhatTheUserDidAndNotWhatCameOfIt) {
    MacroFixture editor(u"a[b|]c");
    editor.Run(Commands::ToggleMacroRecording());
    // With selected text, this runs another action.
    editor.host.PressKey(VirtualKey::Left);
    // It cannot run now, but perhaps the next time.
    editor.Run(Commands::Redo());
    auto macro = editor.Recording().Stop();
    ASSERT_EQ(macro->Count(), 2);
    // The command of the key is kept, although the selection made another one run.
    EXPECT_EQ((*macro)[0], Commands::MoveLeft());
    EXPECT_EQ((*macro)[1], Commands::Redo());
    EXPECT_THROW((*macro)[2], base::ArgumentOutOfRangeException);
    // A macro that could hold RunMacro or itself might run without end.
    EXPECT_THROW(macro->Add(Commands::RunMacro()), base::ArgumentException);
    EXPECT_THROW(macro->Add(macro), base::ArgumentException);
    EXPECT_EQ(macro->Key(), u"Macro");
}

TEST(Macros, TypeOverAndCompleteAgain) {
    StepsFixture editor(u"|");
    editor.Document().Language()->RegisterService<DelimiterAutoCompleter>(Make<DelimiterAutoCompleter>());
    editor.View().ExecuteEditAction(*Commands::ToggleMacroRecording());
    editor.host.Type(u"f");
    // The completer adds the closing parenthesis, and the one typed later goes over it. Playback
    // must not end with two either.
    editor.host.Type(u"(");
    editor.host.Type(u"x");
    editor.host.Type(u")");
    editor.host.Type(u" ");
    auto list = Make<CompletionSession>();
    for (auto name : {u"Bake", u"Bowl"}) list->Items().Add(Make<CompletionItem>(name));
    editor.host.Type(u"B");
    // Opened by the test and not by a recorded action, so playback has no list to choose from. It
    // still has to arrive at "Bowl", so recording the Tab key alone would not do.
    list->Open(editor.View());
    editor.host.Type(u"o");
    editor.host.PressKey(VirtualKey::Tab);
    editor.host.Type(u"!");
    editor.View().ExecuteEditAction(*Commands::ToggleMacroRecording());
    ASSERT_EQ(editor.Text(), u"f(x) Bowl!|");
    editor.SetText(u"|\n");
    editor.View().ExecuteEditAction(*Commands::RunMacro());
    EXPECT_EQ(editor.Text(), u"f(x) Bowl!|\n");
}

TEST(Macros, HaveFoundTextBeforeTheyGoOn) {
    SearchFixture editor(u"|");
    auto restart = [&] { editor.SetText(u"|one two one two"); };
    // Ends the open recording, plays it and reads the text at once, without ComesTo. A playback
    // that did not wait for its own search would type the next character in the wrong place. The
    // comparison skips the three million letters in front.
    auto runsTo = [&](std::u16string_view expected) {
        editor.View().ExecuteEditAction(*Commands::ToggleMacroRecording());
        // So long that a worker is not done at once.
        editor.Document().SetText(std::u16string(3'000'000, u'x') + u"one two");
        editor.View().ExecuteEditAction(*Commands::RunMacro());
        auto text = editor.Text();
        EXPECT_EQ(text.substr(3'000'000), expected);
    };
    editor.Options().SetFindText(u"two");
    restart();
    editor.View().ExecuteEditAction(*Commands::ToggleMacroRecording());
    editor.host.PressKey(VirtualKey::F3);
    ASSERT_TRUE(editor.ComesTo(u"one [two|] one two"));
    editor.host.Type(u"2");
    runsTo(u"one 2|");

    restart();
    editor.View().ExecuteEditAction(*Commands::ToggleMacroRecording());
    editor.host.PressKey(VirtualKey::I, VirtualKeyModifiers::Control);
    editor.host.Type(u"o");
    editor.host.Type(u"n");
    ASSERT_TRUE(editor.ComesTo(u"[on|]e two one two"));
    editor.host.PressKey(VirtualKey::Escape);
    editor.host.Type(u"_");
    runsTo(u"on_|e two");

    // Programs have keys and boxes of their own for it.
    restart();
    editor.View().ExecuteEditAction(*Commands::ToggleMacroRecording());
    // Called straight on the searcher, without a key or an edit action. Playback replaces the text
    // again, so such a search is recorded too.
    editor.Searcher().SearchAsync(text::SearchOperationType::ReplaceAll, editor.Options()).Forget();
    ASSERT_TRUE(editor.ComesTo(u"|one  one "));
    editor.host.Type(u"_");
    editor.View().ExecuteEditAction(*Commands::ToggleMacroRecording());
    restart();
    editor.View().ExecuteEditAction(*Commands::RunMacro());
    EXPECT_EQ(editor.Text(), u"_|one  one ");
}

TEST(Macros, KnowNoPlacesThatAreClicked) {
    MacroFixture editor(u"one two|");
    auto rightClick = [&] {
        editor.host.PressPointer(platform::PointerUpdateKind::RightButtonPressed);
        editor.host.ReleasePointer(platform::PointerUpdateKind::RightButtonReleased);
    };
    int menus = 0;
    auto counting = editor.corvanta->MenuRequested().Subscribe([&](auto&, auto&) { ++menus; });
    // While recording, clicks neither move the caret nor ask for a menu. The same click after Stop
    // does move the caret, which shows that its place was a valid one.
    editor.Recording().Record();
    editor.host.Click(editor.PlaceOf(0, 1));
    editor.host.Click({4, 4});
    rightClick();
    EXPECT_EQ(editor.Text(), u"one two|");
    EXPECT_EQ(menus, 0);
    editor.Recording().Stop();
    editor.host.Click(editor.PlaceOf(0, 1));
    EXPECT_EQ(editor.Text(), u"o|ne two");
}

TEST(UndoList, FollowsTheHistory) {
    TypingFixture editor(u"|");
    auto& history = editor.Document().UndoHistory();
    // The stack belongs to the document, so the reference points at the stack but holds the
    // document, which has to live as long as the list.
    auto listOf = [&](text::UndoableTextChangeStack& stack) {
        auto document = editor.corvanta->Document();
        return Make<ObservableUndoableTextChangeStack>(Ref<text::UndoableTextChangeStack>(document, &stack));
    };
    auto undo = listOf(history.UndoStack()), redo = listOf(history.RedoStack());
    int undoResets = 0, redoResets = 0, capacities = 0;
    auto onUndo = undo->CollectionChanged().Subscribe([&](auto&, const base::CollectionChangedEventArgs& arguments) {
        undoResets += arguments.action == base::CollectionChange::Reset;
    });
    auto onRedo = redo->CollectionChanged().Subscribe([&](auto&, auto&) { ++redoResets; });
    auto onCapacity = undo->CapacityChanged().Subscribe([&](auto&, auto&) { ++capacities; });
    editor.host.Type(u"x");
    ASSERT_EQ(undo->Count(), 1);
    EXPECT_EQ(undo->ItemAt(0).As<Ref<text::UndoableTextChange>>(), undo->GetTextChange(0));
    // Typing has raised events already. The undo then moves one change from one stack to the
    // other, and each list raises one event for it.
    undoResets = redoResets = 0;
    history.Undo();
    EXPECT_EQ(undoResets, 1);
    EXPECT_EQ(redoResets, 1);
    EXPECT_EQ(undo->Count(), 0);
    EXPECT_EQ(redo->Count(), 1);
    // Reaches the stack under the list, as the history shows.
    undo->SetCapacity(7);
    EXPECT_EQ(history.UndoStack().Capacity(), 7);
    EXPECT_EQ(capacities, 1);
    EXPECT_THROW(Make<ObservableUndoableTextChangeStack>(nullptr), base::ArgumentNullException);
}

}  // namespace
}  // namespace veltramond::editor
