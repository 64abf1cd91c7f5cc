#include "veltramond/text/parsing/parse_request_dispatcher.h"

#include "veltramond/base/atomic_ref.h"
#include "veltramond/base/clock.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/log.h"
#include "veltramond/base/task.h"
#include "veltramond/text/parsing/parse_request.h"

#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <set>
#include <utility>
#include <vector>

namespace veltramond::text::parsing {

using base::Clock;
using base::Ref;

namespace {

/// Lets go of a target on the thread that asked for the parse: its owner may have done so meanwhile, and documents end on
/// their own thread.
struct HeldTarget {
    Ref<IParseTarget> target;
    const std::shared_ptr<base::Scheduler>& scheduler;

    ~HeldTarget() {
        if (scheduler && target) scheduler->Post([target = std::move(target)] {});
    }
};

}  // namespace

/// The queue with the thread that empties it. One lock guards everything; it is never held while parsers and targets run.
class ParseRequestDispatcher::Queue {
public:
    void Add(Ref<ParseRequest> request);
    bool Wait(std::u16string_view parseHashKey, std::chrono::milliseconds timeout);
    int PendingCount() const;

    void Run();
    void Stop();

private:
    using Duration = Clock::Steady::duration;

    struct Entry {
        Ref<ParseRequest> request;
        /// Of the thread that asked; may be null.
        std::shared_ptr<base::Scheduler> scheduler;
    };

    bool IsPending(std::u16string_view parseHashKey) const;
    /// How long the request has to wait for its job to become quiet.
    Duration RemainingPause(const ParseRequest& request) const;
    /// Takes the first request that need not wait. Without one, tells how long the shortest pause is.
    Entry TakeNext(Duration& pause);
    static void Process(const Entry& entry);

    mutable std::mutex lock;
    std::condition_variable hasWork;
    std::condition_variable hasFinished;
    bool isStopping = false;
    /// Highest priority first, at most one per hash key.
    std::vector<Entry> entries;
    std::optional<std::u16string> runningHashKey;
    ParseRequest* running = nullptr;
    std::thread::id workerId;

    /// The job that was parsed last, and when it was last heard of: its parse ended, or somebody asked for it again.
    std::optional<std::u16string> lastHashKey;
    Clock::Steady lastActivity;
    /// The jobs that somebody waits for. They are not held back.
    std::multiset<std::u16string, std::less<>> awaitedHashKeys;
};

void ParseRequestDispatcher::Queue::Add(Ref<ParseRequest> request) {
    Entry replaced;
    std::lock_guard guard(lock);
    const auto& hashKey = request->ParseHashKey();
    auto isSameJob = [&](const Entry& entry) { return entry.request->ParseHashKey() == hashKey; };
    if (auto older = std::find_if(entries.begin(), entries.end(), isSameJob); older != entries.end()) {
        older->request->SetState(ParseRequestState::Aborted);
        replaced = std::move(*older);
        entries.erase(older);
    }
    if (hashKey == lastHashKey) lastActivity = Clock::Current().SteadyNow();
    request->SetState(ParseRequestState::Queued);
    auto hasLowerPriority = [&](const Entry& entry) { return entry.request->Priority() < request->Priority(); };
    auto place = std::find_if(entries.begin(), entries.end(), hasLowerPriority);
    entries.insert(place, {std::move(request), base::Scheduler::Current()});
    hasWork.notify_one();
}

bool ParseRequestDispatcher::Queue::Wait(std::u16string_view parseHashKey, std::chrono::milliseconds timeout) {
    std::unique_lock guard(lock);
    if (!IsPending(parseHashKey)) return false;
    // A target that asks for its own job would wait for itself.
    if (std::this_thread::get_id() == workerId) return true;
    auto awaited = awaitedHashKeys.emplace(parseHashKey);
    hasWork.notify_one();
    hasFinished.wait_for(guard, timeout, [&] { return isStopping || !IsPending(parseHashKey); });
    awaitedHashKeys.erase(awaited);
    return true;
}

int ParseRequestDispatcher::Queue::PendingCount() const {
    std::lock_guard guard(lock);
    return int(entries.size()) + (runningHashKey ? 1 : 0);
}

bool ParseRequestDispatcher::Queue::IsPending(std::u16string_view parseHashKey) const {
    return runningHashKey == parseHashKey || std::any_of(entries.begin(), entries.end(), [&](const Entry& entry) {
               return entry.request->ParseHashKey() == parseHashKey;
           });
}

ParseRequestDispatcher::Queue::Duration ParseRequestDispatcher::Queue::RemainingPause(const ParseRequest& request) const {
    const auto& hashKey = request.ParseHashKey();
    if (hashKey != lastHashKey || awaitedHashKeys.contains(hashKey)) return Duration::zero();
    return lastActivity + request.RepeatedRequestPause() - Clock::Current().SteadyNow();
}

ParseRequestDispatcher::Queue::Entry ParseRequestDispatcher::Queue::TakeNext(Duration& pause) {
    pause = Duration::max();
    for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
        auto remaining = RemainingPause(*entry->request);
        if (remaining <= Duration::zero()) {
            auto taken = std::move(*entry);
            entries.erase(entry);
            return taken;
        }
        pause = std::min(pause, remaining);
    }
    return {};
}

