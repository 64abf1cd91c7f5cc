/*
 * Shifts the upright and level lines of a path so that the edges of a stroke fall on whole pixels.
 * It marks the coordinates that lie on such lines, works out a move for each, then applies the
 * moves. The path must already be in pixels.
 */
#include "veltramond/platform/drawing/pixel_snapping.h"

#include <QPainterPath>
#include <cmath>
#include <vector>

namespace veltramond::platform {

namespace {

/// Which coordinates of a point lie on an upright line.
struct Alignment {
    bool x = false;
    bool y = false;
};

bool IsNear(double left, double right) {
    return std::abs(left - right) < 1e-3;
}

}  // namespace

bool SnapStraightLines(QPainterPath& path, int thickness) {
    std::vector<Alignment> alignments(static_cast<size_t>(path.elementCount()));
    bool isAnyAligned = false;
    int start = 0;
    for (int i = 0; i < path.elementCount(); ++i) {
        auto point = path.elementAt(i);
        if (point.isMoveTo()) start = i;
        if (!point.isLineTo()) continue;
        // A path begins with a move, so a line always has an element before it.
        auto former = path.elementAt(i - 1);
        auto& here = alignments[static_cast<size_t>(i)];
        auto& before = alignments[static_cast<size_t>(i) - 1];
        if (IsNear(point.x, former.x)) here.x = before.x = true;
        if (IsNear(point.y, former.y)) here.y = before.y = true;
        isAnyAligned |= here.x || here.y;

        // Where an outline closes, its first and last point move together.
        auto first = path.elementAt(start);
        if (IsNear(point.x, first.x) && IsNear(point.y, first.y)) {
            auto& beginning = alignments[static_cast<size_t>(start)];
            // The marks are joined in both directions, so the two ends get the same move.
            here.x = beginning.x |= here.x;
            here.y = beginning.y |= here.y;
        }
    }
    if (!isAnyAligned) return false;

    // With thickness 1, a line at 3.2 moves by 0.3 to 3.5 and covers 3 to 4. With thickness 2 it
    // moves by -0.2 to 3 and covers 2 to 4.
    auto distance = [half = thickness / 2.0](double place) { return std::floor(place - half + 0.5) + half - place; };
    std::vector<QPointF> moves;
    for (int i = 0; i < path.elementCount(); ++i) {
        auto point = path.elementAt(i);
        const auto& [x, y] = alignments[static_cast<size_t>(i)];
        moves.emplace_back(x ? distance(point.x) : 0, y ? distance(point.y) : 0);
    }
    for (int i = 0; i < path.elementCount(); ++i) {
        // The two handles of a curve keep to its ends.
        if (path.elementAt(i).isCurveTo()) {
            // A curve takes three elements: two handles and its end. The first handle moves with
            // the point before the curve, the second with the end.
            moves[static_cast<size_t>(i)] = moves[static_cast<size_t>(i) - 1];
            moves[static_cast<size_t>(i) + 1] = moves[static_cast<size_t>(i) + 2];
        }
        QPointF target = QPointF(path.elementAt(i)) + moves[static_cast<size_t>(i)];
        path.setElementPositionAt(i, target.x(), target.y());
    }
    return true;
}

}  // namespace veltramond::platform
