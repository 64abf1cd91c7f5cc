/*
 * Paints one frame of a text view: the background, the fixed margins, then under the zoom's scale
 * the scrolling margins and the layers of the text area. The canvas's Draw event starts the
 * renderer, with the kind of context that CreateDrawContext makes. Render brings the layout up to
 * date first, then puts the text area's bounds and the lines to draw into that context for the
 * margins and layers.
 */
#include "veltramond/editor/view/text_view_canvas.h"

#include "veltramond/editor/printing/printer_view.h"
#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/editor_view.h"
#include "veltramond/editor/view/editor_view_content_hosts.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"

#include <ranges>

namespace veltramond::editor {

TextViewCanvasControl::TextViewCanvasControl(TextView& view, bool isForPrinter) : CanvasControl(isForPrinter), view(view) {}

void TextViewCanvasControl::OnConstructed() {
    CanvasControl::OnConstructed();
    draw = Draw().Subscribe([this](ui::CanvasControl&, ui::CanvasDrawContext& context) {
        // The cast holds only as long as CreateDrawContext returns a TextViewDrawContext.
        TextViewCanvasRenderer(view).Render(static_cast<TextViewDrawContext&>(context));
    });
}

std::unique_ptr<ui::CanvasDrawContext> TextViewCanvasControl::CreateDrawContext(platform::DrawingSession& renderer,
                                                                                const Rect& bounds) {
    return std::make_unique<TextViewDrawContext>(view, *this, renderer, bounds);
}

bool TextViewCanvasControl::IsOpaque() {
    return view.DefaultBackgroundColor().a == 255;
}

// One frame

static std::vector<Ref<TextViewLine>> FindLinesToDraw(TextViewDrawContext& context) {
    // Brings the clip into the text area's coordinates, in which lines have their bounds. This
    // needs SetTextAreaBounds and the scale to come first, as they do in Render.
    Rect stale = context.PlatformRenderer().ClipBounds().Offset({0, -context.TextAreaBounds().y});
    std::vector<Ref<TextViewLine>> lines;
    for (const auto& line : context.View().VisibleViewLines()) {
        Rect bounds = line->Bounds();
        // Some letters reach beyond their line.
        bounds = bounds.Inflate(0, bounds.height / 2);
        if (bounds.Bottom() > stale.Top() && bounds.Top() < stale.Bottom()) lines.push_back(line);
    }
    return lines;
}

void TextViewCanvasRenderer::Render(TextViewDrawContext& context) const {
    view.ViewLineManager().PerformLayout();
    double zoom = view.ZoomLevel();
    Rect viewport = view.TextAreaViewportBounds();
    // The canvas lies within the view's border.
    Point origin = viewport.Position() - Point{view.BorderThickness().left, view.BorderThickness().top};
    // The text area is drawn under the scale, so its origin is divided by the zoom: 60 canvas
    // units at zoom 2 become 30. The size is unzoomed already.
    context.SetTextAreaBounds(Rect({origin.x / zoom, origin.y / zoom}, view.TextAreaSize()));

    context.FillRectangle(context.Bounds(), context.GetBrush(DisplayBrush::PlainTextBackground));
    // Drawn outside the scale, so these margins keep their size whatever the zoom.
    DrawFixedMargins(context);
    {
        auto scale = context.PushScaleTransform(zoom);
        context.SetViewLines(FindLinesToDraw(context));
        DrawScrollableMargins(context);
        DrawTextAreaLayers(context);
    }
    view.OnRendered();
}

/// In the same places where the margins' elements stand.
static void DrawMargins(TextViewDrawContext& context, const EditorView& view, const Rect& bounds, bool areFixed) {
    MarginArrangement arrangement(bounds);
    for (const auto& margin : std::views::reverse(view.Margins())) {
        // Margins of the other kind are skipped before Take, so they use up no room here.
        if (IsFixed(margin->Placement()) != areFixed) continue;
        Rect place = arrangement.Take(*margin);
        if (place.IsEmpty() || place.width == 0 || place.height == 0) continue;
        // The margin finds its place in the context's bounds, and the clip keeps it from painting
        // outside. Both scopes end with the loop's step, so the next margin does not inherit them.
        auto boundsScope = context.PushBounds(place);
        auto clipScope = context.PushClip(place);
        margin->Draw(context);
    }
}

void TextViewCanvasRenderer::DrawFixedMargins(TextViewDrawContext& context) const {
    if (auto* editorView = base::As<EditorView>(&view)) DrawMargins(context, *editorView, context.Bounds(), true);
}

void TextViewCanvasRenderer::DrawScrollableMargins(TextViewDrawContext& context) const {
    if (auto* page = base::As<PrinterView>(&view)) page->DrawMargins(context);
    auto* editorView = base::As<EditorView>(&view);
    if (!editorView) return;
    Rect host = view.ScrollableContentHostBounds();
    double zoom = view.ZoomLevel();
    // The host's bounds are zoomed and the scale is in force, so a width of 800 at zoom 2 is
    // passed as 400.
    DrawMargins(context, *editorView, {host.x / zoom, host.y / zoom, host.width / zoom, host.height / zoom}, false);
}

void TextViewCanvasRenderer::DrawTextAreaLayers(TextViewDrawContext& context) const {
    auto bounds = context.PushBounds(context.TextAreaBounds());
    auto clip = context.PushClip(context.TextAreaBounds());
    // Layers are painted in the stack's order, so a later one covers an earlier one.
    for (const auto& layer : view.TextArea()->Layers()) layer->Draw(context);
}

}  // namespace veltramond::editor
