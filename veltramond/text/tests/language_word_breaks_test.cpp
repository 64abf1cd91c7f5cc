#include "veltramond/text/model/code_document.h"
#include "veltramond/text/model/default_word_break_finder.h"

#include <gtest/gtest.h>

namespace veltramond::text {
namespace {

using Find = int32_t (DefaultWordBreakFinder::*)(const TextSnapshotOffset&) const;

TEST(LanguageWordBreaks, FindsWordsFromAnyPlace) {
    constexpr Find Start = &DefaultWordBreakFinder::FindCurrentWordStart;
    constexpr Find End = &DefaultWordBreakFinder::FindCurrentWordEnd;
    constexpr Find Next = &DefaultWordBreakFinder::FindNextWordStart;
    constexpr Find Previous = &DefaultWordBreakFinder::FindPreviousWordStart;
    struct Case {
        std::u16string_view text;
        Find find;
        int32_t offset;
        int32_t result;
    };
    const Case cases[] = {
        {u"foo bar", Next, 0, 4},
        {u"foo bar", Previous, 7, 4},
        {u"foo bar", Previous, 4, 0},
        {u"foo bar", End, 0, 3},
        {u"foo(bar", Next, 0, 3},
        {u"foo(bar", Next, 3, 4},
        {u"a_b", End, 0, 3},
        {u"a  ", Start, 3, 1},
        {u"a  ", Previous, 3, 0},
        {u"a\nb", End, 1, 1},
        {u"\nfoo", Next, 0, 1},
        {u"\n\nfoo", Next, 0, 1},
        {u"foo\n", Next, 0, 3},
        {u"((", End, 0, 1},
        {u"--x", End, 0, 3},
        {u"x--", End, 0, 1},
        {u"a\nb", Previous, 3, 2},
        {u"a\nb", Previous, 2, 0},
        {u"", End, 0, 0},
        {u"", Previous, 0, 0},
        {u"ab", Next, 2, 2},
        {u"a$b", Next, 0, 1},
        {u"a$b", Previous, 2, 1},
        {u"a\U00010400b c", End, 0, 4},
        {u"a\U00010400b c", Start, 4, 0},
        {u"a\U0001F600", End, 0, 1},
        {u"a\U0001F600", Start, 3, 1},
        {u"re\u0301sume\u0301 a", Next, 0, 9},
        {u"re\u0301sume\u0301 a", End, 3, 8},
        {u"re\u0301sume\u0301 a", Start, 8, 0},
        {u"\u0939\u093F\u0928\u094D\u0926\u0940 a", Next, 0, 7},
        {u"\u0939\u093F\u0928\u094D\u0926\u0940 a", Previous, 7, 0},
        // A family and a flag are one sign each.
        {u"\U0001F468\u200D\U0001F469\u200D\U0001F467\U0001F1E9\U0001F1EA", Next, 0, 8},
        {u"\U0001F468\u200D\U0001F469\u200D\U0001F467\U0001F1E9\U0001F1EA", Previous, 12, 8},
        {u"\U0001F468\u200D\U0001F469\u200D\U0001F467\U0001F1E9\U0001F1EA", Start, 8, 0},
    };
    auto document = base::Make<CodeDocument>();
    DefaultWordBreakFinder finder;
    for (const auto& [text, find, offset, result] : cases) {
        document->SetText(text);
        EXPECT_EQ((finder.*find)({document->CurrentSnapshot(), offset}), result) << base::ToUtf8(text) << " at " << offset;
    }

    document->SetText(u"((");
    finder.SetWordStandaloneCharacters(CharClass::None());
    EXPECT_EQ(finder.FindCurrentWordEnd({document->CurrentSnapshot(), 0}), 2);
    EXPECT_EQ(DefaultWordBreakFinder().FindCurrentWordEnd({document->CurrentSnapshot(), 0}), 1);
}

}  // namespace
}  // namespace veltramond::text
