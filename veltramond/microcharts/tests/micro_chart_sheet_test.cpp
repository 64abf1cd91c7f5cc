/*
 * Draws the micro charts on one page and saves it as pictures, in the light and the dark theme and
 * at two scales. The page is a markup template with placeholders; MakeSheet fills them with data
 * computed by fixed formulas, so that the pictures stay the same from run to run. Draw then adds a
 * list of libraries, binds the scatter chart, selects a row, puts the pointer on a chart and
 * saves. The test itself checks only that saving works, not how the picture looks.
 */
#include "veltramond/base/observable_collection.h"
#include "veltramond/base/unicode.h"
#include "veltramond/microcharts/register_types.h"
#include "veltramond/microcharts/tests/library_list.h"
#include "veltramond/microcharts/tests/reading.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>

namespace veltramond::microcharts {
namespace {

// Shared by the four charts that have $LINE in the sheet. The highest value, 115, and the lowest,
// 37, occur once each, so the first chart marks exactly two points. The text goes on in a second
// literal, so the first has to end with a semicolon.
constexpr std::string_view Line =
    "69;86;86;83;112;103;108;108;110;106;105;115;99;102;106;110;93;78;78;88;81;74;66;56;54;66;40;44;54;58;37;54;70;62;53;72;"
    "88;74;96;74";

/// The charts of one size, each below its title, then those of the size of a word.
constexpr std::string_view Sheet = R"(
<Canvas xmlns='platform' xmlns:x='markup' xmlns:m='microcharts' Background='{ThemeResource PageBrush}'>
  <Canvas.Resources>
    <Style x:Key='Title' TargetType='TextBlock'>
      <Setter Property='Foreground' Value='{ThemeResource SecondaryTextBrush}'/><Setter Property='FontSize' Value='11'/>
    </Style>
    <Style x:Key='Text' TargetType='TextBlock'><Setter Property='Foreground' Value='{ThemeResource TextBrush}'/></Style>
    <Style x:Key='Word' TargetType='m:MicroXYChart'>
      <Setter Property='Width' Value='48'/><Setter Property='Height' Value='13'/><Setter Property='Margin' Value='0,0,0,-2'/>
    </Style>
    <Style x:Key='Tile' TargetType='Border'>
      <Setter Property='Width' Value='118'/><Setter Property='Padding' Value='8,6,8,8'/><Setter Property='CornerRadius' Value='4'/>
      <Setter Property='BorderBrush' Value='{ThemeResource SeparatorBrush}'/><Setter Property='BorderThickness' Value='1'/>
    </Style>
    <Style x:Key='PageLine' TargetType='Shape'><Setter Property='Stroke' Value='{ThemeResource PageBrush}'/></Style>
  </Canvas.Resources>

  <TextBlock Style='{StaticResource Title}' Canvas.Left='24' Canvas.Top='16' Text='Line, highest and lowest marked'/>
  <m:MicroXYChart Canvas.Left='24' Canvas.Top='40' Width='300' Height='44'>
    <m:MicroLineSeries ItemsSource='$LINE' MarkerVisibility='High,Low' MarkerStyleKinds='High,Low'/>
  </m:MicroXYChart>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='368' Canvas.Top='16' Text='Line, below the baseline in its own colour'/>
  <m:MicroXYChart Canvas.Left='368' Canvas.Top='40' Width='300' Height='44' IsAxisBaselineVisible='True'>
    <m:MicroLineSeries LineStyleKinds='Negative' ItemsSource='10;20;29;20;21;39;47;46;51;48;37;32;37;20;35;27;10;15;-10;-3;-2;-17;-17;-24;-21;-33;-21;-19;-31;-19;-21;-23;-23;-15;9;0;12;21;23;29'/>
  </m:MicroXYChart>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='712' Canvas.Top='16' Text='Line over a range'/>
  <m:MicroXYChart Canvas.Left='712' Canvas.Top='40' Width='300' Height='44'>
    <m:MicroXYChart.Ranges><m:MicroXYRange Minimum='69' Maximum='96'/></m:MicroXYChart.Ranges>
    <m:MicroLineSeries ItemsSource='$LINE' MarkerVisibility='Last' MarkerStyleKinds='Last'/>
  </m:MicroXYChart>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='1056' Canvas.Top='16' Text='Under the pointer'/>
  <m:MicroXYChart Canvas.Left='1056' Canvas.Top='40' Width='300' Height='44' IsHotTrackingEnabled='True'>
    <m:MicroLineSeries ItemsSource='$LINE'/>
  </m:MicroXYChart>

