/*
 * Searches an editor and reads back what is marked in it, from the classification tags over the
 * whole text. A test changes the text, the options or the scope and then has RunUntil wait until
 * the marks are as expected, since a comparison made at once would depend on a worker's speed.
 * Most tests compare ranges or their number; one compares pixels, as the same marks can still be
 * drawn in different colors.
 */
#include "veltramond/base/log.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/tests/search_fixture.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using platform::VirtualKey;
using platform::VirtualKeyModifiers;

/// What is marked, in order.
std::vector<text::TextRange> Marks(SearchFixture& editor, const Ref<text::IClassificationType>& type =
                                                              DisplayItemClassificationTypes::FindMatchHighlight()) {
    std::vector<text::TextRange> marks;
    for (const auto& tag : editor.View().ClassificationTags()->GetTags(editor.View().CurrentSnapshot()->SnapshotRange())) {
        // Types are told apart by key, so this serves for matches as well as for the scope.
        if (tag.tag->ClassificationType()->Key() == type->Key()) marks.push_back(tag.snapshotRange.TextRange());
    }
    return marks;
}

using Ranges = std::vector<text::TextRange>;

TEST(SearchMarks, FollowTheOptionsAndTheText) {
    SearchFixture editor(u"|aA a");
    auto areMarked = [&](const Ranges& expected) { return editor.RunUntil([&] { return Marks(editor) == expected; }); };
    editor.host.PressKey(VirtualKey::F, VirtualKeyModifiers::Control);
    editor.Options().SetFindText(u"a");
    EXPECT_TRUE(areMarked({{0, 1}, {1, 2}, {3, 4}}));
    editor.Options().SetMatchCase(true);
    EXPECT_TRUE(areMarked({{0, 1}, {3, 4}}));
    // Two characters at the start move the former marks by two, from 0 and 3 to 2 and 5, and the
    // new letter gets a mark of its own.
    editor.Document().InsertText(text::TextChangeTypes::Typing, 0, u"a ");
    EXPECT_TRUE(areMarked({{0, 1}, {2, 3}, {5, 6}}));
    editor.Options().SetPatternProvider(text::SearchPatternProviders::RegularExpression());
    // The open group makes this an invalid regular expression. The marks of the former search must
    // go and not stay behind.
    editor.Options().SetFindText(u"a(");
    EXPECT_TRUE(areMarked({}));
    editor.Options().SetFindText(u"a");
    EXPECT_TRUE(areMarked({{0, 1}, {2, 3}, {5, 6}}));
    std::vector<std::u16string> failures;
    base::LogListener failed([&](const std::u16string& line) { failures.push_back(line); });
    // Each round swaps the document while a search of the former one may still be running. Its
    // results must not reach the new text, and nothing may be logged as a failure.
    for (int i = 0; i < 20; ++i) {  // it depends on how soon a worker is done
        auto next = Make<EditorDocument>();
        next->SetText(u"xa");
        editor.corvanta->SetDocument(next);
        EXPECT_TRUE(areMarked({{1, 2}}));
    }
    EXPECT_EQ(failures, std::vector<std::u16string>());
    editor.host.PressKey(VirtualKey::Escape);
    EXPECT_TRUE(areMarked({}));
}

TEST(SearchMarks, ShowTheScope) {
    SearchFixture editor(u"a[a\na|]a");
    auto scope = [&] { return Marks(editor, DisplayItemClassificationTypes::FindScopeHighlight()); };
    editor.host.PressKey(VirtualKey::F, VirtualKeyModifiers::Control);
    editor.Options().SetFindText(u"a");
    // The selection runs from 1 to 4 across the line break, and the search keeps to it: the
    // letters at 0 and 4 are left out.
    EXPECT_TRUE(editor.RunUntil([&] { return Marks(editor) == Ranges{{1, 2}, {3, 4}}; }));
    EXPECT_EQ(scope(), Ranges({{1, 4}}));
    editor.Options().SetScope(EditorSearchScope::Document);
    EXPECT_TRUE(editor.RunUntil([&] { return Marks(editor).size() == 4; }));
    EXPECT_EQ(scope(), Ranges());
    // It is the same text again, although a match is selected now.
    editor.host.PressKey(VirtualKey::F, VirtualKeyModifiers::Control);
    editor.Options().SetScope(EditorSearchScope::Selection);
    EXPECT_TRUE(editor.RunUntil([&] { return scope() == Ranges{{1, 4}}; }));
}

