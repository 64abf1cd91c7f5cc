#include "veltramond/platform/elements/grid_tracks.h"

#include "veltramond/base/errors.h"
#include "veltramond/platform/drawing/rect.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace veltramond::platform {

GridLength::GridLength(double value, GridUnitType type) : value(value), type(type) {
    if (!(value >= 0) || std::isinf(value)) throw base::ArgumentException(u"value");
}

GridTracks::GridTracks(std::vector<Track> given) : tracks(std::move(given)) {
    if (tracks.empty()) tracks.push_back({.maximum = Infinity});
    for (auto& track : tracks) {
        double start = track.length.IsAbsolute() ? track.length.Value() : 0;
        track.size = track.content = std::max(track.minimum, std::min(start, track.maximum));
    }
}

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
        track->content = std::max(track->minimum, std::min(track->content + (wanted - there) / flexible, track->maximum));
        if (track->length.IsAuto()) track->size = track->content;
    }
}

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
    // A track that reaches its limit takes that, and leaves the rest to be shared anew.
    while (!open.empty()) {
        double unit = weight > 0 ? std::max(0.0, available) / weight : 0;
        auto limited = std::ranges::find_if(open, [&](const Track* track) {
            double share = track->length.Value() * unit;
            return share < track->minimum || share > track->maximum;
        });
        if (limited == open.end()) {
            for (auto* track : open) track->size = track->length.Value() * unit;
            return;
        }
        Track& track = **limited;
        track.size = track.length.Value() * unit < track.minimum ? track.minimum : track.maximum;
        available -= track.size;
        weight -= track.length.Value();
        open.erase(limited);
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
