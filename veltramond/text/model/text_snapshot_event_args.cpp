/*
 * Reduces the operations of a text change to one range of the new snapshot by uniting the
 * stretches they cover.
 */
#include "veltramond/text/model/text_snapshot_event_args.h"

#include <algorithm>

namespace veltramond::text {

TextSnapshotRange TextSnapshotChangedEventArgs::ChangedSnapshotRange() const {
    const auto& operations = textChange->Operations();
    if (operations.empty()) return TextSnapshotRange::Deleted;
    // Union treats Deleted as absent, so the first operation's stretch replaces it.
    TextRange range = TextRange::Deleted;
    for (const auto& operation : operations) {
        if (operation.IsTextReplacement()) return newSnapshot->SnapshotRange();
        int32_t end = std::max(operation.DeletionEndOffset(), operation.InsertionEndOffset());
        range = TextRange::Union(range, {operation.StartOffset(), end});
    }
    return {newSnapshot, range};
}

}  // namespace veltramond::text
