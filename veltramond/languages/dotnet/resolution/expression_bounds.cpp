/*
 * Finds where an expression starts by stepping back from its end, and where type arguments or a
 * call end by reading ahead from a name. It goes by tokens alone and needs no tree, so it can work
 * on unfinished text. The searches share one reader: each sets its offset first, and setting it
 * back undoes steps that led nowhere. When the tokens do not form what is looked for, the answer
 * is empty.
 */
#include "veltramond/languages/dotnet/resolution/expression_bounds.h"

#include "veltramond/text/lexing/structure/token_kinds.h"

namespace veltramond::languages::dotnet {
namespace {

/// How many characters somebody looks back over, and how many tokens ahead.
constexpr int32_t BackwardLimit = 20'000;
// SkipTypeArguments counts its steps by this too, although it goes back. In the searches ahead,
// blanks use it up as well.
constexpr int ForwardLimit = 200;

/// Whether a value may end with the token, so that a dot or a bracket behind it goes on from there.
bool EndsValue(CaretToken token) {
    switch (token) {
        case CaretToken::Name:
        case CaretToken::Value:
        case CaretToken::Function:
        case CaretToken::Number:
        case CaretToken::Text:
        case CaretToken::TextPart:
        case CaretToken::Character:
        case CaretToken::CloseRound:
        case CaretToken::CloseSquare:
        case CaretToken::CloseCurly:
        case CaretToken::CloseAngle:
        case CaretToken::ExclamationMark:
            return true;
        default:
            return false;
    }
}

}  // namespace

// The steps read through the shared reader, so whoever moves the reader moves them too. Finish
// with one set of steps before starting another search.
text::BackwardSteps ExpressionBounds::StepsFrom(int32_t offset) {
    reader.SetOffset(offset);
    return {reader, table.tokenKinds, BackwardLimit};
}

// Each turn takes one part of a chain, from right to left, and moves the start to it. In `x =
// list[0].Name` with its end at 16, the start goes from 12 for `Name` to 8 for `[0]` and to 4 for
// `list`; the `=` before that is no dot, so 4 is returned.
std::optional<int32_t> ExpressionBounds::FindStart(int32_t end) {
    text::BackwardSteps steps = StepsFrom(end);
    std::optional<int32_t> start;
    // Braces belong to `new` only.
    bool isCall = false, needsNew = false;
    // Braces without a `new` before them are a block or something else that is no value, so the
    // start found so far is then given up.
    auto finish = [&] { return needsNew ? std::nullopt : start; };
    SkipContinuation(steps);
    while (auto step = steps.Next()) {
        CaretToken kind = table.kindOf(step->id);
        if (!EndsValue(kind)) return std::nullopt;
        SkipContinuation(steps);
        if (kind == CaretToken::ExclamationMark) {
            // In `a![0]` a value stands before the sign and the walk goes on to it. In `!(a).B`
            // there is none, so the expression starts at the parenthesis, which `start` still
            // holds.
            if (!EndsValue(KindOf(steps.Peek()))) return finish();
            continue;
        }
        if (kind == CaretToken::CloseAngle) {
            // The start is left alone here, as the name before the `<` sets it in the next turn.
            if (!SkipTypeArguments(steps)) return std::nullopt;
            continue;
        }
        start = step->startOffset;
        CaretToken before = KindOf(steps.Peek());
        bool isBracket = kind == CaretToken::CloseRound || kind == CaretToken::CloseSquare || kind == CaretToken::CloseCurly;
        // In `a?[0]` they touch, and in `b ? [0] : c` they do not.
        if (kind == CaretToken::CloseSquare && before == CaretToken::QuestionMark && steps.Peek()->endOffset == *start) {
            steps.Next();
            before = KindOf(steps.Peek());
        }
        isCall |= isBracket;
        needsNew |= kind == CaretToken::CloseCurly;
        // Braces before a parenthesis are those of a block.
        bool isBehindBlock = kind == CaretToken::CloseRound && before == CaretToken::CloseCurly;
        if (isBracket && EndsValue(before) && !isBehindBlock) continue;
        // `new` joins the expression only if brackets were met on the way: `new A.B()` starts at
        // `new`, and in `new A.B` the start is `A`. The return passes by `finish`, because this is
        // the `new` that braces need.
        if (isCall && before == CaretToken::New) return steps.Next()->startOffset;
        // With no value before it, a pair of parentheses is a value by itself, as in `(a + b)`.
        // Square brackets and braces are not.
        if (isBracket) return kind == CaretToken::CloseRound ? finish() : std::nullopt;
        if (before == CaretToken::Qualifier) {
            steps.Next();
            continue;
        }
        if (before == CaretToken::LineEnd) {
            // A dot at the end of the line above goes on with it.
            int32_t offset = reader.Offset();
            steps.Next();
            before = KindOf(steps.Peek());
            if (before != CaretToken::Dot) reader.SetOffset(offset);
        }
        if (before != CaretToken::Dot) return finish();
        int32_t dot = steps.Next()->startOffset;
        SkipContinuation(steps);
        CaretToken owner = KindOf(steps.Peek());
        // In `a?.B` the owner is what stands before the question mark.
        if (owner == CaretToken::QuestionMark) {
            steps.Next();
            owner = KindOf(steps.Peek());
        }
        // In VB, a dot alone belongs to the `With` around it.
        bool isOwner = EndsValue(owner) && owner != CaretToken::Function;
        // Where a dot may begin an expression, the result starts at the dot and not at the name,
        // so that the dot is parsed along with it.
        if (!isOwner) return table.canBeginWithDot ? std::optional(dot) : std::nullopt;
    }
    // Gets here when the steps run out. If nothing was read before that, `start` is empty, and so
    // is the answer.
    return finish();
}

// Takes the end of a line and the `_` before it together, or neither. A line end alone has to
// stay, because FindStart looks for it to see whether a statement ends there.
void ExpressionBounds::SkipContinuation(text::BackwardSteps& steps) {
    int32_t offset = reader.Offset();
    if (KindOf(steps.Peek()) == CaretToken::LineEnd) {
        steps.Next();
        if (KindOf(steps.Peek()) == CaretToken::LineContinuation) {
            steps.Next();
            return;
        }
    }
    reader.SetOffset(offset);
}

// Expects that the closing `>` has been taken, hence the depth of 1. In `Map<A, List<B>>` the
// second `>` makes it 2, the inner `<` 1 and the outer one 0. A token that cannot stand in a list
// of types, such as a number, shows that the `>` was a comparison.
bool ExpressionBounds::SkipTypeArguments(text::BackwardSteps& steps) {
    int depth = 1;
    for (int count = 0; count < ForwardLimit; ++count) {
        switch (KindOf(steps.Next())) {
            case CaretToken::CloseAngle:
                ++depth;
                break;
            case CaretToken::OpenAngle:
                if (--depth == 0) return true;
                break;
            case CaretToken::Name:
            case CaretToken::Value:
            case CaretToken::Dot:
            case CaretToken::Comma:
            case CaretToken::QuestionMark:
            case CaretToken::Qualifier:
            case CaretToken::CloseSquare:
            case CaretToken::CloseRound:
                break;
            default:
                return false;
        }
    }
    return false;
}

// The first token behind the name that is not blank has to be `<`. For `Find<int>(` with the name
// ending at 4, the result is 9, just behind the `>`. An operator or a semicolon inside means that
// `<` compares two values.
std::optional<int32_t> ExpressionBounds::FindTypeArgumentsEnd(int32_t nameEnd) {
    reader.SetOffset(nameEnd);
    int depth = 0;
    for (int count = 0; count < ForwardLimit; ++count) {
        auto token = reader.ReadToken();
        if (!token) break;
        if (table.tokenKinds.IsBlank(token->Id())) continue;
        CaretToken kind = KindOf(token);
        if (kind == CaretToken::OpenAngle) {
            ++depth;
        } else if (depth == 0) {
            break;
        } else if (kind == CaretToken::CloseAngle) {
            if (--depth == 0) return token->EndOffset();
        } else if (kind == CaretToken::Other || kind == CaretToken::Operator || kind == CaretToken::Semicolon) {
            break;
        }
    }
    return std::nullopt;
}

// Type arguments may come before the parentheses. In `Add<int>(1, (2))` the depth is back at 0
// behind `>`, but no arguments have begun, so the search goes on and ends at 16, behind the last
// parenthesis.
std::optional<int32_t> ExpressionBounds::FindCallEnd(int32_t nameEnd) {
    reader.SetOffset(nameEnd);
    int depth = 0;
    bool hasArguments = false;
    for (int count = 0; count < ForwardLimit; ++count) {
        auto token = reader.ReadToken();
        if (!token) break;
        if (table.tokenKinds.IsBlank(token->Id())) continue;
        CaretToken kind = table.kindOf(token->Id());
        bool canBegin = kind == CaretToken::OpenRound || kind == CaretToken::OpenAngle;
        if (depth == 0 && !canBegin) break;
        // Among arguments, one thing may be less than another.
        if (hasArguments && (kind == CaretToken::OpenAngle || kind == CaretToken::CloseAngle)) continue;
        switch (kind) {
            case CaretToken::OpenRound:
            case CaretToken::OpenSquare:
            case CaretToken::OpenCurly:
            case CaretToken::OpenAngle:
                // Set only at depth 0, so a parenthesis inside type arguments, as in `Add<(int,
                // int)>(1)`, is not mistaken for the start of the arguments.
                hasArguments |= depth == 0 && kind == CaretToken::OpenRound;
                ++depth;
                break;
            case CaretToken::CloseRound:
            case CaretToken::CloseSquare:
            case CaretToken::CloseCurly:
            case CaretToken::CloseAngle:
                if (--depth == 0 && hasArguments) return token->EndOffset();
                break;
            default:
                break;
        }
    }
    return std::nullopt;
}

}  // namespace veltramond::languages::dotnet
