/*
 * Decides by looking ahead which construct begins at a place, where C# needs more than one token
 * to tell. Each function takes the reader and a token index, reads without moving the reader, and
 * answers a yes or no, a kind, or the index behind what it went over, with a negative index for
 * failure. TypeScan is the base: casts, lambdas, patterns and statements ask what follows a type,
 * and the heads of members are a type, an optional interface and a name. IsMemberBody and
 * HasMembers then judge braces by their first contents. Since code may be half typed, line starts,
 * gaps between tokens and missing partners count as evidence.
 */
#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"

#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/text/model/text_buffer_reader.h"

#include <array>
#include <string_view>

namespace veltramond::languages::csharp {
namespace {

using Id = CSharpTokenId;
using Reader = CSharpTokenReader;

/// Goes over a type. Types nest as deep as somebody types them, so what is open lies on a stack.
class TypeScan {
public:
    // The limit is counted from the first token and is tested between rounds, so an endless list
    // of arguments gives up.
    TypeScan(const Reader& reader, int32_t place, TypeContext context)
        : reader(reader), place(place), limit(place + LongestType), context(context) {}

    // Each round reads one start and then whatever may end behind it. In `A<B>[] x`, with `A` at
    // 0, ReadStart goes over `A<B`, ReadEnds closes `>` and takes `[]`, and the answer is 6, the
    // place of `x`.
    int32_t Run() {
        while (place < limit && ReadStart())
            if (ReadEnds()) return place;
        return -1;
    }
    /// Goes from the opening bracket of type arguments behind the closing one.
    int32_t RunOverArguments() {
        // The place must be that of the `<`, which is not checked. The flag stops the scan right
        // behind the matching `>`, before suffixes or a further `.C` are read.
        ++place;
        isOverBehindArguments = true;
        return Open(Arguments) ? Run() : -1;
    }

private:
    static constexpr int32_t LongestType = 500;
    // A tuple begins as Tuple and becomes LongTuple at its first comma. Only the latter may be
    // closed, so `(int)` is no type.
    enum Bracket : uint8_t { Arguments, FunctionPointer, Tuple, LongTuple };

    int32_t NextId(int32_t count = 0) const { return reader.IdAt(place + count); }
    bool IsIn(Bracket bracket) const { return depth > 0 && open[size_t(depth) - 1] == bracket; }
    bool Open(Bracket bracket) {
        // At 50 open brackets the scan fails instead of writing past the array, and Run answers
        // -1.
        if (size_t(depth) == open.size()) return false;
        open[size_t(depth++)] = bracket;
        return true;
    }

    /// Up to where a type may be complete.
    bool ReadStart() {
        // Goes round once for each opening bracket, since a type has to follow it: `(A<int` opens
        // two before it returns.
        while (true) {
            int32_t id = NextId();
            if (id == Id::Identifier) {
                ++place;
                if (!ReadNames()) return false;
                if (NextId() != Id::OperatorLessThan) return true;
                ++place;
                if (!Open(Arguments)) return false;
            } else if (id == Id::OpenParenthesis) {
                ++place;
                if (!Open(Tuple)) return false;
            } else if (id == Id::KeywordDelegate) {
                // `delegate` without `*` is an anonymous method or a declaration, and no type.
                if (!ReadFunctionPointer()) return false;
            } else if (IsIn(FunctionPointer) &&
                       (id == Id::KeywordRef || id == Id::KeywordReadOnly || id == Id::KeywordIn || id == Id::KeywordOut)) {
                // Words such as `ref` may stand in front of a type just in the list of a function
                // pointer, as in `delegate*<ref int, void>`.
                ++place;
            } else {
                // `void` is a type only as `void*` or in the list of a function pointer, where it
                // may be what is returned.
                bool isPlainVoid =
                    id == Id::KeywordVoid && NextId(1) != Id::OperatorMultiplication && !IsIn(FunctionPointer);
                if (!Id::IsNativeType(id) || isPlainVoid) return false;
                ++place;
                return true;
            }
        }
    }

    // A dot without a name behind it makes the whole type fail, so `a.` is not taken for the type
    // `a`.
    bool ReadNames() {
        while (NextId() == Id::Dot || NextId() == Id::NamespaceAliasQualifier) {
            if (NextId(1) != Id::Identifier) return false;
            place += 2;
        }
        return true;
    }

    // Goes over `delegate* unmanaged[Cdecl]<` and leaves the types inside to the normal rounds.
    // The square brackets are skipped whole, whatever they hold.
    bool ReadFunctionPointer() {
        if (NextId(1) != Id::OperatorMultiplication) return false;
        place += 2;
        if (NextId() == Id::ContextualKeywordManaged || NextId() == Id::ContextualKeywordUnmanaged) ++place;
        if (NextId() == Id::OpenSquareBrace) place = reader.Behind(place);
        if (NextId() != Id::OperatorLessThan) return false;
        ++place;
        return Open(FunctionPointer);
    }

