/*
 * Shows item lists in a small headless window and checks that rows, selection, focus and scrolling
 * agree with the items behind them. Changes enter through a list's own items or through an
 * observable source that it follows; containers are then made, prepared, moved or cleared, and the
 * tests read them back through the visual tree. Several tests change the source while a change is
 * still being told, or while a row is being prepared, and expect the rows to end up matching it.
 * The selection tests follow indexes and events through such changes, and the last ones cover the
 * drop-down of a combo box. Rows are read after a layout, since that is when their texts are sure
 * to be in place.
 */
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/scroll_viewer.h"
#include "veltramond/platform/elements/border.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/text_block.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/data_template.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using Texts = base::ObservableCollection<std::u16string>;

// The items are the texts "0" to count - 1, so a row can still be recognised by its digit after
// moves and insertions. A count of 0 gives an empty collection.
Ref<Texts> Numbered(int count) {
    std::vector<std::u16string> items;
    for (int i = 0; i < count; ++i) items.push_back(base::TypeOf<int>().FormatMember(i));
    return Make<Texts>(std::move(items));
}

// Takes the first text block below the container and gives an empty text if there is none, so a
// row without one leaves a gap in a comparison instead of a null access.
std::u16string TextOf(const UIElement& container) {
    auto text = VisualTreeHelper::GetDescendant<TextBlock>(container);
    return text ? text->Text() : u"";
}

/// Writes down what it is asked to do.
class LoggingItemsControl : public ItemsControl {
    CLASS(LoggingItemsControl, ItemsControl)
public:
    std::u16string log;

protected:
    void PrepareContainerForItemOverride(UIElement& container, const Value& item) override {
        EXPECT_TRUE(container.VisualParent()) << "it stands in the panel already";
        ItemsControl::PrepareContainerForItemOverride(container, item);
        // Written after the base class has done its part, so the log shows finished preparations,
        // in their order relative to the change that is told afterwards.
        log += u"prepare ";
    }
    void ClearContainerForItemOverride(UIElement& container, const Value& item) override {
        ItemsControl::ClearContainerForItemOverride(container, item);
        log += u"clear ";
    }
    void OnItemsChanged(const ItemsChange& change) override {
        // The action's numeric value is the index into this array, so the names must stand in the
        // order of the enumeration.
        constexpr const char16_t* Names[] = {u"add", u"remove", u"replace", u"move", u"reset"};
        // The larger index is logged, so that one number serves additions and removals alike. A
        // move from 0 to 2 would appear as move2.
        log += std::u16string(Names[static_cast<int>(change.action)]) +
               base::TypeOf<int>().FormatMember(std::max(change.newStartingIndex, change.oldStartingIndex)) + u" ";
    }
};

class Lists : public testing::Test {
protected:
    Lists() { RegisterTypes(); }

    HeadlessHost host{{400, 300}};
    // Declared after the host because it is made from the host's view; members are destroyed in
    // reverse order, so it ends before that view does.
    ViewContext::Scope window{host.View()};
};

TEST_F(Lists, MakePutInPrepareThenTell) {
    auto list = Make<LoggingItemsControl>();
    list->Items().Add(u"a");
    EXPECT_EQ(list->ContainerFromIndex(0), nullptr) << "there is no panel yet";
    host.SetContent(list);
    auto heard = list->ItemsChanged().Subscribe([&](auto&, auto&) { list->log += u"event "; });

    // Drops what was logged when the list was first shown, so that the next comparison holds the
    // insertion alone.
    list->log.clear();
    list->Items().Insert(0, u"b");
    // The container is ready before the control itself hears of the change, and subscribers come
    // last. A handler can therefore look up the new row at once.
    EXPECT_EQ(list->log, u"prepare add0 event ");
    host.RunUntilIdle();
    EXPECT_EQ(TextOf(*list->ContainerFromIndex(0)), u"b");
    EXPECT_EQ(list->ContainerFromItem(u"a"), list->ContainerFromIndex(1));
    EXPECT_EQ(ItemsControl::ItemsControlFromItemContainer(*list->ContainerFromIndex(1)), list.get());

    list->log.clear();
    auto own = Make<TextBlock>();
    // An element needs no wrapper and becomes its own container, which the next line checks by
    // identity.
    list->Items().Set(1, own);
    EXPECT_EQ(list->ContainerFromIndex(1), own);
    list->Items().RemoveAt(1);
    list->Items().Insert(0, own);
    // The replacement clears the old container before it prepares the new one, and both come
    // before the event. Removing the element clears it too, which is what lets the same element be
    // inserted again at 0.
    EXPECT_EQ(list->log, u"clear prepare replace1 event clear remove1 event prepare add0 event ");
}

