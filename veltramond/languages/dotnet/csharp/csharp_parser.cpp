/*
 * Readies a parse of C# text and tidies up its errors afterwards. CreateTokenReader supplies a
 * reader that also notes open strings, missing braces and open directives. InitializeParserState
 * turns those notes into errors, so the reader's lists must be filled by then. InitializeParseData
 * later drops the errors that merely follow from an open string, and then hands over to the base
 * class.
 */
#include "veltramond/languages/dotnet/csharp/csharp_parser.h"

#include "veltramond/languages/dotnet/csharp/csharp_lexer.h"
#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"
#include "veltramond/languages/dotnet/csharp/string_resources.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

#include <algorithm>

namespace veltramond::languages::csharp {

using namespace text::parsing;

base::Ref<dotnet::DotNetParseData> CSharpParser::ParseExpression(std::u16string text) {
    static const auto parser = base::Make<CSharpParser>(GetCSharpGrammar(dotnet::DotNetGrammarRootNonTerminal::Expression));
    return dotnet::ParseText(parser, std::move(text));
}

std::unique_ptr<TokenReaderBase> CSharpParser::CreateTokenReader(text::ITextBufferReader& reader) {
    // One lexer serves the readers of all parsers. Its GetNextToken is const, and the position in
    // the text belongs to the reader.
    static const auto lexer = base::Make<CSharpLexer>();
    return std::make_unique<CSharpTokenReader>(reader, lexer);
}

void CSharpParser::InitializeParserState(ParserState& state, ParseRequest&) {
    state.SetUntargetableParseErrorTokenIds({CSharpTokenId::DocumentEnd});
    const auto& reader = static_cast<CSharpTokenReader&>(state.TokenReader());
    auto report = [&](std::u16string text, int32_t start, int32_t end) {
        state.ReportError(ParseError(ParseErrorLevel::Error, std::move(text),
                                     {reader.OffsetToPosition(start), reader.OffsetToPosition(end)}));
    };
    for (const auto& string : reader.OpenStrings())
        report(csharp::SR::GetString(csharp::SRName::CSharpParseErrorOpenText), string.startOffset, string.endOffset);
    auto reportMissing = [&](std::u16string_view sign, int32_t start, int32_t end) {
        std::u16string name = csharp::SR::GetString(csharp::SRName::CSharpTokenErrorAlias, {sign});
        report(text::parsing::SR::GetString(text::parsing::SRName::ParseErrorTerminalExpected, {name}), start, end);
    };
    // A brace that was put in has no length, so its error starts and ends at the same offset.
    for (const auto& brace : reader.MissingBraces())
        reportMissing(brace.isOpening ? u"{" : u"}", brace.offset, brace.offset);
    for (const auto& [range, endId] : reader.OpenDirectives()) {
        bool isRegion = endId == CSharpTokenId::PreprocessorDirectiveKeywordEndRegion;
        reportMissing(isRegion ? u"#endregion" : u"#endif", range.startOffset, range.endOffset);
    }
}

void CSharpParser::InitializeParseData(LLParseData& data, ParserState& state) const {
    // What is missing behind an open text stands in it.
    const auto& reader = static_cast<const CSharpTokenReader&>(state.TokenReader());
    // The strings were noted in the order of the text, which keeps this list sorted for the binary
    // search below.
    std::vector<text::TextPosition> ends;
    for (const auto& string : reader.OpenStrings()) ends.push_back(reader.OffsetToPosition(string.endOffset));
    if (!ends.empty()) {
        // In `x = "abc` the string runs from 4 to 8. Its own error starts at 4 and stays, while a
        // missing semicolon reported at 8 is dropped.
        for (const auto& error : state.TakeParseErrors())
            if (!std::ranges::binary_search(ends, error.positionRange.startPosition)) state.ReportError(error);
    }
    DotNetParserBase::InitializeParseData(data, state);
}

}  // namespace veltramond::languages::csharp
