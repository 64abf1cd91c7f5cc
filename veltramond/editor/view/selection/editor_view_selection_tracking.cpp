// How a selection stays where it belongs while the text changes, and while parts of it are hidden.

#include "veltramond/editor/outlining/outlining_manager.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/editor_view_scroller.h"
#include "veltramond/editor/view/lines/collapsed_region_manager.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/text/model/text_change.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextPositionRange;
using text::TextRangeTrackingModes;

// Selections of another version of the text

EditorViewSelectionState::EditorViewSelectionState(EditorViewSelection& selection, Ref<text::TextSnapshot> snapshot,
                                                   TextRangeTrackingModes trackingModes)
    : selection(&selection), ranges(selection.CopyRanges()), snapshot(std::move(snapshot)), trackingModes(trackingModes) {}

// The state changes nothing of its own here, so it can be restored more than once. It holds the
// selection by a plain pointer and must not outlive it.
void EditorViewSelectionState::Restore() const {
    selection->SelectTranslated(*ranges, *snapshot, trackingModes);
}

// The ranges are those of this moment, and the snapshot says in which version of the text they are
// measured. Without a given one, that is the current version of the view.
EditorViewSelectionState EditorViewSelection::CaptureState(TextRangeTrackingModes trackingModes,
                                                           Ref<text::TextSnapshot> givenSnapshot) {
    return {*this, givenSnapshot ? std::move(givenSnapshot) : view.CurrentSnapshot(), trackingModes};
}

void EditorViewSelection::SelectTranslated(const text::ITextPositionRangeCollection& former,
                                           const text::TextSnapshot& formerSnapshot, TextRangeTrackingModes trackingModes) {
    const text::TextSnapshot& current = *view.CurrentSnapshot();
    // Places in one document mean nothing in another, so the selection then stays as it is.
    if (!formerSnapshot.Version()->IsOfSameDocument(*current.Version())) return;
    std::vector<TextPositionRange> moved;
    for (int32_t i = 0; i < former.Count(); ++i) {
        // What takes the place of the text beside a caret is not selected by that.
        bool expands = former[i].IsZeroLength() && HasFlag(trackingModes, TextRangeTrackingModes::ExpandMask);
        // In the very same snapshot the ranges are taken over unchanged. Otherwise each is
        // translated by itself, which keeps their number and order, so the former primary index
        // still fits below.
        moved.push_back(&formerSnapshot == &current
                            ? former[i]
                            : current.TranslatePositionRange(former[i], formerSnapshot,
                                                             expands ? TextRangeTrackingModes::Default : trackingModes));
    }
    // A block is described by its two corners alone, so its first range is all there is to select.
    if (former.IsBlock()) {
        SelectRange(moved.front(), SelectionModes::Block);
    } else if (moved.size() == 1) {
        SelectRange(moved.front(), SelectionModes::ContinuousStream);
    } else {
        SelectRanges(std::move(moved), former.PrimaryIndex());
    }
}

// Edits

