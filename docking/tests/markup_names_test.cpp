/*
 * Runs the shared markup name test over the docking types.
 */
#include "platform/tests/markup_names.h"

#include "docking/register_types.h"

TEST_MARKUP_NAMES(docking)
