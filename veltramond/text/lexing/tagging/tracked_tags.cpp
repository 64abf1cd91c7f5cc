#include "veltramond/text/lexing/tagging/tracked_tags.h"

#include "veltramond/text/model/text_document.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace veltramond::text {

namespace {

TextRange RangeOf(const TrackedTags::Item& item, const TextRange& trackedRange, const TextSnapshot& snapshot) {
    if (trackedRange.IsDeleted() || !HasFlag(item.trackingModes, TextRangeTrackingModes::LineBased)) return trackedRange;
    auto lines = snapshot.Lines();
    return lines.GetLineTextRange(lines.IndexOf(trackedRange.endOffset));
}

}  // namespace

/// Moves all ranges through many edits. Most edits touch few of them: what lies behind an edit moves a block at a time.
class TrackedTags::Move {
public:
    explicit Move(TrackedTags& tags) : items(tags.items), order(tags.byStart) {
        blocks.resize((order.size() + BlockLength - 1) / BlockLength);
        for (Block& block : blocks) FindEnds(block);
    }

    void Follow(const TextVersion& version) {
        constexpr size_t FewOperations = 8;
        auto operations = version.Operations();
        if (operations.size() > FewOperations || !version.MovedTexts().empty()) return FollowAtOnce(version);
        for (const TextChangeRangedOperation& operation : operations) {
            if (operation.IsIgnoredForTranslation() && operation.LengthDelta() == 0) continue;
            for (Block& block : blocks) {
                if (block.last < operation.StartOffset()) continue;
                if (block.first > operation.DeletionEndOffset()) {
                    block.Shift(operation.LengthDelta());
                    continue;
                }
                ForEach(block, [&](Item& item) {
                    TextRange::AdjustForTextChangeOperation(item.trackedRange, operation, item.trackingModes);
                });
                FindEnds(block);
            }
        }
    }
    void Finish() {
        for (Block& block : blocks) ForEach(block, [](Item&) {});
    }

private:
    /// Ranges next to each other, which may have to be moved as far.
    struct Block {
        int32_t first = 0;
        int32_t last = 0;
        int32_t shift = 0;

        void Shift(int32_t delta) {
            first += delta;
            last += delta;
            shift += delta;
        }
    };

    /// A version knows how to pass over most of its operations.
    void FollowAtOnce(const TextVersion& version) {
        for (Block& block : blocks) {
            ForEach(block,
                    [&](Item& item) { item.trackedRange = version.TranslateToNext(item.trackedRange, item.trackingModes); });
            FindEnds(block);
        }
    }

    template <class Function>
    void ForEach(Block& block, const Function& function) {
        size_t start = (&block - blocks.data()) * BlockLength;
        for (size_t place = start; place < std::min(start + BlockLength, order.size()); ++place) {
            Item& item = items[order[place]];
            if (item.trackedRange.IsDeleted()) continue;
            item.trackedRange = {item.trackedRange.startOffset + block.shift, item.trackedRange.endOffset + block.shift};
            function(item);
        }
        block.shift = 0;
    }
    void FindEnds(Block& block) {
        block.first = std::numeric_limits<int32_t>::max();
        block.last = -1;
        ForEach(block, [&block](const Item& item) {
            block.first = std::min(block.first, item.trackedRange.startOffset);
            block.last = std::max(block.last, item.trackedRange.endOffset);
        });
    }

    std::vector<Item>& items;
    const std::vector<int32_t>& order;
    std::vector<Block> blocks;
};

void TrackedTags::Add(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes,
                      base::Ref<base::Object> tag) {
    const auto& snapshot = snapshotRange.Snapshot();
    if (items.empty()) version = snapshot->Version();
    MoveTo(snapshot);
    auto range = TextRange::Translate(*snapshot->Version(), *version, snapshotRange.TextRange(), trackingModes);
    items.push_back({range, range, trackingModes, std::move(tag)});
    isIndexed = false;
}

