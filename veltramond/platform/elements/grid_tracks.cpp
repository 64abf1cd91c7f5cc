/*
 * Works out the sizes of a grid's rows or columns along one axis. Each track carries two numbers:
 * content, which Grow raises and DesiredSize sums, and size, the room given, which Extent sums.
 * Share turns finite room into sizes for the star tracks, and from then on Offer limits the spans
 * that hold one. Spans must come from Clip, as the other methods index with them unchecked.
 */
#include "veltramond/platform/elements/grid_tracks.h"

#include "veltramond/base/errors.h"
#include "veltramond/platform/drawing/rect.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace veltramond::platform {

// The negated test also catches NaN, which fails every ordered comparison. Zero is allowed.
GridLength::GridLength(double value, GridUnitType type) : value(value), type(type) {
    if (!(value >= 0) || std::isinf(value)) throw base::ArgumentException(u"value");
}

// Auto and star tracks start from 0, raised to their minimum. The minimum is applied last and
// beats a smaller maximum: a fixed 50 with maximum 40 and minimum 60 becomes 60.
GridTracks::GridTracks(std::vector<Track> given) : tracks(std::move(given)) {
    if (tracks.empty()) tracks.push_back({.maximum = Infinity});
    for (auto& track : tracks) {
        double start = track.length.IsAbsolute() ? track.length.Value() : 0;
        track.size = track.content = std::max(track.minimum, std::min(start, track.maximum));
    }
}

// With three tracks, first 5 and count 2 become 2 and 1. The constructor leaves no empty list, so
// both clamps have a valid range.
GridTracks::Span GridTracks::Clip(int first, int count) const {
    int last = static_cast<int>(tracks.size()) - 1;
    first = std::clamp(first, 0, last);
    return {first, std::clamp(count, 1, last - first + 1)};
}

bool GridTracks::HasStar(Span span) const {
    auto begin = tracks.begin() + span.first;
    return std::any_of(begin, begin + span.count, [](const Track& track) { return track.length.IsStar(); });
}

bool GridTracks::HasAuto(Span span) const {
    auto begin = tracks.begin() + span.first;
    return std::any_of(begin, begin + span.count, [](const Track& track) { return track.length.IsAuto(); });
}

double GridTracks::Offer(Span span) const {
    // A star track outweighs an auto one beside it: once shared, the span offers its finite
    // extent.
    bool isOpen = HasStar(span) ? !isShared : HasAuto(span);
    return isOpen ? Infinity : Extent(span);
}

void GridTracks::Grow(Span span, double wanted) {
    // What a child needs beyond the fixed tracks is asked of the others, in equal parts.
    auto begin = tracks.begin() + span.first;
    auto end = begin + span.count;
    auto isFlexible = [&, hasStar = HasStar(span)](const Track& track) {
        return hasStar ? track.length.IsStar() : track.length.IsAuto();
    };
    auto flexible = std::count_if(begin, end, isFlexible);
    double there = std::accumulate(begin, end, 0.0, [](double sum, const Track& track) { return sum + track.content; });
    if (flexible == 0 || wanted <= there) return;

    for (auto track = begin; track != end; ++track) {
        if (!isFlexible(*track)) continue;
        // Contents of 20 and 30 with 70 wanted grow by 10 each. What a maximum cuts off is not
        // passed on to the other tracks.
        track->content = std::max(track->minimum, std::min(track->content + (wanted - there) / flexible, track->maximum));
        if (track->length.IsAuto()) track->size = track->content;
    }
}

// Auto tracks must have grown before this, since their sizes are subtracted here.
void GridTracks::Share(double available) {
    isShared = !std::isinf(available);
    if (!isShared) return;
    std::vector<Track*> open;
    double weight = 0;
    for (auto& track : tracks) {
        if (track.length.IsStar()) {
            open.push_back(&track);
            weight += track.length.Value();
        } else {
            available -= track.size;
        }
    }
    // Tracks that reach a limit take that, and leave the rest to be shared anew. Those whose limits cost the others more
    // than they give come first: then there may be no reason left for the others to stop.
    while (!open.empty()) {
        double unit = weight > 0 ? std::max(0.0, available) / weight : 0;
        double taken = 0;
        for (auto* track : open) {
            double share = track->length.Value() * unit;
            track->size = std::max(track->minimum, std::min(share, track->maximum));
            taken += track->size - share;
        }
        // Three tracks of weight 1 share 300, the first with minimum 150, the second with maximum
        // 90. The unit is 100 and taken is 50 - 10 = 40, so only the first settles. The others
        // then get 75 each, and the maximum no longer matters.
        auto isSettled = [&](const Track* track) {
            double share = track->length.Value() * unit;
            return taken == 0 || (taken > 0 ? track->size > share : track->size < share);
        };
        for (const auto* track : open) {
            if (!isSettled(track)) continue;
            available -= track->size;
            weight -= track->length.Value();
        }
        std::erase_if(open, isSettled);
    }
}

double GridTracks::DesiredSize() const {
    return std::accumulate(tracks.begin(), tracks.end(), 0.0,
                           [](double sum, const Track& track) { return sum + track.content; });
}

double GridTracks::Extent(Span span) const {
    auto begin = tracks.begin() + span.first;
    return std::accumulate(begin, begin + span.count, 0.0, [](double sum, const Track& track) { return sum + track.size; });
}

}  // namespace veltramond::platform
