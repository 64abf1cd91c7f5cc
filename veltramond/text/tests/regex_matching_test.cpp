/*
 * Runs compiled patterns over short and long texts and checks where matches begin and end, what
 * groups hold, and how much work is done. `Compile` turns a pattern into a program, and `Searched`
 * ties a text to a matcher that keeps captures, step limit and cancellation between calls. Tests
 * on long runs of one letter set a step limit; passing it throws, so a search that returns has
 * also kept within its budget.
 */
#include "veltramond/base/errors.h"
#include "veltramond/text/lexing/regex/regex_matcher.h"
#include "veltramond/text/lexing/regex/regex_node.h"
#include "veltramond/text/lexing/regex/regex_parser.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <string>
#include <thread>

namespace veltramond::text {
namespace {

constexpr auto Sensitive = CaseSensitivity::Sensitive;

RegexCode Compile(std::u16string_view pattern) {
    return RegexCode(RegexParser::ParseSearch(pattern, Sensitive));
}

/// A text with its matcher.
struct Searched {
    // Holds views of the text, which must outlive this object.
    explicit Searched(std::u16string_view text) : source(text), matcher(source), length(static_cast<int32_t>(text.size())) {}

    RegexMatch Find(std::u16string_view pattern, int32_t from = 0) {
        // The program lives for this call alone, but the captures stay in the matcher and can be
        // read afterwards.
        return matcher.FindNext(Compile(pattern), from, length, length);
    }

