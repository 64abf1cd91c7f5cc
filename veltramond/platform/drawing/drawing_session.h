#pragma once

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_geometry.h"
#include "veltramond/platform/drawing/stroke_style.h"
#include "veltramond/platform/drawing/thickness.h"

#include <functional>
#include <memory>
#include <span>

class QPaintDevice;

namespace veltramond::platform {

class CanvasBitmap;
class CanvasTextLayout;
class SessionPainter;

/// Cuts what is drawn, and fades it as a whole, until it ends. Layers nest: the last one made ends first.
class CanvasActiveLayer {
public:
    CanvasActiveLayer() = default;
    CanvasActiveLayer(CanvasActiveLayer&& other) noexcept;
    CanvasActiveLayer& operator=(CanvasActiveLayer&& other) noexcept;
    ~CanvasActiveLayer() { End(); }

    void End();

private:
    friend class DrawingSession;
    explicit CanvasActiveLayer(SessionPainter& painter) : painter(&painter) {}

    SessionPainter* painter = nullptr;
};

/// Draws one frame, one picture or one page, in device-independent pixels.
///
/// Upright rectangles and lines fall on whole device pixels, at every scale: they are always sharp, and neighbours neither
/// overlap nor leave a gap. Everything else is smoothed.
class DrawingSession {
public:
    /// For windows, pictures and printers. With areas, drawing reaches only these; they are in device-independent pixels.
    DrawingSession(QPaintDevice& device, double scale, std::span<const Rect> areas = {});
    DrawingSession(DrawingSession&&) noexcept;
    ~DrawingSession();

    /// From the coordinates of drawing to those of the device's top left corner. Layers leave it alone.
    const Matrix3x2& Transform() const;
    void SetTransform(const Matrix3x2& transform);
    /// Device pixels per device-independent one, without the transform.
    double Scale() const;
    /// What can still be seen, in the coordinates of drawing.
    Rect ClipBounds() const;
    /// Drawing does not reach these areas until others take their place: somebody is going to fill them. They are in
    /// device-independent pixels, without the transform. Layers that fade must have ended.
    void LeaveOut(std::span<const Rect> areas);

    [[nodiscard]] CanvasActiveLayer CreateLayer(double opacity, const Rect& clip);
    [[nodiscard]] CanvasActiveLayer CreateLayer(double opacity, const CanvasGeometry& clip);
    [[nodiscard]] CanvasActiveLayer CreateLayer(double opacity);

    /// Replaces everything within the clip, also by transparent colours.
    void Clear(Color color);
    /// Lets somebody draw a part of the picture as if it was one of its own, with the part's top left corner at 0. Answers
    /// false, and draws nothing, where the part is zoomed, fades, or does not begin on a whole pixel.
    bool DrawPart(const Rect& part, const std::function<void(DrawingSession&)>& draw);

    void FillRectangle(const Rect& rect, const Paint& paint);
    void FillRoundedRectangle(const Rect& rect, double radiusX, double radiusY, const Paint& paint);
    void FillEllipse(Point center, double radiusX, double radiusY, const Paint& paint);
    void FillGeometry(const CanvasGeometry& geometry, Point offset, const Paint& paint);

    // Outlines lie on the shape's edge, half inside and half outside.
    void DrawLine(Point start, Point end, const Paint& paint, double thickness = 1, const StrokeStyle& style = {});
    void DrawRectangle(const Rect& rect, const Paint& paint, double thickness = 1, const StrokeStyle& style = {});
    void DrawRoundedRectangle(const Rect& rect, double radiusX, double radiusY, const Paint& paint, double thickness = 1,
                              const StrokeStyle& style = {});
    void DrawEllipse(Point center, double radiusX, double radiusY, const Paint& paint, double thickness = 1,
                     const StrokeStyle& style = {});
    void DrawGeometry(const CanvasGeometry& geometry, Point offset, const Paint& paint, double thickness = 1,
                      const StrokeStyle& style = {});

    /// A frame that lies wholly inside the rectangle, with the area that it encloses: borders and buttons.
    void DrawBorder(const Rect& rect, const Thickness& thickness, const CornerRadius& radius, const Paint& border,
                    const Paint& background);
    /// The soft shadow that a raised rectangle throws. It surrounds the rectangle and does not fill it.
    void DrawShadow(const Rect& rect, double cornerRadius, double blurRadius, Color color);

    /// In its own size: a picture made for this screen is copied pixel by pixel.
    void DrawImage(const CanvasBitmap& image, Point position, double opacity = 1);
    void DrawImage(const CanvasBitmap& image, const Rect& destination, double opacity = 1);

    /// Characters without a brush of their own take the default one.
    void DrawTextLayout(const CanvasTextLayout& layout, Point position, const Paint& defaultPaint);
    /// One line alone, with its top left corner at the position.
    void DrawTextLine(const CanvasTextLayout& layout, int lineIndex, Point position, const Paint& defaultPaint);

private:
    std::unique_ptr<SessionPainter> painter;
};

}  // namespace veltramond::platform
