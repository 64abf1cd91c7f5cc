/*
 * Sorts C# tokens into the kinds that the shared search for expressions works with, and judges
 * from the tokens before the caret what may be named there. FindLocation steps backwards: the
 * nearest token often settles the matter, some tokens need one or two more steps, and the tree is
 * asked when the tokens leave it open. The steps move on with each call of Next, so their order
 * matters. CSharpContexts hands both functions to code that knows no C#, which reaches them
 * through the function pointers of the table.
 */
#include "veltramond/languages/dotnet/csharp/csharp_parser.h"
#include "veltramond/languages/dotnet/csharp/csharp_token_reader.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/resolution/context_table.h"

namespace veltramond::languages::dotnet {
namespace {

using Id = csharp::CSharpTokenId;
using Location = DotNetContextLocation;

// The specific ids are matched first, then native types, and what is left goes by its class in
// KindOfClass. A kind given here decides how ExpressionBounds walks: with Value a dot may follow,
// with Keyword the walk ends.
CaretToken KindOf(int32_t id) {
    switch (id) {
        case Id::Identifier:
            return CaretToken::Name;
        case Id::KeywordThis:
        case Id::KeywordBase:
        case Id::KeywordTrue:
        case Id::KeywordFalse:
            return CaretToken::Value;
        case Id::ContextualKeywordNameOf:
        case Id::KeywordTypeOf:
        case Id::KeywordDefault:
        case Id::KeywordSizeOf:
        case Id::KeywordChecked:
        case Id::KeywordUnchecked:
            return CaretToken::Function;
        case Id::ContextualKeywordVar:
            return CaretToken::ImplicitType;
        // In `global::System` the word stands where an alias would, so it counts as a name, and
        // the search for the start can go back over `::` to it.
        case Id::ContextualKeywordGlobal:
            return CaretToken::Name;
        case Id::KeywordNew:
            return CaretToken::New;
        case Id::Dot:
        // `p->X` names a member just as `p.X` does, so both signs lead from a member to its owner.
        case Id::OperatorPointerDereference:
            return CaretToken::Dot;
        case Id::QuestionMark:
            return CaretToken::QuestionMark;
        case Id::OperatorNegation:
            return CaretToken::ExclamationMark;
        case Id::NamespaceAliasQualifier:
            return CaretToken::Qualifier;
        case Id::Comma:
            return CaretToken::Comma;
        case Id::SemiColon:
            return CaretToken::Semicolon;
        case Id::OpenParenthesis:
            return CaretToken::OpenRound;
        case Id::CloseParenthesis:
            return CaretToken::CloseRound;
        case Id::OpenSquareBrace:
            return CaretToken::OpenSquare;
        case Id::CloseSquareBrace:
            return CaretToken::CloseSquare;
        case Id::OpenCurlyBrace:
            return CaretToken::OpenCurly;
        case Id::CloseCurlyBrace:
            return CaretToken::CloseCurly;
        case Id::OperatorLessThan:
            return CaretToken::OpenAngle;
        case Id::OperatorGreaterThan:
            return CaretToken::CloseAngle;
        case Id::LiteralCharacter:
            return CaretToken::Character;
        case Id::InterpolatedStringStart:
        case Id::InterpolatedStringText:
        case Id::InterpolatedStringFormat:
            return CaretToken::TextPart;
        // The end of an interpolated text is where the whole text is complete as a value, whereas
        // its start, its text and its formats are merely parts around code.
        case Id::InterpolatedStringEnd:
            return CaretToken::Text;
        case Id::CommentSingleLine:
            return CaretToken::LineComment;
        case Id::CommentMultiLine:
            return CaretToken::BlockComment;
        case Id::PreprocessorDirectiveText:
            return CaretToken::Directive;
        default:
            break;
    }
    // Asked before KindOfClass, which tests for keywords first: `int` has to be a Value, so that
    // `int.` has an owner.
    if (Id::IsNativeType(id)) return CaretToken::Value;
    return KindOfClass<Id>(id);
}

// Expects that the opening parenthesis has been taken from the steps, so that the next one is the
// word before it. `catch (` gives Type, `while (` gives ExpressionStart. For the arguments of a
// call such as `Run(` it gives None, which IsAllowed treats as no restriction.
Location FindInBrackets(text::BackwardSteps& steps) {
    auto before = steps.Next();
    switch (before ? before->id : Id::DocumentEnd) {
        case Id::KeywordCatch:
        case Id::KeywordDefault:
        case Id::KeywordFixed:
        case Id::KeywordSizeOf:
            return Location::Type;
        case Id::KeywordChecked:
        case Id::KeywordIf:
        case Id::KeywordLock:
        case Id::KeywordSwitch:
        case Id::KeywordUnchecked:
        case Id::KeywordWhile:
            return Location::ExpressionStart;
        case Id::KeywordFor:
        case Id::KeywordForEach:
            return Location::LocalVariableType;
        case Id::KeywordTypeOf:
            return Location::ReturnType;
        default:
            return Location::None;
    }
}

// A `return` inside the switch is final, even with None; a `break` passes the question on to the
// location already in the context and then to the tree.
Location FindLocation(text::BackwardSteps& steps, int32_t caret, const DotNetContext& context) {
    auto last = steps.Next();
    if (!last) return Location::None;
    // Without a gap the word itself is still being typed. If `return` ends at 16, a caret at 16
    // gives None, and one at 17 gives ExpressionStart.
    bool hasGap = caret > last->endOffset;
    switch (last->id) {
        case Id::OpenParenthesis:
            // What closes it again is a value.
            return last->endOffset - last->startOffset == 1 ? FindInBrackets(steps) : Location::None;
        case Id::OpenSquareBrace: {
            // The declaration that it belongs to is still to come.
            auto before = steps.Next();
            // A bracket that touches the brace goes on from a value, as in `new[] { 1, 2 }[0]`. If
            // the brace ends at 40 and the bracket starts at 42, it is a block that came before,
            // and attributes begin.
            bool isBehindBlock = before && before->id == Id::CloseCurlyBrace && before->endOffset < last->startOffset;
            if (!before || before->id == Id::SemiColon || isBehindBlock) return Location::Attribute;
            break;
        }
        case Id::KeywordAs:
        case Id::KeywordConst:
        case Id::KeywordEvent:
        case Id::KeywordFixed:
        case Id::KeywordIs:
        case Id::KeywordStackAlloc:
            return hasGap ? Location::Type : Location::None;
        case Id::InterpolatedCodeStart:
            return Location::ExpressionStart;
        case Id::KeywordCase:
        case Id::KeywordIn:
        case Id::KeywordReturn:
        case Id::KeywordThrow:
        case Id::ContextualKeywordBy:
        case Id::ContextualKeywordEquals:
        case Id::ContextualKeywordGroup:
        case Id::ContextualKeywordOn:
        case Id::ContextualKeywordOrderBy:
        case Id::ContextualKeywordSelect:
            return hasGap ? Location::ExpressionStart : Location::None;
        case Id::KeywordDelegate:
            return hasGap ? Location::ReturnType : Location::None;
        case Id::KeywordNew:
            return hasGap ? Location::ObjectCreationExpressionType : Location::None;
        case Id::KeywordOperator: {
            // `explicit operator ` is followed by the type to convert to. Behind another
            // `operator` comes a sign, so nothing is claimed there.
            auto before = steps.Next();
            bool isCast = before && (before->id == Id::KeywordExplicit || before->id == Id::KeywordImplicit);
            return isCast ? Location::Type : Location::None;
        }
        case Id::KeywordUsing:
            return hasGap ? Location::UsingDirectiveNamespace : Location::None;
        case Id::OperatorAssignment: {
            // Two steps are needed to tell `using X = `, behind which a namespace or a type
            // follows, from `x = `, behind which a value follows. The name has to be taken first,
            // since the steps go backwards.
            auto name = steps.Next(), word = steps.Next();
            bool isAlias = name && name->id == Id::Identifier && word && word->id == Id::KeywordUsing;
            return isAlias ? Location::UsingDirectiveAliasedNamespaceOrType : Location::ExpressionStart;
        }
        case Id::OperatorGreaterThan: {
            // One `>` may close type arguments, as in `List<int> `, with a new name behind it, so
            // it gives None. Two in a row are taken as a shift, with a value behind them.
            auto before = steps.Next();
            return before && before->id == Id::OperatorGreaterThan ? Location::ExpressionStart : Location::None;
        }
        // These are kept from the rule for operators below, because they have other uses than to
        // calculate: `int* p`, `List<` and `p->`. The tree is asked instead.
        case Id::OperatorMultiplication:
        case Id::OperatorLessThan:
        case Id::OperatorPointerDereference:
            break;
        default:
            if (Id::IsOperatorClassificationType(last->id)) return Location::ExpressionStart;
            break;
    }
    // Here no token has decided. A location that the context already has goes before the tree, and
    // without a node there is nothing more to ask.
    const text::parsing::IAstNode* node = context.containingAstNode;
    if (!node || context.location != Location::None) return context.location;
    // A node in the name of an attribute ends the search either way, so the braces of an object
    // are looked at only for other nodes.
    if (IsAttributeName(node))
        return IsBetweenAttributes(steps, *last, *context.table) ? Location::Attribute : Location::None;
    return IsBetweenMembers(steps, *last, context) ? Location::ObjectCreationExpressionMemberName : Location::None;
}

}  // namespace

// The values go by position and have to keep the order of the fields in ContextTable. `false`
// means that a dot without an owner begins no expression. It is the `extern` declaration in the
// header that makes this constant visible to other files, as a `const` in a namespace would
// otherwise stay in this one.
const ContextTable CSharpContexts = {
    CSharpResolverRules, csharp::CSharpTokenKinds(), KindOf, false, csharp::CSharpParser::ParseExpression, nullptr,
    FindLocation};

}  // namespace veltramond::languages::dotnet
