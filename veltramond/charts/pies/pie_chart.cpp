/*
 * Connects a pie chart's properties and series to the panel in its template, which does the
 * layout. Changes of either end in Refresh, which has the panel measured again. The panel exists
 * only after a template with that part is applied, so OnApplyTemplate hands over the series that
 * were set before.
 */
#include "veltramond/charts/pies/pie_chart.h"

#include "veltramond/charts/pies/pie_panel.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

#include <algorithm>

namespace veltramond::charts {

DEFINE_PROPERTY(PieChart, IsLegendVisible, false)
DEFINE_PROPERTY(PieChart, LegendHorizontalPosition, LegendHorizontalPosition::RightOutside)
DEFINE_PROPERTY(PieChart, LegendVerticalPosition, LegendVerticalPosition::TopInside)
DEFINE_PROPERTY(PieChart, LegendMargin, platform::Thickness(30, 5, 5, 5))
DEFINE_PROPERTY(PieChart, LegendStyle, nullptr)
DEFINE_PROPERTY(PieChart, TetherBrush, nullptr)
DEFINE_PROPERTY(DonutChart, HoleRadiusPercentage, 0.2)

double DonutChart::HoleRadius() const {
    // Keeps the share between 0 and 1, whatever was set: 1.5 counts as 1.
    return std::clamp(HoleRadiusPercentage(), 0.0, 1.0);
}

void PieChart::Refresh() {
    if (panel) panel->InvalidateMeasure();
}

void PieChart::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    // Refreshes for the two border properties, for properties that affect descendants, and for
    // those declared by this class or one derived from it, such as the hole radius of a
    // DonutChart.
    const auto& property = change.property;
    // What the elements inside take over is the font, the theme and the like.
    bool isForSlices = property == BorderBrushProperty() || property == BorderThicknessProperty();
    if (isForSlices || property.Affects(platform::Affects::Descendants) ||
        StaticType().IsAssignableFrom(property.OwnerType())) {
        Refresh();
    }
}

void PieChart::OnSeriesChanged() {
    // The list is rebuilt in full, so that it holds subscriptions for the present series only.
    seriesRefreshed.clear();
    for (const auto& each : series) {
        seriesRefreshed.push_back(each->Refresh().Subscribe([this](auto&, const auto&) { Refresh(); }));
    }
    if (panel) panel->SetLogicalParts({series.begin(), series.end()});
    Refresh();
}

void PieChart::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // The template can be applied again, so the former panel has to let go of this chart before
    // another takes its place.
    if (panel) panel->SetChart(nullptr);
    panel = GetTemplateChild<PiePanel>(u"PART_PiePanel");
    if (!panel) return;
    panel->SetChart(this);
    panel->SetLogicalParts({series.begin(), series.end()});
}

Size PieChart::MeasureOverride(Size available) {
    // Stands in 350 by 200 for an infinite offer, as from a scrolling parent, because a pie has no
    // natural size of its own.
    return Control::MeasureOverride(ui::SizeExtensions::GetNonInfiniteSize(available, {350, 200}));
}

Ref<platform::AutomationPeer> PieChart::OnCreateAutomationPeer() {
    return Make<platform::FrameworkElementAutomationPeer>(*this);
}

}  // namespace veltramond::charts
