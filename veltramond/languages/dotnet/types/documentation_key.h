#pragma once

#include "veltramond/languages/dotnet/types/definitions.h"

#include <string>

namespace veltramond::languages::dotnet {

/// The name of a definition in documentation files: "T:System.String", "M:System.String.Substring(System.Int32)".
std::u16string GetDocumentationKey(const TypeDefinition& type);
std::u16string GetDocumentationKey(const TypeMemberDefinition& member, bool includeTypeName = true);

}  // namespace veltramond::languages::dotnet
