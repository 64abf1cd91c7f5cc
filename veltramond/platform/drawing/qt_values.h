#pragma once

#include "veltramond/platform/drawing/color.h"
#include "veltramond/platform/drawing/matrix.h"

#include <string>
#include <string_view>

class QColor;
class QPointF;
class QRectF;
class QString;
class QTransform;

namespace veltramond::platform {

// For source files that talk to Qt.
QColor ToQt(Color color);
QPointF ToQt(Point point);
/// An empty rectangle becomes one without a size.
QRectF ToQt(const Rect& rect);
QTransform ToQt(const Matrix3x2& matrix);
QString ToQt(std::u16string_view text);

Point FromQt(const QPointF& point);
Rect FromQt(const QRectF& rect);
std::u16string FromQt(const QString& text);

}  // namespace veltramond::platform
