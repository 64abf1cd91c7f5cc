/*
 * Keeps the series and axes of a chart in touch with the panel that shows them. When a collection
 * changes, the chart subscribes to its members anew and hands the panel a fresh list of parts.
 * Changes of its own properties or its look lead to Refresh as well, which only invalidates the
 * panel's measure and leaves the plotting to the next layout. The panel comes with the template;
 * until then changes are just kept, and OnApplyTemplate shows them.
 */
#include "veltramond/charts/xy_chart.h"

#include "veltramond/charts/layout/chart_panel.h"
#include "veltramond/charts/palettes/series_style_selector.h"
#include "veltramond/charts/xy_chart_plotter.h"
#include "veltramond/platform/automation/framework_element_automation_peer.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

#include <algorithm>

namespace veltramond::charts {

using platform::Affects;

// Until set, the grid, the baseline and the legend stay hidden. The padding is a share of the
// plot: 0.05 keeps 20 free on the left of a plot 400 wide.
DEFINE_PROPERTY(XYChart, GridLineMajorVisibility, GridLineVisibility::None)
DEFINE_PROPERTY(XYChart, GridLineMinorVisibility, GridLineVisibility::None)
DEFINE_PROPERTY(XYChart, GridStripeVisibility, GridStripeVisibility::None)
DEFINE_PROPERTY(XYChart, GridLineMajorBrush, nullptr)
DEFINE_PROPERTY(XYChart, GridLineMinorBrush, nullptr)
DEFINE_PROPERTY(XYChart, GridStripeBrush, nullptr)
DEFINE_PROPERTY(XYChart, GridStripeAlternatingBrush, nullptr)
DEFINE_PROPERTY(XYChart, IsAxisBaselineVisible, false)
DEFINE_PROPERTY(XYChart, AxisBaselineStyle, nullptr)
DEFINE_PROPERTY(XYChart, PaddingPercentage, platform::Thickness(0.05))
DEFINE_PROPERTY(XYChart, LabelCollisionMode, LabelCollisionMode::Stacked)
DEFINE_PROPERTY(XYChart, SeriesStyleSelector, nullptr, Affects::Nothing, &XYChart::OnSelectorChanged)
DEFINE_PROPERTY(XYChart, IsLegendVisible, false)
DEFINE_PROPERTY(XYChart, LegendHorizontalPosition, LegendHorizontalPosition::RightInside)
DEFINE_PROPERTY(XYChart, LegendVerticalPosition, LegendVerticalPosition::TopInside)
DEFINE_PROPERTY(XYChart, LegendStyle, nullptr)

XYChart::XYChart() : plotter(std::make_unique<XYChartPlotter>(*this)) {}

XYChart::~XYChart() {
    // Series are shared references and may outlive the chart, so they must not keep a pointer to
    // it.
    for (const auto& each : attachedSeries) each->SetChart(nullptr, -1);
}

// --- Changes

void XYChart::Refresh() {
    if (panel) panel->InvalidateMeasure();
}

void XYChart::OnPropertyChanged(const platform::PropertyChange& change) {
    Control::OnPropertyChanged(change);
    const auto& property = change.property;
    // What the elements inside take over is the font, the theme and the like.
    bool isLook = property == BackgroundProperty() || property == BorderBrushProperty() ||
                  property == BorderThicknessProperty() || property.Affects(platform::Affects::Descendants);
    // The chart's own properties all refresh it, even one declared to affect nothing, such as the
    // selector.
    if (isLook || property.OwnerType() == StaticType()) Refresh();
}

void XYChart::OnSelectorChanged() {
    auto selector = SeriesStyleSelector();
    // A former selector must no longer refresh this chart, so its subscription is replaced, by an
    // empty one if there is no selector now.
    selectorChanged = selector ? selector->Changed().Subscribe([this](auto&, const auto&) { Refresh(); }) : Subscription();
}

void XYChart::OnSeriesChanged() {
    // The former list shows which series have left. Taking A out of A, B, C leaves A with no chart
    // and index -1, while B and C move to 0 and 1.
    auto former = std::exchange(attachedSeries, {series.begin(), series.end()});
    for (const auto& each : former) {
        if (!series.Contains(*each)) each->SetChart(nullptr, -1);
    }
    seriesRefreshed.clear();
    for (int i = 0; i < series.Count(); ++i) {
        series[i]->SetChart(this, i);
        seriesRefreshed.push_back(series[i]->Refreshed().Subscribe([this](auto&, const auto&) { Refresh(); }));
    }
    ShowParts();
}

void XYChart::OnAxesChanged() {
    axesRefreshed.clear();
    for (const auto* axes : {&xAxes, &yAxes}) {
        for (const auto& axis : *axes) {
            axesRefreshed.push_back(axis->Refreshed().Subscribe([this](auto&, const auto&) { Refresh(); }));
        }
    }
    ShowParts();
}

void XYChart::ShowParts() {
    // Before the template there is no panel; OnApplyTemplate calls this again.
    if (!panel) return;
    std::vector<Ref<platform::UIElement>> parts(series.begin(), series.end());
    parts.insert(parts.end(), xAxes.begin(), xAxes.end());
    parts.insert(parts.end(), yAxes.begin(), yAxes.end());
    panel->SetLogicalParts(parts);
    Refresh();
}

// --- Looks

void XYChart::OnApplyTemplate() {
    Control::OnApplyTemplate();
    // A new template brings another panel, so the former one must let go of the chart first.
    if (panel) panel->SetChart(nullptr);
    panel = GetTemplateChild<ChartPanel>(u"PART_ChartPanel");
    if (panel) panel->SetChart(this);
    ShowParts();
}

Size XYChart::MeasureOverride(Size available) {
    return Control::MeasureOverride(ui::SizeExtensions::GetNonInfiniteSize(available, {350, 200}));
}

std::vector<Ref<LegendKey>> XYChart::LegendKeys() const {
    std::vector<Ref<LegendKey>> keys;
    for (const auto& each : series) {
        if (each->Visibility() != platform::Visibility::Visible) continue;
        keys.push_back(Make<LegendKey>(each->GetLegendLabel(), each->GetLegendMarkerStyle()));
    }
    // A column beside a stack has its order: the first series stands at the bottom.
    auto growsUp = [](const Ref<XYSeriesBase>& each) {
        return each->StackKind() != XYSeriesStackKind::None &&
               each->LogicalOrientation() == platform::Orientation::Horizontal;
    };
    bool isColumn = Legend::OrientationAt(LegendVerticalPosition()) == platform::Orientation::Vertical;
    // Keys are gathered in series order, but a column is read from the top, so stacked A, B, C are
    // listed as C, B, A. One series that is not stacked upwards, even a hidden one, keeps the
    // order.
    if (isColumn && std::ranges::all_of(series, growsUp)) std::ranges::reverse(keys);
    return keys;
}

Ref<platform::AutomationPeer> XYChart::OnCreateAutomationPeer() {
    return Make<platform::FrameworkElementAutomationPeer>(*this);
}

// --- The pointer

void XYChart::OnPointerMoved(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerMoved(arguments);
    if (panel) panel->MovePointer(arguments.GetPosition(panel.get()));
}

void XYChart::OnPointerExited(platform::PointerRoutedEventArgs& arguments) {
    Control::OnPointerExited(arguments);
    // No position tells the panel that the pointer has gone.
    if (panel) panel->MovePointer(std::nullopt);
}

}  // namespace veltramond::charts
