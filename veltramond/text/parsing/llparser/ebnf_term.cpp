/*
 * Builds the terms of a grammar from its notation. Each notation call first asks its operand for a
 * term, so a symbol gives a new reference, while a term is changed in place or wrapped in a new
 * one. New terms are made by the grammar of the first operand, which owns them, and refer to one
 * another without owning. The setters of labels and callbacks and both Append methods throw once
 * the grammar is compiled, so rules must be finished before that.
 */
#include "veltramond/text/parsing/llparser/ebnf_term.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"
#include "veltramond/text/parsing/llparser/ebnf_representation.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/string_resources.h"
#include "veltramond/text/parsing/llparser/symbol.h"
#include "veltramond/text/parsing/llparser/tree_construction_node.h"

namespace veltramond::text::parsing {

using base::ToText;

// The notation.

EbnfTerm& EbnfOperand::operator[](std::u16string_view label) {
    auto& term = ToTerm();
    term.SetLabel(label);
    return term;
}

EbnfTerm& EbnfOperand::Optional() {
    return Range(0, 1);
}

EbnfTerm& EbnfOperand::ZeroOrMore() {
    return Range(0);
}

EbnfTerm& EbnfOperand::OneOrMore() {
    return Range(1);
}

EbnfTerm& EbnfOperand::Range(int32_t minimum, std::optional<int32_t> maximum) {
    // The quantifier wraps the term, so later calls in the chain work on the repetition: in
    // `a.OnSuccess(f).ZeroOrMore()` the callback stays with the single `a`.
    auto& term = ToTerm();
    return term.Grammar().Make<EbnfQuantifier>(term, minimum, maximum);
}

EbnfTerm& EbnfOperand::OnInitialize(ParserCallback callback) {
    auto& term = ToTerm();
    term.SetInitializeCallback(std::move(callback));
    return term;
}

EbnfTerm& EbnfOperand::OnSuccess(ParserCallback callback) {
    auto& term = ToTerm();
    term.SetSuccessCallback(std::move(callback));
    return term;
}

EbnfTerm& EbnfOperand::OnError(ParserErrorCallback callback) {
    auto& term = ToTerm();
    term.SetErrorCallback(std::move(callback));
    return term;
}

EbnfTerm& EbnfOperand::OnErrorContinue() {
    return OnError([](ParserState&) { return ParserErrorResult::Continue; });
}

EbnfTerm& EbnfOperand::OnErrorNoReport() {
    return OnError([](ParserState&) { return ParserErrorResult::NoReport; });
}

EbnfTerm& EbnfOperand::OnComplete(ParserCallback callback) {
    auto& term = ToTerm();
    term.SetCompleteCallback(std::move(callback));
    return term;
}

EbnfTerm& operator+(EbnfOperand& left, EbnfOperand& right) {
    auto& first = left.ToTerm();
    auto& sequence = first.Grammar().Make<EbnfConcatenation>();
    // `a + b + c` makes two sequences: the second takes `a` and `b` over from the first and adds
    // `c`, so the result has three terms side by side.
    sequence.Append(first);
    sequence.Append(right.ToTerm());
    return sequence;
}

EbnfTerm& operator|(EbnfOperand& left, EbnfOperand& right) {
    auto& first = left.ToTerm();
    auto& choice = first.Grammar().Make<EbnfAlternation>();
    choice.Append(first);
    choice.Append(right.ToTerm());
    return choice;
}

EbnfTerm& operator>(EbnfOperand& pattern, TreeConstructionNodeBase& treeConstructor) {
    // C++ binds `+` tighter than `>`, and `>` tighter than `|`, so `a + b > x | c` is a choice
    // whose first alternative is the production for `a + b`.
    auto& term = pattern.ToTerm();
    return term.Grammar().Make<EbnfProduction>(term, &treeConstructor);
}

EbnfTerm& operator>(EbnfOperand& pattern, std::nullptr_t) {
    auto& term = pattern.ToTerm();
    // The explicit null pointer picks the constructor that keeps it; with the term alone, the
    // production would get a default tree constructor.
    return term.Grammar().Make<EbnfProduction>(term, nullptr);
}

// Terms.

void EbnfTerm::CheckNotCompiled() const {
    grammar.CheckNotCompiled();
}

bool EbnfTerm::IsPlain() const {
    return label.empty() && !initializeCallback && !successCallback && !errorCallback && !completeCallback;
}

void EbnfTerm::SetLabel(std::u16string_view value) {
    CheckNotCompiled();
    label = value;
}

void EbnfTerm::SetInitializeCallback(ParserCallback value) {
    CheckNotCompiled();
    initializeCallback = std::move(value);
}

void EbnfTerm::SetSuccessCallback(ParserCallback value) {
    CheckNotCompiled();
    successCallback = std::move(value);
}

void EbnfTerm::SetErrorCallback(ParserErrorCallback value) {
    CheckNotCompiled();
    errorCallback = std::move(value);
}

void EbnfTerm::SetCompleteCallback(ParserCallback value) {
    CheckNotCompiled();
    completeCallback = std::move(value);
}

std::u16string EbnfTerm::ToEbnfString() const {
    return EbnfRepresentation(*this).ToString();
}

std::vector<GrammarNode*> EbnfTerminal::Children() const {
    return {&terminal};
}

std::u16string EbnfTerminal::ToString() const {
    return terminal.Key().empty() ? u"Terminal (Id: " + ToText(terminal.Id()) + u")" : u"Terminal '" + terminal.Key() + u"'";
}

std::vector<GrammarNode*> EbnfNonTerminal::Children() const {
    return {&nonTerminal};
}

std::u16string EbnfNonTerminal::ToString() const {
    return u"NonTerminal '" + nonTerminal.Key() + u"'";
}

void EbnfConcatenation::Append(EbnfTerm& term) {
    CheckNotCompiled();
    auto* sequence = term.kind == Kind::Concatenation ? static_cast<EbnfConcatenation*>(&term) : nullptr;
    // Callbacks keep the group together, as they would be lost when its terms are copied out: with
    // a callback on `a + b`, joining `c` gives two terms, not three.
    if (sequence && sequence->IsPlain()) {
        terms.insert(terms.end(), sequence->terms.begin(), sequence->terms.end());
    } else {
        terms.push_back(&term);
    }
}

void EbnfConcatenation::SetLabel(std::u16string_view) {
    throw base::NotSupportedException(SR::GetString(SRName::ExEbnfConcatenationLabelNotSupported));
}

std::u16string EbnfConcatenation::ToString() const {
    return u"Concatenation (" + ToText(int64_t(terms.size())) + u" terms)";
}

void EbnfAlternation::Append(EbnfTerm& term) {
    CheckNotCompiled();
    auto* choice = term.kind == Kind::Alternation ? static_cast<EbnfAlternation*>(&term) : nullptr;
    if (choice && choice->IsPlain()) {
        productions.insert(productions.end(), choice->productions.begin(), choice->productions.end());
    } else {
        // Each alternative must be a production, so other terms get a default one. A choice with a
        // label or callbacks comes here whole, as one alternative.
        productions.push_back(&EbnfProduction::From(term));
    }
}

std::u16string EbnfAlternation::ToString() const {
    return u"Alternation (" + ToText(int64_t(productions.size())) + u" productions)";
}

EbnfQuantifier::EbnfQuantifier(text::parsing::Grammar& grammar, EbnfTerm& child, int32_t minimum,
                               std::optional<int32_t> maximum)
    : EbnfTerm(grammar, Kind::Quantifier), child(child), minimum(minimum), maximum(maximum) {
    if (minimum < 0) throw base::ArgumentOutOfRangeException(u"minimum");
    // A maximum of 0 is refused along with one below the minimum: for (0, 0) the bound is 1, for
    // (3, 2) it is 3.
    if (maximum && *maximum < std::max(minimum, 1)) throw base::ArgumentOutOfRangeException(u"maximum");
}

void EbnfQuantifier::SetLabel(std::u16string_view value) {
    if (IsOptional()) {
        // `a.Optional()[u"x"]` therefore labels `a` itself, as `a[u"x"].Optional()` does. For an
        // optional sequence this throws, since sequences take no label.
        child.SetLabel(value);
    } else {
        EbnfTerm::SetLabel(value);
    }
}

std::u16string EbnfQuantifier::Suffix() const {
    // (0, 1) gives `?`, (0) gives `*`, (1) gives `+`, (2) gives `{2,}` and (1, 1) gives `{1,1}`.
    if (IsOptional()) return u"?";
    if (!maximum && minimum <= 1) return minimum == 0 ? u"*" : u"+";
    return u"{" + ToText(minimum) + u"," + (maximum ? ToText(*maximum) : u"") + u"}";
}

std::u16string EbnfQuantifier::ToString() const {
    return u"Quantifier '" + Suffix() + u"'";
}

// The tree constructor gets a reference to this production while it is still being built. The
// pattern is set by then, but the rule and the flags are not, so it must not read them yet.
EbnfProduction::EbnfProduction(text::parsing::Grammar& grammar, EbnfTerm& patternExpression)
    : EbnfTerm(grammar, Kind::Production),
      patternExpression(patternExpression),
      treeConstructor(&grammar.Make<DefaultTreeConstructionNode>(*this)),
      isDefault(true) {}

EbnfProduction::EbnfProduction(text::parsing::Grammar& grammar, EbnfTerm& patternExpression,
                               TreeConstructionNodeBase* treeConstructor)
    : EbnfTerm(grammar, Kind::Production), patternExpression(patternExpression), treeConstructor(treeConstructor) {}

EbnfProduction& EbnfProduction::From(EbnfTerm& term) {
    // A production made with `>` keeps its own tree constructor this way, instead of being wrapped
    // in a default one.
    if (term.kind == Kind::Production) return static_cast<EbnfProduction&>(term);
    return term.Grammar().Make<EbnfProduction>(term);
}

void EbnfProduction::SetNonTerminal(const text::parsing::NonTerminal& value) {
    nonTerminal = &value;
    // Must come before IsMereChoice, which tests it. The alternatives get the rule but are not
    // marked as root, so they are still rendered as nested productions.
    isRoot = true;
    if (!IsMereChoice()) return;
    for (auto* alternative : static_cast<EbnfAlternation&>(patternExpression).Productions())
        alternative->nonTerminal = &value;
}

std::vector<GrammarNode*> EbnfProduction::Children() const {
    std::vector<GrammarNode*> children{&patternExpression};
    if (treeConstructor) children.push_back(treeConstructor);
    return children;
}

std::u16string EbnfProduction::ToString() const {
    return nonTerminal ? u"Production for NonTerminal '" + nonTerminal->Key() + u"'" : u"Production";
}

}  // namespace veltramond::text::parsing
