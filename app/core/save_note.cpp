#include "app/core/save_note.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <string>

namespace veltramond::app {

int64_t SaveNote::Now() {
    auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::microseconds>(sinceEpoch).count();
}

std::vector<SaveNote> SaveNote::ReadAll(const Path& folder) {
    std::vector<SaveNote> notes;
    std::error_code error;
    for (std::filesystem::directory_iterator next(folder, error), end; !error && next != end; next.increment(error)) {
        std::ifstream stream(next->path());
        SaveNote note;
        std::string path;
        // One that was cut has no end, and its file was not written yet.
        if (stream >> note.time >> note.fingerprint && stream.get() == ' ' && std::getline(stream, path, '\0') &&
            !stream.eof())
            notes.push_back({path, note.fingerprint, note.time});
    }
    std::ranges::sort(notes, {}, &SaveNote::time);
    return notes;
}

void SaveNote::RemoveOlder(const Path& folder, int64_t time) {
    std::error_code error;
    for (std::filesystem::directory_iterator next(folder, error), end; !error && next != end; next.increment(error)) {
        std::error_code ignored;
        if (std::strtoll(next->path().filename().c_str(), nullptr, 10) < time)
            std::filesystem::remove(next->path(), ignored);
    }
}

void SaveNote::Write(const Path& folder) const {
    // It need not survive a power cut, in which the file may be lost as well.
    std::ofstream stream(folder / (std::to_string(time) + "-" + std::to_string(fingerprint)));
    stream << time << ' ' << fingerprint << ' ' << file.native() << '\0';
}

}  // namespace veltramond::app
