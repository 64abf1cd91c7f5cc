/*
 * Draws rectangles, lines, paths, borders, images and text with QPainter, putting upright edges on
 * whole device pixels. A DrawingSession passes calls in units of drawing to its SessionPainter,
 * which keeps the transform, the clip and a stack of surfaces. Output goes to the topmost surface:
 * the device, or the picture of a layer that fades, which PopLayer lays onto the surface below.
 * Active layers hold a plain pointer to the SessionPainter and have to end in reverse order,
 * before the session does. Clips are kept in device pixels, so a later SetTransform doesn't move
 * them.
 */
#include "veltramond/platform/drawing/drawing_session.h"

#include "veltramond/platform/drawing/border_shape.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/canvas_text_layout.h"
#include "veltramond/platform/drawing/long_lines.h"
#include "veltramond/platform/drawing/pixel_snapping.h"
#include "veltramond/platform/drawing/qt_paint.h"
#include "veltramond/platform/drawing/qt_values.h"
#include "veltramond/platform/drawing/shadow.h"
#include "veltramond/platform/drawing/text_painter.h"

#include <QImage>
#include <QPainter>
#include <QPainterPath>
#include <QRegion>
#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>
#include <vector>

namespace veltramond::platform {

namespace {

// Further out nothing is ever seen; it keeps infinite rectangles within the range of integers.
constexpr double FarAway = 1 << 24;

// Halves go up, below zero too: 2.5 becomes 3 and -2.5 becomes -2. So shapes keep their size when
// they move across zero by whole pixels. Infinity becomes 16777216, which still fits an int.
int ToPixel(double position) {
    return static_cast<int>(std::floor(std::clamp(position, -FarAway, FarAway) + 0.5));
}

}  // namespace

/// The painter behind a session. Its own coordinates are device pixels; shapes that are not upright go through the
/// transform.
class SessionPainter {
public:
    // No areas means the whole device. Areas are in units before any transform and are widened to
    // whole pixels, so that pixels they only touch are painted too: at scale 1.5, 1 to 3 is 1.5 to
    // 4.5 and covers pixels 1 to 4. The first surface has to be there before ApplyClip, which sets
    // up the painter on top.
    SessionPainter(QPaintDevice& device, double scale, std::span<const Rect> areas) : scale(scale) {
        surfaces.push_back({std::make_unique<QPainter>(&device), nullptr, {}, 1});
        if (device.devType() == QInternal::Image) image = static_cast<QImage*>(&device);
        clip.region = QRect(0, 0, device.width(), device.height());
        if (!areas.empty()) {
            QRegion visible;
            for (const Rect& area : areas) visible += Cover(Matrix3x2::Scale(scale, scale).TransformBounds(area));
            clip.region &= visible;
        }
        SetTransform({});
        ApplyClip();
    }

