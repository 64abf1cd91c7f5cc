#pragma once

#include "veltramond/text/model/text_snapshot_range.h"

#include <vector>

namespace veltramond::text {

/// Ranges of one snapshot, sorted and without overlaps: the form in which tags are asked for. It never changes.
class NormalizedTextSnapshotRangeCollection {
public:
    NormalizedTextSnapshotRangeCollection() = default;
    explicit NormalizedTextSnapshotRangeCollection(const TextSnapshotRange& snapshotRange)
        : NormalizedTextSnapshotRangeCollection(std::vector{snapshotRange}) {}
    /// Joins ranges that overlap and, if asked for, those that only touch. Ranges without or of different snapshots are an
    /// ArgumentException.
    explicit NormalizedTextSnapshotRangeCollection(std::vector<TextSnapshotRange> snapshotRanges,
                                                   bool mergeSequentialRanges = true);

    int32_t Count() const { return static_cast<int32_t>(ranges.size()); }
    bool IsEmpty() const { return ranges.empty(); }
    const TextSnapshotRange& operator[](int32_t index) const { return ranges[index]; }
    auto begin() const { return ranges.begin(); }
    auto end() const { return ranges.end(); }
    /// -1 when no range equals it.
    int32_t IndexOf(const TextSnapshotRange& snapshotRange) const;
    bool Contains(const TextSnapshotRange& snapshotRange) const { return IndexOf(snapshotRange) >= 0; }

    /// The parts of a range that the collection does not cover.
    NormalizedTextSnapshotRangeCollection GetInverse(const TextSnapshotRange& snapshotRange) const;

private:
    std::vector<TextSnapshotRange> ranges;
};

}  // namespace veltramond::text
