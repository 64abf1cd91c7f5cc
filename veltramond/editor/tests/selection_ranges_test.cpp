/*
 * Checks how a selection of several ranges is kept, first on the bare collection and then through
 * a whole editor. The two table tests fill an EditorViewSelectionRangeCollection, change it, and
 * compare its ranges and primary index through ExpectRanges. The other tests work on the selection
 * of a TypingFixture, whose text marks the caret with '|', and look at change events, offsets
 * within a character and the conversion between positions and offsets.
 */
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/selection/editor_view_selection_range_collection.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using text::TextPositionRange;

/// A range on line 0; backwards when the end is the smaller one.
TextPositionRange Range(int32_t start, int32_t end) {
    // The order is start line, start character, end line, end character.
    return {0, start, 0, end};
}
TextPositionRange Caret(int32_t character) {
    return Range(character, character);
}

struct Expected {
    std::vector<TextPositionRange> ranges;
    int32_t primaryIndex;
};

void ExpectRanges(const EditorViewSelectionRangeCollection& found, const Expected& expected) {
    EXPECT_EQ(std::vector<TextPositionRange>(found.begin(), found.end()), expected.ranges);
    EXPECT_EQ(found.PrimaryIndex(), expected.primaryIndex);
}

// Ranges that overlap or touch become one: Range(3, 5) added to Range(1, 3) gives Range(1, 5).
// With toggling, a range that is already there is taken out, whichever way it runs, so Range(3, 1)
// removes Range(1, 3). The only range stays even then. A toggled caret inside a range takes the
// place of that range, as Caret(2) does with Range(1, 3).
TEST(SelectionRanges, AddingJoinsOrToggles) {
    struct {
        std::vector<TextPositionRange> before;
        int32_t primaryIndex;
        TextPositionRange added;
        // The answer is what Add returns: false in the rows where the range was taken out, true in
        // the others.
        bool makesPrimary, toggles, answer;
        // The primary index follows its range, not its number. Caret(1) lands before Caret(3) and
        // pushes the primary index from 0 to 1, unless the new caret is made primary itself.
        Expected after;
    } cases[] = {
        {{Caret(3)}, 0, Caret(3), true, false, true, {{Caret(3)}, 0}},
        {{Caret(3)}, 0, Caret(3), true, true, true, {{Caret(3)}, 0}},
        {{Caret(3)}, 0, Caret(1), false, false, true, {{Caret(1), Caret(3)}, 1}},
        {{Caret(3)}, 0, Caret(1), true, false, true, {{Caret(1), Caret(3)}, 0}},
        {{Range(1, 3), Caret(9)}, 1, Range(3, 5), false, false, true, {{Range(1, 5), Caret(9)}, 1}},
        {{Range(1, 3), Range(5, 7)}, 0, Range(2, 6), false, false, true, {{Range(1, 7)}, 0}},
        {{Range(1, 3), Range(5, 7)}, 1, Range(3, 1), true, true, false, {{Range(5, 7)}, 0}},
        {{Range(1, 3), Range(5, 7)}, 0, Range(1, 3), true, true, false, {{Range(5, 7)}, 0}},
        {{Range(1, 3), Range(5, 7)}, 0, Caret(2), true, true, true, {{Caret(2), Range(5, 7)}, 0}},
        {{Range(1, 3), Range(5, 7)}, 0, Range(0, 9), false, true, true, {{Range(0, 9)}, 0}},
    };
    for (const auto& each : cases) {
        EditorViewSelectionRangeCollection ranges;
        ranges.ReplaceAll(each.before, each.primaryIndex);
        EXPECT_EQ(ranges.Add(each.added, each.makesPrimary, each.toggles), each.answer);
        ExpectRanges(ranges, each.after);
    }
}

