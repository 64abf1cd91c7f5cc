#pragma once

#include "veltramond/platform/drawing/color.h"
#include "veltramond/platform/drawing/rect.h"
#include "veltramond/platform/properties/drawn_resource.h"
#include "veltramond/platform/properties/owned_collection.h"

namespace veltramond::platform {

class ImageSource;

/// What areas, outlines and text are painted with. Any number of elements may share one; a change repaints them all.
class Brush : public DrawnResource {
    CLASS(Brush, DrawnResource)
public:
    PROPERTY(double, Opacity)
};

class SolidColorBrush : public Brush {
    CLASS(SolidColorBrush, Brush)
public:
    SolidColorBrush() = default;
    explicit SolidColorBrush(platform::Color color);

    PROPERTY(platform::Color, Color)
};

class GradientStop : public DrawnResource {
    CLASS(GradientStop, DrawnResource)
public:
    GradientStop() = default;
    GradientStop(platform::Color color, double offset);

    PROPERTY(platform::Color, Color)
    /// From 0 to 1. Where two stops share an offset, the colour changes there at once.
    PROPERTY(double, Offset)
};

using GradientStopCollection = OwnedCollection<GradientStop>;

class GradientBrush : public Brush {
    CLASS(GradientBrush, Brush)
public:
    GradientBrush() : gradientStops([this] { Touch(); }) {}

    GradientStopCollection& GradientStops() { return gradientStops; }
    const GradientStopCollection& GradientStops() const { return gradientStops; }
    ChangeNumber LastChange() const override;

private:
    GradientStopCollection gradientStops;
};

/// Runs from one point to the other, given as fractions of what is painted.
class LinearGradientBrush : public GradientBrush {
    CLASS(LinearGradientBrush, GradientBrush)
public:
    PROPERTY(Point, StartPoint)
    PROPERTY(Point, EndPoint)
};

/// A picture in its own size, from the top left corner of what is painted.
class ImageBrush : public Brush {
    CLASS(ImageBrush, Brush)
public:
    PROPERTY(Ref<platform::ImageSource>, ImageSource)
};

/// What a drawing session paints with: a colour, or a brush that is stretched over the shape. A null brush paints nothing.
struct Paint {
    Paint(Color color) : color(color) {}
    Paint(const Brush& brush);
    template <class AnyBrush>
    Paint(const Ref<AnyBrush>& brush) : color(Colors::Transparent) {
        if (brush) *this = Paint(*brush);
    }

    bool IsVisible() const { return brush || color.a > 0; }

    /// Of a gradient, the first stop's.
    Color color;
    /// Null when the colour says everything.
    const Brush* brush = nullptr;
};

}  // namespace veltramond::platform
