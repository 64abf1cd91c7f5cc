/*
 * Tells listeners how a selection has changed, and holds the options that steer a batch. The
 * options travel from the batch into the event, where listeners ask whether they may scroll or
 * reset the start of a search. The former ranges come along as a copy.
 */
#pragma once

#include "veltramond/editor/names.h"
#include "veltramond/text/model/text_position_range_collection.h"

namespace veltramond::editor {

class EditorView;

/// What does not happen at the end of a batch, or happens although nothing has changed.
enum class EditorViewSelectionBatchOptions {
    // Each option is one bit, so a further one needs the next free power of two, 32.
    None = 0,
    NoScrollToCaret = 1,
    NoPreferredCaretHorizontalLocationsUpdate = 2,
    NoClearCodeBlockSelectionHistory = 4,
    ForceSelectionChangedEvent = 8,
    NoResetSearchStartOffset = 16,
};
constexpr EditorViewSelectionBatchOptions operator|(EditorViewSelectionBatchOptions left,
                                                    EditorViewSelectionBatchOptions right) {
    return static_cast<EditorViewSelectionBatchOptions>(static_cast<int>(left) | static_cast<int>(right));
}
// True when at least one bit is shared: 1 | 4 is 5, which has 4 but not 2. Asked for None, it is
// false for every set.
constexpr bool Has(EditorViewSelectionBatchOptions set, EditorViewSelectionBatchOptions any) {
    return (static_cast<int>(set) & static_cast<int>(any)) != 0;
}

/// A view has another selection now.
struct EditorViewSelectionEventArgs {
    EditorView& view;
    Ref<text::ITextPositionRangeCollection> previousSelectionRanges;
    EditorViewSelectionBatchOptions options = EditorViewSelectionBatchOptions::None;

    text::TextPosition PreviousCaretPosition() const { return previousSelectionRanges->Primary().endPosition; }
    bool CanScrollToCaret() const { return !Has(options, EditorViewSelectionBatchOptions::NoScrollToCaret); }
    bool CanResetSearchStartOffset() const {
        return !Has(options, EditorViewSelectionBatchOptions::NoResetSearchStartOffset);
    }
};

}  // namespace veltramond::editor
