/*
 * Hands an address to the desktop, but only if it parses strictly and its scheme is https, http or
 * mailto.
 */
#include "platform/native/launcher.h"

#include <QDesktopServices>
#include <QUrl>

namespace veltramond::platform {

bool Launcher::LaunchUri(std::u16string_view uri) {
    QUrl url(QString::fromUtf16(uri.data(), static_cast<qsizetype>(uri.size())), QUrl::StrictMode);
    // QUrl gives the scheme in lower case, so HTTPS passes as well.
    bool isKnown = url.scheme() == "https" || url.scheme() == "http" || url.scheme() == "mailto";
    return isKnown && url.isValid() && QDesktopServices::openUrl(url);
}

}  // namespace veltramond::platform
