#pragma once

#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"

namespace veltramond::languages::csharp {

/// Turns C# into tokens, for colours as well as for the parser. What a word means is seen from the text around it.
class CSharpLexer final : public text::MergableLexerBase {
    CLASS(CSharpLexer, text::MergableLexerBase)
public:
    CSharpLexer();

    text::MergableLexerResult GetNextToken(text::ITextBufferReader& reader, const text::LexicalState& state) const override;

private:
    CodeInText texts;
};

}  // namespace veltramond::languages::csharp
