#pragma once

#include "veltramond/platform/drawing/color.h"
#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/properties/property_metadata.h"

/// What every file of a control library needs, by its bare name: each library's names.h says it in its own namespace.
/// Everything else of the libraries below wears its namespace, since some of our classes share their names with it.
#define BARE_NAMES                          \
    using ::veltramond::base::Event;        \
    using ::veltramond::base::Make;         \
    using ::veltramond::base::Object;       \
    using ::veltramond::base::Ref;          \
    using ::veltramond::base::Subscription; \
    using ::veltramond::base::Type;         \
    using ::veltramond::base::Value;        \
    using ::veltramond::base::WeakRef;      \
    using ::veltramond::platform::Color;    \
    using ::veltramond::platform::Point;    \
    using ::veltramond::platform::Rect;     \
    using ::veltramond::platform::Size;

namespace veltramond::ui {

BARE_NAMES

}  // namespace veltramond::ui