TEST(SelectionRanges, ReplacingSortsAndJoins) {
    struct {
        std::vector<TextPositionRange> ranges;
        // Without an index, the last range of a new collection is the primary one. An index
        // outside the ranges goes to the nearest valid one: with two carets, 10 becomes 1 and -3
        // becomes 0. The index counts in the order given, before sorting, so index 0 of carets 3,
        // 1, 2 ends up as 2.
        std::optional<int32_t> primaryIndex;
        Expected after;
    } cases[] = {
        {{}, {}, {{Caret(0)}, 0}},
        {{Range(0, 3), Range(2, 5), Range(4, 6)}, {}, {{Range(0, 6)}, 0}},
        {{Caret(1), Caret(2), Caret(3)}, {}, {{Caret(1), Caret(2), Caret(3)}, 2}},
        {{Caret(3), Caret(1), Caret(2)}, 0, {{Caret(1), Caret(2), Caret(3)}, 2}},
        {{Caret(1), Caret(2)}, 10, {{Caret(1), Caret(2)}, 1}},
        {{Caret(1), Caret(2)}, -3, {{Caret(1), Caret(2)}, 0}},
        // The primary caret stays at its end.
        {{Range(0, 3), Range(5, 2)}, 1, {{Range(5, 0)}, 0}},
        {{Range(0, 3), Range(5, 2)}, 0, {{Range(0, 5)}, 0}},
        {{Caret(0), Caret(0), Caret(4)}, 2, {{Caret(0), Caret(4)}, 1}},
    };
    for (const auto& each : cases) {
        EditorViewSelectionRangeCollection ranges;
        ranges.ReplaceAll(each.ranges, each.primaryIndex);
        ExpectRanges(ranges, each.after);
    }

    // Moved in place, the carets keep their columns.
    EditorViewSelectionRangeCollection ranges;
    ranges.ReplaceAll({Caret(1), Caret(2)}, 0);
    // Three locations don't fit two ranges, so none are kept.
    ranges.SetPreferredHorizontalLocations({10, 20, 30});
    EXPECT_TRUE(ranges.PreferredHorizontalLocations().empty());
    ranges.SetPreferredHorizontalLocations({10, 20});
    // The count of ranges is the same as before, so both the columns and the primary index 0
    // remain, though no index is given. One caret instead of two drops the columns below.
    ranges.ReplaceAll({Caret(3), Caret(4)});
    EXPECT_EQ(ranges.PreferredHorizontalLocations(), std::vector<double>({10, 20}));
    EXPECT_EQ(ranges.PrimaryIndex(), 0);
    ranges.ReplaceAll({Caret(3)});
    EXPECT_TRUE(ranges.PreferredHorizontalLocations().empty());
}

TEST(Selection, TellsOnceOfEachBatch) {
    TypingFixture editor(u"a\U0001F600b\nabc|");
    auto& selection = editor.Selection();
    std::vector<std::pair<text::TextPosition, text::TextPosition>> heard;
    // The former caret comes from the arguments, the new one from the selection itself, which must
    // already be up to date when the event is raised.
    auto listening = editor.View().SelectionChanged().Subscribe([&](EditorView&, const auto& arguments) {
        heard.emplace_back(arguments.PreviousCaretPosition(), selection.CaretPosition());
    });
    // Selecting what is already selected is no change and raises nothing.
    selection.SelectRange(selection.TextRange());
    selection.SelectRange(selection.PositionRange(), SelectionModes::ContinuousStream);
    EXPECT_EQ(heard.size(), 0u);
    {
        // Batches nest: the event waits until the outer one ends with the block. The three caret
        // moves are then told as one, from the caret before the batch to offset 1, without the
        // steps between.
        auto outer = selection.CreateBatch();
        selection.SetCaretOffset(0);
        auto inner = selection.CreateBatch();
        selection.SetCaretOffset(100);
        selection.SetCaretOffset(1);
    }
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].first, text::TextPosition(1, 3));
    EXPECT_EQ(heard[0].second, text::TextPosition(0, 1));
    { auto forced = selection.CreateBatch(EditorViewSelectionBatchOptions::ForceSelectionChangedEvent); }
    EXPECT_EQ(heard.size(), 2u);

    // No end within a character
    selection.SelectRange(text::TextRange(2, 0));
    EXPECT_EQ(selection.TextRange(), text::TextRange(3, 0));
    selection.SelectRanges({{0, 0, 0, 2}, {1, 0, 1, 1}});
    EXPECT_EQ(selection.Ranges()[0].endPosition.character, 3);

    EXPECT_THROW(selection.SelectRange(text::TextRange(0), SelectionModes::All), base::ArgumentException);
    EXPECT_THROW(selection.SelectRanges({}), base::ArgumentOutOfRangeException);
    EXPECT_THROW(selection.GetTextRanges(0), base::ArgumentOutOfRangeException);
}

TEST(Selection, KnowsWhatItHolds) {
    TypingFixture editor(u"abcdef\na\nabcdef");
    auto& selection = editor.Selection();
    selection.SelectRanges({{0, 3, 0, 1}, {2, 4, 2, 2}});
    EXPECT_EQ(selection.GetTextRanges(), std::vector<text::TextRange>({{1, 3}, {11, 13}}));
    EXPECT_TRUE(selection.Contains({0, 1}));
    // The end of a range doesn't belong to it.
    EXPECT_FALSE(selection.Contains({0, 3}));
    selection.SelectRange(text::TextRange(3, 1));
    EXPECT_EQ(selection.GetTextRanges(), std::vector<text::TextRange>({{3, 1}}));

    editor.SelectBlock({0, 4}, {2, 2});
    // The block covers columns 2 to 4 of three lines. The middle line has a single letter, so its
    // part is an empty range at the line's end, offset 8, and contains nothing.
    EXPECT_EQ(selection.GetTextRanges(), std::vector<text::TextRange>({{2, 4}, {8, 8}, {11, 13}}));
    EXPECT_TRUE(selection.Contains({2, 3}));
    EXPECT_FALSE(selection.Contains({0, 5}));
    EXPECT_FALSE(selection.Contains({1, 0}));
    editor.Document().SetIsReadOnly(true);
    EXPECT_TRUE(selection.IsReadOnly());
}

}  // namespace
}  // namespace veltramond::editor
