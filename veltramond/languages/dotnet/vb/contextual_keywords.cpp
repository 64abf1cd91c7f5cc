#include "veltramond/languages/dotnet/vb/contextual_keywords.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/languages/dotnet/vb/neighbors.h"
#include "veltramond/languages/dotnet/vb/scanner.h"
#include "veltramond/languages/shared/code_in_text.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <string>

namespace veltramond::languages::vb {
namespace {

using text::ITextBufferReader;
using TokenId = VBTokenId;

/// Queries that run over more text than that lose some colours.
constexpr int32_t LongestSearch = 5000;

/// Whether it is a word between two values. Those of queries may be names.
bool IsOperator(const Neighbor& next) {
    return TokenId::IsBetweenValues(next.id) && !TokenId::IsContextualKeyword(next.id);
}

bool IsValue(const Neighbor& next) {
    bool isValueWord =
        next.id == TokenId::KeywordIf || next.id == TokenId::KeywordFunction || next.id == TokenId::KeywordSub;
    if (next.isWord) return isValueWord || (!IsOperator(next) && !TokenId::BeginsLine(next.id));
    return next.IsOneOf(u"(\"{#$[") || (next.isPrefix && next.IsOneOf(u".!?<-+&")) || dotnet::IsDecimalDigit(next.sign);
}

bool IsStatementStart(const Neighbor& previous) {
    return !previous.sign || previous.IsOneOf(u":") || previous.id == TokenId::KeywordThen ||
           previous.id == TokenId::KeywordElse;
}

/// The one before the reader, which moves before it. At the start of a line, that is the last one of the line above, if that
/// one goes on below.
Neighbor PreviousInStatement(ITextBufferReader& reader) {
    const Neighbor previous = Previous(reader);
    if (previous.sign || !GoToLineBefore(reader)) return previous;
    const Neighbor last = Previous(reader);
    if (!last.isWord) return last.IsOneOf(u"({,=+-*/\\^&<") ? last : Neighbor();
    // Their second words stand on the same line.
    bool isWhole = last.id != TokenId::ContextualKeywordOrder && last.id != TokenId::ContextualKeywordGroup;
    return isWhole && TokenId::IsBetweenValues(last.id) && !IsStatementStart(last) ? last : Neighbor();
}

/// `From x In`, `Aggregate x As`: the reader stands behind the first word.
bool IsRangeVariable(ITextBufferReader& reader) {
    while (base::IsWhiteSpace(reader.Peek()) || (reader.Peek() == u'_' && base::IsWhiteSpace(reader.Peek(2)))) reader.Read();
    if (reader.Peek() == u'[') reader.Read();
    std::u16string word;
    while (dotnet::IsIdentifierPartCharacter(reader.Peek())) word += reader.Read();
    if (reader.Peek() == u']') reader.Read();
    if (word.empty()) return false;
    Neighbor next = Next(reader);
    if (next.sign) return next.id == TokenId::KeywordIn || next.id == TokenId::KeywordAs;
    // `From item`, and `In items` below it
    while (!reader.IsAtEnd() && !IsLineTerminator(reader.Peek())) reader.Read();
    reader.Read();
    return Next(reader).id == TokenId::KeywordIn;
}

/// Whether the code of a function begins behind the reader, which stands behind its word: `Function(a)`, `Sub() As B`.
bool BeginsLambda(ITextBufferReader& reader) {
    if (Next(reader).sign != u'(') return false;
    int32_t depth = 0;
    while (!reader.IsAtEnd()) {
        char16_t character = reader.Read();
        if (character == u'(') ++depth;
        if (character == u')' && --depth == 0) break;
    }
    const Neighbor next = Next(reader);
    return !next.sign || next.id == TokenId::KeywordAs;
}

/// Whether a query has begun before the reader and has not ended with its statement.
bool IsInQuery(ITextBufferReader& reader) {
    int32_t end = reader.Offset(), depth = 0;
    while (!reader.IsAtStart() && end - reader.Offset() < LongestSearch) {
        int32_t wordEnd = reader.Offset();
        Neighbor word = Previous(reader);
        if (!word.sign) {
            if (!GoToLineBefore(reader)) return false;
            continue;
        }
        int32_t start = reader.Offset();
        // The code of a function belongs to the query, and is none of it.
        if (word.id == TokenId::KeywordFunction || word.id == TokenId::KeywordSub) {
            const int32_t before = Previous(reader).id;
            reader.SetOffset(wordEnd);
            if (before == TokenId::KeywordEnd) {
                ++depth;
            } else if (before != TokenId::KeywordExit) {
                if (Next(reader).isWord) return false;
                if (depth > 0 && BeginsLambda(reader)) --depth;
            }
            reader.SetOffset(start);
        }
        if (depth > 0) continue;
        if (word.id == TokenId::ContextualKeywordFrom || word.id == TokenId::ContextualKeywordAggregate) {
            reader.SetOffset(wordEnd);
            if (IsRangeVariable(reader)) return true;
            reader.SetOffset(start);
        }
        bool isStatement =
            TokenId::BeginsLine(word.id) && word.id != TokenId::KeywordSelect && word.id != TokenId::KeywordOn;
        // `If(a, b)` is a value.
        constexpr int32_t IfLength = 2;
        if (word.id == TokenId::KeywordIf && reader.Peek(IfLength + 1) == u'(') isStatement = false;
        if (isStatement && !Previous(reader).sign) return false;
        reader.SetOffset(start);
    }
    return false;
}

/// A word behind a dot is a name. At the end of an unfinished line the dot must not take the statement below: only what is
/// called like a method belongs to it.
bool IsMember(ITextBufferReader& reader, int32_t end, int32_t start, int32_t id) {
    reader.SetOffset(start);
    while (base::IsWhiteSpace(reader.PeekReverse()) && !IsLineTerminator(reader.PeekReverse())) reader.ReadReverse();
    char16_t last = reader.PeekReverse();
    if (last == u'.') return true;
    if (last == u'!') return reader.Offset() == start;
    if (!IsLineTerminator(last)) return false;
    bool isBehindDot = GoToLineBefore(reader) && reader.PeekReverse() == u'.';
    if (!isBehindDot) return false;
    reader.SetOffset(end);
    bool isStatement = id == TokenId::KeywordIf || id == TokenId::KeywordWhile || id == TokenId::KeywordElseIf ||
                       id == TokenId::KeywordReturn || id == TokenId::KeywordCall || id == TokenId::KeywordThrow;
    return !TokenId::BeginsLine(id) || (reader.Peek() == u'(' && !isStatement);
}

/// Whether the name of something new stands behind the word.
bool DeclaresName(int32_t id) {
    switch (id) {
        case TokenId::KeywordClass:
        case TokenId::KeywordConst:
        case TokenId::KeywordDim:
        case TokenId::KeywordEnum:
        case TokenId::KeywordEvent:
        case TokenId::KeywordFunction:
        case TokenId::KeywordInterface:
        case TokenId::KeywordModule:
        case TokenId::KeywordProperty:
        case TokenId::KeywordStructure:
        case TokenId::KeywordSub:
            return true;
        default:
            return false;
    }
}

bool IsKeyword(ITextBufferReader& reader, int32_t start, int32_t id) {
    const int32_t end = reader.Offset();
    if (IsMember(reader, end, start, id)) return false;
    reader.SetOffset(end);
    // An argument with its name.
    int32_t count = 1;
    while (reader.Peek(count) == u' ') ++count;
    if (reader.Peek(count) == u':' && reader.Peek(count + 1) == u'=') return false;
    if (!TokenId::IsContextualKeyword(id) && id != TokenId::KeywordUntil) return true;

    const Neighbor next = Next(reader);
    reader.SetOffset(start);
    const bool isFirst = reader.IsWhitespaceOnlyBeforeOnLine();
    const Neighbor previous = PreviousInStatement(reader);
    if (DeclaresName(previous.id)) return false;
    auto isInQuery = [&] {
        reader.SetOffset(start);
        return IsInQuery(reader);
    };
    const bool isLineEnd = !next.sign;
    // `Where order Take 5`: behind another word, `order` is a value.
    const Neighbor beforePrevious = TokenId::IsContextualKeyword(previous.id) ? PreviousInStatement(reader) : Neighbor();
    const bool isBehindValue = IsEnded(previous) || (beforePrevious.sign && !IsEnded(beforePrevious));

    switch (id) {
        case TokenId::ContextualKeywordCompare:
        case TokenId::ContextualKeywordExplicit:
        case TokenId::ContextualKeywordInfer:
        case TokenId::ContextualKeywordStrict:
            return previous.id == TokenId::KeywordOption;
        case TokenId::ContextualKeywordOff:
            return previous.id == TokenId::ContextualKeywordExplicit || previous.id == TokenId::ContextualKeywordInfer ||
                   previous.id == TokenId::ContextualKeywordStrict;
        case TokenId::KeywordUntil:
            return previous.id == TokenId::KeywordDo || previous.id == TokenId::KeywordLoop;
        case TokenId::ContextualKeywordCustom:
            return next.id == TokenId::KeywordEvent;
        case TokenId::ContextualKeywordIsFalse:
        case TokenId::ContextualKeywordIsTrue:
            return previous.id == TokenId::KeywordOperator;
        case TokenId::ContextualKeywordOut:
            return (previous.id == TokenId::KeywordOf || previous.IsOneOf(u",")) && next.isWord && !IsOperator(next);
        case TokenId::ContextualKeywordIIf:
            return next.IsOneOf(u"(");
        case TokenId::ContextualKeywordMid:
            return IsStatementStart(previous) && next.IsOneOf(u"(");
        case TokenId::ContextualKeywordAsync:
        case TokenId::ContextualKeywordIterator:
            return next.isWord && !IsOperator(next);
        case TokenId::ContextualKeywordAwait:
            return !previous.IsOneOf(u"]}\"") && previous.id != TokenId::Identifier &&
                   ((next.isWord && !IsOperator(next)) || next.IsOneOf(u"([") || (next.isPrefix && next.IsOneOf(u".")));
        case TokenId::ContextualKeywordYield:
            // Whatever the line above lacks, no name has a value behind it.
            return IsValue(next) && (IsStatementStart(previous) || (isFirst && next.isWord));

        case TokenId::ContextualKeywordFrom:
            if (next.IsOneOf(u"{")) return true;
            if (isLineEnd && IsEnded(previous) && previous.sign && !isInQuery()) {
                // `New List(Of Integer) From`, and the items below it
                reader.SetOffset(end);
                while (base::IsWhiteSpace(reader.Peek())) reader.Read();
                return reader.Peek() == u'{';
            }
            [[fallthrough]];
        case TokenId::ContextualKeywordAggregate:
            reader.SetOffset(end);
            return IsRangeVariable(reader);
        case TokenId::ContextualKeywordBy:
            if (previous.id == TokenId::ContextualKeywordOrder || previous.id == TokenId::ContextualKeywordGroup)
                return true;
            break;
        case TokenId::ContextualKeywordJoin:
            if (previous.id == TokenId::ContextualKeywordGroup) return true;
            break;
        case TokenId::ContextualKeywordInto:
            return isBehindValue && (isLineEnd || next.isWord) && isInQuery();
        case TokenId::ContextualKeywordDistinct:
        case TokenId::ContextualKeywordAscending:
        case TokenId::ContextualKeywordDescending:
            return isBehindValue && (isLineEnd || next.isWord || next.IsOneOf(u"),}:")) && isInQuery();
        case TokenId::ContextualKeywordTake:
        case TokenId::ContextualKeywordSkip:
            if (next.id == TokenId::KeywordWhile) return true;
            break;
    }
    // Those that begin a part of a query. What it is about may still be missing.
    bool isBeforePart = next.id == TokenId::KeywordSelect || next.id == TokenId::KeywordLet ||
                        (next.isWord && TokenId::IsContextualKeyword(next.id) && TokenId::IsBetweenValues(next.id));
    return isBehindValue && (isLineEnd || isBeforePart || IsValue(next)) && isInQuery();
}

}  // namespace

bool IsKeywordHere(ITextBufferReader& reader, int32_t startOffset, int32_t tokenId) {
    int32_t end = reader.Offset();
    bool isKeyword = IsKeyword(reader, startOffset, tokenId);
    reader.SetOffset(end);
    return isKeyword;
}

}  // namespace veltramond::languages::vb
