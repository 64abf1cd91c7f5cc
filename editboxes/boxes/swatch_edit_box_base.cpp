/*
 * Shows or hides the text part of an edit box with a swatch, and supplies the brush for that
 * swatch. Where there is no current swatch, a red diagonal stripe stands in for it.
 */
#include "editboxes/boxes/swatch_edit_box_base.h"

#include "editboxes/values/color_helper.h"

namespace veltramond::editboxes {

using platform::Affects;

DEFINE_PROPERTY(SwatchEditBoxBase, HasText, true, Affects::Nothing, &SwatchEditBoxBase::UpdateText)
DEFINE_PROPERTY(SwatchEditBoxBase, HasSwatch, true)
DEFINE_PROPERTY(SwatchEditBoxBase, SwatchMargin, platform::Thickness(3, 3, 0, 3))
DEFINE_READ_ONLY_PROPERTY(SwatchEditBoxBase, SwatchBrush, nullptr)

/// From one corner to the other.
static Ref<platform::Brush> MakeRedStroke() {
    // Two stops at the same offset make a hard edge, so red fills the band from 46% to 54% of the
    // diagonal and the rest is transparent.
    constexpr Color Red = ColorHelper::DefaultColor;
    constexpr Color Clear = Red.WithAlpha(0);
    auto stroke = Make<platform::LinearGradientBrush>();
    stroke->SetEndPoint({1, 1});
    auto add = [&](Color color, double offset) { stroke->GradientStops().Add(Make<platform::GradientStop>(color, offset)); };
    add(Clear, 0.46);
    add(Red, 0.46);
    add(Red, 0.54);
    add(Clear, 0.54);
    return stroke;
}

void SwatchEditBoxBase::OnConstructed() {
    PartEditBoxBase::OnConstructed();
    UpdateSwatchBrush();
}

void SwatchEditBoxBase::OnApplyTemplate() {
    PartEditBoxBase::OnApplyTemplate();
    // HasText may have been set before there was a template, when its callback found no part to
    // change.
    UpdateText();
}

void SwatchEditBoxBase::UpdateText() {
    auto textBox = GetTemplateChild<platform::UIElement>(u"PART_TextBox");
    if (textBox) textBox->SetVisibility(HasText() ? platform::Visibility::Visible : platform::Visibility::Collapsed);
}

void SwatchEditBoxBase::UpdateSwatchBrush() {
    auto swatch = CurrentSwatch();
    // The brush is not null after this, whatever CurrentSwatch answers.
    SetValue(SwatchBrushProperty(), swatch ? swatch : MakeRedStroke());
}

}  // namespace veltramond::editboxes
