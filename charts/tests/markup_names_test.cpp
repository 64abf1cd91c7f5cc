/*
 * Runs the shared markup-names test on charts, passing two selector names along.
 */
#include "platform/tests/markup_names.h"

#include "charts/register_types.h"

TEST_MARKUP_NAMES(charts, "SeriesStyleSelector", "PieSliceStyleSelector")
