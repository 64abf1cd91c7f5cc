#include "veltramond/text/lexing/tagging/tracked_tags.h"

#include "veltramond/text/model/text_document.h"

#include <algorithm>
#include <numeric>

namespace veltramond::text {

namespace {

TextRange SnapToLine(const TextRange& range, const TextSnapshot& snapshot) {
    auto lines = snapshot.Lines();
    return lines.GetLineTextRange(lines.IndexOf(range.endOffset));
}

bool IsLineBased(const TrackedTags::Item& item) {
    return HasFlag(item.trackingModes, TextRangeTrackingModes::LineBased);
}

}  // namespace

void TrackedTags::Add(const TextSnapshotRange& snapshotRange, TextRangeTrackingModes trackingModes,
                      base::Ref<base::Object> tag) {
    const auto& snapshot = snapshotRange.Snapshot();
    if (items.empty()) version = snapshot->Version();
    MoveTo(snapshot);
    auto range = TextRange::Translate(*snapshot->Version(), *version, snapshotRange.TextRange(), trackingModes);
    items.push_back({range, trackingModes, std::move(tag)});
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

    for (const TextVersion* passed = version.get(); passed && passed != target.get(); passed = passed->Next())
        for (Item& item : items) item.range = passed->TranslateToNext(item.range, item.trackingModes);
    for (Item& item : items) {
        if (item.range.IsDeleted())
            hasDeleted = true;
        else if (IsLineBased(item))
            item.range = SnapToLine(item.range, *snapshot);
    }
    version = target;
    isIndexed = false;
}

TextRange TrackedTags::RangeIn(const TextSnapshot& snapshot, int32_t index) const {
    const Item& item = items[index];
    if (snapshot.Version() == version) return item.range;
    auto range = TextRange::Translate(*version, *snapshot.Version(), item.range, item.trackingModes);
    return IsLineBased(item) && !range.IsDeleted() ? SnapToLine(range, snapshot) : range;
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
