#include "veltramond/editor/editing/typing_action.h"

#include "veltramond/editor/editing/document_edit.h"
#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/selection/editor_view_selection.h"
#include "veltramond/editor/view/selection/editor_view_text_change_actions.h"

namespace veltramond::editor {

void TypingAction::Execute(EditorView& view) {
    EditorViewTextChangeOptions options;
    options.canApplyToBlockEdit = true;
    options.canApplyToMultipleSelections = true;
    options.checkReadOnly = true;
    if (isOverwrite) {
        // Behind the end of a line there is nothing to overwrite, and hidden text stays.
        options.zeroLengthEditRangeAdjustFunc = [&](const text::TextPosition& caret) {
            int32_t offset = view.PositionToOffset(caret);
            if (HasHiddenText(view, {offset, offset + 1})) return text::TextPositionRange(caret);
            return text::TextPositionRange(caret, {caret.line, caret.character + 1});
        };
        options.blockEditRangeAdjustFunc = [](const ITextViewLine&, const text::Range& range) {
            return range.Length() == 0 ? text::Range{range.min, range.max + 1} : range;
        };
    }
    auto batch = view.Selection().CreateBatch();
    view.TextChangeActions().ReplaceSelectedText(text::TextChangeTypes::Typing, typedText, options);
}

void ToggleOverwriteModeAction::Execute(EditorView& view) {
    view.Corvanta().ChangeValue(Corvanta::IsOverwriteModeActiveProperty(), !view.Corvanta().IsOverwriteModeActive());
}

}  // namespace veltramond::editor
