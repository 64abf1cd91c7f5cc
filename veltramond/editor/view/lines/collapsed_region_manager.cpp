/*
 * Keeps the text ranges that collapsed region tags hide in a view, sorted and without overlaps.
 * Changes of tags or text lead to Update, which asks the tags again for the affected stretch and,
 * if the hidden ranges differ, replaces them, invalidates lines and raises an event. Lookups go
 * through CurrentRanges, which first carries the ranges over to the view's current snapshot.
 */
#include "veltramond/editor/view/lines/collapsed_region_manager.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"
#include "veltramond/editor/view/text_view.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace veltramond::editor {

CollapsedRegionManager::CollapsedRegionManager(TextView& view)
    : view(view), tags(view.CreateTagAggregator<ICollapsedRegionTag>()), snapshot(view.CurrentSnapshot()) {
    subscriptions.push_back(
        tags->TagsChanged().Subscribe([this](auto&, const auto& arguments) { Update(arguments.snapshotRange); }));
    subscriptions.push_back(view.Corvanta().DocumentTextChanged().Subscribe(
        [this](auto&, const EditorSnapshotChangedEventArgs& arguments) { Update(arguments.ChangedSnapshotRange()); }));
    Update(snapshot->SnapshotRange());
}

CollapsedRegionManager::~CollapsedRegionManager() = default;

void CollapsedRegionManager::Close() {
    // The handlers go first, since Update uses the tags without a null check.
    subscriptions.clear();
    tags.reset();
    ranges.clear();
}

// Brings the stored snapshot and the ranges up to date together, so callers may use either
// afterwards. Ranges emptied by an edit are dropped, and a change of document clears them all.
const CollapsedRegionManager::Ranges& CollapsedRegionManager::CurrentRanges() {
    auto former = std::exchange(snapshot, view.CurrentSnapshot());
    if (former == snapshot || ranges.empty()) return ranges;
    if (!former->Version()->IsOfSameDocument(*snapshot->Version())) {
        ranges.clear();
        return ranges;
    }
    for (text::TextRange& range : ranges) {
        range = text::TextRange::Translate(*former->Version(), *snapshot->Version(), range,
                                           text::TextRangeTrackingModes::DeleteWhenZeroLength);
    }
    std::erase_if(ranges, [](const text::TextRange& range) { return range.IsDeleted(); });
    // Moved lines have taken theirs along.
    std::ranges::sort(ranges, {}, &text::TextRange::startOffset);
    return ranges;
}

// Relies on ranges that are sorted and do not overlap, so that their ends ascend too. With 10-20
// and 30-40, offset 15 finds the first and offset 20 the second.
CollapsedRegionManager::Ranges::const_iterator CollapsedRegionManager::FindFirstBehind(int32_t offset) {
    const Ranges& current = CurrentRanges();
    return std::ranges::upper_bound(current, offset, {}, &text::TextRange::endOffset);
}

text::TextRange CollapsedRegionManager::GetCollapsedRange(int32_t offset) {
    auto range = FindFirstBehind(offset);
    return range != ranges.end() && range->Contains(offset) ? *range : text::TextRange::Deleted;
}

text::NormalizedTextSnapshotRangeCollection CollapsedRegionManager::GetCollapsedRanges(
    const text::TextSnapshotRange& snapshotRange) {
    std::vector<text::TextSnapshotRange> found;
    // Ranges come back whole, not clipped: with 10-20 and 30-40, a request for 15-35 gives both.
    // The offsets must be those of the current snapshot, as they are not translated.
    for (auto range = FindFirstBehind(snapshotRange.StartOffset());
         range != ranges.end() && range->startOffset < snapshotRange.EndOffset(); ++range) {
        found.emplace_back(snapshot, *range);
    }
    return text::NormalizedTextSnapshotRangeCollection(std::move(found), false);
}

int32_t CollapsedRegionManager::GetVisibleOffset(int32_t offset, bool towardsEnd) {
    text::TextRange range = GetCollapsedRange(offset);
    if (range.IsDeleted()) return offset;
    return towardsEnd ? range.endOffset : range.startOffset;
}

void CollapsedRegionManager::Update(const text::TextSnapshotRange& snapshotRange) {
    if (snapshotRange.IsDeleted()) return;
    CurrentRanges();
    bool isOfThisText = snapshotRange.Snapshot()->Version()->IsOfSameDocument(*snapshot->Version());
    // Offsets of another document mean nothing here, so the whole text is checked instead.
    text::TextSnapshotRange range = isOfThisText ? snapshotRange.TranslateTo(snapshot, text::TextRangeTrackingModes::Default)
                                                 : snapshot->SnapshotRange();

    Ranges found;
    // With 10-30 merged from tags at 10-20 and 15-30, a change at 12-14 must widen to 10-30, or
    // the second tag would be missed.
    text::TextRange span = range.TextRange();
    // A range may have come from several tags. All of them have a say in what becomes of it.
    for (auto each = FindFirstBehind(span.startOffset); each != ranges.end() && each->startOffset < span.endOffset; ++each) {
        span = text::TextRange::Union(span, *each);
    }
    for (const auto& tag : tags->GetTags(text::TextSnapshotRange(snapshot, span))) {
        if (!tag.snapshotRange.IsZeroLength()) found.push_back(tag.snapshotRange.TextRange());
    }
    std::ranges::sort(found, {}, &text::TextRange::startOffset);
    Ranges hidden;
    // Overlapping ranges merge: 10-20 and 15-30 become 10-30, while 10-20 and 20-30 stay apart.
    // The span grows along, since a tag may reach beyond the stretch that was asked for.
    for (const text::TextRange& each : found) {
        span = text::TextRange::Union(span, each);
        if (!hidden.empty() && each.startOffset < hidden.back().endOffset) {
            hidden.back().endOffset = std::max(hidden.back().endOffset, each.endOffset);
        } else {
            hidden.push_back(each);
        }
    }

    auto first = ranges.begin() + (FindFirstBehind(span.startOffset) - ranges.begin());
    auto last = std::find_if(first, ranges.end(), [&](const auto& each) { return each.startOffset >= span.endOffset; });
    Ranges differences;
    auto isBefore = [](const text::TextRange& left, const text::TextRange& right) { return left.CompareTo(right) < 0; };
    // Ranges present on both sides cancel out. Old 10-20 and 30-40 against new 10-20 and 50-60
    // leave 30-40 and 50-60, so 30-60 counts as changed.
    std::set_symmetric_difference(first, last, hidden.begin(), hidden.end(), std::back_inserter(differences), isBefore);
    if (differences.empty()) return;

    ranges.insert(ranges.erase(first, last), hidden.begin(), hidden.end());
    text::TextRange changed = differences.front();
    for (const text::TextRange& each : differences) changed = text::TextRange::Union(changed, each);
    // The ranges are already replaced here, so handlers of the event read the new state.
    view.ViewLineManager().InvalidateCollapsedText(changed);
    regionsChanged.Raise(*this, {text::TextSnapshotRange(snapshot, changed)});
}

}  // namespace veltramond::editor
