/*
 * Runs the system's print commands as child processes: lpstat to list printers, lp to take a
 * finished PDF. Listing and printing run on the thread pool, because they wait for those
 * processes, and the caller gets a task. The PDF travels in a temporary file that lives until lp
 * has ended.
 */
#include "veltramond/platform/printing/print_spooler.h"

#include "veltramond/base/process.h"
#include "veltramond/base/unicode.h"

#include <algorithm>
#include <filesystem>
#include <sstream>
#include <unistd.h>

namespace veltramond::platform {
namespace {

constexpr const char* Program = "lp";

/// A file that only this user can read, until this object ends.
class TemporaryFile {
public:
    explicit TemporaryFile(const std::string& content)
        : path((std::filesystem::temp_directory_path() / "veltramond-print-XXXXXX").string()) {
        // Replaces the X's in path with the name it has made, so path is valid only from here on.
        int file = mkstemp(path.data());
        if (file < 0) return;
        size_t written = 0;
        while (written < content.size()) {
            // One call may take only part of the bytes; the loop goes on from where it stopped.
            ssize_t count = write(file, content.data() + written, content.size() - written);
            if (count <= 0) break;
            written += static_cast<size_t>(count);
        }
        // Some write errors show only on closing, so that counts too.
        isWhole = close(file) == 0 && written == content.size();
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

std::string Ask(const std::vector<std::string>& command) {
    auto process = base::Process::Start(command, {}, true);
    if (!process) return {};
    std::string answer = process->ReadOutput();
    // Output of a failed command is dropped, which reads like no printers at all.
    return process->Wait() == 0 ? answer : "";
}

std::vector<std::u16string> FindPrinters() {
    std::vector<std::u16string> printers;
    std::istringstream names(Ask({"lpstat", "-e"}));
    for (std::string name; std::getline(names, name);) {
        if (!name.empty()) printers.push_back(base::FromUtf8(name));
    }
    // "system default destination: NAME". Other languages write it in other ways.
    std::string answer = Ask({"env", "LC_ALL=C", "lpstat", "-d"});
    size_t colon = answer.rfind(": ");
    if (colon == answer.npos) return printers;
    // With "system default destination: Office" the colon is at 26 and the line ends at 34: 6
    // letters from 28.
    auto usual = base::FromUtf8(answer.substr(colon + 2, answer.find('\n', colon) - colon - 2));
    auto place = std::ranges::find(printers, usual);
    // The others keep their order: A, B, C with C as the usual one becomes C, A, B.
    if (place != printers.end()) std::rotate(printers.begin(), place, place + 1);
    return printers;
}

}  // namespace

bool PrintSpooler::IsAvailable() {
    return base::HasProgram(Program);
}

base::Task<std::vector<std::u16string>> PrintSpooler::PrintersAsync() {
    return base::RunOnThreadPool(FindPrinters);
}

base::Task<bool> PrintSpooler::PrintAsync(std::string pdf, std::u16string title, std::u16string printer) {
    std::vector<std::string> command{Program, "-t", base::ToUtf8(title)};
    if (!printer.empty()) command.insert(command.end(), {"-d", base::ToUtf8(printer)});
    return base::RunOnThreadPool([pdf = std::move(pdf), command]() mutable {
        TemporaryFile file(pdf);
        command.insert(command.end(), {"--", file.Path()});
        // A file that was not written completely is never handed over; the answer is then false.
        auto process = file.IsWhole() ? base::Process::Start(command) : std::nullopt;
        return process && process->Wait() == 0;  // it has a copy of its own then
    });
}

}  // namespace veltramond::platform
