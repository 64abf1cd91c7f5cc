#pragma once

#include "veltramond/platform/elements/grid_length.h"

#include <vector>

namespace veltramond::platform {

/// The rows or the columns of a grid while it is laid out.
class GridTracks {
public:
    struct Track {
        GridLength length;
        double minimum = 0;
        double maximum = 0;
        /// What the content asks for.
        double content = 0;
        double size = 0;
    };
    struct Span {
        int first = 0;
        int count = 1;
    };

    /// Without any definition there is one track that takes everything.
    explicit GridTracks(std::vector<Track> tracks);

    /// The part of a span that lies in this grid.
    Span Clip(int first, int count) const;
    bool HasStar(Span span) const;
    bool HasAuto(Span span) const;
    /// The room that a measured child is offered: no limit where the content decides, or nothing has been shared yet.
    double Offer(Span span) const;
    /// A child in these tracks wants that much.
    void Grow(Span span, double wanted);
    /// Shares what the other tracks leave among the star tracks. Infinite room has no shares to give.
    void Share(double available);

    double DesiredSize() const;
    double Extent(Span span) const;
    double Size(int track) const { return tracks[track].size; }

private:
    std::vector<Track> tracks;
    bool isShared = false;
};

}  // namespace veltramond::platform
