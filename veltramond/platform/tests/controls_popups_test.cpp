/*
 * Opens menus, flyouts, tool tips and dialogs over one focused button and checks when they appear,
 * where they stand, how they close and who has the focus afterwards. The fixture keeps the button
 * focused from the start, so a popup that fails to give the focus back is noticed. Menu items made
 * by Add write their text to a shared log, and their handler insists that the menu is closed and
 * the focus is back by then. Tool tips depend on the host's clock and pointer, whereas dialogs
 * answer through tasks that complete when a key or a call closes them. Several tests open or close
 * a popup from a focus handler, while another is still closing.
 */
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/content_dialog.h"
#include "veltramond/platform/controls/flyout.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/message_dialog.h"
#include "veltramond/platform/controls/tool_tip.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <utility>

namespace veltramond::platform {
namespace {

using namespace std::chrono_literals;

class Popups : public testing::Test {
protected:
    Popups() {
        RegisterTypes();
        target->SetContent(u"Target");
        page->Children().Add(target);
        host.SetContent(page);
        target->Focus(FocusState::Programmatic);
    }
    Ref<MenuFlyoutItem> Add(std::u16string text) {
        auto item = Make<MenuFlyoutItem>();
        item->SetText(std::move(text));
        menu->Items().Add(item);
        chosen.push_back(item->Click().Subscribe([this](MenuFlyoutItem& from, auto) {
            EXPECT_FALSE(menu->IsOpen());
            EXPECT_NE(target->FocusState(), FocusState::Unfocused) << "the focus is back before the item acts";
            log += from.Text();
        }));
        return item;
    }
    // Gives the content of the popup opened last. At least one must be open, since an empty list
    // has no last element.
    Ref<UIElement> TopPopup() { return host.View().OpenPopups().back()->Child(); }

