#pragma once

#include "veltramond/text/lexing/lexers/lexer_text.h"
#include "veltramond/text/lexing/lexers/lexical_automaton.h"
#include "veltramond/text/lexing/lexers/token.h"
#include "veltramond/text/lexing/regex/regex_code.h"

#include <algorithm>
#include <array>
#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace veltramond::text {

struct ScopeProgram;

/// A pattern with what it means.
struct LexicalPattern {
    RegexNode node;
    MergableTokenLexerData lexerData;
    /// The scope that starts with a match, or null.
    const ScopeProgram* startedScope = nullptr;
    /// Not empty for a pattern that corrects letter case: any other spelling is a loose match.
    std::u16string exactText;
    bool mayHoldLineFeed = true;
};

/// The patterns that are tried at one place, in order: the first that matches wins. It is filled, then built once, and never
/// changes after that.
class LexicalPatternList {
public:
    struct Match {
        /// Null when nothing matches.
        const LexicalPattern* pattern = nullptr;
        int32_t end = 0;
        MatchType type = MatchType::NoMatch;
    };

    LexicalPattern& Add(RegexNode node) { return patterns.emplace_back(LexicalPattern{.node = std::move(node)}); }
    /// From here on, each match fails with this exception: one of the patterns cannot be read. Of several, the first counts.
    void SetFailure(std::exception_ptr value) {
        if (!failure) failure = std::move(value);
    }
    /// First step of building: tells of the character classes that the patterns are made of.
    void CollectClasses(CharClassTable& classes);
    void Build(CharClassTable& classes, const CharPartition& partition);

    /// Whether one of the patterns is not complete. Such a list matches nothing.
    bool NeedsRemembered() const { return needsRemembered; }
    /// The same patterns with the text that they need.
    LexicalPatternList Complete(const std::u16string& remembered) const;

    /// Tries the patterns where the text stands.
    Match MatchNext(LexerText& text) const;
    /// Whether a match can begin with the character.
    bool CanStartWith(char16_t unit) const;

private:
    using Indices = std::vector<size_t>;
    /// Patterns that are tried in one go.
    struct Group {
        Indices patterns;
        std::unique_ptr<const LexicalAutomaton> automaton;
    };
    /// A pattern that needs a matcher of its own.
    struct Single {
        size_t pattern;
        RegexCode code;
        /// What a match begins with, and whether only at the start of a line. To see that first saves most of the tries.
        std::u16string start;
        bool isAtLineStart;

        bool CanMatch(LexerText& text) const;
    };

    void AddSingle(size_t index, const RegexNode& node);
    void SortSingles();
    static uint64_t BitOf(size_t single) { return uint64_t(1) << std::min<size_t>(single, 63); }
    void BuildGroup(const Indices& indices, CharClassTable& classes, const CharPartition& partition);

    std::vector<LexicalPattern> patterns;
    /// All of a group come before those of the next one. The single patterns stand anywhere between them.
    std::vector<Group> groups;
    std::vector<Single> singles;
    /// Which of the single patterns can begin with an ASCII character, a bit for each. The last bit is for all the rest.
    std::array<uint64_t, 0x80> singlesByStart{};
    std::exception_ptr failure;
    bool needsRemembered = false;
};

}  // namespace veltramond::text
