#pragma once

#include "veltramond/base/object.h"

#include <functional>
#include <memory>

class QAccessibleInterface;
class QAccessibleTextInterface;

namespace veltramond::platform {

class AutomationPeer;
struct TextReplacement;

/// Runs something in the turn of the window that shows a peer, unless that has gone.
using PeerAction = std::function<void(AutomationPeer&)>;
using PeerActionRunner = std::function<void(PeerAction)>;

/// The text of a peer as the desktop sees it; it can be edited, too. Null for a peer that is no ITextContentProvider. The
/// interface of the peer owns it.
std::unique_ptr<QAccessibleTextInterface> PresentText(const base::Ref<AutomationPeer>& peer,
                                                      const QAccessibleInterface& shown, PeerActionRunner run);

/// Tells the desktop that a peer's text was changed; with a null, its caret or its selection.
void TellOfText(QAccessibleInterface& shown, const TextReplacement* replacement);

}  // namespace veltramond::platform
