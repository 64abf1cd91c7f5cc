#pragma once

#include "veltramond/languages/dotnet/parsing/tree_construction.h"

/// What the notation of grammars cannot say of the trees that C# builds. Each function reads the labels that it names.
namespace veltramond::languages::csharp {

using dotnet::IAstNode;
using text::parsing::AstNodeMatchCollection;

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
/// A `type` with a `name` in a tuple.
IAstNode* MakeTupleElement(const AstNodeMatchCollection& matches);
/// `void*`, whatever is called.
IAstNode* MakeFunctionPointer(const AstNodeMatchCollection& matches);

// Expressions

/// `exp` with the operations behind it, `rest`, by their precedence.
IAstNode* MakeOperation(const AstNodeMatchCollection& matches);
/// `alias` and `name`.
IAstNode* MakeAliasedName(const AstNodeMatchCollection& matches);

// Declarations

/// The name that AttributeTargetKind has for the only token.
IAstNode* MakeAttributeTarget(const AstNodeMatchCollection& matches);
/// A `member` with its `type` and the `interface` that it belongs to.
IAstNode* MakeTypedMember(const AstNodeMatchCollection& matches);
/// `names` that take the value of the `initializer` apart.
IAstNode* MakeDeconstruction(const AstNodeMatchCollection& matches);

}  // namespace veltramond::languages::csharp
