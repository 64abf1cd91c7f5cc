#include "veltramond/barcodes/register_types.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>

namespace veltramond::barcodes {
namespace {

using platform::ElementTheme;

constexpr const char* Codes = R"(
<Canvas xmlns='platform' xmlns:x='markup' xmlns:b='barcodes' Background='{ThemeResource PageBrush}'>
  <b:BarCode Canvas.Left='24' Canvas.Top='16' Caption='EAN-13'><b:Ean13Symbology Value='200123456789' ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='368' Canvas.Top='16' Caption='UPC-A'><b:UpcASymbology Value='01234567890' ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='712' Canvas.Top='16' Caption='QR Code'><b:QrCodeSymbology Value='Black on white in every theme' CellSize='5'/></b:BarCode>
  <b:BarCode Canvas.Left='1056' Canvas.Top='16' Caption='Code 128'><b:Code128Symbology Value='Shelf 4417' ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='24' Canvas.Top='240' Caption='EAN-8'><b:Ean8Symbology ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='368' Canvas.Top='240' Caption='UPC-E'><b:UpcESymbology ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='712' Canvas.Top='240' Caption='Codabar'><b:CodabarSymbology ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='1056' Canvas.Top='240' Caption='Interleaved 2 of 5'><b:Interleaved2of5Symbology ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='24' Canvas.Top='390' Caption='Code 39'><b:Code39Symbology Value='BOX-417' ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='368' Canvas.Top='390' Caption='Code 39 Extended'><b:Code39ExtendedSymbology Value='Box 4' ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='712' Canvas.Top='390' Caption='Code 93'><b:Code93Symbology ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='1056' Canvas.Top='390' Caption='Code 93 Extended'><b:Code93ExtendedSymbology Value='Box 417' ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='24' Canvas.Top='576'><b:Code39Symbology Value='BOX-417' ValueDisplayStyle='None'/></b:BarCode>
  <b:BarCode Canvas.Left='216' Canvas.Top='576'><b:Code39Symbology Value='BOX-417'/></b:BarCode>
  <b:BarCode Canvas.Left='408' Canvas.Top='576'><b:Code39Symbology Value='BOX-417' ValueDisplayStyle='LeftAligned'/></b:BarCode>
  <b:BarCode Canvas.Left='600' Canvas.Top='576'><b:Code39Symbology Value='BOX-417' ValueDisplayStyle='RightAligned'/></b:BarCode>
  <b:BarCode Canvas.Left='792' Canvas.Top='576'><b:Code39Symbology Value='BOX-417' ValueDisplayStyle='CharactersAlignedWithBars'/></b:BarCode>
  <b:BarCode Canvas.Left='984' Canvas.Top='576' Caption='Shelf'><b:Code39Symbology Value='BOX-417'/></b:BarCode>
  <b:BarCode Canvas.Left='1176' Canvas.Top='576'/>
  <b:BarCode Canvas.Left='24' Canvas.Top='714'><b:Ean8Symbology/></b:BarCode>
  <b:BarCode Canvas.Left='167' Canvas.Top='714'><b:Ean8Symbology ZoomLevel='2'/></b:BarCode>
  <b:BarCode Canvas.Left='397' Canvas.Top='714'><b:Ean8Symbology ZoomLevel='3'/></b:BarCode>
  <b:BarCode Canvas.Left='714' Canvas.Top='714' Padding='0'><b:QrCodeSymbology Value='Black on white in every theme' CellSize='2'/></b:BarCode>
  <b:BarCode Canvas.Left='836' Canvas.Top='714' Padding='0'><b:QrCodeSymbology Value='Black on white in every theme' CellSize='3'/></b:BarCode>
  <b:BarCode Canvas.Left='991' Canvas.Top='714' Padding='0'><b:QrCodeSymbology Value='Black on white in every theme' CellSize='4'/></b:BarCode>
</Canvas>)";

/// All symbologies and settings side by side, as a picture to look at.
void Draw(ElementTheme theme, double scale, const std::string& name) {
    platform::HeadlessHost host({1400, 900}, scale);
    platform::ViewContext::Scope scope(host.View());
    auto page = base::As<platform::Panel>(platform::Markup::Build(Codes));
    page->SetRequestedTheme(theme);
    host.SetContent(page);
    host.RunUntilIdle();
    EXPECT_TRUE(host.SavePicture(testing::TempDir() + name + ".png"));
}

TEST(BarCodeSheet, IsDrawnInBothThemesAtEveryScale) {
    RegisterTypes();
    Draw(ElementTheme::Light, 1, "bar-codes-light");
    Draw(ElementTheme::Dark, 1, "bar-codes-dark");
    Draw(ElementTheme::Dark, 2, "bar-codes-dark-200");
    Draw(ElementTheme::Light, 1.25, "bar-codes-light-125");
}

}  // namespace
}  // namespace veltramond::barcodes
