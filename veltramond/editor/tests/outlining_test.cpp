/*
 * Checks how outlining regions and their folds live through edits, undo, reloading and late or
 * concurrent parser results. Most tests set up a document, fold some regions, change the text and
 * compare the printed tree. Regions come either from brackets, which follow the text at once, or
 * from ranges set as parse data, which may belong to an older snapshot and are translated to the
 * newer one. In the second kind the order of edits and parse results is what is being tested.
 */
#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/tests/outlining_fixture.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/parsing/parse_error.h"

#include <atomic>
#include <gtest/gtest.h>
#include <thread>

namespace veltramond::editor {
namespace {

using State = OutliningState;

// An edit outside a folded region, or right at its first character, moves the fold along. One
// inside it unfolds it, and one that takes a bracket away makes the region pair up anew, unfolded.
TEST(Outlining, FoldsStayWhileTheirTextMoves) {
    struct Case {
        int32_t offset, length;
        std::u16string_view inserted, expected;
    };
    const Case cases[] = {
        {0, 0, u"xx", u"{}*(3-9 {}(5-7))"},  // before
        {1, 0, u"x", u"{}*(2-8 {}(4-6))"},   // at its first character
        {2, 0, u"x", u"{}(1-8 {}(4-6))"},    // inside
        {7, 0, u"}", u"{}*(1-7 {}(3-5))"},   // behind
        {6, 1, u"", u"{}(1-8 {}(3-5))"},     // its end goes: the next one takes its place
        {0, 2, u"", u"{}(1-3)"},             // its start goes
        {0, 8, u"", u""},
        {3, 2, u"", u"{}(1-5)"},
        {2, 0, u"}", u"{}(1-3) {}(4-6)"},
    };
    for (const Case& each : cases) {
        OutliningFixture fixture(u"a{b{}c}d}");
        // Offset 2 is in the outer region 1-7 but before the inner one at 3, so the outer one
        // folds. The last bracket of the text has no partner and serves as the next end when the
        // one at 6 is deleted.
        fixture.Outlining().ToggleOutliningExpansion(fixture.OffsetOf(2));
        EXPECT_EQ(fixture.Regions(), u"{}*(1-7 {}(3-5))");
        fixture.Replace(each.offset, each.length, each.inserted);
        EXPECT_EQ(base::ToUtf8(fixture.Regions()), base::ToUtf8(each.expected)) << each.offset << ", " << each.length;
    }
}

TEST(Outlining, FoldsAndUnfoldsByRule) {
    OutliningFixture fixture(u"{ [] () { () } }");
    auto& outlining = fixture.Outlining();
    EXPECT_EQ(fixture.Regions(), u"{}(0-16 []*(2-4) ()(5-7) {}(8-14 ()(10-12)))") << "folded by default";
    // As long as something is folded, this unfolds all. The [] region is folded by default, so the
    // first call unfolds; the later one, after everything was expanded, folds all.
    outlining.ToggleAllOutliningExpansion();
    EXPECT_EQ(fixture.Regions(), u"{}(0-16 [](2-4) ()(5-7) {}(8-14 ()(10-12)))");
    // Folds the () regions, whose definition marks them as implementations, and leaves the others
    // open.
    outlining.CollapseToDefinitions();
    EXPECT_EQ(fixture.Regions(), u"{}(0-16 [](2-4) ()*(5-7) {}(8-14 ()*(10-12)))");
    outlining.ExpandAllOutlining();
    outlining.ToggleAllOutliningExpansion();
    EXPECT_EQ(fixture.Regions(), u"{}*(0-16 []*(2-4) ()*(5-7) {}*(8-14 ()*(10-12)))");
    // Offset 11 lies in 10-12, 8-14 and 0-16, and all three must open for it to be seen. The
    // folded neighbours 2-4 and 5-7 stay as they are.
    outlining.EnsureExpanded(fixture.OffsetOf(11));
    EXPECT_EQ(fixture.Regions(), u"{}(0-16 []*(2-4) ()*(5-7) {}(8-14 ()(10-12)))");
    outlining.ApplyDefaultOutliningExpansion();
    EXPECT_EQ(fixture.Regions(), u"{}(0-16 []*(2-4) ()(5-7) {}(8-14 ()(10-12)))");
    // Right behind a region, that one is meant.
    outlining.ToggleOutliningExpansion(fixture.OffsetOf(14));
    EXPECT_EQ(fixture.Regions(), u"{}(0-16 []*(2-4) ()(5-7) {}*(8-14 ()(10-12)))");
}

TEST(Outlining, EachOperationTellsOnce) {
    OutliningFixture fixture(u"{}..{}..{}");
    std::vector<std::u16string> told;
    auto& outlining = fixture.Outlining();
    auto subscription = outlining.TagsChanged().Subscribe(
        [&](auto&, const auto& arguments) { told.push_back(arguments.snapshotRange.TextRange().ToString()); });
    // Three regions fold, yet there is one event, whose range reaches from the start of the first
    // to the end of the last.
    outlining.ToggleAllOutliningExpansion();
    ASSERT_EQ(told.size(), 1u);
    EXPECT_EQ(told[0], text::TextRange(0, 10).ToString());
    fixture.Replace(3, 0, u"x");
    EXPECT_EQ(told.size(), 1u) << "nothing was folded or unfolded";
    // Offset 1 is inside the folded region 0-2, so this edit unfolds it and is told, unlike the
    // one at 3 between two regions.
    fixture.Replace(1, 0, u"x");
    EXPECT_EQ(told.size(), 2u);
}

/// Each line moves on before the parser has found its region again, and undo takes all of it back at once or step by step.
TEST(Outlining, FoldsGoWithLinesThatMove) {
    class LateOutliner final : public Object, public IOutliner {
    public:
        // The source reads brackets as usual, but regions are renewed only when parse data
        // arrives. So the test decides when, and an empty data object is enough as a signal.
        AutomaticOutliningUpdateTrigger UpdateTrigger() const override {
            return AutomaticOutliningUpdateTrigger::ParseDataChanged;
        }
        Ref<IOutliningSource> GetOutliningSource(const Ref<text::TextSnapshot>& snapshot) const override {
            return Make<BracketSource>(snapshot);
        }
    };
    class NoData final : public Object, public text::parsing::IParseData {};
    for (bool isMerged : {false, true}) {
        OutliningFixture fixture(u"{x}\nb\nc", Make<LateOutliner>());
        auto parse = [&] { fixture.document->SetParseData(Make<NoData>()); };
        auto moveDown = [&](int32_t start) {
            auto change = fixture.document->CreateTextChange(text::TextChangeTypes::MoveSelectedLinesDown,
                                                             {.canMergeIntoPreviousChange = isMerged && start > 0});
            // Inserting first lets start + 5 count in the old text, behind the next line. In
            // "{x}\nb\nc" with start 0, the copy goes in behind b, and deleting the first 4
            // characters then brings it to 2.
            change->InsertText(start + 5, u"\n{x}");
            change->DeleteText(start, 4);
            // The range counts in the text before the change and the target in the text after it.
            // This is what ties the copy to the deleted original, so that the fold can go along.
            change->AddMovedText({start, start + 3}, start + 2);
            change->Apply();
        };
        parse();
        fixture.Outlining().ToggleAllOutliningExpansion();
        // Both moves happen before the parser reports again, so the fold must be carried from 0-3
        // over 2-5 to 4-7 without regions in between.
        moveDown(0);
        moveDown(2);
        parse();
        EXPECT_EQ(fixture.Regions(), u"{}*(4-7)") << isMerged;
        // Undoes until nothing is left: one step if the second move was merged into the first, two
        // if not.
        while (fixture.document->UndoHistory().Undo()) {
        }
        parse();
        EXPECT_EQ(fixture.Regions(), u"{}*(0-3)") << isMerged;
    }
}

TEST(Outlining, FoldsOutliveTheirTextWhenItIsReadAgain) {
    std::u16string text;
    for (int i = 0; i < 300; ++i) text += u"{a}\n";
    OutliningFixture fixture(text);
    auto folded = [&] {
        std::vector<int> indices;
        for (int i = 0; i < fixture.Outlining().RootNode().Count(); ++i)
            if (fixture.Outlining().RootNode()[i]->IsCollapsed()) indices.push_back(i);
        return indices;
    };
    for (int i : {2, 290}) fixture.Outlining().RootNode()[i]->SetIsCollapsed(true);
    // Offset 400 is behind the first 100 regions of 4 characters each. The new region gets index
    // 100, so fold 2 keeps its index and 290 becomes 291, although the text was set as a whole.
    fixture.document->SetText(text.substr(0, 400) + u"x{b}y" + text.substr(400));
    EXPECT_EQ(folded(), (std::vector{2, 291}));

    // A change in very many places
    auto change = fixture.document->CreateTextChange(text::TextChangeTypes::Typing);
    // From the last line up, so that offsets taken from the unchanged snapshot still hold in the
    // growing change. There are 301 lines, as the text ends with a line break.
    for (int i = 300; i >= 0; --i) change->InsertText(fixture.document->CurrentSnapshot()->Lines()[i].StartOffset(), u"\t");
    change->Apply();
    EXPECT_EQ(folded(), (std::vector{2, 291}));
}

TEST(Outlining, RegionsTellTheirLinesApart) {
    OutliningFixture fixture(u"a\n{\nb{\nc}\n}{}\nd\n");
    // One entry for each line. A line is top level if no region is open where it begins, and open
    // if one still is where it ends. The fifth, "}{}", ends the outer region and has a whole one,
    // so it is neither.
    const State expected[] = {State::IsTopLevel,
                              State::IsTopLevel | State::HasExpandedNodeStart | State::IsOpen,
                              State::HasExpandedNodeStart | State::IsOpen,
                              State::IsOpen | State::HasExpandedNodeEnd,
                              State::HasExpandedNodeStart | State::HasExpandedNodeEnd,
                              State::IsTopLevel,
                              State::IsTopLevel};
    for (const auto& line : fixture.document->CurrentSnapshot()->Lines()) {
        text::TextSnapshotRange range(line.Snapshot(), line.TextRangeIncludingLineTerminator());
        EXPECT_EQ(static_cast<int>(fixture.Outlining().GetOutliningState(range)), static_cast<int>(expected[line.Index()]))
            << "line " << line.Index();
    }
    // The regions starting at 2 and 5. Once the outer one is folded, the inner one is hidden in it
    // and no longer listed.
    auto starting = fixture.Outlining().GetStartingNodes(fixture.RangeOf(0, 9));
    ASSERT_EQ(starting.size(), 2u);
    starting[0].SetIsCollapsed(true);
    EXPECT_EQ(fixture.Outlining().GetStartingNodes(fixture.RangeOf(0, 9)).size(), 1u);
    EXPECT_TRUE(Has(fixture.Outlining().GetOutliningState(fixture.RangeOf(2, 4)), State::HasCollapsedNode));
}

TEST(Outlining, UsersHideWhatTheyLike) {
    OutliningFixture fixture(u"0123456789");
    auto& outlining = fixture.Outlining();
    outlining.AddManualNode(fixture.RangeOf(2, 4));
    EXPECT_EQ(fixture.Regions(), u"") << "not in the automatic mode";
    outlining.SetActiveMode(OutliningMode::Manual);
    outlining.AddManualNode(fixture.RangeOf(2, 4));
    // Added regions are folded from the start. The next one, 1-8, surrounds both existing ones and
    // takes them in as children.
    outlining.AddManualNode(fixture.RangeOf(5, 7));
    outlining.AddManualNode(fixture.RangeOf(1, 8));
    EXPECT_EQ(fixture.Regions(), u"UserDefined*(1-8 UserDefined*(2-4) UserDefined*(5-7))");
    // 3-6 would cross 2-4 and 5-7, so both make way; it lies wholly in 1-8, which stays.
    outlining.AddManualNode(fixture.RangeOf(3, 6));
    EXPECT_EQ(fixture.Regions(), u"UserDefined*(1-8 UserDefined*(3-6))") << "those that it would cut have gone";
    // Deletes characters 5 and 6, and with them the last one of 3-6. The outer region shrinks to
    // 1-6 and unfolds, since the edit was inside it.
    fixture.Replace(5, 2, u"");
    EXPECT_EQ(fixture.Regions(), u"UserDefined(1-6)") << "one that lost its end is no region any more";
    outlining.RemoveManualNode(fixture.OffsetOf(6));
    EXPECT_EQ(fixture.Regions(), u"");
    // The mode set on the document reaches the manager as well.
    fixture.document->SetOutliningMode(OutliningMode::None);
    EXPECT_EQ(outlining.ActiveMode(), OutliningMode::None);
}

TEST(Outlining, HandlesOutliveTheirRegions) {
    OutliningFixture fixture(u"{{}}");
    // Copies of the handles, which go on being used after their regions are gone. They must then
    // report a deleted range, no parent and no children, and ignore folding.
    auto outer = *fixture.Outlining().RootNode()[0];
    auto inner = *outer[0];
    EXPECT_EQ(inner.ParentNode(), outer);
    EXPECT_EQ(fixture.Outlining().RootNode().FindNodeRecursive(2), inner);
    // An index past the last child gives an empty result and does not throw.
    EXPECT_FALSE(outer[1]);
    fixture.document->SetText(u"");
    EXPECT_TRUE(inner.SnapshotRange().IsDeleted());
    EXPECT_FALSE(inner.ParentNode());
    EXPECT_EQ(outer.Count(), 0);
    inner.SetIsCollapsed(true);
    fixture.document.reset();
    EXPECT_TRUE(inner.SnapshotRange().IsDeleted());
}

// Languages with a parser

struct RangeData : Object, text::parsing::IParseData {
    // The ranges belong to this snapshot, which may be older than the text of the document.
    explicit RangeData(Ref<text::TextSnapshot> snapshot) : snapshot(std::move(snapshot)) {}
    Ref<text::TextSnapshot> snapshot;
    std::vector<text::TextRange> ranges;
};

class RangeSource final : public RangeOutliningSourceBase {
public:
    explicit RangeSource(const RangeData& data) : RangeOutliningSourceBase(data.snapshot) {
        for (const auto& range : data.ranges) AddNode(range, BracketSource::Definition(0));
    }
};

class RangeOutliner final : public Object, public IOutliner {
public:
    AutomaticOutliningUpdateTrigger UpdateTrigger() const override {
        return AutomaticOutliningUpdateTrigger::ParseDataChanged;
    }
    Ref<IOutliningSource> GetOutliningSource(const Ref<text::TextSnapshot>& snapshot) const override {
        auto document = base::As<text::CodeDocument>(snapshot->Document());
        // It may have been closed while this waits in the background.
        auto data = document ? base::As<RangeData>(document->ParseData()) : nullptr;
        if (!data) return nullptr;
        auto source = Make<RangeSource>(*data);
        // Carries the parser's ranges over the edits made since. With 3 characters inserted at 55,
        // a parsed 60-70 becomes 63-73 while 5-10 stays.
        source->TranslateTo(snapshot);
        return source;
    }
};

TEST(Outlining, FollowsAParser) {
    OutliningFixture fixture(std::u16string(200, u'x'), Make<RangeOutliner>());
    auto parse = [&](const Ref<text::TextSnapshot>& snapshot, std::vector<text::TextRange> ranges) {
        auto data = Make<RangeData>(snapshot);
        data->ranges = std::move(ranges);
        fixture.document->SetParseData(data);
        return fixture.Regions();
    };
    auto former = fixture.document->CurrentSnapshot();
    // Of two that start together, the larger one is there.
    EXPECT_EQ(parse(former, {{0, 50}, {0, 20}, {60, 70}, {60, 90}}), u"{}(0-50) {}(60-90)");
    // A region of one character is none. Where one starts, no other ends; two may end together.
    EXPECT_EQ(parse(former, {{0, 50}, {10, 50}, {20, 21}, {49, 60}, {60, 70}}), u"{}(0-50 {}(10-50)) {}(60-70)");
    // Folds 60-70. The insertion at 55 lies between the regions and so moves it without unfolding
    // it.
    fixture.Outlining().RootNode()[1]->SetIsCollapsed(true);
    fixture.Replace(55, 0, u"abc");
    EXPECT_EQ(fixture.Regions(), u"{}(0-50 {}(10-50)) {}*(63-73)");
    // The parser has read the text as it was before.
    EXPECT_EQ(parse(former, {{5, 10}, {60, 70}}), u"{}(5-10) {}*(63-73)");

    std::vector<text::TextRange> deep;
    // Sixty ranges, each one character narrower on both sides: 0-150, 1-149 and so on to 59-91.
    // The tree takes 51 levels and leaves out the innermost nine, but 160-170 behind them must
    // still arrive.
    for (int i = 0; i < 60; ++i) deep.emplace_back(i, 150 - i);
    deep.emplace_back(160, 170);
    parse(fixture.document->CurrentSnapshot(), deep);
    int depth = 0;
    auto node = fixture.Outlining().RootNode();
    for (; node.Count() > 0; ++depth) node = *node[0];
    EXPECT_EQ(depth, 51);
    EXPECT_EQ(fixture.Outlining().RootNode()[0]->SnapshotRange().EndOffset(), 150);
    EXPECT_EQ(fixture.Outlining().RootNode().Count(), 2);
}

/// A comment or a string above them is open for a while.
TEST(Outlining, FoldsComeBackWithTheirRegions) {
    OutliningFixture fixture(std::u16string(200, u'x'), Make<RangeOutliner>());
    auto parse = [&](std::vector<text::TextRange> ranges) {
        auto data = Make<RangeData>(fixture.document->CurrentSnapshot());
        data->ranges = std::move(ranges);
        fixture.document->SetParseData(data);
        return fixture.Regions();
    };
    parse({{10, 50}, {20, 30}, {60, 90}, {100, 110}});
    // Folds 100-110, 60-90 and the inner 20-30, while 10-50 stays open, so that both states can be
    // told apart later.
    fixture.Outlining().RootNode()[2]->SetIsCollapsed(true);
    fixture.Outlining().RootNode()[1]->SetIsCollapsed(true);
    (*fixture.Outlining().RootNode()[0])[0]->SetIsCollapsed(true);
    // The two characters move all regions by 2, and the empty result then removes them. The folds
    // have to be remembered without a region to hold them.
    fixture.Replace(0, 0, u"/*");
    EXPECT_EQ(parse({}), u"");
    // Whoever edits text wants to see it.
    fixture.Replace(107, 0, u"y");
    parse({});
    // Moves the text by 2 again, so 60-90 comes back as 64-94. The region that began at 100 now
    // covers 104-115, one longer, and stays open because the y was typed into it while it was
    // gone.
    fixture.Replace(2, 0, u"*/");
    EXPECT_EQ(parse({{14, 54}, {24, 34}, {64, 94}, {104, 115}}), u"{}(14-54 {}*(24-34)) {}*(64-94) {}(104-115)");
    // It has come back, and the user is free to unfold it.
    fixture.Outlining().ExpandAllOutlining();
    EXPECT_EQ(parse({{64, 94}}), u"{}(64-94)");
}

// Unlike the plain data, this also tells which snapshot was parsed, so a result for an older text
// can be recognised.
struct CheckedRangeData final : RangeData, text::parsing::IParseErrorProvider {
    using RangeData::RangeData;
    const std::vector<text::parsing::ParseError>& Errors() const override { return errors; }
    Ref<text::TextSnapshot> Snapshot() const override { return snapshot; }
    std::vector<text::parsing::ParseError> errors;
};

TEST(Outlining, FoldsWaitForAParserThatIsLate) {
    OutliningFixture fixture(std::u16string(100, u'x'), Make<RangeOutliner>());
    auto parse = [&](const Ref<text::TextSnapshot>& snapshot) {
        auto data = Make<CheckedRangeData>(snapshot);
        data->ranges = {{10, 50}, {60, 90}};
        fixture.document->SetParseData(data);
    };
    auto former = fixture.document->CurrentSnapshot();
    parse(former);
    fixture.Outlining().RootNode()[1]->SetIsCollapsed(true);
    fixture.document->SetText(std::u16string(100, u'x') + u"y");
    // A late result for the text before it was replaced. It comes ahead of the one for the current
    // text and must not use up the remembered fold.
    parse(former);
    parse(fixture.document->CurrentSnapshot());
    EXPECT_EQ(fixture.Regions(), u"{}(10-50) {}*(60-90)");
}

TEST(Outlining, FollowsOutlinersThatComeLate) {
    OutliningFixture fixture(u"{a}", nullptr);
    EXPECT_EQ(fixture.Regions(), u"");
    // The document already has this language, so its regions must appear when the service is
    // registered, without an edit, and go when it is removed.
    fixture.language->RegisterService<IOutliner>(Make<BracketOutliner>());
    EXPECT_EQ(fixture.Regions(), u"{}(0-3)");
    fixture.language->UnregisterService<IOutliner>();
    EXPECT_EQ(fixture.Regions(), u"");
}

TEST(Outlining, FoldsStayWhenAnotherProgramWritesTheFile) {
    OutliningFixture fixture(u"{a}\n{b}\n{c}");
    for (int i : {0, 1}) fixture.Outlining().RootNode()[i]->SetIsCollapsed(true);
    // "{b}" is found again as the longer 8-20 and stays folded, although its content differs.
    // Typing inside a region would have unfolded it.
    fixture.document->ReloadText(text::StringTree(u"new\n{a}\n{b and more}\n{c}"));
    EXPECT_EQ(fixture.Regions(), u"{}*(4-7) {}*(8-20) {}(21-24)");
    fixture.document->UndoHistory().Undo();
    EXPECT_EQ(fixture.Regions(), u"{}*(0-3) {}*(4-7) {}(8-11)");
}

/// The parser is slower than somebody who types at very many places.
TEST(Outlining, FoldsOutliveSeveralChangesBeforeTheRegionsAreThereAgain) {
    OutliningFixture fixture(std::u16string(600, u'x'), Make<RangeOutliner>());
    auto data = Make<RangeData>(fixture.document->CurrentSnapshot());
    data->ranges = {{100, 110}, {200, 210}};
    fixture.document->SetParseData(data);
    fixture.Outlining().RootNode()[1]->SetIsCollapsed(true);
    for (int typed = 0; typed < 2; ++typed) {
        auto change = fixture.document->CreateTextChange(text::TextChangeTypes::Typing);
        // From the back, so that earlier offsets stay valid. All 300 places are behind both
        // regions, so these changes must not move them.
        for (int i = 300; i > 0; --i) change->InsertText(300 + i, u"y");
        change->Apply();
    }
    // Moves both regions by -10, which shows in the expected 90-100 and 190-200.
    fixture.Replace(0, 10, u"");
    // The result is still one for the first snapshot, so its ranges have to pass through all three
    // changes.
    auto parsed = Make<RangeData>(data->snapshot);
    parsed->ranges = data->ranges;
    fixture.document->SetParseData(parsed);
    EXPECT_EQ(fixture.Regions(), u"{}(90-100) {}*(190-200)");
}

/// A parser delivers on its thread while the user types, folds and looks at the regions.
TEST(Outlining, ParsersAndUsersDoNotWaitForEachOther) {
    constexpr int RegionCount = 2000;
    OutliningFixture fixture(std::u16string(RegionCount * 10, u'x'), Make<RangeOutliner>());
    auto data = Make<RangeData>(fixture.document->CurrentSnapshot());
    // Regions of 8 characters with gaps of 2, so neighbours never touch.
    for (int i = 0; i < RegionCount; ++i) data->ranges.emplace_back(i * 10, i * 10 + 8);
    fixture.document->SetParseData(data);
    std::atomic<bool> isDone = false;
    // The thread holds its own reference to the document. It reads data without a lock, so data
    // must not change once the thread has started.
    std::thread parser([&, document = fixture.document] {
        while (!isDone) {
            auto copy = Make<RangeData>(data->snapshot);
            copy->ranges = data->ranges;
            document->SetParseData(copy);
        }
    });
    auto& outlining = fixture.Outlining();
    // The loop below folds and unfolds indices under 300, so this fold has to survive purely by
    // being carried through the edits and deliveries.
    outlining.RootNode()[RegionCount - 1]->SetIsCollapsed(true);
    for (int i = 0; i < 300; ++i) {
        fixture.Replace(0, 0, u"y");
        outlining.GetOutliningState(fixture.RangeOf(i * 50, i * 50 + 50));
        for (const auto& node : outlining.GetStartingNodes(fixture.RangeOf(i * 50, i * 50 + 50))) node.SnapshotRange();
        // Multiples of 20 fold and the other multiples of 10 unfold, while the parser keeps
        // replacing the regions.
        if (i % 10 == 0) outlining.RootNode()[i]->SetIsCollapsed(i % 20 == 0);
    }
    // The thread must be joined before it goes out of scope, or the program is terminated. So
    // nothing above may leave the test early, as a failing ASSERT would.
    isDone = true;
    parser.join();
    EXPECT_EQ(outlining.RootNode().Count(), RegionCount);
    EXPECT_TRUE(outlining.RootNode()[RegionCount - 1]->IsCollapsed());
    // Region 1 began at 10, and 300 characters were inserted in front of it.
    EXPECT_EQ(outlining.RootNode()[1]->SnapshotRange().StartOffset(), 310);
}

class BrokenSource final : public Object, public IOutliningSource {
public:
    // Starts a region without a definition and names its own offset as the next, so it never gets
    // on.
    OutliningAnswer GetNodeAction(int32_t offset) override { return {OutliningNodeAction::Start, nullptr, -1, offset}; }
};

TEST(Outlining, RefusesWhatMakesNoSense) {
    EXPECT_THROW(OutliningNodeDefinition(u""), base::ArgumentNullException);
    OutliningTree tree(10);
    BrokenSource source;
    auto actions = OutliningActions::Collect(source, {0, 10}, 1);
    EXPECT_THROW(OutliningScan::Run(tree, actions, {{0, 10}}), base::InvalidOperationException);
    OutliningTreeWalker walker(tree);
    walker.AddOpenNode(BracketSource::Definition(0), 3);
    // The region was opened at 3, so closing it there would leave it without a single character.
    EXPECT_THROW(walker.CloseNode(3), base::ArgumentOutOfRangeException);
}

}  // namespace
}  // namespace veltramond::editor
