/*
 * Exercises the tab control alone, without a dock site, in a headless window of 600 by 200. Tests
 * add tabs or bind a list, send pointer, wheel and key input through the host, and read the
 * outcome mostly as a short text of letters with a star for the selected tab. Layout runs when the
 * host runs until idle or its clock advances, so extents and scroll offsets are read after that.
 * The fixture turns animation off and allows dragging and closing, and single tests change these
 * settings where they are the subject.
 */
#include "veltramond/base/description.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/docking/register_types.h"
#include "veltramond/docking/tabs/advanced_tab_control.h"
#include "veltramond/docking/tabs/advanced_tab_item.h"
#include "veltramond/docking/tabs/advanced_tab_panel.h"
#include "veltramond/platform/automation/automation_peer.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/menu_flyout.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/view_context.h"

#include <gtest/gtest.h>

namespace veltramond::docking {
namespace {

using enum TabLayoutKind;
using Key = platform::VirtualKey;
using Modifiers = platform::VirtualKeyModifiers;

/// Tabs that are items themselves. Each one bears a letter, is 100 wide, and shows a text box.
class TabControl : public testing::Test {
protected:
    // Without animation a tab is at its final place as soon as layout has run. The one test about
    // sliding turns it on again.
    TabControl() {
        tabs->SetIsLayoutAnimationEnabled(false);
        tabs->SetHasTabCloseButtons(true);
        tabs->SetCanTabsDrag(true);
        tabs->SetMinTabExtent(30);
        host.SetContent(tabs);
    }

    // Layout runs after each tab, so its place can be used at once. The first tab added to an
    // empty control becomes the selected one.
    Ref<AdvancedTabItem> Add(char16_t name, TabLayoutKind kind = Normal, double width = 100) {
        auto tab = Make<AdvancedTabItem>();
        tab->SetHeader(std::u16string(1, name));
        tab->SetContent(Make<platform::TextBox>());
        tab->SetCanClose(true);
        tab->SetLayoutKind(kind);
        tab->SetWidth(width);
        tabs->Items().Add(tab);
        host.RunUntilIdle();
        return tab;
    }
    void Add(int count) {
        // The cast matters: 'a' + i is an int, and without it the call would choose this same
        // overload again.
        for (int i = 0; i < count; ++i) Add(static_cast<char16_t>('a' + i));
    }
    static std::string NameOf(const Ref<AdvancedTabItem>& tab) {
        // Only the first letter of a header that is text is read, and it has to fit in a char.
        return std::string(1, static_cast<char>(tab->Header().As<std::u16string>()[0]));
    }
    /// A star follows the selected one.
    std::string Order() const {
        std::string text;
        for (int i = 0; i < tabs->Items().Count(); ++i) {
            auto tab = tabs->GetTabItem(i);
            text += NameOf(tab) + (tab->IsSelected() ? "*" : "");
        }
        return text;
    }
    /// From the middle of a tab, along the strip.
    void Drag(int index, double distance) {
        // The centre is taken again after the press, since selecting a tab may scroll the strip.
        // The pointer then moves in ten equal steps and stays down, so that a caller can cancel,
        // leave the strip or let go.
        host.MovePointer(host.CenterOf(*tabs->GetTabItem(index)));
        host.PressPointer();
        auto start = host.CenterOf(*tabs->GetTabItem(index));
        for (int step = 1; step <= 10; ++step) host.MovePointer({start.x + distance * step / 10, start.y});
    }

