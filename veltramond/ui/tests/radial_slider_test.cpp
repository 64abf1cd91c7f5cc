/*
 * Drives a ring-shaped slider, its thumb and the ring shapes without a real window. Tests of plain
 * value logic set properties on the slider directly, while those with pointer, key or wheel input
 * call Show first, which hosts the slider and finds its thumb. The shape tests need no host and
 * check the resulting geometry.
 */
#include "veltramond/ui/controls/radial_slider.h"

#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/ui/controls/circular_thumb.h"
#include "veltramond/ui/controls/ring_slice.h"
#include "veltramond/ui/controls/ring_spinner.h"
#include "veltramond/ui/drawing/geometry_extensions.h"
#include "veltramond/ui/register_types.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using platform::VirtualKey;

class RadialSliderTest : public testing::Test {
protected:
    static void SetUpTestSuite() { RegisterTypes(); }

    // The thumb is looked up only once the slider is the host's content, because it comes from the
    // slider's visual tree. Tests that skip Show have a null thumb.
    void Show(double maximum, double step) {
        slider->SetMaximum(maximum);
        slider->SetSmallChange(step);
        slider->SetLargeChange(step * 3);
        host.SetContent(slider);
        thumb = platform::VisualTreeHelper::GetDescendant<CircularThumb>(*slider);
    }
    Point At(double angle) const {
        return PointExtensions::GetRadiusPointAtRotation(platform::HeadlessHost::CenterOf(*slider), angle, 80);
    }

    platform::HeadlessHost host{{400, 400}};
    Ref<RadialSlider> slider = Make<RadialSlider>();
    Ref<CircularThumb> thumb;
};

TEST_F(RadialSliderTest, TakesTheNearestStep) {
    struct Case {
        double maximum, step, value, snapped;
    };
    // 22.4 / 15 is 1.49 and goes down to one step, while 22.5 / 15 is 1.5 and goes up to two. 7.5
    // goes up as well, so halves do not go to the even step. With a maximum of 360 the values run
    // in a circle: 360 is 0 again and -90 is 270.
    for (const auto& row : {
             Case{100, 15, 22.4, 15},
             Case{100, 15, 22.5, 30},
             Case{100, 15, 7.5, 15},
             Case{100, 0, 0.014, 0.01},
             Case{100, 1, std::numeric_limits<double>::infinity(), 100},
             Case{100, 1, std::numeric_limits<double>::quiet_NaN(), 0},
             Case{360, 10, 365, 10},
             Case{360, 10, 360, 0},
             Case{360, 10, -90, 270},
         }) {
        slider->SetMaximum(row.maximum);
        slider->SetSmallChange(row.step);
        slider->SetValue(row.value, RadialSlider::ValueUpdateKind::Programmatic);
        EXPECT_DOUBLE_EQ(slider->Value(), row.snapped) << row.value;
    }
}

TEST_F(RadialSliderTest, ANewRangeMovesTheValueIntoIt) {
    slider->SetMaximum(100);
    // Setting a value past the maximum keeps it as given; the next change of the range pulls it
    // in. A minimum of 130 then wins over the maximum of 120.
    slider->SetValue(150);
    EXPECT_EQ(slider->Value(), 150);
    slider->SetMaximum(120);
    EXPECT_EQ(slider->Value(), 120);
    slider->SetMinimum(130);
    EXPECT_EQ(slider->Value(), 130);
}

TEST_F(RadialSliderTest, FollowsThePointerAcrossTheTopAndThenTakesTheStep) {
    Show(720, 15);
    slider->SetValue(345);
    host.MovePointer(platform::HeadlessHost::CenterOf(*thumb));
    host.PressPointer();
    // One turn is 360 units, so passing the top goes on into the second turn: 8 degrees reads as
    // 368, not 8. 368 / 15 is 24.53, which gives step 25, or 375.
    host.MovePointer(At(352));
    host.MovePointer(At(8));
    EXPECT_EQ(slider->Value(), 375);
    EXPECT_NEAR(slider->IntermediateValue(), 368, 0.5);
    EXPECT_TRUE(thumb->IsDragging());
    host.ReleasePointer();
    host.Advance(std::chrono::milliseconds(500));
    EXPECT_FALSE(thumb->IsDragging());
    EXPECT_EQ(slider->IntermediateValue(), slider->Value());
}

TEST_F(RadialSliderTest, ListensToKeysAndWheel) {
    Show(100, 5);
    host.Click(*thumb);
    struct Case {
        VirtualKey key;
        double value;
    };
    // Each row starts from the value the row before it left: 0 + 5, then + 15 for a large change,
    // then - 5.
    for (auto [key, value] : {Case{VirtualKey::Up, 5}, Case{VirtualKey::PageUp, 20}, Case{VirtualKey::Left, 15},
                              Case{VirtualKey::End, 100}, Case{VirtualKey::Home, 0}}) {
        host.PressKey(key);
        EXPECT_EQ(slider->Value(), value);
    }
    // 240 is two notches of 120, each worth a large change of 15.
    host.Wheel(240);
    EXPECT_EQ(slider->Value(), 30);
    host.Wheel(-120, true);
    EXPECT_EQ(slider->Value(), 30) << "sideways is for others";
    // 15 turns of -8 make one notch of -120, so the parts have to add up across events.
    for (int i = 0; i < 15; ++i) host.Wheel(-8);
    EXPECT_EQ(slider->Value(), 15) << "a touchpad turns in small steps";
}

TEST(RingSlice, DrawsFromAngleToAngle) {
    struct Case {
        double start, end;
        bool closesRing;
        Rect bounds;  // of the stroke's middle, in a ring from 10 to 70
    };
    // The middle of the ring is at 40, 40 with a radius of 30; 0 is at the top and angles grow
    // clockwise. From 270 to 90 the slice passes the top and fills the upper half.
    for (const auto& row : {
             Case{0, 360, true, {10, 10, 60, 60}},
             Case{0, 360, false, Rect::Empty},
             Case{90, 90, true, Rect::Empty},
             Case{270, 90, true, {10, 10, 60, 30}},
             Case{0, 90, true, {40, 10, 30, 30}},
         }) {
        auto slice = Make<RingSlice>();
        slice->SetIsRenderedWhenFullCircle(row.closesRing);
        slice->SetStartAngle(row.start);
        slice->SetEndAngle(row.end);
        Rect bounds = slice->Data()->Bounds();
        EXPECT_EQ(bounds.IsEmpty(), row.bounds.IsEmpty()) << row.start << " " << row.end;
        if (bounds.IsEmpty()) continue;
        EXPECT_NEAR(bounds.x, row.bounds.x, 0.01);
        EXPECT_NEAR(bounds.y, row.bounds.y, 0.01);
        EXPECT_NEAR(bounds.width, row.bounds.width, 0.01);
        EXPECT_NEAR(bounds.height, row.bounds.height, 0.01);
    }
}

TEST(RingSpinner, FitsItsRingIntoThePadding) {
    RegisterTypes();
    auto spinner = Make<RingSpinner>();
    spinner->SetPadding(platform::Thickness(5));
    spinner->Measure({platform::Infinity, platform::Infinity});
    EXPECT_EQ(spinner->DesiredSize(), Size(16, 16));
    spinner->Arrange({0, 0, 40, 30});
    // The shorter side counts: 30 less 5 of padding at both ends leaves 20, so the radius is 10.
    EXPECT_EQ(platform::VisualTreeHelper::GetDescendant<RingSlice>(*spinner)->Radius(), 10);
}

}  // namespace
}  // namespace veltramond::ui
