/*
 * Drives a property grid from the outside and checks what reaches the objects behind it: text
 * typed into a row, converted for the culture, written to one or several objects and read back.
 * The first tests call the type converter alone; the rest use fixtures that describe small
 * observable types, hand instances to the grid and let the host run until idle, because rows and
 * editors are looked up only after that. Edits go in through models, mouse clicks or keys, and are
 * then checked on both the object and its row. `Grid` here is the test fixture, while
 * `platform::Grid` is the panel.
 */
#include "veltramond/base/culture.h"
#include "veltramond/base/date_text.h"
#include "veltramond/base/decimal.h"
#include "veltramond/grids/properties/data_errors.h"
#include "veltramond/grids/properties/grids_cell_templates.h"
#include "veltramond/grids/properties/value_text.h"
#include "veltramond/grids/tests/property_grid_fixture.h"
#include "veltramond/platform/controls/button.h"
#include "veltramond/platform/controls/combo_box.h"
#include "veltramond/platform/controls/text_box.h"
#include "veltramond/platform/controls/toggle_button.h"
#include "veltramond/platform/controls/tool_tip_service.h"
#include "veltramond/platform/drawing/brush.h"
#include "veltramond/platform/elements/grid.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/resource_dictionary.h"
#include "veltramond/platform/properties/value_conversion.h"

