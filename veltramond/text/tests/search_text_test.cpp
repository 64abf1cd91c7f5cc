/*
 * Runs TextSearcher against a real document and checks both the results it returns and the text it
 * leaves behind. Each test sets a text, describes the search with Options::Fields, and goes
 * through the fixture's helpers or calls the searcher directly. Finding works on a snapshot, while
 * replacing edits the document, so a snapshot or range taken before a replacement describes the
 * old text.
 */
#include "veltramond/base/errors.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/lexing/search/search_pattern_provider.h"
#include "veltramond/text/lexing/search/text_searcher.h"
#include "veltramond/text/model/string_resources.h"
#include "veltramond/text/model/text_document.h"
#include "veltramond/text/model/undo_history.h"

#include <gtest/gtest.h>
#include <string>
#include <vector>

namespace veltramond::text {
namespace {

struct Options final : base::Object, ISearchOptions {
    // An aggregate, so that a test names just the fields it needs. Designated initializers must
    // follow the order of declaration, so reordering these members breaks the calls below.
    struct Fields {
        std::u16string findText;
        std::u16string replaceText;
        bool isRegex = false;
        bool matchCase = false;
        bool matchWholeWord = false;
        bool searchUp = false;
        // Zero means no limit: the first search in FindsAll returns all four matches with it.
        int32_t maximumResultCount = 0;
    } fields;

    explicit Options(Fields fields) : fields(std::move(fields)) {}
    const std::u16string& FindText() const override { return fields.findText; }
    const std::u16string& ReplaceText() const override { return fields.replaceText; }
    bool MatchCase() const override { return fields.matchCase; }
    bool MatchWholeWord() const override { return fields.matchWholeWord; }
    bool SearchUp() const override { return fields.searchUp; }
    int32_t MaximumResultCount() const override { return fields.maximumResultCount; }
    base::Ref<ISearchPatternProvider> PatternProvider() const override {
        // Without a provider the find and replace texts are taken literally, so "$1\n" is inserted
        // as those four characters.
        return fields.isRegex ? SearchPatternProviders::RegularExpression() : nullptr;
    }
    // The copy owns its strings, so it can outlive the temporary Options that the helpers pass to
    // the searcher.
    base::Ref<const ISearchOptions> Clone() const override { return base::Make<Options>(fields); }
};

/// A document that refuses edits of some of its text.
class GuardedDocument final : public TextDocument {
public:
    // Deleted means that nothing is guarded, which is how all tests but the read-only one use the
    // document.
    TextRange guarded = TextRange::Deleted;

protected:
    std::vector<ReadOnlyRegion> GetReadOnlyRegions(const TextRange& textRange) const override {
        if (guarded.IsDeleted() || !guarded.IntersectsWith(textRange)) return {};
        return {{guarded, true, true}};
    }
};

class TextSearcherTest : public testing::Test {
protected:
    void SetText(std::u16string_view text) { document->SetText(text); }
    // Line ends are read as "\n", so expectations stay the same when a replacement inserts "\r\n".
    std::u16string Text() const { return document->CurrentSnapshot()->GetText(LineTerminator::Newline); }
    TextRange All() const { return document->CurrentSnapshot()->TextRange(); }

    /// Start offsets of all matches.
    std::vector<int32_t> FindAll(const Options::Fields& fields, std::optional<TextRange> range = {}) {
        std::vector<int32_t> starts;
        for (const auto& result :
             TextSearcher::FindAll(document->CurrentSnapshot(), Options(fields), range.value_or(All())).results)
            starts.push_back(result.FindSnapshotRange().StartOffset());
        return starts;
    }
    // No ranges means the whole text.
    SearchResultSet ReplaceAll(const Options::Fields& fields, std::vector<TextRange> ranges = {}) {
        return TextSearcher::ReplaceAll(*document, {}, Options(fields), ranges);
    }

