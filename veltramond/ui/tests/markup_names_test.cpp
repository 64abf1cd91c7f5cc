/*
 * A shared macro makes the test here from ui and ValueConverter.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/ui/register_types.h"

TEST_MARKUP_NAMES(ui, "ValueConverter")
