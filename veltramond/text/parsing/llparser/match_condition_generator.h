#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

namespace veltramond::text::parsing {

class EbnfAlternation;
class EbnfConcatenation;
class EbnfOperand;
class EbnfTerm;
class Grammar;
class GrammarData;
class MatchCondition;
class NonTerminal;
class Symbol;

/// Finds out what can start each symbol and term of a grammar. A rule that can begin with itself, and alternatives that
/// begin with the same token, are an InvalidGrammarException: the parser could not tell them apart.
class MatchConditionGenerator {
public:
    MatchConditionGenerator(Grammar& grammar, const GrammarData& data) : grammar(grammar), data(data) {}
    /// The symbols and terms get their conditions only if all goes well.
    void Generate();

private:
    const MatchCondition& ConditionOf(EbnfOperand& operand);
    const MatchCondition& MakeCondition(EbnfOperand& operand);
    const MatchCondition& MakeCondition(NonTerminal& nonTerminal);
    const MatchCondition& MakeCondition(const EbnfConcatenation& concatenation);
    const MatchCondition& MakeCondition(const EbnfAlternation& alternation);
    /// A sequence looks no further than to its beginning: this visits what is left.
    void CompleteConditions(EbnfTerm& term);

    [[noreturn]] void RefuseLeftRecursion(const NonTerminal& nonTerminal) const;
    [[noreturn]] void RefuseAlternative(const EbnfTerm& alternative, int32_t tokenId) const;

    Grammar& grammar;
    const GrammarData& data;
    std::unordered_map<EbnfOperand*, const MatchCondition*> conditions;
    /// The rules that are being looked at, each beginning with the next.
    std::vector<const NonTerminal*> openNonTerminals;
};

}  // namespace veltramond::text::parsing
