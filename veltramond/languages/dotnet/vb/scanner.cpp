/*
 * Splits VB source into tokens, one for each call of `ReadToken`. That reads one character, which
 * picks the helper that goes on: for words, line ends, blanks, numbers or signs, tested in this
 * order. Helpers that take `first` expect it to be consumed already; they peek ahead and leave the
 * reader behind what they accept. Between calls nothing is kept but keyword tables, which are
 * built once. Where a sign has several meanings, as "&" and "#" do, the characters beside it
 * decide.
 */
#include "veltramond/languages/dotnet/vb/scanner.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/languages/dotnet/vb/open_texts.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/languages/shared/scanning.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <initializer_list>
#include <string>
#include <utility>

namespace veltramond::languages::vb {
namespace {

using namespace dotnet;
using text::ITextBufferReader;
using TokenId = VBTokenId;

// Size of the buffer in `ReadWord`. A longer word is an Identifier without a lookup, so a longer
// keyword in the table would need a higher value here.
constexpr size_t LongestKeyword = 15;

// `count` may be negative: `ReadWord` goes back by one to see what stands before a "_".
void Skip(ITextBufferReader& reader, int32_t count) {
    reader.SetOffset(reader.Offset() + count);
}

void SkipLine(ITextBufferReader& reader) {
    while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) reader.Read();
}

// Leaves out line ends, so that loops over blanks stay on their line and the line end becomes a
// token of its own.
bool IsBlank(char16_t character) {
    return base::IsWhiteSpace(character) && !IsLineTerminator(character);
}

// Words

/// The sign behind a name that tells its type. "!" and "&" may also begin what follows.
bool ReadTypeCharacter(ITextBufferReader& reader) {
    char16_t sign = reader.Peek();
    if (sign != u'%' && sign != u'&' && sign != u'@' && sign != u'!' && sign != u'#' && sign != u'$') return false;
    // In `row!Name` the "!" leads to a member and is left for the next token.
    if (sign == u'!' && IsIdentifierStartCharacter(reader.Peek(2))) return false;
    if (sign == u'&') {
        int32_t count = 2;
        while (IsBlank(reader.Peek(count))) ++count;
        char16_t next = reader.Peek(count);
        bool isOperator = IsIdentifierPartCharacter(next) || next == u'"' || next == u'(' || next == u'$' || next == u'=';
        // "&" joins if a value follows, even after blanks: `a& "x"`. An equals sign makes it an
        // operator only without a gap: `a&=` is an assignment, while in `a& = 1` the "&" belongs
        // to the name.
        if (isOperator && (next != u'=' || count == 2)) return false;
    }
    reader.Read();
    return true;
}

ScannedToken ReadWord(ITextBufferReader& reader, char16_t first) {
    char16_t word[LongestKeyword] = {first};
    size_t length = 1;
    bool isAscii = first < 128;
    for (; IsIdentifierPartCharacter(reader.Peek()); ++length) {
        char16_t next = reader.Read();
        // `length` goes on counting when the buffer is full, so it must be compared with
        // `LongestKeyword` before `word` is used with it.
        if (length < LongestKeyword) word[length] = next;
        isAscii &= next < 128;
    }
    if (length == 1 && first == u'_') {
        // Steps before the "_" to see what precedes it, then reads it again. At the start of the
        // text or behind white space it continues the line, elsewhere it is a name.
        Skip(reader, -1);
        bool isBehindBlank = !reader.PeekReverse() || base::IsWhiteSpace(reader.PeekReverse());
        reader.Read();
        return {isBehindBlank ? TokenId::LineContinuation : TokenId::Identifier};
    }
    int32_t id = isAscii && length <= LongestKeyword ? FindKeyword({word, length}) : int32_t(TokenId::Identifier);
    // Returns before a type sign is looked for, because what follows REM is a comment.
    if (id == TokenId::KeywordREM) return {id};
    if (ReadTypeCharacter(reader)) {
        // A keyword with a type sign is a name, except `Mid`: `Mid$` keeps its id.
        return {id == TokenId::ContextualKeywordMid ? id : int32_t(TokenId::Identifier)};
    }
    if (id == TokenId::Identifier) return {id};
    static const TokenId ids;
    // The word fits the buffer here, since longer ones have left as Identifier. Its letters are
    // compared with the table's spelling: `dim` is loose where that says `Dim`.
    return {id, ids.GetDescription(id) != std::u16string_view(word, length)};
}

// Numbers and dates

int32_t ReadNumber(ITextBufferReader& reader, char16_t first) {
    int32_t id = TokenId::LiteralDecimalInteger;
    if (first != u'.') ReadDigits(reader, first, IsDecimalDigit);
    // The dot needs a digit behind it: `1.5` is one number, but `1.ToString` ends after the 1.
    bool hasFraction = first == u'.' || (reader.Peek() == u'.' && IsDecimalDigit(reader.Peek(2)));
    if (hasFraction) {
        if (first != u'.') reader.Read();
        ReadDigits(reader, u'0', IsDecimalDigit);
        id = TokenId::LiteralFloatingPoint;
    }
    char16_t sign = reader.Peek(2);
    // Setting bit 0x20 makes an ASCII letter small, so "E" matches too. Without a digit, directly
    // or behind a sign, the letter is not read: `1e5` and `2E-3` have exponents, `1e` has none.
    bool hasExponent = (reader.Peek() | 0x20) == u'e' &&
                       (IsDecimalDigit(sign) || ((sign == u'+' || sign == u'-') && IsDecimalDigit(reader.Peek(3))));
    if (hasExponent) {
        Skip(reader, 2);
        ReadDigits(reader, u'0', IsDecimalDigit);
        id = TokenId::LiteralFloatingPoint;
    }
    // At most one suffix is read, as the first match stops the chain. It makes a whole number a
    // floating point one: `5D`, `5@`.
    bool hasRealSuffix = ReadIfLetter(reader, u'f') || ReadIfLetter(reader, u'd') || ReadIfLetter(reader, u'r') ||
                         ReadIf(reader, u'!') || ReadIf(reader, u'#') || ReadIf(reader, u'@');
    return hasRealSuffix ? int32_t(TokenId::LiteralFloatingPoint) : id;
}

void ReadIntegerSuffix(ITextBufferReader& reader) {
    char16_t first = reader.Peek() | 0x20, second = reader.Peek(2) | 0x20;
    // Pairs go first, as "u" alone is no suffix: `5UL` loses two letters, `5L` one.
    if (first == u'u' && (second == u'i' || second == u'l' || second == u's')) {
        Skip(reader, 2);
    } else if (first == u'i' || first == u'l' || first == u's' || reader.Peek() == u'%') {
        reader.Read();
    } else {
        // The rule for "&" behind names holds here too: `5&` takes the sign, `5&"a"` leaves it as
        // an operator.
        ReadTypeCharacter(reader);
    }
}

/// What may begin with "&".
int32_t ReadAmpersand(ITextBufferReader& reader) {
    struct Base {
        char16_t letter;
        DigitTest isDigit;
        int32_t id;
    };
    for (auto [letter, isDigit, id] : {Base{u'h', IsHexDigit, TokenId::LiteralHexadecimalInteger},
                                       {u'o', IsOctalDigit, TokenId::LiteralOctalInteger},
                                       {u'b', IsBinaryDigit, TokenId::LiteralBinaryInteger}}) {
        // The letter alone is not enough: in `&Bar` the "a" is no binary digit, so "&" is an
        // operator and `Bar` a word of its own.
        bool isNumber = (reader.Peek() | 0x20) == letter && (reader.Peek(2) == u'_' || isDigit(reader.Peek(2)));
        if (!isNumber) continue;
        reader.Read();
        ReadDigits(reader, u'0', isDigit);
        ReadIntegerSuffix(reader);
        return id;
    }
    return ReadIf(reader, u'=') ? TokenId::OperatorStringConcatenationAssignment : TokenId::OperatorStringConcatenation;
}

/// A date stands on one line.
int32_t ReadDate(ITextBufferReader& reader) {
    int32_t start = reader.Offset();
    while (IsBlank(reader.Peek())) reader.Read();
    if (IsDecimalDigit(reader.Peek())) {
        while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek()))
            if (reader.Read() == u'#') return TokenId::LiteralDate;
    }
    // Without a leading digit or a closing "#", as in `#If`, only the "#" is consumed, and what
    // follows is read as usual.
    reader.SetOffset(start);
    return TokenId::Invalid;
}

