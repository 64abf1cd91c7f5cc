#pragma once

#include "veltramond/text/parsing/llparser/grammar_node.h"
#include "veltramond/text/parsing/llparser/parser_callbacks.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text::parsing {

class EbnfTerm;
class Grammar;
class MatchCondition;
class NonTerminal;
class Terminal;
class TreeConstructionNodeBase;

/// Whatever can stand in a production: a symbol, or a term made of others. This is the notation of grammars, together with
/// the operators of grammar_notation.h. Every call works on the term, or on a new reference to the symbol, and gives back a
/// term, so that calls apply from left to right: `statement.OnErrorContinue().ZeroOrMore()[u"statements"]`.
class EbnfOperand : public GrammarNode {
public:
    /// The term itself, or a new reference to the symbol.
    virtual EbnfTerm& ToTerm() = 0;

    /// Names what the term matches, for the construction of the tree.
    EbnfTerm& operator[](std::u16string_view label);

    EbnfTerm& Optional();
    EbnfTerm& ZeroOrMore();
    EbnfTerm& OneOrMore();
    EbnfTerm& Range(int32_t minimum, std::optional<int32_t> maximum = std::nullopt);

    /// Runs when the parser reaches the term.
    EbnfTerm& OnInitialize(ParserCallback callback);
    /// Runs when the term has matched; what it matched is the last match then.
    EbnfTerm& OnSuccess(ParserCallback callback);
    /// Runs when the term has not matched, and decides how to go on.
    EbnfTerm& OnError(ParserErrorCallback callback);
    /// Reports what is missing and goes on as if it were there.
    EbnfTerm& OnErrorContinue();
    EbnfTerm& OnErrorNoReport();
    /// Runs when the parser leaves the term, matched or not.
    EbnfTerm& OnComplete(ParserCallback callback);

    /// What can start the symbol or term; null until the grammar is compiled.
    const text::parsing::MatchCondition* MatchCondition() const { return matchCondition; }
    void SetMatchCondition(const text::parsing::MatchCondition* value) { matchCondition = value; }

protected:
    ~EbnfOperand() = default;

private:
    const text::parsing::MatchCondition* matchCondition = nullptr;
};

/// A part of the right-hand side of a rule. It stands in one place of one grammar.
class EbnfTerm : public EbnfOperand {
public:
    enum class Kind { Terminal, NonTerminal, Concatenation, Alternation, Quantifier, Production };

    const Kind kind;

    EbnfTerm& ToTerm() override { return *this; }
    text::parsing::Grammar& Grammar() const { return grammar; }

    const std::u16string& Label() const { return label; }
    virtual void SetLabel(std::u16string_view value);

    const ParserCallback& InitializeCallback() const { return initializeCallback; }
    void SetInitializeCallback(ParserCallback value);
    const ParserCallback& SuccessCallback() const { return successCallback; }
    void SetSuccessCallback(ParserCallback value);
    const ParserErrorCallback& ErrorCallback() const { return errorCallback; }
    void SetErrorCallback(ParserErrorCallback value);
    const ParserCallback& CompleteCallback() const { return completeCallback; }
    void SetCompleteCallback(ParserCallback value);

    /// Whether labels inside the term are invisible outside.
    virtual bool IsScope() const { return false; }

    /// The term on one line.
    std::u16string ToEbnfString() const;

protected:
    EbnfTerm(text::parsing::Grammar& grammar, Kind kind) : kind(kind), grammar(grammar) {}
    ~EbnfTerm() = default;

    void CheckNotCompiled() const;
    /// A group with a label or callbacks of its own stays a group when it is joined with other terms.
    bool IsPlain() const;

private:
    text::parsing::Grammar& grammar;
    std::u16string label;
    ParserCallback initializeCallback;
    ParserCallback successCallback;
    ParserErrorCallback errorCallback;
    ParserCallback completeCallback;
};

/// A reference to a token.
class EbnfTerminal final : public EbnfTerm {
public:
    EbnfTerminal(text::parsing::Grammar& grammar, text::parsing::Terminal& terminal)
        : EbnfTerm(grammar, Kind::Terminal), terminal(terminal) {}

    text::parsing::Terminal& Terminal() const { return terminal; }
    std::vector<GrammarNode*> Children() const override;
    std::u16string ToString() const override;

private:
    text::parsing::Terminal& terminal;
};

