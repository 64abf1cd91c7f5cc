#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/file_descriptor.h"
#include "veltramond/base/files.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <map>
#include <sys/stat.h>
#include <sys/xattr.h>

namespace veltramond::base {

namespace fs = std::filesystem;

namespace {

/// Beyond a limit for the size of files, the system ends a program that writes on. With this, the write only fails.
class FileSizeSignalBlock {
public:
    FileSizeSignalBlock() {
        sigemptyset(&signal);
        sigaddset(&signal, SIGXFSZ);
        pthread_sigmask(SIG_BLOCK, &signal, &former);
    }
    ~FileSizeSignalBlock() {
        timespec now{};
        sigtimedwait(&signal, nullptr, &now);
        pthread_sigmask(SIG_SETMASK, &former, nullptr);
    }
    FileSizeSignalBlock(const FileSizeSignalBlock&) = delete;

private:
    sigset_t signal;
    sigset_t former;
};

/// The file at the end of a link, whether it exists or not.
fs::path FollowLinks(const fs::path& path) {
    constexpr int MostLinks = 40;
    fs::path target = path;
    std::error_code ignored;
    for (int count = 0; fs::is_symlink(target, ignored); ++count) {
        if (count == MostLinks) FailOnFile(u"Cannot write", path, ELOOP);
        target = target.parent_path() / fs::read_symlink(target, ignored);
    }
    return target;
}

void WriteAll(int file, std::string_view content, const fs::path& path) {
    while (!content.empty()) {
        ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) FailOnFile(u"Cannot write", path, errno);
        DiskWork::NoteAnswer();
        content.remove_prefix(written);
    }
}

/// What else a file system knows about a file, access lists included.
std::map<std::string, std::string> AttributesOf(const std::string& path) {
    std::map<std::string, std::string> attributes;
    std::string names(XATTR_LIST_MAX, '\0');
    names.resize(std::max<ssize_t>(listxattr(path.c_str(), names.data(), names.size()), 0));
    std::string value(XATTR_SIZE_MAX, '\0');
    for (size_t start = 0; start < names.size(); start = names.find('\0', start) + 1) {
        const char* name = names.data() + start;
        ssize_t length = getxattr(path.c_str(), name, value.data(), value.size());
        if (length >= 0) attributes.emplace(name, value.substr(0, length));
    }
    return attributes;
}

/// A file that is to take the place of another one. Until it does, it has no name, so that nothing stays behind when the
/// program is killed. Some network and memory-card file systems know only files with names.
class SuccessorFile {
public:
    SuccessorFile(const fs::path& target, mode_t permissions)
        : name((target.parent_path() / ".saving-").string() + std::to_string(getpid()) + "-" + std::to_string(++count)),
          file(Open(target, permissions)) {}
    ~SuccessorFile() {
        if (isNamed) unlink(name.c_str());
    }

    bool IsOpen() const { return file.IsOpen(); }
    int Number() const { return file.Number(); }

    /// Answers whether it could become like the other one in all but the content.
    bool Resemble(const fs::path& other, const struct stat& status) {
        if (fchown(Number(), status.st_uid, status.st_gid) != 0) return false;
        // The folder may have given it some already.
        auto wanted = AttributesOf(other), present = AttributesOf(SystemPath());
        for (const auto& [attribute, value] : present) {
            if (!wanted.contains(attribute) && fremovexattr(Number(), attribute.c_str()) != 0) return false;
        }
        for (const auto& [attribute, value] : wanted) {
            auto same = present.find(attribute);
            if (same != present.end() && same->second == value) continue;
            if (fsetxattr(Number(), attribute.c_str(), value.data(), value.size(), 0) != 0) return false;
        }
        return fchmod(Number(), status.st_mode & 07777) == 0;
    }