void ParseRequestDispatcher::Queue::Run() {
    std::unique_lock guard(lock);
    workerId = std::this_thread::get_id();
    while (!isStopping) {
        Duration pause;
        auto entry = TakeNext(pause);
        if (!entry.request) {
            if (entries.empty()) {
                hasWork.wait(guard);
            } else {
                hasWork.wait_for(guard, pause);
            }
            continue;
        }
        runningHashKey = entry.request->ParseHashKey();
        running = entry.request.get();
        running->SetState(ParseRequestState::Processing);
        guard.unlock();
        Process(entry);
        guard.lock();
        running = nullptr;
        lastHashKey = std::exchange(runningHashKey, std::nullopt);
        lastActivity = Clock::Current().SteadyNow();
        if (!isStopping) entry.request->SetState(ParseRequestState::Processed);
        hasFinished.notify_all();
        // What the request held ends outside the lock.
        guard.unlock();
        entry = {};
        guard.lock();
    }
}

void ParseRequestDispatcher::Queue::Process(const Entry& entry) {
    auto& request = *entry.request;
    if (request.IsAbandoned()) return;
    try {
        if (HeldTarget held{request.Target(), entry.scheduler}; held.target) held.target->NotifyParseStarting(request);
        auto parseData = request.Parser()->Parse(request);
        if (HeldTarget held{request.Target(), entry.scheduler}; held.target) {
            held.target->NotifyParseComplete(request, parseData);
        }
    } catch (const base::OperationCanceledException&) {
        // Its document is gone, or the dispatcher ends.
    } catch (...) {
        base::Log(u"Parsing " + request.SourceKey(), std::current_exception());
    }
}

void ParseRequestDispatcher::Queue::Stop() {
    std::vector<Entry> dropped;
    std::lock_guard guard(lock);
    isStopping = true;
    dropped.swap(entries);
    for (const auto& entry : dropped) entry.request->SetState(ParseRequestState::Aborted);
    // A large text takes its parser many seconds.
    if (running) running->SetState(ParseRequestState::Aborted);
    hasWork.notify_all();
    hasFinished.notify_all();
}

ParseRequestDispatcher::ParseRequestDispatcher()
    : queue(std::make_shared<Queue>()), worker([queue = queue] { queue->Run(); }) {}

ParseRequestDispatcher::~ParseRequestDispatcher() {
    queue->Stop();
    if (worker.get_id() == std::this_thread::get_id()) {
        worker.detach();
    } else {
        worker.join();
    }
}

void ParseRequestDispatcher::QueueRequest(Ref<ParseRequest> request) {
    if (!request) throw base::ArgumentNullException(u"request");
    queue->Add(std::move(request));
}

bool ParseRequestDispatcher::WaitForParse(std::u16string_view parseHashKey, std::chrono::milliseconds timeout) {
    return queue->Wait(parseHashKey, timeout);
}

int ParseRequestDispatcher::PendingRequestCount() const {
    return queue->PendingCount();
}

namespace {

base::AtomicRef<ParseRequestDispatcher>& AmbientDispatcher() {
    static base::AtomicRef<ParseRequestDispatcher> dispatcher;
    return dispatcher;
}

}  // namespace

Ref<ParseRequestDispatcher> AmbientParseRequestDispatcherProvider::Dispatcher() {
    return AmbientDispatcher().Load();
}

void AmbientParseRequestDispatcherProvider::SetDispatcher(Ref<ParseRequestDispatcher> value) {
    AmbientDispatcher().Store(std::move(value));
}

}  // namespace veltramond::text::parsing
