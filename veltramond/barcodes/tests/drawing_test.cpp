#include "veltramond/barcodes/bar_code.h"
#include "veltramond/barcodes/linear/linear_bar_code_symbology.h"
#include "veltramond/barcodes/register_types.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/element_painter.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>
#include <set>

namespace veltramond::barcodes {
namespace {

using platform::Colors;

Ref<BarCodeSymbology> Build(const std::string& markup) {
    return base::As<BarCodeSymbology>(
        platform::Markup::Build("<" + markup + " xmlns='barcodes' HorizontalAlignment='Left' VerticalAlignment='Top'/>"));
}

/// The lengths of all bars and spaces in a row of pixels, without the margins.
std::vector<int> WidthsAt(int y, const platform::CanvasBitmap& picture) {
    std::vector<int> widths;
    int start = 0;
    for (int x = 1; x < picture.PixelWidth(); ++x) {
        if (picture.PixelAt(x, y) == picture.PixelAt(x - 1, y)) continue;
        widths.push_back(x - start);
        start = x;
    }
    if (!widths.empty()) widths.erase(widths.begin());
    return widths;
}

/// One symbology in a window, at the top left.
class Shown {
public:
    explicit Shown(const std::string& markup, double scale = 1) : host({600, 400}, scale), symbology(Build(markup)) {
        auto panel = Make<platform::StackPanel>();
        panel->Children().Add(symbology);
        host.SetContent(panel);
    }

    Size DrawnSize() const { return symbology->RenderSize(); }

    /// What stands where, from left to right.
    std::vector<std::pair<std::string, Rect>> Texts() const {
        std::vector<std::pair<std::string, Rect>> texts;
        for (const auto& child : symbology->VisualChildren().front()->VisualChildren()) {
            auto* text = dynamic_cast<platform::TextBlock*>(child.get());
            if (text)
                texts.emplace_back(base::ToUtf8(text->Text()),
                                   text->TransformToVisual(nullptr).TransformBounds(Rect({}, text->RenderSize())));
        }
        return texts;
    }

