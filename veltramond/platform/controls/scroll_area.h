#pragma once

namespace veltramond::platform {

/// Content that scrolls up and down by itself, in units of its own: a list counts rows and not pixels. It is offered the
/// height of the viewport, and shows what belongs there. The numbers are asked for after each measure.
class IScrollArea {
public:
    virtual ~IScrollArea() = default;

    virtual double ScrollExtent() const = 0;
    /// How much of it is in view.
    virtual double ScrollViewport() const = 0;
    virtual void SetScrollOffset(double offset) = 0;
};

}  // namespace veltramond::platform
