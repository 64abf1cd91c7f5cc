/*
 * Checks how ParseRequestDispatcher orders, replaces, delays and ends the requests given to it.
 * Parsers are plain functions here and results carry just a version number, so a test sees what
 * ran and in which order. Several tests first occupy the worker with Block, queue requests behind
 * it, open the gate and then wait for a job by its key. Gates and counters are shared with the
 * worker by reference, so they have to outlive the jobs that use them.
 */
#include "veltramond/base/clock.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/guid.h"
#include "veltramond/base/log.h"
#include "veltramond/base/task.h"
#include "veltramond/text/model/text_buffer_readers.h"
#include "veltramond/text/parsing/parse_request.h"
#include "veltramond/text/parsing/parse_request_dispatcher.h"
#include "veltramond/text/tests/manual_scheduler.h"

#include <atomic>
#include <condition_variable>
#include <gtest/gtest.h>
#include <mutex>
#include <thread>

using namespace veltramond;
using namespace veltramond::text;
using namespace veltramond::text::parsing;
using namespace std::chrono_literals;

namespace {

/// Opens once, for all who wait.
class Gate {
public:
    void Open() {
        std::lock_guard guard(lock);
        isOpen = true;
        // Notified under the lock: a waiter cannot return and destroy the gate before this call is
        // done.
        opened.notify_all();
    }
    bool Wait() {
        std::unique_lock guard(lock);
        // The predicate covers a gate opened before the wait as well as spurious wakeups; after 10
        // seconds the result is false, so a test can fail instead of hanging.
        return opened.wait_for(guard, 10s, [this] { return isOpen; });
    }

private:
    std::mutex lock;
    std::condition_variable opened;
    bool isOpen = false;
};

struct Result final : base::Object, IParseData {
    explicit Result(int version) : version(version) {}
    int version;
};

/// Runs what the request carries.
class FunctionParser final : public ParserBase {
public:
    using Function = std::function<base::Ref<IParseData>(ParseRequest&)>;
    explicit FunctionParser(Function function) : ParserBase(u"function"), function(std::move(function)) {}
    base::Ref<IParseData> Parse(ParseRequest& request) override { return function(request); }

private:
    Function function;
};

class Target final : public base::Object, public IParseTarget {
public:
    void NotifyParseComplete(ParseRequest&, const base::Ref<IParseData>& parseData) override {
        // Runs before the lock is taken, so it may block without holding up Versions, and if it
        // throws no version is added.
        if (onResult) onResult();
        std::lock_guard guard(lock);
        versions.push_back(base::As<Result>(parseData)->version);
    }
    const base::Guid& UniqueId() const override { return id; }
    std::vector<int> Versions() const {
        std::lock_guard guard(lock);
        return versions;
    }

    // Read without the lock, so it has to be set before the request is queued.
    std::function<void()> onResult;

private:
    base::Guid id = base::Guid::NewGuid();
    mutable std::mutex lock;
    std::vector<int> versions;
};

class ParsingDispatcher : public testing::Test {
protected:
    base::Ref<ParseRequest> MakeRequest(std::u16string source, FunctionParser::Function parse,
                                        const base::Ref<IParseTarget>& target = nullptr) {
        auto reader = base::Make<StringTextBufferReader>(u"");
        auto request = base::Make<ParseRequest>(source, reader, base::Make<FunctionParser>(std::move(parse)), target);
        request->SetRepeatedRequestPause(0ms);
        return request;
    }
    base::Ref<ParseRequest> Queue(base::Ref<ParseRequest> request) {
        dispatcher->QueueRequest(request);
        return request;
    }
    /// Keeps the worker busy until the gate opens.
    void Block(Gate& gate) {
        Gate isRunning;
        Queue(MakeRequest(u"block", [&](ParseRequest&) -> base::Ref<IParseData> {
            isRunning.Open();
            gate.Wait();
            return nullptr;
        }));
        // Returns once the worker is inside the job, so whatever is queued next has to wait behind
        // it. On failure the assertion leaves just this helper, not the test.
        ASSERT_TRUE(isRunning.Wait());
    }

    // Outlives the locals of a test; tests whose worker may still use a local drop it themselves
    // before the end.
    base::Ref<ParseRequestDispatcher> dispatcher = base::Make<ParseRequestDispatcher>();
};

}  // namespace

