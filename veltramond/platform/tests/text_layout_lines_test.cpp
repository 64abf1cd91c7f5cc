/*
 * Checks how a layout divides text into lines and how wide and high those lines become. The font
 * has a fixed pitch, so widths are compared in columns of one blank each. Tables of cases drive
 * the line breaking; some other tests read the lines, change a range of the same layout and read
 * again, which works only if the change makes the layout compute its lines anew.
 */
#include "veltramond/platform/drawing/canvas_text_layout.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

const CanvasTextFormat Code{.font = {.family = {u"DejaVu Sans Mono"}, .size = 13}};

// The width of a blank, and with a fixed pitch also that of an ordinary letter.
double Column() {
    return MeasureFont(Code.font).spaceWidth;
}

TEST(CanvasTextLayout, BreaksLinesAtLineBreaks) {
    struct Line {
        int characterCount;
        bool hasHardLineBreak;
        int columns;
        bool operator==(const Line&) const = default;
    };
    struct Case {
        std::u16string text;
        std::vector<Line> lines;
    };
    // The character count includes the line break, the columns do not: "ab\r\ncd\re" gives 4, 3
    // and 1 characters on 2, 2 and 1 columns, with \r\n as a single break. A break at the end
    // opens one more, empty line, and empty text still has one line. A tab moves on to column 8,
    // so "a\tb" is 9 columns wide.
    const Case cases[] = {
        {u"", {{0, false, 0}}},
        {u"ab", {{2, false, 2}}},
        {u"ab  ", {{4, false, 4}}},
        {u"ab\n", {{3, true, 2}, {0, false, 0}}},
        {u"ab\r\ncd\re", {{4, true, 2}, {3, true, 2}, {1, false, 1}}},
        {u"\n\n", {{1, true, 0}, {1, true, 0}, {0, false, 0}}},
        {u"a\tb", {{3, false, 9}}},
    };
    for (const auto& [text, expected] : cases) {
        CanvasTextLayout layout(text, Code, 0);
        std::vector<Line> lines;
        double top = 0;
        for (const auto& line : layout.LineMetrics()) {
            lines.push_back({line.characterCount, line.hasHardLineBreak,
                             static_cast<int>(std::lround(line.widthIncludingTrailingWhitespace / Column()))});
            // Lines follow each other without a gap: each top is the sum of the heights before it.
            EXPECT_EQ(line.top, top);
            EXPECT_EQ(line.height, MeasureFont(Code.font).height);
            top += line.height;
        }
        EXPECT_TRUE(lines == expected) << testing::PrintToString(text);
    }
}

TEST(CanvasTextLayout, CountsTrailingBlanksApart) {
    CanvasTextLayout layout(u"ab  ", Code, 0);
    // Only the first of these two bounds leaves out the trailing blanks.
    EXPECT_DOUBLE_EQ(layout.LayoutBounds().width, 2 * Column());
    EXPECT_DOUBLE_EQ(layout.LayoutBoundsIncludingTrailingWhitespace().width, 4 * Column());
    EXPECT_DOUBLE_EQ(MeasureTextWidth(u"ab  ", Code.font), 4 * Column());
}

TEST(CanvasTextLayout, WrapsBetweenWordsAndInsideLongOnes) {
    struct Case {
        std::u16string text;
        int columns;
        std::vector<std::u16string> lines;
    };
    // Blanks stay with the line before them. A word that does not fit moves to a new line and is
    // cut only if it is too long for that one as well: at 4 columns "a bcdefgh" becomes "a ",
    // "bcde", "fgh". After an indentation, a word too long for any line starts right beside it,
    // while "abcd", which fills a line exactly, moves down whole. With no width at all each line
    // still takes one character, and a surrogate pair is not split.
    const Case cases[] = {
        {u"one two three", 8, {u"one two ", u"three"}},
        {u"one two   three", 8, {u"one two   ", u"three"}},  // blanks hang over the edge
        {u"abcdefghij", 4, {u"abcd", u"efgh", u"ij"}},
        {u"a bcdefgh", 4, {u"a ", u"bcde", u"fgh"}},
        {u"  abcdefgh", 4, {u"  ab", u"cdef", u"gh"}},  // beside the indentation
        {u"   abcd", 4, {u"   ", u"abcd"}},
        {u"one\ntwo three", 5, {u"one\n", u"two ", u"three"}},
        {u"a\tb c", 10, {u"a\tb ", u"c"}},
        {u"wide", 0, {u"w", u"i", u"d", u"e"}},
        {u"\U0001F600\U0001F600", 0, {u"\U0001F600", u"\U0001F600"}},
    };
    for (const auto& [text, columns, expected] : cases) {
        CanvasTextLayout layout(text, Code, columns * Column());
        layout.SetWordWrapping(CanvasWordWrapping::Wrap);
        std::vector<std::u16string> lines;
        for (const auto& line : layout.LineMetrics()) {
            lines.push_back(text.substr(static_cast<size_t>(line.characterIndex), static_cast<size_t>(line.characterCount)));
        }
        EXPECT_EQ(lines, expected);
    }
}

