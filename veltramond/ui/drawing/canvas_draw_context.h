#pragma once

#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/ui/drawing/pen.h"

#include <optional>

namespace veltramond::ui {

class CanvasControl;
class TextLayoutLine;

/// Draws one frame of a canvas, or one page. Outlines of rectangles lie inside them, and lines begin at their points, so
/// that whatever is given in whole pixels fills whole pixels.
class CanvasDrawContext {
public:
    CanvasDrawContext(CanvasControl& canvas, platform::DrawingSession& platformRenderer, const Rect& bounds);
    CanvasDrawContext(const CanvasDrawContext&) = delete;
    virtual ~CanvasDrawContext() = default;

    CanvasControl& Canvas() { return canvas; }
    /// Where everything is drawn in the end.
    platform::DrawingSession& PlatformRenderer() { return platformRenderer; }
    /// The area that is being drawn.
    const Rect& Bounds() const { return bounds; }
    /// The last rectangle that drawing was cut to.
    const Rect& ClipBounds() const { return clipBounds; }
    double Scale() const { return scale; }

    /// A change of the context that is undone when this object ends. Changes nest: the last one ends first.
    class Scope;
    [[nodiscard]] Scope PushBounds(const Rect& rect);
    /// Cuts all drawing to the rectangle, within the clips that are in force. ClipBounds becomes the rectangle itself.
    [[nodiscard]] Scope PushClip(const Rect& rect);
    /// Replaces the scale of the drawing. Its origin stays.
    [[nodiscard]] Scope PushScaleTransform(double newScale);

    // A pen without a brush, and a null brush, draw nothing. A paint is a colour or a brush.
    static Pen CreatePen(Ref<const platform::Brush> brush, LineKind lineKind, double thickness);
    void DrawLine(Point start, Point end, const Pen& pen);
    void DrawRectangle(const Rect& rect, const Pen& pen);
    void DrawRectangle(const Rect& rect, Color color, LineKind lineKind, double thickness);
    void DrawRoundedRectangle(const Rect& rect, double cornerRadius, const Pen& pen);
    void DrawRoundedRectangle(const Rect& rect, double cornerRadius, Color color, LineKind lineKind, double thickness);
    void DrawEllipse(const Rect& ellipseBounds, const Pen& pen);
    void DrawGeometry(Point location, const platform::CanvasGeometry& geometry, const Pen& pen);
    void DrawGeometry(Point location, const platform::CanvasGeometry& geometry, Color color, LineKind lineKind,
                      double thickness);
    void FillRectangle(const Rect& rect, const platform::Paint& paint);
    void FillEllipse(const Rect& ellipseBounds, const platform::Paint& paint);
    void FillGeometry(Point location, const platform::CanvasGeometry& geometry, const platform::Paint& paint);

    /// Puts the line's top left corner at the location.
    void DrawText(const TextLayoutLine& line, Point location);
    /// The wavy line below a mistake, along the bottom of the bounds.
    void DrawSquiggleLine(const Rect& squiggleBounds, Color color);

private:
    Pen CreatePen(Color color, LineKind lineKind, double thickness);

    CanvasControl& canvas;
    platform::DrawingSession& platformRenderer;
    Rect bounds;
    Rect clipBounds;
    double scale = 1;
};

class [[nodiscard]] CanvasDrawContext::Scope {
public:
    Scope(Scope&& other) noexcept;
    ~Scope();

private:
    friend class CanvasDrawContext;
    explicit Scope(CanvasDrawContext& context);

    CanvasDrawContext* context;
    Rect formerBounds;
    Rect formerClipBounds;
    double formerScale;
    std::optional<platform::Matrix3x2> formerTransform;  // only where the scale changed
    platform::CanvasActiveLayer clip;
};

}  // namespace veltramond::ui
