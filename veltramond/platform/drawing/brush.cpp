/*
 * Turns brushes into what a drawing session paints with: a solid one becomes a mere colour, while
 * gradients and pictures are passed on by a bare pointer and must outlive the Paint. A brush with
 * nothing to show leaves it invisible.
 */
#include "veltramond/platform/drawing/brush.h"

#include "veltramond/platform/drawing/image_source.h"

#include <algorithm>

namespace veltramond::platform {

DEFINE_PROPERTY(Brush, Opacity, 1.0)
DEFINE_PROPERTY(SolidColorBrush, Color, Colors::Transparent)
DEFINE_PROPERTY(GradientStop, Color, Colors::Transparent)
DEFINE_PROPERTY(GradientStop, Offset, 0.0)
DEFINE_PROPERTY(LinearGradientBrush, StartPoint, Point(0, 0))
DEFINE_PROPERTY(LinearGradientBrush, EndPoint, Point(1, 1))
DEFINE_PROPERTY(ImageBrush, ImageSource, nullptr)

SolidColorBrush::SolidColorBrush(platform::Color color) {
    SetColor(color);
}

GradientStop::GradientStop(platform::Color color, double offset) {
    SetColor(color);
    SetOffset(offset);
}

DrawnResource::ChangeNumber GradientBrush::LastChange() const {
    ChangeNumber latest = Brush::LastChange();
    // Stops carry change numbers of their own, so the latest of all stands for the whole gradient.
    for (const auto& stop : gradientStops) latest = std::max(latest, stop->LastChange());
    return latest;
}

static Color Faded(Color color, double opacity) {
    // Scales the alpha that the colour already has and rounds it: 255 at 0.5 gives 128.
    return color.WithAlpha(static_cast<uint8_t>(color.a * std::clamp(opacity, 0.0, 1.0) + 0.5));
}

Paint::Paint(const Brush& brush) : color(Colors::Transparent) {
    if (auto* solid = dynamic_cast<const SolidColorBrush*>(&brush)) {
        color = Faded(solid->Color(), solid->Opacity());
    } else if (auto* gradient = dynamic_cast<const GradientBrush*>(&brush)) {
        if (gradient->GradientStops().Count() == 0) return;
        color = Faded(gradient->GradientStops()[0]->Color(), gradient->Opacity());
        this->brush = &brush;
    } else if (auto* image = dynamic_cast<const ImageBrush*>(&brush)) {
        // The colour stays transparent here, so visibility depends on the pointer alone.
        if (image->ImageSource() && image->ImageSource()->Size() != Size()) this->brush = &brush;
    }
}

}  // namespace veltramond::platform
