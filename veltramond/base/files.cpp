/*
 * Reads regular files, turns failures into exceptions that name the file, and converts paths to
 * and from text. ReadFile is built on ReadFileInPieces, which does the opening, the checks and the
 * reading. EscapePath and UnescapePath work on single bytes, so that a name that is not UTF-8
 * survives the way through a text and back.
 */
#include "veltramond/base/files.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/file_descriptor.h"
#include "veltramond/base/home_folder.h"
#include "veltramond/base/unicode.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>

namespace veltramond::base {

static std::u16string Complain(std::u16string_view what, const std::filesystem::path& path, std::u16string_view reason) {
    return std::u16string(what) + u" \"" + FromPath(path) + u"\": " + std::u16string(reason);
}

void FailOnFile(std::u16string_view what, const std::filesystem::path& path, std::u16string_view reason) {
    throw InputOutputException(Complain(what, path, reason));
}

void FailOnFile(std::u16string_view what, const std::filesystem::path& path, int error) {
    throw FileException(Complain(what, path, FromUtf8(std::strerror(error))), error);
}

std::string ReadFile(const std::filesystem::path& path) {
    DiskWork work(path);
    std::string content;
    std::error_code ignored;
    // The size only spares the string from growing step by step. The content may turn out longer
    // or shorter, and without a size it is read all the same.
    if (auto size = std::filesystem::file_size(path, ignored); !ignored) content.reserve(size);
    ReadFileInPieces(path, [&](std::string_view bytes) { content += bytes; });
    return content;
}

void ReadFileInPieces(const std::filesystem::path& path, const TakeBytes& take) {
    DiskWork work(path);
    // Opening a pipe would wait for somebody who writes into it.
    FileDescriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK | O_NOCTTY));
    struct stat status;
    // The status is asked of the open file, not of the path, so the checks below hold for the very
    // file that is read, even if the path is given to another one meanwhile.
    if (!file.IsOpen() || fstat(file.Number(), &status) != 0) FailOnFile(u"Cannot read", path, errno);
    if (S_ISDIR(status.st_mode)) FailOnFile(u"Cannot read", path, EISDIR);
    if (!S_ISREG(status.st_mode)) FailOnFile(u"Cannot read", path, u"It is a pipe or a device, and no file");

    constexpr size_t PieceSize = 1 << 16;
    auto piece = std::make_unique<char[]>(PieceSize);
    size_t length = 0;
    // Some files, such as those of /proc, do not tell their size and come in short pieces: read until nothing comes.
    while (ssize_t count = read(file.Number(), piece.get() + length, PieceSize - length)) {
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) FailOnFile(u"Cannot read", path, errno);
        DiskWork::NoteAnswer();
        length += count;
        // Short reads are gathered until the piece is full. A file of 150000 bytes comes as 65536,
        // 65536 and 18928. The buffer is used again, so `take` must not keep the view.
        if (length < PieceSize) continue;
        take({piece.get(), length});
        length = 0;
    }
    // Runs even with nothing left: an empty file gives one empty piece, and one of exactly 65536
    // bytes a full piece and an empty one.
    take({piece.get(), length});
}

std::filesystem::path StateFolder(std::string_view program) {
    const char* state = std::getenv("XDG_STATE_HOME");
    // It counts only when it is a whole path.
    if (state && *state == '/') return std::filesystem::path(state) / program;
    return HomeFolder() / ".local/state" / program;
}

std::filesystem::path ToPath(std::u16string_view path) {
    return ToUtf8(path);
}
std::u16string FromPath(const std::filesystem::path& path) {
    return FromUtf8(path.native());
}

static constexpr std::u16string_view HexDigits = u"0123456789ABCDEF";

std::u16string EscapePath(const std::filesystem::path& path) {
    std::u16string text;
    for (unsigned char byte : path.native()) {
        // The percent sign is escaped too, or a name that holds "%41" would come back as "A". A
        // space becomes %20.
        if (byte > 0x20 && byte < 0x7F && byte != '%') {
            text += static_cast<char16_t>(byte);
        } else {
            text += {u'%', HexDigits[byte >> 4], HexDigits[byte & 15]};
        }
    }
    return text;
}

std::filesystem::path UnescapePath(std::u16string_view text) {
    std::string bytes;
    for (size_t i = 0; i < text.size(); ++i) {
        // Only a percent sign with two capital hex digits after it is an escape. In "100%" or
        // "%e9" it stays as it is.
        size_t high = text[i] == u'%' && i + 2 < text.size() ? HexDigits.find(text[i + 1]) : HexDigits.npos;
        size_t low = high == HexDigits.npos ? high : HexDigits.find(text[i + 2]);
        if (low == HexDigits.npos) {
            bytes += ToUtf8(text.substr(i, 1));
        } else {
            bytes += static_cast<char>(high << 4 | low);
            // The loop's own step passes the third character. "%E9" gives 14 << 4 | 9, the byte
            // 0xE9.
            i += 2;
        }
    }
    return bytes;
}

}  // namespace veltramond::base
