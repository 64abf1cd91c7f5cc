#pragma once

#include "veltramond/languages/dotnet/editing/token_layout.h"

namespace veltramond::languages::vb {

/// Finds out where the tokens of a VB text belong. They come from a VBTokenReader.
std::vector<dotnet::TokenLayout> FindLayout(const dotnet::TokenLines& tokens);

}  // namespace veltramond::languages::vb
