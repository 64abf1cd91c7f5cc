/*
 * Paints the parts of a series with brushes made from its palette colour. Each Select method gets
 * its brush from BrushOf and passes it to the styles cache, which combines it with the given
 * style. Brushes are made on first use and kept with the colour, so changes to the settings have
 * to clear that cache.
 */
#include "veltramond/charts/palettes/series_palette_style_selector.h"

#include "veltramond/charts/series/xy_series_base.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"

namespace veltramond::charts {

using plotting::SeriesElement;

SeriesPaletteStyleSelector::SeriesPaletteStyleSelector(const Ref<plotting::Palette>& palette)
    : colors([this] {
          // Before the event, so that a listener that asks for styles at once gets none made for
          // the former colours.
          styles.Clear();
          Changed().Raise(*this, {});
      }) {
    SetPalette(palette ? palette : Make<plotting::Palette>());
}

void SeriesPaletteStyleSelector::Change(ElementBrush& element, ElementBrush value) {
    // Setting the same value again keeps the brushes that exist.
    if (element == value) return;
    element = std::move(value);
    // The brushes kept with the colours were made from the old kind and tint.
    colors.Clear();
}

void SeriesPaletteStyleSelector::SetBarStrokeThickness(double value) {
    if (value == barStrokeThickness) return;
    barStrokeThickness = value;
    colors.Clear();
}

Ref<platform::Brush> SeriesPaletteStyleSelector::BrushOf(const XYSeriesBase& series, const ElementBrush& element) {
    // A custom brush is used as given, without kind, tint or palette.
    if (element.custom) return element.custom;
    PaletteData& data = colors.GetPaletteData(series.Index(), series.SeriesCount());
    auto orientation = series.LogicalOrientation();
    // The address of the element is part of the key, so the area and the bars have separate
    // brushes even if their settings are equal. The orientation is part of it because gradients
    // turn with it.
    auto& brush = data.brushes[{&element, orientation}];
    if (!brush) brush = MakePaletteBrush(data.color, element.kind, element.tint, orientation);
    return brush;
}

SeriesStyleSelector::Style SeriesPaletteStyleSelector::SelectAreaStyle(const XYSeriesBase& series, const Style& style) {
    return styles.CreateStyle(style, SeriesElement::Shape, {.fill = BrushOf(series, area)});
}

SeriesStyleSelector::Style SeriesPaletteStyleSelector::SelectBarStyle(const XYSeriesBase& series, int, int,
                                                                      const Style& style) {
    std::optional<double> thickness;
    // While the thickness is unset, the optional stays empty and no thickness is passed on.
    if (barStrokeThickness != UnsetStrokeThickness) thickness = barStrokeThickness;
    return styles.CreateStyle(
        style, SeriesElement::Border,
        {.stroke = BrushOf(series, barStroke), .strokeThickness = thickness, .fill = BrushOf(series, bar)});
}

SeriesStyleSelector::Style SeriesPaletteStyleSelector::SelectLegendMarkerStyle(const XYSeriesBase& series,
                                                                               const Style& style) {
    auto elementOf = [&](SeriesPart part) -> const ElementBrush& {
        // The marker in the legend is filled with the brush of the series' main part, even if that
        // is the stroke of a line. Returning a reference matters: BrushOf uses its address as a
        // key, and a copy would miss the brush already made.
        switch (part) {
            case SeriesPart::Line:
                return line;
            case SeriesPart::Area:
                return area;
            case SeriesPart::Bar:
                return bar;
            default:
                return marker;
        }
    };
    return styles.CreateStyle(style, SeriesElement::Marker, {.fill = BrushOf(series, elementOf(series.MainPart()))});
}

SeriesStyleSelector::Style SeriesPaletteStyleSelector::SelectLineStyle(const XYSeriesBase& series, const Style& style) {
    return styles.CreateStyle(style, SeriesElement::Shape, {.stroke = BrushOf(series, line)});
}

SeriesStyleSelector::Style SeriesPaletteStyleSelector::SelectMarkerStyle(const XYSeriesBase& series, const Style& style) {
    return styles.CreateStyle(style, SeriesElement::Marker, {.fill = BrushOf(series, marker)});
}

}  // namespace veltramond::charts
