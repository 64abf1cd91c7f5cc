/*
 * Keeps one thing that is shown at a place in the view, either drawn by a callback within stored
 * bounds or a UI element placed on a canvas. Whether visualElement is set decides where location
 * and size are read and written.
 */
#include "veltramond/editor/view/adornments/adornment.h"

#include "veltramond/base/errors.h"
#include "veltramond/platform/elements/canvas.h"

#include <cmath>

namespace veltramond::editor {

using platform::Canvas;

Adornment::Adornment(DrawCallback drawCallback, const Rect& bounds, AdornmentAnchor anchor, RemovedCallback removedCallback)
    : anchor(std::move(anchor)),
      drawCallback(std::move(drawCallback)),
      bounds(bounds),
      removedCallback(std::move(removedCallback)) {
    // The parameter has been moved from, so the check must look at the field.
    if (!this->drawCallback) throw base::ArgumentNullException(u"drawCallback");
}

Adornment::Adornment(Ref<platform::UIElement> visualElement, Point location, AdornmentAnchor anchor,
                     RemovedCallback removedCallback)
    : anchor(std::move(anchor)), visualElement(std::move(visualElement)), removedCallback(std::move(removedCallback)) {
    if (!this->visualElement) throw base::ArgumentNullException(u"visualElement");
    SetLocation(location);
}

Point Adornment::Location() const {
    if (!visualElement) return bounds.Position();
    return {Canvas::GetLeft(*visualElement), Canvas::GetTop(*visualElement)};
}

// A coordinate that is NaN or infinite leaves that axis as it is, so {NaN, 5} changes y alone.
void Adornment::SetLocation(Point value) {
    if (std::isfinite(value.x)) {
        visualElement ? Canvas::SetLeft(*visualElement, value.x) : void(bounds.x = value.x);
    }
    if (std::isfinite(value.y)) {
        visualElement ? Canvas::SetTop(*visualElement, value.y) : void(bounds.y = value.y);
    }
}

Size Adornment::Size() const {
    return visualElement ? visualElement->DesiredSize() : bounds.Size();
}

void Adornment::Translate(double horizontalOffset, double verticalOffset) {
    Point location = Location();
    // An element that was never placed stands at the origin.
    if (std::isnan(location.x)) location.x = 0;
    // NaN plus an offset stays NaN, and SetLocation would then skip that axis.
    if (std::isnan(location.y)) location.y = 0;
    SetLocation(location + Point{horizontalOffset, verticalOffset});
}

}  // namespace veltramond::editor
