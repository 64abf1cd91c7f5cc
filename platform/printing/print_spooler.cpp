/*
 * Passes a PDF to the lp program by way of a temporary file. The work runs on the thread pool,
 * because it writes to disk and then blocks until the program ends. A failure at any step, from
 * making the file to the program's exit code, comes back as false.
 */
#include "platform/printing/print_spooler.h"

#include "base/unicode.h"

#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <sstream>
#include <sys/wait.h>
#include <unistd.h>

extern char** environ;

namespace veltramond::platform {
namespace {

constexpr const char* Program = "lp";

/// A file that only this user can read, until this object ends.
class TemporaryFile {
public:
    explicit TemporaryFile(const std::string& content)
        : path((std::filesystem::temp_directory_path() / "veltramond-print-XXXXXX").string()) {
        // The call replaces the X letters in the path itself, so the path names the real file
        // afterwards.
        int file = mkstemp(path.data());
        if (file < 0) return;
        size_t written = 0;
        // A single write may take only part of the bytes, so the loop goes on from where the last
        // one stopped.
        while (written < content.size()) {
            ssize_t count = write(file, content.data() + written, content.size() - written);
            if (count <= 0) break;
            written += static_cast<size_t>(count);
        }
        isWhole = close(file) == 0 && written == content.size();
        // This is set even after a failed write, so that the destructor removes a partial file
        // too.
        isMade = true;
    }
    ~TemporaryFile() {
        if (isMade) unlink(path.c_str());
    }
    TemporaryFile(const TemporaryFile&) = delete;

    bool IsWhole() const { return isWhole; }
    const std::string& Path() const { return path; }

private:
    std::string path;
    bool isMade = false;
    bool isWhole = false;
};

/// Answers whether the program took the file. It has its own copy then.
bool Spool(const std::string& path, const std::string& title) {
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // The child neither reads this program's input nor writes to its output; opening for both
    // directions lets one mode serve all three streams.
    for (int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) {
        posix_spawn_file_actions_addopen(&actions, stream, "/dev/null", O_RDWR, 0);
    }
    // The double dash ends the options, so the path is taken as a file whatever it begins with.
    const char* arguments[] = {Program, "-t", title.c_str(), "--", path.c_str(), nullptr};
    pid_t child = 0;
    int error = posix_spawnp(&child, Program, &actions, nullptr, const_cast<char**>(arguments), environ);
    posix_spawn_file_actions_destroy(&actions);
    int status = 0;
    // Waiting keeps the file in place while the program reads it. A program that was ended by a
    // signal counts as a refusal.
    return error == 0 && waitpid(child, &status, 0) == child && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

}  // namespace

bool PrintSpooler::IsAvailable() {
    const char* folders = std::getenv("PATH");
    std::istringstream each(folders ? folders : "");
    for (std::string folder; std::getline(each, folder, ':');) {
        // Empty entries are skipped, since they would turn into "/lp": "/usr/bin::/bin" leads to
        // two lookups, not three.
        if (!folder.empty() && access((folder + "/" + Program).c_str(), X_OK) == 0) return true;
    }
    return false;
}

base::Task<bool> PrintSpooler::PrintAsync(std::string pdf, std::u16string title) {
    return base::RunOnThreadPool([pdf = std::move(pdf), title = base::ToUtf8(title)] {
        TemporaryFile file(pdf);
        return file.IsWhole() && Spool(file.Path(), title);
    });
}

}  // namespace veltramond::platform
