#include "veltramond/text/model/property_dictionary.h"

#include <gtest/gtest.h>
#include <latch>
#include <thread>

namespace veltramond::text {
namespace {

struct Thing : base::Object {};

TEST(LanguagePropertyDictionary, AddsReplacesAndRemoves) {
    PropertyDictionary properties;
    properties.Add(u"width", 5);
    EXPECT_THROW(properties.Add(u"width", 6), base::ArgumentException);
    EXPECT_EQ(properties.Get(u"width").As<int>(), 5);
    properties.Set(u"width", 7);
    EXPECT_EQ(properties.TryGetValue<int>(u"width"), 7);
    EXPECT_THROW(properties.TryGetValue<bool>(u"width"), base::InvalidCastException);
    EXPECT_TRUE(properties.Remove(u"width"));
    EXPECT_FALSE(properties.Remove(u"width"));
    EXPECT_EQ(properties.TryGetValue<int>(u"width"), std::nullopt);
    EXPECT_THROW(properties.Get(u"width"), base::KeyNotFoundException);
}

TEST(LanguagePropertyDictionary, AValueThatIsRefusedMayCallTheDictionaryAsItEnds) {
    PropertyDictionary properties;
    struct Caller : base::Object {
        explicit Caller(PropertyDictionary& properties) : properties(properties) {}
        ~Caller() override { properties.Remove(u"key"); }
        PropertyDictionary& properties;
    };
    properties.Add(u"key", 1);
    EXPECT_THROW(properties.Add(u"key", base::Make<Caller>(properties)), base::ArgumentException);
    EXPECT_FALSE(properties.ContainsKey(u"key"));
}

TEST(LanguagePropertyDictionary, SingletonsAreMadeOnceAndNullIsNotStored) {
    PropertyDictionary properties;
    EXPECT_FALSE(properties.GetOrCreateSingleton(u"thing", [] { return base::Ref<Thing>(); }));
    EXPECT_FALSE(properties.ContainsKey(u"thing"));
    auto thing = properties.GetOrCreateSingleton(u"thing", [] { return base::Make<Thing>(); });
    EXPECT_EQ(properties.GetOrCreateSingleton(u"thing", [] { return base::Make<Thing>(); }), thing);

    properties.Set(u"same", thing);
    properties.Set(u"other", base::Make<Thing>());
    properties.RemoveObject(*thing);
    EXPECT_EQ(properties.Keys(), std::vector<base::Value>{u"other"});
}

TEST(LanguagePropertyDictionary, TwoThreadsThatAskAtOnceGetTheSameObject) {
    PropertyDictionary properties;
    std::latch bothCreate(2);
    base::Ref<Thing> things[2];
    auto ask = [&](int index) {
        things[index] = properties.GetOrCreateSingleton(u"thing", [&] {
            bothCreate.arrive_and_wait();
            return base::Make<Thing>();
        });
    };
    std::thread other(ask, 0);
    ask(1);
    other.join();
    EXPECT_TRUE(things[0]);
    EXPECT_EQ(things[0], things[1]);
}

}  // namespace
}  // namespace veltramond::text
