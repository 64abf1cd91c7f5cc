/*
 * Defines the strings of the ui library from the SHARED_STRINGS list.
 */
#include "ui/string_resources.h"

namespace veltramond::ui {

DEFINE_STRINGS(SHARED_STRINGS)

}  // namespace veltramond::ui
