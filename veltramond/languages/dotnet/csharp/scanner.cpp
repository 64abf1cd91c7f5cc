/*
 * Splits C# text into tokens, one for each call, with no state but the place of the reader.
 * ReadToken takes the first character and chooses by it between words, blanks, numbers, escapes
 * and signs; the functions behind it mostly start with that character read already, and step back
 * where they need it again. Quotes, comments and prefixed texts are reached through the signs.
 * What is left open still becomes a token, which ends with its line or with the document,
 * depending on its kind. IsClosed tells later whether the closing quote was there.
 */
#include "veltramond/languages/dotnet/csharp/scanner.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/languages/shared/scanning.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <initializer_list>
#include <string>
#include <utility>

namespace veltramond::languages::csharp {
namespace {

using namespace dotnet;
using text::ITextBufferReader;
using TokenId = CSharpTokenId;

// The size of the buffer in ReadWord, so a longer keyword in the table would be read as a name
// until this grows.
constexpr size_t LongestKeyword = 10;

// Counts without moving the reader. Peek(1) is the character right behind it, hence the one added
// to the count.
int32_t CountNext(ITextBufferReader& reader, char16_t character) {
    int32_t count = 0;
    while (reader.Peek(count + 1) == character) ++count;
    return count;
}

// A negative count goes back, which ReadString and ReadToken use to return to a character they
// have read.
void Skip(ITextBufferReader& reader, int32_t count) {
    reader.SetOffset(reader.Offset() + count);
}

void SkipLine(ITextBufferReader& reader) {
    while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) reader.Read();
}

// Words

/// Reads an escape from its backslash on, if it stands for such a character.
bool ReadUnicodeEscape(ITextBufferReader& reader, bool (*isPartOfName)(char16_t character)) {
    // Kept so that a refused escape leaves the reader at its backslash, where the callers go on.
    int32_t start = reader.Offset();
    reader.Read();
    char16_t letter = reader.Read();
    int32_t digitCount = letter == u'u' ? 4 : letter == u'U' ? 8 : 0;
    uint64_t value = 0;
    for (; digitCount > 0 && IsHexDigit(reader.Peek()); --digitCount) {
        char16_t digit = reader.Read();
        value = value * 16 + (IsDecimalDigit(digit) ? digit - u'0' : (digit | 0x20) - u'a' + 10);
    }
    // A value above 0xFFFF does not fit into one char16_t, and the cast would cut it to a
    // different character.
    if (value <= 0xFFFF && isPartOfName(char16_t(value))) return true;
    reader.SetOffset(start);
    return false;
}

void ReadNamePart(ITextBufferReader& reader) {
    while (true) {
        char16_t next = reader.Peek();
        if (IsIdentifierPartCharacter(next)) {
            reader.Read();
        } else if (next != u'\\' || !ReadUnicodeEscape(reader, IsIdentifierPartCharacter)) {
            // A backslash that begins no fitting escape is left for the next token.
            return;
        }
    }
}

/// Reads on behind the first letter. A name that has other signs than small letters is no keyword.
int32_t ReadWord(ITextBufferReader& reader, char16_t first) {
    // Letters beyond the buffer are counted but not stored. The length therefore shows that the
    // word is too long, and the view made below never reaches past the array.
    char16_t word[LongestKeyword] = {first};
    size_t length = 1;
    if (first < u'a' || first > u'z') {
        ReadNamePart(reader);
        return TokenId::Identifier;
    }
    for (char16_t next = reader.Peek(); next >= u'a' && next <= u'z'; next = reader.Peek()) {
        if (length < LongestKeyword) word[length] = next;
        ++length;
        reader.Read();
    }
    // If ReadNamePart gets any further, the word has a capital, a digit, an underscore or an
    // escape in it. `int32` stops here behind `int`, then moves on by two and is a name.
    int32_t end = reader.Offset();
    ReadNamePart(reader);
    bool mayBeKeyword = reader.Offset() == end && length >= 2 && length <= LongestKeyword;
    return mayBeKeyword ? FindKeyword({word, length}) : int32_t(TokenId::Identifier);
}

// Numbers

int32_t ReadNumber(ITextBufferReader& reader, char16_t first) {
    int32_t id = TokenId::LiteralDecimalInteger;
    // These two forms come before the decimal one, and skip its suffixes: in `0x1F` and `0x1D` the
    // last letter is a digit.
    if (first == u'0' && ReadIfLetter(reader, u'x')) {
        id = TokenId::LiteralHexadecimalInteger;
        ReadDigits(reader, first, IsHexDigit);
    } else if (first == u'0' && ReadIfLetter(reader, u'b')) {
        id = TokenId::LiteralBinaryInteger;
        ReadDigits(reader, first, IsBinaryDigit);
    } else {
        if (first != u'.') ReadDigits(reader, first, IsDecimalDigit);
        // A dot belongs to the number only with a digit behind it. `1.5` is one token, while
        // `1.ToString` and `1..2` leave the dots to the next one.
        bool hasFraction = first == u'.' || (reader.Peek() == u'.' && IsDecimalDigit(reader.Peek(2)));
        if (hasFraction) {
            // The dot is still ahead, unless the number began with it.
            if (first != u'.') reader.Read();
            ReadDigits(reader, u'.', IsDecimalDigit);
            id = TokenId::LiteralReal;
        }
        if (ReadIfLetter(reader, u'e')) {
            char16_t sign = reader.Peek();
            if (sign == u'+' || sign == u'-') reader.Read();
            ReadDigits(reader, u'e', IsDecimalDigit);
            id = TokenId::LiteralReal;
        }
        bool hasSuffix = ReadIfLetter(reader, u'f') || ReadIfLetter(reader, u'd') || ReadIfLetter(reader, u'm');
        if (hasSuffix) return TokenId::LiteralReal;
        // Real numbers take no `u` or `l`, so these are looked for behind integers only.
        if (id == TokenId::LiteralReal) return id;
    }
    // Either letter may come first, but each counts once: `10LL` ends behind the first `L`, and
    // the second becomes a name.
    if (ReadIfLetter(reader, u'u')) {
        ReadIfLetter(reader, u'l');
    } else if (ReadIfLetter(reader, u'l')) {
        ReadIfLetter(reader, u'u');
    }
    return id;
}

// Texts, behind their first quote

/// Up to the quote, or to the end of the line.
void ReadQuoted(ITextBufferReader& reader, char16_t quote) {
    while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) {
        char16_t character = reader.Read();
        if (character == quote) return;
        // The character behind a backslash is passed unseen, so `\"` closes nothing. A line end is
        // not passed, as an open text has to stop before it.
        if (character == u'\\' && !IsLineTerminator(reader.Peek())) reader.Read();
    }
}

