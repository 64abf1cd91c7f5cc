/*
 * Checks a text that is kept as a tree of leaves, for its shape as well as its content. Long texts
 * are cut into leaves and small neighbours are joined, which the tests observe through RunAt and
 * Depth. Replace and + return a new tree and leave the old one as it was, so results have to be
 * assigned. A last test mirrors random edits in a plain string and compares the two.
 */
#include "veltramond/base/errors.h"
#include "veltramond/text/model/string_tree.h"

#include <cmath>
#include <gtest/gtest.h>
#include <random>

namespace veltramond::text {
namespace {

// Zero or fewer times gives an empty text.
std::u16string Repeat(std::u16string_view text, int times) {
    std::u16string result;
    while (times-- > 0) result += text;
    return result;
}

TEST(StringTree, CutsLongTextsIntoLeaves) {
    struct Case {
        int32_t length;
        std::vector<int32_t> leaves;
    };
    // A leaf made from a long text holds at most 10000 characters, so 20001 gives two full leaves
    // and one with a single character. An empty text has no leaf to visit.
    for (const Case& each : {Case{0, {}}, {10000, {10000}}, {10001, {10000, 1}}, {20001, {10000, 10000, 1}}}) {
        StringTree tree(std::u16string(each.length, u'x'));
        std::vector<int32_t> leaves;
        // The end of one run is the start of the next, which leads from leaf to leaf.
        for (int32_t offset = 0; offset < tree.Length(); offset = tree.RunAt(offset).End()) {
            leaves.push_back(static_cast<int32_t>(tree.RunAt(offset).characters.size()));
        }
        EXPECT_EQ(leaves, each.leaves);
    }
}

TEST(StringTree, JoinsSmallNeighbours) {
    StringTree left(std::u16string(200, u'a'));
    // 200 and 299 characters together stay below 500 and become one leaf; with 300 the two remain
    // apart under a common node.
    EXPECT_EQ((left + StringTree(std::u16string(299, u'b'))).Depth(), 0);
    EXPECT_EQ((left + StringTree(std::u16string(300, u'b'))).Depth(), 1);
}

TEST(StringTree, KnowsItsLines) {
    struct Case {
        std::u16string text;
        std::vector<TextRange> lines;
    };
    // Ranges leave out the line feed, and a line feed at the end opens an empty line, here 3 to 3.
    for (const Case& each : {Case{u"", {{0, 0}}}, {u"ab\ncd", {{0, 2}, {3, 5}}}, {u"ab\n", {{0, 2}, {3, 3}}}}) {
        StringTree tree(each.text);
        ASSERT_EQ(tree.LineFeedCount() + 1, static_cast<int32_t>(each.lines.size()));
        for (int32_t line = 0; line <= tree.LineFeedCount(); ++line)
            EXPECT_EQ(tree.GetLineTextRange(line), each.lines[line]);
        EXPECT_THROW(tree.GetLineTextRange(tree.LineFeedCount() + 1), base::ArgumentOutOfRangeException);
    }
    StringTree tree(u"ab\ncd");
    EXPECT_EQ(tree.GetLineIndex(2), 0) << "a line feed belongs to the line that it ends";
    EXPECT_EQ(tree.GetLineIndex(3), 1);
    // The second tree has 27000 characters and so several leaves. Offsets outside the text must be
    // drawn to the first or last line in both shapes.
    for (const StringTree& each : {tree, StringTree(Repeat(u"ab\n", 9000))}) {
        EXPECT_EQ(each.GetLineIndex(-5), 0);
        EXPECT_EQ(each.GetLineIndex(100000), each.LineFeedCount());
    }
}

TEST(StringTree, RefusesRangesOutsideTheText) {
    // The short text fits into one leaf and the long one needs two, so the limits are checked with
    // and without inner nodes.
    for (const StringTree& tree : {StringTree(u"abc"), StringTree(std::u16string(12000, u'x'))}) {
        EXPECT_THROW(tree.Replace(-1, 1, {}), base::ArgumentOutOfRangeException);
        EXPECT_THROW(tree.Replace(0, tree.Length() + 1, {}), base::ArgumentOutOfRangeException);
        EXPECT_THROW(tree.ToString(2, 1), base::ArgumentOutOfRangeException);
        EXPECT_THROW(tree[tree.Length()], base::IndexOutOfRangeException);
    }
}

TEST(StringTree, RefusesTextThatOffsetsCannotReach) {
    StringTree tree(std::u16string(StringTree::MaxLeafCreationLength, u'x'));
    while (tree.Length() < INT32_MAX / 2) tree = tree + tree;
    // After the doubling at least half of the greatest length is there, so the tree itself can
    // supply the rest. It then has INT32_MAX - 1 characters.
    tree = tree + tree.Substring(0, INT32_MAX - 1 - tree.Length());
    EXPECT_THROW(tree.Replace(5, 5, StringTree(u"y")), base::ArgumentOutOfRangeException);
    EXPECT_THROW(tree + tree, base::ArgumentOutOfRangeException);
    // One more character is refused, but exchanging one for another keeps the length and must
    // still work.
    EXPECT_EQ(tree.Replace(5, 6, StringTree(u"y"))[5], u'y');
}

TEST(StringTree, StaysFlatAndWholeUnderRandomEdits) {
    // The seed differs in each run and is printed with a failure, so that the run can be repeated.
    unsigned seed = std::random_device()();
    SCOPED_TRACE("seed " + std::to_string(seed));
    std::mt19937 random(seed);
    auto number = [&](int32_t high) { return std::uniform_int_distribution(0, high)(random); };
    std::u16string text = Repeat(u"The quick brown fox\n", 5000);
    StringTree tree(text);
    for (int edit = 0; edit < 4000; ++edit) {
        bool isChecked = edit % 100 == 0;
        StringTree former = tree;
        // Comparing whole texts is slow, so only every hundredth edit is checked, and the former
        // text is copied only then.
        std::u16string formerText = isChecked ? text : u"";
        int32_t start = number(tree.Length());
        // About one edit in 200 removes up to 15000 characters, enough to span leaves; the others
        // remove up to 30. The minimum keeps the end inside the text.
        int32_t end = start + std::min(tree.Length() - start, number(200) == 0 ? number(15000) : number(30));
        std::u16string inserted = Repeat(u"a\nb", number(200) == 0 ? number(5000) : number(8));
        tree = tree.Replace(start, end, StringTree(inserted));
        text.replace(start, end - start, inserted);
        if (!isChecked) continue;
        ASSERT_EQ(tree.ToString(), text);
        ASSERT_EQ(former.ToString(), formerText);
        int32_t offset = number(tree.Length());
        // The index of a line equals the number of line feeds before the offset.
        int32_t line = static_cast<int32_t>(std::count(text.begin(), text.begin() + offset, u'\n'));
        ASSERT_EQ(tree.GetLineIndex(offset), line);
        ASSERT_EQ(tree.Substring(offset, tree.Length()).ToString(), text.substr(offset));
    }
    int leaves = 0;
    for (int32_t offset = 0; offset < tree.Length(); offset = tree.RunAt(offset).End()) ++leaves;
    // Many small edits must not leave crumbs: there may be about one leaf per 100 characters at
    // most.
    EXPECT_LE(leaves, tree.Length() / 100 + 1);
    // This is the height limit of a balanced tree with a little room. For 1000 leaves it is about
    // 14.4, so a depth of 14 passes and 15 fails.
    EXPECT_LE(tree.Depth(), 1.45 * std::log2(leaves + 2));
}

}  // namespace
}  // namespace veltramond::text
