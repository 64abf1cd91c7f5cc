#include "veltramond/platform/native/single_instance.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/file_lock.h"
#include "veltramond/base/log.h"
#include "veltramond/platform/native/desktop.h"

#include <QSocketNotifier>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <functional>
#include <optional>
#include <poll.h>
#include <string_view>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace veltramond::platform {
namespace {

/// More than any shell passes on.
constexpr size_t LongestMessage = 4 << 20;
constexpr int AnswerTimeInMilliseconds = 2000;
constexpr auto Patience = std::chrono::seconds(5);

class Descriptor {
public:
    explicit Descriptor(int number = -1) : number(number) {}
    Descriptor(Descriptor&& other) noexcept : number(std::exchange(other.number, -1)) {}
    Descriptor& operator=(Descriptor&& other) noexcept {
        std::swap(number, other.number);
        return *this;
    }
    ~Descriptor() {
        if (number >= 0) close(number);
    }
    int operator*() const { return number; }
    explicit operator bool() const { return number >= 0; }

private:
    int number;
};

/// Whether it is this user's, and nobody else can write to it.
bool IsPrivate(const std::filesystem::path& folder) {
    struct stat status {};
    return lstat(folder.c_str(), &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == getuid() &&
           (status.st_mode & (S_IWGRP | S_IWOTH)) == 0;
}

/// Where this user's programs meet; nothing when there is no such place.
std::optional<std::filesystem::path> PrivateFolder() {
    const char* runtime = std::getenv("XDG_RUNTIME_DIR");
    // After "su" it is still that of the other user.
    if (runtime && *runtime && IsPrivate(runtime)) return runtime;
    std::filesystem::path own = "/tmp/veltramond-" + std::to_string(getuid());
    mkdir(own.c_str(), 0700);
    return IsPrivate(own) ? std::optional(own) : std::nullopt;
}

std::optional<sockaddr_un> AddressOf(const std::filesystem::path& path) {
    sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
    if (path.native().size() >= sizeof(address.sun_path)) return std::nullopt;
    std::strcpy(address.sun_path, path.c_str());
    return address;
}

template <class Call>
bool CallWith(const sockaddr_un& address, const Descriptor& socket, Call call) {
    return call(*socket, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0;
}

/// By which the desktop knows that the user wants to see the window of whoever has it.
constexpr char ActivationToken[] = "XDG_ACTIVATION_TOKEN";

struct Message {
    std::string activationToken;
    SingleInstance::Start start;
};

/// The activation token, the folder and each argument, with a zero behind each.
std::string Pack(const SingleInstance::Start& start) {
    const char* token = std::getenv(ActivationToken);
    std::string message = (token ? token : "") + std::string(1, '\0') + start.folder.native() + '\0';
    for (const auto& argument : start.arguments) message += argument + '\0';
    return message;
}

Message Unpack(std::string_view message) {
    std::vector<std::string> parts;
    for (size_t end = message.find('\0'); end != message.npos; end = message.find('\0')) {
        parts.emplace_back(message.substr(0, end));
        message.remove_prefix(end + 1);
    }
    if (parts.size() < 2) return {};
    return {parts[0], {.folder = parts[1], .arguments = {parts.begin() + 2, parts.end()}}};
}

bool WaitFor(const Descriptor& socket, short events) {
    pollfd wait{.fd = *socket, .events = events, .revents = 0};
    return poll(&wait, 1, AnswerTimeInMilliseconds) > 0;
}

bool SendAll(const Descriptor& socket, std::string_view message) {
    while (!message.empty()) {
        if (!WaitFor(socket, POLLOUT)) return false;
        ssize_t sent = send(*socket, message.data(), message.size(), MSG_NOSIGNAL);
        if (sent <= 0) return false;
        message.remove_prefix(static_cast<size_t>(sent));
    }
    return true;
}

bool IsOwnUser(const Descriptor& socket) {
    ucred peer{};
    socklen_t size = sizeof(peer);
    return getsockopt(*socket, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == getuid();
}

/// Nothing when the other side is slow, says too much, or is another user.
std::optional<std::string> ReceiveAll(const Descriptor& socket) {
    if (!IsOwnUser(socket)) return std::nullopt;
    std::string message;
    char piece[4096];
    while (message.size() < LongestMessage) {
        if (!WaitFor(socket, POLLIN)) return std::nullopt;
        ssize_t received = recv(*socket, piece, sizeof(piece), 0);
        if (received < 0) return std::nullopt;
        if (received == 0) return message;
        message.append(piece, static_cast<size_t>(received));
    }
    return std::nullopt;
}

/// Comes when a start is taken, and again when nobody has its caller any more. A process that crashes says nothing.
constexpr std::string_view Answer = "taken";

bool HearAnswer(const Descriptor& socket) {
    std::string answer(Answer.size(), '\0');
    return recv(*socket, answer.data(), answer.size(), MSG_WAITALL) == std::ssize(answer) && answer == Answer;
}

/// The connection to whoever has taken the start; none when nobody has.
Descriptor HandOver(const sockaddr_un& address, const SingleInstance::Start& start) {
    Descriptor socket(::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0));
    bool isTaken = socket && CallWith(address, socket, ::connect) && IsOwnUser(socket) && SendAll(socket, Pack(start)) &&
                   shutdown(*socket, SHUT_WR) == 0 && WaitFor(socket, POLLIN) && HearAnswer(socket);
    return isTaken ? std::move(socket) : Descriptor();
}

struct Caller {
    Descriptor connection;
    ~Caller() { SendAll(connection, Answer); }
};

/// Where the process that runs is found; nothing when there is no safe place.
std::optional<std::filesystem::path> PathOf(const std::string& program) {
    auto folder = PrivateFolder();
    if (!folder) return std::nullopt;
    const char* wayland = std::getenv("WAYLAND_DISPLAY");
    const char* display = wayland && *wayland ? wayland : std::getenv("DISPLAY");
    std::string name = program + "-" + (display ? display : "none");
    for (char& letter : name) {
        if (letter == '/') letter = '_';
    }
    return *folder / name;
}

/// This program once more, which outlives whoever waits for the present process. Answers its number, or -1.
pid_t StartDetached(const std::string& program) {
    std::error_code error;
    auto file = std::filesystem::read_symlink("/proc/self/exe", error);  // by its name, it is found among the processes
    pid_t child = fork();
    if (child != 0) return child;
    setsid();
    int nothing = open("/dev/null", O_RDWR);
    for (int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) dup2(nothing, stream);
    execl(file.c_str(), program.c_str(), nullptr);
    _exit(EXIT_FAILURE);
}

}  // namespace

class SingleInstance::Server {
public:
    using Take = std::function<void(const Start&)>;

    Server(std::unique_ptr<base::FileLock> givenLock, Descriptor givenSocket, std::filesystem::path path, Take take)
        : lock(std::move(givenLock)),
          socket(std::move(givenSocket)),
          path(std::move(path)),
          take(std::move(take)),
          notifier(*socket, QSocketNotifier::Read) {
        QObject::connect(&notifier, &QSocketNotifier::activated, [this] { Accept(); });
    }
    ~Server() { unlink(path.c_str()); }

private:
    void Accept() {
        Descriptor connection(accept4(*socket, nullptr, nullptr, SOCK_CLOEXEC));
        if (!connection) return;
        if (auto message = ReceiveAll(connection)) {
            SendAll(connection, Answer);
            auto [activationToken, start] = Unpack(*message);
            start.caller = std::make_shared<Caller>(std::move(connection));
            // Where activating a window looks for it
            qputenv(ActivationToken, QByteArray::fromStdString(activationToken));
            take(start);
            qunsetenv(ActivationToken);
        }
    }

    std::unique_ptr<base::FileLock> lock;  // as long as the process lives
    Descriptor socket;
    std::filesystem::path path;
    Take take;
    QSocketNotifier notifier;
};

SingleInstance::SingleInstance() = default;
SingleInstance::~SingleInstance() = default;

std::unique_ptr<SingleInstance> SingleInstance::Claim(const std::string& program, const Start& start) {
    Desktop::Start();
    std::unique_ptr<SingleInstance> instance(new SingleInstance);
    auto path = PathOf(program);
    auto address = path ? AddressOf(*path) : std::nullopt;
    if (!address) return instance;
    // Whoever has the lock is the first. It ends with the process, however that ends. One that does not answer may be just
    // starting, or ending.
    auto deadline = std::chrono::steady_clock::now() + Patience;
    std::unique_ptr<base::FileLock> lock;
    auto tryLock = [&] {
        try {
            lock = base::FileLock::TryLock(path->native() + ".lock");
            return lock != nullptr;
        } catch (const base::InputOutputException&) {
            base::Log(u"Other starts of the program cannot be noticed", std::current_exception());
            return true;
        }
    };
    while (!tryLock()) {
        if (HandOver(*address, start)) return nullptr;
        if (std::chrono::steady_clock::now() > deadline) {
            base::Log(u"The program that runs already does not answer; this one goes on by itself.");
            return instance;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    if (!lock) return instance;
    unlink(path->c_str());
    Descriptor socket(::socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0));
    if (socket && CallWith(*address, socket, ::bind) && listen(*socket, 8) == 0) {
        instance->server =
            std::make_unique<Server>(std::move(lock), std::move(socket), *path,
                                     [raw = instance.get()](const Start& next) { raw->started.Raise(*raw, next); });
    }
    return instance;
}

bool SingleInstance::HandOverAndWait(const std::string& program, const Start& start) {
    auto path = PathOf(program);
    auto address = path ? AddressOf(*path) : std::nullopt;
    if (!address) return false;
    pid_t launched = 0;
    auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (std::chrono::steady_clock::now() < deadline) {
        if (auto connection = HandOver(*address, start)) return HearAnswer(connection);
        if (launched == 0) launched = StartDetached(program);
        int status = 0;
        bool hasFailed = launched < 0 || (waitpid(launched, &status, WNOHANG) == launched && status != 0);
        if (hasFailed) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
}

}  // namespace veltramond::platform
