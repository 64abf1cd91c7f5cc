#pragma once

#include "ui/names.h"

namespace veltramond::barcodes {

// What every file of this library needs, by its bare name. Everything else of the libraries below wears its namespace.
using base::Make;
using base::Object;
using base::Ref;
using platform::Affects;
using platform::Point;
using platform::Rect;
using platform::Size;

}  // namespace veltramond::barcodes
