/*
 * Tells the shared context resolution how VB reads before the caret: the kind of each token, where
 * attributes begin, and what may be written next. FindLocation does the main work. It goes
 * backwards, drops line ends and closed attribute lists, and decides from the first token left,
 * sometimes with those before it. The helpers that look through a whole list open a reader of
 * their own, so the steps FindLocation is taking stay where they are.
 */
#include "veltramond/languages/dotnet/resolution/context_table.h"
#include "veltramond/languages/dotnet/vb/token_ids.h"
#include "veltramond/languages/dotnet/vb/vb_parser.h"
#include "veltramond/languages/dotnet/vb/vb_token_reader.h"
#include "veltramond/text/model/text_snapshot_reader.h"

namespace veltramond::languages::dotnet {
namespace {

using Id = vb::VBTokenId;
using Location = DotNetContextLocation;

// Words that are called like a function, as in `CInt(x)`. Two of the tests are ranges of ids, so
// they depend on the order in VBTokenId: a token put between CBool and CDec, or between CSByte and
// CUShort, counts as a function too.
bool IsFunction(int32_t id) {
    return id == Id::ContextualKeywordMid || (id >= Id::KeywordCBool && id <= Id::KeywordCDec) || id == Id::KeywordCInt ||
           id == Id::KeywordCLng || id == Id::KeywordCObj || (id >= Id::KeywordCSByte && id <= Id::KeywordCUShort) ||
           id == Id::KeywordDirectCast || id == Id::KeywordTryCast || id == Id::KeywordGetType || id == Id::KeywordIf ||
           id == Id::KeywordNameOf;
}

// Exact ids go first, then native types, then functions, and KindOfClass gets only what is left. A
// token that needs a kind of its own therefore belongs in the switch.
CaretToken KindOf(int32_t id) {
    switch (id) {
        case Id::Identifier:
            return CaretToken::Name;
        case Id::KeywordMe:
        case Id::KeywordMyBase:
        case Id::KeywordMyClass:
        case Id::KeywordGlobal:
        case Id::KeywordTrue:
        case Id::KeywordFalse:
            return CaretToken::Value;
        case Id::KeywordDim:
            return CaretToken::ImplicitType;
        case Id::KeywordNew:
            return CaretToken::New;
        case Id::Dot:
            return CaretToken::Dot;
        case Id::QuestionMark:
            return CaretToken::QuestionMark;
        case Id::Comma:
            return CaretToken::Comma;
        case Id::OpenParenthesis:
            return CaretToken::OpenRound;
        case Id::CloseParenthesis:
            return CaretToken::CloseRound;
        case Id::OpenCurlyBrace:
            return CaretToken::OpenCurly;
        case Id::CloseCurlyBrace:
            return CaretToken::CloseCurly;
        case Id::LineTerminator:
            return CaretToken::LineEnd;
        case Id::LineContinuation:
            return CaretToken::LineContinuation;
        case Id::LiteralCharacter:
            return CaretToken::Character;
        case Id::InterpolatedStringStart:
        case Id::InterpolatedStringText:
        case Id::InterpolatedStringFormat:
            return CaretToken::TextPart;
        case Id::InterpolatedStringEnd:
            return CaretToken::Text;
        case Id::CommentSingleLine:
        case Id::CommentRem:
            return CaretToken::LineComment;
        case Id::PreprocessorDirectiveText:
            return CaretToken::Directive;
        default:
            break;
    }
    if (Id::IsNativeType(id)) return CaretToken::Value;
    if (IsFunction(id)) return CaretToken::Function;
    return KindOfClass<Id>(id);
}

/// Whether a value has to follow.
bool ExpectsValue(int32_t id) {
    // "=" is kept out of the operators below because FindLocation handles it in a case of its own,
    // where `Imports X = ` has to be told from an assignment.
    switch (id) {
        case Id::ColonEquals:
        case Id::ContextualKeywordSkip:
        case Id::ContextualKeywordTake:
        case Id::ContextualKeywordWhere:
        case Id::KeywordAddHandler:
        case Id::KeywordAddressOf:
        case Id::KeywordAnd:
        case Id::KeywordAndAlso:
        case Id::KeywordCall:
        case Id::KeywordEach:
        case Id::KeywordElseIf:
        case Id::KeywordErase:
        case Id::KeywordIn:
        case Id::KeywordLike:
        case Id::KeywordMod:
        case Id::KeywordNext:
        case Id::KeywordNot:
        case Id::KeywordOr:
        case Id::KeywordOrElse:
        case Id::KeywordReDim:
        case Id::KeywordRemoveHandler:
        case Id::KeywordReturn:
        case Id::KeywordSyncLock:
        case Id::KeywordThrow:
        case Id::KeywordTo:
        case Id::KeywordTypeOf:
        case Id::KeywordUntil:
        case Id::KeywordWhen:
        case Id::KeywordXor:
            return true;
        default:
            return Id::IsOperatorClassificationType(id) && id != Id::OperatorEquality;
    }
}

/// Whether "<" behind the token begins attributes: there is nothing that it could compare.
bool BeginsAttributes(int32_t id) {
    // In `a < b` a name stands before "<", so this is false; in `(<Out> x` the parenthesis makes
    // it true. ">" is listed because one attribute list can follow another, `<A> <B>`. DocumentEnd
    // stands for having no token before.
    return id == Id::LineTerminator || id == Id::DocumentEnd || id == Id::Colon || id == Id::OpenParenthesis ||
           id == Id::Comma || id == Id::KeywordAs || id == Id::OperatorGreaterThan;
}

/// `<Obsolete, `, `<Assembly: `: the start of the attributes that go on at the offset.
std::optional<int32_t> FindOpenAttributes(const base::Ref<text::TextSnapshot>& snapshot, int32_t offset) {
    // From behind `<Obsolete, ` the steps are the comma, the name and "<". One more step then
    // tells attributes from a comparison, and the result is the offset of "<".
    constexpr int32_t LongestList = 2000;
    text::TextSnapshotReader reader(snapshot, offset);
    text::BackwardSteps steps(reader, vb::VBTokenKinds(), LongestList);
    while (auto step = steps.Next()) {
        if (step->id == Id::OperatorLessThan) {
            auto before = steps.Next();
            return BeginsAttributes(before ? before->id : int32_t(Id::DocumentEnd)) ? std::optional(step->startOffset)
                                                                                    : std::nullopt;
        }
        // Any other token ends the search without a result, so a "<" further up in unrelated code
        // is not taken for the start of the list.
        bool isInList = step->id == Id::Comma || step->id == Id::Identifier || step->id == Id::Dot ||
                        step->id == Id::CloseParenthesis || step->id == Id::Colon || step->id == Id::KeywordModule ||
                        step->id == Id::KeywordGlobal;
        if (!isInList) break;
    }
    return std::nullopt;
}

std::optional<int32_t> FindAttributes(const base::Ref<text::TextSnapshot>& snapshot, int32_t end) {
    // Deals with a list that is already closed: the last token before `end` has to be ">", and the
    // search for its "<" starts in front of it.
    auto last = text::TextSnapshotReader(snapshot, end).PeekTokenReverse();
    return last && last->Id() == Id::OperatorGreaterThan ? FindOpenAttributes(snapshot, last->StartOffset()) : std::nullopt;
}

/// `Handles a.Saved, `
bool IsBehindHandledEvent(const text::BackwardSteps::Step& comma, const DotNetContext& context) {
    constexpr int32_t LongestList = 2000;
    text::TextSnapshotReader reader(context.snapshotOffset.Snapshot(), comma.startOffset);
    text::BackwardSteps steps(reader, vb::VBTokenKinds(), LongestList);
    auto isInList = [](int32_t id) {
        return id == Id::Comma || id == Id::Identifier || id == Id::Dot || id == Id::KeywordMe || id == Id::KeywordMyBase;
    };
    // In `Handles a.Saved, ` this passes `Saved`, the dot and `a`, and stops at `Handles`. In
    // `F(a, ` it stops at the parenthesis, so the answer is false, as it is when the tokens run
    // out.
    auto step = steps.Next();
    while (step && isInList(step->id)) step = steps.Next();
    return step && step->id == Id::KeywordHandles;
}

/// Whether a line that ends so goes on below.
bool GoesOn(int32_t id) {
    // FindLocation asks this once it has crossed a line end. Behind `a And` it goes on to judge
    // the token; behind `Return` it answers None, as the statement is over.
    switch (id) {
        case Id::Comma:
        case Id::OpenCurlyBrace:
        case Id::OpenParenthesis:
        case Id::ContextualKeywordBy:
        case Id::ContextualKeywordSkip:
        case Id::ContextualKeywordTake:
        case Id::ContextualKeywordWhere:
        case Id::KeywordAnd:
        case Id::KeywordAndAlso:
        case Id::KeywordLike:
        case Id::KeywordMod:
        case Id::KeywordOr:
        case Id::KeywordOrElse:
        case Id::KeywordXor:
            return true;
        default:
            return Id::IsOperatorClassificationType(id) && id != Id::OperatorEquality;
    }
}

Location FindLocation(text::BackwardSteps& steps, int32_t, const DotNetContext& context) {
    const auto& snapshot = context.snapshotOffset.Snapshot();
    auto last = steps.Next();
    bool isBelow = false;
    // Each round drops one line end or one closed attribute list. Behind `<A> <B>` on a line of
    // its own, `<B>` goes first, then `<A>`, then the line end above, which sets isBelow.
    while (last) {
        bool isLineEnd = last->id == Id::LineTerminator;
        auto start = isLineEnd ? last->startOffset : FindAttributes(snapshot, last->endOffset);
        if (!start) break;
        isBelow = isBelow || isLineEnd;
        while (last && last->startOffset >= *start) last = steps.Next();
    }
    if (!last || (isBelow && !GoesOn(last->id))) return Location::None;
    // Every call takes a step, so the order of calls matters. The checks after the switch need
    // `steps` to stand right before `last`: a case that has called this must return, not break.
    auto next = [&steps] {
        auto step = steps.Next();
        return step ? step->id : int32_t(Id::DocumentEnd);
    };
    const text::parsing::IAstNode* node = context.containingAstNode;
    bool isAttribute = IsAttributeName(node);
    switch (last->id) {
        case Id::OpenParenthesis: {
            int32_t before = next();
            // Has to come before IsFunction, which also accepts `GetType` and would make its
            // argument an expression.
            if (before == Id::KeywordGetType) return Location::Type;
            return IsFunction(before) ? Location::ExpressionStart : Location::None;
        }
        case Id::ContextualKeywordBy:
            return next() == Id::ContextualKeywordOrder ? Location::ExpressionStart : Location::None;
        case Id::InterpolatedCodeStart:
            return Location::ExpressionStart;
        case Id::KeywordAs:
        case Id::KeywordInherits:
        case Id::KeywordOf:
            return Location::Type;
        case Id::KeywordImplements:
            return context.targetExpression ? Location::None : Location::Type;
        case Id::KeywordCase:
            return next() == Id::KeywordSelect ? Location::ExpressionStart : Location::None;
        case Id::KeywordError:
            return next() != Id::KeywordOn ? Location::ExpressionStart : Location::None;
        // These words also close their blocks, and nothing has to follow `End If`.
        case Id::KeywordFor:
        case Id::KeywordIf:
        case Id::KeywordWhile:
        case Id::KeywordWith:
            return next() != Id::KeywordEnd ? Location::ExpressionStart : Location::None;
        case Id::KeywordSelect:
            return next() != Id::KeywordEnd ? Location::Select : Location::None;
        case Id::KeywordImports:
            return Location::UsingDirectiveNamespaceOrType;
        case Id::KeywordNew:
            return Location::ObjectCreationExpressionType;
        case Id::OperatorEquality: {
            // Behind `Imports X = ` both steps match. In `x = ` the first one matches too, so only
            // the second tells an alias from a value.
            bool isAlias = next() == Id::Identifier && next() == Id::KeywordImports;
            return isAlias ? Location::UsingDirectiveAliasedNamespaceOrType : Location::ExpressionStart;
        }
        case Id::OperatorLessThan: {
            int32_t before = next();
            // In a call, it begins XML.
            bool isInList = before == Id::OpenParenthesis || before == Id::Comma;
            // BeginsAttributes accepts a parenthesis and a comma as well, so it cannot tell a
            // parameter's attributes from an XML argument. There the node decides.
            bool isOpen = isInList ? IsInDeclaration(node) : BeginsAttributes(before);
            return isAttribute || isOpen ? Location::Attribute : Location::ExpressionStart;
        }
        case Id::Comma:
            // A comma that belongs neither to attributes nor to handled events leaves the switch
            // for the checks on members below.
            if (FindOpenAttributes(snapshot, last->startOffset)) return Location::Attribute;
            if (!IsBehindHandledEvent(*last, context)) break;
            [[fallthrough]];
        case Id::KeywordHandles:
            return context.targetExpression ? Location::HandledEvent : Location::EventSource;
        default:
            if (ExpectsValue(last->id)) return Location::ExpressionStart;
            break;
    }
    if (isAttribute) return IsBetweenAttributes(steps, *last, *context.table) ? Location::Attribute : Location::None;
    return IsBetweenMembers(steps, *last, context) ? Location::ObjectCreationExpressionMemberName : Location::None;
}

}  // namespace

// The values go by position and have to keep the order that ContextTable expects. KindOf,
// FindAttributes and FindLocation are local to this file and get out only through this table.
const ContextTable VBContexts = {VBResolverRules, vb::VBTokenKinds(), KindOf, true, vb::VBParser::ParseExpression,
                                 FindAttributes,  FindLocation};

}  // namespace veltramond::languages::dotnet
