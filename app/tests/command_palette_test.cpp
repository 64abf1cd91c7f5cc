/*
 * Tests the palette in two ways. Where the offered entries matter, Content builds a PaletteContent
 * from a mode and a text and no control is opened. Where keys, mouse and focus matter, the palette
 * is opened over an editor in a headless window and driven through the host. Both work on the same
 * page, whose document and recent files decide what is offered.
 */
#include "app/ui/command_palette.h"

#include "app/register_types.h"
#include "base/files.h"
#include "base/unicode.h"
#include "editor/view/editor_view.h"
#include "editor/view/selection/editor_view_selection.h"
#include "platform/controls/text_box.h"
#include "platform/elements/grid.h"
#include "platform/windows/headless_host.h"
#include "platform/windows/view_context.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace veltramond::app {
namespace {

using base::Make;
using platform::VirtualKey;

class CommandPaletteTest : public testing::Test {
protected:
    CommandPaletteTest() {
        std::filesystem::create_directories(folder);
        application = Make<ApplicationViewModel>(
            host.Window(), ApplicationViewModel::Folders{.settings = folder / "settings", .state = folder / "state"});
        editor = Make<editor::Corvanta>();
        page = Make<EditorPageViewModel>(*application, *editor);
        // A command can ask for another list through the page, and this opens the same palette
        // again in the mode asked for. The palette exists by now, as members are built before this
        // body.
        requested = page->PaletteRequested().Subscribe([this](auto&, PaletteMode mode) { palette->Open(*page, mode); });
        auto root = Make<platform::Grid>();
        root->Children().Add(editor);
        // Added after the editor, so it lies above it in the grid.
        root->Children().Add(palette);
        host.SetContent(root);
    }
    // Empties the window first, then lets go of the page before the application it was built on.
    // The folder goes last.
    ~CommandPaletteTest() override {
        host.SetContent(Make<platform::Grid>());
        page = nullptr;
        application = nullptr;
        std::filesystem::remove_all(folder);
    }

    // Needs a turn of the loop between the command and the text, so that the new document has a
    // view to type into. The caret goes back to the start.
    void NewDocument(std::u16string_view text) {
        application->Commands().New->Execute(application->KnownFileTypes().GetFileTypeByName(u"C++"));
        host.RunUntilIdle();
        editor->ActiveView()->SetSelectedText(text);
        editor->ActiveView()->Selection().SetCaretPosition({0, 0});
        host.RunUntilIdle();
    }
    void Open(PaletteMode mode) {
        palette->Open(*page, mode);
        host.RunUntilIdle();
    }
    void Press(VirtualKey key) { host.PressKey(key); }

