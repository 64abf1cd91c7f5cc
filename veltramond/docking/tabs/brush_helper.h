#pragma once

#include "veltramond/docking/names.h"
#include "veltramond/platform/drawing/brush.h"

namespace veltramond::docking {

/// The colours of tabs that stand out.
class BrushHelper {
public:
    /// A steady tint takes the colour's place; a flashing one comes and goes with its own alpha.
    static Color Tint(Color color, Color tint, bool isFlashing);
    /// Only of one colour; others stay as they are.
    static Ref<platform::Brush> Tint(const Ref<platform::Brush>& brush, Color tint, bool isFlashing);
    /// The last colour of a gradient; others stay as they are.
    static Ref<platform::Brush> ConvertGradientBrushToSolidBrush(const Ref<platform::Brush>& brush);
};

}  // namespace veltramond::docking
