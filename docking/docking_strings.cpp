/*
 * Expands the DOCKING_STRINGS list into the definitions of its strings.
 */
#include "docking/docking_strings.h"

namespace veltramond::docking {

DEFINE_STRINGS(DOCKING_STRINGS)

}  // namespace veltramond::docking
