/*
 * Lays out children on a ChartCanvasBase and draws markers to see where they end up. The first
 * test sets X and Y on children of different alignments, runs Measure and Arrange by hand and
 * compares their bounds. The second builds two equal markers from markup, one with a template and
 * one without, and compares their pixels after each change of a property.
 */
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/drawing/canvas_bitmap.h"
#include "veltramond/platform/markup/control_template.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/plotting/chart_canvas_base.h"
#include "veltramond/plotting/chart_marker_base.h"
#include "veltramond/plotting/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::plotting {
namespace {

using platform::HorizontalAlignment;
using platform::VerticalAlignment;

// The bounds of the child in the coordinates of the parent, after layout.
Rect PlaceOf(const platform::UIElement& child, const platform::UIElement& parent) {
    return child.TransformToVisual(&parent).TransformBounds(Rect({}, child.RenderSize()));
}

TEST(ChartCanvas, PutsAChildByItsAlignment) {
    auto canvas = Make<ChartCanvasBase>();
    struct Case {
        HorizontalAlignment horizontal;
        VerticalAlignment vertical;
        Rect place;  // of 7 by 7 at 100, 50 in 200 by 100
    };
    // Left and Top start at the point, Right and Bottom end there, Center straddles it: 100 - 3.5
    // = 96.5 and 50 - 7 = 43. Stretch fills what remains up to the far edges, 200 - 100 by 100 -
    // 50.
    const Case cases[] = {{HorizontalAlignment::Left, VerticalAlignment::Top, {100, 50, 7, 7}},
                          {HorizontalAlignment::Center, VerticalAlignment::Bottom, {96.5, 43, 7, 7}},
                          {HorizontalAlignment::Right, VerticalAlignment::Center, {93, 46.5, 7, 7}},
                          {HorizontalAlignment::Stretch, VerticalAlignment::Stretch, {100, 50, 100, 50}}};
    for (const auto& row : cases) {
        auto child = Make<platform::Box>(Size(7, 7));
        child->SetHorizontalAlignment(row.horizontal);
        child->SetVerticalAlignment(row.vertical);
        canvas->Children().Add(child);
    }
    for (double size : {7.0, 8.0}) {
        auto marker = Make<ChartMarkerBase>();
        marker->SetWidth(size);
        marker->SetHeight(size);
        canvas->Children().Add(marker);
    }
    for (const auto& child : canvas->Children()) {
        ChartCanvasBase::SetX(*child, 100);
        ChartCanvasBase::SetY(*child, 50);
    }
    canvas->Measure({200, 100});
    // The children ask for no room, whatever their size and position.
    EXPECT_EQ(canvas->DesiredSize(), Size());
    canvas->Arrange({0, 0, 200, 100});
    for (int i = 0; i < 4; ++i) EXPECT_EQ(PlaceOf(*canvas->Children()[i], *canvas), cases[i].place);
    // Markers are centred on the point without an alignment being set, and at whole pixels: 96.5
    // and 46.5 become 97 and 47, while a size of 8 comes out even at 96 and 46.
    EXPECT_EQ(PlaceOf(*canvas->Children()[4], *canvas), Rect(97, 47, 7, 7));
    EXPECT_EQ(PlaceOf(*canvas->Children()[5], *canvas), Rect(96, 46, 8, 8));

    ChartCanvasBase::SetX(*canvas->Children()[3], 300);  // beyond the edge
    // Setting X must be enough to make the layout stale, since nothing else here asks for a new
    // one.
    canvas->UpdateLayout();
    EXPECT_EQ(PlaceOf(*canvas->Children()[3], *canvas).x, 300);
}

TEST(ChartMarker, DrawsItsShapeWithAndWithoutATemplate) {
    // Markup can only name the marker class once it is registered.
    RegisterTypes();
    auto root = base::As<platform::Panel>(platform::Markup::Build(R"(
<Canvas xmlns="platform" xmlns:plotting="plotting" xmlns:x="markup" Background="White">
  <plotting:ChartMarkerBase Width="20" Height="20" Background="Black" ShapeKind="Diamond"/>
  <plotting:ChartMarkerBase Width="20" Height="20" Background="Black" ShapeKind="Diamond" Canvas.Left="20">
    <plotting:ChartMarkerBase.Template>
      <ControlTemplate TargetType="plotting:ChartMarkerBase">
        <Path x:Name="PART_Path" Stretch="Fill" Fill="{TemplateBinding Background}"/>
      </ControlTemplate>
    </plotting:ChartMarkerBase.Template>
  </plotting:ChartMarkerBase>
</Canvas>)"));
    platform::HeadlessHost host({40, 20});
    host.SetContent(root);
    // The second marker stands 20 to the right, so x + 20 is the same spot in it. Whatever differs
    // from the white canvas counts as drawn, and both markers must agree.
    auto isDrawn = [&](int x, int y) {
        bool isFirst = host.Picture().PixelAt(x, y) != platform::Colors::White;
        EXPECT_EQ(isFirst, host.Picture().PixelAt(x + 20, y) != platform::Colors::White) << x << " " << y;
        return isFirst;
    };
    // The diamond has its top corner at 10, 0 and is about 4 wide at a height of 2, so it covers
    // this pixel but not the corner of its box.
    EXPECT_TRUE(isDrawn(10, 2));
    EXPECT_FALSE(isDrawn(2, 2));
    for (const auto& child : root->Children()) {
        static_cast<ChartMarkerBase&>(*child).SetShapeKind(ChartMarkerShapeKind::Rectangle);
    }
    // The picture is brought up to date only when the host runs, so it has to run before pixels
    // are read again.
    host.RunUntilIdle();
    EXPECT_TRUE(isDrawn(2, 2));
    for (const auto& child : root->Children()) static_cast<ChartMarkerBase&>(*child).SetBackground(nullptr);
    host.RunUntilIdle();
    EXPECT_FALSE(isDrawn(2, 2));
}

}  // namespace
}  // namespace veltramond::plotting
