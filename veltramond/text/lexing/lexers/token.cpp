/*
 * Answers the questions about a token that its origin or lexical state decides, and gives an
 * empty, null or zero answer where that pointer is missing.
 */
#include "veltramond/text/lexing/lexers/token.h"

#include "veltramond/base/number_text.h"
#include "veltramond/text/lexing/lexers/mergable_lexer.h"
#include "veltramond/text/model/classification_type.h"

namespace veltramond::text {

const MergableLexerResult MergableLexerResult::NoMatch;

// The result is a reference, so the null value has to be a static that outlives the call.
const base::Ref<IClassificationType>& TokenOrigin::TokenClassificationType() const {
    static const base::Ref<IClassificationType> none;
    return none;
}

const base::Ref<IClassificationType>& Token::ClassificationType() const {
    static const base::Ref<IClassificationType> none;
    return lexerData.origin ? lexerData.origin->TokenClassificationType() : none;
}

std::u16string_view Token::AutoCaseCorrectText() const {
    return lexerData.origin ? lexerData.origin->AutoCaseCorrectText() : std::u16string_view();
}

int32_t Token::LexicalStateId() const {
    return lexicalState ? lexicalState->Id() : 0;
}

const LexicalState* Token::DeclaringLexicalState() const {
    return lexerData.origin ? lexerData.origin->DeclaringLexicalState() : nullptr;
}

const LexicalScope* Token::LexicalScope() const {
    return lexerData.origin ? lexerData.origin->DeclaringLexicalScope() : nullptr;
}

// Goes through the state that declares the token, which at a scope start can differ from the state
// the lexer was in.
const IMergableLexer* Token::Lexer() const {
    const text::LexicalState* state = DeclaringLexicalState();
    return state ? state->Lexer() : nullptr;
}

// A token with key Word, offset 5 and length 3 gives "[Token: Word (5, 8)]".
std::u16string Token::ToString() const {
    return u"[Token: " + std::u16string(Key()) + u" (" + base::ToText(startOffset) + u", " + base::ToText(EndOffset()) +
           u")]";
}

// Flags, states and origins are not compared, so tokens of different lexers can be equal.
bool operator==(const Token& left, const Token& right) {
    return left.Id() == right.Id() && left.startOffset == right.startOffset && left.length == right.length &&
           left.StartPosition() == right.StartPosition() && left.EndPosition() == right.EndPosition();
}

}  // namespace veltramond::text
