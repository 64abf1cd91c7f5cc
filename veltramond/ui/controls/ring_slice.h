#pragma once

#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/properties/property.h"
#include "veltramond/ui/names.h"

namespace veltramond::ui {

/// A part of a ring, from one angle to another. Angles are degrees: 0 points up, and they grow clockwise.
class RingSlice : public platform::Path {
    CLASS(RingSlice, platform::Path)
public:
    PROPERTY(double, StartAngle)
    PROPERTY(double, EndAngle)
    /// To the outer edge of the stroke.
    PROPERTY(double, Radius)
    /// Whether angles that differ by whole turns make a ring, and not nothing.
    PROPERTY(bool, IsRenderedWhenFullCircle)

protected:
    void OnConstructed() override;
    void OnPropertyChanged(const platform::PropertyChange& change) override;
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    double ResolvedEndAngle() const;
    void UpdateSize();
    void UpdatePathData();
};

}  // namespace veltramond::ui