    /// Answers whether the whole type is complete. Otherwise another one follows, or none can.
    bool ReadEnds() {
        while (true) {
            ReadSuffixes();
            if (depth == 0) return true;
            // Copied, because the bracket is still needed after it has been taken off the stack
            // below.
            Bracket bracket = open[size_t(depth) - 1];
            bool isTuple = bracket == Tuple || bracket == LongTuple;
            // Elements of a tuple may have names, as in `(int a, string b)`.
            if (isTuple && NextId() == Id::Identifier) ++place;
            if (NextId() == Id::Comma) {
                if (isTuple) open[size_t(depth) - 1] = LongTuple;
                ++place;
                return false;
            }
            bool isClosed =
                isTuple ? bracket == LongTuple && NextId() == Id::CloseParenthesis : NextId() == Id::OperatorGreaterThan;
            if (!isClosed) {
                // Returning false normally asks Run for another type. Moving to the limit makes
                // its loop end with -1 instead.
                place = limit;
                return false;
            }
            --depth;
            ++place;
            // Must come before the loop goes round again, or `[]` and `?` behind the arguments
            // would be read as well.
            if (depth == 0 && isOverBehindArguments) return true;
            // Behind other brackets, or without a further name, the loop goes on, as suffixes may
            // follow and an outer bracket may close here.
            if (bracket != Arguments || NextId() != Id::Dot || NextId(1) != Id::Identifier) continue;
            // More of the name, such as `A<B>.C`.
            ++place;
            return false;
        }
    }

    void ReadSuffixes() {
        while (true) {
            int32_t id = NextId();
            if (id == Id::QuestionMark) {
                // Inside brackets a question mark belongs to the type. At the outermost level of
                // an expression it may also begin `a ? b : c`, so the type ends in front of it
                // unless IsNullableMark agrees.
                if (depth == 0 && context == TypeContext::Expression && !IsNullableMark(reader, place)) return;
                ++place;
            } else if (id == Id::OperatorMultiplication) {
                // Any `*` is taken as a pointer, also the one in `a * b`. Callers that may meet a
                // product have to rule it out, as IsVariableInTuple does.
                ++place;
            } else if (id == Id::OpenSquareBrace && (NextId(1) == Id::CloseSquareBrace || NextId(1) == Id::Comma)) {
                place = reader.Behind(place);
            } else {
                return;
            }
        }
    }

