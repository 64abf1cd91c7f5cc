/*
 * Checks the notices of an observable list, their passing on through a read-only view, and the use
 * of objects through descriptions found by name. The list tests record what handlers receive and
 * compare it with the operations made. The description test first registers a type with its
 * properties, then makes an object and reads and writes it without naming its class.
 */
#include "veltramond/base/observable_collection.h"

#include "veltramond/base/description.h"
#include "veltramond/base/unicode.h"

#include <gtest/gtest.h>
#include <string>

using namespace veltramond::base;

namespace {

class Person : public ObservableObject {
    CLASS(Person, ObservableObject)
public:
    const std::u16string& Name() const { return name; }
    void SetName(const std::u16string& value) { SetProperty(name, value, u"Name"); }
    int Age() const { return 7; }

private:
    std::u16string name;
};

}  // namespace

TEST(ObservableCollection, EachOperationGivesOneNoticeAfterTheChange) {
    auto list = Make<ObservableCollection<int>>(std::vector{1, 2, 3});
    // Both handlers write to one log, so that the order between property and collection notices is
    // tested too.
    std::string log;
    auto properties = list->PropertyChanged().Subscribe(
        [&](Object&, const PropertyChangedEventArgs& arguments) { log += ToUtf8(arguments.propertyName) + " "; });
    auto changes = list->CollectionChanged().Subscribe([&](Object&, const CollectionChangedEventArgs& arguments) {
        // An entry reads action:old>new#count. Adding 4 to three items gives 0:-1>3#4: no old
        // index, new index 3, and a count of 4 that shows the change was already made when the
        // handler ran.
        log += std::to_string(static_cast<int>(arguments.action)) + ":" + std::to_string(arguments.oldStartingIndex) + ">" +
               std::to_string(arguments.newStartingIndex) + "#" + std::to_string(list->Count()) + " ";
    });
    list->Add(4);
    list->Set(0, 9);
    list->Move(0, 3);
    EXPECT_TRUE(list->Remove(2));
    // Nothing is left to remove, so this must add nothing to the log.
    EXPECT_FALSE(list->Remove(2));
    list->Clear();
    EXPECT_EQ(log, "Count Item[] 0:-1>3#4 Item[] 2:0>0#4 Item[] 3:0>3#4 Count Item[] 1:0>-1#3 Count Item[] 4:-1>-1#0 ");
    EXPECT_THROW(list->RemoveAt(0), ArgumentOutOfRangeException);
}

TEST(ObservableCollection, IsFollowedByItsReadOnlyForm) {
    auto list = Make<ObservableCollection<int>>(std::vector{1, 2});
    auto view = Make<ReadOnlyObservableCollection<int>>(list);
    std::vector<int> counts;
    auto changes = view->CollectionChanged().Subscribe([&](Object& sender, const CollectionChangedEventArgs& change) {
        // The view passes the notice on under its own name; handlers never see the inner list as
        // sender.
        EXPECT_EQ(&sender, view.get());
        counts.push_back(change.newStartingIndex);
    });
    list->Add(3);
    EXPECT_EQ(counts, (std::vector{2}));
    EXPECT_EQ(std::vector(view->begin(), view->end()), (std::vector{1, 2, 3}));
}

TEST(Description, ObjectsAreMadeAndReadByName) {
    // Registration has to come first, since FindType looks the type up by these names. Age gets no
    // setter, which leaves its set function empty below.
    Describe<Person>(u"tests").Maker().Property(u"Name", &Person::Name, &Person::SetName).Property(u"Age", &Person::Age);
    auto person = MakeObject(*FindType(u"tests", u"Person"));
    const auto* name = FindProperty(person->GetType(), u"Name");
    name->set(*person, u"Ada");
    EXPECT_EQ(name->get(*person), Value(u"Ada"));
    EXPECT_THROW(name->set(*person, 5), InvalidCastException);
    const auto* age = FindProperty(person->GetType(), u"Age");
    EXPECT_EQ(age->get(*person), Value(7));
    EXPECT_FALSE(age->set);
    EXPECT_EQ(FindProperty(person->GetType(), u"Size"), nullptr);
    EXPECT_FALSE(CanMakeObject(TypeOf<Object>()));
}