    // Fields are made in the order in which they stand. The comma operator registers the types
    // first, then come the host and the scope of its view, and the control is made last, when
    // those are in place. Keep this order.
    const int types = (RegisterTypes(), 0);
    platform::HeadlessHost host{{600, 200}};
    platform::ViewContext::Scope scope{host.View()};
    Ref<AdvancedTabControl> tabs = Make<AdvancedTabControl>();
};

TEST_F(TabControl, SelectsTheNeighbourOfATabThatHasGone) {
    Add(5);
    EXPECT_EQ(Order(), "a*bcde");
    struct Case {
        int selected;
        int removed;
        const char* order;
    };
    // Each case goes on from the one before. Removing c selects d, which moves into its place.
    // Removing e, the last, selects d before it. Removing b, which is not selected, leaves a
    // alone, and an empty control has no selection.
    for (auto [selected, removed, order] : {Case{2, 2, "abd*e"}, {3, 3, "abd*"}, {0, 1, "a*d"}, {0, 0, "d*"}, {0, 0, ""}}) {
        tabs->SetSelectedItem(tabs->Items()[selected]);
        tabs->Items().RemoveAt(removed);
        EXPECT_EQ(Order(), order);
        auto tab = tabs->SelectedTabItem();
        // The content must follow the selection, down to an empty value when no tab is left.
        EXPECT_EQ(tabs->SelectedContent(), tab ? tab->Content() : Value());
    }
    Add(2);
    auto chosen = Make<AdvancedTabItem>();
    chosen->SetHeader(std::u16string(u"c"));
    // A tab that is already selected when it is added takes the selection from a.
    chosen->SetIsSelected(true);
    tabs->Items().Add(chosen);
    EXPECT_EQ(Order(), "abc*") << "as it was made";
}

TEST_F(TabControl, ShrinksLongTabsFirstAndNoneTooFar) {
    struct Case {
        double room;
        int selected;
        std::vector<double> widths;
    };
    auto a = Add(u'a', Normal, 200);
    auto b = Add(u'b', Normal, 100);
    auto c = Add(u'c', Normal, 60);
    tabs->SetMinTabExtent(50);
    // The tabs want 360. In a room of 300 the longest gives up all 60 and becomes 140, and in 310
    // it gives up 50. In 120 both a and b stop at the minimum of 50, while c, which is selected,
    // keeps its 60.
    for (const auto& [room, selected, widths] : {Case{400, 0, {200, 100, 60}},
                                                 {300, 2, {140, 100, 60}},
                                                 {300, 1, {140, 100, 60}},
                                                 {400 - 90, 0, {150, 100, 60}},  // the selected one needs more than half
                                                 {120, 2, {50, 50, 60}}}) {
        host.Resize({room, 200});
        tabs->SetSelectedItem(tabs->Items()[selected]);
        host.RunUntilIdle();
        // The extra parentheses keep the commas inside the braces from splitting the argument of
        // the macro.
        EXPECT_EQ((std::vector{a->Place().extent, b->Place().extent, c->Place().extent}), widths) << room;
    }
    // What cannot be shown is scrolled, and the selected tab is there.
    EXPECT_TRUE(tabs->IsOverflowed());
    // The tabs take 50 + 50 + 60 = 160 in a room of 120, so showing the last one moves the strip
    // by 40.
    EXPECT_EQ(tabs->ScrollOffset(), -40);
}

TEST_F(TabControl, KnowsWhetherAllTabsHaveRoom) {
    tabs->SetTabOverflowBehavior(TabOverflowBehavior::ShrinkWithMenu);
    host.Resize({250, 200});
    Add(3);
    for (auto side : {Side::Top, Side::Left, Side::Bottom}) {
        tabs->SetTabStripPlacement(side);
        host.RunUntilIdle();
        // At the top and bottom three tabs of 100 need 300 and have 250, which counts as overflow
        // even though they may shrink to 30. At the left the strip runs along the height of 200,
        // where they fit.
        EXPECT_EQ(tabs->IsOverflowed(), side != Side::Left);
    }
}

TEST_F(TabControl, LeavesNoGapWhenThereIsMoreRoom) {
    tabs->SetTabOverflowBehavior(TabOverflowBehavior::ScrollWithMenu);
    tabs->SetWidth(300);
    Add(5);
    tabs->SetSelectedItem(tabs->Items()[4]);
    host.RunUntilIdle();
    // Five tabs of 100 in a width of 300 hide at least 200, and the offset is larger still because
    // the strip has less than the full width for its tabs.
    EXPECT_LT(tabs->ScrollOffset(), -200);
    tabs->SetWidth(600);
    // All 500 now fit in 600. An offset kept from before would leave empty room behind the last
    // tab.
    host.RunUntilIdle();
    EXPECT_EQ(tabs->ScrollOffset(), 0);
}

TEST_F(TabControl, ScrollsWithinItsTabs) {
    tabs->SetTabOverflowBehavior(TabOverflowBehavior::ScrollWithMenu);
    Add(10);
    auto panel = std::static_pointer_cast<AdvancedTabPanel>(tabs->TabPanel());
    double viewport = panel->GetViewportExtent();
    ASSERT_GT(viewport, 500);
    // Offsets are zero or negative. The furthest one puts the end of the 1000 of tabs at the end
    // of the viewport.
    double last = viewport - 1000;
    auto offset = [&] {
        host.RunUntilIdle();
        return tabs->ScrollOffset();
    };
    EXPECT_FALSE(tabs->ScrollBackwardCommand()->CanExecute());
    tabs->ScrollForwardCommand()->Execute();
    // A command scrolls by nine tenths of the viewport, so a part of what was seen stays in view.
    // A second such step would go past the end and is held at the last offset, after which the
    // command is disabled.
    EXPECT_EQ(offset(), -0.9 * viewport);
    tabs->ScrollForwardCommand()->Execute();
    EXPECT_EQ(offset(), last);
    EXPECT_FALSE(tabs->ScrollForwardCommand()->CanExecute());
    // The wheel goes to what is under the pointer, so it has to be over the strip.
    host.MovePointer({50, 16});
    struct Turn {
        int delta;
        double distance;
    };
    // A full turn of 120 moves by 50. A small turn of 30 counts as a whole one, and 250 counts as
    // two. Starting from the far end, these moves stay clear of both limits, so none of them is
    // cut short.
    for (auto [delta, distance] : {Turn{120, 50}, {30, 50}, {250, 100}, {-120, -50}}) {
        double before = tabs->ScrollOffset();
        host.Wheel(delta);
        EXPECT_EQ(offset(), before + distance) << delta;
    }
    tabs->SetSelectedItem(tabs->Items()[9]);
    EXPECT_EQ(offset(), last);
    tabs->SetSelectedItem(tabs->Items()[0]);
    EXPECT_EQ(offset(), 0);
    tabs->SetSelectedItem(tabs->Items()[9]);
    while (tabs->Items().Count() > 3) tabs->Items().RemoveAt(0);
    EXPECT_EQ(offset(), 0) << "now there is room for all";
}

TEST_F(TabControl, ObeysKeys) {
    Add(u'a', Pinned);
    Add(u'b');
    Add(u'c')->SetVisibility(platform::Visibility::Collapsed);
    Add(u'd');
    // Keys are sent to the focused element, so the control sees them only while focus is within
    // it.
    tabs->FocusSelectedContent();
    struct Case {
        Key key;
        Modifiers modifiers;
        const char* order;
    };
    auto control = Modifiers::Control;
    // Tab passes over c, which is collapsed, and wraps at both ends. Numbers count the visible
    // tabs that are not pinned, so 1 is b and 2 is d. With Menu they count the pinned ones, so 1
    // is a. With Shift, or with a number that has no tab, the selection stays.
    for (auto [key, modifiers, order] : {Case{Key::Tab, control, "ab*cd"},
                                         {Key::Tab, control, "abcd*"},
                                         {Key::Tab, control, "a*bcd"},
                                         {Key::Tab, control | Modifiers::Shift, "abcd*"},
                                         {Key::Number1, control, "ab*cd"},
                                         {Key::Number2, control, "abcd*"},
                                         {Key::Number1, control | Modifiers::Menu, "a*bcd"},
                                         {Key::Number1, control | Modifiers::Shift, "a*bcd"},
                                         {Key::Number9, control, "a*bcd"}}) {
        host.PressKey(key, modifiers);
        host.RunUntilIdle();
        EXPECT_EQ(Order(), order);
        // Each switch must carry the focus along, or the next key would no longer reach the
        // control.
        EXPECT_TRUE(tabs->IsKeyboardFocusWithin());
    }
}

TEST_F(TabControl, ListsItsTabsInAMenu) {
    Add(3);
    Ref<platform::MenuFlyout> menu;
    auto opening = tabs->MenuOpening().Subscribe([&](auto&, auto& arguments) {
        // The event also comes for the menu of a single tab, and then it names that tab. Just the
        // menu of the whole strip is kept here.
        if (!arguments.tabItem) menu = arguments.menu;
    });
    tabs->SetTabOverflowBehavior(TabOverflowBehavior::Menu);
    host.RunUntilIdle();
    auto button = platform::VisualTreeHelper::GetDescendant<platform::Button>(
        *tabs, [](const platform::Button& each) { return each.Name() == u"PART_MenuButton"; });
    host.Click(*button);
    ASSERT_TRUE(menu && menu->IsOpen());
    ASSERT_EQ(menu->Items().Count(), 3);
    // The names of the entries count from 1, so the entry at index 1 is called 2.
    EXPECT_EQ(menu->Items()[1]->Name(), u"SelectItem2MenuItem");
    std::static_pointer_cast<platform::MenuFlyoutItem>(menu->Items()[1])->Invoke();
    host.RunUntilIdle();
    EXPECT_EQ(Order(), "ab*c");
    // A tab has no menu of its own, unless somebody brings one.
    menu->Hide();
    menu = nullptr;
    tabs->NotifyTabMenuRequested(tabs->GetTabItem(0), Point());
    EXPECT_FALSE(menu);
}

TEST_F(TabControl, ClosesATabOnAMiddleClickIfItMay) {
    using enum platform::PointerUpdateKind;
    Add(3);
    auto clickMiddle = [&](int index) {
        host.MovePointer(host.CenterOf(*tabs->GetTabItem(index)));
        host.PressPointer(MiddleButtonPressed);
        host.ReleasePointer(MiddleButtonReleased);
        return Order();
    };
    EXPECT_EQ(clickMiddle(1), "a*c");
    tabs->SetCanTabsCloseOnMiddleClick(false);
    // When a middle click may not close, it selects the tab like another press. When closing is
    // allowed but a handler cancels it, as below, the tab stays and the selection does not move.
    EXPECT_EQ(clickMiddle(1), "ac*");
    tabs->SetCanTabsCloseOnMiddleClick(true);
    auto closing = tabs->TabClosing().Subscribe([](auto&, auto& arguments) { arguments.cancel = true; });
    EXPECT_EQ(clickMiddle(0), "ac*");
}

// --- Dragging

TEST_F(TabControl, MovesADraggedTabAmongItsOwnKind) {
    // Items of other kinds stand between them.
    struct Case {
        const char* start;  // capitals are pinned, digits previews
        int index;
        double distance;
        const char* end;
    };
    // A tab trades places with tabs of its own kind, and the others keep their index. In aBCd the
    // pinned C goes before B but not before a. A drag of 70 takes a past the middle of b, which is
    // 100 wide, and a drag of 500 ends at the last place.
    for (auto [start, index, distance, end] : {Case{"abcd", 0, 8, "a*bcd"},  // not far enough
                                               {"abcd", 0, 70, "ba*cd"},
                                               {"abcd", 0, 500, "bcda*"},
                                               {"abcd", 2, -230, "c*abd"},
                                               {"aBCd", 2, -150, "aC*Bd"},
                                               {"Abc", 0, 200, "A*bc"},
                                               {"abCD", 2, 130, "abDC*"},
                                               {"a12", 2, -120, "a2*1"}}) {
        tabs->Items().Clear();
        for (char name : std::string(start)) Add(name, isupper(name) ? Pinned : isdigit(name) ? Preview : Normal);
        int reordered = 0;
        auto told = tabs->TabDragReordered().Subscribe([&](auto&, auto&) { ++reordered; });
        Drag(index, distance);
        host.ReleasePointer();
        host.RunUntilIdle();
        EXPECT_EQ(Order(), end) << start << " " << distance;
        // Compares a count with a truth value, so it asks for exactly one event or none. A drag
        // beyond 10 is reported even for the lone pinned A, whose order stays the same.
        EXPECT_EQ(reordered, std::abs(distance) > 10);
        host.Advance(std::chrono::seconds(1));
    }
}

TEST_F(TabControl, LeavesEverythingWhenADragIsCancelled) {
    Add(3);
    Drag(0, 180);
    // Escape ends the drag while the button is still down. The release that follows must not apply
    // the new order.
    host.PressKey(Key::Escape);
    host.ReleasePointer();
    EXPECT_EQ(Order(), "a*bc");
    // Clearing the value drops what the fixture set and leaves the default, under which a drag
    // does nothing but select the tab.
    tabs->ClearValue(AdvancedTabControl::CanTabsDragProperty());
    Drag(0, 180);
    host.ReleasePointer();
    EXPECT_EQ(Order(), "a*bc") << "nobody has allowed it";
}

TEST_F(TabControl, OffersATabThatLeavesTheStrip) {
    Add(2);
    int offers = 0;
    bool isTaken = false;
    bool takes = false;
    // Cancelling means that the handler takes the tab over. The control then ends its own drag and
    // runs the action it was given.
    auto leaving = tabs->TabDragLeaving().Subscribe([&](auto&, auto& arguments) {
        ++offers;
        arguments.cancel = takes;
        arguments.postCancelAction = [&] { isTaken = true; };
    });
    Drag(0, 110);
    EXPECT_EQ(offers, 0);
    // The strip lies at the top, so a height of 120 is outside and 16 is inside. Going back in and
    // out again with the same press makes no new offer.
    host.MovePointer({150, 120});
    host.MovePointer({150, 16});
    host.MovePointer({150, 120});
    EXPECT_EQ(offers, 1) << "once for each press";
    host.ReleasePointer();
    EXPECT_EQ(Order(), "ba*") << "nobody took it";

    takes = true;
    host.Advance(std::chrono::seconds(1));
    Drag(0, 110);
    host.MovePointer({150, 120});
    // The action has run before the button is let go, and the order returns to the one before the
    // drag, with b first and still selected.
    EXPECT_TRUE(isTaken);
    host.ReleasePointer();
    EXPECT_EQ(Order(), "b*a");
    // A tab that is alone has no places to change.
    tabs->Items().RemoveAt(0);
    host.Advance(std::chrono::seconds(1));
    // With one tab a drag of 20 along the strip is enough for an offer, the third in this test.
    Drag(0, 20);
    EXPECT_EQ(offers, 3);
    host.ReleasePointer();
}

TEST_F(TabControl, ShowsTheTextsOfAList) {
    using List = base::ObservableCollection<std::u16string>;
    auto list = Make<List>(std::vector<std::u16string>{u"a", u"b", u"a"});
    // The tabs made for the texts have no width of their own, so the minimum gives each one 100.
    tabs->SetMinTabExtent(100);
    tabs->SetItemsSource(list);
    host.RunUntilIdle();
    auto order = [&] {
        host.RunUntilIdle();
        return Order();
    };
    EXPECT_EQ(order(), "a*ba");
    host.Click(*tabs->GetTabItem(2));
    // The selection belongs to a position and not to a value, or the first a would be chosen
    // instead. It follows its item when others are inserted or when it is moved, and after a
    // removal it passes to the item that moves into its place.
    EXPECT_EQ(order(), "aba*") << "one of two that are equal";
    list->Insert(0, u"c");
    EXPECT_EQ(order(), "caba*");
    list->Move(3, 1);
    EXPECT_EQ(order(), "ca*ab");
    list->RemoveAt(1);
    EXPECT_EQ(order(), "ca*b");
    list->RemoveAt(1);
    EXPECT_EQ(order(), "cb*");

    list->Add(u"b");
    Ref<platform::MenuFlyout> menu;
    auto opening = tabs->MenuOpening().Subscribe([&](auto&, auto& arguments) { menu = arguments.menu; });
    tabs->OpenMenu();
    auto last = std::static_pointer_cast<platform::MenuFlyoutItem>(menu->Items()[2]);
    EXPECT_EQ(last->Text(), u"b");
    // The list is now c, b, b. The third entry has to select the second b, though both have the
    // same text.
    last->Invoke();
    EXPECT_EQ(order(), "cbb*");
}

// Data that is not text. A template can show its name once the property has been described to the
// binding.
class Recipe : public Object {
    CLASS(Recipe, Object)
public:
    std::u16string Name() const { return u"Pancakes"; }
};

/// Whether a tab bears a title or data with a template, it shows one text, and is called by it.
TEST_F(TabControl, ShowsWhichTabsAreDisabled) {
    Add(1);
    host.RunUntilIdle();
    auto text = platform::VisualTreeHelper::GetDescendant<platform::TextBlock>(*tabs->GetTabItem(0));
    auto usual = text->Foreground();
    for (bool isEnabled : {false, true}) {
        tabs->GetTabItem(0)->SetIsEnabled(isEnabled);
        host.RunUntilIdle();
        // The colour has to differ from the usual one while the tab is disabled, and come back
        // when it is enabled.
        EXPECT_EQ(text->Foreground() == usual, isEnabled);
    }
}

TEST_F(TabControl, CallsATabByWhatItShows) {
    // The description comes before the markup is shown, because the binding looks up Name through
    // it.
    base::Describe<Recipe>(u"tests").Property(u"Name", &Recipe::Name);
    Add(1);
    // These tabs have headers of their own, so a data context they inherit must not show up in
    // them.
    tabs->SetDataContext(Make<Recipe>());
    auto ofData = platform::Markup::Build<AdvancedTabControl>(R"(
        <d:AdvancedTabControl xmlns="platform" xmlns:d="docking"><d:AdvancedTabControl.ItemContainerStyle>
            <Style TargetType="d:AdvancedTabItem"><Setter Property="HeaderTemplate">
                <DataTemplate><TextBlock Text="{Binding Name}"/></DataTemplate>
            </Setter></Style>
        </d:AdvancedTabControl.ItemContainerStyle></d:AdvancedTabControl>)");
    ofData->SetItemsSource(Make<base::ObservableCollection<Ref<Recipe>>>(std::vector{Make<Recipe>()}));
    for (const auto& [shown, name] : {std::pair(tabs, u"a"), {ofData, u"Pancakes"}}) {
        host.SetContent(shown);
        host.RunUntilIdle();
        auto tab = shown->GetTabItem(0);
        std::u16string texts;
        // Joins every text in the tab, so a second one, such as a type name beside the template,
        // would make the comparison fail.
        for (const auto& block : platform::VisualTreeHelper::GetAllDescendants<platform::TextBlock>(*tab))
            texts += block->Text();
        EXPECT_EQ(texts, name);
        EXPECT_EQ(tab->GetOrCreateAutomationPeer()->GetName(), name);
        // The handler checks the entry while the menu opens, so the third place that names the tab
        // agrees with the other two.
        auto opening = shown->MenuOpening().Subscribe([&](auto&, auto& arguments) {
            EXPECT_EQ(base::As<platform::MenuFlyoutItem>(arguments.menu->Items()[0])->Text(), name);
        });
        shown->OpenMenu();
    }
}

TEST_F(TabControl, ReordersTheListThatItFollows) {
    auto list = Make<base::ObservableCollection<std::u16string>>(std::vector<std::u16string>{u"a", u"b", u"c"});
    tabs->SetMinTabExtent(100);
    tabs->SetItemsSource(list);
    host.RunUntilIdle();
    Drag(2, -250);
    host.ReleasePointer();
    // Dragging changes the list itself and not just the tabs, and closing a tab removes its item
    // from the list.
    EXPECT_EQ((*list)[0], u"c");
    EXPECT_EQ(tabs->SelectedItem(), Value(std::u16string(u"c")));
    tabs->GetTabItem(1)->Close();
    EXPECT_EQ(list->Count(), 2);

    // One that can only be read keeps its order, and its items.
    tabs->SetItemsSource(Make<base::ReadOnlyObservableCollection<std::u16string>>(list));
    host.RunUntilIdle();
    host.Advance(std::chrono::seconds(1));
    Drag(1, -150);
    host.ReleasePointer();
    tabs->GetTabItem(1)->Close();
    EXPECT_EQ(list->Count(), 2);
    EXPECT_EQ((*list)[0], u"c");
}

// --- Looks of a tab

TEST_F(TabControl, HighlightsTabsAndShowsTheirButtons) {
    using enum TabHighlightKind;
    auto a = Add(u'a');
    auto b = Add(u'b');
    tabs->SetIsActive(true);
    EXPECT_EQ(a->HighlightKind(), ActiveSelected);
    EXPECT_TRUE(a->IsCloseButtonVisible());
    tabs->SetIsActive(false);
    // A selected tab is told apart by whether the control is active. One that is not selected has
    // no highlight and no close button until the pointer is over it.
    EXPECT_EQ(a->HighlightKind(), InactiveSelected);
    EXPECT_EQ(b->HighlightKind(), None);
    EXPECT_FALSE(b->IsCloseButtonVisible());
    host.MovePointer(host.CenterOf(*b));
    EXPECT_EQ(b->HighlightKind(), PointerOver);
    EXPECT_TRUE(b->IsCloseButtonVisible());
    b->SetLayoutKind(TabLayoutKind::Preview);
    EXPECT_EQ(b->HighlightKind(), PreviewPointerOver);
    EXPECT_TRUE(b->IsToggleLayoutKindButtonVisible());
    b->ToggleLayoutKind();
    EXPECT_EQ(b->LayoutKind(), Normal) << "a preview stays open, and is not pinned";
    EXPECT_FALSE(b->HasToggleLayoutKindButton());
    // The second toggle goes from normal to pinned. The pointer then leaves the strip, which hides
    // the close button but not the pin.
    b->ToggleLayoutKind();
    host.MovePointer({300, 150});
    EXPECT_TRUE(b->IsToggleLayoutKindButtonVisible()) << "a pin is always there";
    EXPECT_FALSE(b->IsCloseButtonVisible());
}

TEST_F(TabControl, ShowsAnyHeader) {
    auto picture = Make<platform::Button>();
    auto a = Add(u'a');
    a->SetHeader(picture);
    auto b = Add(u'b');
    b->SetHeaderTemplate(Make<platform::DataTemplate>([] { return Make<platform::Button>(); }));
    host.RunUntilIdle();
    EXPECT_TRUE(picture->View());
    // The button made by the template has no name, so it is known by its data context, which is
    // the header of the tab.
    auto isTemplate = [&](const platform::Button& button) { return button.DataContext() == b->Header(); };
    EXPECT_TRUE(platform::VisualTreeHelper::GetDescendant<platform::Button>(*b, isTemplate));
}

TEST_F(TabControl, DrawsALineInTheColourOfItsState) {
    Add(2);
    tabs->SetHighlightThickness({0, 0, 0, 3});
    const Color red = Color::FromRgb(0xFF0000);
    const Color blue = Color::FromRgb(0x0000FF);
    tabs->SetHighlightBrushActive(Make<platform::SolidColorBrush>(red));
    tabs->SetHighlightBrushInactive(Make<platform::SolidColorBrush>(blue));
    for (bool isActive : {true, false}) {
        tabs->SetIsActive(isActive);
        host.RunUntilIdle();
        // The tabs end at 200, so the point at 500 lies beyond them, where the line still runs.
        // Two up from the lower edge is inside its thickness of 3.
        EXPECT_EQ(host.Picture().PixelAt(500, static_cast<int>(tabs->TabPanel()->ActualHeight()) - 2),
                  isActive ? red : blue);
    }
    // The point lies on the line below b, and the press has to reach the tab underneath.
    host.MovePointer({150, tabs->TabPanel()->ActualHeight() - 2});
    host.PressPointer();
    EXPECT_EQ(Order(), "ab*") << "it covers nothing";
}

TEST_F(TabControl, SlidesTabsToTheirPlaces) {
    Add(3);
    tabs->SetIsLayoutAnimationEnabled(true);
    tabs->Items().RemoveAt(0);
    // A single turn and not a run until idle, so that the slide has begun but not moved on.
    host.RunTurn();
    auto c = tabs->GetTabItem(1);
    // Measured through the transform, which includes the slide, whereas the place in the layout is
    // already the final one.
    auto left = [&] { return c->TransformToVisual(tabs.get()).Transform({0, 0}).x; };
    EXPECT_EQ(left(), 200);
    host.Advance(std::chrono::milliseconds(100));
    // After 100 ms the tab is on its way from 200 to 100, and after 300 ms in all it has arrived.
    EXPECT_GT(left(), 100);
    EXPECT_LT(left(), 200);
    host.Advance(std::chrono::milliseconds(200));
    EXPECT_EQ(left(), 100);
}

}  // namespace
}  // namespace veltramond::docking
