#pragma once

#include "veltramond/base/sr_base.h"

/// The texts of the shared library.
#define SHARED_STRINGS(STRING) STRING(ExInvalidPropertyValue, u"\"{0}\" is not a valid value for this property of {1}.")

namespace veltramond::ui {

DECLARE_STRINGS(SHARED_STRINGS)

}  // namespace veltramond::ui
