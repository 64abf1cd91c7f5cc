/*
 * Builds syntax nodes from the labelled matches of a grammar rule where operations nest otherwise
 * than they were read. Each CreateNode finds its parts by label, links nodes that mostly exist
 * already, and answers the outermost one; only loops and arrow functions make a node here. A part
 * that is missing or of another class comes as null and is linked as null, so incomplete input
 * still gives a tree. Chains, binary operations and loops also set offsets, so that the outer node
 * covers what was put into it.
 */
#include "languages/web/javascript/tree_construction.h"

#include "languages/web/javascript/syntax_tree.h"

#include <vector>

namespace veltramond::languages::javascript {
namespace {

using text::parsing::AstNodeMatchCollection;
using text::parsing::IAstNode;
using NodeId = JavaScriptAstNodeId;

bool Is(const IAstNode& node, int32_t id) {
    return node.Id() == id;
}

/// The node of a label, if it is of that class; what is missing has none, or one without a class.
template <class T>
T* Find(const AstNodeMatchCollection& matches, std::u16string_view label) {
    auto* match = matches.Find(label);
    return match ? dynamic_cast<T*>(&match->Node()) : nullptr;
}

/// Only rules that build expressions have this label, so that looking at the class would be a waste.
Expression* FindExpression(const AstNodeMatchCollection& matches) {
    auto* match = matches.Find(u"exp");
    if (!match) return nullptr;
    IAstNode& node = match->Node();
    // The cast is unchecked, so a rule that gives this label to a node other than an expression
    // would break it. Id 0 marks a node without a class and counts as no expression.
    return node.Id() == 0 ? nullptr : static_cast<Expression*>(&node);
}

/// Gives an operation its first operand. Answers null for what is none.
Expression* Append(IAstNode& operation, Expression* target) {
    Expression* result = nullptr;
    // The first argument only serves to name T; the node that is changed is the captured
    // operation. The cast holds because the switch has looked at the id before.
    auto set = [&]<class T>(T&, Expression* T::*field) {
        auto& node = static_cast<T&>(operation);
        node.*field = target;
        result = &node;
    };
    switch (operation.Id()) {
        case NodeId::MemberAccess:
            set(static_cast<MemberAccess&>(operation), &MemberAccess::targetExpression);
            break;
        case NodeId::InvocationExpression:
            set(static_cast<InvocationExpression&>(operation), &InvocationExpression::targetExpression);
            break;
        case NodeId::UnaryOperatorExpression:
            set(static_cast<UnaryOperatorExpression&>(operation), &UnaryOperatorExpression::childExpression);
            break;
        case NodeId::AssignmentExpression:
            set(static_cast<AssignmentExpression&>(operation), &AssignmentExpression::leftExpression);
            break;
        case NodeId::ConditionalExpression:
            set(static_cast<ConditionalExpression&>(operation), &ConditionalExpression::conditionExpression);
            break;
        default:
            // Null tells the caller to keep what it has, so an unknown node drops out of the chain
            // without cutting it.
            return nullptr;
    }
    // The operation was read from its own sign on, so its start moves back to its operand: in a.b
    // the member access then begins at a. Without a target it keeps its start.
    if (target) result->SetStartOffset(target->StartOffset());
    return result;
}

// A higher number binds tighter. Only the order of the numbers counts, and operators with the same
// number group from the left.
int PrecedenceOf(OperatorKind kind) {
    switch (kind) {
        case OperatorKind::NullCoalescing:
        case OperatorKind::ConditionalOr:
            return 1;
        case OperatorKind::ConditionalAnd:
            return 2;
        case OperatorKind::BitwiseOr:
            return 3;
        case OperatorKind::ExclusiveOr:
            return 4;
        case OperatorKind::BitwiseAnd:
            return 5;
        case OperatorKind::ValueEquality:
        case OperatorKind::ValueInequality:
        case OperatorKind::StrictValueEquality:
        case OperatorKind::StrictValueInequality:
            return 6;
        case OperatorKind::LeftShift:
        case OperatorKind::RightShift:
        case OperatorKind::ZeroFillRightShift:
            return 8;
        case OperatorKind::Addition:
        case OperatorKind::Subtraction:
            return 9;
        case OperatorKind::Multiplication:
        case OperatorKind::Division:
        case OperatorKind::Modulus:
            return 10;
        case OperatorKind::Exponentiation:
            return 11;
        default:
            // Whatever has no case of its own lands between equality and the shifts.
            return 7;
    }
}

}  // namespace

IAstNode* ChainConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    Expression* current = FindExpression(matches);
    auto* rest = matches.Find(u"rest");
    if (!rest) return current;
    auto append = [&](IAstNode& operation) {
        // Each operation takes the chain so far and becomes the chain: for a.b(c) the member
        // access gets a, then the invocation gets the member access and is the result.
        if (auto* next = Append(operation, current)) current = next;
        return true;
    };
    if (isRestList) {
        rest->ForEachChild(append);
    } else {
        // Here the match is the operation itself; going through its children would take its parts
        // for operations.
        append(rest->Node());
    }
    return current;
}

