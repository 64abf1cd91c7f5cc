/*
 * Declares two platform classes ahead, so that headers can name them without their full
 * definitions.
 */
#pragma once

#include "veltramond/ui/names.h"

namespace veltramond::platform {
class Geometry;
class Style;
}  // namespace veltramond::platform

namespace veltramond::plotting {

BARE_NAMES

}  // namespace veltramond::plotting
