/*
 * Paints shadows from small prepared pictures. PaintShadow rounds the radii and asks FindPicture,
 * which keeps pictures by corner radius, blur and colour and has MakePicture draw and blur the
 * ones it lacks. The picture is then cut into nine parts: corners are copied, sides and middle
 * stretched. One picture thus serves rectangles of any size.
 */
#include "veltramond/platform/drawing/shadow.h"

#include "veltramond/platform/drawing/qt_values.h"

#include <QImage>
#include <QPainter>
#include <algorithm>
#include <cmath>
#include <vector>

namespace veltramond::platform {

namespace {

/// A small shadow whose middle row and column can be stretched to any size.
struct ShadowPicture {
    int cornerRadius;
    int blurRadius;
    Color color;
    QImage image;
    int edge;  // how far the corners reach into the picture
};

// Three passes of a running average come close to the soft edge of a real shadow.
void Blur(QImage& image, int radius) {
    // An odd window has a pixel in its middle. A blur of 8 gives 5, which reaches 2 to each side,
    // so three passes spread by 6 and never beyond the blur radius; that is why a margin of one
    // radius is enough.
    int window = 2 * (radius / 3) + 1;
    auto blurLine = [&](uchar* first, qsizetype step, int length) {
        // The averages overwrite the pixels, so the sums have to read from a copy.
        std::vector<uchar> line(static_cast<size_t>(length));
        for (int i = 0; i < length; ++i) line[static_cast<size_t>(i)] = first[i * step];
        int sum = 0;
        // The steps before 0 only fill the window. With a window of 5, i starts at -2, and at 0
        // the sum holds pixels 0 to 2. What lies outside the line counts as black, as the divisor
        // stays the same.
        for (int i = -window / 2; i < length; ++i) {
            int entering = i + window / 2;
            int leaving = entering - window;
            if (entering < length) sum += line[static_cast<size_t>(entering)];
            if (leaving >= 0) sum -= line[static_cast<size_t>(leaving)];
            if (i >= 0) first[i * step] = static_cast<uchar>(sum / window);
        }
    };
    for (int pass = 0; pass < 3; ++pass) {
        for (int y = 0; y < image.height(); ++y) blurLine(image.scanLine(y), 1, image.width());
        // One byte per pixel is assumed. Going down a column takes bytesPerLine, which may be more
        // than the width.
        for (int x = 0; x < image.width(); ++x) blurLine(image.bits() + x, image.bytesPerLine(), image.height());
    }
}

ShadowPicture MakePicture(int cornerRadius, int blurRadius, Color color) {
    // A corner takes the margin outside, the rounding, and the blur's reach inward. Radius 4 with
    // blur 8 gives 20, and a picture of 41 with a single row and column in the middle.
    int edge = cornerRadius + 2 * blurRadius;
    int size = 2 * edge + 1;
    QImage mask(size, size, QImage::Format_Grayscale8);
    mask.fill(0);
    QPainter painter(&mask);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(Qt::white);
    painter.drawRoundedRect(QRect(blurRadius, blurRadius, size - 2 * blurRadius, size - 2 * blurRadius), cornerRadius,
                            cornerRadius);
    // Ends the painting before Blur changes the same pixels directly.
    painter.end();
    Blur(mask, blurRadius);

    QImage image(size, size, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < size; ++y) {
        const uchar* strength = mask.constScanLine(y);
        auto* pixels = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < size; ++x) {
            pixels[x] = qPremultiply(qRgba(color.r, color.g, color.b, color.a * strength[x] / 255));
        }
    }
    return {cornerRadius, blurRadius, color, std::move(image), edge};
}

const ShadowPicture& FindPicture(int cornerRadius, int blurRadius, Color color) {
    static std::vector<ShadowPicture> pictures;
    auto found = std::ranges::find_if(pictures, [&](const ShadowPicture& picture) {
        return picture.cornerRadius == cornerRadius && picture.blurRadius == blurRadius && picture.color == color;
    });
    if (found != pictures.end()) return *found;
    constexpr size_t Capacity = 16;
    // The seventeenth different shadow throws out all the others. A reference returned earlier is
    // valid only until the next call, which may clear the vector or move its contents.
    if (pictures.size() == Capacity) pictures.clear();
    return pictures.emplace_back(MakePicture(cornerRadius, blurRadius, color));
}

}  // namespace

void PaintShadow(QPainter& painter, const Rect& rect, double cornerRadius, double blurRadius, Color color) {
    int blur = std::max(1, static_cast<int>(std::lround(blurRadius)));
    const auto& picture = FindPicture(static_cast<int>(std::lround(cornerRadius)), blur, color);
    // Grown by the same margin that the picture has around its shape, so that the shape lands on
    // the rectangle.
    QRect outer = ToQt(rect).toRect().adjusted(-blur, -blur, blur, blur);
    int size = picture.image.width();
    // Small shadows use only the outer part of each corner: with an edge of 20 and an outer width
    // of 30, 15 pixels from each side, and the middle column vanishes.
    int edgeX = std::min(picture.edge, outer.width() / 2);
    int edgeY = std::min(picture.edge, outer.height() / 2);

    // Corners as they are, everything between them stretched.
    const int fromX[] = {0, edgeX, size - edgeX, size};
    const int fromY[] = {0, edgeY, size - edgeY, size};
    // QRect's right and bottom are the last pixels inside, hence + 1 for the borders here and - 1
    // when a QRect is made from two of them.
    const int toX[] = {outer.left(), outer.left() + edgeX, outer.right() + 1 - edgeX, outer.right() + 1};
    const int toY[] = {outer.top(), outer.top() + edgeY, outer.bottom() + 1 - edgeY, outer.bottom() + 1};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            QRect target(QPoint(toX[column], toY[row]), QPoint(toX[column + 1] - 1, toY[row + 1] - 1));
            QRect source(QPoint(fromX[column], fromY[row]), QPoint(fromX[column + 1] - 1, fromY[row + 1] - 1));
            if (!target.isEmpty()) painter.drawImage(target, picture.image, source);
        }
    }
}

}  // namespace veltramond::platform