    platform::HeadlessHost host;
    platform::ViewContext::Scope scope{host.View()};
    Ref<BarCodeSymbology> symbology;
};

class BarCodeDrawing : public testing::Test {
protected:
    static void SetUpTestSuite() { RegisterTypes(); }
};

TEST_F(BarCodeDrawing, CoversWholePixelsWithEachModule) {
    const struct {
        const char* markup;
        double scale;
        std::set<int> widths;
    } Cases[] = {
        {"Code39Symbology", 1, {1, 2}},
        {"Code39Symbology", 1.25, {1, 2}},
        {"Code39Symbology", 1.5, {2, 4}},
        {"Code39Symbology ZoomLevel='1.4'", 2, {3, 6}},
        {"Code39Symbology ZoomLevel='0'", 1, {1, 2}},
        {"Interleaved2of5Symbology", 1, {1, 3}},
        {"Interleaved2of5Symbology", 2, {2, 5}},
        {"Interleaved2of5Symbology ZoomLevel='3'", 1, {3, 8}},
        {"Ean13Symbology", 1.5, {2, 4, 6, 8}},
        {"QrCodeSymbology CellSize='3'", 1.25, {4, 8, 12, 16, 20}},
    };
    for (const auto& [markup, scale, widths] : Cases) {
        SCOPED_TRACE(testing::Message() << markup << " at " << scale);
        Shown shown(markup, scale);
        auto found = WidthsAt(static_cast<int>(18 * scale), shown.host.Picture());
        for (int width : found) EXPECT_TRUE(widths.contains(width)) << width;
        EXPECT_GT(found.size(), 4u);
    }
}

/// What was laid out for a screen has other pixels there. Printers of labels have few, and often turn them.
TEST_F(BarCodeDrawing, KeepsModulesEqualOnPaper) {
    constexpr double Dpi = 203;
    for (const char* angle : {"0", "90", "180", "270"}) {
        SCOPED_TRACE(angle);
        auto label = base::As<platform::Panel>(platform::Markup::Build(
            "<Grid xmlns='platform' xmlns:b='barcodes' Width='120' Height='120'>"
            "<b:QrCodeSymbology CellSize='3' HorizontalAlignment='Center' VerticalAlignment='Center' "
            "RenderTransformOrigin='0.5,0.5'><b:QrCodeSymbology.RenderTransform><RotateTransform Angle='" +
            std::string(angle) + "'/></b:QrCodeSymbology.RenderTransform></b:QrCodeSymbology></Grid>"));
        label->UpdateLayout();
        auto paper = Make<platform::CanvasRenderTarget>(label->RenderSize(), Dpi);
        {
            auto session = paper->CreateDrawingSession();
            Rect page({}, paper->Size());
            platform::ElementPainter(session, {&page, 1}).Paint(*label);
        }
        for (int y = 70; y < 180; y += 6) {
            auto widths = WidthsAt(y, *paper);
            ASSERT_GT(widths.size(), 3u);
            // Without the quiet zone, whose end is that of the white ground
            for (size_t i = 1; i + 1 < widths.size(); ++i) EXPECT_EQ(widths[i] % 6, 0) << widths[i];
        }
    }
}

TEST_F(BarCodeDrawing, LeavesNoSeamsInTurnedSymbols) {
    platform::HeadlessHost host({200, 200});
    platform::ViewContext::Scope scope(host.View());
    auto symbology = base::As<platform::UIElement>(platform::Markup::Build(
        "<b:QrCodeSymbology xmlns='platform' xmlns:b='barcodes' CellSize='5' RenderTransformOrigin='0.5,0.5'>"
        "<b:QrCodeSymbology.RenderTransform><RotateTransform Angle='20'/></b:QrCodeSymbology.RenderTransform>"
        "</b:QrCodeSymbology>"));
    host.SetContent(symbology);
    host.RunUntilIdle();
    // The middle of a finder pattern, three squares wide
    Point middle = symbology->TransformToVisual(nullptr).Transform({20 + 3.5 * 5, 20 + 3.5 * 5});
    for (int x = -5; x <= 5; ++x) {
        for (int y = -5; y <= 5; ++y) {
            EXPECT_EQ(host.Picture().PixelAt(static_cast<int>(middle.x) + x, static_cast<int>(middle.y) + y), Colors::Black);
        }
    }
}

TEST_F(BarCodeDrawing, TakesTheRoomOfBarsTextAndQuietZone) {
    double textHeight = Shown("Ean8Symbology ValueIntrusionOffset='0' ValueDisplayStyle='Centered'").DrawnSize().height - 35;
    EXPECT_GT(textHeight, 5);
    const struct {
        const char* markup;
        Size size;
    } Cases[] = {
        {"Ean8Symbology ValueDisplayStyle='None'", {87, 35}},
        {"Ean8Symbology", {87, 30 + textHeight}},
        {"Ean8Symbology ValueIntrusionOffset='100'", {87, 35}},
        {"Ean8Symbology ValueDisplayStyle='None' ZoomLevel='3' QuietZoneThickness='7,1,8,2'", {3 * 82, 3 * 38}},
        {"Ean8Symbology ValueDisplayStyle='None' MinBarHeightWidthRatio='7'", {87, 67}},
        {"Ean8Symbology ValueDisplayStyle='None' Height='50' QuietZoneThickness='5'", {77, 50}},
        {"Ean8Symbology Value='{x:Null}' xmlns:x='markup'", {0, 0}},
        {"Code128Symbology Value=''", {0, 0}},
        {"QrCodeSymbology ZoomLevel='2'", {290, 290}},
    };
    for (const auto& [markup, size] : Cases) EXPECT_EQ(Shown(markup).DrawnSize(), size) << markup;
}

TEST_F(BarCodeDrawing, PutsTheTextWhereItBelongs) {
    const struct {
        const char* markup;
        std::vector<std::pair<std::string, double>> texts;  // with their centres
    } Cases[] = {
        {"Ean8Symbology ValueDisplayStyle='Centered'", {{"12345670", 43.5}}},
        {"Ean8Symbology",
         {{"1", 16.5}, {"2", 23.5}, {"3", 30.5}, {"4", 37.5}, {"5", 49.5}, {"6", 56.5}, {"7", 63.5}, {"0", 70.5}}},
        {"Ean13Symbology", {{"0", 6}, {"123456", 34}, {"789012", 81}}},
        {"UpcASymbology", {{"0", 6}, {"12345", 34}, {"67890", 81}, {"5", 109}}},
        {"UpcESymbology", {{"0", 6}, {"123456", 34}, {"5", 65}}},
        {"Code39ExtendedSymbology Value='a&#10;b'", {{"a b", 61.5}}},
    };
    for (const auto& [markup, texts] : Cases) {
        SCOPED_TRACE(markup);
        Shown shown(markup);
        auto found = shown.Texts();
        ASSERT_EQ(found.size(), texts.size());
        for (size_t i = 0; i < texts.size(); ++i) {
            EXPECT_EQ(found[i].first, texts[i].first);
            EXPECT_NEAR(found[i].second.Center().x, texts[i].second, 1.5);
            EXPECT_NEAR(found[i].second.Bottom(), shown.DrawnSize().height, 0.01);
        }
    }
    auto left = Shown("Ean8Symbology ValueDisplayStyle='LeftAligned'").Texts().front().second;
    auto right = Shown("Ean8Symbology ValueDisplayStyle='RightAligned'").Texts().front().second;
    EXPECT_NEAR(left.x, 10, 0.01);
    EXPECT_NEAR(right.Right(), 77, 0.01);
}

TEST_F(BarCodeDrawing, FollowsEverySetting) {
    Shown shown("Ean8Symbology");
    auto& symbology = static_cast<LinearBarCodeSymbology&>(*shown.symbology);
    auto pixelAt = [&](int x, int y) {
        shown.host.RunUntilIdle();
        return shown.host.Picture().PixelAt(x, y);
    };
    EXPECT_EQ(pixelAt(10, 10), Colors::Black);
    EXPECT_EQ(pixelAt(5, 10), Colors::White);
    symbology.SetForeground(Make<platform::SolidColorBrush>(platform::Color::FromRgb(0x0000FF)));
    symbology.SetBackground(Make<platform::SolidColorBrush>(platform::Color::FromRgb(0xFFFF00)));
    EXPECT_EQ(pixelAt(10, 10), platform::Color::FromRgb(0x0000FF));
    EXPECT_EQ(pixelAt(5, 10), platform::Color::FromRgb(0xFFFF00));
    symbology.SetHeight(100);
    EXPECT_EQ(pixelAt(10, 80), platform::Color::FromRgb(0x0000FF));
    symbology.SetQuietZoneThickness(platform::Thickness(12, 0, 12, 0));
    EXPECT_EQ(pixelAt(10, 80), platform::Color::FromRgb(0xFFFF00));
    double former = shown.Texts().front().second.height;
    symbology.SetFontSize(12);
    shown.host.RunUntilIdle();
    EXPECT_GT(shown.Texts().front().second.height, former);
    symbology.SetAreCharacterMarkersVisible(true);
    EXPECT_EQ(pixelAt(12, 98), platform::Color::FromRgb(0xFF0000));
}

TEST_F(BarCodeDrawing, PutsTheCodeOnPaperWithItsCaption) {
    platform::HeadlessHost host;
    platform::ViewContext::Scope scope(host.View());
    auto code = base::As<BarCode>(platform::Markup::Build("<BarCode xmlns='barcodes'/>"));
    host.SetContent(code);
    EXPECT_EQ(code->RenderSize(), Size(136, 64)) << "the place of a code to come";
    auto peer = code->GetOrCreateAutomationPeer();
    EXPECT_EQ(peer->GetName(), u"");

    code->SetSymbology(base::As<BarCodeSymbology>(platform::Markup::Build("<Ean8Symbology xmlns='barcodes'/>")));
    host.RunUntilIdle();
    double height = code->RenderSize().height;
    EXPECT_EQ(code->RenderSize().width, 87);
    EXPECT_EQ(peer->GetName(), u"1234567");
    EXPECT_EQ(peer->GetClassName(), u"BarCode");

    code->SetCaption(u"Shelf");
    host.RunUntilIdle();
    EXPECT_TRUE(code->HasCaption());
    platform::TextBlock caption(u"Shelf");
    caption.SetFontSize(11);
    caption.Measure({platform::Infinity, platform::Infinity});
    EXPECT_EQ(code->RenderSize().height, height + caption.DesiredSize().height + 7);

    code->Symbology()->SetValue(std::nullopt);
    host.RunUntilIdle();
    EXPECT_EQ(code->RenderSize(), Size()) << "paper without a code";
    code->SetCaption(u"");
    code->SetSymbology(nullptr);
    host.RunUntilIdle();
    EXPECT_FALSE(code->HasCaption());
    EXPECT_EQ(code->RenderSize(), Size(136, 64));
}

}  // namespace
}  // namespace veltramond::barcodes
