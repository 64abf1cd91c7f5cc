/*
 * Computes tinted and flattened versions of brushes and leaves the given ones unchanged: a
 * different colour comes back in a new solid brush.
 */
#include "veltramond/docking/tabs/brush_helper.h"

#include "veltramond/ui/drawing/ui_color.h"

namespace veltramond::docking {

using platform::Brush;
using platform::SolidColorBrush;

Color BrushHelper::Tint(Color color, Color tint, bool isFlashing) {
    auto tinted = ui::UIColor::GetTintedColor(color, tint);
    if (!isFlashing) return tinted.ToColor();
    double strength = tint.a / 255.0;
    auto mixed = ui::UIColor::FromMix(color, tinted, strength).ToColor();
    // A flashing tint also raises the alpha: with color.a at 155 and tint.a at 51, strength is 0.2
    // and the result 155 + 100 * 0.2 = 175.
    return mixed.WithAlpha(static_cast<uint8_t>(color.a + (255 - color.a) * strength));
}

Ref<Brush> BrushHelper::Tint(const Ref<Brush>& brush, Color tint, bool isFlashing) {
    auto solid = base::As<SolidColorBrush>(brush);
    // A gradient comes back untinted, so it has to be flattened first.
    if (!solid || tint == platform::Colors::Transparent) return brush;
    return Make<SolidColorBrush>(Tint(solid->Color(), tint, isFlashing));
}

Ref<Brush> BrushHelper::ConvertGradientBrushToSolidBrush(const Ref<Brush>& brush) {
    auto gradient = base::As<platform::GradientBrush>(brush);
    if (!gradient || gradient->GradientStops().Count() == 0) return brush;
    return Make<SolidColorBrush>(gradient->GradientStops()[gradient->GradientStops().Count() - 1]->Color());
}

}  // namespace veltramond::docking
