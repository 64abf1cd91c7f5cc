/*
 * Registers the properties of a page and its app bars, which start closed or unset.
 */
#include "veltramond/platform/controls/page.h"

#include "veltramond/platform/properties/property.h"

namespace veltramond::platform {

DEFINE_PROPERTY(AppBar, IsOpen, false)
DEFINE_PROPERTY(Page, TopAppBar, nullptr)
DEFINE_PROPERTY(Page, BottomAppBar, nullptr)

}  // namespace veltramond::platform
