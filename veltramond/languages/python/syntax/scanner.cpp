/*
 * Cuts Python source into tokens, one for each call of ReadToken. The class of the first character
 * decides whether a text, a word, a number, a run of blanks or a sign is read. The helpers for
 * these get that character already consumed and leave the reader behind the last one they take, so
 * what they only look at must stay unread or be put back. The version decides which words,
 * prefixes, digits and signs count. Nothing but the position of the reader passes from one token
 * to the next.
 */
#include "veltramond/languages/python/syntax/scanner.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/python/syntax/token_ids.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/languages/shared/scanning.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <array>

namespace veltramond::languages::python {
namespace {

using text::ITextBufferReader;
using TokenId = PythonTokenId;

// The length of `continue` and `nonlocal`. It is both the size of the buffer in ReadWord and the
// limit for looking a word up, so a longer keyword would not be found until this grows.
constexpr size_t LongestKeyword = 8;

// Characters

enum CharacterClass : uint8_t { Other, Blank, NamePart, Letter };

// Worked out at compile time. The classes are ordered so that `>= NamePart` means a letter or a
// digit. Of the control characters from tab to carriage return, only the line feed is no blank,
// which lets it reach ReadSign.
constexpr auto AsciiClasses = [] {
    std::array<CharacterClass, 128> classes{};
    for (char16_t unit = 0; unit < 128; ++unit) {
        bool isLetter = (unit >= u'a' && unit <= u'z') || (unit >= u'A' && unit <= u'Z') || unit == u'_';
        bool isBlank = unit == u' ' || (unit >= u'\t' && unit <= u'\r' && unit != u'\n');
        classes[unit] = isLetter ? Letter : isBlank ? Blank : unit >= u'0' && unit <= u'9' ? NamePart : Other;
    }
    return classes;
}();

CharacterClass ClassOf(char16_t unit) {
    using Category = base::UnicodeCategory;
    if (unit < 128) return AsciiClasses[unit];
    // Unicode allows these in names although their categories are those of symbols, punctuation or
    // other numbers. They have to be tested before the switch, which would call them Other.
    constexpr std::u16string_view MoreLetters = u"\u2118\u212E\u309B\u309C";
    constexpr std::u16string_view MoreParts = u"\u00B7\u0387\u19DA";
    if (MoreLetters.find(unit) != MoreLetters.npos) return Letter;
    if (MoreParts.find(unit) != MoreParts.npos || (unit >= 0x1369 && unit <= 0x1371)) return NamePart;
    switch (base::CategoryOf(unit)) {
        case Category::UppercaseLetter:
        case Category::LowercaseLetter:
        case Category::TitlecaseLetter:
        case Category::ModifierLetter:
        case Category::OtherLetter:
        case Category::LetterNumber:
        // Letters beyond the first plane come in two parts.
        case Category::Surrogate:
            return Letter;
        case Category::NonSpacingMark:
        case Category::SpacingCombiningMark:
        case Category::DecimalDigitNumber:
        case Category::ConnectorPunctuation:
            return NamePart;
        default:
            // Line terminators must come out as Other, since that is the class that ReadToken
            // hands on to ReadSign.
            return base::IsWhiteSpace(unit) && !IsLineTerminator(unit) ? Blank : Other;
    }
}

bool IsQuote(char16_t character) {
    return character == u'"' || character == u'\'';
}

// Words

int32_t FindKeyword(std::u16string_view word) {
    static const KeywordTable keywords(TokenId(), TokenId::IsKeywordClassificationType, KeywordTable::Spelling::AsDescribed);
    return keywords.Find(word, TokenId::Identifier);
}

/// In version 2, `print` is a function where a parenthesis or a comma follows.
bool IsPrintedTo(ITextBufferReader& reader) {
    // Only looks ahead: the reader goes back to where it was, whatever follows. `print (x)` makes
    // a function, `print x` a statement.
    int32_t start = reader.Offset();
    while (reader.Peek() == u' ' || reader.Peek() == u'\t' || reader.Peek() == u'\\' || IsLineTerminator(reader.Peek()))
        reader.Read();
    bool isFunction = reader.Peek() == u'(' || reader.Peek() == u',';
    reader.SetOffset(start);
    return !isFunction;
}

bool IsKeywordIn(PythonVersion version, ITextBufferReader& reader, int32_t id) {
    bool isVersion3 = version == PythonVersion::Version3;
    if (id == TokenId::KeywordExec) return !isVersion3;
    if (id == TokenId::KeywordPrint) return !isVersion3 && IsPrintedTo(reader);
    // Relies on the order of the ids: apart from `nonlocal`, the words that version 2 lacks must
    // be numbered from KeywordAsync on.
    return isVersion3 || (id != TokenId::KeywordNonLocal && id < TokenId::KeywordAsync);
}

// Only the first eight characters are stored, while length counts on. The last two are kept apart,
// so that the underscores at the end of a long name are seen, too: `__init__` ends with both of
// them as `_`. A bare `__` passes as well, because its two characters serve as beginning and end.
int32_t ReadWord(ITextBufferReader& reader, char16_t first, PythonVersion version) {
    char16_t word[LongestKeyword];
    word[0] = first;
    size_t length = 1;
    char16_t last = first, beforeLast = u'\0';
    for (char16_t next = reader.Peek(); next && ClassOf(next) >= NamePart; next = reader.Peek()) {
        reader.Read();
        if (length < LongestKeyword) word[length] = next;
        ++length;
        beforeLast = last;
        last = next;
    }
    if (length >= 2 && first == u'_' && word[1] == u'_' && last == u'_' && beforeLast == u'_')
        return TokenId::SystemIdentifier;
    // `True`, `False` and `None` are names.
    bool mayBeKeyword = length >= 2 && length <= LongestKeyword && first >= u'a' && first <= u'y';
    // The view stays within the buffer because mayBeKeyword has limited the length to what is
    // stored.
    int32_t id = mayBeKeyword ? FindKeyword({word, length}) : int32_t(TokenId::Identifier);
    // A keyword that the version does not have is a name, such as `print` in version 3.
    return id == TokenId::Identifier || IsKeywordIn(version, reader, id) ? id : int32_t(TokenId::Identifier);
}

// Texts

/// Reads on behind the opening quotes.
bool ReadStringRest(ITextBufferReader& reader, char16_t quote, bool isLong) {
    while (!reader.IsAtEnd()) {
        char16_t next = reader.Peek();
        // The line end stays unread, so that it becomes a token of its own and the next line
        // begins as usual.
        if (!isLong && IsLineTerminator(next)) return false;
        reader.Read();
        // Takes the character behind the backslash, whatever it is. So `\"` closes nothing, and a
        // backslash at the end of a line carries a short text on to the next one.
        if (next == u'\\') {
            reader.Read();
        } else if (next == quote) {
            if (!isLong) return true;
            // One quote has been read, and two more must follow. If they do not, the quote belongs
            // to the text.
            if (reader.Peek() != quote || reader.Peek(2) != quote) continue;
            reader.SetOffset(reader.Offset() + 2);
            return true;
        }
    }
    return false;
}

// Expects the first quote to be read already. In `""`, only one more quote follows, so nothing is
// skipped, and ReadStringRest then finds the closing quote at once.
bool SkipLongQuotes(ITextBufferReader& reader, char16_t quote) {
    if (reader.Peek() != quote || reader.Peek(2) != quote) return false;
    reader.SetOffset(reader.Offset() + 2);
    return true;
}

int32_t ReadStringToken(ITextBufferReader& reader, char16_t quote) {
    bool isLong = SkipLongQuotes(reader, quote);
    // The answer is not needed here: a text without its closing quotes gets the same id.
    // PythonTokenReader finds out later, by means of ReadString.
    ReadStringRest(reader, quote, isLong);
    if (quote == u'"') return isLong ? TokenId::LiteralDoubleQuoteLongString : TokenId::LiteralDoubleQuoteString;
    return isLong ? TokenId::LiteralSingleQuoteLongString : TokenId::LiteralSingleQuoteString;
}

/// A text whose prefix begins with the letter that was read; Invalid where the letter begins a name.
int32_t ReadPrefixedString(ITextBufferReader& reader, char16_t first, PythonVersion version) {
    bool isVersion3 = version == PythonVersion::Version3;
    // Setting this bit turns an ASCII capital into its small letter, so `B` and `b` are one
    // prefix.
    char16_t letter = first | 0x20, next = reader.Peek(), second = next | 0x20;
    bool isBytes = letter == u'b';
    if (letter != u'b' && letter != u'u' && letter != u'r') return TokenId::Invalid;
    if (!IsQuote(next)) {
        bool isPrefix = second == u'r' ? letter != u'r' : second == u'b' && letter == u'r' && isVersion3;
        // Nothing has been read up to here. When `bread` comes back as Invalid, ReadWord can still
        // go on right behind its first letter.
        if (!isPrefix || !IsQuote(reader.Peek(2))) return TokenId::Invalid;
        isBytes |= second == u'b';
        reader.Read();
    }
    int32_t id = ReadStringToken(reader, reader.Read());
    // Version 2 treats `b"x"` as an ordinary text.
    return isBytes && isVersion3 ? int32_t(TokenId::LiteralBytes) : id;
}

// Numbers

/// Digits, in version 3 with underscores between them.
template <class Test>
void SkipDigits(ITextBufferReader& reader, PythonVersion version, Test isDigit) {
    // An underscore is taken only with a digit behind it. `1_000` is one number, while `1_` leaves
    // the underscore to begin a name.
    while (isDigit(reader.Peek()) ||
           (reader.Peek() == u'_' && version == PythonVersion::Version3 && isDigit(reader.Peek(2))))
        reader.Read();
}

bool IsDecimalDigit(char16_t character) {
    return character < 128 ? character >= u'0' && character <= u'9' : base::IsDigit(character);
}

template <char16_t last>
bool IsDigitUpTo(char16_t character) {
    // Up to `f`, the first part takes 0 to 9 and the second a to f in either case; up to `7` or
    // `1`, the second part is off.
    char16_t letter = character | 0x20;
    return (character >= u'0' && character <= std::min(last, u'9')) || (last > u'9' && letter >= u'a' && letter <= last);
}

/// `1else` is a number and a word.
bool IsExponentNext(ITextBufferReader& reader) {
    if ((reader.Peek() | 0x20) != u'e') return false;
    char16_t next = reader.Peek(2);
    // `1e5` and `1e+5` go on as numbers, and so does `1e` at the end of the text. A letter behind
    // the `e` makes it the start of a word.
    return !next || ClassOf(next) != Letter;
}

int32_t ReadNumber(ITextBufferReader& reader, char16_t first, PythonVersion version) {
    bool isVersion3 = version == PythonVersion::Version3;
    int32_t id = first == u'.' ? TokenId::LiteralReal : TokenId::LiteralDecimalInteger;
    // A letter for the base counts only behind a zero.
    char16_t kind = first == u'0' ? char16_t(reader.Peek() | 0x20) : u'\0';
    if (kind == u'b') {
        reader.Read();
        SkipDigits(reader, version, IsDigitUpTo<u'1'>);
        id = TokenId::LiteralBinaryInteger;
    } else if (kind == u'x') {
        reader.Read();
        SkipDigits(reader, version, IsDigitUpTo<u'f'>);
        id = TokenId::LiteralHexadecimalInteger;
    } else if (kind == u'o' || (first == u'0' && !isVersion3 && IsDigitUpTo<u'7'>(reader.Peek()))) {
        // Takes the `o` of `0o17` or, in version 2, the first octal digit of `017`.
        reader.Read();
        SkipDigits(reader, version, IsDigitUpTo<u'7'>);
        id = TokenId::LiteralOctalInteger;
    } else {
        SkipDigits(reader, version, IsDecimalDigit);
        // A number that began with a dot takes no second one. `1.` is real without further digits,
        // so `1..real` is a number, a dot and a name.
        if (first != u'.' && ReadIf(reader, u'.')) {
            id = TokenId::LiteralReal;
            SkipDigits(reader, version, IsDecimalDigit);
        }
        if (IsExponentNext(reader)) {
            id = TokenId::LiteralReal;
            reader.Read();
            if (reader.Peek() == u'+' || reader.Peek() == u'-') reader.Read();
            SkipDigits(reader, version, IsDecimalDigit);
        }
    }
    // Version 2 marks long integers with an `L`, which belongs to the token but does not change
    // its id.
    if (!isVersion3 && id != TokenId::LiteralReal && (ReadIf(reader, u'l') || ReadIf(reader, u'L'))) return id;
    // Behind other bases, a `j` is left to begin a name.
    bool canBeImaginary = id == TokenId::LiteralDecimalInteger || id == TokenId::LiteralReal;
    return canBeImaginary && (ReadIf(reader, u'j') || ReadIf(reader, u'J')) ? int32_t(TokenId::LiteralImaginary) : id;
}

// Signs

/// An operator that may be doubled, and may have "=" behind it.
int32_t ReadDoubled(ITextBufferReader& reader, char16_t sign, int32_t single, int32_t assignment, int32_t doubled,
                    int32_t doubledAssignment) {
    // For `>>=`, the first `>` has been read: no "=" follows it, the second `>` does, and then the
    // "=" gives the doubled assignment.
    if (ReadIf(reader, u'=')) return assignment;
    if (!ReadIf(reader, sign)) return single;
    return ReadIf(reader, u'=') ? doubledAssignment : doubled;
}

int32_t ReadExclamationMark(ITextBufferReader& reader) {
    if (ReadIf(reader, u'=')) return TokenId::OperatorInequality;
    char16_t next = reader.Peek();
    // `!r}` holds a conversion, but in `!rest` the `r` begins a longer name. Then only the mark is
    // consumed, as Invalid.
    bool isConversion = (next == u'r' || next == u's' || next == u'a') && ClassOf(reader.Peek(2)) < NamePart;
    if (!isConversion) return TokenId::Invalid;
    reader.Read();
    return TokenId::FormattedCodeConversion;
}

int32_t ReadSign(ITextBufferReader& reader, char16_t first, PythonVersion version) {
    bool isVersion3 = version == PythonVersion::Version3;
    auto withEquals = [&](int32_t id, int32_t assignment) { return ReadIf(reader, u'=') ? assignment : id; };
    switch (first) {
        case u'(':
            return TokenId::OpenParenthesis;
        case u')':
            return TokenId::CloseParenthesis;
        case u'[':
            return TokenId::OpenSquareBrace;
        case u']':
            return TokenId::CloseSquareBrace;
        case u'{':
            return TokenId::OpenCurlyBrace;
        case u'}':
            return TokenId::CloseCurlyBrace;
        case u',':
            return TokenId::Comma;
        case u';':
            return TokenId::SemiColon;
        case u'~':
            return TokenId::OperatorOnesComplement;
        case u':':
            return isVersion3 ? withEquals(TokenId::Colon, TokenId::OperatorNamedAssignment) : int32_t(TokenId::Colon);
        case u'.':
            // `.5` is a number. An ellipsis arrives as three dots.
            return IsDecimalDigit(reader.Peek()) ? ReadNumber(reader, first, version) : int32_t(TokenId::Dot);
        case u'"':
        case u'\'':
            return ReadStringToken(reader, first);
        case u'#':
            while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) reader.Read();
            return TokenId::CommentSingleLine;
        case u'\\':
            if (!IsLineTerminator(reader.Peek())) return TokenId::Invalid;
            // The line end goes into this token. No LineTerminator comes from it, and so the
            // logical line goes on.
            reader.Read();
            return TokenId::LineContinuation;
        case u'`':
            return isVersion3 ? TokenId::Invalid : int32_t(TokenId::ReverseQuote);
        case u'@':
            if (!isVersion3) return TokenId::DecoratorDelimiter;
            return withEquals(TokenId::DecoratorDelimiter, TokenId::OperatorMatrixMultiplicationAssignment);
        case u'!':
            return ReadExclamationMark(reader);
        case u'=':
            return withEquals(TokenId::OperatorAssignment, TokenId::OperatorEquality);
        case u'+':
            return withEquals(TokenId::OperatorAddition, TokenId::OperatorAdditionAssignment);
        case u'-':
            // Has to be asked before withEquals, which would settle for the minus alone.
            if (isVersion3 && ReadIf(reader, u'>')) return TokenId::RightArrow;
            return withEquals(TokenId::OperatorSubtraction, TokenId::OperatorSubtractionAssignment);
        case u'%':
            return withEquals(TokenId::OperatorModulus, TokenId::OperatorModulusAssignment);
        case u'&':
            return withEquals(TokenId::OperatorBitwiseAnd, TokenId::OperatorBitwiseAndAssignment);
        case u'|':
            return withEquals(TokenId::OperatorBitwiseOr, TokenId::OperatorBitwiseOrAssignment);
        case u'^':
            return withEquals(TokenId::OperatorExclusiveOr, TokenId::OperatorExclusiveOrAssignment);
        case u'*':
            return ReadDoubled(reader, first, TokenId::OperatorMultiplication, TokenId::OperatorMultiplicationAssignment,
                               TokenId::OperatorPower, TokenId::OperatorPowerAssignment);
        case u'/':
            return ReadDoubled(reader, first, TokenId::OperatorDivision, TokenId::OperatorDivisionAssignment,
                               TokenId::OperatorFloorDivision, TokenId::OperatorFloorDivisionAssignment);
        case u'<':
            // The old sign `<>` must be tried before ReadDoubled, which would return the `<`
            // alone.
            if (!isVersion3 && ReadIf(reader, u'>')) return TokenId::OperatorInequality;
            return ReadDoubled(reader, first, TokenId::OperatorLessThan, TokenId::OperatorLessThanOrEqual,
                               TokenId::OperatorLeftShift, TokenId::OperatorLeftShiftAssignment);
        case u'>':
            return ReadDoubled(reader, first, TokenId::OperatorGreaterThan, TokenId::OperatorGreaterThanOrEqual,
                               TokenId::OperatorRightShift, TokenId::OperatorRightShiftAssignment);
    }
    return IsLineTerminator(first) ? TokenId::LineTerminator : int32_t(TokenId::Invalid);
}

}  // namespace

