#pragma once

#include "veltramond/languages/dotnet/csharp/csharp_grammar.h"

namespace veltramond::languages::csharp {

/// Makes the syntax tree of a C# text, and finds its mistakes. It reads on behind each of them.
class CSharpParser final : public dotnet::DotNetParserBase {
    CLASS(CSharpParser, dotnet::DotNetParserBase)
public:
    explicit CSharpParser(base::Ref<text::parsing::Grammar> grammar = GetCSharpGrammar())
        : DotNetParserBase(std::move(grammar)) {}

    /// Parses a single expression at once, on any thread.
    static base::Ref<dotnet::DotNetParseData> ParseExpression(std::u16string text);

private:
    std::unique_ptr<text::parsing::TokenReaderBase> CreateTokenReader(text::ITextBufferReader& reader) override;
    void InitializeParserState(text::parsing::ParserState& state, text::parsing::ParseRequest& request) override;
    void InitializeParseData(text::parsing::LLParseData& data, text::parsing::ParserState& state) const override;
};

}  // namespace veltramond::languages::csharp
