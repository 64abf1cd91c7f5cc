/*
 * Runs the platform's shared test of markup names for taskboard.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/taskboard/register_types.h"

TEST_MARKUP_NAMES(taskboard)