  <TextBlock Style='{StaticResource Title}' Canvas.Left='24' Canvas.Top='128' Text='Area'/>
  <m:MicroXYChart Canvas.Left='24' Canvas.Top='152' Width='300' Height='44' YAxisMinimum='0'>
    <m:MicroAreaSeries ItemsSource='$LINE'/>
  </m:MicroXYChart>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='368' Canvas.Top='128' Text='Stacked areas'/>
  <m:MicroXYChart Canvas.Left='368' Canvas.Top='152' Width='300' Height='44' YAxisMinimum='0'>
    <m:MicroAreaSeries StackKind='Normal' LineVisibility='All' LineStyle='{StaticResource PageLine}' ItemsSource='35;34;33;33;33;34;34;35;39;40;40;39;42;42;42;41;41;41;42;42;46;44;42;44;44;44;45;44;48;48'/>
    <m:MicroAreaSeries StackKind='Normal' LineVisibility='All' LineStyle='{StaticResource PageLine}' ItemsSource='23;22;21;22;25;25;25;24;26;25;24;20;16;16;16;18;18;17;20;21;22;21;20;18;18;19;19;19;18;18'/>
    <m:MicroAreaSeries StackKind='Normal' LineVisibility='All' LineStyle='{StaticResource PageLine}' ItemsSource='18;16;14;16;16;16;16;16;18;18;16;15;13;14;14;16;14;14;14;16;16;16;15;15;15;14;15;16;15;15'/>
  </m:MicroXYChart>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='712' Canvas.Top='128' Text='Bars, negative ones in their own colour'/>
  <m:MicroXYChart Canvas.Left='712' Canvas.Top='152' Width='300' Height='44' IsAxisBaselineVisible='True'>
    <m:MicroBarSeries BarStyleKinds='Negative' ItemsSource='8;18;30;18;22;44;52;48;56;52;40;34;40;18;40;30;8;18;-14;-3;-3;-18;-22;-32'/>
  </m:MicroXYChart>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='1056' Canvas.Top='128' Text='Win and loss'/>
  <m:MicroXYChart Canvas.Left='1056' Canvas.Top='152' Width='300' Height='24'>
    <m:MicroWinLossSeries ItemsSource='5;1;-1;1;3;1;-1;-4;1;0;1;1;-1;1;1;1;1;-1;-2;1;7;1;0;1'/>
  </m:MicroXYChart>

  <TextBlock Style='{StaticResource Title}' Canvas.Left='24' Canvas.Top='240' Text='Scatter'/>
  <m:MicroXYChart Canvas.Left='24' Canvas.Top='264' Width='300' Height='44' XAxisMinimum='0' XAxisMaximum='300' YAxisMinimum='0' YAxisMaximum='44'>
    <m:MicroScatterSeries XPath='X' YPath='Y' ItemsSource='{Binding}'/>
  </m:MicroXYChart>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='368' Canvas.Top='240' Text='Box plot with mean and outliers'/>
  <m:MicroBoxPlot Canvas.Left='368' Canvas.Top='264' Width='300' Height='24' IsMeanVisible='True' AreOutliersVisible='True' Values='10;27;38;44;46;50;51;54;55;58;70;98'/>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='712' Canvas.Top='240' Text='Bullet graph: value, forecast, target'/>
  <m:MicroBulletGraph Canvas.Left='712' Canvas.Top='264' Width='300' Height='24' FeaturedMeasureValue='61' ProjectedMeasureValue='74' ComparativeMeasureValue='80'>
    <m:MicroQualitativeRange Value='50'/><m:MicroQualitativeRange Value='75'/><m:MicroQualitativeRange Value='100'/>
  </m:MicroBulletGraph>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='1056' Canvas.Top='240' Text='Bullet graph on a scale not from zero'/>
  <m:MicroBulletGraph Canvas.Left='1056' Canvas.Top='264' Width='300' Height='24' Minimum='20' FeaturedMeasureValue='61' ProjectedMeasureValue='72' ComparativeMeasureValue='80'>
    <m:MicroQualitativeRange Value='50'/><m:MicroQualitativeRange Value='75'/><m:MicroQualitativeRange Value='100'/>
  </m:MicroBulletGraph>

