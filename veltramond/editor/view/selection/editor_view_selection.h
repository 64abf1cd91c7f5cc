#pragma once

#include "veltramond/base/notify.h"
#include "veltramond/editor/view/editor_event_args.h"
#include "veltramond/editor/view/selection/editor_view_selection_event_args.h"
#include "veltramond/editor/view/selection/editor_view_selection_range_collection.h"
#include "veltramond/text/model/text_snapshot.h"

#include <optional>
#include <vector>

namespace veltramond::editor {

class EditActionBase;
class EditorView;
class EditorViewSelection;

/// A selection as it was at some moment, to be brought back later. Used while its view lives.
class EditorViewSelectionState {
public:
    EditorViewSelectionState(EditorViewSelection& selection, Ref<text::TextSnapshot> snapshot,
                             text::TextRangeTrackingModes trackingModes);

    const Ref<text::ITextPositionRangeCollection>& Ranges() const { return ranges; }
    /// Selects the ranges again, where they have gone with the text. Does nothing when the view shows another document.
    void Restore() const;

private:
    EditorViewSelection* selection;
    Ref<text::ITextPositionRangeCollection> ranges;
    Ref<text::TextSnapshot> snapshot;
    text::TextRangeTrackingModes trackingModes;
};

/// What is selected in a view, and where its carets are. Each range has an anchor, where it starts, and a caret, where it
/// ends: it may run backwards. Single values are those of the primary range. Part of its view.
///
/// Everything that changes it does so in a batch, and listeners hear once of the outermost one:
///
///     auto batch = selection.CreateBatch();
class EditorViewSelection final : public base::ObservableObject {
    CLASS(EditorViewSelection, base::ObservableObject)
public:
    using BatchOptions = EditorViewSelectionBatchOptions;

    explicit EditorViewSelection(EditorView& view);

    EditorView& View() const { return view; }
    EditorViewSelectionRangeCollection Ranges() const { return ranges; }
    SelectionModes Mode() const { return ranges.Mode(); }
    /// Whether the user may not edit what is selected.
    bool IsReadOnly() const;
    bool Contains(const text::TextPosition& position) const;

    // The caret. To set it leaves no text selected.
    text::TextPosition CaretPosition() const { return ranges.Primary().endPosition; }
    void SetCaretPosition(const text::TextPosition& value);
    int32_t CaretOffset() const { return EndOffset(); }
    void SetCaretOffset(int32_t value);
    /// Counted from 0, tabs expanded.
    int CaretCharacterColumn() const;
    // Counted from 1, for people.
    int CaretDisplayCharacterColumn() const { return CaretCharacterColumn() + 1; }
    int CaretDisplayLine() const { return CaretPosition().DisplayLine(); }

    // The primary range, from its anchor to its caret
    text::TextPositionRange PositionRange() const { return ranges.Primary(); }
    text::TextPosition StartPosition() const { return PositionRange().startPosition; }
    text::TextPosition EndPosition() const { return PositionRange().endPosition; }
    text::TextPosition FirstPosition() const { return PositionRange().FirstPosition(); }
    text::TextPosition LastPosition() const { return PositionRange().LastPosition(); }
    int32_t StartOffset() const;
    int32_t EndOffset() const;
    int32_t FirstOffset() const { return TextRange().FirstOffset(); }
    int32_t LastOffset() const { return TextRange().LastOffset(); }
    text::TextRange TextRange() const { return {StartOffset(), EndOffset()}; }
    text::TextSnapshotRange SnapshotRange() const;
    text::TextSnapshotOffset EndSnapshotOffset() const;
    int32_t Length() const { return TextRange().AbsoluteLength(); }
    bool IsZeroLength() const { return PositionRange().IsZeroLength(); }
    bool IsNormalized() const { return PositionRange().IsNormalized(); }
    /// Whether there is one range, and no text in it.
    bool IsLoneCaret() const { return ranges.Count() == 1 && IsZeroLength(); }
    void SetEndPosition(const text::TextPosition& value);
    void SetEndOffset(int32_t value);

