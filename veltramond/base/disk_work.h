#pragma once

#include "veltramond/base/task.h"
#include "veltramond/base/thread_pool.h"

#include <atomic>
#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace veltramond::base {

/// Stands around whatever asks a disk, on a worker thread. A share whose server sleeps may not answer for minutes: as long
/// as that lasts, another worker takes this one's place. What reads and writes in files.h has its own.
class DiskWork {
public:
    enum class Kind { Read, Write };

    /// About a file or a folder.
    explicit DiskWork(std::filesystem::path path, Kind kind = Kind::Read);
    ~DiskWork();
    DiskWork(const DiskWork&) = delete;

    /// The disk has answered to a part of what this thread asks.
    static void NoteAnswer();

    /// Whether the disk has not answered for a second about the file, or one in the folder. It may only be slow.
    static bool IsStuck(const std::filesystem::path& path);

    /// The files that are being written now, first the one whose disk has been silent for longest. The end of the process
    /// waits for them, up to a minute without an answer: who can show something shows these, and lets the user leave.
    static std::vector<std::filesystem::path> Writes();
    /// The user leaves: the process ends without what is stuck.
    static void LeaveStuckWrites();
    /// For the end of the process, when nobody does anything but wait, some perhaps for what others ask a disk.
    static bool IsWorthWaiting(bool isAnswerNeeded);

private:
    friend class DiskPatience;

    std::chrono::steady_clock::duration Silence() const { return std::chrono::steady_clock::now() - lastAnswer; }
    /// Also those files that stand in line behind them.
    static std::set<std::string> FindStuckFiles();

    std::filesystem::path path;
    Kind kind;
    std::chrono::steady_clock::time_point lastAnswer = std::chrono::steady_clock::now();
    DiskWork* outer;
    std::optional<WorkerPause> pause;
};

/// Queues work for the worker threads that has to do with a file. Thousands of files on a slow disk would take as many
/// threads: a few dozen have their turn, and the others stand in line. Who came last is the next: that is what the user
/// wants now.
void PostInLine(std::filesystem::path path, std::function<void()> function);

/// Runs the function, which also reads the file, on a worker thread when its turn has come.
template <class Function>
auto RunInLine(std::filesystem::path path, Function function) {
    auto post = [&](std::function<void()> work) { PostInLine(std::move(path), std::move(work)); };
    return RunLater(post, std::move(function));
}

/// Runs the function, which only asks the disk about the path, on a worker thread when its turn has come.
template <class Function>
auto AskDisk(std::filesystem::path path, Function function) {
    return RunInLine(path, [path, function = std::move(function)]() mutable {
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
    /// On a thread of its own, as long as somebody waits.
    static void LookOut();

    std::atomic<bool> hasEnded = false;
    TaskSource<bool> end;
};

/// Ends with the task, or when the disk of one of the paths does not answer for a second: then the task goes on, and the
/// answer is false.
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
