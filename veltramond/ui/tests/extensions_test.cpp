/*
 * Tests small helpers for geometry, text, elements, resources and styles. The geometry and text
 * tests compare plain results at the edges: halves, empty text, indexes past the end. The element
 * tests build boxes, and where animation or scrolling has to run, they use a headless host that
 * moves on only when the test tells it to.
 */
#include "veltramond/base/culture.h"
#include "veltramond/base/errors.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/ui/data/double_extensions.h"
#include "veltramond/ui/data/text_extensions.h"
#include "veltramond/ui/drawing/geometry_extensions.h"
#include "veltramond/ui/elements/framework_element_extensions.h"
#include "veltramond/ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using namespace std::chrono_literals;
using Elements = FrameworkElementExtensions;
using platform::Box;

TEST(GeometryExtensions, TurnsClockwiseFromTheTop) {
    // Angle 0 points up and y grows downward, so a radius of 10 ends at y = -10.
    EXPECT_EQ(PointExtensions::GetRadiusPointAtRotation({0, 0}, 0, 10), Point(0, -10));
    Point right = PointExtensions::GetRadiusPointAtRotation({0, 0}, 90, 10);
    EXPECT_NEAR(right.x, 10, 1e-9);
    EXPECT_NEAR(right.y, 0, 1e-9);
    EXPECT_EQ(PointExtensions::GetDegreeAngle({0, 0}, {0, -10}), 0);
    EXPECT_EQ(PointExtensions::GetDegreeAngle({0, 0}, {10, 0}), 90);
    EXPECT_EQ(PointExtensions::Rotate({3, 4}, 0), Point(3, 4));
    // The results fit rounding a half to the even number and then adding 0.5: 2.5 gives 2 + 0.5,
    // and 3.5 gives 4 + 0.5.
    EXPECT_EQ(PointExtensions::AtMidPixelPosition({2.5, 3.5}), Point(2.5, 4.5));

    EXPECT_EQ(DoubleExtensions::GetNormalizedDegreeAngle(-90), 270);
    EXPECT_EQ(DoubleExtensions::GetNormalizedDegreeAngle(720), 0);
    EXPECT_EQ(DoubleExtensions::GetNormalizedDegreeAngle(NAN), 0);
    EXPECT_TRUE(DoubleExtensions::IsEffectivelyEqual(0.1 + 0.2, 0.3));
    EXPECT_FALSE(DoubleExtensions::IsEffectivelyEqual(1, 1.0000001));
}

TEST(GeometryExtensions, RoundsRectanglesWithoutLosingAPixel) {
    EXPECT_EQ(RectExtensions::RoundToPixels({10.4, 0, 20.4, 10}), Rect(10, 0, 21, 10));
    // The position goes to the nearest pixel and the size is rounded up. Rounding both edges
    // instead would put them at 11 and 31 here, and leave 20 pixels for a width of 20.5.
    EXPECT_EQ(RectExtensions::RoundToPixels({10.5, 0, 20.5, 10}), Rect(11, 0, 21, 10));
    EXPECT_EQ(RectExtensions::RoundToPixels({0, 2.4, 10, 3.4}), Rect(0, 2, 10, 4));
}

TEST(GeometryExtensions, FindsCollisions) {
    Rect large(0, 0, 100, 100);
    Rect small(10, 10, 5, 5);
    EXPECT_TRUE(RectExtensions::IsCollidingWith(small, large));
    EXPECT_FALSE(RectExtensions::IsCollidingWith(large, small));

    // The arrow has a notch on its left that reaches to x = 50, so (20, 50) is within its bounds
    // and still outside. Two points enclose nothing.
    Point arrow[] = {{0, 0}, {100, 50}, {0, 100}, {50, 50}};
    EXPECT_TRUE(PointExtensions::IsInsidePolygon({75, 50}, arrow));
    EXPECT_FALSE(PointExtensions::IsInsidePolygon({20, 50}, arrow));
    EXPECT_FALSE(PointExtensions::IsInsidePolygon({50, 50}, std::span(arrow, 2)));

    platform::CornerRadius radius(1, 2, 3, 4);
    EXPECT_EQ(CornerRadiusExtensions::SetCorners(radius, Corners::Top, 9), platform::CornerRadius(9, 9, 3, 4));
    EXPECT_EQ(CornerRadiusExtensions::SetCorners(radius, Corners::All, 9), platform::CornerRadius(9));
}

TEST(TextExtensions, NamesDaysAndFindsParts) {
    const auto& german = base::Culture::Get(u"de-DE");
    auto name = [&](auto pattern) { return DayOfWeekExtensions::ToString(base::DayOfWeek::Thursday, pattern, german); };
    EXPECT_EQ(name(DayOfWeekFormatPattern::SingleLetter), u"D");
    EXPECT_EQ(name(DayOfWeekFormatPattern::AbbreviatedUppercase), u"DO");
    EXPECT_EQ(name(DayOfWeekFormatPattern::Full), u"Donnerstag");

    auto ignoringCase = base::StringComparison::OrdinalIgnoreCase;
    EXPECT_TRUE(StringExtensions::IsSubstringAt(u"12 PM", u"pm", 3, ignoringCase));
    EXPECT_FALSE(StringExtensions::IsSubstringAt(u"12 PM", u"pm", 4, ignoringCase));
    EXPECT_FALSE(StringExtensions::IsSubstringAt(u"12 PM", u"", 0, ignoringCase));
    // One half is a number without being a decimal digit. Index 2 of x1 is just past its end and
    // gives false, not an error.
    EXPECT_TRUE(StringExtensions::IsNumberAt(u"x\u00BD", 1));
    EXPECT_FALSE(StringExtensions::IsNumberAt(u"x1", 2));
}

