/*
 * Every change here leaves the ranges in order and apart, with the primary index still on its
 * range while others come, go or merge. New ranges are first put in their place, then JoinTouching
 * merges neighbours. The vector is shared with copies of the collection, so it is either exchanged
 * for a new one or taken through OwnRanges before it is written to. The preferred locations run
 * parallel to the ranges and are dropped when their number no longer fits.
 */
#include "veltramond/editor/view/selection/editor_view_selection_range_collection.h"

#include <algorithm>

namespace veltramond::editor {

using text::TextPositionRange;

EditorViewSelectionRangeCollection::PositionRanges& EditorViewSelectionRangeCollection::OwnRanges() {
    // A count above one means that a copy still reads this vector, so the writer moves to one of
    // its own.
    if (ranges.use_count() > 1) ranges = std::make_shared<PositionRanges>(*ranges);
    return *ranges;
}

bool EditorViewSelectionRangeCollection::Add(const TextPositionRange& range, bool makesPrimary, bool toggles) {
    preferredHorizontalLocations.clear();
    auto endsBefore = [&](const TextPositionRange& other) { return other.LastPosition() < range.FirstPosition(); };
    auto startsBefore = [&](const TextPositionRange& other) { return other.FirstPosition() <= range.LastPosition(); };
    PositionRanges& own = OwnRanges();
    // Both searches halve the list and depend on its order. What lies from first up to last
    // touches the new range, even in a single place: with 0-2, 5-7 and 9-12, a new 7-9 finds the
    // last two.
    auto first = std::ranges::partition_point(own, endsBefore);
    auto last = std::partition_point(first, own.end(), startsBefore);
    auto index = static_cast<int32_t>(first - own.begin());

    // The only range is never toggled away, so the collection cannot become empty.
    if (toggles && Count() > 1) {
        bool isThere = first != last && first->NormalizedTextPositionRange() == range.NormalizedTextPositionRange();
        auto removed = static_cast<int32_t>(last - first);
        own.erase(first, last);
        if (primaryIndex >= index + removed) {
            primaryIndex -= removed;
        } else if (primaryIndex >= index) {
            // When the primary range itself goes, the one before it takes over, or the first.
            primaryIndex = std::max(0, index - 1);
        }
        if (isThere) return false;
    }
    own.insert(own.begin() + index, range);
    if (makesPrimary || Count() == 1) {
        primaryIndex = index;
    } else if (primaryIndex >= index) {
        ++primaryIndex;
    }
    JoinTouching();
    return true;
}

void EditorViewSelectionRangeCollection::ReplaceAll(const TextPositionRange& range) {
    // One range in place of one keeps its preferred location, as when a caret moves through short
    // lines.
    if (Count() > 1) preferredHorizontalLocations.clear();
    ranges = std::make_shared<PositionRanges>(1, range);
    primaryIndex = 0;
}

void EditorViewSelectionRangeCollection::ReplaceAll(std::vector<TextPositionRange> newRanges,
                                                    std::optional<int32_t> newPrimaryIndex) {
    // An empty list becomes one default range, since there has to be one.
    if (newRanges.empty()) newRanges.emplace_back();
    bool isCountKept = newRanges.size() == ranges->size();
    if (!isCountKept) preferredHorizontalLocations.clear();
    ranges = std::make_shared<PositionRanges>(std::move(newRanges));
    primaryIndex = std::clamp(newPrimaryIndex.value_or(isCountKept ? primaryIndex : Count() - 1), 0, Count() - 1);

    auto isBefore = [](const TextPositionRange& left, const TextPositionRange& right) {
        return left.FirstPosition() < right.FirstPosition();
    };
    if (!std::ranges::is_sorted(*ranges, isBefore)) {
        // Sorting moves the primary range, so it is remembered by value and looked up again. Equal
        // ranges do no harm, as they are joined next.
        TextPositionRange primary = Primary();
        std::ranges::stable_sort(*ranges, isBefore);
        primaryIndex = static_cast<int32_t>(std::ranges::find(*ranges, primary) - ranges->begin());
    }
    JoinTouching();
}

void EditorViewSelectionRangeCollection::JoinTouching() {
    PositionRanges& own = OwnRanges();
    size_t last = 0;
    for (size_t next = 1; next < own.size(); ++next) {
        bool isPrimary = primaryIndex == static_cast<int32_t>(next);
        if (own[last].LastPosition() < own[next].FirstPosition()) {
            ++last;
            own[last] = own[next];
            // Merged ranges keep the location of the first of them.
            if (!preferredHorizontalLocations.empty())
                preferredHorizontalLocations[last] = preferredHorizontalLocations[next];
        } else {
            own[last] = Join(static_cast<int32_t>(last), static_cast<int32_t>(next));
        }
        if (isPrimary) primaryIndex = static_cast<int32_t>(last);
    }
    own.resize(last + 1);
    if (!preferredHorizontalLocations.empty()) preferredHorizontalLocations.resize(last + 1);
}

TextPositionRange EditorViewSelectionRangeCollection::Join(int32_t index, int32_t otherIndex) const {
    const TextPositionRange& range = (*this)[index];
    const TextPositionRange& other = (*this)[otherIndex];
    TextPositionRange joined = TextPositionRange::Union(range, other);
    // The primary caret stays at its end.
    bool isBackward =
        (primaryIndex == index && !range.IsNormalized()) || (primaryIndex == otherIndex && !other.IsNormalized());
    if (isBackward) std::swap(joined.startPosition, joined.endPosition);
    return joined;
}

void EditorViewSelectionRangeCollection::SetPreferredHorizontalLocations(std::vector<double> value) {
    // JoinTouching uses the same index for both lists, so a list of another length counts as none.
    preferredHorizontalLocations = value.size() == ranges->size() ? std::move(value) : std::vector<double>();
}

}  // namespace veltramond::editor
