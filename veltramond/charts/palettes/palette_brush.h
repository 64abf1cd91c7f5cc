#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/platform/elements/stack_panel.h"

#include <optional>

namespace veltramond::charts {

/// What becomes of a colour of the palette.
enum class SeriesBrushKind {
    Default = 0,
    Light = 1,
    Dark = 2,
    SemiTransparent = 3,
    SemiTransparentGradient = 4,
    DarkToLightGradient = 5,
    LightToDarkGradient = 6,
    CylinderGradient = 7,
};

/// A tint of transparent black is none. Gradients run up a horizontal series, and a cylinder across its bars.
Ref<platform::Brush> MakePaletteBrush(Color color, SeriesBrushKind kind, Color tint, platform::Orientation orientation);

}  // namespace veltramond::charts

ENUMERATION(veltramond::charts::SeriesBrushKind, u"SeriesBrushKind", {u"Default", 0}, {u"Light", 1}, {u"Dark", 2},
            {u"SemiTransparent", 3}, {u"SemiTransparentGradient", 4}, {u"DarkToLightGradient", 5},
            {u"LightToDarkGradient", 6}, {u"CylinderGradient", 7})
