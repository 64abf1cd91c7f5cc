/*
 * Lets other code share a single constant object of indent rules for VB.
 */
#pragma once

#include "veltramond/languages/dotnet/editing/indent_provider.h"

namespace veltramond::languages::vb {

extern const dotnet::IndentRules IndentRules;

}  // namespace veltramond::languages::vb
