/*
 * Lists the kinds of syntax nodes once, as a macro, and turns the list into numbered ids that
 * other code can compare and switch on. The order of the list decides the numbers.
 */
#pragma once

#include "veltramond/text/parsing/ast_node_id_provider.h"

// clang-format off
#define PYTHON_AST_NODES(ID) \
    ID(CompilationUnit) ID(Argument) ID(AssertStatement) ID(AssignmentStatement) ID(AttributeReferenceExpression) \
    ID(BinaryOperatorExpression) ID(BlockStatement) ID(BoundName) ID(BreakStatement) ID(ClassDeclaration) \
    ID(ComprehensionClauseBase) ID(ComprehensionExpression) ID(ComprehensionFor) ID(ComprehensionIf) \
    ID(ConditionalExpression) ID(ContinueStatement) ID(Decorator) ID(DeclarationBase) ID(DeleteStatement) \
    ID(DictionaryExpression) ID(Ellipsis) ID(ExecuteStatement) ID(Expression) ID(ExpressionStatement) ID(ForStatement) \
    ID(FromImportStatement) ID(FunctionDeclaration) ID(GeneratorExpression) ID(GlobalStatement) ID(IfStatement) \
    ID(IfStatementCondition) ID(ImportStatement) ID(InvocationExpression) ID(KeyValueExpression) ID(LambdaExpression) \
    ID(ListExpression) ID(LiteralExpression) ID(NonLocalStatement) ID(Parameter) ID(ParenthesizedExpression) \
    ID(PassStatement) ID(PrintStatement) ID(RaiseStatement) ID(ReturnStatement) ID(SetExpression) ID(SimpleName) \
    ID(SliceExpression) ID(SliceItem) ID(StarExpression) ID(Statement) ID(StringConversionExpression) \
    ID(SubscriptionExpression) ID(TryStatement) ID(TryStatementExceptClause) ID(TupleExpression) \
    ID(UnaryOperatorExpression) ID(WhileStatement) ID(WithStatement) ID(YieldExpression) ID(NamedExpression)
// clang-format on

namespace veltramond::languages::python {

/// The kinds of node in the trees of Python.
class PythonAstNodeId final : public text::parsing::AstNodeIdProviderBase {
    CLASS(PythonAstNodeId, text::parsing::AstNodeIdProviderBase)
public:
    // Numbers run on from 14000 in the order of the list, so a name inserted in the middle moves
    // all that follow it.
    ID_TABLE(14000, PYTHON_AST_NODES)
};
// Guards both ends of the older numbering: a name added or removed before YieldExpression stops
// the build. NamedExpression comes after it, as 14059, and new names can be appended there without
// moving others.
static_assert(PythonAstNodeId::CompilationUnit == 14000 && PythonAstNodeId::YieldExpression == 14058);

}  // namespace veltramond::languages::python
