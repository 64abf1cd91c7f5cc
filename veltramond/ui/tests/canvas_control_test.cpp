/*
 * Tests the canvas both shown in a headless window and drawn offscreen, for which most tests pass
 * true to its constructor. Listeners on Draw and CreateResources paint, count or record, and the
 * tests then compare pixels, counters and pointers. Once a canvas is in the host, changes to the
 * tree and requests to render take effect when RunUntilIdle runs, so that call stands between a
 * change and its check. Subscriptions are held in locals for as long as the listener is needed.
 */
#include "veltramond/ui/drawing/canvas_control.h"

#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/canvas_control.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/ui/drawing/canvas_draw_context.h"
#include "veltramond/ui/drawing/text_layout.h"
#include "veltramond/ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using platform::CanvasDevice;
using platform::CanvasRenderTarget;
using platform::HeadlessHost;

constexpr platform::Size PageSize = {320, 120};

/// Something of everything that an editor shows.
void DrawPage(CanvasDrawContext& context) {
    platform::Font font{.family = {u"DejaVu Sans Mono"}, .size = 13};
    context.FillRectangle({0, 0, PageSize.width, PageSize.height}, platform::Colors::White);
    context.FillRectangle({8, 20, 100, 17}, Color::FromRgb(0xADD6FF));
    // The Hebrew letters at the end bring a right-to-left run into a left-to-right line.
    auto layout = context.Canvas().CreateTextLayout(u"for (int i = 0; i < 10; ++i) \u05E9\u05DC\u05D5\u05DD", 1, font,
                                                    platform::Colors::Black);
    // The numbers are a start and a count: 0, 3 covers "for", 5, 3 covers "int", and 15, 6 covers
    // " i < 1" with its leading space.
    layout->SetForeground(0, 3, Color::FromRgb(0x0000C0));
    layout->SetFontWeight(5, 3, platform::FontWeight::Bold);
    layout->SetUnderline(15, 6, true);
    context.DrawText(layout->Lines()[0], {8, 20});
    context.DrawSquiggleLine({8, 20, 60, 20}, Color::FromRgb(0xE00000));
    context.DrawRectangle({8, 50, 90, 20}, platform::Colors::Gray, LineKind::Dash, 1);
    context.DrawRoundedRectangle({110, 50, 90, 20}, 4, platform::Colors::Gray, LineKind::Solid, 1);
    // The scale lasts as long as this variable, here to the end of the function; without a name it
    // would be undone at once. The text at (8, 52) lands at (12, 78), below the boxes.
    auto zoom = context.PushScaleTransform(1.5);
    context.DrawText(layout->Lines()[0], {8, 52});
}

