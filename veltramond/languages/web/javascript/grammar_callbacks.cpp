/*
 * Answers the questions that the grammar cannot settle by comparing one token, and repairs the
 * reader's position after a mistake. The questions look at the last token read and the next one,
 * and move nothing. The Skip functions move the reader forward and tell the parser how to go on.
 * The Validate functions run after a rule has matched, look up earlier matches by label, and
 * report what the rule itself let through.
 */
#include "veltramond/languages/web/javascript/grammar_callbacks.h"

#include "veltramond/languages/web/javascript/javascript_token_reader.h"
#include "veltramond/languages/web/javascript/syntax_tree.h"
#include "veltramond/languages/web/string_resources.h"
#include "veltramond/text/parsing/llparser/parser_state.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

namespace veltramond::languages::javascript {

using namespace text::parsing;
using Id = JavaScriptTokenId;
using Role = ScriptRole;
using Texts = web::SR;
using Name = web::SRName;

namespace {

// The cast is not checked: these callbacks work only in a parser that reads through a
// JavaScriptTokenReader.
JavaScriptTokenReader& ReaderOf(ParserState& state) {
    return static_cast<JavaScriptTokenReader&>(state.TokenReader());
}

// Before the first token there is none to ask. A semicolon then stands in for it, as a statement
// may begin there and NeedsSemicolon has nothing to demand.
int32_t LastId(ParserState& state) {
    const auto* token = state.TokenReader().Token();
    return token ? token->Id() : int32_t(Id::SemiColon);
}

/// What can stand before an assignment's sign. Some of it fails only when the program runs.
bool IsLeftHandSide(const IAstNode& node) {
    switch (node.Id()) {
        case JavaScriptAstNodeId::ArrayInitializerExpression:
        case JavaScriptAstNodeId::FunctionExpression:
        case JavaScriptAstNodeId::InstanceExpression:
        case JavaScriptAstNodeId::InvocationExpression:
        case JavaScriptAstNodeId::LiteralExpression:
        case JavaScriptAstNodeId::MemberAccess:
        case JavaScriptAstNodeId::ObjectCreationExpression:
        case JavaScriptAstNodeId::ObjectInitializerExpression:
        case JavaScriptAstNodeId::ParenthesizedExpression:
        case JavaScriptAstNodeId::SimpleName:
        case JavaScriptAstNodeId::UnaryOperatorExpression:
            return true;
        default:
            return false;
    }
}

void ReportError(ParserState& state, Name text, const IAstNode& node) {
    // A node without both offsets has no range to mark, so nothing is reported.
    if (!node.StartOffset() || !node.EndOffset()) return;
    const auto& reader = state.TokenReader();
    state.ReportError(
        ParseError(ParseErrorLevel::Error, Texts::GetString(text),
                   {reader.OffsetToPosition(*node.StartOffset()), reader.OffsetToPosition(*node.EndOffset())}));
}

}  // namespace

int32_t NextId(ParserState& state) {
    return state.TokenReader().LookAheadToken().Id();
}

// What can come next, where one token does not tell

bool IsFunctionNext(ParserState& state) {
    return NextId(state) == Id::KeywordFunction || NextId(state) == Role::AsyncFunction;
}

bool IsPostfixNext(ParserState& state) {
    // What stands behind `a++` on the next line is another statement.
    if (LastId(state) == Role::PostIncrement || LastId(state) == Role::PostDecrement) return false;
    switch (NextId(state)) {
        case Id::Dot:
        case Id::OpenSquareBrace:
        case Id::OpenParenthesis:
        case Id::OperatorOptionalChaining:
        case Role::PostIncrement:
        case Role::PostDecrement:
        case Role::TemplateStart:
            return true;
    }
    return false;
}

// The end of the text counts as the end of the block. Without that, a loop over statements would
// not stop where a closing brace is missing.
bool IsInBlock(ParserState& state) {
    return NextId(state) != Id::CloseCurlyBrace && NextId(state) != Id::DocumentEnd;
}

bool IsInSwitchSection(ParserState& state) {
    return IsInBlock(state) && NextId(state) != Id::KeywordCase && NextId(state) != Id::KeywordDefault;
}

// Any closing bracket ends the list, not only the matching one. In `f(a, b }` the list stops at
// the brace, and the rule for `)` reports what is missing.
bool IsInList(ParserState& state) {
    switch (NextId(state)) {
        case Id::CloseParenthesis:
        case Id::CloseSquareBrace:
        case Id::CloseCurlyBrace:
        case Id::TemplateCodeEnd:
        case Id::SemiColon:
        case Id::DocumentEnd:
            return false;
    }
    return true;
}

bool IsOnSameLine(ParserState& state) {
    return !ReaderOf(state).Next().isAfterNewLine;
}

bool IsBehindParenthesis(ParserState& state) {
    return LastId(state) == Id::OpenParenthesis;
}

// A modifier alone would also fit a method or a field, so the token behind it has to be a brace.
bool IsStaticBlock(ParserState& state) {
    return NextId(state) == Role::Modifier && state.TokenReader().AreNext({Role::Modifier, Id::OpenCurlyBrace});
}

bool IsExportedHere(ParserState& state) {
    return LastId(state) == Id::ReservedKeywordExport || LastId(state) == Id::KeywordDefault;
}

// Behind `export` a brace opens a list of names. Behind `export default` the same brace opens an
// object.
bool IsNameList(ParserState& state) {
    return NextId(state) == Id::OpenCurlyBrace && LastId(state) != Id::KeywordDefault;
}

// In `a b` on one line nothing excuses the gap, so the answer is true and the grammar reports a
// missing semicolon. In `a }`, or with `b` on the next line, it is false. A semicolon that is
// there gives true in each case, so that it gets read.
bool NeedsSemicolon(ParserState& state) {
    // What is exported may have had its own.
    bool isThere = LastId(state) == Id::CloseCurlyBrace || LastId(state) == Id::SemiColon;
    bool canBeMissing = !IsInBlock(state) || !IsOnSameLine(state) || isThere;
    return !canBeMissing || NextId(state) == Id::SemiColon;
}

// What to do where something is missing

ParserErrorResult SkipStatement(ParserState& state) {
    auto& reader = ReaderOf(state);
    // Where a line begins with it, the mark belongs there, too, and not behind the line before.
    bool isBracket = reader.Next().role == Role::Stray && reader.Next().id >= Id::OpenCurlyBrace &&
                     reader.Next().id <= Id::CloseParenthesis;
    // The test for brackets is a range check and relies on the six bracket ids following each
    // other, from OpenCurlyBrace to CloseParenthesis. Such a stray bracket gets its own message;
    // other tokens get "statement expected".
    state.ReportError(ParseErrorLevel::Error,
                      isBracket ? Texts::GetString(Name::JavaScriptParseErrorClosesNothing)
                                : text::parsing::SR::GetString(text::parsing::SRName::ParseErrorNonTerminalExpected,
                                                               {Texts::GetString(Name::JavaScriptStatementErrorAlias)}),
                      reader.LookAheadToken());
    // The reader has to move on here. Otherwise the repeated rule would meet the same token again.
    reader.SkipStatement();
    return ParserErrorResult::Ignore;
}

// Stops in front of the comma and leaves it for the list, which reads it as the separator before
// the next item.
ParserErrorResult SkipItem(ParserState& state) {
    auto& reader = ReaderOf(state);
    while (IsInList(state) && NextId(state) != Id::Comma) reader.SkipNext();
    return ParserErrorResult::Continue;
}

ParserErrorResult SkipThroughEndOf(ParserState& state, int32_t openingId) {
    ReaderOf(state).SkipThroughEndOf(openingId);
    return ParserErrorResult::Continue;
}

// What a rule does not see

void ValidateAssignment(ParserState& state) {
    auto matches = state.AstNodeBuilder().Matches();
    auto* left = matches.Find(u"exp");
    // The last match is the node that was just made. The same rule also makes conditions, and `a +
    // b ? c : d` must pass, while `a + b = c` is reported at `a + b`.
    bool isAssignment = (matches.end() - 1)->Node().Id() == JavaScriptAstNodeId::AssignmentExpression;
    if (left && isAssignment && !IsLeftHandSide(left->Node()))
        ReportError(state, Name::JavaScriptParseErrorInvalidAssignmentExpressionTarget, left->Node());
}

void ValidateLoop(ParserState& state) {
    auto matches = state.AstNodeBuilder().Matches();
    auto* first = matches.Find(u"first");
    bool isForEach = (matches.end() - 1)->Node().Id() == JavaScriptAstNodeId::ForEachStatement;
    // `for (;;)` has no `first`, and the form with semicolons may begin with any expression.
    if (!first || !isForEach) return;
    const auto* variables = dynamic_cast<const VariableDeclarationExpression*>(&first->Node());
    // A declaration may name only one variable here: `for (let a, b of c)` is reported. Without a
    // keyword, the same places count as for an assignment.
    if (variables ? variables->declarations.size() > 1 : !IsLeftHandSide(first->Node()))
        ReportError(state, Name::JavaScriptParseErrorInvalidForInElementExpression, first->Node());
}

}  // namespace veltramond::languages::javascript
