/*
 * Runs the shared markup name test for the edit box library.
 */
#include "platform/tests/markup_names.h"

#include "editboxes/register_types.h"

TEST_MARKUP_NAMES(editboxes)