TEST(SearchMarks, AreNotPalerWhereTheSearchIs) {
    SearchFixture editor(u"a[   |]b   c   d");
    editor.View().SetHighlightedResultSearchOptions(editor.corvanta->SearchOptions());
    editor.Options().SetFindText(u"   ");
    ASSERT_TRUE(editor.RunUntil([&] { return Marks(editor).size() == 3; }));
    auto colorAt = [&](int character) {
        auto& view = editor.View();
        // Character 2 is the middle space of the selected match, and 6 that of the next one. No
        // glyph covers a space, so the pixel shows the background alone.
        Rect cell = view.GetCharacterBounds({0, character}).rect;
        Point place = view.TransformToVisual(nullptr).Transform(view.TransformFromTextArea(cell.Center()));
        return editor.host.Picture().PixelAt(static_cast<int>(place.x), static_cast<int>(place.y));
    };
    EXPECT_NE(colorAt(2), colorAt(6)) << "it is selected";
    // Without the focus, the selection must no longer tint the match that it covers.
    editor.host.View().Focus().Clear();  // as it goes to the box of what to find
    editor.host.RunUntilIdle();
    EXPECT_EQ(colorAt(2), colorAt(6));
}

TEST(SearchMarks, AreCompleteInViewWhereMatchesAreClose) {
    SearchFixture editor(u"|");
    std::u16string table;
    for (int i = 0; i < 2000; ++i) table += u",,,,,,,,,,,,,,,,,,,,,,,,\n";
    editor.Document().SetText(table);
    editor.View().SetHighlightedResultSearchOptions(editor.corvanta->SearchOptions());
    editor.Options().SetFindText(u",");
    for (int page = 0; page < 12; ++page) {
        const auto& lines = editor.View().VisibleViewLines();
        int32_t count = lines.Count();
        // Taken before waiting, so each page is checked against the lines that were in view when
        // its turn began.
        text::TextRange inView(lines[0]->StartOffset(), lines[count - 1]->EndOffset());
        auto areAllMarked = [&] {
            // Each line has 24 commas, so the marks between the first and last visible line must
            // number 24 for each line, with no gaps.
            return std::ranges::count_if(Marks(editor), [&](auto mark) { return inView.Contains(mark); }) == 24 * count;
        };
        EXPECT_TRUE(editor.RunUntil(areAllMarked)) << page;
        editor.host.PressKey(VirtualKey::PageDown);
    }
}

TEST(SearchMarks, StayNearTheView) {
    SearchFixture editor(u"|");
    std::u16string lines;
    for (int i = 0; i < 100'000; ++i) lines += u"ab\n";
    // One with many lines, and one with a single one.
    for (const std::u16string& text : {lines, std::u16string(1'000'000, u'a') + u"\n"}) {
        // The first text has 100,000 matches and the second 1,000,000, so 3000 marks can only be a
        // part around the view.
        editor.Document().SetText(text);
        editor.host.RunUntilIdle();
        editor.View().SetHighlightedResultSearchOptions(editor.corvanta->SearchOptions());
        editor.Options().SetFindText(u"a");
        ASSERT_TRUE(editor.RunUntil([&] { return !Marks(editor).empty(); }));
        EXPECT_EQ(Marks(editor).front().startOffset, 0);
        EXPECT_LE(Marks(editor).size(), 3000u);

        int32_t middle = static_cast<int32_t>(text.size()) / 2;
        editor.Selection().SetCaretOffset(middle);
        // Waits for marks on both sides of the caret; those from the start of the text all lie
        // before it and do not suffice.
        ASSERT_TRUE(editor.RunUntil([&] {
            auto marks = Marks(editor);
            return !marks.empty() && marks.front().startOffset < middle && marks.back().endOffset > middle;
        }));
        EXPECT_LE(Marks(editor).size(), 3000u);
        // Emptied so that looking for "a" is a change again in the next round.
        editor.Options().SetFindText(u"");
    }
}

}  // namespace
}  // namespace veltramond::editor
