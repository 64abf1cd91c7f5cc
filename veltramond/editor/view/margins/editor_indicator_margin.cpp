/*
 * Draws the glyphs of indicator tags beside the rows that are in view. An aggregator, made once on
 * construction, collects the tags, and news from it asks the view to render again. Each drawing
 * then queries the tags row by row, drops those that collapsed text hides, and lets each remaining
 * tag draw its own glyph.
 */
#include "veltramond/editor/view/margins/editor_indicator_margin.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/text_view_draw_context.h"

#include <algorithm>

namespace veltramond::editor {

EditorIndicatorMargin::EditorIndicatorMargin(EditorView& view)
    : EditorViewMargin(view, EditorViewMarginKeys::Indicator, EditorViewMarginPlacement::ScrollableLeft,
                       {{std::u16string(EditorViewMarginKeys::LineNumber), text::OrderPlacement::After},
                        {std::u16string(EditorViewMarginKeys::Selection), text::OrderPlacement::After},
                        {std::u16string(EditorViewMarginKeys::Outlining), text::OrderPlacement::After}}) {}

void EditorIndicatorMargin::OnConstructed() {
    EditorViewMargin::OnConstructed();
    tags = View().CreateTagAggregator<IIndicatorTag>();
    tagsChanged = tags->TagsChanged().Subscribe([this](auto&, auto&) { View().InvalidateRender(); });
}

void EditorIndicatorMargin::UpdateVisibility() {
    bool isVisible = View().Corvanta().IsIndicatorMarginVisible();
    SetVisibility(isVisible ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

/// A bookmark belongs to the start of its line, which may still be seen; the others to all of their text.
bool EditorIndicatorMargin::IsHidden(const text::TagSnapshotRange<IIndicatorTag>& tagRange) const {
    text::TextRange range = tagRange.snapshotRange.TextRange();
    text::TextRange hidden = View().CollapsedRegionManager()->GetCollapsedRange(range.startOffset);
    // A deleted range means that no collapsed region covers the start of the tag.
    if (hidden.IsDeleted()) return false;
    // A region that begins right at the bookmark leaves it visible; one that begins earlier hides
    // it.
    if (base::As<BookmarkIndicatorTag>(tagRange.tag)) return hidden.startOffset < range.startOffset;
    // The start is known to be hidden, so the last character decides. A tag over 10 to 20 stays
    // when 5 to 15 is collapsed, since character 19 can be seen, and goes when 5 to 30 is. A tag
    // without length has no last character to test.
    return range.IsZeroLength() || hidden.IntersectsWith(range.endOffset - 1);
}

void EditorIndicatorMargin::Draw(TextViewDrawContext& context) {
    const Rect& bounds = context.Bounds();
    if (const auto& background = context.GetBrush(DisplayBrush::IndicatorMarginBackground))
        context.FillRectangle(bounds, background);
    for (const auto& line : context.ViewLines()) {
        Rect text = line->TextBounds();
        // Rows count y from the top of the text area, hence the margin's own y is added. Padding
        // wider than the margin gives a width of 0, not a negative one.
        Rect place(bounds.x + Padding().left, bounds.y + text.y, std::max(0.0, bounds.width - Padding().Horizontal()),
                   text.height);
        for (const auto& tagRange : tags->GetTags(line->SnapshotRangeIncludingLineTerminator())) {
            // A tag that spans several rows is found on each of them, but its glyph belongs where
            // it starts.
            bool startsHere = line->TextRange().IntersectsWith(tagRange.snapshotRange.StartOffset());
            if (startsHere && !IsHidden(tagRange)) tagRange.tag->DrawGlyph(context, *line, tagRange, place);
        }
    }
}

}  // namespace veltramond::editor
