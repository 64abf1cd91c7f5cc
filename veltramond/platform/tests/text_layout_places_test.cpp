/*
 * Checks that what a layout says about places fits together and fits the pixels it draws. The
 * tests up to the brushes ask the layout alone, through character regions, caret positions and hit
 * tests; the later ones draw into a render target and look for ink. Indices count UTF-16 units,
 * while a region covers a whole character of perhaps several units, so loops over a text move on
 * by the region's count and not by one.
 */
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/drawing/drawing_session.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

const CanvasTextFormat Code{.font = {.family = {u"DejaVu Sans Mono"}, .size = 13}};
const CanvasTextFormat Interface{.font = {.family = {u"DejaVu Sans"}, .size = 13}};

double Column() {
    return MeasureFont(Code.font).spaceWidth;
}

TEST(CanvasTextLayout, FindsEveryCharacterWhereItDrawsIt) {
    // Plain, proportional, combined, in pairs, joined, mixed directions, tabs.
    const std::u16string texts[] = {
        u"plain code",
        u"WAVE To fly",
        u"e\u0301x \U0001F600!",
        u"abc \u05E9\u05DC\u05D5\u05DD def",
        u"\u0633\u0644\u0627\u0645 12",
        u"a\tb\tc",
    };
    for (const auto& format : {Code, Interface}) {
        for (const auto& text : texts) {
            CanvasTextLayout layout(text, format, 0);
            int length = static_cast<int>(text.size());
            // The header has no step; the index moves at the end of the body by the length of the
            // character found.
            for (int index = 0; index < length;) {
                auto regions = layout.GetCharacterRegions(index, 1);
                ASSERT_EQ(regions.size(), 1u);
                const auto& region = regions[0];
                EXPECT_EQ(region.characterIndex, index) << testing::PrintToString(text);
                // A character without width has no inside that a point could hit, so only its
                // caret is checked.
                if (region.bounds.width > 0) {
                    auto hit = layout.HitTest(region.bounds.Center());
                    EXPECT_TRUE(hit.isInside);
                    EXPECT_EQ(hit.region.characterIndex, index) << testing::PrintToString(text);
                }
                // The caret before a character stands where reading it begins: at its left edge,
                // or at its right edge if the text runs to the left.
                double leadingEdge = region.isRightToLeft ? region.bounds.Right() : region.bounds.x;
                EXPECT_NEAR(layout.GetCaretPosition(index).x, leadingEdge, 0.01);
                index += region.characterCount;
            }
        }
    }
}

TEST(CanvasTextLayout, MeansTheWholeCharacterByAnyOfItsUnits) {
    CanvasTextLayout layout(u"a\U0001F600b", Code, 0);
    // The emoji takes units 1 and 2. Asked about 2, its second half, the layout answers with the
    // region that starts at 1, and the caret does not stand inside the pair.
    auto region = layout.GetCharacterRegions(2, 1)[0];
    EXPECT_EQ(region.characterIndex, 1);
    EXPECT_EQ(region.characterCount, 2);
    EXPECT_EQ(layout.GetCaretPosition(2), layout.GetCaretPosition(1));
}

TEST(CanvasTextLayout, KeepsJoinedEmojiWhole) {
    // The emojis follow each other without blanks, so the layout must find the borders itself. The
    // two flags are four regional indicators in a row and have to be parted after the second; the
    // family of three people with two joiners is one character of 8 units.
    const std::u16string emojis[] = {
        u"\U0001F680",
        u"\U0001F1E9\U0001F1EA",
        u"\U0001F1EB\U0001F1F7",
        u"\U0001F44D\U0001F3FD",
        u"\u2764\uFE0F\u200D\U0001F525",
        u"\u2705",
        u"\U0001F468\u200D\U0001F469\u200D\U0001F467",
        u"\U0001F680",
    };
    std::u16string text;
    for (const auto& emoji : emojis) text += emoji;
    CanvasTextLayout layout(text, Code, 0);
    for (int index = 0; const auto& emoji : emojis) {
        auto region = layout.GetCharacterRegions(index, 1)[0];
        EXPECT_EQ(region.characterIndex, index);
        EXPECT_EQ(region.characterCount, static_cast<int>(emoji.size())) << testing::PrintToString(emoji);
        index += region.characterCount;
    }
}

