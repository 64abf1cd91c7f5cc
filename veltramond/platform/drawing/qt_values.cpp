/*
 * Converts colours, geometry and text between this program's types and Qt's, without any state.
 */
#include "veltramond/platform/drawing/qt_values.h"

#include <QColor>
#include <QRectF>
#include <QString>
#include <QTransform>

namespace veltramond::platform {

QColor ToQt(Color color) {
    return QColor(color.r, color.g, color.b, color.a);
}

QPointF ToQt(Point point) {
    return {point.x, point.y};
}

QRectF ToQt(const Rect& rect) {
    // Empty has an infinite place and size, which Qt's integer rounding could not take.
    return rect.IsEmpty() ? QRectF() : QRectF(rect.x, rect.y, rect.width, rect.height);
}

QTransform ToQt(const Matrix3x2& matrix) {
    return {matrix.m11, matrix.m12, matrix.m21, matrix.m22, matrix.m31, matrix.m32};
}

QString ToQt(std::u16string_view text) {
    return QString::fromUtf16(text.data(), static_cast<qsizetype>(text.size()));
}

Point FromQt(const QPointF& point) {
    return {point.x(), point.y()};
}

Rect FromQt(const QRectF& rect) {
    // Qt allows negative sizes, but Rect throws on them: x = 10 with width = -4 becomes x = 6 with
    // width = 4.
    QRectF upright = rect.normalized();
    return {upright.x(), upright.y(), upright.width(), upright.height()};
}

std::u16string FromQt(const QString& text) {
    return text.toStdU16String();
}

}  // namespace veltramond::platform
