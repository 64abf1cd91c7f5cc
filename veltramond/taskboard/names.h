/*
 * Expands BARE_NAMES inside this namespace, so that what it declares belongs here.
 */
#pragma once

#include "veltramond/ui/names.h"

namespace veltramond::taskboard {

BARE_NAMES

}  // namespace veltramond::taskboard
