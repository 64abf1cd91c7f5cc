#pragma once

#include "veltramond/languages/dotnet/syntax/type_declarations.h"
#include "veltramond/languages/dotnet/types/definitions.h"

#include <string>

namespace veltramond::languages::dotnet {

// What the modifiers and attributes of a declaration say about it

Access AccessOf(Modifiers modifiers, Access fallback);
void ReadFacts(const TypeDeclaration& node, TypeFacts& type);
void ReadFacts(const TypeMemberDeclaration& node, TypeMemberDefinition& member);
/// The name that the type gives its indexers; empty when it has none.
std::u16string FindDefaultMemberName(const TypeDeclaration& node);

}  // namespace veltramond::languages::dotnet
