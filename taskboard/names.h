/*
 * Puts what BARE_NAMES expands to into the taskboard namespace.
 */
#pragma once

#include "ui/names.h"

namespace veltramond::taskboard {

BARE_NAMES

}  // namespace veltramond::taskboard
