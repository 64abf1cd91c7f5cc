/*
 * Checks what is drawn over and under the text: the order of layers, how long adornments live,
 * where decorations stand and how carets look. The tests add tags or adornments, let the host run
 * until it is idle so that the view lays out its lines, and then read the adornments back from
 * their layer. Places in pixels are divided by the default character width and line height, so
 * that expectations can be given as columns and rows whatever the font.
 */
#include "veltramond/editor/marks/squiggle_tag.h"
#include "veltramond/editor/tests/text_view_fixture.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/adornments/decoration_adornment_manager.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/selection/caret_manager.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using text::TextChangeTypes;

TEST(Adornments, LayersLieAsTheySay) {
    TypingFixture editor(u"a");
    using Definitions = AdornmentLayerDefinitions;
    // The placements are told from the side of the named layer: Text Foreground comes after this
    // one and Selection before it.
    AdornmentLayerDefinition own(
        u"Mine", {{u"Text Foreground", text::OrderPlacement::After}, {u"Selection", text::OrderPlacement::Before}});
    editor.View().GetAdornmentLayer(Definitions::Squiggle());
    editor.View().GetAdornmentLayer(own);
    std::vector<std::u16string> keys;
    for (const auto& layer : editor.View().TextArea()->Layers()) keys.push_back(layer->Key());
    auto placeOf = [&](std::u16string_view key) { return std::ranges::find(keys, key) - keys.begin(); };
    std::u16string_view expected[] = {u"Text Background", u"Highlight",       u"Selection",
                                      u"Squiggle",        u"Text Foreground", u"Caret"};
    // Each key is compared with its neighbour before it, hence the start at the second. Other
    // layers may lie between them.
    for (auto key = std::begin(expected) + 1; key != std::end(expected); ++key) EXPECT_LT(placeOf(key[-1]), placeOf(*key));
    EXPECT_LT(placeOf(u"Selection"), placeOf(u"Mine"));
    EXPECT_LT(placeOf(u"Mine"), placeOf(u"Text Foreground"));
    EXPECT_THROW(AdornmentLayerDefinition(u""), base::ArgumentNullException);
}

TEST(Adornments, StayWithTheirTextAsLongAsItIsSeen) {
    std::u16string text;
    // Each line takes 11 offsets with its break, and 300 of them are far more than the view can
    // show, so scrolling can put the first ones out of sight.
    for (int i = 0; i < 300; ++i) text += u"0123456789\n";
    TypingFixture editor(text);
    auto layer = editor.View().GetAdornmentLayer(AdornmentLayerDefinitions::Squiggle());
    std::vector<int> removed;
    // The tag is the offset at which the adornment was first put. It does not change when the text
    // moves, so the list of removed ones can name them by it.
    auto add = [&](int start, int end) {
        text::TextSnapshotRange range(editor.Document().CurrentSnapshot(), start, end);
        return layer->AddAdornment(
            AdornmentChangeReason::Other, [](auto&, auto&) {}, Rect(), {.tag = start, .snapshotRange = range},
            [&removed](const Adornment& adornment) { removed.push_back(adornment.Anchor().tag.As<int>()); });
    };
    auto first = add(5, 8);
    auto second = add(13, 15);
    editor.Document().InsertText(TextChangeTypes::Typing, 0, u"\n\n");
    editor.host.RunUntilIdle();
    // Two characters were inserted in front, so 5 has become 7. The second is still found by its
    // old tag 13, though its text now begins at 15.
    EXPECT_EQ(first->Anchor().snapshotRange->StartOffset(), 7);
    EXPECT_EQ(layer->FindAdornments(Value(13)), std::vector{second});

    editor.View().SetScrollState({.verticalAnchorTextPosition = {3, 0}});
    editor.host.RunUntilIdle();
    EXPECT_EQ(removed, std::vector{5});
    editor.corvanta->SetDocument(nullptr);
    editor.host.RunUntilIdle();
    EXPECT_EQ(removed, (std::vector{5, 13}));
    // It went with the document, so there is nothing left to remove.
    EXPECT_FALSE(layer->RemoveAdornment(AdornmentChangeReason::Other, second));
}