    QPainter& Target() { return *surfaces.back().painter; }
    const Matrix3x2& ToDevice() const { return toDevice; }
    QRect VisiblePixels() const { return reached.boundingRect(); }
    void LeaveOut(std::span<const Rect> areas) {
        // Replaces what was left out before. The session's transform plays no part, only the
        // scale. Edges are rounded here and not widened, and the corner given to QRect is the last
        // pixel inside, hence the - 1: 10 to 20 leaves out pixels 10 to 19.
        leftOut = {};
        for (const Rect& area : areas) {
            Rect exact = Matrix3x2::Scale(scale, scale).TransformBounds(area);
            leftOut += QRect(QPoint(ToPixel(exact.x), ToPixel(exact.y)),
                             QPoint(ToPixel(exact.Right()) - 1, ToPixel(exact.Bottom()) - 1));
        }
        ApplyClip();
    }
    /// What Target() paints on, for whoever can do without it. None for printers, and where curves cut.
    std::optional<PixelSurface> Pixels() {
        QImage* pixels = surfaces.back().picture ? surfaces.back().picture.get() : image;
        if (!pixels || !clip.paths.empty()) return std::nullopt;
        if (pixels->format() != QImage::Format_RGB32 && pixels->format() != QImage::Format_ARGB32_Premultiplied) {
            return std::nullopt;
        }
        std::vector<PixelSurface::Area> areas;
        for (const QRect& area : reached) areas.push_back({area.left(), area.top(), area.right() + 1, area.bottom() + 1});
        // Pixel (0, 0) of a layer's picture is the device pixel at origin, so callers go on
        // counting in device pixels.
        QPoint origin = surfaces.back().origin;
        return PixelSurface(reinterpret_cast<uint32_t*>(pixels->bits()), static_cast<int>(pixels->bytesPerLine() / 4),
                            origin.x(), origin.y(), std::move(areas));
    }
    /// A part of the image that the session draws on, and what can be seen of it. Null where it has to be drawn apart.
    QImage Part(const Rect& part, std::vector<Rect>& visibleAreas) {
        // Only the plain image will do: writing to its pixels would pass by a fading layer or a
        // curved clip.
        if (!image || image->depth() != 32 || surfaces.size() > 1 || !clip.paths.empty()) return {};
        // The new session is told just the scale, so the transform may move things but do no more.
        if (!IsUnturned() || toDevice.m11 != scale || toDevice.m22 != scale) return {};
        Rect exact = toDevice.TransformBounds(part);
        QRect pixels = Snap(part);
        // The part has to begin on a whole pixel: at scale 1.5, x = 2 is pixel 3, but x = 1 is 1.5
        // and gives null.
        if (exact.x != pixels.x() || exact.y != pixels.y() || !image->rect().contains(pixels)) return {};
        for (const QRect& area : reached& pixels) {
            Rect visible = FromQt(QRectF(area.translated(-pixels.topLeft())));
            // Back to units and counted from the part's corner, since the session that gets them
            // multiplies by the scale again.
            visibleAreas.emplace_back(visible.x / scale, visible.y / scale, visible.width / scale, visible.height / scale);
        }
        // This QImage wraps the image's own memory without a copy, so what is drawn on it is there
        // at once, and it must not outlive the image.
        uchar* start = image->bits() + pixels.y() * image->bytesPerLine() + pixels.x() * 4;
        return {start, pixels.width(), pixels.height(), image->bytesPerLine(), image->format()};
    }
    TextPainter Text(const Paint& defaultPaint) {
        return {Target(), Pixels(), toDevice, FromQt(QRectF(VisiblePixels())), defaultPaint};
    }

    void SetTransform(const Matrix3x2& value) {
        // The drawing's transform comes first, the device's scale after it: a move by 10 at scale
        // 2 is 20 pixels. Setting the transform field alone would leave toDevice behind.
        transform = value;
        toDevice = value * Matrix3x2::Scale(scale, scale);
    }

    /// Whether upright rectangles stay upright.
    bool IsUpright() const { return (toDevice.m12 == 0 && toDevice.m21 == 0) || (toDevice.m11 == 0 && toDevice.m22 == 0); }
    /// Whether things are only moved and scaled.
    bool IsUnturned() const { return toDevice.m12 == 0 && toDevice.m21 == 0 && toDevice.m11 > 0 && toDevice.m22 > 0; }
    /// Device pixels per unit of drawing.
    double SizeFactor() const { return std::sqrt(std::abs(toDevice.m11 * toDevice.m22 - toDevice.m12 * toDevice.m21)); }
    /// The whole pixels for a rectangle; at least one wherever it has any extent.
    QRect Snap(const Rect& rect) const {
        // Rounds the edges, not the width, so rectangles that touch share an edge with neither gap
        // nor overlap. At scale 1.5, 1 to 2 becomes pixels 2 to 3, and 2 to 3 becomes 3 to 5.
        if (rect.IsEmpty()) return {};
        Rect exact = toDevice.TransformBounds(rect);
        int left = ToPixel(exact.x);
        int top = ToPixel(exact.y);
        int right = ToPixel(exact.Right());
        int bottom = ToPixel(exact.Bottom());
        // 10.1 to 10.3 has both edges at 10 and would vanish; it gets pixel 10.
        if (right == left && exact.width > 0) right = left + 1;
        if (bottom == top && exact.height > 0) bottom = top + 1;
        return {left, top, right - left, bottom - top};
    }
    /// A thickness as whole pixels; at least one if there is any. What is one pixel wide at scale 1 is two wide at scale 2,
    /// whatever it would have liked to be.
    int Thicken(double thickness) const {
        if (thickness <= 0) return 0;
        // Rounds once as if at scale 1 and once at the real scale: 1.4 at scale 2 gives 1 pixel,
        // doubled to 2, and 2.8, rounded to 3. The smaller one, 2, is taken.
        double size = SizeFactor();
        int atScaleOne = std::max(1, ToPixel(thickness * size / scale));
        return std::max(1, std::min(ToPixel(thickness * size), ToPixel(atScaleOne * scale)));
    }

