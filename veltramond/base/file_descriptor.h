#pragma once

#include "veltramond/base/errors.h"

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

/// What the system did not do with a file. Error is its number for the reason, such as ENOENT.
class FileException : public InputOutputException {
public:
    FileException(std::u16string message, int error) : InputOutputException(std::move(message)), error(error) {}

    int Error() const { return error; }

private:
    int error;
};

/// Says what could not be done with a file, and why: an InputOutputException.
[[noreturn]] void FailOnFile(std::u16string_view what, const std::filesystem::path& path, std::u16string_view reason);
/// The same with the system's reason: a FileException.
[[noreturn]] void FailOnFile(std::u16string_view what, const std::filesystem::path& path, int error);

}  // namespace veltramond::base
