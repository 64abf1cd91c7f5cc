/*
 * Draws a coloured mark beside the visible lines for which the document's undo history reports a
 * change. The colour comes from the view's highlighting styles, with a built-in default behind it.
 * UpdateVisibility sets the right padding that both MeasureOverride and Draw reckon with, so the
 * marks keep their width when that room comes or goes. Presses are left to the base class.
 */
#include "veltramond/editor/view/margins/editor_selection_margin.h"

#include "veltramond/editor/highlighting/display_item_classification_types.h"
#include "veltramond/editor/highlighting/display_item_defaults.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/text_view_draw_context.h"
#include "veltramond/text/model/undo_history.h"

#include <algorithm>

namespace veltramond::editor {

EditorSelectionMargin::EditorSelectionMargin(EditorView& view)
    : LineSelectionMargin(view, EditorViewMarginKeys::Selection, EditorViewMarginPlacement::ScrollableLeft,
                          {{std::u16string(EditorViewMarginKeys::Outlining), text::OrderPlacement::After}}) {}

void EditorSelectionMargin::UpdateVisibility() {
    const auto& corvanta = View().Corvanta();
    SetVisibility(corvanta.IsSelectionMarginVisible() ? platform::Visibility::Visible : platform::Visibility::Collapsed);
    // Where no folds stand between the marks and the text, letters need some room.
    constexpr double Room = 4;
    SetPadding({0, 0, corvanta.IsOutliningMarginVisible() ? 0 : Room, 0});
}

Size EditorSelectionMargin::MeasureOverride(Size available) {
    Size size = LineSelectionMargin::MeasureOverride(available);
    // The base class decides only the height. A minimum width of 10 with a right padding of 4
    // gives 14.
    return {MinWidth() + Padding().Horizontal(), size.height};
}

static Color GetMarkColor(const EditorView& view, text::SavePointChangeType changeType) {
    using Items = DisplayItemClassificationTypes;
    using text::SavePointChangeType;
    auto [item, defaultColor] = [&]() -> std::pair<const text::IClassificationType&, Color> {
        switch (changeType) {
            case SavePointChangeType::SavedChanges:
                return {*Items::SavedChangesMark(), DisplayItemDefaults::SavedChangedMarkColor};
            case SavePointChangeType::RevertedChanges:
                return {*Items::RevertedChangesMark(), DisplayItemDefaults::RevertedChangedMarkColor};
            // Draw skips lines without a change before it asks for a colour, so None does not
            // arrive here from there.
            default:
                return {*Items::UnsavedChangesMark(), DisplayItemDefaults::UnsavedChangedMarkColor};
        }
    }();
    auto style = view.HighlightingStyleRegistry()->GetHighlightingStyle(item);
    // A style may be missing, or be there without a background; both lead to the default.
    return style && style->Background() ? *style->Background() : defaultColor;
}

void EditorSelectionMargin::Draw(TextViewDrawContext& context) {
    constexpr double Gap = 2;
    const Rect& bounds = context.Bounds();
    // With a width of 14 and a padding of 4 the mark is 14 - 4 - 4 = 6 wide. In a very narrow
    // margin it stays at 1.
    double width = std::max(1.0, bounds.width - Padding().right - 2 * Gap);
    context.FillRectangle(bounds, context.GetBrush(DisplayBrush::SelectionMarginBackground));
    if (!View().Corvanta().AreLineModificationMarksVisible()) return;

    const auto& history = View().Corvanta().Document()->UndoHistory();
    for (const auto& line : context.ViewLines()) {
        // One view line can cover several document lines, as when a region is folded, so a range
        // of lines is asked for.
        auto changeType = history.GetChangeTypeForLineRange(line->StartPosition().line, line->EndPosition().line);
        if (changeType == text::SavePointChangeType::None) continue;
        Rect mark(bounds.x + Gap, bounds.y + line->Bounds().y, width, line->Bounds().height);
        context.FillRectangle(mark, GetMarkColor(View(), changeType));
    }
}

}  // namespace veltramond::editor
