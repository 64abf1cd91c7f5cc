#pragma once

#include "veltramond/editor/names.h"

#include <optional>

namespace veltramond::platform {
class MenuFlyout;
}

namespace veltramond::editor {

class Corvanta;
class EditorView;
class HitTestResult;

enum class CorvantaMenuKind {
    /// Asked for with the secondary button or with a key.
    DefaultContextMenu = 0,
    /// A finger has tapped a handle of the selection.
    SelectionGripperMenu = 1,
};

/// A control is about to open its menu. Handlers may change it, or put another one or none in its place.
struct CorvantaMenuEventArgs {
    /// Null when the menu was asked for with a key.
    const HitTestResult* hitTestResult = nullptr;
    /// Null for no menu.
    Ref<platform::MenuFlyout> menu;
    CorvantaMenuKind kind = CorvantaMenuKind::DefaultContextMenu;
};

/// The menu of undo, clipboard and selection for one view.
Ref<platform::MenuFlyout> CreateDefaultContextMenu(const Ref<EditorView>& view);

/// Opens a control's menu where it was asked for. Answers false when there was none to open.
bool RequestMenu(Corvanta& corvanta, const HitTestResult* hitTestResult,
                 CorvantaMenuKind kind = CorvantaMenuKind::DefaultContextMenu);

}  // namespace veltramond::editor
