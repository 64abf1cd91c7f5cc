/*
 * Cuts a script into tokens, looking only at the characters ahead. ReadToken takes one character,
 * and its class decides whether a word, a number, white space or a sign is read. What depends on
 * the code before it is left to the caller: a slash is read as division or a comment, and a back
 * quote as one character, while ReadRegularExpression and ReadTemplatePart read on where the
 * caller knows better. The position of the reader is the only state, and each function leaves it
 * behind what it has read.
 */
#include "veltramond/languages/web/javascript/scanner.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/shared/scanning.h"
#include "veltramond/languages/web/javascript/token_ids.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <array>
#include <string>
#include <string_view>

namespace veltramond::languages::javascript {
namespace {

using text::ITextBufferReader;
using TokenId = JavaScriptTokenId;

// As long as "instanceof". ReadWord keeps no more characters than this, so a longer keyword would
// not be found.
constexpr size_t LongestKeyword = 10;

// The order counts: from Digit on, a character may go on a name, and only a Letter may begin one.
enum CharacterClass : uint8_t { Other, Blank, Digit, Letter };

constexpr auto AsciiClasses = [] {
    std::array<CharacterClass, 128> classes{};
    for (char16_t unit = 0; unit < 128; ++unit) {
        bool isLetter = (unit >= u'a' && unit <= u'z') || (unit >= u'A' && unit <= u'Z') || unit == u'_' || unit == u'$';
        // From tab to carriage return, this takes in the line feed, which ReadToken treats apart.
        bool isBlank = unit == u' ' || (unit >= u'\t' && unit <= u'\r');
        classes[unit] = isLetter ? Letter : isBlank ? Blank : unit >= u'0' && unit <= u'9' ? Digit : Other;
    }
    return classes;
}();

CharacterClass ClassOf(char16_t unit) {
    constexpr char16_t ByteOrderMark = 0xFEFF, Joiner = 0x200D, NonJoiner = 0x200C;
    if (unit < 128) return AsciiClasses[unit];
    // Letters beyond the first plane come in two parts.
    bool isLetter = base::IsLetter(unit) || base::CategoryOf(unit) == base::UnicodeCategory::LetterNumber;
    if (isLetter || (unit >= 0xD800 && unit < 0xE000)) return Letter;
    if (base::IsWhiteSpace(unit) || unit == ByteOrderMark) return Blank;
    // Joiners may stand within a name, but not at its start.
    if (unit == Joiner || unit == NonJoiner || base::IsDigit(unit)) return Digit;
    // Whatever is neither a letter nor in the ranges of signs goes on a name. The combining accent
    // U+0301 is not below 0x300, so it is a Digit and stays with the letter before it. The
    // ellipsis U+2026 lies in the second range and is Other.
    bool isSign = unit < 0x300 || (unit >= 0x2010 && unit < 0x2C00) || (unit >= 0x3000 && unit < 0x3020);
    return isSign ? Other : Digit;
}

int32_t FindKeyword(std::u16string_view word) {
    // Built at the first call and then shared. A word that is not in it comes back as an
    // Identifier.
    static const KeywordTable keywords(TokenId(), TokenId::IsKeywordClassificationType,
                                       KeywordTable::Spelling::SmallLetters);
    return keywords.Find(word, TokenId::Identifier);
}

bool IsHexadecimalDigit(char16_t unit) {
    // Setting this bit turns "A" (0x41) into "a" (0x61), so one range covers both cases.
    char16_t letter = unit | 0x20;
    return (unit >= u'0' && unit <= u'9') || (letter >= u'a' && letter <= u'f');
}

/// Behind a backslash: "u0041" or "u{1F600}".
bool ReadUnicodeEscape(ITextBufferReader& reader) {
    if (reader.Peek() != u'u') return false;
    reader.Read();
    bool isBraced = ReadIf(reader, u'{');
    // Takes up to four digits, or any number of them in braces. Fewer than four are accepted as
    // well.
    for (int i = 0; (isBraced || i < 4) && IsHexadecimalDigit(reader.Peek()); ++i) reader.Read();
    return !isBraced || ReadIf(reader, u'}');
}

void ReadNamePart(ITextBufferReader& reader) {
    while (true) {
        char16_t next = reader.Peek();
        if (next && ClassOf(next) >= Digit) {
            reader.Read();
        } else if (next == u'\\' && reader.Peek(2) == u'u') {
            // The answer of ReadUnicodeEscape does not matter here: a broken escape stays in the
            // name. The backslash and the "u" are read in any case, so the loop moves on.
            reader.Read();
            ReadUnicodeEscape(reader);
        } else {
            return;
        }
    }
}

// Plain ASCII words take the short way through the table. The characters are collected only to
// look for a keyword.
int32_t ReadWord(ITextBufferReader& reader, char16_t first) {
    char16_t word[LongestKeyword];
    word[0] = first;
    size_t length = 1;
    while (true) {
        char16_t next = reader.Peek();
        if (next >= 128 || next == u'\\') {
            int32_t start = reader.Offset();
            ReadNamePart(reader);
            // A word with an escape or a letter beyond ASCII is a name, never a keyword. If
            // nothing was read, as when a no-break space follows "if", the word simply ends there
            // and may still be a keyword.
            if (reader.Offset() > start) return TokenId::Identifier;
            break;
        }
        if (AsciiClasses[next] < Digit) break;
        reader.Read();
        // The length counts on when the buffer is full: "constructor" comes to 11, which rules out
        // a keyword below.
        if (length < LongestKeyword) word[length] = next;
        ++length;
    }
    // Spares most names the search, such as those with a capital letter or only one character.
    bool mayBeKeyword = length >= 2 && length <= LongestKeyword && first >= u'a' && first <= u'y';
    return mayBeKeyword ? FindKeyword({word, length}) : int32_t(TokenId::Identifier);
}

void SkipDigits(ITextBufferReader& reader) {
    while ((reader.Peek() >= u'0' && reader.Peek() <= u'9') || reader.Peek() == u'_') reader.Read();
}

int32_t ReadNumber(ITextBufferReader& reader, char16_t first) {
    // The bit makes "0X" the same as "0x". Without a leading zero there is no kind.
    char16_t kind = first == u'0' ? char16_t(reader.Peek() | 0x20) : u'\0';
    if (kind == u'x' || kind == u'o' || kind == u'b') {
        // Digits are not measured against the kind, so "0b19" is one token.
        reader.Read();
        while (IsHexadecimalDigit(reader.Peek()) || reader.Peek() == u'_') reader.Read();
        ReadIf(reader, u'n');
        return kind == u'x' ? TokenId::LiteralHexadecimalInteger : TokenId::LiteralDecimalInteger;
    }
    SkipDigits(reader);
    if (first != u'.' && ReadIf(reader, u'n')) return TokenId::LiteralDecimalInteger;
    int32_t id = first == u'.' ? TokenId::LiteralReal : TokenId::LiteralDecimalInteger;
    // Takes one dot only: "1..x" gives the number "1.", a dot and a name.
    if (first != u'.' && ReadIf(reader, u'.')) {
        id = TokenId::LiteralReal;
        SkipDigits(reader);
    }
    if ((reader.Peek() | 0x20) != u'e') return id;
    // Signs and digits behind the "e" are optional, and the number is a real one in any case, as
    // in "1e5" or "1e+5".
    reader.Read();
    if (reader.Peek() == u'+' || reader.Peek() == u'-') reader.Read();
    SkipDigits(reader);
    return TokenId::LiteralReal;
}

int32_t ReadString(ITextBufferReader& reader, char16_t quote) {
    // A string without an end stops before the line end, which stays a token of its own. The id
    // does not tell whether the closing quote was found.
    while (!reader.IsAtEnd() && reader.Peek() != u'\n') {
        char16_t next = reader.Read();
        if (next == quote) break;
        // The character behind a backslash is read unseen, so an escaped quote does not end the
        // string, and an escaped line end carries it on to the next line.
        if (next == u'\\') reader.Read();
    }
    return quote == u'"' ? TokenId::LiteralDoubleQuoteString : TokenId::LiteralSingleQuoteString;
}

int32_t ReadLineComment(ITextBufferReader& reader) {
    while (!reader.IsAtEnd() && reader.Peek() != u'\n') reader.Read();
    return TokenId::CommentSingleLine;
}

int32_t ReadSlash(ITextBufferReader& reader) {
    if (reader.Peek() == u'/') return ReadLineComment(reader);
    if (ReadIf(reader, u'=')) return TokenId::OperatorDivisionAssignment;
    if (!ReadIf(reader, u'*')) return TokenId::OperatorDivision;
    while (!reader.IsAtEnd())
        if (reader.Read() == u'*' && ReadIf(reader, u'/')) break;
    return TokenId::CommentMultiLine;
}

/// "<!--" and, at the start of a line, "-->" begin comments in scripts.
int32_t ReadLess(ITextBufferReader& reader) {
    if (reader.Peek() == u'!' && reader.Peek(2) == u'-' && reader.Peek(3) == u'-') return ReadLineComment(reader);
    if (ReadIf(reader, u'<'))
        return ReadIf(reader, u'=') ? TokenId::OperatorLeftShiftAssignment : TokenId::OperatorLeftShift;
    return ReadIf(reader, u'=') ? TokenId::OperatorLessThanOrEqual : TokenId::OperatorLessThan;
}

int32_t ReadMinus(ITextBufferReader& reader) {
    if (ReadIf(reader, u'=')) return TokenId::OperatorSubtractionAssignment;
    if (!ReadIf(reader, u'-')) return TokenId::OperatorSubtraction;
    if (reader.Peek() != u'>') return TokenId::OperatorDecrement;
    // Goes back before "--" to ask whether only white space precedes it on the line, and then
    // returns. In "a-->b" it does not, so "--" and ">" are two tokens.
    reader.SetOffset(reader.Offset() - 2);
    bool isFirst = reader.IsWhitespaceOnlyBeforeOnLine();
    reader.SetOffset(reader.Offset() + 2);
    return isFirst ? ReadLineComment(reader) : int32_t(TokenId::OperatorDecrement);
}

// Takes the longest operator that fits, one character at a time, so ">>>=" is a single token.
int32_t ReadGreater(ITextBufferReader& reader) {
    if (ReadIf(reader, u'=')) return TokenId::OperatorGreaterThanOrEqual;
    if (!ReadIf(reader, u'>')) return TokenId::OperatorGreaterThan;
    if (ReadIf(reader, u'=')) return TokenId::OperatorRightShiftAssignment;
    if (!ReadIf(reader, u'>')) return TokenId::OperatorRightShift;
    return ReadIf(reader, u'=') ? TokenId::OperatorZeroFillRightShiftAssignment : TokenId::OperatorZeroFillRightShift;
}

/// An operator that may be doubled, and may have "=" behind it.
int32_t ReadDoubled(ITextBufferReader& reader, char16_t sign, int32_t single, int32_t assignment, int32_t doubled,
                    int32_t doubledAssignment) {
    if (ReadIf(reader, u'=')) return assignment;
    if (!ReadIf(reader, sign)) return single;
    return ReadIf(reader, u'=') ? doubledAssignment : doubled;
}

int32_t ReadSign(ITextBufferReader& reader, char16_t first) {
    auto withEquals = [&](int32_t id, int32_t assignment) { return ReadIf(reader, u'=') ? assignment : id; };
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
        case u':':
            return TokenId::Colon;
        case u';':
            return TokenId::SemiColon;
        case u'~':
            return TokenId::OperatorOnesComplement;
        case u'"':
        case u'\'':
            return ReadString(reader, first);
        case u'`':
            // Only the back quote itself. What follows is read by ReadTemplatePart.
            return TokenId::LiteralTemplateText;
        case u'/':
            return ReadSlash(reader);
        case u'<':
            return ReadLess(reader);
        case u'>':
            return ReadGreater(reader);
        case u'-':
            return ReadMinus(reader);
        case u'.':
            if (reader.Peek() >= u'0' && reader.Peek() <= u'9') return ReadNumber(reader, first);
            // Two dots alone are two tokens. The first one is read already, so a spread needs two
            // more.
            if (reader.Peek() != u'.' || reader.Peek(2) != u'.') return TokenId::Dot;
            reader.SetOffset(reader.Offset() + 2);
            return TokenId::OperatorSpread;
        case u'?':
            // In "a?.5:b" a digit follows the dot, so the question mark stands alone and ".5" is a
            // number.
            if (reader.Peek() == u'.' && !(reader.Peek(2) >= u'0' && reader.Peek(2) <= u'9')) {
                reader.Read();
                return TokenId::OperatorOptionalChaining;
            }
            if (!ReadIf(reader, u'?')) return TokenId::QuestionMark;
            return withEquals(TokenId::OperatorNullCoalescing, TokenId::OperatorNullCoalescingAssignment);
        case u'=':
            if (ReadIf(reader, u'>')) return TokenId::OperatorArrow;
            if (!ReadIf(reader, u'=')) return TokenId::OperatorAssignment;
            return withEquals(TokenId::OperatorEquality, TokenId::OperatorStrictEquality);
        case u'!':
            if (!ReadIf(reader, u'=')) return TokenId::OperatorNegation;
            return withEquals(TokenId::OperatorInequality, TokenId::OperatorStrictInequality);
        case u'+':
            if (ReadIf(reader, u'+')) return TokenId::OperatorIncrement;
            return withEquals(TokenId::OperatorAddition, TokenId::OperatorAdditionAssignment);
        case u'%':
            return withEquals(TokenId::OperatorModulus, TokenId::OperatorModulusAssignment);
        case u'^':
            return withEquals(TokenId::OperatorExclusiveOr, TokenId::OperatorExclusiveOrAssignment);
        case u'*':
            return ReadDoubled(reader, first, TokenId::OperatorMultiplication, TokenId::OperatorMultiplicationAssignment,
                               TokenId::OperatorExponentiation, TokenId::OperatorExponentiationAssignment);
        case u'&':
            return ReadDoubled(reader, first, TokenId::OperatorBitwiseAnd, TokenId::OperatorBitwiseAndAssignment,
                               TokenId::OperatorConditionalAnd, TokenId::OperatorConditionalAndAssignment);
        case u'|':
            return ReadDoubled(reader, first, TokenId::OperatorBitwiseOr, TokenId::OperatorBitwiseOrAssignment,
                               TokenId::OperatorConditionalOr, TokenId::OperatorConditionalOrAssignment);
        case u'\\':
            // Strings deal with their own line ends, so this is a backslash in the code outside of
            // them.
            if (ReadIf(reader, u'\n')) return TokenId::LineContinuation;
            if (!ReadUnicodeEscape(reader)) return TokenId::Backslash;
            ReadNamePart(reader);
            return TokenId::Identifier;
        case u'#':
            // The offset is 1 behind the first character of the text, the only place where "#!"
            // begins a comment.
            if (reader.Peek() == u'!' && reader.Offset() == 1) return ReadLineComment(reader);
            if (!IsIdentifierStartCharacter(reader.Peek()) && reader.Peek() != u'\\') return TokenId::Invalid;
            ReadNamePart(reader);
            return TokenId::PrivateName;
    }
    // A character that means nothing becomes a token of its own, so the scan goes on behind it.
    return TokenId::Invalid;
}

}  // namespace

