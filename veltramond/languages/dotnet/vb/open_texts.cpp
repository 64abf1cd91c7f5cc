#include "veltramond/languages/dotnet/vb/open_texts.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/languages/dotnet/vb/neighbors.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>

namespace veltramond::languages::vb {
namespace {

using text::ITextBufferReader;
using TokenId = VBTokenId;

constexpr int32_t LongestText = 100'000;

/// Goes behind code in braces, with the texts in it. Where it has no end, the brace is text.
void SkipCode(ITextBufferReader& reader) {
    constexpr int32_t LongestCode = 2000;
    const int32_t start = reader.Offset();
    int32_t braceCount = 0, parenthesisCount = 0;
    bool isInText = false;
    while (!reader.IsAtEnd() && reader.Offset() - start < LongestCode) {
        char16_t next = reader.Read();
        if (IsLineTerminator(next) && (isInText || (parenthesisCount == 0 && IsCodeLine(reader)))) break;
        if (next == u'"') isInText = !isInText;
        if (isInText) continue;
        if (next == u'(') ++parenthesisCount;
        if (next == u')') --parenthesisCount;
        if (next == u'{') ++braceCount;
        if (next == u'}' && --braceCount == 0) return;
    }
    reader.SetOffset(start + 1);
}

/// Goes to the closing quote, or to the end of the line.
bool GoToQuote(ITextBufferReader& reader, bool hasCode) {
    while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) {
        char16_t next = reader.Peek(), second = reader.Peek(2);
        if (next == u'"' && second != u'"') return true;
        if (next == u'{' && second != u'{' && hasCode) {
            SkipCode(reader);
        } else {
            reader.SetOffset(reader.Offset() + (next == second && (next == u'"' || next == u'{') ? 2 : 1));
        }
    }
    return false;
}

/// Whether the quotes up to the end of the line do not belong together.
bool IsBeforeOddQuote(ITextBufferReader& reader) {
    bool isInText = false;
    for (int32_t count = 1; reader.Peek(count) && !IsLineTerminator(reader.Peek(count)); ++count) {
        if (reader.Peek(count) == u'"') isInText = !isInText;
        if (reader.Peek(count) == u'\'' && !isInText) return false;
    }
    return isInText;
}

/// Goes to the text that code behind another one joins to it: `" & name & "`. Between them stands nothing else.
bool GoToJoinedText(ITextBufferReader& reader) {
    const int32_t start = reader.Offset();
    char16_t last = u'\0';
    int32_t length = 0, depth = 0;
    while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) {
        char16_t next = reader.Peek();
        if (next == u'"' && depth <= 0) break;
        reader.Read();
        if (next == u'"') {
            // `& day.ToString("d") &`
            GoToQuote(reader, false);
            reader.Read();
        }
        if (next == u'(' || next == u'{') ++depth;
        if (next == u')' || next == u'}') --depth;
        if (base::IsWhiteSpace(next) || next == u'$') continue;
        last = next;
        ++length;
    }
    constexpr int32_t ShortestJoin = 3;
    bool isJoined = reader.Peek() == u'"' && depth == 0 && length >= ShortestJoin && (last == u'&' || last == u'+');
    if (!isJoined) reader.SetOffset(start);
    return isJoined;
}

/// Whether the rest of the line makes sense when a text ends before the reader.
bool GoesOnBehindText(ITextBufferReader& reader) {
    bool goesOn = Next(reader).IsOneOf(u"&+),.}");
    while (Next(reader).IsOneOf(u"&+") && GoToJoinedText(reader)) {
        bool hasCode = reader.PeekReverse() == u'$';
        reader.Read();
        // More of it stands below.
        if (!GoToQuote(reader, hasCode)) return true;
        reader.Read();
    }
    return goesOn && !IsBeforeOddQuote(reader);
}

/// Whether the quote before the reader may begin a text. The reader moves.
bool CanBeginText(ITextBufferReader& reader) {
    bool isLastOnLine = reader.IsWhitespaceOnlyAfterOnLine();
    reader.ReadReverse();
    Neighbor previous = Previous(reader);
    if (previous.isWord) return !IsEnded(previous) && previous.id != TokenId::KeywordEnd;
    if (previous.IsOneOf(u">")) return reader.PeekReverse() == u'<';
    // In a comment, or first on its line, it may do so before more.
    if (!previous.sign || previous.IsOneOf(u"'")) return !isLastOnLine;
    return previous.IsOneOf(u"(,=&+{$<");
}

/// Whether a text that began further up ends with the quote before the reader. What looks like one may open another text,
/// and nobody has closed the first one.
bool IsClosingQuote(ITextBufferReader& reader, int32_t lineStart) {
    const int32_t end = reader.Offset();
    if (dotnet::IsIdentifierPartCharacter(reader.Peek())) return false;
    if (!CanBeginText(reader)) return true;
    reader.SetOffset(end);
    if (GoesOnBehindText(reader)) return true;
    // `Dim a = "`: other words may as well begin a line of SQL.
    reader.SetOffset(lineStart);
    int32_t firstId = Next(reader).id;
    if (firstId == TokenId::KeywordDim || TokenId::IsModifier(firstId)) return false;
    // Behind a text that ends with its line, a statement follows, or the sign for more of this one.
    reader.SetOffset(end);
    while (base::IsWhiteSpace(reader.Peek()) && !IsLineTerminator(reader.Peek())) reader.Read();
    if (reader.Peek() == u'_') return true;
    if (!IsLineTerminator(reader.Peek()) && !reader.IsAtEnd()) return false;
    while (base::IsWhiteSpace(reader.Peek())) reader.Read();
    return reader.IsAtEnd() || IsCodeLine(reader);
}

