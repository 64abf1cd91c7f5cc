/*
 * Draws a tick for each visible column and a number at every tenth, lined up with the text through
 * the view's character width and horizontal scrolling. Draw works everything out anew from the
 * view and keeps nothing between calls. Ticks and the bottom line share one colour, while numbers
 * use the ruler's foreground.
 */
#include "veltramond/editor/view/margins/editor_ruler_margin.h"

#include "veltramond/base/number_text.h"
#include "veltramond/base/rounding.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view_canvas.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/ui/drawing/text_layout.h"

#include <algorithm>
#include <cmath>

namespace veltramond::editor {

EditorRulerMargin::EditorRulerMargin(EditorView& view)
    : EditorViewMargin(view, EditorViewMarginKeys::Ruler, EditorViewMarginPlacement::ScrollableTop) {}

void EditorRulerMargin::UpdateVisibility() {
    bool isVisible = View().Corvanta().IsRulerMarginVisible();
    SetVisibility(isVisible ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

/// How much of the ruler's height stays free above the tick of a column.
static double GetGapAboveTick(int column) {
    // The share is free space, so a smaller one means a longer tick. In a ruler 22 high, column 10
    // gets 19 pixels, column 5 gets 11 and column 3 gets 6.
    if (column % 10 == 0) return 0.15;
    return column % 5 == 0 ? 0.5 : 0.75;
}

/// That of a frame which somebody chose for the control. One from the theme may not be seen on the ruler.
static std::optional<Color> GetLineColor(const EditorView& view) {
    return TextView::GetColor(view.GetOwnSetting(platform::Control::BorderBrushProperty()).As<Ref<platform::Brush>>());
}

void EditorRulerMargin::Draw(TextViewDrawContext& context) {
    constexpr double LabelGap = 2;
    const Rect& bounds = context.Bounds();
    context.FillRectangle(bounds, context.GetBrush(DisplayBrush::RulerMarginBackground));
    const auto& labelBrush = context.GetBrush(DisplayBrush::RulerMarginForeground);
    Color lineColor = GetLineColor(View()).value_or(platform::Paint(*labelBrush).color);
    context.FillRectangle({bounds.x, bounds.Bottom() - 1, bounds.width, 1}, lineColor);

    platform::Font font{.family = FontFamily(), .size = FontSize()};
    double textStart = context.TextAreaBounds().x + View().TextAreaPadding().left;
    // The lower limit keeps the division below from failing and moves each step at least one pixel
    // on, without which the loop might not reach its break.
    double columnWidth = std::max(1.0, View().DefaultCharacterWidth());
    double scrolled = View().ScrollState().horizontalAmount;
    // Scrolled by 85 with columns 8 wide, this starts at column 10, whose tick lies 5 pixels left
    // of the text's start and may still show in the padding.
    for (int column = static_cast<int>(scrolled / columnWidth);; ++column) {
        double x = base::RoundHalfAwayFromZero(textStart - scrolled + column * columnWidth);
        if (x >= context.TextAreaBounds().Right()) break;
        if (x < context.TextAreaBounds().x) continue;
        double gap = std::trunc(bounds.height * GetGapAboveTick(column));
        context.FillRectangle({x, bounds.y + gap, 1, std::max(0.0, bounds.height - gap)}, lineColor);
        if (column % 10 != 0) continue;
        auto label = View().Canvas()->CreateTextLayout(base::ToText(column), 0, font, platform::Paint(*labelBrush).color);
        context.DrawText(label->Lines().front(), {x + LabelGap, bounds.y});
    }
}

}  // namespace veltramond::editor
