/*
 * Lets the file drop helper look at each drag before the base editor does, and passes on only what
 * the helper leaves unhandled. It also raises events for dropped files and for a changed zoom
 * level.
 */
#include "app/ui/controls/code_editor.h"

#include "veltramond/platform/input/drag_events.h"

namespace veltramond::app {

void CodeEditor::OnConstructed() {
    Corvanta::OnConstructed();
    SetHasSearchOverlayPaneKeyBindings(false);
}

void CodeEditor::OnPropertyChanged(const platform::PropertyChange& change) {
    Corvanta::OnPropertyChanged(change);
    if (change.property == ZoomLevelProperty()) zoomLevelChanged.Raise(*this, nullptr);
}

void CodeEditor::OnDragEnter(platform::DragEventArgs& arguments) {
    fileDrop.OnDragEnter(arguments);
    if (!arguments.Handled()) Corvanta::OnDragEnter(arguments);
}

void CodeEditor::OnDragOver(platform::DragEventArgs& arguments) {
    fileDrop.OnDragOver(arguments);
    if (!arguments.Handled()) Corvanta::OnDragOver(arguments);
}

void CodeEditor::OnDrop(platform::DragEventArgs& arguments) {
    auto files = fileDrop.OnDrop(arguments);
    if (!arguments.Handled()) return Corvanta::OnDrop(arguments);
    // Only a drop that the helper has handled gets here, so the base editor does not see it as
    // well.
    filesDropped.Raise(*this, files);
}

}  // namespace veltramond::app