    const Reader& reader;
    int32_t place;
    int32_t limit;
    TypeContext context;
    std::array<Bracket, 50> open;
    int32_t depth = 0;
    bool isOverBehindArguments = false;
};

/// Whether an operand begins with the token. Signs that may also stand between two operands are left out.
bool IsOperandStart(int32_t id) {
    // Names and native types count, since `int.Parse(s)` is an operand too.
    if (id == Id::Identifier || Id::IsLiteral(id) || Id::IsNativeType(id)) return true;
    switch (id) {
        case Id::OpenParenthesis:
        case Id::OperatorOnesComplement:
        case Id::KeywordBase:
        case Id::KeywordChecked:
        case Id::KeywordDefault:
        case Id::KeywordDelegate:
        case Id::KeywordFalse:
        case Id::KeywordNew:
        case Id::KeywordNull:
        case Id::KeywordSizeOf:
        case Id::KeywordStackAlloc:
        case Id::KeywordStatic:
        case Id::KeywordThis:
        case Id::KeywordThrow:
        case Id::KeywordTrue:
        case Id::KeywordTypeOf:
        case Id::KeywordUnchecked:
        case Id::ContextualKeywordAsync:
        case Id::ContextualKeywordAwait:
        case Id::ContextualKeywordField:
        case Id::ContextualKeywordNameOf:
            return true;
        default:
            return false;
    }
}

// Adds the signs that may also follow an operand. Callers keep the two sets apart where `(a) - b`
// could be a subtraction.
bool IsOperandStartOrSign(int32_t id) {
    switch (id) {
        case Id::OperatorAddition:
        case Id::OperatorSubtraction:
        case Id::OperatorMultiplication:
        case Id::OperatorBitwiseAnd:
        case Id::OperatorNegation:
        case Id::OperatorIncrement:
        case Id::OperatorDecrement:
        case Id::OperatorExclusiveOr:
        case Id::OperatorRange:
        case Id::OpenSquareBrace:
            return true;
        default:
            return IsOperandStart(id);
    }
}

/// Whether a colon ends what begins behind a question mark.
bool HasColonAhead(const Reader& reader, int32_t place) {
    // Brackets are stepped over whole, so a colon inside them does not count. The depth counts
    // inner conditionals: in `b ? c : d : e` the first colon belongs to the inner question mark,
    // and the second finds depth 0 and answers true.
    constexpr int32_t LongestSearch = 200;
    int32_t depth = 0;
    for (int32_t count = 0; count < LongestSearch; ++count, place = reader.Behind(place)) {
        switch (reader.IdAt(place)) {
            case Id::QuestionMark:
                // Marks of nullable types and `?.` or `?[` have no colon of their own, so counting
                // them would use up the one that is looked for.
                if (IsOperandStartOrSign(reader.IdAt(place + 1)) && !IsConditionalAccess(reader, place)) ++depth;
                break;
            case Id::Colon:
                if (depth-- == 0) return true;
                break;
            // Stops on the `>`, as the loop itself steps behind it. If the scan fails, the sign is
            // a plain comparison. The context must stay Declaration: with Expression, TypeScan
            // would ask IsNullableMark, which calls this function again.
            case Id::OperatorLessThan:
                // Commas between the arguments of a type end nothing.
                if (int32_t end = TypeScan(reader, place, TypeContext::Declaration).RunOverArguments(); end > 0)
                    place = end - 1;
                break;
            case Id::SemiColon:
            case Id::Comma:
            case Id::CloseParenthesis:
            case Id::CloseSquareBrace:
            case Id::CloseCurlyBrace:
            case Id::InterpolatedCodeEnd:
            case Id::DocumentEnd:
                // Opening brackets were stepped over with their contents, so a closing one found
                // here ends the surrounding expression.
                return false;
        }
    }
    return false;
}

/// Whether there are only names and dots.
bool IsPlainName(const Reader& reader, int32_t place, int32_t end) {
    for (; place < end; ++place) {
        int32_t id = reader.IdAt(place);
        if (id != Id::Identifier && id != Id::Dot && id != Id::NamespaceAliasQualifier) return false;
    }
    return true;
}

}  // namespace

// Takes several sections in a row, as in `[A] [B] int x`, and answers the same place where there
// are none. A collection expression looks alike, so callers ask this where attributes may stand.
int32_t BehindAttributes(const Reader& reader, int32_t place) {
    while (reader.IdAt(place) == Id::OpenSquareBrace) place = reader.Behind(place);
    return place;
}

// Types

int32_t BehindType(const Reader& reader, int32_t place, TypeContext context) {
    // Answers the index behind the type, or -1 where there is no complete one.
    return TypeScan(reader, place, context).Run();
}

bool IsNullableMark(const Reader& reader, int32_t place) {
    int32_t next = reader.IdAt(place + 1);
    // `int?[] a`, `case int?[]:`, but `a ? [] : b`
    bool isTight = reader.EndOffsetAt(place) == reader.StartOffsetAt(place + 1);
    // In `int?[]` the signs touch, which settles it. With a gap, `a ? [] : b` has a colon right
    // behind the rank and is left to the next test, which finds that colon and answers false.
    if (IsRank(reader, place + 1) && (isTight || reader.IdAt(reader.Behind(place + 1)) != Id::Colon)) return true;
    if (next == Id::OpenParenthesis || next == Id::OpenSquareBrace) return !HasColonAhead(reader, place + 1);
    // With no operand behind it, as in `int?)`, the mark is part of the type. A clear operand
    // makes it a conditional. A sign can be either: `x as int? - 1` has no colon ahead, `a ? -b :
    // c` has one.
    return !IsOperandStartOrSign(next) || (!IsOperandStart(next) && !HasColonAhead(reader, place + 1));
}

bool IsRank(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) != Id::OpenSquareBrace) return false;
    int32_t next = reader.IdAt(place + 1);
    // While somebody types `int[` in front of a name, the bracket has no partner yet and still
    // counts as a rank.
    bool isUnfinished = next == Id::Identifier && reader.PartnerOf(place) < 0;
    return next == Id::CloseSquareBrace || next == Id::Comma || isUnfinished;
}

bool IsDiscard(const Reader& reader, int32_t place) {
    int32_t start = reader.StartOffsetAt(place);
    // `_` has the id of any name, so its text decides. The length is compared first, which spares
    // fetching the text of longer names.
    return reader.IdAt(place) == Id::Identifier && reader.EndOffsetAt(place) == start + 1 &&
           reader.Reader().GetSubstring(start, 1) == u"_";
}

bool IsVariable(const Reader& reader, int32_t place) {
    // What follows `var` is not looked at, so `var (a, b)` passes as well.
    if (reader.IdAt(place) == Id::ContextualKeywordVar) return true;
    int32_t name = BehindType(reader, place);
    return name >= 0 && reader.IdAt(name) == Id::Identifier;
}

bool IsVariableInTuple(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) == Id::ContextualKeywordVar) return true;
    int32_t name = BehindType(reader, place);
    // In `(a * b, c)` the scan takes `a *` for a pointer type and `b` for its name. Refusing
    // pointers keeps this a product.
    if (name < 0 || reader.IdAt(name) != Id::Identifier || reader.IdAt(name - 1) == Id::OperatorMultiplication) return false;
    // A declared element ends right behind its name, with a comma or the closing parenthesis.
    return reader.IdAt(name + 1) == Id::Comma || reader.IdAt(name + 1) == Id::CloseParenthesis;
}

