/*
 * Checks who keeps elements, popups and windows alive, by holding weak pointers to them and
 * looking when these expire. Busybody gathers bindings, event handlers, a timer and an endless
 * animation that refer back to it, so a strong reference among them would form a cycle and show up
 * as a link that does not expire. The other tests cover objects removed inside their own handlers,
 * the delay until a turn ends, trees without a window, and popups left open when a host is
 * destroyed.
 */
#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/animation/storyboard.h"
#include "veltramond/platform/elements/content_control.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/dispatcher_timer.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;

/// Has everything attached that an element can have, and refers to itself in every allowed way.
class Busybody : public Box {
    CLASS(Busybody, Box)
public:
    explicit Busybody(const Ref<Box>& neighbour) : neighbour(neighbour) {}

protected:
    // Attaches here and not in the constructor, where no shared pointer holds the object yet and
    // RefTo(this) would have nothing to share.
    void OnConstructed() override {
        Box::OnConstructed();
        auto self = RefTo(this);
        SetBinding(TagProperty(), Make<Binding>(Binding::Settings{.path = WidthProperty(), .source = self}));
        SetBinding(NameProperty(), Make<Binding>(Binding::Settings{.path = u"Name", .source = neighbour}));
        // The opposite direction: the neighbour outlives this element and keeps a binding whose
        // source goes away.
        neighbour->SetBinding(WidthProperty(), Make<Binding>(Binding::Settings{.path = WidthProperty(), .source = self}));
        // The handlers capture a bare this. Their subscriptions are members, so they end together
        // with the element.
        moved = neighbour->PointerMoved().Subscribe([this](auto&, auto&) { ++painted; });
        loaded = Loaded().Subscribe([this](auto&, auto) { ++painted; });
        ticked = timer.Tick().Subscribe([this](auto&, auto) { ++painted; });
        timer.Start();

        auto animation = Make<DoubleAnimation>();
        animation->SetTo(0);
        animation->SetRepeatForever(true);
        // Closes a circle: the element holds the storyboard, which holds the animation, which
        // targets the element. It must not keep the element alive.
        Storyboard::SetTarget(*animation, self);
        Storyboard::SetTargetProperty(*animation, u"Opacity");
        storyboard->Children().Add(animation);
        storyboard->Begin();
    }

private:
    Ref<Box> neighbour;
    Subscription moved;
    Subscription loaded;
    DispatcherTimer timer{1ms};
    Subscription ticked;
    Ref<Storyboard> storyboard = Make<Storyboard>();
};

TEST(Ownership, LetsADroppedTreeGoWithAllThatIsAttached) {
    HeadlessHost host;
    ViewContext::Scope scope(host.View());
    auto neighbour = Make<Box>();
    auto panel = Make<StackPanel>();
    auto popup = Make<Popup>();
    popup->SetChild(Make<Busybody>(neighbour));
    panel->Children().Add(popup);
    panel->Children().Add(Make<Busybody>(neighbour));
    panel->SetDataContext(neighbour);
    host.SetContent(panel);
    popup->SetIsOpen(true);
    host.MovePointer({5, 5});
    host.Advance(50ms);

    // Watches the panel, the popup, the Busybody inside the popup and the one in the panel. The
    // vector holds weak pointers, so it keeps none of them.
    std::vector<std::weak_ptr<UIElement>> links{panel, popup, popup->Child(), panel->Children()[1]};
    panel.reset();
    popup.reset();
    // Drops the last reference to the tree after the local ones. No turn runs before the check, so
    // the tree must be freed at once.
    host.SetContent(nullptr);
    for (const auto& link : links) EXPECT_TRUE(link.expired());

    // The neighbour is still alive. Changing it and letting time pass would reach any binding,
    // timer or animation left behind by the freed elements.
    neighbour->SetName(u"nobody listens");
    host.Advance(50ms);
}

TEST(Ownership, LetsAnObjectCloseItselfInItsOwnMethod) {
    HeadlessHost host;
    auto panel = Make<StackPanel>();
    host.SetContent(panel);
    auto* box = new Box();  // only to see that nobody reads it afterwards
    panel->Children().Add(Ref<Box>(box));
    Subscription closes = box->PointerPressed().Subscribe([&](UIElement& element, auto&) {
        // Takes the box out of the list that owns it while its own event is running; the next line
        // still uses it.
        panel->Children().Clear();
        element.SetOpacity(0.5);
    });
    // Lets the layout happen, so that the click finds the box at its place.
    host.RunTurn();
    host.Click({5, 5});
    EXPECT_EQ(panel->Children().Count(), 0);
}

TEST(Ownership, KeepsWhatLeavesAListOrAContentUntilTheTurnEnds) {
    HeadlessHost host;
    auto list = Make<base::ObservableCollection<Ref<Object>>>();
    auto control = Make<ContentControl>();
    list->Add(Make<base::ObservableObject>());
    control->SetContent(Make<base::ObservableObject>());
    std::vector<std::weak_ptr<Object>> links{(*list)[0], control->Content().Object()};
    // Runs as part of a turn. Both objects have lost their owners here but must last until that
    // turn is over, and no longer.
    auto work = [&] {
        list->Clear();
        control->SetContent(nullptr);
        for (const auto& link : links) EXPECT_FALSE(link.expired());
    };
    host.View().Dispatcher().RunAsync(CoreDispatcherPriority::Normal, work).Forget();
    host.RunTurn();
    for (const auto& link : links) EXPECT_TRUE(link.expired());
}

TEST(Ownership, KeepsAWindowlessTreeWhole) {
    HeadlessHost host;
    auto panel = Make<StackPanel>();
    auto box = Make<Box>();
    box->SetWidth(20);
    panel->Children().Add(box);
    host.SetContent(panel);
    // Leaving the window must not take the tree apart: the child, its width and the ability to be
    // loaded again all stay.
    host.SetContent(nullptr);
    EXPECT_EQ(panel->Children()[0], box);
    EXPECT_EQ(box->Width(), 20);
    host.SetContent(panel);
    EXPECT_TRUE(box->IsLoaded());
}

TEST(Ownership, EndsAWindowWithWhatIsOpenInIt) {
    // Lives outside the block to see what is left after it. Inside, child, popup and scope are
    // destroyed before the host, so at the end just the open popup in the view can still hold the
    // child.
    std::weak_ptr<UIElement> link;
    {
        HeadlessHost host;
        ViewContext::Scope scope(host.View());
        auto popup = Make<Popup>();
        auto child = Make<Box>();
        popup->SetChild(child);
        popup->SetIsOpen(true);
        link = child;
        host.RunTurn();
    }
    EXPECT_TRUE(link.expired());
}

}  // namespace
}  // namespace veltramond::platform
