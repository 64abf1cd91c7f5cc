/*
 * Plots during arrangement, when the size of the panel is known, and only if the room has changed
 * or Refresh was called. Parts are elements that stay on the panel between plots, apart from the
 * shapes of the surface. A new template moves them to its own panel and forces a new plot.
 */
#include "veltramond/microcharts/primitives/plotted_control.h"

#include "veltramond/base/composite_format.h"
#include "veltramond/base/culture.h"
#include "veltramond/microcharts/primitives/micro_chart_automation_peer.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/windows/application.h"

#include <algorithm>

namespace veltramond::microcharts {

void PlottedControl::Refresh() {
    isPlotted = false;
    InvalidateArrange();
}

void PlottedControl::OnApplyTemplate() {
    Control::OnApplyTemplate();
    auto shown = parts;
    // Takes the parts off the old panel while the surface still knows it.
    ShowParts({});
    surface.SetPanel(GetTemplateChild<platform::Panel>(u"PART_Canvas"));
    ShowParts(std::move(shown));
    Refresh();
}

void PlottedControl::ShowParts(std::vector<Ref<platform::UIElement>> newParts) {
    // Stored even without a panel, so that OnApplyTemplate can show them later.
    auto former = std::exchange(parts, std::move(newParts));
    if (!surface.Panel()) return;
    auto children = surface.Panel()->Children();
    for (const auto& part : former) {
        if (std::ranges::find(parts, part) == parts.end()) children.Remove(*part);
    }
    for (const auto& part : parts) {
        if (!children.Contains(*part)) children.Add(part);
    }
}

Size PlottedControl::ArrangeOverride(Size finalSize) {
    finalSize = Control::ArrangeOverride(finalSize);
    Size room = surface.RoomSize();
    // The flag is set before plotting, so a Refresh during the plot clears it again and is not
    // lost.
    if (std::exchange(isPlotted, true) && room == plottedRoom) return finalSize;
    plottedRoom = room;
    // A wrong path or format is no reason to leave the rest of the window without a layout.
    platform::Application::Current().Guard(u"Plotting", [&] {
        if (surface.Panel()) {
            // Opened even without room, since its end removes the shapes of the last plot.
            PlotSurface::Drawing drawing(surface);
            if (room.width > 0 && room.height > 0) Plot(room);
        }
        UpdateToolTip();
    });
    return finalSize;
}

Ref<platform::AutomationPeer> PlottedControl::OnCreateAutomationPeer() {
    return Make<MicroChartAutomationPeer>(*this);
}

void ShowLegend(platform::FrameworkElement& element, const std::u16string& format, std::initializer_list<Value> values) {
    using platform::ToolTipService;
    if (!format.empty()) {
        ToolTipService::SetToolTip(element, base::FormatComposite(format, values, base::Culture::Current()));
    } else if (!ToolTipService::GetToolTip(element).IsNull()) {
        element.ClearValue(ToolTipService::ToolTipProperty());
    }
}

}  // namespace veltramond::microcharts
