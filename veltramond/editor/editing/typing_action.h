#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::editor {

/// Puts typed text at every caret, in the place of what is selected. Overwriting, it replaces the character behind a caret
/// that has nothing selected. Made anew for each text.
class TypingAction final : public EditActionBase {
    CLASS(TypingAction, EditActionBase)
public:
    TypingAction(std::u16string typedText, bool isOverwrite) : typedText(std::move(typedText)), isOverwrite(isOverwrite) {}

    const std::u16string& TypedText() const { return typedText; }
    bool IsOverwrite() const { return isOverwrite; }

    using EditActionBase::CanExecute;
    using EditActionBase::Execute;
    void Execute(EditorView& view) override;

private:
    std::u16string typedText;
    bool isOverwrite;
};

/// Switches between inserting and overwriting.
EDIT_ACTION(ToggleOverwriteMode, EditActionBase)

}  // namespace veltramond::editor
