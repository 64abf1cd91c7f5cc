#pragma once

#include "veltramond/base/log.h"
#include "veltramond/platform/drawing/canvas_device.h"
#include "veltramond/platform/drawing/font.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/ui/drawing/canvas_draw_cache.h"
#include "veltramond/ui/drawing/text_provider.h"

#include <exception>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

namespace veltramond::platform {
class CanvasControl;
enum class CanvasCreateResourcesReason;
class DrawingSession;
}  // namespace veltramond::platform

namespace veltramond::ui {

class CanvasDrawContext;
class TextLayout;

/// The surface that the code editor, and whatever else draws text by itself, draws on. Listeners of Draw make the picture.
/// The same listeners draw it in a window and, with RenderOffscreen, on a page or an image.
///
/// A canvas for a printer draws off-screen only.
class CanvasControl : public platform::Grid {
    CLASS(CanvasControl, platform::Grid)
public:
    explicit CanvasControl(bool isForPrinter = false);
    ~CanvasControl() override;

    /// Before the first frame, and again when the screen's scale or the device changed. Layouts can be made from here on.
    Event<CanvasControl&, std::nullptr_t>& CreateResources() { return createResources; }
    /// Once for each frame. The context ends with the call.
    Event<CanvasControl&, CanvasDrawContext&>& Draw() { return draw; }
    /// Asks for a new frame, and not only for the last one again.
    void InvalidateRender();
    /// The same for a part of it: drawing then reaches only that.
    void InvalidateRender(const Rect& area);
    /// Draws one frame elsewhere.
    void RenderOffscreen(platform::DrawingSession& session, platform::ICanvasResourceCreator& resourceCreator);

    /// Runs a function that lays out text, if the canvas can be drawn on now. Answers the result's default when it cannot,
    /// and when the function fails: that is logged.
    template <class Function>
    auto ExecuteFunc(const Function& function) -> std::invoke_result_t<Function>;

    // What is drawn with
    /// What brushes and geometry are made for at this moment: the canvas during its own events, the given one while
    /// rendering off-screen, the shared device at any other time.
    platform::ICanvasResourceCreator& ResourceCreator();
    const Ref<platform::SolidColorBrush>& GetSolidColorBrush(Color color) { return Cache().GetSolidColorBrush(color); }
    Pen GetSquiggleLinePen(Color color) { return Cache().GetSquiggleLinePen(color); }

    // Text. Layouts may be made at any time, and outlive the canvas. The width matters only to those that wrap. A gradient
    // runs over each line.
    std::unique_ptr<TextLayout> CreateTextLayout(Ref<const ITextProvider> textProvider, double maxWidth,
                                                 const platform::Font& font, Color foreground,
                                                 std::vector<TextSpacer> spacers = {});
    std::unique_ptr<TextLayout> CreateTextLayout(Ref<const ITextProvider> textProvider, double maxWidth,
                                                 const platform::Font& font, const Ref<platform::Brush>& foreground,
                                                 std::vector<TextSpacer> spacers = {});
    std::unique_ptr<TextLayout> CreateTextLayout(std::u16string text, double maxWidth, const platform::Font& font,
                                                 Color foreground);
    std::unique_ptr<TextLayout> CreateTextLayout(std::u16string text, double maxWidth, const platform::Font& font,
                                                 const Ref<platform::Brush>& foreground);

protected:
    bool IsForPrinter() const { return isForPrinter; }
    /// Whether a frame fills all of the canvas. Asked for each one.
    virtual bool IsOpaque() { return false; }
    /// Makes the context of one frame: a canvas whose listeners need more than the usual one overrides it.
    virtual std::unique_ptr<CanvasDrawContext> CreateDrawContext(platform::DrawingSession& renderer, const Rect& bounds);

    void OnConstructed() override;

private:
    void OnLoaded();
    void OnUnloaded();
    void OnCoreCreateResources(platform::CanvasCreateResourcesReason reason);
    void RaiseDrawEvent(platform::DrawingSession& renderer);
    bool CanExecute() const;
    CanvasDrawCache& Cache();

    const bool isForPrinter;
    Event<CanvasControl&, std::nullptr_t> createResources;
    Event<CanvasControl&, CanvasDrawContext&> draw;
    std::vector<Subscription> treeEvents;

    Ref<platform::CanvasControl> coreCanvas;  // only while the control stands in a window
    std::vector<Subscription> coreEvents;
    platform::ICanvasResourceCreator* currentResourceCreator = nullptr;  // only during events and off-screen rendering
    Ref<CanvasDrawCache> cache;
};

template <class Function>
auto CanvasControl::ExecuteFunc(const Function& function) -> std::invoke_result_t<Function> {
    using Result = std::invoke_result_t<Function>;
    if (!CanExecute()) return Result();
    try {
        return function();
    } catch (...) {
        base::Log(u"Layout of a canvas", std::current_exception());
        return Result();
    }
}

}  // namespace veltramond::ui
