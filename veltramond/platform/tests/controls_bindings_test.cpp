/*
 * Checks what passes between controls and the data they are bound to while a user clicks, types
 * and moves the focus. The fixture builds a page from markup, gives it a Settings object as data
 * context and shows it in a HeadlessHost. Input goes in through the host and changes of the data
 * through the setters of Settings, which announce them to the bindings; the tests then compare
 * both ends. A TextBox with the default trigger writes when the focus leaves it, so many tests
 * call Leave before they look at the data.
 */
#include "veltramond/base/notify.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/list_box.h"
#include "veltramond/platform/controls/radio_button.h"
#include "veltramond/platform/controls/scroll_bar.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/visual_tree_helper.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/properties/binding.h"
#include "veltramond/platform/windows/application.h"
#include "veltramond/platform/windows/headless_host.h"
#include "veltramond/platform/windows/popup.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

using Texts = base::ObservableCollection<std::u16string>;

// The data behind the controls. Level and IsWanted stand for a source that refuses: their setters
// drop the value but still raise PropertyChanged, so that a bound control reads 0 or true again.
// SetCount throws below 0 before anything is changed or announced.
class Settings : public base::ObservableObject {
    CLASS(Settings, base::ObservableObject)
public:
    Ref<Texts> Names() const { return names; }
    Value Chosen() const { return chosen; }
    void SetChosen(Value value) { SetProperty(chosen, std::move(value), u"Chosen"); }
    int Count() const { return count; }
    void SetCount(int value) {
        if (value < 0) throw base::ArgumentOutOfRangeException(u"value");
        SetProperty(count, value, u"Count");
    }
    std::optional<int> Limit() const { return limit; }
    void SetLimit(std::optional<int> value) { SetProperty(limit, value, u"Limit"); }
    /// Always 0.
    int Level() const { return 0; }
    void SetLevel(int) { OnPropertyChanged(u"Level"); }
    /// Always true.
    bool IsWanted() const { return true; }
    void SetIsWanted(bool) { OnPropertyChanged(u"IsWanted"); }
    bool IsOn() const { return isOn; }
    void SetIsOn(bool value) { SetProperty(isOn, value, u"IsOn"); }

private:
    Ref<Texts> names = Make<Texts>(std::vector<std::u16string>{u"one", u"two", u"three"});
    Value chosen = u"one";
    int count = 5;
    std::optional<int> limit;
    bool isOn = true;
};

/// Gives the value a name, and tells it again for the button that is checked only.
class IsCount : public Object, public IValueConverter {
    CLASS(IsCount, Object)
public:
    Value Convert(const Value& value, const Type&, const Value& own, std::u16string_view) override {
        return base::TypeOf<int>().FormatMember(value.As<int>()) == own.As<std::u16string>();
    }
    Value ConvertBack(const Value& isChecked, const Type&, const Value& own, std::u16string_view) override {
        // Unset means that nothing is written. When a click on 7 unchecks 6, the latter would
        // otherwise write its own 6 back over the new count.
        return isChecked == Value(true) ? own : DependencyProperty::UnsetValue();
    }
};

class BoundControls : public testing::Test {
protected:
    // Runs once before the first test, as markup finds properties by name and makes t:IsCount
    // through these descriptions.
    static void SetUpTestSuite() {
        base::Describe<Settings>(u"tests")
            .Property(u"Names", &Settings::Names)
            .Property(u"Chosen", &Settings::Chosen, &Settings::SetChosen)
            .Property(u"Count", &Settings::Count, &Settings::SetCount)
            .Property(u"Limit", &Settings::Limit, &Settings::SetLimit)
            .Property(u"Level", &Settings::Level, &Settings::SetLevel)
            .Property(u"IsWanted", &Settings::IsWanted, &Settings::SetIsWanted)
            .Property(u"IsOn", &Settings::IsOn, &Settings::SetIsOn);
        base::Describe<IsCount>(u"tests").Maker();
    }

