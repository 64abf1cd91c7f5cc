/*
 * Adds a colour swatch to an edit box with parts, and lets its text be hidden. Changes of the
 * properties lead to two updates, one for the visibility of the text box and one for the brush,
 * and both also run once while the box is set up.
 */
#include "veltramond/editboxes/boxes/swatch_edit_box_base.h"

#include "veltramond/editboxes/values/color_helper.h"

namespace veltramond::editboxes {

using platform::Affects;

DEFINE_PROPERTY(SwatchEditBoxBase, HasText, true, Affects::Nothing, &SwatchEditBoxBase::UpdateText)
DEFINE_PROPERTY(SwatchEditBoxBase, HasSwatch, true)
DEFINE_PROPERTY(SwatchEditBoxBase, IsMixed, false, Affects::Nothing, &SwatchEditBoxBase::UpdateSwatchBrush)
DEFINE_PROPERTY(SwatchEditBoxBase, SwatchMargin, platform::Thickness(3, 3, 0, 3))
DEFINE_READ_ONLY_PROPERTY(SwatchEditBoxBase, SwatchBrush, nullptr)

/// Across the middle of the line from the upper left corner to the end.
static Ref<platform::Brush> MakeStroke(Color color, platform::Point end) {
    auto stroke = Make<platform::LinearGradientBrush>();
    stroke->SetEndPoint(end);
    // Two stops at one offset make a hard edge, so the colour fills only the band from 0.46 to
    // 0.54.
    auto add = [&](Color each, double offset) { stroke->GradientStops().Add(Make<platform::GradientStop>(each, offset)); };
    add(color.WithAlpha(0), 0.46);
    add(color, 0.46);
    add(color, 0.54);
    add(color.WithAlpha(0), 0.54);
    return stroke;
}

void SwatchEditBoxBase::OnConstructed() {
    PartEditBoxBase::OnConstructed();
    UpdateSwatchBrush();
}

void SwatchEditBoxBase::OnApplyTemplate() {
    PartEditBoxBase::OnApplyTemplate();
    UpdateText();
}

void SwatchEditBoxBase::UpdateText() {
    // Before the template is applied there may be no such child. OnApplyTemplate therefore calls
    // this again.
    auto textBox = GetTemplateChild<platform::UIElement>(u"PART_TextBox");
    if (textBox) textBox->SetVisibility(HasText() ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

void SwatchEditBoxBase::UpdateSwatchBrush() {
    // A swatch of the box's own goes first, even if IsMixed is set. Without one, mixed gives a
    // level gray stroke, as the gradient runs straight down, and otherwise the stroke is diagonal.
    auto swatch = CurrentSwatch();
    if (!swatch)
        swatch = IsMixed() ? MakeStroke(platform::Colors::Gray, {0, 1}) : MakeStroke(ColorHelper::DefaultColor, {1, 1});
    SetValue(SwatchBrushProperty(), swatch);
}

}  // namespace veltramond::editboxes
