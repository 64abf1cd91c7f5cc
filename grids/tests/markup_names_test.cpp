/*
 * Runs the shared test of markup names for the grids library.
 */
#include "platform/tests/markup_names.h"

#include "grids/register_types.h"

TEST_MARKUP_NAMES(grids)
