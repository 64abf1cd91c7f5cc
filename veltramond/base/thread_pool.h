#pragma once

namespace veltramond::base {

/// While a worker waits for something, another one takes its place. On other threads it does nothing.
class WorkerPause {
public:
    /// A task may stand in the queue. A disk may not answer for minutes, and the end of the program does not wait for that.
    enum class Reason { Task, Disk };

    explicit WorkerPause(Reason reason);
    ~WorkerPause();
    WorkerPause(const WorkerPause&) = delete;

private:
    Reason reason;
};

/// Blocks until the worker threads have nothing left to do: for tests that look at what background work leads to.
void WaitForThreadPool();

/// Whether the program ends as soon as the worker threads let it: who only reads or counts may give up then.
bool IsThreadPoolEnding();

}  // namespace veltramond::base
