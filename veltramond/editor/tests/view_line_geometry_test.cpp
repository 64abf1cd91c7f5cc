/*
 * Checks how view lines turn text offsets into places and places back into offsets. The tests load
 * a short text into a TextViewFixture, take lines from its view and measure them in the fixture's
 * column width and row height, so expected values read as columns and rows. The last test works on
 * TextLayout itself: it measures random lines before and after ApplyStyles and expects the same
 * numbers.
 */
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/tests/text_view_fixture.h"
#include "veltramond/editor/view/lines/text_layout.h"

#include <array>
#include <gtest/gtest.h>
#include <random>

namespace veltramond::editor {
namespace {

using enum LocationToPositionAlgorithm;
using text::TextPosition;

TEST(ViewLineGeometry, LeadsFromTextToPlacesAndBack) {
    TextViewFixture fixture(u"ab\tcd\nsecond\n");
    const auto& lines = fixture.view->VisibleViewLines();
    double column = fixture.Column();

    struct Case {
        int offset;
        double columns;
        double width;
        int characterColumn;
    };
    // The tab at offset 2 starts at column 2 and reaches to the next stop at column 4, so it is
    // two columns wide and c at offset 3 stands at column 4. Offset 5 is the line break, which
    // still has a place one column wide.
    const Case cases[] = {{0, 0, 1, 0}, {2, 2, 2, 2}, {3, 4, 1, 4}, {5, 6, 1, 6}};
    for (const auto& [offset, columns, width, characterColumn] : cases) {
        TextBounds bounds = lines[0]->GetCharacterBounds(offset);
        EXPECT_NEAR(bounds.rect.x / column, columns, 1e-6) << offset;
        EXPECT_NEAR(bounds.rect.width / column, width, 1e-6) << offset;
        EXPECT_EQ(lines[0]->GetCharacterColumn(offset), characterColumn);
        EXPECT_EQ(lines[0]->LocationToPosition(bounds.rect.x + 1, BestFit), fixture.view->OffsetToPosition(offset));
    }
    EXPECT_EQ(lines[1]->GetCharacterBounds(7).rect.y, fixture.Row());
    EXPECT_EQ(lines[2]->CharacterCount(), 0);
    EXPECT_TRUE(lines[2]->IsLastLine());

    // Virtual space goes on behind the line.
    EXPECT_NEAR(lines[1]->GetCharacterBounds(TextPosition{1, 10}).rect.x / column, 10, 1e-6);
    EXPECT_EQ(lines[1]->GetCharacterColumn(TextPosition{1, 10}), 10);
    EXPECT_EQ(lines[1]->PositionToCharacterIndex({1, 10}), 10);
    EXPECT_EQ(lines[1]->CharacterIndexToPosition(10), TextPosition({1, 10}));
}

TEST(ViewLineGeometry, FindsTheCharacterAtAPlace) {
    TextViewFixture fixture(u"abcd\n\U0001F600x\ne\u0301x");
    const auto& lines = fixture.view->VisibleViewLines();
    struct Case {
        int line;
        double columns;
        LocationToPositionAlgorithm algorithm;
        int character;
    };
    // BestFit takes the nearest edge: 1.4 gives 1, while 1.5 gives 2. Block and Absolute take the
    // character that covers the place, so 1.9 is still 1. Outside the line BestFit holds at 0 or
    // 4, but Absolute answers -1. The emoji fills two UTF-16 units, and the answer goes from 0
    // straight to 2, not between its halves.
    const Case cases[] = {
        {0, 1.4, BestFit, 1},
        {0, 1.5, BestFit, 2},
        {0, 1.9, Block, 1},
        {0, 1.9, Absolute, 1},
        {0, -2, BestFit, 0},
        {0, -2, Absolute, -1},
        {0, 9, BestFit, 4},
        {0, 9, Absolute, -1},
        {1, 0.5, BestFit, 0},
        {1, 1.5, BestFit, 2},
        // A letter with its accent is one.
        {2, 0.7, BestFit, 2},
    };
    for (const Case& each : cases) {
        // The small addition moves 1.5 columns clearly past the middle of a character, where
        // rounding could otherwise decide either way.
        double x = each.columns * fixture.Column() + 0.01;
        EXPECT_EQ(lines[each.line]->LocationToPosition(x, each.algorithm).character, each.character)
            << "case " << &each - cases;
    }
    EXPECT_EQ(lines[0]->LocationToPosition(9.6 * fixture.Column(), BestFit, true), TextPosition({0, 10}));
    EXPECT_EQ(lines[0]->LocationToPosition(9.6 * fixture.Column(), Block, true), TextPosition({0, 9}));
}

// In the second line, which starts at offset 5, the range from 6 to 9 holds f, a blank and the
// first Hebrew letter. The two Hebrew letters fill columns 3 and 4 with the first one on the
// right, so the range falls into two boxes, at columns 1 and 4.
TEST(ViewLineGeometry, BoxesCoverARange) {
    TextViewFixture fixture(u"abcd\nef \u05D0\u05D1 gh");
    auto& view = *fixture.view;
    auto columnsOf = [&](const std::vector<TextBounds>& boxes) {
        std::vector<std::pair<double, double>> columns;
        for (const auto& box : boxes) {
            columns.emplace_back(std::round(box.rect.x / fixture.Column()), std::round(box.rect.width / fixture.Column()));
        }
        return columns;
    };
    using Columns = std::vector<std::pair<double, double>>;
    const auto& lines = view.VisibleViewLines();
    EXPECT_EQ(columnsOf(lines[0]->GetTextBounds(text::TextRange(1, 3))), Columns({{1, 2}}));
    // The line break shows as one blank, and virtual space as many.
    EXPECT_EQ(columnsOf(lines[0]->GetTextBounds(text::TextRange(2, 9))), Columns({{2, 3}}));
    EXPECT_EQ(columnsOf(lines[0]->GetTextBounds(text::TextPositionRange(0, 2, 0, 8))), Columns({{2, 6}}));
    // What runs to the left is not where it would be otherwise.
    EXPECT_EQ(columnsOf(lines[1]->GetTextBounds(text::TextRange(6, 9))), Columns({{1, 2}, {4, 1}}));
}

TEST(ViewLineGeometry, StepsBetweenLinesAlsoOutOfView) {
    std::u16string text = u"0";
    for (int i = 1; i < 30; ++i) text += u"\n0";
    TextViewFixture fixture(text, 40, 4);
    auto& view = *fixture.view;
    auto second = view.GetViewLine(TextPosition{1, 0});
    struct Case {
        int delta;
        bool forceVirtualSpace;
        int line;
    };
    const Case cases[] = {{1, false, 2}, {10, false, 11}, {-1, false, 0}, {-5, false, 0}, {99, false, 29}, {99, true, 100}};
    for (const auto& [delta, forceVirtualSpace, line] : cases) {
        EXPECT_EQ(view.GetViewLine(*second, delta, forceVirtualSpace)->StartPosition().line, line) << delta;
    }
    auto virtualLine = view.GetViewLine(*second, 31, true);
    EXPECT_TRUE(virtualLine->IsVirtualLine());
    EXPECT_EQ(virtualLine->PreviousLine()->PreviousLine()->PreviousLine()->StartPosition().line, 29);
    EXPECT_EQ(virtualLine->NextLine()->StartPosition().line, 33);
    EXPECT_FALSE(view.GetViewLine(TextPosition{20, 0})->GetCharacterBounds(TextPosition{20, 0}).IsYValid());
}

TEST(ViewLineGeometry, KnowsTheIndentation) {
    TextViewFixture fixture(u"\t  a\n \t\n\n");
    struct Case {
        int firstCharacter;
        int amount;
        int level;
        bool isPureWhitespace;
    };
    // A tab stop comes every four columns. The first line has a tab and two blanks, 4 + 2 = 6, and
    // 6 / 4 rounds down to level 1. In the second, a blank and a tab end at column 4 together.
    // Where nothing but whitespace is found, the first character index is the line's length, here
    // 2 and 0.
    const Case cases[] = {{3, 6, 1, false}, {2, 4, 1, true}, {0, 0, 0, true}};
    for (const Case& each : cases) {
        const auto& line = fixture.view->VisibleViewLines()[static_cast<int>(&each - cases)];
        EXPECT_EQ(line->FirstNonWhitespaceCharacterIndex(), each.firstCharacter);
        EXPECT_EQ(line->IndentAmount(), each.amount);
        EXPECT_EQ(line->TabStopLevel(), each.level);
        EXPECT_EQ(line->IsPureWhitespace(), each.isPureWhitespace);
    }
    fixture.view->VisibleViewLines()[0]->SetTabStopLevel(2);
    EXPECT_EQ(fixture.Document()->Text().substr(0, 3), u"\t\ta");
}

/// Where all characters stand, and what is found at all places.
std::vector<double> Measure(const TextLayout& layout) {
    std::vector<double> numbers;
    for (int i = 0; i < layout.RowCount(); ++i) {
        auto row = layout.GetRow(i);
        for (double number : {double(row.characterIndex), double(row.characterCount), double(row.hasHardLineBreak),
                              row.width, row.height, row.baseline}) {
            numbers.push_back(number);
        }
        // The two indices past the row's count and the places left and right of the row are
        // compared as well; where a place has no character, -1 is noted.
        for (int index = row.characterIndex; index < row.characterIndex + row.characterCount + 2; ++index) {
            auto bounds = layout.GetCharacterBounds(i, index);
            numbers.insert(numbers.end(), {bounds.rect.x, bounds.rect.width, double(bounds.isRightToLeft)});
        }
        for (double x = -3; x < row.width + 30; x += 2.7) numbers.push_back(layout.HitTest(i, x).value_or(-1));
    }
    return numbers;
}

TEST(ViewLineGeometry, IsTheSameBeforeSomebodySeesTheLine) {
    // The order counts: the first piece alone or the first four make plain lines, and the rest
    // holds accents, joined emoji, right-to-left letters and control characters. A new special
    // piece belongs behind the first four, as kinds cuts the list there.
    constexpr std::u16string_view Pieces[] = {u"\t",           u"int ",         u"a",
                                              u"x=(y+1);",     u"   ",          u"\u00E9t\u00E9 ",
                                              u"e\u0301",      u"\u6F22",       u"\U0001F468\u200D\U0001F469",
                                              u"\u0416\u03A9", u"\u05D0\u05D1", u"fi->",
                                              u"\u2028",       u"\u00AD",       u"\x7F"};
    std::minstd_rand random(1);
    int measured = 0;
    for (int round = 0; round < 300; ++round) {
        SCOPED_TRACE(round);
        std::u16string text;
        // Most lines have nothing special.
        const size_t kinds = std::array{std::size(Pieces), size_t(4), size_t(4), size_t(1)}[random() % 4];
        for (size_t count = random() % 30; count > 0; --count) text += Pieces[random() % kinds];
        TextViewFixture fixture(text + u"\nend", 40, 5, round % 2 == 0 ? WordWrapMode::Word : WordWrapMode::None);
        fixture.Document()->SetTabSize(1 + static_cast<int>(random() % 8));
        auto plain = Make<HighlightingStyle>();
        if (random() % 3 == 0) plain->SetFontFamilyName(u"DejaVu Sans");
        fixture.view->registry->Register(DisplayItemClassificationTypes::PlainText(), plain);
        auto strong = Make<text::ClassificationType>(u"Strong", u"");
        auto style = Make<HighlightingStyle>(platform::Colors::Gray, std::nullopt, random() % 2 == 0, random() % 2 == 0);
        if (random() % 8 == 0) style->SetFontSize(20);
        fixture.view->registry->Register(strong, style);
        auto length = static_cast<int>(text.size());
        if (length > 1) {
            auto tags = fixture.AddTagger<text::IClassificationTag>();
            tags->Add(fixture.RangeOf(length / 3, length - length / 4), Make<text::ClassificationTag>(strong));
        }

        TextLayout layout(*fixture.view, fixture.RangeOf(0, length + 1), 200);
        // Only a layout that has no styles yet is a real test of what ApplyStyles changes, so
        // these are counted, and the end asks for more than 50 among the 300 rounds.
        measured += !layout.HasStyles();
        auto before = Measure(layout);
        layout.ApplyStyles();
        EXPECT_EQ(Measure(layout), before);
    }
    EXPECT_GT(measured, 50);
}

}  // namespace
}  // namespace veltramond::editor
