/*
 * Runs the shared test of markup names for this library.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/plotting/register_types.h"

TEST_MARKUP_NAMES(plotting)
