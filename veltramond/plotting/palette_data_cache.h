#pragma once

#include "veltramond/plotting/palette.h"

#include <functional>
#include <optional>
#include <utility>

namespace veltramond::plotting {

/// What a style selector makes of each colour of its palette, such as brushes. `PaletteData` is built from the colour when a
/// series first asks for it, and forgotten with every change.
template <class PaletteData>
class PaletteDataCache {
public:
    /// The function runs after each change, also of the palette itself: time to plot again.
    explicit PaletteDataCache(std::function<void()> changed) : changed(std::move(changed)) {}

    const Ref<plotting::Palette>& Palette() const { return palette; }
    /// Null is an ArgumentNullException.
    void SetPalette(Ref<plotting::Palette> value) {
        if (!value) throw base::ArgumentNullException(u"value");
        if (value == palette) return;
        palette = std::move(value);
        paletteChanged = palette->Changed().Subscribe([this](auto&, const auto&) { Clear(); });
        Clear();
    }

    PaletteData& GetPaletteData(int seriesIndex, int seriesCount) {
        int index = palette->ColorIndexOf(seriesIndex, seriesCount);
        datas.resize(palette->Colors().size());
        if (!datas[index]) datas[index].emplace(palette->Colors()[index]);
        return *datas[index];
    }
    /// A setting of the selector has changed.
    void Clear() {
        datas.clear();
        changed();
    }

private:
    std::function<void()> changed;
    Ref<plotting::Palette> palette;
    Subscription paletteChanged;
    std::vector<std::optional<PaletteData>> datas;
};

}  // namespace veltramond::plotting
