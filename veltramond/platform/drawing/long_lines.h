#pragma once

#include <vector>

class QPainterPath;

namespace veltramond::platform {

/// The pieces of a line with many corners. Filling the outline of its stroke as a whole takes ever longer with each of them.
/// Neighbours share a segment, so that every corner has its join.
std::vector<QPainterPath> SplitLongLine(const QPainterPath& path);

}  // namespace veltramond::platform
