/*
 * Covers the way from a palette to the styles of a series. The Palette tests look at its colours,
 * its change events and the choice of an index for a series. PaletteDataCache is then shown to
 * drop what it made from a colour when its palette changes or is replaced, and StyleSettersCache
 * to add brushes to a style without overriding what that style decides.
 */
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/plotting/palette_data_cache.h"
#include "veltramond/plotting/register_types.h"
#include "veltramond/plotting/style_setters_cache.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace veltramond::plotting {
namespace {

using platform::Setter;
using platform::Shape;
using platform::SolidColorBrush;
using platform::Style;
using testing::ElementsAre;

TEST(Palette, HasTheColorsOfItsKindUntilTheUserBringsOthers) {
    auto palette = Make<Palette>();
    int changes = 0;
    auto counting = palette->Changed().Subscribe([&](auto&, const auto&) { ++changes; });
    // Six colours of the kind and two shades of each: the shades of colour i are at i + 6 and i +
    // 12.
    EXPECT_EQ(palette->Colors().size(), 18u);
    EXPECT_EQ(palette->Colors()[0], Color::FromRgb(0x4978b1));
    palette->SetKind(PaletteKind::Autumn);
    palette->SetKind(PaletteKind::IceCream);
    // Setting the same kind again is no change, so the count stays at 2.
    palette->SetKind(PaletteKind::IceCream);
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(palette->Colors()[1], Color::FromRgb(0xeee4c4));
    // A light colour gets darker twice, another one darker and lighter.
    auto brightness = [&](int index) { return ui::UIColor(palette->Colors()[index]).HlsLightness(); };
    EXPECT_NEAR(brightness(7) / brightness(1), 0.9, 0.01);
    EXPECT_NEAR(brightness(13) / brightness(1), 0.75, 0.01);
    EXPECT_NEAR(brightness(10) / brightness(4), 0.84, 0.01);
    EXPECT_GT(brightness(16), brightness(4));
    palette->SetIsShadeGenerationEnabled(false);
    EXPECT_EQ(palette->Colors().size(), 6u);

    palette->BaseColors()->Add(platform::Colors::Black);
    palette->SetKind(PaletteKind::Sea);
    // Three calls since the last count, but only two changes: with a colour of the user present,
    // the new kind makes no difference to the result.
    EXPECT_EQ(changes, 4);
    EXPECT_EQ(palette->Colors().back(), platform::Colors::Black);
    palette->BaseColors()->Clear();
    // Without colours of the user, the second one is again what it was under IceCream.
    EXPECT_EQ(palette->Colors()[1], Color::FromRgb(0xeee4c4));
}

TEST(Palette, TakesItsColorsFromMarkup) {
    RegisterTypes();
    auto palette = platform::Markup::Build<Palette>(
        "<Palette xmlns='plotting' xmlns:p='platform' IsShadeGenerationEnabled='False'><Palette.BaseColors>"
        "<p:Color>#102030</p:Color><p:Color>White</p:Color></Palette.BaseColors></Palette>");
    // The colours keep their order in the markup, and without shades there are no others.
    EXPECT_EQ(palette->Colors(), (std::vector{Color::FromRgb(0x102030), platform::Colors::White}));
}

TEST(Palette, SpreadsFewSeriesOverItsColors) {
    auto palette = Make<Palette>();
    auto indexes = [&](int count) {
        std::vector<int> all;
        for (int i = 0; i < count; ++i) all.push_back(palette->ColorIndexOf(i, count));
        return all;
    };
    EXPECT_THAT(indexes(1), ElementsAre(0));
    // Three series share the indexes 0 to 5 from end to end; the middle one would be at 2.5 and
    // gets 2.
    EXPECT_THAT(indexes(3), ElementsAre(0, 2, 5));
    // With more series than the six base colours, they simply go in order, on into the shades.
    EXPECT_THAT(indexes(7), ElementsAre(0, 1, 2, 3, 4, 5, 6));
    // Past the 18 colours the count starts anew: 19 - 18 = 1.
    EXPECT_EQ(palette->ColorIndexOf(19, 20), 1);
    // An index of -1 among no series still gives a valid colour.
    EXPECT_EQ(palette->ColorIndexOf(-1, 0), 0);
    palette->SetColorSelectionHint(ColorSelectionHint::Sequential);
    EXPECT_THAT(indexes(3), ElementsAre(0, 1, 2));
}

TEST(PaletteDataCache, ForgetsWithEveryChangeAndTells) {
    // The cache makes its data from a colour, hence the constructor. The field made is changed
    // from outside to tell whether the same object comes back.
    struct Brushes {
        explicit Brushes(Color color) : color(color) {}
        Color color;
        int made = 0;
    };
    int changes = 0;
    PaletteDataCache<Brushes> cache([&] { ++changes; });
    auto former = Make<Palette>();
    cache.SetPalette(former);
    cache.GetPaletteData(2, 3).made = 7;
    EXPECT_EQ(cache.GetPaletteData(2, 3).made, 7);
    // The last of three series gets index 5, as in the spread above.
    EXPECT_EQ(cache.GetPaletteData(2, 3).color, former->Colors()[5]);

    former->SetKind(PaletteKind::Rose);
    // Setting the palette was the first change, its new kind the second.
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(cache.GetPaletteData(2, 3).color, former->Colors()[5]);
    // The 7 is gone, so the data was made anew and not merely recoloured.
    EXPECT_EQ(cache.GetPaletteData(2, 3).made, 0);
    cache.SetPalette(Make<Palette>(std::vector{platform::Colors::Black}));
    former->SetKind(PaletteKind::Sand);
    // Only the new palette adds to the count; the former one is no longer listened to.
    EXPECT_EQ(changes, 3);
    EXPECT_EQ(cache.GetPaletteData(0, 3).color, platform::Colors::Black);
    EXPECT_THROW(cache.SetPalette(nullptr), base::ArgumentNullException);
}

TEST(StyleSettersCache, FillsInWhatAStyleLeavesOpen) {
    auto red = Make<SolidColorBrush>(Color::FromRgb(0xff0000));
    auto blue = Make<SolidColorBrush>(Color::FromRgb(0x0000ff));
    auto base =
        Make<Style>(Shape::StaticType(), std::vector<Setter>{{Shape::StrokeProperty(), red}, {Shape::FillProperty(), red}});
    // Sets only the thickness itself and inherits stroke and fill from base, which is what tells
    // the two rules below apart.
    auto own = Make<Style>(Shape::StaticType(), std::vector<Setter>{{Shape::StrokeThicknessProperty(), 2.0}}, base);
    StyleSettersCache cache;
    auto style = cache.CreateStyle(own, SeriesElement::Shape, {.stroke = blue, .strokeThickness = 1, .fill = blue});
    // The inherited stroke stays red and the style's own thickness stays 2, but the inherited fill
    // turns blue.
    EXPECT_EQ(*style->Find(Shape::StrokeProperty()), Value(red));
    EXPECT_EQ(*style->Find(Shape::StrokeThicknessProperty()), Value(2.0));
    EXPECT_EQ(*style->Find(Shape::FillProperty()), Value(blue));
    // Equal questions must give the same object, not just an equal one.
    EXPECT_EQ(cache.CreateStyle(own, SeriesElement::Shape, {.stroke = blue, .strokeThickness = 1, .fill = blue}), style);

    // Here the fill is set by the style itself, so nothing is left to add and no new style is
    // made.
    EXPECT_EQ(cache.CreateStyle(base, SeriesElement::Shape, {.fill = blue}), base);
    EXPECT_EQ(cache.CreateStyle(nullptr, SeriesElement::Shape, {}), nullptr);
    auto marker = cache.CreateStyle(nullptr, SeriesElement::Marker, {.strokeThickness = 0, .fill = blue});
    // A thickness of 0 is a given value, unlike an absent one, and gets its setter beside the
    // fill.
    EXPECT_EQ(marker->Setters().size(), 2u);
}

}  // namespace
}  // namespace veltramond::plotting