/// Three quotes or more end with as many. Where a text begins on their line, it ends there, too.
void ReadRawString(ITextBufferReader& reader) {
    // The reader must stand at the first quote, since the number of quotes here decides what ends
    // the text.
    int32_t quoteCount = CountNext(reader, u'"');
    Skip(reader, quoteCount);
    bool isOneLine = !reader.IsWhitespaceOnlyAfterOnLine();
    while (!reader.IsAtEnd() && !(isOneLine && IsLineTerminator(reader.Peek()))) {
        // Quotes in a row are taken together. In `"""a "b" c"""` the counts within are 1, 1 and 3,
        // and only the last reaches the three from the start. Other characters count 0 and are
        // passed one by one.
        int32_t count = CountNext(reader, u'"');
        Skip(reader, std::max(count, 1));
        if (count >= quoteCount) return;
    }
}

void ReadVerbatimString(ITextBufferReader& reader) {
    // Two quotes stand for one and do not end the text. A backslash means nothing here, so `@"b\"`
    // is complete, and line ends are passed.
    while (!reader.IsAtEnd())
        if (reader.Read() == u'"' && !ReadIf(reader, u'"')) return;
}

/// `"text"u8`
void ReadEncodingSuffix(ITextBufferReader& reader) {
    // The third character is checked so that `u8` is not torn from a longer name such as `u8x`.
    if ((reader.Peek() | 0x20) == u'u' && reader.Peek(2) == u'8' && !IsIdentifierPartCharacter(reader.Peek(3)))
        Skip(reader, 2);
}

