/*
 * Describes the classes of the charts library by name, so that their properties and collections
 * can be found at run time, and adds the library's strings and theme. The three Register functions
 * for palettes, charts and pies are run by RegisterAll, after the plotting library has registered
 * its own types. RegisterTypes wraps this in a guard, so it happens once however many callers
 * there are. A static object at the end also gets hold of RegisterTypes.
 */
#include "veltramond/charts/register_types.h"

#include "veltramond/base/description.h"
#include "veltramond/charts/axes/date_time_axis.h"
#include "veltramond/charts/axes/grouped_axis.h"
#include "veltramond/charts/axes/number_axes.h"
#include "veltramond/charts/labels/data_point_label.h"
#include "veltramond/charts/labels/label_layer.h"
#include "veltramond/charts/layout/axis_visual.h"
#include "veltramond/charts/layout/chart_canvas.h"
#include "veltramond/charts/layout/chart_marker.h"
#include "veltramond/charts/layout/chart_panel.h"
#include "veltramond/charts/palettes/series_palette_style_selector.h"
#include "veltramond/charts/pies/pie_chart.h"
#include "veltramond/charts/pies/pie_panel.h"
#include "veltramond/charts/pies/pie_slice.h"
#include "veltramond/charts/series/bar_series.h"
#include "veltramond/charts/series/line_series.h"
#include "veltramond/charts/series/scatter_series.h"
#include "veltramond/charts/series/xy_data_point.h"
#include "veltramond/charts/string_resources.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/plotting/palette.h"
#include "veltramond/plotting/register_types.h"