    // Returns the first of the controls; others in the markup are reached through page. The Button
    // at the end gives the focus a place to go in Leave. A second call replaces the page but keeps
    // settings, with what the test has changed in them.
    template <class T>
    Ref<T> Show(const std::string& controls) {
        page = Markup::Build<StackPanel>("<StackPanel xmlns='platform' xmlns:x='markup' xmlns:t='tests'>" + controls +
                                         "<Button x:Name='Next'/></StackPanel>");
        page->SetDataContext(settings);
        host.SetContent(page);
        return As<T>(page->Children()[0]);
    }
    void Leave() { host.PressKey(VirtualKey::Tab); }

    Ref<Settings> settings = Make<Settings>();
    Ref<StackPanel> page;
    HeadlessHost host;
    // Comes after host because members are initialised in this order and it needs the host's view.
    ViewContext::Scope window{host.View()};
};

TEST_F(BoundControls, KeepAOneWayBindingWhenSomebodyUsesThem) {
    auto list = Show<ListBox>("<ListBox ItemsSource='{Binding Names}' SelectedItem='{Binding Chosen}'/>");
    host.Click(*list->ContainerFromIndex(2));
    EXPECT_EQ(list->SelectedItem(), Value(u"three"));
    EXPECT_EQ(settings->Chosen(), Value(u"one"));
    settings->SetChosen(u"two");
    EXPECT_EQ(list->SelectedIndex(), 1);
    host.Click(*list->ContainerFromIndex(0));
    settings->SetChosen(u"three");
    EXPECT_EQ(list->SelectedIndex(), 2);

    auto box = Show<CheckBox>("<CheckBox IsChecked='{Binding IsOn}'/>");
    host.Click(*box);
    EXPECT_EQ(box->IsChecked(), false);
    // IsOn is still true, since the one-way binding did not write the click. It goes to false and
    // back to announce a change that returns the check mark.
    settings->SetIsOn(false);
    settings->SetIsOn(true);
    EXPECT_EQ(box->IsChecked(), true);

    auto text = Show<TextBox>("<TextBox Text='{Binding Count}'/>");
    text->Focus(FocusState::Keyboard);
    host.Type(u"7");
    Leave();
    EXPECT_EQ(text->Text(), u"7");
    settings->SetCount(8);
    EXPECT_EQ(text->Text(), u"8");
}

TEST_F(BoundControls, WriteNothingThatTheSourceCannotHold) {
    auto list = Show<ListBox>(
        "<ListBox ItemsSource='{Binding Names}' SelectedValuePath='Count' SelectedValue='{Binding Count, Mode=TwoWay}'/>");
    list->ClearValue(ItemsControl::ItemsSourceProperty());
    auto names = settings->Names();
    list->SetItemsSource(Make<base::ObservableCollection<Ref<Texts>>>(std::vector<Ref<Texts>>{names}));
    // The one item is a collection of three texts, whose Count of 3 is its selected value. The
    // empty source that follows leaves no selected value, which an int cannot hold, so Count stays
    // 3.
    settings->SetCount(3);
    EXPECT_EQ(list->SelectedIndex(), 0);
    list->SetItemsSource(Make<Texts>());
    EXPECT_EQ(settings->Count(), 3);

    auto box = Show<CheckBox>("<CheckBox IsThreeState='True' IsChecked='{Binding IsOn, Mode=TwoWay}'/>");
    // The click leads to the third state, which a bool cannot hold. The source keeps true, and the
    // box shows it again when the focus leaves.
    host.Click(*box);
    EXPECT_EQ(box->IsChecked(), std::nullopt);
    EXPECT_TRUE(settings->IsOn());
    Leave();
    EXPECT_EQ(box->IsChecked(), true);

    std::string buttons;
    for (auto* number : {"5", "6", "7"}) {
        buttons +=
            "<RadioButton IsChecked='{Binding Count, Mode=TwoWay, Converter={StaticResource IsCount}, ConverterParameter=" +
            std::string(number) + "}'/>";
    }
    settings->SetCount(6);
    auto group = Show<StackPanel>("<StackPanel><StackPanel.Resources><t:IsCount x:Key='IsCount'/></StackPanel.Resources>" +
                                  buttons + "</StackPanel>");
    // With 6 checked at first, this order makes each click land on an unchecked button: 5, then 7,
    // then 6.
    for (int i : {0, 2, 1}) {
        host.Click(*group->Children()[i]);
        EXPECT_EQ(settings->Count(), 5 + i);
        for (int k = 0; k < 3; ++k) EXPECT_EQ(As<RadioButton>(group->Children()[k])->IsChecked(), i == k);
    }
}

