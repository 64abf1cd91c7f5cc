/*
 * Pairs each name with its text in one list, which a single macro call turns into declarations. A
 * text's {0} and {1} are filled by position, so callers must pass their arguments in that order.
 */
#pragma once

#include "veltramond/base/sr_base.h"

/// The texts of the charts.
#define CHART_STRINGS(STRING)                                                                                               \
    STRING(ExAxisTypeNotSupported, u"The {0} that a series names cannot show its values of type {1}.")                      \
    STRING(ExStackedPercentageNotNumeric, u"Values of type {0} have no shares: only numbers can be stacked by percentage.") \
    STRING(UIChartLegendSeriesLabel, u"Series {0}")                                                                         \
    STRING(UIOtherPieSliceLabel, u"Other")

namespace veltramond::charts {

DECLARE_STRINGS(CHART_STRINGS)

}  // namespace veltramond::charts