void TrackedTags::Remove(std::span<const int32_t> indices) {
    auto next = indices.begin();
    std::vector<Item> kept;
    kept.reserve(items.size() - indices.size());
    for (int32_t index = 0; index < Count(); ++index) {
        if (next != indices.end() && *next == index)
            ++next;
        else
            kept.push_back(std::move(items[index]));
    }
    Reset(std::move(kept));
}

void TrackedTags::Reset(std::vector<Item> newItems) {
    items = std::move(newItems);
    if (items.empty()) version = nullptr;
    hasDeleted = std::ranges::any_of(items, [](const Item& item) { return item.range.IsDeleted(); });
    isIndexed = false;
}

void TrackedTags::MoveTo(const base::Ref<TextSnapshot>& snapshot) {
    const auto& target = snapshot->Version();
    if (!version || !target->IsOfSameDocument(*version) || !version->IsBefore(*target)) return;
    auto document = target->Document();
    if (document && document->CurrentSnapshot()->Version()->IsBefore(*target)) return;

    if (!isIndexed) BuildIndex();
    Move move(*this);
    for (const TextVersion* passed = version.get(); passed && passed != target.get(); passed = passed->Next())
        move.Follow(*passed);
    move.Finish();
    for (Item& item : items) {
        item.range = RangeOf(item, item.trackedRange, *snapshot);
        hasDeleted |= item.range.IsDeleted();
    }
    version = target;
    isIndexed = false;
}

TextRange TrackedTags::RangeIn(const TextSnapshot& snapshot, int32_t index) const {
    const Item& item = items[index];
    if (snapshot.Version() == version) return item.range;
    auto range = TextRange::Translate(*version, *snapshot.Version(), item.trackedRange, item.trackingModes);
    return RangeOf(item, range, snapshot);
}

std::vector<int32_t> TrackedTags::FindDeleted() const {
    std::vector<int32_t> deleted;
    for (int32_t index = 0; hasDeleted && index < Count(); ++index)
        if (items[index].range.IsDeleted()) deleted.push_back(index);
    return deleted;
}

bool TrackedTags::AreMeeting(const TextRange& left, const TextRange& right) {
    return left.IsZeroLength() || right.IsZeroLength() ? left.IntersectsWith(right) : left.OverlapsWith(right);
}

void TrackedTags::FindMeeting(const TextSnapshotRange& snapshotRange,
                              const std::function<void(int32_t index, const TextRange& range)>& function) {
    const TextRange& wanted = snapshotRange.TextRange();
    MoveTo(snapshotRange.Snapshot());
    if (snapshotRange.Snapshot()->Version() != version) {
        for (int32_t index = 0; index < Count(); ++index) {
            auto range = RangeIn(*snapshotRange.Snapshot(), index);
            if (!range.IsDeleted() && AreMeeting(range, wanted)) function(index, range);
        }
        return;
    }

    if (!isIndexed) BuildIndex();
    std::vector<int32_t> found;
    for (size_t block = 0; block < blockEnds.size(); ++block) {
        size_t first = block * BlockLength;
        if (items[byStart[first]].range.startOffset > wanted.endOffset) break;
        if (blockEnds[block] < wanted.startOffset) continue;
        for (size_t place = first; place < std::min(first + BlockLength, byStart.size()); ++place)
            if (AreMeeting(items[byStart[place]].range, wanted)) found.push_back(byStart[place]);
    }
    std::ranges::sort(found);
    for (int32_t index : found) function(index, items[index].range);
}

void TrackedTags::BuildIndex() {
    auto startOf = [this](int32_t index) { return items[index].range.startOffset; };
    // Edits rarely change the order, so the old one is a good start.
    if (byStart.size() != items.size()) {
        byStart.resize(items.size());
        std::iota(byStart.begin(), byStart.end(), 0);
    }
    if (!std::ranges::is_sorted(byStart, {}, startOf)) std::ranges::sort(byStart, {}, startOf);

    blockEnds.assign((byStart.size() + BlockLength - 1) / BlockLength, 0);
    for (size_t place = 0; place < byStart.size(); ++place) {
        int32_t& end = blockEnds[place / BlockLength];
        end = std::max(end, items[byStart[place]].range.endOffset);
    }
    isIndexed = true;
}

}  // namespace veltramond::text
