/*
 * Splits JSON text into tokens, one for each call of GetNextToken. ReadToken reads one character
 * and lets it decide which helper reads on; the helpers move the reader behind the token and
 * answer its id. The id Invalid means that nothing fits, and GetNextToken then puts the reader
 * back. Nothing is remembered between tokens, so a token depends only on the text from its start
 * on.
 */
#include "veltramond/languages/web/json/json_lexer.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/web/javascript/javascript_lexer.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::languages::json {
namespace {

using TokenId = javascript::JavaScriptTokenId;
using text::ITextBufferReader;

bool IsDigit(char16_t character) {
    return character >= u'0' && character <= u'9';
}

// Printable ASCII is settled without a call; only control characters and those above 0x7F are
// looked up.
bool IsBlank(char16_t character) {
    return character == u' ' || character == u'\n' || character == u'\t' ||
           (character > 0x7F || character < u' ' ? base::IsWhiteSpace(character) : false);
}

void SkipDigits(ITextBufferReader& reader) {
    while (IsDigit(reader.Peek())) reader.Read();
}

/// Reads a text behind its opening quote, and answers whether it is closed. It ends with its line, at the latest.
bool ReadThroughQuote(ITextBufferReader& reader, char16_t quote) {
    while (true) {
        char16_t next = reader.Peek();
        // A zero may be a character of the text, so it counts as the end only if the reader says
        // so too.
        if (next == u'\n' || (!next && reader.IsAtEnd())) return false;
        reader.Read();
        if (next == quote) return true;
        // Reads the escaped sign along, so that the \" in "a\"b" does not close the text. A line
        // end is left for the next round, which stops there.
        if (next == u'\\' && reader.Peek() != u'\n') reader.Read();
    }
}

int32_t ReadString(ITextBufferReader& reader) {
    if (!ReadThroughQuote(reader, u'"')) return TokenId::LiteralDoubleQuoteString;
    // Looks ahead for a colon, then goes back, so that the blanks become a token of their own. In
    // "id" : 100 the string ends at 4, the colon is found at 5, and the reader returns to 4.
    int32_t end = reader.Offset();
    while (IsBlank(reader.Peek())) reader.Read();
    bool isName = reader.Peek() == u':';
    reader.SetOffset(end);
    return isName ? TokenId::JsonPropertyNameDoubleQuoteString : TokenId::LiteralDoubleQuoteString;
}

int32_t ReadNumber(ITextBufferReader& reader, char16_t first) {
    if (first == u'-') {
        if (!IsDigit(reader.Peek())) return TokenId::Invalid;
        first = reader.Read();
    }
    // A leading zero stands alone: 012 gives the number 0 and then the number 12.
    if (first != u'0') SkipDigits(reader);
    // The point belongs to the number only with a digit behind it; otherwise it is left unread.
    if (reader.Peek() == u'.' && IsDigit(reader.Peek(2))) {
        reader.Read();
        SkipDigits(reader);
    }
    if (reader.Peek() == u'e' || reader.Peek() == u'E') {
        reader.Read();
        if (reader.Peek() == u'+' || reader.Peek() == u'-') reader.Read();
        SkipDigits(reader);
    }
    // Whole numbers get this id too: 100 and -1.5e+3 are the same kind of token.
    return TokenId::LiteralReal;
}

int32_t ReadWord(ITextBufferReader& reader, char16_t first) {
    constexpr size_t LongestKeyword = 5;
    std::u16string word(1, first);
    for (char16_t next = reader.Peek(); base::IsLetterOrDigit(next) || next == u'_' || next == u'$'; next = reader.Peek()) {
        reader.Read();
        // Keeps up to six characters, one more than "false" has. That tells "falsey" from "false",
        // while a long word is read to its end without being stored.
        if (word.size() <= LongestKeyword) word += next;
    }
    return word == u"false"  ? TokenId::KeywordFalse
           : word == u"null" ? TokenId::KeywordNull
           : word == u"true" ? TokenId::KeywordTrue
                             : TokenId::Identifier;
}

int32_t ReadComment(ITextBufferReader& reader) {
    if (reader.Peek() == u'/') {
        while (!reader.IsAtEnd() && reader.Peek() != u'\n') reader.Read();
        return TokenId::CommentSingleLine;
    }
    if (reader.Peek() != u'*') return TokenId::Invalid;
    reader.Read();
    while (!reader.IsAtEnd()) {
        if (reader.Read() != u'*' || reader.Peek() != u'/') continue;
        reader.Read();
        break;
    }
    return TokenId::CommentMultiLine;
}

int32_t ReadToken(ITextBufferReader& reader) {
    char16_t first = reader.Read();
    switch (first) {
        case u'{':
            return TokenId::OpenCurlyBrace;
        case u'}':
            return TokenId::CloseCurlyBrace;
        case u'[':
            return TokenId::OpenSquareBrace;
        case u']':
            return TokenId::CloseSquareBrace;
        case u',':
            return TokenId::Comma;
        case u':':
            return TokenId::Colon;
        case u'"':
            return ReadString(reader);
        case u'\'':
            // Whether the quote is closed makes no difference here, and no colon is looked for:
            // single quotes never make a property name.
            ReadThroughQuote(reader, first);
            return TokenId::LiteralSingleQuoteString;
        case u'/':
            return ReadComment(reader);
    }
    if (IsBlank(first)) {
        while (IsBlank(reader.Peek())) reader.Read();
        return TokenId::Whitespace;
    }
    if (first == u'-' || IsDigit(first)) return ReadNumber(reader, first);
    return base::IsLetter(first) ? ReadWord(reader, first) : TokenId::Invalid;
}

}  // namespace

JsonLexer::JsonLexer() {
    SetKey(u"JSON");
    SetTokenIdProvider(base::Make<TokenId>());
    SetLexicalStateIdProvider(base::Make<javascript::JavaScriptLexicalStateId>());
    auto state = base::Make<text::ProgrammaticLexicalState>(javascript::JavaScriptLexicalStateId::Default, u"Default");
    LexicalStates().Add(state);
    SetDefaultLexicalState(state);
}

text::MergableLexerResult JsonLexer::GetNextToken(ITextBufferReader& reader, const text::LexicalState& state) const {
    int32_t start = reader.Offset();
    int32_t id = ReadToken(reader);
    if (id != TokenId::Invalid) return {text::MatchType::ExactMatch, {state, id}};
    // A failed try may have read characters, such as the minus of "-x"; going back leaves the text
    // as it was found.
    reader.SetOffset(start);
    return {};
}

}  // namespace veltramond::languages::json