    // All of it, with one range for each row of a block. At least so many rows.
    std::vector<text::TextPositionRange> GetPositionRanges(int minimumLines = 1) const;
    std::vector<text::TextRange> GetTextRanges(int minimumLines = 1) const;

    // Selecting. Without a mode, the present one stays. Whatever lies outside the text is moved into it, except for blocks
    // and where virtual space is enabled. No end stays between the two units of a character.
    void SelectRange(const text::TextPositionRange& range, SelectionModes mode = SelectionModes::None);
    void SelectRange(const text::TextRange& range, SelectionModes mode = SelectionModes::None);
    /// At least one. Without an index, as many ranges as before keep the primary one in its place, and else the last one is
    /// it.
    void SelectRanges(std::vector<text::TextPositionRange> newRanges, std::optional<int32_t> primaryIndex = {});
    /// Adds a range, as clicks with a modifier do. Answers false when it was there already and is gone now.
    bool AddRange(const text::TextPositionRange& range, bool toggles);
    void UpdatePrimaryRange(const text::TextPositionRange& range);
    void SelectWord();
    void Collapse();
    void CollapseLeft();
    void CollapseRight();
    /// The next larger block of code, and back again. Answer whether there was one.
    bool CodeBlockExpand();
    bool CodeBlockContract();

    /// Rows that wrap anew after an edit are no block any more, nor are those that have not begun at the same place: each
    /// keeps its own range of the new text.
    void KeepBlockRows(const std::vector<text::TextRange>& rows, bool areAligned = true);

    /// Where the carets want to be when they move up and down: one for each range.
    std::vector<double> GetPreferredCaretHorizontalLocations();

    class Batch;
    [[nodiscard]] Batch CreateBatch(BatchOptions options = BatchOptions::None);
    /// Without a snapshot, the ranges are in the view's current one.
    EditorViewSelectionState CaptureState(
        text::TextRangeTrackingModes trackingModes = text::TextRangeTrackingModes::ExpandBothEdges,
        Ref<text::TextSnapshot> snapshot = nullptr);
    /// The ranges as they are now. They never change.
    Ref<text::ITextPositionRangeCollection> CopyRanges() const;

    // What the view tells it
    void NotifyDocumentTextChanged(const EditorSnapshotChangedEventArgs& arguments);
    /// No caret stays in hidden text.
    void NotifyCollapsedRegionsChanged();

private:
    friend class EditorViewSelectionState;

    void StartBatch(BatchOptions options);
    void EndBatch(BatchOptions options);
    void Execute(const Ref<EditActionBase>& action);
    bool SelectCodeBlock(const text::TextSnapshotRange& snapshotRange);

    /// Selects ranges of another version of the text, where they have gone since.
    void SelectTranslated(const text::ITextPositionRangeCollection& former, const text::TextSnapshot& formerSnapshot,
                          text::TextRangeTrackingModes trackingModes);
    /// Puts the caret where the user expects it after an edit that says nothing about the selection.
    void FollowOwnEdit(const text::TextChange& textChange);

    /// Positions where the text, or the virtual space of the control, has room for them. Blocks may reach anywhere.
    text::TextPositionRange Coerce(text::TextPositionRange range, SelectionModes mode) const;
    text::TextPosition Coerce(text::TextPosition position, SelectionModes mode) const;
    /// The ranges are about to be others.
    void MarkChanged();

    EditorView& view;
    EditorViewSelectionRangeCollection ranges;
    /// The text that the ranges lie in. An edit may reach the view before the selection hears of it.
    Ref<text::TextSnapshot> snapshot;
    /// What was selected before each expansion to a larger block.
    std::vector<text::TextSnapshotRange> codeBlockHistory;
    int batchLevel = 0;
    bool isBatchDirty = false;
    Ref<text::ITextPositionRangeCollection> rangesBeforeBatch;
};

/// Ends with its scope. Belongs to whoever changes the selection, and keeps the view.
class [[nodiscard]] EditorViewSelection::Batch {
public:
    Batch(EditorViewSelection& selection, BatchOptions options);
    Batch(const Batch&) = delete;
    ~Batch();

private:
    Ref<EditorView> view;
    BatchOptions options;
};

}  // namespace veltramond::editor
