/*
 * Paints a picture that listeners draw, and keeps it as a bitmap between paints. A paint first
 * sees to the resources, then either draws straight into the window or brings the stale areas of
 * the bitmap up to date and shows it. Invalidation only records what is stale; the drawing waits
 * for the next paint.
 */
#include "veltramond/platform/elements/canvas_control.h"

#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/drawing_session.h"
#include "veltramond/platform/elements/panel.h"
#include "veltramond/platform/windows/view_context.h"

#include <cmath>
#include <utility>

namespace veltramond::platform {

// Shared by all canvases: each compares it with its own number when it is next painted.
static int deviceGeneration = 0;

CanvasControl::CanvasControl() = default;
CanvasControl::~CanvasControl() = default;

CanvasDevice& CanvasControl::Device() {
    return *CanvasDevice::GetSharedDevice();
}

void CanvasControl::ReplaceDevice() {
    ++deviceGeneration;
}

void CanvasControl::Invalidate() {
    isAskedFor = true;
    isFrameValid = false;
    InvalidateRender();
}

void CanvasControl::Invalidate(const Rect& area) {
    isAskedFor = true;
    // Without a valid frame everything is drawn anyway, so the area need not be remembered.
    if (isFrameValid) staleAreas.push_back(area);
    if (View()) View()->OnRenderDirty(TransformToVisual(nullptr).TransformBounds(area));
}

void CanvasControl::RemoveFromVisualTree() {
    if (auto* panel = As<Panel>(VisualParent())) panel->Children().Remove(*this);
}

// Keeps the detail of the existing frame while the zoom is close to it, and lets the timer ask for
// a sharp one later. With a frame at detail 1, a zoom to 1.4 stretches the old pixels for now, but
// 1.6 is drawn anew at once. A frame that is stale or of the wrong size has to be drawn in any
// case, so it gets the exact detail.
double CanvasControl::ChooseDetail(double shown, double scale) {
    bool canKeepFrame = isFrameValid && frameSize == RenderSize();
    double existing = canKeepFrame ? frame->Dpi() / 96 : scale;
    bool isNear = shown < 1.5 * existing && shown > 0.5 * existing;
    if (shown == existing || !isNear || (frame && !canKeepFrame) || std::exchange(mustBeSharp, false)) {
        zoomRests.Stop();
        return shown;
    }
    if (!zoomRested.IsActive()) {
        zoomRested = zoomRests.Tick().Subscribe([this](auto&, auto) {
            zoomRests.Stop();
            mustBeSharp = true;
            InvalidateRender();
        });
    }
    zoomRests.Start();
    return existing;
}

void CanvasControl::RaiseDraw(DrawingSession& session) {
    try {
        draw.Raise(*this, session);
        hasFailed = false;
    } catch (...) {
        // The whole is drawn again: once by itself, then whenever the canvas is painted.
        isFrameValid = false;
        // Only the first failure in a row asks for another paint. A listener that throws each time
        // would otherwise keep the canvas painting without end.
        if (!std::exchange(hasFailed, true)) InvalidateRender();
        throw;
    }
}

void CanvasControl::OnRender(DrawingSession& session) {
    // Has to come first: new resources make the frame invalid, which the next line reads.
    PrepareResources(session.Scale());
    bool isNew = std::exchange(isAskedFor, false) && !(isFrameValid && frameSize == RenderSize());
    auto drawIntoWindow = [this](DrawingSession& part) { RaiseDraw(part); };
    // This leaves no valid frame behind. A later paint that nobody asked for here is not new, so
    // it goes on below and fills the bitmap.
    if (isOpaque && isNew && session.DrawPart(Rect({}, RenderSize()), drawIntoWindow)) return;
    // A canvas that is shown enlarged keeps as many pixels as the screen has.
    const Matrix3x2& place = session.Transform();
    // The root of the determinant is the mean enlargement, whatever the rotation: twice the width
    // and height give 4, hence 2, and at a scale of 1.5 a detail of 3.
    double detail = session.Scale() * std::sqrt(std::abs(place.m11 * place.m22 - place.m12 * place.m21));
    if (detail <= 0 || RenderSize().width == 0 || RenderSize().height == 0) return;
    detail = ChooseDetail(detail, session.Scale());
    if (!frame || frameSize != RenderSize() || frame->Dpi() != 96 * detail) {
        frame = Make<CanvasRenderTarget>(RenderSize(), 96 * detail);
        frameSize = RenderSize();
        isFrameValid = false;
    }
    if (!isFrameValid) staleAreas = {Rect({}, RenderSize())};
    // Whoever asks for a frame while this one is drawn gets another one.
    isFrameValid = true;
    // The list is emptied before drawing, so areas that listeners invalidate meanwhile stay for
    // the next frame.
    if (auto areas = std::exchange(staleAreas, {}); !areas.empty()) {
        DrawingSession frameSession = frame->CreateDrawingSession(areas);
        if (!isOpaque) frameSession.Clear(Colors::Transparent);
        RaiseDraw(frameSession);
    }
    bool isUpright = place.m12 == 0 && place.m21 == 0;
    // Declared out here so that it lasts until the image has been drawn.
    CanvasActiveLayer layer;
    // A frame has whole pixels, so it may reach beyond the canvas.
    if (isUpright) layer = session.CreateLayer(1, Rect({}, RenderSize()));
    session.DrawImage(*frame, Point());
}

void CanvasControl::PrepareResources(double scale) {
    auto reason = CanvasCreateResourcesReason::FirstTime;
    if (isReadyToDraw) {
        if (resourceGeneration == deviceGeneration && resourceScale == scale) return;
        // When device and scale have both changed, the device is the reason given.
        reason = resourceGeneration != deviceGeneration ? CanvasCreateResourcesReason::NewDevice
                                                        : CanvasCreateResourcesReason::DpiChanged;
    }
    // All of this is stored before the listeners run, so a ReplaceDevice from one of them is
    // noticed at the next paint.
    isReadyToDraw = true;
    isFrameValid = false;
    resourceGeneration = deviceGeneration;
    resourceScale = scale;
    createResources.Raise(*this, reason);
}

}  // namespace veltramond::platform
