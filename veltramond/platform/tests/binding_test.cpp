/*
 * Checks how a binding carries values between a source and a property of an element, from the
 * first read to the write back. The usual pattern binds a property of `target` to a path that
 * starts at `person`, changes one side and reads the other at once. What is written to `person`
 * passes through its setters, which may alter it on the way. Other tests take the source from the
 * data context, a collection, the element itself or a weak reference. The model has to be
 * described before a path can find its properties by name.
 */
#include "veltramond/platform/properties/binding.h"

#include "veltramond/base/date_time.h"
#include "veltramond/base/log.h"
#include "veltramond/base/notify.h"
#include "veltramond/base/observable_collection.h"
#include "veltramond/base/unicode.h"
#include "veltramond/platform/elements/canvas.h"
#include "veltramond/platform/elements/stack_panel.h"
#include "veltramond/platform/elements/transform.h"
#include "veltramond/platform/properties/value_conversion.h"
#include "veltramond/platform/properties/weak_reference.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/platform/tests/box.h"
#include "veltramond/platform/windows/headless_host.h"

#include <gtest/gtest.h>

namespace veltramond::platform {
namespace {

class Person : public base::ObservableObject {
    CLASS(Person, base::ObservableObject)
public:
    std::u16string Name() const { return name; }
    void SetName(std::u16string value) { SetProperty(name, std::move(value), u"Name"); }
    /// Only odd ages are kept.
    int Age() const { return age; }
    // An even value is lowered by one before it is stored: 24 becomes 23 and 0 becomes -1, while 7
    // stays. Whoever writes here has to read the value back to learn what was kept.
    void SetAge(int value) { SetProperty(age, value % 2 ? value : value - 1, u"Age"); }
    double Height() const { return height; }
    void SetHeight(double value) { SetProperty(height, value, u"Height"); }
    Ref<Person> Friend() const { return friendOfMine; }
    void SetFriend(Ref<Person> value) { SetProperty(friendOfMine, std::move(value), u"Friend"); }

    static void RegisterTypes() {
        base::Describe<Person>(u"tests")
            .Property(u"Name", &Person::Name, &Person::SetName)
            .Property(u"Age", &Person::Age, &Person::SetAge)
            .Property(u"Height", &Person::Height, &Person::SetHeight)
            .Property(u"Friend", &Person::Friend, &Person::SetFriend);
    }

private:
    std::u16string name;
    int age = 0;
    double height = 0;
    Ref<Person> friendOfMine;
};

class BindingTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        RegisterTypes();
        Person::RegisterTypes();
    }

    // The path may be given as text or as a dependency property, as both turn into a PropertyPath.
    // Without a mode the binding reads the source and writes nothing back.
    template <class Source>
    static Ref<Binding> To(PropertyPath path, const Ref<Source>& source, BindingMode mode = BindingMode::OneWay) {
        return Make<Binding>(Binding::Settings{.path = std::move(path), .source = source, .mode = mode});
    }

    Ref<Person> person = Make<Person>();
    Ref<Box> target = Make<Box>();
};

TEST_F(BindingTest, FollowsItsSourceAtOnceAndOutsideOfAnyTree) {
    person->SetName(u"Ann");
    target->SetBinding(FrameworkElement::NameProperty(), To(u"Name", person));
    EXPECT_EQ(target->Name(), u"Ann");
    person->SetName(u"Bea");
    EXPECT_EQ(target->Name(), u"Bea");
}

TEST_F(BindingTest, EndsWithASetWhenItIsOneWay) {
    target->SetBinding(FrameworkElement::NameProperty(), To(u"Name", person));
    target->SetName(u"mine");
    person->SetName(u"Bea");
    EXPECT_EQ(target->Name(), u"mine");
    EXPECT_EQ(target->GetBindingExpression(FrameworkElement::NameProperty()), nullptr);
}

TEST_F(BindingTest, StaysWhenTheControlItselfChangesTheValue) {
    target->SetBinding(FrameworkElement::NameProperty(), To(u"Name", person));
    // ChangeValue alters the value but leaves the binding in place, unlike the setter in the test
    // before. As the binding is one-way, the text does not reach the person, and the next change
    // of the source replaces it.
    target->ChangeValue(FrameworkElement::NameProperty(), std::u16string(u"typed"));
    EXPECT_EQ(target->Name(), u"typed");
    EXPECT_EQ(person->Name(), u"");
    person->SetName(u"Ada");
    EXPECT_EQ(target->Name(), u"Ada");
}

TEST_F(BindingTest, StaysWhenWhatIsBoundToTheTargetWritesBack) {
    auto picker = Make<Box>();
    target->SetBinding(FrameworkElement::WidthProperty(), To(u"Height", person));
    // Two bindings in a row: Height feeds the target's Width, which is tied to the picker's in
    // both directions. The 5 goes from the picker to the target without ending the target's own
    // one-way binding, so the 7 still comes through to the picker.
    picker->SetBinding(FrameworkElement::WidthProperty(), To(u"Width", target, BindingMode::TwoWay));
    picker->SetWidth(5);
    EXPECT_EQ(target->Width(), 5);
    person->SetHeight(7);
    EXPECT_EQ(picker->Width(), 7);
}