/// A reference to a rule.
class EbnfNonTerminal final : public EbnfTerm {
public:
    EbnfNonTerminal(text::parsing::Grammar& grammar, text::parsing::NonTerminal& nonTerminal)
        : EbnfTerm(grammar, Kind::NonTerminal), nonTerminal(nonTerminal) {}

    text::parsing::NonTerminal& NonTerminal() const { return nonTerminal; }
    std::vector<GrammarNode*> Children() const override;
    std::u16string ToString() const override;

private:
    text::parsing::NonTerminal& nonTerminal;
};

/// Terms that follow one another.
class EbnfConcatenation final : public EbnfTerm {
public:
    explicit EbnfConcatenation(text::parsing::Grammar& grammar) : EbnfTerm(grammar, Kind::Concatenation) {}

    /// A sequence that has no callbacks of its own joins with its terms.
    void Append(EbnfTerm& term);

    const std::vector<EbnfTerm*>& Terms() const { return terms; }
    /// Not supported: what would the label name?
    void SetLabel(std::u16string_view value) override;
    std::vector<GrammarNode*> Children() const override { return {terms.begin(), terms.end()}; }
    std::u16string ToString() const override;

private:
    std::vector<EbnfTerm*> terms;
};

/// What matches a text, and what builds the node for it.
class EbnfProduction final : public EbnfTerm {
public:
    /// The production builds a DefaultAstNode that holds all it matched.
    EbnfProduction(text::parsing::Grammar& grammar, EbnfTerm& patternExpression);
    /// Without a constructor, the production adds nothing to the tree.
    EbnfProduction(text::parsing::Grammar& grammar, EbnfTerm& patternExpression, TreeConstructionNodeBase* treeConstructor);
    /// The term as a production; a production is one already.
    static EbnfProduction& From(EbnfTerm& term);

    EbnfTerm& PatternExpression() const { return patternExpression; }
    TreeConstructionNodeBase* TreeConstructor() const { return treeConstructor; }

    /// The rule that the production belongs to: of all alternatives of a rule that is a mere choice, the rule itself.
    const text::parsing::NonTerminal* NonTerminal() const { return nonTerminal; }
    void SetNonTerminal(const text::parsing::NonTerminal& value);
    /// Whether it is the whole right-hand side of its rule.
    bool IsRoot() const { return isRoot; }
    /// Whether the node comes from the alternative that is chosen, and not from the production.
    bool IsMereChoice() const { return isRoot && isDefault && patternExpression.kind == Kind::Alternation; }

    bool IsScope() const override { return true; }
    std::vector<GrammarNode*> Children() const override;
    std::u16string ToString() const override;

private:
    EbnfTerm& patternExpression;
    TreeConstructionNodeBase* treeConstructor;
    const text::parsing::NonTerminal* nonTerminal = nullptr;
    bool isDefault = false;
    bool isRoot = false;
};

/// Productions of which one is taken: the first that can start at the next token.
class EbnfAlternation final : public EbnfTerm {
public:
    explicit EbnfAlternation(text::parsing::Grammar& grammar) : EbnfTerm(grammar, Kind::Alternation) {}

    /// The alternatives of a choice that has no label or callbacks of its own join with these.
    void Append(EbnfTerm& term);

    const std::vector<EbnfProduction*>& Productions() const { return productions; }
    bool IsScope() const override { return true; }
    std::vector<GrammarNode*> Children() const override { return {productions.begin(), productions.end()}; }
    std::u16string ToString() const override;

private:
    std::vector<EbnfProduction*> productions;
};

/// A term that may be missing or come several times.
class EbnfQuantifier final : public EbnfTerm {
public:
    /// Without a maximum there is no limit.
    EbnfQuantifier(text::parsing::Grammar& grammar, EbnfTerm& child, int32_t minimum, std::optional<int32_t> maximum);

    EbnfTerm& Child() const { return child; }
    int32_t Minimum() const { return minimum; }
    std::optional<int32_t> Maximum() const { return maximum; }
    bool IsOptional() const { return minimum == 0 && maximum == 1; }
    /// The suffix of the term in EBNF, such as "*".
    std::u16string Suffix() const;

    /// The label of an optional term names the term.
    void SetLabel(std::u16string_view value) override;
    bool IsScope() const override { return !maximum || *maximum > 1; }
    std::vector<GrammarNode*> Children() const override { return {&child}; }
    std::u16string ToString() const override;

private:
    EbnfTerm& child;
    int32_t minimum;
    std::optional<int32_t> maximum;
};

}  // namespace veltramond::text::parsing
