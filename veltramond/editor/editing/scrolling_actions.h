#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

/// Scrolls by a line. A lone caret that would leave the view stays at its edge.
EDIT_ACTION(ScrollUp, EditActionBase)
EDIT_ACTION(ScrollDown, EditActionBase)

// These leave carets where they are.
EDIT_ACTION(ScrollLeft, EditActionBase)
EDIT_ACTION(ScrollRight, EditActionBase)
EDIT_ACTION(ScrollPageUp, EditActionBase)
EDIT_ACTION(ScrollPageDown, EditActionBase)
EDIT_ACTION(ScrollLineToVisibleTop, EditActionBase)
EDIT_ACTION(ScrollLineToVisibleMiddle, EditActionBase)
EDIT_ACTION(ScrollLineToVisibleBottom, EditActionBase)
EDIT_ACTION(ScrollToDocumentStart, EditActionBase)
EDIT_ACTION(ScrollToDocumentEnd, EditActionBase)

/// An action that can run when keys may zoom.
class ZoomActionBase : public EditActionBase {
    CLASS(ZoomActionBase, EditActionBase)
public:
    using EditActionBase::CanExecute;
    bool CanExecute(EditorView& view) const override;
};
EDIT_ACTION(ZoomIn, ZoomActionBase)
EDIT_ACTION(ZoomOut, ZoomActionBase)
EDIT_ACTION(ResetZoomLevel, ZoomActionBase)

}  // namespace veltramond::editor
