#pragma once

#include "veltramond/platform/controls/menu_flyout.h"

namespace veltramond::app {

class DocumentCommands;

/// What the user can do with one open document.
base::Ref<platform::MenuFlyout> MakeDocumentMenu(const DocumentCommands& commands, const base::Ref<base::Object>& document);

}  // namespace veltramond::app
