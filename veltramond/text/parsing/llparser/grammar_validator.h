#pragma once

#include "veltramond/text/parsing/llparser/ebnf_term.h"
#include "veltramond/text/parsing/llparser/grammar_node_visitor.h"

#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text::parsing {

/// Checks that a grammar is complete and that its labels fit together. The first fault is an InvalidGrammarException.
class GrammarValidator final : public GrammarNodeVisitorBase {
public:
    static void Validate(Grammar& grammar);

private:
    explicit GrammarValidator(const Grammar& grammar) : grammar(grammar) {}

    void OnVisiting(GrammarNode& node) override;
    void OnVisited(GrammarNode& node) override;

    void CheckNonTerminal(const NonTerminal& nonTerminal) const;
    void CheckTerm(const EbnfTerm& term) const;
    void AppendLabel(const std::u16string& label);
    void CheckLabel(const std::u16string& label) const;
    std::u16string_view CurrentKey() const;

    /// Labels are visible in the scope where they stand and to the construction of its tree. A term's own label belongs to
    /// the scope around it.
    struct LabelScope {
        const EbnfTerm* term;
        std::vector<std::u16string> labels;
    };

    const Grammar& grammar;
    std::vector<const NonTerminal*> nonTerminals;
    std::vector<LabelScope> labelScopes;
};

}  // namespace veltramond::text::parsing
