#pragma once

#include "veltramond/editor/editing/edit_action_base.h"

namespace veltramond::text {
class TextChange;
struct TextRange;
}  // namespace veltramond::text

namespace veltramond::editor {

/// Changes the letter case of the selected text. A caret changes the character behind it, and goes on.
class ChangeCharacterCasingAction : public TextChangeActionBase {
    CLASS(ChangeCharacterCasingAction, TextChangeActionBase)
public:
    using TextChangeActionBase::Execute;
    void Execute(EditorView& view) final;

protected:
    /// The isWordStart flag is for letters that follow none.
    virtual char16_t Change(char16_t letter, bool isWordStart) const = 0;

private:
    /// Queues the changes of one range.
    void ChangeText(text::TextChange& change, const text::TextRange& range) const;
    void ChangeBlock(EditorView& view) const;
};

#define CASING_ACTION(Name)                                                \
    class Name##Action final : public ChangeCharacterCasingAction {        \
        CLASS(Name##Action, ChangeCharacterCasingAction)                   \
        char16_t Change(char16_t letter, bool isWordStart) const override; \
    };
CASING_ACTION(Capitalize)
CASING_ACTION(MakeLowercase)
CASING_ACTION(MakeUppercase)
CASING_ACTION(ToggleCharacterCasing)
#undef CASING_ACTION

}  // namespace veltramond::editor
