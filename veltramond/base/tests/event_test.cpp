/*
 * Tests what handlers of an Event may rely on: their order, changes to the list during a raise,
 * exceptions, and ending from other threads. A handler lasts as long as its Subscription, so the
 * tests keep each one in a variable and drop it to unsubscribe. Handlers write to locals of the
 * test, which is why End must not return while one still runs elsewhere.
 */
#include "veltramond/base/event.h"

#include <atomic>
#include <gtest/gtest.h>
#include <stdexcept>
#include <string>
#include <thread>

using namespace veltramond::base;

namespace {

struct Source {
    Event<Source&, const std::string&> changed;
};

}  // namespace

TEST(Event, HandlersMayAddRemoveAndRaiseWhileItIsRaised) {
    Source source;
    std::string log;
    Subscription late, second;
    auto first = source.changed.Subscribe([&](Source& sender, const std::string& text) {
        log += "a" + text;
        if (text != "1") return;
        // Ended before its turn in the running raise, so "b" is missing from the log.
        second.End();
        // Added during raise "1", it is first called by the nested raise "2": the log has c2 but
        // no c1.
        late = sender.changed.Subscribe([&](Source&, const std::string& text) { log += "c" + text; });
        sender.changed.Raise(sender, "2");
    });
    second = source.changed.Subscribe([&](Source&, const std::string& text) { log += "b" + text; });
    // Subscribed last but called first, as -1 goes before handlers without a number.
    auto earlier = source.changed.Subscribe(-1, [&](Source&, const std::string& text) { log += "e" + text; });
    source.changed.Raise(source, "1");
    EXPECT_EQ(log, "e1a1e2a2c2");
    first.End();
    late.End();
    earlier.End();
    EXPECT_FALSE(source.changed.HasHandlers());
}

TEST(Event, AnExceptionStopsTheRestUnlessAllMustRun) {
    Source source;
    int calls = 0;
    auto count = [&](Source&, const std::string&) { ++calls; };
    auto fail = [](Source&, const std::string&) { throw std::runtime_error("no"); };
    auto first = source.changed.Subscribe(count);
    auto second = source.changed.Subscribe(fail);
    auto third = source.changed.Subscribe(count);
    EXPECT_THROW(source.changed.Raise(source, ""), std::runtime_error);
    // Raise stopped at the second handler. RaiseToAll below calls the other two as well, which
    // makes 3, and still passes the exception on.
    EXPECT_EQ(calls, 1);
    EXPECT_THROW(source.changed.RaiseToAll(source, ""), std::runtime_error);
    EXPECT_EQ(calls, 3);
}

TEST(Event, EndingFromAnotherThreadWaitsForTheRunningCall) {
    Source source;
    std::atomic<bool> isRunning = false;
    std::atomic<bool> isDone = false;
    auto subscription = source.changed.Subscribe([&](Source&, const std::string&) {
        isRunning = true;
        // Gives End time to come in the middle of the call. If it didn't wait, isDone would still
        // be false below.
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        isDone = true;
    });
    std::thread raiser([&] { source.changed.Raise(source, ""); });
    while (!isRunning) std::this_thread::yield();
    subscription.End();
    EXPECT_TRUE(isDone);
    raiser.join();
}

TEST(Event, SubscriptionsMayOutliveTheirEvent) {
    // Declared outside the block, so the source and its event are gone when End is called.
    Subscription subscription;
    {
        Source source;
        subscription = source.changed.Subscribe([](Source&, const std::string&) {});
    }
    subscription.End();
    EXPECT_FALSE(subscription.IsActive());
}

TEST(Event, ThreadsMayComeAndGoWhileItIsRaised) {
    Source source;
    std::atomic<bool> isDone = false;
    std::atomic<int> calls = 0;
    auto count = [&](Source&, const std::string&) { ++calls; };
    auto always = source.changed.Subscribe(count);
    std::thread raiser([&] {
        while (!isDone) source.changed.Raise(source, "");
    });
    for (int round = 0; round < 2000; ++round) {
        // Both end with each round, so the list grows and shrinks at either end while the other
        // thread walks it.
        auto first = source.changed.Subscribe(count);
        auto second = source.changed.Subscribe(-1, count);
    }
    isDone = true;
    raiser.join();
    // Reset after the join, so only the one raise below counts: a handler left over would make it
    // more than 1.
    calls = 0;
    source.changed.Raise(source, "");
    EXPECT_EQ(calls, 1);
}
