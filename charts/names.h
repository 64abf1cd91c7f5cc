/*
 * Lets code in the charts namespace use names from plotting without a qualifier.
 */
#pragma once

#include "plotting/data_type_helper.h"
#include "plotting/series_kinds.h"
#include "ui/data/label_info.h"
#include "ui/names.h"

namespace veltramond::charts {

BARE_NAMES
using plotting::Missing;
using plotting::XYSeriesStackKind;

}  // namespace veltramond::charts
