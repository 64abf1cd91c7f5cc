/*
 * Turns a flat list of matched operations into a nested tree without recursion. The first child
 * construction yields the leading operand and the second yields the operations, which are visited
 * in turn and get as first operand what has been built so far. A chain nests strictly to the left;
 * binary operations keep a stack to nest by precedence.
 */
#include "veltramond/text/parsing/llparser/operation_construction.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/parsing/llparser/string_resources.h"

#include <span>

namespace veltramond::text::parsing {

namespace {

/// The field for the first operand, which is all that stands before the operation.
const AstNodeField& FindField(std::span<const OperandField> fields, const IAstNode& operation) {
    for (const auto& [nodeId, field] : fields)
        if (operation.Id() == nodeId) return *field;
    throw base::InvalidCastException(SR::GetString(SRName::ExOperationConstructionNoOperandField, {operation.ToString()}));
}

// Widens the operation to begin where its operand begins. A null operand leaves the start offset
// as it was.
void SetFirstOperand(const AstNodeField& field, IAstNode& operation, IAstNode* operand) {
    field.Set(operation, operand);
    if (operand) operation.SetStartOffset(operand->StartOffset());
}

}  // namespace

// For `a.b(c)`, `a` becomes the target of the member access, which becomes the target of the call;
// the last part is the root.
IAstNode* ChainConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    auto* chain = ChildNodes()[0]->CreateNode(matches);
    auto parts = ChildNodes()[1]->CreatePart(matches);
    if (!parts) return chain;
    parts.ForEachNode([&](IAstNode& operation) {
        SetFirstOperand(FindField(fields, operation), operation, chain);
        chain = &operation;
        return true;
    });
    return chain;
}

IAstNode* BinaryOperationConstruction::CreateNode(const AstNodeMatchCollection& matches) const {
    auto* operand = ChildNodes()[0]->CreateNode(matches);
    auto parts = ChildNodes()[1]->CreatePart(matches);
    if (!parts || !parts.HasChildren()) return operand;

    // Operations whose right operand may still grow. Each binds tighter than the one before it.
    struct OpenOperation {
        // `right` is the operand the node holds now, so that closing writes the field only if a
        // tighter operation has replaced it.
        IAstNode& node;
        IAstNode* right;
        int32_t level;
    };
    std::vector<OpenOperation> open;
    auto close = [&] {
        auto operation = open.back();
        open.pop_back();
        if (operand != operation.right) {
            right.field->Set(operation.node, operand);
            operation.node.SetEndOffset(operand->EndOffset());
        }
        operand = &operation.node;
    };
    parts.ForEachNode([&](IAstNode& operation) {
        // Looked up before the precedence is asked for, since this throws for a node of another
        // kind and precedenceOf casts without checking.
        const auto& field = FindField({&left, 1}, operation);
        // With + and - at level 1 and * at 2, `a + b * c - d` keeps + open at *, then closes both
        // at -, giving `(a + (b * c)) - d`. A right-first operator adds one, so an equal level
        // stays open: `a = b = c` becomes `a = (b = c)`.
        auto precedence = precedenceOf(operation);
        while (!open.empty() && open.back().level >= precedence.level + precedence.isRightFirst) close();
        SetFirstOperand(field, operation, operand);
        operand = std::get<IAstNode*>(right.field->Get(operation));
        open.push_back({operation, operand, precedence.level});
        return true;
    });
    while (!open.empty()) close();
    return operand;
}

}  // namespace veltramond::text::parsing