  <TextBlock Style='{StaticResource Title}' Canvas.Left='24' Canvas.Top='352' Text='Candlesticks: hollow rises, filled falls'/>
  <StackPanel Canvas.Left='24' Canvas.Top='376' Height='44' Orientation='Horizontal' Spacing='3'>$CANDLES</StackPanel>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='368' Canvas.Top='352' Text='Heat map, a second value as size'/>
  <StackPanel Canvas.Left='368' Canvas.Top='376' Spacing='2'>
    <StackPanel Orientation='Horizontal' Spacing='2'>$SIZES1</StackPanel>
    <StackPanel Orientation='Horizontal' Spacing='2'>$SIZES2</StackPanel>
  </StackPanel>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='712' Canvas.Top='352' Text='Segments'/>
  <StackPanel Canvas.Left='712' Canvas.Top='393' Orientation='Horizontal' Spacing='16'>
    <m:MicroSegmentChart Value='3' Total='5'/><m:MicroSegmentChart Value='7' Total='10'/>
  </StackPanel>
  <TextBlock Style='{StaticResource Title}' Canvas.Left='1056' Canvas.Top='352' Text='Trend: higher, lower, the same'/>
  <StackPanel Canvas.Left='1056' Canvas.Top='388' Orientation='Horizontal' Spacing='4'>
    <m:MicroTrendIndicator Value='4.2'/><TextBlock Style='{StaticResource Text}' Margin='0,0,12,0' Text='+4.2%'/>
    <m:MicroTrendIndicator Value='-1.8'/><TextBlock Style='{StaticResource Text}' Margin='0,0,12,0' Text='−1.8%'/>
    <m:MicroTrendIndicator/><TextBlock Style='{StaticResource Text}' Text='0.0%'/>
  </StackPanel>

  <TextBlock Style='{StaticResource Title}' Canvas.Left='1000' Canvas.Top='472' Text='In text, at the height of its letters'/>
  <RichTextBlock Canvas.Left='1000' Canvas.Top='496' Width='364' TextWrapping='Wrap' Foreground='{ThemeResource TextBrush}'>
    <Paragraph>
      <Run Text='Opening a document took '/>
      <InlineUIContainer><m:MicroXYChart Style='{StaticResource Word}'><m:MicroLineSeries ItemsSource='12;14;9;13;8;12;9;11;8;6;9;5;6;4' MarkerVisibility='Last'/></m:MicroXYChart></InlineUIContainer>
      <Run Text=' 41 ms this week, a little less than before. Typing stays even '/>
      <InlineUIContainer><m:MicroXYChart Style='{StaticResource Word}'><m:MicroLineSeries ItemsSource='8;9;10;9;9;6;7;6;3;5;1;5;2;6;7;7;9;7'/></m:MicroXYChart></InlineUIContainer>
      <Run Text=' at 3 ms. Searching all files '/>
      <InlineUIContainer><m:MicroXYChart Style='{StaticResource Word}' YAxisMinimum='0'><m:MicroBarSeries ItemsSource='5;6;6;7;8;9;10;11;12;12;12;12'/></m:MicroXYChart></InlineUIContainer>
      <Run Text=' needs longer with each month, as there are more of them.'/>
    </Paragraph>
  </RichTextBlock>

