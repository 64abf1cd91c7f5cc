#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <set>
#include <thread>

namespace veltramond::base {

struct FileChange {
    /// Empty when any file may have changed.
    std::filesystem::path file;
    /// Somebody has written or replaced it, and is done; else it has gone from its place.
    bool isWritten = true;
};

/// Tells when somebody has written, replaced, moved or deleted a file of certain folders, and only once the writer is done.
/// Folders that other machines write into are not watched: the system would tell of this machine's changes only.
class FileWatcher {
public:
    /// Runs on the thread that has made the watcher, which has a scheduler.
    using Changed = std::function<void(const FileChange& change)>;

    explicit FileWatcher(Changed changed);
    ~FileWatcher();
    FileWatcher(const FileWatcher&) = delete;

    /// Watches these folders as soon as possible, and no others.
    void SetFolders(const std::set<std::filesystem::path>& folders);

private:
    class Watch;
    std::shared_ptr<Watch> watch;
    std::jthread thread;
};

}  // namespace veltramond::base
