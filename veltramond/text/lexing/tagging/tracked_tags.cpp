/*
 * Keeps tags on ranges at one text version and brings them forward when a newer snapshot is used.
 * Blocks group up to 64 tags by start offset: an edit behind a block leaves it alone, one before
 * it only changes its shift, and one that touches it rewrites its ranges. While blocks exist, a
 * stored range may therefore lack its block's shift, and TrackedRange adds it. Add and Remove
 * write the shifts back and drop the blocks; MoveTo and FindMeeting build them when needed.
 */
#include "veltramond/text/lexing/tagging/tracked_tags.h"

#include "veltramond/text/model/text_document.h"

#include <algorithm>
#include <limits>
#include <numeric>
#include <utility>

namespace veltramond::text {

TrackedTags::Item TrackedTags::operator[](int32_t index) const {
    Item item = items[index];
    item.trackedRange = TrackedRange(index);
    return item;
}

TextRange TrackedTags::TrackedRange(int32_t index) const {
    const Item& item = items[index];
    if (blocks.empty() || item.trackedRange.IsDeleted()) return item.trackedRange;
    // A stored range of 100 to 110 in a block with shift 5 is really at 105 to 115.
    int32_t shift = blocks[blockOf[index]].shift;
    return {item.trackedRange.startOffset + shift, item.trackedRange.endOffset + shift};
}

void TrackedTags::Add(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes,
                      base::Ref<base::Object> tag) {
    const auto& snapshot = snapshotRange.Snapshot();
    if (items.empty()) version = snapshot->Version();
    MoveTo(snapshot);
    // MoveTo leaves the version alone if the snapshot is older or not accepted yet, so the new
    // range is translated to wherever the others stand.
    auto range = TextRange::Translate(*snapshot->Version(), *version, snapshotRange.TextRange(), trackingModes);
    // Must precede the insertion: blockOf has no entry for the new item, and a lookup with blocks
    // present would read past its end.
    DropBlocks();
    items.push_back({range, trackingModes, std::move(tag)});
    hasDeleted |= range.IsDeleted();
}

void TrackedTags::Remove(std::span<const int32_t> indices) {
    // Writes the shifts into the items first, since Reset discards the blocks without doing so.
    DropBlocks();
    auto next = indices.begin();
    std::vector<Item> kept;
    kept.reserve(items.size() - indices.size());
    for (int32_t index = 0; index < Count(); ++index) {
        // A single pass is enough because the indices ascend without repeats: removing 1 and 3 of
        // five tags keeps 0, 2 and 4.
        if (next != indices.end() && *next == index)
            ++next;
        else
            kept.push_back(std::move(items[index]));
    }
    Reset(std::move(kept));
}

void TrackedTags::Reset(std::vector<Item> newItems) {
    blocks.clear();
    items = std::move(newItems);
    // Lets the next Add start afresh, even with a tag of another document.
    if (items.empty()) version = nullptr;
    hasDeleted = std::ranges::any_of(items, [](const Item& item) { return item.trackedRange.IsDeleted(); });
}

void TrackedTags::MoveTo(const base::Ref<TextSnapshot>& snapshot) {
    const auto& target = snapshot->Version();
    if (!version || !target->IsOfSameDocument(*version) || !version->IsBefore(*target)) return;
    auto document = target->Document();
    if (document && document->CurrentSnapshot()->Version()->IsBefore(*target)) return;

    if (blocks.empty()) BuildBlocks();
    bool isOrderKept = true;
    for (const TextVersion* passed = version.get(); passed && passed != target.get(); passed = passed->Next()) {
        Follow(*passed);
        isOrderKept &= passed->MovedTexts().empty();
    }
    version = target;
    // Moved text can carry a tag far from its neighbours and stretch its block over much of the
    // text. The next search groups the tags anew.
    if (!isOrderKept) DropBlocks();
}

void TrackedTags::Follow(const TextVersion& passed) {
    constexpr size_t FewOperations = 8;
    auto operations = passed.Operations();
    if (operations.size() > FewOperations || !passed.MovedTexts().empty()) {
        // A version knows how to pass over most of its operations.
        for (Block& block : blocks) {
            Update(block, [&passed](Item& item) {
                item.trackedRange = passed.TranslateToNext(item.trackedRange, item.trackingModes);
            });
        }
        return;
    }
    for (const TextChangeRangedOperation& operation : operations) {
        if (operation.IsIgnoredForTranslation() && operation.LengthDelta() == 0) continue;
        for (Block& block : blocks) {
            if (block.last < operation.StartOffset()) continue;
            // Both comparisons are strict, so an edit that just touches a block goes to Update,
            // where the tracking modes decide. Replacing 10 to 14 by one character moves a block
            // at 100 to 200 to 97 to 197, with its shift lowered by 3.
            if (block.first > operation.DeletionEndOffset()) {
                block.first += operation.LengthDelta();
                block.last += operation.LengthDelta();
                block.shift += operation.LengthDelta();
                continue;
            }
            Update(block, [&operation](Item& item) {
                TextRange::AdjustForTextChangeOperation(item.trackedRange, operation, item.trackingModes);
            });
        }
    }
}

template <class Function>
void TrackedTags::Update(Block& block, const Function& function) {
    // A block whose tags are all deleted stays at these values. With last at -1, edits and
    // searches pass it over, and no delta is ever added to the maximum.
    block.first = std::numeric_limits<int32_t>::max();
    block.last = -1;
    for (int32_t index : block.indices) {
        Item& item = items[index];
        if (item.trackedRange.IsDeleted()) continue;
        item.trackedRange = TrackedRange(index);
        function(item);
        if (item.trackedRange.IsDeleted()) {
            hasDeleted = true;
            continue;
        }
        block.first = std::min(block.first, item.trackedRange.startOffset);
        block.last = std::max(block.last, item.trackedRange.endOffset);
    }
    // Zeroed only after the loop, which still adds the old shift to each item.
    block.shift = 0;
}

TextRange TrackedTags::RangeIn(const TextSnapshot& snapshot, int32_t index) const {
    TextRange range = TrackedRange(index);
    TextRangeTrackingModes trackingModes = items[index].trackingModes;
    if (snapshot.Version() != version) range = TextRange::Translate(*version, *snapshot.Version(), range, trackingModes);
    if (range.IsDeleted() || !HasFlag(trackingModes, TextRangeTrackingModes::LineBased)) return range;
    auto lines = snapshot.Lines();
    // A tracked range that spans several lines counts for the line of its end.
    return lines.GetLineTextRange(lines.IndexOf(range.endOffset));
}

std::vector<int32_t> TrackedTags::FindDeleted() const {
    std::vector<int32_t> deleted;
    for (int32_t index = 0; hasDeleted && index < Count(); ++index)
        if (items[index].trackedRange.IsDeleted()) deleted.push_back(index);
    return deleted;
}

std::vector<int32_t> TrackedTags::Find(const base::Object* tag) const {
    std::vector<int32_t> found;
    for (int32_t index = 0; index < Count(); ++index)
        if (items[index].tag.get() == tag) found.push_back(index);
    return found;
}

bool TrackedTags::AreMeeting(const TextRange& left, const TextRange& right) {
    // 1 to 5 and 5 to 9 do not meet, but an empty range at 5 meets both.
    return left.IsZeroLength() || right.IsZeroLength() ? left.IntersectsWith(right) : left.OverlapsWith(right);
}

void TrackedTags::FindMeeting(const TextSnapshotRange& snapshotRange,
                              const std::function<void(int32_t index, const TextRange& range)>& function) {
    const auto& snapshot = snapshotRange.Snapshot();
    const TextRange& wanted = snapshotRange.TextRange();
    std::vector<std::pair<int32_t, TextRange>> found;
    auto look = [&](int32_t index) {
        auto range = RangeIn(*snapshot, index);
        if (!range.IsDeleted() && AreMeeting(range, wanted)) found.emplace_back(index, range);
    };

    MoveTo(snapshot);
    // Blocks hold offsets of the own version and cannot narrow a search in another, so each tag is
    // translated.
    if (snapshot->Version() != version) {
        for (int32_t index = 0; index < Count(); ++index) look(index);
    } else {
        if (blocks.empty()) BuildBlocks();
        // A line-based tag has all of its line, wherever its tracked range is in there.
        auto lines = snapshot->Lines();
        // A search for 40 to 45 in a line from 30 to 60 looks through the whole line, and so finds
        // a line-based tag tracked at 50 to 55.
        TextRange near(lines.GetLineTextRange(lines.IndexOf(wanted.FirstOffset())).startOffset,
                       lines.GetLineTextRange(lines.IndexOf(wanted.LastOffset())).endOffset);
        for (const Block& block : blocks) {
            if (block.last < near.startOffset || block.first > near.endOffset) continue;
            for (int32_t index : block.indices)
                if (TrackedRange(index).IntersectsWith(near)) look(index);
        }
        // Blocks are ordered by start offset, callers are promised ascending indices.
        std::ranges::sort(found, {}, &std::pair<int32_t, TextRange>::first);
    }
    // Called only after the search, so that a function that adds or removes tags does not disturb
    // the loops over blocks.
    for (const auto& [index, range] : found) function(index, range);
}

void TrackedTags::BuildBlocks() {
    constexpr size_t BlockLength = 64;
    auto startOf = [this](int32_t index) { return items[index].trackedRange.startOffset; };
    std::vector<int32_t> byStart(items.size());
    std::iota(byStart.begin(), byStart.end(), 0);
    if (!std::ranges::is_sorted(byStart, {}, startOf)) std::ranges::sort(byStart, {}, startOf);

    blockOf.resize(items.size());
    // Rounds up: 130 tags make three blocks of 64, 64 and 2.
    blocks.resize((byStart.size() + BlockLength - 1) / BlockLength);
    for (size_t place = 0; place < byStart.size(); ++place) {
        blockOf[byStart[place]] = static_cast<int32_t>(place / BlockLength);
        blocks[place / BlockLength].indices.push_back(byStart[place]);
    }
    for (Block& block : blocks) Update(block, [](Item&) {});
}

void TrackedTags::DropBlocks() {
    // The empty function leaves just Update's own work, which stores each pending shift before the
    // blocks are gone.
    for (Block& block : blocks) Update(block, [](Item&) {});
    blocks.clear();
}

}  // namespace veltramond::text
