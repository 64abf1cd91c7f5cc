/*
 * Connects the grammar with the lexer and the token reader, and reports what the grammar cannot
 * see. The token reader mends open texts and lost block ends before the grammar gets the tokens,
 * so InitializeParserState takes these errors from its lists. When the parse is over,
 * InitializeParseData removes errors that only follow from an open text.
 */
#include "veltramond/languages/dotnet/vb/vb_parser.h"

#include "veltramond/languages/dotnet/vb/string_resources.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/vb_lexer.h"
#include "veltramond/languages/dotnet/vb/vb_token_reader.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

#include <algorithm>

namespace veltramond::languages::vb {

using namespace text::parsing;

base::Ref<dotnet::DotNetParseData> VBParser::ParseExpression(std::u16string text) {
    // Made at the first call and kept, so the grammar for expressions is built only once.
    static const auto parser = base::Make<VBParser>(GetVBGrammar(dotnet::DotNetGrammarRootNonTerminal::Expression));
    return dotnet::ParseText(parser, std::move(text));
}

std::unique_ptr<TokenReaderBase> VBParser::CreateTokenReader(text::ITextBufferReader& reader) {
    // One lexer serves all token readers, whichever parser asks for them.
    static const auto lexer = base::Make<VBLexer>();
    return std::make_unique<VBTokenReader>(reader, lexer);
}

void VBParser::InitializeParserState(ParserState& state, ParseRequest&) {
    state.SetUntargetableParseErrorTokenIds({VBTokenId::DocumentEnd, VBTokenId::LineTerminator});
    // The cast relies on CreateTokenReader, which makes no other kind of reader.
    const auto& reader = static_cast<VBTokenReader&>(state.TokenReader());
    auto report = [&](std::u16string text, const text::TextRange& range) {
        state.ReportError(
            ParseError(ParseErrorLevel::Error, std::move(text),
                       {reader.OffsetToPosition(range.startOffset), reader.OffsetToPosition(range.endOffset)}));
    };
    for (const text::TextRange& open : reader.OpenTexts()) {
        // The list holds strings as well as XML literals. Only the latter begin with `<`.
        bool isXml = reader.Reader().GetSubstring(open.startOffset, 1) == u"<";
        report(vb::SR::GetString(isXml ? vb::SRName::VBParseErrorOpenXml : vb::SRName::VBParseErrorOpenText), open);
    }
    auto reportMissing = [&](std::u16string_view word, const text::TextRange& range) {
        std::u16string name = vb::SR::GetString(vb::SRName::VBTokenErrorAlias, {word});
        report(text::parsing::SR::GetString(text::parsing::SRName::ParseErrorTerminalExpected, {name}), range);
    };
    for (const auto& [range, wordId] : reader.BlockErrors()) {
        std::u16string word(VBTokenId().GetDescription(wordId));
        // An empty range means that the whole end is missing, so the message names `End Sub`.
        // Otherwise `End` is there with the wrong word behind it, and only `Sub` is named. `Next`
        // and `Loop` stand alone in either case.
        bool hasTwoWords = wordId != VBTokenId::KeywordNext && wordId != VBTokenId::KeywordLoop && range.IsZeroLength();
        reportMissing(hasTwoWords ? u"End " + word : word, range);
    }
    for (const auto& [range, endId] : reader.OpenDirectives()) reportMissing(VBTokenId().GetDescription(endId), range);
}

void VBParser::InitializeParseData(LLParseData& data, ParserState& state) const {
    // What is missing behind an open text stands in it.
    const auto& reader = static_cast<const VBTokenReader&>(state.TokenReader());
    std::vector<text::TextPosition> ends;
    for (const text::TextRange& open : reader.OpenTexts()) ends.push_back(reader.OffsetToPosition(open.endOffset));
    // Binary search needs sorted ends, and the open texts come in the order of the document. The
    // errors about the texts themselves stay, since they start where the text starts and not at
    // its end.
    for (const auto& error : ends.empty() ? std::vector<ParseError>() : state.TakeParseErrors())
        if (!std::ranges::binary_search(ends, error.positionRange.startPosition)) state.ReportError(error);
    DotNetParserBase::InitializeParseData(data, state);
}

}  // namespace veltramond::languages::vb
