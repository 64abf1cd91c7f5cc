/*
 * Draws nine charts of different kinds on one page, in the light and the dark theme at two scales,
 * and saves each page as a picture for people to look at. The markup carries the data of a series
 * in its Name. Draw builds the page, has GiveItems turn those names into items, shows the page in
 * a host and moves the pointer over one chart before it saves. The one thing checked is that the
 * picture could be saved, so a change in looks does not fail the test.
 */
#include "veltramond/base/date_time.h"
#include "veltramond/base/unicode.h"
#include "veltramond/charts/pies/pie_chart.h"
#include "veltramond/charts/register_types.h"
#include "veltramond/charts/series/xy_series_base.h"
#include "veltramond/charts/tests/sample.h"
#include "veltramond/charts/xy_chart.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>
#include <map>
#include <random>

namespace veltramond::charts {
namespace {

using platform::ElementTheme;

// The Name of a series here is its data in the form that ItemsOf reads, so renaming one changes
// what is drawn. The page is 1400 by 900 with three columns at 24, 484 and 944: charts are 432
// wide with 28 between them, and 944 + 432 leaves 24 at the right. Brushes come from theme
// resources, so one markup serves both themes. PartedBar sets stacked bars apart with a lower
// border of 1 in the page's colour.
constexpr const char* Charts = R"(
<Canvas xmlns='platform' xmlns:x='markup' xmlns:c='charts' Background='{ThemeResource PageBrush}'>
  <Canvas.Resources>
      <Style x:Key='PageLine' TargetType='Path'>
        <Setter Property='Stroke' Value='{ThemeResource PageBrush}'/>
        <Setter Property='StrokeThickness' Value='1'/>
      </Style>
      <Style x:Key='PartedBar' TargetType='Border'>
        <Setter Property='BorderBrush' Value='{ThemeResource PageBrush}'/>
        <Setter Property='BorderThickness' Value='0,0,0,1'/>
      </Style>
      <Style x:Key='DiamondMarker' TargetType='c:ChartMarker'>
        <Setter Property='ShapeKind' Value='Diamond'/>
        <Setter Property='Width' Value='12'/>
        <Setter Property='Height' Value='12'/>
        <Setter Property='BorderThickness' Value='1'/>
      </Style>
      <Style x:Key='DiamondKey' TargetType='c:ChartMarker'>
        <Setter Property='ShapeKind' Value='Diamond'/>
        <Setter Property='Width' Value='8'/>
        <Setter Property='Height' Value='8'/>
      </Style>
    <Style x:Key='Title' TargetType='TextBlock'>
      <Setter Property='FontSize' Value='11'/>
      <Setter Property='Foreground' Value='{ThemeResource SecondaryTextBrush}'/>
    </Style>
  </Canvas.Resources>
  <TextBlock Canvas.Left='24' Canvas.Top='16' Style='{StaticResource Title}' Text='Line'/>
  <TextBlock Canvas.Left='484' Canvas.Top='16' Style='{StaticResource Title}' Text='Stacked area, lines in the colour of the page'/>
  <TextBlock Canvas.Left='944' Canvas.Top='16' Style='{StaticResource Title}' Text='Grouped bars with data labels'/>
  <TextBlock Canvas.Left='24' Canvas.Top='312' Style='{StaticResource Title}' Text='Stacked bars, 1 of the page between them'/>
  <TextBlock Canvas.Left='484' Canvas.Top='312' Style='{StaticResource Title}' Text='Horizontal bars'/>
  <TextBlock Canvas.Left='944' Canvas.Top='312' Style='{StaticResource Title}' Text='Scatter, both grids, the legend at its usual place'/>
  <TextBlock Canvas.Left='24' Canvas.Top='608' Style='{StaticResource Title}' Text='Dates, a range, and the labels nearest to the pointer'/>
  <TextBlock Canvas.Left='484' Canvas.Top='608' Style='{StaticResource Title}' Text='Pie, labels at the sides'/>
  <TextBlock Canvas.Left='944' Canvas.Top='608' Style='{StaticResource Title}' Text='Donut, a hole of 0.6, labels inside, legend'/>

  <c:XYChart Canvas.Left='24' Canvas.Top='40' Width='432' Height='250' IsLegendVisible='True'
             LegendHorizontalPosition='LeftInside' LegendVerticalPosition='TopOutside' GridLineMajorVisibility='Y'>
    <c:XYChart.XAxes><c:XYDoubleAxis Title='Week' TickMajorInterval='1'/></c:XYChart.XAxes>
    <c:XYChart.YAxes><c:XYDoubleAxis Title='Seconds' Minimum='0' Maximum='50' TickMajorInterval='10'/></c:XYChart.YAxes>
    <c:LineSeries Description='Clean build' Name='46;44;47;45;43;44;40;38;39;37;36;35'/>
    <c:LineSeries Description='Tests' Name='31;32;30;33;34;31;29;30;28;27;27;26'/>
    <c:LineSeries Description='Changed files' Name='12;11;12;13;12;10;9;10;9;8;8;7'/>
  </c:XYChart>

