/*
 * Defines the strings of the PARSING_STRINGS list through a macro.
 */
#include "text/parsing/llparser/string_resources.h"

namespace veltramond::text::parsing {

DEFINE_STRINGS(PARSING_STRINGS)

}  // namespace veltramond::text::parsing