class HiddenText final : public Object, public ICollapsedRegionTag {};

class Mark final : public Object, public text::IClassificationTag {
public:
    const Ref<text::IClassificationType>& ClassificationType() const override { return type; }

private:
    // Never set, so a mark reports an empty type. It is a member because the getter returns a
    // reference, which needs something that lives as long as the mark.
    Ref<text::IClassificationType> type;
};

/// Notes the columns of each box that it is asked to draw.
class MarkManager final : public DecorationAdornmentManagerBase<text::IClassificationTag> {
    CLASS(MarkManager, DecorationAdornmentManagerBase<text::IClassificationTag>)
public:
    explicit MarkManager(TextView& view) : DecorationAdornmentManagerBase(view, AdornmentLayerDefinitions::Highlight()) {}

    // Turns the boxes back into columns, from the left edge up to but not including the right one.
    // Rounding takes up the small errors of pixel widths. Rows are not told, so a box in the
    // second line looks like one in the first.
    std::vector<std::pair<int, int>> Columns() const {
        std::vector<std::pair<int, int>> columns;
        double width = View().DefaultCharacterWidth();
        for (const auto& each : AdornmentLayer()->Adornments()) {
            if (!each->Anchor().viewLine) continue;
            double left = each->Location().x / width;
            columns.emplace_back(std::lround(left), std::lround(left + each->Size().width / width));
        }
        return columns;
    }

protected:
    // Draws nothing, but keeps the box and its view line, from which Columns reads the result.
    void AddAdornment(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine,
                      const text::TagSnapshotRange<text::IClassificationTag>& tagRange, const TextBounds& bounds) override {
        AdornmentLayer()->AddAdornment(reason, [](auto&, auto&) {}, bounds.rect,
                                       {.tag = tagRange.tag, .viewLine = viewLine});
    }
};

TEST(Adornments, DecorationsCoverTheTextThatIsShown) {
    TypingFixture editor(u"0123456789\nabc\n");
    auto language = editor.Document().Language();
    auto provider = Make<AdornmentManagerProvider<MarkManager>>(u"Marks");
    language->RegisterService<IAdornmentManagerProvider>(provider);
    auto manager = base::As<MarkManager>(provider->GetAdornmentManager(editor.View()));
    editor.View().AddAdornmentManager(manager);
    // Asking again for the same view gives the same manager as long as the language stays.
    EXPECT_EQ(provider->GetAdornmentManager(editor.View()), manager);

    auto rangeOf = [&](int start, int end) {
        return text::TextSnapshotRange(editor.Document().CurrentSnapshot(), start, end);
    };
    auto marks = AddTestTagger<text::IClassificationTag>(editor.corvanta->Document());
    using Columns = std::vector<std::pair<int, int>>;
    marks->Add(rangeOf(2, 8), Make<Mark>());
    marks->Add(rangeOf(12, 13), Make<Mark>());
    editor.host.RunUntilIdle();
    EXPECT_EQ(manager->Columns(), (Columns{{2, 8}, {1, 2}}));

    // Hiding 4 to 6 cuts the mark from 2 to 8 in two. The rest, 6 to 8, moves up to where the
    // hidden text was and is drawn at 4 to 6.
    AddTestTagger<ICollapsedRegionTag>(editor.corvanta->Document())->Add(rangeOf(4, 6), Make<HiddenText>());
    editor.host.RunUntilIdle();
    auto columns = manager->Columns();
    // The new layout need not add the boxes in the order of the text.
    std::ranges::sort(columns);
    EXPECT_EQ(columns, (Columns{{1, 2}, {2, 4}, {4, 6}}));

    // A line break is text, too. What ends with it leaves the empty last line alone.
    marks->Clear();
    // Offset 14 is the break behind "abc", at column 3, and 15 is the start of the last line. The
    // break gets a box one character wide.
    marks->Add(rangeOf(14, 15), Make<Mark>());
    editor.host.RunUntilIdle();
    EXPECT_EQ(manager->Columns(), (Columns{{3, 4}}));

    // A manager that came with a language goes with it, and the next request makes another one.
    editor.Document().SetLanguage(text::SyntaxLanguage::PlainText());
    EXPECT_NE(provider->GetAdornmentManager(editor.View()), manager);
}

