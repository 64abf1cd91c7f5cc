/*
 * Scrolls the view by lines, pages, characters or to a place, and changes the zoom level. Apart
 * from scrolling by a line, which may pull a lone caret back into the visible part, the scrolling
 * commands leave the selection alone. Zoom commands act on the control rather than on the view,
 * and share one check of whether the keyboard may zoom.
 */
#include "veltramond/editor/editing/scrolling_actions.h"

#include "veltramond/editor/editing/caret_destinations.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"

namespace veltramond::editor {

using text::TextPosition;
using BatchOptions = EditorViewSelection::BatchOptions;

// By lines and pages

static void MoveLoneCaretTo(EditorView& view, const std::optional<TextPosition>& position) {
    if (!position) return;
    // The batch has to stay in scope while the range is selected. It keeps the preferred
    // horizontal location, so later vertical moves can still aim for the column the caret came
    // from.
    auto batch = view.Selection().CreateBatch(BatchOptions::NoPreferredCaretHorizontalLocationsUpdate);
    view.Selection().SelectRange(text::TextPositionRange(*position));
}

void ScrollUpAction::Execute(EditorView& view) {
    view.Scroller().ScrollVerticallyByLine(-1);
    // Looked up after scrolling, because the caret must be compared with the lines that are
    // visible now. With no fully visible line, the caret stays.
    auto last = FindLastFullyVisibleLine(view);
    bool isCaretBelow = last && view.Selection().CaretPosition() > last->EndPositionIncludingLineTerminator();
    // With several ranges nothing is moved, as selecting one position would drop the others.
    if (isCaretBelow && view.Selection().Ranges().Count() == 1) {
        MoveLoneCaretTo(view, CaretDestinations::FindVisibleBottom(view));
    }
}

void ScrollDownAction::Execute(EditorView& view) {
    view.Scroller().ScrollVerticallyByLine(1);
    auto first = FindFirstFullyVisibleLine(view);
    // Mirrors ScrollUp: scrolling down can leave the caret above the first full line, and it then
    // moves to the visible top.
    bool isCaretAbove = first && view.Selection().CaretPosition() < first->StartPosition();
    if (isCaretAbove && view.Selection().Ranges().Count() == 1) {
        MoveLoneCaretTo(view, CaretDestinations::FindVisibleTop(view));
    }
}

void ScrollPageUpAction::Execute(EditorView& view) {
    // A page is the number of lines shown in full: with 30 of them and one cut off, the view moves
    // by 30.
    view.Scroller().ScrollVerticallyByLine(-view.VisibleViewLines().FullyVisibleCount());
}

void ScrollPageDownAction::Execute(EditorView& view) {
    view.Scroller().ScrollVerticallyByLine(view.VisibleViewLines().FullyVisibleCount());
}

void ScrollLeftAction::Execute(EditorView& view) {
    // Horizontal steps are in pixels, one default character width at a time, whatever the width of
    // the characters shown.
    view.Scroller().ScrollByPixels(-view.DefaultCharacterWidth(), 0);
}

void ScrollRightAction::Execute(EditorView& view) {
    view.Scroller().ScrollByPixels(view.DefaultCharacterWidth(), 0);
}

// To a place

static void ScrollCaretLineTo(EditorView& view, TextViewVerticalAnchorPlacement placement) {
    // The caret's position is the anchor, and the placement says where in the view its line goes.
    // Whether the view may go beyond the last line follows the control's setting.
    view.Scroller().ScrollTo({.verticalAnchorTextPosition = view.Selection().CaretPosition(),
                              .verticalAnchorPlacement = placement,
                              .canScrollPastDocumentEnd = view.Corvanta().CanScrollPastDocumentEnd()});
}

void ScrollLineToVisibleTopAction::Execute(EditorView& view) {
    ScrollCaretLineTo(view, TextViewVerticalAnchorPlacement::Top);
}

void ScrollLineToVisibleMiddleAction::Execute(EditorView& view) {
    ScrollCaretLineTo(view, TextViewVerticalAnchorPlacement::Center);
}

void ScrollLineToVisibleBottomAction::Execute(EditorView& view) {
    ScrollCaretLineTo(view, TextViewVerticalAnchorPlacement::Bottom);
}

void ScrollToDocumentStartAction::Execute(EditorView& view) {
    view.Scroller().EnsureVisible(TextPosition::Zero);
}

void ScrollToDocumentEndAction::Execute(EditorView& view) {
    // The snapshot's length as an offset is the place after the last character, so this reaches
    // the end of the last line.
    view.Scroller().EnsureVisible(view.OffsetToPosition(view.CurrentSnapshot()->Length()));
}

// Zooming

bool ZoomActionBase::CanExecute(EditorView& view) const {
    // Other zoom modes may be allowed without this one, and then these actions cannot run.
    return Has(view.Corvanta().ZoomModesAllowed(), ZoomModes::Keyboard);
}

void ZoomInAction::Execute(EditorView& view) {
    view.Corvanta().IncrementZoomLevel(1);
}

void ZoomOutAction::Execute(EditorView& view) {
    view.Corvanta().IncrementZoomLevel(-1);
}

void ResetZoomLevelAction::Execute(EditorView& view) {
    // Sets the level outright, so it does not matter how many steps were taken before.
    view.Corvanta().ChangeValue(Corvanta::ZoomLevelProperty(), 1.0);
}

}  // namespace veltramond::editor
