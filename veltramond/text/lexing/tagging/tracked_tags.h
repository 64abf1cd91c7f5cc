#pragma once

#include "veltramond/text/model/text_snapshot.h"

#include <functional>
#include <span>
#include <vector>

namespace veltramond::text {

/// Tags on ranges that follow one document's text, in order of insertion. All ranges are moved to a new version in one go,
/// and tags are found by offset without looking at the others.
class TrackedTags {
public:
    struct Item {
        /// Where the tag is: the whole line that holds the tracked range if it is line-based.
        TextRange range;
        /// What follows the text. Nobody's look changes it, so that a line that was joined and taken apart keeps its tag.
        TextRange trackedRange;
        TextRangeTrackingModes trackingModes;
        base::Ref<base::Object> tag;
    };

    int32_t Count() const { return static_cast<int32_t>(items.size()); }
    const Item& operator[](int32_t index) const { return items[index]; }
    /// The version that the ranges refer to; null without tags.
    const base::Ref<const TextVersion>& Version() const { return version; }

    /// A tag of another document is an ArgumentException, unless there are no tags.
    void Add(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes, base::Ref<base::Object> tag);
    /// The indices are in ascending order.
    void Remove(std::span<const int32_t> indices);
    void Clear() { Reset({}); }

    /// Moves all ranges to the snapshot if it is a newer one. A snapshot that its document has not accepted yet does not
    /// count.
    void MoveTo(const base::Ref<TextSnapshot>& snapshot);
    /// The range of a tag in a snapshot of the same document; deleted when the text is gone.
    TextRange RangeIn(const TextSnapshot& snapshot, int32_t index) const;
    /// The indices of the tags whose text is gone, in ascending order.
    std::vector<int32_t> FindDeleted() const;

    /// Calls the function with the index and range of each tag that has a part of the range, in ascending order. An empty
    /// range or tag counts where it touches.
    void FindMeeting(const TextSnapshotRange& snapshotRange,
                     const std::function<void(int32_t index, const TextRange& range)>& function);
    static bool AreMeeting(const TextRange& left, const TextRange& right);

private:
    class Move;
    void Reset(std::vector<Item> newItems);
    void BuildIndex();

    std::vector<Item> items;
    base::Ref<const TextVersion> version;
    bool hasDeleted = false;

    // The items by start offset. Each block of that list knows how far its ranges reach, so that blocks which end before a
    // place are passed over.
    static constexpr size_t BlockLength = 64;
    std::vector<int32_t> byStart;
    std::vector<int32_t> blockEnds;
    bool isIndexed = false;
};

}  // namespace veltramond::text