TEST(Adornments, DecorationsStandWithTheirTextWhateverHappensInATurn) {
    TypingFixture editor(u"ab\ncd\nef");
    auto mistakes = AddTestTagger<ISquiggleTag>(editor.corvanta->Document());
    auto add = [&](int start) {
        // The range belongs to the snapshot of this very moment, and later edits carry it along.
        mistakes->Add({editor.Document().CurrentSnapshot(), start, start + 1}, Make<SquiggleTag>());
    };
    // The line and column of each, in the order of the text.
    auto places = [&] {
        editor.host.RunUntilIdle();
        std::vector<std::pair<int, int>> found;
        for (const auto& each : editor.View().GetAdornmentLayer(AdornmentLayerDefinitions::Squiggle())->Adornments())
            found.emplace_back(std::lround(each->Location().y / editor.View().DefaultLineHeight()),
                               std::lround(each->Location().x / editor.View().DefaultCharacterWidth()));
        std::ranges::sort(found);
        return found;
    };
    using Places = std::vector<std::pair<int, int>>;
    add(7);
    EXPECT_EQ(places(), (Places{{2, 1}}));

    // A mistake is found while a line above is gone for a moment.
    editor.Document().DeleteText(TextChangeTypes::Delete, 0, 3);
    // Lets the view lay out the shortened text before the tag is added and the line comes back.
    editor.View().VisibleViewLines();
    add(3);
    editor.Document().UndoHistory().Undo();
    EXPECT_EQ(places(), (Places{{2, 0}, {2, 1}}));

    // One is found before the view has seen what was typed.
    auto typed =
        editor.Document().AddTextChangedEventHandler([&](auto&, auto&) { add(5); }, text::EventHandlerPriority::Immediate);
    editor.Document().InsertText(TextChangeTypes::Typing, 0, u"xy");
    EXPECT_EQ(places(), (Places{{1, 0}, {2, 0}, {2, 1}}));
}

std::vector<double> CaretOpacities(EditorView& view) {
    std::vector<double> opacities;
    for (const auto& caret : view.GetAdornmentLayer(AdornmentLayerDefinitions::Caret())->Adornments()) {
        opacities.push_back(caret->VisualElement()->Opacity());
    }
    return opacities;
}

TEST(Adornments, CaretsShowEachRange) {
    TypingFixture editor(u"abc\ndef\nghi");
    using Opacities = std::vector<double>;
    // The last argument makes the range at index 1 the primary one. Its caret is opaque and the
    // others are dimmed to 0.4.
    editor.Selection().SelectRanges(
        {text::TextPositionRange(0, 1, 0, 1), text::TextPositionRange(1, 1, 1, 1), text::TextPositionRange(2, 0, 2, 1)}, 1);
    EXPECT_EQ(CaretOpacities(editor.View()), (Opacities{0.4, 1, 0.4}));
    editor.corvanta->SetIsOverwriteModeActive(true);
    // Overwrite mode multiplies by 0.3. The doubles are compared exactly, so the expected values
    // are written as the same products.
    EXPECT_EQ(CaretOpacities(editor.View()), (Opacities{0.3 * 0.4, 0.3, 0.3 * 0.4}));
    editor.corvanta->SetIsOverwriteModeActive(false);
    editor.Selection().SetCaretOffset(2);
    EXPECT_EQ(CaretOpacities(editor.View()), Opacities{1});

    // After 510 milliseconds the caret is in the dark half of its blinking. Moving it makes it
    // visible at once.
    editor.host.Advance(std::chrono::milliseconds(510));
    EXPECT_EQ(CaretOpacities(editor.View()), Opacities{0});
    editor.Selection().SetCaretOffset(3);
    EXPECT_EQ(CaretOpacities(editor.View()), Opacities{1});
}

