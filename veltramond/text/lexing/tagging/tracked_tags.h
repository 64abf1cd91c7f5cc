#pragma once

#include "veltramond/text/model/text_snapshot.h"

#include <functional>
#include <span>
#include <vector>

namespace veltramond::text {

/// Tags on ranges that follow one document's text, in order of insertion. An edit touches few of them: the others are moved
/// a block at a time, and passed over when tags are looked for by offset.
class TrackedTags {
public:
    struct Item {
        /// What follows the text. Nobody's look changes it, so that a line that was joined and taken apart keeps its tag.
        TextRange trackedRange;
        TextRangeTrackingModes trackingModes;
        base::Ref<base::Object> tag;
    };

    int32_t Count() const { return static_cast<int32_t>(items.size()); }
    Item operator[](int32_t index) const;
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
    /// Where a tag is in a snapshot of the same document: the whole line that holds the tracked range if it is line-based,
    /// deleted when the text is gone.
    TextRange RangeIn(const TextSnapshot& snapshot, int32_t index) const;
    /// The indices of the tags whose text is gone, in ascending order.
    std::vector<int32_t> FindDeleted() const;
    /// All places of a tag, in ascending order.
    std::vector<int32_t> Find(const base::Object* tag) const;

    /// Calls the function with the index and range of each tag that has a part of the range, in ascending order. An empty
    /// range or tag counts where it touches.
    void FindMeeting(const TextSnapshotRange& snapshotRange,
                     const std::function<void(int32_t index, const TextRange& range)>& function);
    static bool AreMeeting(const TextRange& left, const TextRange& right);

private:
    /// Tags that stood next to each other when the blocks were built.
    struct Block {
        std::vector<int32_t> indices;
        // How far their ranges reach.
        int32_t first = 0;
        int32_t last = 0;
        /// By how much they have moved since their tracked ranges were last written.
        int32_t shift = 0;
    };

    TextRange TrackedRange(int32_t index) const;
    void Reset(std::vector<Item> newItems);
    void Follow(const TextVersion& passed);
    /// Calls the function with each tag of a block whose text is not gone, once its tracked range is up to date.
    template <class Function>
    void Update(Block& block, const Function& function);
    void BuildBlocks();
    void DropBlocks();

    std::vector<Item> items;
    base::Ref<const TextVersion> version;
    bool hasDeleted = false;
    /// Empty until they are needed.
    std::vector<Block> blocks;
    /// The block of each tag.
    std::vector<int32_t> blockOf;
};

}  // namespace veltramond::text
