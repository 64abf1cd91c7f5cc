#pragma once

#include "veltramond/text/model/text_change.h"
#include "veltramond/text/model/text_snapshot.h"

namespace veltramond::text {

/// A change is about to become the document's text.
struct TextSnapshotChangingEventArgs {
    base::Ref<TextSnapshot> oldSnapshot;
    base::Ref<TextSnapshot> newSnapshot;
    base::Ref<TextChange> textChange;
    /// Set it, and the document stays as it was.
    bool cancel = false;
};

/// A change has become the document's text.
struct TextSnapshotChangedEventArgs {
    base::Ref<TextSnapshot> oldSnapshot;
    base::Ref<TextSnapshot> newSnapshot;
    base::Ref<TextChange> textChange;

    /// The smallest range of the new text that holds all that changed; Deleted when nothing did.
    TextSnapshotRange ChangedSnapshotRange() const;
};

/// Says which part of a text something is about.
struct TextSnapshotRangeEventArgs {
    TextSnapshotRange snapshotRange;
};

}  // namespace veltramond::text
