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
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>
#include <random>

namespace veltramond::platform {
namespace {

using Names = base::ObservableCollection<std::u16string>;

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
    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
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
                return record->SetCount(Pick(90));
            case 6:
                return record->SetIsOn(Pick(2) == 1);
            default:
                std::swap(record, other);
                page->SetDataContext(record);
        }
    }
    void LeaveAll() {
        for (int i = 0; i < 3; ++i) host.PressKey(VirtualKey::Escape);
        EXPECT_TRUE(host.View().OpenPopups().empty());
        Find<Button>(u"Outside")->Focus(FocusState::Programmatic);
    }
    void Compare() {
        auto& all = *record->All();
        auto place = std::ranges::find(all, record->Chosen(), [](const auto& name) { return Value(name); });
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
        record->SetChosen(PickName());
        EXPECT_EQ(Find<ListBox>(u"Reader")->SelectedItem(), record->Chosen());
    }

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
        for (int i = Pick(6); i >= 0; --i) Pick(2) ? UseSomething() : ChangeSomething();
        LeaveAll();
        Compare();
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomUse, testing::Values(1u, 2u, 3u));

}  // namespace
}  // namespace veltramond::platform
