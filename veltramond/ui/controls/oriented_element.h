#pragma once

#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// Something that lies along a direction. Lets layouts be written once for rows and columns: the extent runs along the
/// direction, the ascent across it.
class IOrientedElement {
    INTERFACE(IOrientedElement)
public:
    virtual ~IOrientedElement() = default;
    virtual platform::Orientation Orientation() const = 0;

    double GetSizeExtent(Size size) const { return IsHorizontal() ? size.width : size.height; }
    double GetSizeExtent(const Rect& rectangle) const { return IsHorizontal() ? rectangle.width : rectangle.height; }
    double GetSizeAscent(Size size) const { return IsHorizontal() ? size.height : size.width; }
    Size CreateSize(double extent, double ascent) const {
        return IsHorizontal() ? Size(extent, ascent) : Size(ascent, extent);
    }
    double GetLocationExtent(Point location) const { return IsHorizontal() ? location.x : location.y; }

private:
    bool IsHorizontal() const { return Orientation() == platform::Orientation::Horizontal; }
};

}  // namespace veltramond::ui
