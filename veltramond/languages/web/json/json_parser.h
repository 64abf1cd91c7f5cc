#pragma once

#include "veltramond/text/parsing/llparser/ll_parser.h"

namespace veltramond::languages::json {

class JsonLexer;

/// Makes the syntax tree of a JSON text, and finds its errors. It reads on behind each of them.
class JsonParser final : public text::parsing::LLParserBase {
    CLASS(JsonParser, text::parsing::LLParserBase)
public:
    explicit JsonParser(base::Ref<JsonLexer> lexer);

private:
    std::unique_ptr<text::parsing::TokenReaderBase> CreateTokenReader(text::ITextBufferReader& reader) override;
    void InitializeParserState(text::parsing::ParserState& state, text::parsing::ParseRequest& request) override;
    base::Ref<text::parsing::IParseData> CreateParseData(text::parsing::ParseRequest& request,
                                                         text::parsing::ParserState& state) override;

    base::Ref<JsonLexer> lexer;
};

}  // namespace veltramond::languages::json