TEST_F(BoundControls, KeepTheirOwnWhereTheSourceRefusesIt) {
    auto bar = Show<ScrollBar>("<ScrollBar Minimum='10' Value='{Binding Level, Mode=TwoWay}'/>");
    EXPECT_EQ(bar->Value(), 10);
    bar->SetValue(20);
    EXPECT_EQ(bar->Value(), 10) << "the nearest to the source's";

    std::string buttons;
    // The twenty buttons share one parent and so exclude each other, while the source tells each
    // of them to be checked. The exchange must come to an end with one checked.
    for (int i = 0; i < 20; ++i) buttons += "<RadioButton IsChecked='{Binding IsWanted, Mode=TwoWay}'/>";
    auto first = Show<RadioButton>(buttons);
    host.Click(*first);
    auto isChecked = [](const Ref<UIElement>& element) {
        auto button = As<RadioButton>(element);
        return button && button->IsChecked() == true;
    };
    EXPECT_EQ(std::ranges::count_if(page->VisualChildren(), isChecked), 1);
}

TEST_F(BoundControls, KeepAValueThatGivesWayForAMoment) {
    auto box = Show<ListBox>("<ListBox ItemsSource='{Binding Names}' SelectedItem='{Binding Chosen, Mode=TwoWay}'/>");
    auto choosing = settings->PropertyChanged().Subscribe([&](auto&, const auto&) {
        // The handler is called again for changes that it causes itself. Once three has moved to
        // the front the second condition stops it; without that, the removal and insertion could
        // repeat.
        if (settings->Chosen() != Value(u"three") || settings->Names()->IndexOf(u"three") == 0) return;
        settings->Names()->RemoveAt(2);  // nothing is chosen then
        settings->Names()->Insert(0, u"three");
        box->SetSelectedItem(u"three");
    });
    box->SetSelectedItem(u"three");
    EXPECT_EQ(box->SelectedItem(), Value(u"three"));
    EXPECT_EQ(settings->Chosen(), Value(u"three"));
}

TEST_F(BoundControls, ShowAChoiceThatIsNotAmongTheItemsAndLeaveItAlone) {
    for (const char* bindings :
         {"SelectedItem='{Binding Chosen, Mode=TwoWay}'", "SelectedValue='{Binding Chosen, Mode=TwoWay}'"}) {
        SCOPED_TRACE(bindings);
        settings->SetChosen(u"nine");
        auto box = Show<ComboBox>("<ComboBox ItemsSource='{Binding Names}' " + std::string(bindings) + "/>");
        EXPECT_EQ(box->SelectedIndex(), -1);
        EXPECT_EQ(box->SelectionBoxItem(), Value(u"nine"));
        settings->SetChosen(u"two");
        EXPECT_EQ(box->SelectedIndex(), 1);
        settings->SetChosen(u"ten");
        EXPECT_EQ(box->SelectedIndex(), -1);
        EXPECT_EQ(box->SelectionBoxItem(), Value(u"ten"));
        // An item added later takes up the waiting value. From then on it is a true selection, so
        // its removal empties the source, unlike a value that was never among the items.
        settings->Names()->Add(u"ten");
        EXPECT_EQ(box->SelectedIndex(), 3);
        EXPECT_EQ(settings->Chosen(), Value(u"ten"));
        settings->Names()->RemoveAt(3);
        EXPECT_EQ(settings->Chosen(), Value());
    }
    auto list = Show<ListBox>("<ListBox ItemsSource='{Binding Names}' SelectedIndex='{Binding Count, Mode=TwoWay}'/>");
    // 5 is beyond the last of three items: nothing is selected, and the source is not overwritten
    // with -1.
    EXPECT_EQ(list->SelectedItem(), Value());
    EXPECT_EQ(settings->Count(), 5);
    host.Click(*list->ContainerFromIndex(1));
    EXPECT_EQ(settings->Count(), 1);
}

