/*
 * Defines several file calls of the system in the program itself, so that they arrive here first
 * and can be held up. Each goes through Wait, which blocks on a path with "/asleep/" while the
 * disk sleeps; then Ask passes it on to the next definition of that name, and Open makes the
 * system call itself. All state is in one Disk behind one lock. Two SleepingDisks at a time would
 * share it, and the first to go would wake the disk for both.
 */
#include "app/tests/sleeping_disk.h"

#include <condition_variable>
#include <cstdarg>
#include <cstring>
#include <dlfcn.h>
#include <fcntl.h>
#include <mutex>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <sys/vfs.h>
#include <unistd.h>
#include <utility>

namespace veltramond::app {
namespace {

struct Disk {
    std::mutex lock;
    std::condition_variable woken;
    bool isAsleep = false;
    std::string questionsOfWindow;
    std::function<void()> beforeNextSync;
};
/// Whoever still waits when the process ends may look at it.
Disk& TheDisk() {
    static auto& disk = *new Disk;
    return disk;
}

void Wait(const char* call, const char* path) {
    if (!path || !std::strstr(path, "/asleep/")) return;
    auto& disk = TheDisk();
    std::unique_lock guard(disk.lock);
    // On Linux the main thread is the one whose id equals that of the process.
    if (disk.isAsleep && gettid() == getpid()) {
        disk.questionsOfWindow += std::string(call) + " " + path + "\n";
        return;
    }
    // Waiting gives up the lock, so others can still ask and the destructor can wake the disk.
    disk.woken.wait(guard, [&] { return !disk.isAsleep; });
}

template <class... Rest>
int Ask(const char* call, const char* path, Rest... rest) {
    Wait(call, path);
    // RTLD_NEXT searches behind this program's own definition, which would otherwise call itself
    // without end. The name and argument types must fit the real function exactly, as the cast
    // checks nothing.
    return reinterpret_cast<int (*)(const char*, Rest...)>(dlsym(RTLD_NEXT, call))(path, rest...);
}

int Open(int folder, const char* path, int flags, va_list rest) {
    Wait("open", path);
    // A folder is opened to make the name of a new file safe.
    if ((flags & O_TMPFILE) == O_DIRECTORY) {
        std::unique_lock guard(TheDisk().lock);
        // Taken out under the lock, so it runs once, and called without it, since it may open
        // files and come back here.
        auto act = std::exchange(TheDisk().beforeNextSync, nullptr);
        guard.unlock();
        if (act) act();
    }
    mode_t mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(rest, mode_t) : 0;
    return static_cast<int>(syscall(SYS_openat, folder, path, flags, mode));
}

}  // namespace

SleepingDisk::SleepingDisk() {
    std::lock_guard guard(TheDisk().lock);
    TheDisk().isAsleep = true;
    TheDisk().questionsOfWindow.clear();
}

SleepingDisk::~SleepingDisk() {
    std::lock_guard guard(TheDisk().lock);
    TheDisk().isAsleep = false;
    TheDisk().woken.notify_all();
}

void SleepingDisk::BeforeNextSync(std::function<void()> act) {
    std::lock_guard guard(TheDisk().lock);
    TheDisk().beforeNextSync = std::move(act);
}

std::string SleepingDisk::QuestionsOfWindow() {
    std::lock_guard guard(TheDisk().lock);
    return TheDisk().questionsOfWindow;
}

}  // namespace veltramond::app

// These stand in front of the system's own, also for the libraries.
using veltramond::app::Ask;
extern "C" {
int stat(const char* path, struct stat* status) noexcept {
    return Ask("stat", path, status);
}
int stat64(const char* path, struct stat64* status) noexcept {
    return Ask("stat64", path, status);
}
int lstat(const char* path, struct stat* status) noexcept {
    return Ask("lstat", path, status);
}
int lstat64(const char* path, struct stat64* status) noexcept {
    return Ask("lstat64", path, status);
}
int statfs(const char* path, struct statfs* status) noexcept {
    return Ask("statfs", path, status);
}
int access(const char* path, int mode) noexcept {
    return Ask("access", path, mode);
}
int open(const char* path, int flags, ...) {
    va_list rest;
    va_start(rest, flags);
    int file = veltramond::app::Open(AT_FDCWD, path, flags, rest);
    va_end(rest);
    return file;
}
int open64(const char* path, int flags, ...) {
    va_list rest;
    va_start(rest, flags);
    int file = veltramond::app::Open(AT_FDCWD, path, flags, rest);
    va_end(rest);
    return file;
}
}
