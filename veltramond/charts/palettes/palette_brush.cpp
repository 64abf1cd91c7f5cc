/*
 * Makes a solid or gradient brush from one colour. MakePaletteBrush picks the shades for the
 * wanted kind, the small helpers return changed copies of a colour, and MakeGradient lays the
 * shades out along a line. A tint is applied last, to shades that are already lightened, darkened
 * or thinned.
 */
#include "veltramond/charts/palettes/palette_brush.h"

#include "veltramond/platform/drawing/brush.h"
#include "veltramond/ui/drawing/ui_color.h"

#include <initializer_list>

namespace veltramond::charts {
namespace {

using ui::UIColor;

UIColor Lighter(UIColor color, double part) {
    color.Lighten(part);
    return color;
}

UIColor Darker(UIColor color, double part) {
    color.Darken(part);
    return color;
}

UIColor Thinner(UIColor color, int part) {
    // Divides whole numbers, so the fraction is lost: an alpha of 255 becomes 127 for a part of 2,
    // and 31 for 8. The part must not be 0.
    color.SetA(static_cast<uint8_t>(color.A() / part));
    return color;
}

struct Stop {
    double offset;
    UIColor color;
};

Ref<platform::Brush> MakeGradient(std::initializer_list<Stop> stops, bool isUpright, Color tint) {
    auto brush = Make<platform::LinearGradientBrush>();
    brush->SetStartPoint({0, 0});
    // Offset 0 is at the top of an upright gradient and at the left of any other.
    brush->SetEndPoint(isUpright ? Point{0, 1} : Point{1, 0});
    for (const auto& [offset, color] : stops) {
        UIColor shown = tint == Color() ? color : UIColor::GetTintedColor(color, tint);
        brush->GradientStops().Add(Make<platform::GradientStop>(shown.ToColor(), offset));
    }
    return brush;
}

}  // namespace

Ref<platform::Brush> MakePaletteBrush(Color given, SeriesBrushKind kind, Color tint, platform::Orientation orientation) {
    UIColor color = given;
    bool isHorizontal = orientation == platform::Orientation::Horizontal;
    switch (kind) {
        case SeriesBrushKind::SemiTransparentGradient:
            // Fades from half the alpha to an eighth of it. In a horizontal series the denser end
            // is at the top.
            return MakeGradient({{0, Thinner(color, 2)}, {1, Thinner(color, 8)}}, isHorizontal, tint);
        case SeriesBrushKind::DarkToLightGradient:
            return MakeGradient({{0, Darker(color, 0.2)}, {1, Lighter(color, 0.2)}}, isHorizontal, tint);
        case SeriesBrushKind::LightToDarkGradient:
            return MakeGradient({{0, Lighter(color, 0.2)}, {1, Darker(color, 0.2)}}, isHorizontal, tint);
        case SeriesBrushKind::CylinderGradient:
            // The two equal stops at 0.25 and 0.28 make a narrow highlight off the middle, between
            // edges darkened by half. The direction is the opposite of the other gradients', and
            // the empty colour at the end means that the caller's tint is not used.
            return MakeGradient({{0, Darker(color, 0.5)},
                                 {0.25, Lighter(color, 0.5)},
                                 {0.28, Lighter(color, 0.5)},
                                 {0.5, color},
                                 {1, Darker(color, 0.5)}},
                                !isHorizontal, {});
        case SeriesBrushKind::Light:
            color.Lighten(0.2);
            break;
        case SeriesBrushKind::Dark:
            color.Darken(0.2);
            break;
        case SeriesBrushKind::SemiTransparent:
            color = Thinner(color, 2);
            break;
        // Default, like any value not listed, keeps the colour itself; a tint still applies below.
        default:
            break;
    }
    if (tint != Color()) color = UIColor::GetTintedColor(color, tint);
    return Make<platform::SolidColorBrush>(color.ToColor());
}

}  // namespace veltramond::charts