// Expressions

bool IsConditionalAccess(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) != Id::QuestionMark) return false;
    // `a?[0]` and `a ? [0] : b` differ just in the gap behind the question mark.
    bool isIndex =
        reader.IdAt(place + 1) == Id::OpenSquareBrace && reader.EndOffsetAt(place) == reader.StartOffsetAt(place + 1);
    return isIndex || reader.IdAt(place + 1) == Id::Dot;
}

bool IsGenericName(const Reader& reader, int32_t place) {
    if (reader.IdAt(place + 1) != Id::OperatorLessThan || reader.IdAt(place) != Id::Identifier) return false;
    // `Map<,>.Count`
    int32_t behindCommas = place + 2;
    while (reader.IdAt(behindCommas) == Id::Comma) ++behindCommas;
    if (reader.IdAt(behindCommas) == Id::OperatorGreaterThan) return true;
    int32_t end = TypeScan(reader, place + 1, TypeContext::Declaration).RunOverArguments();
    if (end < 0) return false;
    int32_t next = reader.IdAt(end);
    // In `a < b >> c` the scan closes at the first `>`. The second one touches it, so the two are
    // a shift and not the end of type arguments.
    bool isShift = next == Id::OperatorGreaterThan && reader.StartOffsetAt(end) == reader.EndOffsetAt(end - 1);
    // A parenthesis or bracket also begins an operand, so it is asked for first: `f<int>(x)` is
    // generic. In `a < b > c` an operand follows and the name is not generic, while
    // `List<int>.Empty` goes on with a dot and is.
    return next == Id::OpenParenthesis || next == Id::OpenSquareBrace || (!isShift && !IsOperandStartOrSign(next));
}

bool IsLambda(const Reader& reader, int32_t place) {
    // The parameters themselves are not read. The arrow behind the closing parenthesis is enough.
    auto isArrowBehind = [&reader](int32_t parenthesis) {
        return reader.IdAt(parenthesis) == Id::OpenParenthesis && reader.IdAt(reader.Behind(parenthesis)) == Id::Lambda;
    };
    place = BehindAttributes(reader, place);
    int32_t id = reader.IdAt(place);
    while (id == Id::ContextualKeywordAsync || id == Id::KeywordStatic) id = reader.IdAt(++place);
    if (id == Id::OpenParenthesis) return isArrowBehind(place);
    if (id != Id::Identifier && !Id::IsNativeType(id)) return false;
    // The next token decides the short forms: `x => x` at once, and `int (a) => a` by its arrow.
    int32_t next = reader.IdAt(place + 1);
    if (next == Id::Lambda) return true;
    // It may say what it answers.
    if (next == Id::OpenParenthesis) return isArrowBehind(place + 1);
    if (next != Id::OperatorLessThan && next != Id::QuestionMark) return false;
    // `a ? () => b : c`
    int32_t behindType = BehindType(reader, place, TypeContext::Expression);
    // In `int? (a) => a` no colon follows, so the type takes the question mark and the parenthesis
    // is found behind it. In the conditional above the type ends in front of the mark, and the
    // answer is false.
    return behindType >= 0 && isArrowBehind(behindType);
}

bool IsCast(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) != Id::OpenParenthesis) return false;
    int32_t end = BehindType(reader, place + 1);
    if (end < 0 || reader.IdAt(end) != Id::CloseParenthesis) return false;
    int32_t next = reader.IdAt(end + 1);
    // `(int) -1` can only be a cast, but `(a) - b` may be a subtraction. So behind a plain name a
    // sign is not enough.
    if (!IsPlainName(reader, place + 1, end)) return IsOperandStartOrSign(next);
    // `!` may also follow a value, as in `(a)!.b`. It speaks for a cast only if an operand comes
    // behind it.
    return IsOperandStart(next) || (next == Id::OperatorNegation && IsOperandStart(reader.IdAt(end + 2)));
}

bool IsTuple(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) != Id::OpenParenthesis) return false;
    int32_t end = reader.PartnerOf(place);
    if (end < 0) return false;
    // A named element such as `(a: 1` is enough, even before its comma is found.
    if (reader.IdAt(place + 2) == Id::Colon) return true;
    // Steps over inner brackets whole, so the comma in `(f(a, b))` does not count.
    for (int32_t each = place + 1; each < end; each = reader.Behind(each))
        if (reader.IdAt(each) == Id::Comma) return true;
    return false;
}

