#pragma once

#include "veltramond/microcharts/primitives/micro_chart_base.h"
#include "veltramond/microcharts/series/micro_xy_series_base.h"
#include "veltramond/microcharts/xy/micro_xy_chart_plotter.h"
#include "veltramond/microcharts/xy/micro_xy_hot_track.h"
#include "veltramond/microcharts/xy/micro_xy_range.h"
#include "veltramond/platform/properties/owned_collection.h"

namespace veltramond::microcharts {

using MicroXYSeriesCollection = platform::OwnedCollection<MicroXYSeriesBase>;
using MicroXYRangeCollection = platform::OwnedCollection<MicroXYRange>;

/// Lines, areas, bars and points at the size of a word: in a row of a grid, in a tile, in a sentence. Its axes are not seen.
///
///     <microcharts:MicroXYChart Width="120" Height="16">
///       <microcharts:MicroLineSeries ItemsSource="{Binding Prices}"/>
///     </microcharts:MicroXYChart>
///
/// Template part: "PART_Canvas", a MicroChartCanvas. The chart owns its series and ranges; they know it by a plain pointer.
class MicroXYChart : public MicroChartBase {
    CLASS(MicroXYChart, MicroChartBase)
public:
    ~MicroXYChart() override;

    MicroXYSeriesCollection& Series() { return series; }
    MicroXYRangeCollection& Ranges() { return ranges; }

    // Of numbers, decimals or dates, as the data are. Without limits everything is shown; with them, the rest is cut off.
    // Charts that are compared share theirs.
    PROPERTY(Value, XAxisMinimum)
    PROPERTY(Value, XAxisMaximum)
    PROPERTY(Value, YAxisMinimum)
    PROPERTY(Value, YAxisMaximum)

    /// Where bars and areas begin. Null is zero.
    PROPERTY(Value, AxisBaselineValue)
    PROPERTY(bool, IsAxisBaselineVisible)
    PROPERTY(Ref<const platform::Style>, AxisBaselineStyle)

    /// The pointer is followed by a line through the nearest data, and by a tip with their values.
    PROPERTY(bool, IsHotTrackingEnabled)

protected:
    void OnConstructed() override;
    void Plot(Size room) override;
    void OnApplyTemplate() override;
    void OnPointerEntered(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerPressed(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerMoved(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerExited(platform::PointerRoutedEventArgs& arguments) override;
    void OnPointerCaptureLost(platform::PointerRoutedEventArgs& arguments) override;

private:
    void OnPartsChanged();

    std::vector<Ref<MicroXYSeriesBase>> attachedSeries;
    std::vector<Ref<MicroXYRange>> attachedRanges;
    MicroXYSeriesCollection series{[this] { OnPartsChanged(); }};
    MicroXYRangeCollection ranges{[this] { OnPartsChanged(); }};
    MicroXYChartPlotter plotter{*this, Surface()};
    MicroXYHotTrack hotTrack{*this, plotter};
    Subscription unloaded;
};

}  // namespace veltramond::microcharts
