/*
 * Works out which tokens or callbacks can start the operands of a grammar. Two passes share one
 * table: the first settles the non-terminals by following what stands at their start, the second
 * goes through their productions for the terms not touched by that. ConditionOf looks an operand
 * up and on a miss has MakeCondition derive it, which in turn calls ConditionOf for the parts. The
 * stack of open non-terminals reveals left recursion and names the rule in messages. Operands
 * receive their conditions at the very end, once nothing has been refused.
 */
#include "veltramond/text/parsing/llparser/match_condition_generator.h"

#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_data.h"
#include "veltramond/text/parsing/llparser/match_condition.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

#include <algorithm>

namespace veltramond::text::parsing {

namespace {

/// Whether what starts the term behind this one can start a sequence, too. A rule is never passed over, even if it can match
/// nothing.
bool CanBeMissing(const EbnfTerm& term) {
    switch (term.kind) {
        case EbnfTerm::Kind::Quantifier:
            return static_cast<const EbnfQuantifier&>(term).Minimum() == 0;
        case EbnfTerm::Kind::Concatenation: {
            const auto& terms = static_cast<const EbnfConcatenation&>(term).Terms();
            return std::all_of(terms.begin(), terms.end(), [](const auto* each) { return CanBeMissing(*each); });
        }
        case EbnfTerm::Kind::Production:
            return CanBeMissing(static_cast<const EbnfProduction&>(term).PatternExpression());
        // Symbols and alternations end up here, so an alternation counts as present even if one of
        // its productions can match nothing.
        default:
            return false;
    }
}

}  // namespace

void MatchConditionGenerator::Generate() {
    for (auto* nonTerminal : data.NonTerminals()) ConditionOf(*nonTerminal);
    for (auto* nonTerminal : data.NonTerminals()) {
        // The first pass has settled the non-terminals, so references to them are found in the
        // table. The stack is still needed, because RefuseAlternative takes the name of the rule
        // from its top.
        openNonTerminals = {nonTerminal};
        CompleteConditions(nonTerminal->Production()->PatternExpression());
    }
    for (auto [operand, condition] : conditions) operand->SetMatchCondition(condition);
}

const MatchCondition& MatchConditionGenerator::ConditionOf(EbnfOperand& operand) {
    auto known = conditions.find(&operand);
    if (known != conditions.end()) return *known->second;
    const auto& condition = MakeCondition(operand);
    // Stored only when complete. A non-terminal that is reached again while its own condition is
    // being made is therefore not found in the table, and runs into the test for left recursion.
    conditions[&operand] = &condition;
    return condition;
}

const MatchCondition& MatchConditionGenerator::MakeCondition(EbnfOperand& operand) {
    if (auto* symbol = dynamic_cast<Symbol*>(&operand)) {
        // A callback replaces what would otherwise be derived: a terminal's id is not added, and a
        // non-terminal's production is not followed from here.
        if (symbol->CanMatchCallback()) {
            auto& condition = grammar.Make<MatchCondition>();
            condition.AddCallback(symbol->CanMatchCallback());
            return condition;
        }
        if (auto* nonTerminal = dynamic_cast<NonTerminal*>(symbol)) return MakeCondition(*nonTerminal);
        auto& condition = grammar.Make<MatchCondition>();
        const auto& terminal = static_cast<Terminal&>(*symbol);
        // Without an id the condition stays empty and matches no token.
        if (terminal.HasId()) condition.AddTokenId(terminal.Id());
        return condition;
    }
    auto& term = static_cast<EbnfTerm&>(operand);
    switch (term.kind) {
        case EbnfTerm::Kind::Terminal:
            // A reference shares the condition object of its symbol. Such objects must not be
            // changed afterwards, so concatenations and alternations merge into new ones.
            return ConditionOf(static_cast<EbnfTerminal&>(term).Terminal());
        case EbnfTerm::Kind::NonTerminal:
            return ConditionOf(static_cast<EbnfNonTerminal&>(term).NonTerminal());
        case EbnfTerm::Kind::Concatenation:
            return MakeCondition(static_cast<EbnfConcatenation&>(term));
        case EbnfTerm::Kind::Alternation:
            return MakeCondition(static_cast<EbnfAlternation&>(term));
        case EbnfTerm::Kind::Quantifier:
            return ConditionOf(static_cast<EbnfQuantifier&>(term).Child());
        default:
            return ConditionOf(static_cast<EbnfProduction&>(term).PatternExpression());
    }
}

const MatchCondition& MatchConditionGenerator::MakeCondition(NonTerminal& nonTerminal) {
    // The stack holds the rules whose start is being worked out. Meeting one of them again means
    // that it can begin with itself before any token is consumed.
    if (std::find(openNonTerminals.begin(), openNonTerminals.end(), &nonTerminal) != openNonTerminals.end())
        RefuseLeftRecursion(nonTerminal);
    openNonTerminals.push_back(&nonTerminal);
    const auto& condition = ConditionOf(nonTerminal.Production()->PatternExpression());
    openNonTerminals.pop_back();
    return condition;
}

const MatchCondition& MatchConditionGenerator::MakeCondition(const EbnfConcatenation& concatenation) {
    auto& condition = grammar.Make<MatchCondition>();
    for (auto* term : concatenation.Terms()) {
        condition.Merge(ConditionOf(*term));
        // In `a* b c` the quantifier may match nothing, so b can come first, too, but c cannot:
        // the condition is a and b. If every term can be missing, they are all merged.
        if (!CanBeMissing(*term)) break;
    }
    return condition;
}

const MatchCondition& MatchConditionGenerator::MakeCondition(const EbnfAlternation& alternation) {
    auto& condition = grammar.Make<MatchCondition>();
    for (auto* production : alternation.Productions()) {
        const auto& next = ConditionOf(*production);
        // The condition has gathered the ids of the earlier productions, so one test compares the
        // new one with all of them. `a b | a c` is refused at its second production, as both start
        // with a. Callbacks are not compared.
        if (auto shared = condition.GetIntersectingTokenId(next)) RefuseAlternative(*production, *shared);
        condition.Merge(next);
    }
    return condition;
}

void MatchConditionGenerator::CompleteConditions(EbnfTerm& term) {
    ConditionOf(term);
    for (auto* child : term.Children())
        if (auto* childTerm = dynamic_cast<EbnfTerm*>(child)) CompleteConditions(*childTerm);
}

void MatchConditionGenerator::RefuseLeftRecursion(const NonTerminal& nonTerminal) const {
    std::u16string path;
    // The path starts at the bottom of the stack, so it can show rules ahead of the circle. If S
    // starts with A, A with B and B with A, it reads S, A, B, A.
    for (const auto* open : openNonTerminals) path += u"\n -> " + open->Key();
    path += u"\n -> " + nonTerminal.Key();
    throw InvalidGrammarException(SR::GetString(SRName::ExNonTerminalAllowsLeftRecursion, {nonTerminal.Key(), path}));
}

void MatchConditionGenerator::RefuseAlternative(const EbnfTerm& alternative, int32_t tokenId) const {
    auto hasId = [&](const Terminal* terminal) { return terminal->Id() == tokenId; };
    // The search relies on a hit: ids enter conditions only from terminals that the grammar refers
    // to, and the data lists those.
    auto terminal = *std::find_if(data.Terminals().begin(), data.Terminals().end(), hasId);
    throw InvalidGrammarException(
        SR::GetString(SRName::ExEbnfAlternationMultipleTerminalReferences,
                      {openNonTerminals.back()->Key(), terminal->Key(), alternative.ToEbnfString()}));
}

}  // namespace veltramond::text::parsing
