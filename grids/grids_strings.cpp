/*
 * Defines the strings of this library from the GRIDS_STRINGS list.
 */
#include "grids/grids_strings.h"

namespace veltramond::grids {

DEFINE_STRINGS(GRIDS_STRINGS)

}  // namespace veltramond::grids
