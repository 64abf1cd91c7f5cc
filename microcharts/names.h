/*
 * Expands BARE_NAMES inside the namespace, for the code of microcharts.
 */
#pragma once

#include "plotting/names.h"

namespace veltramond::microcharts {

BARE_NAMES

}  // namespace veltramond::microcharts
