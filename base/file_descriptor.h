#pragma once

#include <filesystem>
#include <string_view>
#include <unistd.h>
#include <utility>

namespace veltramond::base {

/// A file that the system has opened. It closes at the end.
class FileDescriptor {
public:
    explicit FileDescriptor(int number) : number(number) {}
    FileDescriptor(const FileDescriptor&) = delete;
    ~FileDescriptor() {
        if (IsOpen()) close(number);
    }
    bool IsOpen() const { return number >= 0; }
    int Number() const { return number; }
    bool Close() { return close(std::exchange(number, -1)) == 0; }

private:
    int number;
};

/// Says what could not be done with a file, and why: an InputOutputException.
[[noreturn]] void FailOnFile(std::u16string_view what, const std::filesystem::path& path, std::u16string_view reason);
/// The same with the system's reason.
[[noreturn]] void FailOnFile(std::u16string_view what, const std::filesystem::path& path, int error);

}  // namespace veltramond::base
