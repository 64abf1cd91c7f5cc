/*
 * Expands BARE_NAMES inside the microcharts namespace, for headers that include this.
 */
#pragma once

#include "veltramond/plotting/names.h"

namespace veltramond::microcharts {

BARE_NAMES

}  // namespace veltramond::microcharts
