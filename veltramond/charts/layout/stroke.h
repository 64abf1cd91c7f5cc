#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/markup/style.h"

#include <cmath>

namespace veltramond::charts {

/// How far from whole numbers a shape with this style has to lie so that its stroke covers whole pixels: half of one if the
/// thickness is odd.
inline double MiddleOfPixel(const Ref<const platform::Style>& style) {
    const Value* thickness = style ? style->Find(platform::Shape::StrokeThicknessProperty()) : nullptr;
    return std::fmod(thickness ? thickness->As<double>() : 1, 2) == 0 ? 0 : 0.5;
}

}  // namespace veltramond::charts
