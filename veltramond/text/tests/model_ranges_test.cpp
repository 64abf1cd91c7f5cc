/*
 * Checks how positions, ranges and offsets compare, meet and follow a document through its
 * changes. The tracking tests take a snapshot, change the document and translate from one snapshot
 * to the other, with the modes deciding what happens at the edges and to deleted text. Expected
 * values come from tables or, for random changes, from going through the operations one by one or
 * from words that must stay under their marks. The last tests cover collections of ranges: how
 * they are merged, inverted and searched.
 */
#include "veltramond/base/errors.h"
#include "veltramond/text/model/normalized_text_snapshot_range_collection.h"
#include "veltramond/text/model/undo_history.h"
#include "veltramond/text/tests/model_fixture.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::text {
namespace {

using Modes = TextRangeTrackingModes;

TEST(TextPositions, CompareWithoutAffinity) {
    TextPosition far{2, 5, true};
    TextPosition near{2, 5};
    EXPECT_EQ(far, near);
    EXPECT_FALSE(far < near);
    EXPECT_LT(near, (TextPosition{3, 0}));
    EXPECT_TRUE(TextPosition::Empty.IsEmpty());
    EXPECT_FALSE((TextPosition{-1, 0}).IsEmpty());
    // Given from end to start. Contains sorts the ends first, so {0, 2} is in and {1, 4} is not,
    // while ToString keeps the order as given.
    TextPositionRange backward(1, 4, 0, 2);
    EXPECT_EQ(backward.FirstPosition(), (TextPosition{0, 2}));
    EXPECT_EQ(backward.Lines(), 2);
    EXPECT_TRUE(backward.Contains({0, 2}));
    EXPECT_FALSE(backward.Contains({1, 4}));
    EXPECT_EQ(backward.ToString(), u"{StartPosition={Line=1,Character=4},EndPosition={Line=0,Character=2}}");
}

TEST(TextRanges, TellHowTheyMeet) {
    // An empty range contains nothing, since its end is outside, but it does touch its own offset.
    TextRange empty(5);
    EXPECT_FALSE(empty.Contains(5));
    EXPECT_TRUE(empty.IntersectsWith(5));
    TextRange backward(10, 3);
    // Length is end minus start, 3 - 10, and so negative for a backward range. Contains sorts the
    // ends first.
    EXPECT_EQ(backward.Length(), -7);
    EXPECT_TRUE(backward.Contains(3));
    EXPECT_FALSE(backward.Contains(10));
    // Ranges that share only an edge intersect, in an empty range, but do not overlap. If they lie
    // apart, Intersect gives Deleted.
    EXPECT_TRUE(TextRange(0, 5).IntersectsWith({5, 8}));
    EXPECT_FALSE(TextRange(0, 5).OverlapsWith({5, 8}));
    EXPECT_EQ(TextRange::Intersect({0, 5}, {5, 8}), TextRange(5));
    EXPECT_EQ(TextRange::Intersect({0, 2}, {3, 4}), TextRange::Deleted);
    EXPECT_EQ(TextRange::Intersect(TextRange::Deleted, {3, 4}), TextRange(3, 4));
    EXPECT_EQ(TextRange::Union({8, 2}, {5, 12}), TextRange(2, 12));
    EXPECT_NE(TextRange(3, 0), TextRange(0, 3));
    // CompareTo does not see the direction, but == does, so a result of 0 does not mean equal.
    EXPECT_EQ(TextRange(3, 0).CompareTo({0, 3}), 0);
    for (bool isIncluded : {false, true}) {
        // The first flag decides whether touching at the start counts, the second whether touching
        // at the end does.
        EXPECT_EQ(TextRange(2, 6).IntersectsWith(TextRange(2), isIncluded, false), isIncluded);
        EXPECT_EQ(TextRange(2, 6).IntersectsWith(TextRange(6), false, isIncluded), isIncluded);
    }
}

TEST(Tracking, MovesRangesAsTheirModesSay) {
    struct Case {
        TextRange range;
        Modes modes;
        int32_t start, deleted, inserted;
        TextRange expected;
    };
    // By default, text inserted at an edge stays outside: 3 characters at 5 push {5, 10} to {8,
    // 13}, and at 10 they leave it alone. Deleting 4 from 3 on takes away 3 to 7, which leaves {3,
    // 6}. Surrounded means that the deletion goes beyond both ends: 3 to 12 does so for {5, 10}, 5
    // to 10 does not. DeleteWhenZeroLength applies even if 4 characters take the place of the
    // text, unless the edges expand and take them in.
    const Case cases[] = {
        {{5, 10}, Modes::Default, 5, 0, 3, {8, 13}},
        {{5, 10}, Modes::Default, 10, 0, 3, {5, 10}},
        {{5, 10}, Modes::Default, 7, 0, 3, {5, 13}},
        {{5, 10}, Modes::ExpandBothEdges, 5, 0, 3, {5, 13}},
        {{5, 10}, Modes::ExpandBothEdges, 10, 0, 3, {5, 13}},
        {{5, 5}, Modes::Default, 5, 0, 3, {8, 8}},
        {{5, 5}, Modes::NegativeWhenZeroLength, 5, 0, 3, {5, 5}},
        {{5, 5}, Modes::ExpandLastEdge, 5, 0, 3, {5, 8}},
        {{5, 10}, Modes::Default, 2, 2, 0, {3, 8}},
        {{5, 10}, Modes::Default, 6, 2, 0, {5, 8}},
        {{5, 10}, Modes::Default, 8, 5, 0, {5, 8}},
        {{5, 10}, Modes::Default, 3, 4, 0, {3, 6}},
        {{5, 10}, Modes::Default, 3, 9, 0, {3, 3}},
        {{5, 10}, Modes::DeleteWhenSurrounded, 3, 9, 0, TextRange::Deleted},
        {{5, 10}, Modes::DeleteWhenSurrounded, 5, 5, 0, {5, 5}},
        {{5, 10}, Modes::DeleteWhenZeroLength, 5, 5, 0, TextRange::Deleted},
        {{5, 10}, Modes::DeleteWhenZeroLength, 5, 5, 4, TextRange::Deleted},
        {{5, 10}, Modes::ExpandBothEdges | Modes::DeleteWhenZeroLength, 5, 5, 4, {5, 9}},
    };
    for (const Case& each : cases) {
        auto document = DocumentOf(u"0123456789abcdef");
        auto before = document->CurrentSnapshot();
        document->ReplaceText(TextChangeTypes::Custom, each.start, each.deleted, std::u16string(each.inserted, u'x'));
        auto moved = TextSnapshotRange(before, each.range).TranslateTo(document->CurrentSnapshot(), each.modes);
        EXPECT_EQ(moved.TextRange(), each.expected)
            << each.range.startOffset << " with modes " << static_cast<int>(each.modes) << " and a change at " << each.start;
    }
}

TEST(Tracking, MovesOffsetsForwardsAndBackwards) {
    auto document = DocumentOf(u"0123456789");
    auto before = document->CurrentSnapshot();
    // Gives "01x6789": 2 to 6 has become 2 to 3, and what follows moves by -3.
    document->ReplaceText(TextChangeTypes::Custom, 2, 4, u"x");
    auto after = document->CurrentSnapshot();
    struct Case {
        int32_t offset, negative, positive;
    };
    // Offsets from 2 to 6, both included, fall together on 2 or, with Positive, on 3, the end of
    // x.
    for (const Case& each : {Case{1, 1, 1}, {2, 2, 3}, {4, 2, 3}, {6, 2, 3}, {9, 6, 6}}) {
        TextSnapshotOffset offset(before, each.offset);
        EXPECT_EQ(offset.TranslateTo(after, TextOffsetTrackingMode::Negative).Offset(), each.negative) << each.offset;
        EXPECT_EQ(offset.TranslateTo(after, TextOffsetTrackingMode::Positive).Offset(), each.positive) << each.offset;
    }
    // On the way back, 2 and 3 are the edges of x and both give 2 or 6, the edges of what it
    // replaced. 4 lies behind it and moves by 3.
    for (const Case& each : {Case{1, 1, 1}, {2, 2, 6}, {3, 2, 6}, {4, 7, 7}}) {
        TextSnapshotOffset offset(after, each.offset);
        EXPECT_EQ(offset.TranslateTo(before, TextOffsetTrackingMode::Negative).Offset(), each.negative) << each.offset;
        EXPECT_EQ(offset.TranslateTo(before, TextOffsetTrackingMode::Positive).Offset(), each.positive) << each.offset;
    }
    auto other = DocumentOf(u"");
    EXPECT_THROW(TextSnapshotOffset(before, 1).TranslateTo(other->CurrentSnapshot(), TextOffsetTrackingMode::Negative),
                 base::ArgumentException);
}

/// Changes of many operations in one direction are translated by their sums. The result must be that of going through them
/// one by one.
TEST(Tracking, SkipsOperationsWithoutLosingAny) {
    unsigned seed = std::random_device()();
    SCOPED_TRACE("seed " + std::to_string(seed));
    std::mt19937 random(seed);
    auto number = [&](int32_t low, int32_t high) { return std::uniform_int_distribution(low, high)(random); };
    for (int round = 0; round < 300; ++round) {
        std::u16string text(120, u'x');
        for (int32_t breaks = number(0, 9); breaks > 0; --breaks) text[number(0, 119)] = u'\n';
        auto document = DocumentOf(text);
        auto original = document->CurrentSnapshot();
        auto change =
            original->CreateTextChange(TextChangeTypes::ReplaceAll, {.offsetDelta = TextChangeOffsetDelta::SequentialOnly});
        // Offsets count in the original text. Even rounds may leave no gap between two operations,
        // so that they touch; odd rounds leave at least one character. A deletion ends at 112 at
        // the latest, within the 120 characters.
        for (int32_t offset = number(0, 6); offset < 110; offset += number(round % 2, 9)) {
            int32_t deleted = number(0, 3);
            change->ReplaceText(offset, deleted, std::u16string(number(0, 4), number(0, 3) ? u'y' : u'\n'));
            offset += deleted;
        }
        ASSERT_TRUE(change->Apply());
        auto changed = document->CurrentSnapshot();
        // From bottom to top
        ASSERT_TRUE(document->UndoHistory().Undo());
        // First goes over the change, whose operations run from top to bottom, and then over its
        // undo, where they run the other way.
        for (const auto& [before, after] : {std::pair(original, changed), {changed, document->CurrentSnapshot()}}) {
            auto operations = before->Version()->Operations();
            for (int check = 0; check < 50; ++check) {
                int32_t start = number(0, before->Length());
                TextRange range(start, number(start, before->Length()));
                auto modes = static_cast<Modes>(number(0, 63));
                TextRange expected = range;
                for (const auto& operation : operations) {
                    TextRange::AdjustForTextChangeOperation(expected, operation, modes);
                }
                ASSERT_EQ(TextRange::Translate(*before->Version(), *after->Version(), range, modes), expected)
                    << range.startOffset << " to " << range.endOffset << " with modes " << static_cast<int>(modes);

                int32_t offset = start;
                // An operation at or behind the offset does not move it, one that deletes up to or
                // past it pulls it to its start, and one wholly in front shifts it. If 3
                // characters at 10 are replaced by 1, then 13 goes to 10 and 20 to 18.
                for (const auto& operation : operations) {
                    if (operation.StartOffset() >= offset) continue;
                    offset =
                        operation.DeletionEndOffset() >= offset ? operation.StartOffset() : offset + operation.LengthDelta();
                }
                ASSERT_EQ(TextSnapshotOffset(before, start).TranslateTo(after, TextOffsetTrackingMode::Negative).Offset(),
                          offset);

                start = offset = number(0, after->Length());
                // The way back takes the operations from last to first. An offset inside inserted
                // text goes to the end of what was deleted: in the same example, 10 goes to 13,
                // and 18 back to 20.
                for (auto operation = operations.rbegin(); operation != operations.rend(); ++operation) {
                    if (offset < operation->StartOffset()) continue;
                    offset = offset < operation->InsertionEndOffset() ? operation->DeletionEndOffset()
                                                                      : offset - operation->LengthDelta();
                }
                ASSERT_EQ(TextSnapshotOffset(after, start).TranslateTo(before, TextOffsetTrackingMode::Positive).Offset(),
                          offset);
            }
        }
    }
}

TEST(Tracking, GoesAlongWithTextThatMoves) {
    auto document = DocumentOf(u"one\ntwo\nthree");
    auto before = document->CurrentSnapshot();
    auto mark = before->Version()->CreateRange({4, 7}, Modes::LineBased | Modes::DeleteWhenSurrounded);
    // "two" and "three" change places.
    auto change = document->CreateTextChange(TextChangeTypes::MoveSelectedLinesDown);
    change->InsertText(4, u"three\n");
    // Offsets count in the text as changed so far: with 6 characters put in at 4, the last
    // "\nthree" starts at 13.
    change->DeleteText(13, 6);
    // Ties a range of the former text to its place in the new one: "three" goes from 8 to 4 and,
    // in the next call, "two" from 4 to 10. Without this, a mark in "three" would count as
    // deleted.
    change->AddMovedText({8, 13}, 4);
    change->AddMovedText({4, 7}, 10);
    ASSERT_TRUE(change->Apply());
    auto after = document->CurrentSnapshot();
    EXPECT_EQ(after->GetText(LineTerminator::Newline), u"one\nthree\ntwo");
    // Made in the old version after the change, so it is translated over a change already there. 9
    // is one character into "three", hence 5.
    auto moved = before->Version()->CreateRange({9, 11}, Modes::DeleteWhenZeroLength);
    EXPECT_EQ(moved.Translate(after).TextRange(), TextRange(5, 7));
    EXPECT_EQ(mark.Translate(after).Text(), u"two");
    EXPECT_EQ(TextSnapshotOffset(after, 5).TranslateTo(before, TextOffsetTrackingMode::Negative).Offset(), 9);
    document->UndoHistory().Undo();
    EXPECT_EQ(mark.Translate(document->CurrentSnapshot()).TextRange(), TextRange(4, 7));
    EXPECT_EQ(moved.Translate(document->CurrentSnapshot()).TextRange(), TextRange(9, 11));
    document->UndoHistory().Redo();
    EXPECT_EQ(moved.Translate(document->CurrentSnapshot()).TextRange(), TextRange(5, 7));
}

/// Lines are moved, and written on and between, in changes that may be merged into one step of undo.
TEST(Tracking, MarksStayWithTheirWordsWhereverTheirLinesGo) {
    const unsigned seed = std::random_device()();
    SCOPED_TRACE("seed " + std::to_string(seed));
    std::mt19937 random(seed);
    auto below = [&random](int32_t limit) { return static_cast<int32_t>(random() % static_cast<unsigned>(limit)); };
    const std::vector<std::u16string> words{u"one", u"two", u"three", u"four", u"five", u"six"};
    auto document = DocumentOf(u"one\ntwo\nthree\nfour\nfive\nsix");
    std::vector<TextVersionRange> marks;
    for (const auto& line : document->CurrentSnapshot()->Lines())
        marks.push_back(document->CurrentSnapshot()->Version()->CreateRange(line.TextRange(), Modes::DeleteWhenSurrounded));

    for (int step = 0; step < 500; ++step) {
        auto lines = document->CurrentSnapshot()->Lines();
        // Never the last line, as moving a line needs one below it to change places with.
        int32_t line = below(lines.Count() - 1);
        TextChangeOptions options{.canMergeIntoPreviousChange = below(2) == 0};
        switch (below(6)) {
            case 0:
            case 1: {
                TextRange moved = lines[line].TextRange();
                int32_t end = lines[line + 1].EndOffset();
                auto change = document->CreateTextChange(TextChangeTypes::MoveSelectedLinesDown, options);
                // The copy goes in behind the next line, so the deletion in front of it can still
                // use the old offsets. In "one\ntwo", "\none" goes in at 7, then 0 to 4 goes out,
                // and "one" starts at 4, which is 7 - 3.
                change->InsertText(end, u"\n" + document->CurrentSnapshot()->GetSubstring(moved));
                change->DeleteText({moved.startOffset, moved.endOffset + 1});
                change->AddMovedText(moved, end - moved.Length());
                ASSERT_TRUE(change->Apply());
                break;
            }
            case 2:
                // Written right where a mark may end; the mark must not take it in.
                document->InsertText(TextChangeTypes::Typing, lines[line].EndOffset(), below(3) ? u"," : u"\n", options);
                break;
            case 3: {
                auto& word = marks[below(static_cast<int32_t>(marks.size()))];
                auto range = word.Translate(document->CurrentSnapshot());
                // Replaces a word by itself. The deletion covers the whole mark, which must still
                // hold the word afterwards.
                document->ReplaceText(TextChangeTypes::AutoCorrect, range.StartOffset(), range.Length(), range.Text(),
                                      options);
                break;
            }
            case 4:
                document->UndoHistory().Undo();
                break;
            default:
                document->UndoHistory().Redo();
        }
        for (size_t index = 0; index < marks.size(); ++index)
            ASSERT_EQ(marks[index].Translate(document->CurrentSnapshot()).Text(), words[index]) << "step " << step;
    }
}

TEST(VersionRanges, FollowTheDocumentForwardsOnly) {
    auto document = DocumentOf(u"one\ntwo\nthree");
    auto before = document->CurrentSnapshot();
    auto word = before->Version()->CreateRange({4, 7});
    // An empty range in the middle of "two"; with LineBased it comes back as the whole line.
    auto line = before->Version()->CreateRange({5, 5}, Modes::LineBased);
    document->InsertText(TextChangeTypes::Custom, 0, u"__");
    auto after = document->CurrentSnapshot();
    EXPECT_EQ(word.Translate(after).Text(), u"two");
    EXPECT_EQ(line.Translate(after).Text(), u"two");
    // Translating to a newer snapshot moves the range itself on, here to {6, 9}. Asking for an
    // older one gives an answer and leaves it there.
    EXPECT_EQ(word.Translate(before).TextRange(), TextRange(4, 7));
    EXPECT_EQ(word, after->Version()->CreateRange({6, 9})) << "looking back has not moved it back";
}

TEST(SnapshotRanges, ClampToTheirText) {
    auto snapshot = DocumentOf(u"0123456789")->CurrentSnapshot();
    // Ends outside the text are pulled in and sorted, so 12 and -3 give 0 to 10, but a start of -1
    // makes the range deleted.
    EXPECT_EQ(TextSnapshotRange(snapshot, 12, -3).TextRange(), TextRange(0, 10));
    EXPECT_TRUE(TextSnapshotRange(snapshot, -1, 4).IsDeleted());
    EXPECT_THROW(TextSnapshotRange(nullptr, 1), base::ArgumentNullException);
    EXPECT_EQ(TextSnapshotRange::Deleted.Text(), u"");
    auto tabs = DocumentOf(u"a\n\t b\tc");
    // Tabs reach to the next multiple of 4: the first to 4, the space and b to 6, the second tab
    // to 8, where c stands.
    EXPECT_EQ(TextSnapshotOffset(tabs->CurrentSnapshot(), 6).Column(), 8);
}

std::vector<TextRange> RangesOf(const NormalizedTextSnapshotRangeCollection& collection) {
    std::vector<TextRange> ranges;
    for (const auto& range : collection) ranges.push_back(range.TextRange());
    return ranges;
}

TEST(NormalizedRanges, AreSortedAndApart) {
    auto snapshot = DocumentOf(u"0123456789abc")->CurrentSnapshot();
    using Ranges = std::vector<TextRange>;
    auto normalize = [&](const Ranges& ranges, bool mergesSequential) {
        std::vector<TextSnapshotRange> snapshotRanges;
        for (const auto& range : ranges) snapshotRanges.emplace_back(snapshot, range);
        return NormalizedTextSnapshotRangeCollection(snapshotRanges, mergesSequential);
    };
    // Once sorted, {5, 8} and {7, 12} overlap and are merged either way. {0, 5} only touches them,
    // so the flag decides whether it is joined.
    EXPECT_EQ(RangesOf(normalize({{5, 8}, {0, 5}, {7, 12}}, true)), (Ranges{{0, 12}}));
    EXPECT_EQ(RangesOf(normalize({{5, 8}, {0, 5}, {7, 12}}, false)), (Ranges{{0, 5}, {5, 12}}));
    EXPECT_EQ(RangesOf(normalize({{3, 3}, {3, 6}}, true)), (Ranges{{3, 6}}));

    auto gaps = normalize({{2, 4}, {6, 8}}, true).GetInverse({snapshot, 0, 10});
    EXPECT_EQ(RangesOf(gaps), (Ranges{{0, 2}, {4, 6}, {8, 10}}));
    // A range that reaches the end of the text leaves an empty gap there.
    gaps = normalize({{5, 13}}, true).GetInverse({snapshot, 0, 13});
    EXPECT_EQ(RangesOf(gaps), (Ranges{{0, 5}, {13, 13}}));

    auto other = DocumentOf(u"other")->CurrentSnapshot();
    EXPECT_THROW(NormalizedTextSnapshotRangeCollection({{snapshot, 1}, {other, 1}}), base::ArgumentException);
    EXPECT_THROW(NormalizedTextSnapshotRangeCollection{TextSnapshotRange::Deleted}, base::ArgumentException);
}

TEST(PositionRangeCollections, FindTheRangeAtAPosition) {
    auto one = TextPositionRange::CreateCollection({0, 3, 0, 5}, true);
    EXPECT_TRUE(one->IsBlock());
    // If no range holds the position, the result is ~ of the index where one would come: ~0 in
    // front of the range, ~1 behind it. The end is not part of the range, so {0, 5} counts as
    // behind.
    EXPECT_EQ(one->BinarySearch({0, 2}), ~0);
    EXPECT_EQ(one->BinarySearch({0, 3}), 0);
    EXPECT_EQ(one->BinarySearch({0, 5}), ~1);

    const TextPositionRange ranges[] = {{0, 0, 0, 5}, {2, 0, 2, 3}, {2, 8, 2, 8}};
    // 7 is no index among three ranges and is brought down to the last one.
    auto many = TextPositionRange::CreateCollection(ranges, 7);
    EXPECT_EQ(many->PrimaryIndex(), 2);
    EXPECT_EQ(many->BinarySearch({0, 3}), 0);
    EXPECT_EQ(many->BinarySearch({1, 0}), ~1);
    EXPECT_EQ(many->BinarySearch({2, 0}), 1);
    // An empty range is found at its own position, although it holds no character.
    EXPECT_EQ(many->BinarySearch({2, 8}), 2);
    EXPECT_EQ(many->BinarySearch({3, 0}), ~3);
    EXPECT_THROW(TextPositionRange::CreateCollection({}, 0), base::ArgumentOutOfRangeException);
}

}  // namespace
}  // namespace veltramond::text
