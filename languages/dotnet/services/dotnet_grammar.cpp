/*
 * What the grammars of the .NET languages share: tree nodes built by plain functions, terminals by
 * token id, and callbacks that look at the node matched last, to report an error on it or give it
 * its documentation.
 */
#include "languages/dotnet/services/dotnet_grammar.h"

#include "languages/dotnet/services/dotnet_token_reader.h"
#include "text/parsing/llparser/tree_construction_node.h"

namespace veltramond::languages::dotnet {

using namespace text::parsing;

namespace {

// Lets a plain function serve where the grammar expects an object that creates nodes.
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
    // A reference into the table, so that the terminal made at the first request is stored and
    // returned for the same id from then on.
    Terminal*& terminal = terminals[id];
    if (!terminal) terminal = &Make<Terminal>(id, *tokenIds, describe(id));
    return *terminal;
}

IAstNode* LastNode(ParserState& state) {
    auto matches = state.AstNodeBuilder().Matches();
    return matches.size() > 0 ? &(matches.end() - 1)->Node() : nullptr;
}

void ReportError(ParserState& state, std::u16string description, const IAstNode& node) {
    // A node without a start has no place in the text, and its error is dropped. One without an
    // end gets an empty range at its start.
    if (!node.StartOffset()) return;
    const auto& reader = state.TokenReader();
    int32_t start = *node.StartOffset(), end = node.EndOffset().value_or(start);
    state.ReportError(ParseError(ParseErrorLevel::Error, std::move(description),
                                 {reader.OffsetToPosition(start), reader.OffsetToPosition(end)}));
}

// Has to run while the declaration is still the last match. The token reader must be a
// DotNetTokenReader, as the cast does not check it.
void AttachDocumentation(ParserState& state) {
    auto* declaration = dynamic_cast<DecoratedMember*>(LastNode(state));
    if (!declaration || !declaration->StartOffset()) return;
    const auto& reader = static_cast<DotNetTokenReader&>(state.TokenReader());
    auto range = reader.FindDocumentation(*declaration->StartOffset());
    if (!range) return;
    // Made in the arena of the tree, so that it lives as long as the declaration that points to
    // it.
    auto& comment = state.AstNodeBuilder().Arena().MakeNode<DocumentationComment>();
    comment.SetStartOffset(range->startOffset);
    comment.SetEndOffset(range->endOffset);
    declaration->documentationComment = &comment;
}

}  // namespace veltramond::languages::dotnet
