#pragma once

#include "veltramond/charts/names.h"
#include "veltramond/plotting/palette_data_cache.h"

namespace veltramond::charts {

/// Chooses the styles of the slices of a pie. This one leaves them to the theme.
class PieSliceStyleSelector : public Object {
    CLASS(PieSliceStyleSelector, Object)
public:
    using Style = Ref<const platform::Style>;

    /// For one of `count` slices.
    virtual Style SelectPieSliceStyle(int /*index*/, int /*count*/, const Style& style) { return style; }
    /// For one of the `count` slices that another slice is divided into.
    virtual Style SelectChildPieSliceStyle(int /*index*/, int /*count*/, int /*parentIndex*/, int /*parentCount*/,
                                           const Style& style) {
        return style;
    }

    /// It would answer otherwise now.
    Event<PieSliceStyleSelector&, const base::EventArgs&>& Changed() { return changed; }

private:
    Event<PieSliceStyleSelector&, const base::EventArgs&> changed;
};

/// Gives each slice a colour of a palette, and those inside it lighter and lighter shades of that.
class PieSlicePaletteStyleSelector : public PieSliceStyleSelector {
    CLASS(PieSlicePaletteStyleSelector, PieSliceStyleSelector)
public:
    explicit PieSlicePaletteStyleSelector(const Ref<plotting::Palette>& palette = nullptr);

    const Ref<plotting::Palette>& Palette() const { return colors.Palette(); }
    /// Null is an ArgumentNullException.
    void SetPalette(Ref<plotting::Palette> value) { colors.SetPalette(std::move(value)); }

    Style SelectPieSliceStyle(int index, int count, const Style& style) override;
    Style SelectChildPieSliceStyle(int index, int count, int parentIndex, int parentCount, const Style& style) override;

private:
    struct PaletteData {
        explicit PaletteData(Color color) : color(color) {}
        Color color;
    };

    plotting::PaletteDataCache<PaletteData> colors;
};

}  // namespace veltramond::charts
