/*
 * Lays out short texts and checks lines, character boxes, hit tests and ranges. LayOut wires a
 * text provider, a draw cache and a font into a layout, and the tests read its lines. Distances
 * are given in columns, the width of a blank in a monospaced font, so that the expected numbers do
 * not depend on the font's real size. Character indexes count UTF-16 units from the start of the
 * whole text, while boxes are relative to their line.
 */
#include "veltramond/ui/drawing/text_layout.h"

#include "veltramond/base/errors.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

const platform::Font Code{.family = {u"DejaVu Sans Mono"}, .size = 13};
// Marks a layout that does not wrap. The number itself is passed on as the width but has no effect
// while wrapping is off.
constexpr double NoLimit = 1;

// Any width other than NoLimit turns wrapping on. Lines belong to the returned layout, so it has
// to outlive references to them.
std::unique_ptr<TextLayout> LayOut(std::u16string text, double maxWidth = NoLimit, std::vector<TextSpacer> spacers = {}) {
    auto layout = std::make_unique<TextLayout>(std::make_shared<CanvasDrawCache>(),
                                               std::make_shared<StringTextProvider>(std::move(text)), maxWidth, Code,
                                               platform::Colors::Black, std::move(spacers));
    if (maxWidth != NoLimit) layout->SetTextWrapping(TextLayoutWrapping::Wrap);
    return layout;
}

double Column() {
    return platform::MeasureFont(Code).spaceWidth;
}

/// The boxes as columns: start, width.
using Columns = std::vector<std::pair<double, double>>;
Columns ColumnsOf(const std::vector<TextBounds>& bounds) {
    Columns columns;
    for (const auto& [rect, isRightToLeft] : bounds) columns.emplace_back(rect.x / Column(), rect.width / Column());
    return columns;
}

TEST(TextLayout, BreaksTextIntoLines) {
    struct Line {
        int start;
        int count;
        bool hasHardLineBreak;
        double columns;
        bool operator==(const Line&) const = default;
    };
    struct Case {
        std::u16string text;
        int maxColumns;
        std::vector<Line> lines;
    };
    // Empty text still has one line, and a final line break opens no further one. A break counts
    // as a character but adds no width: "ab\n" has 3 characters and 2 columns. The tab after "a"
    // reaches column 4, so "b" ends at 5. At 8 columns "one two " keeps its trailing blank on the
    // first line.
    const Case cases[] = {
        {u"", 0, {{0, 0, false, 0}}},
        {u"\n", 0, {{0, 1, true, 0}}},
        {u"ab\n", 0, {{0, 3, true, 2}}},
        {u"a\tb", 0, {{0, 3, false, 5}}},
        {u"one two three\n", 8, {{0, 8, false, 8}, {8, 6, true, 5}}},
        {u"\U0001F600", 0, {{0, 2, false, 2}}},
    };
    for (const auto& [text, maxColumns, expected] : cases) {
        // A maximum of 0 columns in a case means no limit.
        auto layout = LayOut(text, maxColumns ? maxColumns * Column() : NoLimit);
        std::vector<Line> lines;
        for (const auto& line : layout->Lines()) {
            lines.push_back({line.StartCharacterIndex(), line.CharacterCount(), line.HasHardLineBreak(),
                             std::round(line.Width() / Column())});
            EXPECT_EQ(line.Height(), std::ceil(line.Height()));
            EXPECT_GT(line.Height(), 0);
        }
        EXPECT_TRUE(lines == expected) << testing::PrintToString(text);
    }
}

TEST(TextLayout, KeepsTabSizesWithinLimits) {
    auto layout = LayOut(u"\tx");
    struct Case {
        int given;
        int kept;
    };
    // Sizes are kept between 1 and 16. The line holds the tab and one letter, hence one column
    // more than the tab size, and it is fetched anew since each size changes the layout.
    for (auto [given, kept] : {Case{2, 2}, Case{0, 1}, Case{40, 16}}) {
        layout->SetTabSize(given);
        EXPECT_EQ(layout->TabSize(), kept);
        EXPECT_DOUBLE_EQ(layout->Lines()[0].Width(), (kept + 1) * Column());
    }
}

