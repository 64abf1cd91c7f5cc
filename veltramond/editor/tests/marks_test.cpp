/*
 * Checks the marks a view puts on text: matching brackets, parse errors, bookmarks and
 * breakpoints. Taggers attach tags to ranges, an aggregator made by the view collects them by
 * type, and the tests compare the ranges that come back. Tags keep to their text, so an insertion
 * in front shifts the expected offsets. Bracket marks appear only after the caret has rested, so
 * those tests move the clock on and wait.
 */
#include "veltramond/editor/marks/delimiter_highlight_tagger.h"
#include "veltramond/editor/marks/indicator_manager.h"
#include "veltramond/editor/marks/parse_error_tagger.h"
#include "veltramond/editor/popups/html_content_provider.h"
#include "veltramond/editor/popups/tip_markup.h"
#include "veltramond/editor/tests/search_fixture.h"
#include "veltramond/editor/view/adornments/adornment_layer.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/text/parsing/parse_error.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using text::TextRange;

/// The ranges of the tags of type T that a view has.
template <class T>
std::vector<TextRange> TaggedRanges(EditorView& view) {
    std::vector<TextRange> ranges;
    for (const auto& tag : view.CreateTagAggregator<T>()->GetTags(view.CurrentSnapshot()->SnapshotRange())) {
        ranges.push_back(tag.snapshotRange.TextRange());
    }
    return ranges;
}

TEST(Marks, TheBracketAtTheCaretAndItsPartner) {
    SearchFixture editor(u"a(b{c}|)d");
    editor.Document().Language()->RegisterService<text::IStructureMatcher>(Make<text::StructureMatcher>());
    editor.Document().Language()->RegisterService<ITextViewTaggerProvider>(DelimiterHighlightTagger::CreateProvider());
    auto marked = [&] { return TaggedRanges<IDelimiterHighlightTag>(editor.View()); };
    // Moves the host's clock on and then waits, as the matching may finish later than the delay.
    auto marksAfterRest = [&](std::vector<TextRange> expected) {
        editor.host.Advance(std::chrono::milliseconds(110));
        return editor.RunUntil([&] { return marked() == expected; });
    };
    EXPECT_TRUE(marked().empty());
    // The caret at 6 stands between "}" and ")". The bracket before it wins, so the braces at 3
    // and 5 are marked. At offset 1 there is none before the caret, and the one after it counts.
    EXPECT_TRUE(marksAfterRest({{3, 4}, {5, 6}}));
    editor.Selection().SetCaretOffset(1);
    EXPECT_TRUE(marked().empty()) << "until the caret rests";
    EXPECT_TRUE(marksAfterRest({{1, 2}, {6, 7}}));
    EXPECT_EQ(editor.View().GetAdornmentLayer(AdornmentLayerDefinitions::Highlight())->Adornments().size(), 4u);
    // The edit takes the marks away at once. The x shifts the parentheses from 1 and 6 to 2 and 7.
    editor.host.KeyDown(platform::VirtualKey::X, u"x");
    EXPECT_TRUE(marked().empty());
    EXPECT_TRUE(marksAfterRest({{2, 3}, {7, 8}}));
    editor.corvanta->SetIsDelimiterHighlightingEnabled(false);
    // Right behind the parenthesis at 7, where marks would appear if they were switched on.
    editor.Selection().SetCaretOffset(8);
    editor.host.Advance(std::chrono::milliseconds(110));
    EXPECT_TRUE(marked().empty());
}

struct ErrorData final : Object, text::parsing::IParseData, text::parsing::IParseErrorProvider {
    const std::vector<text::parsing::ParseError>& Errors() const override { return errors; }
    Ref<text::TextSnapshot> Snapshot() const override { return nullptr; }
    std::vector<text::parsing::ParseError> errors;
};

