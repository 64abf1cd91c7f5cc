/*
 * Checks what follows when elements enter, leave and change trees: who their parent is, which
 * events they get, and how transforms and hit tests see them. A HeadlessHost takes the root of a
 * tree through SetContent, and RunTurn then carries out what has been put off, so many tests look
 * once before a turn and again after it. LifetimeTest gathers the events of its tree in one log
 * and compares that as a whole, order included.
 */
#include "veltramond/platform/drawing/geometry.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/content_presenter.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

TEST(Tree, GivesAnElementOneParentAtATime) {
    // A refused Add changes nothing: after the three throws the box still belongs to `panel`,
    // which can then remove it and so free it for `other`.
    auto panel = Make<StackPanel>();
    auto other = Make<StackPanel>();
    auto box = Make<Box>();
    panel->Children().Add(box);
    EXPECT_EQ(box->Parent(), panel.get());
    EXPECT_THROW(other->Children().Add(box), base::InvalidOperationException);
    EXPECT_THROW(panel->Children().Add(box), base::InvalidOperationException);
    EXPECT_THROW(panel->Children().Add(panel), base::ArgumentException);
    panel->Children().Remove(*box);
    EXPECT_EQ(box->VisualParent(), nullptr);
    other->Children().Add(box);
    EXPECT_EQ(box->Parent(), other.get());

    // Laying out a former child does no harm.
    panel->Measure({100, 100});
    box->Measure({100, 100});
    box->Arrange({0, 0, 10, 10});
}

TEST(ContentPresenter, ShowsItsElementUntilAnotherParentTakesIt) {
    auto first = Make<ContentPresenter>();
    auto second = Make<ContentPresenter>();
    auto panel = Make<StackPanel>();
    auto box = Make<Box>();
    first->SetContent(box);
    EXPECT_EQ(box->VisualParent(), first.get());
    EXPECT_EQ(box->Parent(), nullptr) << "only panels, borders and popups are that";
    // One presenter takes the element from another without asking, and a panel takes it from a
    // presenter. Only out of a panel does it have to be removed first.
    second->SetContent(box);
    EXPECT_EQ(box->VisualParent(), second.get());
    panel->Children().Add(box);
    EXPECT_EQ(box->VisualParent(), panel.get());
    EXPECT_TRUE(second->VisualChildren().empty());
    EXPECT_THROW(Make<ContentPresenter>()->SetContent(box), base::InvalidOperationException) << "the panel still holds it";
}

/// Writes down what the elements of a tree go through.
class LifetimeTest : public testing::Test {
protected:
    // `outer` is in the tree from the start and `inner` is not, so each test decides when `inner`
    // enters.
    LifetimeTest() {
        Watch(*inner, "inner");
        panel->Children().Add(outer);
        host.SetContent(panel);
        log.clear();
    }

    // The box is asked for its parent when the event comes, not when the handler is added; that
    // tells a move from a removal. It is held by reference and has to outlive the subscription.
    void Watch(Box& box, const std::string& name) {
        auto add = [this, &box, name](const char* what) {
            log.push_back(name + " " + what + (box.VisualParent() ? " in tree" : " alone"));
        };
        subscriptions.push_back(box.Loaded().Subscribe([add](auto&, auto) { add("loaded"); }));
        subscriptions.push_back(box.Unloaded().Subscribe([add](auto&, auto) { add("unloaded"); }));
    }

    HeadlessHost host;
    Ref<StackPanel> panel = Make<StackPanel>();
    Ref<StackPanel> outer = Make<StackPanel>();
    Ref<Box> inner = Make<Box>();
    std::vector<std::string> log;
    // Declared last and so destroyed first, before the log and the elements that the handlers
    // refer to.
    std::vector<Subscription> subscriptions;
};

TEST_F(LifetimeTest, LoadsAfterTheFirstLayoutAndBeforeThePaint) {
    auto sized = inner->SizeChanged().Subscribe([&](auto&, const SizeChangedEventArgs& arguments) {
        EXPECT_EQ(arguments.previousSize, Size(0, 0));
        log.push_back("sized");
    });
    auto loaded = inner->Loaded().Subscribe([&](auto&, auto) {
        EXPECT_EQ(inner->ActualHeight(), 10);
        EXPECT_EQ(inner->painted, 0);
    });
    outer->Children().Add(inner);
    EXPECT_TRUE(log.empty()) << "never inside the change";
    // Posted before the turn, yet it runs behind the layout and the Loaded event that follows from
    // it.
    host.View().Dispatcher().RunAsync(CoreDispatcherPriority::Low, [&] { log.push_back("low"); }).Forget();
    host.RunTurn();
    EXPECT_EQ(log, (std::vector<std::string>{"sized", "inner loaded in tree", "low"}));
    EXPECT_TRUE(inner->IsLoaded());
}

TEST_F(LifetimeTest, UnloadsAndLoadsAnElementThatMoves) {
    outer->Children().Add(inner);
    host.RunTurn();
    log.clear();
    // When the turn reports this removal, the box already has its new parent, hence "in tree" in
    // both entries.
    outer->Children().Remove(*inner);
    panel->Children().Add(inner);
    host.RunTurn();
    EXPECT_EQ(log, (std::vector<std::string>{"inner unloaded in tree", "inner loaded in tree"}));
}

