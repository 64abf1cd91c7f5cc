/*
 * Looks at what stands beside or around a place in C# text, reading a little of it forwards or
 * backwards. The direct neighbours are taken straight from the characters. For a longer walk back
 * that does not suffice, as comments and texts can only be told from their beginning:
 * VisitTokensBefore goes up line by line, has the scanner read each line forwards, and hands out
 * its tokens in reverse. GoToOpening builds on that walk. The functions share no state but the
 * reader, so it matters where each one leaves it.
 */
#include "veltramond/languages/dotnet/csharp/neighbors.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"
#include "veltramond/languages/dotnet/csharp/scanner.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>
#include <ranges>
#include <vector>

namespace veltramond::languages::csharp {

using text::ITextBufferReader;
using TokenId = CSharpTokenId;

namespace {

// Next and Previous keep one character more than this, so that a cut word does not pass for a
// keyword of ten letters: of "descendingly", Next keeps "descendingl".
constexpr size_t LongestWord = 10;

Neighbor MakeWord(std::u16string word) {
    // The word must not be empty. It is looked up before it is moved from, and the braces below
    // are evaluated from left to right, so its first character is taken in time, too.
    int32_t id = FindKeyword(word);
    return {word.front(), std::move(word), id};
}

/// Goes before a comment such as this one: `/* … */`. Answers whether there is one, and no very long one.
bool SkipCommentBefore(ITextBufferReader& reader) {
    constexpr int32_t LongestComment = 5000;
    const int32_t end = reader.Offset();
    if (reader.ReadReverse() == u'/' && reader.ReadReverse() == u'*') {
        while (!reader.IsAtStart() && end - reader.Offset() < LongestComment)
            if (reader.ReadReverse() == u'*' && reader.PeekReverse() == u'/') return reader.ReadReverse();
    }
    reader.SetOffset(end);
    return false;
}

/// The token that ends behind the reader, which stays at the start of its line: a text over several lines, or the line end
/// before it.
CodeToken FindTokenAround(ITextBufferReader& reader, int32_t limit) {
    const int32_t place = reader.Offset();
    // Reading has to begin at the start of a line or of the document, so a limit within a line
    // moves on to the next one.
    reader.SetOffset(limit);
    while (limit > 0 && reader.Offset() < place && !IsLineTerminator(reader.PeekReverse())) reader.Read();
    CodeToken token{TokenId::Invalid, place, place};
    while (reader.Offset() < place) {
        token.startOffset = reader.Offset();
        token.id = ReadToken(reader);
        token.endOffset = reader.Offset();
    }
    reader.SetOffset(place);
    return token;
}

/// The tokens before the reader on its line, to whose start it moves. Only from there, comments and texts can be told from
/// code. Where one from further up ends on it, the reader moves before that. Directives are no code.
std::vector<CodeToken> ReadLineBefore(ITextBufferReader& reader, int32_t limit) {
    const int32_t end = reader.Offset();
    // An odd number of quotes hints at a text from further up that ends on this line. Only then
    // are the lines above read.
    bool isQuoteOpen = false;
    while (reader.Offset() > limit && !IsLineTerminator(reader.PeekReverse())) {
        bool isQuote = reader.ReadReverse() == u'"';
        // That of a character opens nothing.
        isQuoteOpen ^= isQuote && !(reader.PeekReverse() == u'\'' && reader.Peek(2) == u'\'');
    }
    int32_t start = reader.Offset();
    bool isBehindComment = false;
    std::vector<CodeToken> tokens;
    if (isQuoteOpen) {
        CodeToken text = FindTokenAround(reader, limit);
        if (text.endOffset > start && text.endOffset <= end) {
            tokens.push_back(text);
            reader.SetOffset(text.endOffset);
            start = text.startOffset;
        }
    }
    while (reader.Offset() < end) {
        if (reader.Peek() == u'#' && reader.IsWhitespaceOnlyBeforeOnLine()) break;
        const int32_t tokenStart = reader.Offset();
        int32_t id = ReadToken(reader);
        // The reader came from code in a text.
        if (reader.Offset() > end) reader.SetOffset(tokenStart + 1);
        bool endsComment = id == TokenId::OperatorDivision && !tokens.empty() &&
                           tokens.back().id == TokenId::OperatorMultiplication && tokens.back().endOffset == tokenStart;
        tokens.push_back({id, tokenStart, reader.Offset()});
        if (!endsComment) continue;
        tokens.clear();
        isBehindComment = true;
    }
    reader.SetOffset(start);
    // It began further up.
    while (isBehindComment && reader.Offset() > limit && !(reader.Peek() == u'/' && reader.Peek(2) == u'*'))
        reader.ReadReverse();
    return tokens;
}

}  // namespace

void SkipBlanks(ITextBufferReader& reader) {
    while (!reader.IsAtEnd()) {
        char16_t next = reader.Peek(), second = reader.Peek(2);
        bool isComment = next == u'/' && (second == u'/' || second == u'*');
        if (!isComment && !base::IsWhiteSpace(next)) return;
        isComment ? void(ReadToken(reader)) : void(reader.Read());
    }
}

Neighbor Next(ITextBufferReader& reader) {
    int32_t start = reader.Offset();
    SkipBlanks(reader);
    Neighbor result{reader.Peek()};
    if (dotnet::IsIdentifierStartCharacter(result.sign)) {
        std::u16string word;
        while (dotnet::IsIdentifierPartCharacter(reader.Peek()) && word.size() <= LongestWord) word += reader.Read();
        result = MakeWord(std::move(word));
    }
    reader.SetOffset(start);
    return result;
}

Neighbor Previous(ITextBufferReader& reader) {
    // Blanks and comments may take turns, so this goes on until no comment is found.
    do {
        while (base::IsWhiteSpace(reader.PeekReverse()) && !IsLineTerminator(reader.PeekReverse())) reader.ReadReverse();
    } while (SkipCommentBefore(reader));
    char16_t last = reader.PeekReverse();
    if (!last || IsLineTerminator(last)) return {};
    if (!dotnet::IsIdentifierPartCharacter(last)) {
        reader.ReadReverse();
        return {last};
    }
    std::u16string word;
    // The reader passes the whole word, even a long one, of which the last characters are kept.
    while (dotnet::IsIdentifierPartCharacter(reader.PeekReverse())) {
        char16_t character = reader.ReadReverse();
        if (word.size() <= LongestWord) word.insert(word.begin(), character);
    }
    return MakeWord(std::move(word));
}

bool VisitTokensBefore(ITextBufferReader& reader, const TokenVisitor& visit) {
    constexpr int32_t LongestSearch = 2000;
    // From offset 2500, a walk that nobody ends stops at 500 and answers true. From 1500 it
    // reaches the start of the document and answers false.
    const int32_t limit = std::max(reader.Offset() - LongestSearch, 0);
    while (reader.Offset() > limit) {
        if (IsLineTerminator(reader.PeekReverse())) reader.ReadReverse();
        auto tokens = ReadLineBefore(reader, limit);
        const int32_t start = reader.Offset();
        for (const CodeToken& token : std::views::reverse(tokens))
            if (!CSharpTokenKinds().IsBlank(token.id) && !visit(token)) return false;
        // The visitor may have moved the reader. Once it answers false, the reader stays where the
        // visitor put it, which GoToOpening relies on.
        reader.SetOffset(start);
    }
    return limit > 0;
}

int32_t GoToOpening(ITextBufferReader& reader) {
    const auto& kinds = CSharpTokenKinds();
    // Going backwards, a closing bracket adds a level and an opening one takes it away; the first
    // to get below zero is still open. From the end of `F(a, G(b),` the depth goes 1, 0, -1, which
    // finds the bracket of F. Without such a bracket, the answer is Invalid.
    int32_t depth = 0, id = TokenId::Invalid;
    VisitTokensBefore(reader, [&](const CodeToken& token) {
        if (kinds.IsClosing(token.id) || token.id == TokenId::OperatorGreaterThan) ++depth;
        if (kinds.IsOpening(token.id) || token.id == TokenId::OperatorLessThan) --depth;
        if (depth >= 0) return true;
        id = token.id;
        reader.SetOffset(token.startOffset);
        return false;
    });
    return id;
}

bool SkipPair(ITextBufferReader& reader, char16_t opening, char16_t closing) {
    constexpr int32_t LongestPair = 1000;
    SkipBlanks(reader);
    if (reader.Peek() != opening || (opening == u'<' && reader.Peek(2) == u'=')) return false;
    const int32_t start = reader.Offset();
    // In `(a(b))c` the depth goes 1, 2, 1, 0, and the reader stops before `c`. Without an end in
    // reach, it returns to the opening bracket.
    for (int32_t depth = 0; !reader.IsAtEnd() && reader.Offset() - start < LongestPair;) {
        char16_t next = reader.Read();
        if (next == opening) ++depth;
        if (next == closing && --depth == 0) return true;
        if (next == u';' && opening == u'<') break;
    }
    reader.SetOffset(start);
    return false;
}

}  // namespace veltramond::languages::csharp
