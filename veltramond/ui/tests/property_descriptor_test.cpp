/*
 * Checks descriptors that read, write, reset and watch a property found by its name. Person
 * describes its properties with different mixes of setter, reset method, default, serialization
 * test and change event, and the tests show which of these an answer comes from. The fixture makes
 * a new Person and descriptors of Name and Age for each test.
 */
#include "veltramond/ui/data/property_descriptor.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/log.h"
#include "veltramond/base/notify.h"

#include <gtest/gtest.h>
#include <utility>

namespace veltramond::ui {
namespace {

struct Hint : Object {
    CLASS(Hint, Object)
};

class Person : public base::ObservableObject {
    CLASS(Person, base::ObservableObject)
public:
    const std::u16string& Name() const { return name; }
    void SetName(const std::u16string& value) {
        if (value.empty()) throw base::ArgumentException(u"value", u"Everybody has a name.");
        SetProperty(name, value, u"Name");
    }
    // Writes the field directly, so a reset through this method raises no change.
    void ResetName() { name = u"Nobody"; }
    int Age() const { return age; }
    void SetAge(int value) {
        // Age doesn't go through SetProperty. Its listeners hear of a change only from the event
        // raised here, after the new value is in place.
        age = value;
        ageChanged.Raise(*this, nullptr);
    }
    bool ShouldSerializeAge() const { return age > 100; }
    base::Event<Person&, std::nullptr_t>& AgeChanged() { return ageChanged; }
    Ref<Object> Friend() const { return friend_; }
    void SetFriend(Ref<Object> value) { friend_ = value; }
    int Broken() const { throw base::InvalidOperationException(u"broken"); }

    using ObservableObject::OnPropertyChanged;

    static void DescribeAll() {
        base::Describe<Person>(u"test")
            .Property(u"Name", &Person::Name, &Person::SetName)
            .Reset(&Person::ResetName)
            .Attribute(Make<Hint>())
            .Property(u"Age", &Person::Age, &Person::SetAge)
            .Default(18)
            .ShouldSerialize(&Person::ShouldSerializeAge)
            .Changed(&Person::AgeChanged)
            .Property(u"Friend", &Person::Friend, &Person::SetFriend)
            .Default(nullptr)
            .Property(u"Broken", &Person::Broken);
    }

private:
    std::u16string name = u"Ann";
    int age = 18;
    Ref<Object> friend_;
    base::Event<Person&, std::nullptr_t> ageChanged;
};

class PropertyDescriptorTest : public testing::Test {
protected:
    // The properties have to be described before they can be found. Every call describes them
    // again, so doing it twice must be possible.
    static PropertyInfoPropertyDescriptor Find(std::u16string_view name) {
        Person::DescribeAll();
        return PropertyInfoPropertyDescriptor(*base::FindProperty(Person::StaticType(), name));
    }
    Ref<Person> person = Make<Person>();
    PropertyInfoPropertyDescriptor name = Find(u"Name");
    PropertyInfoPropertyDescriptor age = Find(u"Age");
};

TEST_F(PropertyDescriptorTest, ReadsAndWrites) {
    EXPECT_EQ(&name.ComponentType(), &Person::StaticType());
    EXPECT_EQ(&age.PropertyType(), &base::TypeOf<int>());
    EXPECT_TRUE(name.FindAttribute<Hint>());
    EXPECT_FALSE(age.FindAttribute<Hint>());

    name.SetValue(*person, u"Eve");
    EXPECT_EQ(name.GetValue(*person), Value(u"Eve"));
    EXPECT_THROW(name.SetValue(*person, u""), base::ArgumentException);

    std::u16string logged;
    base::LogListener log([&](const std::u16string& line) { logged = line; });
    auto broken = Find(u"Broken");
    EXPECT_TRUE(broken.IsReadOnly());
    // The getter throws, but GetValue logs that and gives null. An exception from a setter does
    // reach the caller, as the empty name above shows.
    EXPECT_TRUE(broken.GetValue(*person).IsNull());
    EXPECT_NE(logged.find(u"broken"), logged.npos);
    EXPECT_THROW(broken.SetValue(*person, 1), base::InvalidOperationException);
}

TEST_F(PropertyDescriptorTest, KnowsDefaults) {
    // Name has neither a default nor a serialization test, so nothing asks for it to be saved. Its
    // reset method alone makes it resettable.
    EXPECT_FALSE(name.ShouldSerializeValue(*person));
    EXPECT_TRUE(name.CanResetValue(*person));
    name.ResetValue(*person);
    EXPECT_EQ(person->Name(), u"Nobody");

    // The age is 18, its default, so there is nothing to reset. At 30 there is, yet
    // ShouldSerializeAge overrules the comparison with the default and refuses, as 30 isn't above
    // 100.
    EXPECT_FALSE(age.CanResetValue(*person));
    person->SetAge(30);
    EXPECT_FALSE(age.ShouldSerializeValue(*person));
    EXPECT_TRUE(age.CanResetValue(*person));
    age.ResetValue(*person);
    EXPECT_EQ(person->Age(), 18);

    auto company = Find(u"Friend");
    EXPECT_FALSE(company.ShouldSerializeValue(*person));
    company.SetValue(*person, Make<Person>());
    EXPECT_TRUE(company.ShouldSerializeValue(*person));
}

TEST_F(PropertyDescriptorTest, TellsEveryListenerOfChanges) {
    std::string told;
    auto first = name.AddValueChanged(*person, [&](Object&) { told += "1"; });
    auto second = name.AddValueChanged(*person, [&](Object&) { told += "2"; });
    auto third = age.AddValueChanged(*person, [&](Object&) { told += "3"; });
    person->SetName(u"Eve");
    EXPECT_EQ(std::exchange(told, {}), "12");
    // An empty name means that any property may have changed, so both Name listeners are told. The
    // Age listener isn't, as it waits for its own event. Names merely begins like Name and must
    // reach nobody.
    person->OnPropertyChanged(u"");
    person->OnPropertyChanged(u"Names");
    EXPECT_EQ(std::exchange(told, {}), "12");
    first.End();
    person->SetAge(3);
    person->SetName(u"Ann");
    EXPECT_EQ(told, "32");
    // An object that isn't a Person gives an inactive subscription, not an error.
    EXPECT_FALSE(name.AddValueChanged(*Make<Hint>(), nullptr).IsActive());
}

}  // namespace
}  // namespace veltramond::ui