/// The end of the last line that still belongs to an open text. The reader stands at the end of its first line.
int32_t FindOpenEnd(ITextBufferReader& reader) {
    constexpr int32_t MostLines = 500;
    int32_t end = reader.Offset();
    for (int32_t count = 0; count < MostLines && !reader.IsAtEnd(); ++count) {
        reader.Read();
        if (IsCodeLine(reader)) break;
        bool isEmpty = reader.IsWhitespaceOnlyAfterOnLine();
        while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) reader.Read();
        if (!isEmpty) end = reader.Offset();
    }
    return end;
}

}  // namespace

bool IsCodeLine(ITextBufferReader& reader) {
    const int32_t start = reader.Offset();
    Neighbor first = Next(reader);
    while (base::IsWhiteSpace(reader.Peek()) && !IsLineTerminator(reader.Peek())) reader.Read();
    bool isComment = reader.Peek() == u'\'';
    reader.Read();
    bool isMember = first.IsOneOf(u".") && dotnet::IsIdentifierStartCharacter(reader.Peek());
    while (first.isWord && dotnet::IsIdentifierPartCharacter(reader.Peek())) reader.Read();
    Neighbor second = Next(reader);
    while (base::IsWhiteSpace(reader.Peek()) && !IsLineTerminator(reader.Peek())) reader.Read();
    char16_t behindSign = reader.Peek(2);
    reader.SetOffset(start);
    if (!first.isWord) return isComment || isMember || first.IsOneOf(u"#");
    bool isStatement = TokenId::BeginsLine(first.id) || TokenId::IsModifier(first.id);
    if (first.id == TokenId::KeywordSelect) isStatement = second.id == TokenId::KeywordCase;
    if (first.id == TokenId::KeywordOn) isStatement = second.id == TokenId::KeywordError;
    if (first.id == TokenId::KeywordFunction || first.id == TokenId::KeywordSub) isStatement = !second.IsOneOf(u"(");
    if (isStatement) return true;
    if (second.isWord)
        return second.id == TokenId::KeywordAs || first.id == TokenId::ContextualKeywordAwait ||
               first.id == TokenId::ContextualKeywordYield;
    // `a = 1`, `b += 2`, `c.D()`
    return second.IsOneOf(u".(=:!") || (second.IsOneOf(u"+-*/\\^&<>") && behindSign == u'=');
}

bool IsEndOfBlock(ITextBufferReader& reader) {
    if (Next(reader).id != TokenId::KeywordEnd) return false;
    const int32_t start = reader.Offset();
    while (!dotnet::IsIdentifierPartCharacter(reader.Peek())) reader.Read();
    while (dotnet::IsIdentifierPartCharacter(reader.Peek())) reader.Read();
    Neighbor second = Next(reader);
    reader.SetOffset(start);
    return second.isWord && TokenId::EndsBlock(second.id);
}

bool OpenTexts::IsBehindOne(int32_t offset) {
    constexpr int32_t Farthest = 4000;
    const int32_t first = std::max(offset - Farthest, 0);
    if (reader.Offset() < first) reader.SetOffset(first);
    while (reader.Offset() < offset) {
        auto token = reader.ReadToken();
        if (!token) continue;
        if (token->EndOffset() > offset) {
            reader.SetOffset(token->StartOffset());
            break;
        }
        bool isOpen = token->Id() == TokenId::LiteralString &&
                      !dotnet::IsClosedText(reader.Snapshot()->GetSubstring(token->TextRange()));
        if (isOpen || (token->Id() == TokenId::LineTerminator && formerId == TokenId::InterpolatedStringText))
            last = token->StartOffset();
        formerId = token->Id();
    }
    return last && *last >= first;
}

TextEnd FindTextEnd(ITextBufferReader& reader, bool hasCode) {
    const int32_t start = reader.Offset();
    auto finish = [&](int32_t offset, bool isClosed) -> TextEnd {
        reader.SetOffset(start);
        return {offset, isClosed};
    };
    if (GoToQuote(reader, hasCode)) return finish(reader.Offset() + 1, true);
    const int32_t lineEnd = reader.Offset();
    while (!reader.IsAtEnd() && reader.Offset() - start < LongestText) {
        reader.Read();
        const int32_t lineStart = reader.Offset();
        if (!GoToQuote(reader, hasCode)) continue;
        reader.Read();
        const int32_t end = reader.Offset();
        if (!IsClosingQuote(reader, lineStart)) break;
        return finish(end, true);
    }
    reader.SetOffset(lineEnd);
    return finish(FindOpenEnd(reader), false);
}

}  // namespace veltramond::languages::vb
