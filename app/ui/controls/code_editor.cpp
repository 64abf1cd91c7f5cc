#include "app/ui/controls/code_editor.h"

namespace veltramond::app {

void CodeEditor::OnConstructed() {
    Corvanta::OnConstructed();
    SetHasSearchOverlayPaneKeyBindings(false);
}

void CodeEditor::OnPropertyChanged(const platform::PropertyChange& change) {
    Corvanta::OnPropertyChanged(change);
    if (change.property == ZoomLevelProperty()) zoomLevelChanged.Raise(*this, nullptr);
}

}  // namespace veltramond::app
