/*
 * Drives bound controls with random clicks, keys and model changes, and checks after each round
 * that controls and model agree. RandomUse shows one of two records on a page with several kinds
 * of controls; TwoWindows shows one club in two windows, where names are edited in several places.
 * A round runs a few random steps, closes popups, moves the focus to a button so that pending
 * input is written back, and only then compares. All choices come from a generator seeded by the
 * test parameter, so adding or reordering a Pick call changes everything that follows it.
 */
#include "veltramond/base/notify.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/headless_host.h"

#include <array>
#include <gtest/gtest.h>
#include <map>
#include <random>

namespace veltramond::platform {
namespace {

using Names = base::ObservableCollection<std::u16string>;

// All has no setter: the list object stays the same and changes in place. Chosen is a Value, so it
// can be null or hold a name that is not in the list.
class Record : public base::ObservableObject {
    CLASS(Record, base::ObservableObject)
public:
    Ref<Names> All() const { return all; }
    Value Chosen() const { return chosen; }
    void SetChosen(Value value) { SetProperty(chosen, std::move(value), u"Chosen"); }
    int Count() const { return count; }
    void SetCount(int value) { SetProperty(count, value, u"Count"); }
    bool IsOn() const { return isOn; }
    void SetIsOn(bool value) { SetProperty(isOn, value, u"IsOn"); }

private:
    Ref<Names> all = Make<Names>(std::vector<std::u16string>{u"a", u"b", u"c", u"d"});
    Value chosen = u"a";
    int count = 5;
    bool isOn = true;
};

// Number and Bar share Count, so a change in one has to show in the other. Box hands its choice
// over when it loses the focus. Check can be clicked into a third state for which the bool IsOn
// has no value, yet both must agree in the end.
constexpr auto Page = R"(
<StackPanel xmlns="platform" xmlns:x="markup">
    <ListBox x:Name="List" Height="120" ItemsSource="{Binding All}" SelectedItem="{Binding Chosen, Mode=TwoWay}"/>
    <ListBox x:Name="Reader" Height="120" ItemsSource="{Binding All}" SelectedItem="{Binding Chosen}"/>
    <ComboBox x:Name="Box" ItemsSource="{Binding All}"
              SelectedValue="{Binding Chosen, Mode=TwoWay, UpdateSourceTrigger=LostFocus}"/>
    <CheckBox x:Name="Check" IsThreeState="True" IsChecked="{Binding IsOn, Mode=TwoWay}"/>
    <TextBox x:Name="Number" Text="{Binding Count, Mode=TwoWay}"/>
    <ScrollBar x:Name="Bar" Orientation="Horizontal" Maximum="100" SmallChange="1" Value="{Binding Count, Mode=TwoWay}"/>
    <Button x:Name="Outside"/>
</StackPanel>)";

/// Somebody clicks and types anywhere while the data change by themselves.
class RandomUse : public testing::TestWithParam<unsigned> {
protected:
    // The fixture is built anew for each seed, so the description is repeated and has to bear
    // that. It comes before the data context is set, when the paths start to look up these names.
    RandomUse() {
        base::Describe<Record>(u"tests")
            .Property(u"All", &Record::All)
            .Property(u"Chosen", &Record::Chosen, &Record::SetChosen)
            .Property(u"Count", &Record::Count, &Record::SetCount)
            .Property(u"IsOn", &Record::IsOn, &Record::SetIsOn);
        page = Markup::Build<StackPanel>(Page);
        page->SetDataContext(record);
        host.SetContent(page);
    }

    template <class T>
    Ref<T> Find(std::u16string_view name) {
        return Markup::FindName<T>(*page, name);
    }
    // Gives 0 to count - 1. The count must not be zero, as it is the divisor; ChangeSomething
    // keeps at least one name in the list for that reason.
    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    // Draws from a to g, while a record starts with a to d, so both known and unknown names turn
    // up.
    std::u16string PickName() { return std::u16string(1, static_cast<char16_t>(u'a' + Pick(7))); }

