#pragma once

#include "veltramond/text/parsing/llparser/ebnf_term.h"

namespace veltramond::text {
class ITokenIdProvider;
}

namespace veltramond::text::parsing {

/// A word of the grammar's own vocabulary: a token or a rule. Productions refer to it as often as they like.
class Symbol : public EbnfOperand {
public:
    text::parsing::Grammar& Grammar() const { return grammar; }
    const std::u16string& Key() const { return key; }

    /// What errors call the symbol when it is missing; empty for its key. Only rules with a name of their own are ever
    /// missed: of others, errors name the token.
    const std::u16string& ErrorAlias() const { return errorAlias; }
    void SetErrorAlias(std::u16string value);
    const std::u16string& DisplayName() const { return errorAlias.empty() ? key : errorAlias; }

    /// Decides alone whether the symbol can start at the next token, whatever that is.
    const ParserCanMatchCallback& CanMatchCallback() const { return canMatchCallback; }
    void SetCanMatchCallback(ParserCanMatchCallback value);
    /// Whether the symbol can start at the next token. Callbacks ask it of other symbols.
    bool CanMatch(ParserState& state) const;

    bool IsReusable() const override { return true; }

protected:
    Symbol(text::parsing::Grammar& grammar, std::u16string key, std::u16string errorAlias)
        : grammar(grammar), key(std::move(key)), errorAlias(std::move(errorAlias)) {}
    ~Symbol() = default;

    void CheckNotCompiled() const;

private:
    text::parsing::Grammar& grammar;
    std::u16string key;
    std::u16string errorAlias;
    ParserCanMatchCallback canMatchCallback;
};

/// A token of the lexer.
class Terminal final : public Symbol {
public:
    Terminal(text::parsing::Grammar& grammar, int32_t id, std::u16string key, std::u16string errorAlias = {});
    /// Takes the key that the language gives to the id.
    Terminal(text::parsing::Grammar& grammar, int32_t id, const ITokenIdProvider& tokenIds, std::u16string errorAlias = {});
    /// A token that is known by its key alone. Nothing can begin with it that may be missing, or that is one of several
    /// alternatives: those are chosen by the id.
    explicit Terminal(text::parsing::Grammar& grammar, std::u16string key, std::u16string errorAlias = {});

    /// TokenIdProviderBase::Invalid when there is none.
    int32_t Id() const { return id; }
    bool HasId() const;
    EbnfTerm& ToTerm() override;
    std::u16string ToString() const override { return u"Terminal[Key=" + Key() + u"]"; }

private:
    int32_t id;
};

/// A rule: a name for a production.
class NonTerminal final : public Symbol {
public:
    NonTerminal(text::parsing::Grammar& grammar, std::u16string key, std::u16string errorAlias = {});

    /// Writes the rule: `array = open + items + close;`
    NonTerminal& operator=(EbnfOperand& production);
    NonTerminal& operator=(NonTerminal& production) { return *this = static_cast<EbnfOperand&>(production); }
    /// Null until the rule is written.
    EbnfProduction* Production() const { return production; }

    EbnfTerm& ToTerm() override;
    std::vector<GrammarNode*> Children() const override;
    std::u16string ToString() const override { return u"NonTerminal[Key=" + Key() + u"]"; }

private:
    EbnfProduction* production = nullptr;
};

}  // namespace veltramond::text::parsing
