/*
 * Connects the editor features of C# and Visual Basic to their languages: registration takes a
 * table of rules and creates the services that format, indent, complete brackets, find symbols,
 * grow selections and fold code. Both languages use the same classes, and what differs between
 * them, such as whether a doubled quote stands for one, comes from the table. Completing a typed
 * quote needs a look at the old snapshot before the base class handles the change, since in the
 * new one the quote may already be part of the text before it.
 */
#include "veltramond/languages/dotnet/editing/editing_services.h"

#include "veltramond/editor/view/editor_event_args.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/editing/csharp_indentation.h"
#include "veltramond/languages/dotnet/editing/vb_indentation.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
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
        : DelimiterAutoCompleter(table.completedBrackets),
          isText(table.isText),
          doublesQuotes(table.doublesQuotes),
          hasEscapes(table.hasEscapes) {}

    // The quote has to be found before the base class runs, because the check of the start
    // delimiter reads it from the field.
    void NotifyDocumentTextChanged(editor::Corvanta& corvanta, editor::EditorSnapshotChangedEventArgs& arguments) override {
        reopeningQuote = FindReopeningQuote(arguments);
        DelimiterAutoCompleter::NotifyDocumentTextChanged(corvanta, arguments);
        // It would keep the text.
        reopeningQuote = {};
    }

protected:
    using DelimiterAutoCompleter::IsValidStartDelimiter;
    bool IsValidStartDelimiter(text::TextSnapshotReader& reader, char16_t startDelimiter) const override {
        if (startDelimiter != u'"' && startDelimiter != u'\'')
            return DelimiterAutoCompleter::IsValidStartDelimiter(reader, startDelimiter);
        // The reader stands behind the typed sign, so the quote is one before it.
        int32_t quote = reader.Offset() - 1;
        // Both offset and snapshot have to match, so the exception holds for this one quote in
        // this one state of the text.
        if (reopeningQuote.Offset() == quote && reopeningQuote.Snapshot() == reader.Snapshot()) return true;
        reader.SetOffset(quote);
        auto token = reader.Token();
        if (!token || !isText(token->Id())) return false;
        // The quote counts only if it opens the token. With `$@"` at 10 the start moves on to 12,
        // where the quote is. The closing quote of a text that begins at 10 lies further on, so it
        // gets no partner.
        int32_t start = token->StartOffset();
        const auto& snapshot = *reader.Snapshot();
        while (start < quote && (snapshot[start] == u'$' || snapshot[start] == u'@')) ++start;
        return start == quote;
    }
    bool HasEscapes(const text::Token& text) const override { return hasEscapes(text.Id()); }

private:
    /// Behind a text, a quote makes one sign of it with the one before: the text has lost its end, and takes what follows.
    text::TextSnapshotOffset FindReopeningQuote(const editor::EditorSnapshotChangedEventArgs& arguments) const {
        // Pasted text and other signs never reopen anything.
        if (arguments.TypedText() != u"\"") return {};
        // The change begins here, so the offset means the same place in the old and the new
        // snapshot.
        int32_t quote = arguments.textChange->Operations()[0].StartOffset();
        text::TextSnapshotReader reader(arguments.oldSnapshot, quote);
        // Behind `@"a"` another quote gives `@"a""`, where the last two are one sign. The token
        // then begins long before the typed quote, and the usual check would refuse it.
        bool isReopened = quote > 0 && (*arguments.oldSnapshot)[quote - 1] == u'"' && doublesQuotes(reader);
        return isReopened ? text::TextSnapshotOffset(arguments.newSnapshot, quote) : text::TextSnapshotOffset();
    }

    // These come from the table and are called without a test for null, so a table has to fill all
    // of them.
    bool (*const isText)(int32_t tokenId);
    bool (*const doublesQuotes)(text::TextSnapshotReader& behindText);
    bool (*const hasEscapes)(int32_t tokenId);
    text::TextSnapshotOffset reopeningQuote;
};

