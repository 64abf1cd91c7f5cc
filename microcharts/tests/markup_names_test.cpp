/*
 * Runs the shared test of markup names on the microcharts module.
 */
#include "platform/tests/markup_names.h"

#include "microcharts/register_types.h"

TEST_MARKUP_NAMES(microcharts)
