/*
 * Defines the strings that VB_STRINGS lists, inside the VB namespace.
 */
#include "languages/dotnet/vb/string_resources.h"

namespace veltramond::languages::vb {

DEFINE_STRINGS(VB_STRINGS)

}  // namespace veltramond::languages::vb