TEST(TextLayout, MakesRoomForSpacers) {
    // The spacer becomes character 2 of the laid out text, so "c" moves from index 2 to 3 and the
    // line has 5 characters.
    auto layout = LayOut(u"abcd", NoLimit, {{.characterIndex = 2, .size = {30, 40}, .baseline = 35, .key = 7}});
    const auto& line = layout->Lines()[0];
    EXPECT_EQ(line.CharacterCount(), 5);
    EXPECT_DOUBLE_EQ(line.Width(), 4 * Column() + 30);
    EXPECT_GE(line.Height(), 40);
    EXPECT_DOUBLE_EQ(line.GetCharacterBounds(2, false).rect.width, 30);
    EXPECT_DOUBLE_EQ(line.GetCharacterBounds(3, false).rect.x, 2 * Column() + 30);
    EXPECT_EQ(std::any_cast<int>(layout->Spacers()[0].key), 7);
}

TEST(TextLayout, FindsEveryCharacterUnderItsBox) {
    const std::u16string texts[] = {u"plain code", u"a\tb", u"ab \u05E9\u05DC\u05D5\u05DD cd", u"x\U0001F600y",
                                    u"one two three four"};
    for (const auto& text : texts) {
        auto layout = LayOut(text, 9 * Column());
        for (const auto& line : layout->Lines()) {
            for (int i = line.StartCharacterIndex(); i < line.EndCharacterIndex(); ++i) {
                // The second half of a surrogate pair shares the box of the first, and a hit there
                // gives the first half's index.
                if (text[static_cast<size_t>(i)] >= 0xDC00 && text[static_cast<size_t>(i)] < 0xE000) continue;
                auto bounds = line.GetCharacterBounds(i, false);
                EXPECT_EQ(line.HitTest(bounds.rect.Center()), i) << testing::PrintToString(text);
                // The range holds the Hebrew letters, the only ones in these texts that run from
                // right to left.
                EXPECT_EQ(bounds.isRightToLeft,
                          text[static_cast<size_t>(i)] >= 0x5D0 && text[static_cast<size_t>(i)] < 0x5EB);
                EXPECT_EQ(bounds.rect.y, 0);
                EXPECT_EQ(bounds.rect.height, line.Height());
            }
        }
    }
}

TEST(TextLayout, EndsBehindItsWidestCharacterWhicheverWayItRuns) {
    auto layout = LayOut(u"\u05E9\u05DC\u05D5\u05DD");
    const auto& line = layout->Lines()[0];
    // In right-to-left text the first character stands furthest right, so its right edge is the
    // width of the line.
    EXPECT_NEAR(line.Width(), line.GetCharacterBounds(0, false).rect.Right(), 0.01);
    // Without a line break, a point behind the text gives the index after the last character, here
    // 4.
    EXPECT_EQ(line.HitTest({line.Width() + 1, 1}), 4);
}

TEST(TextLayout, HitsTheLineEndJustBehindIt) {
    auto layout = LayOut(u"ab\n");
    const auto& line = layout->Lines()[0];
    EXPECT_EQ(line.HitTest({2 * Column(), 1}), 2);
    // The line break can be hit in a blank column behind the text, from column 2 up to but not
    // including column 3. Further out, or left of the line, nothing is hit.
    EXPECT_EQ(line.HitTest({3 * Column() - 0.1, 1}), 2);
    EXPECT_EQ(line.HitTest({3 * Column(), 1}), std::nullopt);
    EXPECT_EQ(line.HitTest({-1, 1}), std::nullopt);
    // A break of two characters is hit at its first one.
    EXPECT_EQ(LayOut(u"ab\r\n")->Lines()[0].HitTest({2 * Column(), 1}), 2);
}

TEST(TextLayout, GivesTheBoxesOfARange) {
    struct Case {
        int start;
        int count;
        bool allowVirtualSpace;
        Columns columns;
    };
    auto layout = LayOut(u"ab\n");
    const auto& line = layout->Lines()[0];
    // Index and column are the same on this line. The range from 1 to 6 covers "b", the break with
    // no width, and what lies behind: one blank column without virtual space, or columns 2 to 6
    // with it. A range that ends with the break, as {2, 1}, gets no blank.
    const Case cases[] = {
        {0, 2, false, {{0, 2}}},
        {1, 5, false, {{1, 1}, {2, 0}, {2, 1}}},  // the line break shows as a blank
        {1, 5, true, {{1, 1}, {2, 0}, {2, 4}}},
        {2, 1, false, {{2, 0}}},
        {4, 3, true, {{4, 3}}},
    };
    for (const auto& [start, count, allowVirtualSpace, columns] : cases) {
        EXPECT_EQ(ColumnsOf(line.GetTextBounds(start, count, allowVirtualSpace)), columns) << start << " " << count;
    }
    EXPECT_DOUBLE_EQ(line.GetCharacterBounds(2, false).rect.x, 2 * Column());
    EXPECT_DOUBLE_EQ(line.GetCharacterBounds(5, true).rect.x, 5 * Column());
    EXPECT_DOUBLE_EQ(line.GetCharacterBounds(5, true).rect.width, Column());
}

