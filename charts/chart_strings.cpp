/*
 * Expands the DEFINE_STRINGS macro over CHART_STRINGS within the charts namespace.
 */
#include "charts/chart_strings.h"

namespace veltramond::charts {

DEFINE_STRINGS(CHART_STRINGS)

}  // namespace veltramond::charts