namespace veltramond::grids {
namespace {

using base::DateTime;
using platform::ResourceDictionary;

// --- Dates

TEST(DatesFromText, ComeBackAsTheyAreShown) {
    auto converter = TypeConverter::Default();
    // Cultures that differ in the order of day, month and year and in their separators, so a
    // converter that wrote with one pattern and read with another would fail for some of them.
    for (auto* culture :
         {u"en-US", u"en-GB", u"de-DE", u"fr-FR", u"es-ES", u"sv-SE", u"ja-JP", u"ko-KR", u"zh-CN", u"ru-RU"}) {
        base::CultureScope scope(culture);
        for (int month = 1; month <= 12; ++month) {
            // Day 29 cannot pass for a month, so swapped fields fail to parse; February takes day
            // 3, as 2002 has no 29th, and a swap there would give 2 March. The times run from
            // 01:59 in January to 23:48 in December (12 * 119 = 1428 minutes), so both halves of
            // the day occur. There are no seconds, since a text that leaves them out could not
            // bring them back.
            DateTime date(2000 + month, month, month == 2 ? 3 : 29, std::chrono::minutes(month * 119));
            auto text = *converter->ConvertToString(base::TypeOf<DateTime>(), date);
            auto back = converter->ConvertFromString(base::TypeOf<DateTime>(), text);
            EXPECT_EQ(back, std::optional<Value>(date)) << base::ToUtf8(culture) << ": " << base::ToUtf8(text);
        }
    }
}

TEST(ValuesFromText, ComeBackAsTheyAreShown) {
    using namespace std::chrono_literals;
    // `german` falls back to `text`, so a row names a second text only where German writes the
    // value differently. The default reads `text`, which must therefore stay declared before it.
    struct Case {
        Value value;
        std::u16string text;
        std::u16string german = text;
    };
    // The integer rows sit at or near the ends of their types, where a detour through a narrower
    // type or a double would lose digits. The negative time span adds up to one day, 2 hours, 3
    // minutes and 4.5 seconds, and its sign covers the whole. German needs the comma for decimals,
    // so the four sides of a thickness are separated by semicolons there.
    const Case cases[] = {
        {int16_t{-5}, u"-5"},
        {int8_t{-128}, u"-128"},
        {uint8_t{200}, u"200"},
        {uint16_t{65535}, u"65535"},
        {std::numeric_limits<uint64_t>::max(), u"18446744073709551615"},
        {std::numeric_limits<int64_t>::min(), u"-9223372036854775808"},
        {2.5, u"2.5", u"2,5"},
        {u'x', u"x"},
        {base::TimeSpan(90min), u"01:30:00"},
        {base::TimeSpan(-(26h + 3min + 4500ms)), u"-1.02:03:04.5"},
        {platform::Thickness(1, 2.5, 3, 4), u"1, 2.5, 3, 4", u"1; 2,5; 3; 4"},
        {platform::FontWeight::Bold, u"Bold"},
    };
    auto converter = TypeConverter::Default();
    for (const auto& each : cases) {
        for (bool isGerman : {false, true}) {
            base::CultureScope scope(isGerman ? u"de-DE" : u"en-US");
            EXPECT_EQ(converter->ConvertToString(*each.value.Type(), each.value), isGerman ? each.german : each.text);
            EXPECT_EQ(converter->ConvertFromString(*each.value.Type(), isGerman ? each.german : each.text), each.value);
        }
    }
    // Texts that must be refused, not bent into a value: numbers outside the range of their type,
    // 75 minutes, a thickness with three sides, and a comma followed by two digits. Dropping that
    // comma as a group separator would turn "2,05" into 205 without a word.
    for (auto [type, text] : {std::pair{&base::TypeOf<int16_t>(), u"40000"},
                              {&base::TypeOf<uint64_t>(), u"-1"},
                              {&base::TypeOf<uint8_t>(), u"256"},
                              {&base::TypeOf<double>(), u"2,05"},
                              {&base::TypeOf<platform::Thickness>(), u"1, 2,05, 3, 4"},
                              {&base::TypeOf<base::TimeSpan>(), u"1:75:00"},
                              {&base::TypeOf<platform::Thickness>(), u"1, 2, 3"}}) {
        EXPECT_EQ(converter->ConvertFromString(*type, text), std::nullopt) << base::ToUtf8(text);
    }
    // The same comma is welcome where it does group: three digits follow it.
    EXPECT_EQ(converter->ConvertFromString(base::TypeOf<double>(), u"1,234.5"), Value(1234.5));
    base::CultureScope german(u"de-DE");
    // In German the roles are swapped, and the point is the one that groups.
    EXPECT_EQ(converter->ConvertFromString(base::TypeOf<double>(), u"-1.50"), std::nullopt);
    // Three digits after the point are not enough: "0.125" has a lone zero before it and
    // "12345.678" five digits in front, so neither is a grouped number. Reading past the point
    // would make them 125 and 12345678.
    for (auto* text : {u"2.05", u"0.125", u"12345.678"}) {
        EXPECT_EQ(converter->ConvertFromString(base::TypeOf<base::Decimal>(), text), std::nullopt) << base::ToUtf8(text);
    }
    EXPECT_EQ(converter->ConvertFromString(base::TypeOf<double>(), u"12.345,5"), Value(12345.5));
}

// --- What is typed

class Address : public base::ObservableObject {
    CLASS(Address, base::ObservableObject)
public:
    explicit Address(std::u16string street = {}) : street(std::move(street)) {}
    std::u16string street;
};

// Attached to `Customer::Home` as an attribute, so that the grid can turn typed text into an
// `Address`.
class AddressConverter : public TypeConverter {
    CLASS(AddressConverter, TypeConverter)
public:
    std::optional<std::u16string> ConvertToString(const Type&, const Value& value) const override {
        return value.IsNull() ? std::nullopt : std::optional(value.As<Ref<Address>>()->street);
    }
    // Makes a new object on each call and accepts any text. Two calls with the same street give
    // two addresses that are equal in text but not in identity, which the test of typed values
    // relies on.
    std::optional<Value> ConvertFromString(const Type&, std::u16string_view text) const override {
        return Value(Make<Address>(std::u16string(text)));
    }
};

class Customer : public base::ObservableObject {
    CLASS(Customer, base::ObservableObject)
public:
    Ref<Address> Home() const { return home; }
    void SetHome(Ref<Address> value) { SetProperty(home, value, u"Home"); }
    DateTime Since() const { return since; }
    void SetSince(DateTime value) { SetProperty(since, value, u"Since"); }

private:
    Ref<Address> home;
    // 52215 seconds are 14:30:15. The 15 seconds and the UTC kind are the parts that the shown
    // text, "3/5/2021 2:30 PM", leaves out, and an edit must not lose them.
    DateTime since = DateTime::FromTicks(DateTime(2021, 3, 5, std::chrono::seconds(52215)).Ticks(), base::DateTimeKind::Utc);
};

// Shows two customers at once, so that each edit has to reach both. The members below are
// initialized before the constructor body runs, so the English culture is in force and both
// customers exist by the time the grid gets them.
class CustomerGrid : public Grid {
protected:
    CustomerGrid() {
        base::Describe<Customer>(u"tests")
            .Property(u"Home", &Customer::Home, &Customer::SetHome)
            .Attribute(Make<AddressConverter>())
            .Property(u"Since", &Customer::Since, &Customer::SetSince);
        using List = base::ObservableCollection<Ref<Customer>>;
        grid->SetDataObjects(Make<List>(std::vector{one, other}));
        host.RunUntilIdle();
    }
    base::CultureScope english{u"en-US"};
    Ref<Customer> one = Make<Customer>();
    Ref<Customer> other = Make<Customer>();
};

TEST_F(CustomerGrid, GivesEachObjectItsOwnOfWhatIsTyped) {
    // Text is converted once for each object, so both get the street but neither shares its
    // address with the other. Sharing would let a later change to one customer's address show up
    // in the other.
    Model(u"Home")->SetEditedText(u"Elm Street");
    ASSERT_TRUE(one->Home() && other->Home());
    EXPECT_EQ(other->Home()->street, u"Elm Street");
    EXPECT_NE(one->Home(), other->Home());
    EXPECT_EQ(Model(u"Home")->ValueAsString(), u"Elm Street") << "they read the same";
    auto chosen = Make<Address>(u"Main Street");
    // A finished value, unlike text, is handed over as it is: both customers now hold this very
    // object.
    Model(u"Home")->SetEditedValue(chosen);
    EXPECT_TRUE(one->Home() == chosen && other->Home() == chosen);
}

TEST_F(CustomerGrid, KeepsOfADateWhatItDoesNotShow) {
    auto since = Model(u"Since");
    EXPECT_EQ(since->ValueAsString(), u"3/5/2021 2:30 PM");
    // Types into the row and returns what the first customer then holds. The kind is checked here
    // on its own, because the dates compared below are built without one.
    auto type = [&](std::u16string text) {
        since->SetEditedText(std::move(text));
        EXPECT_EQ(one->Since().Kind(), base::DateTimeKind::Utc);
        return one->Since();
    };
    // The text says nothing of seconds, so the 15 from before stay: 14:30:15 on the new day.
    EXPECT_EQ(type(u"4/5/2021 2:30 PM"), DateTime(2021, 4, 5, std::chrono::seconds(52215)));
    // Here the seconds are typed, so the zero counts and replaces the 15.
    EXPECT_EQ(type(u"4/5/2021 2:30:00 PM"), DateTime(2021, 4, 5, std::chrono::hours(14) + std::chrono::minutes(30)));
    // The second customer gets 7 seconds of its own while the first is at 0. After "2:31 PM" they
    // hold 14:31:07 and 14:31:00: what the text omits is taken from each object, not from the
    // first one for both.
    other->SetSince(DateTime(2020, 1, 1, std::chrono::seconds(7)));
    EXPECT_EQ(type(u"4/5/2021 2:31 PM"), DateTime(2021, 4, 5, std::chrono::hours(14) + std::chrono::minutes(31)));
    EXPECT_EQ(other->Since(), one->Since().Add(std::chrono::seconds(7))) << "each its own";
}

// --- What an object may say and hold

/// Takes any number, and complains afterwards. Its switch has three states.
class Order : public base::ObservableObject, public INotifyDataErrorInfo {
    CLASS(Order, base::ObservableObject)
public:
    int Amount() const { return amount; }
    // Stores the value before raising the event, so a listener that asks `GetErrors` at once is
    // answered for the new amount. Nothing is refused: 100 is kept and complained about.
    void SetAmount(int value) {
        SetProperty(amount, value, u"Amount");
        errorsChanged.Raise(*this, u"Amount");
    }
    std::optional<bool> IsGift() const { return isGift; }
    void SetIsGift(std::optional<bool> value) { SetProperty(isGift, value, u"IsGift"); }
    std::optional<int> Limit() const { return limit; }
    void SetLimit(std::optional<int> value) { SetProperty(limit, value, u"Limit"); }
    Ref<ResourceDictionary> Notes() const { return notes; }
    Ref<Texts> Words() const { return words; }
    void SetWords(Ref<Texts> value) { SetProperty(words, std::move(value), u"Words"); }
    std::u16string Path() const { return path; }
    void SetPath(std::u16string value) { SetProperty(path, std::move(value), u"Path"); }

