/*
 * Ties a small chart's series and ranges to a plotter that draws them and to a hot track that
 * follows the pointer. A change in either collection goes through OnPartsChanged, which hands out
 * the chart pointer anew and asks for a refresh. Plot lets the plotter work first, because the hot
 * track reads the axes that the plotter has placed. The pointer handlers feed the hot track with
 * positions on the panel, and it is stopped when the pointer leaves, capture is lost, the template
 * is applied or the chart is unloaded.
 */
#include "veltramond/microcharts/xy/micro_xy_chart.h"

#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/windows/core_dispatcher.h"

namespace veltramond::microcharts {

using platform::Affects;

DEFINE_PROPERTY(MicroXYChart, XAxisMinimum, nullptr, Affects::Nothing, &MicroXYChart::Refresh)
DEFINE_PROPERTY(MicroXYChart, XAxisMaximum, nullptr, Affects::Nothing, &MicroXYChart::Refresh)
DEFINE_PROPERTY(MicroXYChart, YAxisMinimum, nullptr, Affects::Nothing, &MicroXYChart::Refresh)
DEFINE_PROPERTY(MicroXYChart, YAxisMaximum, nullptr, Affects::Nothing, &MicroXYChart::Refresh)
DEFINE_PROPERTY(MicroXYChart, AxisBaselineValue, nullptr, Affects::Nothing, &MicroXYChart::Refresh)
DEFINE_PROPERTY(MicroXYChart, IsAxisBaselineVisible, false, Affects::Nothing, &MicroXYChart::Refresh)
DEFINE_PROPERTY(MicroXYChart, AxisBaselineStyle, nullptr, Affects::Nothing, &MicroXYChart::Refresh)
DEFINE_PROPERTY(MicroXYChart, IsHotTrackingEnabled, false)

MicroXYChart::~MicroXYChart() {
    // Others may still hold a series or range, and its plain pointer must not outlive the chart.
    for (const auto& each : attachedSeries) each->SetChart(nullptr, -1);
    for (const auto& each : attachedRanges) each->SetChart(nullptr);
}

void MicroXYChart::OnConstructed() {
    MicroChartBase::OnConstructed();
    unloaded = Unloaded().Subscribe([this](auto&, auto) { hotTrack.Stop(); });
}

void MicroXYChart::OnPartsChanged() {
    // Detaching goes by the old copies, since what was removed is no longer in the collections.
    // What stays is attached again below with its new index: a series put in at 0 moves the former
    // 0 to 1.
    for (const auto& each : attachedSeries) each->SetChart(nullptr, -1);
    for (const auto& each : attachedRanges) each->SetChart(nullptr);
    attachedSeries.assign(series.begin(), series.end());
    attachedRanges.assign(ranges.begin(), ranges.end());
    for (int i = 0; i < series.Count(); ++i) series[i]->SetChart(this, i);
    for (const auto& each : attachedRanges) each->SetChart(this);

    std::vector<Ref<platform::UIElement>> parts(attachedSeries.begin(), attachedSeries.end());
    parts.insert(parts.end(), attachedRanges.begin(), attachedRanges.end());
    ShowParts(std::move(parts));
    Refresh();
}

void MicroXYChart::OnApplyTemplate() {
    // Stop takes the line out of the panel that the surface has now, so it runs before the base
    // class turns to the new template.
    hotTrack.Stop();
    MicroChartBase::OnApplyTemplate();
}

void MicroXYChart::Plot(Size room) {
    plotter.Plot(room);
    if (!hotTrack.IsOn()) return;
    // Its tip cannot be laid out before this layout has ended.
    Dispatcher()->Post([weak = WeakRefTo(this)] {
        // The chart may be gone by then, hence the weak reference; Follow checks for itself that
        // tracking is still on.
        if (auto self = weak.lock()) self->hotTrack.Follow();
    });
}

// --- The pointer

void MicroXYChart::OnPointerEntered(platform::PointerRoutedEventArgs& arguments) {
    MicroChartBase::OnPointerEntered(arguments);
    if (IsHotTrackingEnabled()) hotTrack.Update(arguments.GetPosition(Surface().Panel().get()));
}

void MicroXYChart::OnPointerPressed(platform::PointerRoutedEventArgs& arguments) {
    MicroChartBase::OnPointerPressed(arguments);
    // A finger goes on telling where it is when it has left the chart.
    bool isTouch = arguments.Pointer().pointerDeviceType == platform::PointerDeviceType::Touch;
    if (IsHotTrackingEnabled() && isTouch) CapturePointer(arguments.Pointer());
}

void MicroXYChart::OnPointerMoved(platform::PointerRoutedEventArgs& arguments) {
    MicroChartBase::OnPointerMoved(arguments);
    if (IsHotTrackingEnabled()) hotTrack.Update(arguments.GetPosition(Surface().Panel().get()));
}

void MicroXYChart::OnPointerExited(platform::PointerRoutedEventArgs& arguments) {
    MicroChartBase::OnPointerExited(arguments);
    hotTrack.Stop();
}

void MicroXYChart::OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) {
    MicroChartBase::OnPointerCaptureLost(arguments);
    hotTrack.Stop();
}

}  // namespace veltramond::microcharts
