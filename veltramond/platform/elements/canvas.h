#pragma once

#include "veltramond/platform/elements/panel.h"

namespace veltramond::platform {

/// Gives each child the size that it wants, at the place that it names. Asks for no room itself.
class Canvas : public Panel {
    CLASS(Canvas, Panel)
public:
    /// NaN where none was set, which counts as 0.
    ATTACHED_PROPERTY(double, Left)
    ATTACHED_PROPERTY(double, Top)
    /// Puts a child of any panel above the others, for paint and hits: from -1 to 1,000,000,000.
    ATTACHED_PROPERTY(int, ZIndex)

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;

private:
    static void OnZIndexChanged(DependencyObject& object, const PropertyChange& change);
};

}  // namespace veltramond::platform
