#pragma once

#include "ui/names.h"

namespace veltramond::platform {
class Geometry;
class Style;
}  // namespace veltramond::platform

namespace veltramond::plotting {

// What every file of this library needs, by its bare name. Everything else of the libraries below wears its namespace.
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

}  // namespace veltramond::plotting
