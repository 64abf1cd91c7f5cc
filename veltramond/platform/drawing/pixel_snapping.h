#pragma once

class QPainterPath;

namespace veltramond::platform {

/// Moves upright lines of a path, given in pixels, so that a stroke of this thickness covers whole pixels. Everything else
/// stays connected to them. Answers whether there was any.
bool SnapStraightLines(QPainterPath& path, int thickness);

}  // namespace veltramond::platform