IAstNode* BinaryOperationConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    Expression* operand = FindExpression(matches);
    auto* operations = matches.Find(u"rest");
    if (!operations || !operations->HasChildren()) return operand;

    // Operations that still wait for their right operand. Each binds tighter than the one before it.
    std::vector<BinaryOperatorExpression*> open;
    // Gives the innermost waiting operation its right operand and makes it the operand of whatever
    // comes next. The end offset follows, since the right side may have grown since it was read.
    auto close = [&] {
        auto& operation = *open.back();
        open.pop_back();
        operation.rightExpression = operand;
        if (operand) operation.SetEndOffset(operand->EndOffset());
        operand = &operation;
    };
    operations->ForEachChild([&](IAstNode& node) {
        if (!Is(node, NodeId::BinaryOperatorExpression)) return true;
        auto& operation = static_cast<BinaryOperatorExpression&>(node);
        int precedence = PrecedenceOf(operation.operatorKind);
        // With equal operators the waiting one is closed first, so a - b - c becomes (a - b) - c.
        // For exponentiation the bound is one higher: 11 >= 12 fails, the first stays open, and a
        // ** b ** c becomes a ** (b ** c).
        bool isRightFirst = operation.operatorKind == OperatorKind::Exponentiation;
        while (!open.empty() && PrecedenceOf(open.back()->operatorKind) >= precedence + isRightFirst) close();
        operation.leftExpression = operand;
        if (operand) operation.SetStartOffset(operand->StartOffset());
        // The right operand read with the operator is only a candidate, as a tighter operator may
        // take it first. In a + b * c, b goes to the left of *, since 9 >= 10 fails; closing then
        // gives * its c and + the whole product.
        operand = operation.rightExpression;
        open.push_back(&operation);
        return true;
    });
    while (!open.empty()) close();
    return operand;
}

IAstNode* LoopConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    auto* first = Find<Expression>(matches, u"first");
    auto* statement = Find<Statement>(matches, u"statement");
    Statement* result = nullptr;
    // The class of the loop node decides where the first expression goes: to the element of a
    // for-each, or to the initializer of a counting loop.
    if (auto* loop = Find<ForEachStatement>(matches, u"loop")) {
        loop->elementExpression = first;
        loop->childStatement = statement;
        result = loop;
    } else {
        auto* counting = Find<ForStatement>(matches, u"loop");
        // Without a usable loop node an empty one is made, so that the first expression and the
        // statement still have a parent.
        if (!counting) counting = &matches.Make<ForStatement>();
        counting->initializerExpression = first;
        counting->childStatement = statement;
        result = counting;
    }
    // The node found may cover only a part of the loop, so it gets the range of the whole match.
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
            if (Is(node, NodeId::ParameterDeclaration))
                function.parameters.Add(matches.Arena(), static_cast<ParameterDeclaration*>(&node));
            return true;
        });
    }
    // The same label is asked for twice with different classes: a FunctionBody fills body, an
    // Expression fills result, and the one that does not fit stays null.
    function.body = Find<FunctionBody>(matches, u"body");
    function.result = Find<Expression>(matches, u"body");
    return &function;
}

}  // namespace veltramond::languages::javascript