TEST_F(LifetimeTest, UnloadsWithTheSubtreeThatLeaves) {
    outer->Children().Add(inner);
    host.RunTurn();
    log.clear();
    panel->Children().Clear();
    // `inner` has already left the tree together with `outer`. Parting the two brings no second
    // event, but leaves it "alone" when the first is raised.
    outer->Children().Clear();
    host.RunTurn();
    EXPECT_EQ(log, (std::vector<std::string>{"inner unloaded alone"}));
}

TEST_F(LifetimeTest, SaysNothingOfAnElementThatOnlyPassesThrough) {
    outer->Children().Add(inner);
    outer->Children().Remove(*inner);
    host.RunTurn();
    EXPECT_TRUE(log.empty());
}

TEST(LayoutUpdated, ComesAfterEachPassAndLetsItsHandlerGo) {
    HeadlessHost host;
    auto box = Make<Box>();
    host.SetContent(box);
    int heard = 0;
    // Declared before it is assigned, because the handler refers to it and ends it in the middle
    // of the event. The second layout then leaves the count at 1.
    Subscription once;
    once = UIElement::LayoutUpdated().Subscribe([&](auto&, auto) {
        ++heard;
        once.End();
    });
    host.RunTurn();
    EXPECT_EQ(heard, 0) << "nothing was laid out";
    box->InvalidateMeasure();
    host.RunTurn();
    box->InvalidateMeasure();
    host.RunTurn();
    EXPECT_EQ(heard, 1);
}

TEST(Transforms, LeadFromOneElementToAnother) {
    HeadlessHost host;
    auto canvas = Make<Canvas>();
    auto zoomed = Make<Canvas>();
    auto box = Make<Box>();
    auto scale = Make<ScaleTransform>();
    scale->SetScaleX(2);
    scale->SetScaleY(2);
    zoomed->SetRenderTransform(scale);
    Canvas::SetLeft(*zoomed, 100);
    Canvas::SetLeft(*box, 10);
    zoomed->Children().Add(box);
    canvas->Children().Add(zoomed);
    EXPECT_THROW(box->TransformToVisual(nullptr), base::InvalidOperationException);
    host.SetContent(canvas);
    // From the inside out: 1 + 10 = 11, times 2 is 22, plus 100 is 122 across; 1 times 2 is 2
    // down. The next line goes the same way back.
    EXPECT_EQ(box->TransformToVisual(nullptr).Transform({1, 1}), Point(122, 2));
    EXPECT_EQ(canvas->TransformToVisual(box.get()).Transform({122, 2}), Point(1, 1));
    EXPECT_THROW(box->TransformToVisual(Make<Box>().get()), base::InvalidOperationException);
}

TEST(HitTest, FindsWhatIsPaintedAndNothingElse) {
    HeadlessHost host;
    auto root = Make<Canvas>();
    auto narrow = Make<Canvas>();
    auto outside = Make<Box>();
    auto above = Make<Box>();
    narrow->SetWidth(10);
    narrow->SetHeight(10);
    Canvas::SetLeft(*outside, 50);  // far beyond its parent's box
    narrow->Children().Add(outside);
    root->Children().Add(narrow);
    root->Children().Add(above);
    Canvas::SetLeft(*above, 55);
    outside->SetVisibility(Visibility::Collapsed);
    host.SetContent(root);

    auto at = [&](double x) { return host.View().HitTest({x, 5}); };
    EXPECT_EQ(at(52), nullptr);
    outside->SetVisibility(Visibility::Visible);
    host.RunTurn();
    EXPECT_EQ(at(5), nullptr) << "a panel without a fill";
    EXPECT_EQ(at(52), outside);
    EXPECT_EQ(at(57), above);
    // `outside` starts at 50 and `above` at 55, so both cover 57. Raising the parent raises its
    // child with it, and the hit test sees that without a turn.
    Canvas::SetZIndex(*narrow, 1);
    EXPECT_EQ(at(57), outside);
    narrow->SetBackground(Make<SolidColorBrush>(Colors::Transparent));
    EXPECT_EQ(at(5), narrow);

    // It ends at 54 and so cuts 57 off the child of `narrow`. The later SetRect changes the same
    // geometry in place, which has to reach the element that uses it.
    auto clip = Make<RectangleGeometry>(Rect(0, 0, 54, 10));
    narrow->SetClip(clip);
    host.RunTurn();
    EXPECT_EQ(at(57), above);
    clip->SetRect({0, 0, 100, 100});
    host.RunTurn();
    EXPECT_EQ(at(57), outside);

    outside->SetIsHitTestVisible(false);
    EXPECT_EQ(at(57), above);
    above->SetVisibility(Visibility::Collapsed);
    EXPECT_EQ(at(57), nullptr);
    EXPECT_EQ(VisualTreeHelper::FindElementsInHostCoordinates({5, 5}, *root), (std::vector<Ref<UIElement>>{narrow}));
}

}  // namespace
}  // namespace veltramond::platform
