/*
 * Helps the parser where a tree depends on more than the order of its matches. PrecedenceOf ranks
 * binary operators, and the two construction classes build loops and arrow functions from labelled
 * matches. Both look up nodes with Find, which gives null for a missing label as well as for a
 * node of another class, so one label can be tried as several classes in turn.
 */
#include "veltramond/languages/web/javascript/tree_construction.h"

#include "veltramond/languages/web/javascript/syntax_tree.h"

namespace veltramond::languages::javascript {
namespace {

using text::parsing::AstNodeMatchCollection;
using text::parsing::IAstNode;

/// The node of a label, if it is of that class; what is missing has none, or one without a class.
template <class T>
T* Find(const AstNodeMatchCollection& matches, std::u16string_view label) {
    auto* match = matches.Find(label);
    return match ? dynamic_cast<T*>(&match->Node()) : nullptr;
}

}  // namespace

// A higher number binds more tightly: in a + b * c the product has 10 and the sum 9, so b * c
// belongs together.
text::parsing::OperatorPrecedence PrecedenceOf(const BinaryOperatorExpression& operation) {
    switch (operation.operatorKind) {
        case OperatorKind::NullCoalescing:
        case OperatorKind::ConditionalOr:
            return {1};
        case OperatorKind::ConditionalAnd:
            return {2};
        case OperatorKind::BitwiseOr:
            return {3};
        case OperatorKind::ExclusiveOr:
            return {4};
        case OperatorKind::BitwiseAnd:
            return {5};
        case OperatorKind::ValueEquality:
        case OperatorKind::ValueInequality:
        case OperatorKind::StrictValueEquality:
        case OperatorKind::StrictValueInequality:
            return {6};
        case OperatorKind::LeftShift:
        case OperatorKind::RightShift:
        case OperatorKind::ZeroFillRightShift:
            return {8};
        case OperatorKind::Addition:
        case OperatorKind::Subtraction:
            return {9};
        case OperatorKind::Multiplication:
        case OperatorKind::Division:
        case OperatorKind::Modulus:
            return {10};
        // The only rank with a second value. In JavaScript this operator groups from the right: 2
        // ** 3 ** 2 is 2 ** 9.
        case OperatorKind::Exponentiation:
            return {11, true};
        // Takes every kind without a case. The rank lies between equality, 6, and the shifts, 8,
        // where JavaScript has its comparisons such as <.
        default:
            return {7};
    }
}

IAstNode* LoopConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    auto* first = Find<Expression>(matches, u"first");
    auto* statement = Find<Statement>(matches, u"statement");
    Statement* result = nullptr;
    if (auto* loop = Find<ForEachStatement>(matches, u"loop")) {
        loop->elementExpression = first;
        loop->childStatement = statement;
        result = loop;
    } else {
        // Reached when the loop is no ForEachStatement. If it is no ForStatement either, or
        // missing, an empty one is made, so the statement behind it still finds a place in the
        // tree.
        auto* counting = Find<ForStatement>(matches, u"loop");
        if (!counting) counting = &matches.Make<ForStatement>();
        counting->initializerExpression = first;
        counting->childStatement = statement;
        result = counting;
    }
    // The loop node was made before its statement was joined to it, so its range is set to that of
    // the whole match.
    result->SetStartOffset(matches.StartOffset());
    result->SetEndOffset(matches.EndOffset());
    return result;
}

IAstNode* ArrowFunctionConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    auto& function = matches.Make<FunctionExpression>();
    if (auto* parameter = Find<ParameterDeclaration>(matches, u"parameter"))
        function.parameters.Add(matches.Arena(), parameter);
    if (auto* parameters = matches.Find(u"parameters")) {
        parameters->ForEachChild([&](IAstNode& node) {
            // The id is tested first because the static_cast checks nothing; children of other
            // kinds are passed over.
            if (node.Id() == JavaScriptAstNodeId::ParameterDeclaration)
                function.parameters.Add(matches.Arena(), static_cast<ParameterDeclaration*>(&node));
            return true;
        });
    }
    // One label, two classes: a block fills body, while a value, as in x => x + 1, fills result.
    // The cast leaves null where the class does not fit.
    function.body = Find<FunctionBody>(matches, u"body");
    function.result = Find<Expression>(matches, u"body");
    return &function;
}

}  // namespace veltramond::languages::javascript
