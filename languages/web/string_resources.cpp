/*
 * Defines the strings that WEB_STRINGS lists in the header.
 */
#include "languages/web/string_resources.h"

namespace veltramond::languages::web {

DEFINE_STRINGS(WEB_STRINGS)

}  // namespace veltramond::languages::web
