#pragma once

#include "text/parsing/llparser/tree_construction_node.h"

/// What the notation of grammars cannot say of the trees that C# builds. Each function reads the labels that it names.
namespace veltramond::languages::csharp {

using text::parsing::AstNodeMatchCollection;
using text::parsing::IAstNode;

/// The `typeParameters` with what the `constraints` say about them, for the list of a declaration.
class TypeParametersConstruction final : public text::parsing::TreeConstructionNodeBase {
public:
    IAstNode* CreateNode(const AstNodeMatchCollection& matches) const override;
    bool IsList() const override { return true; }
};

// Names and types

/// From the only token.
IAstNode* MakeSimpleName(const AstNodeMatchCollection& matches);
/// `alias`, `first` and `more` names.
IAstNode* MakeTypeName(const AstNodeMatchCollection& matches);
/// A `type` with its `suffixes`: "?", "*", or the rank of an array.
IAstNode* MakeType(const AstNodeMatchCollection& matches);
/// A `type` with a `name` in a tuple, and the tuple of such `elements`.
IAstNode* MakeTupleElement(const AstNodeMatchCollection& matches);
IAstNode* MakeTupleType(const AstNodeMatchCollection& matches);
/// The empty names of `List<>`, one more than there are `commas`.
IAstNode* MakeUnboundArguments(const AstNodeMatchCollection& matches);
/// `void*`, whatever is called.
IAstNode* MakeFunctionPointer(const AstNodeMatchCollection& matches);

// Expressions

/// `exp` with the operations behind it, `rest`, by their precedence.
IAstNode* MakeOperation(const AstNodeMatchCollection& matches);
/// `elements`; a single one without a name is a value in parentheses.
IAstNode* MakeTupleOrValue(const AstNodeMatchCollection& matches);
/// `alias` and `name`.
IAstNode* MakeAliasedName(const AstNodeMatchCollection& matches);
/// `sizes`, `ranks` and `initializer`.
IAstNode* MakeArrayCreation(const AstNodeMatchCollection& matches);
/// A `creation` of a `type`.
IAstNode* MakeTypedCreation(const AstNodeMatchCollection& matches);
/// A `creation` from its first word on.
IAstNode* MakeCreation(const AstNodeMatchCollection& matches);

// Declarations

/// The name that AttributeTargetKind has for the only token.
IAstNode* MakeAttributeTarget(const AstNodeMatchCollection& matches);
/// A `member` with its `type` and the `interface` that it belongs to.
IAstNode* MakeTypedMember(const AstNodeMatchCollection& matches);
/// `names` that take the value of the `initializer` apart.
IAstNode* MakeDeconstruction(const AstNodeMatchCollection& matches);

}  // namespace veltramond::languages::csharp
