/*
 * Calls the searcher of an editor directly and compares the marked text afterwards, with | for the
 * caret and [ ] around a selection. The first tests search synchronously and cover direction,
 * wrapping, replacing and scopes. The later ones start searches over three million characters with
 * SearchAsync and then interfere: with another search, a moved caret, changed text or Escape. Find
 * builds the options for all of them.
 */
#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"
#include "veltramond/editor/tests/search_fixture.h"
#include "veltramond/text/lexing/regex/regex_node.h"

#include <gtest/gtest.h>

namespace veltramond::editor {
namespace {

using text::SearchOperationType;
using Results = text::SearchResultSet;

// Gives fresh options at every call, so that no case inherits settings from another. A null
// function pointer as change makes an empty std::function, which is skipped; most rows of the
// table below rely on this.
Ref<EditorSearchOptions> Find(std::u16string text, const std::function<void(EditorSearchOptions&)>& change = nullptr) {
    auto options = Make<EditorSearchOptions>();
    options->SetFindText(std::move(text));
    if (change) change(*options);
    return options;
}

// A plain function, as is the next one, so that the table can hold it as a function pointer.
void Up(EditorSearchOptions& options) {
    options.SetSearchUp(true);
}
void Expression(EditorSearchOptions& options) {
    options.SetPatternProvider(text::SearchPatternProviders::RegularExpression());
}

TEST(Searching, SelectsTheNextMatch) {
    struct {
        // A pointer to a member function, so that a row can choose between going past the selected
        // match and staying on it.
        Results (EditorViewSearcher::*search)(const EditorSearchOptions&);
        std::u16string_view before, after;
        // Also true if the search went all the way round without finding anything, as with ab in
        // [x|] y.
        bool hasWrapped = false;
        void (*change)(EditorSearchOptions&) = nullptr;
        std::u16string findText = u"ab";
    } cases[] = {
        {&EditorViewSearcher::FindNext, u"ab |ab ab", u"ab [ab|] ab"},
        {&EditorViewSearcher::FindNext, u"ab [ab|] ab", u"ab ab [ab|]"},
        {&EditorViewSearcher::FindCurrentOrNext, u"ab [ab|] ab", u"ab [ab|] ab"},
        {&EditorViewSearcher::FindNext, u"ab ab [ab|]", u"[ab|] ab ab", true},
        {&EditorViewSearcher::FindNext, u"ab x|y", u"[ab|] xy", true},
        {&EditorViewSearcher::FindNext, u"ab [ab|] ab", u"[ab|] ab ab", false, Up},
        {&EditorViewSearcher::FindCurrentOrNext, u"ab [ab|] ab", u"ab [ab|] ab", false, Up},
        {&EditorViewSearcher::FindNext, u"[ab|] ab", u"ab [ab|]", true, Up},
        {&EditorViewSearcher::FindNext, u"[x|] y", u"[x|] y", true},
        // Empty matches are passed one by one.
        {&EditorViewSearcher::FindNext, u"|a\nb\nc", u"a\n|b\nc", false, Expression, u"^"},
        {&EditorViewSearcher::FindNext, u"a\n|b\nc", u"a\nb\n|c", false, Expression, u"^"},
    };
    SearchFixture editor(u"|");
    for (const auto& each : cases) {
        SCOPED_TRACE(base::ToUtf8(each.before));
        editor.SetText(each.before);
        // With the second ab selected, FindNext goes on to offset 6, while FindCurrentOrNext stays
        // at 3. The temporary options live until the call has returned.
        auto results = (editor.Searcher().*each.search)(*Find(each.findText, each.change));
        EXPECT_EQ(editor.Text(), each.after);
        EXPECT_EQ(results.wrapped, each.hasWrapped);
    }
    // A group that is never closed is reported to the caller as an exception, not as an empty
    // result.
    EXPECT_THROW(editor.Searcher().FindNext(*Find(u"(", Expression)), text::InvalidRegexPatternException);
}

TEST(Searching, ReplacesWhatIsSelectedIfItIsAMatch) {
    SearchFixture editor(u"[a|]b1 b2 xb");
    std::vector<int> counts;
    auto search = editor.corvanta->ViewSearch().Subscribe(
        [&](auto&, const auto& arguments) { counts.push_back(arguments.resultSet.results.Count()); });
    auto options = Find(uR"(b(\d))", [](auto& changed) {
        Expression(changed);
        changed.SetReplaceText(u"$1c");
    });
    // The selected a is no match, so nothing is replaced and b1 is selected. The next call makes
    // 1c of b1 and selects b2; the third makes 2c and, as xb has no digit, stays on what it
    // inserted.
    editor.Searcher().ReplaceNext(*options);
    EXPECT_EQ(editor.Text(), u"a[b1|] b2 xb");
    editor.Searcher().ReplaceNext(*options);
    EXPECT_EQ(editor.Text(), u"a1c [b2|] xb");
    editor.Searcher().ReplaceNext(*options);
    EXPECT_EQ(editor.Text(), u"a1c [2c|] xb");
    // The first call reports a match found, the second a replacement and the next match, the third
    // a replacement alone.
    EXPECT_EQ(counts, (std::vector{1, 2, 1}));
    editor.Document().SetIsReadOnly(true);
    editor.SetText(u"[b1|]");
    // In a read-only document even a selected match is left as it is.
    editor.Searcher().ReplaceNext(*options);
    EXPECT_EQ(editor.Text(), u"[b1|]");
}

TEST(Searching, StaysInItsScope) {
    SearchFixture editor(u"aa\naa\naa\naa");
    auto options = Find(u"a", [](auto& changed) {
        changed.SetReplaceText(u"bc");
        changed.SetScope(EditorSearchScope::Selection);
    });
    // The first column of the lines in the middle.
    editor.SelectBlock({1, 0}, {2, 1});
    // Keeps the block as the scope before the first search selects something else; otherwise the
    // scope would shrink to the match.
    editor.Searcher().FixScope();
    // The block holds offsets 3 and 6. The a at offset 4 is on one of its lines but in the second
    // column, so it is passed over, and after 6 the search wraps to 3.
    for (std::u16string_view expected : {u"aa\n[a|]a\naa\naa", u"aa\naa\n[a|]a\naa", u"aa\n[a|]a\naa\naa"}) {
        editor.Searcher().FindNext(*options);
        EXPECT_EQ(editor.Text(), expected);
    }
    options->SetSearchUp(true);
    editor.Searcher().FindNext(*options);
    EXPECT_EQ(editor.Text(), u"aa\naa\n[a|]a\naa");
    EXPECT_EQ(editor.Searcher().FindAll(*options).results.Count(), 2);
    EXPECT_EQ(editor.Searcher().ReplaceAll(*options).results.Count(), 2);
    EXPECT_EQ(editor.Document().CurrentSnapshot()->GetText(text::LineTerminator::Newline), u"aa\nbca\nbca\naa");

    // In vain, it goes back to the scope, which has grown with its text.
    editor.SetText(u"x[aa|]x");
    options->SetSearchUp(false);
    editor.Searcher().FixScope();
    editor.Searcher().ReplaceNext(*options);
    editor.Searcher().ReplaceNext(*options);
    // The first call selected an a and the second replaced it with bc, so the scope went from aa
    // to bca. Both x lie outside, so the search fails and selects those three characters.
    options->SetFindText(u"x");
    editor.Searcher().FindNext(*options);
    EXPECT_EQ(editor.Text(), u"x[bca|]x");
}

TEST(Searching, LeavesCaretsBesideWhatItReplaces) {
    // Two carets, the first right behind the text to be replaced. It has to end up behind bcd, at
    // offset 3, and the other moves along from 3 to 5.
    SearchFixture editor(u"a|\nb|");
    editor.Searcher().ReplaceAll(*Find(u"a", [](auto& changed) { changed.SetReplaceText(u"bcd"); }));
    EXPECT_EQ(editor.Text(), u"bcd|\nb|");
}

TEST(Searching, GoesOnInTheBackground) {
    SearchFixture editor(u"|");
    std::u16string text(3'000'000, u'x');
    editor.Document().SetText(text + u"ab");
    std::optional<SearchOperationType> last;
    auto search = editor.corvanta->ViewSearch().Subscribe(
        [&](auto&, const auto& arguments) { last = arguments.resultSet.operationType; });
    // This would match the whole text, 3'000'002 characters, so a selection of length 2 shows that
    // the later search for ab has prevailed.
    auto slow = Find(u"x+ab", Expression);
    editor.Searcher().SearchAsync(SearchOperationType::FindNext, *slow).Forget();
    editor.Searcher().SearchAsync(SearchOperationType::FindNext, *Find(u"ab")).Forget();
    ASSERT_TRUE(editor.RunUntil([&] { return editor.Selection().Length() == 2; }));
    // The user has gone elsewhere meanwhile.
    editor.Searcher().SearchAsync(SearchOperationType::FindNext, *slow, true).Forget();
    // The caret moves after the search has begun. Its result must not fetch the caret back, and
    // finding all selects nothing either.
    editor.Selection().SetCaretOffset(7);
    editor.Searcher().SearchAsync(SearchOperationType::FindAll, *Find(u"ab")).Forget();
    ASSERT_TRUE(editor.RunUntil([&] { return last == SearchOperationType::FindAll; }));
    EXPECT_EQ(editor.Selection().CaretOffset(), 7);
    // Somebody else may change the text: the match moves with it.
    editor.Searcher().SearchAsync(SearchOperationType::FindNext, *Find(u"ab"), true).Forget();
    // The match was at offset 3'000'000, and two characters inserted in front of it make that
    // 3'000'002.
    editor.Document().InsertText(text::TextChangeTypes::Paste, 0, u"yy", {.retainSelection = true});
    ASSERT_TRUE(editor.RunUntil([&] { return editor.Selection().Length() == 2; }));
    EXPECT_EQ(editor.Selection().FirstOffset(), 3'000'002);
}

TEST(Searching, ReplacesInTheBackground) {
    SearchFixture editor(u"|");
    const std::u16string text(3'000'000, u'x');
    editor.Document().SetText(text + u"ab");
    // The text has no y or z, so the first branch fails wherever it is tried, and the one match is
    // ab at the end.
    auto slow = Find(u"x{20}[yz]|ab", Expression);
    // Empty while the task runs or if it failed, -1 if it ended without results, otherwise the
    // number of replacements.
    std::optional<int32_t> replaced;
    std::u16string failure;
    // The coroutine uses its captures through the lambda object, so replaceAll has to outlive the
    // tasks it starts.
    auto replaceAll = [&]() -> base::Task<> {
        replaced.reset();
        failure.clear();
        try {
            auto results = co_await editor.Searcher().SearchAsync(SearchOperationType::ReplaceAll, *slow);
            replaced = results ? results->results.Count() : -1;
        } catch (const base::Exception& exception) {
            failure = exception.Message();
        }
    };
    replaceAll().Forget();
    // The search must still be running here, or Escape would have nothing to cancel.
    ASSERT_FALSE(replaced);
    editor.host.PressKey(platform::VirtualKey::Escape);
    ASSERT_TRUE(editor.RunUntil([&] { return replaced.has_value(); }));
    EXPECT_EQ(replaced, -1);
    // Whoever types meanwhile keeps everything.
    replaceAll().Forget();
    // Changed text makes the replacement fail with an exception. The length is 3'000'002 and the
    // typed letter, so ab is still there.
    editor.host.Type(u"y");
    ASSERT_TRUE(editor.RunUntil([&] { return !failure.empty(); }));
    EXPECT_EQ(editor.Document().CurrentSnapshot()->Length(), 3'000'003);
    // To look elsewhere does no harm.
    replaceAll().Forget();
    // Unlike typing, a moved caret does not stop the replacement. The options give no text to
    // insert, so ab is just removed: 3'000'003 less 2 is 3'000'001.
    editor.Selection().SetCaretOffset(7);
    ASSERT_TRUE(editor.RunUntil([&] { return replaced.has_value(); }));
    EXPECT_EQ(replaced, 1);
    EXPECT_EQ(editor.Document().CurrentSnapshot()->Length(), 3'000'001);
}

}  // namespace
}  // namespace veltramond::editor
