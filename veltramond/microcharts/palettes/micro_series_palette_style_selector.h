/*
 * Declares the selector that colours series from a palette, with the settings for each of their
 * elements. One list of element names, MICRO_SERIES_BRUSHES, generates both the public properties
 * and the indices into the settings, so the two cannot drift apart. The settings hold for all
 * series, while the colour and the brushes made from it belong to a palette entry. A setter that
 * changes something clears those entries, and the overridden Select methods fill them again on
 * demand.
 */
#pragma once

#include "veltramond/microcharts/palettes/micro_series_style_selector.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/plotting/palette.h"
#include "veltramond/plotting/palette_data_cache.h"
#include "veltramond/plotting/style_setters_cache.h"

#include <array>
#include <optional>

namespace veltramond::microcharts {

using MicroPalette = plotting::Palette;
using MicroPaletteKind = plotting::PaletteKind;
using MicroColorSelectionHint = plotting::ColorSelectionHint;

/// What a brush makes of the colour of its series.
enum class MicroSeriesBrushKind {
    Default = 0,
    Light = 1,
    Dark = 2,
    // Halves the alpha of the colour.
    SemiTransparent = 3,
    // The first shade named is the one at the start of the gradient, offset 0.
    DarkToLightGradient = 4,
    LightToDarkGradient = 5,
    // From here on, each value is six more than its plain counterpart. MakeBrush subtracts
    // Complement to get back to it, so a new kind needs a place in both halves, in the same order.
    Complement = 6,
    ComplementLight = 7,
    ComplementDark = 8,
    ComplementSemiTransparent = 9,
    ComplementDarkToLightGradient = 10,
    ComplementLightToDarkGradient = 11,
};

/// The elements of a series that have a brush of their own.
#define MICRO_SERIES_BRUSHES(BRUSH) \
    BRUSH(Area)                     \
    BRUSH(AreaHigh)                 \
    BRUSH(AreaLow)                  \
    BRUSH(AreaNegative)             \
    BRUSH(Line)                     \
    BRUSH(LineNegative)             \
    BRUSH(Marker)                   \
    BRUSH(MarkerFirst)              \
    BRUSH(MarkerHigh)               \
    BRUSH(MarkerLast)               \
    BRUSH(MarkerLow)                \
    BRUSH(MarkerNegative)

/// Gives each series a colour of a palette, where its own styles leave the brushes open.
///
/// Each element has three settings, here those of lines: a kind of brush, a tint that its colour takes, and a brush that
/// counts in place of both.
///
///     selector->SetLineBrushKind(MicroSeriesBrushKind::Light);
///     selector->SetLineTintColor(Colors::Gray);
///     selector->SetLineBrushCustom(brush);
class MicroSeriesPaletteStyleSelector : public MicroSeriesStyleSelector {
    CLASS(MicroSeriesPaletteStyleSelector, MicroSeriesStyleSelector)
public:
    /// Null for the default palette.
    explicit MicroSeriesPaletteStyleSelector(Ref<MicroPalette> palette = nullptr);

    Ref<MicroPalette> Palette() const { return palette.Palette(); }
    /// Null is an ArgumentNullException.
    void SetPalette(Ref<MicroPalette> value) { palette.SetPalette(std::move(value)); }

// Makes six accessors for one element. The setters go through Set, which is what keeps the cached
// brushes in step with the settings; a write straight to the array would leave old brushes in use.
#define DECLARE_BRUSH(Name)                                   \
    Ref<platform::Brush> Name##BrushCustom() const {          \
        return brushes[Name].custom;                          \
    }                                                         \
    void Set##Name##BrushCustom(Ref<platform::Brush> value) { \
        Set(brushes[Name].custom, value);                     \
    }                                                         \
    MicroSeriesBrushKind Name##BrushKind() const {            \
        return brushes[Name].kind;                            \
    }                                                         \
    void Set##Name##BrushKind(MicroSeriesBrushKind value) {   \
        Set(brushes[Name].kind, value);                       \
    }                                                         \
    std::optional<Color> Name##TintColor() const {            \
        return brushes[Name].tint;                            \
    }                                                         \
    void Set##Name##TintColor(std::optional<Color> value) {   \
        Set(brushes[Name].tint, value);                       \
    }
    // A name added to the list gets its accessors and its index here, but its Select method must
    // be added by hand below.
    MICRO_SERIES_BRUSHES(DECLARE_BRUSH)
