/*
 * Checks that bound controls do no harm to the model while their tree, their items or their data
 * context change or go away. The danger lies in two-way bindings: a control that loses its items
 * also loses its selection and could write null into an order it no longer shows. The first two
 * tests look for such lost choices, after changes of context and after scrolling. The last one
 * checks the opposite case, that text typed just before a box disappears still reaches its order.
 */
#include "veltramond/base/notify.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/properties/owned_collection.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using Texts = base::ObservableCollection<std::u16string>;

/// What a row of a list shows: a choice out of some, and a title.
class Order : public base::ObservableObject {
    CLASS(Order, base::ObservableObject)
public:
    // The chosen size is the second of two items, so a correct selection has index 1 in every
    // order. It is also the initial Size.
    explicit Order(std::u16string chosen = u"large")
        : sizes(Make<Texts>(std::vector<std::u16string>{u"small", chosen})), size(chosen) {}

    Ref<Texts> Sizes() const { return sizes; }
    Value Size() const { return size; }
    void SetSize(Value value) { SetProperty(size, std::move(value), u"Size"); }
    std::u16string Title() const { return title; }
    void SetTitle(std::u16string value) { SetProperty(title, std::move(value), u"Title"); }
    /// The one that counts, which others may change.
    Ref<Order> Current() const { return current; }
    void SetCurrent(Ref<Order> value) { SetProperty(current, std::move(value), u"Current"); }

private:
    Ref<Texts> sizes;
    Value size;
    std::u16string title = u"before";
    Ref<Order> current;
};

using Orders = base::ObservableCollection<Ref<Order>>;

class BoundTrees : public testing::Test {
protected:
    static void SetUpTestSuite() {
        base::Describe<Order>(u"tests")
            .Property(u"Sizes", &Order::Sizes)
            .Property(u"Size", &Order::Size, &Order::SetSize)
            .Property(u"Title", &Order::Title, &Order::SetTitle)
            .Property(u"Current", &Order::Current, &Order::SetCurrent);
    }

    template <class T>
    static Ref<T> Build(const std::string& markup) {
        // Puts the namespaces right behind the name of the root tag: "<StackPanel>" is cut before
        // the ">" and "<ListBox Height=..." before the space. One of the two must follow the name
        // directly, so "<ComboBox/>" would be cut behind the slash.
        return As<T>(Markup::Build(markup.substr(0, markup.find_first_of(" >")) + " xmlns=\"platform\" xmlns:x=\"markup\"" +
                                   markup.substr(markup.find_first_of(" >"))));
    }

    HeadlessHost host;
};

TEST_F(BoundTrees, LeaveAloneWhatTheyNoLongerShow) {
    const std::string items = " ItemsSource='{Binding Sizes}'", item = " SelectedItem='{Binding Size, Mode=TwoWay}'";
    const std::string currentItems = " ItemsSource='{Binding Current.Sizes}'";
    const std::string currentItem = " SelectedItem='{Binding Current.Size, Mode=TwoWay}'";
    // Each pair is tried in both attribute orders, directly and through Current, because either
    // the items or the selection may be the first to learn of a new context. The result must not
    // depend on which one it is.
    for (const auto& bindings : {items + item, item + items, currentItems + currentItem, currentItem + currentItems}) {
        SCOPED_TRACE(bindings);
        auto panel = Make<StackPanel>();
        auto box = Build<ComboBox>("<ComboBox" + bindings + "/>");
        panel->Children().Add(box);
        host.SetContent(panel);
        std::vector<Ref<Order>> orders;
        for (int i = 0; i < 4; ++i) {
            // The sizes are x, xx, xxx and xxxx, so the choice of one order is missing from the
            // items of the next. A selection carried over by mistake cannot go unnoticed.
            orders.push_back(Make<Order>(std::u16string(i + 1, u'x')));
            orders.back()->SetCurrent(orders.back());
        }
        // The four ways to another order: a first context, a new context, a new Current under the
        // same context, and a context of the box's own. For the direct paths the third step
        // changes nothing.
        const std::function<void()> steps[] = {
            [&] { panel->SetDataContext(orders[0]); },
            [&] { panel->SetDataContext(orders[1]); },
            [&] { orders[1]->SetCurrent(orders[2]); },
            [&] { box->SetDataContext(orders[3]); },
        };
        for (const auto& step : steps) {
            step();
            EXPECT_EQ(box->SelectedIndex(), 1);
        }
        // The box falls back to the panel's context, which then becomes null, returns, and is
        // finally lost as the box leaves the panel. The loop below checks that none of this
        // altered a Size.
        box->ClearValue(FrameworkElement::DataContextProperty());
        panel->SetDataContext(nullptr);
        panel->SetDataContext(orders[0]);
        panel->Children().Clear();
        for (int i = 0; i < 4; ++i) {
            EXPECT_EQ(orders[i]->Size(), Value(std::u16string(i + 1, u'x')));
            // Orders refer to themselves or each other through Current; clearing it breaks the
            // cycles that would keep them alive.
            orders[i]->SetCurrent(nullptr);
        }
    }
}

