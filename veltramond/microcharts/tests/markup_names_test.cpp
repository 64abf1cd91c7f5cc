/*
 * Runs the shared test of markup names for the microcharts.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/microcharts/register_types.h"

TEST_MARKUP_NAMES(microcharts)