  <TextBlock Style='{StaticResource Title}' Canvas.Left='1000' Canvas.Top='613' Text='In tiles'/>
  <StackPanel Canvas.Left='1000' Canvas.Top='638' Orientation='Horizontal' Spacing='11'>
    <Border Style='{StaticResource Tile}'><StackPanel>
      <TextBlock Style='{StaticResource Title}' Text='Memory'/><TextBlock Style='{StaticResource Text}' Text='412 MB'/>
      <m:MicroXYChart Height='24' Margin='0,8,0,0' YAxisMinimum='0'><m:MicroAreaSeries ItemsSource='30;36;35;38;39;38;36;37;38;38;39;40;37;38;32;31;31;34;32;29;30;31;27;30'/></m:MicroXYChart>
    </StackPanel></Border>
    <Border Style='{StaticResource Tile}'><StackPanel>
      <TextBlock Style='{StaticResource Title}' Text='Open files'/><TextBlock Style='{StaticResource Text}' Text='28'/>
      <m:MicroXYChart Height='24' Margin='0,8,0,0' YAxisMinimum='0'><m:MicroBarSeries ItemsSource='27;25;31;31;30;31;31;36;33;28;27;27;22;21;22;15;16;16;16;12'/></m:MicroXYChart>
    </StackPanel></Border>
    <Border Style='{StaticResource Tile}'><StackPanel>
      <TextBlock Style='{StaticResource Title}' Text='Answer time'/><TextBlock Style='{StaticResource Text}' Text='3.1 ms'/>
      <m:MicroXYChart Height='24' Margin='0,8,0,0'><m:MicroLineSeries MarkerVisibility='Last' ItemsSource='20;23;22;28;30;29;32;32;30;31;28;25;18;20;13;17;9;8;15;14;11;14;14'/></m:MicroXYChart>
    </StackPanel></Border>
  </StackPanel>

