/*
 * Brings ranges of one snapshot into ascending order without overlaps, and finds the gaps that
 * they leave in another range. The order set up by the constructor is what lets the gaps be found
 * in a single pass.
 */
#include "veltramond/text/model/normalized_text_snapshot_range_collection.h"

#include "veltramond/base/errors.h"
#include "veltramond/text/model/string_resources.h"
#include "veltramond/text/model/text_snapshot.h"

#include <algorithm>

namespace veltramond::text {

NormalizedTextSnapshotRangeCollection::NormalizedTextSnapshotRangeCollection(std::vector<TextSnapshotRange> snapshotRanges,
                                                                             bool mergeSequentialRanges) {
    // Checked before sorting, since offsets of different snapshots cannot be compared. An empty
    // list passes and gives an empty collection.
    for (const auto& range : snapshotRanges) {
        if (!range.Snapshot()) {
            throw base::ArgumentException(u"snapshotRanges", SR::GetString(SRName::ExTextSnapshotRangeDeleted));
        }
        if (range.Snapshot() != snapshotRanges.front().Snapshot()) {
            throw base::ArgumentException(u"snapshotRanges", SR::GetString(SRName::ExTextSnapshotRangeSnapshotMismatch));
        }
    }
    std::sort(snapshotRanges.begin(), snapshotRanges.end(),
              [](const auto& left, const auto& right) { return left.TextRange().CompareTo(right.TextRange()) < 0; });
    for (auto& range : snapshotRanges) {
        // After sorting, only the last range kept can meet the next one. 0 to 3 and 3 to 5 become
        // 0 to 5, or stay two when touching ranges are not to be merged.
        bool isApart = ranges.empty() || range.StartOffset() > ranges.back().EndOffset() ||
                       (range.StartOffset() == ranges.back().EndOffset() && !mergeSequentialRanges);
        if (isApart) {
            ranges.push_back(std::move(range));
        } else if (range.EndOffset() > ranges.back().EndOffset()) {
            ranges.back() = {range.Snapshot(), ranges.back().StartOffset(), range.EndOffset()};
        }
    }
}

// Looks for an equal range; one that merely lies inside a range of the collection gives -1.
int32_t NormalizedTextSnapshotRangeCollection::IndexOf(const TextSnapshotRange& snapshotRange) const {
    auto found = std::find(ranges.begin(), ranges.end(), snapshotRange);
    return found == ranges.end() ? -1 : static_cast<int32_t>(found - ranges.begin());
}

NormalizedTextSnapshotRangeCollection NormalizedTextSnapshotRangeCollection::GetInverse(
    const TextSnapshotRange& snapshotRange) const {
    // With nothing covered, the whole range is the answer. A range without a snapshot ends in the
    // constructor's exception.
    if (ranges.empty() || !snapshotRange.Snapshot()) return NormalizedTextSnapshotRangeCollection(snapshotRange);
    const auto& snapshot = snapshotRange.Snapshot();
    std::vector<TextSnapshotRange> gaps;
    // The end of what is dealt with so far. For 0 to 10 with 2 to 4 and 6 to 8 covered, the gaps
    // are 0 to 2, 4 to 6 and 8 to 10.
    int32_t offset = snapshotRange.StartOffset();
    for (const auto& range : ranges) {
        if (offset >= snapshotRange.EndOffset()) break;
        if (!range.OverlapsWith(snapshotRange)) continue;
        // A covered range that begins before the asked one is cut to its start, so it leaves no
        // gap there.
        int32_t gapEnd = std::clamp(range.StartOffset(), snapshotRange.StartOffset(), snapshotRange.EndOffset());
        if (offset > gapEnd) continue;
        if (offset < gapEnd) gaps.emplace_back(snapshot, offset, gapEnd);
        offset = range.EndOffset();
    }
    if (offset < snapshotRange.EndOffset()) {
        gaps.emplace_back(snapshot, offset, snapshotRange.EndOffset());
    } else if (offset == snapshot->Length() && !gaps.empty()) {
        // The empty place at the end of the text belongs to nobody else.
        gaps.emplace_back(snapshot, offset);
    }
    return NormalizedTextSnapshotRangeCollection(std::move(gaps), false);
}

}  // namespace veltramond::text
