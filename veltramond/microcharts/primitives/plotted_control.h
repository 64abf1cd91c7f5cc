#pragma once

#include "veltramond/microcharts/names.h"
#include "veltramond/microcharts/primitives/plot_surface.h"
#include "veltramond/platform/elements/control.h"

#include <initializer_list>
#include <string>

namespace veltramond::microcharts {

/// A control that draws its data on a panel of its template, the part "PART_Canvas". It plots at the end of a layout: once,
/// however many settings have changed.
class PlottedControl : public platform::Control {
    CLASS(PlottedControl, platform::Control)
public:
    /// Plots again, soon.
    void Refresh();

protected:
    /// The room is never empty.
    virtual void Plot(Size room) = 0;
    /// After each plot, also where there was no room for one.
    virtual void UpdateToolTip() {}

    PlotSurface& Surface() { return surface; }
    /// Settings that are elements stand on the panel too, where they show nothing: so their bindings find data and colours.
    void ShowParts(std::vector<Ref<platform::UIElement>> newParts);

    void OnApplyTemplate() override;
    Size ArrangeOverride(Size finalSize) override;
    Ref<platform::AutomationPeer> OnCreateAutomationPeer() override;

private:
    PlotSurface surface;
    std::vector<Ref<platform::UIElement>> parts;
    Size plottedRoom;
    bool isPlotted = false;
};

/// Gives an element the tip that a format makes of values, or takes it away when the format is empty.
void ShowLegend(platform::FrameworkElement& element, const std::u16string& format, std::initializer_list<Value> values);

}  // namespace veltramond::microcharts
