#pragma once

#include "veltramond/languages/dotnet/editing/token_layout.h"

namespace veltramond::languages::csharp {

/// Finds out where the tokens of a C# text belong.
std::vector<dotnet::TokenLayout> FindLayout(const dotnet::TokenLines& tokens, bool isOpeningBraceOnNewLine);

}  // namespace veltramond::languages::csharp
