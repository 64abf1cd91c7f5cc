/*
 * Turns caret commands into a new selection. Most actions ask CaretDestinations for one position
 * per selected range and pass the list to MoveCarets, which replaces the selection with it.
 * Vertical moves do so inside a selection batch that keeps the preferred horizontal locations,
 * because CaretDestinations reads those to choose the column. Moves to the edges of the view or of
 * the document hand over a single position, so just one caret is left.
 */
#include "veltramond/editor/editing/caret_actions.h"

#include "veltramond/editor/editing/caret_destinations.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/text_position_finder.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextPosition;
using text::TextPositionRange;
using BatchOptions = EditorViewSelection::BatchOptions;

/// Carets that stay where they are come back into view all the same.
static void MoveCarets(EditorView& view, const CaretDestinations::Positions& positions) {
    view.Selection().SelectRanges({positions.begin(), positions.end()});
}

// Characters and words

void MoveLeftAction::Execute(EditorView& view) {
    // Collapsing is the whole step: the early return keeps the carets from also moving by a
    // character.
    if (EditorCommands::CollapseSelectionLeft()->CanExecute(view)) return view.Selection().CollapseLeft();
    MoveCarets(view, CaretDestinations::FindCharacter(view, -1));
}

void MoveRightAction::Execute(EditorView& view) {
    if (EditorCommands::CollapseSelectionRight()->CanExecute(view)) return view.Selection().CollapseRight();
    MoveCarets(view, CaretDestinations::FindCharacter(view, 1));
}

/// Below the document there are no words. Carets go by characters there, as far as they may.
static void MoveCaretsByWord(EditorView& view, CaretDestinations::Positions positions, int characterDelta) {
    // The iterator runs in step with the ranges, so positions must hold one entry per range in the
    // same order. FindNextWord and FindPreviousWord give exactly that.
    auto position = positions.begin();
    for (const auto& range : view.Selection().Ranges()) {
        const TextPosition& caret = range.endPosition;
        // Going left is open down to column 0, but going right needs virtual space. From column 3
        // with a delta of 1 the caret gets to 4 with virtual space and stays at 3 without; from 0
        // with -1, the max keeps it at 0.
        bool canMove = characterDelta < 0 || view.Corvanta().IsVirtualSpaceAtLineEndEnabled();
        if (view.IsVirtualLine(caret)) {
            *position = {caret.line, std::max(0, caret.character + (canMove ? characterDelta : 0))};
        }
        ++position;
    }
    MoveCarets(view, positions);
}

void MoveToNextWordAction::Execute(EditorView& view) {
    MoveCaretsByWord(view, CaretDestinations::FindNextWord(view), 1);
}

void MoveToPreviousWordAction::Execute(EditorView& view) {
    MoveCaretsByWord(view, CaretDestinations::FindPreviousWord(view), -1);
}

// The ends of lines

void MoveToLineStartAction::Execute(EditorView& view) {
    MoveCarets(view, CaretDestinations::FindLineStart(view));
}

void MoveToLineStartAfterIndentationAction::Execute(EditorView& view) {
    MoveCarets(view, CaretDestinations::FindLineStartAfterIndentation(view));
}

void MoveToLineEndAction::Execute(EditorView& view) {
    MoveCarets(view, CaretDestinations::FindLineEnd(view));
}

static void MoveToTextOfNeighbour(EditorView& view, int lineDelta) {
    CaretDestinations::Positions positions;
    for (const auto& range : view.Selection().Ranges()) {
        // No preferred location is given, since just the row matters here: GetTextStart replaces
        // the column.
        TextPosition neighbour = view.PositionFinder().GetPositionForLineDelta(range.endPosition, lineDelta);
        positions.push_back(CaretDestinations::GetTextStart(view, neighbour));
    }
    MoveCarets(view, positions);
}

void MoveToNextLineStartAfterIndentationAction::Execute(EditorView& view) {
    MoveToTextOfNeighbour(view, 1);
}

void MoveToPreviousLineStartAfterIndentationAction::Execute(EditorView& view) {
    MoveToTextOfNeighbour(view, -1);
}

// Up and down

static void MoveByLines(EditorView& view, int lineDelta) {
    // The batch has to live until MoveCarets is done. Otherwise a caret passing a short line would
    // take that line's end as its preferred column and not come back to the old one.
    auto batch = view.Selection().CreateBatch(BatchOptions::NoPreferredCaretHorizontalLocationsUpdate);
    MoveCarets(view, CaretDestinations::FindLine(view, lineDelta));
}

static void MoveByPages(EditorView& view, int pageDelta) {
    // Counted before scrolling, so that view and carets move by the same number of rows. With 40
    // rows fully visible, a page up is -40.
    int lineDelta = pageDelta * view.VisibleViewLines().FullyVisibleCount();
    view.Scroller().ScrollVerticallyByLine(lineDelta);
    MoveByLines(view, lineDelta);
}

void MoveUpAction::Execute(EditorView& view) {
    MoveByLines(view, -1);
}

void MoveDownAction::Execute(EditorView& view) {
    MoveByLines(view, 1);
}

void MovePageUpAction::Execute(EditorView& view) {
    MoveByPages(view, -1);
}

void MovePageDownAction::Execute(EditorView& view) {
    MoveByPages(view, 1);
}

// With one caret left

static void MoveToVisible(EditorView& view, const std::optional<TextPosition>& position) {
    // Without a fully visible row the selection stays as it is; it is not even collapsed.
    if (!position) return;
    auto batch = view.Selection().CreateBatch(BatchOptions::NoPreferredCaretHorizontalLocationsUpdate);
    view.Selection().SelectRange(TextPositionRange(*position));
}

void MoveToVisibleTopAction::Execute(EditorView& view) {
    MoveToVisible(view, CaretDestinations::FindVisibleTop(view));
}

void MoveToVisibleBottomAction::Execute(EditorView& view) {
    MoveToVisible(view, CaretDestinations::FindVisibleBottom(view));
}

void MoveToDocumentStartAction::Execute(EditorView& view) {
    MoveCarets(view, {TextPosition::Zero});
}

void MoveToDocumentEndAction::Execute(EditorView& view) {
    // The snapshot's length is the offset behind the last character, so the caret ends in the text
    // and not on a virtual line below it.
    MoveCarets(view, {view.OffsetToPosition(view.CurrentSnapshot()->Length())});
}

}  // namespace veltramond::editor