    void UseSomething() {
        constexpr VirtualKey Keys[] = {VirtualKey::Up,    VirtualKey::Down, VirtualKey::Home, VirtualKey::End,
                                       VirtualKey::Enter, VirtualKey::Tab,  VirtualKey::Back, VirtualKey::F4};
        switch (Pick(3)) {
            case 0:
                return host.Click({static_cast<double>(Pick(500)), static_cast<double>(Pick(420))});
            case 1:
                return host.PressKey(Keys[Pick(8)]);
            default:
                return host.Type(Pick(2) ? PickName() : std::u16string(1, static_cast<char16_t>(u'0' + Pick(10))));
        }
    }
    void ChangeSomething() {
        auto& all = *record->All();
        int place = Pick(all.Count());
        auto name = PickName();
        // Names stay distinct, because Compare works out the expected index from the first match.
        // A second equal name could be the selected one and still have another index.
        bool isNew = std::ranges::find(all, name) == all.end();
        switch (Pick(8)) {
            case 0:
                return isNew ? all.Insert(place, name) : void();
            case 1:
                return isNew ? all.Set(place, name) : void();
            case 2:
                return all.Count() > 1 ? all.RemoveAt(place) : void();
            case 3:
                return all.Move(place, Pick(all.Count()));
            case 4:
                return record->SetChosen(name);
            case 5:
                // Gives at most 89, so a count above the scroll bar's maximum can only come from
                // typing. That is what the std::min in Compare allows for: a Count of 250 is
                // expected to show as 100 in the bar.
                return record->SetCount(Pick(90));
            case 6:
                return record->SetIsOn(Pick(2) == 1);
            default:
                // The record that leaves the page keeps its state and may come back later. Input
                // still pending in a control must not end up in the wrong one.
                std::swap(record, other);
                page->SetDataContext(record);
        }
    }
    void LeaveAll() {
        for (int i = 0; i < 3; ++i) host.PressKey(VirtualKey::Escape);
        EXPECT_TRUE(host.View().OpenPopups().empty());
        // Taking the focus away makes the box and the combo box write back what they still hold.
        // Without this, Compare would find a record that lags behind its controls.
        Find<Button>(u"Outside")->Focus(FocusState::Programmatic);
    }
    void Compare() {
        auto& all = *record->All();
        auto place = std::ranges::find(all, record->Chosen(), [](const auto& name) { return Value(name); });
        // A null or unknown choice gives -1. The controls are still expected to report the chosen
        // value as their item, though no row is selected.
        int index = place == all.end() ? -1 : static_cast<int>(place - all.begin());
        EXPECT_EQ(Find<ListBox>(u"List")->SelectedItem(), record->Chosen());
        EXPECT_EQ(Find<ListBox>(u"List")->SelectedIndex(), index);
        EXPECT_EQ(Find<ComboBox>(u"Box")->SelectedValue(), record->Chosen());
        EXPECT_EQ(Find<ComboBox>(u"Box")->SelectedIndex(), index);
        EXPECT_EQ(Find<CheckBox>(u"Check")->IsChecked(), record->IsOn());
        EXPECT_EQ(Find<TextBox>(u"Number")->Text(), base::TypeOf<int>().FormatMember(record->Count()));
        EXPECT_EQ(Find<ScrollBar>(u"Bar")->Value(), std::min(100, record->Count()));
        // Used or not, it shows the next choice.
        record->SetChosen(Value());
        // The reader is bound one-way, so clicks in it may have left it with another item than the
        // record. It is therefore checked after a fresh choice, and going through null makes that
        // a change even if the same name is drawn. The record enters the next round with this
        // name.
        record->SetChosen(PickName());
        EXPECT_EQ(Find<ListBox>(u"Reader")->SelectedItem(), record->Chosen());
    }

