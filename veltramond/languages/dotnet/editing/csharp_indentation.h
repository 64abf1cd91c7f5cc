#pragma once

#include "veltramond/languages/dotnet/editing/indent_provider.h"

namespace veltramond::languages::csharp {

extern const dotnet::IndentRules IndentRules;

/// Whether a statement depends on the word and what stands in parentheses behind it.
bool IsHeader(int32_t tokenId);

}  // namespace veltramond::languages::csharp