TEST(CanvasTextLayout, MakesRoomForInlineObjects) {
    CanvasTextLayout layout(u"ab_cd", Code, 0);
    // Read before the object goes in, because the expected height below needs the values of the
    // plain line.
    double height = layout.LineMetrics()[0].height;
    double baseline = layout.LineMetrics()[0].baseline;
    layout.SetInlineObject(2, {{30, 50}, 45});

    const auto& line = layout.LineMetrics()[0];
    EXPECT_DOUBLE_EQ(line.width, 4 * Column() + 30);
    EXPECT_DOUBLE_EQ(line.baseline, 45);
    // The object is 50 high with its baseline at 45, so 5 of it hang below. The line needs 45
    // above the baseline and, below it, the larger of those 5 and what the font takes.
    EXPECT_DOUBLE_EQ(line.height, 45 + std::max(5.0, height - baseline));
    EXPECT_EQ(layout.GetCharacterRegions(2, 1)[0].bounds.width, 30);
}

TEST(CanvasTextLayout, LaterFontsWin) {
    CanvasTextLayout layout(u"small BIG small", Code, 0);
    double before = layout.LineMetrics()[0].width;
    // Characters 6 to 8 are the word BIG. The second call covers all 15 characters with the
    // original size and has to override this one, which brings the old width back.
    layout.SetFontSize(6, 3, 26);
    double with = layout.LineMetrics()[0].width;
    EXPECT_GT(with, before);
    EXPECT_GT(layout.LineMetrics()[0].height, MeasureFont(Code.font).height);
    layout.SetFontSize(0, 15, 13);
    EXPECT_DOUBLE_EQ(layout.LineMetrics()[0].width, before);
}

TEST(CanvasTextLayout, StandsOnColumnsWhateverItHolds) {
    // Accents, marks and other scripts take glyphs from elsewhere; what follows them stays where it was.
    Point plain = CanvasTextLayout(u"ab\u00E9cd", Code, 0).GetCaretPosition(4);
    // The accent is a unit of its own here, so the caret before "d" has index 5 and not 4, but
    // both stand after four columns.
    Point combined = CanvasTextLayout(u"abe\u0301cd", Code, 0).GetCaretPosition(5);
    EXPECT_NEAR(combined.x, plain.x, 0.01);
    EXPECT_DOUBLE_EQ(plain.x, 4 * Column());
}

TEST(CanvasTextLayout, RefusesRangesOutsideTheText) {
    CanvasTextLayout layout(u"abc", Code, 0);
    auto parameterOf = [&](int index, int count) {
        try {
            layout.SetUnderline(index, count, true);
        } catch (const base::ArgumentOutOfRangeException& exception) {
            return exception.ParameterName();
        }
        return std::u16string(u"nothing");
    };
    // The index is judged first: 4 is past the end at 3 and is named even with a count of 0. From
    // 1, three characters would reach 4, so there the count is at fault.
    EXPECT_EQ(parameterOf(0, 3), u"nothing");
    EXPECT_EQ(parameterOf(-1, 1), u"characterIndex");
    EXPECT_EQ(parameterOf(4, 0), u"characterIndex");
    EXPECT_EQ(parameterOf(1, 3), u"characterCount");
}

}  // namespace
}  // namespace veltramond::platform
