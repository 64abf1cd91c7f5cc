/*
 * Works the side bars of a running program and checks how they and the editor follow each other.
 * The explorer is held against the document in view and the focus, search against the selection
 * and the status text, settings against the editor options, and help against the addresses it asks
 * for. Commands and input go to the program, and their effects are awaited with RunUntil because
 * they need not be there when a call returns. Direct calls on controls are made mostly inside a
 * ViewContext::Scope of the window's view.
 */
#include "app/tests/running_program.h"
#include "app/ui/controls/extended_text_box.h"
#include "app/ui/controls/option_combo_boxes.h"
#include "app/ui/explorer/explorer_tree.h"
#include "app/ui/side_bars/side_bar_explorer_view.h"
#include "app/ui/side_bars/side_bar_help_view.h"
#include "app/ui/side_bars/side_bar_search_view.h"
#include "app/ui/side_bars/side_bar_settings_view.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/grids/tree/tree_list_box_item.h"
#include "veltramond/platform/controls/hyperlink_button.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/ui/controls/horizontal_list_box.h"

#include <set>

namespace veltramond::app {
namespace {

class SideBarViewsTest : public ProgramTest {
protected:
    /// Until the last of the files has the keys.
    void Open(std::vector<Path> files) {
        // Read before the files are moved into Start, after which the list can no longer be relied
        // on.
        auto name = files.back().filename().u16string();
        Start(std::move(files));
        program->Application().UsageData()->SetHasViewedIntroTutorial(true);
        ASSERT_TRUE(RunUntilShown(name));
        // Several tests wait for the text to lose the focus. Without this wait they could be
        // satisfied before it ever had it.
        ASSERT_TRUE(RunUntil([&] { return program->Page().Editor().ActiveView()->HasFocus(); }));
    }
    EditorPageViewModel& Page() { return program->Page().ViewModel(); }
    /// Null until it is there.
    template <class T>
    base::Ref<T> Find() {
        return platform::VisualTreeHelper::GetDescendant<T>(program->Page());
    }
    template <class T>
    base::Ref<T> Show(const DocumentCommands::Command& command) {
        Do(command);
        // Until the view is in the tree, Find gives null, so it is asked for before IsLoaded. A
        // fatal assertion cannot stand in a function that returns a value: after a wait in vain
        // the caller goes on and may get null.
        EXPECT_TRUE(RunUntil([&] { return Find<T>() && Find<T>()->IsLoaded(); }));
        return Find<T>();
    }
    base::Ref<platform::MenuFlyoutPresenter> OpenMenu() {
        const auto& popups = program->Window().View().OpenPopups();
        return popups.empty() ? nullptr : base::As<platform::MenuFlyoutPresenter>(popups.back()->Child());
    }
};

TEST_F(SideBarViewsTest, TheExplorerShowsAndClosesDocuments) {
    Open({Write("a.txt", "a"), Write("b.txt", "b")});
    auto tree = Find<ExplorerTree>();
    // Needs a selected object. Each wait below therefore asks for the object first and for its
    // name second.
    auto nameOf = [&] { return base::As<TreeNode>(tree->SelectedItem().Object())->Name(); };
    ASSERT_TRUE(RunUntil([&] { return tree->SelectedItem().Object() && nameOf() == u"b.txt"; }));
    // From the root to its first child, and from there to the first document, which is a.txt as
    // the wait below shows.
    auto first = (*base::As<TreeNode>(tree->RootItem().Object())->Children())[0]->Children()->ItemAt(0);
    {
        platform::ViewContext::Scope scope(program->Window().View());
        tree->SetSelectedItem(first);
    }
    ASSERT_TRUE(RunUntilShown(u"a.txt"));
    Shown()->SetPath(folder / "c.txt");  // as "Save As" does
    // The path was changed on the document alone. The tree has to take over the new name by itself
    // and keep the node selected.
    EXPECT_TRUE(RunUntil([&] { return tree->SelectedItem().Object() && nameOf() == u"c.txt"; }));
    Do(program->Application().Commands().Close);
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    EXPECT_TRUE(RunUntil([&] { return tree->SelectedItem().Object() && nameOf() == u"b.txt"; }));
}

TEST_F(SideBarViewsTest, AClickOnTheDocumentInViewGoesToItsText) {
    Open({Write("a.txt", "a")});
    auto& text = *program->Page().Editor().ActiveView();
    // The tree may hold rows for other nodes as well, and the cast gives null for those. A row
    // will do when its content is an open document.
    auto row = platform::VisualTreeHelper::GetDescendant<grids::TreeListBoxItem>(
        *Find<ExplorerTree>(),
        [](const auto& each) { return base::As<OpenDocumentTreeNode>(each.Content().Object()) != nullptr; });
    ASSERT_TRUE(row);
    auto send = [&](platform::PointerInput::Kind kind, platform::PointerUpdateKind change) {
        program->Window().View().Post(platform::PointerInput{
            .kind = kind, .position = platform::HeadlessHost::CenterOf(*row), .properties = {.pointerUpdateKind = change}});
    };
    send(platform::PointerInput::Kind::Pressed, platform::PointerUpdateKind::LeftButtonPressed);
    // The press takes the focus away from the text and the release brings it back. Without this
    // wait the last check could succeed with a focus that had not moved at all.
    ASSERT_TRUE(RunUntil([&] { return !text.HasFocus(); }));
    send(platform::PointerInput::Kind::Released, platform::PointerUpdateKind::LeftButtonReleased);
    EXPECT_TRUE(RunUntil([&] { return text.HasFocus(); }));
}

TEST_F(SideBarViewsTest, KeepTheTabKeyUntilEscape) {
    Open({Write("a.txt", "a")});
    auto& view = program->Window().View();
    auto& text = *program->Page().Editor().ActiveView();
    Do(Page().ActivateExplorerSideBarCommand);
    ASSERT_TRUE(RunUntil([&] { return !text.HasFocus(); }));
    std::set<const platform::UIElement*> visited;
    // Twelve tabs have to reach more than three different elements, so the focus really travels,
    // and it must not be in the text after any of them. Each key also carries a tab character:
    // that the text is still "a" afterwards shows that none was typed into it.
    for (int i = 0; i < 12; ++i) {
        view.Post(platform::KeyInput{.key = platform::VirtualKey::Tab, .text = u"\t"});
        // Each key is handled before the focus is looked at. If all were posted together, a stop
        // in the text along the way would go unseen.
        view.RunTurn();
        visited.insert(view.Focus().FocusedElement().get());
        ASSERT_FALSE(text.HasFocus());
    }
    EXPECT_GT(visited.size(), 3u);
    EXPECT_EQ(Text(), u"a");
    view.Post(platform::KeyInput{.key = platform::VirtualKey::Escape});
    EXPECT_TRUE(RunUntil([&] { return text.HasFocus(); }));
}

TEST_F(SideBarViewsTest, TheExplorerComesBackWithTheDocumentInView) {
    Open({Write("b.txt", "b"), Write("a.txt", "a")});
    auto& text = *program->Page().Editor().ActiveView();
    Do(Page().ActivateExplorerSideBarCommand);
    ASSERT_TRUE(RunUntil([&] { return !text.HasFocus(); }));
    Press(platform::VirtualKey::Escape);
    ASSERT_TRUE(RunUntil([&] { return text.HasFocus(); }));
    Do(program->Application().Commands().SelectNextDocument);
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    Do(Page().ActivateExplorerSideBarCommand);
    ASSERT_TRUE(RunUntil([&] { return !text.HasFocus(); }));
    // What is checked is that nothing happens, so there is no condition to wait for. Time passes
    // instead, in which a selection left over in the explorer could bring a.txt back into view.
    RunFor(std::chrono::milliseconds(50));
    EXPECT_EQ(Shown()->Name(), u"b.txt");
}

TEST_F(SideBarViewsTest, TheExplorerTakesTheFocusWithoutDocuments) {
    Open({Write("a.txt", "a")});
    Do(program->Application().Commands().Close);
    ASSERT_TRUE(RunUntil([&] { return !Shown(); }));
    // No document is left to be selected, yet the view must still find something that accepts the
    // focus.
    EXPECT_TRUE(Find<SideBarExplorerView>()->FocusFirst());
}

TEST_F(SideBarViewsTest, FindsWhileSomebodyTypes) {
    Open({Write("a.txt", "one two three two")});
    auto view = Show<SideBarSearchView>(Page().ActivateSearchSideBarWithFindCommand);
    auto box = Find<ExtendedTextBox>();
    ASSERT_TRUE(RunUntil([&] { return box->FocusState() != platform::FocusState::Unfocused; }));
    auto selected = [&] { return program->Page().Editor().ActiveView()->Selection().TextRange().NormalizedTextRange(); };
    auto type = [&](std::u16string text) {
        platform::ViewContext::Scope scope(program->Window().View());
        // Each call replaces the whole content of the box, so it stands for a complete search word
        // and not for further letters.
        box->SetText(std::move(text));
    };
    // In "one two three two" the first "t" is at 4 and "th" begins at 8, while "thx" is nowhere.
    // "tw" is found again, which has to take the sign of a miss away without leaving a status
    // text.
    type(u"t");
    ASSERT_TRUE(RunUntil([&] { return selected() == text::TextRange(4, 5); }));
    type(u"th");
    ASSERT_TRUE(RunUntil([&] { return selected() == text::TextRange(8, 10); }));
    type(u"thx");
    EXPECT_TRUE(RunUntil([&] { return view->HasNoSearchResults(); }));
    type(u"tw");
    ASSERT_TRUE(RunUntil([&] { return !view->HasNoSearchResults(); }));
    EXPECT_EQ(Page().StatusText(), u"");

    // Expressions are searched for as soon as they are switched on, and say what is wrong with them.
    type(u"t.o t");
    ASSERT_TRUE(RunUntil([&] { return view->HasNoSearchResults(); }));
    auto useExpressions = [&](bool value) {
        platform::ViewContext::Scope scope(program->Window().View());
        view->SetUseRegularExpressions(value);
    };
    useExpressions(true);
    // As plain text "t.o t" does not occur. As an expression its dot matches the "w", so "two t"
    // is found from 4 to 9.
    ASSERT_TRUE(RunUntil([&] { return !view->HasNoSearchResults() && selected() == text::TextRange(4, 9); }));
    // The group is not closed, so this is no valid expression. The complaint stays in the status
    // text until a valid one takes its place.
    type(u"t(");
    EXPECT_TRUE(RunUntil([&] { return !Page().StatusText().empty(); }));
    type(u"t");
    EXPECT_TRUE(RunUntil([&] { return Page().StatusText().empty(); }));
    useExpressions(false);

    // An empty box misses nothing, nor does a document that nobody has searched.
    type(u"thx");
    // The miss is awaited before the step that ends it. Otherwise the check that there is none
    // could hold from the start and prove nothing. The same goes for the second "thx" before the
    // document is closed.
    ASSERT_TRUE(RunUntil([&] { return view->HasNoSearchResults(); }));
    type(u"");
    EXPECT_TRUE(RunUntil([&] { return !view->HasNoSearchResults(); }));
    type(u"thx");
    ASSERT_TRUE(RunUntil([&] { return view->HasNoSearchResults(); }));
    Do(program->Application().Commands().Close);
    EXPECT_TRUE(RunUntil([&] { return !view->HasNoSearchResults(); }));

    // Signs of expressions come behind what is selected.
    type(u"ab");
    platform::ViewContext::Scope scope(program->Window().View());
    box->Select(0, 1);
    auto menu = base::As<platform::MenuFlyout>(box->PopupButtonFlyout());
    menu->ShowAt(*box);
    // In "ab" the "a" is selected. The first item puts its dot behind it and does not replace it,
    // which gives "a.b".
    base::As<platform::MenuFlyoutItem>(menu->Items()[0])->Invoke();
    EXPECT_EQ(box->Text(), u"a.b");
}

TEST_F(SideBarViewsTest, FindsFromWhereSomebodyBeganToType) {
    // Offsets used below: "apron" is at 12, the line "foo foo" at 18 and "foo april" at 26. The
    // 200 line breaks begin at 35, so "zoo" starts at 235. A change to this text moves all of
    // them.
    Open({Write("a.txt", "april zebra\napron\nfoo foo\nfoo april" + std::string(200, '\n') + "zoo")});
    auto& text = *program->Page().Editor().ActiveView();
    auto selected = [&] { return text.Selection().TextRange().NormalizedTextRange(); };
    auto select = [&](int start, int end) {
        platform::ViewContext::Scope scope(program->Window().View());
        // The focus returns to the text for each new place, and type takes it to the box again, so
        // every round begins as if somebody had left the text in order to search.
        text.Focus(platform::FocusState::Programmatic);
        text.Selection().SelectRange(text::TextRange(start, end));
    };
    auto view = Show<SideBarSearchView>(Page().ActivateSearchSideBarWithReplaceCommand);
    auto box = Find<ExtendedTextBox>();
    auto type = [&](std::u16string value) {
        platform::ViewContext::Scope scope(program->Window().View());
        box->Focus(platform::FocusState::Programmatic);
        box->SetText(std::move(value));
    };
    auto finds = [&](int start, int end) { return RunUntil([&] { return selected() == text::TextRange(start, end); }); };

    // What was found on the way to another word is passed over by nobody.
    select(0, 0);
    // "apro" passes over "april" at 0 and finds "apron" at 12. Shortened to "apr", it is searched
    // for from 0 again and not from 12, so "april" is found.
    type(u"apro");
    ASSERT_TRUE(finds(12, 16));
    type(u"apr");
    ASSERT_TRUE(finds(0, 3));

    // In vain, also far below: the caret is where it was.
    select(14, 14);
    // Kept before the view moves down to the match at 235, to be compared after the miss and again
    // after the box has been emptied.
    auto place = text.ScrollState();
    type(u"zo");
    ASSERT_TRUE(finds(235, 237));
    type(u"zoq");
    ASSERT_TRUE(finds(14, 14));
    EXPECT_TRUE(RunUntil([&] { return view->HasNoSearchResults() && text.ScrollState() == place; }));
    // The "z" of "zebra" is at 6, before the caret at 14. The search goes on from the caret and
    // therefore finds 235 first.
    type(u"z");
    ASSERT_TRUE(finds(235, 236));
    type(u"");
    ASSERT_TRUE(finds(14, 14));
    EXPECT_EQ(text.ScrollState(), place);

    // Whoever has gone on to the next match stands there.
    type(u"f");
    ASSERT_TRUE(finds(18, 19));
    // This moves the starting point from 14 to the match at 22. From 14, "fo" would find the one
    // at 18 again.
    Do(Page().FindNextCommand);
    ASSERT_TRUE(finds(22, 23));
    type(u"fo");
    ASSERT_TRUE(finds(22, 24));

    // "In selection" means what was selected then.
    select(18, 25);
    // Finding the first "foo" shrinks the selection to 18 to 21. The scope must still be 18 to 25,
    // as it was when typing began: that gives two replacements. With the shrunken selection it
    // would be one, and with the whole text three, because of the "foo" at 26.
    type(u"foo");
    ASSERT_TRUE(finds(18, 21));
    {
        platform::ViewContext::Scope scope(program->Window().View());
        program->Application().SearchOptions()->SetScope(editor::EditorSearchScope::Selection);
    }
    Do(Page().ReplaceAllCommand);
    EXPECT_TRUE(RunUntil([&] { return Page().StatusText() == u"2 replacements made"; }));
}

TEST_F(SideBarViewsTest, ButtonsSearchAsTheKeysDo) {
    Open({Write("a.txt", "one two one two one")});
    auto view = Show<SideBarSearchView>(Page().ActivateSearchSideBarWithReplaceCommand);
    auto& options = *program->Application().SearchOptions();
    auto selected = [&] { return program->Page().Editor().ActiveView()->Selection().TextRange().NormalizedTextRange(); };
    auto press = [&](const base::Ref<platform::ICommand>& command, const base::Value& parameter = {}) {
        platform::ViewContext::Scope scope(program->Window().View());
        command->Execute(parameter);
    };
    options.SetFindText(u"one");
    // The parameter turns the direction round. The search passes the beginning of the text and
    // comes to the last "one" at 16, then goes back to the one at 8.
    press(view->FindNextCommand(), std::u16string(u"Up"));
    ASSERT_TRUE(RunUntil([&] { return selected() == text::TextRange(16, 19); }));
    press(view->FindNextCommand(), std::u16string(u"Up"));
    ASSERT_TRUE(RunUntil([&] { return selected() == text::TextRange(8, 11); }));
    // Replacing always goes on towards the end.
    press(view->ReplaceNextCommand());
    // No replacement text has been set here, so the "one" from 8 to 11 vanishes and leaves two
    // spaces. The last "one" moves from 16 to 13 and is selected next, although the searches
    // before went upwards.
    EXPECT_TRUE(RunUntil([&] { return Text() == u"one two  two one" && selected() == text::TextRange(13, 16); }));

    options.SetFindText(u"\\p{lu}");
    options.SetPatternProvider(text::SearchPatternProviders::RegularExpression());
    press(view->ReplaceAllCommand());
    // What comes of the expression is told in the status text. Only after that has arrived does
    // the absence of a dialog mean anything.
    EXPECT_TRUE(RunUntil([&] { return !Page().StatusText().empty(); }));
    EXPECT_FALSE(Dialog());

    // Takes back the replacement made above. A changed document would bring up a question on
    // closing, and the wait for no document would fail.
    Do(Page().UndoCommand);
    Do(program->Application().Commands().Close);
    ASSERT_TRUE(RunUntil([&] { return !Shown(); }));
    for (const auto& command : {view->FindNextCommand(), view->ReplaceNextCommand(), view->ReplaceAllCommand()}) {
        EXPECT_FALSE(command->CanExecute({}));
    }
}

TEST_F(SideBarViewsTest, ChangesOptions) {
    Open({Write("a.txt", "a")});
    Show<SideBarSettingsView>(Page().ActivateSettingsSideBarCommand);
    auto& options = *program->Application().EditorOptions();
    // Held to the end of the test, as everything below works on the controls directly and reads
    // the options at once.
    platform::ViewContext::Scope scope(program->Window().View());
    auto themes = Find<ThemeComboBox>();
    themes->SetSelectedIndex(1);
    EXPECT_EQ(options.Theme(), ThemeName::Light);
    Find<LineEndComboBox>()->SetSelectedIndex(1);
    EXPECT_EQ(options.LineEnd(), text::LineTerminator::CarriageReturnNewline);

    // Each description of an option that is on or off has its box.
    std::set<std::u16string> names;
    // Used for what it notes and not for what it finds. It always says no, so the search runs
    // through all the boxes. Of each binding's path the last step is kept, which is the name of
    // the option; boxes without a binding are passed over.
    auto isChecked = [&](const platform::CheckBox& box) {
        auto binding = box.GetBindingExpression(platform::ToggleButton::IsCheckedProperty());
        if (binding) names.insert(binding->ParentBinding().Path().Steps().back().name);
        return false;
    };
    platform::VisualTreeHelper::GetDescendant<platform::CheckBox>(program->Page(), isChecked);
    // The options are taken from the type itself, so a new bool property of EditorOptions makes
    // this test fail until a box is bound to it.
    for (const auto* property : base::PropertiesOf(base::TypeOf<EditorOptions>())) {
        if (property->type != &base::TypeOf<bool>()) continue;
        EXPECT_TRUE(names.contains(property->name)) << base::ToUtf8(property->name);
    }
}

TEST_F(SideBarViewsTest, LinksToTheDocumentation) {
    Open({Write("a.txt", "a")});
    Show<SideBarHelpView>(Page().ActivateHelpSideBarCommand);
    std::vector<std::u16string> asked;
    auto requested = program->Application().Navigation().DocumentRequested().Subscribe(
        [&](auto&, const std::u16string& address) { asked.push_back(address); });
    platform::ViewContext::Scope scope(program->Window().View());
    for (const auto& link : platform::VisualTreeHelper::GetAllDescendants<platform::HyperlinkButton>(program->Page())) {
        // Links without height take up no room in the view and are not followed, so they are
        // missing from the count below as well.
        if (link->ActualHeight() > 0) link->Invoke();  // nobody has named a web site
    }
    // Fatal, because the first and the tenth entry are read next. Addresses come in the order in
    // which the tree is walked, so adding or moving a link in the help view may change the count
    // and the index.
    ASSERT_EQ(asked.size(), 19);
    EXPECT_EQ(asked.front(), u"Documentation.html");
    EXPECT_EQ(asked[9], u"Documentation.html#search");
}

}  // namespace
}  // namespace veltramond::app
