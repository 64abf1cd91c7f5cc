/*
 * Hosts a platform canvas as a child while the control is loaded and passes its resource and draw
 * events on to the control's own handlers. Whatever raises those events first sets
 * currentResourceCreator for the duration, so that handlers make their resources for the right
 * target. Printing takes another path: RenderOffscreen runs the same events against a session and
 * creator from the caller. The draw cache serves both and is dropped whenever the target changes.
 */
#include "veltramond/ui/drawing/canvas_control.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/temporarily.h"
#include "veltramond/platform/elements/canvas_control.h"
#include "veltramond/ui/drawing/canvas_draw_context.h"
#include "veltramond/ui/drawing/text_layout.h"

namespace veltramond::ui {

CanvasControl::CanvasControl(bool isForPrinter) : isForPrinter(isForPrinter) {}
CanvasControl::~CanvasControl() = default;

void CanvasControl::OnConstructed() {
    Grid::OnConstructed();
    // A control for the printer never gets a canvas of its own, so it draws through
    // RenderOffscreen only.
    if (isForPrinter) return;
    treeEvents.push_back(Loaded().Subscribe([this](UIElement&, std::nullptr_t) { OnLoaded(); }));
    treeEvents.push_back(Unloaded().Subscribe([this](UIElement&, std::nullptr_t) { OnUnloaded(); }));
}

void CanvasControl::OnLoaded() {
    // A control that was only moved kept its canvas in OnUnloaded, and a second one must not be
    // added.
    if (coreCanvas) return;
    coreCanvas = Make<platform::CanvasControl>();
    coreEvents.push_back(coreCanvas->CreateResources().Subscribe(
        [this](platform::CanvasControl&, platform::CanvasCreateResourcesReason reason) { OnCoreCreateResources(reason); }));
    coreEvents.push_back(coreCanvas->Draw().Subscribe([this](platform::CanvasControl&, platform::DrawingSession& session) {
        base::Temporarily creator(currentResourceCreator, coreCanvas.get());
        RaiseDrawEvent(session);
    }));
    // The canvas joins the tree after its events are subscribed, so that its first request for
    // resources is not missed.
    Children().Add(coreCanvas);
}

void CanvasControl::OnUnloaded() {
    cache.reset();
    // A control that still has a view when Unloaded arrives is already in a tree again. It loses
    // its cache but keeps the canvas and its subscriptions.
    bool wasOnlyMoved = View() != nullptr;
    if (wasOnlyMoved || !coreCanvas) return;
    coreEvents.clear();
    Children().Remove(*coreCanvas);
    coreCanvas.reset();
}

void CanvasControl::OnCoreCreateResources(platform::CanvasCreateResourcesReason reason) {
    base::Temporarily creator(currentResourceCreator, coreCanvas.get());
    // On the first call there is nothing outdated to drop. For any other reason the cached
    // resources belong to the previous state of the canvas and must go before handlers make new
    // ones.
    if (reason != platform::CanvasCreateResourcesReason::FirstTime) cache.reset();
    createResources.Raise(*this, nullptr);
}

void CanvasControl::RaiseDrawEvent(platform::DrawingSession& renderer) {
    // Without handlers not even a context is made.
    if (!draw.HasHandlers()) return;
    auto context = CreateDrawContext(renderer, Rect(0, 0, ActualWidth(), ActualHeight()));
    draw.Raise(*this, *context);
}

std::unique_ptr<CanvasDrawContext> CanvasControl::CreateDrawContext(platform::DrawingSession& renderer, const Rect& bounds) {
    return std::make_unique<CanvasDrawContext>(*this, renderer, bounds);
}

// Also hands the current opacity to the canvas, which the overload for an area does not. After a
// change of IsOpaque, call this one.
void CanvasControl::InvalidateRender() {
    if (!coreCanvas) return;
    coreCanvas->SetIsOpaque(IsOpaque());
    coreCanvas->Invalidate();
}

void CanvasControl::InvalidateRender(const Rect& area) {
    if (coreCanvas) coreCanvas->Invalidate(area);
}

// The bounds for drawing come from ActualWidth and ActualHeight, so the control must have been
// laid out before. Resources are created anew on each call, ahead of the drawing that needs them.
void CanvasControl::RenderOffscreen(platform::DrawingSession& session, platform::ICanvasResourceCreator& resourceCreator) {
    base::Temporarily creator(currentResourceCreator, &resourceCreator);
    // What is made for a printer is of no use on the screen, nor the other way round.
    cache.reset();
    createResources.Raise(*this, nullptr);
    RaiseDrawEvent(session);
    cache.reset();
}

// True inside the resource and draw events, and otherwise once the canvas is ready. For a printer
// control that means only during RenderOffscreen.
bool CanvasControl::CanExecute() const {
    return currentResourceCreator || (coreCanvas && coreCanvas->ReadyToDraw());
}

// Outside those events this is the shared device, even if a canvas exists.
platform::ICanvasResourceCreator& CanvasControl::ResourceCreator() {
    return currentResourceCreator ? *currentResourceCreator : *platform::CanvasDevice::GetSharedDevice();
}

// Made on first use and again after each reset. Don't keep the reference, since unloading, new
// resources or an offscreen rendering let go of the cache.
CanvasDrawCache& CanvasControl::Cache() {
    if (!cache) cache = std::make_shared<CanvasDrawCache>();
    return *cache;
}

std::unique_ptr<TextLayout> CanvasControl::CreateTextLayout(Ref<const ITextProvider> textProvider, double maxWidth,
                                                            const platform::Font& font, Color foreground,
                                                            std::vector<TextSpacer> spacers) {
    // Called for its effect only: it makes sure that the pointer passed on below is not null.
    Cache();
    return std::make_unique<TextLayout>(cache, std::move(textProvider), maxWidth, font, foreground, std::move(spacers));
}

std::unique_ptr<TextLayout> CanvasControl::CreateTextLayout(std::u16string text, double maxWidth, const platform::Font& font,
                                                            Color foreground) {
    return CreateTextLayout(std::make_shared<StringTextProvider>(std::move(text)), maxWidth, font, foreground);
}

std::unique_ptr<TextLayout> CanvasControl::CreateTextLayout(Ref<const ITextProvider> textProvider, double maxWidth,
                                                            const platform::Font& font,
                                                            const Ref<platform::Brush>& foreground,
                                                            std::vector<TextSpacer> spacers) {
    if (!foreground) throw base::ArgumentNullException(u"foreground");
    // The layout starts with a default colour as a placeholder, and the brush is then set over the
    // whole text. Empty text has no range to set it on.
    auto layout = CreateTextLayout(std::move(textProvider), maxWidth, font, Color(), std::move(spacers));
    if (int length = layout->TextProvider().Length(); length > 0) layout->SetForeground(0, length, foreground);
    return layout;
}

std::unique_ptr<TextLayout> CanvasControl::CreateTextLayout(std::u16string text, double maxWidth, const platform::Font& font,
                                                            const Ref<platform::Brush>& foreground) {
    return CreateTextLayout(std::make_shared<StringTextProvider>(std::move(text)), maxWidth, font, foreground);
}

}  // namespace veltramond::ui
