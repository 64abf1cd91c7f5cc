#pragma once

#include "plotting/data_type_helper.h"
#include "plotting/series_kinds.h"
#include "ui/data/label_info.h"

namespace veltramond::charts {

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
using plotting::Missing;
using plotting::XYSeriesStackKind;

}  // namespace veltramond::charts
