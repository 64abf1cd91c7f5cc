/*
 * Checks which lines a text view lays out and what it tells about them. The tests scroll or edit
 * through the fixture and then ask for the visible lines, which brings the layout up to date;
 * listeners hear of it when PerformLayoutAndTell runs. Numbered lines often serve as text, so that
 * a line's text names its place in the document.
 */
#include "veltramond/base/log.h"
#include "veltramond/editor/tests/text_view_fixture.h"

#include <gtest/gtest.h>
#include <utility>

namespace veltramond::editor {
namespace {

using Texts = std::vector<std::u16string>;
using Numbers = std::vector<double>;

std::u16string NumberedLines(int count) {
    std::u16string text;
    for (int i = 0; i < count; ++i) {
        for (char digit : std::to_string(i)) text += static_cast<char16_t>(digit);
        if (i + 1 < count) text += u'\n';
    }
    return text;
}

TEST(ViewLineLayout, FillsTheViewFromWhereItIsScrolledTo) {
    struct Case {
        int lineCount;
        int line;
        double rowsAbove;
        bool canScrollPastDocumentEnd;
        Texts texts;
        double firstTop;
    };
    const Case cases[] = {
        {1, 0, 0, false, {u"0"}, 0},
        {9, 0, 0, false, {u"0", u"1", u"2", u"3"}, 0},
        {9, 3, 0, false, {u"3", u"4", u"5", u"6"}, 0},
        {9, 3, 0.5, false, {u"3", u"4", u"5", u"6", u"7"}, -0.5},
        {9, 3, -0.5, false, {u"2", u"3", u"4", u"5", u"6"}, -0.5},
        // The ends of the document hold.
        {9, 0, -2, false, {u"0", u"1", u"2", u"3"}, 0},
        {9, 8, 0, false, {u"5", u"6", u"7", u"8"}, 0},
        {9, 99, 0, false, {u"5", u"6", u"7", u"8"}, 0},
        {2, 1, 0, false, {u"0", u"1"}, 0},
        {9, 8, 0, true, {u"8"}, 0},
        {9, 8, 3, true, {u"8"}, 0},
    };
    for (const Case& each : cases) {
        TextViewFixture fixture(NumberedLines(each.lineCount), 40, 4);
        fixture.ScrollTo(each.line, each.rowsAbove, each.canScrollPastDocumentEnd);
        std::string place = "case " + std::to_string(&each - cases);
        Texts texts = fixture.VisibleTexts();
        // The next row touches the edge.
        if (texts.size() > each.texts.size()) texts.resize(each.texts.size());
        EXPECT_EQ(texts, each.texts) << place;
        EXPECT_NEAR(fixture.VisibleTops().front(), each.firstTop, 1e-9) << place;
        // A line cut at the top is not the anchor. With the first top at -0.5, the second line
        // stands at 0.5 rows and the offset is its negative, -0.5.
        EXPECT_NEAR(fixture.view->ScrollState().verticalAmountOffset,
                    -fixture.view->VisibleViewLines()[each.firstTop < 0 ? 1 : 0]->Bounds().Top(), 1e-9)
            << place;
    }
}

TEST(ViewLineLayout, TellsWhatHasHappenedToEachLine) {
    TextViewFixture fixture(NumberedLines(20), 40, 3.5);
    std::vector<std::string> log;
    auto listening = fixture.view->TextAreaLayout().Subscribe([&](auto&, const TextViewTextAreaLayoutEventArgs& e) {
        auto add = [&](const char* what, const auto& lines) {
            for (const auto& line : lines) log.push_back(what + std::to_string(line->StartPosition().line));
        };
        add("+", e.addedOrUpdatedViewLines);
        add("~", e.translatedViewLines);
        add("-", e.removedViewLines);
    });
    using Log = std::vector<std::string>;

    auto arrange = [&] {
        fixture.Manager().PerformLayoutAndTell();
        return std::exchange(log, {});
    };

    EXPECT_EQ(arrange(), Log({"+0", "+1", "+2", "+3"}));
    fixture.ScrollTo(1);
    EXPECT_EQ(arrange(), Log({"+4", "~1", "~2", "~3", "-0"}));
    EXPECT_EQ(fixture.view->VisibleViewLines()[0]->TranslationY(), -fixture.Row());
    fixture.Replace(2, 0, u"x");
    EXPECT_EQ(arrange(), Log({"+1", "-1"}));
    fixture.Manager().InvalidateLayout();
    EXPECT_EQ(arrange(), Log());

    // Whoever asks for lines in between gets them, and listeners hear what became of it all.
    for (int line : {10, 0}) {
        fixture.ScrollTo(line);
        EXPECT_EQ(fixture.view->VisibleViewLines()[0]->StartPosition().line, line);
    }
    EXPECT_EQ(log, Log());
    EXPECT_EQ(arrange(), Log({"+0", "~1", "~2", "~3", "-4"}));
}

TEST(ViewLineLayout, WrapsBetweenWords) {
    // Ten columns hold "one two " with its eight characters, but not the next word as well; "three
    // four" fills its row exactly.
    TextViewFixture fixture(u"one two three four\n\nfive", 10, 20, WordWrapMode::Word);
    EXPECT_EQ(fixture.VisibleTexts(), Texts({u"one two ", u"three four", u"", u"five"}));
    const auto& lines = fixture.view->VisibleViewLines();
    EXPECT_FALSE(lines[0]->IsWrapped());
    EXPECT_TRUE(lines[1]->IsWrapped());
    EXPECT_EQ(lines[0]->MaxPosition(), lines[0]->EndPosition());
    EXPECT_EQ(lines[1]->MaxPosition().character, text::TextPosition::MaxCharacter);

    // Where the line is broken, both rows have the offset.
    EXPECT_EQ(fixture.view->GetViewLine(8, false), lines[0]);
    EXPECT_EQ(fixture.view->GetViewLine(8, true), lines[1]);
    // Start and end both lie at offset 8 and still lead to different rows, so these positions
    // carry more than an offset.
    EXPECT_EQ(fixture.view->GetViewLine(lines[1]->StartPosition()), lines[1]);
    EXPECT_EQ(fixture.view->GetViewLine(lines[0]->EndPosition()), lines[0]);
    // There is no virtual space between them.
    EXPECT_EQ(lines[0]->LocationToPosition(1000, LocationToPositionAlgorithm::BestFit, true), lines[0]->EndPosition());

    fixture.view->area.width *= 2;
    fixture.Manager().InvalidateForTextAreaSizeChange({}, fixture.view->area);
    EXPECT_EQ(fixture.VisibleTexts(), Texts({u"one two three four", u"", u"five"}));
}

TEST(ViewLineLayout, LaysOutNothingButWhatAnEditTouched) {
    TextViewFixture fixture(NumberedLines(100), 40, 10);
    struct Case {
        int offset;
        int length;
        std::u16string_view text;
        int newLines;
    };
    // Each on top of the former: typing, a new line, joining two, deleting one with its end, and all of it.
    const Case cases[] = {{5, 0, u"x", 1}, {5, 0, u"\n", 2}, {5, 1, u"", 2}, {2, 2, u"", 2}, {0, 190, u"y", 10}};
    for (const Case& each : cases) {
        auto before = fixture.view->VisibleViewLines();
        fixture.Replace(each.offset, each.length, each.text);
        int newLines = 0;
        for (const auto& line : fixture.view->VisibleViewLines()) newLines += std::ranges::count(before, line) == 0;
        EXPECT_LE(newLines, each.newLines) << "case " << &each - cases;
        // Lines that stay know their text, and where it is now.
        std::u16string text = fixture.Document()->CurrentSnapshot()->GetText(text::LineTerminator::Newline);
        for (const auto& line : fixture.view->VisibleViewLines()) {
            std::u16string shown = fixture.TextOf(*line);
            EXPECT_EQ(text.substr(static_cast<size_t>(line->StartOffset()), shown.size()), shown);
            EXPECT_EQ(line->StartPosition(), fixture.view->OffsetToPosition(line->StartOffset()));
        }
    }
}

/// A gap that cannot be measured as long as it is broken.
class BrokenSpacer final : public Object, public IIntraTextSpacerTag {
public:
    Value Key() const override { return nullptr; }
    platform::Size Size() const override {
        if (isBroken) throw base::InvalidOperationException(u"broken");
        return {};
    }
    double Baseline() const override { return 0; }