  <c:XYChart Canvas.Left='484' Canvas.Top='40' Width='432' Height='250' IsLegendVisible='True' IsAxisBaselineVisible='True'
             LegendHorizontalPosition='RightOutside' GridLineMajorVisibility='Y'>
    <c:XYChart.XAxes><c:XYDoubleAxis TickMajorInterval='2' TickMinorInterval='1'/></c:XYChart.XAxes>
    <c:XYChart.YAxes>
      <c:XYDoubleAxis Title='Gigabytes' Maximum='80' TickMajorInterval='20' AreMajorTicksVisible='False' AreMinorTicksVisible='False'/>
    </c:XYChart.YAxes>
    <c:AreaSeries Description='Documents' Name='2018:18;20;21;24;26;27;31;33;36' StackKind='Normal' LineVisibility='All' LineStyle='{StaticResource PageLine}'/>
    <c:AreaSeries Description='Pictures' Name='2018:9;9;12;13;13;16;17;19;20' StackKind='Normal' LineVisibility='All' LineStyle='{StaticResource PageLine}'/>
    <c:AreaSeries Description='Other' Name='2018:6;7;7;6;8;9;9;11;12' StackKind='Normal' LineVisibility='All' LineStyle='{StaticResource PageLine}'/>
  </c:XYChart>

  <c:XYChart Canvas.Left='944' Canvas.Top='40' Width='432' Height='250' IsLegendVisible='True' IsAxisBaselineVisible='True'
             LegendHorizontalPosition='LeftInside' LegendVerticalPosition='TopOutside' GridLineMajorVisibility='Y'>
    <c:XYChart.XAxes><c:XYGroupedAxis AreMajorTicksVisible='False' AreMinorTicksVisible='False'/></c:XYChart.XAxes>
    <c:XYChart.YAxes>
      <c:XYDoubleAxis Maximum='80' TickMajorInterval='20' AreMajorTicksVisible='False' AreMinorTicksVisible='False'/>
    </c:XYChart.YAxes>
    <c:BarSeries Description='2025' Name='Spring,Summer,Autumn,Winter:42;58;51;37' LabelVisibility='Visible'/>
    <c:BarSeries Description='2026' Name='Spring,Summer,Autumn,Winter:47;55;63;44' LabelVisibility='Visible'/>
  </c:XYChart>

  <c:XYChart Canvas.Left='24' Canvas.Top='336' Width='432' Height='250' IsLegendVisible='True' LegendHorizontalPosition='RightOutside'>
    <c:XYChart.XAxes><c:XYGroupedAxis BarSpacing='25%'/></c:XYChart.XAxes>
    <c:XYChart.YAxes><c:XYDoubleAxis Maximum='40' TickMajorInterval='10' TickMinorInterval='5'/></c:XYChart.YAxes>
    <c:BarSeries Description='Fixed' Name='Jan,Feb,Mar,Apr,May,Jun,Jul,Aug:12;14;11;16;18;17;15;19' StackKind='Normal' BarStyle='{StaticResource PartedBar}'/>
    <c:BarSeries Description='Planned' Name='Jan,Feb,Mar,Apr,May,Jun,Jul,Aug:8;7;9;9;7;10;12;11' StackKind='Normal' BarStyle='{StaticResource PartedBar}'/>
    <c:BarSeries Description='Open' Name='Jan,Feb,Mar,Apr,May,Jun,Jul,Aug:3;4;4;2;5;6;4;5' StackKind='Normal' BarStyle='{StaticResource PartedBar}'/>
  </c:XYChart>

  <c:XYChart Canvas.Left='484' Canvas.Top='336' Width='432' Height='250' IsAxisBaselineVisible='True' GridLineMajorVisibility='X'>
    <c:XYChart.XAxes><c:XYDoubleAxis Title='Files' Maximum='420' TickMajorInterval='100'/></c:XYChart.XAxes>
    <c:XYChart.YAxes><c:XYGroupedAxis BarSpacing='25%' AreMajorTicksVisible='False' AreMinorTicksVisible='False'/></c:XYChart.YAxes>
    <c:BarSeries Orientation='Vertical' Name='Headers,Sources,Tests,Markup,Scripts,Notes:212;388;341;96;58;27' LabelVisibility='Visible'/>
  </c:XYChart>

