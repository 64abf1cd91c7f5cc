#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <sys/types.h>
#include <vector>

namespace veltramond::base {

/// Another program that runs beside this one. It outlives this object unless somebody waits for it.
class Process {
public:
    /// The program's name, searched as a shell does, and its arguments. It reads the input, which must be short, and what it
    /// prints is kept for ReadOutput only when that is wished. None when there is no such program.
    static std::optional<Process> Start(const std::vector<std::string>& command, std::string_view input = {},
                                        bool keepsOutput = false);
    Process(Process&& other) noexcept;
    Process& operator=(Process&& other) noexcept;
    ~Process();

    /// Answers at once.
    bool HasEnded();
    // These wait: not for the user-interface thread.
    std::string ReadOutput();
    /// The program's exit code; -1 when it was killed.
    int Wait();

private:
    Process(pid_t id, int output) : id(id), output(output) {}

    pid_t id;  // 0 once it has ended
    int output;
};

/// Whether there is a program of that name.
bool HasProgram(std::string_view name);

}  // namespace veltramond::base
