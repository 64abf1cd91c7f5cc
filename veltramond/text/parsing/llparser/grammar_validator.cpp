/*
 * Walks the grammar from its root and throws at the first rule that is broken. Two stacks follow
 * the walk: the open non-terminals, whose innermost key goes into messages, and the open label
 * scopes. A node is checked and pushed on the way in, and popped on the way out. The visitor skips
 * both hooks for a symbol it meets again, so pushes and pops stay in balance.
 */
#include "veltramond/text/parsing/llparser/grammar_validator.h"

#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

#include <algorithm>

namespace veltramond::text::parsing {

namespace {

[[noreturn]] void Refuse(SRName rule, std::initializer_list<std::u16string_view> arguments) {
    throw InvalidGrammarException(SR::GetString(rule, arguments));
}

}  // namespace

void GrammarValidator::Validate(Grammar& grammar) {
    if (!grammar.Root()) Refuse(SRName::ExGrammarNoRootNonTerminal, {});
    GrammarValidator(grammar).Visit(*grammar.Root());
}

void GrammarValidator::OnVisiting(GrammarNode& node) {
    // A symbol knows its grammar, so one borrowed from another grammar is noticed here, before its
    // production is looked at.
    if (const auto* symbol = dynamic_cast<const Symbol*>(&node); symbol && &symbol->Grammar() != &grammar)
        Refuse(SRName::ExGrammarNodeAlreadyCompiled, {node.ToString()});
    if (const auto* nonTerminal = dynamic_cast<const NonTerminal*>(&node)) {
        CheckNonTerminal(*nonTerminal);
        nonTerminals.push_back(nonTerminal);
    } else if (const auto* term = dynamic_cast<const EbnfTerm*>(&node)) {
        CheckTerm(*term);
        if (term->IsScope()) labelScopes.push_back({term, {}});
    }
}

void GrammarValidator::OnVisited(GrammarNode& node) {
    if (dynamic_cast<const NonTerminal*>(&node)) {
        nonTerminals.pop_back();
    } else if (const auto* term = dynamic_cast<const EbnfTerm*>(&node)) {
        if (term->IsScope()) labelScopes.pop_back();
        // The term's own scope is closed by now, so its label lands in the scope around it.
        // Closing it afterwards would file the label inside the term that it names.
        AppendLabel(term->Label());
    } else if (const auto* labeled = dynamic_cast<const LabeledTreeConstructionNode*>(&node)) {
        // Only labels filed so far are found. The terms that carry them must therefore be visited
        // before the construction nodes that use them.
        CheckLabel(labeled->Label());
    } else if (const auto* children = dynamic_cast<const LabeledChildrenTreeConstructionNode*>(&node)) {
        CheckLabel(children->Label());
    }
}

void GrammarValidator::CheckNonTerminal(const NonTerminal& nonTerminal) const {
    if (nonTerminal.Production()) return;
    Refuse(SRName::ExKeyedGrammarNodeNoPropertyValue, {u"NonTerminal", nonTerminal.Key(), u"Production"});
}

void GrammarValidator::CheckTerm(const EbnfTerm& term) const {
    if (term.kind == EbnfTerm::Kind::Alternation && static_cast<const EbnfAlternation&>(term).Productions().empty())
        Refuse(SRName::ExEbnfAlternationNoProductions, {CurrentKey()});
    if (term.kind == EbnfTerm::Kind::Concatenation && static_cast<const EbnfConcatenation&>(term).Terms().empty())
        Refuse(SRName::ExEbnfConcatenationNoTerms, {CurrentKey()});
    // The cast below is valid for productions only. A production need not have a tree constructor,
    // but if it has one, that must not be a list.
    if (term.kind != EbnfTerm::Kind::Production) return;
    const auto* constructor = static_cast<const EbnfProduction&>(term).TreeConstructor();
    if (constructor && constructor->IsList()) Refuse(SRName::ExEbnfProductionNoTreeConstructorList, {CurrentKey()});
}

void GrammarValidator::AppendLabel(const std::u16string& label) {
    // Unlabeled terms are common and never count as duplicates. Outside any scope a label has
    // nothing to clash with and is dropped.
    if (label.empty() || labelScopes.empty()) return;
    auto& scope = labelScopes.back();
    if (std::find(scope.labels.begin(), scope.labels.end(), label) != scope.labels.end())
        Refuse(SRName::ExDuplicateLabel, {CurrentKey(), label, scope.term->ToEbnfString()});
    scope.labels.push_back(label);
}

void GrammarValidator::CheckLabel(const std::u16string& label) const {
    if (labelScopes.empty()) return;
    const auto& scope = labelScopes.back();
    if (std::find(scope.labels.begin(), scope.labels.end(), label) == scope.labels.end())
        Refuse(SRName::ExLabelNotFound, {CurrentKey(), label, scope.term->ToEbnfString()});
}

std::u16string_view GrammarValidator::CurrentKey() const {
    // Empty while no non-terminal is open, so that messages can be put together at any point of
    // the walk.
    return nonTerminals.empty() ? std::u16string_view() : nonTerminals.back()->Key();
}

}  // namespace veltramond::text::parsing
