#include "veltramond/platform/native/launcher.h"

#include "veltramond/base/process.h"
#include "veltramond/base/task.h"
#include "veltramond/base/unicode.h"

#include <QDesktopServices>
#include <QUrl>
#include <QtDBus/QDBusConnection>
#include <QtDBus/QDBusMessage>
#include <cstdlib>
#include <filesystem>

namespace veltramond::platform {

/// The desktop says that it has opened a letter even where no program writes any.
static bool HasMailProgram() {
    constexpr const char* Program = "xdg-mime";
    if (!base::HasProgram(Program)) return true;  // nobody knows
    auto asked = base::Process::Start({Program, "query", "default", "x-scheme-handler/mailto"}, {}, true);
    return !asked || !asked->ReadOutput().empty();
}

bool Launcher::LaunchUri(std::u16string_view uri) {
    QUrl url(QString::fromUtf16(uri.data(), static_cast<qsizetype>(uri.size())), QUrl::StrictMode);
    bool isKnown = url.scheme() == "https" || url.scheme() == "http" || url.scheme() == "mailto";
    if (!isKnown || !url.isValid() || (url.scheme() == "mailto" && !HasMailProgram())) return false;
    return QDesktopServices::openUrl(url);
}

/// Without one, asking for it would start one.
static bool HasSessionBus() {
    const char* address = std::getenv("DBUS_SESSION_BUS_ADDRESS");
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    std::error_code error;
    return (address && *address) || (folder && std::filesystem::exists(std::filesystem::path(folder) / "bus", error));
}

void Launcher::ShowCount(std::u16string_view desktopFile, int count) {
    if (!HasSessionBus()) return;
    // The first message has to find the bus, for which nobody who types should wait.
    base::PostToThreadPool([name = base::ToUtf8(desktopFile), count] {
        auto update = QDBusMessage::createSignal("/veltramond", "com.canonical.Unity.LauncherEntry", "Update");
        update << "application://" + QString::fromStdString(name)
               << QVariantMap{{"count", qlonglong(count)}, {"count-visible", count > 0}};
        QDBusConnection::sessionBus().send(update);
    });
}

}  // namespace veltramond::platform
