#pragma once

#include "veltramond/languages/dotnet/syntax/syntax_kinds.h"
#include "veltramond/languages/dotnet/syntax/type_declarations.h"
#include "veltramond/text/parsing/llparser/grammar.h"
#include "veltramond/text/parsing/llparser/parser_state.h"

#include <array>
#include <initializer_list>
#include <map>
#include <mutex>
#include <optional>
#include <utility>

namespace veltramond::languages::dotnet {

enum class DotNetGrammarRootNonTerminal;

/// The base of both grammars: tokens and rules that are made where they are first spoken of.
class DotNetGrammarBase : public text::parsing::Grammar {
protected:
    /// The function says what errors call a token.
    DotNetGrammarBase(std::u16string key, base::Ref<text::ITokenIdProvider> tokenIds, std::u16string (*describe)(int32_t id))
        : Grammar(std::move(key)), tokenIds(std::move(tokenIds)), describe(describe) {}

    text::parsing::Terminal& T(int32_t id);
    text::parsing::NonTerminal& Rule(std::u16string key, std::u16string errorAlias = {}) {
        return Make<text::parsing::NonTerminal>(std::move(key), std::move(errorAlias));
    }
    /// For what the notation cannot say of a tree: lets a function build the node.
    text::parsing::TreeConstructionNodeBase& Custom(
        text::parsing::IAstNode* (*makeNode)(const text::parsing::AstNodeMatchCollection& matches));

    // What both languages write alike

    /// A literal for each of these tokens.
    text::parsing::EbnfTerm& Literals(std::initializer_list<std::pair<int32_t, LiteralExpressionKind>> kinds);
    /// The tokens of `$"text {code, width:format}"`.
    struct TextWithCodeIds {
        int32_t start, text, codeStart, comma, format, end;
    };
    void AddTextWithCode(text::parsing::NonTerminal& rule, const TextWithCodeIds& ids,
                         text::parsing::NonTerminal& expression, text::parsing::EbnfTerm& codeEnd);

    /// The rules for what a text can be as a whole.
    struct RootRules {
        text::parsing::NonTerminal &file, &statement, &statementInBlock, &expression, &query;
    };
    /// Chooses one of them. A single statement or expression may have the end of its line behind it.
    void SetRootTo(DotNetGrammarRootNonTerminal root, const RootRules& rules, std::optional<int32_t> lineTerminator = {});

private:
    base::Ref<text::ITokenIdProvider> tokenIds;
    std::u16string (*describe)(int32_t id);
    std::map<int32_t, text::parsing::Terminal*> terminals;
};

/// All parsers share the grammar for a root, which is made when somebody first asks for it.
template <class TGrammar>
base::Ref<text::parsing::Grammar> GetSharedGrammar(DotNetGrammarRootNonTerminal root) {
    static std::array<base::Ref<text::parsing::Grammar>, 5> grammars;
    static std::mutex making;
    std::lock_guard guard(making);
    auto& grammar = grammars.at(size_t(root));
    if (!grammar) grammar = base::Make<TGrammar>(root);
    return grammar;
}

// What callbacks of both do

/// The node that the rule has built last, or null.
text::parsing::IAstNode* LastNode(text::parsing::ParserState& state);

/// Says that something is wrong with all that the node covers.
void ReportError(text::parsing::ParserState& state, std::u16string description, const text::parsing::IAstNode& node);
/// The same of the node's first characters.
void ReportErrorAt(text::parsing::ParserState& state, std::u16string description, const text::parsing::IAstNode& node,
                   int32_t length);
/// Gives the declaration that was built last the comment that stands before it. Its node must begin with its first token,
/// attributes and modifiers included.
void AttachDocumentation(text::parsing::ParserState& state);

}  // namespace veltramond::languages::dotnet
