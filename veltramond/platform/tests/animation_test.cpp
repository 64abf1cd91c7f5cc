/*
 * Checks how animated values lie over those from code, styles and bindings, and when storyboards
 * start, end, repeat and report. The fixture shows one Box in a headless host, and Animate builds
 * a storyboard with a single DoubleAnimation for it. A test begins the storyboard, moves the clock
 * with host.Advance and compares what the box shows. Key frames are tested without a host, by
 * asking ValueAt for given times.
 */
#include "veltramond/platform/animation/key_frames.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/markup/style.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;

class AnimationTest : public testing::Test {
protected:
    static void SetUpTestSuite() { RegisterTypes(); }
    AnimationTest() { host.SetContent(box); }

    // Gives back a storyboard that has not begun. Only the end value is set, so the animation
    // starts from whatever the property shows. Without a target it animates the box of the
    // fixture.
    Ref<Storyboard> Animate(std::u16string path, Duration duration, double to,
                            const Ref<DependencyObject>& target = nullptr) {
        auto animation = Make<DoubleAnimation>();
        animation->SetTo(to);
        animation->SetDuration(duration);
        Storyboard::SetTarget(*animation, target ? target : box);
        Storyboard::SetTargetProperty(*animation, path);
        auto storyboard = Make<Storyboard>();
        storyboard->Children().Add(animation);
        return storyboard;
    }

    // The order of these members matters: the scope needs the view of the host, and the box is
    // made while the scope is in place. They go away in the opposite order.
    HeadlessHost host;
    ViewContext::Scope scope{host.View()};
    Ref<Box> box = Make<Box>();
};

TEST_F(AnimationTest, LiesAboveLocalAndStyleValues) {
    box->SetStyle(Make<Style>(Box::StaticType(), std::vector<Setter>{{UIElement::OpacityProperty(), 0.1}}));
    EXPECT_EQ(box->Opacity(), 0.1);
    box->SetOpacity(0.2);
    EXPECT_EQ(box->Opacity(), 0.2);
    // With no duration the end value is there as soon as Begin returns, without moving the clock.
    auto storyboard = Animate(u"Opacity", 0ms, 0.3);
    storyboard->Begin();
    EXPECT_EQ(box->Opacity(), 0.3);
    // The layers come off one by one: the animated 0.3, then the local 0.2, then the 0.1 of the
    // style.
    storyboard->Stop();
    EXPECT_EQ(box->Opacity(), 0.2);
    box->ClearValue(UIElement::OpacityProperty());
    EXPECT_EQ(box->Opacity(), 0.1);
}

TEST_F(AnimationTest, DoesNotReachBoundObjects) {
    auto source = Make<Box>();
    box->SetBinding(UIElement::OpacityProperty(),
                    Make<Binding>(Binding::Settings{
                        .path = UIElement::OpacityProperty(), .source = source, .mode = BindingMode::TwoWay}));
    Animate(u"Opacity", 200ms, 0)->Begin();
    host.Advance(100ms);
    // Halfway through, the box has faded but the source still has its default of 1. The animated
    // value does not travel back through the two-way binding, while a value set by code does, even
    // during the animation.
    EXPECT_EQ(source->Opacity(), 1);
    box->SetOpacity(0.9);
    EXPECT_EQ(source->Opacity(), 0.9);
}

TEST_F(AnimationTest, UncoversWhatCodeSetsMeanwhileWhenItEnds) {
    box->SetOpacity(0.5);
    Animate(u"Opacity", 200ms, 1)->Begin();
    box->SetOpacity(0.9);
    // The 0.9 is stored beneath the running animation, which still shows its start.
    EXPECT_EQ(box->Opacity(), 0.5);
    host.Advance(100ms);
    // Half of the way from 0.5 to 1 is 0.75, between these bounds and clear of both 0.5 and 0.9.
    EXPECT_GT(box->Opacity(), 0.6);
    EXPECT_LT(box->Opacity(), 0.9);
    host.Advance(100ms);
    EXPECT_EQ(box->Opacity(), 0.9);
}

TEST_F(AnimationTest, GivesAHeldValueUpForCodeAndForNothingElse) {
    auto source = Make<Box>();
    box->SetBinding(UIElement::OpacityProperty(),
                    Make<Binding>(Binding::Settings{.path = UIElement::OpacityProperty(), .source = source}));
    Animate(u"Opacity", 0ms, 0.3)->Begin();
    // A new value from the binding stays beneath the held 0.3; only setting the property directly
    // ends the hold.
    source->SetOpacity(0.7);
    EXPECT_EQ(box->Opacity(), 0.3);
    box->SetOpacity(0.6);
    EXPECT_EQ(box->Opacity(), 0.6);
}

TEST_F(AnimationTest, StartsWhenItsDelayIsOver) {
    auto storyboard = Animate(u"Width", 100ms, 100);
    storyboard->SetBeginTime(20s);
    storyboard->Begin();
    // Set after Begin but before the delay is over. The animation starts from this 50, so halfway
    // to 100 it stands at 75.
    box->SetWidth(50);
    host.Advance(20s);
    EXPECT_EQ(box->Width(), 50);
    host.Advance(50ms);
    EXPECT_NEAR(box->ActualWidth(), 75, 10) << "layout follows";
    host.Advance(50ms);
    EXPECT_EQ(box->Width(), 100);
}

