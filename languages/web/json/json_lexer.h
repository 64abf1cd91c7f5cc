#pragma once

#include "text/lexing/lexers/mergable_lexer.h"

namespace veltramond::languages::json {

/// Reads JSON, and the comments and single quotes that many files have in spite of the standard. A text in double quotes is
/// a name when a colon follows.
class JsonLexer final : public text::MergableLexerBase {
    CLASS(JsonLexer, text::MergableLexerBase)
public:
    JsonLexer();

    text::MergableLexerResult GetNextToken(text::ITextBufferReader& reader, const text::LexicalState& state) const override;
};

}  // namespace veltramond::languages::json
