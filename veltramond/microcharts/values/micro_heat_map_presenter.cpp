/*
 * Colours the background of a cell by one value and scales the marker of its template by another.
 * Changes to the colour properties run through OnColorChanged and those to the size properties
 * through OnSizeChanged; both end by renewing the tip, which shows the two groups together. The
 * marker's scale also depends on its laid out size, so it is worked out again after each
 * arrangement. PartOf brings both values to a share of their range.
 */
#include "veltramond/microcharts/values/micro_heat_map_presenter.h"

#include "veltramond/microcharts/primitives/micro_chart_automation_peer.h"
#include "veltramond/microcharts/primitives/micro_chart_marker.h"
#include "veltramond/microcharts/primitives/plotted_control.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

using platform::Affects;

DEFINE_PROPERTY(MicroHeatMapPresenter, ColorValue, 0.0, Affects::Nothing, &MicroHeatMapPresenter::OnColorChanged)
DEFINE_PROPERTY(MicroHeatMapPresenter, ColorMinimum, 0.0, Affects::Nothing, &MicroHeatMapPresenter::OnColorChanged)
DEFINE_PROPERTY(MicroHeatMapPresenter, ColorMaximum, 1.0, Affects::Nothing, &MicroHeatMapPresenter::OnColorChanged)
DEFINE_PROPERTY(MicroHeatMapPresenter, GradientStops, nullptr, Affects::Nothing, &MicroHeatMapPresenter::OnColorChanged)
DEFINE_PROPERTY(MicroHeatMapPresenter, IsSizingEnabled, false, Affects::Nothing, &MicroHeatMapPresenter::OnSizeChanged)
DEFINE_PROPERTY(MicroHeatMapPresenter, SizeValue, 1.0, Affects::Nothing, &MicroHeatMapPresenter::OnSizeChanged)
DEFINE_PROPERTY(MicroHeatMapPresenter, SizeMinimum, 0.0, Affects::Nothing, &MicroHeatMapPresenter::OnSizeChanged)
DEFINE_PROPERTY(MicroHeatMapPresenter, SizeMaximum, 1.0, Affects::Nothing, &MicroHeatMapPresenter::OnSizeChanged)
DEFINE_PROPERTY(MicroHeatMapPresenter, MarkerStyle, nullptr)
DEFINE_PROPERTY(MicroHeatMapPresenter, LegendStringFormat, {}, Affects::Nothing, &MicroHeatMapPresenter::UpdateToolTip)

/// From 0 to 1 between the ends.
static double PartOf(double value, double minimum, double maximum) {
    // Equal, reversed or NaN limits fail the comparison and give 0, which also avoids a division
    // by zero. From 10 to 20, a value of 15 gives 0.5 and one of 25 is held at 1.
    double part = maximum > minimum ? std::clamp((value - minimum) / (maximum - minimum), 0.0, 1.0) : 0;
    // std::clamp lets a NaN value through, so it is caught here.
    return std::isnan(part) ? 0 : part;
}

void MicroHeatMapPresenter::OnConstructed() {
    ContentControl::OnConstructed();
    // Gives the cell its first background, before any property has changed.
    OnColorChanged();
}

void MicroHeatMapPresenter::OnApplyTemplate() {
    ContentControl::OnApplyTemplate();
    marker = GetTemplateChild<MicroChartMarker>(u"PART_Marker");
    // A new template brings a new marker, which has no scale yet. Without the part the marker is
    // null, and UpdateMarkerSize leaves at once.
    OnSizeChanged();
}

void MicroHeatMapPresenter::OnPropertyChanged(const platform::PropertyChange& change) {
    ContentControl::OnPropertyChanged(change);
    // Without gradient stops the colour is taken from the theme, so a switch of theme has to renew
    // it.
    if (change.property == ActualThemeProperty() && !GradientStops()) OnColorChanged();
}

Color MicroHeatMapPresenter::CalculateColor() const {
    auto given = GradientStops();
    if (!given || given->Count() == 0) {
        return ActualTheme() == platform::ElementTheme::Light ? platform::Colors::Black : platform::Colors::White;
    }
    // Sorting works on a copy of the references, so the collection that was given keeps its order.
    // Stops with equal offsets stay in the order they were given.
    std::vector<Ref<platform::GradientStop>> stops(given->begin(), given->end());
    std::ranges::stable_sort(stops, {}, &platform::GradientStop::Offset);
    double part = PartOf(ColorValue(), ColorMinimum(), ColorMaximum());
    // Finds the first stop beyond the part. The one before it is then at or below the part, so the
    // two offsets differ and the division below is never by zero.
    auto upper = std::ranges::upper_bound(stops, part, {}, &platform::GradientStop::Offset);
    // A part before the first stop or from the last one on takes the colour of that stop, unmixed.
    if (upper == stops.begin()) return stops.front()->Color();
    if (upper == stops.end()) return stops.back()->Color();
    const auto& from = **std::prev(upper);
    const auto& to = **upper;
    // With stops at 0, 0.5 and 1, a part of 0.75 lies between the last two and has a weight of
    // 0.25 / 0.5 = 0.5.
    double weight = (part - from.Offset()) / (to.Offset() - from.Offset());
    return ui::UIColor::FromMix(from.Color(), to.Color(), weight).ToColor();
}

void MicroHeatMapPresenter::OnColorChanged() {
    // The colour of a missing value would be that of the lowest.
    ChangeValue(BackgroundProperty(),
                std::isnan(ColorValue()) ? nullptr : Make<platform::SolidColorBrush>(CalculateColor()));
    UpdateToolTip();
}

void MicroHeatMapPresenter::OnSizeChanged() {
    UpdateMarkerSize();
    UpdateToolTip();
}

Size MicroHeatMapPresenter::ArrangeOverride(Size finalSize) {
    // The base class must arrange first, as UpdateMarkerSize reads the size that the marker got
    // from it.
    finalSize = ContentControl::ArrangeOverride(finalSize);
    UpdateMarkerSize();
    return finalSize;
}

void MicroHeatMapPresenter::UpdateMarkerSize() {
    if (!marker) return;
    // Without sizing the marker fills its place again, whatever scale it had before.
    if (!IsSizingEnabled()) return marker->SetRenderTransform(nullptr);
    double part = PartOf(SizeValue(), SizeMinimum(), SizeMaximum());
    // Whole pixels are left free around it, so that its edges stay sharp.
    auto scaleOf = [&](double length) { return length > 0 ? 1 - 2 * std::round(length * (1 - part) / 2) / length : part; };
    // Width and height are rounded apart, each to its own pixels. A length of 10 with a part of
    // 0.25 leaves round(3.75) = 4 pixels free on each side, which is a scale of 0.2. Before the
    // first layout the length is 0, and the part itself serves as the scale.
    auto scale = Make<platform::ScaleTransform>();
    scale->SetScaleX(scaleOf(marker->RenderSize().width));
    scale->SetScaleY(scaleOf(marker->RenderSize().height));
    // Scaling about the centre splits the free pixels evenly between opposite sides.
    marker->SetRenderTransformOrigin({0.5, 0.5});
    marker->SetRenderTransform(scale);
}

void MicroHeatMapPresenter::UpdateToolTip() {
    ShowLegend(*this, LegendStringFormat(),
               {ColorValue(), ColorMinimum(), ColorMaximum(), SizeValue(), SizeMinimum(), SizeMaximum()});
}

Ref<platform::AutomationPeer> MicroHeatMapPresenter::OnCreateAutomationPeer() {
    return Make<MicroChartAutomationPeer>(*this);
}

}  // namespace veltramond::microcharts