    BorderShape Snap(const BorderShape& shape) const {
        // Radii are scaled but not rounded. Left stays left and top stays top, so this fits only
        // while nothing is turned or mirrored.
        double size = SizeFactor();
        const auto& [left, top, right, bottom] = shape.thickness;
        const auto& radius = shape.radius;
        return {FromQt(QRectF(Snap(shape.bounds))), Thickness(Thicken(left), Thicken(top), Thicken(right), Thicken(bottom)),
                CornerRadius(radius.topLeft * size, radius.topRight * size, radius.bottomRight * size,
                             radius.bottomLeft * size)};
    }

    void FillPixels(const QRect& pixels, const Paint& paint) {
        if (!paint.brush) {
            if (paint.color.a == 0 || !pixels.isValid()) return;
            constexpr int64_t Large = 1 << 16;
            // Big opaque areas take a shorter way: 300 by 300 is 90000 pixels and qualifies, 256
            // by 256 does not. Where Pixels has nothing to offer, it goes on to fillRect.
            if (paint.color.a == 255 && int64_t{pixels.width()} * pixels.height() > Large) {
                if (auto surface = Pixels()) {
                    surface->Fill({pixels.left(), pixels.top(), pixels.right() + 1, pixels.bottom() + 1}, paint.color);
                    return;
                }
            }
            // Whole pixels have no edges to smooth, and looking for some takes Qt most of the time.
            Target().setRenderHint(QPainter::Antialiasing, false);
            Target().fillRect(pixels, ToQt(paint.color));
            Target().setRenderHint(QPainter::Antialiasing);
        } else {
            QPainterPath area;
            area.addRect(pixels);
            Fill(Target(), area, paint, FromQt(QRectF(pixels)), SizeFactor());
        }
    }
    void FillFrame(const QRect& outer, const QRect& inner, const Paint& paint) {
        if (!paint.IsVisible()) return;
        // Where the sides meet there is no hole, and the whole is filled. A region consists of
        // rectangles that don't overlap, so the corners of a translucent frame are painted once.
        QRegion frame = inner.isValid() ? QRegion(outer) - inner : QRegion(outer);
        if (NeedsFill(Target(), paint)) {
            QPainterPath area;
            area.addRegion(frame);
            return Fill(Target(), area, paint, FromQt(QRectF(outer)), SizeFactor());
        }
        QBrush brush = MakeBrush(paint, FromQt(QRectF(outer)));
        for (const QRect& side : frame) Target().fillRect(side, brush);
    }
    /// An upright line, from end to end.
    void FillLine(const QRect& line, bool isHorizontal, const Paint& paint, DashStyle dashStyle) {
        if (line.isEmpty()) return;
        if (dashStyle == DashStyle::Solid) return FillPixels(line, paint);
        // Even entries are dashes and odd ones gaps, in multiples of the line's width.
        auto dashes = DashesOf(dashStyle);
        int width = isHorizontal ? line.height() : line.width();
        int period = std::accumulate(dashes.begin(), dashes.end(), 0) * width;
        QRect visible = line & VisiblePixels();
        int start = isHorizontal ? line.left() : line.top();
        int visibleStart = isHorizontal ? visible.left() : visible.top();
        int visibleEnd = (isHorizontal ? visible.right() : visible.bottom()) + 1;
        // Whole periods before the visible part are skipped, which keeps the pattern in step: with
        // a period of 12 from 0 and visible from 100, it starts at 96.
        int position = start + (visibleStart - start) / period * period;
        for (size_t i = 0; position < visibleEnd; i = (i + 1) % dashes.size()) {
            int length = dashes[i] * width;
            QRect dash =
                isHorizontal ? QRect(position, line.top(), length, width) : QRect(line.left(), position, width, length);
            if (i % 2 == 0) FillPixels(dash & line, paint);
            position += length;
        }
    }
    void FillSharpBorder(const BorderShape& shape, const Paint& border, const Paint& background) {
        QRect outer = platform::ToQt(shape.bounds).toRect();
        const Thickness& sides = shape.thickness;
        QRect inner = outer.adjusted(ToPixel(sides.left), ToPixel(sides.top), -ToPixel(sides.right), -ToPixel(sides.bottom));
        // The ground stays inside a visible frame, so it doesn't show through a translucent one.
        // Without a frame it reaches the outer edge.
        FillPixels(border.IsVisible() ? inner : outer, background);
        if (inner != outer) FillFrame(outer, inner, border);
    }
    void FillPath(const QPainterPath& path, const Paint& paint, bool isInPixels = false) {
        if (!paint.IsVisible()) return;
        Rect bounds = paint.brush ? FromQt(path.boundingRect()) : Rect();
        // A path in pixels was mapped by the caller; applying the transform would scale it twice.
        // Under the transform the size passed to Fill is 1, as the painter does the scaling.
        if (isInPixels) {
            Fill(Target(), path, paint, bounds, SizeFactor());
        } else {
            WithTransform([&](QPainter& target) { Fill(target, path, paint, bounds, 1); });
        }
    }
    void StrokePath(const QPainterPath& path, const Paint& paint, double thickness, const StrokeStyle& style) {
        if (thickness <= 0 || !paint.IsVisible()) return;
        // Serves both ways below: line and width are in units under the transform, else in pixels.
        // So width / thickness is 1 in the first case, and in the second how much the stroke has
        // grown.
        auto stroke = [&](QPainter& target, const QPainterPath& line, double width) {
            Rect band = paint.brush ? FromQt(line.boundingRect()).Inflate(width / 2, width / 2) : Rect();
            if (NeedsFill(target, paint)) {
                QPainterPathStroker outline(MakePen(QBrush(), width, style));
                return Fill(target, outline.createStroke(line), paint, band, width / thickness);
            }
            QPen pen = MakePen(MakeBrush(paint, band), width, style);
            // Where pieces lie over each other, only opaque ones look like one.
            bool isOpaque = !paint.brush && paint.color.a == 255 && style.dashStyle == DashStyle::Solid;
            if (!isOpaque) return target.strokePath(line, pen);
            for (const auto& piece : SplitLongLine(line)) target.strokePath(piece, pen);
        };
        if (!IsUnturned()) return WithTransform([&](QPainter& target) { stroke(target, path, thickness); });

        QPainterPath line = ToQt(toDevice).map(path);
        int width = Thicken(thickness);
        bool hasStraightLines = SnapStraightLines(line, width);
        // Qt draws lines of exactly one pixel by a shorter way, which leaves out their corners.
        constexpr double Hair = 1e-3;
        // Thickness 1.4 at scale 2 is exactly 2.8, while width is 2. When SnapStraightLines
        // returns false, the stroke gets 2.5, the most the clamp allows.
        double exact = thickness * SizeFactor();
        // On a finer screen, an icon of slanted lines is no lighter than the one beside it, and hardly bolder.
        double slanted = SizeFactor() > 1 ? std::clamp<double>(exact, width, 1.25 * width) : exact;
        stroke(Target(), line, (hasStraightLines ? width : slanted) + Hair);
    }
    // Adds to the transform the target has and puts that back afterwards. A layer's picture is
    // shifted by its origin, and replacing the transform would lose that.
    template <class Draw>
    void WithTransform(const Draw& draw) {
        QPainter& target = Target();
        QTransform former = target.transform();
        target.setTransform(ToQt(toDevice), true);
        draw(target);
        target.setTransform(former);
    }

