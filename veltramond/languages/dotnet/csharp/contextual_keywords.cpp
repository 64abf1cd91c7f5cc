#include "veltramond/languages/dotnet/csharp/contextual_keywords.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"
#include "veltramond/languages/dotnet/csharp/neighbors.h"
#include "veltramond/languages/dotnet/csharp/scanner.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/parsing/characters.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <algorithm>
#include <string_view>
#include <utility>

namespace veltramond::languages::csharp {
namespace {

using text::ITextBufferReader;
using TokenId = CSharpTokenId;

/// Words that stand between values, so that none of them begins one.
bool IsBetweenValues(int32_t id) {
    switch (id) {
        case TokenId::KeywordIs:
        case TokenId::KeywordAs:
        case TokenId::KeywordIn:
        case TokenId::KeywordSwitch:
        case TokenId::ContextualKeywordAnd:
        case TokenId::ContextualKeywordOr:
        case TokenId::ContextualKeywordWith:
        case TokenId::ContextualKeywordWhen:
        case TokenId::ContextualKeywordLet:
        case TokenId::ContextualKeywordWhere:
        case TokenId::ContextualKeywordJoin:
        case TokenId::ContextualKeywordOn:
        case TokenId::ContextualKeywordEquals:
        case TokenId::ContextualKeywordInto:
        case TokenId::ContextualKeywordOrderBy:
        case TokenId::ContextualKeywordBy:
        case TokenId::ContextualKeywordGroup:
        case TokenId::ContextualKeywordSelect:
        case TokenId::ContextualKeywordAscending:
        case TokenId::ContextualKeywordDescending:
            return true;
        default:
            return false;
    }
}

/// Whether a clause of a query begins with the word, or the second half of one.
bool BeginsClause(int32_t id) {
    return id == TokenId::ContextualKeywordBy || id == TokenId::ContextualKeywordFrom ||
           id == TokenId::ContextualKeywordGroup || id == TokenId::ContextualKeywordJoin ||
           id == TokenId::ContextualKeywordLet || id == TokenId::ContextualKeywordOrderBy ||
           id == TokenId::ContextualKeywordSelect || id == TokenId::ContextualKeywordWhere;
}

bool IsModifier(int32_t id) {
    switch (id) {
        case TokenId::KeywordAbstract:
        case TokenId::KeywordExtern:
        case TokenId::KeywordInternal:
        case TokenId::KeywordNew:
        case TokenId::KeywordOverride:
        case TokenId::KeywordPrivate:
        case TokenId::KeywordProtected:
        case TokenId::KeywordPublic:
        case TokenId::KeywordReadOnly:
        case TokenId::KeywordSealed:
        case TokenId::KeywordStatic:
        case TokenId::KeywordUnsafe:
        case TokenId::KeywordVirtual:
        case TokenId::KeywordVolatile:
        case TokenId::ContextualKeywordAsync:
        case TokenId::ContextualKeywordClosed:
        case TokenId::ContextualKeywordFile:
        case TokenId::ContextualKeywordPartial:
        case TokenId::ContextualKeywordRequired:
            return true;
        default:
            return false;
    }
}

bool IsName(const Neighbor& next) {
    bool isNameOrType = next.IsWord() && !IsBetweenValues(next.id);
    return isNameOrType || next.sign == u'@';
}

bool IsValue(const Neighbor& next) {
    return IsName(next) || next.IsOneOf(u"(!-+~[{<>$@^\"'") || dotnet::IsDecimalDigit(next.sign);
}

/// The same, where it can be nothing else: a parenthesis may as well begin arguments, and a sign stand between values.
bool IsOnlyValue(const Neighbor& next) {
    return IsName(next) || next.IsOneOf(u"~$@\"'") || dotnet::IsDecimalDigit(next.sign);
}

/// Whether a value, a type or a pattern may be complete behind this token.
bool IsEnded(const Neighbor& previous) {
    if (!previous.IsWord()) return !previous.sign || previous.IsOneOf(u")]}>\"'!?");
    bool isOperand = TokenId::IsNativeType(previous.id) || previous.id == TokenId::KeywordThis ||
                     previous.id == TokenId::KeywordNull || previous.id == TokenId::KeywordTrue ||
                     previous.id == TokenId::KeywordFalse || previous.id == TokenId::KeywordDefault ||
                     previous.id == TokenId::ContextualKeywordAscending ||
                     previous.id == TokenId::ContextualKeywordDescending;
    return isOperand || previous.id == TokenId::Identifier ||
           (TokenId::IsContextualKeyword(previous.id) && !IsBetweenValues(previous.id));
}

/// Whether a name comes next that is declared with this type.
bool IsBeforeName(const Neighbor& previous) {
    return previous.id == TokenId::Identifier || previous.id == TokenId::ContextualKeywordVar ||
           TokenId::IsNativeType(previous.id);
}

bool IsStart(const Neighbor& previous) {
    return previous.IsWord() ? IsModifier(previous.id) : !previous.sign || previous.IsOneOf(u"{};])");
}

bool IsKeyword(ITextBufferReader& reader, int32_t start, int32_t id);

/// Whether the reader stands in an accessor of a property. Long ones are not searched.
bool IsInAccessor(ITextBufferReader& reader) {
    constexpr int32_t LongestSearch = 500;
    int32_t end = reader.Offset(), depth = 0;
    bool isInExpression = true;
    while (!reader.IsAtStart() && end - reader.Offset() < LongestSearch) {
        char16_t character = reader.ReadReverse();
        if (character == u'}') ++depth;
        if (character == u'}' || character == u';') isInExpression = false;
        bool isBody = character == u'{' && --depth < 0;
        bool isArrow = character == u'>' && isInExpression && reader.PeekReverse() == u'=';
        if (!isBody && !isArrow) continue;
        if (isArrow) reader.ReadReverse();
        if (isBody) depth = 0;
        int32_t place = reader.Offset();
        while (base::IsWhiteSpace(reader.PeekReverse())) reader.ReadReverse();
        int32_t wordEnd = reader.Offset(), id = Previous(reader).id, wordStart = reader.Offset();
        bool isAccessor = id == TokenId::ContextualKeywordGet || id == TokenId::ContextualKeywordSet ||
                          id == TokenId::ContextualKeywordInit;
        reader.SetOffset(wordEnd);
        if (isAccessor && IsKeyword(reader, wordStart, id)) return true;
        reader.SetOffset(place);
    }
    return false;
}

/// Whether the reader stands in the same statement or declaration as a keyword before it, such as the one that begins a
/// query. Blocks in between are skipped. Of several such words, only the nearest is asked.
bool IsBehindWord(ITextBufferReader& reader, int32_t id) {
    int32_t depth = 0;
    bool isFound = false;
    VisitTokensBefore(reader, [&](const CodeToken& token) {
        if (token.id == TokenId::CloseCurlyBrace) ++depth;
        bool isEnd = depth == 0 && (token.id == TokenId::OpenCurlyBrace || token.id == TokenId::SemiColon);
        if (token.id == TokenId::OpenCurlyBrace) --depth;
        if (token.id != id || depth > 0) return !isEnd;
        reader.SetOffset(token.endOffset);
        isFound = IsKeyword(reader, token.startOffset, id);
        return false;
    });
    return isFound;
}

/// Whether a token may belong to a pattern that has no brackets around it.
bool CanBeInPattern(int32_t id) {
    switch (id) {
        case TokenId::Identifier:
        case TokenId::Dot:
        case TokenId::NamespaceAliasQualifier:
        case TokenId::KeywordNull:
        case TokenId::KeywordTrue:
        case TokenId::KeywordFalse:
        case TokenId::KeywordDefault:
        case TokenId::KeywordTypeOf:
        case TokenId::KeywordSizeOf:
            return true;
        case TokenId::ContextualKeywordWhen:
        case TokenId::OperatorNegation:
        case TokenId::OperatorAssignment:
        case TokenId::OperatorConditionalAnd:
        case TokenId::OperatorConditionalOr:
        case TokenId::OperatorNullCoalescing:
            return false;
        default:
            return TokenId::IsLiteral(id) || TokenId::IsNativeType(id) || TokenId::IsContextualKeyword(id) ||
                   TokenId::IsOperatorClassificationType(id);
    }
}

/// Whether ">" behind the token ends the arguments of a type, and compares nothing.
bool EndsType(int32_t id) {
    return id == TokenId::Identifier || id == TokenId::OperatorGreaterThan || id == TokenId::QuestionMark ||
           TokenId::IsNativeType(id) || CSharpTokenKinds().IsClosing(id);
}

/// Whether the reader stands in a pattern or behind it: after `is`, `case` or `catch`, or among the arms of a `switch`.
bool IsInPattern(ITextBufferReader& reader) {
    const auto& kinds = CSharpTokenKinds();
    int32_t depth = 0, angles = 0, behind = TokenId::Invalid;
    // Behind a comma or a colon, only the brackets around both tell.
    bool isPart = false, isBehindBrace = false, isFound = false;
    bool isFarAway = VisitTokensBefore(reader, [&](const CodeToken& token) {
        const int32_t next = std::exchange(behind, token.id);
        if (depth == 0 && next == TokenId::OperatorGreaterThan && EndsType(token.id)) ++angles;
        const bool isBefore = std::exchange(isBehindBrace, false);
        if (kinds.IsClosing(token.id)) ++depth;
        if (kinds.IsOpening(token.id) && --depth < 0) {
            depth = angles = 0;
            isPart = false;
            isBehindBrace = token.id == TokenId::OpenCurlyBrace;
            return true;
        }
        if (depth > 0 || kinds.IsOpening(token.id)) return true;
        switch (token.id) {
            case TokenId::Comma:
            case TokenId::Colon:
                isPart = isPart || angles == 0;
                return true;
            case TokenId::OperatorLessThan:
                angles = std::max(angles - 1, 0);
                return true;
            case TokenId::QuestionMark:
                return isPart || angles > 0 || next == TokenId::OpenSquareBrace;
            case TokenId::KeywordCase:
            case TokenId::KeywordCatch:
            case TokenId::KeywordIs:
                isFound = !isPart;
                return isPart;
            case TokenId::KeywordSwitch:
                isFound = isBefore;
                return isPart;
            case TokenId::SemiColon:
                return false;
            default:
                return isPart || CanBeInPattern(token.id);
        }
    });
    return isFound || isFarAway;
}

/// `T :` behind `where`.
bool IsConstraint(ITextBufferReader& reader) {
    SkipBlanks(reader);
    if (!dotnet::IsIdentifierStartCharacter(reader.Peek())) return false;
    while (dotnet::IsIdentifierPartCharacter(reader.Peek())) reader.Read();
    SkipBlanks(reader);
    return reader.Peek() == u':';
}

/// Goes behind `?`, `*` and `[,]`, which make another type of the one before the reader. Written apart from it, the first
/// two are operators.
void SkipTypeEnd(ITextBufferReader& reader) {
    for (;;) {
        const int32_t start = reader.Offset();
        const char16_t sign = reader.Read();
        bool isEnd = (sign == u'?' || sign == u'*') && !dotnet::IsIdentifierPartCharacter(reader.Peek());
        if (sign == u'[') {
            while (reader.Peek() == u',' || base::IsWhiteSpace(reader.Peek())) reader.Read();
            isEnd = reader.Read() == u']';
        }
        if (isEnd) continue;
        reader.SetOffset(start);
        return;
    }
}

/// Whether values stand in the brackets behind a word, and neither types nor declarations.
bool HoldsValues(int32_t id) {
    return id == TokenId::Identifier || id == TokenId::ContextualKeywordVar || id == TokenId::KeywordIf ||
           id == TokenId::KeywordWhile || id == TokenId::KeywordFor || id == TokenId::KeywordForEach ||
           id == TokenId::KeywordLock || id == TokenId::KeywordUsing;
}

/// Whether a word that may as well name something is a type here. The type that it is a part of shows that: behind it, a
/// name is declared, or a value is cast: `dynamic a`, `List<nint> b`, `(nint, int) c`, `(dynamic)d`. The reader stands
/// behind the word.
bool IsType(ITextBufferReader& reader, int32_t start) {
    for (;;) {
        SkipTypeEnd(reader);
        const Neighbor next = Next(reader);
        if (IsName(next)) return true;
        reader.SetOffset(start);
        const Neighbor previous = Previous(reader);
        if (previous.id == TokenId::KeywordNew || previous.id == TokenId::KeywordStackAlloc ||
            previous.id == TokenId::KeywordIs || previous.id == TokenId::KeywordAs)
            return true;
        if (IsBeforeName(previous) || previous.IsOneOf(u"]>?") || !next.IsOneOf(u",)>")) return false;

        reader.SetOffset(start);
        const int32_t opening = GoToOpening(reader);
        if (opening == TokenId::OperatorLessThan) return next.sign != u')' && SkipPair(reader, u'<', u'>');
        if (opening != TokenId::OpenParenthesis || next.sign == u'>') return false;
        start = reader.Offset();
        const int32_t owner = Previous(reader).id;
        if (owner == TokenId::KeywordTypeOf || owner == TokenId::KeywordSizeOf || owner == TokenId::KeywordDefault)
            return true;
        reader.SetOffset(start);
        if (HoldsValues(owner) || !SkipPair(reader, u'(', u')')) return false;
        const Neighbor value = Next(reader);
        if (value.IsOneOf(u"(~$\"'") || dotnet::IsDecimalDigit(value.sign)) return true;
    }
}

/// `from a = …`, `from a, …`, `from a) {`, and `from a;` where a statement begins: whether the word before the reader is the
/// type of what it declares. In a query, `in` would follow.
bool IsTypeOfNext(ITextBufferReader& reader, int32_t start) {
    SkipBlanks(reader);
    ReadToken(reader);
    const Neighbor next = Next(reader);
    if (next.sign == u';') {
        reader.SetOffset(start);
        while (base::IsWhiteSpace(reader.PeekReverse())) reader.ReadReverse();
        const Neighbor previous = Previous(reader);
        return IsStart(previous) || previous.id == TokenId::KeywordEvent;
    }
    if (next.sign != u')') return next.IsOneOf(u",=({");
    SkipBlanks(reader);
    reader.Read();
    return Next(reader).IsOneOf(u"={");
}

/// `extension(…) {`: without a block, something of that name is called.
bool IsExtensionBlock(ITextBufferReader& reader) {
    SkipPair(reader, u'<', u'>');
    if (!SkipPair(reader, u'(', u')')) return false;
    Neighbor next = Next(reader);
    return next.sign == u'{' || next.id == TokenId::ContextualKeywordWhere;
}

/// `=>` behind the reader.
bool IsBeforeArrow(ITextBufferReader& reader) {
    SkipBlanks(reader);
    return reader.Peek() == u'=' && reader.Peek(2) == u'>';
}

/// `get` and its like, behind an attribute, a modifier, or whatever ends another one.
bool IsAccessor(const Neighbor& previous, const Neighbor& next, ITextBufferReader& reader) {
    if (!next.IsOneOf(u"{;") && !IsBeforeArrow(reader)) return false;
    if (!previous.IsWord()) return !previous.sign || previous.IsOneOf(u"{}];");
    return previous.id == TokenId::KeywordProtected || previous.id == TokenId::KeywordInternal ||
           previous.id == TokenId::KeywordPrivate || previous.id == TokenId::KeywordReadOnly;
}

/// Goes before the type that ends at the reader.
void SkipTypeBefore(ITextBufferReader& reader) {
    for (bool goesOn = true; goesOn;) {
        Neighbor part = Previous(reader);
        if (part.IsOneOf(u">]")) GoToOpening(reader);
        const int32_t start = reader.Offset();
        bool hasOwner = part.IsWord() && Previous(reader).sign == u'.';
        if (!hasOwner) reader.SetOffset(start);
        goesOn = hasOwner || part.IsOneOf(u">]?");
    }
}

/// `()`, `(A b)`, `(ref A b, C d)`: what a method declares, and nothing that is called or matched.
bool HasParameters(ITextBufferReader& reader) {
    const int32_t start = reader.Offset();
    SkipBlanks(reader);
    reader.Read();
    Neighbor first = Next(reader);
    SkipBlanks(reader);
    if (first.IsWord()) ReadToken(reader);
    bool hasParameters = first.sign == u')' || (first.IsWord() && Next(reader).IsWord());
    reader.SetOffset(start);
    return hasParameters;
}

/// `bool when(int a) {`, `int with { get; }`, `or(1);`: whether a word that stands between values names a member here. The
/// reader stands behind it.
bool IsMember(ITextBufferReader& reader, int32_t start) {
    const int32_t end = reader.Offset();
    reader.SetOffset(start);
    const Neighbor type = Previous(reader);
    if (type.IsWord() ? !IsBeforeName(type) : !type.IsOneOf(u">])?*")) return false;
    reader.SetOffset(start);
    SkipTypeBefore(reader);
    const Neighbor beforeType = Previous(reader);
    const bool isBehindWord = beforeType.id == TokenId::KeywordDelegate || beforeType.id == TokenId::KeywordEvent;
    reader.SetOffset(end);
    SkipPair(reader, u'<', u'>');
    bool hasParameters = HasParameters(reader);
    if (SkipPair(reader, u'(', u')')) {
        Neighbor next = Next(reader);
        bool isDeclared = next.IsOneOf(u"{;=") || next.id == TokenId::ContextualKeywordWhere;
        return isDeclared && (isBehindWord || (IsStart(beforeType) && (hasParameters || IsModifier(beforeType.id))));
    }
    if (reader.Read() != u'{') return false;
    int32_t first = Next(reader).id;
    bool isAccessor = first == TokenId::ContextualKeywordGet || first == TokenId::ContextualKeywordSet ||
                      first == TokenId::ContextualKeywordInit || first == TokenId::ContextualKeywordAdd ||
                      first == TokenId::ContextualKeywordRemove;
    SkipBlanks(reader);
    ReadToken(reader);
    return isAccessor && IsAccessor({u'{'}, Next(reader), reader);
}

bool IsKeyword(ITextBufferReader& reader, int32_t start, int32_t id) {
    const int32_t end = reader.Offset();
    const Neighbor next = Next(reader);
    reader.SetOffset(start);
    const Neighbor previous = Previous(reader);
    const int32_t beforePrevious = reader.Offset();
    // One dot, and not two.
    if (previous.sign == u'.' && reader.PeekReverse() != u'.') return false;
    reader.SetOffset(end);
    auto isBehind = [&](int32_t wordId) {
        reader.SetOffset(start);
        return IsBehindWord(reader, wordId);
    };

    switch (id) {
        case TokenId::ContextualKeywordVar: {
            // What else stands between values may as well be the name of the variable.
            bool isValue = next.id == TokenId::KeywordIs || next.id == TokenId::KeywordAs || next.id == TokenId::KeywordIn ||
                           next.id == TokenId::KeywordSwitch;
            return !next.IsOneOf(u"=,;).<>+-*/%&|^?:]}!") && !isValue;
        }
        case TokenId::ContextualKeywordPartial:
            // `partial(a);` calls something of that name.
            return (IsStart(previous) || previous.id == TokenId::KeywordRef) &&
                   (IsName(next) || !next.sign || (SkipPair(reader, u'(', u')') && IsName(Next(reader))));
        case TokenId::ContextualKeywordAsync:
            if (next.sign != u'(') return IsName(next) || !next.sign;
            if (SkipPair(reader, u'(', u')') && !IsBeforeArrow(reader)) return false;
            reader.SetOffset(end);
            return !IsMember(reader, start);
        case TokenId::ContextualKeywordNInt:
        case TokenId::ContextualKeywordNUInt:
            // `nint.Zero`
            if (next.sign == u'.') return true;
            [[fallthrough]];
        case TokenId::KeywordDynamic:
            return IsType(reader, start);
        case TokenId::ContextualKeywordAwait:
            // What is awaited may be called like a part of a query.
            return (IsOnlyValue(next) || next.sign == u'(' || TokenId::IsContextualKeyword(next.id)) &&
                   !IsMember(reader, start);
        case TokenId::ContextualKeywordYield:
            return next.id == TokenId::KeywordReturn || next.id == TokenId::KeywordBreak;
        case TokenId::ContextualKeywordNameOf:
            return next.sign == u'(';

        case TokenId::ContextualKeywordGet:
        case TokenId::ContextualKeywordSet:
        case TokenId::ContextualKeywordInit:
        case TokenId::ContextualKeywordAdd:
        case TokenId::ContextualKeywordRemove:
            reader.SetOffset(beforePrevious);
            // `int[] set;`
            if (previous.sign == u']' && Previous(reader).IsOneOf(u"[,")) return false;
            reader.SetOffset(end);
            return IsAccessor(previous, next, reader);
        case TokenId::ContextualKeywordField:
            reader.SetOffset(start);
            return !IsBeforeName(previous) && IsInAccessor(reader);

        case TokenId::ContextualKeywordRecord:
        case TokenId::ContextualKeywordRequired:
            return IsStart(previous) && IsName(next);
        case TokenId::ContextualKeywordFile:
            return IsStart(previous) &&
                   (IsModifier(next.id) || next.id == TokenId::KeywordClass || next.id == TokenId::KeywordStruct ||
                    next.id == TokenId::KeywordInterface || next.id == TokenId::KeywordEnum ||
                    next.id == TokenId::KeywordDelegate || next.id == TokenId::ContextualKeywordRecord);
        case TokenId::ContextualKeywordScoped:
            return (IsStart(previous) || previous.IsOneOf(u"(,") || previous.id == TokenId::KeywordThis) &&
                   (IsName(next) || next.id == TokenId::KeywordIn);
        case TokenId::ContextualKeywordClosed:
            return IsStart(previous) &&
                   (IsModifier(next.id) || next.id == TokenId::KeywordClass || next.id == TokenId::ContextualKeywordRecord);
        case TokenId::ContextualKeywordExtension:
            return IsStart(previous) && IsExtensionBlock(reader);
        case TokenId::ContextualKeywordUnion: {
            if (!IsStart(previous) || !IsName(next)) return false;
            SkipBlanks(reader);
            while (dotnet::IsIdentifierPartCharacter(reader.Peek())) reader.Read();
            return Next(reader).IsOneOf(u"(<");
        }
        case TokenId::ContextualKeywordGlobal:
            return next.id == TokenId::KeywordUsing;
        case TokenId::ContextualKeywordAllows:
            return next.id == TokenId::KeywordRef;
        case TokenId::ContextualKeywordManaged:
        case TokenId::ContextualKeywordUnmanaged:
        case TokenId::ContextualKeywordNotNull:
            reader.SetOffset(beforePrevious);
            if (previous.sign == u'*') return Previous(reader).id == TokenId::KeywordDelegate;
            return previous.IsOneOf(u":,") && IsBehindWord(reader, TokenId::ContextualKeywordWhere);

        case TokenId::ContextualKeywordWith: {
            // Whatever word stands before it has to be a name.
            if (previous.sign != u'[' || next.sign != u'(')
                return (IsEnded(previous) || TokenId::IsContextualKeyword(previous.id)) && next.sign == u'{' &&
                       !IsMember(reader, start);
            // `[with(8), ..a]`, but not `a[with(1)]`
            reader.SetOffset(beforePrevious);
            Neighbor owner = Previous(reader);
            return !owner.sign || !IsEnded(owner);
        }
        case TokenId::ContextualKeywordNot:
            if (previous.IsWord() && previous.id != TokenId::KeywordIs && previous.id != TokenId::KeywordCase &&
                previous.id != TokenId::ContextualKeywordAnd && previous.id != TokenId::ContextualKeywordOr &&
                previous.id != TokenId::ContextualKeywordNot)
                return false;
            if (previous.sign && !previous.IsWord() && !previous.IsOneOf(u"([{,:")) return false;
            reader.SetOffset(start);
            return IsOnlyValue(next) || (IsValue(next) && IsInPattern(reader));
        case TokenId::ContextualKeywordFrom:
            return IsName(next) && !IsTypeOfNext(reader, start);
        case TokenId::ContextualKeywordAscending:
        case TokenId::ContextualKeywordDescending:
            return IsEnded(previous) && (!IsValue(next) || next.id == TokenId::ContextualKeywordFrom) &&
                   isBehind(TokenId::ContextualKeywordOrderBy);
        case TokenId::ContextualKeywordWhen:
            if (previous.id == TokenId::KeywordCatch) return next.sign == u'(';
            [[fallthrough]];
        case TokenId::ContextualKeywordAnd:
        case TokenId::ContextualKeywordOr: {
            bool isCondition = id == TokenId::ContextualKeywordWhen && TokenId::IsContextualKeyword(next.id);
            if (!IsEnded(previous) || !(IsValue(next) || isCondition) || IsMember(reader, start)) return false;
            reader.SetOffset(start);
            return IsOnlyValue(next) || IsInPattern(reader);
        }
        case TokenId::ContextualKeywordWhere:
            if (IsConstraint(reader)) return true;
            [[fallthrough]];
        default: {
            // The words of a query. Behind a name, no other name can stand: `from a in b where` is not finished.
            bool isBeforeEnd = !next.sign || next.IsOneOf(u";)}") || BeginsClause(next.id);
            bool isUnfinished = (previous.id == TokenId::Identifier || !previous.sign) && isBeforeEnd;
            return IsEnded(previous) && ((IsValue(next) && !next.IsOneOf(u"[{")) || isUnfinished) &&
                   isBehind(TokenId::ContextualKeywordFrom);
        }
    }
}

}  // namespace

bool IsKeywordHere(ITextBufferReader& reader, int32_t startOffset, int32_t tokenId) {
    int32_t end = reader.Offset();
    bool isKeyword = IsKeyword(reader, startOffset, tokenId);
    reader.SetOffset(end);
    return isKeyword;
}

}  // namespace veltramond::languages::csharp
