/*
 * Checks pictures on two ways to the screen: as an element laid out in a headless window, and as a
 * brush that fills rectangles of a render target. The results are read back as layout sizes and
 * single pixels.
 */
#include "veltramond/platform/elements/image.h"

#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

TEST(Image, ShowsAFileInItsOwnSize) {
    const char16_t* address = u"ms-appx:///platform/cursors/reverse_arrow.png";
    auto source = BitmapImage::FromAddress(address);
    // Asking twice for one address must yield the same object, not just an equal picture.
    EXPECT_EQ(BitmapImage::FromAddress(address), source);
    EXPECT_EQ(source->Size(), Size(32, 32));

    HeadlessHost host({100, 60});
    auto image = Make<Image>();
    image->SetSource(source);
    host.SetContent(image);
    EXPECT_EQ(image->RenderSize(), Size(32, 32));
    // The picture is centred: (100 - 32) / 2 = 34 and (60 - 32) / 2 = 14.
    EXPECT_EQ(image->TransformToVisual(nullptr).Transform({}), Point(34, 14));
    EXPECT_NE(host.Picture().PixelAt(34 + 16, 14 + 14), Colors::White) << "the arrow's outline";

    for (const char16_t* missing : {u"ms-appx:///platform/nothing.png", u"nonsense", u""}) {
        image->SetSource(BitmapImage::FromAddress(missing));
        // Layout has to run before the size is read, or the previous picture's size could still
        // stand.
        host.RunUntilIdle();
        EXPECT_EQ(image->RenderSize(), Size(0, 0));
    }
}

TEST(ImageBrush, StartsAtTheCornerOfWhatItPaints) {
    auto pixels = Make<CanvasRenderTarget>(Size(4, 4));
    pixels->CreateDrawingSession().FillRectangle({0, 0, 2, 4}, Colors::Black);
    auto brush = Make<ImageBrush>();
    brush->SetImageSource(Make<BitmapImage>(pixels));

    auto target = Make<CanvasRenderTarget>(Size(20, 20));
    target->CreateDrawingSession().FillRectangle({5, 5, 4, 4}, brush);
    // Only the left half of the picture is black. Its column 0 lands on x = 5 and its clear column
    // 2 on x = 7, so the picture starts at the rectangle's corner and not at the target's.
    EXPECT_EQ(target->PixelAt(5, 5), Colors::Black);
    EXPECT_EQ(target->PixelAt(7, 5).a, 0);
}

TEST(ImageBrush, PaintsItsPictureOnceAndAsStrongAsItIs) {
    auto pixels = Make<CanvasRenderTarget>(Size(4, 4));
    pixels->CreateDrawingSession().FillRectangle({0, 0, 4, 4}, Colors::Black);
    auto brush = Make<ImageBrush>();
    brush->SetImageSource(Make<BitmapImage>(pixels));
    brush->SetOpacity(0.5);
    auto target = Make<CanvasRenderTarget>(Size(20, 20), 192);
    target->CreateDrawingSession().FillRectangle({0, 0, 10, 10}, brush);
    // At 192 dpi a unit is two pixels, so the picture covers 8 of the 20 filled pixels each way: 7
    // is inside, 9 is outside. Half of 255 gives the alpha of about 127.
    EXPECT_NEAR(target->PixelAt(7, 7).a, 127, 1);
    EXPECT_EQ(target->PixelAt(9, 9).a, 0);
}

}  // namespace
}  // namespace veltramond::platform