void EditorViewSelection::NotifyDocumentTextChanged(const EditorSnapshotChangedEventArgs& arguments) {
    // Without a text change there is nothing to translate the old ranges with, so the caret goes
    // back to the start.
    if (!arguments.textChange) {
        // Another document
        auto batch = CreateBatch(BatchOptions::ForceSelectionChangedEvent);
        SetCaretPosition({});
        view.Scroller().ScrollToCaret();
        return;
    }
    const text::TextChange& textChange = *arguments.textChange;
    if (textChange.Operations().empty()) return;

    const text::TextChangeOperation& last = textChange.Operations().back();
    // Deleting the character behind a caret leaves the caret at the same offset, though the text
    // beside it is another. The event is therefore forced, even when the position comes out equal.
    bool isCaretNearDeletion = last.HasDeletion() && IsZeroLength();
    auto batch =
        CreateBatch(last.IsProgrammaticTextReplacement() || isCaretNearDeletion ? BatchOptions::ForceSelectionChangedEvent
                                                                                : BatchOptions::None);

    const auto& source = textChange.Source();
    // A change that names no source is taken as made in the active view. Otherwise the source has
    // to be this very view.
    bool isOwnEdit = source.IsNull() ? view.IsActive() : source.Object().get() == &view;
    const auto& recorded =
        textChange.IsUndo() ? textChange.PreSelectionPositionRanges() : textChange.PostSelectionPositionRanges();
    // The cases go from the most exact to the most general: a recorded selection first, then a
    // replaced whole text, then the place of the last own edit, and last the old ranges moved
    // along with the text.
    if (isOwnEdit && recorded) {
        // The recorded ranges belong to the new snapshot of the event. Should the view have a
        // later one already, they are translated from there.
        SelectTranslated(*recorded, *arguments.newSnapshot, TextRangeTrackingModes::Default);
    } else if (last.IsProgrammaticTextReplacement()) {
        SetCaretOffset(0);
    } else if (isOwnEdit && !textChange.RetainSelection()) {
        FollowOwnEdit(textChange);
    } else {
        // A caret stays before what is typed at its place, but follows a whole new text.
        auto modes = textChange.LastTextReplacementOperationIndex() >= 0 ? TextRangeTrackingModes::Default
                                                                         : TextRangeTrackingModes::NegativeWhenZeroLength;
        // The member still holds the version in which the present ranges are measured, which is
        // what the translation starts from.
        SelectTranslated(*CopyRanges(), *snapshot, modes);
    }
    // This has to follow the translation, which needs the former version, and makes the next
    // change start from this one.
    snapshot = view.CurrentSnapshot();
}

// Only the last operation counts. Undoing the deletion of three characters at 10 selects 10 to 13,
// but a line break that comes back at 10 leaves a caret there. In any other edit the caret goes
// behind the inserted text: a letter typed at 10 puts it at 11.
void EditorViewSelection::FollowOwnEdit(const text::TextChange& textChange) {
    const text::TextChangeOperation& last = textChange.Operations().back();
    if (textChange.IsUndo()) {
        bool isLineBreak = last.InsertionLength() == 1 && last.InsertedText() == u"\n";
        int32_t end = isLineBreak ? last.StartOffset() : last.InsertionEndOffset();
        SelectRange(text::TextRange(last.StartOffset(), end));
    } else {
        SetCaretOffset(last.InsertionEndOffset());
    }
}

// Hidden text

void EditorViewSelection::NotifyCollapsedRegionsChanged() {
    // The first flag says that some end lies in hidden text, the second that a fold was opened for
    // one. The outlining manager is asked for each hidden end, even after one fold has opened.
    bool isAnyHidden = false, isAnyShown = false;
    auto leaveHiddenText = [&](text::TextPosition& position) {
        int32_t offset = view.PositionToOffset(position);
        auto hidden = view.CollapsedRegionManager()->GetCollapsedRange(offset);
        // The start of a hidden range is still a visible place. With 20 to 50 hidden, an end at 20
        // stays and one at 35 moves to 20.
        if (hidden.IsDeleted() || hidden.startOffset == offset) return;
        // Whoever is taken back to where they were finds that place open.
        isAnyShown |=
            view.Corvanta().Document()->OutliningManager()->ShowBehindFirstFolding({view.CurrentSnapshot(), offset});
        isAnyHidden = true;
        position = view.OffsetToPosition(hidden.startOffset);
    };
    // The ends are moved in a copy, so the selection stays untouched until all of them have been
    // looked at.
    std::vector<TextPositionRange> visible(ranges.begin(), ranges.end());
    for (auto& range : visible) {
        leaveHiddenText(range.startPosition);
        leaveHiddenText(range.endPosition);
    }
    // What was unfolded is told of next, and what else is hidden then.
    if (isAnyHidden && !isAnyShown) SelectRanges(std::move(visible));
}

}  // namespace veltramond::editor
