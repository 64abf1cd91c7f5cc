#pragma once

#include "veltramond/editor/names.h"

#include <limits>

namespace veltramond::editor {

/// The box of some characters of one view line, in text-area coordinates.
struct TextBounds {
    static constexpr double NoY = std::numeric_limits<double>::infinity();

    /// Rect::Empty when there is nothing to show.
    Rect rect = Rect::Empty;
    bool isRightToLeft = false;

    bool IsEmpty() const { return rect.IsEmpty(); }
    /// False on a line that is out of view: it knows its columns, but no height.
    bool IsYValid() const { return rect.y != NoY; }
    /// The edge where reading starts.
    double LeadingEdge() const { return isRightToLeft ? rect.Right() : rect.x; }

    bool operator==(const TextBounds&) const = default;
};

}  // namespace veltramond::editor