    void PushLayer(double opacity, const QRegion& region, const QPainterPath& path) {
        layers.push_back({clip, opacity < 1});
        clip.region &= region;
        if (!path.isEmpty()) clip.paths.push_back(path);
        if (opacity < 1) {
            // What fades as a whole is drawn apart first, since its parts may overlap.
            QRect area = (clip.region - leftOut).boundingRect();
            // Perhaps nothing is visible, but an image without size cannot be painted on, so it
            // has at least one pixel.
            auto picture = std::make_unique<QImage>(area.size().expandedTo({1, 1}), QImage::Format_ARGB32_Premultiplied);
            picture->fill(Qt::transparent);
            auto target = std::make_unique<QPainter>(picture.get());
            // The picture covers only the visible area; with this shift, device pixels stay valid
            // as coordinates.
            target->translate(-area.topLeft());
            surfaces.push_back({std::move(target), std::move(picture), area.topLeft(), std::max(0.0, opacity)});
        }
        ApplyClip();
    }
    void PopLayer() {
        if (layers.empty()) return;
        if (layers.back().hasSurface) {
            // Off the stack first, so that Target() is the surface below, which the layer's clip
            // was not applied to.
            Surface faded = std::move(surfaces.back());
            surfaces.pop_back();
            // Ended before the picture is read, and before it dies: members go in reverse order,
            // the picture ahead of its painter.
            faded.painter->end();
            Target().setOpacity(faded.opacity);
            Target().drawImage(faded.origin, *faded.picture);
            Target().setOpacity(1);
        }
        clip = std::move(layers.back().formerClip);
        layers.pop_back();
        ApplyClip();
    }