#undef DECLARE_BRUSH

#define SELECT_STYLE(Name, Element)                                                           \
    Style Select##Name##Style(const MicroXYSeriesBase& series, const Style& style) override { \
        return Make##Element##Style(series, style, Name);                                     \
    }
    SELECT_STYLE(AreaHigh, Area)
    SELECT_STYLE(AreaLow, Area)
    SELECT_STYLE(AreaNegative, Area)
    SELECT_STYLE(Area, Area)
    SELECT_STYLE(LineNegative, Line)
    SELECT_STYLE(Line, Line)
    SELECT_STYLE(MarkerFirst, Marker)
    SELECT_STYLE(MarkerHigh, Marker)
    SELECT_STYLE(MarkerLast, Marker)
    SELECT_STYLE(MarkerLow, Marker)
    SELECT_STYLE(MarkerNegative, Marker)
    SELECT_STYLE(Marker, Marker)
#undef SELECT_STYLE
    Style SelectLegendMarkerStyle(const MicroXYSeriesBase& series, const Style& style) override;

private:
#define NAME_OF_BRUSH(Name) Name,
    // The enumerators index the arrays of settings and of brushes. BrushCount has to stay last, as
    // it gives their length, now 12.
    enum BrushName { MICRO_SERIES_BRUSHES(NAME_OF_BRUSH) BrushCount };
#undef NAME_OF_BRUSH

    // What the user sets for one element, for all series alike. While custom is set, the other two
    // have no effect, but they are kept and count again once it is null.
    struct BrushSettings {
        Ref<platform::Brush> custom;
        MicroSeriesBrushKind kind = MicroSeriesBrushKind::Default;
        // Empty leaves the shade as it is, which no colour could express.
        std::optional<Color> tint;
    };
    /// The brushes of one colour, each made when it is first needed.
    struct PaletteData {
        explicit PaletteData(Color color) : color(color) {}

        Color color;
        // Null until a legend first asks for it.
        Ref<platform::Brush> legendBrush;
        // The inner index is 1 for a horizontal series and 0 for any other. Both are needed
        // because a gradient runs in another direction for each.
        std::array<std::array<Ref<platform::Brush>, 2>, BrushCount> brushes;  // for each orientation
    };

    // Stores a setting and drops everything made from the former one. An equal value returns
    // early, so setting the same thing twice costs no new brushes.
    template <class T>
    void Set(T& setting, const T& value) {
        if (setting == value) return;
        setting = value;
        // All entries go, not just those of this element, since each holds the brushes of all
        // elements.
        palette.Clear();
    }
    // The palette cache gets this as its callback. It empties the styles and raises Changed, at
    // which a chart plots again.
    void OnChanged();
    PaletteData& GetPaletteData(const MicroXYSeriesBase& series);
    Ref<platform::Brush> GetBrush(const MicroXYSeriesBase& series, BrushName name);
    Style MakeMarkerStyle(const MicroXYSeriesBase& series, const Style& style, BrushName name);
    Style MakeAreaStyle(const MicroXYSeriesBase& series, const Style& style, BrushName name);
    Style MakeLineStyle(const MicroXYSeriesBase& series, const Style& style, BrushName name);

    std::array<BrushSettings, BrushCount> brushes;
    plotting::StyleSettersCache styles;
    // Declared after the styles because its callback uses them: members are constructed in this
    // order and destroyed in reverse.
    plotting::PaletteDataCache<PaletteData> palette{[this] { OnChanged(); }};
};

}  // namespace veltramond::microcharts

// These names and numbers repeat the enumeration by hand, so a change to one needs the same change
// here.
ENUMERATION(veltramond::microcharts::MicroSeriesBrushKind, u"MicroSeriesBrushKind", {u"Default", 0}, {u"Light", 1},
            {u"Dark", 2}, {u"SemiTransparent", 3}, {u"DarkToLightGradient", 4}, {u"LightToDarkGradient", 5},
            {u"Complement", 6}, {u"ComplementLight", 7}, {u"ComplementDark", 8}, {u"ComplementSemiTransparent", 9},
            {u"ComplementDarkToLightGradient", 10}, {u"ComplementLightToDarkGradient", 11})
