/*
 * Answers what the C# rules ask beyond matching single tokens, and gets the parser going again
 * where no rule fits. The questions look at the next token, and where that does not tell, at its
 * neighbours, the brackets around it or the matched nodes, without skipping anything. The skipping
 * functions move the reader part by part to a token where the next item may begin, mostly after
 * reporting what was expected. Questions and skipping share the sets of words that begin a
 * statement or a member, so a change to one set moves both the end of lists and blocks and the
 * places of recovery.
 */
#include "veltramond/languages/dotnet/csharp/grammar/grammar_callbacks.h"

#include "veltramond/languages/dotnet/csharp/grammar/lookahead.h"
#include "veltramond/languages/dotnet/csharp/string_resources.h"
#include "veltramond/languages/dotnet/csharp/token_ids.h"
#include "veltramond/languages/dotnet/syntax/ast_node_ids.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

namespace veltramond::languages::csharp {

using namespace text::parsing;
using Id = CSharpTokenId;
using Name = csharp::SRName;
using NodeId = dotnet::DotNetAstNodeId;

namespace {

/// Words that begin a statement or a declaration, so that no list and no value goes on there.
bool BeginsAnew(int32_t id) {
    // Contains all the words of BeginsMember. `static` and `new` are left out because a value may
    // begin with them, as in `f(static x => x, new T())`.
    switch (id) {
        case Id::KeywordAbstract:
        case Id::KeywordBreak:
        case Id::KeywordCatch:
        case Id::KeywordClass:
        case Id::KeywordConst:
        case Id::KeywordContinue:
        case Id::KeywordDo:
        case Id::KeywordElse:
        case Id::KeywordEnum:
        case Id::KeywordFinally:
        case Id::KeywordFor:
        case Id::KeywordForEach:
        case Id::KeywordGoto:
        case Id::KeywordIf:
        case Id::KeywordInterface:
        case Id::KeywordInternal:
        case Id::KeywordLock:
        case Id::KeywordNamespace:
        case Id::KeywordOverride:
        case Id::KeywordPrivate:
        case Id::KeywordProtected:
        case Id::KeywordPublic:
        case Id::KeywordReturn:
        case Id::KeywordSealed:
        case Id::KeywordStruct:
        case Id::KeywordTry:
        case Id::KeywordUsing:
        case Id::KeywordVirtual:
        case Id::KeywordWhile:
            return true;
        default:
            return false;
    }
}

/// Words that no statement begins with. Where a block has lost its end, a member follows.
bool BeginsMember(int32_t id) {
    // `const`, `using` and `static` are left out: a local constant, a using statement or a local
    // function begins with them.
    switch (id) {
        case Id::KeywordAbstract:
        case Id::KeywordClass:
        case Id::KeywordInterface:
        case Id::KeywordInternal:
        case Id::KeywordNamespace:
        case Id::KeywordOverride:
        case Id::KeywordPrivate:
        case Id::KeywordProtected:
        case Id::KeywordPublic:
        case Id::KeywordSealed:
        case Id::KeywordVirtual:
            return true;
        default:
            return false;
    }
}

// The end of the document counts as well, so that a block without its brace still ends.
bool IsBlockEnd(int32_t id) {
    return id == Id::CloseCurlyBrace || id == Id::DocumentEnd;
}

/// Skips at least one part, up to the end of a statement, or to a line that may begin another, or to the members of a type.
void SkipLines(ParserState& state, bool (*canBegin)(int32_t id)) {
    auto& reader = ReaderOf(state);
    // The token where skipping starts may itself pass canBegin. Without this place the loop would
    // stop there at once, and the parser would meet the same token again.
    int32_t first = reader.Place();
    while (true) {
        // Both are read before SkipPart moves on, because the last test in the loop asks what the
        // skipped part began with.
        int32_t place = reader.Place(), id = reader.IdAt(place);
        // Behind a bracket that closes nothing, code goes on at once.
        bool canBeginHere = canBegin(id) && (reader.IdAt(place - 1) == Id::Invalid || reader.IsFirstOnLine(place));
        if (place > first && (canBeginHere || IsMemberBody(reader, place))) return;
        if (!reader.SkipPart()) return;
        if (id == Id::SemiColon || id == Id::OpenCurlyBrace) return;
    }
}

/// Says what was expected at the next token, whichever line that begins.
void ReportUnexpected(ParserState& state, Name expected) {
    // What closes nothing has no id.
    std::u16string text = NextId(state) == Id::Invalid
                              ? csharp::SR::GetString(Name::CSharpParseErrorClosesNothing)
                              : text::parsing::SR::GetString(text::parsing::SRName::ParseErrorNonTerminalExpected,
                                                             {csharp::SR::GetString(expected)});
    state.ReportError(ParseErrorLevel::Error, std::move(text), state.TokenReader().LookAheadToken());
}

// Reports first, since the message belongs to the next token and skipping changes which one that
// is. The lambda captures nothing, as SkipLines takes a plain function pointer. Its set is wider
// than BeginsMember: names and native types count too, since a field or a method may begin with
// its type.
ParserErrorResult SkipDeclaration(ParserState& state, Name expected) {
    ReportUnexpected(state, expected);
    SkipLines(state, [](int32_t id) {
        return BeginsMember(id) || Id::IsNativeType(id) || id == Id::Identifier || id == Id::OpenSquareBrace ||
               id == Id::KeywordStatic || id == Id::KeywordReadOnly || id == Id::KeywordConst || id == Id::KeywordEvent ||
               id == Id::KeywordStruct || id == Id::KeywordEnum || id == Id::KeywordDelegate || id == Id::KeywordNew;
    });
    return ParserErrorResult::Ignore;
}

}  // namespace

// What can come next, where one token does not tell

bool IsInList(ParserState& state) {
    // Closing brackets of every kind end the list, not just its own, so that a rule further out
    // gets to see them.
    int32_t id = NextId(state);
    switch (id) {
        case Id::CloseParenthesis:
        case Id::CloseSquareBrace:
        case Id::CloseCurlyBrace:
        case Id::InterpolatedCodeEnd:
        case Id::SemiColon:
        case Id::DocumentEnd:
            return false;
        default:
            return !BeginsAnew(id);
    }
}

// Inside closed brackets, line ends do not matter. Otherwise, with `f(a` on one line and `c = 1;`
// on the next, `c` is first on its line and follows no comma, so the list ends. Behind `f(a,` it
// would go on.
bool IsInBrackets(ParserState& state) {
    if (!IsInList(state)) return false;
    const auto& reader = ReaderOf(state);
    int32_t place = reader.Place(), openingId = reader.IdAt(reader.OpeningAround(place));
    if (openingId == Id::OpenParenthesis || openingId == Id::OpenSquareBrace) return true;
    int32_t last = reader.IdAt(place - 1);
    bool isUnfinished = last == Id::Comma || last == Id::OpenParenthesis || last == Id::OpenSquareBrace;
    // Even behind a comma, an opening brace or the head of a member on the next line is not taken
    // as an item. It is more likely the body or the next member.
    bool canGoOn = reader.IdAt(place) != Id::OpenCurlyBrace && !IsMemberHead(reader, place);
    return !reader.IsFirstOnLine(place) || (isUnfinished && canGoOn);
}

bool IsAtComma(ParserState& state) {
    return NextId(state) == Id::Comma;
}

// A word such as `public` ends the block only while the reader has open blocks. Otherwise the
// block goes on, and the word is treated as a mistake within it.
bool IsInBlock(ParserState& state) {
    int32_t id = NextId(state);
    if (IsBlockEnd(id)) return false;
    return !BeginsMember(id) || !ReaderOf(state).HasOpenBlocks();
}

// `default` needs its colon to end the section, because `default(int)` is a value.
bool IsInSwitchSection(ParserState& state) {
    int32_t id = NextId(state);
    return IsInBlock(state) && id != Id::KeywordCase && !AreNext<Id::KeywordDefault, Id::Colon>(state);
}

// A namespace cannot stand in a type, so the word ends a body that has lost its brace.
bool IsInBody(ParserState& state) {
    return !IsBlockEnd(NextId(state)) && NextId(state) != Id::KeywordNamespace;
}

bool IsInNamespace(ParserState& state) {
    return !IsBlockEnd(NextId(state));
}

// The signs arrive in pieces, `>` and `>=` for `>>=`, so two or three tokens have to be compared.
bool IsShiftAssignment(ParserState& state) {
    return AreNext<Id::OperatorGreaterThan, Id::OperatorGreaterThanOrEqual>(state) ||
           AreNext<Id::OperatorGreaterThan, Id::OperatorGreaterThan, Id::OperatorGreaterThanOrEqual>(state);
}

// The range relies on the order of the token ids: those of the compound assignments must stay
// together between these two ends. Nothing can be assigned to without a match. In `a + b = c` the
// first match is a binary expression, so the answer is false, while `a.b = c` passes.
bool IsAssignment(ParserState& state) {
    int32_t id = NextId(state);
    bool isSign = id == Id::OperatorAssignment || id == Id::OperatorNullCoalescingAssignment || IsShiftAssignment(state) ||
                  (id >= Id::OperatorAdditionAssignment && id <= Id::OperatorLeftShiftAssignment);
    auto matches = state.AstNodeBuilder().Matches();
    if (!isSign || matches.size() == 0) return false;
    switch (matches[0].Node().Id()) {
        case NodeId::BinaryOperatorExpression:
        case NodeId::ConditionalExpression:
        case NodeId::IsPatternExpression:
        case NodeId::IsTypeOfExpression:
        case NodeId::TryCastExpression:
            return false;
        default:
            return true;
    }
}

// What to do where something is missing

void ReportMissingBody(ParserState& state) {
    // Skips nothing, so the rule goes on with the same token.
    ReportUnexpected(state, Name::CSharpMemberBodyErrorAlias);
}

void ReportMissingHead(ParserState& state) {
    ReportUnexpected(state, Name::CSharpClassMemberDeclarationCoreErrorAlias);
}

ParserErrorResult SkipStatement(ParserState& state) {
    ReportUnexpected(state, Name::CSharpStatementErrorAlias);
    // `case` is added to the words of BeginsAnew, so that a broken statement does not swallow the
    // next switch section.
    SkipLines(state, [](int32_t id) {
        return BeginsAnew(id) || Id::IsNativeType(id) || id == Id::Identifier || id == Id::ContextualKeywordVar ||
               id == Id::ContextualKeywordAwait || id == Id::KeywordThis || id == Id::KeywordCase;
    });
    return ParserErrorResult::Ignore;
}

// Reports nothing itself and skips at least one part. With `A B` on one line and `C` on the next,
// skipping from `B` stops at `C`, although no comma stands between them.
ParserErrorResult SkipConstant(ParserState& state) {
    auto& reader = ReaderOf(state);
    do {
        if (!reader.SkipPart()) break;
    } while (IsInList(state) && !IsAtComma(state) &&
             !(NextId(state) == Id::Identifier && reader.IsFirstOnLine(reader.Place())));
    return ParserErrorResult::Continue;
}

ParserErrorResult SkipMember(ParserState& state) {
    return SkipDeclaration(state, Name::CSharpClassMemberDeclarationCoreErrorAlias);
}

ParserErrorResult SkipAccessor(ParserState& state) {
    return SkipDeclaration(state, Name::CSharpAccessorErrorAlias);
}

ParserErrorResult SkipInFile(ParserState& state) {
    return SkipDeclaration(state, Name::CSharpCompilationUnitContentErrorAlias);
}

// Without a token before, the answer is the same as behind a semicolon. Behind `;` or a brace, no
// attribute or modifier has been read, so there is nothing to complain about. Behind `public` or
// `]` something was begun.
ParserErrorResult EndMember(ParserState& state) {
    const auto* last = state.TokenReader().Token();
    int32_t id = last ? last->Id() : int32_t(Id::SemiColon);
    bool isBehindNothing = id == Id::SemiColon || id == Id::OpenCurlyBrace || id == Id::CloseCurlyBrace;
    return isBehindNothing ? ParserErrorResult::NoReport : ParserErrorResult::Continue;
}

}  // namespace veltramond::languages::csharp
