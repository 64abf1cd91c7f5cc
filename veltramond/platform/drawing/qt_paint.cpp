#include "veltramond/platform/drawing/qt_paint.h"

#include "veltramond/platform/drawing/image_source.h"
#include "veltramond/platform/drawing/qt_values.h"

#include <QBrush>
#include <QLinearGradient>
#include <QPen>
#include <algorithm>

namespace veltramond::platform {

namespace {

// Where a stop does not lie behind its predecessor, Qt would keep only one of them.
QGradientStops StopsOf(const GradientStopCollection& stops, double opacity) {
    QGradientStops result;
    double former = -1;
    for (const auto& stop : stops) {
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
    if (auto* gradient = dynamic_cast<const LinearGradientBrush*>(paint.brush)) {
        auto place = [&](Point fraction) {
            return QPointF(bounds.x + fraction.x * bounds.width, bounds.y + fraction.y * bounds.height);
        };
        QLinearGradient result(place(gradient->StartPoint()), place(gradient->EndPoint()));
        result.setStops(StopsOf(gradient->GradientStops(), gradient->Opacity()));
        return result;
    }
    if (auto* picture = dynamic_cast<const ImageBrush*>(paint.brush)) {
        auto image = picture->ImageSource()->ToBitmap();
        QBrush result(image->Image());
        result.setTransform(QTransform(96 / image->Dpi(), 0, 0, 96 / image->Dpi(), bounds.x, bounds.y));
        return result;
    }
    return ToQt(paint.color);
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
    if (style.miterLimit >= 1) pen.setMiterLimit(style.miterLimit / 2);
    if (style.dashStyle != DashStyle::Solid) {
        auto dashes = DashesOf(style.dashStyle);
        pen.setDashPattern(QList<qreal>(dashes.begin(), dashes.end()));
        pen.setCapStyle(Qt::FlatCap);
    }
    return pen;
}

}  // namespace veltramond::platform
