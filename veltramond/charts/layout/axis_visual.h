#pragma once

#include "veltramond/charts/axes/axis_plotter.h"
#include "veltramond/platform/elements/control.h"
#include "veltramond/platform/elements/shapes.h"

#include <vector>

namespace veltramond::platform {
class Canvas;
class ContentControl;
class TextBlock;
}  // namespace veltramond::platform

namespace veltramond::charts {

/// Draws one axis along an edge of the plot: a line with ticks, labels, and the title. Template part: "PART_DrawingSurface",
/// a canvas. The subclasses have styles of their own.
class AxisVisual : public platform::Control {
    CLASS(AxisVisual, platform::Control)
public:
    // For ticks whose own style leaves it open. The major one also draws the line.
    PROPERTY(Ref<platform::Brush>, TickMajorBrush)
    PROPERTY(Ref<platform::Brush>, TickMinorBrush)

    /// Draws the axis as the plotter has it now, and answers how much room it takes outside the plot.
    double Refresh(const XYAxisPlotterBase& plotter);
    /// How far labels reach beyond the ends of the axis.
    double OverhangAtStart() const { return overhangAtStart; }
    double OverhangAtEnd() const { return overhangAtEnd; }

protected:
    void OnApplyTemplate() override;

private:
    struct Label {
        Ref<platform::TextBlock> text;
        double position = 0;
        /// The point of the text that stands at the tick, and about which it turns.
        Point pivot = {};
        /// Around the turned text, from its own corner.
        Rect bounds = {};
        /// Along the axis.
        double room = 0;
    };

    void UpdateLabels(const std::vector<AxisTick>& ticks);
    Label MeasureLabel(const AxisTick& tick, const AxisTick* former, int number);
    void UpdateTicks(const std::vector<AxisTick>& major, double breadth);
    double TitleBreadth();
    void PlaceTitle(double breadth);

    /// From a place along the axis, and the distance from the plot, to the visual's own coordinates.
    Point At(double along, double distance, double breadth) const;
    /// Away from the plot.
    Point Outward() const;
    bool IsFar() const;

    const XYAxisPlotterBase* plotter = nullptr;  // while it refreshes
    Ref<platform::Canvas> drawingSurface;
    Ref<platform::Path> majorTicks = Make<platform::Path>();
    Ref<platform::Path> minorTicks = Make<platform::Path>();
    Ref<platform::ContentControl> title;
    std::vector<Ref<platform::TextBlock>> texts;  // as many as were ever needed
    std::vector<Label> labels;
    double overhangAtStart = 0;
    double overhangAtEnd = 0;
};

class XAxisVisual : public AxisVisual {
    CLASS(XAxisVisual, AxisVisual)
};

class YAxisVisual : public AxisVisual {
    CLASS(YAxisVisual, AxisVisual)
};

}  // namespace veltramond::charts
