/*
 * Defines the strings of .NET completion from their list macro.
 */
#include "languages/dotnet/completion/string_resources.h"

namespace veltramond::languages::dotnet {

DEFINE_STRINGS(DOTNET_COMPLETION_STRINGS)

}  // namespace veltramond::languages::dotnet
