/*
 * Supplies the colours of a palette and chooses one for each series. Changed settings or base
 * colours empty the computed list and raise Changed; the next call of Colors fills it again. Two
 * flags keep the sources apart: isFilling marks the palette's own edits of the base colours, and
 * isDefaultColors tells whether SetKind may still replace them.
 */
#include "veltramond/plotting/palette.h"

#include "veltramond/base/temporarily.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <algorithm>
#include <iterator>

namespace veltramond::plotting {
namespace {

// The number of a PaletteKind is its row here, so the rows must keep the order of the enumeration.
constexpr uint32_t BuiltInColors[][6] = {
    {0x4978b1, 0xb34a47, 0x91af53, 0x775d97, 0x46a1b9, 0xe78c41},  // Default
    {0xda4d38, 0xe07b3d, 0xd79c36, 0xe0cc2e, 0xc3d92e, 0x90bc0b},  // Autumn
    {0x568ebf, 0x24c4dc, 0xe7de4e, 0xd7d7d9, 0x9da697, 0x92a02c},  // Beach
    {0x591902, 0x7b4f36, 0xa6592d, 0xd96b2b, 0xf2a74b, 0xf2cd5c},  // Earth
    {0x4297d2, 0x69b3e7, 0x67d2e7, 0xa2d8d5, 0xe4e2ca, 0xf28a38},  // Fishbowl
    {0x718830, 0x5b6519, 0xd5d44a, 0x69b3e7, 0xa87142, 0x7f4c2f},  // Forest
    {0xa59a8b, 0xeee4c4, 0xf0b9b8, 0xeda2a2, 0xd43d72, 0x6b5344},  // IceCream
    {0xd1f2a5, 0xeffab4, 0xffc48c, 0xfc9c7e, 0xf56991, 0xfe5151},  // Melon
    {0x1d5950, 0x67a875, 0xddc2a2, 0xe2a06a, 0xd86e2e, 0xdf400b},  // Mesa
    {0x5f447c, 0x9e5aac, 0x5d317a, 0x7643aa, 0xa48fd1, 0x8a5aac},  // Plum
    {0xd00000, 0xfb6900, 0xefed00, 0x58ad14, 0x1471ad, 0x6018a9},  // Rainbow
    {0x500943, 0x96114b, 0xc9323c, 0xea8004, 0xf8ca00, 0x8a9b0f},  // Retro
    {0xbf2c47, 0x852f2f, 0xd9b959, 0xc3c6ae, 0x66c4d9, 0x3698bf},  // Roman
    {0x571753, 0x883585, 0xa7233c, 0xe34c50, 0xc80036, 0x41b741},  // Rose
    {0x47666d, 0x84a7cc, 0xc3b96a, 0xfff37f, 0xfac973, 0xd29b3a},  // Sand
    {0x203968, 0x044c6d, 0x3b8686, 0x75bb97, 0xa1d8a1, 0xcff09e},  // Sea
    {0xd92949, 0xf2c849, 0x668c4a, 0x90385e, 0xf23e2e, 0xf26d3d},  // Tulip
    {0xd218c2, 0xc56ce4, 0x004eff, 0x0ec9d5, 0x10b41f, 0xbbdd30},  // Vibrant
};

/// Light colours get darker twice, others darker and then lighter.
Color ShadeOf(Color color, int number) {
    // Both shades start from the base colour; the second is not made from the first.
    ui::UIColor shade = color;
    if (shade.IsLight()) {
        shade.Darken(number == 1 ? 0.1 : 0.25);
    } else if (number == 1) {
        shade.Darken(0.16);
    } else {
        shade.Lighten(0.29);
    }
    return shade.ToColor();
}

}  // namespace

Palette::Palette(const std::vector<Color>& colors) : baseColors(Make<ColorCollection>()) {
    baseColors->AddRange(colors);
}

void Palette::OnConstructed() {
    Object::OnConstructed();
    baseColorsChanged = baseColors->CollectionChanged().Subscribe([this](auto&, const auto&) {
        // Without this test, filling in a built-in set would count as an edit by the user and lock
        // the kind.
        if (isFilling) return;
        isDefaultColors = false;
        OnChanged();
    });
}

void Palette::OnChanged() {
    // The old colours go before the event, so that a listener asking for Colors gets new ones.
    colors.clear();
    changed.Raise(*this, {});
}

void Palette::SetKind(PaletteKind value) {
    if (value == kind || !isDefaultColors) return;
    kind = value;
    {
        // Empty base colours make InitializeColors fetch the new kind's set. The block ends the
        // guard before OnChanged, so an edit made by a listener counts as the user's.
        base::Temporarily filling(isFilling, true);
        baseColors->Clear();
    }
    OnChanged();
}

void Palette::SetIsShadeGenerationEnabled(bool value) {
    if (value == isShadeGenerationEnabled) return;
    isShadeGenerationEnabled = value;
    OnChanged();
}

void Palette::SetColorSelectionHint(plotting::ColorSelectionHint value) {
    if (value == colorSelectionHint) return;
    colorSelectionHint = value;
    OnChanged();
}

void Palette::InitializeColors() {
    if (baseColors->Count() == 0) {
        base::Temporarily filling(isFilling, true);
        // Declared after the guard and so destroyed before it: a notice held back until the batch
        // ends still finds isFilling set.
        ui::UpdateBatch batch(*baseColors);
        // A kind outside the table, even a negative one, takes the first row.
        size_t row = static_cast<size_t>(kind) < std::size(BuiltInColors) ? static_cast<size_t>(kind) : 0;
        for (uint32_t color : BuiltInColors[row]) baseColors->Add(Color::FromRgb(color));
        isDefaultColors = true;
    }
    colors.assign(baseColors->begin(), baseColors->end());
    if (!isShadeGenerationEnabled) return;
    // Six base colours give 18 in all: the base at 0 to 5, first shades at 6 to 11, second ones at
    // 12 to 17.
    for (int number : {1, 2}) {
        for (Color color : *baseColors) colors.push_back(ShadeOf(color, number));
    }
}

const std::vector<Color>& Palette::Colors() {
    if (colors.empty()) InitializeColors();
    return colors;
}

int Palette::ColorIndexOf(int seriesIndex, int seriesCount) {
    // Colors must be called before the base colours are counted, because it may be what fills
    // them.
    int count = static_cast<int>(Colors().size());
    int baseCount = baseColors->Count();
    int index = std::max(0, seriesIndex);
    // Three series on six base colours take places 0, 2 and 5, from the first to the last. The
    // lower limit of 1 avoids a division by zero for a single series.
    if (colorSelectionHint == ColorSelectionHint::UniformDistribution && seriesCount < baseCount) {
        index = index * (baseCount - 1) / std::max(1, seriesCount - 1);
    }
    // More series than colours begin again at the front: with 18 colours, index 18 takes place 0.
    return index % count;
}

}  // namespace veltramond::plotting