namespace veltramond::charts {
namespace {

// A constexpr has its value before any code runs, so registration may use it even while static
// objects are still being initialised.
constexpr std::u16string_view Library = u"charts";

void RegisterPalettes() {
    using Selector = SeriesPaletteStyleSelector;
    base::DescribeAll<SeriesStyleSelector>(Library);
    // Described on its own, because it needs a Maker and properties that are plain getter and
    // setter pairs. A new pair in the class has to be added to this chain by hand to be found by
    // its name.
    base::Describe<Selector>(Library)
        .Maker()
        .Property(u"Palette", &Selector::Palette, &Selector::SetPalette)
        .Property(u"AreaBrushCustom", &Selector::AreaBrushCustom, &Selector::SetAreaBrushCustom)
        .Property(u"AreaBrushKind", &Selector::AreaBrushKind, &Selector::SetAreaBrushKind)
        .Property(u"AreaTintColor", &Selector::AreaTintColor, &Selector::SetAreaTintColor)
        .Property(u"BarBrushCustom", &Selector::BarBrushCustom, &Selector::SetBarBrushCustom)
        .Property(u"BarBrushKind", &Selector::BarBrushKind, &Selector::SetBarBrushKind)
        .Property(u"BarTintColor", &Selector::BarTintColor, &Selector::SetBarTintColor)
        .Property(u"BarStrokeBrushCustom", &Selector::BarStrokeBrushCustom, &Selector::SetBarStrokeBrushCustom)
        .Property(u"BarStrokeBrushKind", &Selector::BarStrokeBrushKind, &Selector::SetBarStrokeBrushKind)
        .Property(u"BarStrokeThickness", &Selector::BarStrokeThickness, &Selector::SetBarStrokeThickness)
        .Property(u"BarStrokeTintColor", &Selector::BarStrokeTintColor, &Selector::SetBarStrokeTintColor)
        .Property(u"LineBrushCustom", &Selector::LineBrushCustom, &Selector::SetLineBrushCustom)
        .Property(u"LineBrushKind", &Selector::LineBrushKind, &Selector::SetLineBrushKind)
        .Property(u"LineTintColor", &Selector::LineTintColor, &Selector::SetLineTintColor)
        .Property(u"MarkerBrushCustom", &Selector::MarkerBrushCustom, &Selector::SetMarkerBrushCustom)
        .Property(u"MarkerBrushKind", &Selector::MarkerBrushKind, &Selector::SetMarkerBrushKind)
        .Property(u"MarkerTintColor", &Selector::MarkerTintColor, &Selector::SetMarkerTintColor);
}

void RegisterCharts() {
    base::DescribeAll<XYRange, XYAxisBase, XYDoubleAxis, XYDecimalAxis, XYPercentageAxis, XYDateTimeAxis, XYGroupedAxis>(
        Library);
    base::DescribeAll<XYSeriesBase, LineSeriesBase, LineSeries, AreaSeries, BarSeries, ScatterSeries>(Library);
    base::DescribeAll<AxisVisual, XAxisVisual, YAxisVisual, ChartCanvas, ChartMarker, ChartPanel, DataPointLabel,
                      DataPointLabeler, GridVisual, LabelLayer, Legend, XYChart>(Library);
    // Label and LegendMarkerStyle come with a getter only, so they can be read by name but not
    // set. The same holds for the data point below.
    base::Describe<LegendKey>(Library)
        .Property(u"Label", &LegendKey::Label)
        .Property(u"LegendMarkerStyle", &LegendKey::LegendMarkerStyle);
    base::Describe<XYDataPoint>(Library)
        .Property(u"Index", &XYDataPoint::Index)
        .Property(u"OriginalValue", &XYDataPoint::OriginalValue)
        .Property(u"XValue", &XYDataPoint::XValue)
        .Property(u"YValue", &XYDataPoint::YValue);
    // The cast picks one of several overloads of Ranges, the one that is not const and returns a
    // collection that can be changed. The name alone would be ambiguous. Series, XAxes and YAxes
    // of XYChart need the same.
    platform::DescribeCollection(u"Ranges",
                                 static_cast<XYAxisBase::RangeCollection& (XYAxisBase::*)()>(&XYAxisBase::Ranges));
    platform::DescribeCollection(u"Series", static_cast<XYChart::SeriesCollection& (XYChart::*)()>(&XYChart::Series));
    platform::DescribeCollection(u"XAxes", static_cast<XYChart::AxisCollection& (XYChart::*)()>(&XYChart::XAxes));
    platform::DescribeCollection(u"YAxes", static_cast<XYChart::AxisCollection& (XYChart::*)()>(&XYChart::YAxes));
    // Elements written directly inside an axis go to its Ranges, and those inside a chart to its
    // Series, without naming the property. The name has to match that of the collection described
    // above.
    platform::Markup::SetContentProperty<XYAxisBase>(u"Ranges");
    platform::Markup::SetContentProperty<XYChart>(u"Series");
}

void RegisterPies() {
    base::DescribeAll<DonutChart, PieChart, PiePanel, PieSeries, PieSlice, PieSliceStyleSelector>(Library);
    base::Describe<PieSlicePaletteStyleSelector>(Library).Maker().Property(
        u"Palette", &PieSlicePaletteStyleSelector::Palette, &PieSlicePaletteStyleSelector::SetPalette);
    // PieChart::Series needs no cast, as its address is not ambiguous.
    platform::DescribeCollection(u"Series", &PieChart::Series);
    platform::Markup::SetContentProperty<PieChart>(u"Series");
}

bool RegisterAll() {
    // The library below comes first, since the classes described afterwards use its types in their
    // properties.
    plotting::RegisterTypes();
    RegisterPalettes();
    RegisterCharts();
    RegisterPies();
    base::StringTable::Register(Library, SR::Table());
    // The name is written out again here as a narrow string, so a change of Library does not reach
    // it.
    platform::Theme::AddLibrary("charts");
    // The result carries no information. It only gives the static in RegisterTypes something to be
    // initialised with.
    return true;
}

}  // namespace

void RegisterTypes() {
    // A local static is initialised once, and other threads that arrive meanwhile wait for it. If
    // RegisterAll throws, the next call tries again. Nothing that RegisterAll runs may call
    // RegisterTypes, as entering the same initialisation again is undefined behaviour.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// Direct calls and those made through this object pass the same guard, so their order does not
// matter.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::charts