    // The mode is where the palette starts. A prefix in the text can lead from the file list to
    // another mode, which the content then reports.
    PaletteContent Content(std::u16string_view text, PaletteMode mode = PaletteMode::GoToFile) {
        return PaletteContent(*page, mode, text);
    }
    /// The names of all items, the selected one in brackets.
    static std::u16string Names(const PaletteContent& content) {
        std::u16string names;
        for (int i = 0; i < static_cast<int>(content.items.size()); ++i) {
            if (i > 0) names += u'|';
            const auto& name = content.items[i]->name;
            // A selectedIndex of -1 matches no item, so no name gets brackets.
            names += i == content.selectedIndex ? u"[" + name + u"]" : name;
        }
        return names;
    }

    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / ("palette" + std::to_string(getpid()));
    // Registers the types while the members are built, before the host, the editor and the palette
    // below.
    const int types = (RegisterTypes(), 0);
    platform::HeadlessHost host{{900, 560}};
    platform::ViewContext::Scope scope{host.View()};
    base::Ref<ApplicationViewModel> application;
    base::Ref<editor::Corvanta> editor;
    base::Ref<EditorPageViewModel> page;
    base::Ref<CommandPalette> palette = Make<CommandPalette>();
    base::Subscription requested;
};

TEST_F(CommandPaletteTest, OffersWhatTheTextAsksFor) {
    application->MostRecentlyUsed().Add(u"/home/ann/plans/garden.txt");
    application->MostRecentlyUsed().Add(u"/home/ann/code/main.cpp");
    NewDocument(u"one\ntwo\nthree");
    struct Case {
        std::u16string_view typed;
        PaletteMode mode;
        std::u16string_view text;
        std::u16string_view names;
    };
    // Messages such as "No results match" are items too, but stand without brackets because they
    // are not selected. In ":2x" the x is dropped from the text, while ":99999999999" keeps its
    // digits and is treated as out of range.
    const Case cases[] = {
        {u"", PaletteMode::GoToFile, u"", u"RECENT DOCUMENTS|[main.cpp]|garden.txt"},
        {u"PLANS gar", PaletteMode::GoToFile, u"PLANS gar", u"RECENT DOCUMENTS|[garden.txt]"},
        {u"nothing", PaletteMode::GoToFile, u"nothing", u"No results match"},
        {u">zoom", PaletteMode::Command, u">zoom", u"[View: Zoom In]|View: Zoom Out|View: Reset Zoom Level to 100%"},
        {u"> lower  MAKE", PaletteMode::Command, u"> lower  MAKE", u"[Edit: Make Lowercase]"},
        {u">fly", PaletteMode::Command, u">fly", u"No commands match"},
        {u"?", PaletteMode::Help, u"?", u"[...]|>|:"},
        {u"?:", PaletteMode::GoToLine, u":", u"Type a line number between 1 and 3 to navigate to"},
        {u":2x", PaletteMode::GoToLine, u":2", u"[Go to line 2 (of 3)]"},
        {u":0", PaletteMode::GoToLine, u":0", u"Type a line number between 1 and 3 to navigate to"},
        {u":4", PaletteMode::GoToLine, u":4", u"Type a line number between 1 and 3 to navigate to"},
        {u":99999999999", PaletteMode::GoToLine, u":99999999999", u"Type a line number between 1 and 3 to navigate to"},
    };
    for (const auto& [typed, mode, text, names] : cases) {
        auto content = Content(typed);
        EXPECT_EQ(content.mode, mode) << base::ToUtf8(typed);
        EXPECT_EQ(content.text, text);
        EXPECT_EQ(Names(content), names);
    }
}

TEST_F(CommandPaletteTest, MarksEachTypedPartOnce) {
    auto item = Content(u">sel select edit tab").items[0];
    EXPECT_EQ(item->name, u"Edit: Tabify Selected Lines");
    // Start and length in order of place: Edit at 0, Tab at 6, Select at 13. The typed "sel" is
    // covered by "select" and adds no fourth range.
    EXPECT_EQ(item->matches, (std::vector<base::TextMatch>{{0, 4}, {6, 3}, {13, 6}}));
}

TEST_F(CommandPaletteTest, NeedsADocumentForWhatChangesOne) {
    for (auto mode : {PaletteMode::FileType, PaletteMode::LineEnd, PaletteMode::CharacterEncoding}) {
        EXPECT_EQ(Names(Content(u"", mode)), u"No document is open");
    }
    EXPECT_EQ(Names(Content(u":1")), u"No document is open");
    // Without a document the command is still listed, but it cannot be chosen.
    EXPECT_FALSE(Content(u">undo").items[0]->CanBeChosen());
    // When no match can be chosen there is no selection, which is what -1 says.
    EXPECT_EQ(Content(u">edit").selectedIndex, -1);
}

TEST_F(CommandPaletteTest, ChangesTheDocumentsTypeLineEndAndEncoding) {
    NewDocument(u"int a;");
    const auto& document = *page->ShownDocument();
    auto types = Content(u"", PaletteMode::FileType);
    // The index is used unchecked, so this relies on the list opening with the current type
    // selected.
    EXPECT_EQ(types.items[types.selectedIndex]->name, u"C++");
    EXPECT_EQ(types.items[types.selectedIndex]->description, u"[current]");

    Open(PaletteMode::FileType);
    // The keys go to the palette without a turn of the loop between text and Enter, so the list
    // must follow the text at once.
    host.Type(u"pyth");
    Press(VirtualKey::Enter);
    EXPECT_EQ(document.FileType()->Name(), u"Python");
    Open(PaletteMode::LineEnd);
    host.Type(u"win");
    Press(VirtualKey::Enter);
    EXPECT_EQ(document.LineEnd(), text::LineTerminator::CarriageReturnNewline);
    // A text that begins like a command is none here.
    EXPECT_EQ(Content(u">", PaletteMode::CharacterEncoding).mode, PaletteMode::CharacterEncoding);
    Open(PaletteMode::CharacterEncoding);
    host.Type(u"utf-16be");
    Press(VirtualKey::Enter);
    EXPECT_EQ(document.CharacterEncoding().DisplayName(), u"UTF-16BE");
}

TEST_F(CommandPaletteTest, OpensARecentFile) {
    base::WriteFileSafely(folder / "notes.txt", "words");
    application->MostRecentlyUsed().Add((folder / "notes.txt").u16string());
    Open(PaletteMode::GoToFile);
    host.Type(u"not");
    Press(VirtualKey::Enter);
    // Looked at right after Enter, without running the loop, so the document has to be added
    // during the key press.
    ASSERT_EQ(application->Documents().Count(), 1);
    EXPECT_EQ(application->Documents()[0]->Name(), u"notes.txt");
}

TEST_F(CommandPaletteTest, IsDrivenByKeysAndGivesThemBack) {
    NewDocument(u"one\ntwo\nthree");
    auto view = editor->ActiveView();
    Open(PaletteMode::Help);
    EXPECT_FALSE(view->HasFocus());
    Press(VirtualKey::Down);
    Press(VirtualKey::Down);
    Press(VirtualKey::Down);
    Press(VirtualKey::Enter);
    ASSERT_TRUE(palette->IsOpen());
    host.Type(u"9");
    Press(VirtualKey::Enter);
    ASSERT_TRUE(palette->IsOpen());
    Press(VirtualKey::Back);
    host.Type(u"3");
    Press(VirtualKey::Enter);
    EXPECT_FALSE(palette->IsOpen());
    EXPECT_EQ(view->Selection().CaretPosition().line, 2);
    EXPECT_TRUE(view->HasFocus());

    Open(PaletteMode::Command);
    // Choosing this command leads on to the line list, so the palette is still open after Enter.
    // Escape then closes it and the editor has the focus again.
    host.Type(u"go to line");
    Press(VirtualKey::Enter);
    EXPECT_TRUE(palette->IsOpen());
    Press(VirtualKey::Escape);
    EXPECT_FALSE(palette->IsOpen());
    EXPECT_TRUE(view->HasFocus());

    // Filled in by the handler, which also checks that the palette has closed before the page asks
    // for the side bar. Otherwise the palette could still hold the focus that the side bar needs.
    bool isReplacing = false;
    auto searched = page->SideBarRequested().Subscribe([&](auto&, SideBarRequest request) {
        EXPECT_FALSE(palette->IsOpen());
        isReplacing = request.isReplacing;
    });
    Open(PaletteMode::Command);
    host.Type(u"search: replace");
    Press(VirtualKey::Enter);
    EXPECT_TRUE(isReplacing);
}

TEST_F(CommandPaletteTest, FollowsTheMouse) {
    NewDocument(u"one");
    Open(PaletteMode::Command);
    host.Type(u"select all");
    // The middle of a window 900 wide and near its top, where the single match lies.
    host.Click({450, 80});
    EXPECT_FALSE(palette->IsOpen());
    EXPECT_EQ(editor->ActiveView()->SelectedText(), u"one");

    Open(PaletteMode::Command);
    // Losing and regaining the window's activation must not close the palette. A click beside it
    // does, and returns the focus to the editor.
    host.SetActive(false);
    host.SetActive(true);
    EXPECT_TRUE(palette->IsOpen());
    host.Click({100, 500});
    EXPECT_FALSE(palette->IsOpen());
    EXPECT_TRUE(editor->ActiveView()->HasFocus());
}

}  // namespace
}  // namespace veltramond::app
