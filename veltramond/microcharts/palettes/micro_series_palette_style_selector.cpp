/*
 * Turns the palette colour of a series into brushes, and those into styles. A request goes from a
 * Select method through one of the Make...Style methods to GetBrush, which takes the custom brush
 * or one cached with the colour, and calls MakeBrush only for an empty slot. The cached brushes do
 * not record the settings they were made from, so a changed setting has to clear the cache.
 */
#include "veltramond/microcharts/palettes/micro_series_palette_style_selector.h"

#include "veltramond/microcharts/series/micro_xy_series_base.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/ui/drawing/ui_color.h"

namespace veltramond::microcharts {
namespace {

constexpr Color HighTint = Color::FromRgb(0x42cb0c);
constexpr Color LowTint = Color::FromRgb(0xcb0c0c);

// Inverts the three channels and keeps the alpha: 0x42cb0c becomes 0xbd34f3.
Color ComplementOf(Color color) {
    auto turn = [](uint8_t channel) { return static_cast<uint8_t>(255 - channel); };
    return {color.a, turn(color.r), turn(color.g), turn(color.b)};
}

Ref<platform::Brush> MakeBrush(Color color, MicroSeriesBrushKind kind, std::optional<Color> tint,
                               platform::Orientation orientation) {
    using enum MicroSeriesBrushKind;
    constexpr double Shade = 0.2;
    // The complement kinds follow the plain ones in the same order, so a subtraction finds the
    // plain kind: ComplementDark, 8, becomes 2, Dark. The colour is inverted first, so shades are
    // made from the complement.
    if (kind >= Complement) {
        color = ComplementOf(color);
        kind = static_cast<MicroSeriesBrushKind>(static_cast<int>(kind) - static_cast<int>(Complement));
    }
    // The tint comes last, on the finished shade. Without one, the shade is only converted.
    auto tinted = [&](ui::UIColor shade) { return (tint ? ui::UIColor::GetTintedColor(shade, *tint) : shade).ToColor(); };
    ui::UIColor light = color;
    light.Lighten(Shade);
    ui::UIColor dark = color;
    dark.Darken(Shade);
    if (kind == DarkToLightGradient || kind == LightToDarkGradient) {
        // After the swap, dark holds the lighter shade, so the stops below serve both directions.
        if (kind == LightToDarkGradient) std::swap(light, dark);
        auto brush = Make<platform::LinearGradientBrush>();
        // The gradient runs across the orientation: downwards for a horizontal series, sideways
        // otherwise.
        brush->SetEndPoint(orientation == platform::Orientation::Horizontal ? Point(0, 1) : Point(1, 0));
        brush->GradientStops().Add(Make<platform::GradientStop>(tinted(dark), 0));
        brush->GradientStops().Add(Make<platform::GradientStop>(tinted(light), 1));
        return brush;
    }
    // Default matches none of these three and keeps the colour.
    if (kind == Light) color = light.ToColor();
    if (kind == Dark) color = dark.ToColor();
    // Integer division: an alpha of 255 becomes 127.
    if (kind == SemiTransparent) color.a /= 2;
    return Make<platform::SolidColorBrush>(tinted(color));
}

}  // namespace

MicroSeriesPaletteStyleSelector::MicroSeriesPaletteStyleSelector(Ref<MicroPalette> given) {
    using enum MicroSeriesBrushKind;
    // Written directly and not through Set, as there are no brushes to discard yet.
    brushes[AreaHigh].tint = brushes[MarkerHigh].tint = HighTint;
    brushes[AreaLow].tint = brushes[MarkerLow].tint = LowTint;
    brushes[AreaNegative].kind = brushes[LineNegative].kind = brushes[MarkerNegative].kind = Complement;
    brushes[MarkerFirst].kind = brushes[MarkerLast].kind = Light;
    // SetPalette does not take null, so the default palette is made here.
    SetPalette(given ? std::move(given) : Make<MicroPalette>());
}

void MicroSeriesPaletteStyleSelector::OnChanged() {
    // Cleared before the event, so that a handler that selects styles at once gets none with
    // former brushes.
    styles.Clear();
    Changed().Raise(*this, {});
}

// The colour may depend on the number of series as well as on the index. Don't keep the reference:
// clearing the palette cache ends its entries.
MicroSeriesPaletteStyleSelector::PaletteData& MicroSeriesPaletteStyleSelector::GetPaletteData(
    const MicroXYSeriesBase& series) {
    return palette.GetPaletteData(series.Index(), series.SeriesCount());
}

Ref<platform::Brush> MicroSeriesPaletteStyleSelector::GetBrush(const MicroXYSeriesBase& series, BrushName name) {
    const auto& [custom, kind, tint] = brushes[name];
    // A custom brush is used as it is, without kind or tint, and needs no cache.
    if (custom) return custom;
    auto& data = GetPaletteData(series);
    auto orientation = series.LogicalOrientation();
    // The comparison is the index: 1 for horizontal, 0 otherwise. It is a reference, so the
    // assignment below fills the cache.
    auto& brush = data.brushes[name][orientation == platform::Orientation::Horizontal];
    if (!brush) brush = MakeBrush(data.color, kind, tint, orientation);
    return brush;
}

using Style = MicroSeriesStyleSelector::Style;
using plotting::SeriesElement;

Style MicroSeriesPaletteStyleSelector::MakeMarkerStyle(const MicroXYSeriesBase& series, const Style& style, BrushName name) {
    return styles.CreateStyle(style, SeriesElement::Marker, {.strokeThickness = 0, .fill = GetBrush(series, name)});
}

Style MicroSeriesPaletteStyleSelector::MakeAreaStyle(const MicroXYSeriesBase& series, const Style& style, BrushName name) {
    return styles.CreateStyle(style, SeriesElement::Shape, {.fill = GetBrush(series, name)});
}

Style MicroSeriesPaletteStyleSelector::MakeLineStyle(const MicroXYSeriesBase& series, const Style& style, BrushName name) {
    return styles.CreateStyle(style, SeriesElement::Shape, {.stroke = GetBrush(series, name)});
}

// The legend shows the plain palette colour; kinds, tints and custom brushes do not reach it.
Style MicroSeriesPaletteStyleSelector::SelectLegendMarkerStyle(const MicroXYSeriesBase& series, const Style& style) {
    auto& data = GetPaletteData(series);
    if (!data.legendBrush) data.legendBrush = Make<platform::SolidColorBrush>(data.color);
    return styles.CreateStyle(style, SeriesElement::Marker, {.fill = data.legendBrush});
}

}  // namespace veltramond::microcharts
