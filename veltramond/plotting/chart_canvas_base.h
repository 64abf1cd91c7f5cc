#pragma once

#include "veltramond/platform/elements/panel.h"
#include "veltramond/plotting/names.h"

namespace veltramond::plotting {

/// The ground that a plot is drawn on. The alignments of a child say which of its points stands at X and Y: an edge or the
/// middle. A stretched one reaches from there to the far edge of the canvas; a marker never does, but has its middle there.
/// Asks for no room itself.
class ChartCanvasBase : public platform::Panel {
    CLASS(ChartCanvasBase, platform::Panel)
public:
    ATTACHED_PROPERTY(double, X)
    ATTACHED_PROPERTY(double, Y)

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size finalSize) override;
};

}  // namespace veltramond::plotting