TEST_F(BoundControls, SelectTheItemThatReplacesTheSelectedOne) {
    auto list = Show<ListBox>("<ListBox ItemsSource='{Binding Names}' SelectedItem='{Binding Chosen, Mode=TwoWay}'/>");
    settings->Names()->Set(0, u"another");
    EXPECT_EQ(list->SelectedIndex(), 0);
    EXPECT_EQ(settings->Chosen(), Value(u"another"));
    EXPECT_TRUE(As<ListBoxItem>(list->ContainerFromIndex(0))->IsSelected());
}

TEST_F(BoundControls, WriteWhenTheFocusLeavesIfTheyAreAskedTo) {
    auto check = Show<CheckBox>("<CheckBox IsChecked='{Binding IsOn, Mode=TwoWay, UpdateSourceTrigger=LostFocus}'/>");
    host.Click(*check);
    EXPECT_TRUE(settings->IsOn());
    Leave();
    EXPECT_FALSE(settings->IsOn());

    auto box = Show<ComboBox>(
        "<ComboBox ItemsSource='{Binding Names}' "
        "SelectedItem='{Binding Chosen, Mode=TwoWay, UpdateSourceTrigger=LostFocus}'/>");
    box->Focus(FocusState::Keyboard);
    // F4 opens the list, Down goes from one to two and Enter takes it. The focus stays with the
    // box, so the source still has one.
    for (auto key : {VirtualKey::F4, VirtualKey::Down, VirtualKey::Enter}) host.PressKey(key);
    EXPECT_EQ(box->SelectedIndex(), 1);
    EXPECT_EQ(settings->Chosen(), Value(u"one"));
    Leave();
    EXPECT_EQ(settings->Chosen(), Value(u"two"));
    // Nobody is there who could leave.
    box->SetSelectedIndex(2);
    EXPECT_EQ(settings->Chosen(), Value(u"three"));
}

TEST_F(BoundControls, TakeTheSourcesNumberBackForWhatIsNone) {
    for (const char* trigger : {"Default", "PropertyChanged"}) {
        auto box = Show<TextBox>("<TextBox Text='{Binding Count, Mode=TwoWay, UpdateSourceTrigger=" + std::string(trigger) +
                                 "}'/>");
        box->Focus(FocusState::Keyboard);
        host.Type(u"abc");
        // Even with the trigger that writes during typing, text that is no number is left as
        // typed; 5 comes back when the focus goes.
        EXPECT_EQ(box->Text(), u"abc");
        Leave();
        EXPECT_EQ(box->Text(), u"5");
        EXPECT_EQ(settings->Count(), 5);
    }
}

TEST_F(BoundControls, WriteWhatIsTypedToTheDataThatWereShown) {
    auto box = Show<TextBox>("<TextBox Text='{Binding Chosen, Mode=TwoWay}'/>");
    auto former = settings;
    // The page still shows former, for it gets the new settings further down. Changing the data
    // while the box holds unwritten text must write that text to the old data first, and the later
    // Leave must not write it to the new.
    settings = Make<Settings>();
    box->Focus(FocusState::Keyboard);
    host.Type(u"typed");
    page->SetDataContext(settings);
    EXPECT_EQ(former->Chosen(), Value(u"typed"));
    EXPECT_EQ(box->Text(), u"one");
    Leave();
    EXPECT_EQ(settings->Chosen(), Value(u"one"));
}