TEST_F(ParsingDispatcher, RunsTheHighestPriorityFirst) {
    Gate gate;
    Block(gate);
    std::u16string order;
    auto queue = [&](std::u16string name, int priority) {
        // name is copied because the lambda runs after queue has returned; order is shared and
        // read only once the last job is done.
        auto request = MakeRequest(name, [&, name](ParseRequest&) { return order += name, nullptr; });
        request->SetPriority(priority);
        Queue(request);
    };
    queue(u"a", 100);
    queue(u"b", 300);
    queue(u"c", 200);
    queue(u"d", 300);
    EXPECT_EQ(dispatcher->PendingRequestCount(), 5);
    gate.Open();
    // a has the lowest priority, so waiting for it covers the others; b and d share 300 and keep
    // the order they were queued in.
    dispatcher->WaitForParse(u"a:", 10s);
    EXPECT_EQ(order, u"bdca");
    EXPECT_FALSE(dispatcher->IsBusy());
}

TEST_F(ParsingDispatcher, OnlyTheNewestVersionIsParsed) {
    Gate gate;
    Block(gate);
    auto target = base::Make<Target>();
    std::vector<base::Ref<ParseRequest>> requests;
    for (int version = 1; version <= 3; ++version) {
        auto parse = [version](ParseRequest&) { return base::Make<Result>(version); };
        requests.push_back(Queue(MakeRequest(u"document", parse, target)));
    }
    // Requests with the same source and target replace each other: queuing version 3 aborted
    // version 2 while the worker was blocked.
    EXPECT_EQ(requests[1]->State(), ParseRequestState::Aborted);
    EXPECT_EQ(requests[2]->State(), ParseRequestState::Queued);
    gate.Open();
    dispatcher->WaitForParse(requests[2]->ParseHashKey(), 10s);
    EXPECT_EQ(requests[2]->State(), ParseRequestState::Processed);
    EXPECT_EQ(target->Versions(), std::vector{3});
}

TEST_F(ParsingDispatcher, ResultsOfEditsThatAreFasterThanTheParserStayInOrder) {
    auto target = base::Make<Target>();
    std::vector<std::thread> writers;
    std::atomic<int> lastVersion = 0;
    std::mutex editing;
    for (int i = 0; i < 4; ++i) {
        writers.emplace_back([&] {
            for (int edit = 0; edit < 200; ++edit) {
                // Held for both numbering and queuing; otherwise a thread could draw 5, be
                // overtaken by 6 and queue the older version last.
                std::lock_guard guard(editing);
                int version = ++lastVersion;
                Queue(MakeRequest(
                    u"document", [version](ParseRequest&) { return base::Make<Result>(version); }, target));
            }
        });
    }
    for (auto& writer : writers) writer.join();
    while (dispatcher->IsBusy()) std::this_thread::yield();
    auto versions = target->Versions();
    // Versions in between may be skipped, so only the order and the last one, 4 times 200, are
    // certain.
    EXPECT_TRUE(std::is_sorted(versions.begin(), versions.end()));
    EXPECT_EQ(versions.back(), 800);
}

TEST_F(ParsingDispatcher, AJobWaitsUntilItsRequestsPause) {
    base::ManualClock clock;
    auto queue = [&] {
        auto request = MakeRequest(u"document", [](ParseRequest&) { return nullptr; });
        request->SetRepeatedRequestPause(20ms);
        return Queue(request);
    };
    auto waitUntilProcessed = [](const ParseRequest& request) {
        while (request.State() != ParseRequestState::Processed) std::this_thread::yield();
    };
    // The first request runs although the clock stands still; the pause applies to the ones that
    // follow.
    waitUntilProcessed(*queue());
    queue();
    clock.Advance(15ms);
    auto newest = queue();
    // Now 30 ms after the second request but only 15 after the newest, which started the 20 ms
    // anew; the 5 further down complete them.
    clock.Advance(15ms);
    // Real time, which gives the worker a chance to run the job too early.
    std::this_thread::sleep_for(50ms);
    EXPECT_EQ(newest->State(), ParseRequestState::Queued);
    clock.Advance(5ms);
    waitUntilProcessed(*newest);

    // Whoever waits for a job does not wait for that.
    auto awaited = queue();
    dispatcher->WaitForParse(awaited->ParseHashKey(), 10s);
    EXPECT_EQ(awaited->State(), ParseRequestState::Processed);
    // The clock is a local and would go before the fixture's dispatcher.
    dispatcher.reset();
}

