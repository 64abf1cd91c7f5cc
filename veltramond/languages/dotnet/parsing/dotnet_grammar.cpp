/*
 * Builds the grammar parts that C# and VB share, and holds helpers that grammar callbacks use
 * while a text is being parsed. Terminals are made on first use and kept by id, so all rules of a
 * grammar refer to the same ones. The derived grammar hands its finished rules over when the root
 * is set. The callback helpers work on the parser state instead: they take the node built last,
 * turn its offsets into positions for errors, or look up its documentation in the token reader.
 */
#include "veltramond/languages/dotnet/parsing/dotnet_grammar.h"

#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"
#include "veltramond/languages/dotnet/parsing/dotnet_token_reader.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/syntax/statements.h"
#include "veltramond/text/parsing/llparser/grammar_notation.h"
#include "veltramond/text/parsing/llparser/tree_construction_node.h"

namespace veltramond::languages::dotnet {

using namespace text::parsing;

namespace {

// Holds a plain function pointer, so a lambda given to it must not capture anything: all that it
// works with has to come from the matches.
class CustomConstruction final : public TreeConstructionNodeBase {
public:
    using Function = IAstNode* (*)(const AstNodeMatchCollection& matches);

    explicit CustomConstruction(Function makeNode) : makeNode(makeNode) {}
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override { return makeNode(matches); }

private:
    Function makeNode;
};

}  // namespace

TreeConstructionNodeBase& DotNetGrammarBase::Custom(CustomConstruction::Function makeNode) {
    return Make<CustomConstruction>(makeNode);
}

Terminal& DotNetGrammarBase::T(int32_t id) {
    // For a new id the map makes a null entry, and the reference lets the next line fill that same
    // entry. Two rules that name one id therefore get the same Terminal.
    Terminal*& terminal = terminals[id];
    if (!terminal) terminal = &Make<Terminal>(id, *tokenIds, describe(id));
    return *terminal;
}

EbnfTerm& DotNetGrammarBase::Literals(std::initializer_list<std::pair<int32_t, LiteralExpressionKind>> kinds) {
    auto& choice = Make<EbnfAlternation>();
    for (auto [id, kind] : kinds)
        choice.Append(T(id) > Ast<LiteralExpression>().SetProperty(&LiteralExpression::kind, kind));
    return choice;
}

void DotNetGrammarBase::AddTextWithCode(NonTerminal& rule, const TextWithCodeIds& ids, NonTerminal& expression,
                                        EbnfTerm& codeEnd) {
    auto& part = Rule(u"InterpolatedStringPart");
    // C++ binds + before > and > before |, so each alternative has its own construction. In `{x,
    // 5}` only `x` carries the label that AstFrom reads; the width and the format are parsed
    // without a label.
    part = T(ids.text) > nullptr | T(ids.codeStart) + expression[u"code"].OnErrorContinue() +
                                           (T(ids.comma) + expression.OnErrorContinue()).Optional() +
                                           T(ids.format).Optional() + codeEnd >
                                       AstFrom(u"code");
    rule = T(ids.start) + part.ZeroOrMore()[u"parts"] + T(ids.end).OnErrorContinue() >
           Ast<LiteralExpression>()
               .SetProperty(&LiteralExpression::kind, LiteralExpressionKind::InterpolatedString)
               .AddToCollectionProperty(&LiteralExpression::childExpressions, AstChildrenFrom(u"parts"));
}

void DotNetGrammarBase::SetRootTo(DotNetGrammarRootNonTerminal root, const RootRules& rules,
                                  std::optional<int32_t> lineTerminator) {
    if (root == DotNetGrammarRootNonTerminal::CompilationUnit) return SetRoot(rules.file);
    if (root == DotNetGrammarRootNonTerminal::StatementList) {
        auto& list = Rule(u"StatementListRoot");
        list =
            rules.statementInBlock.ZeroOrMore()[u"statements"] >
            Ast<BlockStatement>().AddToCollectionProperty(&BlockStatement::childStatements, AstChildrenFrom(u"statements"));
        return SetRoot(list);
    }
    // Only QueryExpression is left for the last case, since the two roots above have returned
    // already.
    auto& content = root == DotNetGrammarRootNonTerminal::Statement    ? rules.statement
                    : root == DotNetGrammarRootNonTerminal::Expression ? rules.expression
                                                                       : rules.query;
    // A rule of its own around the content keeps the optional line terminator out of the content
    // rule, which other rules may use in the middle of a line. Its key comes from the content, so
    // "Expression" would give "ExpressionRoot".
    auto& whole = Rule(content.Key() + u"Root");
    if (lineTerminator) {
        whole = content[u"root"] + T(*lineTerminator).Optional() > AstFrom(u"root");
    } else {
        whole = content[u"root"] > AstFrom(u"root");
    }
    SetRoot(whole);
}

IAstNode* LastNode(ParserState& state) {
    auto matches = state.AstNodeBuilder().Matches();
    return matches.size() > 0 ? &(matches.end() - 1)->Node() : nullptr;
}

void ReportError(ParserState& state, std::u16string description, const IAstNode& node) {
    // A node without a start has no place in the text, so nothing is reported for it. If only the
    // end is missing, the error covers an empty range at the start.
    if (!node.StartOffset()) return;
    const auto& reader = state.TokenReader();
    int32_t start = *node.StartOffset(), end = node.EndOffset().value_or(start);
    state.ReportError(ParseError(ParseErrorLevel::Error, std::move(description),
                                 {reader.OffsetToPosition(start), reader.OffsetToPosition(end)}));
}

void ReportErrorAt(ParserState& state, std::u16string description, const IAstNode& node, int32_t length) {
    if (!node.StartOffset()) return;
    text::TextPosition start = state.TokenReader().OffsetToPosition(*node.StartOffset());
    // The length is added to the character and the line stays the same: a start at character 4
    // with length 3 ends at character 7. Callers must pass a length that fits on the node's first
    // line.
    state.ReportError(
        ParseError(ParseErrorLevel::Error, std::move(description), {start, {start.line, start.character + length}}));
}

void AttachDocumentation(ParserState& state) {
    // The cast also gives null when nothing has been built, so one test covers an empty state and
    // nodes that cannot carry documentation.
    auto* declaration = dynamic_cast<DecoratedMember*>(LastNode(state));
    if (!declaration || !declaration->StartOffset()) return;
    // The cast is unchecked. It holds because parsers derived from DotNetParserBase read with
    // DotNetTokenReaders.
    const auto& reader = static_cast<DotNetTokenReader&>(state.TokenReader());
    auto range = reader.FindDocumentation(*declaration->StartOffset());
    if (!range) return;
    // The comment comes from the same arena as the nodes being built, because the declaration
    // keeps only a plain pointer to it.
    auto& comment = state.AstNodeBuilder().Arena().MakeNode<DocumentationComment>();
    comment.SetStartOffset(range->startOffset);
    comment.SetEndOffset(range->endOffset);
    declaration->documentationComment = &comment;
}

}  // namespace veltramond::languages::dotnet