TEST_F(Lists, FollowTheirSourceAndRefuseOtherItems) {
    auto list = Make<ItemsControl>();
    host.SetContent(list);
    auto source = Numbered(3);
    list->SetItemsSource(source);
    // The source goes from 012 to 120 by the move, to 1x20 by the insertion and to x20 by the
    // removal.
    source->Move(0, 2);
    source->Insert(1, u"x");
    source->RemoveAt(0);
    EXPECT_EQ(list->Items().Count(), 3);
    std::u16string shown;
    for (int i = 0; i < 3; ++i) {
        list->UpdateLayout();
        shown += TextOf(*list->ContainerFromIndex(i));
    }
    EXPECT_EQ(shown, u"x20");
    // While a source is set, the source decides what the list holds, so changing the list's own
    // items throws.
    EXPECT_THROW(list->Items().Add(u"y"), base::InvalidOperationException);
    list->SetItemsSource(nullptr);
    list->Items().Add(u"y");
    // One item, not four: letting go of the source leaves none of its items behind.
    EXPECT_EQ(list->Items().Count(), 1);
}

/// What each item shows, in the order of the panel.
std::u16string Shown(ItemsControl& list) {
    list.UpdateLayout();
    std::u16string shown;
    // Reads the panel's children and not the items, so a row that is stale, missing or out of
    // order shows up in the text.
    for (const auto& row : list.ItemsPanelRoot()->Children()) shown += TextOf(*row);
    return shown;
}

// A second change is made while the first is still being told, so a control can hear of a state
// that the source has already left. What counts is the end: two list boxes and a plain control
// must each show exactly what the source holds.
TEST_F(Lists, EndWithTheListHoweverItsListenersChangeIt) {
    struct Case {
        const char* name;
        std::function<void(Texts&)> first, second;
    };
    // Starting from 012, the cases end as p01, as q, as nothing and as 1r0. In the first, for
    // instance, the insertion gives p012 and index 3 is then the 2.
    const Case cases[] = {
        {"add, then remove", [](auto& list) { list.Insert(0, u"p"); }, [](auto& list) { list.RemoveAt(3); }},
        {"remove all, then add", [](auto& list) { list.Clear(); }, [](auto& list) { list.Add(u"q"); }},
        {"add, then remove all", [](auto& list) { list.Add(u"p"); }, [](auto& list) { list.Clear(); }},
        {"move, then replace", [](auto& list) { list.Move(0, 2); }, [](auto& list) { list.Set(1, u"r"); }},
    };
    for (const auto& [name, first, second] : cases) {
        for (bool isListening : {false, true}) {  // to the list itself, or to another control that follows it
            SCOPED_TRACE(std::string(name) + (isListening ? ", by a control" : ", by a listener"));
            auto source = Numbered(3);
            auto early = Make<ListBox>(), late = Make<ListBox>();
            auto plain = Make<ItemsControl>();
            auto panel = Make<StackPanel>();
            bool hasChanged = false;
            auto change = [&] {
                // The second change raises the same event again. The exchange lets it happen once,
                // otherwise the handler would call itself without end.
                if (!std::exchange(hasChanged, true)) second(*source);
            };
            Subscription listener;
            // Subscribed before the controls take the source, so the second change can come before
            // they have heard of the first.
            if (!isListening) listener = source->CollectionChanged().Subscribe([&](auto&, auto&) { change(); });
            for (const Ref<ItemsControl>& list : {Ref<ItemsControl>(early), Ref<ItemsControl>(late), plain}) {
                list->SetItemsSource(source);
                panel->Children().Add(list);
            }
            host.SetContent(panel);
            // Subscribed only after the lists are shown, because showing them can raise the event
            // as well and would use up the one second change too early. At this point the early
            // list knows of the first change while others may not.
            if (isListening) listener = early->ItemsChanged().Subscribe([&](auto&, auto&) { change(); });
            first(*source);
            std::u16string expected;
            // Taken from the source after both changes, so the expectation holds for each case
            // without being written out.
            for (const auto& item : *source) expected += item;
            for (ItemsControl* list : std::initializer_list<ItemsControl*>{early.get(), late.get(), plain.get()}) {
                EXPECT_EQ(Shown(*list), expected);
            }
        }
    }
}

