/*
 * Checks how positions in the text relate to steps of the caret and to places on the screen. A
 * position is a line and a character; its offset counts UTF-16 units, so one visible character can
 * take several. The first tests step across such characters, hidden text and wrapped rows, the
 * later ones move between rows and convert points at a given zoom and scroll state.
 */
#include "veltramond/editor/tests/text_view_fixture.h"
#include "veltramond/editor/tests/typing_fixture.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using text::TextPosition;

// One object serves as both tags: it marks text as collapsed and reserves room for what stands in
// its place.
class Placeholder final : public Object, public IIntraTextSpacerTag, public ICollapsedRegionTag {
public:
    Value Key() const override { return 1; }
    platform::Size Size() const override { return {20, 8}; }
    double Baseline() const override { return 8; }
};

TEST(Positions, StepsCrossWholeCharacters) {
    // The emoji takes characters 1 and 2, so a step from 1 leads to 3. Five steps from the start
    // pass 1, 3, 4 and the line break, and end at 1 on the next line. In virtual space the steps
    // go on past the end of the line, even if wrapping is allowed, and on lines below the text.
    struct {
        TextPosition from;
        int delta;
        bool wraps, inVirtualSpace;
        TextPosition to;
    } cases[] = {
        {{0, 0}, 0, true, false, {0, 0}},  {{0, 3}, -1, true, false, {0, 1}},  {{0, 1}, 1, true, false, {0, 3}},
        {{0, 1}, 1, false, true, {0, 3}},  {{0, 4}, 1, true, false, {1, 0}},   {{0, 4}, 1, false, false, {0, 4}},
        {{1, 0}, -1, true, false, {0, 4}}, {{1, 0}, -1, false, false, {1, 0}}, {{0, 0}, -5, true, false, {0, 0}},
        {{1, 0}, 5, true, false, {1, 2}},  {{0, 0}, 5, true, false, {1, 1}},   {{0, 4}, 3, true, true, {0, 7}},
        {{0, 7}, -5, true, true, {0, 1}},  {{4, 2}, -1, false, true, {4, 1}},
    };
    TypingFixture editor(u"a\U0001F600b\ncd");
    for (const auto& each : cases) {
        EXPECT_EQ(editor.View().PositionFinder().GetPositionForCharacterDelta(each.from, each.delta, each.wraps,
                                                                              each.inVirtualSpace),
                  each.to);
    }
}

TEST(Positions, StepsCrossLettersWithTheirMarks) {
    // A letter with two accents, a family, a flag.
    TypingFixture editor(u"|xa\u0323\u0302\U0001F468\u200D\U0001F467\U0001F1EB\U0001F1F7y");
    // The letter with its accents takes 3 units, the family 5 (two pairs and a joiner) and the
    // flag 4 (two pairs).
    const std::vector<int32_t> places = {0, 1, 4, 9, 13, 14};
    auto press = [&](platform::VirtualKey key) {
        editor.host.PressKey(key);
        return editor.Selection().CaretOffset();
    };
    for (size_t i = 1; i < places.size(); ++i) EXPECT_EQ(press(platform::VirtualKey::Right), places[i]);
    for (size_t i = places.size() - 1; i-- > 0;) EXPECT_EQ(press(platform::VirtualKey::Left), places[i]);
    press(platform::VirtualKey::Right);
    // Delete removes the letter together with both accents.
    press(platform::VirtualKey::Delete);
    EXPECT_EQ(editor.Text(), u"x|\U0001F468\u200D\U0001F467\U0001F1EB\U0001F1F7y");
}

TEST(Positions, PlacesLeadBetweenWholeCharacters) {
    // A vowel sign without its letter changes how the row is measured.
    TypingFixture editor(u"  \U0001F600/\u093F}a\U0001F468\u200D\U0001F467k");
    const auto& snapshot = editor.View().CurrentSnapshot();
    using enum LocationToPositionAlgorithm;
    for (auto algorithm : {BestFit, Absolute, Block}) {
        // Tries points one unit apart, so that places within a wide character are hit as well.
        for (double x = 0; x < 150; ++x) {
            auto position = editor.View().LocationToPosition({x, 5}, algorithm);
            if (position.IsEmpty()) continue;
            // A range of zero length means that the position lies on a boundary and not inside a
            // character.
            EXPECT_TRUE(snapshot->GetCharacterTextRange(position.character).IsZeroLength()) << x << " " << int(algorithm);
        }
    }
}

TEST(Positions, StepsCrossHiddenTextAtOnce) {
    TypingFixture editor(u"if {\n  one\n}\nend");
    auto tag = Make<Placeholder>();
    // From the opening brace up to and including the closing one; offset 12 is the line break
    // after it.
    text::TextSnapshotRange hidden(editor.Document().CurrentSnapshot(), 3, 12);
    // An empty range: it makes a gap in front of the f and hides nothing.
    text::TextSnapshotRange marked(editor.Document().CurrentSnapshot(), 1, 1);
    AddTestTagger<ICollapsedRegionTag>(editor.corvanta->Document())->Add(hidden, tag);
    auto spacers = AddTestTagger<IIntraTextSpacerTag>(editor.corvanta->Document());
    spacers->Add(hidden, tag);
    spacers->Add(marked, tag, text::TextRangeTrackingModes::Default);

    auto step = [&](int32_t offset, int delta) {
        auto& view = editor.View();
        return view.PositionToOffset(
            view.PositionFinder().GetPositionForCharacterDelta(view.OffsetToPosition(offset), delta, true));
    };
    // The whole hidden range is one step in either direction.
    EXPECT_EQ(step(3, 1), 12);
    EXPECT_EQ(step(12, -1), 3);
    // A gap in front of a character is no step.
    EXPECT_EQ(step(0, 1), 1);
    EXPECT_EQ(step(1, 1), 2);
    EXPECT_EQ(step(2, -1), 1);
    EXPECT_EQ(step(1, -1), 0);
}