// Tells the plain `x is int` from patterns. In `x is int && y` the type is followed by `&&`, so
// this is a type test. In `x is int n` a name follows, and `and`, `or` or an opening bracket would
// also make it a pattern.
bool IsTypeTest(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) == Id::OpenParenthesis || IsDiscard(reader, place)) return false;
    int32_t end = BehindType(reader, place, TypeContext::Expression);
    if (end < 0) return false;
    int32_t next = reader.IdAt(end);
    return next != Id::Identifier && next != Id::ContextualKeywordAnd && next != Id::ContextualKeywordOr &&
           next != Id::OpenCurlyBrace && next != Id::OpenParenthesis && next != Id::OpenSquareBrace;
}

PatternKind PatternAt(const Reader& reader, int32_t place) {
    int32_t id = reader.IdAt(place);
    if (id == Id::OpenCurlyBrace) return PatternKind::Compound;
    if (id == Id::OpenSquareBrace) return PatternKind::List;
    if (id == Id::OpenParenthesis) {
        int32_t next = reader.IdAt(reader.Behind(place));
        // Parentheses may group a pattern or a value. `(A + B) * 2` goes on with an operator and
        // `(int) 1` is a cast, so both are constants.
        bool isOperand = IsCast(reader, place) || next == Id::OperatorAddition || next == Id::OperatorSubtraction ||
                         next == Id::OperatorMultiplication || next == Id::OperatorDivision || next == Id::Dot;
        return isOperand ? PatternKind::Constant : PatternKind::Compound;
    }
    int32_t end = BehindType(reader, place, TypeContext::Expression);
    // Literals and comparisons such as `> 5` begin no type and end up here.
    if (end < 0) return PatternKind::Constant;
    int32_t next = reader.IdAt(end);
    if (next == Id::OpenCurlyBrace || next == Id::OpenParenthesis) return PatternKind::Compound;
    if (next == Id::Identifier) return PatternKind::Declaration;
    // Has to come before the last test, where `_` would pass as a plain name and become a
    // constant.
    if (IsDiscard(reader, place)) return PatternKind::Discard;
    // `Color.Red` could be a type or a constant, and is answered as a constant. In `int.MaxValue`
    // the type ends in front of the dot, which also makes it one. `int` and `List<int>` remain
    // types.
    return IsPlainName(reader, place, end) || next == Id::Dot ? PatternKind::Constant : PatternKind::Type;
}

// Statements and declarations

StatementKind StatementAt(const Reader& reader, int32_t place) {
    int32_t start = place;
    place = BehindAttributes(reader, place);
    // Attributes in front speak for a local function, as do the modifiers below.
    bool isFunction = place > start;
    int32_t id = reader.IdAt(place);
    while (id == Id::KeywordStatic || id == Id::ContextualKeywordAsync || id == Id::KeywordUnsafe ||
           id == Id::KeywordExtern) {
        id = reader.IdAt(++place);
        isFunction = true;
    }
    // `unsafe {` is a block and `static delegate` an anonymous function, so the words before do
    // not make a local function here.
    if (id == Id::OpenCurlyBrace || id == Id::KeywordDelegate) isFunction = false;
    while (id == Id::KeywordRef || id == Id::KeywordReadOnly || id == Id::ContextualKeywordScoped) id = reader.IdAt(++place);
    if (id == Id::ContextualKeywordVar) return StatementKind::Variables;
    if (isFunction) return StatementKind::Function;
    // Asked apart, because BehindType refuses a plain `void`.
    if (id == Id::KeywordVoid && reader.IdAt(place + 1) != Id::OperatorMultiplication) return StatementKind::Function;
    int32_t name = BehindType(reader, place);
    if (name < 0 || reader.IdAt(name) != Id::Identifier) return StatementKind::Other;

    int32_t next = reader.IdAt(name + 1);
    // `a ? b : c`
    if (next == Id::Colon) return StatementKind::Other;
    bool hasParameters = next == Id::OpenParenthesis || next == Id::OperatorLessThan;
    // An unfinished line would go on with the first word of the next one.
    if (!reader.IsFirstOnLine(name)) return hasParameters ? StatementKind::Function : StatementKind::Variables;
    if (next == Id::OpenParenthesis) {
        // With `foo` on one line and `bar(1);` on the next, `bar` looks like the name of a
        // function of type `foo`. Without a body behind the parentheses it is a call.
        int32_t behind = reader.IdAt(reader.Behind(name + 1));
        bool hasBody = behind == Id::OpenCurlyBrace || behind == Id::Lambda || behind == Id::ContextualKeywordWhere;
        return hasBody ? StatementKind::Function : StatementKind::Other;
    }
    bool isDeclared = next == Id::OperatorAssignment || next == Id::SemiColon || next == Id::Comma;
    return isDeclared ? StatementKind::Variables : StatementKind::Other;
}

