/*
 * Tests the command palette as a user meets it, by typing, pressing keys and clicking in a
 * headless window. The fixture builds an application, an editor and a page, and shows the flyout
 * on the root grid, either directly or when the page asks for it. Box finds the open control in
 * the popups of the view, and Names writes its list as one string to compare. Much of the work
 * happens in turns of the host's loop, so most steps run it until idle before they look at the
 * result.
 */
#include "app/ui/controls/command_auto_complete_box.h"

#include "app/register_types.h"
#include "app/ui/controls/command_catalog.h"
#include "app/ui/editor_page_view_model.h"
#include "app/ui/flyouts/flyout_commands_view.h"
#include "veltramond/base/files.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editboxes/auto_complete/embedded_list_box.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/automation/announcement.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"
#include "veltramond/platform/windows/view_context.h"
#include "veltramond/ui/controls/advanced_text_block.h"
#include "veltramond/ui/elements/visual_tree_helper_extended.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace veltramond::app {
namespace {

using base::Make;
using platform::VirtualKey;

class CommandAutoCompleteBoxTest : public testing::Test {
protected:
    CommandAutoCompleteBoxTest() {
        std::filesystem::create_directories(folder);
        application = Make<ApplicationViewModel>(
            host.Window(), ApplicationViewModel::Folders{.settings = folder / "settings", .state = folder / "state"});
        editor = Make<editor::Corvanta>();
        page = Make<EditorPageViewModel>(*application, *editor);
        // Shows the flyout without running the loop, since this is called from within an event.
        // The tests use Open, which runs it. A command that leads to another list comes through
        // here.
        requested = page->PaletteRequested().Subscribe([this](auto&, AutoCompleteMode mode) { Show(mode); });
        root = Make<platform::Grid>();
        root->Children().Add(editor);
        host.SetContent(root);
    }
    // The editor leaves the window first. Then the page goes before the application it was built
    // on, and the folder is removed last.
    ~CommandAutoCompleteBoxTest() override {
        host.SetContent(Make<platform::Grid>());
        page = nullptr;
        application = nullptr;
        std::filesystem::remove_all(folder);
    }

