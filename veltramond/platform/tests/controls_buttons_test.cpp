/*
 * Drives buttons through a headless window and checks their clicks, visual states, commands and
 * checked values. Add places a control in the shared panel, lets the host settle and subscribes a
 * handler that raises one common click count. The tests then send pointer moves, keys and passing
 * time through the host and compare that count, the state named by the control's template, or the
 * parameters a counting command has stored. Subscriptions are held by the fixture, so they last as
 * long as a test unless it clears them.
 */
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/radio_button.h"
#include "veltramond/platform/controls/repeat_button.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/markup/control_template.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;

class CountingCommand : public Object, public ICommand {
    CLASS(CountingCommand, Object)
public:
    bool CanExecute(const Value&) const override { return isPossible; }
    void Execute(const Value& parameter) override { executed.push_back(parameter); }
    ChangedEvent& CanExecuteChanged() override { return changed; }

    // The flag is stored before the event is raised, so a listener that asks CanExecute at once
    // gets the new answer. The event is raised even if the value is the same as before.
    void SetPossible(bool value) {
        isPossible = value;
        changed.Raise(*this, nullptr);
    }

    bool isPossible = true;
    std::vector<Value> executed;
    ChangedEvent changed;
};

class Buttons : public testing::Test {
protected:
    Buttons() {
        RegisterTypes();
        host.SetContent(panel);
    }
    template <class T>
    Ref<T> Add() {
        auto button = Make<T>();
        button->SetContent(u"Press");
        panel->Children().Add(button);
        host.RunUntilIdle();
        // This handler is subscribed before any that a test adds, so the count has already gone up
        // when those run.
        clicked.push_back(button->Click().Subscribe([this](auto&, auto) { ++clicks; }));
        return button;
    }
    static std::u16string_view StateOf(Control& control) {
        return control.TemplateScope()->States().CurrentState(u"CommonStates");
    }

    HeadlessHost host;
    Ref<StackPanel> panel = Make<StackPanel>();
    int clicks = 0;
    std::vector<Subscription> clicked;
};

TEST_F(Buttons, ClickWhenThePointerIsReleasedInside) {
    auto button = Add<Button>();
    host.Click(*button);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(button->FocusState(), FocusState::Pointer);
    EXPECT_EQ(StateOf(*button), u"PointerOver");

    host.PressPointer();
    EXPECT_EQ(StateOf(*button), u"Pressed");
    // The point lies outside the button. Leaving with the button held takes back the pressed look,
    // and the release out there must not count, so the total stays at 1.
    host.MovePointer({700, 500});
    EXPECT_EQ(StateOf(*button), u"Normal");
    host.ReleasePointer();
    EXPECT_EQ(clicks, 1);

    host.MovePointer(HeadlessHost::CenterOf(*button));
    host.PressPointer();
    host.PressPointer(PointerUpdateKind::RightButtonPressed);
    host.ReleasePointer(PointerUpdateKind::RightButtonReleased);
    EXPECT_EQ(clicks, 1) << "the left button is still down";
    host.ReleasePointer();
    EXPECT_EQ(clicks, 2);
}

TEST_F(Buttons, ClickBySpaceAndEnterAndTellTheCommandLast) {
    auto command = Make<CountingCommand>();
    auto button = Add<Button>();
    button->SetCommand(command);
    button->SetCommandParameter(7);
    // At the first click the count is already 1 while nothing has been executed, at the second
    // they are 2 and 1. If the command ran before the event, the sizes would be equal and this
    // would fail.
    clicked.push_back(button->Click().Subscribe([&](auto&, auto) { EXPECT_EQ(command->executed.size(), clicks - 1u); }));
    button->Focus(FocusState::Keyboard);
    host.KeyDown(VirtualKey::Space);
    EXPECT_EQ(clicks, 0);
    // Space acts when it is let go, so the count was still 0 while it was down.
    host.KeyUp(VirtualKey::Space);
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(clicks, 2);
    EXPECT_EQ(command->executed, (std::vector<Value>{7, 7}));
}