/// The next data disable or hide the box, maybe before its text follows them.
TEST_F(BoundControls, WriteWhatIsTypedToTheFormerDataAlsoWhenTheNextOnesTakeTheFocus) {
    const std::string text = "Text='{Binding Chosen, Mode=TwoWay}'";
    const std::string isEnabled = "IsEnabled='{Binding IsOn}'";
    // The first two differ in which binding comes first, the third disables a parent. In each case
    // the new data's IsOn of false disables the box while it holds typed text, and that text must
    // not end up in the new data.
    for (const auto& controls : {
             "<TextBox " + text + " " + isEnabled + "/>",
             "<TextBox " + isEnabled + " " + text + "/>",
             "<ContentControl " + isEnabled + "><TextBox " + text + "/></ContentControl>",
         }) {
        settings = Make<Settings>();
        Show<Control>(controls);
        auto box = VisualTreeHelper::GetDescendant<TextBox>(*page);
        ASSERT_TRUE(box) << controls;
        auto former = settings;
        settings = Make<Settings>();
        settings->SetIsOn(false);
        host.Click(*box);
        host.PressKey(VirtualKey::End);
        host.Type(u"typed");
        page->SetDataContext(settings);
        EXPECT_EQ(former->Chosen(), Value(u"onetyped")) << controls;
        EXPECT_EQ(settings->Chosen(), Value(u"one")) << controls;
        EXPECT_EQ(box->Text(), u"one") << controls;
    }
}

TEST_F(BoundControls, LeaveTheNextDataWhatTheyHadChosen) {
    auto former = Make<Settings>(), next = Make<Settings>();
    next->SetCount(2);
    // The names of next have nothing in common with the former ones, so the selection cannot live
    // on by its text. It has to come from next's Count of 2, and a passing -1 must not be written
    // there.
    next->Names()->Clear();
    for (auto name : {u"four", u"five", u"six"}) next->Names()->Add(name);
    settings->SetChosen(former);
    auto list = Show<ListBox>(
        "<ListBox ItemsSource='{Binding Chosen.Names}' "
        "SelectedIndex='{Binding Chosen.Count, Mode=TwoWay, UpdateSourceTrigger=LostFocus}'/>");
    list->Focus(FocusState::Keyboard);
    host.PressKey(VirtualKey::End);
    EXPECT_EQ(list->SelectedIndex(), 2);
    settings->SetChosen(next);
    host.RunUntilIdle();
    EXPECT_EQ(next->Count(), 2);
    EXPECT_EQ(list->SelectedIndex(), 2);
}

TEST_F(BoundControls, GoOnWhenTheSourceFails) {
    auto box = Show<TextBox>("<TextBox Text='{Binding Count, Mode=TwoWay}'/><TextBox x:Name='Other'/>");
    int failures = 0;
    auto failed = Application::Current().UnhandledException().Subscribe([&](auto&, auto& failure) {
        failure.SetHandled(true);
        ++failures;
    });
    box->Focus(FocusState::Keyboard);
    // SetCount throws for -1 when Tab leaves the box. The failure reaches the handler above once,
    // and yet the focus must still arrive at Other, which then gets the x.
    host.Type(u"-1");
    Leave();
    EXPECT_EQ(failures, 1);
    EXPECT_EQ(box->Text(), u"5");
    host.Type(u"x");
    EXPECT_EQ(Markup::FindName<TextBox>(*box, u"Other")->Text(), u"x");
}

TEST_F(BoundControls, WriteNoNumberWhereNoneIsNeeded) {
    auto box = Show<TextBox>("<TextBox Text='{Binding Limit, Mode=TwoWay}'/>");
    // For an optional number the empty text is a value like 12: it writes nullopt, and the box
    // stays empty instead of showing the last number.
    for (auto [typed, expected] : {std::pair(u"12", std::optional(12)), std::pair(u"", std::optional<int>())}) {
        box->Focus(FocusState::Keyboard);
        box->SelectAll();
        host.PressKey(VirtualKey::Delete);
        host.Type(typed);
        Leave();
        EXPECT_EQ(settings->Limit(), expected);
        EXPECT_EQ(box->Text(), typed);
    }
}

