/*
 * Decides, for two neighbouring tokens of C#, whether a blank, nothing or the present gap belongs
 * between them. `Find` first works out what the sign at the place means, then goes through rules
 * from the most certain to the general one, and the first that fits wins. Signs depend on what
 * stands before them, so the meaning of the previous sign is kept from call to call. That is why
 * one object must be asked place by place, without leaps. Where the tokens alone don't settle the
 * meaning, the gap stays as it is.
 */
#include "veltramond/languages/dotnet/editing/csharp_gaps.h"

#include "veltramond/languages/dotnet/csharp/token_ids.h"

namespace veltramond::languages::csharp {

using Id = CSharpTokenId;
using Gap = dotnet::TokenLayout::Gap;

namespace {

bool IsWord(int32_t id) {
    return id == Id::Identifier || Id::IsKeywordClassificationType(id);
}

/// Words that are values or types, as names are, or that are called like them.
bool IsNameLike(int32_t id) {
    switch (id) {
        case Id::Identifier:
        case Id::KeywordBase:
        case Id::KeywordChecked:
        case Id::KeywordDefault:
        case Id::KeywordDynamic:
        case Id::KeywordFalse:
        case Id::KeywordNew:
        case Id::KeywordNull:
        case Id::KeywordSizeOf:
        case Id::KeywordStackAlloc:
        case Id::KeywordThis:
        case Id::KeywordTrue:
        case Id::KeywordTypeOf:
        case Id::KeywordUnchecked:
        case Id::ContextualKeywordField:
        case Id::ContextualKeywordNameOf:
            return true;
        default:
            return Id::IsNativeType(id);
    }
}

/// Words between two values, or between a value and what it is asked for.
bool IsBinaryWord(int32_t id) {
    switch (id) {
        case Id::KeywordAs:
        case Id::KeywordIn:
        case Id::KeywordIs:
        case Id::KeywordSwitch:
        case Id::ContextualKeywordAnd:
        case Id::ContextualKeywordOr:
        case Id::ContextualKeywordWhen:
        case Id::ContextualKeywordWhere:
        case Id::ContextualKeywordWith:
            return true;
        default:
            return false;
    }
}

// `IsLiteral` takes in numbers, characters and verbatim texts as well.
bool IsEndOfText(int32_t id) {
    return id == Id::InterpolatedStringEnd || Id::IsLiteral(id);
}

}  // namespace

bool Gaps::IsBehindValue(int32_t place) const {
    int32_t id = tokens.IdAt(place - 1);
    // Behind `if (a)` a statement begins and behind `(int)` an operand, so `++` or `-` there is a
    // prefix. Behind `(a)` the same `-` is binary.
    if (id == Id::CloseParenthesis) return !IsBehindCondition(place) && !IsBehindCast(place);
    // `new` is name-like only for the sake of `new(`; no value ends with it. During `FindSign` the
    // field `sign` still describes the token before the place, so `a++ - b` finds its `-` behind a
    // value.
    return (IsNameLike(id) && id != Id::KeywordNew) || IsEndOfText(id) || id == Id::CloseSquareBrace ||
           id == Id::CloseCurlyBrace || sign == Sign::Postfix;
}

/// Whether parentheses before the place hold a word that can only be a type.
bool Gaps::IsBehindCast(int32_t place) const {
    // `(int)` is a cast, but `(int.MaxValue)` has a dot behind the type, and `typeof(int)` a
    // name-like word before the bracket. A cast to a named type, `(T)`, isn't recognised.
    int32_t opening = tokens.reader.PartnerOf(place - 1);
    return opening >= 0 && Id::IsNativeType(tokens.IdAt(opening + 1)) && tokens.IdAt(opening + 2) != Id::Dot &&
           !IsNameLike(tokens.IdAt(opening - 1));
}

bool Gaps::IsBehindCondition(int32_t place) const {
    // -1 stands for a missing partner. An opening at 0 has no word before it, hence the comparison
    // with 0 below.
    int32_t opening = tokens.IdAt(place - 1) == Id::CloseParenthesis ? tokens.reader.PartnerOf(place - 1) : -1;
    switch (opening > 0 ? tokens.IdAt(opening - 1) : int32_t(Id::Invalid)) {
        case Id::KeywordCatch:
        case Id::KeywordFixed:
        case Id::KeywordFor:
        case Id::KeywordForEach:
        case Id::KeywordIf:
        case Id::KeywordLock:
        case Id::KeywordSwitch:
        case Id::KeywordUsing:
        case Id::KeywordWhile:
            return true;
        default:
            return false;
    }
}

Gaps::Sign Gaps::FindSign(int32_t place) const {
    int32_t id = tokens.IdAt(place), lastId = tokens.IdAt(place - 1);
    if (!Id::IsOperatorClassificationType(id)) return Sign::None;
    // In `operator +` the sign is a name, not an operation.
    if (lastId == Id::KeywordOperator) return Sign::Unknown;
    switch (id) {
        // `<` and `>` may compare or enclose type arguments, and `..` may lack a value on either
        // side.
        case Id::OperatorLessThan:
        case Id::OperatorGreaterThan:
        case Id::OperatorRange:
            return Sign::Unknown;
        // `!` behind a value is the null-forgiving one, as in `a!.b`.
        case Id::OperatorIncrement:
        case Id::OperatorDecrement:
        case Id::OperatorNegation:
            return IsBehindValue(place) ? Sign::Postfix : Sign::Prefix;
        case Id::OperatorOnesComplement:
            return Sign::Prefix;
        case Id::OperatorMultiplication: {
            // Behind a type it makes a pointer of it.
            bool isBehindType = Id::IsNativeType(lastId) || lastId == Id::KeywordVoid || lastId == Id::KeywordDelegate ||
                                lastId == Id::OperatorMultiplication || lastId == Id::OperatorGreaterThan;
            // `a* b` touches on one side only, which looks like a pointer type, and is left alone.
            // `a*b` and `a * b` are even on both sides and count as products behind a value.
            if (isBehindType || tokens.TouchesNext(place - 1) != tokens.TouchesNext(place)) return Sign::Unknown;
            return IsBehindValue(place) ? Sign::Binary : Sign::Unknown;
        }
        case Id::OperatorAddition:
        case Id::OperatorSubtraction:
        case Id::OperatorBitwiseAnd:
        case Id::OperatorExclusiveOr:
            // A `>` before the sign may end type arguments or be a comparison, as in `a > -b`, so
            // neither reading is taken.
            return lastId == Id::OperatorGreaterThan ? Sign::Unknown : IsBehindValue(place) ? Sign::Binary : Sign::Prefix;
        default:
            return Sign::Binary;
    }
}

Gap Gaps::Find(int32_t place) {
    if (place == 0) return Gap::Unchanged;
    int32_t lastId = tokens.IdAt(place - 1), id = tokens.IdAt(place);
    // Both signs move on before any further return; otherwise the next call would see the sign of
    // an older token. The right side of the next line is worked out while `sign` is still the old
    // one.
    lastSign = sign;
    sign = FindSign(place);
    if (dotnet::IsNoToken(lastId) || dotnet::IsNoToken(id)) return Gap::Unchanged;

    if (lastId == Id::Dot || id == Id::Dot) {
        bool isNumber = Id::IsNumberClassificationType(lastId) || Id::IsNumberClassificationType(id);
        // Beside a number the dot might be read as part of it, and `?` may belong to `?.` or to a
        // condition.
        bool isUnknown = isNumber || lastId == Id::QuestionMark || lastId == id || sign != Sign::None;
        return isUnknown ? Gap::Unchanged : Gap::Nothing;
    }
    bool isDotLike = lastId == Id::NamespaceAliasQualifier || id == Id::NamespaceAliasQualifier ||
                     lastId == Id::OperatorPointerDereference || id == Id::OperatorPointerDereference;
    if (isDotLike) return Gap::Nothing;

    bool isBehindSeparator = lastId == Id::SemiColon || lastId == Id::Comma;
    bool isClosing = id == Id::CloseParenthesis || id == Id::CloseSquareBrace;
    // `a , b` loses its first blank, but `[,]` and `for (;;)` keep what they have between their
    // separators.
    if (id == Id::SemiColon || id == Id::Comma || isClosing) return isBehindSeparator ? Gap::Unchanged : Gap::Nothing;
    if (lastId == Id::OpenParenthesis || lastId == Id::OpenSquareBrace) return Gap::Nothing;

    // Must come after the brackets: `( -a` is settled without knowing the sign, while `List<int>
    // a` is not.
    if (lastSign == Sign::Unknown || sign == Sign::Unknown) return Gap::Unchanged;
    if (sign == Sign::Postfix) return Gap::Nothing;
    if (lastSign == Sign::Prefix) {
        // `! a` becomes `!a`. A `-` or `+` is left as typed, and so is any sign before another
        // sign: joining `- -a` would make `--a` of it.
        bool isAlone = lastId == Id::OperatorNegation || lastId == Id::OperatorOnesComplement ||
                       lastId == Id::OperatorIncrement || lastId == Id::OperatorDecrement;
        return isAlone && sign == Sign::None ? Gap::Nothing : Gap::Unchanged;
    }
    if (lastSign == Sign::Postfix && lastId == Id::OperatorNegation) return Gap::Unchanged;
    if (id == Id::OpenCurlyBrace) return lastId == Id::OpenCurlyBrace ? Gap::Unchanged : Gap::Blank;
    // Colons stand in labels, base lists, named arguments and conditions, and `?` also behind
    // types, each with its own habit.
    if (id == Id::Colon || lastId == Id::Colon || id == Id::QuestionMark || lastId == Id::QuestionMark)
        return Gap::Unchanged;
    // `}else` gets its blank here. The next rule leaves the other neighbours of braces alone, so
    // `{ }` and `{}` both stay.
    if (lastId == Id::CloseCurlyBrace && (sign == Sign::Binary || IsWord(id))) return Gap::Blank;
    if (lastId == Id::OpenCurlyBrace || id == Id::CloseCurlyBrace || lastId == Id::CloseCurlyBrace) return Gap::Unchanged;
    if (id == Id::OpenParenthesis || id == Id::OpenSquareBrace) return FindBeforeBracket(place, lastId);
    if (lastId == Id::CloseParenthesis && !IsBehindCondition(place)) {
        // What stands in the parentheses may be a type that the value is made to fit.
        bool isValue = (IsWord(id) && !IsBinaryWord(id)) || IsEndOfText(id) || id == Id::InterpolatedStringStart ||
                       sign == Sign::Prefix;
        return isValue ? Gap::Unchanged : Gap::Blank;
    }
    return Gap::Blank;
}

Gap Gaps::FindBeforeBracket(int32_t place, int32_t lastId) const {
    // Asked before the name-like words, so that `if (a) (b)` and `a = (b)` get a blank. `f (`
    // falls through to nothing, and `if(` to the blank at the end.
    if (IsBehindCondition(place) || lastSign == Sign::Binary) return Gap::Blank;
    if (IsNameLike(lastId) || IsEndOfText(lastId) || lastId == Id::CloseParenthesis || lastSign == Sign::Postfix)
        return Gap::Nothing;
    // A `]` may close an index or an attribute, and `async (` may be a lambda or a call.
    bool isUnknown = lastId == Id::CloseSquareBrace || lastId == Id::KeywordDelegate || lastId == Id::ContextualKeywordAsync;
    return isUnknown ? Gap::Unchanged : Gap::Blank;
}

}  // namespace veltramond::languages::csharp