bool IsUsingDirective(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) == Id::ContextualKeywordGlobal) return true;
    if (reader.IdAt(place) != Id::KeywordUsing) return false;
    int32_t next = reader.IdAt(place + 1);
    if (next == Id::KeywordStatic || next == Id::KeywordUnsafe) return true;
    bool isAlias = next == Id::Identifier && reader.IdAt(place + 2) == Id::OperatorAssignment;
    // `using (` is a statement, and `using Stream s` declares a variable. `using System.Text;` has
    // no name behind the type and is a directive.
    return isAlias || (next != Id::OpenParenthesis && !IsVariable(reader, place + 1));
}

bool IsGlobalAttribute(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) != Id::OpenSquareBrace || reader.IdAt(place + 2) != Id::Colon) return false;
    int32_t start = reader.StartOffsetAt(place + 1);
    // The word in front of the colon is compared by its text, so `[return: X]` is answered with
    // false.
    std::u16string target = reader.Reader().GetSubstring(start, reader.EndOffsetAt(place + 1) - start);
    return target == u"assembly" || target == u"module";
}

namespace {

/// `clas`, `inter`
bool IsStartOfTypeWord(const Reader& reader, int32_t place) {
    // The length of `interface`, the longest word compared below. Longer names are refused without
    // fetching their text.
    constexpr int32_t LongestWord = 9;
    int32_t start = reader.StartOffsetAt(place), length = reader.EndOffsetAt(place) - start;
    if (reader.IdAt(place) != Id::Identifier || length > LongestWord) return false;
    std::u16string word = reader.Reader().GetSubstring(start, length);
    for (std::u16string_view whole : {u"class", u"struct", u"interface", u"record"})
        if (whole.starts_with(word)) return true;
    return false;
}

/// Whether there is something in braces, and no accessors.
bool HasMembers(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) != Id::OpenCurlyBrace) return false;
    place = BehindAttributes(reader, place + 1);
    // Accessors may have these modifiers, too: `{ private set; }` holds no members.
    while (reader.IdAt(place) == Id::KeywordPrivate || reader.IdAt(place) == Id::KeywordProtected ||
           reader.IdAt(place) == Id::KeywordInternal || reader.IdAt(place) == Id::KeywordReadOnly)
        ++place;
    switch (reader.IdAt(place)) {
        case Id::CloseCurlyBrace:
        case Id::ContextualKeywordGet:
        case Id::ContextualKeywordSet:
        case Id::ContextualKeywordInit:
            return false;
        default:
            return true;
    }
}

}  // namespace

// In `clas Foo { int x; }` the word begins `class`, the name is on the same line, and the braces
// hold something other than accessors, so the answer is true. Without a name, the braces have to
// follow at once.
bool IsUnfinishedTypeWord(const Reader& reader, int32_t place) {
    constexpr int32_t LongestHead = 200;
    if (!IsStartOfTypeWord(reader, place)) return false;
    ++place;
    if (reader.IdAt(place) != Id::Identifier) return HasMembers(reader, place);
    // A name on the next line belongs to other code.
    if (reader.IsFirstOnLine(place)) return false;
    ++place;
    if (reader.IdAt(place) == Id::OperatorLessThan)
        place = TypeScan(reader, place, TypeContext::Declaration).RunOverArguments();
    if (place < 0) return false;
    // A method looks the same up to its body.
    bool canBeMethod = reader.IdAt(place) == Id::OpenParenthesis;
    if (canBeMethod) place = reader.Behind(place);
    if (reader.IdAt(place) == Id::Colon || reader.IdAt(place) == Id::ContextualKeywordWhere) {
        // Walks over base types and constraints to the brace. If the count runs out first, both
        // tests at the end answer false, as they ask for a brace at this place.
        for (int32_t count = 0; count < LongestHead && reader.IdAt(place) != Id::OpenCurlyBrace; ++count) {
            int32_t id = reader.IdAt(place);
            if (id == Id::SemiColon || id == Id::CloseCurlyBrace || id == Id::DocumentEnd) return false;
            place = reader.Behind(place);
        }
    }
    return canBeMethod ? IsMemberBody(reader, place) : HasMembers(reader, place);
}

bool IsStrayInHead(const Reader& reader, int32_t place) {
    constexpr int32_t MostWords = 30;
    const int32_t start = place;
    // Passes over just what can stand in the head of a type: names, separators, angle brackets and
    // `where`. Anything else shows that the words belong to other code.
    for (; place - start < MostWords; ++place) {
        switch (reader.IdAt(place)) {
            case Id::Identifier:
            case Id::Colon:
            case Id::Comma:
            case Id::Dot:
            case Id::OperatorLessThan:
            case Id::OperatorGreaterThan:
            case Id::ContextualKeywordWhere:
                continue;
            case Id::OpenCurlyBrace: {
                // A type that has lost its own brace has members below.
                bool isEmpty = reader.IdAt(place + 1) == Id::CloseCurlyBrace && !reader.IsFirstOnLine(start);
                // With the brace right at the start, nothing is stray.
                return place > start && (HasMembers(reader, place) || isEmpty);
            }
            default:
                return false;
        }
    }
    return false;
}

