#pragma once

#include <memory>

class QMimeData;

namespace veltramond::platform {

enum class DesktopSelection { Clipboard, Primary };

/// What another program on an X11 desktop has copied or selected. A program that hangs has nothing. Qt would let the window
/// wait for it, 5 seconds for each question, and loses long texts that come over a slow network.
/// Null where Qt is to be asked: on other desktops, and for what this program has put there.
std::shared_ptr<const QMimeData> ReadForeignSelection(DesktopSelection selection);

}  // namespace veltramond::platform
