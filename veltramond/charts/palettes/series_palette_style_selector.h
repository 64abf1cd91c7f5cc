/*
 * Declares a style selector that colours series from a palette, with a brush setting for each kind
 * of element. All setters of these settings lead to Change, which drops the brushes made so far.
 * Two caches share the work: one holds colours with the brushes made from them, the other the
 * finished styles.
 */
#pragma once

#include "veltramond/charts/palettes/palette_brush.h"
#include "veltramond/charts/palettes/series_style_selector.h"
#include "veltramond/plotting/palette_data_cache.h"
#include "veltramond/plotting/style_setters_cache.h"

#include <limits>
#include <map>

namespace veltramond::charts {

/// How a series selector paints one kind of element. A brush of one's own wins over the palette.
struct ElementBrush {
    // Null leaves the choice to the palette; kind and tint matter only then.
    Ref<platform::Brush> custom;
    SeriesBrushKind kind = SeriesBrushKind::Default;
    Color tint = {};

    // Lets Change recognise a value that is already set.
    bool operator==(const ElementBrush&) const = default;
};

/// Gives each series a colour of a palette, where its own styles leave it open.
class SeriesPaletteStyleSelector : public SeriesStyleSelector {
    CLASS(SeriesPaletteStyleSelector, SeriesStyleSelector)
public:
    explicit SeriesPaletteStyleSelector(const Ref<plotting::Palette>& palette = nullptr);

    // The cache is the only holder of the palette, so there is no second reference to keep in
    // step.
    const Ref<plotting::Palette>& Palette() const { return colors.Palette(); }
    /// Null is an ArgumentNullException.
    void SetPalette(Ref<plotting::Palette> value) { colors.SetPalette(std::move(value)); }

    // AreaBrushCustom, AreaBrushKind, AreaTintColor, and the same for all others.
#define ELEMENT_BRUSH(Element, member)                                \
    Ref<platform::Brush> Element##BrushCustom() const {               \
        return member.custom;                                         \
    }                                                                 \
    void Set##Element##BrushCustom(Ref<platform::Brush> value) {      \
        Change(member, {std::move(value), member.kind, member.tint}); \
    }                                                                 \
    SeriesBrushKind Element##BrushKind() const {                      \
        return member.kind;                                           \
    }                                                                 \
    void Set##Element##BrushKind(SeriesBrushKind value) {             \
        Change(member, {member.custom, value, member.tint});          \
    }                                                                 \
    Color Element##TintColor() const {                                \
        return member.tint;                                           \
    }                                                                 \
    void Set##Element##TintColor(Color value) {                       \
        Change(member, {member.custom, member.kind, value});          \
    }
    // Each setter builds a whole ElementBrush with one part replaced, so that Change can compare
    // old and new in one step.
    ELEMENT_BRUSH(Area, area)
    ELEMENT_BRUSH(Bar, bar)
    ELEMENT_BRUSH(BarStroke, barStroke)
    ELEMENT_BRUSH(Line, line)
    ELEMENT_BRUSH(Marker, marker)
#undef ELEMENT_BRUSH

    static constexpr double UnsetStrokeThickness = std::numeric_limits<double>::lowest();
    // UnsetStrokeThickness until a thickness is set. Setting that value again goes back to passing
    // none on.
    double BarStrokeThickness() const {
        return barStrokeThickness;
    }
    void SetBarStrokeThickness(double value);

    Style SelectAreaStyle(const XYSeriesBase& series, const Style& style) override;
    // Index and count have no influence here: all bars of a series get the same brushes.
    Style SelectBarStyle(const XYSeriesBase& series, int index, int count, const Style& style) override;
    // Follows the main part of the series; its fill can be the brush for lines, areas, bars or
    // markers.
    Style SelectLegendMarkerStyle(const XYSeriesBase& series, const Style& style) override;
    Style SelectLineStyle(const XYSeriesBase& series, const Style& style) override;
    Style SelectMarkerStyle(const XYSeriesBase& series, const Style& style) override;

private:
    /// The brushes that were made of one colour.
    struct PaletteData {
        explicit PaletteData(Color color) : color(color) {}

        Color color;
        // Filled by BrushOf as series ask. The keys point to the ElementBrush members of the
        // selector that owns this cache, so they stay valid as long as it does.
        std::map<std::pair<const ElementBrush*, platform::Orientation>, Ref<platform::Brush>> brushes;
    };

    // The element must be one of the members below. It is replaced only if the value differs.
    void Change(ElementBrush& element, ElementBrush value);
    // The custom brush if there is one, otherwise the one kept for the series' colour, this
    // element and the series' orientation.
    Ref<platform::Brush> BrushOf(const XYSeriesBase& series, const ElementBrush& element);

    // These five are told apart by address in PaletteData::brushes, so pass them on by reference.
    ElementBrush area;
    ElementBrush bar;
    ElementBrush barStroke;
    ElementBrush line;
    ElementBrush marker;
    double barStrokeThickness = UnsetStrokeThickness;
    plotting::StyleSettersCache styles;
    // Has to stay below styles: its callback clears them, and as the last member it is destroyed
    // before them.
    plotting::PaletteDataCache<PaletteData> colors;
};

}  // namespace veltramond::charts
