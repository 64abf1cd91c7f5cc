/*
 * Draws the same icon at two places of a scaled, headless window and compares the pixels, for each
 * of the icon styles. PixelsOfIcon builds a window with one icon and cuts the picture out where
 * the icon should begin; the test passes if both cuts are equal, which needs the icon to start on
 * a whole pixel.
 */
#include "app/register_types.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/drawing/color.h"
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/shapes.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::app {
namespace {

// A square from 4.5 to 11.5, converted from text as markup would do it. With its edges at halves,
// a stroke of width 1 fills whole units, 4 to 5, so any shift shows as blurred edges.
base::Value Outline() {
    return platform::ConvertTo(base::TypeOf<base::Ref<platform::Geometry>>(), base::Value(u"M4.5 4.5h7v7h-7z"));
}

// place is in layout units and firstPixel in pixels of the picture, which is 1.25 times as large:
// 40 units give 50 pixels. The caller has to pass both so that they fit together.
std::vector<platform::Color> PixelsOfIcon(std::u16string_view style, double place, int firstPixel) {
    platform::HeadlessHost host({40, 40}, 1.25);
    auto icon = base::Make<platform::Path>();
    auto styles = platform::Theme::Find(std::u16string(style), platform::ElementTheme::Light);
    icon->SetStyle(styles->As<base::Ref<const platform::Style>>());
    icon->SetValue(platform::Path::DataProperty(), Outline());
    icon->SetStroke(base::Make<platform::SolidColorBrush>(platform::Colors::Black));
    auto canvas = base::Make<platform::Canvas>();
    platform::Canvas::SetLeft(*icon, place);
    platform::Canvas::SetTop(*icon, place);
    canvas->Children().Add(icon);
    host.SetContent(canvas);
    std::vector<platform::Color> pixels;
    // Reads a square of 20 by 20 pixels row by row: i % 20 is the column and i / 20 the row. 20
    // pixels are 16 units at this scale.
    for (int i = 0; i < 400; ++i) {
        pixels.push_back(host.Picture().PixelAt(firstPixel + i % 20, firstPixel + i / 20));
    }
    return pixels;
}

TEST(Icons, LookTheSameWhereverTheyStand) {
    RegisterTypes();
    // 8 * 1.25 = 10 is a whole pixel, while 10 * 1.25 = 12.5 isn't and is expected to be moved to
    // 13.
    for (auto style : {u"PageIconStyle", u"SearchIconStyle", u"IconStyle", u"ExpanderIconStyle", u"EditBoxIconStyle"}) {
        // The second one would begin in the middle of a pixel.
        EXPECT_EQ(PixelsOfIcon(style, 8, 10), PixelsOfIcon(style, 10, 13)) << base::ToUtf8(style);
    }
}

}  // namespace
}  // namespace veltramond::app
