#pragma once

#include "veltramond/platform/drawing/geometry.h"

namespace veltramond::plotting {

/// An outline that is complete from the start.
class FixedGeometry : public platform::Geometry {
    CLASS(FixedGeometry, platform::Geometry)
public:
    explicit FixedGeometry(platform::CanvasGeometry outline) : outline(std::move(outline)) {}

protected:
    platform::CanvasGeometry BuildOutline() const override { return outline; }

private:
    platform::CanvasGeometry outline;
};

}  // namespace veltramond::plotting
