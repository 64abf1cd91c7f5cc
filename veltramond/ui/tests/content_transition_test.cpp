/*
 * Checks how a presenter replaces its content under different transitions. The tests advance the
 * host's clock by hand and look at the parts between two steps. The new content is in the middle
 * part at once, while the old one waits below or above it, depending on the mode, until the change
 * completes. Completed changes are collected as texts such as "a>b".
 */
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/ui/elements/clip_to_bounds_behavior.h"
#include "veltramond/ui/register_types.h"
#include "veltramond/ui/transitions/content_transition_preview.h"

#include <gtest/gtest.h>

namespace veltramond::ui {
namespace {

using namespace std::chrono_literals;
using platform::ContentPresenter;

class ContentTransitionTest : public testing::Test {
protected:
    static void SetUpTestSuite() { RegisterTypes(); }
    // Subscribes after the first content is set, so that "a" itself does not show up among the
    // changes.
    ContentTransitionTest() {
        presenter->SetContent(u"a");
        host.SetContent(presenter);
        completed = presenter->TransitionCompleted().Subscribe([this](auto&, const PropertyChangedEventArgs<Value>& change) {
            changes.push_back(change.oldValue.As<std::u16string>() + u">" + change.newValue.As<std::u16string>());
        });
    }
    /// Bottom, current, top.
    ContentPresenter& Part(int index) {
        auto& root = *presenter->VisualChildren().front();
        return *base::As<ContentPresenter>(root.VisualChildren()[static_cast<size_t>(index)].get());
    }

