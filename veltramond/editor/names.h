/*
 * Expands the BARE_NAMES macro inside the veltramond::editor namespace.
 */
#pragma once

#include "veltramond/ui/names.h"

namespace veltramond::editor {

BARE_NAMES

}  // namespace veltramond::editor
