#include "base/files.h"

#include "base/errors.h"
#include "base/unicode.h"

#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace veltramond::base {
namespace {

[[noreturn]] void Fail(std::u16string_view what, const std::filesystem::path& path, int error = errno) {
    throw InputOutputException(std::u16string(what) + u" \"" + FromPath(path) + u"\": " + FromUtf8(std::strerror(error)));
}

class FileDescriptor {
public:
    explicit FileDescriptor(int number) : number(number) {}
    FileDescriptor(const FileDescriptor&) = delete;
    ~FileDescriptor() {
        if (number >= 0) close(number);
    }
    int Number() const { return number; }
    bool Close() { return close(std::exchange(number, -1)) == 0; }

private:
    int number;
};

// Removes the half-written file unless it has taken its place.
struct TemporaryFile {
    std::string path;
    ~TemporaryFile() {
        if (!path.empty()) unlink(path.c_str());
    }
};

void WriteAll(int file, std::string_view content, const std::filesystem::path& path) {
    while (!content.empty()) {
        ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) Fail(u"Cannot write", path);
        content.remove_prefix(written);
    }
}

/// What new files do not permit. To ask for it, one has to change it for a moment: so that is done only once, and never by
/// two threads, of which one would take the other's change for the truth and make it last.
mode_t PermissionMask() {
    static const mode_t mask = [] {
        mode_t present = umask(0);
        umask(present);
        return present;
    }();
    return mask;
}

}  // namespace

std::string ReadFile(const std::filesystem::path& path) {
    std::string content;
    std::error_code ignored;
    if (auto size = std::filesystem::file_size(path, ignored); !ignored) content.reserve(size);
    ReadFileInPieces(path, [&](std::string_view bytes) { content += bytes; });
    return content;
}

void ReadFileInPieces(const std::filesystem::path& path, const TakeBytes& take) {
    FileDescriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    if (file.Number() < 0) Fail(u"Cannot read", path);
    constexpr size_t PieceSize = 1 << 16;
    auto piece = std::make_unique<char[]>(PieceSize);
    size_t length = 0;
    // Some files, such as those of /proc, do not tell their size and come in short pieces: read until nothing comes.
    while (ssize_t count = read(file.Number(), piece.get() + length, PieceSize - length)) {
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) Fail(u"Cannot read", path);
        length += count;
        if (length < PieceSize) continue;
        take({piece.get(), length});
        length = 0;
    }
    take({piece.get(), length});
}

void WriteFileSafely(const std::filesystem::path& path, std::string_view content) {
    WriteFileSafely(path, [&](const TakeBytes& write) { write(content); });
}

void WriteFileSafely(const std::filesystem::path& path, const std::function<void(const TakeBytes& write)>& writeContent) {
    std::error_code ignored;
    auto target = std::filesystem::weakly_canonical(path, ignored);
    if (target.empty()) target = path;

    struct stat former;
    bool exists = stat(target.c_str(), &former) == 0;
    if (exists && !S_ISREG(former.st_mode)) Fail(u"Cannot write", path, S_ISDIR(former.st_mode) ? EISDIR : EINVAL);
    if (exists && access(target.c_str(), W_OK) != 0) Fail(u"Cannot write", path);

    // Not made from the file's own name, which may be as long as names can be.
    std::string name = (target.parent_path() / ".saving-XXXXXX").string();
    FileDescriptor file(mkostemp(name.data(), O_CLOEXEC));
    if (file.Number() < 0) Fail(u"Cannot write", path);
    TemporaryFile temporary{name};

    writeContent([&](std::string_view bytes) { WriteAll(file.Number(), bytes, path); });
    // The owner changes only where root saves somebody else's file; elsewhere it is ours already.
    if (exists && fchown(file.Number(), former.st_uid, former.st_gid) != 0 && errno != EPERM) Fail(u"Cannot write", path);
    if (fchmod(file.Number(), exists ? former.st_mode & 07777 : 0666 & ~PermissionMask()) != 0) Fail(u"Cannot write", path);
    if (fsync(file.Number()) != 0 || !file.Close()) Fail(u"Cannot write", path);
    if (rename(name.c_str(), target.c_str()) != 0) Fail(u"Cannot write", path);
    temporary.path.clear();
}

std::filesystem::path ToPath(std::u16string_view path) {
    return ToUtf8(path);
}
std::u16string FromPath(const std::filesystem::path& path) {
    return FromUtf8(path.native());
}

}  // namespace veltramond::base