int32_t ReadString(ITextBufferReader& reader) {
    int32_t id = TokenId::LiteralString;
    // One quote is read already, so two more make three. In `""` only one follows, and ReadQuoted
    // takes it as the end of an empty text.
    if (reader.Peek() == u'"' && reader.Peek(2) == u'"') {
        id = TokenId::LiteralVerbatimString;
        // Back to the first quote, because ReadRawString counts them itself.
        Skip(reader, -1);
        ReadRawString(reader);
    } else {
        ReadQuoted(reader, u'"');
    }
    ReadEncodingSuffix(reader);
    return id;
}

int32_t ReadAtSign(ITextBufferReader& reader) {
    if (ReadIf(reader, u'"')) {
        ReadVerbatimString(reader);
        ReadEncodingSuffix(reader);
        return TokenId::LiteralVerbatimString;
    }
    if (!IsIdentifierStartCharacter(reader.Peek()) && reader.Peek() != u'\\') return TokenId::Invalid;
    // No keyword is looked up behind the sign, which makes `@class` a name.
    ReadNamePart(reader);
    return TokenId::Identifier;
}

/// The lexer has states for texts with code. Those with still more signs before them are one token.
int32_t ReadDollarSign(ITextBufferReader& reader) {
    // The first sign is read already. For `$$"""` the count is 1, and the quotes are expected at
    // 2, 3 and 4.
    int32_t count = CountNext(reader, u'$');
    bool isText = reader.Peek(count + 1) == u'"' && reader.Peek(count + 2) == u'"' && reader.Peek(count + 3) == u'"';
    // Nothing has been skipped yet, so the next token begins right behind the first sign.
    if (!isText) return TokenId::Invalid;
    Skip(reader, count);
    ReadRawString(reader);
    return TokenId::LiteralInterpolatedVerbatimString;
}

// Signs

int32_t ReadSlash(ITextBufferReader& reader) {
    if (reader.Peek() == u'/') {
        // The line end stays for a token of its own.
        SkipLine(reader);
        return TokenId::CommentSingleLine;
    }
    if (ReadIf(reader, u'*')) {
        while (!reader.IsAtEnd())
            if (reader.Read() == u'*' && ReadIf(reader, u'/')) break;
        return TokenId::CommentMultiLine;
    }
    return ReadIf(reader, u'=') ? TokenId::OperatorDivisionAssignment : TokenId::OperatorDivision;
}

int32_t ReadSign(ITextBufferReader& reader, char16_t first) {
    switch (first) {
        case u'{':
            return TokenId::OpenCurlyBrace;
        case u'}':
            return TokenId::CloseCurlyBrace;
        case u'[':
            return TokenId::OpenSquareBrace;
        case u']':
            return TokenId::CloseSquareBrace;
        case u'(':
            return TokenId::OpenParenthesis;
        case u')':
            return TokenId::CloseParenthesis;
        case u',':
            return TokenId::Comma;
        case u';':
            return TokenId::SemiColon;
        case u'~':
            return TokenId::OperatorOnesComplement;
        case u'.':
            return ReadLongerSign(reader, {{u'.', TokenId::OperatorRange}}, TokenId::Dot);
        case u':':
            return ReadLongerSign(reader, {{u':', TokenId::NamespaceAliasQualifier}}, TokenId::Colon);
        case u'?':
            // A single question mark stays alone, so in `a?.b` the dot is the next token.
            if (!ReadIf(reader, u'?')) return TokenId::QuestionMark;
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorNullCoalescingAssignment}},
                                  TokenId::OperatorNullCoalescing);
        case u'=':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorEquality}, {u'>', TokenId::Lambda}},
                                  TokenId::OperatorAssignment);
        case u'+':
            return ReadLongerSign(reader, {{u'+', TokenId::OperatorIncrement}, {u'=', TokenId::OperatorAdditionAssignment}},
                                  TokenId::OperatorAddition);
        case u'-':
            return ReadLongerSign(reader,
                                  {{u'-', TokenId::OperatorDecrement},
                                   {u'=', TokenId::OperatorSubtractionAssignment},
                                   {u'>', TokenId::OperatorPointerDereference}},
                                  TokenId::OperatorSubtraction);
        case u'*':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorMultiplicationAssignment}},
                                  TokenId::OperatorMultiplication);
        case u'/':
            return ReadSlash(reader);
        case u'%':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorModulusAssignment}}, TokenId::OperatorModulus);
        case u'&':
            return ReadLongerSign(reader,
                                  {{u'&', TokenId::OperatorConditionalAnd}, {u'=', TokenId::OperatorBitwiseAndAssignment}},
                                  TokenId::OperatorBitwiseAnd);
        case u'|':
            return ReadLongerSign(reader,
                                  {{u'|', TokenId::OperatorConditionalOr}, {u'=', TokenId::OperatorBitwiseOrAssignment}},
                                  TokenId::OperatorBitwiseOr);
        case u'^':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorExclusiveOrAssignment}}, TokenId::OperatorExclusiveOr);
        case u'!':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorInequality}}, TokenId::OperatorNegation);
        case u'<':
            // Unlike `>`, two of these are one token, so GoToOpening does not count a shift as an
            // open list.
            if (ReadIf(reader, u'<'))
                return ReadLongerSign(reader, {{u'=', TokenId::OperatorLeftShiftAssignment}}, TokenId::OperatorLeftShift);
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorLessThanOrEqual}}, TokenId::OperatorLessThan);
        case u'>':
            // Two of them may close two lists of types.
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorGreaterThanOrEqual}}, TokenId::OperatorGreaterThan);
        case u'"':
            return ReadString(reader);
        case u'\'':
            ReadQuoted(reader, first);
            return TokenId::LiteralCharacter;
        case u'@':
            return ReadAtSign(reader);
        case u'$':
            return ReadDollarSign(reader);
        default:
            return TokenId::Invalid;
    }
}

}  // namespace