TEST_F(Lists, KeepTheContainerAndTheSelectionOfAMovedItem) {
    auto list = Make<ListBox>();
    auto source = Numbered(4);
    list->SetItemsSource(source);
    host.SetContent(list);
    list->SetSelectedIndex(0);
    auto container = list->ContainerFromIndex(0);
    container->Focus(FocusState::Programmatic);
    // 0123 becomes 1203. The row must be moved, not removed and made anew, since a new container
    // would lose both the focus and its identity.
    source->Move(0, 2);
    EXPECT_EQ(list->ContainerFromIndex(2), container);
    EXPECT_EQ(list->SelectedIndex(), 2);
    EXPECT_NE(container->FocusState(), FocusState::Unfocused);
    EXPECT_EQ(Shown(*list), u"1203");
}

/// Its first row becomes real while it is prepared.
class LazyListBox : public ListBox {
    CLASS(LazyListBox, ListBox)
public:
    Ref<Texts> source = Make<Texts>(std::vector<std::u16string>{u"placeholder"});

protected:
    void PrepareContainerForItemOverride(UIElement& container, const Value& item) override {
        // Replaces the item from within its own preparation. A call that this sets off already
        // finds "real" in the row and skips the line, so it cannot repeat itself.
        if ((*source)[0] == u"placeholder") source->Set(0, u"real");
        ListBox::PrepareContainerForItemOverride(container, item);
    }
};

TEST_F(Lists, ShowTheRealItemThatReplacesAPlaceholder) {
    auto list = Make<LazyListBox>();
    list->SetItemsSource(list->source);
    host.SetContent(list);
    EXPECT_EQ(Shown(*list), u"real");
    // The outer preparation goes on after the replacement, and its older item must not end up as
    // the row's data.
    EXPECT_EQ(list->ContainerFromIndex(0)->GetValue(FrameworkElement::DataContextProperty()), Value(u"real"));
}

TEST_F(Lists, GiveContainersTheirElementsAsData) {
    auto list = Make<ListBox>();
    auto plain = Make<ItemsControl>();
    auto panel = Make<StackPanel>();
    panel->Children().Add(list);
    panel->Children().Add(plain);
    auto addText = [](ItemsControl& to) {
        auto text = Make<TextBlock>();
        // A binding without a path shows the data context itself, so the text tells which data the
        // element has inherited.
        text->SetBinding(TextBlock::TextProperty(), Make<Binding>(Binding::Settings{}));
        to.Items().Add(text);
        return text;
    };
    auto inList = addText(*list), inPlain = addText(*plain);
    panel->SetDataContext(u"around");
    host.SetContent(panel);
    // The list box wraps the text block in a container and gives the container that text block as
    // its data. If the text block simply inherited this, it would be bound to itself; it has to
    // see the data around the list instead, also when that changes later.
    EXPECT_EQ(list->ContainerFromIndex(0)->GetValue(FrameworkElement::DataContextProperty()), Value(inList));
    for (const auto& text : {inList, inPlain}) EXPECT_EQ(text->Text(), u"around") << "nobody is his own data";
    panel->SetDataContext(u"changed");
    for (const auto& text : {inList, inPlain}) EXPECT_EQ(text->Text(), u"changed");
}

TEST_F(Lists, TellOfContainersThatComeAllAtOnce) {
    auto list = Make<ItemsControl>();
    list->Items().Add(u"a");
    int resets = 0;
    auto changed = list->ItemsChanged().Subscribe([&](auto&, const auto& change) {
        // Checked inside the handler: when the event arrives, the containers must already be
        // there.
        EXPECT_TRUE(list->ContainerFromIndex(0));
        resets += change.action == base::CollectionChange::Reset;
    });
    host.SetContent(list);
    EXPECT_EQ(resets, 1);
    // A new template makes the rows anew, and that is told once more as a reset.
    list->SetItemTemplate(Make<DataTemplate>([] { return Make<TextBlock>(); }));
    EXPECT_EQ(resets, 2);
}

