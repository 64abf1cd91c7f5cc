/*
 * Wraps a QImage together with a DPI, either read from a file's bytes or made transparent for
 * drawing. Sizes are in device-independent pixels, PixelAt and the pixel counts in real ones, and
 * DPI / 96 leads from the first to the second. A render target hands that factor to its drawing
 * session.
 */
#include "veltramond/platform/drawing/canvas_bitmap.h"

#include "veltramond/platform/drawing/drawing_session.h"

#include <QImage>
#include <algorithm>
#include <cmath>

namespace veltramond::platform {

Ref<CanvasBitmap> CanvasBitmap::Load(std::span<const std::byte> file) {
    QImage image = QImage::fromData(reinterpret_cast<const uchar*>(file.data()), static_cast<int>(file.size()));
    if (image.isNull()) return nullptr;
    image.convertTo(QImage::Format_ARGB32_Premultiplied);
    return Make<CanvasBitmap>(image, 96);
}

CanvasBitmap::CanvasBitmap(const QImage& image, double dpi) : image(std::make_unique<QImage>(image)), dpi(dpi) {}
CanvasBitmap::~CanvasBitmap() = default;

Size CanvasBitmap::Size() const {
    // 200 pixels at 192 DPI are 100 wide.
    return {PixelWidth() * 96 / dpi, PixelHeight() * 96 / dpi};
}

int CanvasBitmap::PixelWidth() const {
    return image->width();
}

int CanvasBitmap::PixelHeight() const {
    return image->height();
}

Color CanvasBitmap::PixelAt(int x, int y) const {
    // The place must lie inside the picture.
    return Color::FromArgb(image->pixel(x, y));
}

bool CanvasBitmap::Save(const std::string& path) const {
    return image->save(QString::fromStdString(path), "PNG");
}

static QImage MakeTransparent(Size size, double dpi) {
    // Rounds up so that nothing is cut off, but lets tiny errors of calculation pass: at 96 DPI,
    // 10.5 gives 11 and 10.0000001 gives 10. At least one pixel, because a QImage without size is
    // null.
    auto pixels = [&](double length) { return std::max(1, static_cast<int>(std::ceil(length * dpi / 96 - 1e-6))); };
    QImage image(pixels(size.width), pixels(size.height), QImage::Format_ARGB32_Premultiplied);
    if (image.isNull())
        throw base::ArgumentOutOfRangeException(u"size", u"There is not enough memory for such a large picture.");
    image.fill(Qt::transparent);
    return image;
}

CanvasRenderTarget::CanvasRenderTarget(platform::Size size, double dpi) : CanvasBitmap(MakeTransparent(size, dpi), dpi) {}

DrawingSession CanvasRenderTarget::CreateDrawingSession(std::span<const Rect> areas) {
    return DrawingSession(*image, Dpi() / 96, areas);
}

}  // namespace veltramond::platform
