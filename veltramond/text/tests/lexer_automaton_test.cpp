/*
 * Checks the automaton that matches many patterns at once, first on a table of fixed cases and
 * then on random patterns and texts. Patterns compiles each pattern twice from the same node, into
 * the automaton and into a RegexCode of its own, so that MatchOneByOne can serve as the reference
 * for Match. Both read the text through SplitText, which hands it out in runs of a chosen length,
 * so that a match often has to cross from one run into the next.
 */
#include "veltramond/text/lexing/lexers/lexical_automaton.h"
#include "veltramond/text/lexing/regex/regex_matcher.h"
#include "veltramond/text/lexing/regex/regex_parser.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::text {
namespace {

/// Gives a text in pieces, as the leaves of a tree do.
class SplitText final : public TextRunSource {
public:
    // The run length must be above zero, since RunAt divides by it.
    SplitText(std::u16string text, int32_t runLength) : text(std::move(text)), runLength(runLength) {}
    int32_t Length() const override { return static_cast<int32_t>(text.size()); }
    // Rounds the offset down to a multiple of runLength: with runs of 3, offset 4 gives the run
    // that starts at 3. The last run is cut short by substr, and an offset at the end of the text
    // may give an empty run. The view points into this object's own text and is valid no longer
    // than that.
    TextRun RunAt(int32_t offset) override {
        int32_t start = offset - offset % runLength;
        return {std::u16string_view(text).substr(start, runLength), start};
    }

private:
    std::u16string text;
    int32_t runLength;
};

/// Patterns in order, as an automaton and one by one.
struct Patterns {
    explicit Patterns(const std::vector<std::u16string>& texts, CaseSensitivity caseSensitivity = CaseSensitivity::Sensitive)
        : instructions(classes) {
        for (const auto& text : texts) {
            RegexNode node = RegexParser::ParseDefinition(text, caseSensitivity);
            // A pattern that Add refuses gets no code either. Otherwise the indexes in codes would
            // no longer agree with the pattern numbers of the automaton.
            if (!instructions.Add(node)) continue;
            codes.emplace_back(node);
        }
        // Made after the loop, when the patterns have all been added to the instructions that
        // share classes. The optional makes this late construction possible.
        partition.emplace(classes);
        automaton = LexicalAutomaton::Build(instructions, *partition);
    }

    LexicalAutomaton::Match Match(TextRunSource& text, int32_t offset) const {
        TextRun run = text.RunAt(offset);
        LexicalAutomaton::Extent extent;
        return automaton->MatchAt(offset, run, text, extent);
    }

    // The lowest index that matches wins, even if a later pattern would reach further. Without a
    // match the result is a default Match, which the random test compares with the automaton's
    // answer as well.
    LexicalAutomaton::Match MatchOneByOne(TextRunSource& text, int32_t offset) const {
        RegexMatcher matcher(text);
        for (size_t index = 0; index < codes.size(); ++index)
            if (RegexMatch match = matcher.Match(codes[index], offset)) return {static_cast<int32_t>(index), match.end};
        return {};
    }

    // Must stay above instructions, whose constructor takes it: members are built in the order of
    // their declaration.
    CharClassTable classes;
    PatternInstructions instructions;
    std::vector<RegexCode> codes;
    std::optional<CharPartition> partition;
    std::unique_ptr<const LexicalAutomaton> automaton;
};

TEST(LexicalAutomaton, FirstPatternWins) {
    struct Case {
        std::vector<std::u16string> patterns;
        std::u16string text;
        int32_t offset;
        int32_t pattern;
        int32_t end;
    };
    // The end is an offset in the text, not a length. Order decides and not length, so "<" before
    // "<<" ends at 1, and (a|ab) on "ab" stops after its first alternative. An empty match does
    // not count: a* finds nothing in "b", so pattern 1 wins there.
    const Case cases[] = {
        {{u"\"!=\"", u"\"==\"", u"=", u"!"}, u"!==", 0, 0, 2},
        {{u"<", u"\"<<\""}, u"<<", 0, 0, 1},
        {{u"(a|ab)(c|bcd)"}, u"abcd", 0, 0, 4},
        {{u"(a|ab)"}, u"ab", 0, 0, 1},
        {{u"\"for\" (?={NonWord}|\\z)", u"[a-z]+"}, u"for", 0, 0, 3},
        {{u"\"for\" (?={NonWord}|\\z)", u"[a-z]+"}, u"fork", 0, 1, 4},
        {{u"\"<!\" (?=\"DOCTYPE\")", u"\"<!\""}, u"<!DOCTYPE", 0, 0, 2},
        {{u"\"<!\" (?=\"DOCTYPE\")", u"\"<!\""}, u"<!DOC", 0, 1, 2},
        {{u"(?<=\\<) [a-z]+", u"[a-z]"}, u"<ab", 1, 0, 3},
        {{u"(?<=\\<) [a-z]+", u"[a-z]"}, u"(ab", 1, 1, 2},
        {{u"a*", u"b"}, u"b", 0, 1, 1},
        {{u"\\d+ (\\. \\d+)?"}, u"12.x", 0, 0, 2},
        {{u"^ \\# [a-z]+", u"\\#"}, u"x\n#if", 2, 0, 5},
        {{u"^ \\# [a-z]+", u"\\#"}, u"x #if", 2, 1, 3},
        {{u"x"}, u"yx", 0, -1, 0},
    };
    for (const Case& each : cases) {
        // Runs of 1 put a border between any two characters, and a run of 100 holds each of these
        // texts whole.
        for (int32_t runLength : {1, 3, 100}) {
            SplitText text(each.text, runLength);
            auto match = Patterns(each.patterns).Match(text, each.offset);
            EXPECT_EQ(match.pattern, each.pattern) << testing::PrintToString(each.patterns);
            EXPECT_EQ(match.end, each.end) << testing::PrintToString(each.patterns);
        }
    }
}

/// Builds patterns from everything that the automaton takes.
class RandomPattern {
public:
    explicit RandomPattern(std::mt19937& random) : random(random) {}

