/*
 * Gathers what needs the whole token list before the tree is built, and hands it over once the
 * parse has ended. CreateTokenReader reads the script, InitializeParserState then takes names,
 * folding regions and texts without an end from its tokens, and CreateParseData turns those texts
 * into errors. The parse data travels between the last two in the state's CustomData, so they
 * depend on that order.
 */
#include "veltramond/languages/web/javascript/javascript_parser.h"

#include "veltramond/languages/web/javascript/javascript_token_reader.h"
#include "veltramond/languages/web/string_resources.h"

#include <utility>

namespace veltramond::languages::javascript {
namespace {

using namespace text::parsing;
using editor::OutliningNodeDefinition;

base::Ref<const OutliningNodeDefinition> MakeDefinition(std::u16string key, bool isImplementation) {
    auto definition = base::Make<OutliningNodeDefinition>(std::move(key));
    definition->SetDefaultCollapsedContent(u"{\u2026}");
    definition->SetIsImplementation(isImplementation);
    return definition;
}

/// Whatever stands in braces over several lines. A body is folded into the line that it belongs to, also when its brace
/// stands on the next one.
void AddRegions(editor::RangeOutliningSourceBase& regions, const Script& script) {
    static const auto functionDeclaration = MakeDefinition(u"FunctionDeclaration", true);
    static const auto functionExpression = MakeDefinition(u"FunctionExpression", false);
    static const auto braces = MakeDefinition(u"CurlyBraces", false);
    using Brace = ScriptToken::Brace;
    const auto& tokens = script.tokens;
    int32_t line = 0;
    for (size_t i = 0; i < tokens.size(); ++i) {
        const auto& token = tokens[i];
        if (token.brace == Brace::None) continue;
        const auto& definition = token.brace == Brace::FunctionBody             ? functionDeclaration
                                 : token.brace == Brace::FunctionExpressionBody ? functionExpression
                                                                                : braces;
        // A body whose brace stands below its header folds from the end of the header: with "f()"
        // on one line and "{" on the next, the region starts behind ")".
        int32_t start = token.BeginsBody() && i > 0 ? tokens[i - 1].EndOffset() : token.startOffset;
        line = script.LineOf(token.startOffset, line);
        // Here lines holds the offset where a line starts. If that is 10 and the token before the
        // brace ends at 9, the brace is first on its line. If it ends at 12, both share the line,
        // and the region starts at the brace itself.
        if (i > 0 && tokens[i - 1].EndOffset() >= script.lines[size_t(line)]) start = token.startOffset;
        if (token.partner < 0) {
            regions.AddOpenNode(start, definition);
        } else if (const auto& end = tokens[size_t(token.partner)]; script.LineOf(end.startOffset) > line) {
            // Braces that open and close on the same line get no region.
            regions.AddNode({start, end.EndOffset()}, definition);
        }
    }
}

}  // namespace

// InitializeParserState casts the reader back to this type, so no other kind may be returned here.
std::unique_ptr<TokenReaderBase> JavaScriptParser::CreateTokenReader(text::ITextBufferReader& reader) {
    return std::make_unique<JavaScriptTokenReader>(reader);
}

void JavaScriptParser::InitializeParserState(ParserState& state, ParseRequest&) {
    state.SetUntargetableParseErrorTokenIds({JavaScriptTokenId::DocumentEnd});
    // In a large text, the tokens are gone before the tree is ready.
    const auto& reader = static_cast<JavaScriptTokenReader&>(state.TokenReader());
    auto data = base::Make<JavaScriptParseData>();
    data->symbols = CountSymbols(reader.Reader(), reader.Tokens());
    data->SetRegions(state.Snapshot(), [&](auto& regions) { AddRegions(regions, reader.Script()); });
    for (size_t i = 0; i < reader.Tokens().size(); ++i) {
        const auto& token = reader.Tokens()[i];
        // Only offsets are kept. They become positions when the errors are reported.
        if (!token.isClosed) data->openTexts.emplace_back(token.startOffset, token.EndOffset());
    }
    state.CustomData() = base::Value(data);
}

base::Ref<IParseData> JavaScriptParser::CreateParseData(ParseRequest&, ParserState& state) {
    auto data = state.CustomData().As<base::Ref<JavaScriptParseData>>();
    // Takes the list out of the data, which lives on after the parse without it.
    for (const auto& text : std::exchange(data->openTexts, {})) {
        const auto& reader = state.TokenReader();
        auto start = reader.OffsetToPosition(text.startOffset), end = reader.OffsetToPosition(text.endOffset);
        state.ReportError(
            ParseError(ParseErrorLevel::Error, web::SR::GetString(web::SRName::JavaScriptParseErrorOpenText), {start, end}));
    }
    InitializeParseData(*data, state);
    return data;
}

}  // namespace veltramond::languages::javascript