TEST_F(ParsingDispatcher, WaitsForThatJobAndNoOther) {
    EXPECT_FALSE(dispatcher->WaitForParse(u"unknown:", 10s));
    Gate gate;
    Block(gate);
    Gate second;
    Queue(MakeRequest(u"second", [&](ParseRequest&) { return second.Wait(), nullptr; }));
    auto awaited = Queue(MakeRequest(u"third", [](ParseRequest&) { return nullptr; }));
    // Opens from another thread because this one is blocked in WaitForParse. The delay keeps the
    // second job running after the first has ended, and neither of them may end the wait for the
    // third.
    std::thread opener([&] {
        gate.Open();
        std::this_thread::sleep_for(10ms);
        second.Open();
    });
    dispatcher->WaitForParse(u"third:", 10s);
    EXPECT_EQ(awaited->State(), ParseRequestState::Processed);
    opener.join();

    Gate late;
    Block(late);
    EXPECT_TRUE(dispatcher->WaitForParse(u"block:", 1ms)) << "There was something to wait for, but no time.";
    late.Open();
    dispatcher.reset();
}

TEST_F(ParsingDispatcher, LogsWhatIsThrownAndGoesOn) {
    std::atomic<int> logged = 0;
    base::LogListener listener([&](const std::u16string&) { ++logged; });
    auto failing =
        Queue(MakeRequest(u"parser", [](ParseRequest&) -> base::Ref<IParseData> { throw std::runtime_error("no"); }));
    auto target = base::Make<Target>();
    target->onResult = [] { throw std::runtime_error("no"); };
    Queue(MakeRequest(
        u"target", [](ParseRequest&) { return base::Make<Result>(1); }, target));
    auto last = Queue(MakeRequest(u"last", [](ParseRequest&) { return nullptr; }));
    dispatcher->WaitForParse(u"last:", 10s);
    EXPECT_EQ(last->State(), ParseRequestState::Processed);
    EXPECT_EQ(failing->State(), ParseRequestState::Processed);
    // One exception comes from a parser and one from a target; neither ends the worker, and the
    // failed parse still counts as processed.
    EXPECT_EQ(logged, 2);
    EXPECT_FALSE(dispatcher->IsBusy());
    dispatcher.reset();
}

TEST_F(ParsingDispatcher, ParsesNothingForTargetsThatAreGone) {
    Gate gate;
    Block(gate);
    std::atomic<bool> wasParsed = false;
    auto request = MakeRequest(
        u"closed", [&](ParseRequest&) { return wasParsed = true, nullptr; }, base::Make<Target>());
    // The only lasting reference was the temporary above, so the target is already gone when the
    // request is queued.
    Queue(request);
    gate.Open();
    dispatcher->WaitForParse(request->ParseHashKey(), 10s);
    EXPECT_FALSE(wasParsed);
}

TEST_F(ParsingDispatcher, TargetsEndOnTheThreadThatAsked) {
    auto scheduler = std::make_shared<ManualScheduler>();
    base::Scheduler::Scope scope(scheduler);
    auto target = base::Make<Target>();
    base::WeakRef<Target> link = target;
    Gate gate;
    Gate isNotified;
    target->onResult = [&] {
        isNotified.Open();
        gate.Wait();
    };
    auto request = Queue(MakeRequest(
        u"document", [](ParseRequest&) { return base::Make<Result>(1); }, target));
    isNotified.Wait();
    // The worker is held inside the callback, so its reference to the target is now the last one.
    target.reset();
    gate.Open();
    dispatcher->WaitForParse(request->ParseHashKey(), 10s);
    EXPECT_FALSE(link.expired()) << "The document's own thread has yet to let go of it.";
    while (scheduler->RunNext()) continue;
    EXPECT_TRUE(link.expired());
}

TEST_F(ParsingDispatcher, MayEndOnItsOwnThread) {
    Gate gate;
    Gate isDone;
    auto target = base::Make<Target>();
    target->onResult = [&, last = dispatcher]() mutable {
        gate.Wait();
        last.reset();
        isDone.Open();
    };
    Queue(MakeRequest(
        u"document", [](ParseRequest&) { return base::Make<Result>(1); }, target));
    // Dropped before the gate opens, so the copy in the callback is the last reference and the
    // dispatcher ends on its worker, a thread that cannot join itself.
    dispatcher.reset();
    gate.Open();
    EXPECT_TRUE(isDone.Wait());
}

TEST_F(ParsingDispatcher, DoesNotWaitForALongParseAtItsEnd) {
    Gate isRunning;
    auto request = Queue(MakeRequest(u"long", [&](ParseRequest& running) -> base::Ref<IParseData> {
        isRunning.Open();
        // Takes at least 10 seconds unless the end of the dispatcher sets the state to Aborted.
        // The parameter is used because request may not be assigned yet when the job starts.
        for (int count = 0; count < 10'000 && running.State() != ParseRequestState::Aborted; ++count) {
            std::this_thread::sleep_for(1ms);
        }
        return nullptr;
    }));
    ASSERT_TRUE(isRunning.Wait());
    dispatcher.reset();
    EXPECT_EQ(request->State(), ParseRequestState::Aborted);
}