  <TextBlock Style='{StaticResource Title}' Canvas.Left='1000' Canvas.Top='738' Text='Heat map: changes on each day of half a year'/>
  <StackPanel Canvas.Left='1000' Canvas.Top='762' Spacing='2'>$DAYS</StackPanel>
  <StackPanel Canvas.Left='1000' Canvas.Top='868' Orientation='Horizontal' Spacing='8'>
    <TextBlock Style='{StaticResource Title}' Text='fewer'/>
    <StackPanel Orientation='Horizontal' Spacing='2'>
      <m:MicroHeatMapPresenter/><m:MicroHeatMapPresenter ColorValue='0.25'/><m:MicroHeatMapPresenter ColorValue='0.5'/>
      <m:MicroHeatMapPresenter ColorValue='0.75'/><m:MicroHeatMapPresenter ColorValue='1'/>
    </StackPanel>
    <TextBlock Style='{StaticResource Title}' Text='more'/>
  </StackPanel>
</Canvas>)";

// Replaces every place where the name stands. The search starts again from the front each time, so
// the new text must not contain the name, or the loop would not end. A name must not be the
// beginning of another one either, or it would be replaced inside the longer one.
void Replace(std::string& text, std::string_view name, const std::string& by) {
    for (size_t place; (place = text.find(name)) != text.npos;) text.replace(place, name.size(), by);
}

// Whole numbers come here too and get six decimals, so 40 becomes 40.000000, which the markup
// reads as the same number.
std::string Number(double value) {
    return std::to_string(value);
}

/// A market that wanders between 0 and 100.
std::string MakeCandles() {
    std::string candles;
    // The remainder by 11 less 5 lies between -5 and 5, so a step is at most 20 either way. As
    // open is held between 20 and 80, close cannot leave 0 to 100, the scale of the charts.
    double open = 40;
    for (int i = 0; i < 25; ++i) {
        // The first candle goes from 40 to 20, as (0 - 5) * 4 is -20. The second opens at 20 and
        // has 37 % 11 = 4, so a step of -4 and a close of 16.
        double close = open + (i * 37 % 11 - 5) * 4;
        // The ends of the body, whichever way the candle goes. The shadows start from them: the
        // second candle has 16 - 13 = 3 as its lowest value and 20 + 17 = 37 as its highest, while
        // the first one has no shadows, as both offsets are 0 there.
        auto [low, high] = std::minmax({open, close});
        candles += "<m:MicroCandlestickChart Width='9' Orientation='Vertical' Minimum='0' Maximum='100' OpenValue='" +
                   Number(open) + "' CloseValue='" + Number(close) + "' LowValue='" + Number(low - i * 13 % 20) +
                   "' HighValue='" + Number(high + i * 17 % 23) + "'/>";
        // A candle opens where the one before it closed, except near the limits: after the close
        // of 16 the third opens at 20. Without the clamp the values could wander off the scale.
        open = std::clamp(close, 20.0, 80.0);
    }
    return candles;
}

// Gives one row of square cells, without a panel around them. Sized cells show a second value as
// their size; the others are coloured only.
std::string MakeCells(int count, int size, int row, bool isSized) {
    std::string cells;
    for (int i = 0; i < count; ++i) {
        // Sized cells rise evenly, 0, 7, 14 and so on up to 98 for the fifteenth. The others jump
        // about between 0 and 66, and the first five rows get 33 more, so the last two, the sixth
        // and seventh day, are lower on average. Row 1, cell 1 has 72 % 67 = 5, and with 33 that
        // makes 38.
        int value = isSized ? i * 7 : (i * 29 + row * 43) % 67 + (row < 5 ? 33 : 0);
        cells += "<m:MicroHeatMapPresenter Width='" + Number(size) + "' Height='" + Number(size) +
                 "' ColorMaximum='100' ColorValue='" + Number(value) + "'";
        // The remainder is taken in whole numbers and only then divided by 10.0, which gives sizes
        // from 0.4 to 1.0: cell 1 of row 0 has 5 / 10.0 + 0.4 = 0.9. Dividing by a whole 10 would
        // always give 0.
        if (isSized) cells += " IsSizingEnabled='True' SizeValue='" + Number((i * 5 + row * 3) % 7 / 10.0 + 0.4) + "'";
        // The element stays open until here, so that the attributes for the size can still be
        // added.
        cells += "/>";
    }
    return cells;
}

std::string MakeSheet() {
    // A copy, as the template is constant and each picture fills in its own.
    std::string sheet(Sheet);
    std::string days;
    // Seven rows for the days of the week and 26 columns for the weeks make the half year of the
    // title. The rows bring their own panels here, while those of the sized cells stand in the
    // sheet.
    for (int row = 0; row < 7; ++row) {
        days += "<StackPanel Orientation='Horizontal' Spacing='2'>" + MakeCells(26, 12, row, false) + "</StackPanel>";
    }
    // None of the texts put in contains a placeholder, so the order of these calls does not
    // matter.
    Replace(sheet, "$LINE", std::string(Line));
    Replace(sheet, "$CANDLES", MakeCandles());
    Replace(sheet, "$SIZES1", MakeCells(15, 18, 0, true));
    Replace(sheet, "$SIZES2", MakeCells(15, 18, 1, true));
    Replace(sheet, "$DAYS", days);
    return sheet;
}

/// A real list, with its fifth row selected.
Ref<grids::TreeListView> MakeList() {
    auto libraries = Make<LibraryFigures::List>();
    // Counted up before use, so the first library has seed 1. The figures of a row depend on its
    // seed alone: a name put in the middle gives new figures to the rows after it, and the
    // pictures change.
    unsigned seed = 0;
    for (const char16_t* name : {u"text", u"syntax", u"layout", u"docking", u"grids", u"charts", u"printing", u"search",
                                 u"spelling", u"settings", u"colours", u"files", u"windows", u"themes"}) {
        libraries->Add(Make<LibraryFigures>(name, ++seed));
    }
    // Left open inside the binding: whoever uses it adds the name of the property, the closing
    // brace and quote, and any further attributes, as in "Name}'/>".
    const std::string text = "<TextBlock Foreground='{ThemeResource TextBrush}' VerticalAlignment='Center' Text='{Binding ";
    // The widths of the eight columns add up to 939, so they fit into the 960 of the list with 21
    // to spare. The indicator and the text in the Change column go back to the same rounded
    // number, so they agree about the direction.
    auto list = MakeLibraryList(
        libraries, ChartColumn("Library", 122, text + "Name}'/>") + LinesColumn +
                       ChartColumn("Now", 70, text + "Now}' HorizontalAlignment='Right'/>") +
                       ChartColumn("Change", 96,
                                   "<StackPanel Orientation='Horizontal' Spacing='4'><m:MicroTrendIndicator Value='{Binding "
                                   "Change}'/>" +
                                       text + "ChangeText}'/></StackPanel>") +
                       BuildsColumn + CoveredColumn + TimesColumn +
                       ChartColumn("Risk", 84, "<m:MicroSegmentChart Total='5' Value='{Binding Risk}'/>"));
    list->SetWidth(960);
    list->SetHeight(380);
    // The place counts because the root of the page is a canvas. The list ends at 976 across and
    // 870 down, left of the charts that begin at 1000 and within the height of 900.
    platform::Canvas::SetLeft(*list, 16);
    platform::Canvas::SetTop(*list, 490);
    return list;
}

/// All micro charts, as a picture to look at.
void Draw(platform::ElementTheme theme, double scale, const std::string& name) {
    platform::HeadlessHost host({1400, 900}, scale);
    // Declared after the host, so it ends before the host goes. The page and the list are built
    // while it lasts and so belong to the view of this host.
    platform::ViewContext::Scope scope(host.View());
    auto page = base::As<platform::Panel>(platform::Markup::Build(MakeSheet()));
    // The sheet takes its colours from theme resources, so this one setting is what makes the
    // light and the dark picture differ.
    page->SetRequestedTheme(theme);
    auto readings = Make<base::ObservableCollection<Ref<Reading>>>();
    // X runs from 5 to 274 and Y from 5 to 37, within the axes of the scatter chart, 300 by 44. X
    // divided by 12 makes the points rise to the right, the remainder by 11 scatters them. For i =
    // 5, 305 % 270 = 35 gives X = 40 and Y = 2 + 2 + 5 = 9, all in whole numbers.
    for (int i = 0; i < 35; ++i) readings->Add(Make<Reading>(i * 61 % 270 + 5, i * 61 % 270 / 12 + i * 7 % 11 + 5));
    // Reaches the scatter series through its empty binding, which takes the whole list. The rows
    // of the library list have their own items to bind to.
    page->SetDataContext(readings);
    auto list = MakeList();
    page->Children().Add(list);
    // Comes before the click, which needs the rows in the host to hit one of them.
    host.SetContent(page);
    // Counted from 0, so this is the fifth row, "grids". The container is used without a check, so
    // the row has to be in view.
    host.Click(*list->ContainerFromIndex(4));
    // Over the chart with hot tracking, which spans 1056 to 1356 across and 40 to 84 down. It
    // comes after the click, as that one happens elsewhere on the page.
    host.MovePointer({1293, 60});
    // The name has to differ from call to call, or a later picture would replace an earlier one.
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
}

TEST(MicroChartSheet, IsDrawnInBothThemesAtEveryScale) {
    // MakeLibraryList registers these types too, but Draw builds the sheet before the list, and
    // the sheet already needs them. The scatter chart finds X and Y of a reading only by their
    // registered names.
    RegisterTypes();
    Reading::Register();
    Draw(platform::ElementTheme::Light, 1, "micro-charts-light");
    Draw(platform::ElementTheme::Dark, 1, "micro-charts-dark");
    Draw(platform::ElementTheme::Light, 2, "micro-charts-light-200");
    Draw(platform::ElementTheme::Dark, 2, "micro-charts-dark-200");
}

}  // namespace
}  // namespace veltramond::microcharts
