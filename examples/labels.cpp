// Labels for what stands in the cellar. Ctrl+P prints the one that is shown: on the system's printer, or into labels.pdf
// where there is none. Ctrl+D turns the lights off, and on again. Both keys work wherever the caret is.
//
//     example_labels

#include "veltramond/base/files.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/element_painter.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/input/core_window.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/native/main_window.h"
#include "veltramond/platform/printing/pdf_printer.h"
#include "veltramond/platform/printing/print_spooler.h"

using namespace veltramond;
using platform::VirtualKey;

constexpr auto Page = R"(
<Grid xmlns='platform' xmlns:x='markup' xmlns:b='barcodes' Margin='24'>
  <Grid.RowDefinitions><RowDefinition Height='Auto'/><RowDefinition/></Grid.RowDefinitions>
  <TextBox x:Name='Message' Text='Quince jelly, 2026'/>
  <Border Grid.Row='1' Width='228' Height='152' Background='White' HorizontalAlignment='Center' VerticalAlignment='Center'>
    <StackPanel Spacing='8' HorizontalAlignment='Center' VerticalAlignment='Center'>
      <b:BarCode HorizontalAlignment='Center'>
        <b:QrCodeSymbology CellSize='3' Value='{Binding Text, ElementName=Message}'/>
      </b:BarCode>
      <TextBlock Text='{Binding Text, ElementName=Message}' Foreground='Black' HorizontalAlignment='Center'/>
    </StackPanel>
  </Border>
</Grid>)";

/// The label as it stands on the screen, on paper of its size.
static void Print(platform::UIElement& label) {
    platform::Rect paper({}, label.RenderSize());
    auto document = base::Make<platform::CanvasPrintDocument>();
    auto printing = document->Print().Subscribe([&](auto&, const platform::CanvasPrintEventArgs& arguments) {
        auto page = arguments.createDrawingSession();
        platform::ElementPainter::Draw(label, page);
    });
    auto pdf = platform::PrintToPdf(*document, platform::PrintTaskOptions({paper.Size(), paper}));
    if (platform::PrintSpooler::IsAvailable()) {
        platform::PrintSpooler::PrintAsync(pdf, u"Label").Forget();
    } else {
        base::WriteFileSafely("labels.pdf", pdf);
    }
}

int main() {
    platform::MainWindow window(u"Labels", {480, 320});
    auto page = platform::Markup::Build<platform::Grid>(Page);
    auto label = platform::VisualTreeHelper::GetDescendant<platform::Border>(*page);
    bool isDark = false;
    // The page hears each key before the control that has the focus.
    auto keys = page->PreviewKeyDown().Subscribe([&](auto&, platform::KeyRoutedEventArgs& arguments) {
        auto modifiers = platform::CoreWindow::GetForCurrentThread()->KeyModifiers();
        if (modifiers != platform::VirtualKeyModifiers::Control) return;
        if (arguments.Key() == VirtualKey::P) {
            Print(*label);
        } else if (arguments.Key() == VirtualKey::D) {
            isDark = !isDark;
            window.SetTheme(isDark ? platform::ElementTheme::Dark : platform::ElementTheme::Light);
        } else {
            return;
        }
        arguments.SetHandled(true);
    });
    return window.Run(page);
}