TEST(CanvasTextLayout, RunsEachScriptItsOwnWay) {
    CanvasTextLayout layout(u"ab \u05D0\u05D1\u05D2 cd", Code, 0);
    // The nine units form three runs: 0 to 2 leftmost, the Hebrew letters 3 to 5, and 6 to 8.
    // There is one region for each, in the order of the text.
    auto regions = layout.GetCharacterRegions(0, 9);
    ASSERT_EQ(regions.size(), 3u);
    EXPECT_FALSE(regions[0].isRightToLeft);
    EXPECT_TRUE(regions[1].isRightToLeft);
    EXPECT_EQ(regions[1].characterIndex, 3);
    EXPECT_EQ(regions[1].characterCount, 3);
    EXPECT_NEAR(regions[1].bounds.x, regions[0].bounds.Right(), 0.01);
    // Within the Hebrew run a higher index lies further to the left.
    EXPECT_GT(layout.GetCaretPosition(3).x, layout.GetCaretPosition(4).x);

    // In a paragraph that runs to the left, the first word stands on the right.
    CanvasTextFormat leftward = Code;
    leftward.isRightToLeft = true;
    CanvasTextLayout turned(u"ab \u05D0\u05D1\u05D2 cd", leftward, 0);
    // Index 0 starts "ab" and index 7 starts "cd", so the first word is now to the right of the
    // last.
    EXPECT_GT(turned.GetCaretPosition(0).x, turned.GetCaretPosition(7).x);
}

TEST(CanvasTextLayout, ShowsALineBreakAsABoxWithoutWidth) {
    CanvasTextLayout layout(u"ab\ncd", Code, 0);
    // The three units are "b", the line break and "c". The break gets a region of its own with no
    // width, at the end of its line and as high as the line.
    auto regions = layout.GetCharacterRegions(1, 3);
    ASSERT_EQ(regions.size(), 3u);
    double height = layout.LineMetrics()[0].height;
    EXPECT_EQ(regions[0].bounds, Rect(Column(), 0, Column(), height));
    EXPECT_EQ(regions[1].bounds, Rect(2 * Column(), 0, 0, height));
    EXPECT_EQ(regions[2].bounds, Rect(0, height, Column(), height));

    EXPECT_EQ(layout.GetCaretPosition(2), Point(2 * Column(), 0));
    // Index 5 is the length of the text, which is a valid caret position after the last character.
    EXPECT_EQ(layout.GetCaretPosition(5), Point(2 * Column(), height));
}

TEST(CanvasTextLayout, AnswersWithTheNearestCharacterOutside) {
    CanvasTextLayout layout(u"ab\ncd", Code, 0);
    double height = layout.LineMetrics()[0].height;
    auto right = layout.HitTest({500, 1});
    EXPECT_FALSE(right.isInside);
    // Right of the first line the nearest character is "b" at 1, not the line break at 2. Below
    // the text and to its left it is "c" at 3, the first of the last line.
    EXPECT_EQ(right.region.characterIndex, 1);
    EXPECT_TRUE(right.isTrailingHalf);
    auto below = layout.HitTest({-5, 10 * height});
    EXPECT_FALSE(below.isInside);
    EXPECT_EQ(below.region.characterIndex, 3);
    EXPECT_FALSE(below.isTrailingHalf);
    // One unit below the top of the second line, 0.8 of a column is past the middle of "c".
    EXPECT_TRUE(layout.HitTest({0.8 * Column(), height + 1}).isTrailingHalf);
    // Even empty text gives an answer, a region of no characters.
    EXPECT_EQ(CanvasTextLayout(u"", Code, 0).HitTest({5, 5}).region.characterCount, 0);
}

