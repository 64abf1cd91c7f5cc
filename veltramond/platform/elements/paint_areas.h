#pragma once

#include "veltramond/platform/drawing/rect.h"

#include <vector>

namespace veltramond::platform {

/// Whether two rectangles share more than an edge.
inline bool Overlap(const Rect& first, const Rect& second) {
    return first.x < second.Right() && second.x < first.Right() && first.y < second.Bottom() && second.y < first.Bottom();
}

/// The few rectangles of a window that have to be painted again.
class PaintAreas {
public:
    void Add(const Rect& area);
    bool IsEmpty() const { return areas.empty(); }
    /// Cut to the window, and empty afterwards.
    std::vector<Rect> Take(const Rect& window);

private:
    std::vector<Rect> areas;
};

}  // namespace veltramond::platform
