/*
 * Lays out lines of up to a million characters, unwrapped and wrapped at words, and compares their
 * places and ranges with what can be worked out from the text. Dividing by the width of a column
 * turns coordinates into character counts. Wrapped rows have to join end to start, whether they
 * are reached by scrolling or by stepping from one to the next.
 */
#include "veltramond/editor/tests/text_view_fixture.h"

#include <gtest/gtest.h>
#include <numeric>

namespace veltramond::editor {
namespace {

using text::TextPosition;

/// Words of nine letters, so that rows of ten are full.
std::u16string Words(int length) {
    std::u16string text(static_cast<size_t>(length), u'x');
    for (size_t i = 9; i < text.size(); i += 10) text[i] = u' ';
    return text;
}

TEST(LongLines, AreAsWideAsTheirText) {
    constexpr int Length = 1'000'000;
    TextViewFixture fixture(Words(Length) + u"\nend");
    auto& view = *fixture.view;
    const auto& line = *view.VisibleViewLines()[0];
    double column = fixture.Column();
    EXPECT_EQ(line.TextRangeIncludingLineTerminator(), text::TextRange(0, Length + 1));
    EXPECT_NEAR(line.Bounds().width / column, Length, 1e-3);
    EXPECT_EQ(view.VisibleViewLines().Count(), 2);

    for (int offset : {0, 4095, 4096, 4097, 500'000, Length - 1, Length}) {
        TextBounds bounds = line.GetCharacterBounds(offset);
        EXPECT_NEAR(bounds.rect.x / column, offset, 1e-3) << offset;
        // One unit to the right of the left edge is still nearest to that edge, so the same offset
        // comes back.
        EXPECT_EQ(line.LocationToPosition(bounds.rect.x + 1, LocationToPositionAlgorithm::BestFit).character, offset);
    }
    auto boxes = line.GetTextBounds(text::TextRange(4000, 13'000));
    double width =
        std::accumulate(boxes.begin(), boxes.end(), 0.0, [](double sum, auto& box) { return sum + box.rect.width; });
    EXPECT_NEAR(width / column, 9000, 1e-3);
}

TEST(LongLines, WrapPieceByPiece) {
    constexpr int Length = 50'000;
    TextViewFixture fixture(Words(Length) + u"\nend", 10, 6, WordWrapMode::Word);
    auto& view = *fixture.view;
    // From the start, from the middle, and after an edit: rows follow each other without gap or overlap.
    for (int offset : {0, 25'000, 25'001, 49'000}) {
        view.SetScrollState({.verticalAnchorTextPosition = {0, offset}});
        // Five characters go in shortly before the anchor, so the words after them no longer start
        // at multiples of ten.
        if (offset == 25'001) fixture.Replace(24'990, 0, u"yy yy");
        const auto& lines = view.VisibleViewLines();
        EXPECT_GE(lines.Count(), 6);
        for (int i = 1; i < lines.Count(); ++i) {
            EXPECT_EQ(lines[i]->StartOffset(), lines[i - 1]->EndOffsetIncludingLineTerminator());
            EXPECT_TRUE(lines[i]->IsWrapped());
        }
    }
    // The whole way down, and up again.
    int rows = 0;
    int32_t end = 0;
    for (auto line = view.GetViewLine(0); !line->IsLastLine(); line = line->NextLine(), ++rows) {
        ASSERT_EQ(line->StartOffset(), end);
        end = line->EndOffsetIncludingLineTerminator();
    }
    // Rows of ten make 5000 for the wrapped line; the 50 either way leave room for the edit.
    EXPECT_NEAR(rows, Length / 10, Length / 1000);
    auto farther = view.GetViewLine(30'000);
    // Going up 200 rows and down again has to meet the same row starts.
    EXPECT_EQ(view.GetViewLine(*view.GetViewLine(*farther, -200), 200)->StartOffset(), farther->StartOffset());
}

TEST(LongLines, ShowEachWordOnce) {
    std::u16string text;
    // Word lengths run 1, 2, 5, 10, 6, 4 and so on, never above 10, so rows of 30 columns break
    // after varying numbers of words.
    for (size_t i = 0; text.size() < 40'000; ++i) text += std::u16string(1 + i * i % 11, u'x') + u' ';
    TextViewFixture fixture(text, 30, 6, WordWrapMode::Word);
    int32_t end = 0;
    for (auto line = fixture.view->GetViewLine(0); !line->IsLastLine(); line = line->NextLine()) {
        ASSERT_EQ(line->StartOffset(), end);
        end = line->EndOffsetIncludingLineTerminator();
    }
}

TEST(LongLines, ScrollByPagesWithinALine) {
    TextViewFixture fixture(Words(1'000'000), 10, 50, WordWrapMode::Word);
    EXPECT_EQ(fixture.view->GetViewLine(1'000'000)->TextRange(), text::TextRange(999'990, 1'000'000));
    // A million characters in rows of ten make 100'000 rows, so row 50'000 is halfway, near
    // character 500'000.
    fixture.ScrollTo(0, 50'000);
    fixture.view->VisibleViewLines();
    EXPECT_NEAR(fixture.view->ScrollState().verticalAnchorTextPosition.character, 500'000, 50'000);
}

}  // namespace
}  // namespace veltramond::editor
