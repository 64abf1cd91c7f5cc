/*
 * Expands the shared markup name test for the plotting library.
 */
#include "platform/tests/markup_names.h"

#include "plotting/register_types.h"

TEST_MARKUP_NAMES(plotting)
