#pragma once

#include "text/lexing/lexers/lexer_text.h"
#include "text/lexing/lexers/lexical_automaton.h"
#include "text/lexing/lexers/token.h"
#include "text/lexing/regex/regex_code.h"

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
    /// From here on, each match fails with this exception: one of the patterns cannot be read.
    void SetFailure(std::exception_ptr value) { failure = std::move(value); }
    /// First step of building: tells of the character classes that the patterns are made of.
    void CollectClasses(CharClassTable& classes);
    void Build(CharClassTable& classes, const CharPartition& partition);

    /// Tries the patterns where the text stands.
    Match MatchNext(LexerText& text) const;
    /// Whether a match can begin with the character.
    bool CanStartWith(char16_t unit) const;

private:
    /// Neighbouring patterns that are tried in one go, or a single one that needs a matcher of its own.
    struct Part {
        size_t firstPattern;
        std::unique_ptr<const LexicalAutomaton> automaton;
        std::optional<RegexCode> code;
    };

    void BuildParts(size_t first, size_t last, CharClassTable& classes, const CharPartition& partition);
    void BuildAutomaton(const PatternInstructions& instructions, size_t first, CharClassTable& classes,
                        const CharPartition& partition);

    std::vector<LexicalPattern> patterns;
    std::vector<Part> parts;
    std::exception_ptr failure;
};

}  // namespace veltramond::text
