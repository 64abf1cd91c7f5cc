#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/ui/drawing/canvas_draw_context.h"

#include <array>
#include <optional>
#include <vector>

namespace veltramond::editor {

class TextView;
class TextViewLine;

/// What the parts of an editor are painted with. A setting of the control wins over the style of the part, and that over the
/// default; some have no default.
enum class DisplayBrush {
    PlainTextBackground,
    CollapsibleRegionBackground,
    CollapsibleRegionForeground,
    CurrentLineBackground,
    CurrentLineBorder,
    DelimiterMatchingBackground,
    InactiveSelectedTextBackground,
    IndentationGuidesBackground,
    IndicatorMarginBackground,
    LineNumberMarginBackground,
    LineNumberMarginForeground,
    OutliningMarginBackground,
    OutliningMarginSquareBackground,
    OutliningMarginSquareForeground,
    OutliningMarginVerticalRuleForeground,
    RulerMarginBackground,
    RulerMarginForeground,
    SelectedTextBackground,
    SelectionMarginBackground,
    VisibleWhitespaceForeground,
    WordWrapGlyphMarginBackground,
    WordWrapGlyphMarginForeground,
    Count,
};

/// Draws one frame of a view.
class TextViewDrawContext final : public ui::CanvasDrawContext {
public:
    TextViewDrawContext(TextView& view, ui::CanvasControl& canvas, platform::DrawingSession& platformRenderer,
                        const Rect& bounds);

    TextView& View() const { return view; }
    /// Where the text area lies while the zoom is in force. Its lines start further left, by the horizontal scroll amount.
    const Rect& TextAreaBounds() const { return textAreaBounds; }
    void SetTextAreaBounds(const Rect& value) { textAreaBounds = value; }
    /// The lines to draw: when only a part of the view is drawn anew, those in that part.
    const std::vector<Ref<TextViewLine>>& ViewLines() const { return viewLines; }
    void SetViewLines(std::vector<Ref<TextViewLine>> value) { viewLines = std::move(value); }

    /// Null for what is not painted.
    const Ref<const platform::Brush>& GetBrush(DisplayBrush brush);
    /// Draws nothing when there is no such brush.
    ui::Pen GetPen(DisplayBrush brush, double thickness) { return {.brush = GetBrush(brush), .thickness = thickness}; }

private:
    Ref<const platform::Brush> ResolveBrush(DisplayBrush brush);

    TextView& view;
    Rect textAreaBounds;
    std::vector<Ref<TextViewLine>> viewLines;
    std::array<std::optional<Ref<const platform::Brush>>, static_cast<size_t>(DisplayBrush::Count)> brushes;
};

}  // namespace veltramond::editor