TEST(TextLayout, LeavesOtherLinesOutOfARange) {
    auto layout = LayOut(u"one two three", 8 * Column());
    ASSERT_EQ(layout->Lines().size(), 2u);
    for (bool allowVirtualSpace : {false, true}) {
        // The range covers characters 4 to 9. The first line ends before 8 and gives 4 columns;
        // the second has the other two at its start. Virtual space must not stretch the first
        // line, as the range goes on in the next one.
        EXPECT_EQ(ColumnsOf(layout->Lines()[0].GetTextBounds(4, 6, allowVirtualSpace)), (Columns{{4, 4}}));
        EXPECT_EQ(ColumnsOf(layout->Lines()[1].GetTextBounds(4, 6, allowVirtualSpace)), (Columns{{0, 2}}));
        EXPECT_TRUE(layout->Lines()[1].GetTextBounds(0, 4, allowVirtualSpace).empty());
    }
}

TEST(TextLayout, MeasuresAnewAfterItsFontsChange) {
    auto layout = LayOut(u"small BIG");
    double width = layout->Lines()[0].Width();
    layout->SetForeground(6, 3, platform::Colors::Gray);
    const auto* line = &layout->Lines()[0];
    layout->SetUnderline(6, 3, true);
    // An underline changes no widths, so the same line object has to remain. A new font size does
    // change them, and the line is fetched again for that reason.
    EXPECT_EQ(&layout->Lines()[0], line);
    layout->SetFontSize(6, 3, 26);
    EXPECT_GT(layout->Lines()[0].Width(), width);
}

TEST(TextLayout, GivesNoRoomToInvisibleCharacters) {
    // Letters stand further apart than the font wants in some sizes, and closer in others.
    for (double size : {12, 13, 14, 16}) {
        platform::Font font = Code;
        font.size = size;
        double column = platform::MeasureFont(font).spaceWidth;
        for (char16_t invisible : {0x200B, 0x200E, 0x202C, 0xFEFF}) {
            TextLayout layout(std::make_shared<CanvasDrawCache>(),
                              std::make_shared<StringTextProvider>(std::u16string{u'a', invisible, u'b'}), NoLimit, font,
                              platform::Colors::Black, {});
            const auto& line = layout.Lines()[0];
            // Compared without tolerance: a spacing correction that also went to the invisible
            // character would give it a width or move the "b" off its column.
            EXPECT_EQ(line.GetCharacterBounds(1, false).rect.width, 0) << size << " " << int(invisible);
            EXPECT_EQ(line.GetCharacterBounds(2, false).rect.x, column) << size << " " << int(invisible);
        }
    }
}

TEST(TextLayout, GivesACharacterOfSeveralUnitsOneFont) {
    for (std::u16string text : {u"\U0001F600", u"e\u0301"}) {
        auto half = LayOut(text);
        // Only the last unit of the character gets the bigger size. The character must stay whole
        // and keep the size of its first unit, so the line measures the same as an untouched one.
        half->SetFontSize(static_cast<int>(text.size()) - 1, 1, 26);
        EXPECT_EQ(half->Lines()[0].Width(), LayOut(text)->Lines()[0].Width()) << testing::PrintToString(text);
        EXPECT_EQ(half->Lines()[0].Height(), LayOut(text)->Lines()[0].Height()) << testing::PrintToString(text);
    }
}

TEST(TextLayout, RefusesEmptyAndForeignRanges) {
    auto layout = LayOut(u"abc");
    // Gives the name of the refused parameter, or an empty string if the range was accepted.
    auto parameterOf = [&](int index, int count) {
        try {
            layout->SetForeground(index, count, platform::Colors::Gray);
        } catch (const base::ArgumentOutOfRangeException& exception) {
            return exception.ParameterName();
        }
        return std::u16string();
    };
    EXPECT_EQ(parameterOf(0, 3), u"");
    EXPECT_EQ(parameterOf(0, 0), u"characterCount");
    EXPECT_EQ(parameterOf(1, 3), u"characterCount");
    // Index 3 is the end of the text and starts no range. The index is blamed and not the count,
    // though the range also ends too far.
    EXPECT_EQ(parameterOf(3, 1), u"characterIndex");
    EXPECT_EQ(parameterOf(-1, 1), u"characterIndex");
}

}  // namespace
}  // namespace veltramond::ui
