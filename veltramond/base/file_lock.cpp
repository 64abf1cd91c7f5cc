#include "veltramond/base/file_lock.h"

#include "veltramond/base/file_descriptor.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <system_error>
#include <unistd.h>

namespace veltramond::base {

std::unique_ptr<FileLock> FileLock::TryLock(const std::filesystem::path& path) {
    std::error_code folderFailure;
    std::filesystem::create_directories(path.parent_path(), folderFailure);
    int descriptor = open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    // A file that may not be written can be held all the same.
    int failure = descriptor < 0 ? errno : 0;
    if (failure != 0) descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor < 0 && folderFailure) FailOnFile(u"Cannot make the folder", path.parent_path(), folderFailure.value());
    if (descriptor < 0) FailOnFile(u"Cannot open", path, failure);
    std::unique_ptr<FileLock> claimed(new FileLock(descriptor));
    // Some file systems know no locks, so nobody else has one either.
    bool isHeld = flock(descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
    return isHeld ? nullptr : std::move(claimed);
}

FileLock::~FileLock() {
    close(descriptor);
}

}  // namespace veltramond::base
