/*
 * Holds the one definition of the strings listed in EDITOR_STRINGS.
 */
#include "editor/string_resources.h"

namespace veltramond::editor {

DEFINE_STRINGS(EDITOR_STRINGS)

}  // namespace veltramond::editor
