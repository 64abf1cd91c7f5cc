#pragma once

#include "veltramond/base/unicode.h"
#include "veltramond/editor/editing/editor_commands.h"
#include "veltramond/editor/tests/typing_fixture.h"
#include "veltramond/text/model/undo_history.h"

#include <functional>
#include <gtest/gtest.h>
#include <vector>

namespace veltramond::editor {

/// Whatever EditorCommands has.
inline std::vector<Ref<EditActionBase>> AllCommands() {
#define COMMAND(Name) EditorCommands::Name(),
    return {TEXT_CHANGE_COMMANDS(COMMAND) OTHER_COMMANDS(COMMAND)};
#undef COMMAND
}

/// What a command makes of a text. Carets and selected ranges are marked as in TypingFixture.
struct ActionCase {
    const Ref<EditActionBase>& (*command)();
    std::u16string_view before, after;
};

/// Runs each case in the same editor, and takes back and repeats what has changed the text.
inline void ExpectActions(const std::vector<ActionCase>& cases, const std::function<void(Corvanta&)>& prepare = nullptr) {
    TypingFixture editor(u"|");
    if (prepare) prepare(*editor.corvanta);
    for (const auto& each : cases) {
        const auto& action = each.command();
        SCOPED_TRACE(base::ToUtf8(action->Key() + u" of " + std::u16string(each.before)));
        editor.SetText(each.before);
        editor.View().ExecuteEditAction(*action);
        EXPECT_EQ(editor.Text(), each.after);
        std::u16string text = editor.Document().Text();
        if (!editor.Document().UndoHistory().Undo()) continue;
        EXPECT_NE(editor.Document().Text(), text) << "a step that changes nothing";
        EXPECT_EQ(editor.Text(), each.before);
        EXPECT_FALSE(editor.Document().UndoHistory().CanUndo()) << "more than one step";
        editor.Document().UndoHistory().Redo();
        EXPECT_EQ(editor.Text(), each.after);
    }
}

}  // namespace veltramond::editor
