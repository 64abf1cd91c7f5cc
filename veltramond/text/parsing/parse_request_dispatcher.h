#pragma once

#include "veltramond/base/object.h"

#include <chrono>
#include <memory>
#include <string>
#include <string_view>
#include <thread>

namespace veltramond::text::parsing {

class ParseRequest;

/// Runs parse requests on one background thread: the one with the highest priority first, only the newest of each job, and a
/// job that is requested again and again only once its requests have paused. The result goes to the request's target on that
/// thread. What a parser or a target throws is logged, and the work goes on.
class ParseRequestDispatcher : public base::Object {
public:
    ParseRequestDispatcher();
    /// Drops what is queued and waits for the parse that is running.
    ~ParseRequestDispatcher() override;

    /// Takes the place of a queued request for the same job, which is aborted. Any thread may queue.
    void QueueRequest(base::Ref<ParseRequest> request);

    /// Waits until no request with this hash key is queued or running, without holding it back any longer; gives up after
    /// the timeout. Answers whether there was anything to wait for.
    bool WaitForParse(std::u16string_view parseHashKey, std::chrono::milliseconds timeout = std::chrono::milliseconds(250));

    /// The requests that are queued or running.
    int PendingRequestCount() const;
    bool IsBusy() const { return PendingRequestCount() > 0; }

private:
    class Queue;

    // Shared with the worker, which outlives the dispatcher when a target is the last to let go of it.
    std::shared_ptr<Queue> queue;
    std::thread worker;
};

/// Where everybody finds the dispatcher of the process. Without one, requests are parsed at once by whoever makes them.
class AmbientParseRequestDispatcherProvider {
public:
    static base::Ref<ParseRequestDispatcher> Dispatcher();
    /// The program puts one in place when it starts, and null before it ends.
    static void SetDispatcher(base::Ref<ParseRequestDispatcher> value);
};

}  // namespace veltramond::text::parsing
