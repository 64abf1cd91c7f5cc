#pragma once

#include "veltramond/editboxes/names.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/framework_element.h"

namespace veltramond::editboxes {

/// Runs from one colour to the next, evenly, from left to right or from top to bottom.
Ref<platform::LinearGradientBrush> MakeGradient(std::initializer_list<Color> colors, bool isVertical = false);

/// All hues around a circle, red at the top.
class HueRing : public platform::FrameworkElement {
    CLASS(HueRing, platform::FrameworkElement)
public:
    /// From the outer edge inwards.
    PROPERTY(double, Length)

protected:
    void OnRender(platform::DrawingSession& session) override;
};

/// Every colour of one hue: more saturated to the right, brighter to the top.
class SaturationBrightnessSquare : public platform::FrameworkElement {
    CLASS(SaturationBrightnessSquare, platform::FrameworkElement)
public:
    PROPERTY(double, Hue)

protected:
    void OnRender(platform::DrawingSession& session) override;
};

/// Squares that show through a transparent colour in front of them.
class Checkerboard : public platform::FrameworkElement {
    CLASS(Checkerboard, platform::FrameworkElement)
public:
    PROPERTY(Ref<platform::Brush>, Fill)
    PROPERTY(double, CellSize)

protected:
    void OnRender(platform::DrawingSession& session) override;
};

}  // namespace veltramond::editboxes
