/*
 * Colours pie slices from a palette. Both selecting methods get a colour from the shared cache by
 * index and count, and Paint puts it into a style unless the style has a background already.
 * Slices inside another start from the colour of their parent.
 */
#include "veltramond/charts/palettes/pie_slice_style_selector.h"

#include "veltramond/charts/pies/pie_slice.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/drawing/ui_color.h"

namespace veltramond::charts {

static Ref<const platform::Style> Paint(const Ref<const platform::Style>& style, Color color) {
    const auto& background = platform::Control::BackgroundProperty();
    // A style with a background of its own is returned as it is. Otherwise, also for null, a new
    // style is made and the given one is left unchanged.
    if (style && style->Find(background)) return style;
    auto brush = Make<platform::SolidColorBrush>(color);
    return Make<platform::Style>(PieSlice::StaticType(), std::vector<platform::Setter>{{background, brush}}, style);
}

PieSlicePaletteStyleSelector::PieSlicePaletteStyleSelector(const Ref<plotting::Palette>& palette)
    : colors([this] { Changed().Raise(*this, {}); }) {
    // SetPalette does not take null, so a missing palette is replaced by a new one here.
    SetPalette(palette ? palette : Make<plotting::Palette>());
}

PieSliceStyleSelector::Style PieSlicePaletteStyleSelector::SelectPieSliceStyle(int index, int count, const Style& style) {
    return Paint(style, colors.GetPaletteData(index, count).color);
}

PieSliceStyleSelector::Style PieSlicePaletteStyleSelector::SelectChildPieSliceStyle(int index, int count, int parentIndex,
                                                                                    int parentCount, const Style& style) {
    constexpr double MaxLightenAmount = 0.7;
    ui::UIColor color = colors.GetPaletteData(parentIndex, parentCount).color;
    // Adding 1 to both keeps the shades strictly between the parent's colour and the maximum:
    // three children get 0.175, 0.35 and 0.525.
    color.Lighten(MaxLightenAmount * (index + 1) / (count + 1));
    return Paint(style, color.ToColor());
}

}  // namespace veltramond::charts
