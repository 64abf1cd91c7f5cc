/*
 * Keeps the decorations of each row in step with its text and tags, by removing and making them
 * anew row by row. Layouts bring the rows that are new, changed, moved or gone. Changed tags are
 * handled at once when the lines are settled; otherwise `haveTagsChanged` puts them off to the
 * next layout. Derived classes add the adornments and can ask GetDecorationBounds where a tag
 * shows.
 */
#include "veltramond/editor/view/adornments/decoration_adornment_manager.h"

#include "veltramond/editor/view/adornments/text_area_layer_stack.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"

#include <utility>

namespace veltramond::editor {

void DecorationAdornmentManager::OnConstructed() {
    AdornmentManagerBase::OnConstructed();
    layout = View().TextAreaLayout().Subscribe(
        [this](TextView&, const TextViewTextAreaLayoutEventArgs& arguments) { OnTextAreaLayout(arguments); });
}

void DecorationAdornmentManager::OnTextAreaLayout(const TextViewTextAreaLayoutEventArgs& arguments) {
    auto& layer = *AdornmentLayer();
    // A pending change of tags may concern any row, so all are done and the lists of added and
    // translated rows are not needed. The flag is cleared before the work.
    if (std::exchange(haveTagsChanged, false)) {
        for (const auto& line : View().ViewLineManager().ToldViewLines())
            AdornAnew(AdornmentChangeReason::TagsChanged, line);
    } else {
        for (const auto& line : arguments.addedOrUpdatedViewLines)
            AdornAnew(AdornmentChangeReason::ViewLineAddedOrUpdated, line);
        // Not moved: some may have come since the line stood where it does now.
        for (const auto& line : arguments.translatedViewLines)
            AdornAnew(AdornmentChangeReason::ViewLineAddedOrUpdated, line);
    }
    // Needed in both cases, since a row that is gone is not adorned anew and would leave its
    // adornments behind.
    for (const auto& line : arguments.removedViewLines) {
        layer.RemoveAdornments(AdornmentChangeReason::ViewLineRemoved, layer.FindAdornments(*line));
    }
}

void DecorationAdornmentManager::AdornAnew(AdornmentChangeReason reason, const Ref<TextViewLine>& viewLine) {
    // Old ones go first, or each pass would add a second set to the row.
    AdornmentLayer()->RemoveAdornments(reason, AdornmentLayer()->FindAdornments(*viewLine));
    AddAdornmentsToViewLine(reason, viewLine);
}

std::vector<TextBounds> DecorationAdornmentManager::GetDecorationBounds(const TextViewLine& viewLine,
                                                                        const text::TextSnapshotRange& tagRange) const {
    auto range = text::TextRange::Intersect(viewLine.TextRangeIncludingLineTerminator(), tagRange.TextRange());
    // The tag and the row have nothing in common.
    if (range.IsDeleted()) return {};
    if (range.IsZeroLength()) {
        // Tags without text have nothing to decorate, but for one that marks the end of the document.
        bool isAtDocumentEnd = viewLine.IsLastLine() && tagRange.StartOffset() == viewLine.EndOffset();
        auto bounds = isAtDocumentEnd ? viewLine.GetTextBounds(range) : std::vector<TextBounds>();
        return bounds.size() == 1 ? bounds : std::vector<TextBounds>();
    }

    std::vector<TextBounds> found;
    text::TextSnapshotRange tagged(viewLine.Snapshot(), range);
    auto* regions = View().CollapsedRegionManager();
    // Without a region manager nothing is hidden, and the inverse below is the whole range.
    auto hidden = regions ? regions->GetCollapsedRanges(tagged) : text::NormalizedTextSnapshotRangeCollection();
    // With 10 to 30 tagged and 15 to 20 collapsed, bounds are found for 10 to 15 and 20 to 30, so
    // nothing is drawn for the hidden part.
    for (const auto& visible : hidden.GetInverse(tagged)) {
        auto bounds = viewLine.GetTextBounds(visible.TextRange());
        found.insert(found.end(), bounds.begin(), bounds.end());
    }
    return found;
}

void DecorationAdornmentManager::OnTagsChanged(const text::TagsChangedEventArgs& arguments) {
    auto& lineManager = View().ViewLineManager();
    if (!lineManager.IsSettled()) {
        // The text, the lines or their places will be others. To ask for them now might lay out half an edit.
        haveTagsChanged = true;
        // Brings about the layout in which the flag is read.
        View().TextArea()->InvalidateArrange();
        return;
    }
    const auto& snapshot = View().CurrentSnapshot();
    const auto& changed = arguments.snapshotRange;
    // A deleted range, or one of another document, cannot be translated. The whole text counts as
    // changed then.
    bool isOfThisText = !changed.IsDeleted() && changed.Snapshot()->Version()->IsOfSameDocument(*snapshot->Version());
    text::TextRange range = isOfThisText ? changed.TranslateTo(snapshot, text::TextRangeTrackingModes::Default).TextRange()
                                         : snapshot->TextRange();
    for (const auto& line : lineManager.VisibleViewLines()) {
        // An empty last line overlaps nothing, but it may be where the change ends.
        bool isTouchedAtEnd = line->IsLastLine() && (line->TextRange().IsZeroLength() || range.IsZeroLength()) &&
                              range.IntersectsWith(line->EndOffset());
        // The line terminator is included, so a change of just the line break still reaches its
        // row.
        if (!line->TextRangeIncludingLineTerminator().OverlapsWith(range) && !isTouchedAtEnd) continue;
        AdornAnew(AdornmentChangeReason::TagsChanged, line);
    }
}

}  // namespace veltramond::editor