  <c:XYChart Canvas.Left='944' Canvas.Top='336' Width='432' Height='250' IsLegendVisible='True' GridLineMajorVisibility='All' GridLineMinorVisibility='All'>
    <c:XYChart.XAxes><c:XYDoubleAxis Title='Lines in the file' Minimum='0' Maximum='1000' TickMajorInterval='200' TickMinorInterval='100' AreMinorTicksVisible='False'/></c:XYChart.XAxes>
    <c:XYChart.YAxes><c:XYDoubleAxis Title='Milliseconds' Minimum='0' Maximum='60' TickMajorInterval='20' TickMinorInterval='10'/></c:XYChart.YAxes>
    <c:ScatterSeries Description='Cold' Name='random 10 0.04'/>
    <c:ScatterSeries Description='Warm' Name='random 5 0.014' MarkerStyle='{StaticResource DiamondMarker}' LegendMarkerStyle='{StaticResource DiamondKey}'/>
  </c:XYChart>

  <c:XYChart x:Name='Dates' Canvas.Left='24' Canvas.Top='632' Width='432' Height='250' IsLegendVisible='True'
             LegendHorizontalPosition='LeftInside' LegendVerticalPosition='TopOutside' GridLineMajorVisibility='Y'>
    <c:XYChart.XAxes>
      <c:XYDateTimeAxis TickMajorInterval='7' TickMajorIntervalUnit='Day' TickMinorInterval='1' TickMinorIntervalUnit='Day' LabelFormat='{}{0:d MMM}'>
        <c:XYRange Minimum='2026-05-13' Maximum='2026-05-17'/>
      </c:XYDateTimeAxis>
    </c:XYChart.XAxes>
    <c:XYChart.YAxes>
      <c:XYDoubleAxis Minimum='20' Maximum='100' TickMajorInterval='20' AreMajorTicksVisible='False' AreMinorTicksVisible='False'/>
    </c:XYChart.YAxes>
    <c:LineSeries Description='Users' LabelVisibility='PointerAxis' Name='days:62;64;61;66;70;69;72;58;55;60;67;71;74;76;73;78;80;77;82;84;81;80;78;82;85;83;84;81;83'/>
    <c:LineSeries Description='Sessions' LabelVisibility='PointerAxis' Name='days:38;37;40;41;39;42;44;45;43;42;46;47;45;48;50;49;47;51;52;50;53;51;50;52;54;53;52;50;53'/>
  </c:XYChart>