// Texts

int32_t ReadString(ITextBufferReader& reader) {
    // A quote is written twice.
    constexpr int32_t LongestCharacter = 3;
    auto [end, isClosed] = FindTextEnd(reader, false);
    // Counted from behind the opening quote, with the closing one: `"a"` gives 2, and `""""`, a
    // text of one quote, gives 3.
    bool isShort = end - reader.Offset() <= LongestCharacter;
    reader.SetOffset(end);
    // The "c" must end there: `"a"c` is a character, while in `"a"case` the text ends before a
    // word.
    bool isCharacter = isClosed && isShort && (reader.Peek() | 0x20) == u'c' && !IsIdentifierPartCharacter(reader.Peek(2));
    if (isCharacter) reader.Read();
    return isCharacter ? TokenId::LiteralCharacter : TokenId::LiteralString;
}

// Signs

int32_t ReadSign(ITextBufferReader& reader, char16_t first) {
    // Wide signs are narrowed only for this choice. The caller has consumed `first`, so even an
    // Invalid sign moves the reader on.
    switch (Narrow(first)) {
        case u'(':
            return TokenId::OpenParenthesis;
        case u')':
            return TokenId::CloseParenthesis;
        case u'{':
            return TokenId::OpenCurlyBrace;
        case u'}':
            return TokenId::CloseCurlyBrace;
        case u',':
            return TokenId::Comma;
        case u'!':
            return TokenId::ExclamationPoint;
        case u'?':
            return TokenId::QuestionMark;
        case u'=':
            return TokenId::OperatorEquality;
        case u':':
            return ReadLongerSign(reader, {{u'=', TokenId::ColonEquals}}, TokenId::Colon);
        case u'.':
            if (reader.Peek() == u'.' && reader.Peek(2) == u'.') {
                Skip(reader, 2);
                return TokenId::TripleDot;
            }
            return ReadLongerSign(reader, {{u'@', TokenId::DotAt}}, TokenId::Dot);
        case u'*':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorMultiplicationAssignment}},
                                  TokenId::OperatorMultiplication);
        case u'+':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorAdditionAssignment}}, TokenId::OperatorAddition);
        case u'-':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorSubtractionAssignment}}, TokenId::OperatorSubtraction);
        case u'/':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorFloatingPointDivisionAssignment}},
                                  TokenId::OperatorFloatingPointDivision);
        case u'\\':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorIntegerDivisionAssignment}},
                                  TokenId::OperatorIntegerDivision);
        case u'^':
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorExponentiationAssignment}},
                                  TokenId::OperatorExponentiation);
        case u'<':
            // The doubled sign is tried first: `<<=` becomes one token instead of "<" and "<=".
            if (ReadIf(reader, u'<'))
                return ReadLongerSign(reader, {{u'=', TokenId::OperatorLeftShiftAssignment}}, TokenId::OperatorLeftShift);
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorLessThanOrEqual}, {u'>', TokenId::OperatorInequality}},
                                  TokenId::OperatorLessThan);
        case u'>':
            if (ReadIf(reader, u'>'))
                return ReadLongerSign(reader, {{u'=', TokenId::OperatorRightShiftAssignment}}, TokenId::OperatorRightShift);
            return ReadLongerSign(reader, {{u'=', TokenId::OperatorGreaterThanOrEqual}}, TokenId::OperatorGreaterThan);
        case u'&':
            return ReadAmpersand(reader);
        case u'"':
            return ReadString(reader);
        case u'#':
            return ReadDate(reader);
        case u'\'':
            SkipLine(reader);
            return TokenId::CommentSingleLine;
        // Brackets turn a keyword into a name: `[End]` is one Identifier, for which `FindKeyword`
        // is not asked. The closing bracket may be missing.
        case u'[':
            if (!IsIdentifierStartCharacter(reader.Peek())) return TokenId::Invalid;
            while (IsIdentifierPartCharacter(reader.Peek())) reader.Read();
            ReadIf(reader, u']');
            return TokenId::Identifier;
        default:
            return TokenId::Invalid;
    }
}

}  // namespace

