/*
 * Defines the strings of the TEXT_STRINGS list through a macro.
 */
#include "text/model/string_resources.h"

namespace veltramond::text {

DEFINE_STRINGS(TEXT_STRINGS)

}  // namespace veltramond::text
