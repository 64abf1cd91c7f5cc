/*
 * Tells whether a file has changed, first by what the file system reports and then by a number
 * drawn from its bytes. FileSight takes the stamp that FileStamp compares. The fingerprints of a
 * file and of a text go through one loop over bytes, so an unsaved text can be held against a file
 * without writing it. A fingerprint of 0 means that none is known.
 */
#include "app/core/known_file.h"

#include "veltramond/base/disk_work.h"
#include "veltramond/base/errors.h"
#include "veltramond/base/files.h"
#include "veltramond/text/model/text_file.h"

#include <cerrno>
#include <chrono>
#include <sys/stat.h>

namespace veltramond::app {

bool FileStamp::IsSame(const FileStamp& other) const {
    // A place of 0 on either side leaves the time to decide: a stamp with place 0 equals one of
    // the same time with place 7 and size 12.
    bool knowsOnlyTime = place == 0 || other.place == 0;
    return time == other.time && (knowsOnlyTime || (place == other.place && size == other.size));
}

bool FileStamp::IsSameFile(const FileStamp& other) const {
    return place != 0 && place == other.place && disk == other.disk;
}

FileSight FileSight::Of(const std::filesystem::path& path) {
    base::DiskWork work(path);
    FileSight sight;
    struct stat status;
    if (stat(path.c_str(), &status) == 0) {
        sight.isFolder = S_ISDIR(status.st_mode);
        auto time = std::chrono::seconds(status.st_mtim.tv_sec) + std::chrono::nanoseconds(status.st_mtim.tv_nsec);
        sight.stamp = {FileStamp::Time::clock::from_sys(std::chrono::sys_time<std::chrono::nanoseconds>(time)),
                       status.st_dev, status.st_ino, static_cast<uint64_t>(status.st_size)};
    } else {
        std::error_code error;
        // Read errno before the calls below, which may overwrite it. Other failures, such as a
        // denied permission, do not count as missing.
        sight.isMissing = errno == ENOENT || errno == ENOTDIR;
        // A bare name like "a.txt" has an empty parent until it is made absolute.
        sight.hasFolder = std::filesystem::is_directory(absolute(path, error).parent_path(), error);
    }
    return sight;
}

base::Task<FileSight> FileSight::OfAsync(std::filesystem::path path) {
    return base::RunInLine(path, [path] { return Of(path); });
}

/// Of what the function writes.
static int64_t FingerprintOf(const base::WriteContent& write) {
    uint64_t number = 0xCBF29CE484222325;
    // The number carries over from call to call, so it does not matter how the writer cuts its
    // pieces.
    write([&](std::string_view bytes) {
        for (unsigned char byte : bytes) number = (number ^ byte) * 0x100000001B3;
    });
    return static_cast<int64_t>(number);
}

int64_t FingerprintOf(const std::filesystem::path& path) {
    try {
        return FingerprintOf([&](const base::TakeBytes& take) { base::ReadFileInPieces(path, take); });
    } catch (const base::InputOutputException&) {
        return 0;
    }
}

int64_t FingerprintOf(const text::StringTree& text, text::LineTerminator lineTerminator, const base::Encoding& encoding) {
    if (text::FindMissingCharacter(text, encoding)) return 0;
    return FingerprintOf([&](const base::TakeBytes& take) { text::EncodeText(text, lineTerminator, encoding, take); });
}

int64_t KnownFile::CountFingerprint() const {
    if (fingerprint != 0 || !text) return fingerprint;
    return FingerprintOf(*text, format.lineTerminator, *format.encoding);
}

}  // namespace veltramond::app
