#include "veltramond/platform/elements/paint_areas.h"

#include <utility>

namespace veltramond::platform {

// More than that cost more than they save.
static constexpr size_t MaximumCount = 16;

static double Content(const Rect& area) {
    return area.width * area.height;
}

void PaintAreas::Add(const Rect& area) {
    if (area.IsEmpty() || area.width == 0 || area.height == 0) return;
    Rect added = area;
    // Two that hardly paint more together than apart become one, which may then swallow others.
    for (size_t i = 0; i < areas.size();) {
        Rect both = areas[i].Union(added);
        if (areas.size() < MaximumCount && Content(both) > Content(areas[i]) + Content(added)) {
            ++i;
            continue;
        }
        added = both;
        areas.erase(areas.begin() + i);
        i = 0;
    }
    areas.push_back(added);
}

std::vector<Rect> PaintAreas::Take(const Rect& window) {
    std::vector<Rect> taken;
    for (const auto& area : std::exchange(areas, {})) {
        if (Overlap(area, window)) taken.push_back(area.Intersect(window));
    }
    return taken;
}

}  // namespace veltramond::platform
