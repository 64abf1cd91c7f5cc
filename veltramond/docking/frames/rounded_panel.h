#pragma once

#include "veltramond/docking/names.h"
#include "veltramond/platform/elements/grid.h"

namespace veltramond::docking {

/// Cuts the corners of what it shows, so that it fits into a frame with round ones.
class RoundedPanel : public platform::Grid {
    CLASS(RoundedPanel, platform::Grid)
public:
    PROPERTY(platform::CornerRadius, CornerRadius)

protected:
    Size ArrangeOverride(Size finalSize) override;

private:
    Size clippedSize;
    double clippedRadius = 0;
};

}  // namespace veltramond::docking
