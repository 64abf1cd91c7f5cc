/*
 * Runs the shared markup name check on two charts style selectors.
 */
#include "veltramond/platform/tests/markup_names.h"

#include "veltramond/charts/register_types.h"

TEST_MARKUP_NAMES(charts, "SeriesStyleSelector", "PieSliceStyleSelector")
