#pragma once

#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"

namespace veltramond::languages::vb {

/// Turns VB into tokens, for colours as well as for the parser. What a word means is seen from the text around it. Keywords
/// that the user has written in other letters are loose matches.
class VBLexer final : public text::MergableLexerBase {
    CLASS(VBLexer, text::MergableLexerBase)
public:
    VBLexer();

    text::MergableLexerResult GetNextToken(text::ITextBufferReader& reader, const text::LexicalState& state) const override;

    /// Whether a name has to be written in square brackets, in whatever letters.
    static bool IsKeyword(std::u16string_view name);

private:
    CodeInText texts;
};

}  // namespace veltramond::languages::vb