    // The host comes first because the scope needs its view. Members are destroyed in reverse
    // order, so the page and the records go before the scope and the host.
    HeadlessHost host{{500, 600}};
    ViewContext::Scope window{host.View()};
    std::mt19937 random{GetParam()};
    Ref<Record> record = Make<Record>();
    Ref<Record> other = Make<Record>();
    Ref<StackPanel> page;
};

TEST_P(RandomUse, LeavesTheControlsWithWhatTheModelSays) {
    auto failed = Application::Current().UnhandledException().Subscribe(
        [](auto&, const UnhandledExceptionEventArgs& failure) { ADD_FAILURE() << base::ToUtf8(failure.Message()); });
    for (int round = 0; round < 300 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        // Pick(6) gives 0 to 5 and the loop includes zero, so a round has one to six steps.
        for (int i = Pick(6); i >= 0; --i) Pick(2) ? UseSomething() : ChangeSomething();
        LeaveAll();
        Compare();
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomUse, testing::Values(1u, 2u, 3u));

class Person : public base::ObservableObject {
    CLASS(Person, base::ObservableObject)
public:
    std::u16string Name() const { return name; }
    void SetName(std::u16string value) { SetProperty(name, std::move(value), u"Name"); }

private:
    std::u16string name = u"somebody";
};

class Club : public base::ObservableObject {
    CLASS(Club, base::ObservableObject)
public:
    using People = base::ObservableCollection<Ref<Person>>;
    Ref<People> Members() const { return members; }
    Ref<Person> Current() const { return current; }
    void SetCurrent(Ref<Person> value) { SetProperty(current, std::move(value), u"Current"); }

private:
    Ref<People> members = Make<People>();
    Ref<Person> current;
};

// A name can be edited in its row of the list and in the box below, whose own data context is the
// current person. Both windows have both places.
constexpr auto ClubPage = R"(
<StackPanel xmlns="platform" xmlns:x="markup">
    <ListBox x:Name="List" Height="160" ItemsSource="{Binding Members}" SelectedItem="{Binding Current, Mode=TwoWay}">
        <ListBox.ItemTemplate><DataTemplate><TextBox Width="90" Text="{Binding Name, Mode=TwoWay}"/></DataTemplate></ListBox.ItemTemplate>
    </ListBox>
    <ComboBox x:Name="Choice" ItemsSource="{Binding Members}" DisplayMemberPath="Name"
              SelectedItem="{Binding Current, Mode=TwoWay}"/>
    <TextBox x:Name="Name" DataContext="{Binding Current}" Text="{Binding Name, Mode=TwoWay}"/>
    <Button x:Name="Outside"/>
</StackPanel>)";

/// Two windows show the same people, who come, go and take other names while somebody types.
class TwoWindows : public testing::TestWithParam<unsigned> {
protected:
    struct Shown {
        HeadlessHost host{{300, 300}};
        Ref<StackPanel> page = Markup::Build<StackPanel>(ClubPage);
    };

