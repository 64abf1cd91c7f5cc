/*
 * Makes the chart types known to the description system and to markup, under one library name. A
 * static object hands RegisterTypes to the platform, and RegisterTypes runs RegisterAll once,
 * however often it is called. RegisterAll has the types of the plotting library described first,
 * then describes its own in groups and adds the theme library last. Within a group, types are
 * described before their collections and content properties are set.
 */
#include "veltramond/microcharts/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/microcharts/palettes/micro_series_palette_style_selector.h"
#include "veltramond/microcharts/primitives/micro_chart_canvas.h"
#include "veltramond/microcharts/primitives/micro_chart_marker.h"
#include "veltramond/microcharts/primitives/plot_shapes.h"
#include "veltramond/microcharts/series/micro_bar_series.h"
#include "veltramond/microcharts/series/micro_line_series.h"
#include "veltramond/microcharts/series/micro_scatter_series.h"
#include "veltramond/microcharts/values/micro_box_plot.h"
#include "veltramond/microcharts/values/micro_bullet_graph.h"
#include "veltramond/microcharts/values/micro_candlestick_chart.h"
#include "veltramond/microcharts/values/micro_heat_map_presenter.h"
#include "veltramond/microcharts/values/micro_segment_chart.h"
#include "veltramond/microcharts/values/micro_trend_indicator.h"
#include "veltramond/microcharts/xy/micro_xy_chart.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/plotting/register_types.h"
#include "veltramond/ui/input/delegate_command.h"

namespace veltramond::microcharts {
namespace {

constexpr std::u16string_view Library = u"microcharts";

void RegisterSeriesStyleSelectors() {
    base::Describe<MicroSeriesStyleSelector>(Library).Maker();
    using Selector = MicroSeriesPaletteStyleSelector;
    base::Describe<Selector> selector(Library);
    selector.Maker().Property(u"Palette", &Selector::Palette, &Selector::SetPalette);
// Stands for three properties of each entry in MICRO_SERIES_BRUSHES. An entry X gives
// XBrushCustom, XBrushKind and XTintColor, so the selector must have a getter and a setter for
// each of them, six methods in all. The u prefix in front makes the whole joined literal UTF-16,
// as #Name alone would be a narrow one.
#define DESCRIBE_BRUSH(Name)                                                                                    \
    selector.Property(u"" #Name "BrushCustom", &Selector::Name##BrushCustom, &Selector::Set##Name##BrushCustom) \
        .Property(u"" #Name "BrushKind", &Selector::Name##BrushKind, &Selector::Set##Name##BrushKind)           \
        .Property(u"" #Name "TintColor", &Selector::Name##TintColor, &Selector::Set##Name##TintColor);
    MICRO_SERIES_BRUSHES(DESCRIBE_BRUSH)
#undef DESCRIBE_BRUSH
}

void RegisterXYChart() {
    base::DescribeAll<MicroChartBase, MicroXYChart, MicroXYRange>(Library);
    platform::DescribeCollection(u"Series", &MicroXYChart::Series);
    platform::DescribeCollection(u"Ranges", &MicroXYChart::Ranges);
    platform::Markup::SetContentProperty<MicroXYChart>(u"Series");
    base::DescribeAll<MicroXYSeriesBase, MicroLineSeriesBase, MicroLineSeries, MicroAreaSeries, MicroBarSeriesBase,
                      MicroBarSeries, MicroWinLossSeries, MicroScatterSeries>(Library);
    // The properties of a legend item get a getter only, so they can be read by name but not set
    // that way.
    base::Describe<MicroLegendItem>(Library)
        .Property(u"Text", &MicroLegendItem::Text)
        .Property(u"MarkerStyle", &MicroLegendItem::MarkerStyle);
}

void RegisterHeatMap() {
    base::DescribeAll<GradientStopCollection, MicroHeatMapPresenter>(Library);
    // The collection is its own list of items, so the getter returns the object itself. For a
    // const object shared_from_this gives a pointer to const, which the cast undoes. The object
    // must already be held by a shared pointer.
    auto itself = [](const Object& object) { return Value(std::const_pointer_cast<Object>(object.shared_from_this())); };
    base::RegisterProperty(GradientStopCollection::StaticType(),
                           {u"Items", &GradientStopCollection::StaticType(), itself, nullptr});
    platform::Markup::SetContentProperty<GradientStopCollection>(u"Items");
}

bool RegisterAll() {
    plotting::RegisterTypes();
    base::DescribeAll<MicroChartCanvas, MicroChartMarker, PlotBars, PlotPath, PlottedControl>(Library);
    RegisterSeriesStyleSelectors();
    RegisterXYChart();
    RegisterHeatMap();
    base::DescribeAll<MicroBoxPlot, MicroBulletGraph, MicroCandlestickChart, MicroQualitativeRange, MicroSegmentChartItem,
                      MicroTrendIndicator>(Library);
    platform::DescribeCollection(u"QualitativeRanges", &MicroBulletGraph::QualitativeRanges);
    platform::Markup::SetContentProperty<MicroBulletGraph>(u"QualitativeRanges");
    // Described apart from the list above because its two commands are added here by hand, with
    // getters only.
    base::Describe<MicroSegmentChart>(Library)
        .Maker()
        .Property(u"DecreaseCommand", &MicroSegmentChart::DecreaseCommand)
        .Property(u"IncreaseCommand", &MicroSegmentChart::IncreaseCommand);
    platform::Theme::AddLibrary("microcharts");
    return true;
}

}  // namespace

void RegisterTypes() {
    // A static in a function is set up by the first call alone, also when several threads call at
    // once. The bool exists only to have something to set up. RegisterAll must not call back into
    // this function, as the static would still be under construction.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// Nothing refers to this object by name; its construction is what counts. It passes on the
// function itself, not a finished registration.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::microcharts