    bool isBroken = true;
};

TEST(ViewLineLayout, KeepsWhatIsShownWhenALayoutFails) {
    TextViewFixture fixture(NumberedLines(9), 40, 4);
    auto spacers = fixture.AddTagger<IIntraTextSpacerTag>();
    auto spacer = Make<BrokenSpacer>();
    spacers->Add(fixture.RangeOf(10, 11), spacer);
    int failures = 0;
    base::LogListener listener([&](const std::u16string&) { ++failures; });

    Texts before = fixture.VisibleTexts();
    fixture.ScrollTo(4);
    EXPECT_EQ(fixture.VisibleTexts(), before);
    // Asking again does not repeat the failed layout, so just one failure is logged.
    EXPECT_EQ(fixture.VisibleTexts(), before);
    EXPECT_EQ(failures, 1);
    spacer->isBroken = false;
    fixture.ScrollTo(3);
    EXPECT_EQ(fixture.VisibleTexts()[0], u"3");
}

TEST(ViewLineLayout, FindsItsPlaceFarAway) {
    for (auto wordWrapMode : {WordWrapMode::None, WordWrapMode::Word}) {
        TextViewFixture fixture(NumberedLines(1'000'000), 40, 50, wordWrapMode);
        fixture.ScrollTo(10, 500'000);
        fixture.view->VisibleViewLines();
        EXPECT_NEAR(fixture.view->ScrollState().verticalAnchorTextPosition.line, 500'010, 100'000);
        fixture.ScrollTo(500'000, -2'000'000);
        EXPECT_EQ(fixture.VisibleTexts()[0], u"0");
        fixture.ScrollTo(500'000, 2'000'000);
        EXPECT_EQ(fixture.view->VisibleViewLines()[49]->StartPosition().line, 999'999);
    }
}

}  // namespace
}  // namespace veltramond::editor
