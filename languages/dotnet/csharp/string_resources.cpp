/*
 * Expands the list CSHARP_STRINGS into definitions, in this one source file.
 */
#include "languages/dotnet/csharp/string_resources.h"

namespace veltramond::languages::csharp {

DEFINE_STRINGS(CSHARP_STRINGS)

}  // namespace veltramond::languages::csharp
