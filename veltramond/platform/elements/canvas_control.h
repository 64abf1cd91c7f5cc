#pragma once

#include "veltramond/platform/drawing/canvas_device.h"
#include "veltramond/platform/elements/framework_element.h"
#include "veltramond/platform/windows/dispatcher_timer.h"

namespace veltramond::platform {

class CanvasRenderTarget;

enum class CanvasCreateResourcesReason { FirstTime, NewDevice, DpiChanged };

/// An element whose picture is drawn by its listeners. It keeps the last frame: what moves or blinks above it does not draw
/// it again. Neither does what zooms it, until that comes to rest.
class CanvasControl : public FrameworkElement, public ICanvasResourceCreator {
    CLASS(CanvasControl, FrameworkElement)
public:
    CanvasControl();
    ~CanvasControl() override;

    /// Before the first frame, and again when what was made for the former ones no longer fits.
    Event<CanvasControl&, CanvasCreateResourcesReason>& CreateResources() { return createResources; }
    /// Once for each frame, however often it was asked for.
    Event<CanvasControl&, DrawingSession&>& Draw() { return draw; }

    /// True from the first CreateResources on, also inside it.
    bool ReadyToDraw() const { return isReadyToDraw; }
    /// Asks for a new frame, or for a part of it: drawing then reaches only that.
    void Invalidate();
    void Invalidate(const Rect& area);
    void RemoveFromVisualTree();
    /// Whether each frame fills all of the canvas: nothing below it shows through. A frame that is wholly new is then drawn
    /// into the window, and kept only when something above it moves.
    bool IsOpaque() const { return isOpaque; }
    void SetIsOpaque(bool value) { isOpaque = value; }

    CanvasDevice& Device() override;
    /// Lets every canvas make its resources anew, as if the device had been replaced.
    static void ReplaceDevice();

protected:
    void OnRender(DrawingSession& session) override;
    bool HitsOwnContent(Point) const override { return true; }

private:
    void PrepareResources(double scale);
    void RaiseDraw(DrawingSession& session);
    /// How many pixels the frame should have for each of the element's: for now, or for good.
    double ChooseDetail(double shown, double scale);

    Event<CanvasControl&, CanvasCreateResourcesReason> createResources;
    Event<CanvasControl&, DrawingSession&> draw;
    Ref<CanvasRenderTarget> frame;
    platform::Size frameSize;
    bool isReadyToDraw = false;
    bool isOpaque = false;
    bool isAskedFor = true;
    bool isFrameValid = false;
    bool hasFailed = false;
    std::vector<Rect> staleAreas;  // of a frame that is valid otherwise
    DispatcherTimer zoomRests{std::chrono::milliseconds(100)};
    Subscription zoomRested;
    bool mustBeSharp = false;
    double resourceScale = 0;
    int resourceGeneration = 0;
};

}  // namespace veltramond::platform