TEST_F(AnimationTest, CompletesOnceInALaterTurnAndNeverAfterStop) {
    int completed = 0;
    auto storyboard = Animate(u"Opacity", 0ms, 0);
    auto listener = storyboard->Completed().Subscribe([&](auto&, auto) { ++completed; });
    // Begin runs inside a dispatcher turn, so that the value can be seen at once while Completed
    // has to wait for a later turn.
    host.View().Dispatcher().RunAsync(CoreDispatcherPriority::Normal, [&] { storyboard->Begin(); }).Forget();
    host.RunTurn();
    EXPECT_EQ(box->Opacity(), 0);
    EXPECT_EQ(completed, 0);
    host.Advance(1s);
    EXPECT_EQ(completed, 1);
    storyboard->Begin();
    // Stopped before another turn could raise Completed, so the count stays at 1.
    storyboard->Stop();
    host.Advance(1s);
    EXPECT_EQ(completed, 1);
}

TEST_F(AnimationTest, TakesAPropertyOverFromAnotherOne) {
    auto first = Animate(u"Opacity", 100ms, 0);
    first->Begin();
    host.Advance(50ms);
    double between = box->Opacity();
    auto second = Animate(u"Opacity", 100ms, 1);
    second->Begin();
    // The second animation starts from where the first one had come, without a jump.
    EXPECT_EQ(box->Opacity(), between);
    first->Stop();  // has nothing to say any more
    host.Advance(100ms);
    EXPECT_EQ(box->Opacity(), 1);
}

TEST_F(AnimationTest, StopsOrRepeatsAsItIsTold) {
    box->SetOpacity(0.4);
    auto once = Animate(u"Opacity", 100ms, 1);
    once->Children()[0]->SetFillBehavior(FillBehavior::Stop);
    once->Begin();
    host.Advance(100ms);
    EXPECT_EQ(box->Opacity(), 0.4);

    auto forEver = Animate(u"Opacity", 100ms, 1);
    forEver->Children()[0]->SetAutoReverse(true);
    forEver->Children()[0]->SetRepeatForever(true);
    forEver->Begin();
    // Forth and back take 200ms, so 10s are 50 full rounds and the extra 100ms lead to the far end
    // at 1. Another 100ms lead back to 0.4.
    host.Advance(10s + 100ms);
    EXPECT_NEAR(box->Opacity(), 1, 0.2);
    host.Advance(100ms);
    EXPECT_NEAR(box->Opacity(), 0.4, 0.2);
    forEver->Stop();
}

TEST_F(AnimationTest, EndsWithItsStoryboard) {
    auto storyboard = Animate(u"Opacity", 1000ms, 0);
    storyboard->SetDuration(TimeSpan(500ms));
    storyboard->Begin();
    host.Advance(600ms);
    // From 1 to 0 in 1000ms, cut off at 500ms, gives 0.5; the full animation would be at 0.4 after
    // 600ms.
    EXPECT_EQ(box->Opacity(), 0.5) << "the storyboard is shorter";
    box->SetOpacity(0.8);
    EXPECT_EQ(box->Opacity(), 0.8);

    storyboard = Animate(u"Opacity", 100ms, 0);
    storyboard->SetFillBehavior(FillBehavior::Stop);
    storyboard->Begin();
    host.Advance(200ms);
    EXPECT_EQ(box->Opacity(), 0.8);
}

TEST_F(AnimationTest, FollowsPathsIntoTransforms) {
    auto group = Make<TransformGroup>();
    group->Children().Add(Make<ScaleTransform>());
    auto translate = Make<TranslateTransform>();
    group->Children().Add(translate);
    box->SetRenderTransform(group);
    // The path goes from the element to its transform, then to the second child of the group,
    // which is the translation, as the scale was added first.
    Animate(u"(FrameworkElement.RenderTransform).(TransformGroup.Children)[1].(TranslateTransform.Y)", 0ms, 8)->Begin();
    EXPECT_EQ(translate->Y(), 8);
    EXPECT_EQ(box->TransformToVisual(nullptr).Transform({}), Point(0, 8));
    EXPECT_THROW(Animate(u"Colour", 0ms, 1)->Begin(), base::InvalidOperationException);
}

TEST(KeyFrames, LeadFromOneToTheNext) {
    auto animation = Make<KeyFrameAnimation>();
    auto add = [&](auto time, double value, bool isDiscrete = false) {
        auto frame = Make<KeyFrame>();
        frame->SetKeyTime(time);
        frame->SetValue(value);
        frame->SetIsDiscrete(isDiscrete);
        animation->KeyFrames().Add(frame);
    };
    add(100ms, 10);
    // The discrete frame does not blend: the value stays at 10 until 200ms, so at 150ms it is 10
    // and not 15.
    add(200ms, 20, true);
    add(200ms, 30);
    EXPECT_EQ(animation->ValueAt(0ms, 0.0), Value(0.0));
    EXPECT_EQ(animation->ValueAt(50ms, 0.0), Value(5.0));
    EXPECT_EQ(animation->ValueAt(150ms, 0.0), Value(10.0));
    EXPECT_EQ(animation->ValueAt(200ms, 0.0), Value(30.0)) << "of two at one time the later one stands";
    EXPECT_EQ(animation->Length(), TimeSpan(200ms));
    EXPECT_THROW(add(-1ms, 0), base::ArgumentOutOfRangeException);
}

}  // namespace
}  // namespace veltramond::platform
