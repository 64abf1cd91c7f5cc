/*
 * Turns inotify events into calls of `changed` on the thread that made the watcher. SetFolders
 * notes the wanted folders and asks the disk of each new one; Add then starts the watch, whose
 * number leads from an event back to its folder. A second thread waits in Run, gathers events by
 * file in ReadEvents and passes them to Tell, which posts them to the scheduler. `lock` guards
 * `wanted`, `asked` and `numbers`, which both threads use.
 */
#include "veltramond/base/file_watcher.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/file_descriptor.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <linux/magic.h>
#include <map>
#include <mutex>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/inotify.h>
#include <sys/vfs.h>
#include <vector>

namespace veltramond::base {

/// Whether other machines may write there.
static bool IsShared(const std::filesystem::path& folder) {
    constexpr uint32_t SharedFileSystems[] = {NFS_SUPER_MAGIC,  SMB_SUPER_MAGIC, CIFS_SUPER_MAGIC, SMB2_SUPER_MAGIC,
                                              FUSE_SUPER_MAGIC, V9FS_MAGIC,      CEPH_SUPER_MAGIC, AFS_SUPER_MAGIC,
                                              AFS_FS_MAGIC,     CODA_SUPER_MAGIC};
    struct statfs status;
    // A folder that cannot be asked counts as shared and stays unwatched. Add enters it nowhere,
    // so the next SetFolders tries it again.
    if (statfs(folder.c_str(), &status) != 0) return true;
    const auto* shared = std::ranges::find(SharedFileSystems, static_cast<uint32_t>(status.f_type));
    return shared != std::end(SharedFileSystems);
}

/// What the watcher and its thread share.
class FileWatcher::Watch : public std::enable_shared_from_this<Watch> {
public:
    explicit Watch(Changed changed) : changed(std::move(changed)), scheduler(Scheduler::Current()) {}

    void SetFolders(const std::set<std::filesystem::path>& folders) {
        std::lock_guard guard(lock);
        wanted = folders;
        std::erase_if(numbers, [&](const auto& entry) {
            if (wanted.contains(entry.first)) return false;
            RemoveUnlessUsed(entry.second);
            return true;
        });
        for (const auto& folder : wanted) {
            // Passes over folders that are watched already and those whose answer is still to
            // come, so that a second call meanwhile does not ask twice.
            if (numbers.contains(folder) || !asked.insert(folder).second) continue;
            auto add = [self = shared_from_this(), folder] {
                // Something may have changed just before.
                if (self->Add(folder)) self->Tell({.file = {}, .isWritten = false});
            };
            AskDisk(folder, std::move(add)).Forget();
        }
    }

    void Run() {
        pollfd waits[] = {{events.Number(), POLLIN, 0}, {end.Number(), POLLIN, 0}};
        for (;;) {
            if (poll(waits, std::size(waits), -1) < 0 && errno != EINTR) return;
            // Checked before the events are read, so that End stops the thread even while changes
            // keep coming.
            if (waits[1].revents != 0) return;
            for (const auto& [file, isWritten] : ReadEvents()) Tell({file, isWritten});
        }
    }
    /// On the thread that has made the watcher, which is the one that runs the scheduler's work.
    void End() {
        changed = nullptr;
        eventfd_write(end.Number(), 1);
    }

private:
    static constexpr uint32_t Mask =
        IN_CLOSE_WRITE | IN_MOVED_TO | IN_MOVED_FROM | IN_DELETE | IN_ONLYDIR | IN_DELETE_SELF | IN_MOVE_SELF;

    /// Answers whether it is watched now.
    bool Add(const std::filesystem::path& folder) {
        // statfs may wait long for a disk, so it runs before the lock is taken, which SetFolders
        // needs as well.
        bool isShared = IsShared(folder);
        std::lock_guard guard(lock);
        asked.erase(folder);
        if (isShared || !wanted.contains(folder)) return false;
        int number = inotify_add_watch(events.Number(), folder.c_str(), Mask);
        if (number >= 0) numbers[folder] = number;
        return number >= 0;
    }
    /// Two names of a folder have the same number.
    void RemoveUnlessUsed(int number) {
        // The name being dropped is still in `numbers` here, so only names that are still wanted
        // count.
        bool isUsed = std::ranges::any_of(
            numbers, [&](const auto& other) { return other.second == number && wanted.contains(other.first); });
        if (!isUsed) inotify_rm_watch(events.Number(), number);
    }
    void Tell(const FileChange& change) {
        // Work still queued when the watcher ends finds no Watch or no `changed`, and does
        // nothing.
        scheduler->Post([self = weak_from_this(), change] {
            auto watch = self.lock();
            if (watch && watch->changed) watch->changed(change);
        });
    }

    /// With each file, whether it was written last.
    std::map<std::filesystem::path, bool> ReadEvents() {
        alignas(inotify_event) char buffer[16384];
        std::map<std::filesystem::path, bool> files;
        ssize_t length = read(events.Number(), buffer, sizeof(buffer));
        std::lock_guard guard(lock);
        for (ssize_t start = 0; start < length;) {
            inotify_event event;
            std::memcpy(&event, buffer + start, sizeof(event));
            const char* name = buffer + start + sizeof(event);
            start += static_cast<ssize_t>(sizeof(event) + event.len);
            // The empty path stands for any file: events were lost, or the folder itself has gone.
            if (event.mask & (IN_Q_OVERFLOW | IN_DELETE_SELF | IN_MOVE_SELF)) files[{}] = true;
            // A folder that is gone may come back, and is a new one then.
            if (event.mask & IN_MOVE_SELF) inotify_rm_watch(events.Number(), event.wd);
            // Once the number is forgotten, the next SetFolders can watch the folder anew.
            if (event.mask & (IN_IGNORED | IN_MOVE_SELF)) {
                std::erase_if(numbers, [gone = event.wd](const auto& entry) { return entry.second == gone; });
            }
            if (event.len == 0) continue;
            // Each name of the folder gets its own entry, and a later event replaces an earlier
            // one: a file deleted and then written within one read is told once, as written.
            for (const auto& [folder, number] : numbers) {
                if (number == event.wd) files[folder / name] = (event.mask & (IN_CLOSE_WRITE | IN_MOVED_TO)) != 0;
            }
        }
        return files;
    }

    Changed changed;
    const std::shared_ptr<Scheduler> scheduler;
    FileDescriptor events{inotify_init1(IN_CLOEXEC | IN_NONBLOCK)};
    FileDescriptor end{eventfd(0, EFD_CLOEXEC)};
    std::mutex lock;
    std::set<std::filesystem::path> wanted;
    /// Those whose disk has not answered yet.
    std::set<std::filesystem::path> asked;
    std::map<std::filesystem::path, int> numbers;
};

FileWatcher::FileWatcher(Changed changed) : watch(std::make_shared<Watch>(std::move(changed))) {
    thread = std::jthread([this] { watch->Run(); });
}

FileWatcher::~FileWatcher() {
    // Wakes the thread from its wait. The members go after this, `thread` first, and its
    // destructor waits until Run has returned; without End it would wait forever.
    watch->End();
}

void FileWatcher::SetFolders(const std::set<std::filesystem::path>& folders) {
    watch->SetFolders(folders);
}

}  // namespace veltramond::base