TEST_F(BoundControls, DropDownAsSoonAsTheyAreShownAndTakeOneChoiceAtATime) {
    auto box = Show<ComboBox>(
        "<ComboBox ItemsSource='{Binding Names}' IsDropDownOpen='{Binding IsOn}' SelectedIndex='{Binding Level, "
        "Mode=TwoWay}'/>");
    EXPECT_EQ(host.View().OpenPopups().size(), 1u);
    host.PressKey(VirtualKey::Escape);
    EXPECT_TRUE(host.View().OpenPopups().empty());

    std::vector<int> seen;
    // Notes the index at the time of each event. Down goes to 1, Level answers with 0, and the box
    // returns; the 1 must be told before that return.
    auto changed = box->SelectionChanged().Subscribe([&](auto&, auto&) { seen.push_back(box->SelectedIndex()); });
    box->Focus(FocusState::Keyboard);
    host.PressKey(VirtualKey::Down);
    EXPECT_EQ(seen, (std::vector{1, 0})) << "the model takes none but 0";
}

TEST_F(BoundControls, WriteWhatIsTypedBeforeTheWindowCloses) {
    auto box = Show<TextBox>("<TextBox Text='{Binding Chosen, Mode=TwoWay}'/>");
    Value seen;
    // The text must have been written before this event, though the test never moves the focus
    // away. Cancelling keeps the window, so that the rest of the test can go on typing.
    auto closing = host.Window().Closing().Subscribe([&](auto&, auto& arguments) {
        seen = settings->Chosen();
        arguments.cancel = true;
    });
    box->Focus(FocusState::Programmatic);
    host.PressKey(VirtualKey::End);
    host.Type(u"!");
    host.Window().Close();
    host.RunUntilIdle();
    EXPECT_EQ(seen, Value(u"one!"));
    host.Type(u"?");
    EXPECT_EQ(box->Text(), u"one!?") << "it has the focus again";
}

TEST_F(BoundControls, FindElementsOfThePageFromInsideAnItem) {
    auto list = Show<ListBox>(
        R"(<ListBox x:Name="All" Tag="around" ItemsSource="{Binding Names}"><ListBox.ItemTemplate><DataTemplate>
        <StackPanel x:Name="Row" Tag="row">
            <TextBlock Text="{Binding Tag, ElementName=All}"/>
            <ContentControl Content="{Binding}"><ContentControl.ContentTemplate><DataTemplate>
                <TextBlock Text="{Binding Tag, ElementName=Row}"/>
            </DataTemplate></ContentControl.ContentTemplate></ContentControl>
        </StackPanel></DataTemplate></ListBox.ItemTemplate></ListBox>)");
    // All lies on the page, outside the item template. Row lies inside it, one template further
    // out than the text that asks for it, and each item has a Row of its own.
    for (int i = 0; i < 3; ++i) {
        auto row = VisualTreeHelper::GetDescendant<StackPanel>(*list->ContainerFromIndex(i));
        EXPECT_EQ(As<TextBlock>(row->Children()[0])->Text(), u"around");
        EXPECT_EQ(VisualTreeHelper::GetDescendant<TextBlock>(*row->Children()[1])->Text(), u"row");
    }
    list->SetTag(u"other");
    EXPECT_EQ(VisualTreeHelper::GetDescendant<TextBlock>(*list->ContainerFromIndex(0))->Text(), u"other");
}

TEST_F(BoundControls, ReadHowManyItemsAListHas) {
    auto text = Show<TextBlock>("<TextBlock Text='{Binding Names.Count}'/>");
    EXPECT_EQ(text->Text(), u"3");
    // Names hands out the same collection as before and Settings announces nothing, so the change
    // of Count has to come from the collection.
    settings->Names()->Add(u"four");
    EXPECT_EQ(text->Text(), u"4");
}

}  // namespace
}  // namespace veltramond::platform
