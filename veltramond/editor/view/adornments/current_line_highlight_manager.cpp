/*
 * Draws a band behind the row with the caret, through one adornment that stays in the highlight
 * layer until the manager closes. Changes of the active view and layouts only decide whether it is
 * active; where the band lies is worked out anew in each Draw.
 */
#include "veltramond/editor/view/adornments/current_line_highlight_manager.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/text_view_draw_context.h"
#include "veltramond/ui/drawing/geometry_extensions.h"

namespace veltramond::editor {

CurrentLineHighlightManager::CurrentLineHighlightManager(EditorView& view)
    : AdornmentManagerBase(view, AdornmentLayerDefinitions::Highlight(), false), view(view) {}

void CurrentLineHighlightManager::OnConstructed() {
    AdornmentManagerBase::OnConstructed();
    // The bounds are empty because Draw takes them from the current row.
    highlight = AdornmentLayer()->AddAdornment(
        AdornmentChangeReason::Other, [this](TextViewDrawContext& context, auto&) { Draw(context); }, Rect());
    events.push_back(view.Corvanta().ActiveViewChanged().Subscribe([this](auto&, auto&) { UpdateIsActive(); }));
    events.push_back(view.TextAreaLayout().Subscribe([this](auto&, auto&) { UpdateIsActive(); }));
}

void CurrentLineHighlightManager::OnClosed() {
    events.clear();
    AdornmentLayer()->RemoveAdornment(AdornmentChangeReason::ManagerClosed, highlight);
}

void CurrentLineHighlightManager::UpdateIsActive() {
    SetIsActive(view.Corvanta().IsCurrentLineHighlightingEnabled() && view.IsActive());
}

void CurrentLineHighlightManager::Draw(TextViewDrawContext& context) const {
    constexpr double BorderThickness = 2;
    // The adornment is called back even while inactive, so this is what hides the band.
    if (!IsActive()) return;
    auto line = view.CurrentViewLine();
    if (line->Visibility() == TextViewLineVisibility::Hidden) return;

    const Rect& area = context.TextAreaBounds();
    // A row at y 40 in a text area that starts at y 10 gets its band at y 50.
    Rect band(area.x, area.y + line->TextBounds().y, area.width, line->TextBounds().height);
    band = ui::RectExtensions::RoundToPixels(band);
    // Filled first, or the background would cover the inner half of the border.
    context.FillRectangle(band, context.GetBrush(DisplayBrush::CurrentLineBackground));
    context.DrawRectangle(band, context.GetPen(DisplayBrush::CurrentLineBorder, BorderThickness));
}

}  // namespace veltramond::editor
