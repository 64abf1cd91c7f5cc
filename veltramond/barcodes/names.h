/*
 * Lets code in this namespace write Affects without its platform qualifier.
 */
#pragma once

#include "veltramond/ui/names.h"

namespace veltramond::barcodes {

BARE_NAMES
using platform::Affects;

}  // namespace veltramond::barcodes