TEST(FrameworkElementExtensions, MeasuresWithoutTheSetSize) {
    auto box = Make<Box>(Size(30, 20));
    box->SetWidth(100);
    EXPECT_EQ(Elements::GetCurrentSize(*box), Size(100, 0));
    // The width of 100 is taken away for measuring, so the box answers with its own 30, and is put
    // back afterwards. Height had no local value and must not be left with one.
    EXPECT_EQ(Elements::GetDesiredSize(*box), Size(30, 20));
    EXPECT_EQ(box->Width(), 100);
    EXPECT_EQ(box->ReadLocalValue(Box::HeightProperty()), platform::DependencyProperty::UnsetValue());

    auto source = Make<Box>();
    source->SetWidth(50);
    Elements::BindToProperty(*box, Box::WidthProperty(), source, Box::WidthProperty());
    // Clearing the width also takes the binding away for a while. It must come back even when the
    // callback throws, or the 60 set below wouldn't arrive.
    EXPECT_THROW(Elements::ClearSizeWhile(*box, [] { throw base::InvalidOperationException(u"failed"); }),
                 base::InvalidOperationException);
    source->SetWidth(60);
    EXPECT_EQ(box->Width(), 60);
}

TEST(FrameworkElementExtensions, AnimatesNumbers) {
    platform::HeadlessHost host({400, 400});
    auto box = Make<Box>();
    host.SetContent(box);
    platform::ViewContext::Scope view(host.View());
    Elements::AnimateDoubleProperty(box, u"Width", 100, {.duration = 0.2, .startValue = 0, .endValue = platform::Auto});
    host.Advance(100ms);
    // At half the time a steady animation would be at 50, outside this tolerance. The easing is
    // ahead, at about 75.
    EXPECT_NEAR(box->Width(), 75, 10);
    host.Advance(200ms);
    // After 300 ms the animation is over and has left endValue behind. Auto is NaN, which doesn't
    // even equal itself, hence isnan.
    EXPECT_TRUE(std::isnan(box->Width()));
    Elements::AnimateDoubleProperty(box, u"Width", 30, {});
    EXPECT_EQ(box->Width(), 30);
    EXPECT_THROW(Elements::AnimateDoubleProperty(box, u"Width", 1, {.duration = -1}), base::ArgumentOutOfRangeException);
}

TEST(FrameworkElementExtensions, ScrollsEveryViewerAsFarAsNeeded) {
    RegisterTypes();
    platform::HeadlessHost host({100, 100});
    auto panel = Make<platform::StackPanel>();
    for (int i = 0; i < 10; ++i) panel->Children().Add(Make<Box>(Size(50, 40)));
    auto inner = Make<platform::ScrollViewer>();
    inner->SetContent(panel);
    inner->SetHeight(200);
    auto page = Make<platform::StackPanel>();
    page->Children().Add(inner);
    page->Children().Add(Make<Box>(Size(50, 400)));
    auto outer = Make<platform::ScrollViewer>();
    outer->SetContent(page);
    host.SetContent(outer);

    // The last box spans 360 to 400 in the panel, so the inner viewer, 200 high, scrolls to 200.
    // The box then spans 160 to 200 on the page, and the outer viewer, 100 high, scrolls to 100.
    // Nothing moves before the host runs.
    Elements::BringIntoView(base::As<Box>(panel->Children()[9]));
    EXPECT_EQ(inner->VerticalOffset(), 0);
    host.RunUntilIdle();
    EXPECT_EQ(inner->VerticalOffset(), 200);
    EXPECT_EQ(outer->VerticalOffset(), 100);
}

TEST(UIElementExtensions, FindsResourcesAbove) {
    RegisterTypes();
    auto panel = Make<platform::StackPanel>();
    auto box = Make<Box>();
    panel->Children().Add(box);
    panel->SetResources(Make<platform::ResourceDictionary>());
    panel->Resources()->Insert(u"gap", 8);
    EXPECT_EQ(UIElementExtensions::FindResource(*box, u"gap"), Value(8));
    EXPECT_TRUE(UIElementExtensions::TryFindResource(*box, u"missing").IsNull());
    try {
        UIElementExtensions::FindResource(*box, u"missing");
        FAIL();
    } catch (const base::ArgumentException& exception) {
        EXPECT_TRUE(exception.Message().starts_with(u"A resource with key 'missing' wasn't found."));
    }
}

TEST(StyleExtensions, FindsSettersOfBaseStyles) {
    auto below = Make<platform::Style>(Box::StaticType(), std::vector<platform::Setter>{{Box::WidthProperty(), 1.0}});
    auto style =
        Make<platform::Style>(Box::StaticType(), std::vector<platform::Setter>{{Box::HeightProperty(), 2.0}}, below);
    // The width comes from the base style. A property that neither style sets gives a null
    // pointer, so a caller has to check before reading value.
    EXPECT_EQ(StyleExtensions::GetSetter(*style, Box::WidthProperty())->value, Value(1.0));
    EXPECT_EQ(StyleExtensions::GetSetter(*style, Box::OpacityProperty()), nullptr);
}

}  // namespace
}  // namespace veltramond::ui
