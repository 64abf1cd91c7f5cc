/*
 * Fills in the Visual Basic rules for statements, each a term made of tokens and other rules, with
 * a construction behind `>` that turns the labelled matches into syntax nodes. Rules are used here
 * before they get their content: `statement` already lists the jumps that AddJumps defines, so
 * both methods have to run before anything is parsed. A label such as `value` links a part of a
 * term to its construction, so the two spellings must agree. OnErrorContinue lets the rest of a
 * statement be read although the part before it is broken or missing.
 */
#include "veltramond/languages/dotnet/syntax/statements.h"

#include "veltramond/base/unicode.h"
#include "veltramond/languages/dotnet/syntax/expressions.h"
#include "veltramond/languages/dotnet/vb/grammar/rules.h"
#include "veltramond/text/parsing/llparser/operation_construction.h"

namespace veltramond::languages::vb {

// Sets the rules for lines and blocks first, then those for declarations, assignments and calls,
// and last those for arrays. Assignments, `Mid`, `Call`, `AddHandler` and `RaiseEvent` all end as
// an ExpressionStatement around an ordinary expression, so the tree has no statement type of its
// own for them.
void VBGrammar::AddStatements() {
    // No statement begins with a choice between values.
    statement = OneOf(blockIf, lineIf, expressionStatement, localVariables, midStatement, returnStatement, forEachStatement,
                      forStatement, callStatement, selectStatement, tryStatement, usingStatement, withStatement,
                      throwStatement, exitStatement, handlerStatement, whileStatement, doStatement, raiseStatement,
                      onErrorStatement, reallocateStatement, continueStatement, goToStatement, resumeStatement,
                      lockStatement, yieldStatement, eraseStatement, endStatement, stopStatement, errorStatement);
    auto& statementOnLine = Rule(u"StatementOnLine");
    // An error inside a statement is handled by SkipStatement, after which the end of the line is
    // still expected, so that one broken line does not spoil the next.
    statementOnLine = statement.OnError(SkipStatement)[u"statement"] + EndOfLine() > AstFrom(u"statement");
    // The rule accepts whatever token comes, so a line that begins no known statement still gets
    // here and is handled as an error of this line.
    statementOnLine.SetCanMatchCallback(CanAlwaysMatch);
    // Behind a label, the next statement may stand on the same line.
    auto& either = Rule(u"LabelOrStatement");
    // The label has to be tried first, because the other choice accepts any token.
    either = OneOf(labeledStatement, statementOnLine);
    // This check is what ends a block. Without it the repetition below would go on past the
    // closing words, since a statement on a line matches anything.
    statementInBlock.SetCanMatchCallback(IsInBlock);
    statementInBlock = either[u"statement"] > AstFrom(u"statement");
    // A block may be empty, so it has to match even where no statement follows.
    block.SetCanMatchCallback(CanAlwaysMatch);
    block = statementInBlock.ZeroOrMore()[u"statements"] >
            Ast<BlockStatement>().AddToCollectionProperty(&BlockStatement::childStatements, AstChildrenFrom(u"statements"));

    auto& number = Rule(u"LineNumber");
    // Old code numbers its lines, as in `10: x = 1`. The number is kept as a literal, while a
    // named label is kept as a name.
    number = T(Id::LiteralDecimalInteger) >
             Ast<LiteralExpression>().SetProperty(&LiteralExpression::kind, LiteralExpressionKind::DecimalInteger);
    auto& label = Rule(u"LabelName", Alias::VBIdentifierErrorAlias);
    label = OneOf(name, number);
    // Two tokens are needed to decide: `again:` is a label, but `again` without the colon may
    // begin a call or an assignment.
    labeledStatement.SetCanMatchCallback(+[](ParserState& state) {
        return AreNext<Id::Identifier, Id::Colon>(state) || AreNext<Id::LiteralDecimalInteger, Id::Colon>(state);
    });
    // The node holds the label alone. In `again: x = 1` the assignment is read as the next
    // statement of the block, and a label on a line of its own takes the line end with it.
    labeledStatement = label[u"label"] + T(Id::Colon) + T(Id::LineTerminator).Optional() >
                       Ast<LabeledStatement>().SetProperty(&LabeledStatement::label, AstFrom(u"label"));

    // Variables
    auto declare = [&](int32_t word, VariableDeclaratorKind kind) -> EbnfTerm& {
        // The rule for the variables does not see the word in front of them, so the kind is set on
        // the finished declarators: `Const a = 1, b = 2` makes both of them constants.
        return T(word) + variables[u"variables"].OnErrorContinue() >
               Ast<LocalVariableDeclaration>()
                   .AddToCollectionProperty(&LocalVariableDeclaration::declarators, AstChildrenFrom(u"variables"))
                   .SetCollectionItemProperties(&LocalVariableDeclaration::declarators, &VariableDeclarator::kind, kind);
    };
    localVariables = declare(Id::KeywordDim, VariableDeclaratorKind::Default) |
                     declare(Id::KeywordConst, VariableDeclaratorKind::Constant) |
                     declare(Id::KeywordStatic, VariableDeclaratorKind::Static);

    // Calls and assignments
    auto valueOf = [&](std::u16string_view source) -> AstConstruction<ExpressionStatement> {
        // Wraps a labelled expression into a statement. The rules for calls, assignments and
        // events below share it.
        return Ast<ExpressionStatement>().SetProperty(&ExpressionStatement::expression, AstFrom(source));
    };
    // Pairs each assignment sign with the operation it carries out. A plain `=` has none, while `x
    // += 1` keeps Addition on the assignment instead of becoming `x = x + 1`.
    constexpr std::pair<int32_t, OperatorKind> Assignments[] = {
        {Id::OperatorEquality, OperatorKind::None},
        {Id::OperatorAdditionAssignment, OperatorKind::Addition},
        {Id::OperatorSubtractionAssignment, OperatorKind::Subtraction},
        {Id::OperatorMultiplicationAssignment, OperatorKind::Multiplication},
        {Id::OperatorFloatingPointDivisionAssignment, OperatorKind::Division},
        {Id::OperatorIntegerDivisionAssignment, OperatorKind::IntegerDivision},
        {Id::OperatorExponentiationAssignment, OperatorKind::Exponentiation},
        {Id::OperatorStringConcatenationAssignment, OperatorKind::StringConcatenation},
        {Id::OperatorLeftShiftAssignment, OperatorKind::LeftShift},
        {Id::OperatorRightShiftAssignment, OperatorKind::RightShift},
    };
    auto& signs = Make<EbnfAlternation>();
    // Each sign becomes one alternative that reads the sign and the value behind it. The node it
    // makes has no left side yet; that is added by the rule that has read the target.
    for (auto [id, kind] : Assignments)
        signs.Append(T(id) + expression[u"value"].OnErrorContinue() >
                     Ast<AssignmentExpression>()
                         .SetProperty(&AssignmentExpression::operatorKind, kind)
                         .SetProperty(&AssignmentExpression::rightExpression, AstFrom(u"value")));
    auto& assignment = Rule(u"AssignmentStatement");
    assignment = signs;
    auto& awaited = Rule(u"AwaitStatement");
    // Await takes a unary operand and not a whole expression, which would also swallow the
    // operators behind it.
    awaited = T(Id::ContextualKeywordAwait) + unary[u"value"].OnErrorContinue() >
              Ast<AwaitExpression>().SetProperty(&AwaitExpression::childExpression, AstFrom(u"value"));
    auto& called = Rule(u"CalledExpression", Alias::VBExpressionErrorAlias);
    // The target must not be a full expression, because in `a = b` that would read the `=` as a
    // comparison and leave nothing to assign.
    called = OneOf(primary, awaited);
    auto& assigned = Rule(u"AssignedExpression", Alias::VBExpressionErrorAlias);
    // For `a.b += 2`, `exp` is `a.b` and `rest` is an assignment with only the value 2; the chain
    // puts `a.b` in as its left side. Without a sign, as in `Run()`, the expression stands alone.
    assigned = called[u"exp"] + assignment[u"rest"].Optional() >
               Make<ChainConstruction>(AstFrom(u"exp"), AstFrom(u"rest"), &AssignmentExpression::leftExpression);
    expressionStatement = assigned[u"value"] > valueOf(u"value");
    auto& midWord = Rule(u"MidWord");
    // The word has a token of its own, so it is turned into a simple name here to serve as the
    // target of a call.
    midWord = T(Id::ContextualKeywordMid) > Custom(MakeSimpleName);
    auto& midCall = Rule(u"MidCall");
    midCall = midWord[u"target"] + OpenParenthesis() + ListOf(argument, inBrackets)[u"arguments"] + CloseParenthesis() >
              Ast<InvocationExpression>()
                  .SetProperty(&InvocationExpression::targetExpression, AstFrom(u"target"))
                  .AddToCollectionProperty(&InvocationExpression::arguments, AstChildrenFrom(u"arguments"));
    auto& midAssignment = Rule(u"MidAssignment");
    // `Mid(s, 2, 1) = "x"` becomes an assignment whose left side is a call. The sign is optional,
    // so a call of `Mid` that assigns nothing passes as well.
    midAssignment = midCall[u"exp"] + assignment[u"rest"].Optional() >
                    Make<ChainConstruction>(AstFrom(u"exp"), AstFrom(u"rest"), &AssignmentExpression::leftExpression);
    midStatement = midAssignment[u"value"] > valueOf(u"value");
    // The word `Call` leaves no trace in the tree. A full expression can follow, because no
    // assignment is possible here.
    callStatement = T(Id::KeywordCall) + expression[u"value"].OnErrorContinue() > valueOf(u"value");

    auto& handler = Rule(u"HandlerAssignment");
    // Turns `AddHandler b.Click, h` into the assignment `b.Click += h`, and `RemoveHandler` into
    // the one with `-=`. Each part may fail by itself without losing the others.
    auto handle = [&](int32_t word, OperatorKind kind) -> EbnfTerm& {
        return T(word) + expression[u"event"].OnErrorContinue() + T(Id::Comma).OnErrorContinue() +
                   expression[u"handler"].OnErrorContinue() >
               Ast<AssignmentExpression>()
                   .SetProperty(&AssignmentExpression::operatorKind, kind)
                   .SetProperty(&AssignmentExpression::leftExpression, AstFrom(u"event"))
                   .SetProperty(&AssignmentExpression::rightExpression, AstFrom(u"handler"));
    };
    handler =
        handle(Id::KeywordAddHandler, OperatorKind::Addition) | handle(Id::KeywordRemoveHandler, OperatorKind::Subtraction);
    handlerStatement = handler[u"value"] > valueOf(u"value");
    auto& raised = Rule(u"RaisedEvent");
    // An event is raised as if it were called. The parentheses may be left out, so `RaiseEvent
    // Changed` and `RaiseEvent Changed()` both give a call without arguments.
    raised = T(Id::KeywordRaiseEvent) + name[u"target"].OnErrorContinue() +
                 (T(Id::OpenParenthesis) + ListOf(argument, ofArguments)[u"arguments"] + CloseParenthesis()).Optional() >
             Ast<InvocationExpression>()
                 .SetProperty(&InvocationExpression::targetExpression, AstFrom(u"target"))
                 .AddToCollectionProperty(&InvocationExpression::arguments, AstChildrenFrom(u"arguments"));
    raiseStatement = raised[u"value"] > valueOf(u"value");

    // Arrays
    auto& preserve = Rule(u"RedimPreserve");
    // `Preserve` comes as a plain identifier, so its text and the token behind it decide whether
    // it is the modifier or the array itself.
    preserve.SetCanMatchCallback(+[](ParserState& state) {
        const auto& reader = ReaderOf(state);
        // In `ReDim Preserve a(3)` the word covers offsets 6 to 14 and `a` starts at 15, so there
        // is a gap. In `ReDim preserve.items(3)` the dot starts at 14, and the word belongs to the
        // variable.
        int32_t start = reader.StartOffsetAt(reader.Place()), end = reader.EndOffsetAt(reader.Place());
        // `ReDim preserve.items(3)` names a variable, and so does `ReDim preserve (3)`.
        bool isAlone = end < reader.StartOffsetAt(reader.Place() + 1) && !IsBefore<Id::OpenParenthesis>(state);
        return NextId(state) == Id::Identifier && isAlone &&
               base::EqualsIgnoreCase(std::u16string_view(reader.Reader().GetSubstring(start, end - start)), u"Preserve");
    });
    preserve = T(Id::Identifier) > Ast(u"True");
    auto& clause = Rule(u"RedimClause", Alias::VBIdentifierErrorAlias);
    // `a(3, 4)` is read like a call, as the two look the same; MakeReallocateClause takes the
    // sizes out again. The type behind `As` has no label, so it is read but not passed on.
    clause = primary[u"variable"] + (T(Id::KeywordAs) + type.OnErrorContinue()).Optional() > Custom(MakeReallocateClause);
    reallocateStatement = T(Id::KeywordReDim) + preserve[u"preserve"].Optional() + ListOf(clause, T(Id::Comma))[u"clauses"] >
                          Ast<ArrayReallocateStatement>()
                              .SetProperty(&ArrayReallocateStatement::preserveData, AstFrom(u"preserve"))
                              .AddToCollectionProperty(&ArrayReallocateStatement::clauses, AstChildrenFrom(u"clauses"));
    eraseStatement = T(Id::KeywordErase) + ListOf(primary, T(Id::Comma))[u"variables"] >
                     Ast<ArrayEraseStatement>().AddToCollectionProperty(&ArrayEraseStatement::variableNames,
                                                                        AstChildrenFrom(u"variables"));
}

// Sets the rules for statements that leave the normal flow, including the older `On Error` and
// `Resume`. It fills rules that `statement` refers to.
void VBGrammar::AddJumps() {
    // The value is optional, as a Sub returns none. `Yield` below requires one.
    returnStatement = T(Id::KeywordReturn) + expression[u"value"].Optional() >
                      Ast<ReturnStatement>().SetProperty(&ReturnStatement::expression, AstFrom(u"value"));
    yieldStatement = T(Id::ContextualKeywordYield) + expression[u"value"].OnErrorContinue() >
                     Ast<YieldStatement>().SetProperty(&YieldStatement::expression, AstFrom(u"value"));
    auto& thrown = Rule(u"ThrowExpression");
    // Throwing is an expression in this tree, so the statement only wraps it. `Throw` alone, which
    // passes on the caught exception, has no child expression.
    thrown = T(Id::KeywordThrow) + expression[u"value"].Optional() >
             Ast<ThrowExpression>().SetProperty(&ThrowExpression::childExpression, AstFrom(u"value"));
    throwStatement =
        thrown[u"value"] > Ast<ExpressionStatement>().SetProperty(&ExpressionStatement::expression, AstFrom(u"value"));
    stopStatement = T(Id::KeywordStop) > Ast<StopStatement>();
    endStatement = T(Id::KeywordEnd) > Ast<EndStatement>();

    auto& left = Rule(u"ExitKind", Alias::VBExitKindErrorAlias);
    // The texts name values of the exit kind, so `Exit Select` gives `Switch`, and the four kinds
    // of members share `TypeMember`. In C++ `>` binds tighter than `|`, so each word keeps its own
    // construction without parentheses.
    left = T(Id::KeywordDo) > Ast(u"Do") | T(Id::KeywordFor) > Ast(u"For") | T(Id::KeywordWhile) > Ast(u"While") |
           T(Id::KeywordSelect) > Ast(u"Switch") | T(Id::KeywordTry) > Ast(u"Try") | T(Id::KeywordSub) > Ast(u"TypeMember") |
           T(Id::KeywordFunction) > Ast(u"TypeMember") | T(Id::KeywordProperty) > Ast(u"TypeMember") |
           T(Id::KeywordOperator) > Ast(u"TypeMember");
    exitStatement = T(Id::KeywordExit) + left[u"kind"].OnErrorContinue() >
                    Ast<ExitStatement>().SetProperty(&ExitStatement::kind, AstFrom(u"kind"));
    auto& loop = Rule(u"ContinueKind", Alias::VBContinueKindErrorAlias);
    // Only loops can be continued, so this list is shorter than the one for `Exit`.
    loop = T(Id::KeywordDo) > Ast(u"Do") | T(Id::KeywordFor) > Ast(u"For") | T(Id::KeywordWhile) > Ast(u"While");
    continueStatement = T(Id::KeywordContinue) + loop[u"kind"].OnErrorContinue() >
                        Ast<ContinueStatement>().SetProperty(&ContinueStatement::kind, AstFrom(u"kind"));

    // Errors as they were handled once
    goToStatement = T(Id::KeywordGoTo) + expression[u"label"].OnErrorContinue() >
                    Ast<GoToStatement>().SetProperty(&GoToStatement::label, AstFrom(u"label"));
    errorStatement =
        T(Id::KeywordError) + expression[u"value"].OnErrorContinue() >
        Ast<UnstructuredErrorThrowStatement>().SetProperty(&UnstructuredErrorThrowStatement::expression, AstFrom(u"value"));
    auto& clause = Rule(u"ErrorClause", Alias::VBErrorClauseErrorAlias);
    // The target is an expression, not a label name, so that `On Error GoTo 0` and `On Error GoTo
    // -1` can be read too. `On Error Resume Next` has no target and gives a null label.
    clause = T(Id::KeywordGoTo) + expression[u"label"].OnErrorContinue() > AstFrom(u"label") |
             T(Id::KeywordResume) + T(Id::KeywordNext).OnErrorContinue() > nullptr;
    onErrorStatement =
        T(Id::KeywordOn) + T(Id::KeywordError).OnErrorContinue() + clause[u"label"].OnErrorContinue() >
        Ast<UnstructuredErrorHandlerStatement>().SetProperty(&UnstructuredErrorHandlerStatement::label, AstFrom(u"label"));
    auto& resumed = Rule(u"ResumeClause");
    resumed = T(Id::KeywordNext) > nullptr | expression[u"label"] > AstFrom(u"label");
    resumeStatement =
        T(Id::KeywordResume) + resumed[u"label"].Optional() >
        Ast<UnstructuredErrorResumeStatement>().SetProperty(&UnstructuredErrorResumeStatement::label, AstFrom(u"label"));
}

}  // namespace veltramond::languages::vb
