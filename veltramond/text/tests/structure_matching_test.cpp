/*
 * Checks which bracket a caret selects and where its partner is found. Most tests go through the
 * fixture's Match, which resets the document and condenses the results into a short string; the
 * others look at the results themselves. The last test compares the matcher with a plain stack
 * over a long random text.
 */
#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/structure/structure_matcher.h"
#include "veltramond/text/tests/cpp_document.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::text {
namespace {

class StructureMatching : public testing::Test {
protected:
    /// Both brackets as "(3)5": the source in parentheses.
    std::string Match(std::u16string_view text, int32_t caret, bool isNavigationRequest = false) {
        document->SetText(text);
        std::string found;
        for (const auto& result : matcher.Match({document->CurrentSnapshot(), caret}, isNavigationRequest)) {
            auto offset = std::to_string(result.snapshotRange.StartOffset());
            found += result.isSource ? "(" + offset + ")" : offset;
        }
        return found;
    }

    base::Ref<CodeDocument> document = base::Make<CodeDocument>();
    StructureMatcher matcher;
};

TEST_F(StructureMatching, FindsThePartnerOfTheBracketAtTheCaret) {
    struct Case {
        std::u16string_view text;
        int32_t caret;
        const char* match;
        // Navigation is more generous: it also accepts a caret just inside a bracket, such as 2 or
        // 3 in "a(b)c", where ordinary matching finds nothing.
        const char* navigationMatch;
    };
    const Case cases[] = {
        {u"a(b)c", 1, "(1)3", "(1)3"},
        {u"a(b)c", 4, "1(3)", "1(3)"},
        {u"a(b)c", 2, "", "(1)3"},
        {u"a(b)c", 3, "", "1(3)"},
        {u"a(b)c", 0, "", ""},
        {u"f()(x)", 3, "(3)5", "(3)5"},
        {u"((a)b)", 0, "(0)5", "(0)5"},
        {u"((a)b)", 6, "0(5)", "0(5)"},
        {u"{(}", 0, "(0)2", "(0)2"},
        {u"(a", 0, "", ""},
        {u"a)", 2, "", ""},
        {u"<a>", 0, "", ""},
        {u")", 0, "", ""},
    };
    for (const auto& [text, caret, match, navigationMatch] : cases) {
        EXPECT_EQ(Match(text, caret), match) << base::ToUtf8(text) << " at " << caret;
        EXPECT_EQ(Match(text, caret, true), navigationMatch) << base::ToUtf8(text) << " at " << caret;
    }
    // Set only after the loop, because one of its cases expects "<a>" to have no match by default.
    matcher.angleBraces.canMatch = true;
    EXPECT_EQ(Match(u"<a>", 0), "(0)2");
    EXPECT_THROW(matcher.Match({}, false), base::ArgumentNullException);
}

TEST_F(StructureMatching, BracketsInOtherTokensDoNotCount) {
    document = MakeCppDocument(u"");
    // With token ids set, a parenthesis counts only inside a punctuation token. In the first text
    // the ones at 4 and 9, in a comment and a string, are skipped on the way from 1 to 11.
    matcher.parentheses = {.openTokenId = CppLexer::Punctuation, .closeTokenId = CppLexer::Punctuation};
    EXPECT_EQ(Match(u"f(/*)*/ \")\")", 1), "(1)11");
    EXPECT_EQ(Match(u"f(/*(*/ \"(\")", 12), "1(11)");
    EXPECT_EQ(Match(u"f(/*(*/ x)", 4), "");
}

TEST_F(StructureMatching, TheCaretGoesAroundThePair) {
    document->SetText(u"[a]");
    auto results = matcher.Match({document->CurrentSnapshot(), 0}, true);
    ASSERT_EQ(results.size(), 2u);
    EXPECT_EQ(results[0].navigationSnapshotOffset.Offset(), 0);
    EXPECT_EQ(results[0].matchEdges, StructureMatchEdges::Start);
    // The closing bracket starts at 2, but the caret goes behind it, to 3.
    EXPECT_EQ(results[1].navigationSnapshotOffset.Offset(), 3);
    EXPECT_EQ(results[1].matchEdges, StructureMatchEdges::End);
}

TEST_F(StructureMatching, ACancelledSearchEnds) {
    document->SetText(u"[" + std::u16string(1000, u'x') + u"]");
    TextSnapshotOffset caret(document->CurrentSnapshot(), 0);
    std::stop_source cancellation;
    // The same token is first used without a stop request, which shows that the empty result below
    // comes from the cancellation.
    EXPECT_EQ(matcher.Match(caret, false, cancellation.get_token()).size(), 2u);
    cancellation.request_stop();
    EXPECT_TRUE(matcher.Match(caret, false, cancellation.get_token()).empty());
}

TEST_F(StructureMatching, MatchesAcrossLongTextsLikeAStackDoes) {
    const auto seed = std::random_device()();
    // Adds the seed to failure messages, so that a failing text can be generated again.
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    std::u16string text(40000, u'x');
    // Draws may hit the same place twice, so there are at most 300 brackets.
    for (int count = 0; count < 300; ++count) text[random() % text.size()] = random() % 2 ? u'(' : u')';
    document->SetText(text);

    std::vector<int32_t> open;
    // Holds -1 for brackets without a partner: closing ones that meet an empty stack and opening
    // ones left on it at the end.
    std::vector<int32_t> partners(text.size(), -1);
    for (int32_t offset = 0; offset < static_cast<int32_t>(text.size()); ++offset) {
        if (text[offset] == u'(') open.push_back(offset);
        if (text[offset] != u')' || open.empty()) continue;
        partners[offset] = open.back();
        partners[open.back()] = offset;
        open.pop_back();
    }
    for (int32_t offset = 0; offset < static_cast<int32_t>(text.size()); ++offset) {
        if (text[offset] == u'x') continue;
        // Puts the caret on the outer side of the bracket, where matching works without
        // navigation.
        int32_t caret = text[offset] == u'(' ? offset : offset + 1;
        // After a closing bracket directly followed by an opening one, the matcher would pick the
        // latter, so this offset is left out. At the end of the text substr returns an empty
        // string.
        if (caret > offset && text.substr(caret, 1) == u"(") continue;
        auto results = matcher.Match({document->CurrentSnapshot(), caret}, false);
        ASSERT_EQ(results.empty(), partners[offset] < 0) << offset;
        if (!results.empty()) {
            // The results come in text order, so for a closing bracket the partner is the first
            // one.
            int32_t partner = results[results[0].isSource ? 1 : 0].snapshotRange.StartOffset();
            ASSERT_EQ(partner, partners[offset]) << offset;
        }
    }
}

}  // namespace
}  // namespace veltramond::text