    HeadlessHost host{{400, 300}};
    ViewContext::Scope window{host.View()};
    Ref<StackPanel> page = Make<StackPanel>();
    Ref<Button> target = Make<Button>();
    Ref<MenuFlyout> menu = Make<MenuFlyout>();
    std::vector<Subscription> chosen;
    std::u16string log;
};

TEST_F(Popups, MenusAreUsedWithTheKeys) {
    menu->ShowAt(*target);
    // A menu without items refuses to open, so no empty frame takes the focus.
    EXPECT_FALSE(menu->IsOpen()) << "it is empty";
    Add(u"a");
    menu->Items().Add(Make<MenuFlyoutSeparator>());
    Add(u"b")->SetIsEnabled(false);
    Add(u"c");
    Add(u"d")->SetAccessKey(u"d");
    int opened = 0;
    auto whenOpened = menu->Opened().Subscribe([&](auto&, auto) { ++opened; });

    // The second round ends at c as the first did, so a menu that is opened again starts afresh
    // and does not go on from its last item.
    for (int round = 1; round <= 2; ++round) {
        menu->ShowAt(*target);
        EXPECT_EQ(opened, round);
        host.PressKey(VirtualKey::Down);
        // The first Down reaches a; this one passes over the separator and the disabled b and
        // lands on c.
        host.PressKey(VirtualKey::Down);
        host.PressKey(VirtualKey::Enter);
        EXPECT_EQ(std::exchange(log, {}), u"c");
    }
    menu->ShowAt(*target);
    // In a menu that was just opened, Up goes to the last item, d.
    host.PressKey(VirtualKey::Up);
    host.PressKey(VirtualKey::Space);
    menu->ShowAt(*target);
    // The access key picks the item without a modifier while the menu is open. The log then holds
    // one d from Space and one from here.
    host.PressKey(VirtualKey::D);
    EXPECT_EQ(log, u"dd");
    menu->ShowAt(*target);
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(menu->IsOpen());
    EXPECT_NE(target->FocusState(), FocusState::Unfocused);
}

TEST_F(Popups, AnOpenMenuLivesUntilItCloses) {
    Add(u"a");
    // Ends the click handlers first, because they read the menu pointer that is about to be null.
    chosen.clear();
    WeakRef<MenuFlyout> shown = menu;
    menu->ShowAt(*target);
    // From here on the test holds only a weak reference, so it is being open that keeps the menu
    // alive.
    menu = nullptr;
    host.PressKey(VirtualKey::Escape);
    EXPECT_TRUE(host.View().OpenPopups().empty());
    // Lets pending work finish, which may still hold the last reference, before the menu must be
    // gone.
    host.RunUntilIdle();
    EXPECT_TRUE(shown.expired());
}

/// Never tells when it can run.
class SilentCommand : public Object, public ICommand {
    CLASS(SilentCommand, Object)
public:
    bool canExecute = false;
    bool CanExecute(const Value&) const override { return canExecute; }
    void Execute(const Value&) override {}
    ChangedEvent& CanExecuteChanged() override { return changed; }

private:
    ChangedEvent changed;
};

TEST_F(Popups, MenusCloseWhenTheWindowIsResized) {
    Add(u"one");
    menu->ShowAt(*target);
    ASSERT_TRUE(menu->IsOpen());
    host.Resize({150, 100});
    EXPECT_FALSE(menu->IsOpen());
}

TEST_F(Popups, MenusAskTheirCommandsWhenTheyOpen) {
    auto command = Make<SilentCommand>();
    auto item = Add(u"a");
    item->SetCommand(command);
    EXPECT_FALSE(item->IsEnabled());
    // No event tells of this change. The item stays disabled until opening the menu makes it ask
    // the command again.
    command->canExecute = true;
    menu->ShowAt(*target);
    EXPECT_TRUE(item->IsEnabled());
}

TEST_F(Popups, MenusCloseByAPressOutsideThatDoesNothingElse) {
    Add(u"a");
    // The place asked for is near the far corner of a window of 400 by 300, so the menu has to fit
    // itself in.
    menu->ShowAt(*target, {350, 250});
    Rect place(TopPopup()->TransformToVisual(nullptr).Transform({}), TopPopup()->RenderSize());
    EXPECT_TRUE(host.Window().Bounds().Contains(place)) << "inside the window";
    int clicks = 0;
    auto clicked = target->Click().Subscribe([&](auto&, auto) { ++clicks; });
    // The press outside is used up by closing the menu, and the button below it gets no click.
    host.Click(*target);
    EXPECT_FALSE(menu->IsOpen());
    EXPECT_EQ(clicks, 0);

    target->SetFlyout(menu);
    // With a flyout set, one click does both: the event is raised and the menu opens.
    host.Click(*target);
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(menu->IsOpen());
    host.Click(*menu->Items()[0]);
    EXPECT_EQ(log, u"a");
}

TEST_F(Popups, MayShowNothingYet) {
    auto popup = Make<Popup>();
    auto child = Make<StackPanel>();
    child->Children().Add(Make<Button>());
    child->SetVisibility(Visibility::Collapsed);
    popup->SetChild(child);
    popup->SetIsOpen(true);
    // With nothing to paint there is nothing left to do.
    host.RunUntilIdle();
    EXPECT_EQ(child->RenderSize(), Size());
    host.RunUntilIdle();
    // Counted when nothing is left to do, so a higher number later can only come from making the
    // child visible.
    int frames = host.FrameCount();
    child->SetVisibility(Visibility::Visible);
    host.RunUntilIdle();
    EXPECT_GT(host.FrameCount(), frames);
    EXPECT_GT(child->RenderSize().height, 0);
    popup->SetIsOpen(false);
}

TEST_F(Popups, ArePaintedEachTimeTheyOpen) {
    auto popup = Make<Popup>();
    popup->SetChild(Make<Button>());
    for (int i = 0; i < 3; ++i) {
        popup->SetIsOpen(true);
        host.RunUntilIdle();
        Rect place({}, popup->Child()->RenderSize());
        EXPECT_FALSE(place.IsEmpty());
        // One painted area must cover the whole child in each round. Its content is the same every
        // time, so a popup that painted only changed content would stay blank from the second
        // round on.
        EXPECT_TRUE(std::ranges::any_of(host.PaintedAreas(), [&](const Rect& area) { return area.Contains(place); }));
        popup->SetIsOpen(false);
        // Lets the closing take effect, so that the next round really starts without the popup.
        host.RunUntilIdle();
    }
}

TEST_F(Popups, ToolTipsAppearWhereThePointerRests) {
    ToolTipService::SetToolTip(*page, u"page");
    ToolTipService::SetToolTip(*target, u"tip");
    host.MovePointer(HeadlessHost::CenterOf(*target));
    host.Advance(450ms);
    EXPECT_TRUE(host.View().OpenPopups().empty());
    // The waiting time lies between 450 and 550 ms. The page has a tip as well, but the one
    // closest to the pointer wins.
    host.Advance(100ms);
    ASSERT_EQ(host.View().OpenPopups().size(), 1u) << "only the inner one";
    EXPECT_EQ(As<ToolTip>(TopPopup())->Content(), Value(u"tip"));
    EXPECT_NE(target->FocusState(), FocusState::Unfocused);
    // Moving away closes the tip at once, without any time passing.
    host.MovePointer({399, 299});
    EXPECT_TRUE(host.View().OpenPopups().empty());

    // Whoever types looks elsewhere.
    host.MovePointer(HeadlessHost::CenterOf(*target));
    host.Advance(1000ms);
    host.PressKey(VirtualKey::A);
    EXPECT_TRUE(host.View().OpenPopups().empty());
    host.MovePointer({399, 299});

    // A press ends it, also when nobody else hears of the press.
    auto pressed = target->PointerPressed().Subscribe([](auto&, auto& arguments) { arguments.SetHandled(true); });
    // After 100 ms no tip is open yet and the press must cancel the waiting; after 1000 ms it must
    // close the open one. The second that follows shows that holding the button brings none back.
    for (auto rest : {100ms, 1000ms}) {
        host.MovePointer(HeadlessHost::CenterOf(*target));
        host.Advance(rest);
        host.PressPointer();
        host.Advance(1000ms);
        EXPECT_TRUE(host.View().OpenPopups().empty());
        host.ReleasePointer();
        host.MovePointer({399, 299});
    }

    // Without a tip of its own, the button falls back to that of the page around it.
    target->ClearValue(ToolTipService::ToolTipProperty());
    host.MovePointer(HeadlessHost::CenterOf(*target));
    host.Advance(1000ms);
    EXPECT_EQ(As<ToolTip>(TopPopup())->Content(), Value(u"page"));
}

TEST_F(Popups, ToolTipsWaitForThePointerToMove) {
    ToolTipService::SetToolTip(*target, u"tip");
    target->SetVisibility(Visibility::Collapsed);
    host.MovePointer({10, 10});
    target->SetVisibility(Visibility::Visible);  // under the pointer, as after a dialog
    host.Advance(1000ms);
    EXPECT_TRUE(host.View().OpenPopups().empty());
    // One unit is enough. A tip needs a movement of the pointer, not just an element that turns up
    // beneath it.
    host.MovePointer({11, 10});
    host.Advance(1000ms);
    EXPECT_EQ(host.View().OpenPopups().size(), 1u);
}

TEST_F(Popups, ToolTipsCanBeOpenedByCode) {
    auto tip = Make<ToolTip>();
    tip->SetContent(u"by code");
    tip->SetPlacementTarget(target);
    tip->SetPlacement(PlacementMode::Right);
    for (int round = 0; round < 2; ++round) {
        tip->SetIsOpen(true);
        host.RunUntilIdle();
        // The tip's left edge equals the button's width because the button begins at the window's
        // left edge. The second round checks that it is placed again after closing.
        EXPECT_EQ(tip->TransformToVisual(nullptr).Transform({}).x, target->ActualWidth());
        tip->SetIsOpen(false);
    }
    // Once the tip is closed and the test lets go, neither its target nor the popup machinery may
    // keep it alive.
    WeakRef<ToolTip> watched = tip;
    tip.reset();
    host.RunUntilIdle();
    EXPECT_TRUE(watched.expired());
}

TEST_F(Popups, ToolTipsBreakLongTextsIntoLines) {
    auto tip = Make<ToolTip>();
    tip->SetContent(
        u"Replaces all that was found, in the whole document or in what is selected, and tells how much that was.");
    tip->SetMaxWidth(200);
    // Opening lays the tip out at once, so the sizes below can be read without running the host.
    tip->SetIsOpen(true);
    auto text = VisualTreeHelper::GetDescendant<TextBlock>(*tip);
    EXPECT_LE(tip->ActualWidth(), 200);
    EXPECT_LT(text->ActualWidth(), tip->ActualWidth());
    // More than three font sizes in height means that the text was wrapped; a single line could
    // not be that tall.
    EXPECT_GT(text->ActualHeight(), 3 * text->FontSize());
}

TEST_F(Popups, MessagesWaitForTheirAnswer) {
    for (auto key : {VirtualKey::Enter, VirtualKey::Escape, VirtualKey::O}) {
        auto dialog = Make<MessageDialog>(u"Nothing was found.");
        auto answered = dialog->ShowAsync();
        host.RunUntilIdle();
        EXPECT_FALSE(answered.IsCompleted());
        EXPECT_EQ(target->FocusState(), FocusState::Unfocused);
        host.Click(*target);
        EXPECT_FALSE(answered.IsCompleted()) << "what lies behind is out of reach";
        // The dialog must keep Tab to itself. If the focus slipped to the button behind, the key
        // that follows would go there and leave the question open.
        host.PressKey(VirtualKey::Tab);
        host.PressKey(key);
        EXPECT_TRUE(answered.IsCompleted());
        EXPECT_NE(target->FocusState(), FocusState::Unfocused);
    }
}

TEST_F(Popups, QuestionsShowTheButtonsThatHaveTexts) {
    auto dialog = Make<ContentDialog>(u"Your changes are lost if you don't save them.");
    auto buttons = [&] {
        std::u16string texts;
        // Finds the row through the first button and then walks its children in their visual
        // order. A button without a text is hidden and so left out, as Discard is in the first
        // round.
        auto row = VisualTreeHelper::GetDescendant<Button>(*dialog)->VisualParent();
        for (const auto& button : row->VisualChildren()) {
            if (button->Visibility() == Visibility::Visible)
                texts += As<Button>(button)->Content().As<std::u16string>() + u";";
        }
        return texts;
    };
    dialog->SetPrimaryButtonText(u"Save");
    dialog->SetCloseButtonText(u"Cancel");
    for (auto [texts, second] : {std::pair(u"Save;Cancel;", u"Cancel"), std::pair(u"Save;Discard;Cancel;", u"Discard")}) {
        auto answered = dialog->ShowAsync();
        host.RunUntilIdle();
        EXPECT_EQ(buttons(), texts);
        // The open dialog must refuse this. The page's button would have the state Programmatic,
        // so the check for Keyboard below tells the two apart.
        target->Focus(FocusState::Programmatic);  // as a document does that was being loaded
        auto focused = As<Button>(host.View().Focus().FocusedElement());
        ASSERT_TRUE(focused);
        EXPECT_EQ(focused->FocusState(), FocusState::Keyboard) << "its frame shows what Enter does";
        // Left on the first button stays there and does not wrap, so Right then leads to the
        // second. With Save and Cancel, wrapping would end on Save again.
        for (auto key : {VirtualKey::Left, VirtualKey::Right}) host.PressKey(key);
        EXPECT_EQ(As<Button>(host.View().Focus().FocusedElement())->Content().As<std::u16string>(), second);
        host.PressKey(VirtualKey::Escape);
        EXPECT_TRUE(answered.IsCompleted());
        dialog->SetSecondaryButtonText(u"Discard");
    }
}

TEST_F(Popups, CloseWithWhatTheyBelongTo) {
    Add(u"a");
    auto inside = Make<Button>();
    auto popup = Make<Popup>();
    popup->SetChild(inside);
    popup->OpenFor(target.get());
    inside->Focus(FocusState::Programmatic);
    // The menu belongs to a button inside a popup that belongs to the target. Closing the popup
    // must take the menu along and hand the focus back over both levels.
    menu->ShowAt(*inside);
    popup->SetIsOpen(false);
    EXPECT_FALSE(menu->IsOpen());
    EXPECT_NE(target->FocusState(), FocusState::Unfocused);

    auto box = Make<ComboBox>();
    box->Items().Add(u"a");
    page->Children().Add(box);
    host.RunUntilIdle();
    box->SetIsDropDownOpen(true);
    menu->ShowAt(*target);
    // Hiding the page hides the elements both popups were opened for, and they close once the host
    // has run.
    page->SetVisibility(Visibility::Collapsed);
    host.RunUntilIdle();
    EXPECT_FALSE(box->IsDropDownOpen());
    EXPECT_FALSE(menu->IsOpen());
}

TEST_F(Popups, FollowTheirElementWhileTheyAreOpen) {
    auto content = Make<Border>();
    content->SetWidth(50);
    content->SetHeight(20);
    auto flyout = Make<Flyout>();
    flyout->SetContent(content);
    target->SetHorizontalAlignment(HorizontalAlignment::Left);
    target->SetMargin({0, 200, 0, 0});
    host.RunUntilIdle();
    flyout->ShowAt(*target);
    auto shown = As<FrameworkElement>(TopPopup());
    // Measured anew at each call, since the flyout moves in between.
    auto place = [&] { return Rect(shown->TransformToVisual(nullptr).Transform({}), shown->RenderSize()); };
    EXPECT_GT(place().Top(), 200);

    page->SetRequestedTheme(ElementTheme::Dark);
    page->SetDataContext(u"data");
    // The flyout is no child of the page, yet theme and data reach it through its target, also
    // when they change while it is open.
    EXPECT_EQ(shown->ActualTheme(), ElementTheme::Dark);
    EXPECT_EQ(shown->DataContext(), Value(u"data"));

    // Below a button that starts at 200, a height of 150 would end past 350 in a window of 300, so
    // the flyout has to change sides.
    content->SetHeight(150);
    host.RunUntilIdle();
    EXPECT_TRUE(host.Window().Bounds().Contains(place())) << "it stands above the button now";
}

TEST_F(Popups, ToolTipsShowTheirNewText) {
    ToolTipService::SetToolTip(*target, u"1 of 9");
    host.MovePointer(HeadlessHost::CenterOf(*target));
    host.Advance(600ms);
    auto tip = As<ToolTip>(TopPopup());
    // The open tip takes the new text itself, so the pointer reading it neither has to move nor to
    // wait again. An empty text closes it.
    ToolTipService::SetToolTip(*target, u"2 of 9");
    EXPECT_EQ(tip->Content(), Value(u"2 of 9"));
    EXPECT_TRUE(tip->IsOpen());
    ToolTipService::SetToolTip(*target, u"");
    EXPECT_FALSE(tip->IsOpen()) << "there is nothing to say";
    ToolTipService::SetToolTip(*target, u"3 of 9");
    // The click ends the waiting for the new text, so no tip appears although the pointer stays.
    host.Click(*target);
    host.Advance(600ms);
    EXPECT_TRUE(host.View().OpenPopups().empty());
}

TEST_F(Popups, OpenAgainForWhoeverGetsTheFocusBack) {
    auto inside = Make<Button>();
    auto popup = Make<Popup>();
    popup->SetChild(inside);
    popup->OpenFor(target.get());
    inside->Focus(FocusState::Programmatic);
    // Closing the popup gives the focus back to the target, and this handler opens it again before
    // the closing has finished.
    auto gotFocus = target->GotFocus().Subscribe([&](auto&, auto&) { popup->SetIsOpen(true); });
    popup->SetIsOpen(false);
    EXPECT_TRUE(popup->IsOpen());
    EXPECT_EQ(TopPopup(), inside);
    // Being open is not enough: the child must also be attached to the view, which the rest of the
    // interrupted closing could have undone.
    EXPECT_EQ(inside->View(), &host.View());
    gotFocus.End();
    popup->SetIsOpen(false);
    EXPECT_TRUE(host.View().OpenPopups().empty());
}

TEST_F(Popups, QuestionsWaitForTheOneBefore) {
    std::vector<ContentDialogResult> answers;
    std::vector<Ref<ContentDialog>> dialogs;
    // The tasks are not awaited, so the variables they use through this lambda, and the lambda
    // itself, must outlive them. All are locals that last until the test ends.
    auto ask = [&](Ref<ContentDialog> dialog) -> base::Task<> { answers.push_back(co_await dialog->ShowAsync()); };
    for (int i = 0; i < 4; ++i) {
        dialogs.push_back(Make<ContentDialog>(u"Sure?"));
        dialogs[i]->SetPrimaryButtonText(u"Yes");
        ask(dialogs[i]).Forget();
    }
    EXPECT_EQ(TopPopup(), dialogs[0]);
    EXPECT_EQ(host.View().OpenPopups().size(), 1u);
    // This dialog is still waiting its turn. Hiding it answers it at once and takes it out of the
    // queue, so 3 follows 1.
    dialogs[2]->Hide();
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(TopPopup(), dialogs[1]);
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(TopPopup(), dialogs[3]);
    host.PressKey(VirtualKey::Escape);
    EXPECT_TRUE(host.View().OpenPopups().empty());
    using enum ContentDialogResult;
    // In order of answering: the hidden dialog 2, then 0 and 1 by Enter, then 3 by Escape.
    EXPECT_EQ(answers, (std::vector{None, Primary, Primary, None}));
}

TEST_F(Popups, QuestionsThatFollowEachOtherThroughTheFocusAreAllAnswered) {
    target->Focus(FocusState::Programmatic);
    auto first = Make<ContentDialog>(u"Sure?");
    auto second = Make<ContentDialog>(u"Reload?");
    std::vector<base::Task<ContentDialogResult>> answers;
    // Closing the first dialog focuses the target, so the second question is asked from inside
    // that closing. Neither task may be lost over it.
    auto asksAgain = target->GotFocus().Subscribe([&](auto&, auto&) { answers.push_back(second->ShowAsync()); });
    answers.push_back(first->ShowAsync());
    host.PressKey(VirtualKey::Escape);
    // Ended before the second dialog closes; otherwise the focus coming back would ask once more.
    asksAgain.End();
    EXPECT_EQ(TopPopup(), second);
    host.PressKey(VirtualKey::Escape);

    // Hides the dialog as soon as it gets the focus, which can be while it is still being shown.
    // Its task must complete all the same.
    auto hides = first->GotFocus().Subscribe([&](auto&, auto&) { first->Hide(); });
    answers.push_back(first->ShowAsync());
    ASSERT_EQ(answers.size(), 3u);
    for (const auto& answer : answers) EXPECT_TRUE(answer.IsCompleted());
    EXPECT_TRUE(host.View().OpenPopups().empty());
}

TEST_F(Popups, UnexpectedQuestionsAreNotAnsweredByWhoeverTypesOn) {
    auto dialog = Make<ContentDialog>(u"Overwrite?");
    dialog->SetPrimaryButtonText(u"Overwrite");
    dialog->SetSecondaryButtonText(u"Re-open");
    dialog->SetCloseButtonText(u"Cancel");
    dialog->SetDefaultButton(ContentDialogResult::None);
    dialog->SetIsUnexpected(true);
    auto answered = dialog->ShowAsync();
    auto focused = [&] {
        auto button = As<Button>(host.View().Focus().FocusedElement());
        // An empty text means that no button has the focus.
        return button ? button->Content().As<std::u16string>() : u"";
    };
    // None of these keys answers or chooses a button, because an unexpected dialog opens while
    // somebody may be in the middle of typing.
    for (auto key : {VirtualKey::A, VirtualKey::Space, VirtualKey::Enter, VirtualKey::Left}) host.PressKey(key);
    EXPECT_FALSE(answered.IsCompleted());
    // One press and two repeats of the same key. Only the press counts, and it goes to Cancel; if
    // the repeats counted too, the focus would have moved on.
    for (bool isRepeat : {false, true, true})
        host.View().Post(KeyInput{.isDown = true, .key = VirtualKey::Tab, .isRepeat = isRepeat});
    host.View().Post(KeyInput{.isDown = false, .key = VirtualKey::Tab});
    host.RunUntilIdle();
    EXPECT_EQ(focused(), u"Cancel") << "a key that is held down goes no further";
    for (auto next : {u"Overwrite", u"Re-open"}) {
        host.PressKey(VirtualKey::Tab);
        EXPECT_EQ(focused(), next);
    }
    for (auto typed : {VirtualKey::A, VirtualKey::Minus, VirtualKey::Add}) {
        // Typing takes the focus off the button, so the Space after it presses nothing. The next
        // Tab starts again at Cancel, whichever button had the focus before.
        host.PressKey(typed);
        host.PressKey(VirtualKey::Space);
        EXPECT_FALSE(answered.IsCompleted()) << "somebody still types";
        host.PressKey(VirtualKey::Tab);
        EXPECT_EQ(focused(), u"Cancel");
    }
    // These keys write no text, so they do not count as typing and the chosen button keeps the
    // focus.
    for (auto other : {VirtualKey::F5, VirtualKey::LeftShift, VirtualKey::NumberKeyLock}) host.PressKey(other);
    EXPECT_EQ(focused(), u"Cancel");
    host.PressKey(VirtualKey::Enter);
    ASSERT_TRUE(answered.IsCompleted());
    EXPECT_EQ(answered.Wait(), ContentDialogResult::None);
}

TEST_F(Popups, QuestionsKeepTheKeysWhenTheirButtonCannot) {
    auto dialog = Make<ContentDialog>(u"Sure?");
    dialog->SetPrimaryButtonText(u"Yes");
    auto answered = dialog->ShowAsync();
    auto button = As<Button>(host.View().Focus().FocusedElement());
    ASSERT_TRUE(button);
    // The dialog's only button can no longer hold the focus. The dialog must then keep the keys
    // itself, or Tab would reach the page behind and Escape would close nothing.
    button->SetIsEnabled(false);
    host.RunUntilIdle();
    host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(target->FocusState(), FocusState::Unfocused);
    host.PressKey(VirtualKey::Escape);
    EXPECT_TRUE(answered.IsCompleted());
}

TEST_F(Popups, QuestionsThatWereAskedMeanwhileGiveTheFocusBack) {
    target->Focus(FocusState::Programmatic);
    host.SetActive(false);
    // The test keeps no reference to the dialog, so it has to live by being open. It is asked
    // while the window is inactive and has no focused element, yet it must know whom to give the
    // focus back to.
    auto answered = Make<ContentDialog>(u"Reload?")->ShowAsync();
    host.SetActive(true);
    // Goes inactive and back once more while the dialog is open, which must not replace the target
    // as the place where the focus returns.
    host.SetActive(false);
    host.SetActive(true);
    host.PressKey(VirtualKey::Escape);
    EXPECT_TRUE(answered.IsCompleted());
    EXPECT_NE(target->FocusState(), FocusState::Unfocused);
}

}  // namespace
}  // namespace veltramond::platform
