/*
 * Chooses the style for the marker on a data point and hands it to the chart's plotter. The
 * constructor settles the styles once for the series; AddMarker then asks what a point is and
 * takes the first style that fits. The series and the plotter are kept by reference, so both must
 * outlive this object.
 */
#include "veltramond/microcharts/series/micro_xy_series_marker_plotter.h"

#include "veltramond/microcharts/palettes/micro_series_style_selector.h"
#include "veltramond/microcharts/xy/micro_xy_chart_plotter.h"

namespace veltramond::microcharts {

MicroXYSeriesMarkerPlotter::MicroXYSeriesMarkerPlotter(const MicroXYSeriesBase& series, MicroXYChartPlotter& plotter,
                                                       MicroChartMarkerVisibility visibility)
    : series(series), plotter(plotter), visibility(visibility), style(series.MarkerStyle()) {
    using Selector = MicroSeriesStyleSelector;
    using Kinds = MicroChartMarkerStyleKinds;
    using Kind = MicroChartMarkerVisibility;
    if (visibility == Kind::None) return;
    auto selector = plotter.SeriesStyleSelector();
    auto ownStyle = style;
    if (selector) style = selector->SelectMarkerStyle(series, ownStyle);

    // Without a special style the selector starts from the series' own one, and if the result is
    // still null, the general style stands in.
    auto add = [&](Kinds styleKind, Kind kind, Ref<const platform::Style> special, auto select) {
        if ((static_cast<int>(series.MarkerStyleKinds()) & static_cast<int>(styleKind)) == 0) return;
        if (selector) special = (selector.get()->*select)(series, special ? special : ownStyle);
        specialStyles.push_back({kind, special ? special : style});
    };
    // The order decides: a point that is both last and lowest gets the low style if both kinds are
    // switched on.
    add(Kinds::Low, Kind::Low, series.MarkerLowStyle(), &Selector::SelectMarkerLowStyle);
    add(Kinds::High, Kind::High, series.MarkerHighStyle(), &Selector::SelectMarkerHighStyle);
    add(Kinds::First, Kind::First, series.MarkerFirstStyle(), &Selector::SelectMarkerFirstStyle);
    add(Kinds::Last, Kind::Last, series.MarkerLastStyle(), &Selector::SelectMarkerLastStyle);
    add(Kinds::Negative, Kind::Negative, series.MarkerNegativeStyle(), &Selector::SelectMarkerNegativeStyle);
}

void MicroXYSeriesMarkerPlotter::AddMarker(const plotting::XYDataPoint& point, Point place) const {
    if (visibility == MicroChartMarkerVisibility::None) return;
    // DataPoints is null before the first plot, so the series must have been prepared by now.
    auto kinds = series.DataPoints()->KindsOf(point);
    if (!plotting::Has(visibility, kinds)) return;
    for (const auto& [kind, special] : specialStyles) {
        if (plotting::Has(kinds, kind)) return plotter.AddMarker(place, special);
    }
    plotter.AddMarker(place, style);
}

}  // namespace veltramond::microcharts