    /// Answers whether it has taken the place and the name.
    bool Replace(const fs::path& target) {
        if (!isNamed && linkat(AT_FDCWD, SystemPath().c_str(), AT_FDCWD, name.c_str(), AT_SYMLINK_FOLLOW) != 0) return false;
        isNamed = true;
        if (!file.Close() || rename(name.c_str(), target.c_str()) != 0) return false;
        isNamed = false;
        FileDescriptor folder(open(FolderOf(target).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
        if (folder.IsOpen()) fsync(folder.Number());  // the new name, too, is to survive a power cut
        return true;
    }

private:
    static std::string FolderOf(const fs::path& target) { return target.has_parent_path() ? target.parent_path() : "."; }

    int Open(const fs::path& target, mode_t permissions) {
        bool canNameLater = access(SystemFolder, X_OK) == 0;
        if (canNameLater) {
            int number = open(FolderOf(target).c_str(), O_TMPFILE | O_WRONLY | O_CLOEXEC, permissions);
            bool isUnknown = number < 0 && (errno == EOPNOTSUPP || errno == EISDIR || errno == EINVAL);
            if (!isUnknown) return number;
        }
        int number = open(name.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, permissions);
        isNamed = number >= 0;
        return number;
    }
    std::string SystemPath() const { return SystemFolder + std::to_string(Number()); }

    static constexpr const char* SystemFolder = "/proc/self/fd/";
    static inline std::atomic<int> count = 0;

    std::string name;
    bool isNamed = false;
    FileDescriptor file;
};

/// Where the old content is kept while the new one is written over it: the first place, and those for when a save that was
/// killed has left something there.
fs::path CopyOf(const fs::path& target, int number) {
    std::error_code ignored;
    auto whole = fs::weakly_canonical(target, ignored);
    std::string folder = std::to_string(fs::hash_value(whole));
    if (number > 1) folder += "-" + std::to_string(number);
    return StateFolder() / "cut-files" / folder / whole.filename();
}

void RemoveCopy(const fs::path& copy) {
    std::error_code ignored;
    fs::remove(copy, ignored);
    fs::remove(copy.parent_path(), ignored);
}

/// A place that belongs to nobody else from now on.
fs::path TakePlaceForCopy(const fs::path& target) {
    std::error_code error;
    fs::create_directories(StateFolder() / "cut-files", error);
    for (int number = 1;; ++number) {
        auto copy = CopyOf(target, number);
        if (fs::create_directory(copy.parent_path(), error)) return copy;
        if (error) FailOnFile(u"Cannot write", copy, error.value());
    }
}

/// Answers where it is.
fs::path KeepCopy(const fs::path& target) {
    auto copy = TakePlaceForCopy(target);
    constexpr mode_t OnlyTheUser = 0600;
    try {
        SuccessorFile file(copy, OnlyTheUser);
        if (!file.IsOpen()) FailOnFile(u"Cannot write", copy, errno);
        ReadFileInPieces(target, [&](std::string_view bytes) { WriteAll(file.Number(), bytes, copy); });
        if (fsync(file.Number()) != 0 || !file.Replace(copy)) FailOnFile(u"Cannot write", copy, errno);
    } catch (...) {
        RemoveCopy(copy);
        throw;
    }
    return copy;
}

/// Undoes what was written over the start of a file. What lies behind that is still there, unless the file has been cut.
void Restore(int file, const fs::path& target, const fs::path& copy) {
    auto length = static_cast<off_t>(fs::file_size(copy));
    bool isCut = static_cast<off_t>(fs::file_size(target)) < length;
    off_t changed = isCut ? length : lseek(file, 0, SEEK_CUR);
    lseek(file, 0, SEEK_SET);
    ReadFileInPieces(copy, [&](std::string_view bytes) {
        bytes = bytes.substr(0, changed);
        WriteAll(file, bytes, target);
        changed -= static_cast<off_t>(bytes.size());
    });
    if (ftruncate(file, length) != 0 || fsync(file) != 0) FailOnFile(u"Cannot write", target, errno);
}

/// Answers false when the old content is to stay.
bool WriteOver(const fs::path& target, const WriteContent& writeContent, const std::function<bool()>& mayReplace) {
    FileDescriptor file(open(target.c_str(), O_WRONLY | O_CLOEXEC));
    if (!file.IsOpen()) FailOnFile(u"Cannot write", target, errno);
    auto copy = KeepCopy(target);
    if (!mayReplace()) {
        RemoveCopy(copy);
        return false;
    }
    try {
        writeContent([&](std::string_view bytes) { WriteAll(file.Number(), bytes, target); });
        bool isWhole = ftruncate(file.Number(), lseek(file.Number(), 0, SEEK_CUR)) == 0 && fsync(file.Number()) == 0;
        if (!isWhole) FailOnFile(u"Cannot write", target, errno);
    } catch (...) {
        try {
            Restore(file.Number(), target, copy);
        } catch (const std::exception&) {
            FailOnFile(u"Only a part was written of", target, u"What it held before is in \"" + FromPath(copy) + u"\"");
        }
        RemoveCopy(copy);
        throw;
    }
    RemoveCopy(copy);
    return true;
}

}  // namespace

void WriteFileSafely(const fs::path& path, std::string_view content) {
    WriteFileSafely(path, [&](const TakeBytes& write) { write(content); });
}

bool WriteFileSafely(const fs::path& path, const WriteContent& writeContent, const std::function<bool()>& mayReplace) {
    DiskWork work(path, DiskWork::Kind::Write);
    FileSizeSignalBlock signalBlock;
    auto target = FollowLinks(path);
    struct stat former;
    bool exists = stat(target.c_str(), &former) == 0;
    if (exists && S_ISDIR(former.st_mode)) FailOnFile(u"Cannot write", path, EISDIR);
    if (exists && !S_ISREG(former.st_mode)) FailOnFile(u"Cannot write", path, u"It is a pipe or a device, and no file");
    if (exists && access(target.c_str(), W_OK) != 0) FailOnFile(u"Cannot write", path, errno);
    // The other names of a file would keep the old content.
    if (exists && former.st_nlink > 1) return WriteOver(target, writeContent, mayReplace);

    SuccessorFile file(target, exists ? 0600 : 0666);
    if (!file.IsOpen()) {
        bool permitsOnlyChanges = exists && (errno == EACCES || errno == EPERM);
        if (permitsOnlyChanges) return WriteOver(target, writeContent, mayReplace);
        FailOnFile(u"Cannot write", path, errno);
    }
    if (exists && !file.Resemble(target, former)) return WriteOver(target, writeContent, mayReplace);
    writeContent([&](std::string_view bytes) { WriteAll(file.Number(), bytes, path); });
    if (fsync(file.Number()) != 0) FailOnFile(u"Cannot write", path, errno);
    DiskWork::NoteAnswer();
    if (!mayReplace()) return false;
    if (file.Replace(target)) return true;
    if (!exists) FailOnFile(u"Cannot write", path, errno);
    // Some keep their place, such as a file that a container has mounted by itself.
    return WriteOver(target, writeContent, mayReplace);
}

std::vector<fs::path> FindCopiesOfCutFile(const fs::path& path) {
    DiskWork work(path);
    std::error_code ignored;
    auto target = FollowLinks(path);
    std::vector<fs::path> copies;
    for (int number = 1;; ++number) {
        auto copy = CopyOf(target, number);
        if (!fs::exists(copy.parent_path(), ignored)) return copies;
        if (fs::exists(copy, ignored)) copies.push_back(copy);
    }
}

}  // namespace veltramond::base