bool IsTypeDeclaration(const Reader& reader, int32_t place) {
    place = BehindAttributes(reader, place);
    while (true) {
        switch (reader.IdAt(place)) {
            case Id::KeywordClass:
            case Id::KeywordStruct:
            case Id::KeywordInterface:
            case Id::KeywordEnum:
            case Id::ContextualKeywordRecord:
            case Id::ContextualKeywordUnion:
                return true;
            case Id::KeywordDelegate:
                // `delegate*` begins the type of a member, not a declaration.
                return reader.IdAt(place + 1) != Id::OperatorMultiplication;
            case Id::KeywordPublic:
            case Id::KeywordPrivate:
            case Id::KeywordProtected:
            case Id::KeywordInternal:
            case Id::KeywordAbstract:
            case Id::KeywordSealed:
            case Id::KeywordStatic:
            case Id::KeywordNew:
            case Id::KeywordUnsafe:
            case Id::KeywordReadOnly:
            case Id::KeywordRef:
            case Id::ContextualKeywordClosed:
            case Id::ContextualKeywordPartial:
            case Id::ContextualKeywordFile:
                ++place;
                break;
            default:
                // Behind any modifiers, the word may be a half-typed `class`, as in `public clas
                // Foo {`.
                return IsUnfinishedTypeWord(reader, place);
        }
    }
}

bool IsInterfaceOfMember(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) != Id::Identifier) return false;
    int32_t end = place + 1;
    // BehindType would not do here, since it would take `.Count` in `IList<int>.Count` as more of
    // the type. This scan stops in front of the dot.
    if (reader.IdAt(end) == Id::OperatorLessThan) end = TypeScan(reader, end, TypeContext::Declaration).RunOverArguments();
    return end >= 0 && (reader.IdAt(end) == Id::Dot || reader.IdAt(end) == Id::NamespaceAliasQualifier);
}

namespace {

/// Behind the name of an interface in front of a member.
int32_t BehindInterface(const Reader& reader, int32_t place) {
    while (IsInterfaceOfMember(reader, place)) {
        // Each round goes behind one dot. In `A.B<int>.C`, with `A` at 0, the places are 2 and
        // then 7, where no dot follows `C`. The arguments have just been scanned by the condition,
        // so their end is valid.
        ++place;
        if (reader.IdAt(place) == Id::OperatorLessThan)
            place = TypeScan(reader, place, TypeContext::Declaration).RunOverArguments();
        ++place;
    }
    return place;
}

/// Behind a type and the name of a member, or -1.
int32_t BehindName(const Reader& reader, int32_t place) {
    while (reader.IdAt(place) == Id::KeywordStatic) ++place;
    int32_t name = reader.IdAt(place) == Id::KeywordVoid ? place + 1 : BehindType(reader, place);
    if (name < 0) return -1;
    name = BehindInterface(reader, name);
    int32_t next = reader.IdAt(name + 1);
    // An indexer has no name, so the place behind its parameters is answered.
    if (reader.IdAt(name) == Id::KeywordThis && next == Id::OpenSquareBrace) return reader.Behind(name + 1);
    if (reader.IdAt(name) != Id::Identifier) return -1;
    // Goes behind the type parameters, so that callers find the parenthesis or brace at the same
    // place for `F(` and `F<T>(`.
    return next == Id::OperatorLessThan ? TypeScan(reader, name + 1, TypeContext::Declaration).RunOverArguments() : name + 1;
}

}  // namespace

// BehindName skips `static` but no other modifier, so the place must lie behind those. A
// constructor has no type in front of its name and does not count.
bool IsMethodHead(const Reader& reader, int32_t place) {
    int32_t behind = BehindName(reader, place);
    return behind >= 0 && reader.IdAt(behind) == Id::OpenParenthesis;
}

// Also true for properties and indexers with braces. Fields are not recognised, and neither are
// members with an arrow right behind the name.
bool IsMemberHead(const Reader& reader, int32_t place) {
    int32_t behind = BehindName(reader, place);
    return behind >= 0 && (reader.IdAt(behind) == Id::OpenParenthesis || reader.IdAt(behind) == Id::OpenCurlyBrace);
}