TEST_F(BindingTest, WritesBackWhenItIsTwoWayAndTakesWhatTheSourceKeeps) {
    target->SetBinding(FrameworkElement::TagProperty(), To(u"Age", person, BindingMode::TwoWay));
    target->SetTag(7);
    EXPECT_EQ(person->Age(), 7);
    target->SetTag(24);
    EXPECT_EQ(person->Age(), 23);
    EXPECT_EQ(target->Tag(), Value(23));
    person->SetAge(5);
    EXPECT_EQ(target->Tag(), Value(5));
}

TEST_F(BindingTest, WritesBackASetThatIsMadeWhileTheSourcesValueArrives) {
    target->SetBinding(FrameworkElement::WidthProperty(), To(u"Height", person, BindingMode::TwoWay));
    // The callback sets the width while the 150 is still arriving from the source. This nested set
    // has to be written back as well, or the target would show 100 while the person kept 150.
    auto limit = target->RegisterPropertyChangedCallback(FrameworkElement::WidthProperty(), [&](auto&, auto&) {
        if (target->Width() > 100) target->SetWidth(100);
    });
    person->SetHeight(150);
    EXPECT_EQ(target->Width(), 100);
    EXPECT_EQ(person->Height(), 100);
}

TEST_F(BindingTest, GivesTheDefaultWhereThePathLeadsNowhere) {
    target->SetBinding(FrameworkElement::WidthProperty(), To(u"Friend.Height", person, BindingMode::TwoWay));
    EXPECT_TRUE(std::isnan(target->Width()));
    target->SetWidth(50);  // nobody is there to take it

    auto other = Make<Person>();
    other->SetHeight(180);
    // With a friend the path has an end, and the friend's 180 replaces the 50. The earlier 50 is
    // not delivered late: the friend's height stays as it was.
    person->SetFriend(other);
    EXPECT_EQ(target->Width(), 180);
    EXPECT_EQ(other->Height(), 180);

    // Here the path breaks at a name and not at a null: the friend exists, but no Weight is
    // described for Person. The width falls back to NaN all the same.
    target->SetBinding(FrameworkElement::WidthProperty(), To(u"Friend.Weight", person));
    EXPECT_TRUE(std::isnan(target->Width()));
}

TEST_F(BindingTest, ConvertsBetweenNumbersAndText) {
    person->SetAge(41);
    target->SetBinding(FrameworkElement::WidthProperty(), To(u"Age", person, BindingMode::TwoWay));
    EXPECT_EQ(target->Width(), 41.0);
    target->SetWidth(6.6);  // the nearest the source can hold
    EXPECT_EQ(person->Age(), 7);
    target->SetBinding(FrameworkElement::NameProperty(), To(u"Age", person));
    EXPECT_EQ(target->Name(), u"7");
}

// Multiplies by the converter parameter on the way to the target and divides by it on the way
// back, so the factor need not be two. It is read as a double, so hand over 3.0 rather than an
// int.
class Doubler : public Object, public IValueConverter {
    CLASS(Doubler, Object)
public:
    Value Convert(const Value& value, const Type&, const Value& factor, std::u16string_view) override {
        return value.As<double>() * factor.As<double>();
    }
    Value ConvertBack(const Value& value, const Type&, const Value& factor, std::u16string_view) override {
        return value.As<double>() / factor.As<double>();
    }
};

TEST_F(BindingTest, WritesTimesAsTextThatCanBeReadAgain) {
    for (const Value& value :
         {Value(-base::TimeSpan(std::chrono::minutes(90))), Value(base::DateTime(2026, 12, 24, std::chrono::hours(5)))}) {
        Value text = ConvertTo(base::TypeOf<std::u16string>(), value);
        // The value's own type says what to read the text as, so the comparison covers the type as
        // well as the content.
        EXPECT_EQ(ConvertTo(*value.Type(), text), value);
    }
}

TEST_F(BindingTest, PassesValuesThroughItsConverterInBothDirections) {
    person->SetHeight(10);
    target->SetBinding(FrameworkElement::WidthProperty(), Make<Binding>(Binding::Settings{.path = u"Height",
                                                                                          .source = person,
                                                                                          .mode = BindingMode::TwoWay,
                                                                                          .converter = Make<Doubler>(),
                                                                                          .converterParameter = 3.0}));
    EXPECT_EQ(target->Width(), 30);
    target->SetWidth(60);
    EXPECT_EQ(person->Height(), 20);
}

