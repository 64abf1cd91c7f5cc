/*
 * Runs the platform's shared test of markup names for grids.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/grids/register_types.h"

TEST_MARKUP_NAMES(grids)