TEST_F(BoundTrees, LeaveTheItemsOfAListAloneThatScrolls) {
    auto list = Build<ListBox>(R"(<ListBox Height="200"><ListBox.ItemTemplate><DataTemplate>
        <ComboBox ItemsSource="{Binding Sizes}" SelectedItem="{Binding Size, Mode=TwoWay}"/>
        </DataTemplate></ListBox.ItemTemplate></ListBox>)");
    std::vector<Ref<Order>> orders;
    for (int i = 0; i < 200; ++i) orders.push_back(Make<Order>());
    list->SetItemsSource(Make<Orders>(orders));
    host.SetContent(list);
    for (int i = 0; i < 200; i += 10) {
        // Jumps of ten rows bring in new rows while others drop out of view, and running until
        // idle lets each jump take effect before the next.
        list->ScrollIntoView(i);
        host.RunUntilIdle();
    }
    // Counts the orders whose Size became null, which is what a combo box would write if it lost
    // its items before its binding.
    EXPECT_EQ(std::ranges::count(orders, Value(), &Order::Size), 0);
}

TEST_F(BoundTrees, KeepWhatIsTypedWhenTheBoxLeavesWithTheFocus) {
    using Leave = std::function<void(StackPanel&, ContentControl&, ListBox&)>;
    const std::string box = "<TextBox Text='{Binding Title, Mode=TwoWay}'/>";
    struct Case {
        const char* name;
        int place;  // of the box: in the panel, in a template, in a list
        Leave leave;
    };
    const Case cases[] = {
        {"its panel drops it", 0, [](auto& panel, auto&, auto&) { panel.Children().RemoveAt(0); }},
        {"other content is shown", 1, [](auto&, auto& content, auto&) { content.SetContent(Make<Order>()); }},
        {"the list removes its row", 2,
         [](auto&, auto&, ListBox& list) { list.ItemsSource().As<Ref<Orders>>()->RemoveAt(0); }},
        {"the list gets other rows", 2, [](auto&, auto&, auto& list) { list.SetItemsSource(nullptr); }},
    };
    // Everything is built anew for each case, since leaving takes the tree apart.
    for (const auto& [name, place, leave] : cases) {
        SCOPED_TRACE(name);
        auto panel = Build<StackPanel>("<StackPanel>" + box + "</StackPanel>");
        auto content = Build<ContentControl>("<ContentControl><ContentControl.ContentTemplate><DataTemplate>" + box +
                                             "</DataTemplate></ContentControl.ContentTemplate></ContentControl>");
        auto list = Build<ListBox>("<ListBox Height='100'><ListBox.ItemTemplate><DataTemplate>" + box +
                                   "</DataTemplate></ListBox.ItemTemplate></ListBox>");
        auto order = Make<Order>();
        panel->SetDataContext(order);
        content->SetContent(order);
        list->SetItemsSource(Make<Orders>(std::vector{order}));
        panel->Children().Add(content);
        panel->Children().Add(list);
        host.SetContent(panel);

        ViewContext::Scope window(host.View());
        // The order must match Case::place. The row exists only once the host shows the panel, so
        // this comes after SetContent, and the plain pointers are used before anything is removed.
        UIElement* const places[] = {panel->Children()[0].get(), content.get(), list->ContainerFromIndex(0).get()};
        auto focused = FocusManager::FindLastFocusableElement(*places[place]);
        ASSERT_TRUE(focused && focused->Focus(FocusState::Keyboard));
        // The box has the focus, so the text stays in it for now and the title is still "before".
        As<TextBox>(focused)->SetText(u"typed");
        EXPECT_EQ(order->Title(), u"before");
        // No idle run follows, so the text must be written during this very call, and to the old
        // order even when the control already shows something else.
        leave(*panel, *content, *list);
        EXPECT_EQ(order->Title(), u"typed");
        EXPECT_EQ(host.View().Focus().FocusedElement(), nullptr);
    }
}

}  // namespace
}  // namespace veltramond::platform