TEST_F(Lists, GiveEachItemItsTemplateAndItsDataContext) {
    auto list = As<ItemsControl>(Markup::Build(R"(
        <ItemsControl xmlns="platform">
            <ItemsControl.ItemTemplate>
                <DataTemplate><Border Margin="1"><TextBlock Text="{Binding}"/></Border></DataTemplate>
            </ItemsControl.ItemTemplate>
        </ItemsControl>)"));
    host.SetContent(list);
    // Added after the list is shown, so this row goes through the path for single additions and
    // not through the first filling.
    list->Items().Add(u"Ada");
    host.RunUntilIdle();
    EXPECT_EQ(list->ContainerFromIndex(0)->GetValue(FrameworkElement::DataContextProperty()), Value(u"Ada"));
    EXPECT_TRUE(VisualTreeHelper::GetDescendant<Border>(*list->ContainerFromIndex(0)));
    EXPECT_EQ(TextOf(*list->ContainerFromIndex(0)), u"Ada");
}

TEST_F(Lists, ShowTheOthersWhenOneItemFails) {
    auto list = Make<ItemsControl>();
    auto items = Numbered(4);
    list->SetItemsSource(items);
    bool hasFailed = false;
    list->SetItemTemplate(Make<DataTemplate>([&]() -> Ref<UIElement> {
        // Throws for the first row alone, so three of the four rows have a text block.
        if (!std::exchange(hasFailed, true)) throw base::InvalidOperationException(u"broken");
        return Make<TextBlock>(u"item");
    }));
    host.SetContent(list);
    EXPECT_EQ(VisualTreeHelper::GetAllDescendants<TextBlock>(*list).size(), 3u);

    // Arms the failure again for the next use of the template. The removal must succeed even so,
    // and of four children three remain, among them the one that failed at first.
    hasFailed = false;
    items->RemoveAt(3);
    EXPECT_EQ(list->ItemsPanelRoot()->Children().Count(), 3) << "one whose template fails without an item leaves, too";
}

TEST_F(Lists, HaveContainersForTheRowsInViewOnly) {
    auto list = Make<ListBox>();
    list->SetItemsSource(Numbered(100'000));
    host.SetContent(list);
    auto viewer = VisualTreeHelper::GetDescendant<ScrollViewer>(*list);
    // The viewer counts in rows, so its viewport height is the number of rows that fit, here cut
    // down to whole ones.
    int rows = static_cast<int>(viewer->ViewportHeight());
    EXPECT_GT(rows, 5);
    // Allows fewer than three containers beyond the visible rows, although the list has 100,000
    // items.
    EXPECT_LT(list->ItemsPanelRoot()->Children().Count(), rows + 3);
    EXPECT_EQ(viewer->ExtentHeight(), 100'000) << "rows, not pixels";

    list->ContainerFromIndex(1)->Focus(FocusState::Programmatic);
    auto focused = list->ContainerFromIndex(1);
    list->ScrollIntoView(50'000);
    list->UpdateLayout();
    // The list scrolls no further than needed, which makes the wanted row the last one in view.
    // With 10 rows the offset would be 49,991, showing 49,991 to 50,000.
    EXPECT_EQ(viewer->VerticalOffset(), 50'001 - rows);
    EXPECT_TRUE(list->ContainerFromIndex(50'000));
    // A focused row is kept although it is far out of view; its neighbour at 2, without the focus,
    // has lost its container.
    EXPECT_EQ(list->ContainerFromIndex(1), focused) << "it holds the focus";
    EXPECT_EQ(list->ContainerFromIndex(2), nullptr);

    // An offset beyond the end is cut to the last one that still fills the viewport.
    viewer->ChangeView(std::nullopt, 1e9);
    list->UpdateLayout();
    EXPECT_EQ(viewer->VerticalOffset(), 100'000 - rows);
    EXPECT_TRUE(list->ContainerFromIndex(99'999));
}

TEST_F(Lists, ScrollToRowsThatWereAddedLater) {
    auto list = Make<ListBox>();
    auto items = Numbered(100);
    list->SetItemsSource(items);
    host.SetContent(list);
    auto viewer = VisualTreeHelper::GetDescendant<ScrollViewer>(*list);
    double before = viewer->ScrollableHeight();
    for (int i = 0; i < 10; ++i) items->Add(u"later");
    host.RunUntilIdle();
    // Each added row lengthens the scroll range by one unit, so ten rows give exactly ten more.
    EXPECT_EQ(viewer->ScrollableHeight(), before + 10);
}

TEST_F(Lists, TellOfASelectionInsideTheSet) {
    auto list = Make<ListBox>();
    host.SetContent(list);
    std::vector<std::pair<size_t, size_t>> told;
    auto changed = list->SelectionChanged().Subscribe([&](auto&, const SelectionChangedEventArgs& change) {
        told.push_back({change.addedItems.size(), change.removedItems.size()});
    });
    list->SetSelectedItem(u"2");  // before there are any items
    auto source = Numbered(4);
    // The wish to select "2" was kept until an item matched it, and it is told only now: one
    // added, none removed.
    list->SetItemsSource(source);
    EXPECT_EQ(list->SelectedIndex(), 2);
    list->SetSelectedIndex(1);
    EXPECT_EQ(list->SelectedItem(), Value(u"1"));
    EXPECT_EQ(told, (std::vector<std::pair<size_t, size_t>>{{1, 0}, {1, 1}}));

    told.clear();
    // The selected "1" slides from index 1 to 2. The index changes, but since the item is the
    // same, no event is raised.
    source->Insert(0, u"new");
    EXPECT_EQ(list->SelectedIndex(), 2) << "the item is still selected";
    EXPECT_TRUE(told.empty());
    // Takes away the selected item itself, which leaves index -1 and an event with nothing added
    // and one removed.
    source->RemoveAt(2);
    EXPECT_EQ(list->SelectedIndex(), -1);
    EXPECT_EQ(list->SelectedItem(), Value());
    EXPECT_EQ(told, (std::vector<std::pair<size_t, size_t>>{{0, 1}}));

    list->UpdateLayout();
    As<ListBoxItem>(list->ContainerFromIndex(1))->SetIsSelected(true);
    EXPECT_EQ(list->SelectedIndex(), 1);
}

TEST_F(Lists, SelectRangesWithControlAndShift) {
    auto list = Make<ListBox>();
    list->SetSelectionMode(SelectionMode::Extended);
    list->SetItemsSource(Numbered(8));
    host.SetContent(list);
    auto click = [&](int index, VirtualKey modifier = VirtualKey::None) {
        // The modifier is held down around the click as a key of its own, and let go afterwards so
        // that it does not affect the next step.
        if (modifier != VirtualKey::None) host.KeyDown(modifier);
        host.Click(*list->ContainerFromIndex(index));
        if (modifier != VirtualKey::None) host.KeyUp(modifier);
        return list->SelectedIndexes();
    };
    EXPECT_EQ(click(2), (std::vector{2}));
    EXPECT_EQ(click(4, VirtualKey::LeftShift), (std::vector{2, 3, 4}));
    // Control takes 3 out of the selection and also makes it the new start for ranges. That is why
    // the following click on 1 with Shift gives 1 to 3, and not a range from 2.
    EXPECT_EQ(click(3, VirtualKey::LeftControl), (std::vector{2, 4}));
    EXPECT_EQ(click(1, VirtualKey::LeftShift), (std::vector{1, 2, 3}));
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(list->SelectedIndexes(), (std::vector{2}));
    // The range runs from 2, where the arrow key went, to 7, which makes six items.
    host.PressKey(VirtualKey::End, VirtualKeyModifiers::Shift);
    EXPECT_EQ(list->SelectedItems().Count(), 6);
    list->SelectedItems().Remove(u"7");
    EXPECT_EQ(list->SelectedIndexes(), (std::vector{2, 3, 4, 5, 6}));
}

TEST_F(Lists, BeginARangeAtTheItemThatWasClicked) {
    auto list = Make<ListBox>();
    list->SetSelectionMode(SelectionMode::Extended);
    auto items = Numbered(8);
    list->SetItemsSource(items);
    host.SetContent(list);
    host.Click(*list->ContainerFromIndex(2));
    items->Insert(0, u"new");
    host.RunUntilIdle();
    // Shift stays down for all three clicks below, so none of them can set a new starting point.
    host.KeyDown(VirtualKey::LeftShift);
    host.Click(*list->ContainerFromIndex(5));
    // The click was on index 2, but the insertion pushed that item to 3, and the range begins
    // there.
    EXPECT_EQ(list->SelectedIndexes(), (std::vector{3, 4, 5}));
    // Or at what has come in its place.
    items->Set(3, u"another");
    host.Click(*list->ContainerFromIndex(4));
    EXPECT_EQ(list->SelectedIndexes(), (std::vector{3, 4}));
    // With its item gone, the range begins at whatever now stands at index 3, so a click on 5
    // selects 3 to 5.
    items->RemoveAt(3);
    host.RunUntilIdle();
    host.Click(*list->ContainerFromIndex(5));
    host.KeyUp(VirtualKey::LeftShift);
    EXPECT_EQ(list->SelectedIndexes(), (std::vector{3, 4, 5}));
}

TEST_F(Lists, PassOverItemsThatNobodyCanChoose) {
    auto fill = [](auto& list, auto make) {
        for (int i = 0; i < 6; ++i) {
            auto item = make();
            item->SetContent(std::u16string(1, static_cast<char16_t>(u'0' + i)));
            // Items 0, 2 and 5 are disabled and 3 is collapsed, which leaves 1 and 4 to choose
            // from.
            item->SetIsEnabled(i != 0 && i != 2 && i != 5);
            if (i == 3) item->SetVisibility(Visibility::Collapsed);
            list->Items().Add(item);
        }
    };
    struct Case {
        VirtualKey key;
        int expected;
    };
    // Starting at 1, Down skips to 4 and then stays, since 5 is disabled and there is no wrapping.
    // Up goes back to 1 and stays there, and End and Home stop at 4 and 1 instead of the disabled
    // ends.
    constexpr Case Cases[] = {{VirtualKey::Down, 4}, {VirtualKey::Down, 4}, {VirtualKey::Up, 1},
                              {VirtualKey::Up, 1},   {VirtualKey::End, 4},  {VirtualKey::Home, 1}};
    auto list = Make<ListBox>();
    fill(list, [] { return Make<ListBoxItem>(); });
    host.SetContent(list);
    host.Click(*list->ContainerFromIndex(1));
    for (const auto& [key, expected] : Cases) {
        host.PressKey(key);
        EXPECT_EQ(list->SelectedIndex(), expected);
    }

    auto box = Make<ComboBox>();
    fill(box, [] { return Make<ComboBoxItem>(); });
    box->SetSelectedIndex(1);
    host.SetContent(box);
    box->Focus(FocusState::Keyboard);
    // The closed box follows the same steps, changing its selection without opening.
    for (const auto& [key, expected] : Cases) {
        host.PressKey(key);
        EXPECT_EQ(box->SelectedIndex(), expected);
    }
    host.PressKey(VirtualKey::F4);
    host.PressKey(VirtualKey::Down);
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(box->SelectedIndex(), 4);
}

TEST_F(Lists, KeepTheFocusWhenItsRowGoes) {
    auto list = Make<ListBox>();
    auto items = Numbered(3);
    list->SetItemsSource(items);
    auto page = Make<StackPanel>();
    page->Children().Add(list);
    host.SetContent(page);
    host.Click(*list->ContainerFromIndex(2));
    // The focused last row disappears. The focus passes to the row now at 1, which is why Up then
    // selects 0.
    items->RemoveAt(2);
    host.PressKey(VirtualKey::Up);
    EXPECT_EQ(list->SelectedIndex(), 0);
    items->Add(u"new");
    host.SetActive(false);
    items->RemoveAt(2);
    EXPECT_FALSE(host.View().Focus().FocusedElement()) << "nobody takes it in a window that has none";
    host.SetActive(true);
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(list->SelectedIndex(), 1);
    host.SetActive(false);
    // Now the focused row goes while the window is inactive. Its place in the list must be
    // remembered, or the End key would reach nobody once the window is active again.
    items->RemoveAt(1);
    items->Add(u"last");
    host.SetActive(true);
    host.PressKey(VirtualKey::End);
    EXPECT_EQ(list->SelectedItem(), Value(u"last")) << "the keys still go to the list";

    auto box = Make<ComboBox>();
    box->SetItemsSource(items);
    host.SetContent(box);
    host.Click(*box);
    // No row is left to hold the focus, yet the open list must still receive the Escape that
    // closes it.
    items->Clear();
    EXPECT_TRUE(box->IsDropDownOpen());
    host.PressKey(VirtualKey::Escape);
    EXPECT_FALSE(box->IsDropDownOpen());
}

TEST_F(Lists, AreOneStopOfTheTabKey) {
    auto panel = Make<StackPanel>();
    auto list = Make<ListBox>();
    list->SetItemsSource(Numbered(5));
    list->SetSelectedIndex(2);
    auto before = Make<ComboBox>();
    auto behind = Make<ComboBox>();
    panel->Children().Add(before);
    panel->Children().Add(list);
    panel->Children().Add(behind);
    host.SetContent(panel);
    before->Focus(FocusState::Programmatic);
    host.PressKey(VirtualKey::Tab);
    // Tab enters at the selected row instead of the first, and the next Tab leaves the list
    // altogether instead of moving on to row 3.
    EXPECT_EQ(list->ContainerFromIndex(2)->FocusState(), FocusState::Keyboard);
    host.PressKey(VirtualKey::Tab);
    EXPECT_EQ(behind->FocusState(), FocusState::Keyboard);
}

TEST_F(Lists, DropDownAndReturnTheFocus) {
    auto box = Make<ComboBox>();
    box->SetItemsSource(Numbered(30));
    box->SetSelectedIndex(3);
    auto panel = Make<StackPanel>();
    panel->Children().Add(box);
    host.SetContent(panel);
    std::vector<VirtualKey> passed;
    // The panel stands above the box, so it hears just the keys that the box has not used up.
    auto keyDown = panel->KeyDown().Subscribe([&](auto&, auto& key) { passed.push_back(key.Key()); });

    host.Click(*box);
    EXPECT_TRUE(box->IsDropDownOpen());
    EXPECT_TRUE(box->ContainerFromIndex(3)->FocusState() != FocusState::Unfocused);
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(box->ContainerFromIndex(4)->FocusState(), FocusState::Keyboard) << "or it has no ring";
    host.PressKey(VirtualKey::Escape);
    // Down moved only the focus inside the open list. Escape drops that move, and the selection
    // stays where it was.
    EXPECT_EQ(box->SelectedIndex(), 3);
    EXPECT_FALSE(box->IsDropDownOpen());
    EXPECT_TRUE(box->FocusState() != FocusState::Unfocused);

    host.PressKey(VirtualKey::Space);
    using enum VirtualKey;
    // From row 3 the paging and sideways keys cancel out, Down goes to 4, and Enter takes that row
    // and closes the list.
    for (auto key : {PageDown, Right, PageUp, Left, Down, Enter}) host.PressKey(key);
    EXPECT_EQ(box->SelectedIndex(), 4);
    EXPECT_FALSE(box->IsDropDownOpen());
    EXPECT_TRUE(passed.empty());
    host.PressKey(VirtualKey::Escape);
    host.PressKey(VirtualKey::Enter);
    EXPECT_EQ(passed, (std::vector{VirtualKey::Escape, VirtualKey::Enter})) << "closed, it has no use for them";
}

TEST_F(Lists, DropDownInsideTheWindowWhereverTheirBoxGoes) {
    auto box = Make<ComboBox>();
    box->SetItemsSource(Numbered(5));
    box->SetVerticalAlignment(VerticalAlignment::Top);
    host.SetContent(box);
    host.Click(*box);
    auto list = host.View().OpenPopups().back()->Child();
    auto window = host.Window().Bounds();
    // The box moves while its list is open: first at the top, then 40 units above the lower edge,
    // where a list below it would stick out, then back up.
    for (double top : {0.0, window.height - 40, 20.0}) {
        box->SetMargin({0, top, 0, 0});
        host.RunUntilIdle();
        auto place = list->TransformToVisual(nullptr).TransformBounds(Rect({}, list->RenderSize()));
        EXPECT_TRUE(place.Top() >= 0 && place.Bottom() <= window.height) << top << ": " << place.Top();
    }
}

}  // namespace
}  // namespace veltramond::platform
