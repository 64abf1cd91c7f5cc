/*
 * Walks Python statements and reports the names that they bind to handlers such as OnVariable,
 * OnMember, OnDeclaration and OnImport. VisitStatement picks the parts that bind something;
 * VisitTarget and VisitPattern take these apart down to single names. With a variable or member
 * goes a function that writes its type as text: each level of a target wraps the function of the
 * level above, and nothing is written until a handler calls it. These functions refer to locals of
 * the visit, so a handler must call them before it returns. All recursion shares one depth
 * counter.
 */
#include "veltramond/languages/python/modules/binding_visitor.h"

#include "veltramond/base/temporarily.h"

namespace veltramond::languages::python {
namespace {

/// Nobody writes code that deep; a file that does is read up to there.
constexpr int DeepestNode = 200;

// An empty text stands for a type that is not known. The name is reported all the same.
std::u16string Unknown() {
    return {};
}

// Keeps an unknown type unknown: `f()` and `[0]` become `f()[0]`, while an empty text stays empty
// instead of turning into a bare `[0]`.
std::u16string Append(const std::u16string& type, std::u16string_view ending) {
    return type.empty() ? type : std::u16string(type).append(ending);
}

bool IsNone(const Expression* value) {
    return value && value->Id() == PythonAstNodeId::SimpleName && static_cast<const SimpleName*>(value)->text == NoneText;
}

// Null tells the caller that the target is not a list of targets. Parentheses count as such a
// case, and VisitTarget unwraps them itself.
const text::parsing::AstList<Expression*>* ItemsOf(const Expression& target) {
    if (target.Id() == PythonAstNodeId::TupleExpression) return &static_cast<const TupleExpression&>(target).items;
    if (target.Id() == PythonAstNodeId::ListExpression) return &static_cast<const ListExpression&>(target).items;
    return nullptr;
}

}  // namespace

void BindingVisitor::VisitStatements(const text::parsing::AstList<Statement*>& statements) {
    for (const auto* statement : statements) VisitStatement(statement);
}

// Passes over null statements and those below the depth limit without a report. The counter is
// raised only for this scope, so siblings start at the same depth.
void BindingVisitor::VisitStatement(const Statement* statement) {
    if (!statement || depth >= DeepestNode) return;
    base::Temporarily scope(depth, depth + 1);
    switch (statement->Id()) {
        case PythonAstNodeId::BlockStatement:
            return VisitStatements(static_cast<const BlockStatement*>(statement)->childStatements);
        case PythonAstNodeId::AssignmentStatement:
            return VisitAssignment(static_cast<const AssignmentStatement&>(*statement));
        case PythonAstNodeId::IfStatement:
            return VisitIf(static_cast<const IfStatement&>(*statement));
        case PythonAstNodeId::WhileStatement: {
            const auto& loop = static_cast<const WhileStatement&>(*statement);
            VisitNamedValues(loop.conditionExpression);
            VisitStatement(loop.loopStatement);
            return VisitStatement(loop.elseStatement);
        }
        case PythonAstNodeId::ForStatement: {
            const auto& loop = static_cast<const ForStatement&>(*statement);
            VisitLoopTarget(loop.elementExpression, loop.enumerableExpression);
            VisitStatement(loop.loopStatement);
            return VisitStatement(loop.elseStatement);
        }
        case PythonAstNodeId::WithStatement: {
            const auto& with = static_cast<const WithStatement&>(*statement);
            VisitContext(with);
            return VisitStatement(with.childStatement);
        }
        case PythonAstNodeId::TryStatement: {
            const auto& attempt = static_cast<const TryStatement&>(*statement);
            VisitStatement(attempt.executedStatement);
            for (const auto* clause : attempt.exceptClauses) {
                if (!clause) continue;
                VisitCaught(*clause);
                VisitStatement(clause->statement);
            }
            VisitStatement(attempt.elseStatement);
            return VisitStatement(attempt.finallyStatement);
        }
        // The body is not entered here: what it binds belongs to the scope of the class or
        // function, not to the one being visited.
        case PythonAstNodeId::ClassDeclaration:
        case PythonAstNodeId::FunctionDeclaration:
            return OnDeclaration(static_cast<const DeclarationBase&>(*statement));
        case PythonAstNodeId::ImportStatement:
            return OnImport(static_cast<const ImportStatement&>(*statement));
        case PythonAstNodeId::FromImportStatement:
            return OnImport(static_cast<const FromImportStatement&>(*statement));
        default:
            return OnOther(*statement);
    }
}

void BindingVisitor::VisitAssignment(const AssignmentStatement& statement) {
    // An annotation wins over the value. `None` is written as it stands, without asking the
    // writer.
    TypeText type = [&] {
        if (statement.annotationExpression) return writer.WriteAnnotated(statement.annotationExpression);
        return IsNone(statement.rightExpression) ? std::u16string(NoneText) : writer.Write(statement.rightExpression);
    };
    OnOther(statement);
    // With several targets, as in `a = b = f()`, each one gets the whole type. A single tuple, as
    // in `a, b = f()`, goes to VisitTarget undivided, which gives its items `f()[0]` and `f()[1]`.
    const auto* targets = statement.hasSeveralTargets ? ItemsOf(*statement.leftExpression) : nullptr;
    if (!targets) return VisitTarget(statement.leftExpression, type);
    for (const auto* target : *targets) VisitTarget(target, type);
}

void BindingVisitor::VisitIf(const IfStatement& statement) {
    const Expression* matched = nullptr;
    for (const auto* condition : statement.conditions) {
        if (!condition) continue;
        // A condition with neither a statement nor a pattern holds the value that the patterns
        // behind it are matched against. It has to come before them, since they read its type
        // through this variable.
        if (!condition->statement && !condition->patternExpression) matched = condition->conditionExpression;
        VisitPattern(condition->patternExpression, [&] { return writer.Write(matched); });
        VisitNamedValues(condition->conditionExpression);
        VisitStatement(condition->statement);
    }
    VisitStatement(statement.elseStatement);
}

void BindingVisitor::VisitTarget(const Expression* target, const TypeText& type) {
    if (!target || depth >= DeepestNode) return;
    base::Temporarily scope(depth, depth + 1);
    if (const auto* items = ItemsOf(*target)) {
        for (size_t i = 0; i < items->size(); ++i) {
            // One digit is all that this arithmetic can write, so items from the eleventh on get
            // `[None]`. Nested targets add up: in `a, (b, c) = f()`, `c` gets `f()[1][1]`.
            std::u16string index = i < 10 ? std::u16string{u'[', char16_t(u'0' + i), u']'} : u"[None]";
            VisitTarget((*items)[i], [&] { return Append(type(), index); });
        }
        return;
    }
    switch (target->Id()) {
        case PythonAstNodeId::SimpleName:
            return OnVariable(static_cast<const SimpleName&>(*target), type);
        case PythonAstNodeId::AttributeReferenceExpression:
            return OnMember(static_cast<const AttributeReferenceExpression&>(*target), type);
        case PythonAstNodeId::ParenthesizedExpression:
            return VisitTarget(static_cast<const ParenthesizedExpression&>(*target).childExpression, type);
        // A starred name collects a list, so the type goes into brackets: `*rest` as the second
        // item of `f()` gets `[f()[1]]`. An unknown type gives `[]`, still a list.
        case PythonAstNodeId::StarExpression:
            return VisitTarget(static_cast<const StarExpression&>(*target).childExpression,
                               [&] { return u"[" + type() + u"]"; });
        default:
            return;
    }
}

void BindingVisitor::VisitLoopTarget(const Expression* target, const Expression* enumerable) {
    VisitTarget(target, [&] {
        // The star stands for an element of what is looped over: `items` gives `(*items)`. The
        // parentheses keep endings that are appended later, such as `[0]`, on the element and not
        // on `items`.
        std::u16string type = writer.Write(enumerable);
        return type.empty() ? type : u"(*" + type + u")";
    });
}

// The name behind `as` holds what `__enter__` returns, not the context itself. Without `as`, the
// target is null and VisitTarget does nothing.
void BindingVisitor::VisitContext(const WithStatement& statement) {
    VisitTarget(statement.targetExpression,
                [&] { return Append(writer.Write(statement.contextExpression), u".__enter__()"); });
}

void BindingVisitor::VisitCaught(const TryStatementExceptClause& clause) {
    VisitTarget(clause.targetExpression, [&] { return writer.WriteCaught(clause.conditionExpression); });
}

void BindingVisitor::VisitClauses(const ComprehensionClauseBase* clause) {
    // The clauses form a chain, which this loop follows from left to right without using up depth.
    for (; clause; clause = clause->nextClause) {
        if (clause->Id() == PythonAstNodeId::ComprehensionFor) {
            const auto& loop = static_cast<const ComprehensionFor&>(*clause);
            VisitLoopTarget(loop.elementExpression, loop.enumerableExpression);
        } else if (clause->Id() == PythonAstNodeId::ComprehensionIf) {
            VisitNamedValues(static_cast<const ComprehensionIf&>(*clause).conditionExpression);
        }
    }
}

// Only a pattern that is itself a name gets the type passed in. Names further inside are reported
// with an unknown type, or with that of a list or dictionary behind a star.
void BindingVisitor::VisitPattern(const IAstNode* pattern, const TypeText& type) {
    if (!pattern || depth >= DeepestNode) return;
    base::Temporarily scope(depth, depth + 1);
    switch (pattern->Id()) {
        case PythonAstNodeId::SimpleName: {
            const auto& name = static_cast<const SimpleName&>(*pattern);
            // In a pattern, `_` matches anything and binds nothing.
            if (name.text != u"_") OnVariable(name, type);
            return;
        }
        case PythonAstNodeId::NamedExpression: {
            const auto& named = static_cast<const NamedExpression&>(*pattern);
            // In `case Point(x=a) as p`, `p` gets its type from the pattern `Point(x=a)`, which
            // says more than the matched value. The pattern is then visited for names of its own,
            // here `a`.
            VisitTarget(named.targetExpression, [&] { return writer.Write(named.valueExpression); });
            return VisitPattern(named.valueExpression, Unknown);
        }
        // Only the arguments can bind names. The default case would also visit the class name and
        // report it as a variable.
        case PythonAstNodeId::InvocationExpression:
            for (const auto* argument : static_cast<const InvocationExpression&>(*pattern).arguments)
                if (argument) VisitPattern(argument->expression, Unknown);
            return;
        case PythonAstNodeId::StarExpression: {
            const auto* parent = pattern->Parent();
            // `**rest` in a dictionary pattern collects a dictionary, while `*rest` in a sequence
            // collects a list. Only the parent tells them apart here.
            bool isRestOfKeys = parent && parent->Id() == PythonAstNodeId::DictionaryExpression;
            return VisitPattern(static_cast<const StarExpression&>(*pattern).childExpression,
                                [&] { return std::u16string(isRestOfKeys ? u"{:}" : u"[]"); });
        }
        case PythonAstNodeId::KeyValueExpression:
            // The key is compared and not bound, so it must not reach the SimpleName case.
            return VisitPattern(static_cast<const KeyValueExpression&>(*pattern).valueExpression, Unknown);
        case PythonAstNodeId::AttributeReferenceExpression:
            return;  // a constant
        default:
            pattern->ForEachChild([&](const IAstNode& child) {
                VisitPattern(&child, Unknown);
                return true;
            });
    }
}

// Finds names bound by `:=` anywhere in an expression. A lambda is left out because such names are
// local to it; comprehensions are not, since Python binds theirs in the scope around them.
void BindingVisitor::VisitNamedValues(const IAstNode* expression) {
    if (!expression || depth >= DeepestNode || expression->Id() == PythonAstNodeId::LambdaExpression) return;
    base::Temporarily scope(depth, depth + 1);
    if (expression->Id() == PythonAstNodeId::NamedExpression) {
        const auto& named = static_cast<const NamedExpression&>(*expression);
        VisitTarget(named.targetExpression, [&] { return writer.Write(named.valueExpression); });
    }
    // Goes on below a named value as well, so `(a := (b := f()))` reports `a` first and then `b`.
    expression->ForEachChild([&](const IAstNode& child) {
        VisitNamedValues(&child);
        return true;
    });
}

}  // namespace veltramond::languages::python
