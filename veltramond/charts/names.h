/*
 * Gathers the names that the chart code shares, so that its other headers can use them
 * unqualified.
 */
#pragma once

#include "veltramond/plotting/data_type_helper.h"
#include "veltramond/plotting/series_kinds.h"
#include "veltramond/ui/data/label_info.h"
#include "veltramond/ui/names.h"

namespace veltramond::charts {

BARE_NAMES
using plotting::Missing;
using plotting::XYSeriesStackKind;

}  // namespace veltramond::charts
