#pragma once

#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/ui_element.h"

namespace veltramond::charts {

/// Shows only what lies within an element of this size. While it is arranged, since a chart that is only printed never hears
/// of its size.
inline void ClipToBounds(platform::UIElement& element, platform::Size size) {
    platform::Rect bounds({}, size);
    if (element.Clip() && element.Clip()->Bounds() == bounds) return;
    element.SetClip(base::Make<platform::RectangleGeometry>(bounds));
}

}  // namespace veltramond::charts
