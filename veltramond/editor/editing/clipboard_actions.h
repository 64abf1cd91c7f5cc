#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

class DataStore;

// The clipboard has the text when these return, and nothing is cut that it has not taken. A caret without selected text
// stands for its whole line.
EDIT_ACTION(CopyToClipboard, EditActionBase)
EDIT_ACTION(CutToClipboard, TextChangeActionBase)
/// All lines that the selection touches, whole.
EDIT_ACTION(CutLineToClipboard, TextChangeActionBase)
// The text comes behind what is on the clipboard already.
EDIT_ACTION(CopyAndAppendToClipboard, EditActionBase)
EDIT_ACTION(CutAndAppendToClipboard, TextChangeActionBase)

/// Puts the text in the place of the selection. Whole lines come above the caret's, a block goes down from the caret, and as
/// many lines as there are carets are shared among them.
class PasteFromClipboardAction final : public TextChangeActionBase {
    CLASS(PasteFromClipboardAction, TextChangeActionBase)
public:
    /// With data, it pastes those and leaves the clipboard alone.
    explicit PasteFromClipboardAction(Ref<DataStore> forcedClipboardData = nullptr)
        : forcedClipboardData(std::move(forcedClipboardData)) {}

    using TextChangeActionBase::Execute;
    void Execute(EditorView& view) override;

private:
    Ref<DataStore> forcedClipboardData;
};

}  // namespace veltramond::editor