    // The pages are already built when this body runs, as they are initialised with the member
    // `windows`. The descriptions are needed from the moment the club becomes the data context.
    TwoWindows() {
        base::Describe<Person>(u"tests").Property(u"Name", &Person::Name, &Person::SetName);
        base::Describe<Club>(u"tests")
            .Property(u"Members", &Club::Members)
            .Property(u"Current", &Club::Current, &Club::SetCurrent);
        for (int i = 0; i < 5; ++i) club->Members()->Add(NewPerson());
        for (auto& shown : windows) {
            shown.page->SetDataContext(club);
            shown.host.SetContent(shown.page);
        }
    }

    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    Ref<Person> NewPerson() {
        auto person = Make<Person>();
        // The handler keeps a plain pointer, since a reference held by the person's own event
        // would keep the person alive for good. `all` holds everybody, even those who leave the
        // club, so the pointers used as keys in `meant` stay valid and no address is used twice.
        renamed.push_back(person->PropertyChanged().Subscribe(
            [this, person = person.get()](auto&, auto&) { meant[person] = person->Name(); }));
        all.push_back(person);
        return person;
    }
    void Use(HeadlessHost& host) {
        constexpr VirtualKey Keys[] = {VirtualKey::Up,  VirtualKey::Down, VirtualKey::End, VirtualKey::Enter,
                                       VirtualKey::Tab, VirtualKey::Back, VirtualKey::F4,  VirtualKey::Escape};
        int what = Pick(4);
        if (what == 0) return host.Click({static_cast<double>(Pick(300)), static_cast<double>(Pick(240))});
        what == 1 ? host.PressKey(Keys[Pick(8)]) : host.Type(std::u16string(1, static_cast<char16_t>(u'a' + Pick(26))));
        // Notes the text of the focused box at once as the name that is meant, before the binding
        // has to write it back. This holds for keys as well as letters, since Back changes the
        // text too. Without a focused box that shows a person, nothing is noted.
        auto box = As<TextBox>(host.View().Focus().FocusedElement());
        auto person = box ? As<Person>(box->DataContext().Object()) : nullptr;
        if (person) meant[person.get()] = box->Text();
    }
    void Change() {
        auto& members = *club->Members();
        int place = Pick(members.Count());
        switch (Pick(6)) {
            case 0:
                return members.Insert(place, NewPerson());
            case 1:
                return members.Set(place, NewPerson());
            case 2:
                // At least two members remain, so Pick gets a count above zero the next time.
                return members.Count() > 2 ? members.RemoveAt(place) : void();
            case 3:
                return members.Move(place, Pick(members.Count()));
            case 4:
                return club->SetCurrent(members[place]);
            default:
                // Three equal capitals, while typed letters are small, so a wrong name shows where
                // its parts came from.
                return members[place]->SetName(std::u16string(3, static_cast<char16_t>(u'A' + Pick(26))));
        }
    }
    void Compare(Shown& shown) {
        auto list = Markup::FindName<ListBox>(*shown.page, u"List");
        EXPECT_EQ(list->SelectedItem().Object(), club->Current());
        EXPECT_EQ(Markup::FindName<ComboBox>(*shown.page, u"Choice")->SelectedItem().Object(), club->Current());
        for (int i = 0; i < list->Items().Count(); ++i) {
            auto row = list->ContainerFromIndex(i);
            // A row out of sight may have no container. The model's name then stands on both sides
            // and the check passes, so only rows that exist are really tested.
            auto name = row ? VisualTreeHelper::GetDescendant<TextBox>(*row)->Text() : (*club->Members())[i]->Name();
            EXPECT_EQ(name, (*club->Members())[i]->Name());
        }
        if (!club->Current()) return;
        EXPECT_EQ(Markup::FindName<TextBox>(*shown.page, u"Name")->Text(), club->Current()->Name());
    }

    std::mt19937 random{GetParam()};
    std::map<Person*, std::u16string> meant;  // by the last one who typed or changed a name
    std::vector<Ref<Person>> all;
    // Declared after `meant` and `all`, so the subscriptions end before the map their handlers
    // write to and the people they watch are gone.
    std::vector<Subscription> renamed;
    Ref<Club> club = Make<Club>();
    std::array<Shown, 2> windows;
};

TEST_P(TwoWindows, ShowOneModelThatHoldsWhatWasTyped) {
    for (int round = 0; round < 200 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        for (int i = Pick(8); i >= 0; --i) {
            auto& host = windows[Pick(2)].host;
            ViewContext::Scope window(host.View());
            // A model change, made in about one step of three, falls while this window is
            // inactive. The window is then active again for the input that follows.
            host.SetActive(false);
            if (Pick(3) == 0) Change();
            host.SetActive(true);
            Use(host);
            for (auto& shown : windows) shown.host.RunUntilIdle();
        }
        // Both windows give up their focus before anything is compared, because text still pending
        // in the second would change names that the first one shows.
        for (auto& [host, page] : windows) {
            ViewContext::Scope window(host.View());
            for (int i = 0; i < 3; ++i) host.PressKey(VirtualKey::Escape);
            EXPECT_TRUE(host.View().OpenPopups().empty());
            Markup::FindName<Button>(*page, u"Outside")->Focus(FocusState::Programmatic);
        }
        // Covers people who have left the club too: what was typed for them must have reached them
        // all the same.
        for (const auto& [person, name] : meant) EXPECT_EQ(person->Name(), name);
        for (auto& shown : windows) {
            shown.host.RunUntilIdle();
            Compare(shown);
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, TwoWindows, testing::Values(1u, 2u, 3u));

}  // namespace
}  // namespace veltramond::platform
