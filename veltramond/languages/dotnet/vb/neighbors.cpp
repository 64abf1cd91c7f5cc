/*
 * Tells from the text alone which word or sign stands beside a reader. Both directions first pass
 * blanks, with lines joined by "_" taken as one, and then take a single sign or a whole word,
 * which the scanner's `FindKeyword` turns into an id. Looking ahead only peeks, while looking back
 * moves the reader, so a caller that needs its place must keep the offset. `IsEnded` then judges
 * such a neighbor.
 */
#include "veltramond/languages/dotnet/vb/neighbors.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/languages/dotnet/vb/scanner.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/model/text_buffer_reader.h"

namespace veltramond::languages::vb {

using text::ITextBufferReader;
using TokenId = VBTokenId;

namespace {

/// Longer than any keyword.
constexpr size_t LongestWord = 16;
/// Over how many characters a statement goes on without a word or a sign. Each word looks over them.
constexpr int32_t LongestGap = 500;

bool IsBlank(char16_t character) {
    return base::IsWhiteSpace(character) && !IsLineTerminator(character);
}

/// Goes before the blanks in front of the reader, also before "_" at the end of the line above.
void SkipBlanksBefore(ITextBufferReader& reader) {
    // The limit is checked only at a line end, so blanks within one line are still passed to the
    // last.
    const int32_t first = reader.Offset() - LongestGap;
    while (true) {
        while (IsBlank(reader.PeekReverse())) reader.ReadReverse();
        if (!IsLineTerminator(reader.PeekReverse()) || reader.Offset() < first) return;
        const int32_t lineStart = reader.Offset();
        reader.ReadReverse();
        while (IsBlank(reader.PeekReverse())) reader.ReadReverse();
        // The "_" needs a blank before it: in `name_` it is part of the name, and the lines are
        // not joined.
        if (reader.ReadReverse() == u'_' && IsBlank(reader.PeekReverse())) continue;
        // Back below the line end, so that `Previous` meets it and answers with an empty neighbor.
        reader.SetOffset(lineStart);
        return;
    }
}

/// How many characters stand between the reader and the next token, also behind "_" at the end of the line.
int32_t CountBlanks(const ITextBufferReader& reader) {
    int32_t count = 0;
    while (true) {
        while (IsBlank(reader.Peek(count + 1))) ++count;
        // `Peek` counts from 1: `count + 1` is the possible "_", and `lineEnd` starts behind it.
        // With " _", a line end of one character and "  x", count goes from 1 to 3 to 5, and x is
        // the sixth character.
        int32_t lineEnd = count + 2;
        while (IsBlank(reader.Peek(lineEnd))) ++lineEnd;
        bool goesOn = reader.Peek(count + 1) == u'_' && IsLineTerminator(reader.Peek(lineEnd));
        if (!goesOn || count > LongestGap) return count;
        count = lineEnd;
    }
}

}  // namespace

Neighbor Next(ITextBufferReader& reader) {
    int32_t count = CountBlanks(reader) + 1;
    Neighbor result{reader.Peek(count)};
    if (IsLineTerminator(result.sign) || result.sign == u'\'') return {};
    char16_t second = reader.Peek(count + 1);
    // Behind `a`, the "-" of `a -b` is a prefix, but not that of `a - b`, `a-b` or `a -= b`.
    result.isPrefix = count > 1 && !base::IsWhiteSpace(second) && second != u'=';
    if (!dotnet::IsIdentifierStartCharacter(result.sign)) {
        result.sign = Narrow(result.sign);
        return result;
    }
    char16_t word[LongestWord];
    size_t length = 0;
    for (; length < LongestWord && dotnet::IsIdentifierPartCharacter(reader.Peek(count)); ++count)
        word[length++] = reader.Peek(count);
    return {result.sign, FindKeyword({word, length}), true};
}

Neighbor Previous(ITextBufferReader& reader) {
    SkipBlanksBefore(reader);
    char16_t last = reader.PeekReverse();
    if (!last || IsLineTerminator(last)) return {};
    if (!dotnet::IsIdentifierPartCharacter(last)) {
        reader.ReadReverse();
        return {Narrow(last)};
    }
    char16_t word[LongestWord];
    // Letters come last to first, so the word fills the array from its back and begins at `start`.
    size_t start = LongestWord;
    bool isName = false;
    while (dotnet::IsIdentifierPartCharacter(reader.PeekReverse())) {
        char16_t character = reader.ReadReverse();
        // True from the 17th character on: the array is full, and so long a word needs no lookup.
        isName = start == 0;
        if (start > 0) word[--start] = character;
    }
    // Behind these signs a keyword is only a name: `End` in `x.End` is an Identifier.
    isName = isName || Neighbor{reader.PeekReverse()}.IsOneOf(u"[.!");
    return {word[start], isName ? int32_t(TokenId::Identifier) : FindKeyword({word + start, LongestWord - start}), true};
}

bool GoToLineBefore(ITextBufferReader& reader) {
    if (!reader.PeekReverse()) return false;
    reader.ReadReverse();
    int32_t end = reader.Offset(), comment = end;
    while (reader.PeekReverse() && !IsLineTerminator(reader.PeekReverse())) reader.ReadReverse();
    // XML namespaces may stand in such quotes.
    bool isImport = Next(reader).id == TokenId::KeywordImports;
    for (bool isInText = false; reader.Offset() < end && !isImport;) {
        char16_t character = reader.Read();
        // A doubled quote switches twice, so an apostrophe behind it still counts as text.
        if (character == u'"') isInText = !isInText;
        if (character != u'\'' || isInText) continue;
        comment = reader.Offset() - 1;
        break;
    }
    reader.SetOffset(comment);
    while (IsBlank(reader.PeekReverse())) reader.ReadReverse();
    return true;
}

bool IsEnded(const Neighbor& previous) {
    if (!previous.isWord) return !previous.sign || previous.IsOneOf(u")]}\"#>?!%&@$");
    switch (previous.id) {
        case TokenId::Identifier:
        case TokenId::KeywordMe:
        case TokenId::KeywordNothing:
        case TokenId::KeywordTrue:
        case TokenId::KeywordFalse:
        case TokenId::ContextualKeywordDistinct:
        case TokenId::ContextualKeywordAscending:
        case TokenId::ContextualKeywordDescending:
            return true;
        default:
            // Other contextual keywords may be plain names, which end a value, unless they stand
            // between two values.
            return TokenId::IsNativeType(previous.id) ||
                   (TokenId::IsContextualKeyword(previous.id) && !TokenId::IsBetweenValues(previous.id));
    }
}

}  // namespace veltramond::languages::vb
