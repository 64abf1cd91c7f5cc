#pragma once

#include "ui/names.h"

namespace veltramond::platform {
class DataTemplate;
class DataTemplateSelector;
class Popup;
class Style;
class StyleSelector;
}  // namespace veltramond::platform

namespace veltramond::editboxes {

// What every file of this library needs, by its bare name. Everything else of the libraries below wears its namespace, since
// some of our classes share their names with it.
using base::Event;
using base::Make;
using base::Object;
using base::Ref;
using base::Subscription;
using base::Type;
using base::Value;
using base::WeakRef;
using platform::Color;
using platform::Point;
using platform::Rect;
using platform::Size;

}  // namespace veltramond::editboxes
