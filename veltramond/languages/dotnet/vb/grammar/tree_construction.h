#pragma once

#include "veltramond/languages/dotnet/parsing/tree_construction.h"

/// What the notation of grammars cannot say of the trees that VB builds. Each function reads the labels that it names.
namespace veltramond::languages::vb {

using dotnet::IAstNode;
using text::parsing::AstNodeMatchCollection;

// Names and types

/// From the only token, without brackets and without the sign that tells its type.
IAstNode* MakeSimpleName(const AstNodeMatchCollection& matches);
/// `global`, `first` and `more` names.
IAstNode* MakeTypeName(const AstNodeMatchCollection& matches);
/// A `type` with a `name` in a tuple.
IAstNode* MakeTupleElement(const AstNodeMatchCollection& matches);
/// A `parameter` with the `constraints` of its type.
IAstNode* MakeTypeParameter(const AstNodeMatchCollection& matches);

// Variables

/// What a mark behind a name tells of its type: "?", or `sizes` and `ranks`.
IAstNode* MakeNullableMark(const AstNodeMatchCollection& matches);
IAstNode* MakeArrayMark(const AstNodeMatchCollection& matches);
/// Variables with their `names`, and what is `declared` of all of them. Each has a type of its own.
IAstNode* MakeVariables(const AstNodeMatchCollection& matches);
/// A `parameter`, or the `name` of a variable, with the `modifier` behind it and a `type`.
IAstNode* MakeParameter(const AstNodeMatchCollection& matches);
IAstNode* MakeLoopVariable(const AstNodeMatchCollection& matches);
/// `variable` with its new sizes behind it.
IAstNode* MakeReallocateClause(const AstNodeMatchCollection& matches);

// Expressions

/// `exp` with the operations behind it, `rest`, by their precedence.
IAstNode* MakeOperation(const AstNodeMatchCollection& matches);
/// `value` and `type`, and `not` if it is of another type.
IAstNode* MakeTypeTest(const AstNodeMatchCollection& matches);
/// A `join` on `conditions`, which are pairs of keys.
IAstNode* MakeJoin(const AstNodeMatchCollection& matches);

// Declarations

/// The attribute that makes a class a module.
IAstNode* MakeModuleAttribute(const AstNodeMatchCollection& matches);
/// A `method` of another `library`, which knows it by an `alias` and has texts in a `charSet`: its attribute tells that.
IAstNode* MakeExternalMethod(const AstNodeMatchCollection& matches);
/// An event handled by a method, from `names`.
IAstNode* MakeHandledEvent(const AstNodeMatchCollection& matches);

}  // namespace veltramond::languages::vb
