/*
 * Turns brushes and strokes into Qt's own and fills areas with them. Fill first asks NeedsFill:
 * plain colours and most gradients go straight through MakeBrush, while image brushes, and
 * transparent gradients on PDF, are painted as pictures. PictureOf makes such a picture of a
 * gradient by calling MakeBrush again for a small image. Pens are built separately by MakePen,
 * from a brush that the caller supplies.
 */
#include "veltramond/platform/drawing/qt_paint.h"

#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/platform/drawing/qt_values.h"

#include <QBrush>
#include <QImage>
#include <QLinearGradient>
#include <QPaintEngine>
#include <QPainter>
#include <QPainterPath>
#include <QPen>
#include <algorithm>
#include <cmath>

namespace veltramond::platform {

namespace {

// Where a stop does not lie behind its predecessor, Qt would keep only one of them.
QGradientStops StopsOf(const GradientStopCollection& stops, double opacity) {
    QGradientStops result;
    double former = -1;
    for (const auto& stop : stops) {
        // The second of two stops at 0.5 moves to 0.500001, which keeps a hard edge between their
        // colours. A stop that lies before its predecessor is moved behind it in the same way.
        double offset = std::clamp(std::max(stop->Offset(), former + 1e-6), 0.0, 1.0);
        QColor color = ToQt(stop->Color());
        color.setAlphaF(color.alphaF() * static_cast<float>(std::clamp(opacity, 0.0, 1.0)));
        result.append({offset, color});
        former = offset;
    }
    return result;
}

Qt::PenCapStyle CapOf(PenLineCap cap) {
    switch (cap) {
        case PenLineCap::Square:
            return Qt::SquareCap;
        case PenLineCap::Round:
            return Qt::RoundCap;
        default:
            return Qt::FlatCap;
    }
}

Qt::PenJoinStyle JoinOf(PenLineJoin join) {
    switch (join) {
        case PenLineJoin::Bevel:
            return Qt::BevelJoin;
        case PenLineJoin::Round:
            return Qt::RoundJoin;
        default:
            return Qt::MiterJoin;
    }
}

}  // namespace

QBrush MakeBrush(const Paint& paint, const Rect& bounds) {
    // The cast gives null for a missing brush as well as for another kind, and then the plain
    // colour is used. That includes image brushes, so ask NeedsFill first.
    if (auto* gradient = dynamic_cast<const LinearGradientBrush*>(paint.brush)) {
        auto place = [&](Point fraction) {
            // Start and end points are fractions of the bounds: with x = 10 and width = 200, 0.5
            // lies at 110.
            return QPointF(bounds.x + fraction.x * bounds.width, bounds.y + fraction.y * bounds.height);
        };
        QLinearGradient result(place(gradient->StartPoint()), place(gradient->EndPoint()));
        result.setStops(StopsOf(gradient->GradientStops(), gradient->Opacity()));
        return result;
    }
    return ToQt(paint.color);
}

bool IsPaper(const QPainter& painter) {
    // A painter that isn't active has no engine, and doesn't count as paper.
    auto* engine = painter.paintEngine();
    return engine && engine->type() == QPaintEngine::Pdf;
}

static bool IsTransparent(const LinearGradientBrush& gradient) {
    return gradient.Opacity() < 1 ||
           std::ranges::any_of(gradient.GradientStops(), [](const auto& stop) { return stop->Color().a < 255; });
}

bool NeedsFill(const QPainter& painter, const Paint& paint) {
    auto* gradient = dynamic_cast<const LinearGradientBrush*>(paint.brush);
    return dynamic_cast<const ImageBrush*>(paint.brush) || (gradient && IsPaper(painter) && IsTransparent(*gradient));
}

/// A gradient as a picture of the same shape. Where colours change slowly, few pixels are enough.
static QImage PictureOf(const Paint& paint, const Rect& bounds) {
    constexpr double Enough = 512;
    // The longer side is limited to 512 pixels and the shape kept: 1024 by 100 becomes 512 by 50.
    // Smaller bounds are not enlarged.
    double share = std::min(1.0, Enough / std::max(bounds.width, bounds.height));
    // A very thin shape would round to 0 pixels, and an image without pixels can't be painted on.
    QSize size(std::max(1, static_cast<int>(std::round(bounds.width * share))),
               std::max(1, static_cast<int>(std::round(bounds.height * share))));
    QImage image(size, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    // The gradient is stretched over the small image here, not over the original bounds; drawing
    // the image into those bounds later restores its size.
    painter.fillRect(image.rect(), MakeBrush(paint, Rect(0, 0, size.width(), size.height())));
    return image;
}

void Fill(QPainter& painter, const QPainterPath& area, const Paint& paint, const Rect& bounds, double unit) {
    if (!NeedsFill(painter, paint)) return painter.fillPath(area, MakeBrush(paint, bounds));
    auto* picture = dynamic_cast<const ImageBrush*>(paint.brush);
    auto bitmap = picture && picture->ImageSource() ? picture->ImageSource()->ToBitmap() : nullptr;
    // An image brush without a bitmap paints nothing, not even the plain colour.
    if (picture && !bitmap) return;
    QImage image = bitmap ? bitmap->Image() : PictureOf(paint, bounds);
    // The length of one bitmap pixel in the painter's coordinates: with a unit of 1.5 and 192 dpi
    // it is 0.75, so 200 pixels cover 150. A gradient's picture fills the bounds instead and needs
    // no such length.
    double length = bitmap ? unit * 96 / bitmap->Dpi() : 0;
    QRectF place = bitmap ? QRectF(bounds.x, bounds.y, image.width() * length, image.height() * length) : ToQt(bounds);

    painter.save();
    // Only for image brushes: a gradient's picture already has the opacity in its stops, and it
    // would count twice.
    if (picture) painter.setOpacity(std::clamp(picture->Opacity(), 0.0, 1.0));
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    if (IsPaper(painter)) {
        painter.setClipPath(area, Qt::IntersectClip);
        painter.drawImage(place, image);
    } else {
        // Unlike a clip, this has smooth edges.
        QPainterPath covered;
        // A brush made from an image repeats it without end, so the area is cut down to the one
        // copy that belongs here. Only image brushes come this way, as gradients need a picture on
        // paper alone.
        covered.addRect(place);
        QBrush brush(image);
        brush.setTransform(QTransform(length, 0, 0, length, bounds.x, bounds.y));
        painter.fillPath(area.intersected(covered), brush);
    }
    painter.restore();
}

std::vector<int> DashesOf(DashStyle style) {
    switch (style) {
        case DashStyle::Dash:
            return {3, 1};
        case DashStyle::Dot:
            return {1, 1};
        case DashStyle::DashDot:
            return {3, 1, 1, 1};
        default:
            return {};
    }
}

QPen MakePen(const QBrush& brush, double thickness, const StrokeStyle& style) {
    QPen pen(brush, thickness, Qt::SolidLine, CapOf(style.lineCap), JoinOf(style.lineJoin));
    // A limit of 10 reaches Qt as 5. Below 1, Qt's default stays.
    if (style.miterLimit >= 1) pen.setMiterLimit(style.miterLimit / 2);
    if (style.dashStyle != DashStyle::Solid) {
        auto dashes = DashesOf(style.dashStyle);
        pen.setDashPattern(QList<qreal>(dashes.begin(), dashes.end()));
        // Qt puts a cap on every dash. Square or round ones would reach half a thickness into the
        // gap from both sides and close a gap of 1.
        pen.setCapStyle(Qt::FlatCap);
    }
    return pen;
}

}  // namespace veltramond::platform
