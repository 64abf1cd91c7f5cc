/*
 * Gives every kind of syntax node that C# and VB share a number, by which a node can be recognized
 * without knowing its C++ type. The names stand once, in a list macro that takes another macro and
 * applies it to each of them; the class hands that list to ID_TABLE to get its constants. The node
 * structs of both languages then name one of these constants in their AST_NODE line. Since a
 * number follows from the place in the list, the order of the names is part of what must be kept.
 */
#pragma once

#include "veltramond/text/parsing/ast_node_id_provider.h"

// clang-format off
/// By their names; what came after the others stands at the end.
#define DOTNET_AST_NODES(ID) \
    ID(AccessorBody) ID(AccessorDeclaration) ID(AddressOfExpression) ID(AggregateQueryOperator) \
    ID(AnonymousMethodExpression) ID(Argument) ID(ArrayEraseStatement) ID(ArrayReallocateClause) \
    ID(ArrayReallocateStatement) ID(AssignmentExpression) ID(Attribute) ID(AttributeArgument) ID(AttributeSection) \
    ID(AwaitExpression) ID(BinaryOperatorExpression) ID(BlockStatement) ID(BreakStatement) ID(CastExpression) \
    ID(CatchClause) ID(CheckedExpression) ID(CheckedStatement) ID(ClassBody) ID(ClassDeclaration) ID(CompilationUnit) \
    ID(CompilationUnitOption) ID(ConditionalExpression) ID(ConstantPattern) ID(ConstructorBody) \
    ID(ConstructorDeclaration) ID(ContinueStatement) ID(DeclarationPattern) ID(DefaultValueExpression) \
    ID(DelegateDeclaration) ID(Designation) ID(DiscardDesignation) ID(DiscardPattern) ID(DistinctQueryOperator) \
    ID(DocumentationComment) ID(DoStatement) ID(ElseIfSection) ID(EndStatement) ID(EnumerationBody) \
    ID(EnumerationDeclaration) ID(EnumerationMemberDeclaration) ID(EventBody) ID(EventDeclaration) ID(ExitStatement) \
    ID(Expression) ID(ExpressionStatement) ID(ExternalAliasDirective) ID(ExternalAliasDirectiveSection) \
    ID(FieldDeclaration) ID(FixedSizeBufferDeclaration) ID(FixedSizeBufferDeclarator) ID(FixedStatement) \
    ID(ForEachStatement) ID(ForStatement) ID(FromQueryOperator) ID(GoToStatement) ID(GroupQueryOperator) ID(IfStatement) \
    ID(InitializerExpression) ID(InstanceExpression) ID(InterfaceAccessorDeclaration) ID(InterfaceBody) \
    ID(InterfaceDeclaration) ID(InterfaceEventDeclaration) ID(InterfaceMemberDeclaration) ID(InterfaceMethodDeclaration) \
    ID(InterfacePropertyDeclaration) ID(InvocationExpression) ID(IsPatternExpression) ID(IsTypeOfExpression) \
    ID(JoinQueryOperator) ID(LabeledStatement) ID(LambdaExpression) ID(LetQueryOperator) ID(LiteralExpression) \
    ID(LocalFunctionStatement) ID(LocalFunctionStatementBody) ID(LocalVariableDeclaration) ID(LockStatement) \
    ID(MemberAccess) ID(MethodBody) ID(MethodDeclaration) ID(NameOfExpression) ID(NamespaceBody) \
    ID(NamespaceDeclaration) ID(ObjectCreationExpression) ID(OperatorBody) ID(OperatorDeclaration) \
    ID(OrderByQueryOperator) ID(Ordering) ID(ParameterDeclaration) ID(ParenthesizedExpression) ID(Pattern) \
    ID(PreprocessorDirective) ID(PropertyBody) ID(PropertyDeclaration) ID(QualifiedName) ID(QueryExpression) \
    ID(QueryOperator) ID(RangeVariableDeclaration) ID(RangeVariableDeclarator) ID(RefExpression) \
    ID(RegionPreprocessorDirective) ID(ReturnStatement) ID(ReturnTypeDeclaration) ID(ReturnTypeExpression) \
    ID(SelectQueryOperator) ID(SimpleName) ID(SingleVariableDesignation) ID(SizeOfExpression) ID(SkipQueryOperator) \
    ID(SkipWhileQueryOperator) ID(StackAllocationInitializer) ID(Statement) ID(StopStatement) ID(StructureBody) \
    ID(StructureDeclaration) ID(SwitchLabel) ID(SwitchSection) ID(SwitchStatement) ID(TakeQueryOperator) \
    ID(TakeWhileQueryOperator) ID(ThrowExpression) ID(TryCastExpression) ID(TryStatement) ID(TupleLiteralDeclaration) \
    ID(TupleLiteralDeclarator) ID(TypeDeclaration) ID(TypeMemberDeclaration) ID(TypeOfExpression) ID(TypeParameter) \
    ID(UnaryOperatorExpression) ID(UncheckedExpression) ID(UncheckedStatement) ID(UnsafeStatement) \
    ID(UnstructuredErrorHandlerStatement) ID(UnstructuredErrorResumeStatement) ID(UnstructuredErrorThrowStatement) \
    ID(UsingDirective) ID(UsingDirectiveSection) ID(UsingStatement) ID(VariableDeclarationExpression) \
    ID(VariableDeclarator) ID(VarPattern) ID(WhereQueryOperator) ID(WhileStatement) ID(WithStatement) \
    ID(WithTargetExpression) ID(XmlNamespaceExpression) ID(YieldStatement) ID(CompoundPattern) ID(SwitchExpression) \
    ID(DecoratedMember) ID(NamedTypeMember)
// clang-format on

namespace veltramond::languages::dotnet {

/// The kinds of node in the trees of C# and VB.
class DotNetAstNodeId final : public text::parsing::AstNodeIdProviderBase {
    CLASS(DotNetAstNodeId, text::parsing::AstNodeIdProviderBase)
public:
    // The numbers count up from 10000 in the order of the list. AccessorBody gets 10000,
    // AccessorDeclaration 10001, and the 153rd name, YieldStatement, 10152. CompoundPattern comes
    // next with 10153 although its name would sort far earlier: put in its alphabetical place, it
    // would have moved every number behind it.
    ID_TABLE(10000, DOTNET_AST_NODES)

    /// The members of a declaration, or its statements.
    static bool IsBody(int32_t id) {
        // The bodies are spread over the list by their names, so no range of ids could cover them
        // and each is written out. A new kind of body counts as none until it is added here.
        // BlockStatement and LocalFunctionStatementBody give false.
        switch (id) {
            case AccessorBody:
            case ClassBody:
            case ConstructorBody:
            case EnumerationBody:
            case EventBody:
            case InterfaceBody:
            case MethodBody:
            case NamespaceBody:
            case OperatorBody:
            case PropertyBody:
            case StructureBody:
                return true;
            default:
                return false;
        }
    }
};
// Stops the build when a name is added or removed between these two, since YieldStatement would
// then get another number. Two names that change places between them go unnoticed, and so does
// anything behind YieldStatement, where new names belong.
static_assert(DotNetAstNodeId::AccessorBody == 10000 && DotNetAstNodeId::YieldStatement == 10152);

}  // namespace veltramond::languages::dotnet
