#pragma once

#include "veltramond/languages/web/javascript/token_ids.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"

namespace veltramond::languages::json {

/// Reads JSON, and the comments and single quotes that many files have in spite of the standard. A text in double quotes is
/// a name when a colon follows.
class JsonLexer final : public text::MergableLexerBase {
    CLASS(JsonLexer, text::MergableLexerBase)
public:
    JsonLexer();

    text::MergableLexerResult GetNextToken(text::ITextBufferReader& reader, const text::LexicalState& state) const override;
};

/// What objects and arrays begin and end with.
constexpr bool IsOpening(int32_t tokenId) {
    return tokenId == javascript::JavaScriptTokenId::OpenCurlyBrace ||
           tokenId == javascript::JavaScriptTokenId::OpenSquareBrace;
}
constexpr bool IsClosing(int32_t tokenId) {
    return tokenId == javascript::JavaScriptTokenId::CloseCurlyBrace ||
           tokenId == javascript::JavaScriptTokenId::CloseSquareBrace;
}

}  // namespace veltramond::languages::json
