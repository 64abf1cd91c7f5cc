// Bar codes for the things of a small shop, and a QR code of whatever one writes.
//
//     example_bar_codes

#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"

using namespace veltramond;

// The QR code follows the text box through the binding, so ElementName has to match its x:Name.
// The EAN-13 value has twelve digits, from which the standard derives the thirteenth: digits in
// odd places add up to 5, those in even places to 20, and 5 + 3 * 20 = 65 needs 5 more to reach
// 70.
constexpr auto Page = R"(
<Grid xmlns='platform' xmlns:x='markup' xmlns:b='barcodes' Margin='24'>
  <Grid.ColumnDefinitions><ColumnDefinition Width='320'/><ColumnDefinition/></Grid.ColumnDefinitions>

  <StackPanel Spacing='12'>
    <TextBlock Text='Write something'/>
    <TextBox x:Name='Message' Text='Open from ten to six. Tea is free.'/>
    <b:BarCode HorizontalAlignment='Left'>
      <b:QrCodeSymbology CellSize='8' Value='{Binding Text, ElementName=Message}'/>
    </b:BarCode>
  </StackPanel>

  <StackPanel Grid.Column='1' Margin='48,0,0,0' Spacing='12'>
    <TextBlock Text='For the till'/>
    <b:BarCode Caption='Green tea, 100 g' HorizontalAlignment='Left'>
      <b:Ean13Symbology Value='200417000128' ZoomLevel='2'/>
    </b:BarCode>
    <TextBlock Text='For the storeroom' Margin='0,12,0,0'/>
    <b:BarCode Caption='Shelf' HorizontalAlignment='Left'>
      <b:Code128Symbology Value='Tea 04-17' ZoomLevel='2'/>
    </b:BarCode>
  </StackPanel>
</Grid>)";

int main() {
    platform::MainWindow window(u"Bar codes", {760, 460});
    // The root of the markup has to be a Grid to match the type asked for here.
    return window.Run(platform::Markup::Build<platform::Grid>(Page));
}
