#include "veltramond/base/process.h"

#include "veltramond/base/file_descriptor.h"

#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <spawn.h>
#include <sstream>
#include <sys/wait.h>

extern char** environ;

namespace veltramond::base {
namespace {

struct Pipe {
    Pipe() {
        if (pipe2(ends, O_CLOEXEC) != 0) ends[0] = ends[1] = -1;
    }
    int ends[2];
};

/// Whether all of it fits: a program that reads nothing must not hold us up.
bool Fill(const FileDescriptor& pipe, std::string_view text) {
    fcntl(pipe.Number(), F_SETFL, O_NONBLOCK);
    return write(pipe.Number(), text.data(), text.size()) == static_cast<ssize_t>(text.size());
}

}  // namespace

std::optional<Process> Process::Start(const std::vector<std::string>& command, std::string_view input, bool keepsOutput) {
    Pipe in;
    FileDescriptor read(in.ends[0]);
    {
        FileDescriptor write(in.ends[1]);
        if (!read.IsOpen() || !Fill(write, input)) return std::nullopt;
    }
    Pipe out;
    FileDescriptor printed(out.ends[1]);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, read.Number(), STDIN_FILENO);
    if (keepsOutput) {
        posix_spawn_file_actions_adddup2(&actions, printed.Number(), STDOUT_FILENO);
    } else {
        posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
    }
    posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    std::vector<char*> arguments;
    for (const auto& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    pid_t id = 0;
    int error = posix_spawnp(&id, arguments.front(), &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error != 0) {
        close(out.ends[0]);
        return std::nullopt;
    }
    return Process(id, out.ends[0]);
}

Process::Process(Process&& other) noexcept : id(std::exchange(other.id, 0)), output(std::exchange(other.output, -1)) {}

Process& Process::operator=(Process&& other) noexcept {
    std::swap(id, other.id);
    std::swap(output, other.output);
    return *this;
}

Process::~Process() {
    if (output >= 0) close(output);
    HasEnded();
}

bool Process::HasEnded() {
    int status;
    if (id != 0 && waitpid(id, &status, WNOHANG) != 0) id = 0;
    return id == 0;
}

std::string Process::ReadOutput() {
    std::string text;
    char piece[4096];
    while (output >= 0) {
        ssize_t count = read(output, piece, sizeof(piece));
        if (count < 0 && errno == EINTR) continue;
        if (count <= 0) break;
        text.append(piece, static_cast<size_t>(count));
    }
    return text;
}

int Process::Wait() {
    int status = 0;
    pid_t waitedFor = std::exchange(id, 0);
    while (waitedFor != 0 && waitpid(waitedFor, &status, 0) < 0) {
        if (errno != EINTR) return -1;
    }
    return waitedFor != 0 && WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

bool HasProgram(std::string_view name) {
    const char* folders = std::getenv("PATH");
    std::istringstream each(folders ? folders : "");
    for (std::string folder; std::getline(each, folder, ':');) {
        if (!folder.empty() && access((folder + "/" + std::string(name)).c_str(), X_OK) == 0) return true;
    }
    return false;
}

}  // namespace veltramond::base
