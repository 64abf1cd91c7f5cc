/*
 * Declares the nodes for code inside a method body, from blocks and loops to the older error
 * handling of VB. Each struct hands its base, its id and any fields to AST_NODE in the order of
 * declaration, so a new field belongs in both places. Child pointers start as null, so whoever
 * walks a tree must be ready for a missing part. Four parts, such as CatchClause, derive from
 * AstNodeBase instead of Statement, which keeps them out of statement lists.
 */
#pragma once

#include "veltramond/languages/dotnet/syntax/declarators.h"

namespace veltramond::languages::dotnet {

struct BlockStatement final : Statement {
    AST_NODE(BlockStatement, Statement, DotNetAstNodeId::BlockStatement, childStatements)
    AstList<Statement*> childStatements;
};

struct ExpressionStatement final : Statement {
    AST_NODE(ExpressionStatement, Statement, DotNetAstNodeId::ExpressionStatement, expression)
    Expression* expression = nullptr;
};

struct LocalVariableDeclaration final : Statement {
    AST_NODE(LocalVariableDeclaration, Statement, DotNetAstNodeId::LocalVariableDeclaration, declarators)
    AstList<VariableDeclarator*> declarators;
};

struct LocalFunctionStatementBody final : AstNodeBase {
    AST_NODE(LocalFunctionStatementBody, AstNodeBase, DotNetAstNodeId::LocalFunctionStatementBody, statements)
    AstList<Statement*> statements;
};

// Being a Statement, a function can stand in a block among other code. Its body has a type of its
// own, which is no Statement and so cannot be mistaken for a nested block.
struct LocalFunctionStatement final : Statement {
    AST_NODE(LocalFunctionStatement, Statement, DotNetAstNodeId::LocalFunctionStatement, modifiers, returnType, name,
             typeParameters, parameters, body)
    Modifiers modifiers = Modifiers::None;
    ReturnTypeDeclaration* returnType = nullptr;
    SimpleName* name = nullptr;
    AstList<TypeParameter*> typeParameters;
    AstList<ParameterDeclaration*> parameters;
    LocalFunctionStatementBody* body = nullptr;
};

// Choices and loops

struct ElseIfSection final : AstNodeBase {
    AST_NODE(ElseIfSection, AstNodeBase, DotNetAstNodeId::ElseIfSection, conditionExpression, statement)
    Expression* conditionExpression = nullptr;
    Statement* statement = nullptr;
};

// `ElseIf` branches lie side by side in a list instead of nesting: with two of them and an `Else`,
// elseIfSections has two entries and falseStatement the rest. The types also allow the C# shape,
// in which falseStatement is another IfStatement.
struct IfStatement final : Statement {
    AST_NODE(IfStatement, Statement, DotNetAstNodeId::IfStatement, conditionExpression, trueStatement, elseIfSections,
             falseStatement)
    Expression* conditionExpression = nullptr;
    Statement* trueStatement = nullptr;
    AstList<ElseIfSection*> elseIfSections;
    // Null leaves no `else`, which differs from an `else` with an empty block.
    Statement* falseStatement = nullptr;
};

// The condition is listed before the body although `do` code writes it after, so the order of the
// fields is not the order in the source.
struct DoStatement final : Statement {
    AST_NODE(DoStatement, Statement, DotNetAstNodeId::DoStatement, conditionExpression, childStatement)
    Expression* conditionExpression = nullptr;
    Statement* childStatement = nullptr;
};

struct WhileStatement final : Statement {
    AST_NODE(WhileStatement, Statement, DotNetAstNodeId::WhileStatement, conditionExpression, childStatement)
    Expression* conditionExpression = nullptr;
    Statement* childStatement = nullptr;
};

// The parts in the head are expressions. LocalVariableDeclaration is a Statement and does not fit
// there, so `int i = 0` has to come as an Expression.
struct ForStatement final : Statement {
    AST_NODE(ForStatement, Statement, DotNetAstNodeId::ForStatement, initializerExpressions, conditionExpression,
             iteratorExpressions, childStatement)
    AstList<Expression*> initializerExpressions;
    Expression* conditionExpression = nullptr;
    AstList<Expression*> iteratorExpressions;
    Statement* childStatement = nullptr;
};

struct ForEachStatement final : Statement {
    AST_NODE(ForEachStatement, Statement, DotNetAstNodeId::ForEachStatement, elementExpression, enumerableExpression,
             childStatement)
    Expression* elementExpression = nullptr;
    Expression* enumerableExpression = nullptr;
    Statement* childStatement = nullptr;
};

// Jumps

struct BreakStatement final : Statement {
    AST_NODE(BreakStatement, Statement, DotNetAstNodeId::BreakStatement)
};

/// Names the kind of loop in VB.
struct ContinueStatement final : Statement {
    AST_NODE(ContinueStatement, Statement, DotNetAstNodeId::ContinueStatement, kind)
    ContinueKind kind = ContinueKind::Default;
};

/// `Exit Sub` in VB.
struct ExitStatement final : Statement {
    AST_NODE(ExitStatement, Statement, DotNetAstNodeId::ExitStatement, kind)
    ExitKind kind = ExitKind::Default;
};

struct GoToStatement final : Statement {
    AST_NODE(GoToStatement, Statement, DotNetAstNodeId::GoToStatement, label)
    Expression* label = nullptr;
};

struct LabeledStatement final : Statement {
    AST_NODE(LabeledStatement, Statement, DotNetAstNodeId::LabeledStatement, label, childStatement)
    Expression* label = nullptr;
    Statement* childStatement = nullptr;
};

// A plain `return;` has no value, hence a null expression.
struct ReturnStatement final : Statement {
    AST_NODE(ReturnStatement, Statement, DotNetAstNodeId::ReturnStatement, expression)
    Expression* expression = nullptr;
};

// `yield break` carries no value and `yield return x` does; with a single field, null is what can
// tell them apart.
struct YieldStatement final : Statement {
    AST_NODE(YieldStatement, Statement, DotNetAstNodeId::YieldStatement, expression)
    Expression* expression = nullptr;
};

/// `End` in VB, which ends the program.
struct EndStatement final : Statement {
    AST_NODE(EndStatement, Statement, DotNetAstNodeId::EndStatement)
};

struct StopStatement final : Statement {
    AST_NODE(StopStatement, Statement, DotNetAstNodeId::StopStatement)
};

// Blocks with a purpose

struct CatchClause final : AstNodeBase {
    AST_NODE(CatchClause, AstNodeBase, DotNetAstNodeId::CatchClause, variableDeclarator, conditionExpression, catchBlock)
    VariableDeclarator* variableDeclarator = nullptr;
    // Room for a filter, as in `catch (E e) when (x)`; null for a clause without one.
    Expression* conditionExpression = nullptr;
    BlockStatement* catchBlock = nullptr;
};

// `try` with `finally` alone leaves catchClauses empty, and one without `finally` leaves
// finallyBlock null. The order of the clauses matters, because the first one that fits handles the
// exception.
struct TryStatement final : Statement {
    AST_NODE(TryStatement, Statement, DotNetAstNodeId::TryStatement, tryBlock, catchClauses, finallyBlock)
    BlockStatement* tryBlock = nullptr;
    AstList<CatchClause*> catchClauses;
    BlockStatement* finallyBlock = nullptr;
};

struct UsingStatement final : Statement {
    AST_NODE(UsingStatement, Statement, DotNetAstNodeId::UsingStatement, resourceAcquisition, childStatement)
    Expression* resourceAcquisition = nullptr;
    Statement* childStatement = nullptr;
};

struct LockStatement final : Statement {
    AST_NODE(LockStatement, Statement, DotNetAstNodeId::LockStatement, expression, childStatement)
    Expression* expression = nullptr;
    Statement* childStatement = nullptr;
};

struct FixedStatement final : Statement {
    AST_NODE(FixedStatement, Statement, DotNetAstNodeId::FixedStatement, variableDeclarators, childStatement)
    AstList<VariableDeclarator*> variableDeclarators;
    Statement* childStatement = nullptr;
};

// Checked and unchecked code have a class each instead of a flag, so code that cares about
// overflow must look for both.
struct CheckedStatement final : Statement {
    AST_NODE(CheckedStatement, Statement, DotNetAstNodeId::CheckedStatement, childStatement)
    Statement* childStatement = nullptr;
};

struct UncheckedStatement final : Statement {
    AST_NODE(UncheckedStatement, Statement, DotNetAstNodeId::UncheckedStatement, childStatement)
    Statement* childStatement = nullptr;
};

struct UnsafeStatement final : Statement {
    AST_NODE(UnsafeStatement, Statement, DotNetAstNodeId::UnsafeStatement, childStatement)
    Statement* childStatement = nullptr;
};

// Inside the body, an access that begins with a dot refers to the value of this expression, so
// such code cannot be understood without this parent node.
struct WithStatement final : Statement {
    AST_NODE(WithStatement, Statement, DotNetAstNodeId::WithStatement, expression, childStatement)
    Expression* expression = nullptr;
    Statement* childStatement = nullptr;
};

// Only in VB

struct ArrayEraseStatement final : Statement {
    AST_NODE(ArrayEraseStatement, Statement, DotNetAstNodeId::ArrayEraseStatement, variableNames)
    AstList<Expression*> variableNames;
};

struct ArrayReallocateClause final : AstNodeBase {
    AST_NODE(ArrayReallocateClause, AstNodeBase, DotNetAstNodeId::ArrayReallocateClause, variableName, arguments,
             arrayRankSpecifiers)
    Expression* variableName = nullptr;
    AstList<Expression*> arguments;
    // Plain numbers, unlike the other lists in this header, which point to nodes.
    AstList<int32_t> arrayRankSpecifiers;
};

/// `ReDim`
struct ArrayReallocateStatement final : Statement {
    // True for `ReDim Preserve`, which keeps the old elements. The word stands once, so one flag
    // covers all clauses.
    AST_NODE(ArrayReallocateStatement, Statement, DotNetAstNodeId::ArrayReallocateStatement, preserveData, clauses)
    bool preserveData = false;
    AstList<ArrayReallocateClause*> clauses;
};

/// `On Error GoTo`
struct UnstructuredErrorHandlerStatement final : Statement {
    AST_NODE(UnstructuredErrorHandlerStatement, Statement, DotNetAstNodeId::UnstructuredErrorHandlerStatement, label)
    Expression* label = nullptr;
};

/// `Resume`
struct UnstructuredErrorResumeStatement final : Statement {
    // A bare `Resume` goes back to the statement that failed and has no label, so null is a normal
    // value.
    AST_NODE(UnstructuredErrorResumeStatement, Statement, DotNetAstNodeId::UnstructuredErrorResumeStatement, label)
    Expression* label = nullptr;
};

/// `Error`
struct UnstructuredErrorThrowStatement final : Statement {
    AST_NODE(UnstructuredErrorThrowStatement, Statement, DotNetAstNodeId::UnstructuredErrorThrowStatement, expression)
    Expression* expression = nullptr;
};

}  // namespace veltramond::languages::dotnet
