#include "veltramond/languages/dotnet/editing/editing_services.h"

#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/editing/csharp_indentation.h"
#include "veltramond/languages/dotnet/editing/vb_indentation.h"
#include "veltramond/languages/dotnet/parsing/dotnet_language.h"
#include "veltramond/languages/dotnet/syntax/ast_node_ids.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/text/model/text_snapshot_reader.h"
#include "veltramond/text/parsing/ast_node.h"
#include "veltramond/text/parsing/code_block_finder.h"

namespace veltramond::languages::dotnet {
namespace {

using base::Make;

/// A quote opens a text also where the lexer takes what follows for a part of it, and behind the signs that belong to it.
class DotNetDelimiterAutoCompleter final : public editor::DelimiterAutoCompleter {
    CLASS(DotNetDelimiterAutoCompleter, editor::DelimiterAutoCompleter)
public:
    explicit DotNetDelimiterAutoCompleter(const EditingTable& table)
        : DelimiterAutoCompleter(table.completedBrackets), isText(table.isText) {}

protected:
    using DelimiterAutoCompleter::IsValidStartDelimiter;
    bool IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const override {
        if (startDelimiter != u'"' && startDelimiter != u'\'')
            return DelimiterAutoCompleter::IsValidStartDelimiter(reader, startDelimiter);
        int32_t quote = reader.Offset() - 1;
        reader.SetOffset(quote);
        auto token = reader.Token();
        if (!token || !isText(token->Id())) return false;
        int32_t start = token->StartOffset();
        const auto& snapshot = *reader.Snapshot();
        while (start < quote && (snapshot[start] == u'$' || snapshot[start] == u'@')) ++start;
        return start == quote;
    }

private:
    bool (*const isText)(int32_t tokenId);
};

/// Whether a selection grows to the node.
bool IsCodeBlock(const text::parsing::IAstNode& node) {
    using Id = DotNetAstNodeId;
    int32_t parentId = node.Parent() ? node.Parent()->Id() : 0;
    if (Id::IsBody(node.Id())) return false;
    switch (node.Id()) {
        case Id::SimpleName:
            return true;
        case Id::BinaryOperatorExpression:
            // Only the whole of a chain.
            return parentId != Id::BinaryOperatorExpression;
        default:
            return parentId != Id::InvocationExpression && parentId != Id::MemberAccess &&
                   parentId != Id::UnaryOperatorExpression;
    }
}

}  // namespace

const EditingTable CSharpEditing = {
    .layout = CSharpLayoutRules,
    .indentation = csharp::IndentRules,
    .foldedPart = FoldedPart::Body,
    .notation = CSharpNotation,
    .completedBrackets = {.canCompleteSingleQuotes = true,
                          .openCurlyBraceTokenId = csharp::CSharpTokenId::OpenCurlyBrace,
                          .openParenthesisTokenId = csharp::CSharpTokenId::OpenParenthesis,
                          .openSquareBraceTokenId = csharp::CSharpTokenId::OpenSquareBrace},
    .isText =
        [](int32_t id) {
            using Id = csharp::CSharpTokenId;
            return id == Id::InterpolatedStringStart || (id >= Id::LiteralCharacter && id < Id::Identifier);
        },
};
const EditingTable VBEditing = {
    .layout = VBLayoutRules,
    .indentation = vb::IndentRules,
    .foldedPart = FoldedPart::BehindHeader,
    .notation = VBNotation,
    .completedBrackets = {.canCompleteSquareBraces = false,
                          .openCurlyBraceTokenId = vb::VBTokenId::OpenCurlyBrace,
                          .openParenthesisTokenId = vb::VBTokenId::OpenParenthesis},
    .isText = [](int32_t id) { return id == vb::VBTokenId::InterpolatedStringStart || id == vb::VBTokenId::LiteralString; },
};

void RegisterEditingServices(DotNetSyntaxLanguage& language, const EditingTable& table) {
    language.RegisterService<text::ITextFormatter>(Make<DotNetTextFormatter>(table.layout));
    language.RegisterService<editor::IIndentProvider>(Make<DotNetIndentProvider>(table.indentation));
    language.RegisterService<editor::DelimiterAutoCompleter>(Make<DotNetDelimiterAutoCompleter>(table));
    language.RegisterService<editor::INavigableSymbolProvider>(Make<DotNetNavigableSymbolProvider>(table.notation));
    language.RegisterService<text::ICodeBlockFinder>(Make<text::LLParseDataCodeBlockFinder>(IsCodeBlock));
    RegisterOutlining(language, table.foldedPart);
}

}  // namespace veltramond::languages::dotnet