  <c:PieChart Canvas.Left='484' Canvas.Top='648' Width='432' Height='218'>
    <c:PieSeries Name='Sources,Tests,Pictures,Markup,Other:38;24;17;12;9' AreLabelsVisible='True' LabelPosition='Sides' SliceLabelFormat='{}{2} {0:P0}'/>
  </c:PieChart>
  <c:DonutChart Canvas.Left='944' Canvas.Top='648' Width='432' Height='216' HoleRadiusPercentage='0.6' IsLegendVisible='True'>
    <c:PieSeries Name='Unchanged,Edited,New:52;31;17' AreLabelsVisible='True'/>
  </c:DonutChart>
</Canvas>)";

// Keeps empty parts: "a;;b" gives "a", "" and "b", and a separator at the end adds an empty last
// part. An empty text gives one empty part, so callers may use front() and back() without a check.
std::vector<std::u16string> Split(const std::u16string& text, char16_t separator) {
    // Starts with one empty part, so that back() is valid from the first character on.
    std::vector<std::u16string> parts(1);
    for (char16_t unit : text) {
        if (unit == separator) {
            parts.emplace_back();
        } else {
            parts.back().push_back(unit);
        }
    }
    return parts;
}

/// The data of a series from its name: "categories:values", where the categories are a list, the first number, or days.
Ref<SampleList> ItemsOf(const std::u16string& name) {
    // Four forms are read: "random" with words after it, "a,b:1;2" with a list of categories,
    // "2018:1;2" with years, and "days:1;2" with dates. Without a colon the values are numbered
    // from 1.
    std::vector<std::pair<Value, Value>> pairs;
    if (name.starts_with(u"random")) {
        auto parts = Split(name, u' ');
        // Fixed seeds, so the same name gives the same points in each run and pictures can be
        // compared. The second word chooses both seed and slope: "10" stands for 5 and 0.04,
        // anything else for 7 and 0.016.
        std::mt19937 random(parts[1] == u"10" ? 5 : 7);
        for (int i = 0; i < 26; ++i) {
            double lines = std::uniform_real_distribution<>(30, 960)(random);
            double slope = parts[1] == u"10" ? 0.04 : 0.016;
            // The points scatter around a rising line with a deviation of 3. At 500 lines the
            // steeper one gives 5 + 500 * 0.04 = 25 before the scatter, and at 960 it gives 43.4,
            // well below the axis maximum of 60.
            pairs.emplace_back(lines, 5 + lines * slope + std::normal_distribution<>(0, 3)(random));
        }
    } else {
        // Without a colon there is a single part, which is front and back at once. That is why the
        // number of parts is checked below before the categories are used.
        auto parts = Split(name, u':');
        auto values = Split(parts.back(), u';');
        auto categories = Split(parts.front(), u',');
        for (int i = 0; i < static_cast<int>(values.size()); ++i) {
            // The position counted from 1, unless one of the next three lines puts something else
            // in its place.
            Value category = i + 1;
            // The list must have at least as many categories as there are values, since the index
            // is not checked.
            if (parts.size() == 2 && categories.size() > 1) category = categories[i];
            // Years count up from the fixed 2018 and not from the number in the name, so another
            // first year needs a change here as well. The nine values of the stacked areas reach
            // 2026.
            if (parts.size() == 2 && categories.size() == 1) category = 2018 + i;
            // Has to come after the line for years, because "days" is also a single category and
            // has just been given a year. The 29 values run from 4 May to 1 June.
            if (parts.front() == u"days") category = base::DateTime(2026, 5, 4).AddDays(i);
            // std::stod throws on a part without a number, so an empty value, as after a trailing
            // semicolon, ends the test.
            pairs.emplace_back(category, std::stod(base::ToUtf8(values[i])));
        }
    }
    return Samples(pairs);
}

// The orientation decides which axis carries the categories: x for a horizontal series, y for a
// vertical one such as the bars with file kinds. The paths are set before the items, so the series
// knows what to read when these arrive.
void GiveItems(XYSeriesBase& series) {
    bool isHorizontal = series.LogicalOrientation() == platform::Orientation::Horizontal;
    series.SetXPath(isHorizontal ? u"Category" : u"Amount");
    series.SetYPath(isHorizontal ? u"Amount" : u"Category");
    series.SetItemsSource(ItemsOf(series.Name()));
}

// A pie has no axes, so the category becomes the title of a slice and the amount its size.
void GiveItems(PieSeries& series) {
    series.SetSliceTitlePath(u"Category");
    series.SetSliceValuePath(u"Amount");
    series.SetItemsSource(ItemsOf(series.Name()));
}

/// All kinds of charts side by side, as a picture to look at.
void Draw(ElementTheme theme, double scale, const std::string& name) {
    // The size is the same at both scales, so the positions in the markup and of the pointer below
    // hold for either.
    platform::HeadlessHost host({1400, 900}, scale);
    // Has to be in place before the markup is built, and comes after the host because it needs its
    // view.
    platform::ViewContext::Scope scope(host.View());
    auto page = base::As<platform::Panel>(platform::Markup::Build(Charts));
    page->SetRequestedTheme(theme);
    // Looks at direct children of the canvas, so a chart nested in another element would stay
    // without data. The titles are no charts and pass through both casts untouched.
    for (const auto& child : page->Children()) {
        if (auto chart = base::As<XYChart>(child)) {
            for (const auto& series : chart->Series()) GiveItems(*series);
        }
        // Gives items to the first series alone, which must exist. The pies in the markup have one
        // each.
        if (auto chart = base::As<PieChart>(child)) GiveItems(*chart->Series()[0]);
    }
    // The items are in place before the page is shown, so the first layout already has the data.
    host.SetContent(page);
    host.RunUntilIdle();
    // Lies in the chart with dates, which covers 24 to 456 across and 632 to 882 down. Its series
    // show labels for the pointer's position on the axis, and without this move the picture would
    // lack them. It comes after the layout, as the nearest points must have their places by then.
    host.MovePointer({294, 755});
    // Written to the temporary folder of the tests. The name has to differ between calls, or a
    // later picture replaces an earlier one.
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
}

TEST(ChartSheet, IsDrawnInBothThemesAtEveryScale) {
    // Both registrations come before Draw, as the markup names chart types and the series read
    // Category and Amount from the samples by path.
    RegisterTypes();
    Sample::Register();
    Draw(ElementTheme::Light, 1, "charts-light");
    Draw(ElementTheme::Light, 2, "charts-light-200");
    Draw(ElementTheme::Dark, 1, "charts-dark");
    Draw(ElementTheme::Dark, 2, "charts-dark-200");
}

}  // namespace
}  // namespace veltramond::charts
