// What folding looks like, and what the pointer and commands do.
#include "veltramond/base/thread_pool.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/outlining/collapsed_region_adornment.h"
#include "veltramond/editor/tests/outlining_fixture.h"
#include "veltramond/editor/tests/steps_fixture.h"
#include "veltramond/editor/view/adornments/adornment_layer.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/margins/editor_outlining_margin.h"
#include "veltramond/editor/view/text_view_canvas.h"

#include <chrono>
#include <gtest/gtest.h>
#include <stdexcept>
#include <thread>
#include <utility>

namespace veltramond::editor {
namespace {

/// An editor whose brackets fold.
struct FoldingFixture : TypingFixture {
    // The language gets its outliner before the marked text is set, and the host then runs until
    // idle, so a test starts with the regions known and the rows laid out. The base starts with an
    // empty text because the brackets are to be read under the new language.
    explicit FoldingFixture(std::u16string_view markedText) : TypingFixture(u"|") {
        auto language = Make<text::SyntaxLanguage>(u"Brackets");
        language->RegisterService<IOutliner>(Make<BracketOutliner>());
        Document().SetLanguage(language);
        SetText(markedText);
        host.RunUntilIdle();
    }
    OutliningManager& Outlining() { return *Document().OutliningManager(); }
    // This toggles, so a second call with the same offset opens the region again. The offset has
    // to lie in the region and is read against the current snapshot, so it counts hidden
    // characters too. Rows and boxes are up to date on return because the host has run until idle.
    void Fold(int32_t offset) {
        Outlining().ToggleOutliningExpansion({View().CurrentSnapshot(), offset});
        host.RunUntilIdle();
    }
    std::vector<Ref<Adornment>> Boxes() {
        return View().GetAdornmentLayer(AdornmentLayerDefinitions::CollapsedRegion())->Adornments();
    }
    // Gives the middle of a box in the coordinates of the root, which is where the host's pointer
    // works. The index is not checked, so a test makes sure first that there is such a box.
    Point PlaceOfBox(int index) {
        auto box = base::As<CollapsedRegionAdornment>(Boxes()[static_cast<size_t>(index)]->VisualElement());
        return box->TransformToVisual(nullptr).Transform({box->ActualWidth() / 2, box->ActualHeight() / 2});
    }
    // The margin is handed out by reference, so there is no way to say that it is absent; the
    // exception ends the test instead.
    EditorOutliningMargin& Margin() {
        for (const auto& margin : View().Margins())
            if (auto found = base::As<EditorOutliningMargin>(margin)) return *found;
        throw base::InvalidOperationException(u"No margin.");
    }
    // The row is an index among the visible lines, not a line of the document: once something is
    // folded, the rows below it move up and the same index may mean another line.
    Point PlaceInMargin(int row) {
        double y = View().VisibleViewLines()[row]->TextBounds().Center().y;
        return Margin().TransformToVisual(nullptr).Transform({Margin().ActualWidth() / 2, y});
    }
    int RowCount() { return View().VisibleViewLines().Count(); }
};

TEST(OutliningView, FoldedTextGivesWayToABox) {
    FoldingFixture editor(u"|a\nb{\nc\n}d\ne");
    EXPECT_EQ(editor.RowCount(), 5);
    // The brackets stand at 3 and 7, so offset 4 is in the region 3-8. Its three lines become one
    // row, "b", the box and "d", which leaves 3 of the 5 rows.
    editor.Fold(4);
    EXPECT_EQ(editor.RowCount(), 3);
    ASSERT_EQ(editor.Boxes().size(), 1u);
    const auto& lines = editor.View().VisibleViewLines();
    // The box must fit into its row: a taller one would push the lines apart, and one with another
    // baseline would shift the text beside it.
    EXPECT_EQ(lines[1]->Bounds().height, lines[0]->Bounds().height);
    EXPECT_EQ(lines[1]->Baseline(), lines[0]->Baseline());

    // One press selects what is hidden, two show it.
    editor.host.Click(editor.PlaceOfBox(0));
    EXPECT_EQ(editor.Selection().TextRange(), text::TextRange(3, 8));
    editor.host.Click(editor.PlaceOfBox(0));
    EXPECT_EQ(editor.RowCount(), 5);
    EXPECT_TRUE(editor.Boxes().empty());
    // Opening drops the selection the first press made and leaves the caret at 3, in front of the
    // bracket.
    EXPECT_EQ(editor.Selection().TextRange(), text::TextRange(3));
}

TEST(OutliningView, TheCaretNeverStaysInFoldedText) {
    FoldingFixture editor(u"a{b\nc|d\n}e");
    // The region is 1-8 and the caret is at 5 when it is folded, so the caret goes to the region's
    // start, offset 1.
    editor.Fold(2);
    EXPECT_EQ(editor.Text(), u"a|{b\ncd\n}e");
    editor.host.KeyDown(platform::VirtualKey::X, u"x");
    EXPECT_EQ(editor.Text(), u"ax|{b\ncd\n}e");
    EXPECT_EQ(editor.RowCount(), 1) << "typing in front of it leaves it folded";
    // After the "x" the region begins at 2, so offset 4 is hidden. The change goes through the
    // document, not the keyboard, and opens the region all the same; "y" adds no line, so the 3
    // lines of the text show again.
    editor.Document().InsertText(text::TextChangeTypes::Typing, 4, u"y");
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.RowCount(), 3) << "what is typed into it is to be seen";
}

/// Somebody is taken back to where they were before the regions are known.
TEST(OutliningView, TheFirstFoldingLeavesTheCaretInView) {
    struct {
        int32_t caret;
        // The region is 1-8. A caret at 4 is within and keeps it open, with 3 rows; 1 is its very
        // start and 9 lies behind it, and neither hinders folding to 1 row.
        int rows;
    } cases[] = {{4, 3}, {1, 1}, {9, 1}};
    for (const auto& each : cases) {
        FoldingFixture editor(u"|");
        auto language = editor.Document().Language();
        // Without an outliner the text and the caret can be set while no region exists.
        // Registering it again then brings the first regions, which is the moment under test.
        language->UnregisterService<IOutliner>();
        editor.Document().SetText(u"a[b\ncd\n]e");
        editor.Selection().SetCaretOffset(each.caret);
        language->RegisterService<IOutliner>(Make<BracketOutliner>());
        editor.host.RunUntilIdle();
        EXPECT_EQ(editor.Document().CurrentSnapshot()->Lines().Count(), 3);
        EXPECT_EQ(editor.RowCount(), each.rows) << each.caret;
        // Asking for the default state outright folds the region even around the caret, unlike the
        // folding that comes with the first regions.
        editor.Outlining().ApplyDefaultOutliningExpansion();
        editor.host.RunUntilIdle();
        EXPECT_EQ(editor.RowCount(), 1) << "by hand it folds all the same";
    }
}

TEST(OutliningView, TheMarginFoldsByAPress) {
    FoldingFixture editor(u"|a{b{\n}\n}\nc{{\n}}\nd");
    auto press = [&](int row) {
        editor.host.Click(editor.PlaceInMargin(row));
        // The second that passes keeps the next press on the same row from counting as a double
        // press.
        editor.host.Advance(std::chrono::seconds(1));
        return editor.RowCount();
    };
    EXPECT_EQ(press(0), 4);
    // Both regions that begin in the row are folded by one press, the inner one too, as the stars
    // show. The first bracket group shrinks from three rows to one, so 6 rows become 4.
    EXPECT_EQ(Describe(editor.Outlining().RootNode()), u"{}*(1-8 {}*(3-6)) {}(10-15 {}(11-14))");
    EXPECT_EQ(press(0), 5) << "what is folded inside stays folded";
    EXPECT_EQ(Describe(editor.Outlining().RootNode()), u"{}(1-8 {}*(3-6)) {}(10-15 {}(11-14))");

    // With the outer region open and the inner one folded, row 2 is "c{{". Two regions begin
    // there, and the outer one, 10-15, is highlighted.
    editor.host.MovePointer(editor.PlaceInMargin(2));
    ASSERT_TRUE(editor.Margin().HighlightSnapshotRange());
    EXPECT_EQ(editor.Margin().HighlightSnapshotRange()->TextRange(), text::TextRange(10, 15));
    editor.corvanta->SetIsCollapsibleRegionHighlightingEnabled(false);
    // The pointer has to move once more, so that the margin decides anew with the setting off.
    editor.host.MovePointer(editor.PlaceInMargin(3));
    EXPECT_FALSE(editor.Margin().HighlightSnapshotRange());

    // A button is at least 5 wide, even in a space of 4. In a space of 12 it is 9 wide and starts
    // at 2.
    EXPECT_EQ(EditorOutliningMargin::GetButtonBounds({0, 0, 4, 16}).width, 5);
    EXPECT_EQ(EditorOutliningMargin::GetButtonBounds({0, 0, 12, 12}), Rect(2, 2, 9, 9));
}

TEST(OutliningView, CommandsDependOnWhoSaysWhatFolds) {
    // The square brackets and the bar are marks for the selection, so the text itself is "a{b\n}c"
    // and its one region is 1-5.
    FoldingFixture editor(u"[a{b\n}|]c");
    auto can = [&](const Ref<EditActionBase>& action) { return action->CanExecute(editor.View()); };
    auto run = [&](const Ref<EditActionBase>& action) { return editor.View().ExecuteEditAction(*action); };
    EXPECT_TRUE(can(EditorCommands::CollapseToDefinitions()));
    EXPECT_FALSE(can(EditorCommands::HideSelection()));
    // The language already says what folds, so there is nothing to start, and hiding a selection
    // by hand is refused for as long as that lasts.
    EXPECT_FALSE(can(EditorCommands::StartAutomaticOutlining()));
    EXPECT_TRUE(run(EditorCommands::ToggleAllOutliningExpansion()));
    EXPECT_EQ(Describe(editor.Outlining().RootNode()), u"{}*(1-5)");
    EXPECT_TRUE(run(EditorCommands::StopOutlining()));
    EXPECT_FALSE(can(EditorCommands::StopOutlining())) << "nothing is hidden any more";
    editor.Selection().SelectRange(text::TextRange(0, 5));
    EXPECT_TRUE(run(EditorCommands::HideSelection()));
    EXPECT_EQ(Describe(editor.Outlining().RootNode()), u"UserDefined*(0-5)");
    EXPECT_TRUE(run(EditorCommands::StopHidingCurrent()));
    // This takes outlining from the user back to the language. The region returns open, since
    // braces do not count as definitions here; round brackets do, as the next test shows.
    EXPECT_TRUE(run(EditorCommands::CollapseToDefinitions())) << "back to the language";
    EXPECT_EQ(Describe(editor.Outlining().RootNode()), u"{}(1-5)");
}

/// In a long text, the last regions come after the command.
TEST(OutliningView, DefinitionsAreFoldedHoweverLongTheTextIs) {
    FoldingFixture editor(u"|(a)\n" + std::u16string(60'000, u'x') + u"\n(b)");
    editor.View().ExecuteEditAction(*EditorCommands::StopOutlining());
    editor.View().ExecuteEditAction(*EditorCommands::CollapseToDefinitions());
    // The last region is found in the background, so the test naps until two regions exist. The
    // count of naps is limited, so that a region that never comes shows as a wrong description and
    // not as a test that hangs.
    for (int wait = 0; wait < 5000 && editor.Outlining().RootNode().Count() < 2; ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(Describe(editor.Outlining().RootNode()), u"()*(0-3) ()*(60005-60008)");
}

TEST(OutliningView, FoldsPassEachOtherClosed) {
    FoldingFixture editor(u"|a{\nb\nc}\nd\ne{\nf\ng}");
    // The regions are 11-17 and 1-7. Folding leaves the text and its offsets alone, so the order
    // of the two calls does not matter.
    editor.Fold(12);
    editor.Fold(2);
    EXPECT_EQ(editor.RowCount(), 3);
    editor.Selection().SelectRange({{0, 0}, {3, 1}});
    editor.View().ExecuteEditAction(*EditorCommands::MoveSelectedLinesDown());
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.View().CurrentSnapshot()->GetText(text::LineTerminator::Newline), u"e{\nf\ng}\na{\nb\nc}\nd");
    EXPECT_EQ(editor.RowCount(), 3);
}

TEST(OutliningView, ADocumentOutlivesWhatItTellsOf) {
    FoldingFixture editor(u"|a{\nb\nc}");
    // The test holds the document weakly, so it does not itself keep it alive once the editor has
    // let go.
    WeakRef<EditorDocument> former = editor.corvanta->Document();
    bool isAlive = false;
    auto folded = editor.View().CollapsedRegionManager()->RegionsChanged().Subscribe([&](auto&, auto&) {
        // The first notice swaps the document while the old one is still telling its listeners.
        // The old one has to live until that call is over. The flag keeps a later notice from
        // swapping again.
        if (!isAlive) editor.corvanta->SetDocument(Make<EditorDocument>());
        isAlive = !former.expired();
    });
    editor.View().ExecuteEditAction(*EditorCommands::ToggleAllOutliningExpansion());
    EXPECT_TRUE(isAlive);
}

TEST(OutliningView, FollowsAHostThatEditsTheTextAsSoonAsItIsParsed) {
    StepsFixture editor;
    bool isFirst = true;
    auto parsed = editor.corvanta->DocumentParseDataChanged().Subscribe([&](auto&, auto&) {
        // The insertion leads to another parse and so to this listener again. The flag is cleared
        // before the text is edited, or each parse would insert more.
        if (std::exchange(isFirst, false)) editor.Document().InsertText(text::TextChangeTypes::Typing, 0, u"\n\n");
    });
    editor.host.Type(u"x");
    // Parsing runs on the thread pool and its result is taken over by the host's loop, so both
    // waits are needed, in this order.
    base::WaitForThreadPool();
    editor.host.RunUntilIdle();
    // The outermost region begins at 2, behind the two inserted line breaks; regions from the
    // parse before the insertion would lie two characters too early.
    EXPECT_EQ(Describe(editor.Document().OutliningManager()->RootNode()), u"Steps(2-131 Steps(53-96) Steps(101-129))");
}

TEST(OutliningView, ShowsWhatWasFoldedInARegionThatIsGone) {
    StepsFixture editor;
    base::WaitForThreadPool();
    editor.host.RunUntilIdle();
    const int rows = editor.View().VisibleViewLines().Count();
    editor.View().ExecuteEditAction(*EditorCommands::ToggleOutliningExpansion());
    editor.host.RunUntilIdle();
    EXPECT_LT(editor.View().VisibleViewLines().Count(), rows);
    // Without its first line, the group is none, nor is anything inside.
    editor.Selection().SetCaretPosition({0, 0});
    editor.host.Type(u"#");
    base::WaitForThreadPool();
    editor.host.RunUntilIdle();
    EXPECT_EQ(Describe(editor.Document().OutliningManager()->RootNode()), u"");
    // The row count is back to what it was before folding: with its region gone, nothing could
    // open the hidden text any more, so it has to show by itself.
    EXPECT_EQ(editor.View().VisibleViewLines().Count(), rows);
}

TEST(OutliningView, BearsListenersThatFail) {
    FoldingFixture editor(u"a{b\n|c\n}d");
    auto fail = [](auto&, auto&) { throw std::runtime_error("no news"); };
    // The subscriptions are kept in an array so that they last until the end of the test; both
    // managers tell of the folding and both meet an exception.
    Subscription listeners[] = {editor.Outlining().RegionsChanged().Subscribe(fail),
                                editor.View().CollapsedRegionManager()->RegionsChanged().Subscribe(fail)};
    editor.Fold(2);
    EXPECT_EQ(editor.RowCount(), 1);
}

}  // namespace
}  // namespace veltramond::editor
