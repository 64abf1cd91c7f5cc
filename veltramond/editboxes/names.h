/*
 * Declares platform types by name, which suffices where a header only refers to them.
 */
#pragma once

#include "veltramond/ui/names.h"

namespace veltramond::platform {
class DataTemplate;
class DataTemplateSelector;
class Popup;
class Style;
class StyleSelector;
}  // namespace veltramond::platform

namespace veltramond::editboxes {

BARE_NAMES

}  // namespace veltramond::editboxes