    const double scale;
    Matrix3x2 transform;

private:
    struct Surface {
        std::unique_ptr<QPainter> painter;
        std::unique_ptr<QImage> picture;  // null for the device itself
        QPoint origin;
        double opacity;
    };
    struct Clip {
        QRegion region;
        std::vector<QPainterPath> paths;  // in device pixels
    };
    struct Layer {
        Clip formerClip;
        bool hasSurface;
    };

    static QRect Cover(const Rect& exact) { return platform::ToQt(exact).toAlignedRect(); }

    void ApplyClip() {
        reached = clip.region - leftOut;
        QPainter& target = Target();
        target.setRenderHint(QPainter::Antialiasing);
        // Replaces the painter's whole clip, so it comes first; the paths then cut further. Both
        // are in device pixels, so this must not run inside WithTransform.
        target.setClipRegion(reached);
        for (const auto& path : clip.paths) target.setClipPath(path, Qt::IntersectClip);
    }

    Matrix3x2 toDevice;
    QImage* image = nullptr;  // the device, if it is one
    std::vector<Surface> surfaces;
    std::vector<Layer> layers;
    Clip clip;
    QRegion leftOut;
    QRegion reached;  // what the clip leaves, without what is left out
};

CanvasActiveLayer::CanvasActiveLayer(CanvasActiveLayer&& other) noexcept : painter(std::exchange(other.painter, nullptr)) {}

CanvasActiveLayer& CanvasActiveLayer::operator=(CanvasActiveLayer&& other) noexcept {
    if (this != &other) {
        End();
        painter = std::exchange(other.painter, nullptr);
    }
    return *this;
}

// The pointer is cleared first, so ending twice does nothing. PopLayer takes the topmost layer
// whichever object asks, so inner layers have to end before outer ones.
void CanvasActiveLayer::End() {
    if (auto* ending = std::exchange(painter, nullptr)) ending->PopLayer();
}

DrawingSession::DrawingSession(QPaintDevice& device, double scale, std::span<const Rect> areas)
    : painter(std::make_unique<SessionPainter>(device, scale, areas)) {}
DrawingSession::DrawingSession(DrawingSession&&) noexcept = default;
DrawingSession::~DrawingSession() = default;

const Matrix3x2& DrawingSession::Transform() const {
    return painter->transform;
}

void DrawingSession::SetTransform(const Matrix3x2& transform) {
    painter->SetTransform(transform);
}

double DrawingSession::Scale() const {
    return painter->scale;
}

Rect DrawingSession::ClipBounds() const {
    QRect visible = painter->VisiblePixels();
    // A transform that flattens everything has no inverse, and there is no way back from pixels to
    // units.
    if (visible.isEmpty() || !painter->ToDevice().HasInverse()) return Rect::Empty;
    return painter->ToDevice().Inverse().TransformBounds(FromQt(QRectF(visible)));
}

void DrawingSession::LeaveOut(std::span<const Rect> areas) {
    painter->LeaveOut(areas);
}

CanvasActiveLayer DrawingSession::CreateLayer(double opacity, const Rect& clip) {
    // The other overload comes back here only for upright transforms, so the two don't call each
    // other forever.
    if (!painter->IsUpright()) return CreateLayer(opacity, CanvasGeometry::Rectangle(clip));
    painter->PushLayer(opacity, painter->Snap(clip), {});
    return CanvasActiveLayer(*painter);
}

CanvasActiveLayer DrawingSession::CreateLayer(double opacity, const CanvasGeometry& clip) {
    if (auto rectangle = clip.AsRectangle(); rectangle && painter->IsUpright()) return CreateLayer(opacity, *rectangle);
    QPainterPath path = ToQt(painter->ToDevice()).map(clip.Path());
    painter->PushLayer(opacity, path.boundingRect().toAlignedRect(), path);
    return CanvasActiveLayer(*painter);
}

CanvasActiveLayer DrawingSession::CreateLayer(double opacity) {
    painter->PushLayer(opacity, painter->VisiblePixels(), {});
    return CanvasActiveLayer(*painter);
}

void DrawingSession::Clear(Color color) {
    QPainter& target = painter->Target();
    // Source replaces pixels, alpha included, where the usual mode would leave them unchanged
    // under a transparent colour. The rectangle is just a bounding box; the painter's clip still
    // holds.
    target.setCompositionMode(QPainter::CompositionMode_Source);
    target.fillRect(painter->VisiblePixels(), ToQt(color));
    target.setCompositionMode(QPainter::CompositionMode_SourceOver);
}

bool DrawingSession::DrawPart(const Rect& part, const std::function<void(DrawingSession&)>& draw) {
    std::vector<Rect> visibleAreas;
    QImage pixels = painter->Part(part, visibleAreas);
    // False means that draw wasn't called, and the caller has to draw the part itself.
    if (pixels.isNull()) return false;
    // Has to be caught here: a session without areas would paint the whole part.
    if (visibleAreas.empty()) return true;
    DrawingSession session(pixels, Scale(), visibleAreas);
    draw(session);
    return true;
}

void DrawingSession::FillRectangle(const Rect& rect, const Paint& paint) {
    if (painter->IsUpright()) {
        painter->FillPixels(painter->Snap(rect), paint);
    } else {
        FillGeometry(CanvasGeometry::Rectangle(rect), {}, paint);
    }
}

void DrawingSession::FillRoundedRectangle(const Rect& rect, double radiusX, double radiusY, const Paint& paint) {
    FillGeometry(CanvasGeometry::RoundedRectangle(rect, radiusX, radiusY), {}, paint);
}

void DrawingSession::FillEllipse(Point center, double radiusX, double radiusY, const Paint& paint) {
    FillGeometry(CanvasGeometry::Ellipse(center, radiusX, radiusY), {}, paint);
}

void DrawingSession::FillGeometry(const CanvasGeometry& geometry, Point offset, const Paint& paint) {
    painter->FillPath(offset == Point() ? geometry.Path() : geometry.Path().translated(ToQt(offset)), paint);
}

void DrawingSession::DrawLine(Point start, Point end, const Paint& paint, double thickness, const StrokeStyle& style) {
    Point first = painter->ToDevice().Transform(start);
    Point last = painter->ToDevice().Transform(end);
    bool isHorizontal = first.y == last.y;
    // Lines that slant on the device, and round ends, cannot be made of upright rectangles.
    if ((!isHorizontal && first.x != last.x) || style.lineCap == PenLineCap::Round) {
        QPainterPath path(ToQt(start));
        path.lineTo(ToQt(end));
        return painter->StrokePath(path, paint, thickness, style);
    }

    int width = painter->Thicken(thickness);
    double overhang = style.lineCap == PenLineCap::Square ? width / 2.0 : 0;
    int side = ToPixel((isHorizontal ? first.y : first.x) - width / 2.0);
    int from = ToPixel((isHorizontal ? std::min(first.x, last.x) : std::min(first.y, last.y)) - overhang);
    int to = ToPixel((isHorizontal ? std::max(first.x, last.x) : std::max(first.y, last.y)) + overhang);
    painter->FillLine(isHorizontal ? QRect(from, side, to - from, width) : QRect(side, from, width, to - from), isHorizontal,
                      paint, style.dashStyle);
}

void DrawingSession::DrawRectangle(const Rect& rect, const Paint& paint, double thickness, const StrokeStyle& style) {
    if (rect.IsEmpty()) return;
    if (!painter->IsUpright() || style.lineJoin != PenLineJoin::Miter) {
        return DrawGeometry(CanvasGeometry::Rectangle(rect), {}, paint, thickness, style);
    }
    int width = painter->Thicken(thickness);
    // Half of the thickness lies outside. The inner edge is measured from the outer one in whole
    // pixels, so all sides are equally thick: at scale 1, 10 to 30 with thickness 1 gives outer 10
    // to 31 and inner 11 to 30.
    QRect outer = painter->Snap(rect.Inflate(thickness / 2, thickness / 2));
    QRect inner = outer.adjusted(width, width, -width, -width);
    if (style.dashStyle == DashStyle::Solid || !inner.isValid()) return painter->FillFrame(outer, inner, paint);
    // Top and bottom own the corners and the other two run between them, so no corner is painted
    // twice.
    painter->FillLine({outer.left(), outer.top(), outer.width(), width}, true, paint, style.dashStyle);
    painter->FillLine({outer.left(), inner.bottom() + 1, outer.width(), width}, true, paint, style.dashStyle);
    painter->FillLine({outer.left(), inner.top(), width, inner.height()}, false, paint, style.dashStyle);
    painter->FillLine({inner.right() + 1, inner.top(), width, inner.height()}, false, paint, style.dashStyle);
}

void DrawingSession::DrawRoundedRectangle(const Rect& rect, double radiusX, double radiusY, const Paint& paint,
                                          double thickness, const StrokeStyle& style) {
    DrawGeometry(CanvasGeometry::RoundedRectangle(rect, radiusX, radiusY), {}, paint, thickness, style);
}

void DrawingSession::DrawEllipse(Point center, double radiusX, double radiusY, const Paint& paint, double thickness,
                                 const StrokeStyle& style) {
    DrawGeometry(CanvasGeometry::Ellipse(center, radiusX, radiusY), {}, paint, thickness, style);
}

void DrawingSession::DrawGeometry(const CanvasGeometry& geometry, Point offset, const Paint& paint, double thickness,
                                  const StrokeStyle& style) {
    painter->StrokePath(offset == Point() ? geometry.Path() : geometry.Path().translated(ToQt(offset)), paint, thickness,
                        style);
}

void DrawingSession::DrawBorder(const Rect& rect, const Thickness& thickness, const CornerRadius& radius,
                                const Paint& border, const Paint& background) {
    if (rect.IsEmpty()) return;
    bool isInPixels = painter->IsUnturned();
    BorderShape shape =
        isInPixels ? painter->Snap(BorderShape{rect, thickness, radius}) : BorderShape{rect, thickness, radius};
    if (isInPixels && radius == CornerRadius()) return painter->FillSharpBorder(shape, border, background);
    // Under an opaque frame the ground reaches to its middle, so that nothing shines through where curves meet.
    bool isFrameOpaque = !border.brush && border.color.a == 255;
    // 0 is the outer edge and 1 the inner. Without a visible frame the ground fills the whole
    // shape; a translucent or brushed frame gets none of it underneath.
    double depth = !border.IsVisible() ? 0 : isFrameOpaque ? 0.5 : 1;
    painter->FillPath(shape.OutlineAt(depth).Path(), background, isInPixels);
    if (thickness != Thickness()) painter->FillPath(shape.Frame().Path(), border, isInPixels);
}

void DrawingSession::DrawShadow(const Rect& rect, double cornerRadius, double blurRadius, Color color) {
    double size = painter->SizeFactor();
    if (IsPaper(painter->Target())) {
        // In one piece, or its parts would show where they meet. Something soft needs few pixels.
        Rect area = rect.Inflate(2 * blurRadius, 2 * blurRadius);
        // Twice the blur radius is left free on each side: 100 by 50 with a blur of 8 gives 132 by
        // 82, with the rectangle at (16, 16).
        auto shadow = Make<CanvasRenderTarget>(area.Size());
        shadow->CreateDrawingSession().DrawShadow(rect.Offset({-area.x, -area.y}), cornerRadius, blurRadius, color);
        return DrawImage(*shadow, area);
    }
    PaintShadow(painter->Target(), painter->ToDevice().TransformBounds(rect), cornerRadius * size, blurRadius * size, color);
}

void DrawingSession::DrawImage(const CanvasBitmap& image, Point position, double opacity) {
    // At 144 dpi and a size factor of 1.5, one image pixel is one device pixel, so the image is
    // drawn without scaling.
    bool hasOwnPixels = painter->IsUnturned() && std::abs(image.Dpi() / 96 - painter->SizeFactor()) < 1e-6;
    if (!hasOwnPixels) return DrawImage(image, Rect(position, image.Size()), opacity);
    QPainter& target = painter->Target();
    target.setOpacity(opacity);
    target.drawImage(painter->Snap(Rect(position, Size())).topLeft(), image.Image());
    target.setOpacity(1);
}

void DrawingSession::DrawImage(const CanvasBitmap& image, const Rect& destination, double opacity) {
    if (destination.IsEmpty()) return;
    QPainter& target = painter->Target();
    target.setOpacity(opacity);
    if (painter->IsUnturned()) {
        QRect pixels = painter->Snap(destination);
        // Set both ways, because the turned branch below leaves it on. Images that fit exactly
        // need no smoothing.
        target.setRenderHint(QPainter::SmoothPixmapTransform, pixels.size() != image.Image().size());
        target.drawImage(pixels, image.Image(), QRect(QPoint(), image.Image().size()));
    } else {
        painter->WithTransform([&](QPainter& turned) {
            turned.setRenderHint(QPainter::SmoothPixmapTransform);
            turned.drawImage(ToQt(destination), image.Image(), QRectF(QPointF(), image.Image().size()));
        });
    }
    target.setOpacity(1);
}

void DrawingSession::DrawTextLayout(const CanvasTextLayout& layout, Point position, const Paint& defaultPaint) {
    TextPainter text = painter->Text(defaultPaint);
    Rect visible = ClipBounds();
    const auto& lines = layout.LineMetrics();
    for (size_t i = 0; i < lines.size(); ++i) {
        Point linePosition = {position.x, position.y + lines[i].top};
        // Some letters reach beyond their line.
        if (linePosition.y - lines[i].height > visible.Bottom()) break;
        if (linePosition.y + 2 * lines[i].height >= visible.y)
            text.DrawLine(*layout.content, static_cast<int>(i), linePosition);
    }
}

void DrawingSession::DrawTextLine(const CanvasTextLayout& layout, int lineIndex, Point position, const Paint& defaultPaint) {
    if (lineIndex < 0 || lineIndex >= layout.LineCount()) throw base::ArgumentOutOfRangeException(u"lineIndex");
    TextPainter text = painter->Text(defaultPaint);
    text.DrawLine(*layout.content, lineIndex, position);
}

}  // namespace veltramond::platform
