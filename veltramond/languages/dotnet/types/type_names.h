#pragma once

#include "veltramond/languages/dotnet/types/definitions.h"
#include "veltramond/text/parsing/ast_arena.h"

#include <functional>
#include <string_view>

namespace veltramond::languages::dotnet {

/// The type parameter of that name, or null.
using FindTypeParameter = std::function<const TypeParameterDefinition*(std::u16string_view name)>;

/// A type by its name, which must live as long as the arena. The context is the type whose code names it.
const TypeReference& MakeTypeReference(AstArena& arena, const QualifiedName& name, const TypeDefinition* context = nullptr,
                                       const FindTypeParameter& findTypeParameter = {});
/// A type by its full name, such as "System.Object".
const TypeReference& MakeTypeReference(AstArena& arena, std::u16string_view fullName);

/// "List`1" for a generic type, or else the name itself.
std::u16string_view MakeGenericName(AstArena& arena, std::u16string_view name, size_t typeParameterCount);
/// "op_Addition", or "op_UnaryPlus" when it has one operand.
std::u16string GetOverloadedOperatorMethodName(OperatorKind kind, size_t operandCount = 2);
/// Gives a definition its qualified name, made of where it stands, its name, and its type parameters or arguments.
void NameDefinition(AstArena& arena, TypeDefinition& definition);

}  // namespace veltramond::languages::dotnet