int32_t FindKeyword(std::u16string_view word) {
    // Built at the first call and shared by all later ones. The second argument of Find below is
    // the answer for a word that is not in the table.
    static const KeywordTable keywords(TokenId(), TokenId::IsKeywordClassificationType,
                                       KeywordTable::Spelling::SmallLetters);
    return keywords.Find(word, TokenId::Identifier);
}

int32_t ReadToken(ITextBufferReader& reader) {
    char16_t first = reader.Read();
    if (IsIdentifierStartCharacter(first)) return ReadWord(reader, first);
    // Has to come before white space, which would otherwise take the line end in and hide it from
    // those who go by lines.
    if (IsLineTerminator(first)) return TokenId::LineTerminator;
    if (base::IsWhiteSpace(first) || first == ByteOrderMark) {
        while (base::IsWhiteSpace(reader.Peek()) && !IsLineTerminator(reader.Peek())) reader.Read();
        return TokenId::Whitespace;
    }
    // Also before the signs, or `.5` would become a dot and an integer.
    if (IsDecimalDigit(first) || (first == u'.' && IsDecimalDigit(reader.Peek()))) return ReadNumber(reader, first);
    if (first == u'\\') {
        // ReadUnicodeEscape starts at the backslash. If it refuses, it returns there, and the Read
        // further down passes the backslash, so the reader still moves on.
        Skip(reader, -1);
        if (ReadUnicodeEscape(reader, IsIdentifierStartCharacter)) {
            ReadNamePart(reader);
            return TokenId::Identifier;
        }
        reader.Read();
        return TokenId::Invalid;
    }
    return ReadSign(reader, first);
}

bool IsClosed(std::u16string_view literal) {
    // Takes off the suffix `u8`, so that the closing quote is the last character.
    if (literal.ends_with(u"8") && literal.size() > 2) literal.remove_suffix(2);
    // A single quote is its own front and back, hence the check of the size.
    if (literal.size() < 2 || literal.front() != literal.back()) return false;
    // An odd number of backslashes takes the quote with it.
    literal.remove_suffix(1);
    // In `"a\"`, one backslash is left at the end behind `a`: 3 - 1 - 1 is 1, which is odd, so the
    // text is open. In `"a\\"` there are two, and it is closed. The opening quote is still there,
    // so the search finds something even if only backslashes follow it.
    size_t last = literal.find_last_not_of(u'\\');
    return (literal.size() - 1 - last) % 2 == 0;
}

}  // namespace veltramond::languages::csharp
