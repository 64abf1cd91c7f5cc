#include "veltramond/editor/editing/selection_actions.h"

#include "veltramond/editor/editing/caret_destinations.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/text_position_finder.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextPosition;
using text::TextPositionRange;
using BatchOptions = EditorViewSelection::BatchOptions;

static bool CanSelect(EditorView& view, SelectionModes mode) {
    return view.Corvanta().IsSelectionModeAllowed(mode);
}

// Ranges that keep their anchors

static void MoveEnds(EditorView& view, const CaretDestinations::Positions& positions) {
    auto& selection = view.Selection();
    if (!CanSelect(view, selection.Mode())) return;
    // A caret that stays where it is comes back into view all the same.
    auto batch = selection.CreateBatch(BatchOptions::ForceSelectionChangedEvent);
    std::vector<TextPositionRange> ranges(selection.Ranges().begin(), selection.Ranges().end());
    for (size_t i = 0; i < ranges.size(); ++i) ranges[i].endPosition = positions[i];
    if (ranges.size() == 1) return selection.SelectRange(ranges.front());
    selection.SelectRanges(std::move(ranges));
}

void SelectLeftAction::Execute(EditorView& view) {
    MoveEnds(view, CaretDestinations::FindCharacter(view, -1, view.Selection().Mode() == SelectionModes::Block));
}

void SelectRightAction::Execute(EditorView& view) {
    MoveEnds(view, CaretDestinations::FindCharacter(view, 1, view.Selection().Mode() == SelectionModes::Block));
}

void SelectToNextWordAction::Execute(EditorView& view) {
    MoveEnds(view, CaretDestinations::FindNextWord(view));
}

void SelectToPreviousWordAction::Execute(EditorView& view) {
    MoveEnds(view, CaretDestinations::FindPreviousWord(view));
}

void SelectToLineStartAction::Execute(EditorView& view) {
    MoveEnds(view, CaretDestinations::FindLineStart(view));
}

void SelectToLineStartAfterIndentationAction::Execute(EditorView& view) {
    MoveEnds(view, CaretDestinations::FindLineStartAfterIndentation(view));
}

void SelectToLineEndAction::Execute(EditorView& view) {
    MoveEnds(view, CaretDestinations::FindLineEnd(view));
}

static void MoveEndsByLines(EditorView& view, int lineDelta, bool forceVirtualSpace) {
    auto batch = view.Selection().CreateBatch(BatchOptions::NoPreferredCaretHorizontalLocationsUpdate);
    MoveEnds(view, CaretDestinations::FindLine(view, lineDelta, forceVirtualSpace));
}

void SelectUpAction::Execute(EditorView& view) {
    MoveEndsByLines(view, -1, view.Selection().Mode() == SelectionModes::Block);
}

void SelectDownAction::Execute(EditorView& view) {
    MoveEndsByLines(view, 1, view.Selection().Mode() == SelectionModes::Block);
}

static void MoveEndsByPages(EditorView& view, int pageDelta) {
    if (!CanSelect(view, view.Selection().Mode())) return;
    int lineDelta = pageDelta * view.VisibleViewLines().FullyVisibleCount();
    view.Scroller().ScrollVerticallyByLine(lineDelta);
    MoveEndsByLines(view, lineDelta, false);
}

void SelectPageUpAction::Execute(EditorView& view) {
    MoveEndsByPages(view, -1);
}

void SelectPageDownAction::Execute(EditorView& view) {
    MoveEndsByPages(view, 1);
}

// One range

static void SelectTo(EditorView& view, const std::optional<TextPosition>& position, BatchOptions options) {
    if (!position || !CanSelect(view, view.Selection().Mode())) return;
    auto batch = view.Selection().CreateBatch(options);
    view.Selection().SetEndPosition(*position);
}

void SelectToVisibleTopAction::Execute(EditorView& view) {
    SelectTo(view, CaretDestinations::FindVisibleTop(view), BatchOptions::NoPreferredCaretHorizontalLocationsUpdate);
}

void SelectToVisibleBottomAction::Execute(EditorView& view) {
    SelectTo(view, CaretDestinations::FindVisibleBottom(view), BatchOptions::NoPreferredCaretHorizontalLocationsUpdate);
}

void SelectToDocumentStartAction::Execute(EditorView& view) {
    SelectTo(view, TextPosition::Zero, BatchOptions::ForceSelectionChangedEvent);
}

void SelectToDocumentEndAction::Execute(EditorView& view) {
    SelectTo(view, view.OffsetToPosition(view.CurrentSnapshot()->Length()), BatchOptions::ForceSelectionChangedEvent);
}

