#pragma once

#include "veltramond/platform/elements/stack_panel.h"

namespace veltramond::platform {

/// Lays out the five parts of a scroll bar along its length: an arrow, the room before the thumb, the thumb, the room behind
/// it, the other arrow.
class ScrollTrack : public Panel {
    CLASS(ScrollTrack, Panel)
public:
    PROPERTY(platform::Orientation, Orientation)
    PROPERTY(double, Minimum)
    PROPERTY(double, Maximum)
    PROPERTY(double, Value)
    using DependencyObject::SetValue;
    PROPERTY(double, ViewportSize)

    /// How much the value changes when the thumb is dragged that far.
    double ValueFromDistance(Point distance) const;

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    /// The room that the thumb has to move in.
    double freeLength = 0;
};

}  // namespace veltramond::platform
