/*
 * Runs the whole editor program and drives it through the view model of its page: a test executes
 * commands or posts keys and pointer input, lets the program run, and reads the result from status
 * text, selection, focus and side bars. Show opens one file and waits until the page has settled.
 * Effects that arrive in later turns are awaited with RunUntil, while RunFor gives late or
 * unwanted ones time to appear. Two of the tests close the program and start it again without
 * naming files, to see what one run hands to the next.
 */
#include "app/tests/running_program.h"
#include "app/ui/controls/title_panel.h"
#include "app/ui/side_bars/side_bar_windows.h"
#include "veltramond/base/description.h"
#include "veltramond/base/unicode.h"
#include "veltramond/docking/layout/tool_window_container.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/search/editor_search_options.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/platform/automation/announcement.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/inlines.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/windows/headless_host.h"

namespace veltramond::app {
namespace {

using docking::DockingWindowState;

class EditorPageTest : public ProgramTest {
protected:
    // The asserts end only this helper when they fail, so the calling test carries on with
    // whatever state was reached.
    void Show(std::string_view text) {
        Start({Write("page.txt", text)});
        ASSERT_TRUE(RunUntilShown(u"page.txt"));
        // Focus alone is not enough: a status that still begins with "Opening" could overwrite or
        // hide the messages that tests compare later.
        ASSERT_TRUE(RunUntil([&] { return HasTextTheKeys() && !Page().StatusText().starts_with(u"Opening"); }));
    }
    EditorPageViewModel& Page() { return program->Page().ViewModel(); }
    // Looks up the active view at each call, so the result follows a split or a restart; a
    // reference kept across either may belong to another view.
    editor::EditorView& View() { return *program->Page().Editor().ActiveView(); }
    bool HasTextTheKeys() { return View().HasFocus(); }
    // Searches the visual tree of the current page each time, because Start replaces the program
    // and with it the dock site.
    base::Ref<MvvmDockSite> DockSite() { return platform::VisualTreeHelper::GetDescendant<MvvmDockSite>(program->Page()); }
};

// The first half hides the side bars and sets a width, the second half starts again and expects
// both to be remembered. After that the bars are shown as popups, and at the end they are docked
// again.
TEST_F(EditorPageTest, HidesItsSideBarsAndKnowsThemAgain) {
    Show("a");
    EXPECT_EQ(Page().CurrentSideBarKind(), SideBarKind::Explorer);
    Do(Page().ActivateSearchSideBarWithReplaceCommand);
    ASSERT_TRUE(RunUntil([&] { return !HasTextTheKeys(); }));
    EXPECT_EQ(Page().CurrentSideBarKind(), SideBarKind::Search);
    // The plain search command follows the one with replace, and the search bar has to be expanded
    // after it as well.
    Do(Page().ActivateSearchSideBar);
    EXPECT_TRUE(Page().SideBarSearch()->IsExpanded());
    Do(Page().ToggleSideBarCommand);
    ASSERT_TRUE(RunUntil([&] { return HasTextTheKeys(); }));
    EXPECT_EQ(Page().CurrentSideBarKind(), SideBarKind::None);
    // Set while the side bars are hidden; the second run reads it back as the width of the popup.
    DockSite()->SetSideBarWidth(300);
    program->Application().UsageData()->SetHasViewedIntroTutorial(true);
    Close();

    // No file is named here, so page.txt can only come back from what the first run stored.
    Start();
    ASSERT_TRUE(RunUntilShown(u"page.txt"));
    // Gives the page some turns after the text is shown, so the states are read once the start has
    // calmed down.
    RunFor(std::chrono::milliseconds(20));
    for (const auto& sideBar : *Page().SideBarViewModels()) EXPECT_EQ(sideBar->State(), DockingWindowState::AutoHide);
    // It slides in, and out again as soon as somebody goes back to the text.
    Do(Page().ActivateExplorerSideBarCommand);
    // Waits for both halves of the change: the explorer has become active and the text has lost
    // the keys.
    ASSERT_TRUE(RunUntil([&] { return Page().SideBarExplorer()->IsActive() && !HasTextTheKeys(); }));
    EXPECT_EQ(DockSite()->AutoHidePopupToolWindow()->ActualWidth(), 300);
    Press(platform::VirtualKey::Escape);
    // Escape has three effects that need not arrive in the same turn, so each is awaited by
    // itself: focus in the text, no popup, and no current side bar.
    EXPECT_TRUE(RunUntil([&] { return HasTextTheKeys(); }));
    EXPECT_TRUE(RunUntil([&] { return !DockSite()->AutoHidePopupToolWindow(); }));
    EXPECT_TRUE(RunUntil([&] { return Page().CurrentSideBarKind() == SideBarKind::None; }));
    // While it is hidden, the status bar shows what somebody looks for.
    Do(Page().CreateEditActionCommandWrapper(editor::EditorCommands::IncrementalSearch()));
    EXPECT_EQ(Page().StatusText(), u"Incremental search");
    // Posted input is handled in a later turn, which is why the letter is awaited while the prompt
    // before it could be compared at once.
    program->Window().View().Post(platform::TextInput{u"a"});
    EXPECT_TRUE(RunUntil([&] { return Page().StatusText() == u"Incremental search: a"; }));
    EXPECT_TRUE(HasTextTheKeys());
    Do(Page().ActivateSettingsSideBarCommand);
    ASSERT_TRUE(RunUntil([&] { return !HasTextTheKeys(); }));
    Do(Page().GoToCommand, 1);
    Press(platform::VirtualKey::Escape);
    EXPECT_TRUE(RunUntil([&] { return !DockSite()->AutoHidePopupToolWindow(); }));
    // Runs on after the popup has gone, so that a focus change arriving late would still be caught
    // by the next check.
    RunFor(std::chrono::milliseconds(20));
    EXPECT_TRUE(HasTextTheKeys());
    // From the hidden state the toggle docks the side bars again and, unlike the commands that
    // activate a bar, leaves the keys in the text.
    Do(Page().ToggleSideBarCommand);
    RunFor(std::chrono::milliseconds(20));
    EXPECT_TRUE(HasTextTheKeys());
    EXPECT_EQ(Page().SideBarExplorer()->State(), DockingWindowState::Docked);
    // The docked container is expected to measure 340, not the 300 of the popup, so the two checks
    // cannot share one number.
    EXPECT_EQ(DockSite()->ToolWindows()[0]->ParentToolWindowContainer()->ActualWidth(), 340);
}

// Narrows the page to 500 and then widens it to 900. The bars go to AutoHide and come back to
// Docked without any command.
TEST_F(EditorPageTest, GivesTheRoomOfANarrowWindowToTheText) {
    Show("a");
    auto state = [&] { return Page().SideBarExplorer()->State(); };
    const auto& options = *program->Application().GeneralOptions();
    for (auto [width, expected] :
         {std::pair(500, DockingWindowState::AutoHide), std::pair(900, DockingWindowState::Docked)}) {
        {
            platform::ViewContext::Scope scope(program->Window().View());
            program->Page().SetWidth(width);
        }
        EXPECT_TRUE(RunUntil([&] { return state() == expected; })) << width;
        // Only the state of the bars follows the width. The option must stay docked at 500 too,
        // since it is what tells the page to dock them again at 900.
        EXPECT_TRUE(options.IsSideBarDocked());
    }
}

TEST_F(EditorPageTest, EndsAboveAnOnScreenKeyboard) {
    Show("a");
    // The second height, 0, stands for the keyboard going away: the bottom margin has to return
    // from 320 to 0 rather than keep its last value.
    for (double height : {320.0, 0.0}) {
        platform::ViewContext::Scope scope(program->Window().View());
        program->Window().CoreWindow().InputPane().SetOccludedRect({0, 480, 1200, height});
        // Read without running a turn, so the margin must be changed within the call that reports
        // the rectangle.
        EXPECT_EQ(program->Page().Margin(), platform::Thickness(0, 0, 0, height));
    }
}

TEST_F(EditorPageTest, HasTheDocumentsMenuAtItsName) {
    // Start is used instead of Show because the tutorial flag has to be set before the first wait
    // lets the program run.
    Start({Write("page.txt", "a")});
    program->Application().UsageData()->SetHasViewedIntroTutorial(true);  // it would lie above the name
    ASSERT_TRUE(RunUntil([&] { return Shown() && HasTextTheKeys(); }));
    auto name = platform::VisualTreeHelper::GetDescendant<TitlePanel>(program->Page());
    auto center = platform::HeadlessHost::CenterOf(*name);
    // Posts a right click at the height of the name's centre, shifted sideways by the offset. It
    // is made of a press and a release, which differ in kind, in button state and in contact.
    auto click = [&](double offset) {
        platform::PointerPointProperties buttons;
        for (bool isPressed : {true, false}) {
            buttons.isRightButtonPressed = isPressed;
            buttons.pointerUpdateKind = isPressed ? platform::PointerUpdateKind::RightButtonPressed
                                                  : platform::PointerUpdateKind::RightButtonReleased;
            program->Window().View().Post(platform::PointerInput{
                isPressed ? platform::PointerInput::Kind::Pressed : platform::PointerInput::Kind::Released,
                {.isInContact = isPressed},
                {center.x + offset, center.y},
                buttons});
        }
        // Lets the posted input be worked off; without this the check for no popup would pass
        // before the click had been handled.
        RunFor(std::chrono::milliseconds(50));
    };
    // A full width left of the centre is outside the name: with a width of 100 the centre is at 50
    // and the click lands at -50. This miss comes first, as a menu left open by a hit would spoil
    // the check for no popups.
    click(-name->ActualWidth());
    EXPECT_TRUE(program->Window().View().OpenPopups().empty());
    click(0);
    EXPECT_TRUE(RunUntil([&] { return !program->Window().View().OpenPopups().empty(); }));
}

// Walks the properties of the options by reflection, so a new switch is covered as soon as the
// options and the editor both have a bool property of that name.
TEST_F(EditorPageTest, FollowsItsOptions) {
    Show("a");
    platform::ViewContext::Scope scope(program->Window().View());
    auto& options = *program->Application().EditorOptions();
    const auto& editor = program->Page().Editor();
    int count = 0;
    for (const auto* property : base::PropertiesOf(base::TypeOf<EditorOptions>())) {
        const auto* option = platform::DependencyProperty::Find(EditorOptions::StaticType(), property->name);
        const auto* setting = platform::DependencyProperty::Find(editor::Corvanta::StaticType(), property->name);
        // Pairs are matched by name alone. A property that is no bool, or that is missing as a
        // dependency property on either side, is skipped without a message.
        if (property->type != &base::TypeOf<bool>() || !option || !setting) continue;
        // The value is inverted rather than set to a constant, so there is a real change to pass
        // on whatever the default is.
        bool value = !options.GetValue(*option).As<bool>();
        options.SetValue(*option, value);
        EXPECT_EQ(editor.GetValue(*setting).As<bool>(), value) << base::ToUtf8(property->name);
        ++count;
    }
    // Guards against an empty loop: if names stopped matching, all properties would be skipped and
    // the test would otherwise pass.
    EXPECT_GT(count, 5);
}

// In this text "one" starts at offsets 0, 8 and 17, and "two" at 4 and, with a capital, at 13. The
// steps build on each other: each search starts from the selection that the one before left.
TEST_F(EditorPageTest, FindsAndReplacesByItsCommands) {
    Show("one two one.\nTwo one");
    auto& options = *program->Application().SearchOptions();
    // Normalized, so the comparison does not depend on which end of the selection holds the caret.
    auto selected = [&] { return View().Selection().TextRange().NormalizedTextRange(); };
    // There is no text to find yet, so the command must be disabled.
    EXPECT_FALSE(Page().FindNextCommand->CanExecute());
    {
        platform::ViewContext::Scope scope(program->Window().View());
        View().Selection().SetCaretPosition({0, 1});
    }
    // Switched on only to see that searching for the word at the caret switches it off again.
    options.SetMatchCase(true);
    Do(Page().FindNextSelectedCommand);  // the word at the caret
    ASSERT_TRUE(RunUntil([&] { return selected().startOffset == 8; }));
    EXPECT_EQ(options.FindText(), u"one");
    EXPECT_FALSE(options.MatchCase());
    Do(Page().FindPreviousCommand);
    ASSERT_TRUE(RunUntil([&] { return selected() == text::TextRange(0, 3); }));
    Do(Page().FindNextCommand);
    ASSERT_TRUE(RunUntil([&] { return selected().startOffset == 8; }));

    // With MatchCase off since the search above, "two" also finds "Two", which makes the two
    // replacements expected below.
    options.SetFindText(u"two");
    options.SetReplaceText(u"2");
    Do(Page().ReplaceAllCommand);
    ASSERT_TRUE(RunUntil([&] { return Text() == u"one 2 one.\n2 one"; }));
    EXPECT_EQ(Page().StatusText(), u"2 replacements made");
    std::vector<std::u16string> heard;
    auto listening = platform::Announced().Subscribe([&](auto&, const auto& text) { heard.push_back(text); });
    // The same message has to be announced for each search. The status text is equal both times,
    // so announcing only changes of it would leave the count at 1 in the second round.
    for (size_t searches = 1; searches <= 2; ++searches) {
        Do(Page().FindNextCommand);
        EXPECT_TRUE(RunUntil([&] { return heard.size() == searches; }));
        EXPECT_EQ(Page().StatusText(), u"Find text not found");
        EXPECT_EQ(heard.back(), Page().StatusText());
    }

    // A document that is closed keeps its text.
    Do(program->Application().Commands().Save);
    // The document is saved before it is closed, so Close finds nothing modified that it would
    // have to ask about.
    ASSERT_TRUE(RunUntil([&] { return !Shown()->IsModified(); }));
    Do(program->Application().Commands().Close);
    ASSERT_TRUE(RunUntil([&] { return !Shown(); }));
    // The find text is still set, so it is the lack of a shown document that must disable these
    // commands.
    EXPECT_FALSE(Page().ReplaceAllCommand->CanExecute());
    EXPECT_FALSE(Page().DuplicateCommand->CanExecute());
}

TEST_F(EditorPageTest, SearchesForNoBlank) {
    Show("a = 1");
    auto& options = *program->Application().SearchOptions();
    options.SetFindText(u"former");
    platform::ViewContext::Scope scope(program->Window().View());
    // Offset 3 lies between the equals sign and the blank after it, where taking the character
    // behind the caret would search for a blank.
    View().Selection().SetCaretOffset(3);
    Do(Page().FindNextSelectedCommand);
    // Only the blank is ruled out; keeping "former" or taking another text would both satisfy
    // this.
    EXPECT_NE(options.FindText(), u" ");
}

TEST_F(EditorPageTest, ReplacesInAllOpenDocuments) {
    Start({Write("a.txt", "one one"), Write("b.txt", "two"), Write("c.txt", "one")});
    // The file named last is the one shown, and it is also the one that the second run shows
    // first.
    ASSERT_TRUE(RunUntilShown(u"c.txt"));
    Close();
    Start();  // now the others have not been read yet
    ASSERT_TRUE(RunUntilShown(u"c.txt"));
    program->Application().SearchOptions()->SetFindText(u"one");
    program->Application().SearchOptions()->SetReplaceText(u"1");
    Do(Page().ReplaceInAllDocumentsCommand);
    // Two hits in a.txt and one in c.txt make 3 in 2 documents; b.txt has no hit and is not
    // counted.
    ASSERT_TRUE(RunUntil([&] { return Page().StatusText() == u"3 replacements made in 2 documents"; }));
    std::u16string texts;
    for (const auto& document : program->Application().Documents()) {
        texts += document->EditorDocument()->CurrentSnapshot()->GetText(text::LineTerminator::Newline) + u";";
    }
    // The documents are listed as c.txt, b.txt, a.txt here, the reverse of the order in which they
    // were named.
    EXPECT_EQ(texts, u"1;two;1 1;");
}

TEST_F(EditorPageTest, FollowsBothViewsOfASplitText) {
    Show("one\ntwo");
    // The search bar is opened before the split, so the view that the split adds must be given the
    // search options too, not just the one that existed.
    Do(Page().ActivateSearchSideBarWithReplaceCommand);
    ASSERT_TRUE(RunUntil([&] { return !HasTextTheKeys(); }));
    platform::ViewContext::Scope scope(program->Window().View());
    auto& editor = program->Page().Editor();
    editor.SetHasHorizontalSplit(true);
    ASSERT_EQ(editor.Views().size(), 2u);
    for (const auto& view : editor.Views()) {
        EXPECT_EQ(view->HighlightedResultSearchOptions(), program->Application().SearchOptions());
    }
    auto upper = editor.Views()[0];
    upper->Activate();
    // Moves the caret of the upper view only, so that the two views have different positions to
    // report.
    upper->Selection().SetCaretPosition({1, 2});
    std::u16string text = Page().CaretText();
    int changes = 0;
    // Subscribed after the caret was moved, so that only the change of view is counted; other
    // property names add 0.
    auto changed = Page().PropertyChanged().Subscribe(
        [&](auto&, const base::PropertyChangedEventArgs& change) { changes += change.propertyName == u"CaretText"; });
    editor.Views()[1]->Activate();
    EXPECT_NE(Page().CaretText(), text);
    // Exactly one: activating a view must report the caret text, but not several times over.
    EXPECT_EQ(changes, 1);
}

TEST_F(EditorPageTest, KeepsBlocksAndCaretsOfTheOtherDocuments) {
    Start({Write("a.txt", "abc\nabc\nabc"), Write("b.txt", "b")});
    ASSERT_TRUE(RunUntilShown(u"b.txt"));
    const auto& next = program->Application().Commands().SelectNextDocument;
    // As a block this covers the character from column 1 to 2 on each of the three lines; as a
    // stream it would run from the first line to the last.
    const text::TextPositionRange block(0, 1, 2, 2);
    // Two plain carets and one selection of two characters. The primary one is the middle entry,
    // so a fallback to the first or last would be noticed.
    const std::vector<text::TextPositionRange> carets{{0, 1, 0, 1}, {1, 1, 1, 1}, {2, 0, 2, 2}};
    for (bool isBlock : {true, false}) {
        Do(next);
        ASSERT_TRUE(RunUntilShown(u"a.txt"));
        {
            platform::ViewContext::Scope scope(program->Window().View());
            auto& selection = View().Selection();
            // The second round also starts with this call, because the selection restored from the
            // first round is a block and has to become a stream before several carets are set.
            selection.SelectRange(block, isBlock ? editor::SelectionModes::Block : editor::SelectionModes::ContinuousStream);
            if (!isBlock) selection.SelectRanges(carets, 1);
        }
        Do(next);
        ASSERT_TRUE(RunUntilShown(u"b.txt"));
        // Neither the block nor the three carets may leak into the other document.
        EXPECT_EQ(View().Selection().Ranges().Count(), 1);
        Do(next);
        ASSERT_TRUE(RunUntilShown(u"a.txt"));
        const auto& ranges = View().Selection().Ranges();
        EXPECT_EQ(ranges.IsBlock(), isBlock);
        EXPECT_EQ(std::vector(ranges.begin(), ranges.end()), isBlock ? std::vector{block} : carets);
        EXPECT_EQ(ranges.PrimaryIndex(), isBlock ? 0 : 1);
        // Ends each round at b.txt, so that the first step of the next round leads to a.txt again.
        Do(next);
        ASSERT_TRUE(RunUntilShown(u"b.txt"));
    }
}

TEST_F(EditorPageTest, GoesToALineThatSomebodyTypes) {
    Show("1\n2\n3\n4");
    // The typed number counts from 1 and the expected line from 0, with -1 for input that is
    // refused. Blanks around the number and a colon after it are accepted, so " 3 " gives 2 and
    // "2:" gives 1, while ":2" is refused.
    struct {
        const char16_t* typed;
        int line;
    } cases[] = {{u" 3 ", 2},  {u"1", 0}, {u"4", 3},  {u"0", -1}, {u"5", -1},
                 {u"two", -1}, {u"", -1}, {u"2:", 1}, {u":2", -1}};
    platform::ViewContext::Scope scope(program->Window().View());
    auto& status = program->Application().Status();
    for (const auto& [typed, line] : cases) {
        // Sets the status to a known text before each case; otherwise the message of one refused
        // input could pass for that of the next.
        status.StopGroup(status.StartGroup(u""), u"-");
        int former = View().Selection().CaretPosition().line;
        Do(Page().GoToCommand, base::Value(std::u16string(typed)));
        EXPECT_EQ(View().Selection().CaretPosition().line, line < 0 ? former : line) << base::ToUtf8(typed);
        EXPECT_EQ(Page().StatusText(), line < 0 ? u"Enter valid line number (1-4)" : u"-") << base::ToUtf8(typed);
    }
}

// The count of the long text is requested first and that of the short one while the first may
// still be running. The answer for a document no longer shown must not replace the current
// figures.
TEST_F(EditorPageTest, CountsTheTextThatIsShown) {
    Start({Write("long.txt", std::string(999'999, 'a')), Write("short.txt", "two words\r\nand three\r\n")});
    platform::ViewContext::Scope scope(program->Window().View());  // where the counts come back to
    ASSERT_TRUE(RunUntilShown(u"short.txt"));
    Do(program->Application().Commands().SelectNextDocument);
    ASSERT_TRUE(RunUntilShown(u"long.txt"));
    Page().UpdateStatistics();
    Do(program->Application().Commands().SelectNextDocument);
    ASSERT_TRUE(RunUntilShown(u"short.txt"));
    Page().UpdateStatistics();
    // The placeholder text stands until an answer is in, so its disappearance is the signal to
    // wait for.
    ASSERT_TRUE(RunUntil([&] { return Page().StatisticTotalWordCount() != EditorPageViewModel::CalculatingText; }));
    RunFor(std::chrono::milliseconds(50));  // the answer about the long text is late
    EXPECT_EQ(Page().StatisticTotalWordCount(), u"4");
    EXPECT_EQ(Page().StatisticTotalLineCount(), u"3");
    // Each line end counts as two characters: 9 + 2 + 9 + 2 = 22. The last line end opens an empty
    // third line, hence 3 lines.
    EXPECT_EQ(Page().StatisticTotalCharacterCount(), u"22");
}

TEST_F(EditorPageTest, TipsShowKeysInAColourOfTheTheme) {
    Show("a");
    for (auto [name, theme] : {std::pair(ThemeName::Light, platform::ElementTheme::Light),
                               std::pair(ThemeName::Dark, platform::ElementTheme::Dark)}) {
        {
            platform::ViewContext::Scope scope(program->Window().View());
            program->Application().EditorOptions()->SetTheme(name);
        }
        // Fetched anew in each round, after the theme was set, since the tip has to carry the
        // colour of that theme.
        auto tip = base::As<platform::TextBlock>(DockSite()->ToolWindows()[0]->TabToolTip().Object());
        ASSERT_EQ(tip->Inlines().Count(), 2);
        auto brush = base::As<platform::SolidColorBrush>(tip->Inlines()[1]->Foreground());
        // The expected colour is looked up in the named theme itself, and colours are compared
        // instead of brush objects, which may differ.
        auto quiet = platform::Theme::Find(u"SecondaryTextBrush", theme)->As<base::Ref<platform::SolidColorBrush>>();
        ASSERT_TRUE(brush);
        EXPECT_EQ(brush->Color(), quiet->Color());
    }
}

TEST_F(EditorPageTest, OffersToDockAndToHide) {
    Show("a");
    // The event is built and raised by hand with an empty menu, so the entries can be examined
    // without opening anything on the screen.
    docking::DockingMenuEventArgs arguments;
    arguments.kind = docking::DockingMenuKind::ToolWindowContainerTitleBarOptionsMenu;
    arguments.window = DockSite()->ToolWindows()[0];
    arguments.menu = base::Make<platform::MenuFlyout>();
    DockSite()->RaiseMenuOpeningEvent(arguments);
    // The entries must be added while the event is being raised, as no turn is run before they are
    // counted.
    ASSERT_EQ(arguments.menu->Items().Count(), 2);
    auto item = [&](int index) { return base::As<platform::ToggleMenuFlyoutItem>(arguments.menu->Items()[index]); };
    EXPECT_TRUE(item(0)->IsChecked());
    EXPECT_FALSE(item(1)->IsChecked());
    // The second entry hides the side bars. One command must change all of them, not just the
    // window the menu was opened for.
    Do(base::As<ui::DelegateCommand>(item(1)->Command()));
    for (const auto& sideBar : *Page().SideBarViewModels()) EXPECT_EQ(sideBar->State(), DockingWindowState::AutoHide);
    EXPECT_TRUE(HasTextTheKeys());
}

}  // namespace
}  // namespace veltramond::app
