#pragma once

#include "veltramond/plotting/names.h"
#include "veltramond/ui/data/deferrable_observable_collection.h"

#include <vector>

namespace veltramond::plotting {

/// Sets of six colours.
enum class PaletteKind {
    Default = 0,
    Autumn = 1,
    Beach = 2,
    Earth = 3,
    Fishbowl = 4,
    Forest = 5,
    IceCream = 6,
    Melon = 7,
    Mesa = 8,
    Plum = 9,
    Rainbow = 10,
    Retro = 11,
    Roman = 12,
    Rose = 13,
    Sand = 14,
    Sea = 15,
    Tulip = 16,
    Vibrant = 17,
};

/// Few series take neighbouring colours of a palette, or are spread over all of them.
enum class ColorSelectionHint { Sequential = 0, UniformDistribution = 1 };

/// The colours for the series of a chart: a set that comes with the library, or the user's own, and two shades of each.
class Palette : public Object {
    CLASS(Palette, Object)
public:
    using ColorCollection = ui::DeferrableObservableCollection<Color>;

    explicit Palette(PaletteKind kind = PaletteKind::Default) : kind(kind) {}
    explicit Palette(const std::vector<Color>& colors);

    /// The user may change them; from then on Kind is ignored. When there are none, the next reader of Colors finds those of
    /// Kind.
    const Ref<ColorCollection>& BaseColors() const { return baseColors; }
    PaletteKind Kind() const { return kind; }
    void SetKind(PaletteKind value);
    bool IsShadeGenerationEnabled() const { return isShadeGenerationEnabled; }
    void SetIsShadeGenerationEnabled(bool value);
    plotting::ColorSelectionHint ColorSelectionHint() const { return colorSelectionHint; }
    void SetColorSelectionHint(plotting::ColorSelectionHint value);

    /// The base colours, then their first shades, then their second ones. Never empty.
    const std::vector<Color>& Colors();
    /// The place among Colors that a series takes.
    int ColorIndexOf(int seriesIndex, int seriesCount);

    Event<Palette&, const base::EventArgs&>& Changed() { return changed; }

protected:
    void OnConstructed() override;

private:
    void InitializeColors();
    void OnChanged();

    Ref<ColorCollection> baseColors = Make<ColorCollection>();
    Subscription baseColorsChanged;
    std::vector<Color> colors;  // empty until somebody asks
    PaletteKind kind = PaletteKind::Default;
    plotting::ColorSelectionHint colorSelectionHint = plotting::ColorSelectionHint::UniformDistribution;
    bool isShadeGenerationEnabled = true;
    bool isDefaultColors = true;
    bool isFilling = false;
    Event<Palette&, const base::EventArgs&> changed;
};

}  // namespace veltramond::plotting

ENUMERATION(veltramond::plotting::PaletteKind, u"PaletteKind", {u"Default", 0}, {u"Autumn", 1}, {u"Beach", 2}, {u"Earth", 3},
            {u"Fishbowl", 4}, {u"Forest", 5}, {u"IceCream", 6}, {u"Melon", 7}, {u"Mesa", 8}, {u"Plum", 9}, {u"Rainbow", 10},
            {u"Retro", 11}, {u"Roman", 12}, {u"Rose", 13}, {u"Sand", 14}, {u"Sea", 15}, {u"Tulip", 16}, {u"Vibrant", 17})
ENUMERATION(veltramond::plotting::ColorSelectionHint, u"ColorSelectionHint", {u"Sequential", 0}, {u"UniformDistribution", 1})
