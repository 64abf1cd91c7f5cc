#pragma once

#include "veltramond/languages/dotnet/syntax/names.h"
#include "veltramond/text/parsing/llparser/tree_construction_node.h"

/// What the notation of grammars cannot say of the trees that both languages build. Each function reads the labels that it
/// names.
namespace veltramond::languages::dotnet {

using text::parsing::AstNodeMatchCollection;

// Looking at matches

/// The node of the first match with the label, if it is of that class.
template <class TNode>
TNode* FindNode(const AstNodeMatchCollection& matches, std::u16string_view label) {
    auto* match = matches.Find(label);
    return match ? dynamic_cast<TNode*>(&match->Node()) : nullptr;
}
/// Calls the function with each node of that class which a label has matched.
template <class TNode, class Function>
void ForEach(const AstNodeMatchCollection& matches, std::u16string_view label, Function function) {
    auto* match = matches.Find(label);
    if (!match) return;
    match->ForEachChild([&](IAstNode& node) {
        if (auto* typed = dynamic_cast<TNode*>(&node)) function(*typed);
        return true;
    });
}
int32_t CountChildren(const AstNodeMatchCollection& matches, std::u16string_view label);
/// Lives as long as the tree.
std::u16string_view FindText(const AstNodeMatchCollection& matches, std::u16string_view label);

void SetRange(IAstNode& node, const AstNodeMatchCollection& matches);
/// Lets a node end with another one that belongs to it.
void CoverEnd(IAstNode& node, const IAstNode* last);

// Types

/// A `type` with its `suffixes`: "?", "*", or the rank of an array.
IAstNode* MakeType(const AstNodeMatchCollection& matches);
/// Adds what rules for ranks have counted.
void AddRanks(const AstNodeMatchCollection& matches, std::u16string_view label, QualifiedName& type);
/// A tuple of `elements`, which are types.
IAstNode* MakeTupleType(const AstNodeMatchCollection& matches);
/// The empty names of `List<>`, one more than there are `commas`.
IAstNode* MakeUnboundArguments(const AstNodeMatchCollection& matches);

// Values

/// `elements`; a single one without a name is a value in parentheses.
IAstNode* MakeTupleOrValue(const AstNodeMatchCollection& matches);
/// `sizes`, `ranks` and `initializer`.
IAstNode* MakeArrayCreation(const AstNodeMatchCollection& matches);
/// A `creation` of a `type`.
IAstNode* MakeTypedCreation(const AstNodeMatchCollection& matches);
/// A `creation` from its first word on.
IAstNode* MakeCreation(const AstNodeMatchCollection& matches);

}  // namespace veltramond::languages::dotnet
