#include "veltramond/text/parsing/llparser/symbol.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/lexing/lexers/id_provider.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/match_condition.h"

namespace veltramond::text::parsing {

void Symbol::CheckNotCompiled() const {
    grammar.CheckNotCompiled();
}

void Symbol::SetErrorAlias(std::u16string value) {
    CheckNotCompiled();
    errorAlias = std::move(value);
}

void Symbol::SetCanMatchCallback(ParserCanMatchCallback value) {
    CheckNotCompiled();
    canMatchCallback = std::move(value);
}

bool Symbol::CanMatch(ParserState& state) const {
    return MatchCondition() && MatchCondition()->CanMatchWithCallbacks(state);
}

Terminal::Terminal(text::parsing::Grammar& grammar, int32_t id, std::u16string key, std::u16string errorAlias)
    : Symbol(grammar, std::move(key), std::move(errorAlias)), id(id) {}

Terminal::Terminal(text::parsing::Grammar& grammar, int32_t id, const ITokenIdProvider& tokenIds, std::u16string errorAlias)
    : Terminal(grammar, id, std::u16string(tokenIds.GetKey(id)), std::move(errorAlias)) {}

Terminal::Terminal(text::parsing::Grammar& grammar, std::u16string key, std::u16string errorAlias)
    : Terminal(grammar, TokenIdProviderBase::Invalid, std::move(key), std::move(errorAlias)) {
    if (Key().empty()) throw base::ArgumentNullException(u"key");
}

bool Terminal::HasId() const {
    return id != TokenIdProviderBase::Invalid;
}

EbnfTerm& Terminal::ToTerm() {
    return Grammar().Make<EbnfTerminal>(*this);
}

NonTerminal::NonTerminal(text::parsing::Grammar& grammar, std::u16string key, std::u16string errorAlias)
    : Symbol(grammar, std::move(key), std::move(errorAlias)) {
    if (Key().empty()) throw base::ArgumentNullException(u"key");
}

NonTerminal& NonTerminal::operator=(EbnfOperand& value) {
    CheckNotCompiled();
    production = &EbnfProduction::From(value.ToTerm());
    production->SetNonTerminal(*this);
    return *this;
}

EbnfTerm& NonTerminal::ToTerm() {
    return Grammar().Make<EbnfNonTerminal>(*this);
}

std::vector<GrammarNode*> NonTerminal::Children() const {
    if (!production) return {};
    return {production};
}

}  // namespace veltramond::text::parsing