    // The loop has to run before the text goes in, so that the editor has a view for the new
    // document. The caret returns to the start, which lets tests see it move.
    void NewDocument(std::u16string_view text) {
        application->Commands().New->Execute(application->KnownFileTypes().GetFileTypeByName(u"C++"));
        host.RunUntilIdle();
        editor->ActiveView()->SetSelectedText(text);
        editor->ActiveView()->Selection().SetCaretPosition({0, 0});
        host.RunUntilIdle();
    }
    void Show(AutoCompleteMode mode) { FlyoutCommandsView::Show(*root, *page, mode); }
    void Open(AutoCompleteMode mode) {
        Show(mode);
        host.RunUntilIdle();
    }
    /// Null while the flyout is closed.
    base::Ref<CommandAutoCompleteBox> Box() {
        // Looks the control up anew at each call, because the flyout can close and open again
        // between two steps. The last popup counts.
        const auto& popups = host.View().OpenPopups();
        if (popups.empty()) return nullptr;
        return ui::VisualTreeHelperExtended::GetDescendant<CommandAutoCompleteBox>(*popups.back()->Child());
    }
    void Type(std::u16string_view text) {
        host.Type(std::u16string(text));
        host.RunUntilIdle();
    }
    /// The names of all items, the selected one in brackets.
    std::u16string Names() {
        // The box must be open, as it is used without a check. Without a selection no name gets
        // brackets.
        std::u16string names;
        const auto& items = *Box()->FilteredItemsSource();
        for (int i = 0; i < items.Count(); ++i) {
            if (i > 0) names += u'|';
            auto name = base::As<IAutoCompleteSuggestion>(items[i].Object())->Name();
            names += items[i] == Box()->SelectedItem() ? u"[" + name + u"]" : name;
        }
        return names;
    }

    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("palette" + std::to_string(getpid()));
    // The comma operator runs the registration while the members are built, ahead of the host and
    // the controls below. The value 0 has no use.
    const int types = (RegisterTypes(), 0);
    platform::HeadlessHost host{{900, 560}};
    // Declared before the models and controls, so it is in force when they are built and is left
    // after they are gone.
    platform::ViewContext::Scope scope{host.View()};
    base::Ref<ApplicationViewModel> application;
    base::Ref<editor::Corvanta> editor;
    base::Ref<EditorPageViewModel> page;
    base::Ref<platform::Grid> root;
    base::Subscription requested;
};

TEST_F(CommandAutoCompleteBoxTest, OffersWhatTheTextAsksFor) {
    application->MostRecentlyUsed().Add(u"/home/ann/plans/garden.txt");
    application->MostRecentlyUsed().Add(u"/home/ann/code/main.cpp");
    NewDocument(u"one\ntwo\nthree");
    struct Case {
        std::u16string_view typed;
        AutoCompleteMode mode;
        std::u16string_view text;
        std::u16string_view names;
    };
    const std::u16string_view hint = u"Type a line number between 1 and 3 to navigate to";
    // The file added last comes first, but for "d" garden.txt moves ahead, as main.cpp has that
    // letter in its folder and not in its name. Words match in any order and case. The x after a
    // line number is not taken into the text, and 99999999999, too large for 32 bits, is treated
    // like any number out of range.
    const Case cases[] = {
        {u"", AutoCompleteMode::GoToFile, u"", u"RECENT DOCUMENTS|[main.cpp]|garden.txt"},
        {u"PLANS gar", AutoCompleteMode::GoToFile, u"PLANS gar", u"RECENT DOCUMENTS|[garden.txt]"},
        {u"d", AutoCompleteMode::GoToFile, u"d", u"RECENT DOCUMENTS|[garden.txt]|main.cpp"},
        {u"nothing", AutoCompleteMode::GoToFile, u"nothing", u""},
        {u">zoom", AutoCompleteMode::Command, u">zoom", u"[View: Zoom In]|View: Zoom Out|View: Reset Zoom Level to 100%"},
        {u"> lower  MAKE", AutoCompleteMode::Command, u"> lower  MAKE", u"[Edit: Make Lowercase]"},
        {u"?", AutoCompleteMode::Help, u"?", u"[...]|>|:"},
        {u"?:", AutoCompleteMode::GoToLine, u":", hint},
        {u":2x", AutoCompleteMode::GoToLine, u":2", u"[Go to line 2 (of 3)]"},
        {u":2:9x", AutoCompleteMode::GoToLine, u":2:9", u"[Go to line 2 (of 3)]"},
        {u":0", AutoCompleteMode::GoToLine, u":0", hint},
        {u":4", AutoCompleteMode::GoToLine, u":4", hint},
        {u":99999999999", AutoCompleteMode::GoToLine, u":99999999999", hint},
    };
    // Every case begins in the file list, so the mode has to come from the typed text alone.
    // Escape closes the flyout for the next case.
    for (const auto& [typed, mode, text, names] : cases) {
        Open(AutoCompleteMode::GoToFile);
        Type(typed);
        EXPECT_EQ(Box()->Mode(), mode) << base::ToUtf8(typed);
        EXPECT_EQ(Box()->Text(), text);
        EXPECT_EQ(Names(), names);
        host.PressKey(VirtualKey::Escape);
    }
}

TEST_F(CommandAutoCompleteBoxTest, MarksEachTypedPartOnce) {
    auto captures = Make<WordsFilter>()->GetCaptures(u"Edit: Tabify Selected Lines", u"sel select edit tab");
    // The pairs are start and length, sorted by place and not in the order typed: Edit at 0, Tab
    // at 6, Select at 13. "sel" lies within "select" and gets no range of its own.
    EXPECT_EQ(captures, (std::vector<ui::StringFilterCapture>{{0, 4}, {6, 3}, {13, 6}}));
}

TEST_F(CommandAutoCompleteBoxTest, SaysThatNothingMatches) {
    Open(AutoCompleteMode::Command);
    std::vector<std::u16string> heard;
    auto listening = platform::Announced().Subscribe([&](auto&, const auto& text) { heard.push_back(text); });
    Type(u"zzz");
    ASSERT_FALSE(heard.empty());
    // Each typed letter may be announced, so the last message is the one that counts.
    EXPECT_EQ(heard.back(), u"No commands match");
}

TEST_F(CommandAutoCompleteBoxTest, NeedsADocumentForWhatChangesOne) {
    for (auto mode : {AutoCompleteMode::FileType, AutoCompleteMode::LineEnd, AutoCompleteMode::CharacterEncoding}) {
        Open(mode);
        EXPECT_FALSE(Box()->HasItems());
        host.PressKey(VirtualKey::Escape);
    }
    Open(AutoCompleteMode::GoToLine);
    EXPECT_EQ(Box()->NoItemsContent(), base::Value(u"No document is open"));
    host.PressKey(VirtualKey::Escape);
    Open(AutoCompleteMode::Command);
    // The command is still listed without a document, but the missing brackets show that it is not
    // selected. Enter then has nothing to run and leaves the flyout open.
    Type(u"edit: undo");
    EXPECT_EQ(Names(), u"Edit: Undo");
    host.PressKey(VirtualKey::Enter);
    EXPECT_TRUE(Box());
}

TEST_F(CommandAutoCompleteBoxTest, ChangesTheDocumentsTypeLineEndAndEncoding) {
    NewDocument(u"int a;");
    const auto& document = *page->ShownDocument();
    Open(AutoCompleteMode::FileType);
    // Taken before anything is typed, when the list opens with the document's present type
    // selected.
    auto current = base::As<CommandViewModel>(Box()->SelectedItem().Object());
    ASSERT_TRUE(current);
    EXPECT_EQ(current->Name(), u"C++");
    EXPECT_EQ(current->Description(), u"[current]");
    Type(u"pyth");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(document.FileType()->Name(), u"Python");
    EXPECT_TRUE(document.Name().ends_with(u".py")) << "else it would be saved as something else";
    Open(AutoCompleteMode::LineEnd);
    Type(u"win");
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(document.LineEnd(), text::LineTerminator::CarriageReturnNewline);
    Open(AutoCompleteMode::CharacterEncoding);
    // A text that begins like a command is none here.
    Type(u">");
    EXPECT_EQ(Box()->Mode(), AutoCompleteMode::CharacterEncoding);
    // Takes the ">" away again, as it would be part of what the encodings are searched for.
    host.PressKey(VirtualKey::Back);
    Type(u"utf-16be");
    host.PressKey(VirtualKey::Enter);
    host.PressKey(VirtualKey::Enter);  // the question: yes, continue
    EXPECT_EQ(document.CharacterEncoding().DisplayName(), u"UTF-16BE");
    EXPECT_FALSE(Box());
}

TEST_F(CommandAutoCompleteBoxTest, OpensARecentFile) {
    // The file must really exist, because choosing the entry loads it.
    base::WriteFileSafely(folder / "notes.txt", "words");
    application->MostRecentlyUsed().Add((folder / "notes.txt").u16string());
    Open(AutoCompleteMode::GoToFile);
    Type(u"not");
    host.PressKey(VirtualKey::Enter);
    while (application->Documents().Count() == 0) host.RunUntilIdle();  // a worker looks for the file
    EXPECT_EQ(application->Documents()[0]->Name(), u"notes.txt");
    EXPECT_FALSE(Box());
    while (!application->Documents()[0]->IsLoaded()) host.RunUntilIdle();

    // Another encoding does not cost what is typed, unless one says so.
    host.RunUntilIdle();
    // With nothing selected this inserts at the caret, so "words" becomes "new words". The text at
    // the end shows that the edit outlived the change of encoding.
    editor->ActiveView()->SetSelectedText(u"new ");
    Open(AutoCompleteMode::CharacterEncoding);
    Type(u"utf-16be");
    host.PressKey(VirtualKey::Enter);
    // The second Enter answers the question that follows the choice.
    host.PressKey(VirtualKey::Enter);
    host.RunUntilIdle();
    EXPECT_EQ(page->ShownDocument()->CharacterEncoding().DisplayName(), u"UTF-16BE");
    EXPECT_EQ(editor->Document()->CurrentSnapshot()->GetText(text::LineTerminator::Newline), u"new words");
}

TEST_F(CommandAutoCompleteBoxTest, IsDrivenByKeysAndGivesThemBack) {
    NewDocument(u"one\ntwo\nthree");
    auto view = editor->ActiveView();
    Open(AutoCompleteMode::Help);
    EXPECT_FALSE(view->HasFocus());
    // Help opens on "...", so two steps down pass ">" and reach ":", which leads to the line list.
    host.PressKey(VirtualKey::Down);
    host.PressKey(VirtualKey::Down);
    host.PressKey(VirtualKey::Enter);
    host.RunUntilIdle();
    ASSERT_TRUE(Box());
    // The document has 3 lines, so 9 offers nothing to choose and Enter must leave the flyout
    // open.
    Type(u"9");
    host.PressKey(VirtualKey::Enter);
    ASSERT_TRUE(Box());
    host.PressKey(VirtualKey::Back);
    // Without a turn between the keys, as a fast typist does.
    host.Type(u"3");
    host.PressKey(VirtualKey::Enter);
    EXPECT_FALSE(Box());
    EXPECT_EQ(view->Selection().CaretPosition().line, 2);
    EXPECT_TRUE(view->HasFocus());

    Open(AutoCompleteMode::Command);
    // This command asks the page for another list, so the flyout has to be there again in the new
    // mode once the loop has run.
    Type(u"go to line");
    host.PressKey(VirtualKey::Enter);
    host.RunUntilIdle();
    ASSERT_TRUE(Box());
    EXPECT_EQ(Box()->Mode(), AutoCompleteMode::GoToLine);
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(Box());
    EXPECT_TRUE(view->HasFocus());
}

TEST_F(CommandAutoCompleteBoxTest, BeginsEachListAtItsTop) {
    NewDocument(u"one");
    Open(AutoCompleteMode::Command);
    // Moves far down the long list first, so that a selection or scroll position left over from it
    // would show in the next one.
    for (int i = 0; i < 20; ++i) {
        host.PressKey(VirtualKey::Down);
        host.RunUntilIdle();
    }
    // Selects the whole text, so that the "?" replaces the ">" as well and the mode changes.
    host.PressKey(VirtualKey::A, platform::VirtualKeyModifiers::Control);
    Type(u"?");
    EXPECT_EQ(Names(), u"[...]|>|:");
}

TEST_F(CommandAutoCompleteBoxTest, FollowsTheMouse) {
    NewDocument(u"one");
    Open(AutoCompleteMode::Command);
    Type(u"select all");
    auto block = ui::VisualTreeHelperExtended::GetDescendant<ui::AdvancedTextBlock>(*Box());
    // One capture for each of the two typed words.
    EXPECT_EQ(block->Captures().size(), 2);
    auto list = ui::VisualTreeHelperExtended::GetDescendant<editboxes::EmbeddedListBox>(*Box());
    auto row = list->ContainerFromIndex(0);
    // Turns a point just inside the first row into window coordinates, which the click needs.
    host.Click(row->TransformToVisual(nullptr).Transform({20, 10}));
    EXPECT_FALSE(Box());
    EXPECT_EQ(editor->ActiveView()->SelectedText(), u"one");
    Open(AutoCompleteMode::Command);
    // Near the lower edge of a window 560 high, away from the flyout. Such a click closes it and
    // gives the focus back to the editor.
    host.Click({100, 540});
    EXPECT_FALSE(Box());
    EXPECT_TRUE(editor->ActiveView()->HasFocus());
}

TEST_F(CommandAutoCompleteBoxTest, NamesEachCommandOnce) {
    std::set<std::u16string_view> names;
    // Insert returns false in second for a name that is already there. Commands are found by name,
    // so two alike could not be told apart.
    for (const auto& entry : MakeCommandCatalog(*page)) EXPECT_TRUE(names.insert(entry.name).second);
}

}  // namespace
}  // namespace veltramond::app
