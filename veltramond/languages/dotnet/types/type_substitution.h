#pragma once

#include "veltramond/languages/dotnet/types/type_names.h"

#include <span>

/// Generic types and methods with their type arguments. What a type consists of is made when somebody asks, in the arena
/// that it was made in: one thread at a time may read it.
namespace veltramond::languages::dotnet {

using TypeArguments = std::span<const TypeReference* const>;

/// A generic type with its arguments. A type inside a constructed one takes that one as its declaring type, and may have no
/// arguments of its own.
const TypeDefinition& ConstructType(AstArena& arena, const TypeDefinition& definition, TypeArguments arguments,
                                    const TypeDefinition* declaringType = nullptr);
/// A generic method with its arguments.
const TypeMemberDefinition& ConstructMember(AstArena& arena, const TypeMemberDefinition& member, TypeArguments arguments);

/// What stands for a type parameter.
struct TypeParameterMapping {
    const TypeParameterDefinition* parameter;
    const TypeReference* argument;
};
/// The reference with arguments in place of parameters; the same one when it names none of them.
const TypeReference& Substitute(AstArena& arena, const TypeReference& reference,
                                std::span<const TypeParameterMapping> mappings);

}  // namespace veltramond::languages::dotnet
