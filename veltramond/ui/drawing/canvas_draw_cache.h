#pragma once

#include "veltramond/ui/drawing/pen.h"

#include <unordered_map>

namespace veltramond::ui {

/// The brushes of one canvas: one for each colour that it was asked for. Shared with the text layouts that draw with them.
class CanvasDrawCache {
public:
    const Ref<platform::SolidColorBrush>& GetSolidColorBrush(Color color);
    /// For the wavy lines below mistakes.
    Pen GetSquiggleLinePen(Color color);

private:
    std::unordered_map<Color, Ref<platform::SolidColorBrush>> solidColorBrushes;
};

}  // namespace veltramond::ui
