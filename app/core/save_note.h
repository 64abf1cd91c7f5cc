#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

namespace veltramond::app {

/// What this program is about to write into a file, for the next run: if this one dies before its workspace has heard of the
/// save, nobody takes the file for another program's, or an older text for the newest.
struct SaveNote {
    using Path = std::filesystem::path;

    /// Microseconds, which go on from one run to the next.
    static int64_t Now();
    /// The newest last.
    static std::vector<SaveNote> ReadAll(const Path& folder);
    /// Those of saves that were asked for before the given time.
    static void RemoveOlder(const Path& folder, int64_t time);
    void Write(const Path& folder) const;

    Path file;
    int64_t fingerprint = 0;
    /// When the user asked for the save.
    int64_t time = 0;
};

}  // namespace veltramond::app
