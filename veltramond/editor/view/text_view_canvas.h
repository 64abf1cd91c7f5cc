#pragma once

#include "veltramond/editor/view/text_view_draw_context.h"
#include "veltramond/ui/drawing/canvas_control.h"

namespace veltramond::editor {

/// The surface on which a view draws all that it shows: text, margins and layers. Part of its view; panels above it only say
/// where things are.
class TextViewCanvasControl final : public ui::CanvasControl {
    CLASS(TextViewCanvasControl, ui::CanvasControl)
public:
    explicit TextViewCanvasControl(TextView& view, bool isForPrinter = false);

protected:
    std::unique_ptr<ui::CanvasDrawContext> CreateDrawContext(platform::DrawingSession& renderer,
                                                             const Rect& bounds) override;
    void OnConstructed() override;
    bool IsOpaque() override;

private:
    TextView& view;
    Subscription draw;
};

/// Draws one frame of a view, from the background up: the margins that stay, those that scroll and zoom with the text, then
/// the layers of the text area.
class TextViewCanvasRenderer {
public:
    explicit TextViewCanvasRenderer(TextView& view) : view(view) {}

    void Render(TextViewDrawContext& context) const;

private:
    void DrawFixedMargins(TextViewDrawContext& context) const;
    void DrawScrollableMargins(TextViewDrawContext& context) const;
    void DrawTextAreaLayers(TextViewDrawContext& context) const;

    TextView& view;
};

}  // namespace veltramond::editor