void ExpectSamePicture(const platform::CanvasBitmap& actual, const platform::CanvasBitmap& expected, std::string_view what) {
    // The loops below go by the size of the actual picture, so a different size has to stop here.
    // ASSERT_EQ leaves only this function; the calling test goes on.
    ASSERT_EQ(actual.PixelWidth(), expected.PixelWidth());
    ASSERT_EQ(actual.PixelHeight(), expected.PixelHeight());
    int worst = 0;
    for (int y = 0; y < actual.PixelHeight(); ++y) {
        for (int x = 0; x < actual.PixelWidth(); ++x) {
            Color a = actual.PixelAt(x, y);
            Color b = expected.PixelAt(x, y);
            // Keeps the largest difference of any color channel in the whole picture. Alpha isn't
            // compared.
            worst = std::max({worst, std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
        }
    }
    // One step of rounding is allowed: 200 against 201 passes, 200 against 202 fails.
    EXPECT_LE(worst, 1) << what;
}

TEST(CanvasControl, DrawsTheSamePictureInAWindowOnAnImageAndOnAPage) {
    // A page of 300 dots per inch, where 96 make scale 1: 3.125, which turns 320 by 120 into 1000
    // by 375 pixels.
    constexpr double PageScale = 300.0 / 96;
    for (double scale : {1.0, 1.25, 2.0, PageScale}) {
        HeadlessHost host(PageSize, scale);
        auto shown = Make<CanvasControl>();
        auto draw = shown->Draw().Subscribe([](auto&, CanvasDrawContext& context) { DrawPage(context); });
        host.SetContent(shown);

        auto printed = Make<CanvasControl>(true);
        auto print = printed->Draw().Subscribe([](auto&, CanvasDrawContext& context) { DrawPage(context); });
        // No window lays this canvas out, so the test does it by hand before rendering.
        printed->Measure(PageSize);
        printed->Arrange(Rect({}, PageSize));
        // The resolution follows the scale, so that both pictures have equally many pixels: 1.25
        // gives 120 dots per inch and 400 by 150 pixels.
        CanvasRenderTarget page(PageSize, 96 * scale);
        {
            // The block ends the session before the page's pixels are read.
            auto session = page.CreateDrawingSession();
            printed->RenderOffscreen(session, *CanvasDevice::GetSharedDevice());
        }

        ExpectSamePicture(host.Picture(), page, "scale " + std::to_string(scale));
    }
}

TEST(CanvasControl, HasACoreCanvasOnlyInAWindow) {
    HeadlessHost host({100, 100});
    auto canvas = Make<CanvasControl>();
    auto first = Make<platform::StackPanel>();
    auto second = Make<platform::StackPanel>();
    auto root = Make<platform::StackPanel>();
    root->Children().Add(first);
    root->Children().Add(second);
    first->Children().Add(canvas);
    int resources = 0;
    auto subscription = canvas->CreateResources().Subscribe([&](auto&, auto) { ++resources; });
    canvas->SetHeight(20);
    // Outside a window the function isn't run, and the caller gets false, the default of its
    // result type.
    EXPECT_FALSE(canvas->ExecuteFunc([] { return true; }));

    host.SetContent(root);
    ASSERT_EQ(canvas->Children().Count(), 1);
    auto core = canvas->Children()[0];
    EXPECT_EQ(resources, 1);
    EXPECT_TRUE(canvas->ExecuteFunc([] { return true; }));

    // The canvas leaves one panel and enters another before the host runs again. Such a move has
    // to keep the core canvas and its resources.
    first->Children().Clear();
    second->Children().Add(canvas);
    host.RunUntilIdle();
    ASSERT_EQ(canvas->Children().Count(), 1);
    EXPECT_EQ(canvas->Children()[0], core);
    EXPECT_EQ(resources, 1);

    second->Children().Clear();
    // This time the host runs while the canvas is out of the tree, so the core canvas goes. Coming
    // back needs a new one, and resources are created a second time.
    host.RunUntilIdle();
    EXPECT_EQ(canvas->Children().Count(), 0);
    EXPECT_FALSE(canvas->ExecuteFunc([] { return true; }));
    second->Children().Add(canvas);
    host.RunUntilIdle();
    EXPECT_EQ(resources, 2);

    auto printed = Make<CanvasControl>(true);
    // Made for offscreen drawing, a canvas gets no core canvas even inside a window.
    second->Children().Add(printed);
    host.RunUntilIdle();
    EXPECT_EQ(printed->Children().Count(), 0);
}

TEST(CanvasControl, DrawsTextInAGradient) {
    HeadlessHost host(PageSize);
    auto gradient = Make<platform::LinearGradientBrush>();
    // Ends at the right edge at the same height, so color changes only from left to right.
    gradient->SetEndPoint({1, 0});
    gradient->GradientStops().Add(Make<platform::GradientStop>(Color::FromRgb(0xFF0000), 0));
    gradient->GradientStops().Add(Make<platform::GradientStop>(Color::FromRgb(0x0000FF), 1));
    auto canvas = Make<CanvasControl>();
    auto draw = canvas->Draw().Subscribe([&](auto&, CanvasDrawContext& context) {
        platform::Font font{.family = {u"DejaVu Sans Mono"}, .size = 26};
        context.FillRectangle({0, 0, PageSize.width, PageSize.height}, platform::Colors::White);
        context.DrawText(canvas->CreateTextLayout(u"MMMMMMMMMM", 0, font, gradient)->Lines()[0], {0, 0});
    });
    host.SetContent(canvas);
    auto darkness = [&](int left, int right) {
        std::pair<int, int> redAndBlue;
        for (int x = left; x < right; ++x) {
            for (int y = 0; y < 32; ++y) {
                Color color = host.Picture().PixelAt(x, y);
                // White adds nothing to either sum, as its channels are equal. A pixel of pure red
                // adds 255 to the first and 0 to the second; a half-covered one, (255, 128, 128),
                // adds 127 and 0.
                redAndBlue.first += color.r - color.g;
                redAndBlue.second += color.b - color.g;
            }
        }
        return redAndBlue;
    };
    auto [startRed, startBlue] = darkness(0, 32);
    auto [endRed, endBlue] = darkness(128, 160);
    // The other color can't be expected to be absent, because the blend starts at once: a tenth of
    // the way along, it is about 230 red and 26 blue. Hence a ratio.
    EXPECT_GT(startRed, 4 * startBlue);
    EXPECT_GT(endBlue, 4 * endRed);
}

TEST(CanvasControl, NamesWhatResourcesAreMadeFor) {
    HeadlessHost host({100, 100});
    auto canvas = Make<CanvasControl>();
    std::vector<platform::ICanvasResourceCreator*> creators;
    auto resources =
        canvas->CreateResources().Subscribe([&](auto&, auto) { creators.push_back(&canvas->ResourceCreator()); });
    auto draw = canvas->Draw().Subscribe([&](auto&, auto&) { creators.push_back(&canvas->ResourceCreator()); });
    host.SetContent(canvas);
    // Two classes have this name: the bare one is the control under test, the platform's is the
    // core canvas inside it.
    auto* core = dynamic_cast<platform::CanvasControl*>(canvas->Children()[0].get());
    platform::ICanvasResourceCreator* device = CanvasDevice::GetSharedDevice().get();
    EXPECT_EQ(&canvas->ResourceCreator(), device);

    auto printer = Make<CanvasDevice>();
    CanvasRenderTarget page({10, 10});
    auto session = page.CreateDrawingSession();
    canvas->RenderOffscreen(session, *printer);
    // The window's pass asks for resources and then draws, both for the core canvas. Rendering for
    // another device raises both events again, now for the printer. Outside these events the
    // shared device is the answer.
    EXPECT_EQ(creators, (std::vector<platform::ICanvasResourceCreator*>{core, core, printer.get(), printer.get()}));
    EXPECT_EQ(&canvas->ResourceCreator(), device);
}

TEST(CanvasControl, KeepsItsBrushesUntilTheDeviceChanges) {
    HeadlessHost host({100, 100});
    auto canvas = Make<CanvasControl>();
    host.SetContent(canvas);
    auto brush = canvas->GetSolidColorBrush(platform::Colors::Gray);
    canvas->InvalidateRender();
    host.RunUntilIdle();
    EXPECT_EQ(canvas->GetSolidColorBrush(platform::Colors::Gray), brush);
    // The pen for squiggles takes its brush from the same store.
    EXPECT_EQ(canvas->GetSquiggleLinePen(platform::Colors::Gray).brush, brush);

    platform::CanvasControl::ReplaceDevice();
    // The new device is noticed when the canvas renders, so a render has to come before the check.
    canvas->InvalidateRender();
    host.RunUntilIdle();
    EXPECT_NE(canvas->GetSolidColorBrush(platform::Colors::Gray), brush);
}

TEST(CanvasControl, LogsALayoutThatFails) {
    HeadlessHost host({100, 100});
    auto canvas = Make<CanvasControl>();
    host.SetContent(canvas);
    std::vector<std::u16string> log;
    // Listens only after the canvas is shown, so the log holds just what the failing call writes.
    base::LogListener listener([&](const std::u16string& line) { log.push_back(line); });
    // The exception stops inside ExecuteFunc: the caller sees 0, the default for int, and the
    // message goes to the log.
    EXPECT_EQ(canvas->ExecuteFunc([]() -> int { throw base::InvalidOperationException(u"No line fits."); }), 0);
    ASSERT_EQ(log.size(), 1u);
    EXPECT_NE(log[0].find(u"No line fits."), std::u16string::npos);
}

TEST(CanvasControl, GivesItsListenersTheContextOfItsClass) {
    class RicherContext : public CanvasDrawContext {
    public:
        using CanvasDrawContext::CanvasDrawContext;
        int made = 0;
    };
    class RicherCanvas : public CanvasControl {
    public:
        using CanvasControl::CanvasControl;
        int made = 0;

    protected:
        std::unique_ptr<CanvasDrawContext> CreateDrawContext(platform::DrawingSession& renderer,
                                                             const Rect& bounds) override {
            // Counts the contexts, to show below that none is made while Draw has no listener.
            ++made;
            return std::make_unique<RicherContext>(*this, renderer, bounds);
        }
    };
    auto canvas = Make<RicherCanvas>(true);
    CanvasRenderTarget page({10, 10});
    auto session = page.CreateDrawingSession();
    canvas->RenderOffscreen(session, *CanvasDevice::GetSharedDevice());
    EXPECT_EQ(canvas->made, 0) << "nobody listens";
    bool isRicher = false;
    auto draw = canvas->Draw().Subscribe(
        [&](auto&, CanvasDrawContext& context) { isRicher = dynamic_cast<RicherContext*>(&context) != nullptr; });
    canvas->RenderOffscreen(session, *CanvasDevice::GetSharedDevice());
    EXPECT_TRUE(isRicher);
}

}  // namespace
}  // namespace veltramond::ui