TEST(Positions, SoftLineBreaksTakeNoStep) {
    TypingFixture editor(u"aaaaaaaa bbbbbbbb cccccccc\nd", {140, 300});
    editor.corvanta->SetIsWordWrapEnabled(true);
    editor.host.RunUntilIdle();
    auto& finder = editor.View().PositionFinder();
    // All that follows depends on the first row ending at offset 9, so the test stops here if the
    // width gives another break.
    ASSERT_EQ(editor.View().GetViewLine(9)->StartOffset(), 9);

    // The same offset has two places: the end of the upper row and the start of the lower one.
    // Stepping leads from both to a real neighbour, 10 or 8, and never just from one place to the
    // other.
    TextPosition upperEnd{0, 9, false}, lowerStart{0, 9, true};
    EXPECT_EQ(finder.GetPositionForCharacterDelta(upperEnd, 1, true), TextPosition(0, 10));
    EXPECT_EQ(finder.GetPositionForCharacterDelta(lowerStart, -1, true), TextPosition(0, 8));
    // A step back onto the break lands at the start of the lower row.
    EXPECT_TRUE(finder.GetPositionForCharacterDelta({0, 10}, -1, true).hasFarAffinity);
    EXPECT_EQ(finder.GetPositionForLineStart(upperEnd), TextPosition(0, 0));
    EXPECT_EQ(finder.GetPositionForLineEnd(lowerStart), TextPosition(0, 18));
    EXPECT_EQ(finder.GetPositionForLineDelta(lowerStart, 1), TextPosition(0, 18));
    // Character 12 is the fourth in its row, so one row up it becomes character 3.
    EXPECT_EQ(finder.GetPositionForLineDelta({0, 12}, -1), TextPosition(0, 3));
}

TEST(Positions, MovingUpAndDownKeepsTheColumn) {
    TypingFixture editor(u"abcdef\na\nabcdef|");
    auto& selection = editor.Selection();
    auto& finder = editor.View().PositionFinder();
    for (int32_t line = 1; line >= 0; --line) {
        // Has to be open while the caret is set, so that the short line does not replace the
        // remembered column. The caret stops at 1 there and is back at 6 on the line above.
        auto batch = selection.CreateBatch(EditorViewSelectionBatchOptions::NoPreferredCaretHorizontalLocationsUpdate);
        selection.SetCaretPosition(finder.GetPositionForLineDelta(selection.CaretPosition(), -1,
                                                                  selection.GetPreferredCaretHorizontalLocations()[0]));
        EXPECT_EQ(selection.CaretPosition(), TextPosition(line, line == 1 ? 1 : 6));
    }
    // There are just two lines below, so a step of five ends on the last one.
    EXPECT_EQ(finder.GetPositionForLineDelta({0, 3}, 5), TextPosition(2, 3));
    // With virtual space allowed, the column is kept even past the end of the short line.
    EXPECT_EQ(finder.GetPositionForLineDelta({0, 3}, 1, {}, true), TextPosition(1, 3));
}

TEST(Positions, PlacesAndTextBelongTogether) {
    std::u16string text;
    for (int i = 0; i < 100; ++i) text += u"0123456789012345678901234567890123456789\n";
    TypingFixture editor(text, {400, 300});
    editor.corvanta->SetZoomAnimationDuration(0);
    editor.corvanta->SetZoomLevel(2);
    editor.host.Advance(std::chrono::seconds(1));
    auto& view = editor.View();
    view.SetScrollState({.verticalAnchorTextPosition = {50, 0}, .horizontalAmount = 30});
    editor.host.RunUntilIdle();

    Rect viewport = view.TextAreaViewportBounds();
    Point place(viewport.x + 50, viewport.y + 10);
    // At zoom 2 the distances are halved and the scrolled part is added: 50 / 2 + 30 is 55, and 10
    // / 2 is 5.
    EXPECT_EQ(view.TransformToTextArea(place), Point(55, 5));
    EXPECT_EQ(view.TransformFromTextArea(Point(55, 5)), place);
    EXPECT_EQ(view.TransformFromTextArea(view.TransformToTextArea(viewport)), viewport);

    using enum LocationToPositionAlgorithm;
    double row = view.DefaultLineHeight();
    struct {
        double rows;
        int32_t bestLine;
        bool isAbsolute;
    } cases[] = {{0, 50, true}, {1.5, 51, true}, {-1, 49, false}, {-2.5, 47, false}, {-1000, 0, false}, {1000, 100, false}};
    for (const auto& each : cases) {
        EXPECT_EQ(view.LocationToPosition({40, each.rows * row}, BestFit).line, each.bestLine);
        EXPECT_EQ(view.LocationToPosition({40, each.rows * row}, Absolute).IsEmpty(), !each.isAbsolute);
    }
    editor.corvanta->SetIsVirtualSpaceAtDocumentEndEnabled(true);
    // Virtual space adds one line below the text, and even a place far below leads no further than
    // that.
    EXPECT_EQ(view.LocationToPosition({40, 1000 * row}, BestFit).line, 101);
    EXPECT_TRUE(view.IsVirtualLine({101, 0}));
    // The lines have 40 characters, so 40 is the line end. The second argument decides whether
    // this place counts as virtual; the last digit, at 39, does not.
    EXPECT_TRUE(view.IsVirtualCharacter({50, 40}, true));
    EXPECT_FALSE(view.IsVirtualCharacter({50, 40}, false));
    EXPECT_FALSE(view.IsVirtualCharacter({50, 39}, true));
}

}  // namespace
}  // namespace veltramond::editor
