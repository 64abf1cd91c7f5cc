#pragma once

#include "veltramond/text/parsing/llparser/parser_code.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace veltramond::text::parsing {

class Grammar;
class NonTerminal;
class Terminal;

/// The symbols that a grammar's root reaches, in the order in which a walk meets them, and the program that parses with
/// them. Once a parser uses the grammar it is constant, and several parses read it at once.
class GrammarData {
public:
    explicit GrammarData(const Grammar& grammar);

    const std::vector<NonTerminal*>& NonTerminals() const { return nonTerminals; }
    const std::vector<Terminal*>& Terminals() const { return terminals; }
    /// Null when there is none; of several with one key, the last.
    NonTerminal* FindNonTerminal(std::u16string_view key) const;
    Terminal* FindTerminal(std::u16string_view key) const;

    /// The reference to the root with which every parse begins; null until the grammar is compiled.
    const EbnfTerm* RootTerm() const { return rootTerm; }
    const ParserCode& Code() const { return code; }
    void SetCode(const EbnfTerm& root, ParserCode value) {
        rootTerm = &root;
        code = std::move(value);
    }

private:
    std::vector<NonTerminal*> nonTerminals;
    std::vector<Terminal*> terminals;
    std::map<std::u16string_view, NonTerminal*> nonTerminalsByKey;
    std::map<std::u16string_view, Terminal*> terminalsByKey;
    const EbnfTerm* rootTerm = nullptr;
    ParserCode code;
};

}  // namespace veltramond::text::parsing
