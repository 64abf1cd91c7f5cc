#pragma once

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/stroke_style.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

enum class LineKind { None = 0, Solid = 1, Dot = 2, Dash = 3, DashDot = 4 };

/// What an outline looks like. Without a brush it draws nothing.
struct Pen {
    Ref<const platform::Brush> brush;
    double thickness = 1;
    platform::StrokeStyle strokeStyle;
};

}  // namespace veltramond::ui

ENUMERATION(veltramond::ui::LineKind, u"LineKind", {u"None", 0}, {u"Solid", 1}, {u"Dot", 2}, {u"Dash", 3}, {u"DashDot", 4})