TEST(CanvasTextLayout, PaintsEachRangeInItsBrush) {
    CanvasTextLayout layout(u"MMMM", Code, 0);
    auto red = Make<SolidColorBrush>(Color::FromRgb(0xFF0000));
    layout.SetBrush(1, 2, red);
    // Outside the range there is no brush, so those letters take the colour given to
    // DrawTextLayout, here blue.
    EXPECT_EQ(layout.GetBrush(0), nullptr);
    EXPECT_EQ(layout.GetBrush(2), red);

    CanvasRenderTarget target({60, 20});
    // The session is a temporary that ends with this statement, before the first pixel is read.
    target.CreateDrawingSession().DrawTextLayout(layout, {0, 0}, Color::FromRgb(0x0000FF));
    for (int column = 0; column < 4; ++column) {
        int redness = 0;
        int blueness = 0;
        for (int x = 0; x < 8; ++x) {
            for (int y = 0; y < 16; ++y) {
                Color color = target.PixelAt(column * static_cast<int>(Column()) + x, y);
                // Weighted by alpha, so that fully transparent pixels add nothing, whatever colour
                // they hold.
                redness += color.r * color.a;
                blueness += color.b * color.a;
            }
        }
        bool isRed = column == 1 || column == 2;
        EXPECT_EQ(redness > 0, isRed);
        EXPECT_EQ(blueness > 0, !isRed);
    }
}

TEST(CanvasTextLayout, DrawsTheSameLetterAlikeEverywhere) {
    // At whole scales, and at 1.25 where the font allows it, a letter never falls between pixels.
    for (double scale : {1.0, 1.25, 2.0}) {
        CanvasRenderTarget target({100, 20}, 96 * scale);
        target.CreateDrawingSession().DrawTextLayout(CanvasTextLayout(u"nnnnnnnnn", Code, 0), {3, 2}, Colors::Black);
        // Drawing uses units but PixelAt counts pixels, so the column width and the starting point
        // are both scaled. At 1.25 the start at 3 becomes 3.75 and is rounded to pixel 4.
        int step = static_cast<int>(std::lround(Column() * scale));
        int first = static_cast<int>(std::lround(3 * scale));
        for (int letter = 1; letter < 9; ++letter) {
            for (int y = 0; y < target.PixelHeight(); ++y) {
                for (int x = 0; x < step; ++x) {
                    // Each letter is compared with the first one pixel by pixel, so a shift by a
                    // fraction of a pixel would show in its smoothed edges.
                    ASSERT_EQ(target.PixelAt(first + x, y), target.PixelAt(first + letter * step + x, y))
                        << "scale " << scale << ", letter " << letter;
                }
            }
        }
    }
}

TEST(CanvasTextLayout, DrawsMarksAboveTheirLetters) {
    // Hack has letters with a diaeresis, but no diaeresis.
    for (const char16_t* family : {u"Hack", u"DejaVu Sans Mono"}) {
        const CanvasTextFormat format{.font = {.family = {family}, .size = 13}};
        int column = static_cast<int>(MeasureFont(format.font).spaceWidth);
        CanvasRenderTarget target({40, 20});
        target.CreateDrawingSession().DrawTextLayout(CanvasTextLayout(u"a\u0308 ", format, 0), {0, 0}, Colors::Black);
        int ink = 0;
        // Ink beyond the first column would mean that the mark had been given a place beside its
        // letter. The scan starts one pixel further on, which leaves a little room at the letter's
        // edge.
        for (int x = column + 1; x < 40; ++x) {
            for (int y = 0; y < 20; ++y) ink += target.PixelAt(x, y).a;
        }
        EXPECT_EQ(ink, 0) << testing::PrintToString(format.font.family.source);
    }
}

TEST(CanvasTextLayout, DrawsOneLineOfSeveral) {
    CanvasTextLayout layout(u"##\n\n##", Code, 0);
    CanvasRenderTarget target({40, 60});
    {
        // The inner block ends the session before the pixels are looked at.
        auto session = target.CreateDrawingSession();
        // Index 2 is the last of the three lines, so 3 is refused. The point gives the top of that
        // line itself: its ink is in rows 20 to 35, and the two lines above it do not push it
        // down.
        session.DrawTextLine(layout, 2, {0, 20}, Colors::Black);
        EXPECT_THROW(session.DrawTextLine(layout, 3, {0, 0}, Colors::Black), base::ArgumentOutOfRangeException);
    }
    auto hasInk = [&](int top, int bottom) {
        for (int y = top; y < bottom; ++y) {
            for (int x = 0; x < 40; ++x) {
                if (target.PixelAt(x, y).a > 0) return true;
            }
        }
        return false;
    };
    EXPECT_FALSE(hasInk(0, 20));
    EXPECT_TRUE(hasInk(20, 36));
    EXPECT_FALSE(hasInk(36, 60));
}

}  // namespace
}  // namespace veltramond::platform
