#pragma once

#include "veltramond/base/task.h"
#include "veltramond/base/thread_pool.h"

#include <atomic>
#include <chrono>
#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

namespace veltramond::base {

/// Stands around whatever asks a disk, on a worker thread. A share whose server sleeps may not answer for minutes: as long
/// as that lasts, another worker takes this one's place. What reads and writes in files.h has its own.
class DiskWork {
public:
    /// About a file or a folder.
    explicit DiskWork(std::filesystem::path path);
    ~DiskWork();
    DiskWork(const DiskWork&) = delete;

    /// The disk has answered to a part of what this thread asks.
    static void NoteAnswer();

    /// Whether the disk has not answered for a second about the file, or one in the folder.
    static bool IsStuck(const std::filesystem::path& path);
    /// Whether that is so wherever somebody asks.
    static bool IsEachStuck();

private:
    bool IsStuck() const;

    std::filesystem::path path;
    std::chrono::steady_clock::time_point lastAnswer = std::chrono::steady_clock::now();
    DiskWork* outer;
    std::optional<WorkerPause> pause;
};

/// Runs the function, which asks the disk about the path, on a worker thread.
template <class Function>
auto AskDisk(std::filesystem::path path, Function function) {
    return RunOnThreadPool([path = std::move(path), function = std::move(function)]() mutable {
        DiskWork work(std::move(path));
        return function();
    });
}

/// Waits for the end of some work, or until the disk is stuck.
class DiskPatience {
public:
    static std::shared_ptr<DiskPatience> Begin(std::vector<std::filesystem::path> paths);
    /// The first end counts.
    void End(bool isDone);
    Task<bool> IsDone() const { return end.Result(); }

private:
    std::atomic<bool> hasEnded = false;
    TaskSource<bool> end;
};

/// Ends with the task, or when the disk of one of the paths does not answer: then the task goes on, and the answer is false.
template <class T>
Task<bool> EndsUnlessStuck(Task<T> task, std::vector<std::filesystem::path> paths) {
    if (task.IsCompleted()) return CompletedTask(true);
    auto patience = DiskPatience::Begin(std::move(paths));
    auto follow = [](Task<T> followed, std::shared_ptr<DiskPatience> waiting) -> Task<> {
        try {
            co_await followed;
        } catch (...) {  // It reaches whoever awaits the task itself.
        }
        waiting->End(true);
    };
    follow(std::move(task), patience).Forget();
    return patience->IsDone();
}

}  // namespace veltramond::base