bool IsIdentifierStartCharacter(char16_t character) {
    return character && ClassOf(character) == Letter;
}

bool IsIdentifierPartCharacter(char16_t character) {
    return character && ClassOf(character) >= Digit;
}

int32_t ReadToken(ITextBufferReader& reader) {
    char16_t first = reader.Read();
    switch (ClassOf(first)) {
        case Letter:
            return ReadWord(reader, first);
        case Digit:
            // This class also holds characters that only go on a name, and digits beyond ASCII.
            // None of them begins a number.
            return first < 128 ? ReadNumber(reader, first) : int32_t(TokenId::Invalid);
        case Blank:
            // A run of blanks stops before a line feed, which is always a token of its own. It
            // also stops behind a character from U+2028 on, so a line or paragraph separator is
            // the last one in its token.
            if (first == u'\n') return TokenId::LineTerminator;
            while (first < 0x2028 && reader.Peek() != u'\n' && ClassOf(reader.Peek()) == Blank) first = reader.Read();
            return TokenId::Whitespace;
        case Other:
            break;
    }
    return ReadSign(reader, first);
}

// Expects the reader behind the opening slash, as the first slash that it meets outside of
// brackets is taken for the closing one.
int32_t ReadRegularExpression(ITextBufferReader& reader) {
    bool isInBrackets = false;
    while (!reader.IsAtEnd() && reader.Peek() != u'\n') {
        char16_t next = reader.Read();
        // An escaped slash or bracket is skipped without being looked at. The line end is not, as
        // no expression goes beyond it.
        if (next == u'\\' && reader.Peek() != u'\n') reader.Read();
        if (next == u'[') isInBrackets = true;
        if (next == u']') isInBrackets = false;
        // In "/[/]/" the slash in the middle is part of the brackets, and the last one ends the
        // expression.
        if (next != u'/' || isInBrackets) continue;
        // The flags behind the slash are read like the rest of a name.
        ReadNamePart(reader);
        break;
    }
    return TokenId::LiteralRegularExpression;
}

// Gives one piece at a time: a back quote, the start of code, or the text up to either of them. At
// the end of the script nothing is read, so a caller that loops has to look for the end itself.
int32_t ReadTemplatePart(ITextBufferReader& reader) {
    if (ReadIf(reader, u'`')) return TokenId::LiteralTemplateText;
    if (reader.Peek() == u'$' && reader.Peek(2) == u'{') {
        reader.SetOffset(reader.Offset() + 2);
        return TokenId::TemplateCodeStart;
    }
    while (!reader.IsAtEnd()) {
        char16_t next = reader.Peek();
        if (next == u'`' || (next == u'$' && reader.Peek(2) == u'{')) break;
        reader.Read();
        // An escaped back quote or dollar sign stays in the text. A dollar sign without a brace
        // does so, too.
        if (next == u'\\') reader.Read();
    }
    return TokenId::LiteralTemplateText;
}

}  // namespace veltramond::languages::javascript
