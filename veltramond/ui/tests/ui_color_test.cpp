/*
 * Reads, writes, changes and mixes colors and compares the results channel by channel, in the
 * order alpha, red, green, blue. Many expected values show whether a fraction is cut or rounded.
 */
#include "veltramond/ui/drawing/ui_color.h"

#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/unicode.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

TEST(UIColor, ReadsWebColors) {
    // Holds until the end of the test, so "0.5" must be read with a point whatever the culture
    // says.
    base::CultureScope german(u"de-DE");  // where a comma stands before decimals
    // Short forms double each digit, so f80 is ff, 88, 00. With eight digits alpha comes first.
    // 50% is 127.5 and is cut to 127; 300 is limited to 255, but -1 is refused. Names may be in
    // capitals, the rgb function may not.
    struct {
        std::u16string_view text;
        std::optional<Color> color;
    } cases[] = {
        {u"#f80", Color{255, 255, 136, 0}},
        {u"f80", Color{255, 255, 136, 0}},
        {u"#80ff8800", Color{128, 255, 136, 0}},
        {u"#12345", {}},
        {u"#red", {}},
        {u"", {}},
        {u"rgb(100%, 50%, 0)", Color{255, 255, 127, 0}},
        {u"rgb( 300 , 0,0)", Color{255, 255, 0, 0}},
        {u"rgba(255, 0, 0, 0.5)", Color{127, 255, 0, 0}},
        {u"rgba(255, 0, 0)", {}},
        {u"rgba(255, 0, 0, NaN)", {}},
        {u"rgb(-1, 0, 0)", {}},
        {u"RGB(1,2,3)", {}},
        {u"RED", Color{255, 255, 0, 0}},
        {u"DarkSlateGrey", {}},
    };
    for (const auto& [text, color] : cases) {
        auto read = UIColor::TryFromWebColor(text);
        EXPECT_EQ(read ? std::optional(read->ToColor()) : std::nullopt, color) << base::ToUtf8(text);
    }
    // An unknown name falls back to black, while a malformed number behind # throws.
    EXPECT_EQ(UIColor::FromWebColor(u"no colour"), UIColor(platform::Colors::Black));
    try {
        UIColor::FromWebColor(u"#12345");
        FAIL();
    } catch (const base::ArgumentException& exception) {
        EXPECT_EQ(exception.ParameterName(), u"color");
    }
}

TEST(UIColor, WritesWebColors) {
    UIColor orange(Color{255, 255, 128, 0});
    EXPECT_EQ(orange.ToWebColor(), u"#FF8000");
    EXPECT_EQ(orange.ToWebColor(true), u"#FFFF8000");
    orange.SetA(128);
    EXPECT_EQ(orange.ToString(), u"#80FF8000");
}

TEST(UIColor, ChangesByHueAndLightness) {
    EXPECT_EQ(UIColor::FromHsb(360, 1, 1), UIColor(Color{255, 255, 0, 0}));
    // Hue 210 is halfway between 180 and 240: blue is 255, red 255 * 0.5 cut to 127, green 255 *
    // 0.75 cut to 191.
    EXPECT_EQ(UIColor::FromAhsb(9, 210, 0.5, 1), UIColor(Color{9, 127, 191, 255}));

    UIColor color(Color{7, 0, 0, 255});
    EXPECT_EQ(color.HsbHue(), 240);
    EXPECT_EQ(color.HlsLightness(), 0.5);
    // A hue of 400 ends at 360, which is red, and does not wrap round to 40. Alpha stays 7 through
    // all these changes.
    color.SetHsbHue(400);
    EXPECT_EQ(color, UIColor(Color{7, 255, 0, 0}));
    EXPECT_EQ(color.HsbHue(), 0);
    color.SetHlsHue(120);
    EXPECT_EQ(color, UIColor(Color{7, 0, 255, 0}));
    // Without saturation only the lightness of 0.5 is left, a gray of 127.
    color.SetHlsSaturation(0);
    EXPECT_EQ(color, UIColor(Color{7, 127, 127, 127}));
    color.Lighten(1);
    EXPECT_EQ(color, UIColor(Color{7, 255, 255, 255}));
    color.Darken(1);
    EXPECT_EQ(color, UIColor(Color{7, 0, 0, 0}));
    EXPECT_THROW(color.Lighten(1.5), base::ArgumentOutOfRangeException);
}

TEST(UIColor, MeasuresAndMixes) {
    UIColor white(platform::Colors::White);
    UIColor gray(platform::Colors::Gray);
    UIColor tint(Color{255, 200, 100, 0});
    EXPECT_EQ(white.Luminance(), 254);
    // 255 * 587 / 1000 is 149.685, which is rounded here, not cut.
    EXPECT_EQ(UIColor(Color{255, 0, 255, 0}).W3CBrightness(), 150);

    // Gray takes on the tint exactly, while black and transparent stay as they are.
    EXPECT_EQ(UIColor::GetTintedColor(gray, tint), tint);
    EXPECT_EQ(UIColor::GetTintedColor(platform::Colors::Black, tint), UIColor(platform::Colors::Black));
    EXPECT_EQ(UIColor::GetTintedColor(platform::Colors::Transparent, tint), UIColor(platform::Colors::Transparent));
    // Half of 255 is cut to 127. The mix is opaque though both colors have an alpha of 128.
    EXPECT_EQ(UIColor::FromMix(Color{128, 0, 0, 0}, Color{128, 255, 100, 0}, 0.5), UIColor(Color{255, 127, 50, 0}));
}

}  // namespace
}  // namespace veltramond::ui
