#pragma once

#include <optional>

namespace veltramond::base {

/// While a worker waits for something, another one takes its place. It goes on when there is room for it again. On other
/// threads this does nothing.
class WorkerPause {
public:
    /// A task may stand in the queue, and a disk may not answer for minutes.
    enum class Reason { Task, Disk };

    /// An InvalidOperationException when the worker would wait for ever, since the system gives no thread to another one.
    explicit WorkerPause(Reason reason);
    ~WorkerPause();
    WorkerPause(const WorkerPause&) = delete;

private:
    std::optional<Reason> former;
};

/// Blocks until the worker threads have nothing left to do: for tests that look at what background work leads to.
void WaitForThreadPool();

/// Whether the program ends as soon as the worker threads let it: who only reads or counts may give up then.
bool IsThreadPoolEnding();

}  // namespace veltramond::base
