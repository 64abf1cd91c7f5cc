// A year in three towns: how long the days are, how warm it is, and how much it rains. Charts read any list of objects, by
// the names that Describe gives to their properties.
//
//     example_charts

#include "veltramond/base/date_time.h"
#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"

#include <array>
#include <cmath>
#include <numbers>

using namespace veltramond;
using base::DateTime;
using base::Make;

// One date with a value for each town. What the values measure depends on the list: hours, degrees
// or millimetres. Objects do not change once made.
class Reading : public base::Object {
    CLASS(Reading, base::Object)
public:
    Reading(DateTime date, double reykjavik, double rome, double nairobi)
        : date(date), reykjavik(reykjavik), rome(rome), nairobi(nairobi) {}

    DateTime Date() const { return date; }
    double Reykjavik() const { return reykjavik; }
    double Rome() const { return rome; }
    double Nairobi() const { return nairobi; }

private:
    DateTime date;
    double reykjavik, rome, nairobi;
};
using Readings = base::ObservableCollection<base::Ref<Reading>>;

// Uses the sunrise equation: the sun is up for 24 / pi * acos(-tan(latitude) * tan(declination))
// hours. On the equator the product is 0 and the day has 12 hours. Beyond the polar circles the
// argument can leave the range of acos, which then gives NaN; at 64.1 degrees it reaches about
// 0.89 in midwinter, which makes some 3.6 hours.
static double HoursOfDaylight(double latitude, int day) {
    constexpr double Degree = std::numbers::pi / 180;
    // The sun's declination in radians, with day 0 as January 1. It is lowest, at -23.44 degrees,
    // on day 355, December 22, where day + 10 is a full 365, and highest half a year later.
    double sunHeight = -23.44 * std::cos((day + 10) * 2 * std::numbers::pi / 365) * Degree;
    return 24 / std::numbers::pi * std::acos(-std::tan(latitude * Degree) * std::tan(sunHeight));
}

// Puts each month's values on its first day; the index starts at 0 and months at 1, hence i + 1. A
// list with fewer than twelve numbers would still compile and fill up with zeros.
static auto ByMonth(std::array<int, 12> reykjavik, std::array<int, 12> rome, std::array<int, 12> nairobi) {
    auto year = Make<Readings>();
    for (int i = 0; i < 12; ++i) year->Add(Make<Reading>(DateTime(2026, i + 1, 1), reykjavik[i], rome[i], nairobi[i]));
    return year;
}

