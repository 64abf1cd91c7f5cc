#pragma once

#include "veltramond/languages/dotnet/types/type_substitution.h"

#include <span>
#include <string_view>

/// Types and members that nobody declares: a resolver makes them, in an arena that ends with its results. What they consist
/// of is made when somebody asks, so one thread at a time may read them.
namespace veltramond::languages::dotnet {

struct Statement;

// Suffixes

const TypeDefinition& MakeArrayType(AstArena& arena, const TypeDefinition& elementType, int32_t rank = 1);
const TypeDefinition& MakePointerType(AstArena& arena, const TypeDefinition& elementType);
const TypeDefinition& MakeByReferenceType(AstArena& arena, const TypeDefinition& elementType);
/// The type with the pointer and array suffixes of a name: of `int*[][,]` an array of arrays of pointers.
const TypeDefinition& ApplySuffixes(AstArena& arena, const TypeDefinition& type, const QualifiedName& name);

// Tuples, anonymous types, lambdas

/// A constructed System.ValueTuple whose fields have the given names in place of Item1, Item2 … where these are not empty.
const TypeDefinition& MakeTupleType(AstArena& arena, const TypeDefinition& valueTuple,
                                    std::span<const std::u16string_view> elementNames);
/// The members get the new type as their declaring type.
const TypeDefinition& MakeAnonymousType(AstArena& arena, std::span<const TypeMemberDefinition> members);
/// A delegate with nothing but its Invoke, which has no return type where nobody knows it yet.
const TypeDefinition& MakeAnonymousFunction(AstArena& arena, std::span<const ParameterDefinition> parameters,
                                            const TypeReference* returnType, bool isAsync);
/// What the first `return` of a lambda's body gives back, or the body itself when it is an expression. Functions inside it
/// have their own. Null when there is none.
const Expression* FindReturnExpression(const AstList<Statement*>& statements);

/// An extension method as a method of the type that it is called on.
const TypeMemberDefinition& MakeInvokedExtensionMethod(AstArena& arena, const TypeMemberDefinition& method,
                                                       const TypeDefinition& extensionType);

// Comparison

/// Whether both are the same type, however often it was constructed.
bool IsSameType(const TypeDefinition& left, const TypeDefinition& right);
/// Whether it is System.Linq.Expressions.Expression<T>, which stands for the delegate that it holds.
bool IsLinqExpressionClass(const TypeDefinition& type);

}  // namespace veltramond::languages::dotnet