char16_t Narrow(char16_t sign) {
    // The wide signs stand in the same order as ASCII from "!" to "~", so a fixed distance
    // converts them: U+FF08 is 7 behind U+FF01, and 7 behind "!" is "(".
    return sign >= u'\uFF01' && sign <= u'\uFF5E' ? char16_t(sign - u'\uFF01' + u'!') : sign;
}

int32_t FindKeyword(std::u16string_view word) {
    // Built at the first call and shared by all later ones.
    static const KeywordTable keywords(TokenId(), TokenId::IsKeywordClassificationType, KeywordTable::Spelling::AnyCase);
    return keywords.Find(word, TokenId::Identifier);
}

ScannedToken ReadToken(ITextBufferReader& reader) {
    char16_t first = reader.Read();
    if (IsIdentifierStartCharacter(first)) return ReadWord(reader, first);
    // Goes before the test for white space, so that a line end is never taken into a run of
    // blanks.
    if (IsLineTerminator(first)) return {TokenId::LineTerminator};
    if (base::IsWhiteSpace(first) || first == ByteOrderMark) {
        while (IsBlank(reader.Peek())) reader.Read();
        return {TokenId::Whitespace};
    }
    if (IsDecimalDigit(first) || (first == u'.' && IsDecimalDigit(reader.Peek()))) {
        int32_t id = ReadNumber(reader, first);
        // Only for whole numbers: a floating point one has had its suffix read in `ReadNumber`.
        if (id == TokenId::LiteralDecimalInteger) ReadIntegerSuffix(reader);
        return {id};
    }
    return {ReadSign(reader, first)};
}

bool IsClosed(std::u16string_view literal) {
    // `literal` must not be empty, as `front` needs a character. A single apostrophe cannot both
    // open and close, hence the test of the size.
    if (literal.front() == u'\'') return literal.size() > 1 && literal.back() == u'\'';
    if (literal.size() > 2 && (literal.back() | 0x20) == u'c') literal.remove_suffix(1);
    // Doubled quotes add two, so a closed text has an even count: `"a"` has 2, while `"a""` has 3
    // and is still open. The last character must be a quote as well.
    size_t quoteCount = size_t(std::ranges::count(literal, u'"'));
    return quoteCount % 2 == 0 && literal.back() == u'"';
}

}  // namespace veltramond::languages::vb