    base::Ref<GuardedDocument> document = base::Make<GuardedDocument>();
};

using Starts = std::vector<int32_t>;

TEST_F(TextSearcherTest, FindsAll) {
    SetText(u"cat Category dog-cat dogs\n-cat");
    EXPECT_EQ(FindAll({.findText = u"cat"}), (Starts{0, 4, 17, 27}));
    EXPECT_EQ(FindAll({.findText = u"cat", .matchCase = true}), (Starts{0, 17, 27}));
    // "Category" at 4 drops out because a letter follows its "cat". The hyphen before 17 counts as
    // a word boundary.
    EXPECT_EQ(FindAll({.findText = u"cat", .matchWholeWord = true}), (Starts{0, 17, 27}));
    // The match at 16 counts although "dog" touches it: between a letter and a hyphen there is a
    // boundary anyway.
    EXPECT_EQ(FindAll({.findText = u"-cat", .matchWholeWord = true}), (Starts{16, 26}));
    EXPECT_EQ(FindAll({.findText = u"cat|dog", .isRegex = true, .matchWholeWord = true}), (Starts{0, 13, 17, 27}));
    EXPECT_EQ(FindAll({.findText = u"cat", .maximumResultCount = 2}), (Starts{0, 4}));
    // The reversed range covers 1 to 19. The match at 0 starts before it and the one at 17 ends at
    // 20, which leaves 4.
    EXPECT_EQ(FindAll({.findText = u"cat"}, TextRange(19, 1)), (Starts{4}));
    // Empty matches count once for each position from 25 to 29, but not at 30, the end of the
    // range.
    EXPECT_EQ(FindAll({.findText = u"z*", .isRegex = true}, TextRange(25, 30)), (Starts{25, 26, 27, 28, 29}));
    EXPECT_THROW(FindAll({}), base::ArgumentException);
    EXPECT_THROW(FindAll({.findText = u"(", .isRegex = true}), InvalidRegexPatternException);
}

// Surrogate pairs, letters with combining accents and line ends must each be matched as a unit.
// Cases without a replacement text delete their matches, so the result shows what was not matched.
// With "a*" the dashes go to offsets 0, 2 and 3 of the text, never between the halves of a pair.
TEST_F(TextSearcherTest, TakesForOneCharacterWhatReadersDo) {
    struct {
        std::u16string_view text;
        Options::Fields fields;
        std::u16string_view result;
    } cases[] = {
        {u"\U0001F600a\n\U0001F601", {.findText = u"^.", .replaceText = u"x", .isRegex = true}, u"xa\nx"},
        {u"\U0001F600\U0001F601\U0001F389", {.findText = u"[\U0001F600\U0001F389]", .isRegex = true}, u"\U0001F601"},
        {u"\U0001F600\U0001F601\U0001F389",
         {.findText = u"[^\U0001F600-\U0001F610]", .isRegex = true},
         u"\U0001F600\U0001F601"},
        {u"\U0001F600\U0001F600-", {.findText = u"\U0001F600{2}", .isRegex = true}, u"-"},
        {u"\U0001F600b\U0001F600", {.findText = u"a*", .replaceText = u"-", .isRegex = true}, u"-\U0001F600-b-\U0001F600"},
        {u"\U00020BB7\u91CE-\U0001F600", {.findText = u"\\w", .replaceText = u"x", .isRegex = true}, u"xx-\U0001F600"},
        // A letter with a separate accent
        {u"re re\u0301 re\u0301sume\u0301", {.findText = u"re", .matchWholeWord = true}, u" re\u0301 re\u0301sume\u0301"},
        {u"re re\u0301 re\u0301s", {.findText = u"re\u0301", .matchWholeWord = true}, u"re  re\u0301s"},
        {u"re re\u0301!", {.findText = u"\\b\\w+\\b", .replaceText = u"x", .isRegex = true}, u"x x!"},
        {u"a\nb\nc", {.findText = u"a\r\nb\r\n"}, u"c"},
    };
    for (const auto& [text, fields, result] : cases) {
        SetText(text);
        ReplaceAll(fields);
        EXPECT_EQ(Text(), result) << base::ToUtf8(fields.findText);
    }
}

TEST_F(TextSearcherTest, FindsAcrossLeavesOfTheText) {
    std::u16string text;
    Starts expected;
    for (int32_t line = 0; line < 20'000; ++line) {
        // Taken before the append, when the size is still the offset of the hyphen; the word
        // starts one further. The first three values are 1, 8 and 16.
        expected.push_back(static_cast<int32_t>(text.size()) + 1);
        // The changing number of spaces keeps the words from recurring at a fixed distance, so
        // they fall differently on the borders between pieces of the stored text.
        text += u"-needle" + std::u16string(line % 7, u' ');
    }
    SetText(text);
    EXPECT_EQ(FindAll({.findText = u"NEEDLE"}), expected);
    EXPECT_EQ(FindAll({.findText = u"need[^ ]e", .isRegex = true}), expected);
}

TEST_F(TextSearcherTest, FindsNext) {
    SetText(u"one two one two");
    struct {
        int32_t start;
        bool searchUp;
        bool canWrap;
        int32_t found;
        // Also true when the end was reached without permission to wrap, as from 13 with nothing
        // found.
        bool wrapped;
    } cases[] = {
        {0, false, true, 4, false},   {5, false, true, 12, false}, {13, false, true, 4, true},
        {13, false, false, -1, true}, {15, false, true, 4, true},  {12, true, true, 4, false},
        {13, true, true, 12, false},  {4, true, true, 12, true},   {4, true, false, -1, true},
    };
    for (const auto& [start, searchUp, canWrap, found, wrapped] : cases) {
        SearchResultSet set = TextSearcher::FindNext(
            document->CurrentSnapshot(), Options({.findText = u"two", .searchUp = searchUp}), start, canWrap, All());
        EXPECT_EQ(set.results.IsEmpty() ? -1 : set.results[0].FindSnapshotRange().StartOffset(), found) << start << searchUp;
        EXPECT_EQ(set.wrapped, wrapped) << start << searchUp;
    }
    // The start offset 5 lies outside the range 0 to 4.
    EXPECT_THROW(TextSearcher::FindNext(document->CurrentSnapshot(), Options({.findText = u"a"}), 5, true, TextRange(0, 4)),
                 base::ArgumentOutOfRangeException);
    std::stop_source cancelled;
    cancelled.request_stop();
    // The only match comes after ten million spaces, so a search that heeds the stop request gives
    // up long before reaching it.
    document->SetText(std::u16string(10'000'000, u' ') + u"two");
    EXPECT_TRUE(TextSearcher::FindNext(document->CurrentSnapshot(), Options({.findText = u"two"}), 0, true, All(),
                                       cancelled.get_token())
                    .results.IsEmpty());
}

TEST_F(TextSearcherTest, ReplacesAllInOneStep) {
    SetText(u"ab abab\nb");
    SearchResultSet set = ReplaceAll({.findText = u"(a)(b)", .replaceText = u"$2-$1\\r\\n$&", .isRegex = true});
    EXPECT_EQ(Text(), u"b-a\nab b-a\nabb-a\nab\nb");
    ASSERT_EQ(set.results.Count(), 3);
    // The matches at 0, 3 and 5 grow from two to six characters each, with the line end counted as
    // one. The third therefore moves from 5 to 5 + 4 + 4 = 13.
    EXPECT_EQ(set.results[2].ReplaceSnapshotRange().TextRange(), TextRange(13, 19));
    EXPECT_EQ(set.results[2].ReplaceSnapshotRange().GetText(LineTerminator::Newline), u"b-a\nab");
    std::u16string captures;
    for (const SearchCapture& capture : set.results[1].Captures()) captures += capture.key + u"=" + capture.text + u" ";
    EXPECT_EQ(captures, u"&=ab 1=a 2=b ");
    EXPECT_EQ(set.ToString(),
              u"Replace All \"(a)(b)\", \"$2-$1\\r\\n$&\"\r\n(1,1): b-a\r\n(2,4): ab b-a\r\n(3,3): abb-a\r\n");
    // A single undo must take back all three replacements.
    document->UndoHistory().Undo();
    EXPECT_EQ(Text(), u"ab abab\nb");

    // The first two ranges overlap and the last is reversed. Together they cover the "a" at 0 and
    // at 3 but not the one at 5.
    ReplaceAll({.findText = u"a", .replaceText = u"$1\\n"}, {{0, 2}, {1, 4}, {9, 8}});
    EXPECT_EQ(Text(), u"$1\\nb $1\\nbab\nb");
    // The replacement pattern is rejected before any edit, so the text checked next is unchanged.
    EXPECT_THROW(ReplaceAll({.findText = u"b", .replaceText = u"$x", .isRegex = true}), InvalidRegexPatternException);
    EXPECT_EQ(Text(), u"$1\\nb $1\\nbab\nb");
}

TEST_F(TextSearcherTest, LeavesTheLineBelowSelectedLinesAlone) {
    // Covers "ab" and "cd" with their line ends. Offset 6 is already the start of "ef", so an
    // empty match there belongs to the line below, while the line end at 5 is still replaced.
    TextRange lines(0, 6);
    struct {
        std::u16string_view findText, result;
    } cases[] = {
        {u"^", u"|ab\n|cd\nef"}, {u"^\\s*", u"|ab\n|cd\nef"}, {u"\\b", u"|ab|\n|cd|\nef"},
        {u"$", u"ab|\ncd|\nef"}, {u"\\n", u"ab|cd|ef"},       {u"x*", u"|a|b|\n|c|d|\nef"},
    };
    for (const auto& [findText, result] : cases) {
        SetText(u"ab\ncd\nef");
        Options options({.findText = std::u16string(findText), .replaceText = u"|", .isRegex = true});
        TextSearcher::ReplaceAll(*document, {}, options, {&lines, 1});
        EXPECT_EQ(Text(), result) << base::ToUtf8(findText);
        // The replacement changed the text, so it is set anew for the offsets to fit again.
        SetText(u"ab\ncd\nef");
        EXPECT_TRUE(TextSearcher::FindNext(document->CurrentSnapshot(), options, 6, false, lines).results.IsEmpty());
    }
}

TEST_F(TextSearcherTest, FindsTheEmptyLastLineOfTheWholeText) {
    for (std::u16string_view findText : {u"^$", u"^\\z", u"\\s*\\z"}) {
        SetText(u"ab\n");
        Options options({.findText = std::u16string(findText), .replaceText = u"|", .isRegex = true});
        // Here offset 3 also follows a line end, but it is the end of the whole text, so the empty
        // match there counts.
        EXPECT_FALSE(TextSearcher::FindNext(document->CurrentSnapshot(), options, 1, false, {0, 3}).results.IsEmpty());
        TextSearcher::ReplaceAll(*document, {}, options, {});
        // Only the end is compared, because "\s*\z" takes the line end along while the other two
        // expressions keep it.
        EXPECT_TRUE(Text().ends_with(u'|')) << base::ToUtf8(findText);
    }
}

TEST_F(TextSearcherTest, KnowsItsReplacementsAlsoWhenAListenerEditsTheText) {
    SetText(u"a b a");
    auto changed = document->TextChanged().Subscribe([](TextDocument& sender, const TextSnapshotChangedEventArgs& e) {
        // The check of the type keeps the listener from answering its own insertion, which is an
        // AutoFormat change.
        if (e.textChange->Type() == TextChangeTypes::ReplaceAll) sender.InsertText(TextChangeTypes::AutoFormat, 0, u"  ");
    });
    SearchResultSet set = ReplaceAll({.findText = u"a", .replaceText = u"new"});
    EXPECT_EQ(Text(), u"  new b new");
    // The insertion moves the second "new" from 6 to 8, and the result must still yield its own
    // replacement.
    EXPECT_EQ(set.results[1].ReplaceSnapshotRange().Text(), u"new");
}

TEST_F(TextSearcherTest, LeavesReadOnlyTextAlone) {
    SetText(u"a b a");
    document->guarded = {4, 5};
    SearchResultSet set = ReplaceAll({.findText = u"a", .replaceText = u"c"});
    // The replacements form one change, so the guarded "a" at 4 also keeps the one at 0 from being
    // replaced. Both matches are still reported, with deleted replacement ranges.
    EXPECT_EQ(Text(), u"a b a");
    ASSERT_EQ(set.results.Count(), 2);
    EXPECT_TRUE(set.results[0].ReplaceSnapshotRange().IsDeleted());
    // Replacing one match at a time touches only 0 to 1, outside the guarded range, and succeeds.
    set = TextSearcher::ReplaceNext(*document, {}, Options({.findText = u"a", .replaceText = u"c"}), 0, false, All());
    EXPECT_EQ(Text(), u"c b a");
    EXPECT_EQ(set.results[0].ReplaceSnapshotRange().TextRange(), TextRange(0, 1));
}

}  // namespace
}  // namespace veltramond::text
