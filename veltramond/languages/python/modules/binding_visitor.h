#pragma once

#include "veltramond/languages/python/modules/type_text.h"

#include <functional>

namespace veltramond::languages::python {

/// Visits everything that code gives a name, in the order of the text: variables, imports, classes and functions, also
/// behind an `if` and in loops. It enters neither classes nor functions. Subclasses take what they look for.
class BindingVisitor {
public:
    using IAstNode = text::parsing::IAstNode;
    /// The type text of a value, written only for those who ask.
    using TypeText = std::function<std::u16string()>;

    void VisitStatement(const Statement* statement);
    void VisitStatements(const text::parsing::AstList<Statement*>& statements);

    // The parts of statements, for who comes from inside them
    void VisitTarget(const Expression* target, const TypeText& type);
    void VisitLoopTarget(const Expression* target, const Expression* enumerable);
    void VisitContext(const WithStatement& statement);
    void VisitCaught(const TryStatementExceptClause& clause);
    void VisitClauses(const ComprehensionClauseBase* clause);
    /// What a `case` takes its value apart into.
    void VisitPattern(const IAstNode* pattern, const TypeText& type);
    /// `name := value` anywhere in an expression.
    void VisitNamedValues(const IAstNode* expression);

protected:
    explicit BindingVisitor(TypeWriter& writer) : writer(writer) {}
    ~BindingVisitor() = default;

    virtual void OnVariable(const SimpleName& name, const TypeText& type) = 0;
    virtual void OnMember(const AttributeReferenceExpression&, const TypeText&) {}
    virtual void OnDeclaration(const DeclarationBase&) {}
    virtual void OnImport(const ImportStatement&) {}
    virtual void OnImport(const FromImportStatement&) {}
    /// Statements that name nothing: returned values, calls.
    virtual void OnOther(const Statement&) {}

    TypeWriter& writer;

private:
    void VisitAssignment(const AssignmentStatement& statement);
    void VisitIf(const IfStatement& statement);

    int depth = 0;
};

}  // namespace veltramond::languages::python
