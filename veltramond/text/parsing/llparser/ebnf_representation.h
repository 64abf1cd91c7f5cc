#pragma once

#include "veltramond/text/model/text_position.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

namespace veltramond::text::parsing {

class EbnfAlternation;
class EbnfProduction;
class EbnfTerm;
class Grammar;
class GrammarNode;
class NonTerminal;

/// A grammar as text, one rule after the other, or a single term on one line. It knows where each rule and term stands.
class EbnfRepresentation {
public:
    explicit EbnfRepresentation(const Grammar& grammar);
    explicit EbnfRepresentation(const EbnfTerm& term);

    const std::u16string& ToString() const { return text; }
    /// The place of a rule or a term; the empty range for everything else.
    TextPositionRange PositionRangeOf(const GrammarNode& node) const;

private:
    /// The indent level that keeps a term on one line.
    static constexpr int SingleLine = -1;

    void Render(const NonTerminal& nonTerminal);
    void Render(const EbnfTerm& term, int indentLevel, bool hasParentheses);
    void RenderTerm(const EbnfTerm& term, int indentLevel, bool hasParentheses);
    void RenderProductions(const EbnfAlternation& alternation, int indentLevel, bool hasParentheses);
    void RenderProduction(const EbnfProduction& production, int indentLevel);

    void Append(std::u16string_view piece);
    void EndLine(int nextIndentLevel = 0);

    std::u16string text;
    /// The end of the text.
    TextPosition position;
    std::unordered_map<const GrammarNode*, TextPositionRange> ranges;
};

}  // namespace veltramond::text::parsing