int32_t ReadToken(ITextBufferReader& reader, PythonVersion version) {
    char16_t first = reader.Read();
    switch (ClassOf(first)) {
        case Letter:
            // Must come before ReadWord, or `b"x"` would fall apart into the name `b` and a text.
            if (int32_t id = ReadPrefixedString(reader, first, version); id != TokenId::Invalid) return id;
            return ReadWord(reader, first, version);
        case NamePart:
            // Below 128, the only name parts that are no letters are the digits 0 to 9. Others,
            // such as combining marks, can go on with a name but begin no token.
            return first < 128 ? ReadNumber(reader, first, version) : int32_t(TokenId::Invalid);
        case Blank:
            while (reader.Peek() && ClassOf(reader.Peek()) == Blank) reader.Read();
            return TokenId::Whitespace;
        case Other:
            break;
    }
    return ReadSign(reader, first, version);
}

bool ReadString(ITextBufferReader& reader) {
    while (!reader.IsAtEnd() && !IsQuote(reader.Peek())) reader.Read();
    char16_t quote = reader.Read();
    // SkipLongQuotes is an argument, so it has moved the reader behind the opening quotes before
    // the rest is read.
    return ReadStringRest(reader, quote, SkipLongQuotes(reader, quote));
}

bool IsIdentifierStartCharacter(char16_t character) {
    return ClassOf(character) == Letter;
}

bool IsIdentifierPartCharacter(char16_t character) {
    return ClassOf(character) >= NamePart;
}

bool IsValidIdentifier(std::u16string_view text) {
    // The test for an empty text has to stand first, since the next one looks at the first
    // character.
    return !text.empty() && IsIdentifierStartCharacter(text[0]) && std::ranges::all_of(text, IsIdentifierPartCharacter);
}

}  // namespace veltramond::languages::python