    // Declared before the matcher, which is built from it: members are initialized in this order.
    FlatTextRunSource source;
    RegexMatcher matcher;
    int32_t length;
};

/// Where a match ends that starts at an offset, or -1.
int32_t EndOfMatch(std::u16string_view pattern, std::u16string_view text, int32_t offset) {
    Searched searched(text);
    return searched.matcher.Match(Compile(pattern), offset).end;
}

// An end of -1 means no match. `(ab|a)(?<!b)b` on `abb` first takes ab, is turned back by the
// look-behind, takes a instead and ends at 2.
TEST(RegexMatcher, MatchesAtOnePlace) {
    struct {
        std::u16string_view pattern;
        std::u16string_view text;
        int32_t offset;
        int32_t end;
    } cases[] = {
        {u"ab*", u"abbbc", 0, 4},
        {u"ab*", u"xab", 0, -1},
        // Nothing read is no match for a lexer.
        {u"a*", u"b", 0, -1},
        {u"(a|ab)c", u"abc", 0, 3},
        {u"(ab|a)(?<!b)b", u"abb", 0, 2},
        {u"a(?=b)", u"ab", 0, 1},
        {u"a(?!b)", u"ab", 0, -1},
        {u"a(?!b)", u"ac", 0, 1},
        {u"(?<=a)b", u"ab", 1, 2},
        {u"(?<=^)b", u"ab", 1, -1},
        {u"(?<=(a|bc)+)d", u"xabcd", 4, 5},
        {u"(?<!(a|bc)+)d", u"xabcd", 4, -1},
        // A look-ahead reads forwards wherever it stands.
        {u"(?<=a(?=bc)b)c", u"abc", 2, 3},
        {u"\\b\\ ", u" x", 0, 1},
        {u"\\B\\ ", u" x", 0, -1},
        {u"a\\b-\\Bc", u"a-c", 0, -1},
        {u"a$\\n^b", u"a\nb", 0, 3},
        {u"\\Aa\\z", u"a", 0, 1},
    };
    for (const auto& [pattern, text, offset, end] : cases)
        EXPECT_EQ(EndOfMatch(pattern, text, offset), end) << base::ToUtf8(pattern);
}

TEST(RegexMatcher, LooksAtNothingBehindAMatchForALexer) {
    // What it has looked at is lexed again after an edit.
    struct Source final : TextRunSource {
        int32_t Length() const override { return 6; }
        TextRun RunAt(int32_t offset) override {
            // Keeps the highest offset asked for. The runs are three units long, so `a.\n` fits
            // into the first, and a request for offset 3 would show that the matcher had looked
            // past its match.
            furthest = std::max(furthest, offset);
            return {std::u16string_view(u"ab\ncd\n").substr(offset / 3 * 3, 3), offset / 3 * 3};
        }
        int32_t furthest = 0;
    } source;
    EXPECT_EQ(RegexMatcher(source).Match(Compile(u"a.\\n"), 0).end, 3);
    EXPECT_LT(source.furthest, 3);
}

TEST(RegexMatcher, TellsWhetherCaseIsToBeCorrected) {
    RegexCode code(RegexNode::Text(u"Dim", CaseSensitivity::AutoCorrect));
    // The program is shared by the three calls, while each gets a matcher of its own.
    auto typeOf = [&](std::u16string_view text) { return Searched(text).matcher.Match(code, 0).type; };
    EXPECT_EQ(typeOf(u"Dim"), MatchType::ExactMatch);
    EXPECT_EQ(typeOf(u"dim"), MatchType::LooseMatch);
    EXPECT_EQ(typeOf(u"dam"), MatchType::NoMatch);
}

TEST(RegexMatcher, CapturesGroups) {
    Searched searched(u"xay");
    ASSERT_TRUE(searched.Find(u"(?<=(x)(a))(b)?(y)"));
    // The match itself starts at 2, but the groups in the look-behind keep their places before it.
    // The b group took no part and gives -1, -1.
    const std::pair<int32_t, int32_t> groups[] = {{0, 1}, {1, 2}, {-1, -1}, {2, 3}};
    for (int group = 1; group <= 4; ++group) {
        RegexMatch capture = searched.matcher.Capture(group);
        EXPECT_EQ(std::pair(capture.start, capture.end), groups[group - 1]) << group;
    }
}

TEST(RegexMatcher, FindsInBothDirectionsWithinLimits) {
    std::u16string_view text = u"ab\0ab abc";
    // The length is given because the text contains a zero, at which the view made from the
    // literal stops.
    Searched searched(std::u16string_view(text.data(), 9));
    RegexMatcher& matcher = searched.matcher;
    EXPECT_EQ(matcher.FindNext(Compile(u"ab"), 1, 9, 9).start, 3);
    // At 6 the pattern takes abc and ends at 9, beyond the limit of 8. The match is dropped, not
    // cut back to ab.
    EXPECT_EQ(matcher.FindNext(Compile(u"abc?"), 4, 9, 8).start, -1);
    EXPECT_EQ(matcher.FindNext(Compile(u"abc"), 0, 5, 9).start, -1);
    EXPECT_EQ(matcher.FindPrevious(Compile(u"ab"), 0, 5, 9).start, 3);
    // Going backwards, the latest possible start wins over the longest match: the c at 8, not abc
    // at 6.
    EXPECT_EQ(matcher.FindPrevious(Compile(u"[a-c]+"), 0, 8, 9).start, 8);
    EXPECT_EQ(matcher.FindNext(Compile(u"$"), 0, 9, 9).start, 9);
}

TEST(RegexMatcher, EndsCatastrophesSoon) {
    std::u16string run(5'000, u'a');
    Searched searched(run);
    for (std::u16string_view pattern : {u"(a*)*b", u"(a|aa)+b", u"(a|a)*b", u"(a?){30}a{30}b", u"((a*|a?)(a?|a*)){9}b",
                                        u"(?=(a*)*b)a", u"\\b(a+a+)+b", u"([a-z]+)*1"}) {
        // Tried out in full, these would take more steps than there are atoms.
        searched.matcher.SetStepLimit(10'000 * run.size());
        EXPECT_FALSE(searched.Find(pattern)) << base::ToUtf8(pattern);
    }
}

/// No single attempt takes long, but there is one for each character.
TEST(RegexMatcher, DoesNotReadTheSameTextAgainFromEachPlace) {
    std::u16string run = std::u16string(10'000, u'a') + u"-" + std::u16string(10'000, u'a');
    Searched searched(run);
    auto length = static_cast<int32_t>(run.size());
    for (std::u16string_view pattern : {u"(a|b)+c", u"\\w+;", u"(\\w+)=", u"[^;]+;", u"[^\\-]*-[^\\-]*a9"}) {
        // Allows 100 steps per character, about two million. Reading on to the end of the run from
        // each of the first 10,000 places would take some fifty million.
        searched.matcher.SetStepLimit(100 * run.size());
        EXPECT_FALSE(searched.matcher.FindNext(Compile(pattern), 0, length, length)) << base::ToUtf8(pattern);
        EXPECT_FALSE(searched.matcher.FindPrevious(Compile(pattern), 0, length, length)) << base::ToUtf8(pattern);
    }
}

TEST(RegexMatcher, CanBeStoppedInsideAMatch) {
    std::u16string run(100'000, u'a');
    Searched searched(run);
    searched.matcher.SetStepLimit(50'000);
    EXPECT_THROW(searched.Find(u"(?=((a+a+)+b))c|x*(a+a+)+b"), InvalidRegexPatternException);
    // Lifts the limit, so that the next exception can come from the cancellation alone.
    searched.matcher.SetStepLimit(INT64_MAX);
    std::stop_source cancellation;
    searched.matcher.SetCancellation(cancellation.get_token());
    cancellation.request_stop();
    EXPECT_THROW(searched.Find(u"(a+a+)+b"), base::OperationCanceledException);
}

TEST(RegexMatcher, OneProgramServesManyThreads) {
    // Declared before the threads, so it is destroyed after them: each jthread joins in its
    // destructor while the program still exists.
    RegexCode code = Compile(u"(a|b)*c");
    std::vector<std::jthread> threads;
    for (int32_t length = 0; length < 8; ++length) {
        // `length` is captured by value, as the loop changes it while the threads run. Text and
        // matcher are local to each round, which leaves the program as the one shared object.
        threads.emplace_back([&code, length] {
            std::u16string text = std::u16string(1000 * length, u'b') + u"c";
            for (int round = 0; round < 20; ++round)
                EXPECT_EQ(Searched(text).matcher.Match(code, 0).end, static_cast<int32_t>(text.size()));
        });
    }
}

}  // namespace
}  // namespace veltramond::text
