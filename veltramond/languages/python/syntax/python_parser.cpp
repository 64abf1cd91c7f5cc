/*
 * Fits the general LL parser to Python: it supplies the token reader, prepares the parser state
 * and makes the parse data from the outcome. The static Parse wraps a plain text in a reader and a
 * request and takes the same path. CreateParseData adds the errors that only the token reader
 * knows, for unclosed strings and misplaced indents, and then collects what can be folded.
 */
#include "veltramond/languages/python/syntax/python_parser.h"

#include "veltramond/languages/python/syntax/python_token_reader.h"
#include "veltramond/languages/python/syntax/string_resources.h"
#include "veltramond/languages/python/syntax/syntax_tree.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/parsing/parse_request.h"

namespace veltramond::languages::python {
namespace {

using namespace text::parsing;
using editor::OutliningNodeDefinition;

// Python closes a block by indenting less, so there is no end delimiter to show.
base::Ref<const OutliningNodeDefinition> MakeDefinition(std::u16string key, bool isImplementation) {
    auto definition = base::Make<OutliningNodeDefinition>(std::move(key));
    definition->SetHasEndDelimiter(false);
    definition->SetIsImplementation(isImplementation);
    return definition;
}

/// The bodies of classes and functions. Their first lines stay in sight.
void AddRegion(editor::RangeOutliningSourceBase& regions, const IAstNode& node) {
    // Made at the first call and shared by the regions of all trees.
    static const auto classDeclaration = MakeDefinition(u"ClassDeclaration", false);
    static const auto functionDeclaration = MakeDefinition(u"FunctionDeclaration", true);
    bool isClass = node.Id() == PythonAstNodeId::ClassDeclaration;
    if (!isClass && node.Id() != PythonAstNodeId::FunctionDeclaration) return;
    // The cast is valid only behind the test of the id. A declaration that has no body yet gets no
    // region.
    const auto* body = static_cast<const DeclarationBase&>(node).body;
    if (body) regions.AddNode({*body->StartOffset(), *body->EndOffset()}, isClass ? classDeclaration : functionDeclaration);
}

}  // namespace

// Grammar and lexer are made for the same version and must stay so, as the grammar is written in
// the tokens of the lexer.
PythonParser::PythonParser(PythonVersion version, PythonGrammarRootNonTerminal root)
    : LLParserBase(GetPythonGrammar(version, root)), root(root), lexer(base::Make<PythonLexer>(version)) {}

base::Ref<PythonParseData> PythonParser::Parse(PythonVersion version, std::u16string_view text,
                                               PythonGrammarRootNonTerminal root) {
    auto parser = base::Make<PythonParser>(version, root);
    // The reader gets a copy, so the view need not outlive the call.
    auto reader = base::Make<text::StringTextBufferReader>(std::u16string(text));
    ParseRequest request(u"", reader, parser, nullptr);
    return base::As<PythonParseData>(parser->Parse(request));
}

std::unique_ptr<TokenReaderBase> PythonParser::CreateTokenReader(text::ITextBufferReader& reader) {
    // Lines and their indentation form blocks in a whole document only. For other roots, such as a
    // single expression, the reader is told to ignore the layout.
    bool isDocument = root == PythonGrammarRootNonTerminal::CompilationUnit;
    auto layout = isDocument ? PythonTokenReader::Layout::Lines : PythonTokenReader::Layout::None;
    return std::make_unique<PythonTokenReader>(reader, lexer, layout);
}

void PythonParser::InitializeParserState(ParserState& state, ParseRequest&) {
    using Id = PythonTokenId;
    // These tokens stand for layout and the end of the text, not for something that a user could
    // look at as the cause of an error.
    state.SetUntargetableParseErrorTokenIds({Id::DocumentEnd, Id::LineTerminator, Id::Indent, Id::Dedent});
}

base::Ref<IParseData> PythonParser::CreateParseData(ParseRequest&, ParserState& state) {
    // The cast relies on CreateTokenReader, which makes no other kind of reader.
    const auto& reader = static_cast<PythonTokenReader&>(state.TokenReader());
    auto report = [&](SRName text, text::TextPosition start, text::TextPosition end) {
        state.ReportError(ParseError(ParseErrorLevel::Error, SR::GetString(text), {start, end}));
    };
    for (const auto& string : reader.OpenStrings()) {
        // The error covers one character from where the string ends: an end at character 7 gives 7
        // to 8 on that line.
        auto end = reader.OffsetToPosition(string.endOffset);
        report(SRName::ParseErrorMissingClosingQuote, end, {end.line, end.character + 1});
    }
    for (const auto& token : reader.MisplacedTokens()) {
        report(SRName::ParseErrorUnexpectedIndent, reader.OffsetToPosition(token.startOffset),
               reader.OffsetToPosition(token.endOffset));
    }
    auto data = base::Make<PythonParseData>();
    InitializeParseData(*data, state);
    // The regions come from the finished tree, so the data has to be initialized first.
    data->FindRegions(AddRegion);
    return data;
}

}  // namespace veltramond::languages::python
