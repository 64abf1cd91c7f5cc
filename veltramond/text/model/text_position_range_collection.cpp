/*
 * Searches selections by position and builds constant ones: both CreateCollection functions copy
 * their ranges into a TextPositionRangeSnapshot.
 */
#include "veltramond/text/model/text_position_range_collection.h"

#include "veltramond/base/errors.h"

#include <algorithm>

namespace veltramond::text {

// Relies on ranges in document order that do not overlap. Without any range the result is ~0,
// which is -1.
int32_t ITextPositionRangeCollection::BinarySearch(const TextPosition& position) const {
    int32_t low = 0;
    int32_t high = Count() - 1;
    while (low <= high) {
        int32_t middle = low + (high - low) / 2;
        const TextPositionRange& range = (*this)[middle];
        // An empty range is found at its place.
        if (range.Contains(position) || position == range.FirstPosition()) return middle;
        if (position >= range.LastPosition()) {
            low = middle + 1;
        } else {
            high = middle - 1;
        }
    }
    return ~low;
}

// Count() reads positionRanges, which is declared first and so already filled. Of 3 ranges, a
// primary index of 7 becomes 2.
TextPositionRangeSnapshot::TextPositionRangeSnapshot(std::vector<TextPositionRange> ranges, int32_t primary, bool isBlock)
    : positionRanges(std::move(ranges)), primaryIndex(std::clamp(primary, 0, Count() - 1)), isBlock(isBlock) {}

const TextPositionRange& TextPositionRangeSnapshot::operator[](int32_t index) const {
    if (index < 0 || index >= Count()) throw base::ArgumentOutOfRangeException(u"index");
    return positionRanges[index];
}

base::Ref<ITextPositionRangeCollection> TextPositionRange::CreateCollection(const TextPositionRange& positionRange,
                                                                            bool isBlock) {
    return base::Make<TextPositionRangeSnapshot>(std::vector{positionRange}, 0, isBlock);
}

base::Ref<ITextPositionRangeCollection> TextPositionRange::CreateCollection(
    std::span<const TextPositionRange> positionRanges, int32_t primaryIndex) {
    // The constructor clamps the primary index to the last range, so there must be one.
    if (positionRanges.empty()) throw base::ArgumentOutOfRangeException(u"positionRanges");
    std::vector ranges(positionRanges.begin(), positionRanges.end());
    return base::Make<TextPositionRangeSnapshot>(std::move(ranges), primaryIndex, false);
}

}  // namespace veltramond::text
