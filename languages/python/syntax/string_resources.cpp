/*
 * Defines the strings that PYTHON_STRINGS lists, inside the Python namespace.
 */
#include "languages/python/syntax/string_resources.h"

namespace veltramond::languages::python {

DEFINE_STRINGS(PYTHON_STRINGS)

}  // namespace veltramond::languages::python
