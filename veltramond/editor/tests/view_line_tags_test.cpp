/*
 * Checks what tags do to the lines of a view: gaps in and between lines, hidden text, styles, and
 * adornments that stand in gaps. Many tests add a tagger to the fixture, give it ranges counted in
 * offsets and read the outcome from the visible lines. Where taggers come with a document or a
 * language, a TypingFixture is used instead, whose host must run until idle before changes from
 * other threads or held-back notices arrive.
 */
#include "veltramond/editor/tests/text_view_fixture.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/editor/view/adornments/spacer_adornment_managers.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"

#include <gtest/gtest.h>
#include <thread>
#include <utility>

namespace veltramond::editor {
namespace {

using text::TextPosition;
using text::TextRange;

// One class serves for both kinds of gap: the size opens a gap within a line, the margins open
// gaps above and below lines. The baseline equals the height, so a gap in the text stands wholly
// on the baseline.
class TestSpacer final : public Object, public IIntraTextSpacerTag, public IIntraLineSpacerTag {
public:
    TestSpacer(int key, platform::Size size, double topMargin = 0, double bottomMargin = 0)
        : key(key), size(size), topMargin(topMargin), bottomMargin(bottomMargin) {}
    Value Key() const override { return key; }
    platform::Size Size() const override { return size; }
    double Baseline() const override { return size.height; }
    double TopMargin() const override { return topMargin; }
    double BottomMargin() const override { return bottomMargin; }

private:
    int key;
    platform::Size size;
    double topMargin;
    double bottomMargin;
};

/// Hides text and may show something in its place.
class HiddenText final : public Object, public ICollapsedRegionTag {};

TEST(ViewLineTags, SpacersOpenGapsInTheText) {
    TextViewFixture fixture(u"abcdefgh\nsecond");
    auto spacers = fixture.AddTagger<IIntraTextSpacerTag>();
    double column = fixture.Column();
    // A gap takes a character index of its own in front of its range. The one at offset 3 gets
    // index 3 and pushes d to index 4, and with the second gap offset 7 moves on to index 9. Eight
    // letters and two gaps make ten.
    spacers->Add(fixture.RangeOf(3, 4), Make<TestSpacer>(1, Size(2 * column, 8)));
    spacers->Add(fixture.RangeOf(7, 8), Make<TestSpacer>(2, Size(3 * column, 8)));

    const auto& line = *fixture.view->VisibleViewLines()[0];
    EXPECT_EQ(line.CharacterCount(), 10);
    EXPECT_EQ(line.OffsetToCharacterIndex(3), 4);
    EXPECT_EQ(line.OffsetToCharacterIndex(7), 9);
    EXPECT_NEAR(line.GetCharacterBounds(3).rect.x / column, 5, 1e-6);
    EXPECT_EQ(line.CharacterIndexToOffset(3), 3);
    EXPECT_TRUE(line.GetIntraTextSpacerTag(3).tag);
    EXPECT_FALSE(line.GetIntraTextSpacerTag(4).tag);
    // The argument is the key of the spacer. The second gap starts after seven letters and the two
    // columns of the first, 7 + 2 = 9. There is no spacer with key 3, so its bounds are empty.
    TextBounds gap = line.GetIntraTextSpacerBounds(2);
    EXPECT_NEAR(gap.rect.x / column, 9, 1e-6);
    EXPECT_NEAR(gap.rect.width / column, 3, 1e-6);
    EXPECT_TRUE(line.GetIntraTextSpacerBounds(3).IsEmpty());
}

TEST(ViewLineTags, SpacersOpenGapsBetweenLines) {
    TextViewFixture fixture(u"0\n1\n2\n3\n4");
    auto spacers = fixture.AddTagger<IIntraLineSpacerTag>();
    double row = fixture.Row();
    spacers->Add(fixture.RangeOf(2, 5), Make<TestSpacer>(1, Size(), row, 2 * row));

    const auto& lines = fixture.view->VisibleViewLines();
    EXPECT_EQ(fixture.VisibleTops(), std::vector<double>({0, 1, 3}));
    EXPECT_EQ(lines[1]->TextBounds().Top(), 2 * row);
    EXPECT_EQ(lines[2]->Bounds().height, 3 * row);
    EXPECT_EQ(lines[2]->IntraLineSpacers().size(), 1u);
}

TEST(ViewLineTags, SpacersOpenGapsAtTheEndOfTheDocument) {
    TextViewFixture fixture(u"0\n1");
    fixture.AddTagger<IIntraTextSpacerTag>()->Add(fixture.RangeOf(3, 3), Make<TestSpacer>(1, Size(20, 8)),
                                                  text::TextRangeTrackingModes::Default);
    fixture.AddTagger<IIntraLineSpacerTag>()->Add(fixture.RangeOf(2, 3), Make<TestSpacer>(2, Size(), 0, fixture.Row()));
    const auto& last = *fixture.view->VisibleViewLines()[1];
    EXPECT_EQ(last.IntraTextSpacers().size(), 1u);
    EXPECT_EQ(last.Bounds().height, 2 * fixture.Row());
}

TEST(ViewLineTags, CollapsedRegionsJoinLines) {
    TextViewFixture fixture(u"if {\n  one\n}\nend");
    auto& view = *fixture.view;
    auto hidden = fixture.AddTagger<ICollapsedRegionTag>();
    auto placeholders = fixture.AddTagger<IIntraTextSpacerTag>();
    // Offsets 3 to 12 run from the opening brace to behind the closing one, with two line breaks
    // among them. What shows is i, f, a blank and the placeholder, hence four characters, and
    // hidden offsets lead to index 3, that of the placeholder.
    placeholders->Add(fixture.RangeOf(3, 12), Make<TestSpacer>(1, Size(20, 8)));
    hidden->Add(fixture.RangeOf(3, 12), Make<HiddenText>());

    ASSERT_EQ(view.VisibleViewLines().Count(), 2);
    const auto& line = *view.VisibleViewLines()[0];
    EXPECT_EQ(line.TextRangeIncludingLineTerminator(), TextRange(0, 13));
    EXPECT_EQ(line.CharacterCount(), 4);
    EXPECT_EQ(line.VisibleSnapshotRanges().size(), 2u);
    // Hidden text has no place of its own.
    EXPECT_EQ(line.OffsetToCharacterIndex(3), 3);
    EXPECT_EQ(line.OffsetToCharacterIndex(8), 3);
    EXPECT_EQ(line.OffsetToCharacterIndex(12), 4);
    EXPECT_EQ(view.GetViewLine(7), view.VisibleViewLines()[0]);
    EXPECT_EQ(view.VisibleViewLines()[1]->StartPosition().line, 3);

    auto& regions = *view.CollapsedRegionManager();
    EXPECT_EQ(regions.GetCollapsedRange(3), TextRange(3, 12));
    // The end of a region is not part of it, so offset 12 has no collapsed range, and a hidden
    // offset moved forward comes out there.
    EXPECT_TRUE(regions.GetCollapsedRange(12).IsDeleted());
    EXPECT_EQ(regions.GetVisibleOffset(5, true), 12);
    fixture.Replace(0, 0, u"x\n");
    EXPECT_EQ(regions.GetCollapsedRange(8), TextRange(5, 14));
    hidden->Clear();
    EXPECT_EQ(view.VisibleViewLines().Count(), 5);
}

TEST(ViewLineTags, MuchHiddenTextTakesNoRowOfItsOwn) {
    TextViewFixture fixture(u"{" + std::u16string(100'000, u'\n') + u"}\nend", 40, 5, WordWrapMode::Word);
    fixture.AddTagger<ICollapsedRegionTag>()->Add(fixture.RangeOf(1, 100'001), Make<HiddenText>());
    EXPECT_EQ(fixture.view->VisibleViewLines().Count(), 2);
}

TEST(ViewLineTags, HiddenLinesComeBackAtTheirFullHeight) {
    TextViewFixture fixture(std::u16string(1000, u'\n'));
    auto hidden = fixture.AddTagger<ICollapsedRegionTag>();
    fixture.ScrollTo(800);
    fixture.view->VisibleViewLines();
    // It ends where a line in view begins: that one joins those above.
    hidden->Add(fixture.RangeOf(10, 800), Make<HiddenText>());
    EXPECT_EQ(fixture.view->VisibleViewLines()[0]->TextRangeIncludingLineTerminator(), TextRange(10, 801));
    hidden->Clear();
    fixture.ScrollTo(0, 500);
    EXPECT_EQ(fixture.view->VisibleViewLines()[0]->StartPosition().line, 500);
}

TEST(ViewLineTags, OverlappingRegionsStayOneWhenTheirTextChanges) {
    TextViewFixture fixture(std::u16string(20, u'x'));
    auto hidden = fixture.AddTagger<ICollapsedRegionTag>();
    hidden->Add(fixture.RangeOf(2, 8), Make<HiddenText>());
    hidden->Add(fixture.RangeOf(6, 12), Make<HiddenText>());
    // The removed character lies in the second region alone. The two still act as one, so offset 3
    // in the first finds both, from 2 to 12 less one.
    fixture.Replace(10, 1, u"");
    EXPECT_EQ(fixture.view->CollapsedRegionManager()->GetCollapsedRange(3), TextRange(2, 11));
}

TEST(ViewLineTags, ComeWithTheirDocument) {
    TypingFixture editor(u"1\n2\n3");
    auto next = Make<EditorDocument>();
    next->SetText(u"1\n2\n3");
    // The tagger is there before the editor has the document. Offsets 1 to 3 hide the first line
    // break and the 2, so two lines are left.
    AddTestTagger<ICollapsedRegionTag>(next)->Add({next->CurrentSnapshot(), 1, 3}, Make<HiddenText>());
    editor.corvanta->SetDocument(next);
    EXPECT_EQ(editor.View().VisibleViewLines().Count(), 2);
}

/// A language's tagger for single views. It hides the end of the first line.
class ViewTagger final : public text::TaggerBase<ICollapsedRegionTag> {
public:
    explicit ViewTagger(TextView& view) : TaggerBase(u"Test", {}, view.Corvanta().Document()) {}
    bool GetTags(const text::TagRequest& request, const text::TagSink<ICollapsedRegionTag>& sink) override {
        // The same range is given whatever was asked for; it fits the short text of three lines
        // that the test sets.
        return sink({{request.snapshotRanges[0].Snapshot(), 1, 3}, Make<HiddenText>()});
    }
};

TEST(ViewLineTags, ComeAndGoWithTheLanguage) {
    TypingFixture editor(u"");
    auto next = Make<EditorDocument>();
    next->SetText(u"1\n2\n3");
    editor.corvanta->SetDocument(next);
    auto language = Make<text::SyntaxLanguage>(u"Test");
    language->RegisterService(Value(&base::TypeOf<ITextViewTaggerProvider>()), Make<TextViewTaggerProvider<ViewTagger>>());
    next->SetLanguage(language);
    EXPECT_EQ(editor.View().VisibleViewLines().Count(), 2);
    next->SetLanguage(Make<text::SyntaxLanguage>(u"Other"));
    EXPECT_EQ(editor.View().VisibleViewLines().Count(), 3);

    // Services may come and go at any time, on any thread. What other views have asked before does not matter.
    editor.corvanta->SetHorizontalSplitPercentage(0.5);
    auto provider = Make<TextViewTaggerProvider<ViewTagger>>();
    next->Language()->RegisterService<ITextViewTaggerProvider>(provider);
    EXPECT_EQ(editor.View().VisibleViewLines().Count(), 2);
    // The thread has ended before the host runs, and only then is the view looked at. A change
    // made on this thread, as above, shows without that.
    std::thread([&] { next->Language()->UnregisterService<ITextViewTaggerProvider>(); }).join();
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.View().VisibleViewLines().Count(), 3);
    std::thread([&] { next->Language()->RegisterService<ITextViewTaggerProvider>(provider); }).join();
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.View().VisibleViewLines().Count(), 2);
}

TEST(ViewLineTags, StylesReachTheText) {
    TextViewFixture fixture(u"plain bold plain");
    auto& view = *fixture.view;
    auto bold = Make<text::ClassificationType>(u"Bold", u"");
    auto marked = Make<text::ClassificationType>(u"Marked", u"");
    auto style = Make<HighlightingStyle>();
    style->SetFontSize(30);
    view.registry->Register(bold, style);
    view.registry->Register(marked, Make<HighlightingStyle>(std::nullopt, platform::Colors::Gray));
    double height = view.VisibleViewLines()[0]->Bounds().height;

    auto tags = fixture.AddTagger<text::IClassificationTag>();
    tags->Add(fixture.RangeOf(6, 10), Make<text::ClassificationTag>(bold));
    tags->Add(fixture.RangeOf(2, 4), Make<text::ClassificationTag>(marked));
    const auto& line = *view.VisibleViewLines()[0];
    EXPECT_GT(line.Bounds().height, 1.5 * height);
    EXPECT_GT(line.GetCharacterBounds(7).rect.width, 1.5 * fixture.Column());
    // Only the style with a background makes a run; the larger font alone does not.
    ASSERT_EQ(line.GetBackgroundBorderRuns().size(), 1u);
    EXPECT_EQ(line.GetBackgroundBorderRuns()[0].textRange, TextRange(2, 4));
}

/// Puts something into each gap between lines.
class GapManager final : public IntraLineAdornmentManagerBase<TestSpacer> {
    CLASS(GapManager, IntraLineAdornmentManagerBase<TestSpacer>)
public:
    explicit GapManager(TextView& view)
        : IntraLineAdornmentManagerBase(view, AdornmentLayerDefinitions::Highlight(), false) {}

    /// How far each stands from the top of the view, in rows.
    std::vector<double> Tops() const {
        std::vector<double> tops;
        for (const auto& each : AdornmentLayer()->Adornments())
            tops.push_back(each->Location().y / View().DefaultLineHeight());
        std::ranges::sort(tops);
        return tops;
    }

protected:
    void AddAdornment(const Ref<TextViewLine>& viewLine, const text::TagSnapshotRange<TestSpacer>& tagRange) override {
        // Only the location counts here, so nothing is drawn. It is the top of the whole line,
        // with the gap above it included.
        AdornmentLayer()->AddAdornment(AdornmentChangeReason::ViewLineAddedOrUpdated, [](auto&, auto&) {},
                                       Rect(viewLine->Bounds().Position(), Size(1, 1)), {.tag = tagRange.tag->Key()});
    }
};

TEST(ViewLineTags, WhatStandsInAGapMovesWithItsLine) {
    TextViewFixture fixture(u"0\n1\n2\n3\n4\n5\n6\n7\n8\n9", 40, 8);
    auto gaps = Make<GapManager>(*fixture.view);
    fixture.view->AddAdornmentManager(gaps);
    // From line 2 to line 4
    fixture.AddTagger<IIntraLineSpacerTag>()->Add(fixture.RangeOf(4, 9),
                                                  Make<TestSpacer>(1, Size(), fixture.Row(), fixture.Row()));
    auto tops = [&] {
        fixture.Manager().PerformLayoutAndTell();
        return gaps->Tops();
    };
    EXPECT_EQ(tops(), (std::vector<double>{2, 5}));
    fixture.ScrollTo(1);
    EXPECT_EQ(tops(), (std::vector<double>{1, 4}));
    fixture.Replace(7, 0, u"\n");
    EXPECT_EQ(tops(), (std::vector<double>{1, 5}));
    fixture.ScrollTo(4);
    EXPECT_EQ(tops(), (std::vector<double>{1}));
}

/// A lexer that has something new to tell whenever a line is laid out.
class TalkativeTagger final : public text::CollectionTagger<text::IClassificationTag> {
public:
    explicit TalkativeTagger(const Ref<text::CodeDocument>& document) : CollectionTagger(u"Talkative", {}, document) {}
    bool GetTags(const text::TagRequest& request, const text::TagSink<text::IClassificationTag>&) override {
        // The flag is cleared before the event goes out, so a listener that asks for tags again
        // does not set off another one.
        if (std::exchange(isTelling, false)) OnTagsChanged({request.snapshotRanges[0]});
        return true;
    }
    bool isTelling = false;
};

TEST(ViewLineTags, NobodyHearsOfThemInTheMiddleOfALayout) {
    TypingFixture editor(u"|a\nb\nc");
    auto provider = Make<text::CodeDocumentTaggerProvider<TalkativeTagger>>(u"Talkative");
    editor.Document().Language()->RegisterService(Value(u"Talkative"), provider);
    editor.host.RunUntilIdle();
    auto tagger = base::As<TalkativeTagger>(
        provider->GetTagger(base::TypeOf<text::IClassificationTag>(), editor.corvanta->Document()));
    auto editing = editor.View().ClassificationTags()->TagsChanged().Subscribe(
        [&](auto&, auto&) { editor.Document().SetText(u"other"); });
    tagger->isTelling = true;
    // The new font size forces a layout, in which the tagger speaks up. Its listener would replace
    // the text, but the notice waits until the host runs: the three lines stay, and the cleared
    // flag proves that the tagger was asked.
    editor.corvanta->SetTextAreaFontSize(20);
    EXPECT_EQ(editor.View().VisibleViewLines().Count(), 3);
    EXPECT_FALSE(tagger->isTelling);
    editor.host.RunUntilIdle();
    EXPECT_EQ(editor.View().VisibleViewLines().Count(), 1);
}

}  // namespace
}  // namespace veltramond::editor