    // An empty name asks about the object as a whole. `path` serves as a switch for the tests:
    // "broken" makes that question throw, and "all" answers it with the errors of `Amount`. Both
    // come before the limit check, so at amount 100 "all" yields "There are only 99." and not the
    // message about the limit.
    std::vector<std::u16string> GetErrors(std::u16string_view name) const override {
        if (name.empty() && path == u"broken") throw base::InvalidOperationException(u"Nobody can say.");
        if (name.empty() && path == u"all") return GetErrors(u"Amount");
        if (name.empty() && amount > limit) return {u"More than the limit."};
        if (name != u"Amount" || amount < 100) return {};
        return {u"There are only 99."};
    }
    ErrorsChangedEvent& ErrorsChanged() override { return errorsChanged; }

    // Public because `Notes` is described without a setter; tests fill the dictionary directly.
    Ref<ResourceDictionary> notes = Make<ResourceDictionary>();

private:
    Ref<Texts> words;
    int amount = 1;
    std::optional<bool> isGift;
    std::optional<int> limit = 5;
    std::u16string path;
    ErrorsChangedEvent errorsChanged;
};

class OrderGrid : public Grid {
protected:
    // Without categories the rows form one flat list, which the tests compare as a whole. No
    // object is shown yet, so a test can still prepare the order, the editors or the templates
    // before it calls `ShowOrder`.
    OrderGrid() {
        base::Describe<Order>(u"tests")
            .Property(u"Amount", &Order::Amount, &Order::SetAmount)
            .Property(u"IsGift", &Order::IsGift, &Order::SetIsGift)
            .Property(u"Limit", &Order::Limit, &Order::SetLimit)
            .Property(u"Notes", &Order::Notes)
            .Property(u"Path", &Order::Path, &Order::SetPath)
            .Property(u"Words", &Order::Words, &Order::SetWords);
        grid->SetIsCategorized(false);
        grid->SetCollectionPropertyDisplayMode(CollectionPropertyDisplayMode::EditableInline);
    }
    void ShowOrder() {
        grid->SetDataObject(order);
        host.RunUntilIdle();
    }
    Ref<Order> order = Make<Order>();
};

TEST_F(OrderGrid, ShowsWhatIsWrongWithAValue) {
    ShowOrder();
    // Searches the panels in the row for a tool tip and returns its text, or nothing if none has
    // one. It looks afresh on each call, so it can be used again after each change.
    auto tip = [&] {
        std::optional<std::u16string> text;
        for (const auto& element : VisualTreeHelper::GetAllDescendants<platform::Grid>(*Row(u"Amount"))) {
            Value tip = platform::ToolTipService::GetToolTip(*element);
            if (!tip.IsNull()) text = tip.As<std::u16string>();
        }
        return text;
    };
    EXPECT_EQ(tip(), std::nullopt);
    Model(u"Amount")->SetEditedText(u"100");
    EXPECT_EQ(tip(), u"There are only 99.");
    order->SetAmount(5);
    EXPECT_EQ(tip(), std::nullopt);

    // 6 is over the limit of 5 but under 100, so only the object as a whole has an error. The
    // setter announces `Amount` alone, hence the extra event with an empty name.
    order->SetAmount(6);
    order->ErrorsChanged().Raise(*order, u"");
    EXPECT_EQ(Model(u"Amount")->Error(), std::nullopt) << "the value is as good as any";
    EXPECT_EQ(grid->SummaryError(), Value(u"More than the limit."));

    order->SetAmount(100);
    // The question about the whole object is answered with the message `Amount` already has, then
    // with an exception. Neither may take the tip from `Amount` or put an error on `Path`.
    for (auto* answer : {u"all", u"broken"}) {
        order->SetPath(answer);
        order->ErrorsChanged().Raise(*order, u"");
        EXPECT_EQ(tip(), u"There are only 99.");
        grid->SetSelectedItem(Model(u"Path"));
        EXPECT_EQ(grid->SummaryError(), Value()) << "this one is right";
    }
}

/// Says by its own properties what its row is like.
class Setting : public base::ObservableObject {
    CLASS(Setting, base::ObservableObject)
public:
    int Content() const { return 1; }
    void SetContent(int) {}
    // Sets the three fields before the first announcement, so a listener never sees a new type
    // with an old title. It announces them even when nothing differs, which the test uses to check
    // that the grid compares before it rebuilds.
    void Become(const Type& type, bool locked, std::u16string name) {
        valueType = &type;
        isLocked = locked;
        title = std::move(name);
        for (auto* news : {u"PropertyType", u"IsReadOnly", u"DisplayName"}) OnPropertyChanged(news);
    }
    const Type* valueType = &base::TypeOf<int>();
    bool isLocked = false;
    std::u16string title = u"Number";
};

// Asks the setting anew on each call instead of keeping copies, so an announced change is visible
// as soon as the grid reads the model again.
class SettingModel : public PropertyDescriptorPropertyModel {
    CLASS(SettingModel, PropertyDescriptorPropertyModel)
public:
    using PropertyDescriptorPropertyModel::PropertyDescriptorPropertyModel;
    const Type& ValueType() const override { return *Of().valueType; }
    bool IsValueReadOnly() const override { return Of().isLocked; }
    std::u16string DisplayName() const override { return Of().title; }

private:
    // The cast is unchecked, so the target must be a `Setting`. `Settings` wraps whatever property
    // it is asked for in this model and therefore belongs only in a grid that shows settings.
    const Setting& Of() const { return static_cast<const Setting&>(*Target()); }
};

class Settings : public TypeReflectionFactory {
    CLASS(Settings, TypeReflectionFactory)
protected:
    Ref<PropertyModelBase> CreatePropertyModel(const Ref<Object>& target,
                                               const Ref<const ui::PropertyDescriptor>& propertyDescriptor,
                                               const DataFactoryRequest&) override {
        return Make<SettingModel>(target, propertyDescriptor);
    }
};

TEST_F(Grid, FollowsWhatAnObjectSaysAboutItsRows) {
    base::Describe<Setting>(u"tests").Property(u"Content", &Setting::Content, &Setting::SetContent);
    grid->SetDataFactory(Make<Settings>());
    using List = base::ObservableCollection<Ref<Setting>>;
    auto one = Make<Setting>(), other = Make<Setting>();
    // Once with a single object and once with two, where the row stands for both. The second round
    // starts with `one` still locked and named "Switch", so each object is first set back.
    for (const auto& shown : {std::vector{one}, std::vector{one, other}}) {
        for (const auto& each : shown) each->Become(base::TypeOf<int>(), false, u"Number");
        grid->SetDataObjects(Make<List>(shown));
        host.RunUntilIdle();
        auto text = Editor<platform::TextBox>(u"Content");
        host.Click(*text);
        // Announces what already holds. The text box must remain the same instance, or whoever is
        // typing would lose the focus and the unfinished text.
        for (const auto& each : shown) each->Become(base::TypeOf<int>(), false, u"Number");
        host.RunUntilIdle();
        EXPECT_EQ(Editor<platform::TextBox>(u"Content"), text) << "nothing has changed where somebody types";
        // Now the type really changes and the focused text box has to give way to a check box. The
        // keyboard focus must still end up somewhere within the grid.
        for (const auto& each : shown) each->Become(base::TypeOf<bool>(), true, u"Switch");
        host.RunUntilIdle();
        auto box = Editor<platform::CheckBox>(u"Content");
        ASSERT_TRUE(box);
        EXPECT_FALSE(box->IsEnabled());
        EXPECT_EQ(VisualTreeHelper::GetDescendant<platform::TextBlock>(*Row(u"Content"))->Text(), u"Switch");
        EXPECT_EQ(grid->SummaryTitle(), u"Switch");
        EXPECT_TRUE(grid->IsKeyboardFocusWithin());
    }
}

TEST_F(OrderGrid, OffersNoValueWhereThatIsOne) {
    ShowOrder();
    auto box = Editor<platform::CheckBox>(u"IsGift");
    EXPECT_TRUE(box->IsThreeState());
    // The clicks go from no value to false, then to true, then back to no value, so all three
    // states can be reached by mouse.
    host.Click(*box);
    EXPECT_EQ(order->IsGift(), false);
    for (int i = 0; i < 2; ++i) host.Click(*box);
    EXPECT_EQ(order->IsGift(), std::nullopt);

    // Empty text means "no value" where the type has one. `Amount` is a plain int, so the text is
    // refused and 1 stays.
    for (auto* name : {u"Limit", u"Amount"}) Model(name)->SetEditedText(u"");
    EXPECT_EQ(order->Limit(), std::nullopt);
    EXPECT_EQ(order->Amount(), 1) << "this one needs a value";

    auto other = Make<Order>();
    order->SetIsGift(true);
    other->SetIsGift(false);
    grid->SetDataObjects(Make<base::ObservableCollection<Value>>(std::vector<Value>{order, other}));
    host.RunUntilIdle();
    // The two orders hold true and false, so the row has no common value to begin with. Writing
    // none must still reach both and not be skipped as no change. The check below asks whether a
    // value is present, so a remaining false would fail it too.
    Model(u"IsGift")->SetValue(nullptr);
    EXPECT_FALSE(order->IsGift() || other->IsGift()) << "none for all is not the same as none in common";
    // With true in it, only the declared type can tell that a third state exists.
    order->SetIsGift(true);
    ShowOrder();
    EXPECT_TRUE(Editor<platform::CheckBox>(u"IsGift")->IsThreeState()) << "whatever it holds";

    // A property of a control says so itself, whatever it holds.
    auto column = Make<TreeListViewColumn>();
    column->SetCanReorder(true);
    grid->SetDataObject(column);
    host.RunUntilIdle();
    EXPECT_TRUE(Editor<platform::CheckBox>(u"CanReorder")->IsThreeState());
    // Two objects are shown, yet the box for `IsOn` offers no third state to click.
    Show({options, Make<Options>()});
    EXPECT_FALSE(Editor<platform::CheckBox>(u"IsOn")->IsThreeState());
}

TEST_F(OrderGrid, ShowsOneOfSeveralAloneWhenAsked) {
    auto other = Make<Order>();
    grid->SetDataObjects(Make<base::ObservableCollection<Value>>(std::vector<Value>{order, other}));
    host.RunUntilIdle();
    // Switching from several objects to one must drop the others, or the 7 would also land in
    // `other`.
    ShowOrder();
    Model(u"Amount")->SetEditedText(u"7");
    EXPECT_EQ(order->Amount(), 7);
    EXPECT_EQ(other->Amount(), 1);
}

TEST_F(OrderGrid, EditsDictionaries) {
    // The rows come out ordered by key, not as inserted, and the empty key appears as "(none)".
    order->notes->Insert(u"size", 5);
    order->notes->Insert(u"colour", Color::FromRgb(0xFF0000));
    order->notes->Insert(u"", true);
    ShowOrder();
    EXPECT_EQ(Model(u"Notes")->ValueAsString(), u"3 items");
    EXPECT_FALSE(Model(u"Notes")->CanAddChild()) << "nobody knows the key";
    grid->ExpandAll();
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Amount|IsGift|Limit|Notes|(none)|colour|size|Path|Words");
    // An entry has no declared type, so the value it holds decides how text is read: "6" becomes
    // the int 6, and "large" is then refused and leaves 6 in place.
    Model(u"size")->SetEditedText(u"6");
    Model(u"colour")->SetEditedText(u"blue");
    Model(u"size")->SetEditedText(u"large");
    Model(u"(none)")->RemoveCommand()->Execute();
    host.RunUntilIdle();
    EXPECT_EQ((*order->notes)[u"size"], Value(6)) << "it keeps its type";
    EXPECT_EQ((*order->notes)[u"colour"], Value(Color::FromRgb(0x0000FF)));
    EXPECT_EQ(Rows(), "Amount|IsGift|Limit|Notes|colour|size|Path|Words");
}

TEST_F(OrderGrid, NeverWritesToTheNeighbourOfAnItem) {
    ShowOrder();
    EXPECT_EQ(Model(u"Words")->ValueAsString(), u"No items");
    auto words = Make<Texts>(std::vector<std::u16string>{u"a", u"b", u"c"});
    order->SetWords(words);
    grid->ExpandAll();
    host.RunUntilIdle();
    EXPECT_EQ(Rows(), "Amount|IsGift|Limit|Notes|Path|Words|[0]|[1]|[2]") << "it was no list when the grid first saw it";

    // Typed but not committed when the first item goes. "b" moves up to index 0, and the pending
    // text must not be written over it.
    host.Click(*Editor<platform::TextBox>(u"[0]"));
    host.Type(u"typed");
    words->RemoveAt(0);
    host.RunUntilIdle();
    EXPECT_EQ(std::vector(words->begin(), words->end()), (std::vector<std::u16string>{u"b", u"c"}));

    // The listener changes the list in the middle of the operation. Removing: [b, c] becomes [c]
    // by the listener's hand, and the command must not take "c" as well. Changing: "new" is put in
    // front, and "changed" is written neither to it nor to "c". That leaves [new, c].
    auto removing = grid->ChildPropertyRemoving().Subscribe([&](auto&, auto&) { words->RemoveAt(0); });
    Model(u"[0]")->RemoveCommand()->Execute();
    auto changing = grid->PropertyValueChanging().Subscribe([&](auto&, auto&) { words->Insert(0, u"new"); });
    host.RunUntilIdle();
    Model(u"[0]")->SetEditedText(u"changed");
    EXPECT_EQ(std::vector(words->begin(), words->end()), (std::vector<std::u16string>{u"new", u"c"}));
}

TEST_F(OrderGrid, ShowsWhatWasWrittenWhileAListenerTookTheFocus) {
    ShowOrder();
    // The grid turns read-only after Enter has started the commit but before the value is written.
    // The write still goes through, and the editor must show the new text, not the old.
    auto changing = grid->PropertyValueChanging().Subscribe([&](auto&, auto&) { grid->SetIsReadOnly(true); });
    host.Click(*Editor<platform::TextBox>(u"Path"));
    host.Type(u"typed");
    host.PressKey(VirtualKey::Enter);
    host.RunUntilIdle();
    EXPECT_EQ(order->Path(), u"typed");
    EXPECT_EQ(Editor<platform::TextBox>(u"Path")->Text(), u"typed");
}

TEST_F(OrderGrid, AddsAndRemovesItemsWithTheKeyboardAlone) {
    order->SetWords(Make<Texts>(std::vector<std::u16string>{u"a"}));
    ShowOrder();
    host.Click(*Row(u"Words")->GetNameCellControl());
    // From the name cell one Tab reaches the button that adds an item, and Space presses it.
    for (auto key : {VirtualKey::Tab, VirtualKey::Space}) host.PressKey(key);
    host.RunUntilIdle();
    ASSERT_EQ(order->Words()->Count(), 2);
    host.Click(*Row(u"[0]")->GetNameCellControl());
    // In an item's row the second Tab reaches the button that removes it. The empty text left at
    // the end shows that "a" was removed and that the added item was empty.
    for (auto key : {VirtualKey::Tab, VirtualKey::Tab, VirtualKey::Space}) host.PressKey(key);
    host.RunUntilIdle();
    EXPECT_EQ(std::vector(order->Words()->begin(), order->Words()->end()), (std::vector<std::u16string>{u""}));
}

// --- Who edits it

TEST_F(OrderGrid, PutsAButtonBesideAText) {
    auto editor = Make<ExtendedStringPropertyEditor>(PropertyMatch{.propertyName = u"Path"});
    // The command receives the model of the row, so it can set the value as an edit, and the text
    // box beside the button follows.
    editor->SetButtonCommand(Make<ui::DelegateCommand>(
        [](const Value& property) { property.As<Ref<PropertyModelBase>>()->SetEditedValue(u"/found"); }));
    grid->PropertyEditors().Add(editor);
    ShowOrder();
    host.Click(*Editor<platform::Button>(u"Path"));
    EXPECT_EQ(order->Path(), u"/found");
    EXPECT_EQ(Editor<platform::TextBox>(u"Path")->Text(), u"/found");
}

TEST_F(OrderGrid, TakesEditorsFromResources) {
    // This list is shared beyond this grid, and the markup below clears it. The copy keeps the
    // former editors alive so that the end of the test can put them back; the checks in between
    // are ones that carry on after a failure, so they do not skip that.
    auto& all = PropertyGrid::DefaultPropertyEditors();
    std::vector<Ref<PropertyEditor>> former(all.begin(), all.end());
    auto page = base::As<platform::Panel>(platform::Markup::Build(R"(
        <Grid xmlns="platform" xmlns:x="markup" xmlns:grids="grids" xmlns:tests="tests">
            <Grid.Resources>
                <DataTemplate x:Key="Dial"><ComboBox/></DataTemplate>
                <grids:PropertyGridPropertyEditorsModifier x:Key="PropertyGridPropertyEditorsModifierKey" Clear="True">
                    <grids:PropertyEditor ObjectType="{x:Type tests:Order}" PropertyName="Amount" ValueTemplateKey="Dial"/>
                    <grids:PropertyEditor PropertyName="Path" ValueTemplateKind="Boolean" NameTemplateKey="Dial"/>
                </grids:PropertyGridPropertyEditorsModifier>
            </Grid.Resources>
            <grids:PropertyGrid IsCategorized="False"/>
        </Grid>)"));
    // Replaces the fixture's grid, so the settings made in the constructor are gone; the markup
    // turns categories off itself. `ShowOrder` now fills this grid.
    grid = base::As<PropertyGrid>(page->Children()[0]);
    host.SetContent(page);
    ShowOrder();
    EXPECT_EQ(all.Count(), 2);
    EXPECT_TRUE(Editor<platform::ComboBox>(u"Amount"));
    EXPECT_TRUE(VisualTreeHelper::GetDescendant<platform::ComboBox>(*Row(u"Path")->GetNameCellControl()));
    EXPECT_TRUE(Editor<platform::CheckBox>(u"Path")) << "that does not fit, but the rows are there";
    all.Clear();
    for (const auto& editor : former) all.Add(editor);
}

// Gives `Amount` the check box template and the other properties the text template, against their
// types, so a test can tell the selector's choice from the grid's own.
class ByName : public platform::DataTemplateSelector {
    CLASS(ByName, platform::DataTemplateSelector)
public:
    Ref<platform::DataTemplate> SelectTemplate(const Value& item, platform::DependencyObject&) override {
        bool isAmount = item.As<Ref<DataModelBase>>()->Name() == u"Amount";
        auto key = isAmount ? u"PropertyBooleanTemplate" : u"PropertyStringTemplate";
        return (*templates)[key].As<Ref<platform::DataTemplate>>();
    }

private:
    Ref<GridsCellTemplates> templates = Make<GridsCellTemplates>();
};

TEST_F(OrderGrid, LeavesTheChoiceToASelector) {
    grid->SetValueTemplateSelector(Make<ByName>());
    ShowOrder();
    EXPECT_TRUE(Editor<platform::CheckBox>(u"Amount"));
    EXPECT_TRUE(Editor<platform::TextBox>(u"IsGift"));
    // Without a selector the choice goes back to the type, and the number gets its text box again.
    grid->SetValueTemplateSelector(nullptr);
    host.RunUntilIdle();
    EXPECT_TRUE(Editor<platform::TextBox>(u"Amount"));
}

// --- Between a row and its editor

TEST_F(OrderGrid, LeavesTheKeysOfAValueToIt) {
    grid->SetPropertyExpandability(PropertyExpandability::ForceSimple);
    order->notes->Insert(u"size", 5);
    ShowOrder();
    grid->SetSelectedItem(Model(u"Notes"));
    host.Click(*Row(u"Notes")->GetNameCellControl());
    // Plus and multiply on the number pad commonly expand tree rows, but here they must have no
    // such effect. The Right key still expands, which also shows that the row could have been
    // opened all along.
    for (auto key : {VirtualKey::Add, VirtualKey::Multiply}) host.PressKey(key);
    EXPECT_FALSE(Model(u"Notes")->IsExpanded());
    host.PressKey(VirtualKey::Right);
    EXPECT_TRUE(Model(u"Notes")->IsExpanded());
}

TEST_F(OrderGrid, OffersNothingThatAReadOnlyGridRefuses) {
    grid->SetDataObject(options);
    host.RunUntilIdle();
    auto add = [&] { return VisualTreeHelper::GetDescendant<platform::Button>(*Row(u"Words")); };
    EXPECT_EQ(add()->Visibility(), platform::Visibility::Visible);
    grid->SetIsReadOnly(true);
    host.RunUntilIdle();
    EXPECT_EQ(add()->Visibility(), platform::Visibility::Collapsed);

    auto own = Make<PropertyModel>(u"Own", Value(true), base::TypeOf<bool>());
    grid->Properties().Add(own);
    // Lifted first, so that a disabled check box below can only come from its own model. One model
    // was made by hand and the other comes from the object; both must reach their editor at once,
    // without an idle run in between.
    grid->SetIsReadOnly(false);
    host.RunUntilIdle();
    for (auto* name : {u"Own", u"IsOn"}) {
        Model(name)->SetIsValueReadOnly(true);
        EXPECT_FALSE(Editor<platform::CheckBox>(name)->IsEnabled());
    }
}

}  // namespace
}  // namespace veltramond::grids
