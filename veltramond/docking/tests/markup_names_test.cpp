/*
 * Applies the shared markup name test macro to the docking module.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/docking/register_types.h"

TEST_MARKUP_NAMES(docking)
