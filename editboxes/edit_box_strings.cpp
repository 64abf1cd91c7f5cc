/*
 * Defines the strings of the edit boxes from their shared list.
 */
#include "editboxes/edit_box_strings.h"

namespace veltramond::editboxes {

DEFINE_STRINGS(EDIT_BOX_STRINGS)

}  // namespace veltramond::editboxes