    platform::HeadlessHost host{{100, 100}};
    // Stands between the host, whose view it needs, and the presenter, so that the view is in
    // place when the presenter is made.
    platform::ViewContext::Scope scope{host.View()};
    Ref<TransitioningContentPresenter> presenter = Make<TransitioningContentPresenter>();
    std::vector<std::u16string> changes;
    Subscription completed;
};

// Without a transition a change completes inside SetContent. With one it stays open, and the next
// SetContent ends it first: "b>c" is told before the way from c to d has begun.
TEST_F(ContentTransitionTest, CompletesEachChangeOnceAlsoWhenTheNextOneComesEarly) {
    presenter->SetContent(u"b");
    EXPECT_EQ(changes, std::vector<std::u16string>{u"a>b"});
    changes.clear();
    presenter->SetTransition(Make<FadeContentTransition>());
    presenter->SetContent(u"c");
    host.Advance(100ms);
    EXPECT_TRUE(changes.empty());
    presenter->SetContent(u"d");
    EXPECT_EQ(changes, std::vector<std::u16string>{u"b>c"});
    host.Advance(300ms);
    EXPECT_EQ(changes, (std::vector<std::u16string>{u"b>c", u"c>d"}));
    // The outer parts let go of the old content once the change is complete.
    for (int part : {0, 2}) EXPECT_TRUE(Part(part).Content().IsNull());
    EXPECT_EQ(Part(1).Opacity(), 1);
}

TEST_F(ContentTransitionTest, MovesTheOldContentAboveOrBelow) {
    auto fade = Make<FadeContentTransition>();
    presenter->SetTransition(fade);
    presenter->SetContent(u"b");
    host.Advance(100ms);
    EXPECT_EQ(Part(0).Content(), Value(u"a"));
    EXPECT_EQ(Part(0).Opacity(), 1);
    EXPECT_NEAR(Part(1).Opacity(), 0.5, 0.1);
    // With Out the old content lies on top and fades away over the new one, which is opaque from
    // the start. Setting c also ends the running change from a to b, so the part on top holds b
    // and not a.
    fade->SetMode(ContentTransitionMode::Out);
    presenter->SetContent(u"c");
    host.Advance(100ms);
    EXPECT_EQ(Part(2).Content(), Value(u"b"));
    EXPECT_NEAR(Part(2).Opacity(), 0.5, 0.1);
    EXPECT_EQ(Part(1).Opacity(), 1);
}

TEST_F(ContentTransitionTest, SlidesAlongItsDirection) {
    struct Case {
        ContentTransitionMode mode;
        ContentTransitionDirection direction;
        Point newStart, oldEnd;  // in widths and heights
    };
    using enum ContentTransitionMode;
    using enum ContentTransitionDirection;
    // Divides by 100, the width and height of the host, and takes a part without a translation to
    // be at the origin.
    auto placeOf = [&](platform::UIElement& part) {
        auto* move = base::As<platform::TranslateTransform>(part.RenderTransform().get());
        return move ? Point(move->X() / 100, move->Y() / 100) : Point();
    };
    // The old content is pushed out opposite to where the new one comes in, so each oldEnd is the
    // negated newStart.
    for (const auto& row : {
             Case{In, Default, {1, 0}, {-1, 0}},
             Case{In, Up, {0, -1}, {0, 1}},
             Case{Out, Forward, {-1, 0}, {1, 0}},
             Case{Out, BackwardDown, {1, -1}, {-1, 1}},
         }) {
        auto slide = Make<SlideContentTransition>();
        slide->SetMode(row.mode);
        slide->SetDirection(row.direction);
        slide->SetIsFromContentPushed(true);
        presenter->SetTransition(slide);
        // Takes turns between b and c, so that each row brings a content that differs from the
        // last.
        presenter->SetContent(presenter->Content() == Value(u"b") ? u"c" : u"b");
        EXPECT_EQ(placeOf(Part(1)), row.newStart);
        // Both contents lie partly outside the presenter during a slide and would be drawn over
        // its neighbours without the clip.
        EXPECT_TRUE(ClipToBoundsBehavior::GetClipToBounds(*presenter));
        host.Advance(190ms);
        Point old = placeOf(Part(row.mode == In ? 0 : 2));
        EXPECT_NEAR(old.x, row.oldEnd.x, 0.05);
        EXPECT_NEAR(old.y, row.oldEnd.y, 0.05);
        host.Advance(100ms);
        EXPECT_EQ(placeOf(Part(1)), Point());
    }
}

TEST_F(ContentTransitionTest, ZoomsByHalfAtTheMost) {
    auto zoom = Make<FadedZoomContentTransition>();
    // Asks for more than the limit of a half, so the new content starts at a scale of 0.5.
    zoom->SetZoomInPercentage(0.8);
    presenter->SetTransition(zoom);
    presenter->SetContent(u"b");
    EXPECT_EQ(base::As<platform::ScaleTransform>(Part(1).RenderTransform().get())->ScaleX(), 0.5);
    // The fade is over before the zoom: at 110 ms the content is opaque but not yet at full size.
    host.Advance(110ms);
    EXPECT_EQ(Part(1).Opacity(), 1);
    EXPECT_LT(base::As<platform::ScaleTransform>(Part(1).RenderTransform().get())->ScaleX(), 1);
    host.Advance(200ms);
    EXPECT_EQ(changes.size(), 1u);
}

// Each 1600 ms hold one change, and the second brings the first card back. The 5000 ms after
// disabling would be enough for further changes, so a timer that still ran would show.
TEST(ContentTransitionPreview, ShowsItsCardsInTurnWhileItIsEnabled) {
    RegisterTypes();
    platform::HeadlessHost host({100, 100});
    auto preview = Make<ContentTransitionPreview>();
    host.SetContent(preview);
    auto presenter = platform::VisualTreeHelper::GetDescendant<TransitioningContentPresenter>(*preview);
    Value first = presenter->Content();
    host.Advance(1600ms);
    EXPECT_NE(presenter->Content(), first);
    host.Advance(1600ms);
    EXPECT_EQ(presenter->Content(), first);
    preview->SetIsEnabled(false);
    host.Advance(5000ms);
    EXPECT_EQ(presenter->Content(), first);
}

}  // namespace
}  // namespace veltramond::ui
