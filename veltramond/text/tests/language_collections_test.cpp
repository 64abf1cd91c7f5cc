#include "veltramond/text/model/observable_collection.h"
#include "veltramond/text/model/ordering.h"

#include <gtest/gtest.h>
#include <string>
#include <utility>

namespace veltramond::text {
namespace {

/// Writes down each notice: "+0a" before and "*0a" after an item joins, "-0a" and "~0a" for one that leaves.
template <class Collection>
struct Listener {
    explicit Listener(Collection& items) {
        auto note = [this](char16_t mark) {
            return [this, mark](auto&, auto& e) { (((log += mark) += char16_t(u'0' + e.index)) += e.item) += u' '; };
        };
        subscriptions[0] = items.ItemAdding().Subscribe(note(u'+'));
        subscriptions[1] = items.ItemAdded().Subscribe(note(u'*'));
        subscriptions[2] = items.ItemRemoving().Subscribe(note(u'-'));
        subscriptions[3] = items.ItemRemoved().Subscribe(note(u'~'));
    }
    std::u16string TakeLog() { return std::exchange(log, {}); }

    std::u16string log;
    base::Subscription subscriptions[4];
};

TEST(LanguageCollections, EachChangeIsAnnouncedBeforeAndAfter) {
    SimpleObservableCollection<char16_t> items;
    Listener listener(items);
    items.Add(u'a');
    EXPECT_EQ(listener.TakeLog(), u"+0a *0a ");
    items.Set(0, u'a');
    EXPECT_EQ(listener.TakeLog(), u"");
    items.Set(0, u'b');
    EXPECT_EQ(listener.TakeLog(), u"-0a +0b ~0a *0b ");
    items.Insert(0, u'a');
    listener.TakeLog();
    items.Clear();
    EXPECT_EQ(listener.TakeLog(), u"-1b -0a ~1b ~0a ");
    EXPECT_FALSE(items.Remove(u'x'));
    EXPECT_THROW(items.RemoveAt(0), base::ArgumentOutOfRangeException);
}

TEST(LanguageCollections, OnlyASingleListenerMayChangeTheListInANotice) {
    SimpleObservableCollection<char16_t> items;
    auto first = items.ItemAdded().Subscribe([&](auto&, auto& e) {
        if (e.item == u'a') items.Add(u'b');
    });
    items.Add(u'a');
    EXPECT_EQ(items.Count(), 2);
    items.Clear();

    auto second = items.ItemRemoved().Subscribe([](auto&, auto&) {});
    auto third = items.ItemRemoved().Subscribe([](auto&, auto&) {});
    EXPECT_THROW(items.Add(u'a'), base::InvalidOperationException);
    EXPECT_EQ(items.Count(), 1);
    items.Add(u'c');
    EXPECT_EQ(items.Count(), 2);
}

TEST(LanguageCollections, AChangeEndsWhenAListenerHasTakenItsPlaceAway) {
    SimpleObservableCollection<char16_t> items;
    items.Add(u'a');
    auto listener = items.ItemAdding().Subscribe([&](auto&, auto&) { items.Clear(); });
    EXPECT_THROW(items.Add(u'b'), base::ArgumentOutOfRangeException);
    EXPECT_EQ(items.Count(), 0);
}

TEST(LanguageCollections, AReadOnlyListRefusesChanges) {
    struct Frozen : SimpleObservableCollection<char16_t> {
        bool IsReadOnly() const override { return isFrozen; }
        bool isFrozen = false;
    } items;
    items.Add(u'a');
    items.isFrozen = true;
    EXPECT_THROW(items.Add(u'b'), base::NotSupportedException);
    EXPECT_THROW(items.Clear(), base::NotSupportedException);
    EXPECT_FALSE(items.Remove(u'b'));
    EXPECT_EQ(items.Count(), 1);
}

TEST(LanguageCollections, KeyedItemsAreFoundByTheFirstMatch) {
    struct Thing : IKeyedObject {
        explicit Thing(std::u16string key) : key(std::move(key)) {}
        const std::u16string& Key() const override { return key; }
        std::u16string key;
    };
    Thing first(u"same"), second(u"same");
    KeyedSynchronizedCollection<Thing*> items;
    items.Add(&first);
    items.Add(&second);
    EXPECT_EQ(items.Find(u"same"), &first);
    EXPECT_EQ(items.Find(u"Same"), nullptr);
    EXPECT_TRUE(items.Remove(u"same"));
    EXPECT_EQ(items.Find(u"same"), &second);
    EXPECT_FALSE(items.Remove(u"other"));
}

}  // namespace
}  // namespace veltramond::text
