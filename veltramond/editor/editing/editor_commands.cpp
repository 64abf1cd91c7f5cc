/*
 * Creates the shared command objects on demand, and tells those that edit text when their
 * availability may have changed. Both jobs expand the name lists from the header, so a new name
 * there needs no new code here, only an action class that these includes make visible.
 */
#include "veltramond/editor/editing/editor_commands.h"

#include "veltramond/base/log.h"
#include "veltramond/editor/editing/caret_actions.h"
#include "veltramond/editor/editing/casing_actions.h"
#include "veltramond/editor/editing/clipboard_actions.h"
#include "veltramond/editor/editing/deletion_actions.h"
#include "veltramond/editor/editing/indentation_actions.h"
#include "veltramond/editor/editing/language_actions.h"
#include "veltramond/editor/editing/line_actions.h"
#include "veltramond/editor/editing/macro_actions.h"
#include "veltramond/editor/editing/outlining_actions.h"
#include "veltramond/editor/editing/popup_actions.h"
#include "veltramond/editor/editing/scrolling_actions.h"
#include "veltramond/editor/editing/search_actions.h"
#include "veltramond/editor/editing/selection_actions.h"
#include "veltramond/editor/editing/tab_conversion_actions.h"
#include "veltramond/editor/editing/text_transform_actions.h"
#include "veltramond/editor/editing/typing_action.h"
#include "veltramond/editor/editing/undo_actions.h"
#include "veltramond/editor/editing/whitespace_actions.h"

namespace veltramond::editor {

// `COMMAND(Undo)` defines `EditorCommands::Undo()`, which makes an `UndoAction` at its first call
// and returns that same object ever after. The language guards this first call against concurrent
// callers.
#define COMMAND(Name)                                                    \
    const Ref<EditActionBase>& EditorCommands::Name() {                  \
        static const Ref<EditActionBase> command = Make<Name##Action>(); \
        return command;                                                  \
    }
TEXT_CHANGE_COMMANDS(COMMAND)
OTHER_COMMANDS(COMMAND)
#undef COMMAND

void EditorCommands::RaiseCanExecuteChangedForAllTextChangeCommands() {
// The comma turns the list into the elements of an initializer list. Calling each accessor also
// creates the commands that nobody has used yet.
#define COMMAND(Name) Name(),
    for (const auto& command : {TEXT_CHANGE_COMMANDS(COMMAND)}) {
#undef COMMAND
        try {
            command->RaiseCanExecuteChanged();
        } catch (...) {
            // The other commands have news as well.
            base::Log(command->Key(), std::current_exception());
        }
    }
}

}  // namespace veltramond::editor