TEST_F(Buttons, AreDisabledWhileTheirCommandCannotRunAndKeptAliveByNone) {
    auto command = Make<CountingCommand>();
    WeakRef<Button> watched;
    {
        auto button = Add<Button>();
        watched = button;
        button->SetCommand(command);
        command->SetPossible(false);
        EXPECT_FALSE(button->IsEnabled());
        EXPECT_EQ(StateOf(*button), u"Disabled");
        host.Click(*button);
        EXPECT_EQ(clicks, 0);
        command->SetPossible(true);
        EXPECT_TRUE(button->IsEnabled());
        button->SetIsEnabled(false);
        // Here the command says yes again while the button's own setting says no. A button that
        // merely copied the command's answer would be enabled by this.
        command->SetPossible(true);
        EXPECT_FALSE(button->IsEnabled()) << "what code has set still counts";
        // The panel and the subscriptions go while the command lives on, so a strong reference
        // held by the command's event would keep the button from expiring.
        panel->Children().Clear();
        clicked.clear();
    }
    host.RunUntilIdle();
    EXPECT_TRUE(watched.expired());
    EXPECT_FALSE(command->changed.HasHandlers());
}

TEST_F(Buttons, RepeatWhileTheyAreHeld) {
    auto button = Add<RepeatButton>();
    host.MovePointer(HeadlessHost::CenterOf(*button));
    host.PressPointer();
    EXPECT_EQ(clicks, 1) << "at the press";
    host.Advance(240ms);
    EXPECT_EQ(clicks, 1);
    // Only the press has counted after 240 ms, and by 355 ms at least two repeats have followed.
    // The lower bound leaves the exact pace open.
    host.Advance(115ms);
    EXPECT_GE(clicks, 3);
    host.ReleasePointer();
    int held = clicks;
    host.Advance(1000ms);
    EXPECT_EQ(clicks, held);
}

TEST_F(Buttons, ToggleThroughTwoOrThreeStates) {
    auto box = Add<CheckBox>();
    std::vector<std::optional<bool>> seen;
    auto changed = box->IsCheckedChanged().Subscribe([&](auto&, auto isChecked) { seen.push_back(isChecked); });
    host.Click(*box);
    host.Click(*box);
    box->SetIsThreeState(true);
    host.Click(*box);
    host.Click(*box);
    EXPECT_EQ(StateOf(*box), u"IndeterminatePointerOver");
    host.Click(*box);
    // The first two clicks give true and false. With three states the next three give true, no
    // value and false, and switching the mode reports nothing by itself.
    EXPECT_EQ(seen, (std::vector<std::optional<bool>>{true, false, true, std::nullopt, false}));
}

TEST_F(Buttons, OfAGroupAreCheckedOneAtATime) {
    auto first = Add<RadioButton>();
    auto second = Add<RadioButton>();
    auto ofAnotherGroup = Add<RadioButton>();
    ofAnotherGroup->SetGroupName(u"other");
    ofAnotherGroup->SetIsChecked(true);
    auto checked = [&] { return std::vector{first->IsChecked(), second->IsChecked(), ofAnotherGroup->IsChecked()}; };
    using Checked = std::vector<std::optional<bool>>;
    host.Click(*first);
    // A second click on a checked radio button must leave it checked, unlike a check box.
    host.Click(*first);
    EXPECT_EQ(checked(), (Checked{true, false, true}));
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(checked(), (Checked{false, true, true}));
    // From the second one the key passes over the button of the other group and wraps round to the
    // first.
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(checked(), (Checked{true, false, true}));
}

TEST_F(Buttons, PassOverTheDisabledOnesOfTheirGroup) {
    auto first = Add<RadioButton>();
    auto second = Add<RadioButton>();
    auto third = Add<RadioButton>();
    second->SetIsEnabled(false);
    first->Focus(FocusState::Keyboard);
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(second->IsChecked(), false);
    EXPECT_EQ(third->IsChecked(), true);
}

TEST_F(Buttons, AreDisabledInsideWhatIsDisabled) {
    auto around = Make<ContentControl>();
    auto button = Make<Button>();
    // Sets the value explicitly, to show that even a button's own true yields to a disabled
    // parent. Both must allow it before the button is enabled.
    button->SetIsEnabled(true);
    around->SetContent(button);
    panel->Children().Add(around);
    host.RunUntilIdle();
    around->SetIsEnabled(false);
    EXPECT_FALSE(button->IsEnabled());
    EXPECT_EQ(StateOf(*button), u"Disabled");
    button->SetIsEnabled(false);
    around->SetIsEnabled(true);
    EXPECT_FALSE(button->IsEnabled());
    button->SetIsEnabled(true);
    EXPECT_TRUE(button->IsEnabled());
    EXPECT_EQ(StateOf(*button), u"Normal");
}

}  // namespace
}  // namespace veltramond::platform
