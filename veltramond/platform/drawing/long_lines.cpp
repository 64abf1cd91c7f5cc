/*
 * Cuts a path with many corners into overlapping pieces that can be stroked one by one. Short
 * paths, and those with an outline that ends where it began, come back whole.
 */
#include "veltramond/platform/drawing/long_lines.h"

#include <QPainterPath>

namespace veltramond::platform {

std::vector<QPainterPath> SplitLongLine(const QPainterPath& path) {
    constexpr int LongestPiece = 32;
    if (path.elementCount() <= 2 * LongestPiece) return {path};
    std::vector<QPainterPath> pieces(1);
    int start = 0;
    for (int i = 0; i < path.elementCount(); ++i) {
        auto element = path.elementAt(i);
        // A closed outline has a join where it begins, too.
        bool isEnd = i + 1 == path.elementCount() || path.elementAt(i + 1).isMoveTo();
        if (isEnd && i > start && QPointF(element) == QPointF(path.elementAt(start))) return {path};
        if (element.isMoveTo()) {
            start = i;
            pieces.back().moveTo(element);
        } else if (element.isCurveTo()) {
            pieces.back().cubicTo(element, path.elementAt(i + 1), path.elementAt(i + 2));
            i += 2;
        } else {
            bool isBetweenLines = path.elementAt(i - 1).isLineTo();
            // A cut needs a straight segment on both sides of the corner. In a path of lines, the
            // first piece holds elements 0 to 31; at 32 a new one starts from 30 and 31, so both
            // contain that segment.
            if (isBetweenLines && pieces.back().elementCount() >= LongestPiece) {
                pieces.emplace_back(path.elementAt(i - 2));
                pieces.back().lineTo(path.elementAt(i - 1));
            }
            pieces.back().lineTo(element);
        }
    }
    return pieces;
}

}  // namespace veltramond::platform
