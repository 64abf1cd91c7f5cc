#include "veltramond/platform/native/desktop.h"

#include "veltramond/base/errors.h"

#include <QGuiApplication>
#include <QSemaphore>
#include <QSocketNotifier>
#include <QThreadPool>
#include <QWindow>
#include <algorithm>
#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <unistd.h>

namespace veltramond::platform {

namespace {

/// Sets an environment variable that the user has not set, as long as this lives.
class EnvironmentDefault {
public:
    EnvironmentDefault(const char* name, const char* value) : name(qEnvironmentVariableIsSet(name) ? nullptr : name) {
        if (this->name) qputenv(name, value);
    }
    ~EnvironmentDefault() {
        if (name) qunsetenv(name);
    }
    EnvironmentDefault(const EnvironmentDefault&) = delete;

private:
    const char* name;
};

/// When the session ends, or somebody asks the process to, all windows close as if their user had closed them: nothing is
/// lost. Whoever asks twice ends it at once.
class EndRequests {
public:
    EndRequests() {
        if (pipe2(pipe, O_CLOEXEC | O_NONBLOCK) != 0) return;
        notifier.emplace(pipe[0], QSocketNotifier::Read);
        QObject::connect(&*notifier, &QSocketNotifier::activated, [this] {
            notifier->setEnabled(false);
            for (auto* window : QGuiApplication::topLevelWindows()) window->close();
        });
        struct sigaction action = {};
        action.sa_handler = [](int) { [[maybe_unused]] auto written = write(pipe[1], "", 1); };
        action.sa_flags = SA_RESTART | static_cast<int>(SA_RESETHAND);
        for (int signal : {SIGTERM, SIGINT, SIGHUP}) sigaction(signal, &action, nullptr);
    }

private:
    static inline int pipe[2] = {-1, -1};  // a signal finds it here
    std::optional<QSocketNotifier> notifier;
};

/// Large areas are painted by several threads. If the system gave them none in the middle of it, the window would wait for
/// ever: so all that there will be start now, and stay.
void StartPaintThreads() {
    constexpr int Most = 4, LongestStartInMilliseconds = 200;
    auto& pool = *QThreadPool::globalInstance();
    int count = std::min(pool.maxThreadCount(), Most);
    pool.setMaxThreadCount(count);
    pool.setExpiryTimeout(-1);
    auto begun = std::make_shared<QSemaphore>(), ended = std::make_shared<QSemaphore>();
    for (int i = 0; i < count; ++i) {
        pool.start([begun, ended] {
            begun->release();
            ended->acquire();
        });
    }
    bool hasAny = begun->tryAcquire(count, LongestStartInMilliseconds) || begun->available() > 0;
    ended->release(count);
    if (!hasAny) throw base::InvalidOperationException(u"The system gives the program no more threads.");
}

}  // namespace

void Desktop::Start() {
    if (QCoreApplication::instance()) return;

    // All lengths are 1/96 inch; the scale of a screen applies on top.
    QCoreApplication::setAttribute(Qt::AA_Use96Dpi);
    bool hasDisplay = qEnvironmentVariableIsSet("DISPLAY") || qEnvironmentVariableIsSet("WAYLAND_DISPLAY");
    std::optional<EnvironmentDefault> platform;
    if (!hasDisplay) platform.emplace("QT_QPA_PLATFORM", "offscreen");
    // Nothing here is drawn by the desktop's theme, and some themes take longer to load than all the rest.
    EnvironmentDefault theme("QT_QPA_PLATFORMTHEME", "generic");

    // Under its own name the desktop knows the program, finds its icon, and keeps its windows together.
    std::error_code error;
    static std::string name = std::filesystem::read_symlink("/proc/self/exe", error).filename();
    static int argumentCount = 1;
    static char* arguments[] = {name.data(), nullptr};
    // Freed by ~Desktop, if there is one. When static objects go, it is too late for that.
    new QGuiApplication(argumentCount, arguments);
    QGuiApplication::setDesktopFileName(QString::fromStdString(name));
    StartPaintThreads();
}

Desktop::~Desktop() {
    delete QCoreApplication::instance();
}

int Desktop::Run() {
    Start();
    EndRequests endRequests;
    return QGuiApplication::exec();
}

void Desktop::Quit(int exitCode) {
    QCoreApplication::exit(exitCode);
}

}  // namespace veltramond::platform