// Only verbatim texts double their quotes in C#. An unclosed one is left out, because there the
// typed quote can't reopen anything. The reader is moved backwards.
bool DoublesQuotesInCSharp(text::TextSnapshotReader& reader) {
    using Id = csharp::CSharpTokenId;
    auto textOf = [&](const text::Token& token) { return reader.Snapshot()->GetSubstring(token.TextRange()); };
    auto token = reader.ReadTokenReverse();
    if (!token) return false;
    if (token->Id() == Id::LiteralVerbatimString) return textOf(*token).starts_with(u'@') && IsClosedText(textOf(*token));
    return token->Id() == Id::InterpolatedStringEnd && csharp::IsInVerbatimText(reader);
}

// Visual Basic doubles quotes in all its texts, so no kind has to be told apart; it only matters
// that the text before was closed.
bool DoublesQuotesInVB(text::TextSnapshotReader& reader) {
    using Id = vb::VBTokenId;
    auto token = reader.ReadTokenReverse();
    return token &&
           (token->Id() == Id::InterpolatedStringEnd ||
            (token->Id() == Id::LiteralString && IsClosedText(reader.Snapshot()->GetSubstring(token->TextRange()))));
}

/// Whether a selection grows to the node.
bool IsCodeBlock(const text::parsing::IAstNode& node) {
    using Id = DotNetAstNodeId;
    int32_t parentId = node.Parent() ? node.Parent()->Id() : 0;
    // Comes first, so a body is never a step, whatever its parent is.
    if (Id::IsBody(node.Id())) return false;
    switch (node.Id()) {
        // Names are a step even inside a call or member access, where other nodes are passed over
        // by the test on the parent below.
        case Id::SimpleName:
            return true;
        // In `a + b + c` the inner `a + b` is skipped, so the selection grows from a name straight
        // to the whole sum.
        case Id::BinaryOperatorExpression:
            // Only the whole of a chain.
            return parentId != Id::BinaryOperatorExpression;
        default:
            return parentId != Id::InvocationExpression && parentId != Id::MemberAccess &&
                   parentId != Id::UnaryOperatorExpression;
    }
}

}  // namespace

// Escapes exist in every text except the verbatim one, where a backslash is an ordinary sign.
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
            // The range relies on the order of the token ids: an id added between these two would
            // count as text. The start of an interpolated text is named separately.
            return id == Id::InterpolatedStringStart || (id >= Id::LiteralCharacter && id < Id::Identifier);
        },
    .doublesQuotes = DoublesQuotesInCSharp,
    .hasEscapes = [](int32_t id) { return id != csharp::CSharpTokenId::LiteralVerbatimString; },
};
// Single quotes are not switched on here, since an apostrophe begins a comment in Visual Basic. A
// backslash is an ordinary sign in its texts, so none of them has escapes.
const EditingTable VBEditing = {
    .layout = VBLayoutRules,
    .indentation = vb::IndentRules,
    .foldedPart = FoldedPart::BehindHeader,
    .notation = VBNotation,
    .completedBrackets = {.canCompleteSquareBraces = false,
                          .openCurlyBraceTokenId = vb::VBTokenId::OpenCurlyBrace,
                          .openParenthesisTokenId = vb::VBTokenId::OpenParenthesis},
    .isText = [](int32_t id) { return id == vb::VBTokenId::InterpolatedStringStart || id == vb::VBTokenId::LiteralString; },
    .doublesQuotes = DoublesQuotesInVB,
    .hasEscapes = [](int32_t) { return false; },
};

// Meant for one language and its own table; mixing them would compare token ids of one language
// with those of the other.
void RegisterEditingServices(DotNetSyntaxLanguage& language, const EditingTable& table) {
    language.RegisterService<text::ITextFormatter>(Make<DotNetTextFormatter>(table.layout));
    language.RegisterService<editor::IIndentProvider>(Make<DotNetIndentProvider>(table.indentation));
    language.RegisterService<editor::DelimiterAutoCompleter>(Make<DotNetDelimiterAutoCompleter>(table));
    language.RegisterService<editor::INavigableSymbolProvider>(Make<DotNetNavigableSymbolProvider>(table.notation));
    // One rule serves both languages, because it looks at syntax nodes they share and not at
    // tokens.
    language.RegisterService<text::ICodeBlockFinder>(Make<text::LLParseDataCodeBlockFinder>(IsCodeBlock));
    RegisterOutlining(language, table.foldedPart);
}

}  // namespace veltramond::languages::dotnet
