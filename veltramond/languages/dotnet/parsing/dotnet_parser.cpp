/*
 * Turns the state of a finished parse into parse data, with a node for each region that the token
 * reader has collected, and lets callers parse a plain string without a document.
 */
#include "veltramond/languages/dotnet/parsing/dotnet_parser.h"

#include "veltramond/languages/dotnet/parsing/dotnet_token_reader.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/parsing/parse_request.h"

namespace veltramond::languages::dotnet {

using namespace text::parsing;

base::Ref<IParseData> DotNetParserBase::CreateParseData(ParseRequest&, ParserState& state) {
    auto data = base::Make<DotNetParseData>();
    for (const auto& region : static_cast<DotNetTokenReader&>(state.TokenReader()).Regions()) {
        auto& node = state.AstNodeBuilder().Arena().MakeNode<RegionPreprocessorDirective>();
        node.SetStartOffset(region.startOffset);
        // The end stays empty for a region that was never closed.
        node.SetEndOffset(region.endOffset);
        data->preprocessorDirectives.push_back(&node);
    }
    InitializeParseData(*data, state);
    return data;
}

base::Ref<DotNetParseData> ParseText(const base::Ref<DotNetParserBase>& parser, std::u16string text) {
    auto reader = base::Make<text::StringTextBufferReader>(std::move(text));
    auto request = base::Make<ParseRequest>(std::u16string(), reader, parser, nullptr);
    // The cast fits because CreateParseData above makes a DotNetParseData for whatever root the
    // grammar has.
    return base::As<DotNetParseData>(parser->Parse(*request));
}

}  // namespace veltramond::languages::dotnet