// The place is that of the name or its interface, behind the type.
MemberKind MemberAt(const Reader& reader, int32_t place) {
    int32_t start = place;
    place = BehindInterface(reader, place);
    int32_t id = reader.IdAt(place);
    if (id == Id::KeywordThis) return MemberKind::Indexer;
    if (id == Id::KeywordOperator) return MemberKind::Operator;
    if (id != Id::Identifier) return MemberKind::None;
    if (reader.IsFirstOnLine(start)) {
        // The line before may have lost its name.
        int32_t next = BehindType(reader, start);
        // With `public int` on one line and `Foo name;` on the next, `Foo` would become the name
        // of the first member. A type and a name together show that it begins another one.
        if (next >= 0 && reader.IdAt(next) == Id::Identifier) return MemberKind::None;
    }
    int32_t next = reader.IdAt(place + 1);
    int32_t behind =
        next == Id::OperatorLessThan ? TypeScan(reader, place + 1, TypeContext::Declaration).RunOverArguments() : place + 1;
    // Braces with members in them are the body of a type, so this is no property.
    if (behind >= 0 && IsMemberBody(reader, behind)) return MemberKind::None;
    if (next == Id::OpenParenthesis || next == Id::OperatorLessThan) return MemberKind::Method;
    // Whatever is left counts as a field, also a name with nothing behind it yet.
    return next == Id::OpenCurlyBrace || next == Id::Lambda ? MemberKind::Property : MemberKind::Field;
}

namespace {

/// `string Name { get; }`, `void Close();`
bool IsMemberOfInterface(const Reader& reader, int32_t place) {
    int32_t behind = BehindName(reader, place);
    if (behind < 0) return false;
    int32_t id = reader.IdAt(behind);
    // A method with a body does not count, because a local function looks the same. A property
    // cannot stand in a method, so its brace is enough.
    return id == Id::OpenCurlyBrace || (id == Id::OpenParenthesis && reader.IdAt(reader.Behind(behind)) == Id::SemiColon);
}

/// `Name() {`
bool IsConstructor(const Reader& reader, int32_t place) {
    // A call ends with a semicolon, so a brace behind the parentheses cannot belong to a statement
    // of that form.
    return reader.IdAt(place + 1) == Id::OpenParenthesis && reader.IdAt(reader.Behind(place + 1)) == Id::OpenCurlyBrace;
}

/// Behind a field or a variable with its value, or -1.
int32_t BehindField(const Reader& reader, int32_t place) {
    int32_t behind = BehindName(reader, place);
    if (behind < 0 || (reader.IdAt(behind) != Id::OperatorAssignment && reader.IdAt(behind) != Id::SemiColon)) return -1;
    // Steps over brackets whole, so semicolons in the body of a lambda do not end the field. In
    // `int x = 1;`, with `int` at 0, the answer is 5. A closing brace or the end of the document
    // means that the semicolon is missing.
    while (reader.IdAt(behind) != Id::SemiColon) {
        if (reader.IdAt(behind) == Id::CloseCurlyBrace || reader.IdAt(behind) == Id::DocumentEnd) return -1;
        behind = reader.Behind(behind);
    }
    return behind + 1;
}

}  // namespace

// Tells the body of a type from that of a method or a property. In `{ int x; F(); }` the field is
// passed over, and `F();` is neither a constructor nor a member of an interface, so this is no
// member body.
bool IsMemberBody(const Reader& reader, int32_t place) {
    if (reader.IdAt(place) != Id::OpenCurlyBrace) return false;
    place = BehindAttributes(reader, place + 1);
    // Fields may look like variables.
    for (int32_t behind = BehindField(reader, place); behind >= 0; behind = BehindField(reader, place))
        place = BehindAttributes(reader, behind);
    // If the place moves on from here, a modifier such as `private` was found, which no statement
    // begins with.
    int32_t first = place;
    while (true) {
        switch (reader.IdAt(place)) {
            case Id::KeywordClass:
            case Id::KeywordStruct:
            case Id::KeywordInterface:
            case Id::KeywordEnum:
            case Id::KeywordEvent:
            case Id::KeywordNamespace:
            case Id::KeywordPublic:
            case Id::KeywordAbstract:
            case Id::KeywordVirtual:
            case Id::KeywordOverride:
            case Id::KeywordSealed:
            case Id::OperatorOnesComplement:
                return true;
            // Not yet proof, since accessors have these words as well: `{ private set; }` runs
            // into the case of `set` and answers false.
            case Id::KeywordPrivate:
            case Id::KeywordProtected:
            case Id::KeywordInternal:
            case Id::KeywordReadOnly:
                ++place;
                break;
            case Id::Identifier:
                if (IsConstructor(reader, place)) return true;
                return place > first || IsMemberOfInterface(reader, place);
            case Id::ContextualKeywordGet:
            case Id::ContextualKeywordSet:
            case Id::ContextualKeywordInit:
                return false;
            case Id::KeywordStatic:
                // Functions in a method may be static, too.
                if (reader.IdAt(place + 1) == Id::KeywordReadOnly) return true;
                [[fallthrough]];
            default:
                return place > first || IsMemberOfInterface(reader, place);
        }
    }
}

// Judges by the first thing inside, so empty braces do not count. A using statement is not taken
// for a directive.
bool IsNamespaceBody(const Reader& reader, int32_t place) {
    return reader.IdAt(place) == Id::OpenCurlyBrace &&
           (IsTypeDeclaration(reader, place + 1) || IsUsingDirective(reader, place + 1));
}

}  // namespace veltramond::languages::csharp
