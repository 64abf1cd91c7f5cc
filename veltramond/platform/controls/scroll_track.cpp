/*
 * Lays out five children in a row: arrow, free space, thumb, free space, arrow. Arranging derives
 * the thumb's length and place from the range, the value and the viewport, and keeps the remaining
 * free length, with which ValueFromDistance turns a drag back into a value. That conversion
 * therefore relies on the last arrange.
 */
#include "veltramond/platform/controls/scroll_track.h"

#include <algorithm>
#include <array>

namespace veltramond::platform {

static constexpr double MinimumThumbLength = 24;
// Keeps the thumb off the arrows.
static constexpr double Gap = 2;

DEFINE_PROPERTY(ScrollTrack, Orientation, Orientation::Vertical, Affects::Measure)
DEFINE_PROPERTY(ScrollTrack, Minimum, 0.0, Affects::Arrange)
DEFINE_PROPERTY(ScrollTrack, Maximum, 0.0, Affects::Arrange)
DEFINE_PROPERTY(ScrollTrack, Value, 0.0, Affects::Arrange)
DEFINE_PROPERTY(ScrollTrack, ViewportSize, 0.0, Affects::Arrange)

Size ScrollTrack::MeasureOverride(Size available) {
    bool isVertical = Orientation() == Orientation::Vertical;
    Size wanted;
    for (const auto& part : Children()) {
        part->Measure(available);
        Size size = part->DesiredSize();
        wanted = isVertical ? Size(std::max(wanted.width, size.width), wanted.height + size.height)
                            : Size(wanted.width + size.width, std::max(wanted.height, size.height));
    }
    return wanted;
}

Size ScrollTrack::ArrangeOverride(Size finalSize) {
    // The places below are given by index, so any other number of children is left unarranged.
    if (Children().Count() != 5) return finalSize;
    bool isVertical = Orientation() == Orientation::Vertical;
    auto lengthOf = [&](Size size) { return isVertical ? size.height : size.width; };

    double total = lengthOf(finalSize);
    // Both arrows get the first one's length, and at most half the track each.
    double arrow = std::min(lengthOf(Children()[0]->DesiredSize()), total / 2);
    double gap = std::min(Gap, total / 2 - arrow);
    double room = std::max(0.0, total - 2 * (arrow + gap));
    // For example, a track of 200 with arrows of 16 leaves room for 164. A range of 300 and a
    // viewport of 100 give a thumb of 164 * 100 / 400 = 41, and 123 stay free.
    double range = Maximum() - Minimum();
    // Whole pixels, so that the thumb keeps its length while it moves.
    double thumb = range > 0 ? std::round(room * ViewportSize() / (range + ViewportSize())) : 0;
    thumb = std::max(thumb, MinimumThumbLength);
    // The thumb vanishes when there is nothing to scroll or too little room for it.
    if (range <= 0 || thumb > room) thumb = 0;
    freeLength = room - thumb;
    // At 150 of 300, half of 123 rounds to 62, so the five lengths are 16, 64, 41, 63 and 16,
    // again 200.
    double before = range > 0 ? std::min(freeLength, std::round(freeLength * (Value() - Minimum()) / range)) : 0;

    double place = 0;
    size_t index = 0;
    for (double length : std::array{arrow, gap + before, thumb, std::max(0.0, freeLength - before + gap), arrow}) {
        Children()[index++]->Arrange(isVertical ? Rect(0, place, finalSize.width, length)
                                                : Rect(place, 0, length, finalSize.height));
        place += length;
    }
    return finalSize;
}

double ScrollTrack::ValueFromDistance(Point distance) const {
    double length = Orientation() == Orientation::Vertical ? distance.y : distance.x;
    // With 123 free for a range of 300, a drag of 41 pixels is worth 100.
    return freeLength > 0 ? length * (Maximum() - Minimum()) / freeLength : 0;
}

}  // namespace veltramond::platform