// Each series binds to the whole data context of its chart, which main sets, and picks its values
// by the property names in XPath and YPath. The empty braces at the start of LabelFormat keep the
// markup from reading {0:MMM} as an extension.
constexpr auto Page = R"(
<Grid xmlns='platform' xmlns:c='charts' Margin='24'>
  <Grid.RowDefinitions>
    <RowDefinition Height='Auto'/><RowDefinition/><RowDefinition Height='Auto'/><RowDefinition/>
  </Grid.RowDefinitions>
  <Grid.ColumnDefinitions><ColumnDefinition/><ColumnDefinition/></Grid.ColumnDefinitions>

  <TextBlock Margin='0,0,0,8' Text='Hours of daylight'/>
  <c:XYChart Grid.Row='1' Grid.ColumnSpan='2' GridLineMajorVisibility='Y'
             IsLegendVisible='True' LegendHorizontalPosition='RightOutside'>
    <c:XYChart.XAxes>
      <c:XYDateTimeAxis TickMajorInterval='1' TickMajorIntervalUnit='Month' LabelFormat='{}{0:MMM}'/>
    </c:XYChart.XAxes>
    <c:XYChart.YAxes>
      <c:XYDoubleAxis Minimum='0' Maximum='24' TickMajorInterval='6' AreMajorTicksVisible='False'/>
    </c:XYChart.YAxes>
    <c:LineSeries Description='Reykjavík' ItemsSource='{Binding}' XPath='Date' YPath='Reykjavik'/>
    <c:LineSeries Description='Rome' ItemsSource='{Binding}' XPath='Date' YPath='Rome'/>
    <c:LineSeries Description='Nairobi' ItemsSource='{Binding}' XPath='Date' YPath='Nairobi'/>
  </c:XYChart>

  <TextBlock Grid.Row='2' Margin='0,16,0,8' Text='Degrees'/>
  <c:XYChart Grid.Row='3' GridLineMajorVisibility='Y'>
    <c:XYChart.XAxes>
      <c:XYDateTimeAxis TickMajorInterval='2' TickMajorIntervalUnit='Month' LabelFormat='{}{0:MMM}'/>
    </c:XYChart.XAxes>
    <c:XYChart.YAxes>
      <c:XYDoubleAxis Minimum='0' Maximum='30' TickMajorInterval='10' AreMajorTicksVisible='False'/>
    </c:XYChart.YAxes>
    <c:LineSeries LineKind='Spline' ItemsSource='{Binding}' XPath='Date' YPath='Reykjavik'/>
    <c:LineSeries LineKind='Spline' ItemsSource='{Binding}' XPath='Date' YPath='Rome'/>
    <c:LineSeries LineKind='Spline' ItemsSource='{Binding}' XPath='Date' YPath='Nairobi'/>
  </c:XYChart>

  <TextBlock Grid.Row='2' Grid.Column='1' Margin='24,16,0,8' Text='Millimetres of rain'/>
  <c:XYChart Grid.Row='3' Grid.Column='1' Margin='24,0,0,0' GridLineMajorVisibility='Y' IsAxisBaselineVisible='True'>
    <c:XYChart.XAxes><c:XYGroupedAxis AreMajorTicksVisible='False' LabelFormat='{}{0:MMM}'/></c:XYChart.XAxes>
    <c:XYChart.YAxes><c:XYDoubleAxis Maximum='250' TickMajorInterval='50' AreMajorTicksVisible='False'/></c:XYChart.YAxes>
    <c:BarSeries ItemsSource='{Binding}' XPath='Date' YPath='Reykjavik'/>
    <c:BarSeries ItemsSource='{Binding}' XPath='Date' YPath='Rome'/>
    <c:BarSeries ItemsSource='{Binding}' XPath='Date' YPath='Nairobi'/>
  </c:XYChart>
</Grid>)";

int main() {
    platform::MainWindow window(u"A year in three towns", {960, 640});
    // The names given here are the ones that XPath and YPath use in the markup, so a property
    // renamed on one side must be renamed on the other. Describing comes before the charts get any
    // data to read.
    base::Describe<Reading>(u"example")
        .Property(u"Date", &Reading::Date)
        .Property(u"Reykjavik", &Reading::Reykjavik)
        .Property(u"Rome", &Reading::Rome)
        .Property(u"Nairobi", &Reading::Nairobi);

    auto daylight = Make<Readings>();
    // One reading for each day; 2026 is not a leap year, so day 364 is December 31.
    for (int day = 0; day < 365; ++day) {
        // Latitudes are in degrees, negative south of the equator. Nairobi at -1.3 therefore stays
        // close to 12 hours all year.
        daylight->Add(Make<Reading>(DateTime(2026, 1, 1).AddDays(day), HoursOfDaylight(64.1, day),
                                    HoursOfDaylight(41.9, day), HoursOfDaylight(-1.3, day)));
    }
    auto page = platform::Markup::Build<platform::Grid>(Page);
    auto charts = platform::VisualTreeHelper::GetAllDescendants<charts::XYChart>(*page);
    // The indexes rely on the order of the charts in the markup: daylight, degrees, rain. Moving a
    // chart there means changing them here.
    charts[0]->SetDataContext(daylight);
    // The lists run from January to December, for Reykjavik, Rome and Nairobi in turn.
    charts[1]->SetDataContext(ByMonth({1, 1, 1, 4, 7, 10, 12, 11, 9, 5, 2, 1}, {8, 9, 11, 14, 18, 22, 25, 25, 21, 17, 13, 9},
                                      {19, 20, 20, 20, 19, 18, 17, 17, 19, 20, 19, 19}));
    charts[2]->SetDataContext(ByMonth({83, 86, 81, 56, 53, 44, 52, 67, 74, 78, 78, 91},
                                      {67, 74, 62, 68, 49, 34, 19, 37, 73, 113, 115, 81},
                                      {64, 57, 93, 219, 177, 35, 18, 24, 28, 55, 154, 102}));
    return window.Run(page);
}
