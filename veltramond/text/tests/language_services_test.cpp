#include "veltramond/text/model/service_locator.h"

#include <atomic>
#include <gtest/gtest.h>
#include <thread>

namespace veltramond::text {
namespace {

struct IGreeter {
    INTERFACE(IGreeter)
public:
    virtual ~IGreeter() = default;
};
struct ISinger {
    INTERFACE(ISinger)
public:
    virtual ~ISinger() = default;
};
struct Greeter : base::Object, IGreeter {};
struct Singer : base::Object, IGreeter, ISinger {
    CLASS(Singer, base::Object)
};

struct Locator : ServiceLocator, IGreeter {
    bool* wasDestroyed = nullptr;
    ~Locator() override {
        if (wasDestroyed) *wasDestroyed = true;
    }
};

TEST(LanguageServices, ARegisteredServiceReplacesTheFormerOne) {
    auto locator = base::Make<Locator>();
    std::vector<std::pair<char, base::Ref<base::Object>>> notices;
    auto added = locator->ServiceAdded().Subscribe([&](auto&, auto& e) { notices.emplace_back('+', e.item); });
    auto removed = locator->ServiceRemoved().Subscribe([&](auto&, auto& e) { notices.emplace_back('-', e.item); });

    auto first = base::Make<Greeter>(), second = base::Make<Greeter>();
    EXPECT_FALSE(locator->GetService<IGreeter>());
    locator->UnregisterService<IGreeter>();
    locator->RegisterService<IGreeter>(first);
    locator->RegisterService<IGreeter>(second);
    EXPECT_EQ(locator->GetService<IGreeter>(), second);
    EXPECT_EQ(notices, (decltype(notices){{'+', first}, {'-', first}, {'+', second}}));

    EXPECT_THROW(locator->RegisterService<IGreeter>(nullptr), base::ArgumentNullException);
    EXPECT_EQ(locator->GetService<IGreeter>(), second);
}

TEST(LanguageServices, AllHearOfAServiceWhoeverFails) {
    auto locator = base::Make<Locator>();
    int notices = 0;
    auto failing = locator->ServiceAdded().Subscribe([](auto&, auto&) { throw base::InvalidOperationException(u"no"); });
    auto counting = locator->ServiceAdded().Subscribe([&](auto&, auto&) { ++notices; });
    EXPECT_THROW(locator->RegisterService<IGreeter>(base::Make<Greeter>()), base::InvalidOperationException);
    EXPECT_EQ(notices, 1);
}

TEST(LanguageServices, GetServicesFindsAllOfAKindTheRegisteredOneFirst) {
    auto locator = base::Make<Locator>();
    auto singer = base::Make<Singer>();
    auto greeter = base::Make<Greeter>();
    locator->RegisterService(u"by a key of its own", base::Make<Greeter>());
    locator->RegisterService<ISinger>(singer);
    locator->RegisterService<Singer>(singer);
    locator->RegisterService<IGreeter>(greeter);
    auto greeters = locator->GetServices<IGreeter>();
    ASSERT_EQ(greeters.size(), 3u);
    EXPECT_EQ(greeters[0], greeter);
    EXPECT_EQ(greeters[2], singer);
    EXPECT_EQ(locator->GetAllServiceTypes().size(), 4u);
}

TEST(LanguageServices, ALocatorThatIsItsOwnServiceStillEnds) {
    bool wasDestroyed = false;
    auto locator = base::Make<Locator>();
    locator->wasDestroyed = &wasDestroyed;
    locator->RegisterService<IGreeter>(locator);
    EXPECT_EQ(locator->GetService<IGreeter>(), base::Ref<IGreeter>(locator));
    EXPECT_EQ(locator->GetServices<IGreeter>().size(), 1u);
    locator.reset();
    EXPECT_TRUE(wasDestroyed);
}

TEST(LanguageServices, ReadersAndWritersShareALocator) {
    auto locator = base::Make<Locator>();
    locator->RegisterService<IGreeter>(base::Make<Greeter>());
    std::atomic<bool> isDone = false;
    std::thread reader([&] {
        while (!isDone) ASSERT_TRUE(locator->GetService<IGreeter>());
    });
    for (int i = 0; i < 2000; ++i) locator->RegisterService<IGreeter>(base::Make<Greeter>());
    isDone = true;
    reader.join();
}

}  // namespace
}  // namespace veltramond::text
