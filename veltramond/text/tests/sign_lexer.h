#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/lexing/structure/token_kinds.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::text {

/// A lexer for code with brackets: the id of a token is its first character. Words are 'a', spaces and comments ' '.
class SignLexer final : public MergableLexerBase {
public:
    SignLexer() {
        auto state = base::Make<ProgrammaticLexicalState>(1, u"Default");
        LexicalStates().Add(state);
        SetDefaultLexicalState(state);
    }

    MergableLexerResult GetNextToken(ITextBufferReader& reader, const LexicalState& state) const override {
        int32_t id = reader.Read();
        if (id == u' ') {
            while (reader.Peek() == u' ') reader.Read();
        } else if (base::IsLetter(char16_t(id))) {
            id = u'a';
            while (base::IsLetter(reader.Peek())) reader.Read();
        } else if (id == u'/' && reader.Peek() == u'*') {
            id = u' ';
            while (!reader.IsAtEnd() && !(reader.Read() == u'*' && reader.Peek() == u'/')) {
            }
            reader.Read();
        }
        return {MatchType::ExactMatch, {state, id}};
    }
};

/// Braces are blocks.
inline const TokenKinds SignKinds({u' '}, {{u'(', u')'}, {u'[', u']'}, {u'{', u'}', true}});

}  // namespace veltramond::text
