/*
 * Gives each kind of syntax node a number and a name from one list. The macro JAVASCRIPT_AST_NODES
 * holds the names, and ID_TABLE turns them into constants that count up from 13000 in the order of
 * the list. Code that switches over node kinds, such as the checks of the grammar, uses these
 * constants.
 */
#pragma once

#include "veltramond/text/parsing/ast_node_id_provider.h"

// clang-format off
#define JAVASCRIPT_AST_NODES(ID) \
    ID(AssignmentExpression) ID(Argument) ID(ArrayInitializerExpression) ID(BinaryOperatorExpression) ID(BlockStatement) \
    ID(BreakStatement) ID(CatchClause) ID(CompilationUnit) ID(ConditionalExpression) ID(ContinueStatement) \
    ID(DebuggerStatement) ID(DoStatement) ID(Expression) ID(ExpressionStatement) ID(ForEachStatement) ID(ForStatement) \
    ID(FunctionBody) ID(FunctionDeclaration) ID(FunctionExpression) ID(IfStatement) ID(InstanceExpression) \
    ID(InvocationExpression) ID(LabeledStatement) ID(LiteralExpression) ID(MemberAccess) ID(ObjectCreationExpression) \
    ID(ObjectInitializerExpression) ID(ParameterDeclaration) ID(ParenthesizedExpression) ID(PropertyDeclaration) \
    ID(ReturnStatement) ID(SequenceExpression) ID(SimpleName) ID(SourceElement) ID(Statement) ID(SwitchSection) \
    ID(SwitchStatement) ID(ThrowStatement) ID(TryStatement) ID(UnaryOperatorExpression) ID(VariableDeclaration) \
    ID(VariableDeclarationExpression) ID(VariableStatement) ID(WhileStatement) ID(WithStatement) ID(ClassDeclaration) \
    ID(ClassExpression) ID(ExportStatement) ID(ImportStatement) ID(ModuleName) ID(TemplateExpression)
// clang-format on

namespace veltramond::languages::javascript {

/// The kinds of node in the trees of JavaScript and JSON.
class JavaScriptAstNodeId final : public text::parsing::AstNodeIdProviderBase {
    CLASS(JavaScriptAstNodeId, text::parsing::AstNodeIdProviderBase)
public:
    // The place in the list is the number: `Argument` is second and so 13001. A name put in the
    // middle moves all names behind it, so new ones belong at the end.
    ID_TABLE(13000, JAVASCRIPT_AST_NODES)
};
// Holds the numbering in place at compile time. `WithStatement` is the 45th name, hence 13044; a
// name added or removed in front of it stops the build. The names behind it are not covered.
static_assert(JavaScriptAstNodeId::AssignmentExpression == 13000 && JavaScriptAstNodeId::WithStatement == 13044);

}  // namespace veltramond::languages::javascript