TEST_F(BindingTest, ReadsTheDataContextWhenItNamesNoSource) {
    auto panel = Make<StackPanel>();
    // The binding is made before there is a context and has to pick up the person later, when the
    // target joins the panel and inherits the panel's context.
    target->SetBinding(FrameworkElement::NameProperty(), Make<Binding>(Binding::Settings{.path = u"Name"}));
    EXPECT_EQ(target->Name(), u"");
    person->SetName(u"Ann");
    panel->SetDataContext(person);
    panel->Children().Add(target);
    EXPECT_EQ(target->Name(), u"Ann");

    // A data context of one's own may be read from the one above.
    auto other = Make<Person>();
    other->SetName(u"Bea");
    person->SetFriend(other);
    // A binding of DataContext itself starts from the parent's context, since starting from its
    // own would go in a circle. Friend is looked up on the person, and Name then on the friend.
    target->SetBinding(FrameworkElement::DataContextProperty(), Make<Binding>(Binding::Settings{.path = u"Friend"}));
    EXPECT_EQ(target->Name(), u"Bea");
    panel->SetDataContext(nullptr);
    EXPECT_EQ(target->Name(), u"");
}

TEST_F(BindingTest, MakesZeroOfNullWithoutAComplaint) {
    std::vector<std::u16string> complaints;
    base::LogListener log([&](const std::u16string& line) { complaints.push_back(line); });
    // With neither path nor source the value is the data context as a whole, which is null here.
    // The one Binding object serves two properties, and each converts the null to its own type:
    // hit testing gets false.
    auto dataContext = Make<Binding>(Binding::Settings{});
    target->SetBinding(FrameworkElement::NameProperty(), dataContext);
    target->SetBinding(UIElement::IsHitTestVisibleProperty(), dataContext);
    EXPECT_EQ(target->Name(), u"");
    EXPECT_FALSE(target->IsHitTestVisible());
    EXPECT_EQ(complaints, std::vector<std::u16string>());
}

TEST_F(BindingTest, TellsOfATypingErrorOnce) {
    HeadlessHost host;
    ViewContext::Scope window(host.View());
    std::vector<std::u16string> complaints;
    base::LogListener log([&](const std::u16string& line) { complaints.push_back(line); });
    auto other = Make<Box>();
    // Each element first gets a Box as its context and the person afterwards. A path that fails
    // only for the moment, as Age does, must not be reported once it has recovered before the host
    // is idle. Hieght stays wrong on both elements, yet a single complaint is expected.
    for (const auto& element : {target, other}) {
        element->SetDataContext(target);  // until the right one comes
        element->SetBinding(FrameworkElement::NameProperty(), Make<Binding>(Binding::Settings{.path = u"Age"}));
        element->SetDataContext(person);
        element->SetBinding(FrameworkElement::WidthProperty(), Make<Binding>(Binding::Settings{.path = u"Hieght"}));
    }
    host.RunUntilIdle();
    ASSERT_EQ(complaints.size(), 1u);
    EXPECT_NE(complaints[0].find(u"\"Hieght\""), std::u16string::npos);
}

TEST_F(BindingTest, ReachesDependencyPropertiesItemsAndTheElementItself) {
    target->SetWidth(30);
    target->SetBinding(FrameworkElement::HeightProperty(), To(FrameworkElement::WidthProperty(), target));
    target->SetWidth(40);
    EXPECT_EQ(target->Height(), 40);

    auto names = Make<base::ObservableCollection<std::u16string>>(std::vector<std::u16string>{u"a"});
    target->SetBinding(FrameworkElement::NameProperty(), To(u"[1]", names));
    EXPECT_EQ(target->Name(), u"");
    // Index 1 lies past the only item until now. Adding b fills the place, and the binding has to
    // notice that the collection changed.
    names->Add(u"b");
    EXPECT_EQ(target->Name(), u"b");

    auto transform = Make<TranslateTransform>();
    transform->SetX(5);
    target->SetRenderTransform(transform);
    target->SetBinding(FrameworkElement::TagProperty(), To(u"(UIElement.RenderTransform).(TranslateTransform.X)", target));
    transform->SetX(6);
    EXPECT_EQ(target->Tag(), Value(6.0));
}

TEST_F(BindingTest, GoesOnThroughAWeakReference) {
    person->SetName(u"Ann");
    target->SetDataContext(Make<WeakReference>(person));
    target->SetBinding(FrameworkElement::NameProperty(), Make<Binding>(Binding::Settings{.path = u"Target.Name"}));
    EXPECT_EQ(target->Name(), u"Ann");
    person->SetName(u"Bea");
    EXPECT_EQ(target->Name(), u"Bea");
    // The one reference left is the fixture's own: neither the WeakReference nor the binding that
    // watches the name may keep the person alive.
    EXPECT_EQ(person.use_count(), 1);
}

TEST(PropertyPath, RefusesWhatItCannotRead) {
    // In turn: a dot at the end, a dot at the start, an open bracket, an index that is no number,
    // text right after an index, an open parenthesis and an empty step.
    for (const char16_t* path : {u"A.", u".A", u"A[", u"A[x]", u"A[1]B", u"(A.B", u"A..B"}) {
        EXPECT_THROW(PropertyPath{path}, base::FormatException) << base::ToUtf8(path);
    }
}

}  // namespace
}  // namespace veltramond::platform
