/*
 * Hands editboxes to the shared macro that makes up the test.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/editboxes/register_types.h"

TEST_MARKUP_NAMES(editboxes)
