#include "veltramond/base/errors.h"
#include "veltramond/editor/tests/actions_fixture.h"

#include <map>
#include <set>

namespace veltramond::editor {
namespace {

using Commands = EditorCommands;
using platform::VirtualKey;
using platform::VirtualKeyModifiers;

TEST(EditorCommands, HaveKeysAndTexts) {
    EXPECT_EQ(Commands::SelectAll(), Commands::SelectAll());
    EXPECT_EQ(Commands::SelectAll()->Key(), u"SelectAll");
    EXPECT_EQ(Commands::MoveToNextWord()->Text(), u"Move to Next Word");
    std::set<std::u16string> keys;
    for (const auto& command : AllCommands()) {
        EXPECT_FALSE(command->Text().empty()) << base::ToUtf8(command->Key());
        EXPECT_TRUE(keys.insert(command->Key()).second) << base::ToUtf8(command->Key());
    }
}

TEST(EditorCommands, FindTheirView) {
    TypingFixture editor(u"|ab");
    platform::ICommand& command = *Commands::Delete();
    EXPECT_FALSE(command.CanExecute({}));
    EXPECT_FALSE(command.CanExecute(Value(std::u16string(u"view"))));
    EXPECT_THROW(command.Execute({}), base::ArgumentNullException);
    EXPECT_TRUE(command.CanExecute(Value(editor.corvanta)));
    command.Execute(Value(editor.corvanta));
    command.Execute(Value(editor.corvanta->ActiveView()));
    EXPECT_EQ(editor.Text(), u"|");
    EXPECT_FALSE(command.CanExecute(Value(editor.corvanta)));
}

TEST(EditorCommands, TellOfUndoWhateverRedoBringsAbout) {
    TypingFixture editor(u"|");
    auto failing =
        Commands::Redo()->CanExecuteChanged().Subscribe([](auto&, std::nullptr_t) { throw std::runtime_error("no news"); });
    int news = 0;
    auto counting = Commands::Undo()->CanExecuteChanged().Subscribe([&](auto&, std::nullptr_t) { ++news; });
    editor.host.Type(u"x");
    EXPECT_EQ(news, 1);
}

TEST(EditorCommands, FollowWhetherTheDocumentCanBeEdited) {
    TypingFixture editor(u"a|b");
    std::map<std::u16string, int> changes;
    std::vector<Subscription> subscriptions;
    // Whoever fails keeps no news from the others.
    subscriptions.push_back(Commands::Backspace()->CanExecuteChanged().Subscribe(
        [](auto&, std::nullptr_t) { throw std::runtime_error("no news"); }));
    for (const auto& command : AllCommands()) {
        subscriptions.push_back(command->CanExecuteChanged().Subscribe(
            [&changes, key = command->Key()](auto&, std::nullptr_t) { ++changes[key]; }));
    }
    editor.Document().SetIsReadOnly(true);
    EXPECT_EQ(changes.size(), 43u);
    for (const auto& [key, count] : changes) EXPECT_EQ(count, 1) << base::ToUtf8(key);
    EXPECT_EQ(changes.count(u"MoveDown"), 0u);
    for (const auto& command : AllCommands()) {
        editor.View().ExecuteEditAction(*command);
        EXPECT_EQ(editor.Document().Text(), u"ab") << base::ToUtf8(command->Key());
    }
}

TEST(EditorCommands, RunByKeys) {
    TypingFixture editor(u"one |two");
    EXPECT_EQ(editor.corvanta->InputBindings().size(), 91u);
    editor.host.PressKey(VirtualKey::Delete, VirtualKeyModifiers::Control);
    editor.host.PressKey(VirtualKey::Z, VirtualKeyModifiers::Control);
    EXPECT_EQ(editor.Text(), u"one |two");
    editor.host.PressKey(VirtualKey::Z, VirtualKeyModifiers::Control | VirtualKeyModifiers::Shift);
    EXPECT_EQ(editor.Text(), u"one |");
    // With another modifier it is another key.
    editor.host.PressKey(VirtualKey::Left, VirtualKeyModifiers::Control | VirtualKeyModifiers::Menu);
    EXPECT_EQ(editor.Text(), u"one |");
    editor.host.PressKey(VirtualKey::Insert);
    EXPECT_TRUE(editor.corvanta->IsOverwriteModeActive());
}

TEST(EditorCommands, ZoomInSteps) {
    TypingFixture editor(u"|");
    auto run = [&](const Ref<EditActionBase>& command) {
        editor.View().ExecuteEditAction(*command);
        return editor.corvanta->ZoomLevel();
    };
    EXPECT_EQ(run(Commands::ZoomIn()), 1.25);
    EXPECT_EQ(run(Commands::ResetZoomLevel()), 1);
    EXPECT_EQ(run(Commands::ZoomOut()), 0.75);
    editor.corvanta->SetZoomLevel(3);
    EXPECT_EQ(run(Commands::ZoomIn()), 3);
    editor.corvanta->SetZoomModesAllowed(ZoomModes::Mouse);
    EXPECT_EQ(run(Commands::ResetZoomLevel()), 3);
}

TEST(EditorCommands, ScrollAndKeepALoneCaretInView) {
    TypingFixture editor(std::u16string(200, u'\n'));
    editor.Selection().SetCaretPosition({0, 0});
    auto run = [&](const Ref<EditActionBase>& command) {
        editor.View().ExecuteEditAction(*command);
        return editor.View().VisibleViewLines().FirstVisiblePosition().line;
    };
    int page = editor.View().VisibleViewLines().FullyVisibleCount();
    EXPECT_EQ(run(Commands::ScrollDown()), 1);
    EXPECT_EQ(editor.Selection().CaretPosition().line, 1);
    EXPECT_EQ(run(Commands::ScrollPageDown()), 1 + page);
    EXPECT_EQ(editor.Selection().CaretPosition().line, 1);
    EXPECT_EQ(run(Commands::ScrollLineToVisibleTop()), 1);
    run(Commands::ScrollToDocumentEnd());
    auto lines = editor.View().VisibleViewLines();
    EXPECT_EQ(lines[lines.Count() - 1]->StartPosition().line, 200);
    EXPECT_EQ(run(Commands::ScrollToDocumentStart()), 0);
    editor.Selection().SetCaretPosition({page + 3, 0});
    int top = editor.View().VisibleViewLines().FirstVisiblePosition().line;
    EXPECT_EQ(run(Commands::ScrollUp()), top - 1);
    EXPECT_EQ(editor.Selection().CaretPosition().line, page + 2);
}

}  // namespace
}  // namespace veltramond::editor