TEST(Marks, MistakesThatHaveAPlace) {
    TypingFixture editor(u"|ab\ncd");
    auto tagger = Make<ParseErrorTagger>(editor.corvanta->Document());
    auto ranges = [&](std::vector<text::TextPositionRange> places) {
        auto data = Make<ErrorData>();
        for (const auto& place : places) data->errors.push_back({text::parsing::ParseErrorLevel::Error, u"No", place});
        editor.Document().SetParseData(data);
        std::vector<TextRange> found;
        for (auto& tag : tagger->TagRanges())
            found.push_back(tag.versionRange.Translate(editor.Document().CurrentSnapshot()).TextRange());
        return found;
    };
    using Ranges = std::vector<TextRange>;
    // An end beyond the line is cut to the line's end with its terminator: column 9 of "ab" gives
    // 1 to 3. An empty place at the end of the document is widened back by one character, from 5
    // to 5 into 4 to 5.
    EXPECT_EQ(ranges({{{0, 0}, {0, 1}}, {{0, 1}, {0, 9}}, {{1, 2}, {1, 2}}}), (Ranges{{0, 1}, {1, 3}, {4, 5}}));
    // Dropped are an empty place inside the text, one that starts at a negative line and one that
    // ends past the last line.
    EXPECT_EQ(ranges({{{0, 1}, {0, 1}}, {{-1, 0}, {0, 1}}, {{1, 0}, {7, 0}}}), Ranges());
    ranges({{{0, 0}, {0, 1}}});
    auto tip = base::As<HtmlContentProvider>(tagger->TagRanges()[0].tag->ContentProvider());
    ASSERT_TRUE(tip);
    EXPECT_EQ(tip->HtmlSnippet(), TipMarkup::Picture(u"Error") + u"No");
    tagger->SetMaximumParseErrorCount(1);
    EXPECT_EQ(ranges({{{0, 0}, {0, 1}}, {{1, 0}, {1, 1}}}).size(), 1u);
    editor.Document().SetParseData(nullptr);
    EXPECT_EQ(tagger->Count(), 0);
}

TEST(Marks, IndicatorsBelongToTheirText) {
    TypingFixture editor(u"|ab\ncd\nef");
    const auto& bookmarks = editor.Document().IndicatorManager().Bookmarks();
    auto tag = Make<BookmarkIndicatorTag>();
    EXPECT_EQ(bookmarks.Count(), 0);
    EXPECT_FALSE(bookmarks.Find(tag));
    bookmarks.GetTagger()->Add(editor.Document().CurrentSnapshot()->Lines()[1], tag);
    editor.Document().IndicatorManager().Breakpoints().GetTagger()->Add({editor.View().CurrentSnapshot(), 7, 8},
                                                                        Make<BreakpointIndicatorTag>());
    EXPECT_EQ(bookmarks.Count(), 1);
    EXPECT_EQ(TaggedRanges<IIndicatorTag>(editor.View()), (std::vector<TextRange>{{3, 5}, {7, 8}}));
    // The breakpoint also counts as a classification tag, the bookmark does not.
    EXPECT_EQ(TaggedRanges<text::IClassificationTag>(editor.View()), (std::vector<TextRange>{{7, 8}}));

    editor.Document().InsertText(text::TextChangeTypes::Typing, 0, u"\n");
    auto at = [&](int32_t start, int32_t end) {
        return bookmarks.GetInstances({editor.View().CurrentSnapshot(), start, end}).size();
    };
    // The bookmark is now at 4 to 6. An empty range at its start finds it, and so does one that
    // overlaps it in part.
    EXPECT_EQ(at(0, 3), 0u);
    EXPECT_EQ(at(4, 4), 1u);
    EXPECT_EQ(at(5, 9), 1u);
    EXPECT_THROW(bookmarks.GetInstances(text::TextSnapshotRange()), base::ArgumentNullException);
}

TEST(Marks, ABreakpointThatIsSwitchedOffLooksSoAtOnce) {
    TypingFixture editor(u"|ab\ncd");
    auto tag = Make<BreakpointIndicatorTag>();
    auto tagger = editor.Document().IndicatorManager().Breakpoints().GetTagger();
    tagger->Add({editor.Document().CurrentSnapshot(), 3, 5}, tag);
    editor.host.RunUntilIdle();
    std::vector<TextRange> changed;
    auto hearing = editor.View().ClassificationTags()->TagsChanged().Subscribe(
        [&](auto&, const auto& arguments) { changed.push_back(arguments.snapshotRange.TextRange()); });
    editor.Document().InsertText(text::TextChangeTypes::Typing, 0, u"x");
    // Drops what the insertion itself raised, so that the switch alone is seen.
    changed.clear();
    tag->SetIsEnabled(false);
    EXPECT_EQ(changed, (std::vector<TextRange>{{4, 6}}));
    // It may stand in several places.
    tagger->Add({editor.Document().CurrentSnapshot(), 1, 2}, tag);
    changed.clear();
    tag->SetIsEnabled(true);
    // One event for each place, in the order in which they were added.
    EXPECT_EQ(changed, (std::vector<TextRange>{{4, 6}, {1, 2}}));
    // Takes off one place at a time, here the one added first, so 1 to 2 is left. After the second
    // removal the tag has no place, and switching it raises nothing.
    tagger->Remove(tag);
    changed.clear();
    tag->SetIsEnabled(false);
    EXPECT_EQ(changed, (std::vector<TextRange>{{1, 2}}));
    tagger->Remove(tag);
    changed.clear();
    tag->SetIsEnabled(true);
    EXPECT_TRUE(changed.empty());
}

}  // namespace
}  // namespace veltramond::editor