    // Joins one to three items. The spaces only part them, as the patterns ignore blanks: "for"
    // followed by a space and a lookahead matches the bare text "for" above.
    std::u16string Sequence(int depth) {
        std::u16string result;
        for (int items = 1 + Below(3); items > 0; --items) result += Item(depth) + u" ";
        return result;
    }

private:
    int Below(int limit) { return static_cast<int>(random() % limit); }
    // Of ten choices, 0 gives a test that takes no characters and 1 to 3 give a group of two
    // alternatives. At depth 0 those three give characters too, which ends the recursion.
    std::u16string Item(int depth) {
        static const std::u16string_view tests[] = {u"^",         u"$",        u"\\b",        u"\\B",         u"\\A",
                                                    u"\\z",       u"(?=[ab])", u"(?![ab])",   u"(?<=[ab])",   u"(?<!b)",
                                                    u"(?=a|\\z)", u"(?<=^|b)", u"(?=\"ab\")", u"(?=\"ab\"|c)"};
        static const std::u16string_view characters[] = {u"a",      u"b",   u"c",      u"[ab]", u"[^a]",
                                                         u"{Word}", u"\\n", u"\"ab\"", u"é",    u"."};
        static const std::u16string_view counts[] = {u"", u"", u"", u"*", u"+", u"?", u"{2}", u"{1,3}", u"{2,}"};
        int choice = Below(10);
        if (choice == 0) return std::u16string(tests[Below(std::size(tests))]);
        if (choice < 4 && depth > 0)
            return u"(" + Sequence(depth - 1) + u"|" + Sequence(depth - 1) + u")" +
                   std::u16string(counts[Below(std::size(counts))]);
        return std::u16string(characters[Below(std::size(characters))]) + std::u16string(counts[Below(std::size(counts))]);
    }

    // A reference and not a copy. The test makes a new RandomPattern for each text, and copies
    // would all start from the same state and build the same pattern.
    std::mt19937& random;
};

TEST(LexicalAutomaton, AgreesWithTryingOnePatternAfterTheOther) {
    // Each run draws a new seed, and the trace prints it with a failure. All later choices come
    // from this one generator, so putting the seed in here repeats the run.
    const unsigned seed = std::random_device()();
    SCOPED_TRACE(seed);
    std::mt19937 random(seed);
    int tried = 0;
    for (int round = 0; round < 60; ++round) {
        std::vector<std::u16string> texts;
        for (int count = 1 + random() % 4; count > 0; --count) texts.push_back(RandomPattern(random).Sequence(2));
        Patterns patterns(texts, random() % 2 ? CaseSensitivity::Sensitive : CaseSensitivity::Insensitive);
        if (patterns.codes.empty() || !patterns.automaton) continue;

        std::u16string content;
        for (int length = 1 + random() % 12; length > 0; --length) content += u"abcABé\n x"[random() % 9];
        SplitText text(content, 1 + random() % 5);
        for (int32_t offset = 0; offset < text.Length(); ++offset) {
            auto match = patterns.Match(text, offset);
            auto expected = patterns.MatchOneByOne(text, offset);
            ASSERT_EQ(match.pattern, expected.pattern)
                << testing::PrintToString(texts) << " on " << testing::PrintToString(content) << " at " << offset;
            ASSERT_EQ(match.end, expected.end)
                << testing::PrintToString(texts) << " on " << testing::PrintToString(content) << " at " << offset;
            tried += match.pattern >= 0;
        }
    }
    // Without this the test would pass even if the rounds were all skipped or no pattern ever
    // matched.
    EXPECT_GT(tried, 20);
}

}  // namespace
}  // namespace veltramond::text
