/*
 * Declares the constant with the indentation rules for C#.
 */
#pragma once

#include "languages/dotnet/editing/indent_provider.h"

namespace veltramond::languages::csharp {

extern const dotnet::IndentRules IndentRules;

}  // namespace veltramond::languages::csharp