TEST(Adornments, ABlockWithoutWidthHasACaretInEachRow) {
    TypingFixture editor(u"abcd\n\tx\n\nabcd\nabcd");
    editor.SelectBlock({3, 2}, {1, 4});
    EXPECT_EQ(CaretOpacities(editor.View()).size(), 1u);
    editor.SelectBlock({3, 4}, {1, 1});
    EXPECT_EQ(CaretOpacities(editor.View()), (std::vector{1.0, 0.4, 0.4}));
    std::vector<Point> places;
    for (const auto& caret : editor.View().GetAdornmentLayer(AdornmentLayerDefinitions::Caret())->Adornments()) {
        places.push_back({caret->Location().x / editor.View().DefaultCharacterWidth(),
                          caret->Location().y / editor.View().DefaultLineHeight()});
    }
    EXPECT_EQ(places, (std::vector<Point>{{4, 1}, {4, 2}, {4, 3}}));
}

TEST(Adornments, ACaretAtASoftLineBreakKnowsItsRow) {
    TypingFixture editor(u"aaaa bbbb", {160, 200});
    editor.corvanta->SetIsLineNumberMarginVisible(false);
    editor.corvanta->SetIsWordWrapEnabled(true);
    // The width at which the text wraps depends on the font, so the window shrinks by 8 until
    // there are two rows.
    for (int width = 120; editor.View().VisibleViewLines().Count() < 2; width -= 8) editor.host.Resize({double(width), 200});
    auto rowOfCaret = [&](bool hasFarAffinity) {
        // Position 5 is both the end of the first row, behind the blank, and the start of the
        // second. The affinity alone decides which row shows the caret.
        editor.Selection().SelectRange(text::TextPositionRange(text::TextPosition{0, 5, hasFarAffinity}));
        auto layer = editor.View().GetAdornmentLayer(AdornmentLayerDefinitions::Caret());
        return layer->Adornments()[0]->Location().y / editor.View().DefaultLineHeight();
    };
    EXPECT_EQ(rowOfCaret(false), 0);
    EXPECT_EQ(rowOfCaret(true), 1);
}

TEST(Adornments, ACaretBehindHangingBlanksStaysInView) {
    TypingFixture editor(u"aaaa" + std::u16string(60, u' ') + u"b", {160, 200});
    editor.corvanta->SetIsWordWrapEnabled(true);
    editor.host.RunUntilIdle();
    auto layer = editor.View().GetAdornmentLayer(AdornmentLayerDefinitions::Caret());
    // Offset 60 is among the blanks, which run from 4 to 64 and are wider than the window. The
    // caret is kept inside the text area instead of following them out.
    editor.Selection().SetCaretOffset(60);
    EXPECT_LT(layer->Adornments()[0]->Location().x, editor.View().TextAreaSize().width);
}

TEST(Adornments, CaretsOfAViewWithoutRoomHinderNobody) {
    std::u16string text;
    for (int i = 0; i < 40; ++i) text += u"0123456789\n";
    TypingFixture editor(text, {300, 200});
    editor.host.Resize({300, 4});
    // Both corners are at column 10, so the block is seven rows of carets at line ends, in a view
    // only 4 high.
    editor.SelectBlock({2, 10}, {8, 10});
    int changes = 0;
    auto selection = editor.corvanta->ViewSelectionChanged().Subscribe([&](auto&, auto&) { ++changes; });
    for (int i = 0; i < 3; ++i) editor.host.PressKey(platform::VirtualKey::Back);
    // One change for each key press, not one for each of the seven rows.
    EXPECT_EQ(changes, 3);
    EXPECT_EQ(editor.Document().CurrentSnapshot()->Lines()[8].Text(), u"0123456");
}

}  // namespace
}  // namespace veltramond::editor
