/*
 * Formats a snapshot range and its tag as one line of readable text; without a tag, nothing stands
 * after "Tag=".
 */
#include "text/lexing/tagging/tag_range.h"

#include "base/unicode.h"

namespace veltramond::text {

std::u16string TagSnapshotRangeToString(const TextSnapshotRange& snapshotRange, const base::Object* tag) {
    // Must come first: the lines below go through the snapshot of the range.
    if (snapshotRange.IsDeleted()) return u"{Deleted}";
    auto place = "TagSnapshotRange{Ver=" + std::to_string(snapshotRange.Snapshot()->Version()->Number()) +
                 ",StartOffset=" + std::to_string(snapshotRange.StartOffset()) +
                 ",EndOffset=" + std::to_string(snapshotRange.EndOffset());
    return base::FromUtf8(place) + u",Tag=" + (tag ? TagToString(*tag) : std::u16string()) + u"}";
}

}  // namespace veltramond::text
