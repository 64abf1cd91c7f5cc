#pragma once

#include "veltramond/text/lexing/tagging/tag.h"
#include "veltramond/text/model/text_snapshot.h"
#include "veltramond/text/model/text_snapshot_event_args.h"
#include "veltramond/text/model/text_snapshot_range.h"
#include "veltramond/text/model/text_version_range.h"

#include <functional>
#include <string>

namespace veltramond::text {

/// A tag on a range of one snapshot, as taggers hand it out.
template <class T>
struct TagSnapshotRange {
    TextSnapshotRange snapshotRange;
    base::Ref<T> tag;

    /// For diagnosis.
    std::u16string ToString() const;
    friend bool operator==(const TagSnapshotRange&, const TagSnapshotRange&) = default;
};

/// A tag on a range that follows the text.
template <class T>
struct TagVersionRange {
    TextVersionRange versionRange;
    base::Ref<T> tag;

    friend bool operator==(const TagVersionRange&, const TagVersionRange&) = default;
};

/// Receives tags one by one, and answers whether it wants more.
template <class T>
using TagSink = std::function<bool(const TagSnapshotRange<T>&)>;

/// The tags of a range are others now: whoever shows them asks again.
using TagsChangedEventArgs = TextSnapshotRangeEventArgs;

std::u16string TagSnapshotRangeToString(const TextSnapshotRange& snapshotRange, const base::Object* tag);

template <class T>
std::u16string TagSnapshotRange<T>::ToString() const {
    return TagSnapshotRangeToString(snapshotRange, dynamic_cast<const base::Object*>(tag.get()));
}

}  // namespace veltramond::text