void SelectAllAction::Execute(EditorView& view) {
    if (!CanSelect(view, SelectionModes::ContinuousStream)) return;
    bool scrolls = view.Corvanta().ScrollToCaretOnSelectAll();
    auto batch = view.Selection().CreateBatch(scrolls ? BatchOptions::None : BatchOptions::NoScrollToCaret);
    view.Selection().SelectRange(view.CurrentSnapshot()->TextRange(), SelectionModes::ContinuousStream);
}

void SelectWordAction::Execute(EditorView& view) {
    if (!CanSelect(view, SelectionModes::ContinuousStream)) return;
    text::TextRange word = view.GetCurrentWordTextRange();
    // It ends where text is hidden.
    auto& regions = *view.CollapsedRegionManager();
    if (regions.GetVisibleOffset(word.startOffset, false) < word.startOffset) {
        word.startOffset = regions.GetVisibleOffset(word.startOffset, true);
    }
    word.endOffset = regions.GetVisibleOffset(word.endOffset, false);
    view.Selection().SelectRange(word, SelectionModes::ContinuousStream);
}

// Blocks

static void SelectBlockTo(EditorView& view, const TextPosition& caret) {
    if (!CanSelect(view, SelectionModes::Block)) return;
    view.Selection().SelectRange({view.Selection().StartPosition(), caret}, SelectionModes::Block);
}

static void SelectBlockByCharacter(EditorView& view, int characterDelta) {
    const TextPosition& caret = view.Selection().EndPosition();
    SelectBlockTo(view, view.PositionFinder().GetPositionForCharacterDelta(caret, characterDelta, false, true));
}

static void SelectBlockByLine(EditorView& view, int lineDelta) {
    auto batch = view.Selection().CreateBatch(BatchOptions::NoPreferredCaretHorizontalLocationsUpdate);
    auto positions = CaretDestinations::FindLine(view, lineDelta, true);
    SelectBlockTo(view, positions[static_cast<size_t>(view.Selection().Ranges().PrimaryIndex())]);
}

void SelectBlockLeftAction::Execute(EditorView& view) {
    SelectBlockByCharacter(view, -1);
}

void SelectBlockRightAction::Execute(EditorView& view) {
    SelectBlockByCharacter(view, 1);
}

void SelectBlockUpAction::Execute(EditorView& view) {
    SelectBlockByLine(view, -1);
}

void SelectBlockDownAction::Execute(EditorView& view) {
    SelectBlockByLine(view, 1);
}

void SelectBlockToNextWordAction::Execute(EditorView& view) {
    int32_t word = view.PositionFinder().FindNextWordStart();
    SelectBlockTo(view, view.OffsetToPosition(view.CollapsedRegionManager()->GetVisibleOffset(word, true)));
}

void SelectBlockToPreviousWordAction::Execute(EditorView& view) {
    int32_t word = view.PositionFinder().FindPreviousWordStart();
    SelectBlockTo(view, view.OffsetToPosition(view.CollapsedRegionManager()->GetVisibleOffset(word, false)));
}

// Collapsing

bool CollapseSelectionAction::CanExecute(EditorView& view) const {
    return !view.Selection().IsLoneCaret();
}

void CollapseSelectionAction::Execute(EditorView& view) {
    auto& selection = view.Selection();
    if (selection.Ranges().Count() > 1) return selection.SelectRange(TextPositionRange(selection.PositionRange()));
    bool isAnchorLeft = view.Corvanta().SelectionCollapsesToAnchor();
    const TextPosition& caret = isAnchorLeft ? selection.StartPosition() : selection.EndPosition();
    selection.SetCaretPosition(caret);
}

template <class Side>
static void CollapseTo(EditorView& view, Side side) {
    auto ranges = view.Selection().GetPositionRanges();
    for (auto& range : ranges) range = TextPositionRange((range.*side)());
    view.Selection().SelectRanges(std::move(ranges));
}

static bool HasSelectedText(EditorView& view) {
    return !std::ranges::all_of(view.Selection().Ranges(), &TextPositionRange::IsZeroLength);
}

bool CollapseSelectionLeftAction::CanExecute(EditorView& view) const {
    return HasSelectedText(view);
}

void CollapseSelectionLeftAction::Execute(EditorView& view) {
    CollapseTo(view, &TextPositionRange::FirstPosition);
}

bool CollapseSelectionRightAction::CanExecute(EditorView& view) const {
    return HasSelectedText(view);
}

void CollapseSelectionRightAction::Execute(EditorView& view) {
    CollapseTo(view, &TextPositionRange::LastPosition);
}

}  // namespace veltramond::editor
