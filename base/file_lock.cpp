/*
 * Claims a file with flock and holds the claim until the FileLock is destroyed.
 */
#include "base/file_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <system_error>
#include <unistd.h>

namespace veltramond::base {

std::unique_ptr<FileLock> FileLock::TryLock(const std::filesystem::path& path) {
    std::error_code error;
    // A failure here is not lost: open then fails too and gives null.
    std::filesystem::create_directories(path.parent_path(), error);
    int descriptor = open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    if (descriptor < 0) return nullptr;
    // Owns the descriptor before flock, so that a refused lock closes it.
    std::unique_ptr<FileLock> claimed(new FileLock(descriptor));
    return flock(descriptor, LOCK_EX | LOCK_NB) == 0 ? std::move(claimed) : nullptr;
}

FileLock::~FileLock() {
    close(descriptor);
}

}  // namespace veltramond::base
