#pragma once

#include <filesystem>
#include <memory>

namespace veltramond::base {

/// A file that only one process holds at a time. It is let go when this ends, or the process, however that ends.
class FileLock {
public:
    /// Null when another process holds the file, or somebody else in this one. Makes the file and its folder if needed; a
    /// FileException when that cannot be done.
    static std::unique_ptr<FileLock> TryLock(const std::filesystem::path& path);
    ~FileLock();
    FileLock(const FileLock&) = delete;

private:
    explicit FileLock(int descriptor) : descriptor(descriptor) {}

    int descriptor;
};

}  // namespace veltramond::base
