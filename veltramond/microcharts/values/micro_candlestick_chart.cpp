/*
 * Draws one candlestick into the room it is given and fills in its tip. Plot settles the style and
 * the scale first, then adds the body, and last the wicks, whose inner ends come from the final
 * pixels of the body. PlotScale turns everything for the orientation, so the code here reckons
 * along one direction. A change of any property leads to Refresh.
 */
#include "veltramond/microcharts/values/micro_candlestick_chart.h"

#include "veltramond/microcharts/primitives/plot_shapes.h"
#include "veltramond/microcharts/values/plot_scale.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/xy_data_points.h"

#include <algorithm>
#include <cmath>

namespace veltramond::microcharts {

using platform::Affects;

DEFINE_PROPERTY(MicroCandlestickChart, OpenValue, 0.0, Affects::Nothing, &MicroCandlestickChart::Refresh)
DEFINE_PROPERTY(MicroCandlestickChart, HighValue, 1.0, Affects::Nothing, &MicroCandlestickChart::Refresh)
DEFINE_PROPERTY(MicroCandlestickChart, LowValue, 0.0, Affects::Nothing, &MicroCandlestickChart::Refresh)
DEFINE_PROPERTY(MicroCandlestickChart, CloseValue, 0.0, Affects::Nothing, &MicroCandlestickChart::Refresh)
DEFINE_PROPERTY(MicroCandlestickChart, Orientation, platform::Orientation::Horizontal, Affects::Nothing,
                &MicroCandlestickChart::Refresh)
DEFINE_PROPERTY(MicroCandlestickChart, Minimum, plotting::Missing, Affects::Nothing, &MicroCandlestickChart::Refresh)
DEFINE_PROPERTY(MicroCandlestickChart, Maximum, plotting::Missing, Affects::Nothing, &MicroCandlestickChart::Refresh)
DEFINE_PROPERTY(MicroCandlestickChart, LossStyle, nullptr, Affects::Nothing, &MicroCandlestickChart::Refresh)
DEFINE_PROPERTY(MicroCandlestickChart, GainStyle, nullptr, Affects::Nothing, &MicroCandlestickChart::Refresh)
DEFINE_PROPERTY(MicroCandlestickChart, LegendStringFormat, {}, Affects::Nothing, &MicroCandlestickChart::Refresh)

void MicroCandlestickChart::Plot(Size room) {
    // A single NaN makes the whole sum NaN, so one test covers all four values.
    if (std::isnan(OpenValue() + HighValue() + LowValue() + CloseValue())) return;
    PlotScale scale(Orientation(), room, std::isnan(Minimum()) ? LowValue() : Minimum(),
                    std::isnan(Maximum()) ? HighValue() : Maximum());
    // Equal opening and closing values count as a loss.
    bool isGain = CloseValue() > OpenValue();
    auto style = isGain && GainStyle() ? GainStyle() : LossStyle();
    // Equal or reversed limits leave no scale to place anything on. Without a Minimum or Maximum,
    // a low and a high of 7 therefore draw nothing.
    if (!style || !(scale.Maximum() > scale.Minimum())) return;

    auto& body = Surface().Add<PlotBars>(style, 1);
    if (isGain && !GainStyle()) body.SetFill(nullptr);
    double thickness = body.StrokeThickness();
    auto [lower, upper] = std::minmax({OpenValue(), CloseValue()});
    // At least as thick as its frame, so that equal values are a line.
    double start = std::min(scale.GetPosition(lower), scale.Length() - thickness);
    // With 100 pixels and a frame of 1, equal values at position 40 give 40 to 41. At position 100
    // they give 99 to 100, because the start was pulled back to leave room for the frame.
    double end = std::min(std::max(scale.GetPosition(upper), start) + thickness, scale.Length());
    // A body wholly beyond the limits gets no length and sits at the end that it lies past, so a
    // wick can still run up to there.
    if (lower > scale.Maximum() || upper < scale.Minimum()) start = end = scale.GetPosition(lower);
    body.Show({scale.MakeRect(start, end, scale.Thickness())});

    Lines wicks;
    double middle = scale.FindMiddle(thickness);
    auto addWick = [&](double from, double to) {
        // Positions are clamped to the scale, so a wick can come out empty or reversed, and is
        // then left out.
        if (from < to) wicks.emplace_back(scale.MakePoint(from, middle), scale.MakePoint(to, middle));
    };
    // The wicks end at the edges of the body, or they would show through a hollow one.
    addWick(scale.GetPosition(LowValue()), start);
    addWick(end, scale.GetPosition(HighValue()));
    Surface().Add<PlotPath>(style, 0).Show(MakeOutline(wicks), Rect({}, room));
}

void MicroCandlestickChart::UpdateToolTip() {
    // Opening and closing values take part in both extremes: with a low of 5 and an opening value
    // of 3 the tip gives 3 as the lowest.
    ShowLegend(*this, LegendStringFormat(),
               {std::min({LowValue(), OpenValue(), CloseValue()}), std::max({HighValue(), OpenValue(), CloseValue()}),
                OpenValue(), CloseValue()});
}

}  // namespace veltramond::microcharts
